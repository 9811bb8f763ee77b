/*
 * Draws the reports as a scrolling table and opens a page for the account of a row whose link is
 * double-clicked. Row numbers in drawing and hit tests count from the top of the visible part;
 * adding m_top gives the index in the row list. Keys, wheel and scroll bar all go through
 * OnVScroll to SetTop, which keeps m_top in range, and each new layout calls SetTop too. The list
 * is held by reference and must outlive the grid.
 */
#include "news/reports/MatchReportGrid.h"

#include "app/MainFrameInterface.h"
#include "app/commands/FrameCommands.h"
#include "news/reports/MatchReportRowList.h"
#include "pages/config/MenuConfig.h"
#include "platform/drawing/DC.h"
#include "platform/resources/Resources.h"
#include "ui/grid/Scrolling.h"
#include "ui/style/ColorSet.h"

namespace {

using Row = CMatchReportShowItem;

constexpr UINT IDS_QUERY = 50262;        // 查詢
// The first of a run of string IDs, one for each column, so the strings must stay in the order of
// Row::Column.
constexpr UINT IDS_FIRST_TITLE = 50263;  // 動作, 時間 ...
constexpr UINT IDS_NO_REPORTS = 47461;   // 尚無警示回報資料
constexpr int CELL_MARGIN = 4;
constexpr int REPORT_WORKSPACE = 2;
constexpr int SECURITIES_URL = 60, DERIVATIVES_URL = 61;
constexpr UINT TEXT_FORMAT = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS;

// One entry for each Row::Column, in the order of the enum, because the layout and the drawing use
// the column number as index.
constexpr struct {
    int digits;  // number of digits for which the column has room
    FontKind font;
    UINT alignment;
} COLUMNS[Row::COLUMN_COUNT] = {
    {4, FontKind::Text, DT_LEFT},    {8, FontKind::Digits, DT_LEFT},  {5, FontKind::Digits, DT_LEFT},
    {7, FontKind::Digits, DT_RIGHT}, {2, FontKind::Text, DT_CENTER},  {14, FontKind::Text, DT_LEFT},
    {12, FontKind::Text, DT_LEFT},   {7, FontKind::Digits, DT_RIGHT}, {10, FontKind::Digits, DT_RIGHT},
};

// Opens the page with the reports of the row's account, but only after the caller has returned: it replaces the page
// with the clicked table.
void OpenReportPage(IMainFrame& frame, const Row& row)
{
    // Made now and captured by value, since `row` refers to an entry of the list, which may be
    // gone when the posted call runs.
    const CString url = Format(GetMenuConfig().GetUrlByType(row.isDerivative ? DERIVATIVES_URL : SECURITIES_URL),
                               row.texts[Row::Account]);
    PostCall(frame.GetFrameWindow().m_hWnd, [&frame, url] {
        // SendMessage returns only when the command has been handled, so the switch of workspace
        // comes before the command string.
        frame.GetFrameWindow().SendMessage(WM_COMMAND, FrameCommand::FirstWorkspace + REPORT_WORKSPACE);
        if (!url.empty())
            frame.ExecuteCommandString(url, 0);
    });
}

}  // namespace

const MessageMap CMatchReportGrid::s_messages{&CGrid::s_messages,
                                              {
                                                  {WM_LBUTTONDOWN, &CMatchReportGrid::OnLButtonDown},
                                                  {WM_LBUTTONDBLCLK, &CMatchReportGrid::OnLButtonDblClk},
                                                  {WM_MOUSEMOVE, &CMatchReportGrid::OnMouseMove},
                                                  {WM_MOUSELEAVE, &CMatchReportGrid::OnMouseLeave},
                                                  {WM_MOUSEWHEEL, &CMatchReportGrid::OnMouseWheel},
                                                  {WM_VSCROLL, &CMatchReportGrid::OnVScroll},
                                              }};

