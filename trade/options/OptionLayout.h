// Calculates where the parts of an option table lie.
#pragma once

#include "trade/options/OptionModeData.h"

struct OptionMeasures {
    CRect client;
    OptionDisplay display = OptionDisplay::Both;
    bool favoursPuts = false;  // true: the puts get two thirds of the width, because they include the arbitrage columns
    std::optional<int> separatorTop = {};  // top of the separator above the lower area; nullopt: there is no lower area
    int titleHeight = 0;
    int bandHeight = 0;
    int headerHeight = 0;  // height of the column headings
    int rowHeight = 1;
    int strikeWidth = 0;
    int scrollBarWidth = 0;
    int rowCount = 0;
};

// The parts of an option table. A part that isn't shown has an empty rectangle.
struct OptionLayout {
    static constexpr int SEPARATOR_HEIGHT = 4;

    CRect title;
    CRect band;     // the strip between the title and the grids, with texts and lists
    CRect calls;    // the calls, or the spreads
    CRect strikes;  // the column of strikes, including its heading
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

// Returns the top row that puts `row` in the middle of the window, as far as the table's ends allow.
int CentredTopRow(int row, int rowCount, int visibleRows);
// Returns the top row after turning to the next page. The last page is a full one; after it comes the first.
int NextPageTopRow(int topRow, int rowCount, int visibleRows);
