#pragma once

#include "platform/controls/ProgressCtrl.h"
#include "platform/dialogs/Dialog.h"
#include "platform/web/WebFile.h"

#include <thread>

// Shows how a file comes that a web page offers, and brings it to its place. Ends with IDOK when it is there, with
// IDABORT when that has failed.
class CDLProgressDlg : public CDialog {
public:
    // Keep is for files from foreign sites, which are saved but never started. Even an installer with a good signature
    // may be an old version, which would bring back its security holes.
    enum class Installers { Keep, Offer };

    // Asks where to save a file, and afterwards says where it is, or offers to install it.
    static void OfferFile(CWnd& owner, CWebFile& file, Installers installers);

    CDLProgressDlg(CWebFile& file, const Path& target, CWnd* owner);
    ~CDLProgressDlg() override { m_file.m_onChanged = {}; }

protected:
    BOOL OnInitDialog() override;
    void OnOK() override {}
    void OnCancel() override;

private:
    static void OnFetched(CWnd& owner, const Path& file, Installers installers);
    void OnFileChanged();

    CWebFile& m_file;
    const Path m_target;
    CProgressCtrl m_progress;
    std::jthread m_mover;
};
