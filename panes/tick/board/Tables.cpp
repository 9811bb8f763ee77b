/*
 * Lays out lines and small tables and adds them to a board as texts, figures and boxes. Where room
 * may be short, the contents are measured first and items or columns that do not fit are left out.
 * Places are then cut off the left or right of a shrinking rectangle, so the order of the TakeLeft
 * and TakeRight calls determines the layout. Figures are measured without cell padding, to match
 * the way CBoard::AddFigure widens their places.
 */
#include "panes/tick/board/Tables.h"

#include "modules/records/StockKey.h"
#include "platform/controls/ControlLook.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "ui/marks/TradeStatus.h"
#include "ui/numbers/NumberTexts.h"
#include "ui/style/ColorSet.h"
#include "ui/style/FontMgr.h"

#include <numeric>

namespace {

constexpr UINT IDS_INNER = 39120;  // 內
constexpr UINT IDS_OUTER = 39121;  // 外

constexpr int GAP = 2 * Measure::cellPadding;
constexpr int PERCENT_DIGITS = 7;  // room for "100.00%", in digits

int MeasureFigure(const QuoteCell& cell, const QuoteCellStyle& style)
{
    return MeasureQuoteCell(cell, {style.colors, style.digitFont, style.digitFont}) - 2 * Measure::cellPadding;
}

void AddLabel(CBoard& board, const CRect& place, cstr text, const QuoteCellStyle& style, UINT alignment = DT_LEFT)
{
    board.AddText(place, text, style.colors.GetColor(Color::QuoteTitle), style.textFont, alignment);
}

}  // namespace

void AddWords(CBoard& board, CRect& line, cstr text, COLORREF color, const CFontRef& font)
{
    // The width is the smaller of text and line, and 0 once earlier words have used up the line,
    // whose width may then be negative.
    board.AddText(TakeLeft(line, std::clamp<int>(line.Width(), 0, font.CalcTextSize(text).cx)), text, color, font);
    line.left += GAP;
}

void AddInOutBar(CBoard& board, const CRect& row, std::optional<double> innerShare, const QuoteCellStyle& style)
{
    // The share is rounded to hundredths of a percent before the other side is derived from it, so
    // that the two figures add up to 100: 0.61238 gives 61.24 and 38.76. Without a share both read
    // 0.
    const double innerPercent = std::round(innerShare.value_or(0) * 10000) / 100;
    const int wordWidth = 2 * style.textFont.GetCjkWidth();
    const int percentWidth = PERCENT_DIGITS * style.digitFont.GetDigitWidth();
    const COLORREF down = style.colors.GetColor(Color::PriceDown);
    const COLORREF up = style.colors.GetColor(Color::PriceUp);
    const auto addPercent = [&](const CRect& place, double percent, COLORREF color) {
        board.AddText(place, FormatFixed(percent, 2) + "%", color, style.digitFont, DT_RIGHT);
    };

    CRect bar = row;
    board.AddText(TakeLeft(bar, wordWidth), LoadString(IDS_INNER), down, style.textFont);
    addPercent(TakeLeft(bar, percentWidth), innerPercent, down);
    addPercent(TakeRight(bar, percentWidth), innerShare ? 100 - innerPercent : 0, up);
    board.AddText(TakeRight(bar, wordWidth), LoadString(IDS_OUTER), up, style.textFont);

    // A quarter of the row is cut off above and below: in a row of 20 pixels the bar is 10 high.
    bar.DeflateRect(Measure::cellPadding, row.Height() / 4);
    const int innerWidth = static_cast<int>(std::lround(std::max(bar.Width(), 0) * innerShare.value_or(0)));
    board.AddBox(TakeLeft(bar, innerWidth), style.colors.GetColor(Color::ChartPriceDown));
    board.AddBox(bar, style.colors.GetColor(innerShare ? Color::ChartPriceUp : Color::BarBG));
}

void AddStatusMark(CBoard& board, CRect& line, const CStockKey& symbol, Lot lot, const QuoteCellStyle& style)
{
    const bool isOdd = lot == Lot::Odd;
    const std::optional<TradeStatus> status =
        GetTradeStatus(symbol.GetField(isOdd ? Field::OddState : Field::State),
                       symbol.GetField(isOdd ? Field::OddDeferredMatch : Field::DeferredMatch));
    const int side = style.textFont.GetHeight();
    if (!status || line.Width() < side)
        return;
    const CRect badge = TakeLeft(line, side).Centered({side, side});
    board.AddBox(badge, style.colors.GetColor(status->ground));
    board.AddText(badge, LoadString(status->mark), style.colors.GetColor(status->ink), style.textFont, DT_CENTER);
    line.left += GAP;
}

