#include "frame/manager/PluginHost.h"

#include "modules/log/Log.h"

#include <dlfcn.h>

namespace {

constexpr std::pair<std::string_view, const char*> libraries[] = {{CPluginHost::SMART_ORDERS, "velOrvixTrade.so"}};

template <class Function>
Function FindExport(void* library, const char* name)
{
    return reinterpret_cast<Function>(dlsym(library, name));
}

void* OpenLibrary(const Path& file)
{
    if (!FileExists(file))
        return nullptr;
    void* const library = dlopen(file.c_str(), RTLD_NOW | RTLD_LOCAL);
    if (!library)
        MainLog().Error("{} was not loaded: {}", file.filename().string(), dlerror());
    return library;
}

}  // namespace

CPluginHost::CPluginHost(IKeloApp& application, IFrameMgr& manager, Path folder)
    : m_application(application)
    , m_manager(manager)
    , m_folder(std::move(folder))
{
}

CPluginHost::~CPluginHost()
{
    for (auto& [name, plugin] : m_plugins) {
        Finish(plugin);
        dlclose(plugin.library);
    }
}

// Returns the library of the plug-in that `query` names. Empty for a key that is not in `libraries`: the command may
// come from a web page, which must not load any other file.
Path CPluginHost::FileOf(cstr query) const
{
    const auto known = std::ranges::find(libraries, query.substr(std::min(query.find_first_not_of('?'), query.size())),
                                         &std::pair<std::string_view, const char*>::first);
    return known == std::end(libraries) ? Path() : m_folder / known->second;
}

bool CPluginHost::IsInstalled(cstr query) const
{
    return FileExists(FileOf(query));
}

void CPluginHost::PluginCommand(cstr query)
{
    const Path file = FileOf(query);
    const CString name = file.filename().string();
    if (const auto known = m_plugins.find(name); known != m_plugins.end()) {
        if (!known->second.window)
            Start(known->second);
        if (known->second.window && known->second.window->CanShow())
            known->second.window->Show(true);
        return;
    }
    Plugin plugin{OpenLibrary(file)};
    if (!plugin.library)
        return;
    Start(plugin);
    if (!plugin.window) {
        dlclose(plugin.library);
        return;
    }
    m_plugins[name] = plugin;
    plugin.window->Show(true);
}

void CPluginHost::Start(Plugin& plugin)
{
    if (const auto init = FindExport<PluginExport::Init>(plugin.library, "KeloPluginInit"))
        plugin.window = init(&m_application, &m_manager);
    if (plugin.window)
        plugin.window->Advise(this);
}

void CPluginHost::Finish(Plugin& plugin)
{
    IExtUIWindow* const window = std::exchange(plugin.window, nullptr);
    if (!window)
        return;
    std::erase(m_hidden, window);
    window->Unadvise(this);
    if (const auto fini = FindExport<PluginExport::Fini>(plugin.library, "KeloPluginFini"))
        fini(window);
}

void CPluginHost::OnWindowEvent(IExtUIWindow* window, int event)
{
    for (auto& [name, plugin] : m_plugins) {
        if (window && event == Closed && plugin.window == window)
            return Finish(plugin);
    }
}

bool CPluginHost::PreTranslateMessage(MSG* message) const
{
    return std::ranges::any_of(m_plugins, [&](const auto& entry) {
        const auto take =
            FindExport<PluginExport::PreTranslateMessage>(entry.second.library, "KeloPluginPreTranslateMessage");
        return take && take(message) != 0;
    });
}

void CPluginHost::UIAction(int action, int value) const
{
    for (const auto& [name, plugin] : m_plugins) {
        if (const auto act = FindExport<PluginExport::UIAction>(plugin.library, "KeloPluginUIAction"))
            act(action, value);
    }
}

void CPluginHost::HideWindows()
{
    for (const auto& [name, plugin] : m_plugins) {
        if (plugin.window && plugin.window->IsVisible()) {
            m_hidden.push_back(plugin.window);
            plugin.window->Show(false);
        }
    }
}

void CPluginHost::RestoreWindows()
{
    for (IExtUIWindow* window : std::exchange(m_hidden, {})) {
        if (window->CanShow())
            window->Show(true);
    }
}

CPluginHost::SmartOrders CPluginHost::AskSmartOrders(cstr mainUid) const
{
    void* const library = OpenLibrary(FileOf(SMART_ORDERS));
    if (!library)
        return {};
    constexpr int hasWaitingOrders = 0, version = 1;
    SmartOrders orders;
    if (const auto command = FindExport<PluginExport::Cmd>(library, "KeloPluginCmd"))
        orders = {static_cast<int>(command(hasWaitingOrders, mainUid.c_str())) != 0, command(version, nullptr)};
    dlclose(library);
    return orders;
}
