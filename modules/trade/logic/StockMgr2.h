#pragma once

#include "modules/records/StockkeyPoolMgr.h"
#include "platform/windows/NotifyWindows.h"
#include "platform/windows/Wnd.h"

// Posted to the window of StockMgr() after a query or a login; the views of that market query again unless wParam is
// their own window. lParam is an AccountKind, or 0 for all.
constexpr UINT WM_TRADE_QUERIED = WM_USER + 355;

// The hidden window through which the trade windows hear of quotes, logins, reports and notices,
// and the symbol records that they share. Main thread only.
class CStockMgr2 : public CWnd {
public:
    BOOL Create(CWnd* manager);
    void Fini();

    // In the order of their registration.
    void AddNotifyWnd(HWND window) { m_listeners.Add(window); }
    void RemoveNotifyWnd(HWND window) { m_listeners.Remove(window); }
    void SendNotifyWndMsg(UINT message, WPARAM wParam, LPARAM lParam) { m_listeners.Send(message, wParam, lParam); }
    void AskViewsToQuery();

    // Counted; adding subscribes. Null for an unknown symbol.
    CStockKey* AddPoolStockKey(cstr id) { return m_pool.AddPoolStockKey(id); }
    CStockKey* GetPoolStockKey(cstr id) const { return m_pool.GetPoolStockKey(id); }
    void DelPoolStockKey(cstr id) { m_pool.DelPoolStockKey(id); }

    // The last price, else the best bid or ask, else the reference price; 0 without any.
    static double GetPriceNow(const CStockKey& key);
    static int GetDecimalBase(const CStockKey& key);  // 100 for two decimals

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

private:
    CNotifyWindows m_listeners;
    CStockkeyPoolMgr m_pool;
};

CStockMgr2* StockMgr();  // never null; it has its window between Create and Fini
