#pragma once

#include "panes/breadth/AdvChart.h"
#include "panes/breadth/MarketModeData.h"
#include "panes/breadth/MarketPaneWnd.h"
#include "platform/controls/ToolTipCtrl.h"

class CAdvModeData : public CModeDataOf<CAdvModeData, PaneMode::Adv, CMarketModeData> {
public:
    static constexpr int LATEST_MINUTE = 1, SINCE_OPEN = 2;

    void Validate() override;

    int m_advID = 1;  // the indicator that is shown: 1 to AdvIndicator::COUNT
    int m_type = SINCE_OPEN;
    bool m_overlap = false;  // draws the index's volume in the price area
    int m_lineWidth = 2;

    static const SettingsTable<CAdvModeData> s_settings;
};

// A pane with a leading indicator of the market: the chart of its day beside that of its latest minute.
class CAdvPaneWnd : public CMarketPaneWnd {
public:
    CAdvPaneWnd();

    CAdvModeData& Settings() const { return GetSettings<CAdvModeData>(); }

    void GetDefaultTitle(CString& title, BOOL longForm) const override;
    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

protected:
    void CreateChildren() override;
    void Subscribe() override;
    void OnMarketEvent(int event, const NyDNotify& notice, bool isMine) override;
    void PaintContent(CDC* dc) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Choices in the menus of the tool bar above the pane
    void OnChoice(UINT command);
    void OnUpdateChoice(CCmdUI* item);

    const AdvIndicator& GetIndicator() const { return AdvIndicator::Get(Settings().m_advID); }
    bool HasDetail() const { return GetIndicator().style != AdvIndicator::Style::Lead; }
    void LoadSeries();
    // PlaceCharts returns the charts, laid out for the pane's present size. Don't keep the result: the next market
    // event changes the curves to which the charts refer.
    std::vector<CAdvChart> PlaceCharts() const;
    void DrawTitle(CDC& dc) const;

    CAdvDay m_day;
    CToolTipCtrl m_tips;
};
