#pragma once

#include "panekit/tools/ToolPaneBase.h"
#include "panes/multichart/MChartData.h"
#include "platform/controls/ToolTipCtrl.h"
#include "platform/drawing/ImageList.h"
#include "ui/widgets/ChartScrollBar.h"

class CPaneWnd;

// The grid of small charts in a multi-chart pane, from which it takes list and settings.
class CMultiChartBase : public CToolPaneBase {
public:
    explicit CMultiChartBase(CPaneWnd& pane)
        : m_pane(pane)
    {
    }

    // MultiChartBase.cpp: the screen and its data
    void Setup();          // subscribes the symbols of the current screen
    void ReleaseScreen();  // unsubscribes the symbols while the tab is hidden
    void Relayout();
    void OnDataNotify(int event, const NyDNotify* notice);
    const std::vector<CMChartData>& GetCharts() const { return m_charts; }
    int GetScaleTop() const { return m_scaleTop; }

    // Paging, mouse and tips: MultiChartInput.cpp
    void ShowSymbol(cstr id);  // shows the screen of charts that has the symbol
    void OnScrollKey(UINT key);
    void ShowNextScreen();  // shows the next screen of charts; after the last one, the first
    void ToggleRotation();
    // The chart whose name is at `point`; null when its symbol is unknown.
    const CMChartData* GetChartNamedAt(CPoint point) const;
    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

    // For the drawing tools, each chart is an area, each minute a bar, and values are ratios. Here the tools only fill
    // the status bar.
    PaneKind GetPaneKind() const override { return PaneKind::SmallCharts; }
    int GetAreaCount() const override { return static_cast<int>(m_charts.size()); }
    CRect GetAreaRect(int area) const override;
    CString GetAreaKey(int /*area*/) const override { return "small"; }  // no drawing is stored under this key
    int GetBarCount(int area) const override { return m_charts[area].GetStockKey()->GetMinutes().size(); }
    CToolLogicPoint GetBar(int area, int bar) const override;
    int BarToX(int area, int bar) const override { return m_charts[area].TimeToX(GetBar(area, bar).time); }
    int XToBar(int area, int x) const override { return m_charts[area].FindEntryAtX(x); }
    int ValueToY(int area, double value) const override { return m_charts[area].RatioToY(value, m_scaleTop); }
    double YToValue(int area, int y) const override { return m_charts[area].ValueAtY(y, m_scaleTop); }
    CString FormatPointText(const ChartPlace& place) const override;

protected:
    bool KeepsMouseAt(CPoint point) const override;
    BOOL OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr int BAR_SIZE = 16;

    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnPaint();
    void OnScroll(UINT code, UINT position);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonDblClk(UINT flags, CPoint point);

    CMultiChartModeData& GetSettings() const;
    MChartLook GetLook() const;
    int GetListCount() const;
    bool IsPaging() const;
    void ScrollTo(int first);
    void OnHover(CPoint point);

    const CMChartData* GetBenchmarkFor(const CMChartData& chart) const;
    int CalcScaleTop() const;
    TitleLayout MeasureTitles() const;
    CRect PlaceScrollBar();  // places the scroll bar, and returns the rest of the window
    void DrawScaleLabels(CDC& dc, const CMChartData& chart) const;

    CPaneWnd& m_pane;
    std::vector<CMChartData> m_charts;
    std::optional<CMChartData> m_benchmark;
    int m_scaleTop = 0;
    TitleLayout m_titleLayout = TitleLayout::OneLine;
    CString m_hoveredID;

    CChartScrollBar m_vertBar, m_horzBar;
    CRect m_rotationButton;
    CImageList m_buttonImages;
    CToolTipCtrl m_tips;
};
