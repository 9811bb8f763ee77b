#pragma once

#include "charts/indicators/Bars.h"
#include "charts/indicators/Scale.h"
#include "platform/drawing/Font.h"

class CDC;
class CStockKey;

// Where and how an indicator is to draw. Bars are counted from the start of the chart's window.
struct TADraw {
    CDC& dc;
    const CStockKey& symbol;
    CRect plot;     // the rectangle of the bars
    CRect area;     // the frame around the plot; the value axis stands to its right
    int first = 0;  // `first` to `last`: the bars for which the view has room
    int last = 0;
    TARange prices{};  // overlays only: the prices at the top and at the bottom of the plot
    int barWidth = 1;
    int pen = 1;
    CFont font{};
    int firstPainted = 0;  // the first bar to draw, when only a strip of the view is painted; lastPainted: the last one
    int lastPainted = std::numeric_limits<int>::max();
};

struct TAPoint {
    int bar;
    double value;
};

// Draws the basic shapes of all indicators on one scale. Colours are numbers of the chart's colour set.
class CSeriesPainter {
public:
    CSeriesPainter(const TADraw& draw, const ITAChart& chart, const TAScale& scale)
        : m_draw(draw)
        , m_chart(chart)
        , m_scale(scale)
    {
    }

    CSeriesPainter WithRange(TARange range) const
    {
        return {m_draw, m_chart, {m_scale.rect, range, m_scale.logarithmic}};
    }
    const TAScale& GetScale() const { return m_scale; }
    CPoint ToPixel(TAPoint point) const;

    // Draws a line through the points; a single point becomes a small square.
    void DrawPolyline(std::span<const TAPoint> points, int color) const;
    void DrawCross(TAPoint point, int color) const;
    void DrawUpright(int bar, double from, double to, int color) const;

    // A box as wide as a bar, paler inside, and at least one pixel high.
    void DrawBox(int bar, double from, double to, int color) const;
    void DrawColumn(TAPoint point, int color) const;  // draws a box from the bottom of the plot up to the point
    void DrawZeroBar(TAPoint point, int color) const;
    void DrawCandle(int bar, double open, double high, double low, double close) const;
    void DrawCloseTickBar(int bar, double high, double low, double close) const;

private:
    void DrawWick(int bar, double high, double low, int color) const;
    CRect GetBox(int bar, double from, double to) const;
    void FillBox(const CRect& box, int color, int insidePercent) const;

    const TADraw& m_draw;
    const ITAChart& m_chart;
    TAScale m_scale;
};
