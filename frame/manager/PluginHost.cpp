#include "frame/manager/PluginHost.h"

#include "modules/log/Log.h"
#include "platform/core/Listeners.h"
#include "platform/settings/CrashNote.h"

#include <dlfcn.h>

namespace {

constexpr std::pair<std::string_view, const char*> libraries[] = {{CPluginHost::SMART_ORDERS, "velOrvixTrade.so"}};

template <class Function>
Function FindExport(void* library, const char* name)
{
    return reinterpret_cast<Function>(dlsym(library, name));
}

CString NameInNotes(cstr library)
{
    return "Plugin\\" + library;
}

// Runs `call`, which enters the code of an add-in. If the program dies there, its note stays behind. An exception must
// not get past `noexcept`, or the note would go before the program does.
template <class Call>
auto InPlugin(cstr library, const Call& call)
{
    const CCrashNote note(NameInNotes(library), "");
    return [&]() noexcept { return call(); }();
}

void* OpenLibrary(const Path& file)
{
    if (!FileExists(file))
        return nullptr;
    const CString name = file.filename().string();
    void* const library = InPlugin(name, [&] { return dlopen(file.c_str(), RTLD_NOW | RTLD_LOCAL); });
    if (!library)
        MainLog().Error("{} was not loaded: {}", name, dlerror());
    return library;
}

void CloseLibrary(cstr name, void* library)
{
    InPlugin(name, [&] { dlclose(library); });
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
        Finish(name, plugin);
        CloseLibrary(name, plugin.library);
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

bool CPluginHost::IsKeptOut(cstr query) const
{
    return IsInstalled(query) && !CCrashNote::GetLeft(NameInNotes(FileOf(query).filename().string())).empty();
}

bool CPluginHost::HasEndedProgram()
{
    return CCrashNote::GetNewestSubject().starts_with(NameInNotes(""));
}

void CPluginHost::PluginCommand(cstr query)
{
    const Path file = FileOf(query);
    const CString name = file.filename().string();
    CCrashNote::Forget(NameInNotes(name));
    if (const auto known = m_plugins.find(name); known != m_plugins.end()) {
        if (!known->second.window)
            Start(name, known->second);
        return ShowIfPossible(name, known->second.window);
    }
    Plugin plugin{OpenLibrary(file)};
    if (!plugin.library)
        return;
    Start(name, plugin);
    if (!plugin.window)
        return CloseLibrary(name, plugin.library);
    m_plugins[name] = plugin;
    InPlugin(name, [&] { plugin.window->Show(true); });
}

void CPluginHost::Start(cstr name, Plugin& plugin)
{
    const auto init = FindExport<PluginExport::Init>(plugin.library, "KeloPluginInit");
    listenerCallers[name] = std::make_shared<ListenerCaller>(
        [library = CString(name)](const std::function<void()>& call) { InPlugin(library, call); });
    InPlugin(name, [&] {
        plugin.window = init ? init(&m_application, &m_manager) : nullptr;
        if (plugin.window)
            plugin.window->Advise(this);
    });
    if (!plugin.window)
        listenerCallers[name].reset();
}

void CPluginHost::Finish(cstr name, Plugin& plugin)
{
    IExtUIWindow* const window = std::exchange(plugin.window, nullptr);
    if (!window)
        return;
    std::erase(m_hidden, window);
    const auto fini = FindExport<PluginExport::Fini>(plugin.library, "KeloPluginFini");
    InPlugin(name, [&] {
        window->Unadvise(this);
        if (fini)
            fini(window);
    });
    listenerCallers[name].reset();
}

void CPluginHost::ShowIfPossible(cstr name, IExtUIWindow* window)
{
    InPlugin(name, [&] {
        if (window && window->CanShow())
            window->Show(true);
    });
}

void CPluginHost::OnWindowEvent(IExtUIWindow* window, int event)
{
    for (auto& [name, plugin] : m_plugins) {
        if (window && event == Closed && plugin.window == window)
            return Finish(name, plugin);
    }
}

bool CPluginHost::PreTranslateMessage(MSG* message) const
{
    return std::ranges::any_of(m_plugins, [&](const auto& entry) {
        const auto take =
            FindExport<PluginExport::PreTranslateMessage>(entry.second.library, "KeloPluginPreTranslateMessage");
        return take && InPlugin(entry.first, [&] { return take(message) != 0; });
    });
}

void CPluginHost::UIAction(int action, int value) const
{
    for (const auto& [name, plugin] : m_plugins) {
        if (const auto act = FindExport<PluginExport::UIAction>(plugin.library, "KeloPluginUIAction"))
            InPlugin(name, [&] { act(action, value); });
    }
}

void CPluginHost::HideWindows()
{
    for (const auto& [name, plugin] : m_plugins) {
        if (!plugin.window)
            continue;
        InPlugin(name, [&] {
            if (plugin.window->IsVisible()) {
                m_hidden.push_back(plugin.window);
                plugin.window->Show(false);
            }
        });
    }
}

void CPluginHost::RestoreWindows()
{
    for (const auto& [name, plugin] : m_plugins) {
        if (std::erase(m_hidden, plugin.window) > 0)
            ShowIfPossible(name, plugin.window);
    }
}

CPluginHost::SmartOrders CPluginHost::AskSmartOrders(cstr mainUid) const
{
    const Path file = FileOf(SMART_ORDERS);
    void* const library = OpenLibrary(file);
    if (!library)
        return {};
    const CString name = file.filename().string();
    SmartOrders orders;
    if (const auto command = FindExport<PluginExport::Cmd>(library, "KeloPluginCmd"))
        orders = InPlugin(name, [&] {
            return SmartOrders{static_cast<int>(command(PluginExport::HasWaitingOrders, mainUid.c_str())) != 0,
                               command(PluginExport::Version, nullptr)};
        });
    CloseLibrary(name, library);
    return orders;
}
