#include "modules/trade/logic/StockMgr2.h"

#include "modules/login/LoginTypes.h"
#include "modules/quotes/Connection.h"
#include "modules/trade/TradeMessages.h"
#include "modules/trade/TradeNotice.h"
#include "modules/trade/logic/DealMgr.h"

#include <cmath>

namespace {

constexpr UINT passedOn[] = {WM_QUOTE_EVENT, WM_LOGIN_EVENT, WM_TRADE_MESSAGE, WM_TRADE_NOTICE, WM_TRADE_QUERIED};

}  // namespace

CStockMgr2* StockMgr()
{
    static CStockMgr2 manager;
    return &manager;
}

BOOL CStockMgr2::Create(CWnd* manager)
{
    return CreateMessageWindow(manager);
}

void CStockMgr2::Fini()
{
    m_listeners.RemoveAll();
    m_pool.ClearPoolStockKey();
    if (GetSafeHwnd())
        DestroyWindow();
}

void CStockMgr2::AskViewsToQuery()
{
    ::PostMessage(GetSafeHwnd(), WM_TRADE_QUERIED);
}

double CStockMgr2::GetPriceNow(const CStockKey& key)
{
    const Quote& quote = key.GetQuote();
    for (const int price : {quote.last, quote.bids[0].price, quote.asks[0].price, quote.reference}) {
        if (price != NO_VALUE)
            return static_cast<double>(price) / GetDecimalBase(key);
    }
    return 0;
}

int CStockMgr2::GetDecimalBase(const CStockKey& key)
{
    return static_cast<int>(std::lround(std::pow(10, key.GetBaseAttr().decimals)));
}

LRESULT CStockMgr2::WindowProc(UINT message, WPARAM wParam, LPARAM lParam)
{
    if (std::ranges::count(passedOn, message) == 0)
        return CWnd::WindowProc(message, wParam, lParam);
    if (message == WM_QUOTE_EVENT)
        m_pool.DoNyDSDataNotify(static_cast<int>(wParam), reinterpret_cast<const NyDNotify*>(lParam));
    else if (message == WM_TRADE_NOTICE)
        DealMgr()->GetTradeCenter().OnTradeNotice(*reinterpret_cast<const TradeNotice*>(lParam));
    SendNotifyWndMsg(message, wParam, lParam);
    return 0;
}
