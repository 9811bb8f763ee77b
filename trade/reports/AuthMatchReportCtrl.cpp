/*
 * Shows the rows held by CReportRows in a virtual grid, which asks one shared record for the
 * content of each cell. SetStyle picks the market and installs the columns; ShowDay, ShowChanges
 * and ShowNothing then change the rows inside ChangeRows and update the empty text, highlights and
 * row count with them. Columns grow to fit the rows in view after new data, scrolling, resizing or
 * sorting. Highlights are kept by order key in m_marks, and a timer removes them.
 */
#include "trade/reports/AuthMatchReportCtrl.h"

#include "platform/resources/Resources.h"
#include "trade/reports/AuthMatchRecord.h"
#include "ui/report/ReportHeaders.h"

namespace {

constexpr UINT IDS_NO_ORDERS = 23277;  // 尚無委託資料
constexpr UINT IDS_FILTERED = 37284;   // 沒有符合篩選條件的委託
constexpr UINT IDS_NO_FILLS = 23270;   // 尚無成交資料

constexpr UINT_PTR markTimer = 9240;
// Highlights are checked every 250 ms, so one lasts for 3 seconds and up to about one check more.
constexpr DWORD markMs = 3000, markCheckMs = 250;
constexpr int columnMargin = 10, tickWidth = 24, sortMarkWidth = 12;
constexpr int mostWidth = 320;  // one long text from the broker must not push side, price and quantity out of sight

// The third click on a column title restores the original order of the rows.
class CThreeWayHeader : public CCustomReportHeader {
public:
    explicit CThreeWayHeader(CVeltReportCtrl& report)
        : CCustomReportHeader(report, false)
    {
    }

    void OnColumnClick(CXTPReportColumn& column) override
    {
        if (m_control.GetColumns()->GetSortMark(&column) == SortMark::Descending)
            DoSortReset();
        else
            CCustomReportHeader::OnColumnClick(column);
    }
};

}  // namespace

const MessageMap CAuthMatchReportCtrl::s_messages{&CVeltReportCtrl::s_messages,
                                                  {
                                                      {WM_SIZE, &CAuthMatchReportCtrl::OnSize},
                                                      {WM_TIMER, &CAuthMatchReportCtrl::OnTimer},
                                                  }};

CAuthMatchReportCtrl::CAuthMatchReportCtrl(ReportSide side)
    : m_rows(GetReportDefinition(ReportMarket::Stock, side))
{
    SetMultipleSelection(false);
    // Until a text is set, the empty table shows none.
    GetPaintManager()->m_strNoItems.clear();
}

void CAuthMatchReportCtrl::SetStyle(ReportMarket market, ReportStyle style)
{
    const ReportDefinition& definition = GetReportDefinition(market, m_rows.GetDefinition().side);
    // Definitions are compared by address, so GetReportDefinition must return the same object for
    // the same market and side. The columns are also installed if the grid isn't in virtual mode
    // yet, as on the first call.
    const bool isAnother = &definition != &m_rows.GetDefinition() || !IsVirtualMode() || !HasColumnsOfUser();
    // If the fields are the same as before, the columns stay where the user has moved them.
    const bool keepsColumns = !isAnother && style.fields == m_style.fields;
    // Must come after the comparison above, which needs the former fields.
    m_style = std::move(style);
    if (isAnother) {
        // Drops all rows, so the caller has to show the data again after a change of market.
        m_rows = CReportRows(definition);
        InstallColumns();
    }
    if (!keepsColumns) {
        ArrangeColumns();
        KeepColumns();
    }
    FitColumns();
    RedrawControl();
}

void CAuthMatchReportCtrl::ShowDay(std::span<const NyTP_QUERYORDER_RECORD> day, const ReportRowOptions& options)
{
    // The function owns a copy of the records, so it doesn't depend on the caller's list when
    // ChangeRows runs it.
    ChangeRows([this, day = std::vector(day.begin(), day.end()), options] {
        const bool wasEmpty = m_rows.GetCount() == 0;
        std::vector<CString> changed = m_rows.Assign(day, options);
        if (wasEmpty && !changed.empty())
            changed = {changed.back()};  // the table was empty, so all rows are new; only the newest one is highlighted
        SetEmptyText();
        Mark(changed);
        // The count must be set before the columns are fitted, because FitColumnsTo stops at the
        // grid's row count.
        SetVirtualCount(m_rows.GetCount());
        FitColumns();
    });
}

