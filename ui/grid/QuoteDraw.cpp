/*
 * Paints quote cells from kept copies in m_rows, so that drawing never computes a cell. A change
 * only marks its row as stale and requests a paint; OnPaint then recomputes the stale rows,
 * compares each cell with its kept copy and invalidates those that differ, before the base class
 * paints. Scrolling, layout and reloading all end in FillRows, which brings m_rows to the number
 * of rows that fit. m_neededWidths and m_barScales are indexed by column like m_fields, so both
 * must have its size before a row is made.
 */
#include "ui/grid/QuoteDraw.h"

#include "app/MainFrameInterface.h"
#include "app/settings/SysParam.h"
#include "modules/lists/TitleMgr.h"
#include "platform/controls/ControlLook.h"
#include "platform/controls/RowMark.h"
#include "platform/drawing/Theme.h"
#include "ui/alerts/AlertMarks.h"
#include "ui/marks/DrawFunc.h"
#include "ui/style/ColorSet.h"

namespace {

using namespace std::chrono_literals;

constexpr UINT_PTR FLASH_TIMER = 9000;
// A flash ends at the first check after its time, so it usually lasts up to 100 ms longer than
// FLASH_TIME.
constexpr UINT FLASH_CHECK_MS = 100;
constexpr auto FLASH_TIME = 1s;
// Includes a gap of one pixel: the triangle itself gets SORT_MARK_WIDTH - 1.
constexpr int SORT_MARK_WIDTH = 9;

CString TitleOf(int field)
{
    const bool isPercent = field == Field::ChangePercent || field == Field::OddChangePercent;
    return CVELTitleMgr::GetFieldName(field) + (isPercent ? "%" : "");
}

}  // namespace

const MessageMap CQuoteDraw::s_messages{&CGrid::s_messages,
                                        {
                                            {WM_PAINT, &CQuoteDraw::OnPaint},
                                            {WM_TIMER, &CQuoteDraw::OnTimer},
                                        }};

// Widths are kept by position, not by field. Going from 3 to 5 fields, columns 0 to 2 keep their
// widths, while columns 3 and 4 start at 0 and get their needed width after ReloadItems has
// measured the cells. Fields beyond MAX_COLUMNS are dropped.
void CQuoteDraw::SetFields(const std::vector<int>& fields)
{
    const std::vector<int> widths = GetColumnWidths();
    m_fields.assign(fields.begin(), fields.begin() + std::min<int>(fields.size(), MAX_COLUMNS));
    RemoveAllColumns();
    for (const int field : m_fields) {
        // Until AddColumn returns, GetColumnCount() is the index of the column being added.
        const bool hasWidth = GetColumnCount() < std::ssize(widths);
        AddColumn(TitleOf(field), hasWidth ? widths[GetColumnCount()] : 0);
    }
    m_neededWidths.assign(m_fields.size(), 0);
    ReloadItems();
    for (int column = static_cast<int>(widths.size()); column < GetColumnCount(); ++column)
        SetColumnWidth(column, GetNeededWidth(column));
    UpdateLayout();
}

void CQuoteDraw::SetLook(const CFontSize& font, const QuoteCellOptions& options)
{
    // Only pointers are kept, so the fonts must live until the next SetLook or as long as the
    // grid.
    m_textFont = &font.GetFont(FontKind::Text);
    m_digitFont = &font.GetFont(FontKind::BoldDigits);
    m_options = options;
    // Overrides the caller's value: the flag depends on the frame alone, and OnPaint keeps it up
    // to date.
    m_options.alignsNames = IsInPlainFullScreen();
    m_neededWidths.assign(m_fields.size(), 0);
    ReloadItems();
    UpdateLayout();
}

void CQuoteDraw::SetSortMark(int column, SortOrder order)
{
    m_sortColumn = column;
    m_sortOrder = order;
    InvalidateHeader();
}

