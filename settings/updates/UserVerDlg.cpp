#include "settings/updates/UserVerDlg.h"

#include "modules/common/Messages.h"
#include "modules/utility/FileUtil.h"
#include "services/VelcMgr.h"
#include "settings/updates/Updates.h"

namespace {

constexpr int IDC_CHECK = 6645, IDC_LIST = 6646, IDC_FILE = 6648, IDC_VERSION = 6650, IDC_TIME = 6651;
constexpr int IDC_PERCENT = 6653, IDC_RECEIVED = 6654, IDC_TOTAL = 6655, IDC_PROGRESS = 6656;
constexpr int IDC_FILE_LABEL = 6647, IDC_VERSION_LABEL = 6649, IDC_PROGRESS_LABEL = 6652;
constexpr int IDC_DOWNLOAD = 6657, IDC_CANCEL_DOWNLOAD = 6658;

constexpr UINT IDS_PRESS_TO_UPDATE = 37033;  // 請按下方按鈕下載更新
constexpr UINT IDS_NO_UPDATE = 37034;        // 無可用更新版本
constexpr UINT IDS_ASK_TO_INSTALL = 37035;   // 檔案下載完成\n是否立即安裝?\n ...
constexpr UINT IDS_NO_FOLDER = 37038;        // 無法建立下載目錄
constexpr UINT IDS_DOWNLOAD = 37039;         // 下載更新
constexpr UINT IDS_INSTALL = 37042;          // 安裝更新
constexpr UINT IDS_DOWNLOAD_FAILED = 37045;  // 檔案下載失敗

constexpr struct {
    UINT titleId;
    int width;
} columns[] = {
    {37107, 200},  // 軟體名稱
    {37105, 140},  // 版本編號
    {37108, 320},  // 更新位址
};

CString ReadableTime(std::time_t time)
{
    return time > 0 ? CTime(time).Format("%Y/%m/%d %H:%M:%S") : CString();
}

}  // namespace

const MessageMap CUserVerDlg::s_messages{&CXTResizeDialog::s_messages,
                                         {
                                             {WM_DESTROY, &CUserVerDlg::OnDestroy},
                                             {CHttpDownloadThread::WM_DOWNLOAD, &CUserVerDlg::OnDownload},
                                             {Notification{LVN_ITEMCHANGED, IDC_LIST}, &CUserVerDlg::OnItemChanged},
                                             {Command{IDC_CHECK}, &CUserVerDlg::OnCheck},
                                             {Command{IDC_DOWNLOAD}, &CUserVerDlg::OnDownloadOrInstall},
                                             {Command{IDC_CANCEL_DOWNLOAD}, &CUserVerDlg::OnCancelDownload},
                                         }};

