// The interface between a window plug-in and the program. The program exports no symbols, so a plug-in links
// `platform/core` alone and calls only virtual functions. For the main thread.
//
// What a plug-in can't expect:
// - After KeloPluginFini its library stays loaded, but listeners that the plug-in has left behind are not called.
// - If the program dies in a plug-in, the plug-in is not called at the next start until the user opens it.
// - There is no timer. IFrameMgr::GetServerTime tells the time; IServerTimeNotify is for the program alone.
// - IKeloApp::TrackPopupMenu wants a window of the program as its owner, such as IFrameMgr::GetManagerWindow. That
//   window gets the chosen command, so a plug-in can offer the entries of GetSymbolMenu, and none of its own.
// - An order that was answered with SendState::Unknown is looked up by the program, which shows the outcome to the user
//   but tells no plug-in.
#pragma once

#include "app/KeloApp.h"
#include "app/PluginQuotes.h"
#include "app/PluginServices.h"
#include "app/PluginTrade.h"
#include "platform/windows/Messaging.h"

class IFrameMgr;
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
// Exported as "KeloPluginUIAction". Tells the plug-in what has happened. With TradeInfoChanged, `value` is the number
// of the exchange; else it is 0.
using UIAction = void (*)(int action, int value);
enum Action : int { LoggedOut = 3, LoggedIn = 5, TradeInfoChanged = 9 };
// Exported as "KeloPluginCmd". Answers a question of the program, which also comes while the plug-in is not running.
using Cmd = double (*)(int question, const char* user);
enum Question : int {
    HasWaitingOrders = 0,  // returns 1 if `user` has smart orders that are not switched on yet
    Version = 1,           // returns the plug-in's version; `user` is null
};
}  // namespace PluginExport
