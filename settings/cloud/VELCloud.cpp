#include "settings/cloud/VELCloud.h"

#include "app/WebRequest.h"
#include "app/settings/Config.h"
#include "modules/alerts/AlertFiles.h"
#include "modules/common/Messages.h"
#include "modules/log/Log.h"
#include "modules/login/LoginInfo.h"
#include "modules/xml/XmlDoc.h"
#include "platform/core/Calendar.h"
#include "platform/settings/FileProblems.h"
#include "services/Session.h"

namespace {

constexpr std::chrono::minutes FIRST_WAIT{1}, LONGEST_WAIT{30};  // each failure doubles it

constexpr UINT IDS_CONFLICT = 23610;  // 雲端與本機的「%s」都已變更。...

struct FileTraits {
    CloudFile file;
    const char* name;
    const char* root;
    UINT textId;
};
constexpr FileTraits traits[] = {
    {CloudFile::WatchLists, "SymbolList.xml", "SymbolLists", 63881},  // 自選股
    {CloudFile::Alerts, "AlertList.xml", "AlertList", 23611},         // 警示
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
    return "http://" + VELSGetHtmlHost() + "/cloud/" + SectionOf(file);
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

// Those that he had while settings were kept by account
void FetchFromOwnSettings(cstr user, const Path& target)
{
    CConfig folders;
    folders.SetUserName(user);
    const Path lists = folders.GetUserDataFolder() / target.filename();
    const bool isNewer = !FileExists(target) || TimeOf(target) < TimeOf(lists);
    if (const auto content = ContentOf(lists); content && GetConfig().GetUserName().empty() && isNewer)
        std::ignore = WriteFileAtomically(target, *content);
}

}  // namespace

const MessageMap CVELCloud::s_messages{&CWnd::s_messages, {{WM_EXCHANGED, &CVELCloud::OnExchanged}}};

CVELCloud::CVELCloud(ICloudHost& host)
    : m_host(host)
    , m_userFolder(GetConfig().GetUserFolder())
    , m_personFolder(GetConfig().GetPersonFolder(VELSGetUserInfo(LoginItem::FullUserId)))
    , m_user(GetLoginUser())
{
    CreateMessageWindow();
    BringOwnLists();
    for (const CloudFile file : files)
        IsSynced(file) ? StartSync(file) : m_host.OnListCompared(file);
}

CVELCloud::~CVELCloud()
{
    m_worker = {};
    DestroyWindow();
}

// False: they could not be kept, and have to stay.
bool CVELCloud::KeepFormersLists(cstr former) const
{
    const Path present = GetListFile(CloudFile::WatchLists);
    const Path waiting = GetConfig().GetPersonFolder(former) / present.filename();
    const std::optional<std::string> lists = ContentOf(present);
    if (!lists && FileExists(present))
        return false;
    // Nobody's, a copy, or what had to stay when this user came before
    if (former.empty() || !GetConfig().GetUserName().empty() || waiting.parent_path() == m_personFolder)
        return !lists || KeepVersion(CloudFile::WatchLists, *lists);
    return FileExists(waiting) || WriteFileAtomically(waiting, lists.value_or(""));
}

// What is known of watch lists used to be noted with the alerts'. The lists in use were the former user's then, even
// where older ones of his had been left waiting.
void CVELCloud::TakeOldState(cstr former, CIniFile::Sections& note) const
{
    const CString list = SectionOf(CloudFile::WatchLists);
    const Path formers = GetConfig().GetPersonFolder(former), waiting = formers / TraitsOf(CloudFile::WatchLists).name;
    const bool areHisInUse = formers == m_personFolder || GetConfig().GetUserName().empty();
    if (const auto lists = ContentOf(waiting); lists && areHisInUse && !FileExists(formers / "Cloud.ini")) {
        std::error_code ignored;
        if (KeepVersion(CloudFile::WatchLists, *lists))
            std::filesystem::remove(waiting, ignored);
    }
    const auto take = [&](cstr section, const Path& person) {
        CIniFile state;
        state.GetSections()[list] = note[section];
        note.erase(section);
        if (!FileExists(person / "Cloud.ini"))
            WriteFileOrReport(person / "Cloud.ini", state.ToText());
    };
    if (!former.empty())
        take(list, formers);
    take(list + "-" + m_personFolder.filename().string(), m_personFolder);
}

// Who shares his settings here has watch lists of his own all the same: they wait in his folder while another's lie in
// their place. An empty file there stands for the delivered ones. Each step may be the last one before a crash, so what
// waits is never written over, nor what lies in its place without a copy.
void CVELCloud::BringOwnLists()
{
    const Path noteFile = m_userFolder / "Data/Cloud.ini", present = GetListFile(CloudFile::WatchLists);
    const Path own = m_personFolder / present.filename();
    const CString user = VELSGetUserInfo(LoginItem::FullUserId);
    CIniFile note(ReadFile(noteFile).value_or({}));
    CIniFile::Sections& sections = note.GetSections();
    const CString former = std::exchange(sections["User"]["Name"], user);
    TakeOldState(former, sections);
    const bool isKept = (former == user && !FileExists(own)) || KeepFormersLists(former);
    if (former != user) {
        FetchFromOwnSettings(user, own);
        if (!former.empty()) {  // all alerts lie in one file, but each user has his own in the cloud
            const CString alerts = SectionOf(CloudFile::Alerts);
            const auto keptBy = [&](cstr id) {
                return CString(alerts + "-" + GetConfig().GetPersonFolder(id).filename().string());
            };
            sections[keptBy(former)] = std::exchange(sections[alerts], sections[keptBy(user)]);
        }
        WriteFileOrReport(noteFile, note.ToText());
    }

    std::error_code failure;
    const bool waits = isKept && FileExists(own);
    if (waits && std::filesystem::file_size(own, failure) == 0)
        std::filesystem::remove(present, failure);
    else if (waits)
        std::filesystem::rename(own, present, failure);
    if (waits && !failure) {
        std::filesystem::remove(own, failure);
        m_host.OnListReplaced(CloudFile::WatchLists);
    } else if (const auto lists = ContentOf(present); lists && former != user && !former.empty()) {
        SaveBase(CloudFile::WatchLists, {{}, DigestOf(*lists)});  // a new user begins with what he finds
    }
}

Path CVELCloud::GetListFile(CloudFile file) const
{
    return m_userFolder / "Data" / TraitsOf(file).name;
}

Path CVELCloud::GetStateFile(CloudFile file) const
{
    return (file == CloudFile::WatchLists ? m_personFolder : m_userFolder / "Data") / "Cloud.ini";
}

CIniFile CVELCloud::LoadState(CloudFile file) const
{
    return CIniFile(ReadFile(GetStateFile(file)).value_or({}));
}

void CVELCloud::SaveState(CloudFile file, const CIniFile& state) const
{
    WriteFileOrReport(GetStateFile(file), state.ToText());
}

// What the cloud has of the list. Users who share a list of alerts each have only their own there.
std::optional<std::string> CVELCloud::LoadOwn(CloudFile file) const
{
    const std::optional<std::string> list = ContentOf(GetListFile(file));
    if (file != CloudFile::Alerts || !list)
        return list;
    const std::string alerts = AlertsOf(m_user, *list);
    std::optional<std::string> own = MergeAlerts(m_user, alerts, {});
    const CloudBase base = LoadBase(file);
    const bool hasDeletedAll = !own && !(base.tag.empty() && base.sent.empty());
    return hasDeletedAll ? alerts : std::move(own);
}

std::string CVELCloud::WithOthers(CloudFile file, std::string_view content) const
{
    if (file != CloudFile::Alerts)
        return std::string(content);
    const std::string alerts = AlertsOf(m_user, content);
    return MergeAlerts(m_user, alerts, ContentOf(GetListFile(file)).value_or("")).value_or(alerts);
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
        const auto retry = m_retries.find(file);
        const bool isRetryDue = retry != m_retries.end() && std::chrono::steady_clock::now() >= retry->second.when;
        if (isRetryDue)
            retry->second.when = std::chrono::steady_clock::time_point::max();  // until it is answered
        if (isEdited || isRetryDue)
            StartSync(file);
    }
}

