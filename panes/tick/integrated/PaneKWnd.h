#pragma once

#include "charts/kline/settings/KChartModeData.h"
#include "charts/kline/window/TAChartWnd.h"
#include "panes/tick/TickChildWnd.h"

// A K-line chart with its default averages, as a view of a tick pane. It has daily bars and takes no input.
class CPaneKWnd : public CTickChildWnd, private IKChartHost {
public:
    CPaneKWnd();
    // Destroys the window first, because the chart still asks for the settings.
    ~CPaneKWnd() override { DestroyWindow(); }

    CTAChartWnd& GetChartWnd() { return m_chart; }

    void OnSymbolChanged() override;
    void OnNyDDataNotify(int event, const NyDNotify& notice, bool changed) override;
    void OnFontChanged() override { OnSymbolChanged(); }
    void OnColorSetChanged() override { OnSymbolChanged(); }

protected:
    virtual int GetFrequency() const { return FREQ_DAY; }
    virtual int GetTitleInset() const { return 0; }  // the width that the title leaves free at its left for a button

    void Draw(CDC&) override {}                        // does nothing, because the chart covers the whole view
    CString GetNotice() const override { return {}; }  // the chart has notices of its own
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnSize() { m_chart.MoveWindow(GetClientRect()); }

    mutable CKChartModeData m_settings;

private:
    // A chart without title and frequency buttons. It takes drawing tools if the view around it does.
    class CSmallChartWnd : public CTAChartWnd {
    public:
        using CTAChartWnd::CTAChartWnd;
        PaneKind GetPaneKind() const override { return static_cast<CPaneKWnd*>(GetParent())->GetPaneKind(); }

    protected:
        ChartFrame::Measures GetMeasures() const override;
    };

    // Overrides of IKChartHost
    CKChartModeData& GetKChartModeData() const override { return m_settings; }
    CStockKey* GetStockKey() const override { return CTickChildWnd::GetStockKey(); }
    CInspectWnd* GetInspectWnd() override { return nullptr; }
    void UpdateScrollBar(int, int, int) override {}
    void UpdateVertScrollBar(int, int, int) override {}
    void EditFocusedIndicators() override {}

    CSmallChartWnd m_chart{*this};
};
