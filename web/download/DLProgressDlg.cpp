#include "web/download/DLProgressDlg.h"

#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "platform/dialogs/FileDialog.h"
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

const MessageMap CDLProgressDlg::s_messages{&CDialog::s_messages,
                                            {{CHttpDownloadThread::WM_DOWNLOAD, &CDLProgressDlg::OnDownload}}};

void CDLProgressDlg::OfferFile(CWnd& owner, const FileOffer& file, Installers installers)
{
    CSingleDBChecker guard;
    if (!guard.Check(&owner))
        return;
    if (!file.content && !IsWebUrl(file.request.url)) {  // the page could not get its own file
        ShowMessageBoxById(&owner, IDS_DOWNLOAD_FAILED, MB_ICONEXCLAMATION);
        return;
    }
    CLateFileDialog place(GetSafeFileName(file.name.empty() ? file.request.url : file.name).value_or(""), &owner);
    if (place.DoModal() != IDOK)
        return;
    const Path target = place.GetPathName().c_str();
    const auto result = !file.content ? CDLProgressDlg(file.request, target, &owner).DoModal()
                        : WriteFileAtomically(target, *file.content) ? IDOK
                                                                     : IDABORT;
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

CDLProgressDlg::CDLProgressDlg(const WebRequest& file, const Path& target, CWnd* owner)
    : CDialog(IDD_DOWNLOAD, owner)
    , m_name(target.filename().string())
{
    m_download.SetJob(file, target, false);
}

BOOL CDLProgressDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    m_progress.SubclassDlgItem(IDC_PROGRESS, this);
    SetDlgItemText(IDC_NAME, m_name);
    GetDlgItem(IDOK)->ShowWindow(SW_HIDE);
    m_download.SetNotifyWnd(GetSafeHwnd());
    m_download.Start();
    return TRUE;
}

LRESULT CDLProgressDlg::OnDownload(WPARAM event, LPARAM value)
{
    switch (event) {
    case CHttpDownload::Total: m_total = value; break;
    case CHttpDownload::Received: m_progress.SetPos(m_total > 0 ? static_cast<int>(100 * value / m_total) : 0); break;
    case CHttpDownload::Failed: EndDialog(IDABORT); break;
    case CHttpDownload::Finished: EndDialog(IDOK); break;
    }
    return 0;
}
