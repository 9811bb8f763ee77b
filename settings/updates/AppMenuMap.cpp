/*
 * Keeps the installed programs of the family in the configuration under "AppList", one section per
 * key, and connects each with the download of its update. RegisterProgram writes a section, and
 * LoadFromRegistry turns the sections into menu items. LoadDownloads then assigns the files in the
 * download folder to these items, so it finds nothing unless LoadFromRegistry has run before. The
 * two sides share a file name: GetDownloadPath composes it from key, language and version, and
 * LoadDownloads takes it apart again.
 */
#include "settings/updates/AppMenuMap.h"

#include "app/settings/VersionInfo.h"
#include "modules/utility/FileUtil.h"
#include "modules/utility/TextUtil.h"
#include "platform/core/Calendar.h"
#include "platform/system/Launch.h"
#include "settings/updates/Components.h"

#include <unistd.h>

namespace {

constexpr const char* PARTIAL_EXTENSION = ".vel!";
constexpr const char* USUAL_NAME = "VelSetup.run";

Path DownloadFolder()
{
    return DataFolder() / "Download";
}

// Accepts only programs in our own folder or among the installed components, since any program can write into the list.
Path FindExecutable(cstr stored)
{
    const Path own = ProgramFolder();
    const Path components = DataFolder() / "Components";
    // A relative entry counts from the program folder, an absolute one stays as it is.
    const Path file = Path(stored.c_str()).is_absolute() ? Path(stored.c_str()) : own / stored.c_str();
    const bool isAllowed = IsInsideFolder(file, own) || IsInsideFolder(file, components);
    // An empty entry would stand for the program folder itself, so it is refused. An empty result
    // makes LoadFromRegistry leave the program out.
    return !stored.empty() && isAllowed && FileExists(file) && access(file.c_str(), X_OK) == 0 ? file : Path();
}

std::vector<CAppHistRec> ReadHistory(const CRegConfig& entry)
{
    std::vector<CAppHistRec> history;
    for (cstr name : entry.GetNames("History")) {
        const std::vector<CString> parts = Split(entry.Load("History", name, ""), ',');
        // RegisterProgram writes date, version and language, so "D,1.12,L" gives {D, 1.12} and the
        // language is dropped. Entries without a comma or with version "0.00" are skipped.
        if (parts.size() > 1 && parts[1] != "0.00")
            history.push_back({parts[0], parts[1]});
    }
    return history;
}

DownloadRecord RecordOfInstaller(const Path& file)
{
    std::error_code ignored;
    const auto size = static_cast<std::uint32_t>(std::filesystem::file_size(file, ignored));
    // The file clock has an epoch of its own, so the time is converted to the system clock before
    // its seconds are counted.
    const auto time = std::chrono::file_clock::to_sys(std::filesystem::last_write_time(file, ignored));
    DownloadRecord record{size, size};
    record.SetFileTime(std::chrono::duration_cast<std::chrono::seconds>(time.time_since_epoch()).count());
    // Here the address is the local path, not one on the web. ResetDownload relies on this when it
    // deletes a complete download.
    record.address = file.string();
    record.state = DownloadRecord::Complete;
    return record;
}

}  // namespace

std::optional<Path> GetDownloadPath(const DownloadRecord& record)
{
    // Key K, language L and version 1.13 give "K_L_1.13_", followed by the file name from the
    // address or, if that has no usable one, by USUAL_NAME.
    const CString prefix = fmt::format("{}_{}_{}_", record.key, record.language, record.version);
    const CString name = prefix + GetSafeFileName(record.address).value_or(USUAL_NAME);
    // The check covers the whole name, because key, language and version become part of the path
    // too. The folder is made here, so that callers can write to the result at once.
    if (!IsPlainFileName(name) || !MakeFolders(DownloadFolder()))
        return std::nullopt;
    return DownloadFolder() / name.c_str();
}

void RegisterProgram(cstr key, const RegisteredProgram& program)
{
    const CRegConfig entry("AppList\\" + key);
    const auto stored = [&](const char* name) { return entry.Load("", name, ""); };
    // With an unchanged version, the history and the installation date stay as they are, and only
    // the values at the end are written again.
    if (stored("Version") != program.version) {
        if (!stored("Version").empty()) {
            // The number of existing entries gives the next name: after Hist0 and Hist1 comes
            // Hist2. This must come before the new values are saved, since it reads the old date,
            // version and language from the same section.
            entry.Save("History", fmt::format("Hist{}", entry.GetNames("History").size()),
                       Join({stored("InstallDate"), stored("Version"), stored("Lang")}, ","));
        }
        entry.Save("", "InstallDate", CTime::GetCurrentTime().GetDate());
    }
    // enters the program in the list, without which LoadFromRegistry does not find it
    CRegConfig("AppList").Save("", key, 1);
    const std::pair<const char*, cstr> values[] = {{"Name", program.name},
                                                   {"Executable", program.executable},
                                                   {"Version", program.version},
                                                   {"Lang", program.language},
                                                   {"CfgFile", program.configFile}};
    for (const auto& [name, value] : values)
        entry.Save("", name, value);
}

