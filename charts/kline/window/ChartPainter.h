#pragma once

#include "charts/indicators/Painter.h"
#include "charts/kline/places/ChartPlaces.h"

// Draws the areas of a K-line chart as ChartPlaces has laid them out. Skips bars outside the clipping region.
class CChartPainter {
public:
    CChartPainter(CDC& dc, const CTAObj& model, const CStockKey& symbol, const ChartFrame& frame,
                  const ChartPlaces& places, const ChartLook& look);

    // The steps of drawing, in their order
    void DrawGrids() const;
    void DrawSeries() const;
    void DrawTitles(int underlinedArea) const;
    void DrawAxes() const;

private:
    void DrawGridLine(CPoint from, CPoint to) const;
    std::vector<CRect> FindVisibleStrips(const CRect& area) const;
    void DrawMainChart(TADraw draw) const;
    void DrawKBars(const TADraw& draw) const;
    void DrawMABackMarks() const;
    void DrawTimeAxis() const;

    CDC& m_dc;
    const CTAObj& m_model;
    const CStockKey& m_symbol;
    const ChartFrame& m_frame;
    const ChartPlaces& m_places;
    const ChartLook& m_look;
};
