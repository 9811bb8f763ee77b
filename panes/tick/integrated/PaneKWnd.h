#pragma once

#include "charts/kline/settings/KChartModeData.h"
#include "charts/kline/window/TAChartWnd.h"
#include "panes/tick/TickChildWnd.h"

// The K chart with its default averages, as a view of a tick pane: daily bars, only to look at.
class CPaneKWnd : public CTickChildWnd, private IKChartHost {
public:
    CPaneKWnd();
    ~CPaneKWnd() override { DestroyWindow(); }  // destroys the window while the chart can still ask for its settings

    CTAChartWnd& GetChartWnd() { return m_chart; }

    void OnSymbolChanged() override;
    void OnNyDDataNotify(int event, const NyDNotify& notice, bool changed) override;
    void OnFontChanged() override { OnSymbolChanged(); }
    void OnColorSetChanged() override { OnSymbolChanged(); }

protected:
    virtual int GetFrequency() const { return FREQ_DAY; }
    virtual int GetTitleInset() const { return 0; }  // room for a button at the upper left

    void Draw(CDC&) override {}                        // the chart covers all
    CString GetNotice() const override { return {}; }  // the chart has notices of its own
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnSize() { m_chart.MoveWindow(GetClientRect()); }

    mutable CKChartModeData m_settings;

private:
    // A chart without title and frequency buttons; it takes the tools that its view takes.
    class CSmallChartWnd : public CTAChartWnd {
    public:
        using CTAChartWnd::CTAChartWnd;
        PaneKind GetPaneKind() const override { return static_cast<CPaneKWnd*>(GetParent())->GetPaneKind(); }

    protected:
        ChartFrame::Measures GetMeasures() const override;
    };

    // IKChartHost
    CKChartModeData& GetKChartModeData() const override { return m_settings; }
    CStockKey* GetStockKey() const override { return CTickChildWnd::GetStockKey(); }
    CInspectWnd* GetInspectWnd() override { return nullptr; }
    void UpdateScrollBar(int, int, int) override {}
    void UpdateVertScrollBar(int, int, int) override {}
    void EditFocusedIndicators() override {}

    CSmallChartWnd m_chart{*this};
};
