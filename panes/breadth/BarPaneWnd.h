#pragma once

#include "panes/breadth/BarReadings.h"
#include "panes/breadth/MarketModeData.h"
#include "panes/breadth/MarketPaneWnd.h"
#include "platform/controls/ToolTipCtrl.h"

class CBarModeData : public CModeDataOf<CBarModeData, PaneMode::Bar, CMarketModeData> {
public:
    std::vector<int> m_barIDs{3};  // the indicator lights that the menu offers, in the order shown
    std::vector<int> m_select{3};  // the lights of m_barIDs that are switched on

    static const SettingsTable<CBarModeData> s_settings;
};

// The market's indicator lights: a bar for each chosen statistic, which shows a ratio, and a thin bar for the ratio of
// 15 minutes before.
class CBarPaneWnd : public CMarketPaneWnd {
public:
    static constexpr UINT ID_FIRST_LIGHT = 8212, ID_LAST_LIGHT = 8272;  // by the place in m_barIDs

    CBarPaneWnd();

    CBarModeData& Settings() const { return GetSettings<CBarModeData>(); }

    void AdjustContextMenu(CMenu* menu) override;
    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

protected:
    void CreateChildren() override;
    void Subscribe() override;
    void OnMarketEvent(int event, const NyDNotify& notice, bool isMine) override;
    void LayOut() override;
    void PaintContent(CDC* dc) override;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct Bar {
        int id = 0;
        CString name;
        CRect titleRect = {};  // where the bar's title stands; empty: the bar has no title
        CRect rect = {};
    };

    // Messages
    void OnLight(UINT command);
    void OnUpdateLight(CCmdUI* item);

    int PlaceBars(int gap);
    BarReading Read(const Bar& bar) const;
    void DrawRatioBar(CDC& dc, const CRect& outer, const BarReading& reading) const;
    void DrawSegments(CDC& dc, const CRect& band, const BarRow& row, int segmentCount) const;

    std::vector<Bar> m_bars;
    bool m_areTitlesAbove = false;
    CFontSize m_font;  // the user's font, made smaller where it would not fit
    CToolTipCtrl m_tips;
};