// Scrolls `item` to the top of the window. Rows that stay in view keep their cells and go on flashing.
void CQuoteDraw::SetTopItem(int item)
{
    // A negative item counts as 0. There is no upper limit here: with a top item past the end,
    // FillRows keeps no rows.
    const int shift = std::max(item, 0) - m_topItem;
    if (shift == 0)
        return;
    m_topItem += shift;
    if (std::abs(shift) >= std::ssize(m_rows)) {
        m_rows.clear();
    } else if (shift > 0) {
        m_rows.erase(m_rows.begin(), m_rows.begin() + shift);
    } else {
        // Going from top item 5 to 3, the shift is -2: item 4 is put in front, then item 3.
        // FillRows cuts the surplus rows at the end.
        for (int row = -shift - 1; row >= 0; --row)
            m_rows.insert(m_rows.begin(), MakeRow(m_topItem + row));
    }
    FillRows();
}

void CQuoteDraw::SetCursorItem(int item)
{
    InvalidateRow(m_cursorItem - m_topItem);
    m_cursorItem = item;
    InvalidateRow(m_cursorItem - m_topItem);
}

int CQuoteDraw::HitTestItem(CPoint point) const
{
    const int row = HitTestRow(point);
    return row >= 0 && row < std::ssize(m_rows) ? m_topItem + row : -1;
}

void CQuoteDraw::ReloadItems()
{
    m_rows.clear();
    // The bar scales start again from the values now in view, but the needed widths stay, so a new
    // order of items does not lower them.
    m_barScales.assign(m_fields.size(), 0);
    FillRows();
}

// Only sets flags. The first change after a paint invalidates; later ones find m_isRefreshDue
// already set. Items out of view need nothing, because their cells are computed when they scroll
// in.
void CQuoteDraw::OnItemChanged(int item)
{
    const int row = item - m_topItem;
    if (row < 0 || row >= std::ssize(m_rows))
        return;
    m_rows[row].isStale = true;
    // One invalid pixel is enough to get a WM_PAINT, which then draws all changed rows.
    if (!std::exchange(m_isRefreshDue, true))
        InvalidateRect(CRect(GetRowRect(row).TopLeft(), CSize(1, 1)));
}

int CQuoteDraw::GetNeededWidth(int column) const
{
    // Room for the sort mark is always included, so sorting by another column changes no width.
    // The reserved width counts for the cells only, as the title may use the whole column.
    const int title = m_textFont->CalcTextSize(GetColumn(column).title).cx + SORT_MARK_WIDTH + 2 * Measure::cellPadding;
    return std::max(title, m_neededWidths.at(column) + GetReservedWidth(column));
}

void CQuoteDraw::CalcColumnRects()
{
    CGrid::CalcColumnRects();
    FillRows();
}

void CQuoteDraw::OnColorSetChanged()
{
    // Kept cells contain colours, not colour ids, so a repaint alone would show the old ones.
    ReloadItems();
}

void CQuoteDraw::DrawHeaderCell(int column, const CRect& cell, CDC* dc)
{
    cstr title = GetColumn(column).title;
    const bool isLeft = IsTextField(m_fields[column]);
    const COLORREF color =
        GetColorSet().GetColor(column == m_sortColumn && SortsItself() ? Color::GridAutoSort : Color::HeadingText);
    CRect area = cell.Deflated(Measure::cellPadding, 0);
    dc->SetFont(m_textFont->GetFont());
    dc->SetTextColor(color);
    dc->DrawText(title, area, DT_CELL | (isLeft ? DT_LEFT : DT_RIGHT));

    // The sort mark is drawn beside the title, on the side where the title stays aligned with the column.
    const int taken = m_textFont->CalcTextSize(title).cx + SORT_MARK_WIDTH;
    // For a right-aligned title 40 pixels wide, `both` is the rightmost 49 pixels of the area and
    // the mark takes the first 8 of them. Without room for both, the mark is left out.
    if (column == m_sortColumn && taken <= area.Width()) {
        CRect both = isLeft ? TakeLeft(area, taken) : TakeRight(area, taken);
        const auto direction = m_sortOrder == SortOrder::Ascending ? ArrowDirection::Up : ArrowDirection::Down;
        CDrawFunc::DrawTriangle(*dc, direction, color,
                                isLeft ? TakeRight(both, SORT_MARK_WIDTH - 1) : TakeLeft(both, SORT_MARK_WIDTH - 1));
    }
    DrawGridLines(*dc, cell);
}

