#pragma once

#include "modules/records/TradeSessions.h"
#include "panes/breadth/AdvSeries.h"
#include "panes/breadth/Plot.h"

// CAdvChart: one of the two charts of a leading indicator. One shows the whole day, the other the latest minute.
class CAdvChart {
public:
    enum class Span { Day, LatestMinute };

    struct Content {
        const AdvIndicator& indicator;
        const AdvCurves& curves;
        Span span;
        double reference;  // what values are compared with: previous close, or the newest value for the latest minute
        TradeSessions sessions;
        bool overlapsVolume;
    };
    struct Tip {
        int id;
        CRect rect;
        CString text;
    };

    // The constructor builds the scales, which need only the height. Place sets the width, which depends on the widest
    // label.
    CAdvChart(Content content, int top, int bottom, const CFontRef& font);
    int GetLabelWidth() const;
    void Place(int left, int right);

    void Draw(CDC& dc, const CColorSet& colors, int lineWidth) const;
    std::optional<Tip> FindTip(CPoint point) const;

    static CString FormatValue(const AdvIndicator& indicator, double value);  // the value with its unit

private:
    bool Is(AdvIndicator::Style style) const { return m_content.indicator.style == style; }
    bool IsDay() const { return m_content.span == Span::Day; }
    int GetVolumeCurve() const;  // the index of the curve with volumes or amounts; -1: there is none
    int TimeToX(int time) const;
    CString FormatLabel(double value) const;
    CString FormatVolume(double value) const;
    CString DescribePoint(int curve, int index) const;

    // The steps of drawing, in their order
    void DrawValueAxis(const CPlotPainter& painter) const;
    void DrawVolumeAxis(const CPlotPainter& painter) const;
    void DrawHours(const CPlotPainter& painter) const;
    void DrawChangeBars(const CPlotPainter& painter) const;
    void DrawLabel(const CPlotPainter& painter, cstr text, int y, int color) const;

    Content m_content;
    const CFontRef& m_font;
    CRect m_rect;
    PlotScale m_values;
    PlotScale m_volumes;
    int m_rowCount = 0;
    std::array<std::vector<CPoint>, 3> m_points;  // pixel positions of each curve's points
};
