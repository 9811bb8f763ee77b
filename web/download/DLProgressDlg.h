#pragma once

#include "platform/controls/ProgressCtrl.h"
#include "platform/dialogs/Dialog.h"
#include "web/download/HttpDownload.h"

// Shows a download until it ends: IDOK when the file is there, IDABORT when it failed. It starts nothing.
class CDLProgressDlg : public CDialog {
public:
    // A file that a page offers: asks where to keep it, fetches it and says where it is.
    static void OfferFile(CWnd& owner, const WebRequest& file);

    CDLProgressDlg(const WebRequest& file, const Path& target, CWnd* owner);

protected:
    BOOL OnInitDialog() override;
    void OnOK() override {}
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    LRESULT OnDownload(WPARAM event, LPARAM value);

    const CString m_name;
    std::int64_t m_total = 0;
    CProgressCtrl m_progress;
    CHttpDownloadThread m_download;
};
