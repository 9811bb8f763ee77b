// The fields that the columns of the monitor's grids show.
#pragma once

#include "ui/grid/QuoteCell.h"

class CQuoteDraw;
class DUZModeData;

// Fields of the grids that are no quote fields
namespace MonitorField {
enum : int {
    Market = FIRST_OWN_TEXT,
    AlertName,
    Direction,
    Message,
    Source,

    Note = FIRST_OWN_FIGURE,
    TriggerCount,
    BarVolume,
    BarChange,
    BarChangePercent,
    DataTime,
};
}

// GetSortField returns the number under which page files store `column` as the sorted one. For a column about the alert
// itself this is `column`, for most others the number of their quote field.
int GetSortField(int column, int nameKind);

// Shows `columns`, which come from DUZModeData::GetColumns, in the grid.
void ShowMonitorColumns(CQuoteDraw& grid, const DUZModeData& settings, const std::vector<int>& columns);

// Spreads the spare part of `room` over the columns, so that figures stay apart. Columns of width 0 stay hidden.
std::vector<int> SpreadWidths(std::vector<int> widths, int room);
