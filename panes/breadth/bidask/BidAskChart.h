#pragma once

#include "panekit/tools/ToolPaneBase.h"
#include "panes/breadth/Plot.h"
#include "panes/breadth/bidask/BidAskRows.h"
#include "ui/tabs/DurezuTabCtrl.h"

class CBidAskPaneWnd;

// The chart of the bid/ask pane: up to three lines over the trading day, and a tab for each kind of chart. The drawing
// tools take each row of data as a bar.
class CBidAskChart : public CToolPaneBase {
public:
    static constexpr UINT ID_TABS = 9120;

    explicit CBidAskChart(CBidAskPaneWnd& pane);

    void ShowSettings();
    void Recalculate();
    void StepChart(int step);  // shows the next or previous chart; the first follows the last

    // Overrides of CToolPaneBase
    PaneKind GetPaneKind() const override { return PaneKind::Ticks; }
    int GetAreaCount() const override { return 1; }
    CRect GetAreaRect(int /*area*/) const override { return m_rect; }
    CRect GetValueAxisRect(int /*area*/) const override { return {0, m_rect.top, m_rect.left, m_rect.bottom}; }
    CRect GetTimeAxisRect() const override;
    int GetBarCount(int /*area*/) const override { return static_cast<int>(m_times.size()); }
    CToolLogicPoint GetBar(int area, int bar) const override;
    int BarToX(int area, int bar) const override;
    int XToBar(int area, int x) const override;
    bool ShowsClosesOnly() const override { return true; }
    int ValueToY(int area, double value) const override;
    double YToValue(int area, int y) const override;
    CString FormatValue(int area, double value) const override;
    CString FormatBarTime(const ChartPlace& place) const override;
    CString FormatPointText(const ChartPlace& place) const override;
    const CFontRef& GetCrossHairFont() const override;
    std::vector<InspectorRow> BuildToolTexts(const ChartPlace& place) override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr UINT_PTR ROTATION_TIMER = 10;

    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnPaint();
    void OnTimer(UINT_PTR id);
    void OnLButtonDblClk(UINT flags, CPoint point);
    void OnTabChanged();
    void OnRotationToggled();
    void LayOut();

    BidAskChartKind GetKind() const;
    bool HasBar(int bar) const { return bar >= 0 && bar < GetBarCount(MAIN_AREA); }
    int TimeToX(int time) const;
    CString FormatLabel(double value) const;
    UINT GetLineNameID(int line) const;
    UINT GetUnitNameID() const;

    // The steps of drawing, in their order
    void DrawGrid(const CPlotPainter& painter) const;
    void DrawBand(CDC& dc, const CPlotPainter& painter) const;
    void DrawSeries(const CPlotPainter& painter) const;

    CBidAskPaneWnd& m_pane;
    CDurezuTabCtrl m_tabs;
    BidAskLines m_lines;
    std::vector<int> m_times;  // the time of each row, in seconds of the day
    int m_open = 0;            // m_open and m_close: when trading begins and ends, in seconds since midnight
    int m_close = 0;
    CRect m_rect;  // m_band and m_plot together; empty when the window is too small
    PlotScale m_plot;
    PlotScale m_band;
};
