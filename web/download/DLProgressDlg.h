#pragma once

#include "platform/controls/ProgressCtrl.h"
#include "platform/dialogs/Dialog.h"
#include "web/download/HttpDownload.h"

// Shows the progress of a download. Ends with IDOK when the file is complete, with IDABORT when the download has
// failed.
class CDLProgressDlg : public CDialog {
public:
    // Keep is for files from foreign sites, which are saved but never started. Even an installer with a good signature
    // may be an old version, which would bring back its security holes.
    enum class Installers { Keep, Offer };

    // Downloads a file that a page offers: asks where to save it, and afterwards says where it is, or offers to install
    // it.
    static void OfferFile(CWnd& owner, const FileOffer& file, Installers installers);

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
