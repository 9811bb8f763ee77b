#include "panes/tick/TickModeData.h"

#include "app/StockMgrUtil.h"
#include "market/StockList.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/utility/TextUtil.h"
#include "panes/tick/SymbolTraits.h"

namespace {

using Data = CTickModeData;

constexpr Range CYCLE_SECS{1, 3600};
constexpr Range ONE_OR_TWO{1, 2};

// Versions of the page file that added a setting
constexpr int VERSION_WITH_INDICATOR = 110;
constexpr int VERSION_WITH_EXTREMES = 117;
constexpr int OLD_BEST_BID_ASK_TYPE = 4;

}  // namespace

const SettingsTable<CTickModeData> CTickModeData::s_settings{
    {"SymbolID", &Data::m_symbolID},
    {"WatchListID", &Data::m_listID},
    {"ShowTitle", &Data::m_showTitle, Required},
    {"ShowGroupInfo", &Data::m_showGroupInfo},
    {"LockSymbol", &Data::m_lockSymbol, Required},
    {"Layout", &Data::m_layout, Required, Range{1, 5}},
    {"Subchart", &Data::m_subchart, Required},
    {"ShowTab", &Data::m_showTab, Required},
    {"TabAlignType", &Data::m_tabAlignType, Optional, ONE_OR_TWO},
    {"Chart", &Data::m_chart, Required, Range{1, 6}},
    {"YScale", &Data::m_yScale, Required, Range{1, 5}},
    {"Percent", &Data::m_percent, Required, Range{1, 100}},
    {"YScaleL", &Data::m_yScaleL, Required},
    {"YScaleU", &Data::m_yScaleU, Required},
    {"YLabel", &Data::m_yLabel, Required, ONE_OR_TWO},
    {"LineColor", &Data::m_lineColor, Required, ONE_OR_TWO},
    {"ShowBenchmark", &Data::m_showBenchmark, Required},
    {"Volume", &Data::m_volume, Required, Range{1, 3}},
    {"VolumeScale", &Data::m_volumeScale, Required, ONE_OR_TWO},
    {"ShowInd", &Data::m_showInd},
    {"Ind", &Data::m_ind, Required},
    {"PVHFreq", &Data::m_pvhFreq, Optional, ONE_OR_TWO},
    {"OddTSSimulate", &Data::m_oddTSSimulate},
    {"BestBuySellQdtType", &Data::m_bestBuySellQdtType, Optional, Range{3, 4}, WriteIfChanged},
    {"PVHZoom", &Data::m_pvhZoom, Optional, Range{0, 6}, WriteIfChanged},
    {"FreqType", &Data::m_freqType, Optional, Range{FREQ_TICK, FREQ_NONE - 1}, WriteIfChanged},
    {"Rotate", &Data::m_rotate, Optional, WriteIfChanged},
    {"CycleTime", &Data::m_cycleTime, Optional, CYCLE_SECS},
    {"LineWidth", &Data::m_lineWidth, Optional, Range{1, 5}},
    {"RotatePaneID", &Data::m_rotatePaneID, Optional, WriteIfChanged},
    {"SelectRotatePaneID", &Data::m_selectRotatePaneID, Optional, WriteIfChanged},
    {"SymbolRotate", &Data::m_symbolRotate, Optional, WriteIfChanged},
    {"SymbolCycleTime", &Data::m_symbolCycleTime, Optional, CYCLE_SECS},
    {"ShowSymbolID", &Data::m_showSymbolID},
    {"TickDerivedGridSortedCol", &Data::m_derivedGridSortedCol, Optional, WriteIfChanged},
    {"TickDerivedGridSortedState", &Data::m_derivedGridSortedState, Optional, WriteIfChanged},
    {"TickCompareGridSortedCol", &Data::m_compareGridSortedCol, Optional, WriteIfChanged},
    {"TickCompareGridSortedState", &Data::m_compareGridSortedState, Optional, WriteIfChanged},
    {"UserSubMode", &Data::m_userSubMode, Optional, WriteIfChanged},
    {"ShowMOPrice", &Data::m_showMOPrice},
    {"ShowAlertPrice", &Data::m_showAlertPrice, Optional, WriteIfChanged},
    {"ShowMaxMinPrice", &Data::m_showMaxMinPrice},
    {"ShowCDP", &Data::m_showCDP, Optional, WriteIfChanged},
    {"ShowAvgLine", &Data::m_showAvgLine, Optional, WriteIfChanged},
    {"ShowPriceDiff", &Data::m_showPriceDiff, Optional, WriteIfChanged},
    {"ShowMaxMinuteVol", &Data::m_showMaxMinuteVol, Optional, WriteIfChanged},
    {"HtmlSetting", &Data::m_htmlSetting, Optional, WriteIfChanged},
    {"SyncTradeBar", &Data::m_syncTradeBar, Optional, WriteIfChanged},
    {"LatestAtTop", &Data::m_latestAtTop, Optional, WriteIfChanged},
    {"BAMarket", &Data::m_baMarket, Optional, Range{1, 4}, WriteIfChanged},
    {"PreMarketSim", &Data::m_preMarketSim, Optional, ONE_OR_TWO, WriteIfChanged},
    {"HTType", &Data::m_htType, Optional, Range{0, 4}, WriteIfChanged},
    {"NoUpDown", &Data::m_noUpDown, Optional, WriteIfChanged},
    {"TSEMarket", &Data::m_tseMarket, Optional, ONE_OR_TWO, WriteIfChanged},
    {"SubMarket", &Data::m_subMarket, Optional, ONE_OR_TWO, WriteIfChanged},
    {"OpenBAMarket", &Data::m_openBAMarket, Optional, ONE_OR_TWO},
    {"OddPriceDif", &Data::m_oddPriceDif},
    {"OddPrice", &Data::m_oddPrice},
    {"ShowTickChartForOdd", &Data::m_showTickChartForOdd},
    {"ShowHighLowPriceForOdd", &Data::m_showHighLowPriceForOdd},
    {"ChartCoordTypeForOdd", &Data::m_chartCoordTypeForOdd},
    {"ShowOddPriceDifForOdd", &Data::m_showOddPriceDifForOdd},
};

