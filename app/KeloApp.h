#pragma once

#include "platform/core/String.h"
#include "platform/windows/Handle.h"

class IKeloColorSet;
class IKeloFontMgr;
class IKeloHelper;
class IKeloQTHelper;
class IKeloTradeHelper;
class IKeloUitl;
class IMITHost;
class CMenu;
class CWnd;
namespace NyDService {
class INyDService;
}
namespace NyDCmdSvr {
class INyDCmdService;
}

class IKeloAppEvent {
public:
    enum State { Connected = 0, Lost = 1 };

    virtual void OnLoginState(int state) = 0;
    virtual void OnQuoteState(int state) = 0;

protected:
    ~IKeloAppEvent() = default;
};

// The running client, for modules and plug-ins that know none of its classes. Main thread only. While a settings dialog
// is open, functions that open dialogs or pages do nothing.
class IKeloApp {
public:
    enum LoginState { LoggedIn = 0, LoggedOut = 1, NoMainFrame = 2 };
    enum SymbolFunction { TrendPage = 0, TechnicalPage = 1 };
    enum ObjectKind { AlertMgr = 7, SymbolAlertMgr = 17, SymbolAlertData = 18, Util = 20 };

    // Returns LoggedIn, LoggedOut or, while there is no main frame, NoMainFrame.
    virtual int GetAppLoginState() const = 0;
    virtual CString GetAppInfo(cstr key) const = 0;
    virtual CString GetUserValue(cstr key) const = 0;
    // Adds a listener for events of the program; false for null, and for one that was added before.
    virtual bool AddEventSink(IKeloAppEvent* sink) = 0;
    virtual bool RemoveEventSink(IKeloAppEvent* sink) = 0;

    // The interfaces of app/PluginServices.h
    virtual NyDService::INyDService& GetNyDService() = 0;
    virtual NyDCmdSvr::INyDCmdService& GetCmdService() = 0;
    virtual bool GetCmdServiceInit() const = 0;     // true: commands can be created
    virtual bool GetCmdServiceConnect() const = 0;  // true: quotes come, so that commands bring results

    // The interfaces of app/PluginQuotes.h and app/PluginTrade.h
    virtual IKeloHelper& GetHelper() = 0;
    virtual IKeloTradeHelper& GetTradeHelper() = 0;
    virtual IKeloQTHelper& GetQTHelper() = 0;
    virtual IMITHost* GetMITHost() = 0;  // null before the trade windows exist

    // The interfaces of trade/helpers/KeloLook.h
    virtual IKeloColorSet& GetColorSet() = 0;
    virtual IKeloFontMgr& GetFontMgr() = 0;
    virtual IKeloUitl& GetUtil() = 0;
    // Returns the object of an ObjectKind: an IAlertMgr, IKeloSymbolAlertMgr, IKeloSymbolAlertData or IKeloUitl. Null
    // for any other kind.
    virtual void* GetObject(int kind) = 0;

    // CanShowDialog and the functions below work on the first main frame.
    virtual bool CanShowDialog() const = 0;
    virtual bool ExecuteSymbolFunction(cstr symbol, int kind) = 0;
    virtual bool ShowSymbolSearch(HWND parent, CString& symbolId, CString& symbolName) = 0;
    virtual void EditSymbolLists(HWND parent) = 0;
    virtual void AddSymbolsToList(HWND parent, cstr symbols) = 0;
    // Tells all panes that the watch lists have changed. Does nothing unless `changed` is true and `listText` is not
    // empty.
    virtual void OnSymbolListChanged(bool changed, cstr listText) = 0;

    // Returns the menu that a right click on a symbol opens. It belongs to the program, and is valid until the next
    // call. Null without a main frame and for an unknown symbol. TrackPopupMenu sends the commands for symbols to the
    // main frame and all others to `owner`, which gets 0 when nothing was chosen.
    virtual CMenu* GetSymbolMenu(cstr id) = 0;
    virtual void TrackPopupMenu(const CMenu* menu, int x, int y, CWnd* owner) = 0;

protected:
    ~IKeloApp() = default;
};
