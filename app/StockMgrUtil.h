#pragma once

#include "platform/core/String.h"
#include "platform/windows/Handle.h"

#include <memory>

class CListID;
class CStockKey;
class CStockList;
class CSymbolTableMgr;
class CVELSymbolListMgr;
class CVELTitle;
class CVELTitleMgr;
class CWnd;

// MissingHoldings: what CreateStockList does if an account has no list of holdings: leave the result empty, or take the
// first list of holdings that exists.
enum class MissingHoldings { StayEmpty, TakeFirst };

// The stock manager passes every event on to the registered windows, and provides records, symbol lists and column
// sets. Main thread only.
class CStockMgrUtil {
public:
    // Returns the window to which the service managers send their events.
    virtual CWnd& GetManagerWindow() = 0;

    // Registered windows get WM_QUOTE_EVENT, WM_LOGIN_EVENT and the trade messages, in the order of registration.
    // AddNotifyWnd returns false for a window that is registered already, RemoveNotifyWnd for one that is not.
    virtual bool AddNotifyWnd(HWND window) = 0;
    virtual bool RemoveNotifyWnd(HWND window) = 0;
    virtual bool IsRealTime() const = 0;  // true while quotes arrive

    virtual CVELSymbolListMgr& GetSymbolListMgr() = 0;
    virtual CSymbolTableMgr& GetSymbolTableMgr() = 0;
    virtual CVELTitleMgr& GetTitleMgr() = 0;

    // Writes a field of the symbol into `out`, which is not changed if the look-up fails. `symbol` is an ID or a code.
    virtual bool LookUpSymbolGetString(int field, cstr symbol, cstr exchange, CString& out) const = 0;
    virtual bool LookUpSymbolGetInt(int field, cstr symbol, cstr exchange, int& out) const = 0;
    // Returns the ID without the exchange's suffix, such as "2330" for "2330.TW", unless another symbol could then be
    // meant.
    virtual CString HandleDefaultExchangeSymbol(cstr id) const = 0;
    virtual bool IsSymbolExchAuthorized(cstr symbol) const = 0;
    // Makes a record with the symbol's quotes; null for an unknown symbol.
    virtual std::unique_ptr<CStockKey> CreateStockKey(cstr symbol) const = 0;
    // Returns the first symbol of the list, else of the default list or group, but never an empty text. If `list` does
    // not exist, it is replaced by one that does.
    virtual CString GetValidSymbolID(CListID* list = nullptr) = 0;

    // Functions for symbol lists. If `id` names no list, it is replaced by one that exists. Null or false if there is
    // none.
    virtual std::unique_ptr<CStockList> CreateStockList(CListID& id,
                                                        MissingHoldings missing = MissingHoldings::TakeFirst) = 0;
    // Replaces `id` by a list that exists, if it names none. Returns false if there is no list, and for groups, which
    // are not checked.
    virtual bool GetValidListID(CListID& id) const = 0;
    virtual bool GetDefaultListID(CListID& id) const = 0;
    virtual bool GetDefaultGroupListID(CListID& id) const = 0;
    virtual bool AddSymbolList(const CListID& withNameAndSymbols) = 0;

    // Functions for column sets. CreateTitleList returns the default set if `id` names none.
    virtual std::unique_ptr<CVELTitle> CreateTitleList(cstr id) const = 0;
    virtual bool IsValidTitleID(cstr id) const = 0;
    virtual CString GetDefaultTitleID() const = 0;

protected:
    ~CStockMgrUtil() = default;

    static inline CStockMgrUtil* s_instance = nullptr;
    friend CStockMgrUtil* GetStockMgr();
};

// Returns the stock manager. Null before the program has started, and after it has ended.
inline CStockMgrUtil* GetStockMgr()
{
    return CStockMgrUtil::s_instance;
}
