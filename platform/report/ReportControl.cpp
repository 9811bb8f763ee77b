/*
 * Turns records into rows and keeps the user's place when the rows change. Populate queues
 * FillRows, and ChangeRows queues the owner's own change; ApplyChanges runs the queue once IsHeld
 * is false, with KeepPlaces around each change to restore selection, focus and top row by record
 * key. In virtual mode there are no stored records: GetRow makes rows on demand from one
 * prototype. SetVirtualMode and ResetContent don't wait in the queue but empty it.
 */
#include "platform/report/ReportControl.h"

#include <unordered_set>

namespace {

constexpr UINT letGoMs = 50;

// Searches the children at all depths, also those that are hidden or under a collapsed record.
bool Contains(const CXTPReportRecords& records, cstr key)
{
    return std::ranges::any_of(
        records, [&](const auto& record) { return record->GetKey() == key || Contains(*record->GetChilds(), key); });
}

}  // namespace

CXTPReportControl::CXTPReportControl()
    : m_header(std::make_unique<CXTPReportHeader>(*this))
    , m_paintManager(std::make_unique<CXTPReportPaintManager>())
{
}

CXTPReportColumn* CXTPReportControl::AddColumn(int itemIndex, cstr caption, int width, UINT alignment)
{
    return AddColumn(std::make_unique<CXTPReportColumn>(itemIndex, caption, width, true, alignment));
}

void CXTPReportControl::SetReportHeader(std::unique_ptr<CXTPReportHeader> header)
{
    m_header = std::move(header);
    RedrawControl();
}

void CXTPReportControl::ShowHeader(bool show)
{
    m_showsHeader = show;
    RedrawControl();
}

void CXTPReportControl::SetPaintManager(std::unique_ptr<CXTPReportPaintManager> manager)
{
    m_paintManager = std::move(manager);
    RedrawControl();
}

void CXTPReportControl::SetVirtualMode(std::unique_ptr<CXTPReportRecord> prototype, int count)
{
    m_cellEdit.Cancel();
    m_changes.clear();
    // This must go together with clearing m_changes. If it stayed true, the next Populate would
    // believe that a fill is still waiting and queue none.
    m_willFill = false;
    m_prototype = std::move(prototype);
    m_rows.clear();
    m_virtualRows.clear();
    SetVirtualCount(count);
}

void CXTPReportControl::SetVirtualCount(int count)
{
    m_virtualCount = std::max(count, 0);
    // CountRows reads m_virtualCount, so the new count must be stored before the selection is cut
    // to it.
    m_selection.KeepBelow(CountRows());
    RowsChanged();
}

void CXTPReportControl::Populate()
{
    if (IsVirtualMode())
        return RowsChanged();
    // Calls made while a fill is waiting add nothing: three calls during one press lead to one
    // fill. FillRows resets the flag when it starts.
    if (!std::exchange(m_willFill, true))
        ChangeRows([this] { FillRows(); });
}

void CXTPReportControl::FillRows()
{
    m_willFill = false;
    const Sorting sorting{m_columns.GetSortColumn(), m_columns.IsSortedIncreasing()};
    const bool isSameSorting = std::exchange(m_sorting, sorting) == sorting;
    // Rows keep their old places only if the sorting is the same as at the last fill and the
    // pointer is over a row. A newly chosen sorting therefore takes effect at once.
    m_isSortingOld = sorting.column && isSameSorting && GetHotRow() >= 0;
    std::unordered_map<CString, int> oldPlaces;
    for (const auto& row : m_rows) {
        if (m_isSortingOld)
            oldPlaces.emplace(GetRecordKey(*row), row->GetIndex());
    }
    m_rows.clear();
    AppendRows(m_records, 0, oldPlaces);
    RowsChanged();
}

void CXTPReportControl::ResetContent()
{
    m_records.RemoveAll();
    SetVirtualMode(nullptr, 0);
}

// `change` may run long after this function has returned, so whatever it refers to must live until
// then.
void CXTPReportControl::ChangeRows(std::function<void()> change)
{
    m_changes.push_back(std::move(change));
    ApplyChanges();
}

// Callers share one object, and the rows are held until the last of them lets go. m_hold is weak,
// so that the report doesn't hold its own rows.
std::shared_ptr<void> CXTPReportControl::HoldRows()
{
    std::shared_ptr<void> hold = m_hold.lock();
    if (!hold)
        m_hold = hold = std::make_shared<int>();
    return hold;
}

void CXTPReportControl::SetTopRow(int index)
{
    if (!IsHeld())
        SetTopIndex(index);
}

void CXTPReportControl::EnsureVisible(const CXTPReportRow* row)
{
    if (row && !IsHeld())
        ScrollIntoView(row->GetIndex());
}

CXTPReportRow* CXTPReportControl::GetRow(int index) const
{
    if (index < 0 || index >= CountRows())
        return nullptr;
    if (!IsVirtualMode())
        return m_rows[index].get();
    // A reference into the map, so that the row made below is stored there. The pointer returned
    // is good only until m_virtualRows is cleared, unless the caller shares ownership of the row.
    std::shared_ptr<CXTPReportRow>& row = m_virtualRows[index];
    if (!row)
        row = MakeRow(m_prototype, index, 0);
    return row.get();
}

