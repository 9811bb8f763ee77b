#pragma once

#include "trade/reports/TradeReportPaneImpl.h"

class CQuickReportModeData;

// CQuickReportPane: a table of orders or of fills, as the layout in its host's settings says. If the user chooses an
// account of another market, the layout changes to that market.
class CQuickReportPane : public CTradeReportPaneImpl {
public:
    static constexpr int IDC_FILTER = 26140;

    enum class Accounts { OfAllMarkets, OfItsMarket };

    explicit CQuickReportPane(CQuickReportModeData& settings, Accounts listed = Accounts::OfAllMarkets);

    BOOL Create(CWnd* parent);  // creates the pane hidden
    void OnServiceChanged();

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    bool Shows(ReportSide side) const override;
    ReportStyle GetReportStyle(ReportSide side) const override;
    ReportRowOptions GetRowOptions() const override;
    void ShowControls() override;
    void ArrangeControls() override;
    bool ListsAccount(const NyTP_ACCOUNT_INFO& account) const override;
    std::optional<ReportMarket> GetPreferredMarket() const override;
    void OnMarketChosen() override;

    void OnOtherUser() override;
    BOOL OnInitDialog() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnRefresh();
    void OnFilterChosen();
    void OnSummaryChosen(UINT command);
    void OnUpdateSummary(CCmdUI* item);
    void OnRightClick(XTP_NM_REPORTRECORDITEM* click, LRESULT*);

    std::optional<int> GetShownLayout() const;  // nullopt: the stored layout shows neither orders nor fills

    CQuickReportModeData& m_settings;
    Accounts m_listed;
    OrderFilter m_filter;
    bool m_isSummary = false;
};