const std::vector<int>& CTickModeData::GetActiveRotatePaneIDs() const
{
    return m_selectRotatePaneID.empty() ? m_rotatePaneID : m_selectRotatePaneID;
}

void CTickModeData::ResetChartToPlain()
{
    CTickModeData plain;
    plain.m_font = m_font;
    plain.m_showBenchmark = plain.m_showAvgLine = false;
    *this = plain;
}

void CTickModeData::Validate()
{
    CSymbolModeData::Validate();
    if (m_symbolID.empty() && m_listID.GetType() != ListType::Symbols && GetStockMgr())
        m_symbolID = GetStockMgr()->GetValidSymbolID(GetListID(TRUE));
    // Replaces the ID of an emerging stock, such as "2330.TE", by "2330.TW" if the stock has been listed since the page
    // was saved.
    if (GetStockMgr())
        m_symbolID = GetStockMgr()->GetSymbolListMgr().ReplaceSymbolListExchID(m_symbolID, "TE", "TW");
}

BOOL CTickModeData::LoadAttr(IAttrSet* set, int version)
{
    const BOOL loaded = CSymbolModeData::LoadAttr(set, version);
    if (version < VERSION_WITH_INDICATOR) {
        m_showInd = false;
        m_bestBuySellQdtType = OLD_BEST_BID_ASK_TYPE;
    }
    if (version < VERSION_WITH_EXTREMES)
        m_showMaxMinPrice = true;
    return loaded;
}

// `head` may be a list alone: its first symbol is shown then.
void CTickModeData::SetInitSymbolParam(cstr head)
{
    CListID list;
    if (head.find('|') != CString::npos || !list.FromString(head))
        return CSymbolModeData::SetInitSymbolParam(head);
    SetListID(list);
    if (GetStockMgr())
        SetSymbol(GetStockMgr()->GetValidSymbolID(&list));
}

BOOL CTickModeData::SetSymbol(cstr id, BOOL force, BOOL testOnly)
{
    if (!force && !TypeHas(CStaticKey(id).GetSymbolType(), HasTradingDay))
        return FALSE;
    return CSymbolModeData::SetSymbol(id, force, testOnly);
}

void CTickModeData::ResetUnpinned()
{
    CSymbolModeData::ResetUnpinned();
    if (!m_useUserSymbol)
        ClearSymbol();
    if (!m_userSubMode) {
        m_rotatePaneID.clear();
        m_selectRotatePaneID.clear();
    }
}