void AddHeadline(CBoard& board, CRect line, std::vector<HeadlineItem> items, const QuoteCellStyle& style)
{
    for (HeadlineItem& item : items) {
        // A unit behind a missing value would mean nothing, and removing it before measuring saves
        // its width.
        if (item.cell.text == NO_VALUE_TEXT)
            item.unit = {};
    }
    const auto unitWidth = [&](const HeadlineItem& item) { return style.textFont.CalcTextSize(item.unit).cx; };
    const auto neededWidth = [&] {
        int width = -GAP;
        for (const HeadlineItem& item : items)
            width += MeasureFigure(item.cell, style) + unitWidth(item) + GAP;
        return width;
    };
    // With ranks 0, 2 and 1 the second item goes first, then the third; of equal ranks the
    // leftmost goes. Even the last item is dropped if it does not fit.
    while (!items.empty() && neededWidth() > line.Width())
        items.erase(std::ranges::max_element(items, {}, &HeadlineItem::rank));

    for (const HeadlineItem& item : items) {
        board.AddFigure(TakeLeft(line, MeasureFigure(item.cell, style)), item.cell, style.digitFont);
        // Called for an empty unit too, since this call also adds the gap before the next item.
        AddWords(board, line, item.unit, item.cell.color, style.textFont);
    }
}

void AddFieldGrid(CBoard& board, const CRect& firstRow, std::span<const LabelledCell> fields, int columns,
                  const QuoteCellStyle& style)
{
    std::vector<int> widths(columns);
    for (int index = 0; index < std::ssize(fields); ++index) {
        const int width = style.textFont.CalcTextSize(fields[index].label).cx + Measure::cellPadding
                          + MeasureFigure(fields[index].cell, style);
        // Fields run row by row, so with 3 columns fields 0 and 3 share the first width. `columns`
        // must be at least 1.
        widths[index % columns] = std::max(widths[index % columns], width);
    }
    const auto spare = [&] {
        return firstRow.Width() - std::reduce(widths.begin(), widths.end()) - GAP * static_cast<int>(widths.size() - 1);
    };
    while (widths.size() > 1 && spare() < 0)
        widths.pop_back();

    const int shown = static_cast<int>(widths.size());
    const int share = spare() / shown;
    // Half of each column's share, up to 2 * GAP, widens the gap, and the rest widens the column.
    // If GAP were 10, three widths of 60 in 300 pixels would give a share of 33, a gap of 26 and
    // columns of 77, with the remaining 94 for the last one.
    const int gap = GAP + std::clamp(share / 2, 0, 2 * GAP);
    CRect rest = firstRow;
    for (int column = 0; column < shown; ++column, rest.left += gap) {
        CRect place = column + 1 == shown ? rest : TakeLeft(rest, widths[column] + share - (gap - GAP));
        // Steps by the requested number of columns, not the shown one, so that the fields of
        // dropped columns vanish instead of moving to other places.
        for (int index = column; index < std::ssize(fields); index += columns, place.OffsetRect(0, place.Height())) {
            CRect value = place;
            // The figure keeps its width and the label gets what is left, down to nothing.
            const int room = std::max(place.Width() - MeasureFigure(fields[index].cell, style), 0);
            AddLabel(board, TakeLeft(value, room), fields[index].label, style);
            board.AddFigure(value, fields[index].cell, style.digitFont);
        }
    }
}

void AddHeadedTable(CBoard& board, const CRect& firstRow, const HeadedTable& table, const QuoteCellStyle& style)
{
    int labelWidth = 0;
    int columnWidth = 0;
    for (cstr head : table.heads)
        columnWidth = std::max<int>(columnWidth, style.textFont.CalcTextSize(head).cx);
    for (const HeadedTable::Row& row : table.rows) {
        labelWidth = std::max<int>(labelWidth, style.textFont.CalcTextSize(row.label).cx);
        for (const QuoteCell& cell : row.cells)
            columnWidth = std::max(columnWidth, MeasureFigure(cell, style));
    }

    CRect rest = firstRow;
    const CRect labels = TakeLeft(rest, labelWidth);
    const auto inRow = [](const CRect& head, std::size_t row) {
        return head + CSize(0, static_cast<int>(row + 1) * head.Height());
    };
    for (std::size_t row = 0; row < table.rows.size(); ++row)
        AddLabel(board, inRow(labels, row), table.rows[row].label, style);

    const int shown = std::min<int>(std::max(rest.Width() / (columnWidth + GAP / 2), 1), std::ssize(table.heads));
    for (int column = 0; column < shown; ++column) {
        // Dividing by the number of columns still to come spreads the remainder: 100 pixels for
        // three columns give 33, 33 and 34. Each row must have a cell for every shown column.
        const CRect head = TakeLeft(rest, rest.Width() / (shown - column));
        AddLabel(board, head, table.heads[column], style, DT_RIGHT);
        for (std::size_t row = 0; row < table.rows.size(); ++row)
            board.AddFigure(inRow(head, row), table.rows[row].cells[column], style.digitFont);
    }
}
