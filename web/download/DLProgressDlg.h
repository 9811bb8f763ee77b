#pragma once

#include "platform/controls/ProgressCtrl.h"
#include "platform/dialogs/Dialog.h"
#include "web/download/HttpDownload.h"

// Shows a download until it ends: IDOK when the file is there, IDABORT when it failed.
class CDLProgressDlg : public CDialog {
public:
    // Installers::Keep: from strangers. A signature tells whose an installer is, not that it is up to date, and an old
    // one brings its holes back.
    enum class Installers { Keep, Offer };

    // A file that a page offers: asks where to keep it, fetches it and says where it is, or offers to install it.
    static void OfferFile(CWnd& owner, const WebRequest& file, Installers installers);

    CDLProgressDlg(const WebRequest& file, const Path& target, CWnd* owner);

protected:
    BOOL OnInitDialog() override;
    void OnOK() override {}
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static void OnFetched(CWnd& owner, const Path& file, Installers installers);
    LRESULT OnDownload(WPARAM event, LPARAM value);

    const CString m_name;
    std::int64_t m_total = 0;
    CProgressCtrl m_progress;
    CHttpDownloadThread m_download;
};