BOOL CUserVerDlg::OnInitDialog()
{
    m_list.SubclassDlgItem(IDC_LIST, this);
    for (int index = 0; const auto& column : columns)
        m_list.InsertColumn(index++, LoadString(column.titleId), LVCFMT_LEFT, column.width);
    m_list.SetExtendedStyle(LVS_EX_GRIDLINES | LVS_EX_FULLROWSELECT);
    CXTResizeDialog::OnInitDialog();
    SetResize(IDC_LIST, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    for (const int id : {IDC_FILE_LABEL, IDC_VERSION_LABEL, IDC_PROGRESS_LABEL, IDC_VERSION, IDC_PERCENT, IDC_RECEIVED})
        SetResize(id, SZ_BOTTOM_LEFT, SZ_BOTTOM_LEFT);
    for (const int id : {IDC_FILE, IDC_TIME, IDC_TOTAL, IDC_PROGRESS})
        SetResize(id, SZ_BOTTOM_LEFT, SZ_BOTTOM_RIGHT);
    for (const int id : {IDC_CHECK, IDC_DOWNLOAD, IDC_CANCEL_DOWNLOAD})
        SetResize(id, SZ_BOTTOM_RIGHT, SZ_BOTTOM_RIGHT);
    FillList();
    return TRUE;
}

void CUserVerDlg::OnDestroy()
{
    m_download.Stop();
    m_updates.SetUnderWay(nullptr);
    Default();
}

void CUserVerDlg::OnVersionInfo(bool isUpdateListed)
{
    const bool wasAsked = std::exchange(m_awaitsAnswer, false);
    if (!m_hWnd || m_downloaded)
        return;
    FillList();
    if (wasAsked && IsWindowVisible())
        velShowMessage(this, isUpdateListed ? IDS_PRESS_TO_UPDATE : IDS_NO_UPDATE, MB_ICONINFORMATION);
}

void CUserVerDlg::FillList()
{
    m_list.DeleteAllItems();
    for (const auto& item : m_updates.GetMap().Items()) {
        if (item->download.address.empty())
            continue;
        const int row = m_list.InsertItem(m_list.GetItemCount(), item->name);
        m_list.SetItemText(row, 1, fmt::format("{} ( {} )", item->download.version, item->download.language));
        m_list.SetItemText(row, 2, item->download.address);
        m_list.SetItemData(row, reinterpret_cast<DWORD_PTR>(&item->download));
    }
    if (m_list.GetItemCount() > 0)
        m_list.SelectItem(0);
    ShowDetails();
}

DownloadRecord* CUserVerDlg::GetSelectedRecord() const
{
    return reinterpret_cast<DownloadRecord*>(m_list.GetItemData(m_list.GetNextItem(-1, LVNI_SELECTED)));
}

void CUserVerDlg::ShowDetails()
{
    if (m_downloaded)
        return;
    const DownloadRecord* const record = GetSelectedRecord();
    const DownloadRecord shown = record ? *record : DownloadRecord();
    SetDlgItemText(IDC_VERSION, record ? fmt::format("{} {} {}", shown.key, shown.version, shown.language) : "");
    SetDlgItemText(IDC_FILE, shown.address);
    SetDlgItemText(IDC_TIME, ReadableTime(shown.GetFileTime()));
    ShowProgress(shown.received, shown.total);
    SetDlgItemText(IDC_DOWNLOAD, LoadString(shown.state == DownloadRecord::Complete ? IDS_INSTALL : IDS_DOWNLOAD));
    EnableButtons();
}

void CUserVerDlg::ShowProgress(std::int64_t received, std::int64_t total)
{
    constexpr int range = 1000;
    const double share = total > 0 ? static_cast<double>(received) / static_cast<double>(total) : 0;
    SetDlgItemText(IDC_PERCENT, fmt::format("{:.2f}%", 100 * share));
    SetDlgItemText(IDC_RECEIVED, std::to_string(received));
    SetDlgItemText(IDC_TOTAL, std::to_string(total));
    if (auto* const bar = GetDlgItemAs<CProgressCtrl>(IDC_PROGRESS)) {
        bar->SetRange(0, range);
        bar->SetPos(static_cast<int>(range * share));
    }
}

void CUserVerDlg::EnableButtons()
{
    EnableDlgItem(IDC_LIST, !m_downloaded);
    EnableDlgItem(IDC_CHECK, !m_downloaded);
    EnableDlgItem(IDC_DOWNLOAD, !m_downloaded && GetSelectedRecord());
    EnableDlgItem(IDC_CANCEL_DOWNLOAD, m_downloaded);
}

void CUserVerDlg::OnCheck()
{
    m_awaitsAnswer = true;
    GetMgrVels().VersionCheck();
}

void CUserVerDlg::OnDownloadOrInstall()
{
    DownloadRecord* const record = GetSelectedRecord();
    if (!record || m_downloaded)
        return;
    if (record->state == DownloadRecord::Complete)
        return InstallRecord(*record, true);

    const std::optional<Path> target = GetDownloadPath(*record);
    if (!target) {
        ShowMessageBox(this, LoadString(IDS_NO_FOLDER) + "\n" + (DataFolder() / "Download").string());
        return;
    }
    for (const char* kind : {"_*.run", "_*.deb"})  // removes the installers of earlier versions
        FolderDelFiles(target->parent_path(), record->key + kind);
    if (!m_download.Start(*record, *target, m_hWnd))
        return;
    m_downloaded = record;
    m_updates.SetUnderWay(record);
    EnableButtons();
}

LRESULT CUserVerDlg::OnDownload(WPARAM event, LPARAM value)
{
    switch (event) {
    case CHttpDownload::FileTime: SetDlgItemText(IDC_TIME, ReadableTime(value)); break;
    case CHttpDownload::Total:
        m_total = value;
        ShowProgress(0, m_total);
        break;
    case CHttpDownload::Received: ShowProgress(value, m_total); break;
    case CHttpDownload::Failed:
        GiveUpDownload();
        velShowMessage(this, IDS_DOWNLOAD_FAILED, MB_ICONEXCLAMATION);
        break;
    case CHttpDownload::Finished: {
        DownloadRecord* const record = m_downloaded;
        EndDownload();
        if (record && velShowMessage(this, IDS_ASK_TO_INSTALL, MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2) == IDYES)
            InstallRecord(*record, false);
        break;
    }
    }
    return 0;
}

void CUserVerDlg::OnCancelDownload()
{
    m_download.Stop();
    GiveUpDownload();
}

// Ends the download, and looks for updates again: a newer version may have been announced meanwhile.
void CUserVerDlg::GiveUpDownload()
{
    EndDownload();
    m_updates.CheckUpdateItems();
    FillList();
}

void CUserVerDlg::EndDownload()
{
    m_downloaded = nullptr;
    m_updates.SetUnderWay(nullptr);
    ShowDetails();
}

void CUserVerDlg::InstallRecord(const DownloadRecord& record, bool ask)
{
    if (!m_updates.InstallUpdate(record, ask, this))
        // the installer was refused: asks for updates again, so that it is offered once more
        GetMgrVels().VersionCheck();
}
