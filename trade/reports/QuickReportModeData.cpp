#include "trade/reports/QuickReportModeData.h"

#include "app/settings/AppIni.h"
#include "modules/trade/logic/DealMgr.h"

namespace {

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
    m_syncTradeBar = type != MiniSync::None;
}

void CQuickReportModeData::AdjustLayoutToAccount()
{
    using namespace QuickLayout;
    const int markets = DealMgr()->GetAccountSupportTrade();
    if (markets == 0 || GetAppIni().editSystemPage)
        return;  // before the trade login nothing is known to be lacking

    const bool lacksOverseas = !(markets & SupportTrade::SubBrokerage);
    if (lacksOverseas && (m_layout == OverseasOrders || m_layout == OverseasOrders2))
        m_layout = StockOrders;
    else if (lacksOverseas && (m_layout == OverseasFills || m_layout == OverseasFills2))
        m_layout = StockFills;
    else if (m_layout != AnyHoldings && !(lacksOverseas && m_layout == OverseasHoldings))
        return;
    else if (markets & SupportTrade::Securities)
        m_layout = StockHoldings;
    else if (markets & SupportTrade::Futures)
        m_layout = OpenPositions;
    else if (!lacksOverseas)
        m_layout = OverseasHoldings;
}

void CQuickReportModeData::Validate()
{
    CModeData::Validate();
    if (m_layout == QuickLayout::OrdersPage || m_layout == QuickLayout::FillsPage)
        m_layout = QuickLayout::StockOrders;
    m_miniSyncType = GetMiniSyncType();
}

BOOL CQuickReportModeData::LoadAttr(IAttrSet* set, int version)
{
    const BOOL isLoaded = CModeData::LoadAttr(set, version);
    if (m_syncTradeBar && !set->GetText("MiniSyncType"))
        m_miniSyncType = MiniSync::BothWays;  // older files know only on and off
    AdjustLayoutToAccount();
    return isLoaded;
}
