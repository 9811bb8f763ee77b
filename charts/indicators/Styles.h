#pragma once

// The ways in which the series of an indicator share its area: which of them set the axis, and how each is drawn.

#include "charts/indicators/ValueAxis.h"

class CSeriesPainter;
class CTASubBase;
struct TADraw;

enum class TAStyle {
    Lines,
    GappedLine,  // a line with a gap where a bar has no value
    Crosses,
    TwoScales,     // the last line on the axis, the others on a scale of their own
    Histogram,     // the last series as bars from 0, the others as lines over it
    OwnHistogram,  // like Histogram, but the bars have a scale of their own around 0
    Parties,       // Histogram whose axis reaches as far below 0 as series 1 reaches above
    UpAndDown,     // series 0 as bars up, 1 as bars down, 2 as a line
    TwoBars,       // series 0 and 1 as bars from 0
    Stacked,
    Volume,           // columns coloured by the move of the price, then lines
    TrendColumns,     // series 0 as columns, coloured by their own rise and fall
    ColumnsAndRatio,  // series 0 as columns, series 1 as a line on a scale of its own
    Lending,          // series 0 as a line, series 1 as bars up, series 2 as bars down
    LendingSales,     // series 0 as a line, series 1 and 2 as bars that point up or down by their sign
    Candles,          // series 0 to 3 are close, open, high and low
};

TARange CalcStyleRange(TAStyle style, const CTASubBase& indicator, int first, int last);
// True: the series is scaled to its own range, not to the axis.
bool HasOwnScale(TAStyle style, int series, int seriesCount);
TACentreLine GetStyleCentreLine(TAStyle style);
void DrawStyle(TAStyle style, const CTASubBase& indicator, const TADraw& draw, const CSeriesPainter& painter);
