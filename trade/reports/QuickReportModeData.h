#pragma once

#include "panekit/framework/ModeData.h"
#include "trade/reports/PaneRatios.h"
#include "trade/reports/QuickLayouts.h"

// Whether the order form in a page and the page's quotes take over each other's symbol.
namespace MiniSync {
enum : int { None = -1, BothWays = 0, QuotesOnly = 1, TradeOnly = 2 };
}

// The settings of the trade query pane. Setters ignore what is out of range.
class CQuickReportModeData : public CModeDataOf<CQuickReportModeData, PaneMode::QuickReport> {
public:
    // Returns the layout, or a similar one if the user has no account for it. The stored layout stays, because the page
    // may belong to a colleague with other accounts.
    int GetLayout() const { return FitToAccounts(m_layout); }
    void SetLayout(int layout);
    int GetMiniTradeDealType() const { return m_miniTradeDealType; }
    void SetMiniTradeDealType(int dealType);
    int GetMiniSyncType() const { return m_syncTradeBar ? m_miniSyncType : MiniSync::None; }
    void SetMiniSyncType(int type);

    static int FitToAccounts(int layout);  // replaces a layout for a market in which the user has no account

    void Validate() override;
    BOOL LoadAttr(IAttrSet* set, int version) override;

    static const SettingsTable<CQuickReportModeData> s_settings;

private:
    PaneRatios m_ratios;  // stored in page files, but without an effect on the pane
    int m_layout = QuickLayout::StockOrders;
    int m_miniTradeDealType = 0;
    int m_miniSyncType = MiniSync::None;
};
