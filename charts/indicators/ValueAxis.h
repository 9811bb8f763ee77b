#pragma once

// Turns the range of the data into an axis with round ends and round marks. Knows numbers only, no window.

#include "charts/indicators/Scale.h"

#include <vector>

enum class TAAxisKind {
    General,        // round steps; no room is added below 0
    MayGoNegative,  // round steps, with room below 0
    WholeUnits,     // steps of at least 1
    FromZero,       // WholeUnits, with the bottom always at 0
    Symmetric,      // as far below 0 as above it
    AroundZero,     // 0 in the middle
    Ratio,          // logarithmic, 1 in the middle
    Stochastic,     // 0 to 100, marked at 20, 50, 80
    Percent,        // 0 to 100, marked at 25, 50, 75
    Williams,       // -100 to 0, marked at -80, -50, -20
    Share,          // 0 to 100 in round steps
    SignedShare,    // -100 to 100 in round steps
};

struct TAValueAxis {
    TARange range{1, -1};
    double step = 0.02;  // determines the decimals of the labels: no mark has more than `step`
    std::vector<double> marks;
    bool logarithmic = false;
};

// Pixels: the height of the axis, and that of one label.
struct TAAxisRoom {
    int height;
    int fontHeight;
};

// Whether the axis may reach below the data to get an odd number of lines, and so one line in its middle.
enum class TACentreLine { Any, Wanted };

TAValueAxis BuildValueAxis(TARange data, TAAxisKind kind, TAAxisRoom room, TACentreLine centre);

// An axis of prices whose marks are round multiples of `unit`.
TAValueAxis BuildPriceAxis(TARange data, int unit, TAAxisRoom room);
// RoundPriceStep returns the smallest of 1, 2, 5, 10, 20 ... that is at least `least` and a multiple of `unit`.
double RoundPriceStep(double least, double unit);