// Finds only records that have a row now: the result is null for a hidden record, for one under a
// collapsed parent, and in virtual mode, where m_rows is empty.
CXTPReportRow* CXTPReportControl::FindRow(const CXTPReportRecord* record) const
{
    const auto found = std::ranges::find(m_rows, record, &CXTPReportRow::GetRecord);
    return found == m_rows.end() ? nullptr : found->get();
}

void CXTPReportControl::SetExpanded(const CXTPReportRow& row, bool expanded)
{
    row.GetRecord()->SetExpanded(expanded);
    Populate();
}

void CXTPReportControl::SetFocusedRow(const CXTPReportRow* row)
{
    m_selection.Choose(row ? row->GetIndex() : -1);
    EnsureVisible(row);
    Invalidate();
}

CEdit* CXTPReportControl::EditItem(const XTP_REPORTRECORDITEM_ARGS& cell)
{
    // The field works on this copy of the cell. `kept` owns the row for as long as the callback
    // exists, since cell.pRow alone would not keep it alive.
    const CString old = GetCellMetrics(cell).strText;
    m_cellEdit.Begin(*this, cell.rcItem, old,
                     [this, cell, old, kept = cell.pRow->shared_from_this()](std::optional<CString> text) {
                         // OnEditChanged or the owner's handler may destroy the window. The handle
                         // is copied beforehand so that it can be tested before members are used
                         // again.
                         const HWND self = m_hWnd;
                         if (text && *text != old && m_columns.IndexOf(cell.pColumn) >= 0 && IsThere(*cell.pRow)
                             && cell.pItem->OnEditChanged(cell, *text)) {
                             RedrawControl();
                             NotifyOfCell(XTP_NM_REPORT_VALUECHANGED, {cell});
                         }
                         // Changes have waited while the cell was edited, so they are tried now.
                         if (IsWindow(self))
                             ApplyChanges();
                     });
    CPoint pointer = GetCursorPos();
    ScreenToClient(&pointer);
    // The user has opened the field by Tab or by the cell's arrows, and not yet clicked the number. His first click
    // there keeps the number selected, so that typing replaces it.
    if (!cell.rcItem.PtInRect(pointer))
        m_cellEdit.KeepChosen();
    m_cellEdit.SetFont(&m_paintManager->m_textFont);
    return &m_cellEdit;
}

bool CXTPReportControl::NotifyOfCell(int code, const XTP_REPORTRECORDITEM_CLICKARGS& cell, int hyperlink) const
{
    // Keeps the row until the end of this function, because the owner may fill the report anew.
    const auto kept = cell.pRow ? cell.pRow->shared_from_this() : nullptr;
    XTP_NM_REPORTRECORDITEM notice{
        .pRow = cell.pRow, .pItem = cell.pItem, .pColumn = cell.pColumn, .nHyperlink = hyperlink, .pt = cell.ptClient};
    ClientToScreen(&notice.pt);
    return Notify(code, &notice.hdr);
}

void CXTPReportControl::PreSubclassWindow()
{
    m_tips.Create(this);
    m_tips.AddHitTestTool(this);
    m_cellEdit.Create(WS_BORDER | ES_NOIME, {}, this, 1);  // entries in lists are numbers: no input method
}

std::shared_ptr<CXTPReportRow> CXTPReportControl::MakeRow(std::shared_ptr<CXTPReportRecord> record, int index,
                                                          int depth) const
{
    std::shared_ptr<CXTPReportRow> row = CreateRow();
    // GetRow is const but makes rows through this function; the cast lets such a row change its
    // control.
    row->m_control = const_cast<CXTPReportControl*>(this);
    row->m_record = std::move(record);
    row->m_index = index;
    row->m_depth = depth;
    return row;
}

// Makes the rows of the records. Records that had a row keep their place; new ones follow them.
void CXTPReportControl::AppendRows(const CXTPReportRecords& records, int depth,
                                   const std::unordered_map<CString, int>& oldPlaces)
{
    std::vector<std::shared_ptr<CXTPReportRecord>> shown;
    std::ranges::copy_if(records, std::back_inserter(shown), &CXTPReportRecord::IsVisible);
    if (m_columns.GetSortColumn())
        std::ranges::stable_sort(shown,
                                 [this](const auto& first, const auto& second) { return IsBefore(*first, *second); });
    // This second sort decides, and being stable it leaves new records in the order of the first.
    // If C and A had rows 0 and 1 and B is new, the first sort gives A B C and this one C A B.
    if (!oldPlaces.empty())
        std::ranges::stable_sort(shown, {}, [&](const auto& record) {
            const auto place = oldPlaces.find(record->GetKey());
            return place != oldPlaces.end() ? place->second : INT_MAX;
        });
    for (const auto& record : shown) {
        // CountRows is read before the row is added, so it is the row's own index. Children follow
        // directly after their parent and are sorted only among themselves.
        m_rows.push_back(MakeRow(record, CountRows(), depth));
        if (record->IsExpanded())
            AppendRows(*record->GetChilds(), depth + 1, oldPlaces);
    }
}

