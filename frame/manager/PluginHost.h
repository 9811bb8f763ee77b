#pragma once

#include "app/PluginInterface.h"
#include "platform/core/Files.h"

// The window plug-ins: libraries in the folder "Plugin" beside the program. A command starts one by the key of its
// table, and it stays loaded until the end.
class CPluginHost : private IExtUIWindowEvent {
public:
    static constexpr const char* SMART_ORDERS = "ORVIXTRADE";
    enum Action : int { LoggedOut = 3, LoggedIn = 5 };

    CPluginHost(IKeloApp& application, IFrameMgr& manager, Path folder = ProgramFolder() / "Plugin");
    ~CPluginHost();

    // "?ORVIXTRADE". An add-in that is not there is passed over.
    void PluginCommand(cstr query);
    bool IsInstalled(cstr query) const;

    bool PreTranslateMessage(MSG* message) const;
    void UIAction(int action, int value) const;

    // For the display modes: RestoreWindows brings back exactly the windows that were visible.
    void HideWindows();
    void RestoreWindows();

    struct SmartOrders {
        bool areWaiting = false;  // smart orders wait for the user
        double version = 0;       // the plug-in's version
    };
    // Asks the smart-order plug-in, which need not be started.
    SmartOrders AskSmartOrders(cstr mainUid) const;

private:
    struct Plugin {
        void* library = nullptr;
        IExtUIWindow* window = nullptr;  // null once the plug-in has closed it
    };

    void OnWindowEvent(IExtUIWindow* window, int event) override;
    void Start(Plugin& plugin);
    void Finish(Plugin& plugin);
    Path FileOf(cstr key) const;  // empty for an unknown key

    IKeloApp& m_application;
    IFrameMgr& m_manager;
    const Path m_folder;
    std::map<CString, Plugin> m_plugins;  // the plug-ins by their library's name, which is also their order
    std::vector<IExtUIWindow*> m_hidden;
};
