/*
 * Draws, scrolls and prints the pane's rows as a grid whose last line holds the day's totals. The
 * table keeps no copy of the data: GetRowOfLine maps a screen line to a row, and GetCellText makes
 * the text from the pane's rows for drawing, printing and measuring alike. The scroll state is the
 * top row and whether the table follows the newest rows. After a change of rows, size or settings
 * OnRowsChanged has to run, as it corrects the top row, the scroll bar and the column widths.
 */
#include "panes/breadth/bidask/BidAskQuoteTable.h"

#include "modules/records/TradeSessions.h"
#include "panes/breadth/Plot.h"
#include "panes/breadth/bidask/BidAskPaneWnd.h"
#include "platform/controls/ControlLook.h"
#include "platform/drawing/Theme.h"
#include "platform/printing/PrintedTable.h"
#include "platform/resources/Resources.h"
#include "ui/grid/Scrolling.h"
#include "ui/numbers/NumberTexts.h"
#include "ui/style/ColorSet.h"

#include <cmath>

namespace {

constexpr UINT IDS_TOTALS = 28452;      // 累計值
constexpr UINT IDS_FIRST_SIDE = 28483;  // 買, then 賣 and 成

// The columns after the time come in groups of four: bid, offered and traded, and which of them is largest. The groups
// are volumes, counts and averages.
constexpr int GROUP_SIZE = 4, RELATION = 3, AVERAGES = 2;
// Indexed by SideOf. The last colour serves the relation columns and also the time.
constexpr int SIDE_COLORS[] = {Color::PriceUp, Color::PriceDown, Color::ChartPriceEven, Color::Text};
constexpr int REPORT_AFTER_CLOSE_SECS = 300;

// Gives a column's place in its group: column 1 is 0, the bid, and column 4 is 3, the relation.
// The time, column 0, also gives 3, so callers that care have to test for it first.
int SideOf(int column)
{
    return (column + GROUP_SIZE - 1) % GROUP_SIZE;
}

}  // namespace

CString DescribeRelation(const std::array<double, 3>& values)
{
    // The stable sort keeps equal sides in the order bid, offered, traded. The values 5, 7 and 5
    // give the sides 1, 0, 2 and the text "賣>買=成".
    std::array sides{0, 1, 2};
    std::ranges::stable_sort(sides, std::greater(), [&](int side) { return values[side]; });
    CString text = LoadString(IDS_FIRST_SIDE + sides[0]);
    for (const int place : {1, 2})
        text +=
            (values[sides[place]] == values[sides[place - 1]] ? "=" : ">") + LoadString(IDS_FIRST_SIDE + sides[place]);
    return text;
}

const MessageMap CBidAskQuoteTable::s_messages{&CGrid::s_messages,
                                               {
                                                   {WM_SIZE, &CBidAskQuoteTable::OnSize},
                                                   {WM_VSCROLL, &CBidAskQuoteTable::OnVScroll},
                                               }};

CBidAskQuoteTable::CBidAskQuoteTable(CBidAskPaneWnd& pane)
    : m_pane(pane)
{
    // FitColumns sets the widths anew at each change, so a width set by hand wouldn't last.
    EnableColumnSizing(FALSE);
    for (int column = 0; column < CBidAskModeData::COLUMN_COUNT; ++column)
        AddColumn(LoadString(GetBidAskColumnTitleID(column)), 0);
}

void CBidAskQuoteTable::ShowSettings()
{
    m_followsNewest = true;
    OnRowsChanged();
}

void CBidAskQuoteTable::OnRowsChanged()
{
    // While following, the view moves along with new rows. Otherwise it stays where it is, unless
    // there are now too few rows for that position.
    m_topRow = m_followsNewest ? GetLastTopRow() : std::min(m_topRow, GetLastTopRow());
    const SCROLLINFO info{.nMax = m_pane.GetRows().GetCount() - 1, .nPage = GetPageSize(), .nPos = m_topRow};
    SetScrollInfo(SB_VERT, &info);
    FitColumns();
}

