/*
 * Lets the user choose which lists are synced, start an upload or download by hand, and go back to
 * an earlier version. Both dialogs leave the work on the lists to the CVELCloud they are given.
 * The history dialog shows the local versions at once and adds those of the cloud when a worker
 * thread has fetched their names. The worker posts its reply as WM_ANSWER, so that controls and
 * members are changed only on the window's thread. Row r of the list control must stay
 * m_versions[r], because OnOK uses the selected row as an index.
 */
#include "settings/cloud/CloudDialogs.h"

#include "modules/common/Messages.h"
#include "platform/controls/ComboBox.h"
#include "platform/web/WebFetch.h"

namespace {

constexpr UINT IDD_CLOUD = 21500, IDD_HISTORY = 21501;

constexpr UINT IDS_ALERTS = 23611;           // 警示
constexpr UINT IDS_TIME = 23612;             // 時間
constexpr UINT IDS_PLACE = 23613;            // 來源
constexpr UINT IDS_CLOUD = 23614;            // 雲端
constexpr UINT IDS_HERE = 23615;             // 本機
constexpr UINT IDS_CHOOSE_FIRST = 23616;     // 請先選擇要回復的版本。
constexpr UINT IDS_NO_VERSION = 23617;       // 無法取得這個版本，或內容已損毀。
constexpr UINT IDS_ASK_TO_RESTORE = 23618;   // 確定以 %s 的版本取代目前的內容？...
constexpr UINT IDS_ASK_TO_TRANSFER = 23619;  // 確定以%s的內容取代%s的內容？...
constexpr UINT IDS_WATCH_LISTS = 63881;      // 自選股

constexpr int IDC_SYNC_WATCH_LISTS = 1001, IDC_SYNC_ALERTS = 1002, IDC_FILE = 1003, IDC_UPLOAD = 1004,
              IDC_DOWNLOAD = 1005, IDC_VERSIONS = 1006;

constexpr std::size_t MOST_BYTES = 8 << 20;

void FillFiles(const CDialog& dialog)
{
    if (auto* const files = dialog.GetDlgItemAs<CComboBox>(IDC_FILE)) {
        // The order is fixed by ChosenFile, which takes index 1 for the alerts, so the box must
        // not sort its texts.
        for (const UINT textId : {IDS_WATCH_LISTS, IDS_ALERTS})
            files->AddString(LoadString(textId));
        files->SetCurSel(0);
    }
}

CloudFile ChosenFile(const CDialog& dialog)
{
    const auto* const files = dialog.GetDlgItemAs<CComboBox>(IDC_FILE);
    // Without a selection, or without the box, the watch lists are meant.
    return files && files->GetCurSel() == 1 ? CloudFile::Alerts : CloudFile::WatchLists;
}

// Returns "2025/03/03 09:00:10" for the name "20250303-090010-0001".
CString ReadableTime(cstr name)
{
    // The positions follow "20250303-090010": the date is at 0 to 7, a hyphen at 8, the time at 9
    // to 14. What follows is left out, so several versions of one second get the same text, and
    // ShowVersions has to number them.
    return fmt::format("{}/{}/{} {}:{}:{}", name.Left(4), name.Mid(4, 2), name.Mid(6, 2), name.Mid(9, 2),
                       name.Mid(11, 2), name.Mid(13, 2));
}

}  // namespace

const MessageMap CCloudDlg::s_messages{&CDialog::s_messages,
                                       {{Command{IDC_UPLOAD, IDC_DOWNLOAD}, &CCloudDlg::OnTransfer}}};

CCloudDlg::CCloudDlg(CVELCloud& cloud, CWnd* owner)
    : CDialog(IDD_CLOUD, owner)
    , m_cloud(cloud)
{
}

BOOL CCloudDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    CheckDlgButton(IDC_SYNC_WATCH_LISTS, m_cloud.IsSynced(CloudFile::WatchLists));
    CheckDlgButton(IDC_SYNC_ALERTS, m_cloud.IsSynced(CloudFile::Alerts));
    FillFiles(*this);
    return TRUE;
}

void CCloudDlg::OnOK()
{
    for (const auto& [file, check] :
         {std::pair{CloudFile::WatchLists, IDC_SYNC_WATCH_LISTS}, {CloudFile::Alerts, IDC_SYNC_ALERTS}}) {
        // SetSynced also starts an exchange for a list that is synced, so it is called only if the
        // check has changed.
        if (const bool isSynced = IsDlgButtonChecked(check) != 0; isSynced != m_cloud.IsSynced(file))
            m_cloud.SetSynced(file, isSynced);
    }
    CDialog::OnOK();
}

void CCloudDlg::OnTransfer(UINT button)
{
    const bool isUpload = button == IDC_UPLOAD;
    const CString here = LoadString(IDS_HERE), cloud = LoadString(IDS_CLOUD);
    // The text names the source first and then the target. Transfer only queues the job, so the
    // dialog stays open and the result is reported later through the host of CVELCloud.
    if (AskUser(this, Format(LoadString(IDS_ASK_TO_TRANSFER), isUpload ? here : cloud, isUpload ? cloud : here)))
        m_cloud.Transfer(ChosenFile(*this), isUpload ? CloudJob::Kind::Upload : CloudJob::Kind::Download);
}

