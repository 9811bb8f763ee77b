// What the charts of a market's day are made of: a scale, a frame with its grid, lines, and bars on a base.
#pragma once

#include "platform/core/Geometry.h"
#include "platform/core/String.h"
#include "platform/core/Types.h"

#include <span>

class CColorSet;
class CDC;
class CFontRef;

// Maps values to the pixel rows of a rectangle.
struct PlotScale {
    CRect rect;
    double low = 0;
    double high = 1;

    // the pixel row at which `value` is drawn; the top of the rectangle if the scale is empty
    int ToY(double value) const;
    double ToValue(int y) const;
    // The value at a row of the grid. `row` counts from the bottom; all `rowCount` rows are evenly spaced.
    double GetValueOfRow(int row, int rowCount) const;
};

CString FormatClock(int seconds);  // a time of the day, such as "09:05:00"

// Draws the parts of a chart in one font. A `color` is an entry of the colour set, such as Color::Text.
class CPlotPainter {
public:
    CPlotPainter(CDC& dc, const CColorSet& colors, const CFontRef& font);

    void DrawFrame(const CRect& plot) const;
    void DrawGridRow(const CRect& plot, int y) const;
    void DrawGridColumn(const CRect& plot, int x) const;
    void DrawLine(std::span<const CPoint> points, int color, int width) const;  // a single point becomes a dot
    void DrawBars(std::span<const CPoint> ends, int baseY, int color, int width = 1) const;

    void DrawText(cstr text, const CRect& rect, int color, UINT align) const;
    // Draws the label beside the plot, level with `y`.
    void DrawLeftLabel(cstr text, const CRect& plot, int y, int color) const;
    void DrawRightLabel(cstr text, const CRect& plot, int y, int color) const;
    // Column: a vertical grid line, with its label below the plot. A label that would touch its left neighbour is left
    // out.
    struct Column {
        CString text;
        int x;
    };
    void DrawColumns(const CRect& plot, std::span<const Column> columns) const;
    struct Hour {  // a full hour on the time axis, labelled "9:00"
        int hour;
        int x;
    };
    void DrawHours(const CRect& plot, std::span<const Hour> hours) const;
    void DrawNoData(const CRect& rect, bool isOnItsWay = false) const;

    static constexpr int LABEL_GAP = 4;

private:
    CDC& m_dc;
    const CColorSet& m_colors;
    const CFontRef& m_font;
};
