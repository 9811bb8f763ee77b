/*
 * Fetches a file over HTTP into a partial file, which is a record of 576 bytes and then the
 * content, and copies the content to the target once it is whole. Fetch decides from the stored
 * record whether an earlier start can go on, Receive appends what comes and updates the record
 * after each piece, and Finish makes the target. CHttpDownloadThread does this on a worker,
 * reports by window messages, and hands the record back when the worker has finished with it.
 */
#include "web/download/HttpDownload.h"

#include "platform/core/FileCopy.h"
#include "platform/core/ScopeExit.h"

#include <fcntl.h>
#include <fmt/chrono.h>
#include <fstream>
#include <unistd.h>

namespace {

constexpr std::string_view marker = "QUORBIT!";
constexpr std::size_t receivedAt = 0, totalAt = 4, markerAt = 564, stateAt = 572;
constexpr std::int64_t mostBytes = std::numeric_limits<std::uint32_t>::max();

struct TextField {
    CString DownloadRecord::*member;
    std::size_t at, mostBytes;
};

// A zero byte follows each text even at its full length, and Read cuts the text there: fileTime
// can fill bytes 8 to 22, byte 23 stays zero, and key begins at 24. Longer texts are cut when
// written.
constexpr TextField textFields[] = {{&DownloadRecord::fileTime, 8, 15},
                                    {&DownloadRecord::key, 24, 11},
                                    {&DownloadRecord::version, 36, 7},
                                    {&DownloadRecord::language, 44, 7},
                                    {&DownloadRecord::address, 52, 511}};

// Returns early when a stop is requested. Nobody notifies the condition, and the predicate, which
// stays false, keeps a chance wakeup from ending the wait.
void Pause(std::chrono::microseconds time, const std::stop_token& stop)
{
    std::mutex mutex;
    std::unique_lock lock(mutex);
    std::condition_variable_any().wait_for(lock, stop, time, [] { return false; });
}

bool WriteAt(int file, std::size_t place, std::string_view bytes)
{
    return pwrite(file, bytes.data(), bytes.size(), static_cast<off_t>(place)) == std::ssize(bytes);
}

}  // namespace

std::optional<CString> GetSafeFileName(cstr address)
{
    const CString path = address.substr(0, address.find_first_of("?#"));
    const CString name = Trimmed(path.substr(path.find_last_of("/\\") + 1));  // as a file window does
    // The letter is unsigned, or bytes beyond ASCII would be negative where char is signed, and be
    // refused as control characters.
    const auto isRefused = [](unsigned char letter) { return letter < ' ' || letter == ':' || letter == 0x7F; };
    // The desktop runs some hidden files, such as ".profile", when the user logs in.
    const bool isSafe = IsPlainFileName(name) && !name.starts_with('.') && std::ranges::none_of(name, isRefused);
    return isSafe ? std::optional(name) : std::nullopt;
}

std::optional<DownloadRecord> DownloadRecord::Read(std::string_view bytes)
{
    if (bytes.size() < STORED_BYTES || bytes.substr(markerAt, marker.size()) != marker)
        return std::nullopt;
    DownloadRecord record;
    std::memcpy(&record.received, &bytes[receivedAt], sizeof received);
    std::memcpy(&record.total, &bytes[totalAt], sizeof total);
    std::memcpy(&record.state, &bytes[stateAt], sizeof state);
    for (const TextField& field : textFields)
        record.*field.member = std::string(bytes.substr(field.at, field.mostBytes)).c_str();
    return record;
}

std::optional<DownloadRecord> DownloadRecord::OfPartialFile(const Path& file)
{
    // A missing file leaves only zeros here, so Read finds no marker. For a sound file the size
    // must fit the record: 30,000 bytes received make 30,576.
    std::string head(STORED_BYTES, '\0');
    std::ifstream(file, std::ios::binary).read(head.data(), std::ssize(head));
    std::optional<DownloadRecord> record = Read(head);
    std::error_code ignored;
    const bool isSound = record && std::filesystem::file_size(file, ignored) == head.size() + record->received;
    return isSound ? record : std::nullopt;
}

std::time_t DownloadRecord::GetFileTime() const
{
    std::tm parts{};
    return strptime(fileTime.c_str(), "%Y%m%d%H%M%S", &parts) ? timegm(&parts) : 0;
}

void DownloadRecord::SetFileTime(std::time_t time)
{
    fileTime = time > 0 ? fmt::format("{:%Y%m%d%H%M%S}", fmt::gmtime(time)) : "";
}

std::string DownloadRecord::Write() const
{
    std::string bytes(STORED_BYTES, '\0');
    std::memcpy(&bytes[receivedAt], &received, sizeof received);
    std::memcpy(&bytes[totalAt], &total, sizeof total);
    std::memcpy(&bytes[stateAt], &state, sizeof state);
    marker.copy(&bytes[markerAt], marker.size());
    for (const TextField& field : textFields)
        (this->*field.member).copy(&bytes[field.at], field.mostBytes);
    return bytes;
}

