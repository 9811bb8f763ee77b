#pragma once

#include "platform/controls/ListCtrl.h"
#include "platform/controls/ProgressCtrl.h"
#include "platform/dialogs/XTResizeDialog.h"
#include "web/download/HttpDownload.h"

class CUpdates;

// The page "版本更新": shows which programs have an update. Downloads one with a progress bar, continues interrupted
// downloads, and passes the complete installer on.
class CUserVerDlg : public CXTResizeDialog {
public:
    static constexpr UINT TEMPLATE = 377;

    explicit CUserVerDlg(CUpdates& updates)
        : m_updates(updates)
    {
    }

    // Shows which updates a version check has found. Call this when the answer has arrived.
    void OnVersionInfo(bool isUpdateListed);
    void StartDownload() { OnDownloadOrInstall(); }

protected:
    BOOL OnInitDialog() override;
    void OnOK() override {}
    void OnCancel() override {}
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnDestroy();
    LRESULT OnDownload(WPARAM event, LPARAM value);
    void OnItemChanged() { ShowDetails(); }
    void OnCheck();
    void OnDownloadOrInstall();
    void OnCancelDownload();

    void FillList();
    void ShowDetails();
    void ShowProgress(std::int64_t received, std::int64_t total);
    void GiveUpDownload();
    void EndDownload();
    void EnableButtons();
    void InstallRecord(const DownloadRecord& record, bool ask);
    DownloadRecord* GetSelectedRecord() const;

    CUpdates& m_updates;
    CListCtrl m_list;
    CHttpDownloadThread m_download;
    DownloadRecord* m_downloaded = nullptr;  // the record of the running download; null: there is none
    std::int64_t m_total = 0;
    bool m_awaitsAnswer = false;  // true from the user's request for updates until the answer is there
};
