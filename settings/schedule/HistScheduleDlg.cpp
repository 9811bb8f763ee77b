/*
 * Shows the download groups of the data type that is chosen in a tree, and starts, stops or
 * schedules a group from a menu on its row. Tree items and rows carry the addresses of the
 * scheduler's own types and groups, so the window keeps no copy of their state. Choosing a type
 * refills the list, while the scheduler's watcher only rewrites the rows that are there. A menu
 * command goes to Obey, which changes the group and then calls the scheduler's Check.
 */
#include "settings/schedule/HistScheduleDlg.h"

#include "platform/controls/ControlLook.h"
#include "platform/drawing/Theme.h"
#include "platform/menus/Menu.h"
#include "platform/resources/Resources.h"
#include "settings/schedule/HistTimeDialogs.h"

namespace {

constexpr UINT IDD_HISTORY_SCHEDULE = 379;
constexpr UINT IDM_ROW = 1944;
constexpr int IDC_TYPES = 6662, IDC_GROUPS = 6663, IDC_DEFAULT = 6664;
constexpr UINT ID_RUN_NOW = 1945, ID_ABANDON = 1946, ID_ADD = 1947, ID_REMOVE = 1948, ID_CHANGE = 1949;

// The state's number is added to this ID, so the strings must stand in the order of
// CGroupSchedule::State: Done is 2 and gives 37118.
constexpr UINT IDS_STATE_BASE = 37116;  // 執行中, 已排程, 執行完成, 未排程, 等待執行

constexpr UINT IDS_DOWNLOAD_FAILED = 36073;

// The position in this table is the column number. RefreshRows writes columns 1 to 4 by number,
// and SETTINGS_COLUMN and PROGRESS_COLUMN are 5 and 6, so they must change together.
constexpr struct {
    UINT titleId;
    int width;
} columns[] = {
    {37109, 90},   // 類別名稱
    {37110, 110},  // 排程時間
    {37111, 165},  // 上次執行時間
    {37112, 165},  // 下次執行時間
    {37113, 80},   // 排程狀態
    {37114, 50},   // 設定
    {37115, 110},  // 執行進度
};

constexpr const char* MOMENT = "%Y/%m/%d %H:%M";

CString StateText(const CGroupSchedule& group)
{
    if (group.hasFailed && !group.updater && !group.isQueued)
        return LoadString(IDS_DOWNLOAD_FAILED);
    // GetState does not report a manual run as Running. Without this case, an unscheduled group
    // would read as not scheduled while it downloads.
    return LoadString(IDS_STATE_BASE + (group.IsManualRun() ? CGroupSchedule::Running : group.GetState()));
}

}  // namespace

void CPrgListCtrl::DrawCell(CDC& dc, int index, int column, const CRect& cell)
{
    const auto& group = *reinterpret_cast<const CGroupSchedule*>(GetItemData(index));
    if (column == SETTINGS_COLUMN) {
        dc.DrawText("…", cell, DT_CENTER | DT_VCENTER | DT_SINGLELINE);
        return;
    }
    if (column != PROGRESS_COLUMN)
        return CListCtrl::DrawCell(dc, index, column, cell);
    if (!group.updater || group.updater->GetTotal() == 0)
        return;
    CRect bar = cell.Deflated(Measure::cellPadding, Measure::cellPadding);
    dc.FillSolidRect(bar, GetTheme().field);
    // Multiplying first keeps what an integer division would drop: a bar 90 wide with 1 of 4 done
    // becomes 22 wide, not 0.
    bar.right = bar.left + bar.Width() * group.updater->GetDone() / group.updater->GetTotal();
    dc.FillSolidRect(bar, GetTheme().accent);
}

