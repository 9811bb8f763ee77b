#pragma once

#include "charts/indicators/Scale.h"
#include "charts/kline/places/TimeAxis.h"
#include "panekit/tools/ToolPaneBase.h"
#include "panes/effect/EffectSymbol.h"
#include "panes/effect/SymbolLabel.h"
#include "platform/controls/ToolTipCtrl.h"

// Legend and curves of a performance pane. It holds the records of all its symbols. Its values are percent.
class CEffectCompareWnd : public CToolPaneBase {
public:
    struct Curve : EffectSymbol {
        int color = 0;
        CSymbolLabel label;
        CString figures;
    };

    explicit CEffectCompareWnd(CPaneWnd& pane)
        : m_pane(pane)
    {
    }

    void ReloadAll();
    void ClearHistories();
    // updates the curves after a quote event; true: it concerned one of their symbols
    bool OnDataNotify(int event, const NyDNotify* notice);
    void CalcLayout();
    const Curve* GetMainCurve() const;  // the curve of the pane's main symbol; null: the symbol is unknown
    const std::vector<Curve>& GetCurves() const { return m_curves; }

    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

    // Functions for the drawing tools, in EffectCompareTools.cpp
    PaneKind GetPaneKind() const override { return PaneKind::Ticks; }
    int GetAreaCount() const override { return m_dates.empty() || m_scale.rect.IsRectEmpty() ? 0 : 1; }
    CRect GetAreaRect(int /*area*/) const override { return m_scale.rect; }
    CRect GetValueAxisRect(int area) const override;
    CRect GetTimeAxisRect() const override;
    int GetBarCount(int /*area*/) const override { return static_cast<int>(m_dates.size()); }
    CToolLogicPoint GetBar(int area, int bar) const override;
    int BarToX(int area, int bar) const override;
    int XToBar(int area, int x) const override;
    int ValueToY(int /*area*/, double value) const override { return m_scale.ValueToY(value); }
    double YToValue(int /*area*/, int y) const override { return m_scale.YToValue(y); }
    CString FormatValue(int area, double value) const override;
    CString FormatBarTime(const ChartPlace& place) const override;
    CString FormatPointText(const ChartPlace& place) const override;
    std::vector<InspectorRow> BuildToolTexts(const ChartPlace& place) override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnPaint();
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonDblClk(UINT flags, CPoint point);

    CEffectModeData& GetSettings() const;
    void ComputeSeries();
    int PlaceLegend();  // places the names and figures above the chart, and returns where they end
    void BuildValueScale(const CRect& plot);
    void DrawAxes(CDC& dc) const;
    void DrawCurve(CDC& dc, const Curve& curve) const;

    CPaneWnd& m_pane;
    std::vector<Curve> m_curves;  // the main symbol's curve first
    std::vector<int> m_dates;
    TAScale m_scale;
    double m_labelStep = 1;
    std::vector<TimeLabel> m_dateLabels;
    CToolTipCtrl m_tips;
};
