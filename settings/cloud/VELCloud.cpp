#include "settings/cloud/VELCloud.h"

#include "app/FrameMgrInterface.h"
#include "app/WebRequest.h"
#include "app/settings/Config.h"
#include "modules/common/Messages.h"
#include "modules/lists/ImportLimits.h"
#include "modules/log/Log.h"
#include "modules/login/LoginInfo.h"
#include "modules/xml/XmlDoc.h"
#include "platform/controls/Button.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/Edit.h"
#include "platform/core/Calendar.h"
#include "platform/settings/FileProblems.h"
#include "services/Session.h"
#include "settings/cloud/ListMerge.h"

namespace {

constexpr UINT IDS_CONFLICT = 23610;       // 雲端與本機的「%s」都已變更。...
constexpr UINT IDS_NONE_IN_CLOUD = 23620;  // 雲端尚無資料，請先上傳。
constexpr UINT IDS_NONE_HERE = 23624;      // 本機沒有變更過的內容可上傳。
constexpr UINT IDS_NO_ANSWER = 23621;      // 雲端沒有回應，請稍後再試。
constexpr UINT IDS_NOT_TAKEN = 23622;      // 雲端的內容無法讀取，或無法寫入磁碟。

// True while a field, list of choices or button has the cursor. A question that comes by itself would take the keys of
// an order, or be answered by them.
bool IsUserInForm()
{
    const CWnd* const focus = CWnd::GetFocus();
    return dynamic_cast<const CEdit*>(focus) || dynamic_cast<const CComboBox*>(focus)
           || dynamic_cast<const CButton*>(focus);
}

struct FileTraits {
    CloudFile file;
    const char* name;
    const char* root;
    UINT textId;
    bool (*isWithinLimits)(pugi::xml_node root);
};
constexpr FileTraits traits[] = {
    {CloudFile::WatchLists, "SymbolList.xml", "SymbolLists", 63881, IsWithinImportLimits},  // 自選股
    {CloudFile::Alerts, "AlertList.xml", "AlertList", 23611, IsWithinAlertLimits},          // 警示
};

const FileTraits& TraitsOf(CloudFile file)
{
    return *std::ranges::find(traits, file, &FileTraits::file);
}

CString SectionOf(CloudFile file)
{
    return std::to_string(static_cast<int>(file));
}

CString AddressOf(CloudFile file)
{
    return GetContentServerUrl() + "/cloud/" + SectionOf(file);
}

std::filesystem::file_time_type TimeOf(const Path& file)
{
    std::error_code none;
    const auto time = std::filesystem::last_write_time(file, none);
    return none ? std::filesystem::file_time_type() : time;
}

std::optional<std::string> ContentOf(const Path& file)
{
    Result<std::string> content = ReadFile(file);
    return content ? std::optional(*std::move(content)) : std::nullopt;
}

}  // namespace

const MessageMap CVELCloud::s_messages{&CWnd::s_messages, {{WM_EXCHANGED, &CVELCloud::OnExchanged}}};

CVELCloud::CVELCloud(ICloudHost& host)
    : m_host(host)
    , m_folder(GetConfig().GetPersonFolder())
{
    CreateMessageWindow();
    for (const CloudFile file : files)
        IsSynced(file) ? StartSync(file) : m_host.OnListCompared(file);
}

CVELCloud::~CVELCloud()
{
    m_worker = {};
    DestroyWindow();
}

Path CVELCloud::GetListFile(CloudFile file) const
{
    return m_folder / TraitsOf(file).name;
}

CIniFile CVELCloud::LoadState() const
{
    return CIniFile(ReadFile(m_folder / "Cloud.ini").value_or({}));
}

void CVELCloud::SaveState(const CIniFile& state) const
{
    WriteFileOrReport(m_folder / "Cloud.ini", state.ToText());
}

void CVELCloud::StartSync(CloudFile file)
{
    if (IsSynced(file))
        Begin(file, CloudJob::Kind::Sync);
}

