/*
 * Replaces configuration files by newer ones from the server, one after the other on a worker
 * thread. Start picks the permitted files, and Update downloads and verifies each and passes its
 * content to ReplaceConfiguration, which backs up the old file and writes the new one. The outcome
 * of each file is posted to the window; a failure does not keep the next file from being tried.
 */
#include "settings/updates/ConfigUpdate.h"

#include "app/settings/Config.h"
#include "modules/log/Log.h"
#include "modules/xml/XmlDoc.h"
#include "web/download/HttpDownload.h"
#include "web/download/VerifyDownload.h"

namespace {

constexpr int KILOBITS_PER_SECOND = 5120;

struct OfferedFile {
    CString name, time, address;
};

Result<> Update(const OfferedFile& offered, const std::stop_token& stop)
{
    CHttpDownload download;
    download.m_request.url = offered.address;
    download.m_target = DataFolder() / "Download" / offered.name.c_str();
    download.m_kilobitsPerSecond = KILOBITS_PER_SECOND;
    if (const Result<> made = MakeFolders(download.m_target.parent_path()); !made)
        return made;
    if (!download.Fetch(stop))
        return Error{0, "not downloaded"};
    // The verified content is held in memory, so the file can be deleted before the content is
    // used.
    const Result<std::string> content = VerifyDownload(download.m_target, {offered.name, offered.time});
    std::error_code ignored;
    std::filesystem::remove(download.m_target, ignored);
    // The offered time is date and time in one string: "20240105093000" is split into 20240105 and
    // 093000.
    return content ? ReplaceConfiguration(offered.name, *content,
                                          CTime(ToInt(offered.time.Left(8)), ToInt(offered.time.Mid(8, 6))))
                   : Result<>(content.error());
}

}  // namespace

void CConfigUpdate::Start(HWND window, const std::vector<UpdateGroup>& offered, const std::vector<CString>& mayReplace,
                          Told told)
{
    std::vector<OfferedFile> files;
    for (const UpdateGroup& group : offered) {
        for (const auto& [name, time, address, unused] : group.entries) {
            // The name becomes part of several paths, so it must be a plain file name.
            if (IsPlainFileName(name) && std::ranges::count(mayReplace, name) > 0 && !address.empty())
                files.push_back({name, time, address});
        }
    }
    Stop();  // two updates at once would damage each other's files
    // Everything is captured by value, since the thread outlives the arguments of Start.
    m_worker = std::jthread([window, files, told](const std::stop_token& stop) {
        for (const OfferedFile& file : files) {
            const Result<> updated = Update(file, stop);
            // After a stop, nothing more is reported, not even for the file just handled.
            if (stop.stop_requested())
                return;
            if (!updated)
                MainLog().Error("{} was not updated: {}", file.name, updated.error().detail);
            PostCall(window, [told, name = file.name, isUpdated = updated.has_value()] { told(name, isUpdated); });
        }
    });
}

Result<> ReplaceConfiguration(cstr name, std::string_view content, CTime time)
{
    // The content is parsed before anything is written, so an unreadable file leaves the old one
    // untouched.
    CXmlDoc document;
    if (const Result<> read = document.LoadStringA(content); !read)
        return read;
    if (document.GetRootNodeName() != "Configuration")
        return Error{0, name + " is no configuration"};

    const Path file = GetConfig().GetConfigFolder() / name.c_str();
    // Without an old file there is nothing to back up. If the backup fails, the old file is not
    // replaced.
    if (const Result<std::string> old = ReadFile(file)) {
        if (const Result<> kept = WriteFileAtomically(DataFolder() / "Backup" / name.c_str(), *old); !kept)
            return kept;
    }
    if (const Result<> written = WriteFileAtomically(file, content); !written)
        return written;
    std::error_code ignored;  // a failure does no harm: the file is only downloaded once more
    // Gives the file the offered time instead of the time of writing.
    std::filesystem::last_write_time(
        file, std::chrono::file_clock::from_sys(std::chrono::sys_seconds(std::chrono::seconds(time.GetTime()))),
        ignored);
    return {};
}