CMatchReportGrid::CMatchReportGrid(const CMatchReportRowList& rows)
    : m_rows(rows)
{
    EnableColumnSizing(FALSE);
    SetFixedColumnCount(Row::COLUMN_COUNT);
    // The width of 0 does not last: CalcColumnRects works out the widths from the fonts.
    for (int column = 0; column < Row::COLUMN_COUNT; ++column)
        AddColumn(LoadString(IDS_FIRST_TITLE + column), 0);
}

void CMatchReportGrid::SetFonts(const CFontSize& fonts)
{
    m_fonts = fonts;
    UpdateLayout();
}

bool CMatchReportGrid::OnKey(UINT key)
{
    // Each key becomes a scroll bar code, so keys and scroll bar share one path.
    constexpr std::pair<UINT, UINT> codes[] = {
        {VK_UP, SB_LINEUP}, {VK_DOWN, SB_LINEDOWN}, {VK_PRIOR, SB_PAGEUP}, {VK_NEXT, SB_PAGEDOWN}};
    const auto found = std::ranges::find(codes, key, &std::pair<UINT, UINT>::first);
    if (found != std::end(codes))
        OnVScroll(found->second, 0);
    return found != std::end(codes);
}

void CMatchReportGrid::CalcColumnRects()
{
    SetTop(m_top);  // comes first because it shows or hides the scroll bar, which changes the width below
    int spare = GetClientRect().Width();
    for (int column = 0; Column & each : m_columns) {
        const auto& kind = COLUMNS[column++];
        // Room for the digits or for the title, whichever is wider, plus both margins. With digits
        // 8 pixels wide, 10 digits need 80 + 8 = 88 pixels, unless the title is wider than 80.
        each.width = 2 * CELL_MARGIN
                     + std::max(kind.digits * m_fonts.GetFont(kind.font).GetDigitWidth(),
                                m_fonts.GetFont(FontKind::Text).CalcTextSize(each.title).cx);
        spare -= each.width;
    }
    // Hides columns from the right until the rest fits. If 50 pixels are lacking and the last
    // column is 88 wide, hiding it leaves 38 to spare, and each of the 8 columns left gets 38 / 8
    // = 4 more. The loop stops at three columns, so Link, Time and OrderNumber stay even in a very
    // narrow window, and the division below never meets a zero.
    int shown = Row::COLUMN_COUNT;
    while (spare < 0 && shown > Row::Account)
        spare += m_columns[--shown].width;
    for (int column = 0; column < Row::COLUMN_COUNT; ++column) {
        m_columns[column].shown = column < shown;
        m_columns[column].width += std::max(spare, 0) / shown;
    }
    // Runs last, so that the base class finds the final widths and shown flags.
    CGrid::CalcColumnRects();
}

void CMatchReportGrid::DrawHeaderCell(int column, const CRect& cell, CDC* dc)
{
    dc->SetFont(m_fonts.GetFont(FontKind::Text).GetFont());
    dc->SetTextColor(GetColorSet().GetColor(Color::HeadingText));
    dc->DrawText(m_columns[column].title, cell.Deflated(CELL_MARGIN, 0), TEXT_FORMAT | COLUMNS[column].alignment);
}

void CMatchReportGrid::DrawRow(int row, const CRect& rowRect, CDC* dc)
{
    // The stripes go by the place on the screen, not by the report, so they stay where they are
    // during scrolling.
    dc->FillSolidRect(rowRect, GetColorSet().GetColor(row % 2 ? Color::GridBG2 : Color::GridBG1));
    // Below the last report only the background is drawn; GetRow would throw for an index past the
    // end.
    if (m_top + row < m_rows.GetCount())
        CGrid::DrawRow(row, rowRect, dc);
}

CString CMatchReportGrid::GetNotice() const
{
    return m_rows.GetCount() > 0 ? CString() : LoadString(IDS_NO_REPORTS);
}

