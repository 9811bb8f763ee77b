// Downloads files from servers. An unfinished file is stored beside its target as "NAME.vel!": a DownloadRecord, then
// the bytes so far. The target itself is always complete.
#pragma once

#include "platform/core/Files.h"
#include "platform/web/WebFetch.h"
#include "platform/windows/Messaging.h"

#include <thread>

// The file name in an address, or one given by a server. Nothing when the name could lead out of the target's folder.
std::optional<CString> GetSafeFileName(cstr address);

// The state of a download, as it is stored in the partial file.
struct DownloadRecord {
    enum State : std::uint32_t { Nothing, Partial, Complete };
    static constexpr std::size_t STORED_BYTES = 576;

    static std::optional<DownloadRecord> Read(std::string_view bytes);
    static std::optional<DownloadRecord> OfPartialFile(const Path& file);  // nothing: the file is missing or damaged
    std::string Write() const;

    std::time_t GetFileTime() const;  // when the file was changed at the server; 0: unknown
    void SetFileTime(std::time_t time);

    std::uint32_t received = 0;
    std::uint32_t total = 0;  // the size of the file in bytes; 0: unknown
    CString fileTime;         // when the file was changed at the server: yyyymmddhhmmss, UTC
    CString key, version, language;
    CString address;  // the server's address; once the file is complete, its path
    State state = Nothing;
};

class CHttpDownload {
public:
    enum Event { FileTime = 1, Total, Received, Failed, Finished };

    static Path PartialFileOf(const Path& target) { return target.string() + ".vel!"; }

    // Downloads the file, and returns when that has ended. False: it has not come whole. Gives up after 15 s without
    // data.
    bool Fetch(std::stop_token stop = {});

    WebRequest m_request;
    Path m_target;
    bool m_resumes = false;
    int m_kilobitsPerSecond = 0;  // the highest speed of the download, in kilobits per second; 0: no limit
    DownloadRecord m_record;      // the caller sets key, version and language; Fetch fills in the rest
    // called for FileTime, Total and Received
    std::function<void(Event, std::int64_t)> m_onProgress = [](Event, std::int64_t) {};

private:
    bool Receive(const std::stop_token& stop);
    bool Finish();
};

// Runs a CHttpDownload on a thread of its own.
class CHttpDownloadThread {
public:
    // wParam: a CHttpDownload::Event. lParam: seconds since 1970, or bytes. Nothing is posted after Stop.
    static constexpr UINT WM_DOWNLOAD = WM_USER + 424;

    // Downloads the file of `record`, or the rest of it, and tells `window` how it comes. FALSE: there is no address,
    // or a download runs. The record is filled on the caller's thread: before the last event, and in Stop.
    BOOL Start(DownloadRecord& record, const Path& target, HWND window);
    void Stop();
    bool IsRunning() const { return m_isRunning; }

private:
    void FillRecord();

    CHttpDownload m_download;
    DownloadRecord* m_record = nullptr;  // the caller's, until it is filled
    std::atomic<bool> m_isRunning = false;
    std::jthread m_worker;
};