void CVELCloud::FollowEdits()
{
    for (const CloudFile file : files) {
        const auto seen = m_seenTimes.find(file);
        const bool isEdited = seen != m_seenTimes.end() && seen->second != TimeOf(GetListFile(file));
        if (isEdited)
            StartSync(file);
    }
}

void CVELCloud::Transfer(CloudFile file, CloudJob::Kind direction)
{
    Begin(file, direction);
}

bool CVELCloud::IsSynced(CloudFile file) const
{
    return LoadState().GetInt(SectionOf(file), "Sync", 1) != 0;
}

void CVELCloud::SetSynced(CloudFile file, bool isSynced)
{
    CIniFile ini = LoadState();
    ini.GetSections()[SectionOf(file)]["Sync"] = isSynced ? "1" : "0";
    SaveState(ini);
    StartSync(file);
}

CloudBase CVELCloud::LoadBase(CloudFile file) const
{
    const CIniFile ini = LoadState();
    return {ini.GetString(SectionOf(file), "Tag"), ini.GetString(SectionOf(file), "Digest"),
            Split(ini.GetString(SectionOf(file), "Sent"), ',', EmptyParts::Skip)};
}

void CVELCloud::SaveBase(CloudFile file, const CloudBase& base) const
{
    CIniFile ini = LoadState();
    ini.GetSections()[SectionOf(file)]["Tag"] = base.tag;
    ini.GetSections()[SectionOf(file)]["Digest"] = base.digest;
    ini.GetSections()[SectionOf(file)]["Sent"] = Join(base.sent, ",");
    SaveState(ini);
}

// Stores the digest of the list before the upload. If the program ends before the answer arrives, the next run still
// knows that the version in the cloud is its own.
void CVELCloud::NoteSending(const CloudJob& job) const
{
    constexpr std::size_t most = 20;
    CloudBase base = job.base;
    const CString digest = job.local ? DigestOf(*job.local) : base.digest;
    if (digest == base.digest || std::ranges::count(base.sent, digest) > 0)
        return;
    base.sent.push_back(digest);
    if (base.sent.size() > most)
        base.sent.erase(base.sent.begin());
    SaveBase(job.file, base);
}

void CVELCloud::Begin(CloudFile file, CloudJob::Kind kind)
{
    if (const std::pair wanted{file, kind}; std::ranges::find(m_waiting, wanted) == m_waiting.end())
        m_waiting.push_back(wanted);
    BeginNext();
}

void CVELCloud::BeginNext()
{
    if (m_isBusy || m_waiting.empty())
        return;
    const auto [file, kind] = m_waiting.front();
    m_waiting.erase(m_waiting.begin());
    CloudJob job{file, kind, AddressOf(file), {}, LoadBase(file), {}};
    const std::optional<WebIdentity> identity = BuildWebRequestHeaders(job.address);
    if (!identity)
        return;
    job.headers = identity->headers;
    m_seenTimes[file] = TimeOf(GetListFile(file));  // taken before the file is read, so that a later edit is noticed
    job.local = ContentOf(GetListFile(file));
    NoteSending(job);
    MainLog().Info("Sync Start : {}", TraitsOf(file).name);
    m_isBusy = true;
    m_worker = std::jthread([job = std::move(job), window = m_hWnd](const std::stop_token& stop) mutable {
        CloudOutcome outcome = ExchangeWithCloud(job, stop);
        PostOwned(window, WM_EXCHANGED, Exchanged{std::move(job), std::move(outcome)});
    });
}