void CAuthMatchReportCtrl::ShowChanges(std::span<const NyTP_QUERYORDER_RECORD> records)
{
    ChangeRows([this, records = std::vector(records.begin(), records.end())] {
        std::vector<CString> changed;
        for (const NyTP_QUERYORDER_RECORD& record : records)
            std::ranges::copy(m_rows.Update(record), std::back_inserter(changed));
        SetEmptyText();
        Mark(changed);
        SetVirtualCount(m_rows.GetCount());
        for (cstr key : changed) {
            // Measures two rows, since an order with two legs takes two: for index 7 these are
            // rows 7 and 8. An order that isn't among the rows has a negative index and is
            // skipped.
            if (const int index = m_rows.IndexOf(key); index >= 0)
                FitColumnsTo(index, index + 2);
        }
    });
}

void CAuthMatchReportCtrl::ShowNothing(cstr reason, const ReportRowOptions& options)
{
    ChangeRows([this, reason = CString(reason), options] {
        m_rows.Assign({}, options);
        // Without this, an order that comes back soon could still be highlighted. The timer stops
        // itself at its next tick, when it finds no marks.
        m_marks.clear();
        GetPaintManager()->m_strNoItems = reason;
        SetVirtualCount(0);
    });
}

void CAuthMatchReportCtrl::SetOutdated(cstr reason)
{
    if (m_whyOutdated == reason)
        return;
    m_whyOutdated = reason;
    RedrawControl();
}

const COrder* CAuthMatchReportCtrl::GetOrder(const CXTPReportRow* row) const
{
    // A null row is looked up as -1, so callers may pass the result of a failed search and get
    // null.
    const auto data = m_rows.GetRecordData(row ? row->GetIndex() : -1);
    return data ? data->order : nullptr;
}

void CAuthMatchReportCtrl::CheckOrders(const std::function<bool(const COrder&)>& isWanted)
{
    m_rows.CheckOrders(isWanted);
    Invalidate();
}

void CAuthMatchReportCtrl::ToggleCheck(const CXTPReportRow& row)
{
    m_rows.ToggleCheck(row.GetIndex());
    Invalidate();
}

void CAuthMatchReportCtrl::CheckAllItems(bool checked, int)
{
    CheckOrders([checked](const COrder&) { return checked; });
}

void CAuthMatchReportCtrl::FitColumns()
{
    // The end is exclusive, and one row more than a page is included for a row that is partly
    // visible. With top row 20 and 15 rows per page, rows 20 to 35 are measured.
    FitColumnsTo(GetTopIndex(), GetTopIndex() + GetCountPerPage() + 1);
}

// Sorts the data in m_rows instead of the grid's records, as there is only one record. Without a
// sort column, SortBy gets no sorting, which restores the original order. The field is found by
// the column's item index, which stays the same when the user moves the column.
void CAuthMatchReportCtrl::Populate()
{
    std::optional<CReportRows::Sorting> sorting;
    if (const CXTPReportColumn* column = GetColumns()->GetSortColumn())
        sorting = {m_rows.GetDefinition().columns[column->GetItemIndex()].field, GetColumns()->IsSortedIncreasing()};
    ChangeRows([this, sorting] { m_rows.SortBy(sorting); });
    SetTopRow(0);
    FitColumns();
}

CString CAuthMatchReportCtrl::GetRecordKey(const CXTPReportRow& row) const
{
    const auto data = m_rows.GetRecordData(row.GetIndex());
    // Adds the leg, because both rows of an order with two legs have the same order key.
    return data ? fmt::format("{} {}", data->order->orderKey, static_cast<int>(data->leg)) : CString();
}

void CAuthMatchReportCtrl::OnScrolled()
{
    CVeltReportCtrl::OnScrolled();
    FitColumns();
}

void CAuthMatchReportCtrl::OnSize(UINT type, int cx, int cy)
{
    CVeltReportCtrl::OnSize(type, cx, cy);
    FitColumns();
}

void CAuthMatchReportCtrl::OnTimer(UINT_PTR id)
{
    if (id != markTimer)
        return CVeltReportCtrl::OnTimer(id);
    if (std::erase_if(m_marks, [now = GetTickCount()](const auto& mark) { return now - mark.second >= markMs; }) > 0)
        Invalidate();
    // Mark starts the timer again when the next highlight comes.
    if (m_marks.empty())
        KillTimer(markTimer);
}

