/*
 * Shows one connection's log in a report list, which replaces a control of the dialog template at
 * run time. OnInitDialog loads the entries that are already in today's file, and AddEntry adds
 * later ones. Both use ShowEntries, which scrolls to the last row.
 */
#include "settings/connection/CommLogDlg.h"

#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDD_COMM_LOG = 239;
constexpr int IDC_LIST = 6966, IDC_UPLOAD = 6967;

constexpr UINT IDS_TIME = 38988;   // 時間
constexpr UINT IDS_EVENT = 38990;  // 事件記錄

enum Column { Time, Event };

class CCommLogRecord : public CXTPReportRecord {
public:
    explicit CCommLogRecord(const CommLogEntry& entry)
    {
        // The items must be added in the order of Column, since the columns are numbered by it.
        AddItem<CXTPReportRecordItemDateTime>(entry.time);
        AddItem<CXTPReportRecordItemText>(entry.text);
    }
};

}  // namespace

BOOL CCommLogDlg::Create(CWnd* owner)
{
    return CXTResizeDialog::Create(IDD_COMM_LOG, owner);
}

void CCommLogDlg::AddEntry(const CommLogEntry& entry)
{
    // Without a window the entry can be dropped: the caller has saved it already, and OnInitDialog
    // reads it from the file.
    if (m_list.m_hWnd)
        ShowEntries({entry});
}

BOOL CCommLogDlg::OnInitDialog()
{
    CXTResizeDialog::OnInitDialog();
    SetWindowText(NameOf(m_type) + GetWindowText());
    const CRect place = GetDlgItemRect(IDC_LIST);
    // The list takes over the place and the id of this control, so the control must go first.
    // SetResize below then finds the list under IDC_LIST.
    GetDlgItem(IDC_LIST)->DestroyWindow();
    if (!m_list.CWnd::Create(nullptr, "", WS_CHILD | WS_VISIBLE | WS_BORDER | WS_TABSTOP, place, this, IDC_LIST))
        return FALSE;
    ShowDlgItem(IDC_UPLOAD, false);  // hides the button that uploads the log, since there is no server for this
    SetResize(IDC_LIST, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    SetResize(IDOK, SZ_BOTTOM_RIGHT, SZ_BOTTOM_RIGHT);
    LoadPlacement("CommLog");

    constexpr int TIME_WIDTH = 180, EVENT_WIDTH = 440;
    m_list.AddColumn(std::make_unique<CXTPReportColumn>(Time, LoadString(IDS_TIME), TIME_WIDTH, false));
    m_list.AddColumn(std::make_unique<CXTPReportColumn>(Event, LoadString(IDS_EVENT), EVENT_WIDTH))->SetSortable(false);
    m_list.SetMultipleSelection(false);
    m_list.GetPaintManager()->m_gridLines = true;
    ShowEntries(LoadCommLog(m_type, CTime::GetCurrentTime()));
    return TRUE;
}

void CCommLogDlg::ShowEntries(const std::vector<CommLogEntry>& entries)
{
    for (const CommLogEntry& entry : entries)
        m_list.AddRecord(std::make_unique<CCommLogRecord>(entry));
    m_list.Populate();
    m_list.EnsureVisible(m_list.GetRow(m_list.GetRowCount() - 1));
}
