#include "platform/report/ReportControl.h"

#include <unordered_set>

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
    m_prototype = std::move(prototype);
    m_rows.clear();
    m_virtualRows.clear();
    SetVirtualCount(count);
}

void CXTPReportControl::SetVirtualCount(int count)
{
    m_virtualCount = std::max(count, 0);
    m_selection.KeepBelow(CountRows());
    RowsChanged();
}

void CXTPReportControl::Populate()
{
    if (IsVirtualMode())
        return RowsChanged();
    std::unordered_set<const CXTPReportRecord*> selected;
    for (const CXTPReportRow* row : GetSelectedRows())
        selected.insert(row->GetRecord());
    const CXTPReportRecord* focused = GetFocusedRow() ? GetFocusedRow()->GetRecord() : nullptr;

    const auto oldRows = std::exchange(m_rows, {});  // they keep removed records, so that no address comes twice
    AppendRows(m_records, 0);
    m_selection = {};
    for (const auto& row : m_rows) {
        m_selection.Set(row->GetIndex(), selected.contains(row->GetRecord()));
        if (row->GetRecord() == focused)
            m_selection.SetFocus(row->GetIndex());
    }
    if (!std::ranges::equal(m_rows, oldRows, {}, &CXTPReportRow::GetRecord, &CXTPReportRow::GetRecord))
        m_cellEdit.Cancel();
    RowsChanged();
}

void CXTPReportControl::ResetContent()
{
    m_records.RemoveAll();
    SetVirtualMode(nullptr, 0);
}

CXTPReportRow* CXTPReportControl::GetRow(int index) const
{
    if (index < 0 || index >= CountRows())
        return nullptr;
    if (!IsVirtualMode())
        return m_rows[index].get();
    std::shared_ptr<CXTPReportRow>& row = m_virtualRows[index];
    if (!row)
        row = MakeRow(m_prototype, index, 0);
    return row.get();
}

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

std::vector<CXTPReportRow*> CXTPReportControl::GetSelectedRows() const
{
    std::vector<CXTPReportRow*> rows;
    for (const int index : m_selection.GetRows())
        rows.push_back(GetRow(index));
    return rows;
}

void CXTPReportControl::SetRowSelected(int index, bool selected)
{
    if (index >= CountRows())
        return;
    selected && !m_allowsMany ? m_selection.Choose(index) : m_selection.Set(index, selected);
    Invalidate();
}

void CXTPReportControl::SetFocusedRow(const CXTPReportRow* row)
{
    m_selection.Choose(row ? row->GetIndex() : -1);
    EnsureVisible(row);
    Invalidate();
}

CEdit* CXTPReportControl::EditItem(const XTP_REPORTRECORDITEM_ARGS& cell)
{
    const CString old = GetCellMetrics(cell).strText;
    m_cellEdit.Begin(
        *this, cell.rcItem, old, [this, cell, old, kept = cell.pRow->shared_from_this()](std::optional<CString> text) {
            if (!text || *text == old || m_columns.IndexOf(cell.pColumn) < 0 || !cell.pItem->OnEditChanged(cell, *text))
                return;
            RedrawControl();
            NotifyOfCell(XTP_NM_REPORT_VALUECHANGED, {cell});
        });
    m_cellEdit.SetFont(&m_paintManager->m_textFont);
    return &m_cellEdit;
}

bool CXTPReportControl::NotifyOfCell(int code, const XTP_REPORTRECORDITEM_CLICKARGS& cell, int hyperlink) const
{
    const auto kept = cell.pRow ? cell.pRow->shared_from_this() : nullptr;  // the handler may populate
    XTP_NM_REPORTRECORDITEM notice{
        .pRow = cell.pRow, .pItem = cell.pItem, .pColumn = cell.pColumn, .nHyperlink = hyperlink, .pt = cell.ptClient};
    ClientToScreen(&notice.pt);
    return Notify(code, &notice.hdr);
}

void CXTPReportControl::PreSubclassWindow()
{
    m_tips.Create(this);
    m_tips.AddHitTestTool(this);
}

std::shared_ptr<CXTPReportRow> CXTPReportControl::MakeRow(std::shared_ptr<CXTPReportRecord> record, int index,
                                                          int depth) const
{
    std::shared_ptr<CXTPReportRow> row = CreateRow();
    row->m_control = const_cast<CXTPReportControl*>(this);
    row->m_record = std::move(record);
    row->m_index = index;
    row->m_depth = depth;
    return row;
}

void CXTPReportControl::AppendRows(const CXTPReportRecords& records, int depth)
{
    std::vector<std::shared_ptr<CXTPReportRecord>> shown;
    std::ranges::copy_if(records, std::back_inserter(shown), &CXTPReportRecord::IsVisible);
    if (m_columns.GetSortColumn())
        std::ranges::stable_sort(shown,
                                 [this](const auto& first, const auto& second) { return IsBefore(*first, *second); });
    for (const auto& record : shown) {
        m_rows.push_back(MakeRow(record, CountRows(), depth));
        if (record->IsExpanded())
            AppendRows(*record->GetChilds(), depth + 1);
    }
}

// Records without the item come last in either direction.
bool CXTPReportControl::IsBefore(const CXTPReportRecord& first, const CXTPReportRecord& second) const
{
    const CXTPReportColumn* column = m_columns.GetSortColumn();
    const CXTPReportRecordItem* firstItem = first.GetItem(column->GetItemIndex());
    const CXTPReportRecordItem* secondItem = second.GetItem(column->GetItemIndex());
    if (!firstItem || !secondItem)
        return firstItem != nullptr;
    return (m_columns.IsSortedIncreasing() ? firstItem->Compare(column, secondItem)
                                           : secondItem->Compare(column, firstItem))
           < 0;
}