bool CXTPReportControl::IsHeld() const
{
    // The noted press isn't enough, because a button released over another window may leave isDown
    // true. The state of the buttons is therefore asked as well.
    const bool isPressed = m_press.isDown && (IsKeyDown(VK_LBUTTON) || IsKeyDown(VK_RBUTTON));
    return isPressed || m_cellEdit.IsEditing() || !m_hold.expired();
}

void CXTPReportControl::ApplyChanges()
{
    if (!m_changes.empty() && IsHeld())
        // Tries again a little later: this window isn't told when the user releases the button over another one.
        return void(SetTimer(letGoTimer, letGoMs));
    while (!m_changes.empty()) {
        const std::function<void()> change = std::move(m_changes.front());
        // The change leaves the queue before it runs. If it calls ChangeRows itself, the inner
        // ApplyChanges then goes on with the next change and doesn't repeat this one.
        m_changes.pop_front();
        KeepPlaces(change);
    }
}

// Row objects and indexes don't survive a change, so places are noted as record keys before it and
// looked up among the new rows after it.
void CXTPReportControl::KeepPlaces(const std::function<void()>& change)
{
    const auto keyAt = [this](int index) {
        const CXTPReportRow* row = GetRow(index);
        return row ? GetRecordKey(*row) : CString();
    };
    std::unordered_set<CString> selected;
    for (const int index : m_selection.GetRows())
        selected.insert(keyAt(index));
    const CString focused = keyAt(m_selection.GetFocus());
    // `next` is the first row behind the focused one, or the gap that an already removed one left.
    // With the focus at 4, next is 5 and the row above is 3, which is next - 2; with a gap at 4 it
    // is next - 1.
    const int next = focused.empty() ? m_gap : m_selection.GetFocus() + 1;
    const CString above = keyAt(focused.empty() ? next - 1 : next - 2);
    std::unordered_set<CString> below;
    for (int index = next; next >= 0 && index < CountRows(); ++index)
        below.insert(keyAt(index));
    // A report that stands at its start notes no top row, so rows added at the start come into
    // sight.
    const CString top = keyAt(GetTopIndex() > 0 ? GetTopIndex() : -1);
    const Sorting sorting = m_sorting;

    change();
    m_virtualRows.clear();
    m_selection = {};
    m_gap = -1;
    // The loop is skipped when there is nothing to restore, which spares making all rows of a long
    // virtual list.
    for (int index = 0; index < CountRows() && !(selected.empty() && next < 0 && top.empty()); ++index) {
        const CString key = keyAt(index);
        if (selected.contains(key))
            m_selection.Set(index, true);
        if (key == focused)
            m_selection.SetFocus(index);
        // After a change of the sorting the old top row may be anywhere, so the report doesn't
        // follow it.
        if (key == top && m_sorting == sorting)
            SetTopIndex(index);
        // Finds where the removed row would be. If C is removed from A B C D, B at 1 sets the gap
        // to 2, and D at 2 confirms it. If X has come between B and D, D moves the gap to 3.
        // Clearing the set lets only the first such row count.
        if (below.contains(key)) {
            m_gap = index;
            below.clear();
        } else if (!above.empty() && key == above) {
            m_gap = index + 1;
        }
    }
    if (m_selection.GetFocus() >= 0)
        m_gap = -1;
    Invalidate();
}

// A record that is hidden or collapsed is still there, although it has no row.
bool CXTPReportControl::IsThere(const CXTPReportRow& row) const
{
    return IsVirtualMode() ? row.GetIndex() < CountRows() : Contains(m_records, GetRecordKey(row));
}

CString CXTPReportControl::GetRecordKey(const CXTPReportRow& row) const
{
    // With the plain row number as key, KeepPlaces restores the same numbers, whatever records the
    // owner has put there.
    return IsVirtualMode() ? fmt::to_string(row.GetIndex()) : row.GetRecord()->GetKey();
}

// True when `first` is sorted before `second`. Records without an item for the column come last in either direction.
bool CXTPReportControl::IsBefore(const CXTPReportRecord& first, const CXTPReportRecord& second) const
{
    // AppendRows calls this only with a sort column, so the pointer isn't null.
    const CXTPReportColumn* column = m_columns.GetSortColumn();
    const CXTPReportRecordItem* firstItem = first.GetItem(column->GetItemIndex());
    const CXTPReportRecordItem* secondItem = second.GetItem(column->GetItemIndex());
    // If both items are missing, neither record comes first, as a sort requires of equal elements.
    if (!firstItem || !secondItem)
        return firstItem != nullptr;
    // For the falling order the operands are swapped. Negating the result of the comparison
    // instead would put equal records before each other.
    return (m_columns.IsSortedIncreasing() ? firstItem->Compare(column, secondItem)
                                           : secondItem->Compare(column, firstItem))
           < 0;
}
