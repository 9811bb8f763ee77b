#pragma once

#include "modules/trade/TradeNotice.h"
#include "platform/core/Calendar.h"
#include "platform/windows/NotifyWindows.h"

#include <map>

// Sent to the windows of the trade centre when orders or fills may have changed.
constexpr UINT WM_TRADE_CENTER_CHANGED = WM_USER + 312;

// An order or a fill, as a chart marks it. Quantities count shares or contracts.
struct OrderMark {
    enum Status : int { Order = 1, Fill = 4 };

    Status status = Order;
    char side = NyT_BS::None;
    int vol = 0, matchVol = 0, cancelVol = 0;
    int priceType = NyT_PT::Limit;  // a fill's is Limit
    double price = 0;
    CTime time;  // when it was placed, or filled

    bool IsWaiting() const { return status == Order && matchVol + cancelVol < vol; }
};

// The answer of a broker's web function, sent to the frame as WM_ORDER_RESULTS of kind WebFunction.
struct WebFunctionAnswer {
    CString name;
    CString xml;  // an address under /Info/Data
};

// Shows the day's orders of the active service to windows outside the trade views. Main thread only.
class CTradeCenter {
public:
    void AddNotifyWnd(HWND window) { m_windows.Add(window); }
    void RemoveNotifyWnd(HWND window) { m_windows.Remove(window); }

    // On when a login is complete; the logout switches it off. While it is off there are no marks.
    void SetQueryData(BOOL isAllowed);

    // The marks for a quote id, by account id, oldest first; answers at once. Refused orders and those for a later day
    // are left out. An order with two legs has no price in either: only its fills count.
    std::map<CString, std::vector<OrderMark>> GetOrderMarks(cstr symbol) const;

    // Asks the broker for the address of a web function ("eFundWeb"), for the first account of that kind, serving
    // messages meanwhile. FALSE, with the reason, when the frame gets no answer.
    static BOOL QueryGenAPIMenuDB(HWND frame, cstr name, std::vector<CString> parameters, int accountKind,
                                  CString& problem);

    // Called by the trade manager and the stock manager's window
    void OnAccountsChanged();
    void OnTradeNotice(const TradeNotice& notice);

private:
    CNotifyWindows m_windows;
    bool m_isAllowed = false;
};
