/*
 * Divides the client area of an option pane into rectangles, and works out which row comes to the
 * top when scrolling. LayOutOptionPane cuts strips off one shrinking rectangle, so the order of
 * its steps matters: title, band, lower area, scroll bar, then the grids in what is left. Parts
 * that are not shown keep their default rectangle.
 */
#include "trade/options/OptionLayout.h"

#include "platform/controls/ControlLook.h"

namespace {

constexpr int LOWER_GAP = 1;

// Splits the lower area off `table`. The table keeps at least its headings, and the lower area the height of a title.
void LayoutLowerArea(OptionLayout& layout, CRect& table, const OptionMeasures& measures)
{
    const int highest = table.top + measures.headerHeight + OptionLayout::SEPARATOR_HEIGHT;
    const int lowest = table.bottom - measures.titleHeight - OptionLayout::SEPARATOR_HEIGHT;
    // In a pane too low for both areas the limits cross, which std::clamp doesn't allow; the table
    // then keeps the whole height.
    if (lowest < highest)
        return;
    CRect lower = table;
    table.bottom = lower.top = std::clamp(*measures.separatorTop, highest, lowest);
    layout.separator = TakeTop(lower, OptionLayout::SEPARATOR_HEIGHT);

    // Taken before the strips are cut, so both quotes are equally wide. Of 301 pixels each gets
    // 100, and the contracts get 101 less the two gaps.
    const int third = lower.Width() / 3;
    if (measures.display == OptionDisplay::Both) {
        layout.callQuote = TakeLeft(lower, third);
        layout.putQuote = TakeRight(lower, third);
        lower.right -= LOWER_GAP;
    } else {
        (measures.display == OptionDisplay::Calls ? layout.callQuote : layout.putQuote) = TakeLeft(lower, 2 * third);
    }
    lower.left += LOWER_GAP;
    layout.contracts = lower;
}

void SplitByShowType(OptionLayout& layout, CRect table, const OptionMeasures& measures)
{
    const int strikeWidth = std::min(measures.strikeWidth, table.Width());
    switch (measures.display) {
    case OptionDisplay::Both: {
        // When puts are favoured, they get all that remains beside the calls and the strikes,
        // about twice the calls' width. Otherwise a pixel left over by the division goes to the
        // strikes.
        const int side = (table.Width() - strikeWidth) / (measures.favoursPuts ? 3 : 2);
        layout.calls = TakeLeft(table, side);
        layout.puts = TakeRight(table, measures.favoursPuts ? table.Width() - strikeWidth : side);
        layout.strikes = table;
        return;
    }
    case OptionDisplay::Calls:
    case OptionDisplay::Puts:
        layout.strikes = TakeLeft(table, strikeWidth);
        (measures.display == OptionDisplay::Calls ? layout.calls : layout.puts) = table;
        return;
    // The spread view uses the place of the calls and has no strike column of its own.
    case OptionDisplay::Spreads: layout.calls = table; return;
    }
}

}  // namespace

CRect OptionLayout::GetBandAbove(const CRect& part) const
{
    return part.Width() > 0 ? CRect(part.left, band.top, part.right, band.bottom) : CRect();
}

OptionLayout LayOutOptionPane(const OptionMeasures& measures)
{
    OptionLayout layout;
    CRect table = measures.client;
    layout.title = TakeTop(table, measures.titleHeight);
    layout.band = TakeTop(table, measures.bandHeight);
    if (measures.separatorTop)
        LayoutLowerArea(layout, table, measures);

    // Counted after the lower area is split off, since that shortens the table. The row height
    // must not be zero.
    layout.visibleRows = std::max(table.Height() - measures.headerHeight, 0) / measures.rowHeight;
    if (measures.rowCount > layout.visibleRows && layout.visibleRows > 0 && table.Width() > measures.scrollBarWidth) {
        layout.cycleButton = TakeRight(table, measures.scrollBarWidth);
        // Leaves a square at the foot of the strip for the button.
        layout.scrollBar = TakeTop(layout.cycleButton, table.Height() - measures.scrollBarWidth);
    }
    SplitByShowType(layout, table, measures);
    return layout;
}

int CentredTopRow(int row, int rowCount, int visibleRows)
{
    // With fewer rows than fit, the inner maximum keeps the upper limit at 0, so the limits can't
    // cross.
    return std::clamp(row - visibleRows / 2, 0, std::max(rowCount - visibleRows, 0));
}

int NextPageTopRow(int topRow, int rowCount, int visibleRows)
{
    // The last page is moved up to stay full, then the table starts over: 25 rows shown by tens
    // start at 0, 10, 15 and 0 again.
    return topRow + visibleRows >= rowCount ? 0 : std::min(topRow + visibleRows, rowCount - visibleRows);
}
