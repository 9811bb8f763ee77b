#pragma once

#include "platform/core/Files.h"
#include "platform/settings/IniFile.h"
#include "platform/windows/Wnd.h"
#include "settings/cloud/CloudExchange.h"

// ICloudHost: what the program does when lists are kept in step.
class ICloudHost {
public:
    virtual void OnListReplaced(CloudFile file) = 0;  // the cloud's file has taken its place
    virtual void OnListCompared(CloudFile file) = 0;  // the list need not wait for the cloud any longer
    // `wasAsked`: the user has asked for the exchange.
    virtual void OnSynced(CloudFile file, bool wasAsked) = 0;
    virtual void OnSyncFailed(CloudFile file, bool wasAsked, UINT reasonId) = 0;
    virtual CWnd* GetCloudDialogOwner() = 0;

protected:
    ~ICloudHost() = default;
};

// The user's lists in the cloud, from a login to its end. One exchange runs at a time, on a worker.
class CVELCloud : public CWnd {
public:
    static constexpr CloudFile files[] = {CloudFile::WatchLists, CloudFile::Alerts};

    // A failed exchange is tried again after `firstWait`; each failure doubles it.
    explicit CVELCloud(ICloudHost& host, std::chrono::milliseconds firstWait = std::chrono::minutes(1));
    ~CVELCloud() override;

    // Does nothing for a list that the user keeps to this machine.
    void StartSync(CloudFile file);
    void FollowEdits();  // call each second: a list that was edited here goes up, one that failed is tried again
    // When no dialog is open: asks about conflicts, and takes over lists that an open editor would write its own over.
    void SettleChanges();
    // Uploads or downloads the list at once. Whatever the other side has stays in its history.
    void Transfer(CloudFile file, CloudJob::Kind direction);

    bool IsSynced(CloudFile file) const;
    void SetSynced(CloudFile file, bool isSynced);

    struct Version {
        CString name;  // a time, "20250303-090010" and what tells several of that second apart
        bool isInCloud;
    };
    std::vector<Version> GetLocalVersions(CloudFile file) const;  // newest first
    CloudJob MakeHistoryJob(CloudFile file) const;                // address and headers of the cloud's list of versions
    // Puts the content in place of the list, here and in the cloud. False: the content is damaged.
    bool Restore(CloudFile file, std::string_view content);
    Path GetHistoryFile(CloudFile file, cstr version) const;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr UINT WM_EXCHANGED = WM_USER + 1;  // carries the Result

    struct Exchanged {
        CloudJob job;
        CloudOutcome outcome;
    };

    struct Retry {
        std::chrono::steady_clock::time_point when;
        std::chrono::milliseconds wait;
    };

    // Messages
    void OnExchanged(std::unique_ptr<Exchanged> result);

    Path GetListFile(CloudFile file) const;
    CIniFile LoadState() const;  // state of the lists at the last exchange
    void SaveState(const CIniFile& state) const;
    void Begin(CloudFile file, CloudJob::Kind kind);
    void BeginNext();
    void RetryLater(const CloudJob& job, UINT reasonId);
    void ResolveConflict(const Exchanged& result);
    void TakeOver(const Exchanged& change);
    bool Replace(CloudFile file, std::string_view content);
    bool KeepVersion(CloudFile file, std::string_view content) const;
    CloudBase LoadBase(CloudFile file) const;
    void SaveBase(CloudFile file, const CloudBase& base) const;
    void NoteSending(const CloudJob& job) const;

    ICloudHost& m_host;
    const std::chrono::milliseconds m_firstWait;
    const Path m_folder;  // the user's folder
    std::vector<std::pair<CloudFile, CloudJob::Kind>> m_waiting;
    // times of the files when they were last exchanged
    std::map<CloudFile, std::filesystem::file_time_type> m_seenTimes;
    std::vector<Exchanged> m_unsettled;
    std::map<CloudFile, Retry> m_retries;  // the files whose exchange failed
    bool m_isBusy = false;
    std::jthread m_worker;
};
