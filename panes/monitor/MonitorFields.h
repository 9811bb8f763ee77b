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

// What a column is sorted by: its quote field, or its own number when it shows something of the alert. Page files
// store the result.
int GetSortField(int column, int nameKind);

// `columns` are those of DUZModeData::GetColumns.
void ShowMonitorColumns(CQuoteDraw& grid, const DUZModeData& settings, const std::vector<int>& columns);

// Spreads the spare part of `room` over the columns, so that figures stay apart. Columns of width 0 stay hidden.
std::vector<int> SpreadWidths(std::vector<int> widths, int room);
