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

// MissingHoldings: what a list of holdings becomes when there are none of that account.
enum class MissingHoldings { StayEmpty, TakeFirst };

// The stock manager: brings every event to every window and hands out records, lists and column sets.
// For the main thread.
class CStockMgrUtil {
public:
    // The service managers send their events here.
    virtual CWnd& GetManagerWindow() = 0;

    // Registered windows get WM_QUOTE_EVENT, WM_LOGIN_EVENT and the trade messages, in the order of registration.
    // False: it was registered already, or was not.
    virtual bool AddNotifyWnd(HWND window) = 0;
    virtual bool RemoveNotifyWnd(HWND window) = 0;
    virtual bool IsRealTime() const = 0;  // quotes are flowing

    virtual CVELSymbolListMgr& GetSymbolListMgr() = 0;
    virtual CSymbolTableMgr& GetSymbolTableMgr() = 0;
    virtual CVELTitleMgr& GetTitleMgr() = 0;

    // Symbols. A look-up takes an ID or a code, and leaves `out` alone when it fails.
    virtual bool LookUpSymbolGetString(int field, cstr symbol, cstr exchange, CString& out) const = 0;
    virtual bool LookUpSymbolGetInt(int field, cstr symbol, cstr exchange, int& out) const = 0;
    virtual CString HandleDefaultExchangeSymbol(cstr id) const = 0;  // drops a suffix that the id does not need
    virtual bool IsSymbolExchAuthorized(cstr symbol) const = 0;
    virtual std::unique_ptr<CStockKey> CreateStockKey(cstr symbol) const = 0;  // null: unknown
    // The first symbol of the list, else of the default list or group; never empty. Repairs `list` like
    // CreateStockList.
    virtual CString GetValidSymbolID(CListID* list = nullptr) = 0;

    // Symbol lists. An ID that names nothing is changed to one that does; null or false when there is none.
    virtual std::unique_ptr<CStockList> CreateStockList(CListID& id,
                                                        MissingHoldings missing = MissingHoldings::TakeFirst) = 0;
    virtual bool GetValidListID(CListID& id) const = 0;  // false also for groups, which it does not check
    virtual bool GetDefaultListID(CListID& id) const = 0;
    virtual bool GetDefaultGroupListID(CListID& id) const = 0;
    virtual bool AddSymbolList(const CListID& withNameAndSymbols) = 0;

    // Column sets. One that does not exist gives the default set.
    virtual std::unique_ptr<CVELTitle> CreateTitleList(cstr id) const = 0;
    virtual bool IsValidTitleID(cstr id) const = 0;
    virtual CString GetDefaultTitleID() const = 0;

protected:
    ~CStockMgrUtil() = default;

    static inline CStockMgrUtil* s_instance = nullptr;
    friend CStockMgrUtil* GetStockMgr();
};

// Null before the start and after the end.
inline CStockMgrUtil* GetStockMgr()
{
    return CStockMgrUtil::s_instance;
}
