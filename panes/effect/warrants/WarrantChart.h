#pragma once

#include "charts/bars/BarChart.h"
#include "charts/indicators/Scale.h"

// One symbol in a chart of returns, in percent.
struct WarrantDataItem {
    struct Point {
        double x = 0;
        double y = 0;
    };

    CString id;
    CString name;
    COLORREF color = 0;
    std::optional<double> value;  // the latest return
    std::vector<Point> points;
    bool isEmphasized = false;  // true: the user has chosen this symbol, and its line is drawn thicker
};

// The plot of a chart of returns, without its axes.
class CWarrantChart {
public:
    virtual ~CWarrantChart() = default;

    virtual void SetData(const std::vector<WarrantDataItem>& items) = 0;
    virtual void Draw(CDC& dc, const CRect& plot) = 0;

    TARange GetValueRange() const { return m_values; }  // the range of the value axis; empty: there are no values

protected:
    TARange m_values;
};

// A line for each symbol: its return over time.
class CWarrantLine : public CWarrantChart {
public:
    void SetData(const std::vector<WarrantDataItem>& items) override;
    void Draw(CDC& dc, const CRect& plot) override;

    TARange GetTimeRange() const { return m_times; }

private:
    std::vector<WarrantDataItem> m_items;
    TARange m_times;
};

// A bar for each symbol: its latest return. Zero lies in the middle of the axis.
class CWarrantBar : public CWarrantChart {
public:
    void SetData(const std::vector<WarrantDataItem>& items) override;
    void Draw(CDC& dc, const CRect& plot) override;

    std::vector<CRect> GetBarRects() const;  // the bars as drawn last, one for each item

private:
    CBarChartData m_bars;
    CBarBottomUp m_chart;
};
