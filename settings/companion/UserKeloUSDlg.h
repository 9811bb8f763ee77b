#pragma once

#include "platform/controls/ProgressCtrl.h"
#include "platform/dialogs/Dialog.h"
#include "protocol/signing/SignedFile.h"
#include "web/download/HttpDownload.h"

class CKeloUSNamedPipeMgr;

// Downloads the companion's installer from the address that the broker gives, and has it run.
class CUserKeloUSDlg : public CDialog {
public:
    explicit CUserKeloUSDlg(CKeloUSNamedPipeMgr& link)
        : m_link(link)
    {
    }

    // Open shows the dialog. It also starts to download the installer, unless the download or the installation is
    // already running.
    void Open(CWnd* owner);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnDestroy();
    LRESULT OnDownload(WPARAM event, LPARAM value);
    void OnInstalled(WPARAM hasSucceeded, LPARAM);
    void OnCancelDownload();

    void Start();
    void Install();
    void Fail(UINT textId);
    void ShowProgress(std::int64_t received);

    CKeloUSNamedPipeMgr& m_link;
    CHttpDownloadThread m_download;
    DownloadRecord m_record;
    std::int64_t m_total = 0;
};
