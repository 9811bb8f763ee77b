#include "ui/grid/QuotePrinting.h"

#include "ui/grid/QuoteCell.h"

PrintedTable::Column PrintedColumnOf(int field, cstr head)
{
    return {head, IsTextField(field) ? PrintedTable::Align::Left : PrintedTable::Align::Right};
}

PrintedTable::Cell PrintedCellOf(const QuoteCell& cell)
{
    // A triangle stands in place of the sign, and a price at its limit is light on a box that paper does not get.
    const bool hasLostSign = IsChangeField(cell.field) && cell.mark == QuoteCell::Mark::Down;
    return {(hasLostSign ? "-" : "") + cell.text, cell.ground.value_or(cell.color)};
}
