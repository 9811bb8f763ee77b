#pragma once

#include "charts/kline/kinds/PatternChartWnd.h"
#include "charts/kline/model/OXChartData.h"

// The point-and-figure chart: square cells, a row for each box price. It scrolls both ways. Its values are OXPrices,
// and a price lies at the top edge of its row.
class COXChartWnd : public CPatternChartWnd {
public:
    using CPatternChartWnd::CPatternChartWnd;

    const COXChartData& GetData() const { return m_data; }
    int GetCellSize() const;

    bool WantsVertScrollBar() const override { return true; }
    void OnVScroll(UINT code, int trackPosition) override;
    void ScrollBars(int count) override;
    void OnPaneCommand(UINT command) override;

    // For the drawing tools and the inspector: OXChartTools.cpp
    CString GetAreaKey(int /*area*/) const override { return "3"; }
    CRect GetTimeAxisRect() const override { return {}; }
    int GetBarCount(int /*area*/) const override { return static_cast<int>(m_data.GetColumns().size()); }
    CToolLogicPoint GetBar(int area, int bar) const override;
    int ValueToY(int area, double value) const override;
    double YToValue(int area, int y) const override;
    double StepValue(int area, double value, int stepsDown) const override;
    CString FormatValue(int area, double value) const override;
    CString FormatPointText(const ChartPlace& place) const override;
    std::vector<InspectorRow> BuildToolTexts(const ChartPlace& place) override;

protected:
    void BuildSlots(const CStockKey* symbol) override;
    std::optional<int> UpdateSlots(int firstChangedBar) override;
    ChartFrame::Measures GetMeasures() const override;
    ChartRoom GetRoom() const override { return {GetPlotWidth(m_frame) / GetCellSize(), 0}; }
    ChartPlaces Place(const CStockKey& symbol) override;
    void OnBarsReported() override;
    void DrawSeries(CDC& dc, const CChartPainter& painter) override;
    int GetPageSlots() const override;

    BOOL OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) override;

private:
    static constexpr int DEFAULT_ZOOM_STEP = 3;

    void MeasureScale();
    int GetRowCount() const { return std::max(m_frame.chart.Height() - 2, 0) / GetCellSize(); }
    int RowsBetween(OXPrice higher, OXPrice lower) const;
    std::span<const OXColumn> GetShownColumns() const;
    OXPrice ChooseTopPrice() const;
    OXPrice GetTopPriceShowing(OXPrice price, OXPrice topPrice) const;
    void ScrollToPrice(OXPrice topPrice);
    void RevealAhead(UINT key);

    std::vector<PriceLabel> PlaceLabels(const CRect& plot) const;
    int GetLabelDecimals() const;
    void DrawColumn(CDC& dc, const OXColumn& column, int left) const;
    void DrawBox(CDC& dc, CPoint topLeft, const OXColumn& column) const;

    CString FormatPrice(OXPrice price) const;

    COXChartData m_data;
    // symbol, frequency and box size of the columns; the view is kept as long as these stay the same
    CString m_loadedAs;
    std::optional<OXColumn> m_reference;  // the boxes of the first bar, shown as long as there are no columns
    OXPrice m_scaleTop = 0, m_scaleBottom = 0;
    std::optional<OXPrice> m_topPrice;  // price of the top row; nothing: ChooseTopPrice decides
    int m_zoomStep = DEFAULT_ZOOM_STEP;
};