bool RegisterComponent(cstr key)
{
    const auto component = InstalledComponent::Find(key);
    // No configuration file is passed, so RegisterProgram stores an empty "CfgFile".
    if (component)
        RegisterProgram(key,
                        {component->name, component->executable.string(), component->version, component->language});
    return component.has_value();
}

bool CAppMenuItem::Launch(const std::vector<CString>& arguments) const
{
    // The executable may be empty for this program's own item, which LoadFromRegistry keeps even
    // then.
    return !executable.empty() && StartProgram(executable, arguments);
}

void CAppMenuItem::ResetDownload()
{
    std::error_code ignored;
    // A complete download is deleted by its address, but only inside the download folder. For a
    // partial one the path is worked out anew from the record, so key, language, version and
    // address must still be those with which it was begun.
    if (download.state == DownloadRecord::Complete && IsInsideFolder(download.address.c_str(), DownloadFolder()))
        std::filesystem::remove(download.address.c_str(), ignored);
    else if (const auto target = GetDownloadPath(download); download.state == DownloadRecord::Partial && target)
        std::filesystem::remove(CHttpDownload::PartialFileOf(*target), ignored);
    download = {};
}

void CAppMenuItem::SetDownload(cstr newVersion, cstr newLanguage, cstr address)
{
    // State and sizes stay as they were; only what GetDownloadPath needs is set.
    download.key = key;
    download.version = newVersion;
    download.language = newLanguage;
    download.address = address;
}

bool CAppMenuMap::LoadFromRegistry(const CRegConfig& list)
{
    // This destroys the items, so pointers from earlier Find calls are no longer valid.
    m_items.clear();
    for (cstr key : list.GetNames("")) {
        const auto stored = [&](const char* name) { return list.Load(key, name, ""); };
        auto item = std::make_unique<CAppMenuItem>();
        item->executable = FindExecutable(stored("Executable"));
        // Other programs need a usable executable to be listed, but this one is kept without it.
        if (item->executable.empty() && !EqualsNoCase(key, APPID))
            continue;
        // Keys are kept in upper case. FindByKey compares with == and does not convert its
        // argument.
        item->key = ToUpper(key);
        item->name = stored("Name").empty() ? item->key : stored("Name");
        item->version = stored("Version");
        item->language = stored("Lang");
        item->installDate = stored("InstallDate");
        item->configFile = stored("CfgFile");
        item->history = ReadHistory(CRegConfig("AppList\\" + key));
        // Counts only the items taken so far, so entries that were skipped leave no gap: the first
        // item gets 1900, the second 1901.
        item->commandId = FIRST_COMMAND + static_cast<UINT>(m_items.size());
        m_items.push_back(std::move(item));
    }
    return !m_items.empty();
}

bool CAppMenuMap::LoadDownloads()
{
    bool hasFound = false;
    std::error_code none;
    const auto take = [&](const DownloadRecord& record, DownloadRecord::State state) {
        CAppMenuItem* const item = FindByKey(record.key);
        // Refuses a download for an unknown program, one that is not newer than the installed
        // version, and one whose state ranks below that of the download the item already has.
        if (!item || !VerStrLarger(record.version, item->version) || item->download.state > state)
            return false;
        item->download = record;
        item->download.state = state;
        return hasFound = true;
    };
    // With an error code, a missing folder gives an empty range instead of an exception.
    const std::filesystem::directory_iterator folder(DownloadFolder(), none);
    // The paths are collected first, because the loop deletes files and a directory iterator need
    // not cope with that.
    for (const Path& file : std::vector<Path>(begin(folder), end(folder))) {
        if (EqualsNoCase(file.extension().string(), PARTIAL_EXTENSION)) {
            // A partial file that cannot be read or is not wanted is deleted, whereas a complete
            // one that is refused below stays on disk.
            const std::optional<DownloadRecord> record = DownloadRecord::OfPartialFile(file);
            if (!record || !take(*record, DownloadRecord::Partial))
                std::filesystem::remove(file, none);
            continue;
        }
        // Reads component, language and version from the file's name, KEY_LANGUAGE_VERSION_NAME.
        if (const std::vector<CString> parts = Split(file.filename().string(), '_'); parts.size() >= 4) {
            DownloadRecord record = RecordOfInstaller(file);
            // Only the first three parts count, so the name at the end may contain underscores
            // itself.
            record.key = parts[0];
            record.language = parts[1];
            record.version = parts[2];
            if (record.total > 0)
                take(record, DownloadRecord::Complete);
        }
    }
    return hasFound;
}

CAppMenuItem* CAppMenuMap::FindByKey(cstr key) const
{
    const auto found = std::ranges::find(m_items, key, [](const auto& item) { return item->key; });
    return found == m_items.end() ? nullptr : found->get();
}

CAppMenuItem* CAppMenuMap::FindByCommand(UINT id) const
{
    const auto found = std::ranges::find(m_items, id, [](const auto& item) { return item->commandId; });
    return found == m_items.end() ? nullptr : found->get();
}

// If several installers are ready, the first in the order of the list is returned.
CAppMenuItem* CAppMenuMap::FindReadyInstaller() const
{
    const auto found =
        std::ranges::find(m_items, DownloadRecord::Complete, [](const auto& item) { return item->download.state; });
    return found == m_items.end() ? nullptr : found->get();
}
