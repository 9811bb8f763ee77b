// Converts quote cells for printing.
#pragma once

#include "platform/printing/PrintedTable.h"

struct QuoteCell;

PrintedTable::Column PrintedColumnOf(int field, cstr head);
PrintedTable::Cell PrintedCellOf(const QuoteCell& cell);
