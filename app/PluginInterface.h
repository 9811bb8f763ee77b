// The interface between a window plug-in and the program. The program exports no symbols, so a plug-in links
// `platform/core` alone and calls only virtual functions. For the main thread.
#pragma once

#include "app/KeloApp.h"
#include "platform/windows/Messaging.h"
#include "protocol/broker/TradeCodes.h"

class IFrameMgr;

// An order as a plug-in describes it.
struct KeloOrderParam {
    int dealType = NyT_DEAL::Securities;
    int tradeType = NyT_TT::WholeLots;
    char side = NyT_BS::None, secondSide = NyT_BS::None;
    int offset = NyT_OFFSET::Automatic, secondOffset = NyT_OFFSET::Automatic;
    int orderType = NyT_OT::Cash;
    int priceType = NyT_PT::Limit;
    char condition = NyT_COND::RestOfDay;
    CString serviceId, accountId;
    CString product, productName, secondProduct;
    int units = 0;  // lots, odd shares or contracts
    double price = 0;
};

// Tells plug-ins about prices and symbols. Symbols are given by their ID in the quote service.
class IKeloHelper {
public:
    // Returns a field of the symbol's quote as text; "--" for an unknown symbol.
    virtual CString GetQuoteFieldString(cstr symbol, int field) const = 0;
    virtual CString GetSpotID(cstr symbol) const = 0;
    virtual CString GetDisplayID(cstr symbol) const = 0;
    virtual double GetNextTickPrice(cstr symbol, bool up, double price) const = 0;
    virtual double GetBarPrice(cstr symbol, char side, int dealType) const = 0;
    virtual double GetSymbolMultiplier(cstr symbol) const = 0;
    virtual int GetMaxVol(int dealType, int tradeType, cstr symbol) const = 0;
    virtual CString FormatPrice(double price) const = 0;
    virtual bool IsNumberText(cstr text) const = 0;
    // CheckTickTime returns false if a trade made at `tickSecs`, in seconds since midnight, is too old to be used.
    // `note` tells what is wrong with the time.
    virtual bool CheckTickTime(int tickSecs, CString& note) const = 0;
    // Returns the symbols of a list, joined with ",". An empty name stands for the first list.
    virtual CString GetSymbolListIDs(cstr list) const = 0;
    virtual CString GetTradeMainUID() const = 0;
    virtual int ShowMessage(HWND parent, cstr text, UINT style) const = 0;
    // Shows the page at `url` or, without one, the text in `html`. A width or height of 0 gives the usual size. Returns
    // true if the user has agreed.
    virtual bool ShowAnnounce(HWND parent, cstr url, cstr html, int width, int height) const = 0;
    virtual void Log(int type, cstr text) const = 0;  // Writes the text to a log. `type` is an IKeloLogHelper::Type

protected:
    ~IKeloHelper() = default;
};

// The trade service of the active broker.
class IKeloTradeHelper {
public:
    struct Account {
        CString id;
        int kind = 0;  // an AccountKind
    };

    virtual int GetSupportTrade() const = 0;
    virtual bool HasTradeAccount(int dealType) const = 0;
    virtual std::vector<Account> GetAccounts() const = 0;
    // With `flag` 1, returns whether the account may send orders. -1 if the user has no such account.
    virtual int IsUserAccount(cstr uid, cstr accountId, int kind, int flag) const = 0;
    // Sends the orders for securities, futures and options without asking the user. Leaves out all others, such as
    // those for sub-brokerage. Returns how many it has passed on.
    virtual int SendSpecialOrder(const std::vector<KeloOrderParam>& orders) const = 0;
    virtual std::optional<int> GetDealType(cstr symbol) const = 0;
    virtual std::optional<CString> GetSampleSymbol(int dealType) const = 0;
    virtual std::vector<CString> GetDefaultFuturesSymbols() const = 0;
    virtual bool GetPriceSettingFlag(int dealType) const = 0;

protected:
    ~IKeloTradeHelper() = default;
};

class IExtUIWindow;

// IExtUIWindowEvent: what a plug-in's window tells the program.
class IExtUIWindowEvent {
public:
    enum Event : int { Closed = 2 };

    virtual void OnWindowEvent(IExtUIWindow* window, int event) = 0;

protected:
    ~IExtUIWindowEvent() = default;
};

// The window object of a plug-in, which draws and owns its windows itself.
class IExtUIWindow {
public:
    virtual void Show(bool show) = 0;
    virtual bool IsVisible() const = 0;
    virtual bool CanShow() const = 0;
    virtual void Advise(IExtUIWindowEvent* events) = 0;
    virtual void Unadvise(IExtUIWindowEvent* events) = 0;

protected:
    ~IExtUIWindow() = default;
};

// Functions that a plug-in exports by name, with C linkage. All but the first may be missing.
namespace PluginExport {
// Exported as "KeloPluginInit". Returns null if the plug-in does not want to run.
using Init = IExtUIWindow* (*)(IKeloApp*, IFrameMgr*);
// Exported as "KeloPluginFini".
using Fini = void (*)(IExtUIWindow*);
// Exported as "KeloPluginPreTranslateMessage". Returns 0 if the plug-in did not use the message.
using PreTranslateMessage = int (*)(MSG*);
// Exported as "KeloPluginUIAction".
using UIAction = void (*)(int action, int value);
// Exported as "KeloPluginCmd".
using Cmd = double (*)(int command, const char* text);
}  // namespace PluginExport
