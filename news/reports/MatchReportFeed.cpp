/*
 * Keeps a set of subscribed message streams, one for each pair of message ID and account, in step
 * with the chosen accounts and types, and turns what arrives on them into rows. A new choice, a
 * changed connection or changed symbol data leads through Follow or Reload to SyncTORMsgSymbols,
 * which compares the wanted streams with the held ones. Trade messages are checked against
 * m_streams and then change m_rows directly. Both paths end in the owner's callback, which Create
 * must have set before.
 */
#include "news/reports/MatchReportFeed.h"

#include "market/StockMgr.h"
#include "modules/login/Login.h"
#include "services/MgrMsg.h"
#include "services/VelcMgr.h"

const MessageMap CMatchReportFeed::s_messages{&CWnd::s_messages,
                                              {
                                                  {WM_DESTROY, &CMatchReportFeed::OnDestroy},
                                                  {WM_QUOTE_EVENT, &CMatchReportFeed::OnQuoteEvent},
                                                  {WM_LOGIN_EVENT, &CMatchReportFeed::OnLoginEvent},
                                                  {WM_TRADE_MESSAGE, &CMatchReportFeed::OnTradeMessage},
                                              }};

BOOL CMatchReportFeed::Create(CWnd* parent, std::function<void()> onChanged)
{
    m_onChanged = std::move(onChanged);
    return CreateMessageWindow(parent) && GetStockMgr()->AddNotifyWnd(m_hWnd);
}

void CMatchReportFeed::Follow(ReportChoice choice)
{
    m_choice = std::move(choice);
    SyncTORMsgSymbols(GetWantedStreams());
    m_onChanged();
}

void CMatchReportFeed::Reload()
{
    // With all streams dropped and their rows gone, Follow finds each wanted stream new, so its
    // records are parsed again.
    SyncTORMsgSymbols({});
    // Follow takes its argument by value, so m_choice is copied before it is moved back into the
    // member.
    Follow(m_choice);
}

void CMatchReportFeed::OnDestroy()
{
    SyncTORMsgSymbols({});
    if (GetStockMgr())
        GetStockMgr()->RemoveNotifyWnd(m_hWnd);
    CWnd::OnDestroy();
}

// Reads the reports again when symbols may have changed, since the rows show the symbols' names and price limits.
void CMatchReportFeed::OnQuoteEvent(int event)
{
    if (event == NyDEvent::ExchChange || event == NyDEvent::SystemStatus)
        Reload();
}

void CMatchReportFeed::OnLoginEvent(int kind, const VELS_NOTIFY* notice)
{
    // The connection decides whether GetWantedStreams finds any streams, so the same choice is
    // applied again.
    if (kind == VelsNotify::Call && notice->code == VelsCall::ConnectionState)
        Follow(m_choice);
}

void CMatchReportFeed::OnTradeMessage(int kind, LPARAM stream)
{
    // Both kinds empty the stream's rows, but the stream stays in m_streams, so its later records
    // are still taken.
    const bool isReset = kind == TradeMsgNotice::NewDay || kind == TradeMsgNotice::Closed;
    if (!isReset && kind != TradeMsgNotice::OneRecord && kind != TradeMsgNotice::Records)
        return;
    const auto* symbol = FromParam<const CMsgSymbol>(stream);
    if (!symbol || !m_streams.contains({symbol->messageId, symbol->messageKey}))
        return;
    if (isReset)
        m_rows.RemoveStream(symbol->messageId, symbol->messageKey);
    else
        m_rows.AddFromMessage(*symbol);
    m_onChanged();
}

CMatchReportFeed::Streams CMatchReportFeed::GetWantedStreams() const
{
    Streams wanted;
    for (const int type : m_choice.GetDisTypes()) {
        const CString messageId = VELSIsLogin() ? GetTORBrokerInfo(type) : CString();
        for (cstr account : m_choice.GetAccounts()) {
            if (!messageId.empty() && IsSalesAuthorized(account))
                wanted.emplace(messageId, account);
        }
    }
    return wanted;
}

// Ends the subscriptions that are no longer wanted, and makes new ones. Each new subscription at once brings all
// earlier records.
void CMatchReportFeed::SyncTORMsgSymbols(const Streams& wanted)
{
    // m_streams must hold the new set before AddMsgRef runs, because OnTradeMessage ignores
    // records of streams that are not in it.
    const Streams before = std::exchange(m_streams, wanted);
    for (const auto& stream : before) {
        if (!wanted.contains(stream)) {
            GetMgrMsg().RemoveMsgRef(stream.first, stream.second);
            m_rows.RemoveStream(stream.first, stream.second);
        }
    }
    for (const auto& stream : wanted) {
        // A stream that could not be subscribed is taken out again, so the next call sees it as
        // new and retries.
        if (!before.contains(stream) && !GetMgrMsg().AddMsgRef(stream.first, stream.second))
            m_streams.erase(stream);
    }
}
