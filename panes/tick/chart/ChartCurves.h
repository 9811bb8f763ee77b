// What the tick chart draws, as numbers.
#pragma once

#include "panes/tick/chart/PriceRange.h"

// The first three are the areas that tools work in.
namespace ChartArea {
enum : int { Price, Volume, Indicator, Gap, Count };
}

struct CurvePoint {
    int place = 0;  // a place on the time axis; in the lightning chart the trade's index
    double open = 0;
    double high = 0;
    double low = 0;
    double close = 0;

    static CurvePoint Flat(int place, double value) { return {place, value, value, value, value}; }
    bool operator==(const CurvePoint&) const = default;
};

// The first of equal prices counts, and the last of equal bars.
struct CurveExtremes {
    CurvePoint highest;
    CurvePoint lowest;
};

// There may be several curves named Indicator or Benchmark.
enum class CurveName { Volume, FuturesGap, OddGap, Indicator, Average, Benchmark, OtherLot, Price };

struct Curve {
    enum Shape {
        Closes,    // one line through the closes
        Reaches,   // a line that goes to each new high or low
        Columns,   // from open over high and low to close
        Bars,      // standing on 0
        SignBars,  // standing on 0, coloured by their sign
    };

    CurveName name = CurveName::Price;
    int area = ChartArea::Price;
    Shape shape = Closes;
    int color = 0;  // number in the colour set
    int width = 1;
    bool isColoredByMove = false;
    bool startsAtReference = false;
    std::vector<CurvePoint> points{};  // sorted by place
    std::optional<CurveExtremes> extremes{};

    // While `edition` stays the same, the first `finalPoints` points never change.
    int edition = 0;
    std::size_t finalPoints = 0;
};

// The first curve of that name; null: there is none.
inline const Curve* FindCurve(std::span<const Curve> curves, CurveName name)
{
    const auto found = std::ranges::find(curves, name, &Curve::name);
    return found == curves.end() ? nullptr : &*found;
}

// All that the axes depend on.
struct ChartRanges {
    int reference = NO_VALUE;  // NO_VALUE: there is no price axis
    PriceRange price;
    PriceRange drawn;  // the range of the price curves
    std::optional<PriceRange> limits;
    double maxVolume = 0;
    double indicatorLow = 0;
    double indicatorHigh = 0;
    double maxGap = 0;

    bool operator==(const ChartRanges&) const = default;
};
