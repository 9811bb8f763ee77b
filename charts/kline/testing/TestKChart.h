#pragma once

#include "charts/kline/settings/KChartModeData.h"
#include "charts/kline/window/TAChartWnd.h"
#include "market/testing/TestMarket.h"
#include "panekit/framework/PaneData.h"
#include "panekit/tools/ToolMgr.h"
#include "panekit/tools/inspector/InspectWnd.h"
#include "platform/testing/WindowTesting.h"

// For tests and benchmarks: a K-line chart that fills a window and follows the test market, with no pane around it.
class CTestKChart : public CTestWindow, public IKChartHost, public IColorSetHost {
public:
    // A chart whose drawing tools belong to the test, and not to a main frame and a tab.
    struct Chart : CTAChartWnd {
        using CTAChartWnd::CTAChartWnd;
        CToolMgr* GetToolMgr() const override { return &m_tools; }
        CPaneData* GetToolDataOwner() const override { return &m_tab; }

        mutable CToolMgr m_tools;
        mutable CPaneData m_tab;
    };

    explicit CTestKChart(cstr symbol, int frequency = FREQ_DAY, CSize size = {900, 600});
    ~CTestKChart() override;

    void ShowSymbol(cstr id);
    void ShowFrequency(int frequency);
    void ShowOnly(std::initializer_list<int> subCharts);  // shows only these sub-charts, with their default parameters
    KChartLayout& GetLayout() { return m_settings.GetLayout(m_settings.m_freq); }
    const CKBarSeries& GetBars() const { return m_chart.GetModel().GetBars(); }

    CKChartModeData& GetKChartModeData() const override { return m_settings; }
    CStockKey* GetStockKey() const override { return m_symbol.IsKnown() ? &m_symbol : nullptr; }
    CInspectWnd* GetInspectWnd() override { return m_column.GetSafeHwnd() ? &m_column : nullptr; }
    void UpdateScrollBar(int slots, int visible, int first) override { m_scrollBar = {slots, visible, first}; }
    void UpdateVertScrollBar(int, int, int) override {}
    void EditFocusedIndicators() override { m_editedArea = m_settings.m_focusIndex; }
    CColorSet* GetColorSet() override { return &m_colors; }

    mutable CKChartModeData m_settings;
    mutable CStockKey m_symbol;
    CColorSet m_colors;
    CInspectWnd m_column;  // the value column, which is never shown here
    struct {
        int slots, visible, first;
    } m_scrollBar{};
    int m_editedArea = -1;
    Chart m_chart{*this};
    CTABaseWnd* m_notified = &m_chart;  // the window to which the market's events are passed

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;
};