const MessageMap CHistScheduleDlg::s_messages{
    &CXTResizeDialog::s_messages,
    {
        {Notification{TVN_SELCHANGED, IDC_TYPES}, &CHistScheduleDlg::OnTypeChosen},
        {Notification{NM_CLICK, IDC_GROUPS}, &CHistScheduleDlg::OnListClicked},
        {Notification{NM_RCLICK, IDC_GROUPS}, &CHistScheduleDlg::OnListRightClicked},
        {Command{IDC_DEFAULT}, &CHistScheduleDlg::OnDefaultSchedule},
    }};

void CHistScheduleDlg::Open(CWnd* owner)
{
    if (!m_hWnd && !Create(IDD_HISTORY_SCHEDULE, owner))
        return;
    BringUp();
}

// The columns must exist before BuildTaskPanel, which already fills rows. The watcher captures
// this, so the destructor has to take it away from the scheduler again.
BOOL CHistScheduleDlg::OnInitDialog()
{
    CXTResizeDialog::OnInitDialog();
    m_types.Create(WS_CHILD | WS_VISIBLE | WS_TABSTOP | WS_BORDER, GetDlgItemRect(IDC_TYPES), this, IDC_TYPES);
    m_groups.SubclassDlgItem(IDC_GROUPS, this);
    for (int index = 0; const auto& column : columns)
        m_groups.InsertColumn(index++, LoadString(column.titleId), LVCFMT_LEFT, column.width);
    m_groups.SetExtendedStyle(LVS_EX_GRIDLINES | LVS_EX_FULLROWSELECT);

    SetResize(&m_types, SZ_TOP_LEFT, SZ_BOTTOM_LEFT);
    SetResize(IDC_GROUPS, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    SetResize(IDC_DEFAULT, SZ_BOTTOM_RIGHT, SZ_BOTTOM_RIGHT);
    SetResize(IDCANCEL, SZ_BOTTOM_RIGHT, SZ_BOTTOM_RIGHT);
    BuildTaskPanel();
    m_scheduler.SetWatcher([this] { RefreshRows(); });
    return TRUE;
}

// Lists the exchanges with their tasks. Those without a name are left out: the quote service does not know them, and
// has no data for them.
void CHistScheduleDlg::BuildTaskPanel()
{
    HTREEITEM first = 0;
    for (const auto& exchange : m_scheduler.GetSchedule().Exchanges()) {
        if (exchange->name.empty())
            continue;
        const HTREEITEM parent = m_types.InsertItem(exchange->name);
        for (const auto& type : exchange->types) {
            const HTREEITEM item = m_types.InsertItem(type->name, parent);
            m_types.SetItemData(item, reinterpret_cast<DWORD_PTR>(type.get()));
            first = first ? first : item;
        }
        m_types.Expand(parent, TVE_EXPAND);
    }
    m_types.SelectItem(first);
    FillGroupList();
}

// Compares the addresses of types, not their IDs, because two exchanges can each have a type with
// the same ID. The result has the order of the list's rows, so ShowRowMenu can use a row number as
// its index.
std::vector<CSchedule::Place> CHistScheduleDlg::GroupsOfType() const
{
    const auto chosen = m_types.GetItemData(m_types.GetSelectedItem());
    return m_scheduler.GetSchedule().AllGroups(
        [&](const CSchedule::Place& place) { return reinterpret_cast<DWORD_PTR>(&place.type) == chosen; });
}

void CHistScheduleDlg::FillGroupList()
{
    m_groups.DeleteAllItems();
    for (const CSchedule::Place& place : GroupsOfType()) {
        const CString name = place.group.name;
        const int row = m_groups.InsertItem(m_groups.GetItemCount(),
                                            name.empty() ? CString(fmt::format("GroupID {}", place.group.id)) : name);
        // The row only borrows the group. CSchedule::Load deletes the groups, so rows from before
        // a reload must not be used after it.
        m_groups.SetItemData(row, reinterpret_cast<DWORD_PTR>(&place.group));
    }
    m_groups.SelectItem(0);
    RefreshRows();
}

void CHistScheduleDlg::RefreshRows()
{
    // The watcher stays set until the dialog object is destroyed, so it can be called while the
    // window is closed.
    if (!m_groups.m_hWnd)
        return;
    for (int row = 0; row < m_groups.GetItemCount(); ++row) {
        const auto& group = *reinterpret_cast<const CGroupSchedule*>(m_groups.GetItemData(row));
        // A group that is off still has a window, but this is no plan, so both time columns stay
        // empty.
        const bool isOff = group.GetState() == CGroupSchedule::NotScheduled;
        const std::optional<CTime> last = group.GetLastDone();
        m_groups.SetItemText(row, 1, isOff ? CString() : group.window.ToText());
        m_groups.SetItemText(row, 2, last ? last->Format(MOMENT) : CString());
        m_groups.SetItemText(row, 3, isOff ? CString() : group.window.start.Format(MOMENT));
        m_groups.SetItemText(row, 4, StateText(group));
    }
    // The progress bar is painted and not stored as text, so new texts alone would not redraw it.
    m_groups.Invalidate();
}

void CHistScheduleDlg::OnListClicked(NMLISTVIEW* click, LRESULT*)
{
    if (click->iItem >= 0 && click->iSubItem == CPrgListCtrl::SETTINGS_COLUMN) {
        const CRect cell = m_groups.GetSubItemRect(click->iItem, CPrgListCtrl::SETTINGS_COLUMN);
        ShowRowMenu({cell.right, cell.top});
    }
}

void CHistScheduleDlg::OnListRightClicked(NMLISTVIEW* click, LRESULT*)
{
    if (click->iItem >= 0)
        ShowRowMenu(click->ptAction);
}

// Takes a point in the list's client coordinates. The menu acts on the selected row, not on the
// one under the point, so the click must have selected its row before.
void CHistScheduleDlg::ShowRowMenu(CPoint point)
{
    m_groups.ClientToScreen(&point);
    const std::vector<CSchedule::Place> places = GroupsOfType();
    const int row = m_groups.GetNextItem(-1, LVNI_SELECTED);
    if (row < 0 || row >= std::ssize(places))
        return;
    const CGroupSchedule& group = places[row].group;
    const bool isIdle = !group.updater;
    CMenu menu = CMenu::LoadPopup(IDM_ROW);
    const std::pair<UINT, bool> states[] = {{ID_RUN_NOW, isIdle},
                                            {ID_ABANDON, !isIdle},
                                            {ID_ADD, isIdle && !group.isScheduled},
                                            {ID_REMOVE, isIdle && group.isScheduled},
                                            {ID_CHANGE, isIdle && group.isScheduled}};
    for (const auto& [id, isEnabled] : states)
        menu.EnableMenuItem(id, isEnabled ? MF_ENABLED : MF_GRAYED);
    const UINT command = menu.TrackPopupMenu(TPM_RETURNCMD | TPM_NONOTIFY | TPM_RIGHTBUTTON, point.x, point.y, this);
    if (command != 0)
        Obey(command, places[row]);
}

void CHistScheduleDlg::Obey(UINT command, const CSchedule::Place& place)
{
    CGroupSchedule& group = place.group;
    // The modal dialog below handles messages, so this window can be destroyed before DoModal
    // returns. The local copy of the handle lets the test at the end do without a member of a
    // dialog that may be gone.
    const HWND self = m_hWnd;
    switch (command) {
    case ID_RUN_NOW: m_scheduler.RunNow(group); break;
    case ID_ABANDON: m_scheduler.StopUpdater(group); break;
    case ID_ADD:
    case ID_CHANGE:
        CHistTimeDlg(place, command == ID_ADD ? CHistTimeDlg::Purpose::Add : CHistTimeDlg::Purpose::Change, this)
            .DoModal();
        break;
    case ID_REMOVE: group.SetPolicy(false); break;
    }
    if (IsWindow(self))
        m_scheduler.Check();
}

void CHistScheduleDlg::OnDefaultSchedule()
{
    if (CHistDefaultDlg(m_scheduler, this).DoModal() == IDOK)
        m_scheduler.Check();
}
