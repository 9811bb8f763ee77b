// What the columns of the pane's grids show, as their cells name it.
#pragma once

#include "ui/grid/QuoteCell.h"

class CQuoteDraw;
class DUZModeData;

// What the grids show beside the quote fields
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

// The quote field that a column shows, or the column itself where it tells of the alert. Settings are stored with it.
int GetSortField(int column, int nameKind);

// `columns` are those of DUZModeData::GetColumns.
void ShowMonitorColumns(CQuoteDraw& grid, const DUZModeData& settings, const std::vector<int>& columns);

// Shares what is left of the room among the columns, so that figures stay apart. Columns without a width get none.
std::vector<int> SpreadWidths(std::vector<int> widths, int room);