void CBidAskQuoteTable::Scroll(UINT code, int position)
{
    m_topRow = std::clamp(GetScrolledRow(code, position, m_topRow, GetPageSize()), 0, GetLastTopRow());
    // Scrolling up stops the following and returning to the end resumes it. With 50 rows and a
    // page of 20 the last top row is 30; at 25 the view stays put when row 51 arrives.
    m_followsNewest = m_topRow == GetLastTopRow();
    OnRowsChanged();
}

void CBidAskQuoteTable::Print(PrintedTable& table) const
{
    const int count = m_pane.GetRows().GetCount();
    // One more row for the totals, but none at all when there is no data, because GetCellText
    // needs a last row for them.
    table.rows.resize(count > 0 ? count + 1 : 0);
    for (int column = 0; column < GetColumnCount(); ++column) {
        // Tests the setting, not the column's visibility: columns that FitColumns hid for lack of
        // width are still printed.
        if (column > 0 && !m_pane.Settings().m_showCol[column - 1])
            continue;
        table.columns.push_back({GetColumn(column).title});
        for (int row = 0; row < std::ssize(table.rows); ++row)
            table.rows[row].push_back(
                {GetCellText(row < count ? row : TOTALS, column), GetColorSet().GetColor(SIDE_COLORS[SideOf(column)])});
    }
}

int CBidAskQuoteTable::GetTextHeight() const
{
    return m_pane.Settings().GetFont(FontKind::Text).GetHeight();
}

void CBidAskQuoteTable::DrawHeaderCell(int column, const CRect& cell, CDC* dc)
{
    CPlotPainter(*dc, GetColorSet(), m_pane.Settings().GetFont(FontKind::Text))
        .DrawText(GetColumn(column).title, cell.Deflated(Measure::cellPadding, 0), Color::HeadingText,
                  column == 0 ? DT_LEFT : DT_RIGHT);
}

void CBidAskQuoteTable::DrawRow(int line, const CRect& rowRect, CDC* dc)
{
    const int row = GetRowOfLine(line);
    if (row == NO_ROW)
        return;
    // The stripes go by line, not by row, so they stand still while the rows scroll. The
    // background comes before the cells and the frame after them.
    dc->FillSolidRect(rowRect, GetColorSet().GetColor(line % 2 && row != TOTALS ? Color::GridBG1 : Color::GridBG2));
    CGrid::DrawRow(line, rowRect, dc);
    if (row == TOTALS)
        dc->FrameSolidRect(rowRect, GetColorSet().GetColor(Color::BrokerInfoBGBorder1));
}

void CBidAskQuoteTable::DrawCell(int line, int column, const CRect& cell, CDC* dc)
{
    const CFontRef& font = m_pane.Settings().GetFont(FontKind::BoldDigits);
    const CPlotPainter painter(*dc, GetColorSet(), font);
    // DrawRow has already left out lines without a row, for which GetCellText has no answer.
    CString text = GetCellText(GetRowOfLine(line), column);
    CRect room = cell.Deflated(Measure::cellPadding, 0);
    if (column == 0 || SideOf(column) != RELATION || text == NO_VALUE_TEXT)
        return painter.DrawText(text, room, text == NO_VALUE_TEXT ? Color::Text : SIDE_COLORS[SideOf(column)],
                                column == 0 ? DT_LEFT : DT_RIGHT);

    // Draws the text from the right, the name of each side in its own colour.
    while (!text.empty()) {
        // One character is the default and takes the ">" or "=" between two names. For "買>成>賣" the
        // loop takes 賣, ">", 成, ">" and 買, and each piece narrows the room for the next.
        CString last = text.Right(1);
        int color = Color::Text;
        for (int side = 0; side < RELATION; ++side) {
            if (const CString name = LoadString(IDS_FIRST_SIDE + side); text.ends_with(name)) {
                last = name;
                color = SIDE_COLORS[side];
            }
        }
        painter.DrawText(last, TakeRight(room, font.CalcTextSize(last).cx), color, DT_RIGHT);
        text.resize(text.size() - last.size());
    }
}

void CBidAskQuoteTable::OnSize()
{
    OnRowsChanged();
}

void CBidAskQuoteTable::OnVScroll(UINT code, UINT position, CScrollBar* /*bar*/)
{
    Scroll(code, static_cast<int>(position));
}

