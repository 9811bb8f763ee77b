#include "settings/updates/Updates.h"

#include "app/commands/ManagerCommands.h"
#include "modules/common/Messages.h"
#include "modules/log/Log.h"
#include "modules/login/Login.h"
#include "modules/utility/TextUtil.h"
#include "services/VelcMgr.h"
#include "settings/updates/Components.h"
#include "web/download/VerifyDownload.h"

namespace {

constexpr UINT IDS_CONFIRM_INSTALL = 37043;    // 安裝更新程式會關閉所有Kelo星海策士相關產品 ...
constexpr UINT IDS_INVALID_INSTALLER = 37044;  // %s\n\n無效的更新安裝程式

constexpr const char* NO_FILE_TIME = "19701231235959";

// An update that is installed when the program ends. The keys for checking it are kept here, since they come from the
// login service, which has ended by then.
struct PendingUpdate {
    Path installer;
    FileLabel label;
    CTrustedKeys keys;
};

PendingUpdate& ThePendingUpdate()
{
    static PendingUpdate pending;
    return pending;
}

// Returns the newest version that has a download address.
const std::array<CString, 4>* FindNewestUpdate(const std::vector<UpdateGroup>& offered, cstr key)
{
    const std::array<CString, 4>* newest = nullptr;
    for (const UpdateGroup& group : offered) {
        for (const auto& entry : group.entries) {
            if (EqualsNoCase(group.name, key) && !entry[2].empty() && (!newest || VerStrLarger(entry[1], (*newest)[1])))
                newest = &entry;
        }
    }
    return newest;
}

CString TimeOfConfiguration(cstr name)
{
    const Path file = GetConfig().GetConfigFolder() / name.c_str();
    std::error_code error;
    const auto time = std::filesystem::last_write_time(file, error);
    if (!IsPlainFileName(name) || error)
        return NO_FILE_TIME;
    const auto seconds =
        std::chrono::duration_cast<std::chrono::seconds>(std::chrono::file_clock::to_sys(time).time_since_epoch());
    return CTime(seconds.count()).Format("%Y%m%d%H%M%S");
}

}  // namespace

CUpdates::CUpdates()
{
    Reload();
    VELSSetVerInfoCallback([this](cstr component) {
        const CAppMenuItem* const item = m_map.FindByKey(component);
        return item ? item->version : CString();
    });
    VELSSetCfgInfoCallback(TimeOfConfiguration);
}

void CUpdates::Reload()
{
    m_map.LoadFromRegistry(CRegConfig("AppList"));
    m_map.LoadDownloads();
}

CUpdates::News CUpdates::CheckUpdateItems()
{
    const std::vector<UpdateGroup> offered = VELSGetUpdateInfo();
    News news;
    for (const auto& item : m_map.Items()) {
        const auto* const update = FindNewestUpdate(offered, item->key);
        if (!update)
            continue;
        const auto& [language, version, address, description] = *update;
        news.isListed = true;
        news.version = version;
        if (!description.empty())
            news.descriptions.push_back(description);
        if (&item->download == m_underWay)
            continue;
        // Keeps what was already downloaded of this version. Only the address is updated, in case the server has moved.
        if (item->download.version != version || item->download.state == DownloadRecord::Nothing) {
            item->ResetDownload();
            item->SetDownload(version, language, address);
        } else if (item->download.state == DownloadRecord::Partial) {
            item->download.address = address;
        }
    }
    for (const auto& item : m_map.Items())
        news.state = std::max(news.state, item->download.state);
    return news;
}

// Checks the installer, and asks the program to end. `update` is a copy, since the list of programs may be loaded again
// while the user is asked.
bool CUpdates::InstallUpdate(DownloadRecord update, bool confirm, CWnd* parent)
{
    const auto refuse = [&] {
        if (CAppMenuItem* const item = m_map.FindByKey(update.key))
            item->ResetDownload();
        return false;
    };
    if (confirm && velShowMessage(parent, IDS_CONFIRM_INSTALL, MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2) != IDYES)
        return true;
    const PendingUpdate pending{update.address.c_str(), {update.key, update.version}, CTrustedKeys::Now()};
    if (!FileExists(pending.installer)) {
        velShowMessage(parent, IDS_INVALID_INSTALLER, MB_OK, update.address);
        return refuse();
    }
    if (const auto content = VerifyDownload(pending.installer, pending.label, pending.keys); !content) {
        ShowError(parent, content.error());
        return refuse();
    }
    ThePendingUpdate() = pending;
    GetVelcMgr().GetHost().PostCommand(ManagerCommand::Exit);
    return true;
}

bool RunPendingUpdate()
{
    const PendingUpdate pending = std::exchange(ThePendingUpdate(), {});
    if (pending.installer.empty())
        return false;
    if (const Result<> installed = RunInstaller(pending.installer, pending.label, pending.keys, {}, {}); !installed)
        fmt::print(stderr, "The update was not installed: {}\n", installed.error().detail);
    return !IsSystemPackage(pending.installer);
}
