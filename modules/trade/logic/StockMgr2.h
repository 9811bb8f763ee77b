#pragma once

#include "modules/records/StockkeyPoolMgr.h"
#include "modules/trade/logic/options/OptionSeries.h"
#include "platform/windows/NotifyWindows.h"
#include "platform/windows/Wnd.h"

class CVELSymbolListMgr;

// Posted to the window of TradeHub() after a query or a login: the views for one kind of account must query again.
// lParam is an AccountKind, or 0 for all; wParam a window that need not query again, or 0.
constexpr UINT WM_TRADE_QUERIED = WM_USER + 355;

// Tells all trade windows what became of new orders that got no answer at first. Also sent when new orders got their
// answer while a later sending keeps SendOrder from returning. lParam: const OrderArray*
constexpr UINT WM_ORDERS_LOOKED_UP = WM_USER + 314;

// Tells all trade windows which orders, cancels or changes the broker has accepted or refused, before failures are
// shown. Those that got no answer are reported once their outcome is known. lParam: const OrderArray*
constexpr UINT WM_ORDERS_SETTLED = WM_USER + 315;

// Sent to all trade windows when another login ID starts to trade: another user has logged in, or the active ID was
// switched. The new accounts are already set. Windows must drop orders, drafts, accounts and confirmations of the
// former user, so that the new one cannot send them by mistake.
constexpr UINT WM_OTHER_TRADE_USER = WM_USER + 356;

// Sent to all trade windows and main frames when accounts are logged in or out. wParam is a TradeAccounts; lParam the
// service's ID, a const char*. Back without an earlier Gone means that the server has renewed the session: only windows
// opened meanwhile must then load the accounts.
constexpr UINT WM_TRADE_ACCOUNTS = WM_USER + 358;
enum class TradeAccounts { Gone, Back, Others };

// The hidden window that passes quotes, logins, reports and notices to all trade windows. Also holds the symbols that
// they share. For the main thread only.
class CStockMgr2 : public CWnd {
public:
    BOOL Create(CWnd* manager);
    void Init(CVELSymbolListMgr& lists) { m_lists = &lists; }
    void Fini();

    CVELSymbolListMgr* GetVELSymbolListMgr() const { return m_lists; }  // the lists and symbol table; null before Init

    // Registers a window for the messages of this class. Windows get them in the order of their registration.
    void AddNotifyWnd(HWND window) { m_listeners.Add(window); }
    void RemoveNotifyWnd(HWND window) { m_listeners.Remove(window); }
    void SendNotifyWndMsg(UINT message, WPARAM wParam, LPARAM lParam) { m_listeners.Send(message, wParam, lParam); }
    void AskViewsToQuery();

    // Sets the login ID that trades on this service. The ID is kept after a logout, so that the same user finds his
    // drafts again.
    void SetTradeUser(cstr tsid, cstr uid);
    CString GetTradeUser(cstr tsid = {}) const;  // an empty id means the active service

    // Subscribes a symbol for the trade windows. Null for an unknown symbol. Each successful call needs a call of
    // DelPoolStockKey.
    CStockKey* AddPoolStockKey(cstr id) { return m_pool.AddPoolStockKey(id); }
    CStockKey* GetPoolStockKey(cstr id) const { return m_pool.GetPoolStockKey(id); }
    void DelPoolStockKey(cstr id) { m_pool.DelPoolStockKey(id); }
    int GetStockKeyRefCount(cstr id) const { return m_pool.GetStockKeyRefCount(id); }

    // The symbol with its current quote, without a subscription. For any thread. Null for an unknown symbol.
    static std::unique_ptr<CStockKey> GetNewStockKey(cstr id);

    // The last price, else the best bid or ask, else the reference price; 0 without any.
    static double GetPriceNow(const CStockKey& symbol, CString* text = nullptr);
    static double GetPriceNow(cstr id, CString* text = nullptr);
    static int GetDecimalBase(const CStockKey& symbol);                // 100 if the price has two decimals
    static double StkFieldDouble(const CStockKey& symbol, int field);  // the value of a quote field; 0 if there is none

    // The contracts listed today. The returned references are valid until Fini.
    const CFutOptSymbolArray& arrOption() { return SeriesOf(SymbolType::Option); }
    const CFutOptSymbolArray& arrFutures() { return SeriesOf(SymbolType::Futures); }

    // The yearly interest rate for options: the published one, with which the option table reckons too.
    static double GetRisklessRData(const CStockKey& underlying);

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

private:
    const CFutOptSymbolArray& SeriesOf(int symbolType);

    CNotifyWindows m_listeners;
    CStockkeyPoolMgr m_pool;
    CVELSymbolListMgr* m_lists = nullptr;
    std::map<CString, CString> m_tradeUsers;                     // the login ID that trades on each service
    std::map<std::pair<int, int>, CFutOptSymbolArray> m_series;  // futures and options, by symbol type and date
};

CStockMgr2* TradeHub();  // never null; it has its window between Create and Fini
