/*
 * Keeps the columns of a report in display order and works out where each visible one stands. The
 * list owns the columns, while the sort column and the results of LayOut are plain pointers to
 * them, which become invalid when Clear frees the columns.
 */
#include "platform/report/ReportColumn.h"

static const MadeByName<CXTPReportColumn> byName{"CXTPReportColumn"};

CXTPReportColumn::CXTPReportColumn(int itemIndex, cstr caption, int width, bool autoSize, UINT alignment)
    : m_itemIndex(itemIndex)
    , m_caption(caption)
    , m_sizing{.width = width, .autoSize = autoSize}
{
    SetAlignment(alignment);
}

void CXTPReportColumn::DrawHead(CDC& dc, const CRect& cell, SortMark mark, bool hot) const
{
    DrawColumnHead(dc, cell, m_caption, m_alignment, mark, hot);
}

CXTPReportColumn* CXTPReportColumns::Add(std::unique_ptr<CXTPReportColumn> column)
{
    return m_columns.emplace_back(std::move(column)).get();
}

void CXTPReportColumns::Clear()
{
    // The pointer goes first, as it refers to one of the columns that are freed next.
    m_sortColumn = nullptr;
    m_columns.clear();
}

CXTPReportColumn* CXTPReportColumns::GetAt(int place) const
{
    return place >= 0 && place < GetCount() ? m_columns[place].get() : nullptr;
}

CXTPReportColumn* CXTPReportColumns::Find(int itemIndex) const
{
    const auto found = std::ranges::find(m_columns, itemIndex, &CXTPReportColumn::GetItemIndex);
    return found == m_columns.end() ? nullptr : found->get();
}

int CXTPReportColumns::IndexOf(const CXTPReportColumn* column) const
{
    const auto found = std::ranges::find_if(m_columns, [&](const auto& own) { return own.get() == column; });
    return found == m_columns.end() ? -1 : static_cast<int>(found - m_columns.begin());
}

// `to` is the place after the column has been taken out: moving 0 to 2 turns A B C D into B C A D.
// The column objects stay where they are in memory, so m_sortColumn remains valid.
void CXTPReportColumns::ChangeColumnOrder(int from, int to)
{
    if (!GetAt(from) || !GetAt(to))
        return;
    std::unique_ptr<CXTPReportColumn> moved = std::move(m_columns[from]);
    m_columns.erase(m_columns.begin() + from);
    m_columns.insert(m_columns.begin() + to, std::move(moved));
}

void CXTPReportColumns::SetSortColumn(CXTPReportColumn* column, bool increasing)
{
    m_sortColumn = column;
    m_increasing = increasing;
}

SortMark CXTPReportColumns::GetSortMark(const CXTPReportColumn* column) const
{
    return column != m_sortColumn ? SortMark::None : m_increasing ? SortMark::Ascending : SortMark::Descending;
}

int CXTPReportColumns::GetTotalWidth() const
{
    int width = 0;
    for (const auto& column : m_columns)
        width += column->IsVisible() ? column->GetWidth() : 0;
    return width;
}

std::vector<ColumnSpan> CXTPReportColumns::LayOut(int left, int room) const
{
    // Columns wider than the room keep their widths and reach beyond it.
    int spare = std::max(room - GetTotalWidth(), 0);
    int growing = 0;
    for (const auto& column : m_columns)
        growing += column->IsVisible() && column->IsAutoSize() ? column->GetWidth() : 0;

    std::vector<ColumnSpan> spans;
    for (const auto& column : m_columns) {
        if (!column->IsVisible())
            continue;
        const int weight = column->IsAutoSize() ? column->GetWidth() : 0;
        // Each share is taken from what is still left, so rounding loses no dots. With a room of
        // 100 and widths 10 and 20, 70 are spare: the first column gets 70 * 10 / 30 = 23, the
        // second the remaining 47. The test of weight also prevents a division by zero.
        const int share = weight > 0 ? spare * weight / growing : 0;
        spare -= share;
        growing -= weight;
        spans.push_back({column.get(), left, left + column->GetWidth() + share});
        left = spans.back().right;
    }
    return spans;
}
