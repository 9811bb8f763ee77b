#pragma once

#include "trade/reports/ToolRow.h"
#include "trade/reports/TradeReportModeData.h"
#include "trade/reports/TradeReportPaneImpl.h"

// The docked or floating report bar of a main frame: the orders alone, or with the fills beside or below them.
class CTradeReportPane : public CTradeReportPaneImpl {
public:
    static constexpr int IDC_STYLE = 741, IDC_FIRST_MARKET = 1196;

    explicit CTradeReportPane(CTradeReportModeData& settings);

    BOOL Create(CWnd* parent);  // creates the pane hidden
    void AdjustLayoutToDock(bool isAtLeftOrRight);

protected:
    bool Shows(ReportSide side) const override;
    ReportStyle GetReportStyle(ReportSide side) const override;
    void ShowControls() override;
    void ShowNews() override;
    void ArrangeControls() override;

    void DoDataExchange(CDataExchange* exchange) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    BOOL OnEraseBkgnd(CDC* dc);
    BOOL OnSetCursor(CWnd* under, UINT hitTest, UINT message);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonUp(UINT flags, CPoint point);
    void OnMarketButton(UINT id);
    void OnStyleButton();

    void ArrangeSideBySide(CRect room);
    void ArrangeOneAboveOther(CRect room);
    bool IsVertical() const { return m_settings.layout == ReportLayout::Vertical; }

    CTradeReportModeData& m_settings;
    // a button for each market, with the number of new orders there
    std::array<CNumberButton, std::size(reportMarkets)> m_marketButtons;
    CRect m_splitter;  // the bar between orders and fills; empty while no fills are shown
};
