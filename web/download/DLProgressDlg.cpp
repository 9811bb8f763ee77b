#include "web/download/DLProgressDlg.h"

#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "platform/dialogs/FileDialog.h"
#include "platform/notices/PopupPlacement.h"
#include "platform/windows/Messaging.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/WinApp.h"
#include "web/download/HttpDownload.h"
#include "web/download/VerifyDownload.h"

namespace {

constexpr UINT IDD_DOWNLOAD = 362;
constexpr UINT IDS_DOWNLOAD_FAILED = 36073;  // 下載失敗
constexpr UINT IDS_FILE_KEPT = 46810;        // 檔案已儲存於 %s
constexpr UINT IDS_SAVE_FILE = 20051;        // 另存新檔
constexpr UINT IDS_ASK_TO_INSTALL = 20702;   // 檔案已下載，簽章正確：%s %s\n是否立即安裝？
constexpr UINT IDS_PROGRESS = 20705;         // %s\n目前進度: %d%%
constexpr UINT IDS_CLOSE = 63106;            // 關閉
constexpr int IDC_NAME = 1151, IDC_PROGRESS = 26160;

}  // namespace

bool CDLProgressDlg::OfferFile(CWnd& owner, const std::shared_ptr<CWebFile>& file, cstr site)
{
    CSingleDBChecker guard;
    if (!guard.Check(&owner))
        return false;
    const CRect screen = MonitorFromRect(owner.GetWindowRect()).workArea;
    // OFN_NEWNAME: a stranger's page could bring the dialog up over an order, whose keys would replace a file.
    CFileDialog place(FALSE, "", GetSafeFileName(file->GetName()).value_or(""), OFN_OVERWRITEPROMPT | OFN_NEWNAME, "",
                      &owner);
    // A server can send a file late. Without SetUnasked, what the user has just typed into the page would answer this.
    place.SetUnasked();
    if (!site.empty())  // the page could pretend to be the broker's
        place.SetTitle(site + " - " + LoadString(IDS_SAVE_FILE));
    if (place.DoModal() != IDOK)
        return false;
    auto* const progress = new CDLProgressDlg(file, place.GetPathName().c_str(), site);
    if (progress->Create(IDD_DOWNLOAD, AfxGetMainWnd()))
        progress->ComeUp(screen);
    return true;
}

CDLProgressDlg::CDLProgressDlg(std::shared_ptr<CWebFile> file, const Path& target, cstr site)
    : m_file(std::move(file))
    , m_target(target)
    , m_site(site)
{
}

BOOL CDLProgressDlg::PreCreateWindow(CREATESTRUCT& cs)
{
    cs.dwExStyle |= WS_EX_APPWINDOW;  // the user finds it again when he has gone on in another window
    return CDialog::PreCreateWindow(cs);
}

BOOL CDLProgressDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    m_progress.SubclassDlgItem(IDC_PROGRESS, this);
    if (!m_site.empty())
        SetWindowText(m_site + " - " + m_target.filename().string());
    ShowDlgItem(IDOK, false);
    m_file->m_onChanged = [this] { OnFileChanged(); };
    OnFileChanged();
    return TRUE;
}

void CDLProgressDlg::OnOK()
{
    if (!m_installer)
        return;
    const Path installer = m_target;
    const FileLabel label = *m_installer;
    DestroyWindow();  // deletes this object
    if (const Result<> started = StartInstaller(installer, label, CTrustedKeys::Now()); !started)
        ShowError(nullptr, started.error());
}

// A file that is being moved can't be cancelled: the program would stand still until it is there.
void CDLProgressDlg::OnCancel()
{
    if (!m_mover.joinable())
        DestroyWindow();
}

void CDLProgressDlg::OnFileChanged()
{
    const int percent = m_file->GetPercent();
    m_progress.SetPos(percent);
    SetDlgItemText(IDC_NAME, Format(LoadString(IDS_PROGRESS), m_target.filename().string(), std::max(percent, 0)));
    if ((percent == CWebFile::COMPLETE || percent == CWebFile::FAILED) && !m_mover.joinable())
        m_mover = std::jthread([this, self = GetSafeHwnd(), isWhole = percent == CWebFile::COMPLETE] {
            PostCall(self, [this, isKept = isWhole && m_file->MoveTo(m_target)] { OnEnded(isKept); });
        });
}

// Offers to install the file only if it is signed, and starts it only if the user agrees.
void CDLProgressDlg::OnEnded(bool isKept)
{
    DropFile();
    if (isKept && m_site.empty())
        m_installer = GetSignedLabel(m_target);
    SetDlgItemText(IDC_NAME, m_installer
                                 ? Format(LoadString(IDS_ASK_TO_INSTALL), m_installer->key, m_installer->version)
                             : isKept ? Format(LoadString(IDS_FILE_KEPT), m_target.string())
                                      : LoadString(IDS_DOWNLOAD_FAILED));
    ShowDlgItem(IDOK, m_installer.has_value());
    SetDlgItemText(IDCANCEL, LoadString(IDS_CLOSE));
    SetDefID(IDCANCEL);  // Enter installs nothing
    ComeUp(MonitorFromRect(GetWindowRect()).workArea);
}

// Shows the window above the others. The user may be typing an order, so it leaves him the keys and the form.
void CDLProgressDlg::ComeUp(const CRect& screen)
{
    MoveClearOfOrders(*this, screen);
    SetWindowPos(&wndTop, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE | SWP_SHOWWINDOW);
}

// Ends the download if it still runs. The process of the file's page ends with its last file.
void CDLProgressDlg::DropFile()
{
    m_mover = {};  // waits until the file has been moved
    if (m_file)
        m_file->m_onChanged = [] {};
    m_file.reset();
}
