/*
 * Supplies what differs between the two side bars: which deal types they accept, which symbols
 * they start with and which tables they show. The base class calls these overrides when it loads a
 * list or paints, so the tables are calculated afresh from m_positions at each paint. The futures
 * bar also needs the latest price for its profit, while the stock bar writes its list back to the
 * settings.
 */
#include "trade/quickorder/sidebar/QTSideBar4.h"

#include "modules/records/StockAttr.h"
#include "modules/utility/TextUtil.h"
#include "platform/resources/Resources.h"
#include "trade/helpers/KeloHelper.h"
#include "trade/helpers/KeloTradeHelper.h"
#include "trade/quickorder/QuickTradeInterface4.h"
#include "trade/quickorder/settings/QTModeData4.h"
#include "ui/numbers/NumberTexts.h"

namespace {

constexpr UINT IDS_OPEN_POSITION = 59677;                             // 未平倉
constexpr UINT IDS_AVERAGE_PRICE = 59691;                             // 成交均價
constexpr UINT IDS_LONG_AND_SHORT = 59692;                            // 多空同時存在
constexpr UINT IDS_FLOATING_PROFIT = 59693;                           // 浮動損益
constexpr UINT IDS_YESTERDAY = 59698;                                 // 昨餘
constexpr UINT IDS_TODAY = 59699;                                     // 今餘
// The value of the group is added to the base, so the texts must be numbered in the order of
// HoldingGroup: a group with the value 1 uses 37204 and 60039.
constexpr UINT IDS_SHORT_GROUP_BASE = 37203, IDS_GROUP_BASE = 60038;  // by HoldingGroup

constexpr std::size_t mostRecentContracts = 5, mostRecentStocks = 100;

}  // namespace

CQTSideBar4::CQTSideBar4(CQuickTradeInterface4& host, CQTModeData4& settings)
    : CQTBarInterface4(host, settings, mostRecentContracts)
{
}

void CQTSideBar4::ShowPrice(double price)
{
    // The price is stored in any case, but without positions no figure depends on it, so a repaint
    // would change nothing.
    if (std::exchange(m_price, price) != price && !m_positions.empty())
        InvalidateTables();
}

bool CQTSideBar4::IsOwnDealType(int dealType) const
{
    return dealType == NyT_DEAL::Futures || dealType == NyT_DEAL::Options;
}

std::vector<CString> CQTSideBar4::GetFirstSymbols() const
{
    return GetKeloTradeHelper().GetDefaultFuturesSymbols();
}

std::vector<CQTBarInterface4::Table> CQTSideBar4::MakeTables() const
{
    const PositionFigures open = SumPositions(m_positions, m_price);
    // Both stay without a value if there are no positions. The profit also needs a price above 0,
    // as it would otherwise be calculated against a price of 0.
    CString average = NO_VALUE_TEXT, profit = NO_VALUE_TEXT;
    if (!m_positions.empty())
        average =
            open.bought && open.sold ? LoadString(IDS_LONG_AND_SHORT) : GetKeloHelper().FormatPrice(open.averagePrice);
    // Rounds the profit to whole dollars: each price step is worth whole dollars, and fractions come only from the
    // rounded average.
    if (!m_positions.empty() && m_price > 0)
        profit = ConvertNumber(FormatFixed(open.gain * GetKeloHelper().GetSymbolMultiplier(m_symbol), 0));

    Table day = MakeDayTable();
    day.push_back({{LoadString(IDS_OPEN_POSITION)},
                   {std::to_string(open.bought), Cell::Buy},
                   {std::to_string(open.sold), Cell::Sell}});
    return {day, Table{Row{{LoadString(IDS_AVERAGE_PRICE)}, {average, Cell::Value}},
                       Row{{LoadString(IDS_FLOATING_PROFIT)}, {profit, Cell::Value}}}};
}

CQTSideBar4Stk::CQTSideBar4Stk(CQuickTradeInterface4& host, CQTModeData4& settings)
    : CQTBarInterface4(host, settings, mostRecentStocks)
{
}

bool CQTSideBar4Stk::IsOwnDealType(int dealType) const
{
    return dealType == NyT_DEAL::Securities;
}

std::vector<CString> CQTSideBar4Stk::GetFirstSymbols() const
{
    // Without a stored list, the bar starts with the holdings. Once loaded, they are stored like
    // any other list.
    return m_settings.prodList.empty() ? Split(m_host.GetHoldingSymbols(), ',') : m_settings.prodList;
}

void CQTSideBar4Stk::OnSymbolsChanged(const std::vector<CString>& symbols)
{
    // This covers lists loaded by a button as well as symbols added one at a time.
    m_settings.prodList = symbols;
}

std::vector<CQTBarInterface4::Table> CQTSideBar4Stk::MakeTables() const
{
    // Collects three pairs of title and number in a single row. With six cells, DrawRow gives none
    // of them the wider title column.
    Row quantities;
    Table balances{Row{Cell{}, {LoadString(IDS_YESTERDAY)}, {LoadString(IDS_TODAY)}}};
    for (const int group : {HoldingGroup::Custody, HoldingGroup::Margin, HoldingGroup::Short}) {
        const HoldingLots lots = SumHoldings(m_positions, group);
        const Cell yesterday{std::to_string(lots.yesterday), Cell::Value};
        quantities.insert(quantities.end(), {Cell{LoadString(IDS_SHORT_GROUP_BASE + group)}, yesterday});
        balances.push_back(
            {{LoadString(IDS_GROUP_BASE + group)}, yesterday, {std::to_string(lots.today), Cell::Value}});
    }
    return {MakeDayTable(), Table{quantities}, balances};
}