void CVELCloud::Transfer(CloudFile file, CloudJob::Kind direction)
{
    Begin(file, direction);
}

bool CVELCloud::IsSynced(CloudFile file) const
{
    return LoadState(file).GetInt(SectionOf(file), "Sync", 1) != 0;
}

void CVELCloud::SetSynced(CloudFile file, bool isSynced)
{
    CIniFile ini = LoadState(file);
    ini.GetSections()[SectionOf(file)]["Sync"] = isSynced ? "1" : "0";
    SaveState(file, ini);
    StartSync(file);
}

CloudBase CVELCloud::LoadBase(CloudFile file) const
{
    const CIniFile ini = LoadState(file);
    return {ini.GetString(SectionOf(file), "Tag"), ini.GetString(SectionOf(file), "Digest"),
            Split(ini.GetString(SectionOf(file), "Sent"), ',', EmptyParts::Skip)};
}

void CVELCloud::SaveBase(CloudFile file, const CloudBase& base) const
{
    CIniFile ini = LoadState(file);
    ini.GetSections()[SectionOf(file)]["Tag"] = base.tag;
    ini.GetSections()[SectionOf(file)]["Digest"] = base.digest;
    ini.GetSections()[SectionOf(file)]["Sent"] = Join(base.sent, ",");
    SaveState(file, ini);
}

