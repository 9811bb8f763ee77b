#pragma once

#include "app/PluginInterface.h"
#include "platform/core/Files.h"

// The plug-ins with a window: libraries in the folder "Plugin" beside the program. A command with the plug-in's key
// starts it, and it stays loaded until the end.
class CPluginHost : private IExtUIWindowEvent {
public:
    static constexpr const char* SMART_ORDERS = "ORVIXTRADE";

    CPluginHost(IKeloApp& application, IFrameMgr& manager, Path folder = ProgramFolder() / "Plugin");
    ~CPluginHost();

    // Starts the plug-in named by a text like "?ORVIXTRADE", and shows its window. Nothing happens if it is not
    // installed.
    void PluginCommand(cstr query);
    bool IsInstalled(cstr query) const;
    // True if the program died in a call of this plug-in. It must not be called by itself until the user has started
    // it.
    bool IsKeptOut(cstr query) const;
    // True if the program died last in a call of a plug-in.
    static bool HasEndedProgram();

    bool PreTranslateMessage(MSG* message) const;
    void UIAction(int action, int value) const;

    // HideWindows hides the windows of all plug-ins, and RestoreWindows shows those that it has hidden.
    void HideWindows();
    void RestoreWindows();

    struct SmartOrders {
        bool areWaiting = false;  // the user has smart orders whose conditions are not switched on yet
        double version = 0;       // the plug-in's version
    };
    // Asks the plug-in for smart orders for its version, and whether orders of this user are waiting. The plug-in need
    // not be running.
    SmartOrders AskSmartOrders(cstr mainUid) const;

private:
    struct Plugin {
        void* library = nullptr;
        IExtUIWindow* window = nullptr;  // the plug-in's window object; null once the plug-in has closed it
    };

    void OnWindowEvent(IExtUIWindow* window, int event) override;
    void Start(cstr name, Plugin& plugin);
    void Finish(cstr name, Plugin& plugin);
    static void ShowIfPossible(cstr name, IExtUIWindow* window);
    Path FileOf(cstr key) const;  // returns the library of the plug-in with this key; empty for an unknown key

    IKeloApp& m_application;
    IFrameMgr& m_manager;
    const Path m_folder;
    std::map<CString, Plugin> m_plugins;  // the loaded plug-ins, by the name of their library
    std::vector<IExtUIWindow*> m_hidden;
};
