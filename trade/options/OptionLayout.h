// Places of the parts of an option table.
#pragma once

#include "trade/options/OptionModeData.h"

struct OptionMeasures {
    CRect client;
    OptionDisplay display = OptionDisplay::Both;
    bool favoursPuts = false;              // puts get two thirds, for the arbitrage columns
    std::optional<int> separatorTop = {};  // nothing: no lower area
    int titleHeight = 0;
    int bandHeight = 0;
    int headerHeight = 0;  // height of the grids' heads
    int rowHeight = 1;
    int strikeWidth = 0;
    int scrollBarWidth = 0;
    int rowCount = 0;
};

// Empty rectangles for what is not shown.
struct OptionLayout {
    static constexpr int SEPARATOR_HEIGHT = 4;

    CRect title;
    CRect band;     // between the title and the grids
    CRect calls;    // calls, or the spreads
    CRect strikes;  // beside the grids and their heads
    CRect puts;
    CRect scrollBar;
    CRect cycleButton;
    CRect separator;
    CRect callQuote;
    CRect contracts;
    CRect putQuote;
    int visibleRows = 0;

    CRect GetBandAbove(const CRect& part) const;
};

OptionLayout LayOutOptionPane(const OptionMeasures& measures);

// The top row that shows `row` in the middle, or as near to it as the rows allow.
int CentredTopRow(int row, int rowCount, int visibleRows);
// Top row of the next page, which is a full one; after the last page the first.
int NextPageTopRow(int topRow, int rowCount, int visibleRows);
