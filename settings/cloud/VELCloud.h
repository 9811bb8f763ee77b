#pragma once

#include "platform/core/Files.h"
#include "platform/settings/IniFile.h"
#include "services/Retry.h"
#include "settings/cloud/CloudExchange.h"

// ICloudHost: the functions of the program that CVELCloud calls, for example when it has replaced a list.
class ICloudHost {
public:
    virtual void OnListReplaced(CloudFile file) = 0;  // called when the list was replaced by the one in the cloud
    // Called when a list was compared with the cloud, or when the user keeps it only on this machine.
    virtual void OnListCompared(CloudFile file) = 0;
    // Called when a list has been exchanged. `wasAsked` is true if the user has started this himself.
    virtual void OnSynced(CloudFile file, bool wasAsked) = 0;
    virtual void OnSyncFailed(CloudFile file, bool wasAsked, UINT reasonId) = 0;
    virtual CWnd* GetCloudDialogOwner() = 0;

protected:
    ~ICloudHost() = default;
};

// Keeps the user's lists the same on this machine and in the cloud, from a login to its end. One exchange runs at a
// time, on a worker thread.
class CVELCloud : public CWnd {
public:
    static constexpr CloudFile files[] = {CloudFile::WatchLists, CloudFile::Alerts};

    explicit CVELCloud(ICloudHost& host);
    ~CVELCloud() override;

    // Compares the list with the cloud, unless the user wants to keep it only on this machine.
    void StartSync(CloudFile file);
    void FollowEdits();  // uploads lists that were edited; call this every second
    // Asks the user about conflicts, and replaces lists that have changed in the cloud. Call this only when no dialog
    // is open: an open editor would overwrite the new lists.
    void SettleChanges();
    // Uploads or downloads the list at once. The version that is replaced stays in the history.
    void Transfer(CloudFile file, CloudJob::Kind direction);

    bool IsSynced(CloudFile file) const;
    void SetSynced(CloudFile file, bool isSynced);

    struct Version {
        CString name;  // the time, such as "20250303-090010", and a number if there are several versions of that second
        bool isInCloud;
    };
    // Returns the earlier versions on this machine, the newest first.
    std::vector<Version> GetLocalVersions(CloudFile file) const;
    // returns a job with the address and headers for requesting the versions in the cloud
    CloudJob MakeHistoryJob(CloudFile file) const;
    // Replaces the list by an earlier version, here and in the cloud. False if `content` is damaged.
    bool Restore(CloudFile file, std::string_view content);
    Path GetHistoryFile(CloudFile file, cstr version) const;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr UINT WM_EXCHANGED = WM_USER + 1;  // carries an Exchanged

    struct Exchanged {
        CloudJob job;
        CloudOutcome outcome;
    };

    // Messages
    void OnExchanged(std::unique_ptr<Exchanged> result);

    Path GetListFile(CloudFile file) const;
    CIniFile LoadState() const;  // reads Cloud.ini, which tells how each list was last exchanged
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
    const Path m_folder;  // the user's folder
    std::vector<std::pair<CloudFile, CloudJob::Kind>> m_waiting;
    // When each list had last been edited before its exchange. A later time means that the user has edited it since.
    std::map<CloudFile, std::filesystem::file_time_type> m_seenTimes;
    std::vector<Exchanged> m_unsettled;
    std::map<CloudFile, CRetry> m_retries;  // lists whose last exchange has failed
    bool m_isBusy = false;
    std::jthread m_worker;
};
