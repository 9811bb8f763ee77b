// What the user can set for each indicator of a sub-chart.
#pragma once

#include "panekit/framework/sheet/NumberEntry.h"
#include "platform/core/Types.h"

#include <vector>

// A field of the parameter dialog. Row n edits parameter n.
struct ParamRow {
    UINT labelId = 0;
    NumberEntry entry;
};

// Settings that an indicator has besides its numbers. Options can be combined with |.
namespace ParamOption {
enum : UINT {
    SecondIsLonger = 1 << 0,  // the second period must not be shorter than the first
    RowSwitches = 1 << 1,     // the label of each row is a check box that shows or hides its line
    RsvLine = 1 << 2,
    CloseLine = 1 << 3,
    BandLine = 1 << 4,
    DayTradeLine = 1 << 5,
    JFormula = 1 << 6,
    Symbol = 1 << 7,  // a second symbol, drawn as a line or as candles
    InfoItem = 1 << 8,
    HoldersAbove = 1 << 9,
    HoldersBelow = 1 << 10,
};
}

struct ParamLayout {
    bool Has(UINT anyOf) const { return (options & anyOf) != 0; }
    bool IsEmpty() const { return rows.empty() && options == 0; }

    std::vector<ParamRow> rows = {};
    UINT options = 0;
};

// Returns the fields of the parameter dialog for an indicator; none if it has no parameters.
const ParamLayout& GetParamLayout(int indicatorId);
