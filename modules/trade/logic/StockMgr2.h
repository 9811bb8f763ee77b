#pragma once

#include "modules/records/StockkeyPoolMgr.h"
#include "modules/trade/logic/options/OptionSeries.h"
#include "platform/windows/NotifyWindows.h"
#include "platform/windows/Wnd.h"

class CVELSymbolListMgr;

// Posted to the window of TradeHub() after a query or a login; the views of that market query again unless wParam is
// their own window. lParam is an AccountKind, or 0 for all.
constexpr UINT WM_TRADE_QUERIED = WM_USER + 355;

// Sent to all trade windows at the end of a look-up of orders that got no answer, and with the outcome of new orders
// whose sending can return only after a later one. lParam: const OrderArray*
constexpr UINT WM_ORDERS_LOOKED_UP = WM_USER + 314;

// Sent to all trade windows when orders, cancels or changes are accepted, and once it is known what became of those
// that had no answer, before the failed ones are told. lParam: const OrderArray*
constexpr UINT WM_ORDERS_SETTLED = WM_USER + 315;

// Sent to all trade windows once another login ID trades: after another user's login, and after a switch of the active
// ID. The new accounts are there. What one user has entered or chosen must not stand ready for the next one to send, so
// whoever keeps an order, a draft, an account, an answer or a switch that guards money lets go of it.
constexpr UINT WM_OTHER_TRADE_USER = WM_USER + 356;

// Sent to all trade windows and main frames when the accounts go or come that they may offer. A session that the server
// begins anew brings the same ones Back, and nobody was told that they were Gone: every window stays as it is, but for
// those that were made meanwhile. wParam: a TradeAccounts; lParam: the service's id, a const char*
constexpr UINT WM_TRADE_ACCOUNTS = WM_USER + 358;
enum class TradeAccounts { Gone, Back, Others };

// The hidden window through which the trade windows hear of quotes, logins, reports and notices,
// and the symbol records that they share. Main thread only.
class CStockMgr2 : public CWnd {
public:
    BOOL Create(CWnd* manager);
    void Init(CVELSymbolListMgr& lists) { m_lists = &lists; }
    void Fini();

    CVELSymbolListMgr* GetVELSymbolListMgr() const { return m_lists; }  // with the symbol table; null before Init

    // Windows are told in the order of their registration.
    void AddNotifyWnd(HWND window) { m_listeners.Add(window); }
    void RemoveNotifyWnd(HWND window) { m_listeners.Remove(window); }
    void SendNotifyWndMsg(UINT message, WPARAM wParam, LPARAM lParam) { m_listeners.Send(message, wParam, lParam); }
    void AskViewsToQuery();

    // The login ID whose accounts trade on that service. It stays after a logout: the same user finds his drafts again.
    void SetTradeUser(cstr tsid, cstr uid);
    CString GetTradeUser(cstr tsid = {}) const;  // an empty id means the active service

    // Symbols are counted, and adding one subscribes it. Null for an unknown symbol.
    CStockKey* AddPoolStockKey(cstr id) { return m_pool.AddPoolStockKey(id); }
    CStockKey* GetPoolStockKey(cstr id) const { return m_pool.GetPoolStockKey(id); }
    void DelPoolStockKey(cstr id) { m_pool.DelPoolStockKey(id); }
    int GetStockKeyRefCount(cstr id) const { return m_pool.GetStockKeyRefCount(id); }

    // A record outside the pool, with the quote of this moment; for any thread. Null for an unknown symbol.
    static std::unique_ptr<CStockKey> GetNewStockKey(cstr id);

    // The last price, else the best bid or ask, else the reference price; 0 without any.
    static double GetPriceNow(const CStockKey& symbol, CString* text = nullptr);
    static double GetPriceNow(cstr id, CString* text = nullptr);
    static int GetDecimalBase(const CStockKey& symbol);                // 100 for two decimals
    static double StkFieldDouble(const CStockKey& symbol, int field);  // 0 without a value

    // The contracts that are listed today. What these answer stays where it is until Fini.
    const CFutOptSymbolArray& arrOption() { return SeriesOf(SymbolType::Option); }
    const CFutOptSymbolArray& arrFutures() { return SeriesOf(SymbolType::Futures); }

    static double GetRisklessRData();

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

private:
    const CFutOptSymbolArray& SeriesOf(int symbolType);

    CNotifyWindows m_listeners;
    CStockkeyPoolMgr m_pool;
    CVELSymbolListMgr* m_lists = nullptr;
    std::map<CString, CString> m_tradeUsers;                     // by service
    std::map<std::pair<int, int>, CFutOptSymbolArray> m_series;  // by symbol type and date
};

CStockMgr2* TradeHub();  // never null; it has its window between Create and Fini
