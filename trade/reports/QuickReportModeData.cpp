/*
 * Keeps the settings of the trade query pane within their limits and adapts them to old files and
 * to the user's accounts. Setters drop values out of range, LoadAttr fills in what older files
 * lack, and Validate replaces retired layouts. FitToAccounts only computes a substitute and stores
 * nothing.
 */
#include "trade/reports/QuickReportModeData.h"

#include "app/settings/AppIni.h"
#include "modules/trade/logic/DealMgr.h"

namespace {

// Ends at Last, so Last must move when a layout is added, or SetLayout will ignore the new number.
constexpr Range layouts{0, QuickLayout::Last};
constexpr Range dealTypes{0, 7};
constexpr Range syncTypes{MiniSync::None, MiniSync::TradeOnly};

}  // namespace

const SettingsTable<CQuickReportModeData> CQuickReportModeData::s_settings{
    {"PaneRatio", &CQuickReportModeData::m_ratios},
    {"Layout", &CQuickReportModeData::m_layout},
    {"MiniTradeDealType", &CQuickReportModeData::m_miniTradeDealType, Optional, dealTypes},
    {"SyncTradeBar", &CQuickReportModeData::m_syncTradeBar, Optional, WriteIfChanged},
    {"MiniSyncType", &CQuickReportModeData::m_miniSyncType, Optional, syncTypes},
};

void CQuickReportModeData::SetLayout(int layout)
{
    if (layouts.Holds(layout))
        m_layout = layout;
}

void CQuickReportModeData::SetMiniTradeDealType(int dealType)
{
    if (dealTypes.Holds(dealType))
        m_miniTradeDealType = dealType;
}

void CQuickReportModeData::SetMiniSyncType(int type)
{
    if (!syncTypes.Holds(type))
        return;
    m_miniSyncType = type;
    // Both fields must change together, because GetMiniSyncType reports None whenever the switch
    // is off.
    m_syncTradeBar = type != MiniSync::None;
}

int CQuickReportModeData::FitToAccounts(int layout)
{
    using namespace QuickLayout;
    // A bit mask with one bit for each kind of account.
    const int markets = DealMgr()->GetAccountSupportTrade();
    if (markets == 0 || GetAppIni().editSystemPage)
        return layout;  // before the trade login, the user's accounts are unknown, so the layout stays as it is

    const bool lacksOverseas = !(markets & SupportTrade::SubBrokerage);
    // Without an overseas account, OverseasOrders2 (14) becomes StockOrders (0).
    if (lacksOverseas && (layout == OverseasOrders || layout == OverseasOrders2))
        return StockOrders;
    if (lacksOverseas && (layout == OverseasFills || layout == OverseasFills2))
        return StockFills;
    // From here on only holdings are left to replace. Stocks come first, then futures: a user with
    // only a futures account gets OpenPositions for AnyHoldings.
    if (layout != AnyHoldings && !(lacksOverseas && layout == OverseasHoldings))
        return layout;
    if (markets & SupportTrade::Securities)
        return StockHoldings;
    if (markets & SupportTrade::Futures)
        return OpenPositions;
    return lacksOverseas ? layout : OverseasHoldings;
}

void CQuickReportModeData::Validate()
{
    CModeData::Validate();
    if (m_layout == QuickLayout::OrdersPage || m_layout == QuickLayout::FillsPage)
        m_layout = QuickLayout::StockOrders;
    // Stores what the getter reports, so a type left over beside a switched-off bar becomes None.
    m_miniSyncType = GetMiniSyncType();
}

BOOL CQuickReportModeData::LoadAttr(IAttrSet* set, int version)
{
    const BOOL isLoaded = CModeData::LoadAttr(set, version);
    // The switch is read only after the base class has loaded the attributes.
    if (m_syncTradeBar && !set->GetText("MiniSyncType"))
        // Older files have no "MiniSyncType", but only a switch for both directions.
        m_miniSyncType = MiniSync::BothWays;
    return isLoaded;
}