void CAuthMatchReportCtrl::InstallColumns()
{
    std::vector<PelmFieldReport> fields;
    for (const ReportColumn& column : m_rows.GetDefinition().columns) {
        // The index is the position in the definition, taken before the entry is added: 0, 1, 2
        // and so on. It links the column to its item in CAuthMatchRecord.
        fields.push_back({.item = static_cast<int>(fields.size()),
                          .captionId = column.captionId,
                          .alignment = IsFigure(column.field) ? DT_RIGHT : DT_CENTER,
                          .kind = column.field == ReportField::Tick ? ColumnKind::Ticks : ColumnKind::Plain,
                          .sortable = HoldsData(column.field)});
    }
    // The record makes its items from the definition in m_rows, so m_rows must be replaced before
    // this.
    SetVirtualMode(std::make_unique<CAuthMatchRecord>(*this), 0);
    CCustomReportHeader::InitHeader(*this, fields);
    SetReportHeader(std::make_unique<CThreeWayHeader>(*this));
}

void CAuthMatchReportCtrl::ArrangeColumns()
{
    CXTPReportColumns& columns = *GetColumns();
    // Hides all columns first, so that only those named by the style come back below.
    for (int place = 0; place < columns.GetCount(); ++place)
        columns.GetAt(place)->SetVisible(false);

    const std::span<const ReportColumn> table = m_rows.GetDefinition().columns;
    for (int place = 0; const ReportField field : m_style.fields) {
        // Each field of the style must be a column of this definition. Its position there is the
        // item index by which the grid's column is found, wherever that column stands now.
        const auto described = std::ranges::find(table, field, &ReportColumn::field);
        CXTPReportColumn& column = *columns.Find(static_cast<int>(described - table.begin()));
        const bool isRenamed = field == ReportField::Ordered && m_style.orderedCaptionId != 0;
        column.SetCaption(LoadString(isRenamed ? m_style.orderedCaptionId : described->captionId));
        column.SetVisible(true);
        column.SetAutoSize(HoldsData(field));
        const int titleWidth = GetPaintManager()->m_textFont.GetTextWidth(column.GetCaption());
        // Leaves room for the sort mark and margin: a title of 50 pixels gives 50 + 12 + 10 = 72.
        // This also resets columns that had grown, so SetStyle fits them again afterwards.
        column.SetWidth(field == ReportField::Tick ? tickWidth : titleWidth + sortMarkWidth + columnMargin);
        columns.ChangeColumnOrder(columns.IndexOf(&column), place++);
    }
}

// Makes columns wide enough for these rows. They never get narrower, so that buttons don't move while rows come and go.
void CAuthMatchReportCtrl::FitColumnsTo(int firstRow, int endRow)
{
    bool hasGrown = false;
    for (const ColumnSpan& span : GetColumnSpans()) {
        CXTPReportColumn& column = *span.column;
        if (m_rows.GetDefinition().columns[column.GetItemIndex()].field == ReportField::Tick)
            continue;
        const int width = column.GetWidth();
        for (int index = firstRow; index < std::min(endRow, GetRowCount()); ++index) {
            CXTPReportRow* row = GetRow(index);
            CXTPReportRecordItem* item = row->GetRecord()->GetItem(column.GetItemIndex());
            // All rows share this item, so it is measured with metrics made for this very row.
            const int needed = item->GetIdealWidth(GetCellMetrics({this, row, &column, item})) + columnMargin;
            // An example: a column of 100 that needs 400 grows to 320, and a later row that needs
            // 90 leaves it at 320.
            column.SetWidth(std::max(std::min(needed, mostWidth), column.GetWidth()));
        }
        hasGrown |= column.GetWidth() > width;
    }
    if (hasGrown)
        RedrawControl();
}

void CAuthMatchReportCtrl::Mark(std::span<const CString> keys)
{
    // Must be checked before the keys are added: if marks exist, the timer is already running. An
    // order that changes again gets a new time, which prolongs its highlight.
    if (m_marks.empty() && !keys.empty())
        SetTimer(markTimer, markCheckMs);
    for (cstr key : keys)
        m_marks[key] = GetTickCount();
}

void CAuthMatchReportCtrl::SetEmptyText()
{
    // A report of fills has the same text whether or not a filter is active.
    const bool isOfOrders = m_rows.GetDefinition().side == ReportSide::Orders;
    GetPaintManager()->m_strNoItems = LoadString(!isOfOrders ? IDS_NO_FILLS
                                                 // "No orders" would be wrong: the filter may hide some.
                                                 : m_rows.IsFiltered() ? IDS_FILTERED
                                                                       : IDS_NO_ORDERS);
}