int CBidAskQuoteTable::GetLastTopRow() const
{
    return std::max(m_pane.GetRows().GetCount() - GetPageSize(), 0);
}

int CBidAskQuoteTable::GetRowOfLine(int line) const
{
    const int count = m_pane.GetRows().GetCount();
    if (count > 0 && line == GetPageSize() && line < GetVisibleRowCount())
        return TOTALS;
    return line < GetPageSize() && m_topRow + line < count ? m_topRow + line : NO_ROW;
}

CString CBidAskQuoteTable::GetCellText(int row, int column) const
{
    const CBidAskRows& rows = m_pane.GetRows();
    // The rows hold running totals, so the last one is also the day's total. TOTALS is therefore
    // valid only while there are rows.
    const BidAskRow shown = row == TOTALS                   ? rows.Get().back()
                            : m_pane.Settings().m_perPeriod ? rows.GetPeriod(row)
                                                            : rows.Get()[row];
    if (column == 0)
        return row == TOTALS ? LoadString(IDS_TOTALS) : FormatClock(shown.time);

    // Column 5 gives group 1, the counts, and column 12 gives group 2, the averages.
    const int group = (column - 1) / GROUP_SIZE;
    const BidAskTriple values = group == AVERAGES ? shown.GetAverages() : group == 0 ? shown.volumes : shown.counts;
    if (SideOf(column) != RELATION) {
        const std::optional<double> value = values[SideOf(column)];
        if (!value || *value < 0)
            return NO_VALUE_TEXT;
        // Averages are a quotient of volume and count and are shown unscaled; only volumes and
        // counts are divided by the unit.
        return group == AVERAGES ? FormatFixed(*value, 2) : FormatFixed(*value / rows.GetDivisor(), rows.GetDecimals());
    }
    const CStockKey* market = m_pane.GetStockKey();
    // A row stamped exactly five minutes after the session's end shows no relation. For an end at
    // 13:30:00 that is the row of 13:35:00.
    const bool isLateReport =
        row != TOTALS && market
        && shown.time == SessionOfTradeTime(market->GetTradeTime(0)).end + REPORT_AFTER_CLOSE_SECS;
    if (isLateReport || std::ranges::count(values, std::optional<double>()) > 0)
        return NO_VALUE_TEXT;
    // Compares in hundredths, so that sides which look equal at two decimals count as equal: 1.234
    // and 1.231 both become 123.
    return DescribeRelation({std::round(*values[0] * 100), std::round(*values[1] * 100), std::round(*values[2] * 100)});
}

// Hides columns from the right until the others fit. These share the spare width.
void CBidAskQuoteTable::FitColumns()
{
    const CBidAskModeData& settings = m_pane.Settings();
    const CFontRef& font = settings.GetFont(FontKind::BoldDigits);
    const auto widthOf = [&](cstr text) { return font.CalcTextSize(text).cx + 2 * Measure::cellPadding; };
    int spare = GetClientRect().Width();
    std::vector<int> shown;
    bool isFull = false;
    for (int column = 0; column < GetColumnCount(); ++column) {
        int width = std::max(widthOf(GetColumn(column).title), widthOf(column == 0 ? "00:00:00" : "9999.99"));
        if (m_pane.GetRows().GetCount() > 0)
            width = std::max(width, widthOf(GetCellText(TOTALS, column)));
        const bool isWanted = column == 0 || settings.m_showCol[column - 1];
        // Once a wanted column doesn't fit, isFull stays set and hides the later ones too, even
        // narrower ones. The first two shown columns are kept at any width.
        isFull |= isWanted && width > spare && shown.size() >= 2;
        SetColumnWidth(column, width);
        SetColumnShown(column, isWanted && !isFull);
        if (GetColumn(column).shown) {
            shown.push_back(column);
            spare -= width;
        }
    }
    // The time column gets no share. With 50 pixels to spare and six columns shown, the other five
    // grow by 10 each. If only the time is shown the loop doesn't run, so nothing is divided by 0.
    for (const int column : shown | std::views::drop(1))
        SetColumnWidth(column, GetColumn(column).width + std::max(spare, 0) / static_cast<int>(shown.size() - 1));
    UpdateLayout();
}
