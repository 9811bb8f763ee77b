#pragma once

#include "panes/tick/TickChildWnd.h"
#include "panes/tick/board/Board.h"
#include "panes/tick/chart/ChartPicture.h"
#include "platform/controls/ToolTipCtrl.h"

class CChartSource;

// The price line of one symbol's trading day, with volume and an indicator below. The drawing tools take each trade as
// a bar in the price area, and each minute below it. This class draws today's board lots of the host's symbol.
class CTickChartWnd : public CTickChildWnd {
public:
    CTickChartWnd();
    ~CTickChartWnd() override;

    const ChartPicture& GetPicture() const { return m_picture; }

    // Overrides of CTickChildWnd
    void OnSymbolChanged() override;
    void OnShowContent(bool shown) override;
    void OnNyDDataNotify(int event, const NyDNotify& notice, bool changed) override;
    void OnFontChanged() override { Reload(); }
    void OnColorSetChanged() override { Repaint(); }
    void OnChartSettingsChanged() override { Reload(); }

    // Overrides of CToolPaneBase
    PaneKind GetPaneKind() const override { return PaneKind::Ticks; }
    bool AcceptsTool(int tool) const override;
    int GetAreaCount() const override { return ChartArea::Indicator + 1; }
    CRect GetAreaRect(int area) const override;
    CRect GetValueAxisRect(int area) const override;
    std::vector<CRect> GetValueLabelRects(int area) const override;
    bool HasInfoBar() const override { return true; }
    CRect GetTimeAxisRect() const override { return m_picture.plan.timeRow; }
    int GetBarCount(int area) const override;
    CToolLogicPoint GetBar(int area, int bar) const override;
    int BarToX(int area, int bar) const override;
    int XToBar(int area, int x) const override;
    bool ShowsClosesOnly() const override { return true; }
    int ValueToY(int area, double value) const override { return m_picture.plan.areas.at(area).scale.ToY(value); }
    double YToValue(int area, int y) const override { return m_picture.plan.areas.at(area).scale.ToValue(y); }
    double StepValue(int area, double value, int stepsDown) const override;
    CString FormatValue(int area, double value) const override;
    CString FormatBarTime(const ChartPlace& place) const override;
    CString FormatPointText(const ChartPlace& place) const override;
    const CFontRef& GetCrossHairFont() const override { return GetLabelFont(GetModeData()); }
    std::vector<InspectorRow> BuildToolTexts(const ChartPlace& place) override;
    void OnInspectPoint(const std::optional<ChartPlace>& place) override;

    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;
    BOOL OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo) override;

protected:
    enum class Menu { Whole, Scales, None };  // which items of the pane's menu apply to this chart

    // Derived charts override the functions from MakeSource on. Each Reload calls MakeSource and AdaptSettings.
    virtual std::unique_ptr<CChartSource> MakeSource(CStockKey& symbol);  // the chart's trades; null: nothing to draw
    virtual void AdaptSettings(CTickModeData& /*copy*/) const {}  // changes the chart's own copy of the host's settings
    virtual Menu GetChartMenu() const { return Menu::Whole; }
    virtual CRect GetChartRect(const CChartDay& /*day*/) const { return GetClientRect(); }
    // adds texts around the chart; called after each change
    virtual void ComposeBands(CBoard& /*board*/, const CChartDay& /*day*/) {}

    void Reload();
    void FollowMarket();
    const CChartDay* GetDay() const { return m_day.get(); }
    // replaces the bar of `place` by the number of its trade; -1: there is none
    ChartPlace AtTrade(ChartPlace place) const;

    void Draw(CDC& dc) override;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnSize();
    void OnOwnPricesChanged();
    void OnDestroy();
    void OnLButtonDblClk(UINT flags, CPoint point);
    void OnPriceLabels(UINT command);
    void OnUpdatePriceLabels(CCmdUI* item);
    void OnPriceRange(UINT command);
    void OnUpdatePriceRange(CCmdUI* item);
    void OnBenchmarks();
    void OnUpdateBenchmarks(CCmdUI* item);
    void OnIndicator();
    void OnUpdateIndicator(CCmdUI* item);

    void OnSettingEdited();
    void Repaint();
    void UpdateBands();

    bool CountsMinutes(int area) const;
    int TradeOfBar(int area, int bar) const;  // the trade that a bar stands for; for a minute, its last trade

    std::unique_ptr<CChartDay> m_day;  // the day that the chart shows; null: there is nothing to show
    ChartPicture m_picture;
    CBoard m_bands;
    CToolTipCtrl m_tips;
};
