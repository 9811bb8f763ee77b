#pragma once

#include "modules/trade/TradeNotice.h"
#include "platform/core/Calendar.h"
#include "platform/windows/NotifyWindows.h"

#include <map>

// Sent to the windows added to CTradeCenter when orders or fills may have changed.
constexpr UINT WM_TRADE_CENTER_CHANGED = WM_USER + 312;

// An order or a fill, as a chart marks it. Quantities count shares or contracts.
struct OrderMark {
    enum Status : int { Order = 1, Fill = 4 };

    Status status = Order;
    char side = NyT_BS::None;
    int vol = 0, matchVol = 0, cancelVol = 0;
    int priceType = NyT_PT::Limit;  // always Limit for a fill
    double price = 0;
    CTime time;  // when it was placed, or filled

    bool IsWaiting() const { return status == Order && matchVol + cancelVol < vol; }
};

// WebFunctionAnswer: the address for which QueryGenAPIMenuDB has asked the broker. The frame gets it with
// WM_ORDER_RESULTS, as OrderResultKind::WebFunction.
struct WebFunctionAnswer {
    CString name;
    CString xml;  // contains an address under /Info/Data
};

// Gives the day's orders of the active service to windows outside the trade views, such as charts. For the main thread
// only.
class CTradeCenter {
public:
    void AddNotifyWnd(HWND window) { m_windows.Add(window); }
    void RemoveNotifyWnd(HWND window) { m_windows.Remove(window); }

    // Lets GetOrderMarks return marks. To be called with TRUE after a complete login, with FALSE at the logout.
    void SetQueryData(BOOL isAllowed);

    // GetOrderMarks returns the marks that a chart of `symbol` shows, by account ID, the oldest first. Refused orders
    // and orders for a later day have none. Of combinations only the fills are marked, because before a fill their legs
    // have no price.
    std::map<CString, std::vector<OrderMark>> GetOrderMarks(cstr symbol) const;

    // Asks the broker for the address of one of his web pages, such as "eFundWeb", for the user's first account of
    // `accountKind`. FALSE: `frame` will get no answer, and `problem` tells why.
    static BOOL QueryGenAPIMenuDB(HWND frame, cstr name, std::vector<CString> parameters, int accountKind,
                                  CString& problem);

    // Called by CDealMgr and CStockMgr2 only
    void OnAccountsChanged();
    void OnTradeNotice(const TradeNotice& notice);

private:
    CNotifyWindows m_windows;
    bool m_isAllowed = false;
};