void CVELCloud::OnExchanged(std::unique_ptr<Exchanged> result)
{
    using Kind = CloudOutcome::Kind;
    const CloudJob& job = result->job;
    const CloudOutcome& outcome = result->outcome;
    const FileTraits& file = TraitsOf(job.file);
    // True if the list was edited during the exchange, and so must be compared with the cloud once more.
    const bool isOutdated = ContentOf(GetListFile(job.file)) != job.local;
    if (outcome.kind == Kind::Failed) {
        MainLog().Info("{} --> Sync Fail!", file.name);
        RetryLater(job, IDS_NO_ANSWER);
    } else if (outcome.kind == Kind::NoneThere) {
        m_host.OnSyncFailed(job.file, true, job.kind == CloudJob::Kind::Upload ? IDS_NONE_HERE : IDS_NONE_IN_CLOUD);
    } else if (outcome.kind == Kind::Uploaded || outcome.kind == Kind::Same) {
        SaveBase(job.file, {outcome.tag, job.local ? DigestOf(*job.local) : CString()});
        m_retries.erase(job.file);
        MainLog().Info("{} --> Sync OK", file.name);
        m_host.OnSynced(job.file, job.kind != CloudJob::Kind::Sync);
    } else if (isOutdated) {
        m_waiting.emplace_back(job.file, job.kind);
    } else if (outcome.kind == Kind::Conflict || job.kind == CloudJob::Kind::Sync) {
        std::erase_if(m_unsettled, [&](const Exchanged& older) { return older.job.file == job.file; });
        m_unsettled.push_back(*result);
    } else {
        TakeOver(*result);
    }
    if (std::ranges::count(m_unsettled, job.file, [](const Exchanged& change) { return change.job.file; }) == 0)
        m_host.OnListCompared(job.file);
    m_isBusy = false;
    BeginNext();
}

// RetryLater plans the next attempt after a failure. The user is told only about the first failure, and about transfers
// that he has started himself.
void CVELCloud::RetryLater(const CloudJob& job, UINT reasonId)
{
    const auto [retry, isFirst] = m_retries.try_emplace(job.file, [this, file = job.file] { StartSync(file); });
    retry->second.AskAgain();
    if (isFirst || job.kind != CloudJob::Kind::Sync)
        m_host.OnSyncFailed(job.file, job.kind != CloudJob::Kind::Sync, reasonId);
}

void CVELCloud::SettleChanges()
{
    for (const Exchanged& change : std::exchange(m_unsettled, {})) {
        const CloudFile file = change.job.file;
        const bool asksByItself =
            change.outcome.kind == CloudOutcome::Kind::Conflict && change.job.kind == CloudJob::Kind::Sync;
        if (asksByItself && IsUserInForm()) {
            m_unsettled.push_back(change);
            continue;
        }
        if (ContentOf(GetListFile(file)) != change.job.local)
            StartSync(file);  // the list was edited in the meantime, so it is compared again
        else if (change.outcome.kind == CloudOutcome::Kind::Conflict)
            ResolveConflict(change);
        else
            TakeOver(change);
        m_host.OnListCompared(file);
    }
    BeginNext();
}

void CVELCloud::TakeOver(const Exchanged& change)
{
    const CloudFile file = change.job.file;
    const bool wasAsked =
        change.job.kind != CloudJob::Kind::Sync || change.outcome.kind == CloudOutcome::Kind::Conflict;
    if (!Replace(file, change.outcome.cloud))  // fails if the content is damaged, or the disk full
        return wasAsked ? m_host.OnSyncFailed(file, true, IDS_NOT_TAKEN) : RetryLater(change.job, IDS_NOT_TAKEN);
    m_retries.erase(file);
    const std::optional<std::string> local = ContentOf(GetListFile(file));
    const bool isInCloud = change.outcome.kind != CloudOutcome::Kind::Merged;
    SaveBase(file, {change.outcome.tag, local && isInCloud ? DigestOf(*local) : CString()});
    if (!isInCloud)
        m_waiting.emplace_back(file, CloudJob::Kind::Sync);
    m_host.OnSynced(file, wasAsked);
}

