// How a chart window is divided into parts. All in client pixels.
#pragma once

#include "platform/core/Geometry.h"

#include <vector>

struct KChartLayout;

constexpr int AREA_GAP = 2;

struct ChartFrame {
    struct Measures {
        int titleHeight = 0;  // the height of the title line; 0: there is none
        int axisWidth = 0;
        int axisFontHeight = 0;  // the height of the time axis' font; 0: there is no time axis
        bool hasSecondTitle = false;
        bool hasLeftAxis = false;
        bool hasFrequencyStrip = true;
        int titleInset = 0;  // room for a button in front of the main chart's titles
    };

    ChartFrame() = default;
    ChartFrame(const CRect& client, Measures measures);

    // Divides the height by the shares in `layout`. When these do not add up to a whole, the main chart gets twice the
    // height of a sub-chart, or more where it would be too low to read. In a low window the last sub-charts get no
    // room.
    void SplitAreas(const KChartLayout& layout, bool withMainChart);
    void StoreAreaRatios(KChartLayout& layout) const;

    int HitTestArea(CPoint point) const;     // the area at `point`; -1: none
    int HitTestDivider(CPoint point) const;  // the area above the divider at `point`; -1: no divider is there
    void MoveDivider(int upperArea, int y, int leastHeight);

    CRect title;
    CRect secondTitle;
    CRect frequencyStrip;
    CRect chart;
    CRect valueAxis;
    CRect leftAxis;
    CRect timeAxis;
    std::vector<CRect> areas;  // the main chart, which is empty when hidden, then the sub-charts
    CRect news;                // the news below the areas; empty when hidden
    int textLine = 0;
    int titleInset = 0;
};
