#include "web/download/DLProgressDlg.h"

#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "platform/dialogs/FileDialog.h"
#include "platform/windows/Messaging.h"
#include "web/download/HttpDownload.h"
#include "web/download/VerifyDownload.h"

namespace {

constexpr UINT IDD_DOWNLOAD = 362;
constexpr UINT IDS_DOWNLOAD_FAILED = 36073;  // 下載失敗
constexpr UINT IDS_FILE_KEPT = 46810;        // 檔案已儲存於 %s
constexpr UINT IDS_ASK_TO_INSTALL = 20702;   // 檔案已下載，簽章正確：%s %s\n是否立即安裝？
constexpr int IDC_NAME = 1151, IDC_PROGRESS = 26160;

// CLateFileDialog opens when a server has sent a file, which can take long. Without SetUnasked, what the user has just
// typed into the page would answer it.
class CLateFileDialog : public CFileDialog {
public:
    explicit CLateFileDialog(cstr fileName, CWnd* parent)
        : CFileDialog(FALSE, "", fileName, OFN_OVERWRITEPROMPT, "", parent)
    {
        SetUnasked();
    }
};

}  // namespace

void CDLProgressDlg::OfferFile(CWnd& owner, CWebFile& file, Installers installers)
{
    CSingleDBChecker guard;
    if (!guard.Check(&owner))
        return;
    CLateFileDialog place(GetSafeFileName(file.GetName()).value_or(""), &owner);
    if (place.DoModal() != IDOK)
        return;
    const Path target = place.GetPathName().c_str();
    const auto result = CDLProgressDlg(file, target, &owner).DoModal();
    if (result == IDOK)
        OnFetched(owner, target, installers);
    else if (result == IDABORT)
        ShowMessageBoxById(&owner, IDS_DOWNLOAD_FAILED, MB_ICONEXCLAMATION);
}

// Offers to install the file only if it is signed, and starts it only if the user agrees.
void CDLProgressDlg::OnFetched(CWnd& owner, const Path& file, Installers installers)
{
    const std::optional<FileLabel> label = installers == Installers::Offer ? GetSignedLabel(file) : std::nullopt;
    if (!label) {
        ShowMessageBox(&owner, Format(LoadString(IDS_FILE_KEPT), file.string()));
    } else if (AskUser(&owner, Format(LoadString(IDS_ASK_TO_INSTALL), label->key, label->version))) {
        if (const Result<> started = StartInstaller(file, *label, CTrustedKeys::Now()); !started)
            ShowError(&owner, started.error());
    }
}

CDLProgressDlg::CDLProgressDlg(CWebFile& file, const Path& target, CWnd* owner)
    : CDialog(IDD_DOWNLOAD, owner)
    , m_file(file)
    , m_target(target)
{
}

BOOL CDLProgressDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    m_progress.SubclassDlgItem(IDC_PROGRESS, this);
    SetDlgItemText(IDC_NAME, m_target.filename().string());
    GetDlgItem(IDOK)->ShowWindow(SW_HIDE);
    m_file.m_onChanged = [this] { OnFileChanged(); };
    OnFileChanged();
    return TRUE;
}

// A file that is being moved can't be cancelled: the program would stand still until it is there.
void CDLProgressDlg::OnCancel()
{
    if (!m_mover.joinable())
        CDialog::OnCancel();
}

void CDLProgressDlg::OnFileChanged()
{
    m_progress.SetPos(m_file.GetPercent());
    if (m_file.GetPercent() == CWebFile::FAILED)
        return EndDialog(IDABORT);
    if (m_file.GetPercent() == CWebFile::COMPLETE)
        m_mover = std::jthread([this, self = GetSafeHwnd()] {
            PostCall(self, [this, isMoved = m_file.MoveTo(m_target)] { EndDialog(isMoved ? IDOK : IDABORT); });
        });
}