void CMatchReportGrid::DrawCell(int row, int column, const CRect& cell, CDC* dc)
{
    const Row& report = m_rows.GetRow(m_top + row);
    // The second leg leaves the columns up to Account blank, as it shares them with the row above.
    if (report.isContinuation && column <= Row::Account)
        return;
    const CColorSet& colors = GetColorSet();
    const CRect inside = cell.Deflated(CELL_MARGIN, 0);
    const CString text = column == Row::Link ? LoadString(IDS_QUERY) : report.texts[column];
    dc->SetFont(m_fonts.GetFont(COLUMNS[column].font).GetFont());
    dc->SetTextColor(column == Row::Link ? colors.GetColor(Color::Text)
                                         : report.GetTextColor(colors.GetStyle(), column));
    // A price at a limit gets a filled cell and its own text colour. This must come after the
    // normal colour is set and before the text is drawn, or the fill would cover the text.
    if (column == Row::Price && report.limit != Row::Limit::None) {
        const bool isUp = report.limit == Row::Limit::Up;
        dc->FillSolidRect(cell, colors.GetColor(isUp ? Color::PriceUpLimitBK : Color::PriceDownLimitBK));
        dc->SetTextColor(colors.GetColor(Color::UpLimitText));
    }
    dc->DrawText(text, inside, TEXT_FORMAT | COLUMNS[column].alignment);
    // Underlines the link under the mouse with a line one pixel high and as wide as the text.
    if (column == Row::Link && row == m_hoverRow)
        dc->FillSolidRect(inside.left, inside.bottom - 1, dc->GetTextExtent(text).cx, 1, dc->GetTextColor());
}

void CMatchReportGrid::OnLButtonDblClk(UINT, CPoint point)
{
    if (IMainFrame* frame = GetMainFrame(this); frame && LinkAt(point) >= 0)
        OpenReportPage(*frame, m_rows.GetRow(m_top + LinkAt(point)));
}

void CMatchReportGrid::OnMouseMove(UINT, CPoint point)
{
    // Windows sends WM_MOUSELEAVE only on request, and once for each request, so every move asks
    // again. Without it the underline would stay after the mouse has left.
    TrackMouseEvent();
    SetHoverRow(LinkAt(point));
}

BOOL CMatchReportGrid::OnMouseWheel(UINT, short delta)
{
    if (std::abs(delta) >= WHEEL_DELTA)
        OnVScroll(delta > 0 ? SB_PAGEUP : SB_PAGEDOWN, 0);
    return TRUE;
}

void CMatchReportGrid::OnVScroll(UINT code, UINT position)
{
    SetTop(GetScrolledRow(code, static_cast<int>(position), m_top, GetVisibleRowCount()));
}

void CMatchReportGrid::SetTop(int index)
{
    // At least 1, so that a window too low for any row still gives a valid page.
    const int page = std::max(GetVisibleRowCount(), 1);
    // The last page stays full: with 50 rows and 20 visible, m_top is at most 30. If all rows fit,
    // it is 0.
    m_top = std::clamp(index, 0, std::max(m_rows.GetCount() - page, 0));
    // nMax is the last index, not the count. Windows limits the position to nMax - nPage + 1, here
    // 49 - 20 + 1 = 30, the same limit as above, and hides the bar when one page holds everything.
    const SCROLLINFO info{.fMask = SIF_ALL, .nMax = std::max(m_rows.GetCount() - 1, 0), .nPage = page, .nPos = m_top};
    SetScrollInfo(SB_VERT, &info);
    Invalidate();
}

void CMatchReportGrid::SetHoverRow(int row)
{
    // Repaints only when the mouse has reached another link or left one.
    if (std::exchange(m_hoverRow, row) != row)
        InvalidateColumn(Row::Link);
}

int CMatchReportGrid::LinkAt(CPoint point) const
{
    const int row = HitTestColumn(point) == Row::Link ? HitTestRow(point) : -1;
    // The result counts from the top of the visible part, so callers add m_top. The empty area
    // below the reports and second legs have no link.
    return row >= 0 && m_top + row < m_rows.GetCount() && !m_rows.GetRow(m_top + row).isContinuation ? row : -1;
}
