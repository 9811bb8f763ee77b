#pragma once

#include "platform/controls/ProgressCtrl.h"
#include "platform/dialogs/Dialog.h"
#include "platform/web/WebFile.h"
#include "protocol/signing/SignedFile.h"

#include <thread>

// Shows how a file comes that a web page offers, brings it to its place, and says so. The user goes on trading
// meanwhile. The window belongs to the program, so the page can go; closing it ends the download. It deletes itself.
class CDLProgressDlg : public CDialog {
public:
    // Asks where to save a file, and saves it. `site` is the foreign site that it comes from; empty: the content
    // server, whose signed installers can then be started. Those of others never are: even one with a good signature
    // may be an old version, which would bring back its security holes. False: the user has cancelled it.
    static bool OfferFile(CWnd& owner, const std::shared_ptr<CWebFile>& file, cstr site);

protected:
    BOOL PreCreateWindow(CREATESTRUCT& cs) override;
    BOOL OnInitDialog() override;
    void OnOK() override;
    void OnCancel() override;
    void PostNcDestroy() override { delete this; }

private:
    CDLProgressDlg(std::shared_ptr<CWebFile> file, const Path& target, cstr site);
    ~CDLProgressDlg() override { DropFile(); }

    void OnFileChanged();
    void OnEnded(bool isKept);
    void ComeUp(const CRect& screen);
    void DropFile();

    std::shared_ptr<CWebFile> m_file;  // null: it has come or failed
    const Path m_target;
    const CString m_site;
    std::optional<FileLabel> m_installer;  // what the file is signed as, if it can be installed
    CProgressCtrl m_progress;
    std::jthread m_mover;
};
