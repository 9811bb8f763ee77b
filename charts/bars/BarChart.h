#pragma once

#include "platform/core/Types.h"
#include "platform/drawing/Font.h"

#include <optional>
#include <vector>

class CDC;

// The bars of a chart, in rising order of their ranges.
class CBarChartData {
public:
    // Range: the part of the axis that one bar covers.
    struct Range {
        double from = 0;
        double to = 0;
    };

    struct Bar {
        Range range;
        std::optional<double> value;
        CString label;
        COLORREF fill = 0;
        COLORREF border = 0;
        COLORREF text = 0;
    };

    void AddBar(Bar bar) { m_bars.push_back(std::move(bar)); }
    void AddNextBar(Bar bar);  // adds a bar behind the last one, with a range of length 1
    void Clear() { m_bars.clear(); }

    const std::vector<Bar>& GetBars() const { return m_bars; }
    int GetCount() const { return static_cast<int>(m_bars.size()); }
    Range GetSpan() const;

    // The largest value of all bars; 0 when no bar has a value.
    double GetMaxValue() const;
    double GetMinValue() const;

private:
    std::vector<double> GetValues() const;

    std::vector<Bar> m_bars;
};

enum class BarLabels { Hidden, Shown };

// Lays out a set of bars in a rectangle and draws them. The labels use the font selected in the CDC, scaled to the
// thickness of the bars.
class CBarChart {
public:
    virtual ~CBarChart() = default;

    void CalcLayout(const CDC& dc, const CRect& rect, const CBarChartData& data);
    void Draw(CDC& dc, const CBarChartData& data, BarLabels labels) const;
    virtual CRect GetBarRect(const CBarChartData& data, const CBarChartData::Bar& bar) const = 0;

protected:
    static constexpr int SHORTEST_BAR = 5;  // in pixels; a bar that would be shorter gets this length

    virtual int GetAxisLength() const = 0;
    virtual bool IsInPlot(const CRect& /*barRect*/) const { return true; }  // false: the bar is not drawn
    virtual void DrawBar(CDC& dc, const CBarChartData::Bar& bar, const CRect& rect) const = 0;
    virtual void DrawLabel(CDC& dc, cstr label, const CRect& barRect) const = 0;

    // Pixels from the start of the axis to `position`.
    int GetOffset(const CBarChartData& data, double position) const;

    CRect m_plot;
    CFont m_labelFont;
    int m_thinnestBar = 0;
    int m_widestLabel = 0;
};

// Vertical bars that start at a base value, each with its label above it.
class CBarBottomUp : public CBarChart {
public:
    void SetBaseValue(double value) { m_baseValue = value; }
    void SetValueRange(double lower, double upper);  // sets the least range of the value axis; values outside widen it
    // MakeValueLabels sets a range that lies evenly around the base value and beyond all others. Returns its nine
    // labels, the lowest first.
    std::vector<CString> MakeValueLabels(const CBarChartData& data);

    // Lays out the bars beside and above the strips in which the owner draws the labels of both axes. An
    // axis without labels gets an empty strip.
    struct Strips {
        CRect values;
        CRect items;
    };
    using CBarChart::CalcLayout;
    Strips CalcLayout(const CDC& dc, const CRect& rect, const CBarChartData& data,
                      const std::vector<CString>& valueLabels, const std::vector<CString>& itemLabels);

    CRect GetBarRect(const CBarChartData& data, const CBarChartData::Bar& bar) const override;

private:
    int GetAxisLength() const override { return m_plot.Width(); }
    bool IsInPlot(const CRect& barRect) const override
    {
        return barRect.top > m_plot.top && barRect.bottom < m_plot.bottom;
    }
    void DrawBar(CDC& dc, const CBarChartData::Bar& bar, const CRect& rect) const override;
    void DrawLabel(CDC& dc, cstr label, const CRect& barRect) const override;

    double m_baseValue = 0;
    double m_lowerBound = 0;
    double m_upperBound = 0;
};

// Horizontal bars from the left edge, the first at the bottom, each with its label to its right.
class CBarLeftOdr : public CBarChart {
public:
    CRect GetBarRect(const CBarChartData& data, const CBarChartData::Bar& bar) const override;

private:
    int GetAxisLength() const override { return m_plot.Height(); }
    void DrawBar(CDC& dc, const CBarChartData::Bar& bar, const CRect& rect) const override;
    void DrawLabel(CDC& dc, cstr label, const CRect& barRect) const override;
    int GetLabelGap() const { return m_widestLabel > 0 ? m_labelFont.GetTextWidth("9") / 2 : 0; }
};
