#pragma once

#include "panes/tick/board/TickButton.h"
#include "panes/tick/chart/TickChartWnd.h"

// The day of a stock's odd lots. The user can add the price line of board lots, and the gap between the two. A title
// line has the quote of the odd lots and a menu.
class COddTickChart : public CTickChartWnd {
public:
    enum : UINT {
        ID_MENU_BUTTON = 8988,
        ID_BOARD_LOTS = 26515,
        ID_PRICE_GAP,
        ID_HIGH_AND_LOW,
        ID_AUTOMATIC_RANGE,
        ID_LIMITS_RANGE,
    };

    void OnSymbolChanged() override;

    CString FormatPointText(const ChartPlace& place) const override;
    std::vector<InspectorRow> BuildToolTexts(const ChartPlace& place) override;
    void OnInspectPoint(const std::optional<ChartPlace>& place) override;

protected:
    std::unique_ptr<CChartSource> MakeSource(CStockKey& symbol) override;
    void AdaptSettings(CTickModeData& copy) const override;
    Menu GetChartMenu() const override { return Menu::None; }
    CRect GetChartRect(const CChartDay& day) const override;
    void ComposeBands(CBoard& board, const CChartDay& day) override;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnMenuButton();
    void OnMenuCommand(UINT id);
    void OnUpdateMenuCommand(CCmdUI* item);

    int GetTitleHeight() const;
    const Trade* FindTrade(const ChartPlace& place) const;  // the trade at `place`; null: there is none

    CTickButton m_menuButton;
};
