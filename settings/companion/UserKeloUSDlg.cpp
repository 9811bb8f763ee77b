/*
 * Leads the user through the download and the installation of the companion. Open starts a
 * download unless one runs or the stored progress is Setup. The events of the download thread
 * arrive in OnDownload, and the end of the installation in OnInstalled. Start fills m_record,
 * which the later steps use, and the stored progress decides whether Open may start and whether a
 * cancellation still counts.
 */
#include "settings/companion/UserKeloUSDlg.h"

#include "app/UrlMacros.h"
#include "modules/common/Messages.h"
#include "modules/trade/logic/DealMgr.h"
#include "settings/companion/KeloUSNamedPipeMgr.h"
#include "settings/companion/SetupProgress.h"
#include "settings/updates/AppMenuMap.h"

namespace {

constexpr UINT IDD_DOWNLOAD_COMPANION = 517;  // 下載美股策士

constexpr UINT IDS_NO_FOLDER = 37038;        // 無法建立下載目錄
constexpr UINT IDS_DOWNLOAD_FAILED = 37045;  // 檔案下載失敗
constexpr UINT IDS_ASK_TO_CANCEL = 38897;    // 是否取消下載?
constexpr UINT IDS_BAD_LINK = 38899;         // 下載連結錯誤
constexpr UINT IDS_INSTALL_FAILED = 20701;   // 安裝程式執行失敗：

constexpr int IDC_INSTALLING = 6645, IDC_PERCENT = 6653, IDC_PROGRESS = 6656, IDC_CANCEL_DOWNLOAD = 6658;

constexpr const char* ADDRESS_ITEM = "KeloUSDownload";

// Returns the installer that the broker offers, at an address such as "http://.../PELMUS-1.0.run". The file must be
// signed for the version in its name.
std::optional<DownloadRecord> OfferedInstaller()
{
    const auto& extras = DealMgr()->GetExtraConfig(DealMgr()->GetActServiceTSID());
    const auto offered = extras.find(ADDRESS_ITEM);
    const CString address = offered == extras.end() ? CString() : ExpandUrlMacros(offered->second);
    // "PELMUS-1.0.run" loses its extension here and is split at the first dash into the key
    // "PELMUS" and the version "1.0". A name without a dash, or with another key, gives no record,
    // and Start then reports a bad link.
    const CString name = Path(GetSafeFileName(address).value_or("").c_str()).stem().string();
    const std::size_t dash = name.find('-');
    if (dash == CString::npos || name.substr(0, dash) != Companion::KEY)
        return std::nullopt;
    DownloadRecord record;
    record.key = Companion::KEY;
    record.version = name.substr(dash + 1);
    record.language = "TW";
    record.address = address;
    return record;
}

}  // namespace

const MessageMap CUserKeloUSDlg::s_messages{
    &CDialog::s_messages,
    {
        {WM_DESTROY, &CUserKeloUSDlg::OnDestroy},
        {CHttpDownloadThread::WM_DOWNLOAD, &CUserKeloUSDlg::OnDownload},
        {CKeloUSNamedPipeMgr::WM_COMPANION_INSTALLED, &CUserKeloUSDlg::OnInstalled},
        {Command{IDC_CANCEL_DOWNLOAD}, &CUserKeloUSDlg::OnCancelDownload},
    }};

void CUserKeloUSDlg::Open(CWnd* owner)
{
    // The steps below hide the dialog and do not destroy it, so a later call can find the window,
    // and a running download, still there.
    if (!m_hWnd && !Create(IDD_DOWNLOAD_COMPANION, owner))
        return;
    BringUp();
    if (!m_download.IsRunning() && LoadSetupProgress() != SetupProgress::Setup)
        Start();
}

void CUserKeloUSDlg::OnDestroy()
{
    // The thread has m_hWnd as the target of its messages, so it is stopped while the window still
    // exists.
    m_download.Stop();
    Default();
}

void CUserKeloUSDlg::Start()
{
    const std::optional<DownloadRecord> offered = OfferedInstaller();
    // Without an offer there is no target either, so one test covers both failures. `offered` then
    // tells them apart: an offer without a path means that the folder is the problem.
    const std::optional<Path> target = offered ? GetDownloadPath(*offered) : std::nullopt;
    if (!target)
        return Fail(offered ? IDS_NO_FOLDER : IDS_BAD_LINK);
    m_record = *offered;
    ShowDlgItem(IDC_INSTALLING, false);
    EnableDlgItem(IDC_CANCEL_DOWNLOAD, true);
    ShowProgress(0);
    if (!m_download.Start(m_record, *target, m_hWnd))
        return Fail(IDS_DOWNLOAD_FAILED);
    SaveSetupProgress(SetupProgress::Download);
}

LRESULT CUserKeloUSDlg::OnDownload(WPARAM event, LPARAM value)
{
    switch (event) {
    case CHttpDownload::Total: m_total = value; break;
    case CHttpDownload::Received: ShowProgress(value); break;
    case CHttpDownload::Failed: Fail(IDS_DOWNLOAD_FAILED); break;
    case CHttpDownload::Finished: Install(); break;
    }
    return 0;
}

void CUserKeloUSDlg::ShowProgress(std::int64_t received)
{
    // The total is 0 before the first Total event, and the share is then 0 instead of a division
    // by zero. With 512 of 2048 bytes the share is 0.25, which gives "25.00%" and position 25.
    const double share = m_total > 0 ? static_cast<double>(received) / static_cast<double>(m_total) : 0;
    SetDlgItemText(IDC_PERCENT, fmt::format("{:.2f}%", 100 * share));
    if (auto* const bar = GetDlgItemAs<CProgressCtrl>(IDC_PROGRESS))
        bar->SetPos(static_cast<int>(100 * share));
}

void CUserKeloUSDlg::Install()
{
    EnableDlgItem(IDC_CANCEL_DOWNLOAD, false);
    ShowDlgItem(IDC_INSTALLING, true);
    m_link.UpgradeKeloUSInstall(m_record.address.c_str(), {m_record.key, m_record.version}, m_hWnd);
}

void CUserKeloUSDlg::OnInstalled(WPARAM hasSucceeded, LPARAM)
{
    if (!hasSucceeded) {
        ShowWindow(SW_HIDE);
        ShowError(this, Error{IDS_INSTALL_FAILED, m_record.key});
        return;
    }
    ShowWindow(SW_HIDE);
    // OpenPage goes through Request, which can also start the companion, so no separate launch is
    // needed here.
    m_link.OpenPage("01");
}

// Hides the dialog, and tells the user what has failed. The next attempt continues with the part of the file that has
// arrived.
void CUserKeloUSDlg::Fail(UINT textId)
{
    // Open refuses to start while the stored progress is Setup, so a failure must reset it, or the
    // user could not try again.
    SaveSetupProgress(SetupProgress::NoFile);
    ShowWindow(SW_HIDE);
    velShowMessage(this, textId, MB_ICONEXCLAMATION);
}

void CUserKeloUSDlg::OnCancelDownload()
{
    // The download goes on while the question is open, and may fail meanwhile, which stores
    // NoFile. The progress is therefore read after the answer, and a late "yes" changes nothing.
    if (velShowMessage(this, IDS_ASK_TO_CANCEL, MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2) != IDYES
        || LoadSetupProgress() != SetupProgress::Download)
        return;
    m_download.Stop();
    SaveSetupProgress(SetupProgress::NoFile);
    ShowWindow(SW_HIDE);
}
