#pragma once

#include "charts/indicators/Painter.h"
#include "charts/indicators/Series.h"
#include "charts/indicators/Spec.h"
#include "charts/indicators/TitleBar.h"
#include "ui/marks/InspectorRow.h"

struct TALegendOptions {
    bool omitName = false;
    bool withUnit = false;
};

// One indicator of a chart: its values, axis, title and drawing, all as its TASpec says.
// The owner calls, in this order: Calculate or CalculateLast, CalcValueAxis, LayoutTitle, and then the functions that
// draw.
class CTASubBase {
public:
    CTASubBase(const TASpec& spec, const CTAIndexArgument& argument, const ITAChart& owner);
    virtual ~CTASubBase() = default;

    int GetId() const { return m_argument.Id; }
    int GetParam(int index) const { return m_argument.Param[index]; }
    cstr GetArgumentText() const { return m_argument.Text; }
    const ITAChart& GetOwner() const { return m_owner; }

    virtual int GetLookBackBars() const;
    virtual int GetLookAheadBars() const { return 0; }
    virtual int GetRightMarginBars() const { return 0; }

    // Calculates the values of all bars. `bars` has the prices, or the records of the indicator's data series.
    // `lastSlot` is the last bar of the view, counted from the oldest bar of the whole history.
    void Calculate(const CStockKey& symbol, const TABars& bars, int lastSlot);
    // Updates the values after a trade that changed the last bar and added `newBars`. When a window of ticks has moved,
    // call Calculate instead.
    void CalculateLast(const CStockKey& symbol, const TABars& bars, int lastSlot, int newBars);
    bool CountsFromLastBar() const;  // true: running totals start at the last bar, so a trade changes all values

    int GetSeriesSize() const { return m_series.GetBarCount(); }
    virtual int GetSeriesCount() const { return static_cast<int>(m_spec.series.size()); }
    virtual bool IsSeriesShown(int series) const;
    virtual int GetSeriesColor(int series) const;  // the series' colour, as its number in the colour set
    double GetValue(int series, int bar) const;    // the value of a series at a bar; TA_EMPTY: there is none
    TARange GetDataRange(int series, int first, int last) const;
    std::vector<TAPoint> GetShownPoints(const TADraw& draw, int series) const;

    // The range of all values that are drawn. An overlay widens the price range of the main chart by it.
    virtual TARange GetValueRange(int first, int last) const;

    // The value axis of a sub-chart; an overlay has none.
    const TAValueAxis& CalcValueAxis(const CStockKey& symbol, int first, int last, const CRect& area,
                                     const CFont& font);
    bool HasOwnScale(int series) const { return ::HasOwnScale(GetDrawStyle(), series, GetSeriesCount()); }
    TARange GetAxisRange() const { return m_axis.range; }
    int ValueToY(const CRect& plot, double value) const { return GetAxisScale(plot).ValueToY(value); }
    double YToValue(const CRect& plot, int y) const { return GetAxisScale(plot).YToValue(y); }
    std::vector<int> GetAxisLabelRows() const;  // the pixel rows on which the labels of the value axis are centred
    void DrawAxisLabels(CDC& dc, const CRect& axis, const CFont& font) const;
    void DrawAxisGridLines(CDC& dc, const CRect& area) const;

    // Drawing
    virtual bool DrawsOnPriceChart() const { return false; }  // true: drawn beneath the price bars
    void Draw(const TADraw& draw) const;

    // The title shows the values of `bar`. Returns the part of `row` that the title fills.
    CRect LayoutTitle(const CStockKey& symbol, const TATitleFonts& fonts, const CRect& row, int bar);
    void DrawTitle(CDC& dc, const CRect& area, bool underline = false) const
    {
        m_title.Draw(dc, m_owner, area, underline);
    }

    // AddExtraLegendItems, GetLegendItems and GetVolumeLegendItems append this indicator's rows for the inspector, and
    // return their number.
    int AddExtraLegendItems(std::vector<InspectorRow>& rows) const;  // appends the caption
    int GetLegendItems(const CStockKey& symbol, int bar, std::vector<InspectorRow>& rows,
                       TALegendOptions options = {}) const;
    // Appends the values at `bar` as plain numbers, to calculate with. Their labels name the unit.
    int GetVolumeLegendItems(const CStockKey& symbol, int bar, std::vector<InspectorRow>& rows) const;
    CString FormatAxisValue(const CStockKey& symbol, double value, TAScaling scaling = TAScaling::Allowed) const;
    CString GetUnitTextForCursor(const CStockKey& symbol) const;

protected:
    enum class Reader { Title, Legend, LegendWithoutName, Table };

    virtual void RunFormula(const CStockKey& symbol, const TAPass& pass);
    virtual TAValueAxis BuildAxis(const CStockKey& symbol, int first, int last, TAAxisRoom room) const;
    virtual TAStyle GetDrawStyle() const { return m_spec.style; }
    virtual void DrawSeries(const TADraw& draw, const CSeriesPainter& painter) const;
    virtual std::vector<TAReading> GetReadings(const CStockKey& symbol, int bar, Reader reader) const;

    // False: the sub-chart shows a dotted line with a label in its middle instead of data.
    virtual bool HasDataInRange(int first, int last) const { return m_series.HasDataInRange(first, last); }
    virtual CString GetPlaceholderLabel() const { return "0"; }

    CString GetSeriesTitle(int series, bool omitName = false) const;
    TAReading ReadSeries(const CStockKey& symbol, int series, int bar, Reader reader) const;
    CTAValueTexts GetTexts(const CStockKey& symbol) const;
    int GetLoadedBars() const;

    const TASpec& m_spec;
    const CTAIndexArgument m_argument;
    const ITAChart& m_owner;
    CTASeries m_series;

private:
    struct AxisLabel {
        int y;
        CString text;
    };

    void RunPass(const CStockKey& symbol, int start);
    int FindOrigin(int lastSlot) const;
    int GetYearStartBar(int firstSlot) const;
    TAScale GetAxisScale(const CRect& plot) const { return {plot, m_axis.range, m_axis.logarithmic}; }
    void DrawGridLine(CDC& dc, const CRect& area, int y) const;
    void DrawLabel(CDC& dc, const CRect& axis, const AxisLabel& label, const CFont& font) const;

    int m_origin = 0;
    TAValueAxis m_axis;
    std::vector<AxisLabel> m_labels;
    CTATitleBar m_title;
};
