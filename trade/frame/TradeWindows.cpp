#include "trade/frame/TradeWindows.h"

#include "app/MainFrameInterface.h"
#include "modules/common/Messages.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/StockMgr2.h"

namespace {
constexpr UINT IDS_NEEDS_LOGIN = 57602;  // 目前尚未登入，此功能無法使用
}

const MessageMap CTradeWindows::s_messages{&CWnd::s_messages,
                                           {
                                               {WM_TRADE_ACCOUNTS, &CTradeWindows::OnTradeAccounts},
                                           }};

CTradeWindows::CTradeWindows()
{
    s_owner = this;
    CreateMessageWindow();
    TradeHub()->AddNotifyWnd(m_hWnd);
    for (const auto& [kind, make] : Makers())
        m_windows[kind] = make();
}

CTradeWindows::~CTradeWindows()
{
    s_owner = nullptr;
    TradeHub()->RemoveNotifyWnd(m_hWnd);
}

ITradeWindow* CTradeWindows::Find(TradeWindowKind kind)
{
    return s_owner && s_owner->m_windows.contains(kind) ? s_owner->m_windows[kind].get() : nullptr;
}

void CTradeWindows::Open(TradeWindowKind kind, IMainFrame& frame)
{
    if (DealMgr()->TradeConnState() != ConnState::In)
        ShowMessageBoxById(&frame.GetFrameWindow(), IDS_NEEDS_LOGIN);
    else if (ITradeWindow* window = Find(kind))
        window->Open(frame);
}

std::map<TradeWindowKind, std::function<std::unique_ptr<ITradeWindow>()>>& CTradeWindows::Makers()
{
    static std::map<TradeWindowKind, std::function<std::unique_ptr<ITradeWindow>()>> makers;
    return makers;
}

void CTradeWindows::OnTradeAccounts(TradeAccounts news, const char* tsid)
{
    for (const auto& [kind, window] : m_windows) {
        if (CWnd* shown = news == TradeAccounts::Gone ? window->GetWindow() : nullptr)
            shown->ShowWindow(SW_HIDE);
        window->OnTradeAccounts(tsid, news);
    }
}