// ResolveConflict asks the user whose entries to keep if this machine and the cloud have changed the same ones. The
// other list stays in the history. If he cancels, both lists stay as they are until the next edit or login.
void CVELCloud::ResolveConflict(const Exchanged& result)
{
    const CloudFile file = result.job.file;
    m_retries.erase(file);
    const int answer =
        velShowMessage(m_host.GetCloudDialogOwner(), IDS_CONFLICT, MB_YESNOCANCEL | MB_ICONQUESTION | MB_NAMEDANSWERS,
                       LoadString(TraitsOf(file).textId));
    // Forgets newer results for the same file, which would ask the user once more.
    std::erase_if(m_unsettled, [&](const Exchanged& newer) { return newer.job.file == file; });
    if (answer == IDCANCEL)
        return;
    const auto& [kind, tag, cloud, common] = result.outcome;
    const ListVersion winner = answer == IDYES ? ListVersion::Theirs : ListVersion::Ours;
    // Read again, since the list may have been edited while the user was asked.
    const std::optional<std::string> local = ContentOf(GetListFile(file));
    const std::optional<std::string> merged =
        common && local ? MergeLists(*common, *local, cloud, winner) : std::nullopt;
    if (!merged && answer == IDYES)
        return TakeOver(result);
    if (!KeepVersion(file, cloud) || (merged && !Replace(file, *merged)))
        return m_host.OnSyncFailed(file, true, IDS_NOT_TAKEN);
    SaveBase(file, {tag, {}});  // stores no digest, so that the list on this machine counts as changed and is uploaded
    m_waiting.emplace_back(file, CloudJob::Kind::Sync);
}

// Replaces the list on this machine. False, and nothing changes, if the content cannot be read or is too long.
bool CVELCloud::Replace(CloudFile file, std::string_view content)
{
    const FileTraits& known = TraitsOf(file);
    const Path path = GetListFile(file);
    CXmlDoc document;
    if (!document.LoadStringA(content) || document.GetRootNodeName() != known.root
        || !known.isWithinLimits(document.GetRoot())) {
        MainLog().Error("{} of the cloud cannot be read, or holds too much", known.name);
        return false;
    }
    const std::optional<std::string> old = ContentOf(path);
    if ((old && !KeepVersion(file, *old)) || !WriteFileAtomically(path, content))
        return false;
    m_seenTimes[file] = TimeOf(path);
    MainLog().Info("{} --> Sync OK (changed)", known.name);
    m_host.OnListReplaced(file);
    return true;
}

bool CVELCloud::Restore(CloudFile file, std::string_view content)
{
    if (!Replace(file, content))
        return false;
    Begin(file, CloudJob::Kind::Upload);
    return true;
}

Path CVELCloud::GetHistoryFile(CloudFile file, cstr version) const
{
    return m_folder / "CloudHistory" / fmt::format("{}-{}.xml", TraitsOf(file).root, version);
}

bool CVELCloud::KeepVersion(CloudFile file, std::string_view content) const
{
    const CString time =
        (GetFrameMgr() ? GetFrameMgr()->GetServerTime() : CTime::GetCurrentTime()).Format("%Y%m%d-%H%M%S");
    CString version = time;
    for (int copy = 2; FileExists(GetHistoryFile(file, version)); ++copy)
        version = fmt::format("{}-{}", time, copy);
    return WriteFileAtomically(GetHistoryFile(file, version), content).has_value();
}

std::vector<CVELCloud::Version> CVELCloud::GetLocalVersions(CloudFile file) const
{
    const CString prefix = CString(TraitsOf(file).root) + "-";
    std::vector<Version> versions;
    std::error_code none;
    for (const auto& entry : std::filesystem::directory_iterator(m_folder / "CloudHistory", none)) {
        if (const CString name = entry.path().stem().string(); name.starts_with(prefix))
            versions.push_back({name.substr(prefix.size()), false});
    }
    std::ranges::sort(versions, std::greater(), &Version::name);
    return versions;
}

CloudJob CVELCloud::MakeHistoryJob(CloudFile file) const
{
    const CString address = AddressOf(file);
    const std::optional<WebIdentity> identity = BuildWebRequestHeaders(address);
    return {file, CloudJob::Kind::Download, address, identity ? identity->headers : CString(), {}, {}};
}
