// What add-ins may ask about prices and symbols. For the main thread. Symbols are given by their ID in the quote
// service, fields by a Field (protocol/feed/Fields.h). A price that is a whole number is scaled by the symbol's
// decimals.
#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"
#include "platform/windows/Handle.h"

// One of the program's logs.
class IKeloLogHelper {
public:
    enum Type : int { Detail = 1, Info = 2, Error = 3 };  // any other number stands for a measured time

    virtual void Log(int type, cstr text) const = 0;

protected:
    ~IKeloLogHelper() = default;
};

// The symbols whose quotes and trades the program keeps up to date. An add-in adds those that it wants to follow. For a
// symbol that nobody has added, functions that return an int return NO_VALUE, and texts are "--".
class IKeloStockPool {
public:
    virtual bool AddSymbol(cstr symbol) = 0;     // false for an unknown symbol
    virtual void RemoveSymbol(cstr symbol) = 0;  // call this once for each successful AddSymbol
    virtual bool HasSymbol(cstr symbol) const = 0;

    // The quote. GetFieldString sets `text` to the value as the user reads it, and returns the value.
    virtual int GetField(cstr symbol, int field) const = 0;
    virtual int GetFieldString(cstr symbol, int field, CString& text) const = 0;

    // Today's single trades, and the other series of a TickSeries. GetTickCount also reads what is new. GetTickField
    // counts the records from 0, GetTickFieldString from 1.
    virtual int GetTickCount(cstr symbol, int series) const = 0;  // 0 for a symbol that nobody has added
    virtual int GetTickField(cstr symbol, int series, int index, int field) const = 0;
    virtual int GetTickFieldString(cstr symbol, int series, int number, int field, CString& text) const = 0;

    // The prices that the exchange allows
    virtual int GetDecimalPt(cstr symbol) const = 0;                // 0 for a symbol that nobody has added
    virtual int FindSpread(cstr symbol, int price) const = 0;       // the size of a step at that price
    virtual int FindUpperPrice(cstr symbol, int price) const = 0;   // the next price above
    virtual int FindLowerPrice(cstr symbol, int price) const = 0;   // the next price below
    virtual int CheckUpperPrice(cstr symbol, int price) const = 0;  // `price` if it is allowed, else the next one above
    virtual CString GetPriceString(cstr symbol, int price) const = 0;

protected:
    ~IKeloStockPool() = default;
};

// Names of symbols, and the quantities in which they are ordered. `dealType` is a NyT_DEAL, `tradeType` a NyT_TT.
class IKeloSymbleHelper {
public:
    // Functions for fields that need no quote. `symbol` may also be a code, which is looked up on `exchange` or, if
    // that is empty, on the user's exchanges.
    virtual std::optional<CString> LookUpSymbolString(int field, cstr symbol, cstr exchange) const = 0;
    virtual CString GetStockFieldString(int field, cstr symbol) const = 0;  // "--" without a value

    // GetSymbolFullID finds the ID of a code, which may be a code for orders; an empty `market` stands for all. Both
    // functions return an empty text unless the symbol is of this SymbolType.
    virtual CString GetSymbolFullID(cstr code, cstr market, int symbolType) const = 0;
    virtual CString GetTradeSymbolName(cstr symbol, int symbolType) const = 0;
    virtual CString GetDisplayID(cstr symbol) const = 0;  // for a continuous contract, the ID of its current month

    virtual int GetVolUnit(int dealType, int tradeType, cstr symbol) const = 0;  // how many shares a lot has
    virtual CString GetVolUnitTypeString(int dealType, int tradeType, cstr symbol) const = 0;  // 張, 股 or 口
    virtual int GetMaxVol(int dealType, int tradeType, cstr symbol) const = 0;  // the most that an order may have

    // Returns the broker's notice about a stock whose trading is restricted; nullopt for all others.
    virtual std::optional<CString> CheckDisposalStock(cstr symbol) const = 0;

protected:
    ~IKeloSymbleHelper() = default;
};

// Prices and symbols, and the way to the interfaces above.
class IKeloHelper {
public:
    struct Symbol {
        CString id, info;  // `info` is its code and name, as "2330 台積電"
    };
    enum QuickTradeText { Risks = 0, RisksOfKeys = 1, Help = 2 };

