// The curves of the tick chart, as numbers.
#pragma once

#include "panes/tick/chart/PriceRange.h"

// The areas of the tick chart. Drawing tools work in the first three.
namespace ChartArea {
enum : int { Price, Volume, Indicator, Gap, Count };
}

struct CurvePoint {
    int place = 0;  // the position on the time axis; in the lightning chart the index of the trade
    double open = 0;
    double high = 0;
    double low = 0;
    double close = 0;

    static CurvePoint Flat(int place, double value) { return {place, value, value, value, value}; }
    bool operator==(const CurvePoint&) const = default;
};

// The points with the highest and the lowest value. If several have that value, the first one counts, but of equally
// high bars the last.
struct CurveExtremes {
    CurvePoint highest;
    CurvePoint lowest;
};

// Only Indicator and Benchmark may name several curves.
enum class CurveName { Volume, FuturesGap, OddGap, Indicator, Average, Benchmark, OtherLot, Price };

struct Curve {
    enum Shape {
        Closes,    // one line through the closes
        Reaches,   // a line that includes each new high or low
        Columns,   // a column for each point, from open over high and low to close
        Bars,      // bars that start at 0
        SignBars,  // bars that start at 0, coloured by their sign
    };

    CurveName name = CurveName::Price;
    int area = ChartArea::Price;
    Shape shape = Closes;
    int color = 0;  // the curve's colour, a number of the Color enum
    int width = 1;
    bool isColoredByMove = false;
    bool startsAtReference = false;
    std::vector<CurvePoint> points{};  // sorted by place
    std::optional<CurveExtremes> extremes{};

    // While `edition` stays the same, the first `finalPoints` points do not change, and need not be drawn again.
    int edition = 0;
    std::size_t finalPoints = 0;
};

// The first curve with this name; null: there is none.
inline const Curve* FindCurve(std::span<const Curve> curves, CurveName name)
{
    const auto found = std::ranges::find(curves, name, &Curve::name);
    return found == curves.end() ? nullptr : &*found;
}

// All values that the axes depend on.
struct ChartRanges {
    int reference = NO_VALUE;  // the reference price; NO_VALUE: there is no price axis
    PriceRange price;
    PriceRange drawn;  // the range of the price curves, including the reference price
    std::optional<PriceRange> limits;
    double maxVolume = 0;
    double indicatorLow = 0;
    double indicatorHigh = 0;
    double maxGap = 0;

    bool operator==(const ChartRanges&) const = default;
};