// Fills only the parts without rows, because each row fills its own background. Filling a large table twice is slow.
void CQuoteDraw::DrawBackground(CDC* dc, const CRect& clip)
{
    if (m_rows.empty() || !GetNotice().empty())
        return CGrid::DrawBackground(dc, clip);
    const CRect first = GetRowRect(0), last = GetRowRect(static_cast<int>(m_rows.size()) - 1);
    CGrid::DrawBackground(dc, clip & CRect(0, 0, clip.right, first.top));
    CGrid::DrawBackground(dc, clip & CRect(0, last.bottom, clip.right, clip.bottom));
}

void CQuoteDraw::DrawRow(int row, const CRect& rowRect, CDC* dc)
{
    if (row >= std::ssize(m_rows))
        return;
    // The order matters: the ground first, then the cells, and the cursor mark last so that no
    // cell covers it.
    dc->FillSolidRect(rowRect, GetRowGround(row));
    CGrid::DrawRow(row, rowRect, dc);
    if (m_topItem + row == m_cursorItem)
        DrawRowMark(*dc, rowRect, RowMark::Chosen, GetColorSet().GetColor(Color::Cursor));
}

COLORREF CQuoteDraw::GetRowGround(int row) const
{
    // The stripes belong to window rows, not items, so they stand still while the list scrolls.
    return GetColorSet().GetColor(row % 2 ? Color::GridBG1 : Color::GridBG2);
}

void CQuoteDraw::DrawCell(int row, int column, const CRect& cell, CDC* dc)
{
    const KeptCell& kept = m_rows[row].cells[column];
    const CRect room(cell.left, cell.top, cell.right - GetReservedWidth(column), cell.bottom);
    // A cell is drawn as flashing until EndFlashes resets flashEnd; the time itself is not checked
    // here.
    DrawQuoteCell(*dc, room, kept.cell, GetCellStyle(), {kept.flashEnd.has_value(), m_barScales[column]});
    DrawGridLines(*dc, cell);
}

void CQuoteDraw::OnPaint()
{
    // Both steps must come before CGrid::OnPaint, so that what they invalidate is still part of
    // this paint. After a reload no row is stale, and the refresh finds nothing to do.
    if (const bool isPlain = IsInPlainFullScreen(); std::exchange(m_options.alignsNames, isPlain) != isPlain)
        ReloadItems();
    if (std::exchange(m_isRefreshDue, false))
        RefreshStaleRows();
    CGrid::OnPaint();
}

void CQuoteDraw::OnTimer(UINT_PTR id)
{
    if (id == FLASH_TIMER)
        EndFlashes();
}

bool CQuoteDraw::IsInPlainFullScreen() const
{
    const IMainFrame* frame = GetMainFrame(GetParent());
    return frame && frame->IsPlainFullScreen();
}

CQuoteDraw::KeptRow CQuoteDraw::MakeRow(int item)
{
    KeptRow row;
    row.cells.reserve(m_fields.size());
    for (int column = 0; const int field : m_fields) {
        row.cells.push_back({MakeCell(item, field)});
        // The result is ignored: OnNeededWidthGrown reports changed values, not rows that are
        // newly made.
        NoteExtent(column++, row.cells.back().cell);
    }
    return row;
}

void CQuoteDraw::FillRows()
{
    // With 50 items, top item 45 and room for 20 rows, 5 rows are wanted. Without a window or
    // fields there are none.
    const int wanted =
        m_hWnd && !m_fields.empty() ? std::clamp(GetItemCount() - m_topItem, 0, GetVisibleRowCount()) : 0;
    while (std::ssize(m_rows) < wanted)
        m_rows.push_back(MakeRow(m_topItem + static_cast<int>(m_rows.size())));
    m_rows.resize(wanted);
    RemoveAlertMarks(*this);  // removes all alert marks; each row adds its mark again when it is painted
    Invalidate();
}

