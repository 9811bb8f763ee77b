// The labels of the time axis: at the first bar in view, and where a new year, month, day or hour begins.
#pragma once

#include "charts/indicators/Bars.h"
#include "platform/drawing/Font.h"

#include <span>

struct TimeLabel {
    int x = 0;  // x of the bar that the label names
    int left = 0;
    int right = 0;
    CString text;
    bool isBold = false;

    bool operator==(const TimeLabel&) const = default;
};

// Returns the labels for the bars in view. `bars` fill the first of the plot's `places`. Of two labels that would
// overlap, the one for the longer period stays, else the earlier one.
std::vector<TimeLabel> CalcTimeAxisLabels(std::span<const KBar> bars, int frequency, const CRect& plot, int places,
                                          const CFont& font);
