#include "ui/grid/QuotePrinting.h"

#include "ui/grid/QuoteCell.h"

PrintedTable::Column PrintedColumnOf(int field, cstr head)
{
    return {head, IsTextField(field) ? PrintedTable::Align::Left : PrintedTable::Align::Right};
}

PrintedTable::Cell PrintedCellOf(const QuoteCell& cell)
{
    // Paper gets neither triangles nor boxes: a fall gets its sign back, and a price at its limit the colour of its
    // box.
    const bool hasLostSign = IsChangeField(cell.field) && cell.mark == QuoteCell::Mark::Down;
    return {(hasLostSign ? "-" : "") + cell.text, cell.ground.value_or(cell.color)};
}