void CQuoteDraw::RefreshStaleRows()
{
    const Clock::time_point flashEnd = Clock::now() + FLASH_TIME;
    // The owner's list may have become shorter since the rows were made, and MakeCell must not be
    // asked for items past its end.
    const int rowCount = std::min(static_cast<int>(m_rows.size()), GetItemCount() - m_topItem);
    bool hasChanged = false;
    bool hasGrown = false;
    for (int row = 0; row < rowCount; ++row) {
        if (!std::exchange(m_rows[row].isStale, false))
            continue;
        for (int column = 0; column < GetColumnCount(); ++column) {
            KeptCell& kept = m_rows[row].cells[column];
            QuoteCell cell = MakeCell(m_topItem + row, m_fields[column]);
            if (cell == kept.cell)
                continue;
            // A flash shows a change, so the first value of a symbol does not flash.
            if (m_canFlash && kept.cell.value != NO_VALUE
                && (cell.value != kept.cell.value || cell.text != kept.cell.text))
                kept.flashEnd = flashEnd;
            // A cell in which only the colour differs gets here too: it is repainted, but does not
            // flash.
            kept.cell = std::move(cell);
            hasChanged = true;
            hasGrown |= NoteExtent(column, kept.cell);
            InvalidateCell(row, column);
        }
    }
    if (hasChanged && m_canFlash && !std::exchange(m_isFlashing, true))
        SetTimer(FLASH_TIMER, FLASH_CHECK_MS);
    // Called after the loop, because an override may lay out the grid again and so change m_rows.
    if (hasGrown)
        OnNeededWidthGrown();
}

void CQuoteDraw::EndFlashes()
{
    const Clock::time_point now = Clock::now();
    // Counted anew from the cells in view, so flashes that were scrolled away do not keep the
    // timer running.
    m_isFlashing = false;
    for (int row = 0; row < std::ssize(m_rows); ++row) {
        for (int column = 0; column < GetColumnCount(); ++column) {
            auto& flashEnd = m_rows[row].cells[column].flashEnd;
            if (flashEnd && *flashEnd <= now) {
                flashEnd.reset();
                InvalidateCell(row, column);
            }
            m_isFlashing |= flashEnd.has_value();
        }
    }
    if (!m_isFlashing)
        KillTimer(FLASH_TIMER);
}

// Remembers the width that the cell needs. True: the column must become wider.
bool CQuoteDraw::NoteExtent(int column, const QuoteCell& cell)
{
    // The scale is the largest absolute value: with a scale of 300, a value of -500 raises it to
    // 500. The whole column is then repainted, since its other bars were drawn to the old scale.
    if (IsScaledBarField(cell.field) && cell.value != NO_VALUE && std::abs(cell.value) > m_barScales[column]) {
        m_barScales[column] = std::abs(cell.value);
        InvalidateColumn(column);
    }
    const int width = MeasureQuoteCell(cell, GetCellStyle());
    // The exchange returns the old maximum. With 50 stored, a width of 62 stores 62 and gives
    // true; a width of 40 leaves 50 and gives false.
    return std::exchange(m_neededWidths[column], std::max(width, m_neededWidths[column])) < width;
}

void CQuoteDraw::DrawGridLines(CDC& dc, const CRect& cell) const
{
    const SysParamValues::GridLines lines = GetSysParam().GridLineType;
    if (lines == SysParamValues::GridLines::None)
        return;
    const COLORREF color = GetColorSet().GetColor(Color::GridCellLine);
    // The lines use the last pixel column and row inside the cell, so neighbouring cells never
    // draw the same line twice.
    dc.FillSolidRect(cell.right - 1, cell.top, 1, cell.Height(), color);
    if (lines == SysParamValues::GridLines::All)
        dc.FillSolidRect(cell.left, cell.bottom - 1, cell.Width(), 1, color);
}