    virtual IKeloSymbleHelper& GetSymbleHelper() = 0;
    virtual IKeloStockPool& GetStockPool() = 0;
    virtual const IKeloLogHelper& GetWTLogHelper() const = 0;   // the log "WTrade"
    virtual const IKeloLogHelper& GetMITLogHelper() const = 0;  // the log "MITrade"

    // Prices
    virtual double GetPriceNow(cstr symbol) const = 0;  // the last price, else the best bid or ask, else the reference
    // GetBarPrice returns the price that an order form suggests for a new order, as the user has set it.
    virtual double GetBarPrice(cstr symbol, char side, int dealType) const = 0;
    // GetNextTickPrice returns the next price that the exchange allows, within the day's limits. The difference between
    // two products has no limits, and a step is 1.
    virtual double GetNextTickPrice(cstr symbol, bool up, double price, cstr secondProduct = {}) const = 0;
    virtual double GetSymbolMultiplier(cstr symbol) const = 0;  // NT$ that one point is worth; 1 unless a contract
    virtual int GetDecimalBase(cstr symbol) const = 0;          // 100 if the price has two decimals
    static bool IsEqualPrice(double a, double b) { return a - b < 1e-7 && b - a < 1e-7; }
    static bool IsGreaterOrEqualPrice(double a, double b) { return a > b || IsEqualPrice(a, b); }
    static bool IsLessOrEqualPrice(double a, double b) { return a < b || IsEqualPrice(a, b); }
    // CheckTickTime returns false if a trade made at `tickSecs`, in seconds since midnight, is too old to be used.
    // `note` tells what is wrong with the time.
    virtual bool CheckTickTime(int tickSecs, CString& note) const = 0;

    // Values as the user reads them; "--" for an unknown symbol or a value that is missing. FormatSourceValue writes a
    // price of the quote, FormatComputedValue one that the add-in has worked out.
    virtual CString GetQuoteFieldString(cstr symbol, int field) const = 0;
    virtual CString FormatSourceValue(cstr symbol, int field) const = 0;
    virtual CString FormatComputedValue(cstr symbol, int price) const = 0;
    virtual CString FormatPrice(double price) const = 0;  // with at most four decimals, and no zeros at the end
    virtual bool IsNumberText(cstr text) const = 0;

    // Symbols
    // ResolveSymbol finds the symbol that a typed text means. If that is not clear, the user is asked; without `parent`
    // the result is then empty.
    virtual std::optional<Symbol> ResolveSymbol(HWND parent, cstr typed) const = 0;
    virtual CString GetSpotID(cstr symbol) const = 0;
    virtual CString GetTradeID(cstr symbol) const = 0;  // the code for orders; empty if the symbol can't be traded
    // The spread of two months of one future; nullopt if there is none.
    virtual std::optional<CString> MakeFutureMProdID(cstr nearMonth, cstr farMonth) const = 0;
    // The symbols of a list, or those that the user holds in his accounts of an AccountKind; joined with ",". An empty
    // name stands for the first list.
    virtual CString GetSymbolListIDs(cstr list) const = 0;
    virtual CString GetTSSymbolLists(int accountKind) const = 0;

    // The user, and what he sees
    virtual CString GetTradeMainUID() const = 0;
    virtual HWND GetCurrentMainFrame() const = 0;                           // the main window that was used last
    virtual std::vector<COLORREF> LoadSymbolColorList(int list) const = 0;  // one of the palettes 0 to 2
    virtual int ShowMessage(HWND parent, cstr text, UINT style) const = 0;
    // Shows the page at `url` or, without one, the text in `html`. A width or height of 0 gives the usual size. Returns
    // true if the user has agreed.
    virtual bool ShowAnnounce(HWND parent, cstr url, cstr html, int width, int height) const = 0;
    // Shows a QuickTradeText, what the broker says about quick orders. Returns false if the user does not agree.
    virtual bool ShowQuickTradeHelp(int text, HWND parent) const = 0;

protected:
    ~IKeloHelper() = default;
};
