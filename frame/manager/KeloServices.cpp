#include "frame/manager/KeloServices.h"

#include "app/StockMgrUtil.h"
#include "market/StockList.h"
#include "modules/quotes/Connection.h"
#include "modules/quotes/Quotes.h"
#include "modules/trade/logic/StockMgr2.h"
#include "panes/quotes/RowOrder.h"
#include "services/Session.h"

const MessageMap CKeloQuoteService::s_messages{&CWnd::s_messages, {{WM_QUOTE_EVENT, &CKeloQuoteService::OnQuoteEvent}}};

const MessageMap CKeloCmdService::s_messages{&CWnd::s_messages, {{WM_TIMER, &CKeloCmdService::OnTimer}}};

void CKeloQuoteService::Create()
{
    CreateMessageWindow();
    TradeHub()->AddNotifyWnd(m_hWnd);
}

int CKeloQuoteService::AddQuote(cstr symbols)
{
    return NyDAddQuote(symbols);
}

bool CKeloQuoteService::UpdateQuote(int subscription, cstr symbols)
{
    return NyDUpdateQuote(subscription, symbols);
}

bool CKeloQuoteService::RemoveQuote(int subscription)
{
    return NyDRemoveQuote(subscription);
}

int CKeloQuoteService::GetServerDate() const
{
    return NyDGetServerDate();
}

int CKeloQuoteService::GetServerTime() const
{
    return NyDGetServerTime();
}

void CKeloQuoteService::OnQuoteEvent(int, const NyDNotify* notice)
{
    if (notice)
        m_sinks.Call(&NyDService::INyDServiceEvent::OnQuoteEvent, *notice);
}

int CKeloCmdService::CreateCommand(const NyDCmdSvr::SortRequest& request, NyDCmdSvr::INyDCmdServiceEvent& events)
{
    m_commands[++m_lastCommand].request = request;
    m_commands[m_lastCommand].events.Add(&events);
    return m_lastCommand;
}

bool CKeloCmdService::ResumeCommand(int command)
{
    if (!m_commands.contains(command))
        return false;
    SetTimer(command, m_commands[command].request.intervalMs);
    OnTimer(command);
    return true;
}

bool CKeloCmdService::SuspendCommand(int command)
{
    KillTimer(command);
    return m_commands.contains(command);
}

bool CKeloCmdService::RemoveCommand(int command)
{
    KillTimer(command);
    return m_commands.erase(command) > 0;
}

void CKeloCmdService::OnTimer(UINT_PTR id)
{
    const int number = static_cast<int>(id);
    if (!m_commands.contains(number) || !IsQuoteDataFlowing())
        return;
    const auto [request, events] = m_commands[number];
    CStockList list(GetStockMgr()->GetSymbolListMgr());
    list.Setup(CListID(ListType::Symbols, request.symbols));
    list.LoadQuotes();
    std::vector<CString> sorted;
    for (const int position : SortedOrder(list, {request.field, request.ascending}))
        sorted.push_back(list.GetSymbolID(position));
    events.Call(&NyDCmdSvr::INyDCmdServiceEvent::OnCmdResult, number, Join(sorted, ","));
}
