#include "ui/grid/QuotePrinting.h"

#include "ui/grid/QuoteCell.h"

PrintedTable::Column PrintedColumnOf(int field, cstr head)
{
    return {head, IsTextField(field) ? PrintedTable::Align::Left : PrintedTable::Align::Right};
}

PrintedTable::Cell PrintedCellOf(const QuoteCell& cell)
{
    // Printed cells have no triangles or backgrounds: a fall gets its minus sign back, and a price at its limit is
    // printed in the colour of its background.
    const bool hasLostSign = IsChangeField(cell.field) && cell.mark == QuoteCell::Mark::Down;
    return {(hasLostSign ? "-" : "") + cell.text, cell.ground.value_or(cell.color)};
}