const MessageMap CCloudHistoryDlg::s_messages{
    &CXTResizeDialog::s_messages,
    {
        {WM_ANSWER, &CCloudHistoryDlg::OnAnswer},
        {ControlEvent{CBN_SELCHANGE, IDC_FILE}, &CCloudHistoryDlg::OnListChosen},
    }};

CCloudHistoryDlg::CCloudHistoryDlg(CVELCloud& cloud, CWnd* owner)
    : CXTResizeDialog(IDD_HISTORY, owner)
    , m_cloud(cloud)
{
}

BOOL CCloudHistoryDlg::OnInitDialog()
{
    m_list.SubclassDlgItem(IDC_VERSIONS, this);
    m_list.SetExtendedStyle(LVS_EX_FULLROWSELECT);
    CXTResizeDialog::OnInitDialog();
    m_list.InsertColumn(0, LoadString(IDS_TIME), LVCFMT_LEFT, 180);
    m_list.InsertColumn(1, LoadString(IDS_PLACE), LVCFMT_LEFT, 100);
    SetResize(IDC_VERSIONS, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    for (const int button : {IDOK, IDCANCEL})
        SetResize(button, SZ_BOTTOM_RIGHT, SZ_BOTTOM_RIGHT);
    FillFiles(*this);
    // SetCurSel sends no CBN_SELCHANGE, so the first list has to be loaded here.
    OnListChosen();
    return TRUE;
}

CloudFile CCloudHistoryDlg::GetFile() const
{
    return ChosenFile(*this);
}

void CCloudHistoryDlg::OnListChosen()
{
    // Starts afresh with the local versions, which also drops the cloud's versions of the list
    // chosen before.
    m_versions = m_cloud.GetLocalVersions(GetFile());
    ShowVersions();
    AskCloud("");
}

void CCloudHistoryDlg::ShowVersions()
{
    // The names begin with the time, so descending order puts the newest first. The members
    // themselves are sorted, to keep them in step with the rows.
    std::ranges::stable_sort(m_versions, std::greater(), &CVELCloud::Version::name);
    m_list.DeleteAllItems();
    std::map<std::pair<bool, CString>, int> copies;  // a conflict stores two versions in the same second
    for (const CVELCloud::Version& version : m_versions) {
        const CString time = ReadableTime(version.name);
        // Counts per place and second. "20250303-090010-2" sorts before "20250303-090010", so the
        // first is shown with the plain time and the second with " (2)".
        const int copy = ++copies[{version.isInCloud, time}];
        const int row =
            m_list.InsertItem(m_list.GetItemCount(), copy == 1 ? time : CString(fmt::format("{} ({})", time, copy)));
        m_list.SetItemText(row, 1, LoadString(version.isInCloud ? IDS_CLOUD : IDS_HERE));
    }
    m_list.SetColumnWidth(0, LVSCW_AUTOSIZE_USEHEADER);  // the end of a text may be all that tells two versions apart
}

// Requests the names of all versions from the cloud or, with `version`, the content of that one.
void CCloudHistoryDlg::AskCloud(cstr version)
{
    const CloudJob job = m_cloud.MakeHistoryJob(GetFile());
    const CString url = job.address + (version.empty() ? CString("/history") : "?tag=" + version);
    // The worker gets copies and no `this`, so it shares no members with the window. The
    // assignment asks an earlier worker to stop and waits for its end.
    m_worker = std::jthread([job, url, version, window = m_hWnd](const std::stop_token& stop) {
        Result<WebReply> reply = FetchFromWeb({.url = url, .headers = job.headers}, MOST_BYTES, stop);
        // A failed request becomes an empty text: as names it adds no rows, as content it is
        // refused by Restore.
        PostOwned(window, WM_ANSWER,
                  Answer{job.file, !version.empty(), reply ? std::move(reply->body) : std::string()});
    });
}

void CCloudHistoryDlg::OnAnswer(std::unique_ptr<Answer> answer)
{
    // The user may have chosen the other list while the request was under way.
    if (answer->file != GetFile())
        return;
    if (answer->isContent)
        return Restore(answer->text);
    for (cstr name : Split(answer->text, '\n', EmptyParts::Skip))
        m_versions.push_back({name, true});
    ShowVersions();
}

void CCloudHistoryDlg::OnOK()
{
    const int row = m_list.GetNextItem(-1, LVNI_SELECTED);
    if (row < 0 || row >= std::ssize(m_versions)) {
        ShowMessageBoxById(this, IDS_CHOOSE_FIRST);
        return;
    }
    // A copy, since names from the cloud may arrive while the question is open, and OnAnswer then
    // extends and sorts m_versions.
    const CVELCloud::Version version = m_versions[row];
    if (!AskUser(this, Format(LoadString(IDS_ASK_TO_RESTORE), m_list.GetItemText(row, 0))))
        return;
    // The content of a cloud version comes later, through OnAnswer; a local one is restored at
    // once.
    if (version.isInCloud)
        AskCloud(version.name);
    else
        Restore(ReadFile(m_cloud.GetHistoryFile(GetFile(), version.name)).value_or({}));
}

void CCloudHistoryDlg::Restore(std::string_view content)
{
    // On success the list here has been replaced and its upload queued. Otherwise the dialog stays
    // open for another choice.
    if (m_cloud.Restore(GetFile(), content))
        EndDialog(IDOK);
    else
        ShowMessageBoxById(this, IDS_NO_VERSION, MB_ICONEXCLAMATION);
}