bool CHttpDownload::Fetch(std::stop_token stop)
{
    const auto before = m_resumes ? DownloadRecord::OfPartialFile(PartialFileOf(m_target)) : std::nullopt;
    // Another version or another download may have left the partial file.
    const bool goesOn =
        before && !before->fileTime.empty() && before->key == m_record.key && before->version == m_record.version;
    m_record = goesOn ? *before
                      : DownloadRecord{.key = m_record.key, .version = m_record.version, .language = m_record.language};
    m_record.address = m_request.url;
    m_record.state = DownloadRecord::Partial;

    // All bytes came in an earlier run that did not get through Finish, so nothing is requested
    // again.
    const bool isThere = m_record.total > 0 && m_record.received == m_record.total;
    const bool hasCome = isThere || Receive(stop);
    // A failed start is kept only if a later Fetch could go on from it.
    if (std::error_code ignored; !hasCome && (!m_resumes || m_record.received == 0))
        std::filesystem::remove(PartialFileOf(m_target), ignored);
    return hasCome && Finish();
}

bool CHttpDownload::Receive(const std::stop_token& stop)
{
    WebRequest request = m_request;
    // If-Range makes the server send the rest only if the file is still the one of that time.
    // Otherwise the whole file comes, which `begin` notices, so that the parts of two versions are
    // not joined.
    if (m_record.received > 0)
        request.headers += fmt::format("\r\nRange: bytes={}-\r\nIf-Range: {:%a, %d %b %Y %H:%M:%S} GMT\r\n",
                                       m_record.received, fmt::gmtime(m_record.GetFileTime()));

    int file = -1;
    const ScopeExit closeFile([&] { close(file); });
    // When the server sends the whole file instead of the rest, the download starts anew.
    const auto begin = [&](const WebReply& head) {
        if (!head.IsRest()) {
            m_record.received = 0;
            m_record.SetFileTime(head.fileTime);
        }
        // For a new start, the fresh record replaces the partial file, and with it the old bytes
        // or a link of that name, before the file is opened.
        if (head.length + m_record.received > mostBytes
            || (!head.IsRest() && !WriteFileAtomically(PartialFileOf(m_target), m_record.Write())))
            return false;
        m_record.total = head.length < 0 ? 0 : static_cast<std::uint32_t>(m_record.received + head.length);
        // Without O_NOFOLLOW, whoever can write to the folder could put a link there, to a file of the user's.
        file = open(PartialFileOf(m_target).c_str(), O_WRONLY | O_NOFOLLOW | O_CLOEXEC);
        m_onProgress(FileTime, head.fileTime);
        m_onProgress(Total, m_record.total);
        return file >= 0;
    };
    const WebFileSink take = [&](const WebReply& head, std::string_view bytes) {
        // The bytes are written before the record that counts them. If the program ends in
        // between, the file is longer than its record says, and OfPartialFile rejects it.
        if ((file < 0 && !begin(head)) || m_record.received + std::ssize(bytes) > mostBytes
            || !WriteAt(file, DownloadRecord::STORED_BYTES + m_record.received, bytes))
            return false;
        m_record.received += bytes.size();
        if (!WriteAt(file, 0, m_record.Write()))
            return false;
        m_onProgress(Received, m_record.received);
        // 12,800 bytes are 100 kilobits of 1,024 bits, so at 100 kilobits per second the pause is
        // 1,000,000 microseconds. The time of the transfer itself comes on top.
        if (m_kilobitsPerSecond > 0)
            Pause(std::chrono::microseconds(bytes.size() * 8 * 1'000'000 / 1024 / m_kilobitsPerSecond), stop);
        return true;
    };
    constexpr std::size_t longestRefusal = 1 << 20;
    return FetchFromWeb(request, longestRefusal, stop, &take) && !stop.stop_requested()
           && (m_record.total == 0 || m_record.received == m_record.total);
}

bool CHttpDownload::Finish()
{
    // If the copy fails, the partial file stays, and a later Fetch that resumes need only copy it
    // if the total is known.
    if (!CopyFileAtomically(PartialFileOf(m_target), DownloadRecord::STORED_BYTES, m_target))
        return false;
    std::error_code ignored;
    std::filesystem::remove(PartialFileOf(m_target), ignored);
    m_record.address = m_target.string();
    m_record.state = DownloadRecord::Complete;
    return true;
}

BOOL CHttpDownloadThread::Start(DownloadRecord& record, const Path& target, HWND window)
{
    // The address is tested first, because a refused start must not leave m_isRunning set.
    if (record.address.empty() || m_isRunning.exchange(true))
        return FALSE;
    m_record = &record;
    m_download.m_request = {record.address};
    m_download.m_target = target;
    m_download.m_resumes = true;
    m_download.m_record = record;
    m_download.m_onProgress = [window](CHttpDownload::Event event, std::int64_t value) {
        PostMessage(window, WM_DOWNLOAD, event, value);
    };
    m_worker = std::jthread([this, window](std::stop_token stop) {
        const bool hasCome = m_download.Fetch(stop);
        // Cleared before FillRecord is posted, which would otherwise do nothing. The last event is
        // posted after that call, so the record is filled when the window gets it.
        m_isRunning = false;
        PostCall(window, [this] { FillRecord(); });
        if (!stop.stop_requested())
            PostMessage(window, WM_DOWNLOAD, hasCome ? CHttpDownload::Finished : CHttpDownload::Failed);
    });
    return TRUE;
}

void CHttpDownloadThread::Stop()
{
    // Assigning an empty jthread requests a stop and joins the worker, so m_download can then be
    // read without a lock.
    m_worker = {};
    FillRecord();
}

// FillRecord gives the caller the record of the download. It does nothing while a download runs, because it may have
// been posted by the one before.
void CHttpDownloadThread::FillRecord()
{
    if (!m_isRunning && m_record)
        *std::exchange(m_record, nullptr) = m_download.m_record;
}