// Before it goes up, so that it is known for ours if the program ends before the answer.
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
    m_seenTimes[file] = TimeOf(GetListFile(file));  // before it is read: a later edit is noticed
    job.local = LoadOwn(file);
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
    // What was edited meanwhile has not been compared.
    const bool isOutdated = LoadOwn(job.file) != job.local;
    if (outcome.kind == Kind::Failed) {
        MainLog().Info("{} --> Sync Fail!", file.name);
        RetryLater(job);
    } else if (outcome.kind == Kind::Uploaded || outcome.kind == Kind::Same) {
        SaveBase(job.file, {outcome.tag, job.local ? DigestOf(*job.local) : CString()});
        MainLog().Info("{} --> Sync OK", file.name);
    } else if (isOutdated) {
        m_waiting.emplace_back(job.file, job.kind);
    } else if (outcome.kind == Kind::Conflict || job.kind == CloudJob::Kind::Sync) {
        std::erase_if(m_unsettled, [&](const Exchanged& older) { return older.job.file == job.file; });
        m_unsettled.push_back(*result);
    } else {
        TakeOver(*result);
    }
    if (outcome.kind != Kind::Failed)
        m_retries.erase(job.file);
    if (std::ranges::count(m_unsettled, job.file, [](const Exchanged& change) { return change.job.file; }) == 0)
        m_host.OnListCompared(job.file);
    m_isBusy = false;
    BeginNext();
}

// The user hears of the first failure only, and of that of a transfer that was asked for.
void CVELCloud::RetryLater(const CloudJob& job)
{
    const auto [retry, isFirst] = m_retries.try_emplace(job.file, Retry{{}, FIRST_WAIT});
    retry->second.when = std::chrono::steady_clock::now() + retry->second.wait;
    retry->second.wait = std::min(2 * retry->second.wait, LONGEST_WAIT);
    if (isFirst || job.kind != CloudJob::Kind::Sync)
        m_host.OnSyncFailed(job.file, job.kind != CloudJob::Kind::Sync);
}

void CVELCloud::SettleChanges()
{
    for (const Exchanged& change : std::exchange(m_unsettled, {})) {
        const CloudFile file = change.job.file;
        if (LoadOwn(file) != change.job.local)
            StartSync(file);  // edited since: compared anew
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
    if (!Replace(file, change.outcome.cloud))
        return m_host.OnSyncFailed(file, wasAsked);
    const std::optional<std::string> local = LoadOwn(file);
    const bool isInCloud = change.outcome.kind != CloudOutcome::Kind::Merged;
    SaveBase(file, {change.outcome.tag, local && isInCloud ? DigestOf(*local) : CString()});
    if (!isInCloud)
        m_waiting.emplace_back(file, CloudJob::Kind::Sync);
}

// Either choice keeps the other list. Without one, both stay as they are until the next edit or login.
void CVELCloud::ResolveConflict(const Exchanged& result)
{
    const CloudFile file = result.job.file;
    const int answer = velShowMessage(m_host.GetCloudDialogOwner(), IDS_CONFLICT, MB_YESNOCANCEL | MB_ICONQUESTION,
                                      LoadString(TraitsOf(file).textId));
    if (answer == IDYES) {
        TakeOver(result);
    } else if (answer == IDNO && KeepVersion(file, WithOthers(file, result.outcome.cloud))) {
        SaveBase(file, {result.outcome.tag, {}});  // so that it is ours that has changed
        m_waiting.emplace_back(file, CloudJob::Kind::Sync);
    } else if (answer == IDNO) {
        m_host.OnSyncFailed(file, true);
    }
}

// What cannot be read takes no list's place.
bool CVELCloud::Replace(CloudFile file, std::string_view content)
{
    const FileTraits& known = TraitsOf(file);
    const Path path = GetListFile(file);
    CXmlDoc document;
    if (!document.LoadStringA(content) || document.GetRootNodeName() != known.root) {
        MainLog().Error("{} of the cloud cannot be read", known.name);
        return false;
    }
    const std::optional<std::string> old = ContentOf(path);
    if ((old && !KeepVersion(file, *old)) || !WriteFileAtomically(path, WithOthers(file, content)))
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
    return m_userFolder / "CloudHistory" / fmt::format("{}-{}.xml", TraitsOf(file).root, version);
}

bool CVELCloud::KeepVersion(CloudFile file, std::string_view content) const
{
    const CString time = CTime::GetCurrentTime().Format("%Y%m%d-%H%M%S");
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
    for (const auto& entry : std::filesystem::directory_iterator(m_userFolder / "CloudHistory", none)) {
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
