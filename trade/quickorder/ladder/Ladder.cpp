/*
 * Turns a quote and the user's orders into the text and colours of a ladder's rows. The setters
 * keep the state: SetSymbol clears it, SetQuote moves the price rows, and SetOrders sums orders by
 * ladder price. Compose then builds a page from that state without changing it, picking a row for
 * each place and filling both sides around the price column. The last place holds totals.
 * Scrolling, centring and the key prices work on row numbers, so they depend on the rows that
 * CLadderPrices has built.
 */
#include "trade/quickorder/ladder/Ladder.h"

#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "ui/style/ColorSet.h"

using namespace LadderColumn;

namespace {

constexpr UINT IDS_MARKET_PRICE = 64900;  // 市價
constexpr UINT IDS_HALTED = 22614;        // 暫停

constexpr char sides[] = {NyT_BS::Buy, NyT_BS::Sell};
// With market rows, 7 places hold two pinned rows at the top, two at the bottom and the totals,
// which leaves two that move with the price.
constexpr int fewestRowsToPin = 7;

int ColumnOf(Role role, char side)
{
    // The columns mirror each other around Price, and the values of Role are distances from it.
    // Touch orders have distance 4: column 5 - 4 = 1 for buys, 5 + 4 = 9 for sells. Reordering
    // either enum breaks this and RoleOf.
    return Price + (side == NyT_BS::Buy ? -1 : 1) * static_cast<int>(role);
}

CString TextUnlessZero(int volume)
{
    return volume > 0 ? std::to_string(volume) : "";
}

// Returns the volume at `price`; nullopt: the volume of all levels together.
int VolumeOf(const BookSide& levels, std::optional<int> price)
{
    int sum = 0;
    for (const BookLevel& level : levels)
        sum += level.volume > 0 && (!price || level.price == *price) ? level.volume : 0;
    return sum;
}

}  // namespace

Role LadderColumn::RoleOf(int column)
{
    return Role{std::abs(column - Price)};
}

char LadderColumn::SideOf(int column)
{
    // Price itself belongs to no side but yields Sell here, so callers have to rule it out first.
    return column < Price ? NyT_BS::Buy : NyT_BS::Sell;
}

bool LadderColumn::IsButton(int column)
{
    return RoleOf(column) == Role::CancelOrders || RoleOf(column) == Role::CancelTouchOrders;
}

bool LadderColumn::IsShown(int column, const CQTModeData4& settings)
{
    // The comparison relies on TouchOrders and CancelTouchOrders being the last roles.
    return !(IsButton(column) && settings.rBtnDel) && (RoleOf(column) < Role::TouchOrders || settings.mitEnable);
}

int GetLadderPrice(const COrder& order, const CStockAttr& symbol)
{
    // Without rows for market orders, such an order is shown at a price like the others: its own
    // if positive, otherwise the expected one.
    if (order.IsMarket() && HasMarketOrders())
        return MARKET_PRICE;
    return symbol.PriceFromDouble(order.price > 0 ? order.price : COrderUtil::GetExpectedPrice(order));
}

bool HasMarketOrders()
{
    return !DealMgr()->IsTradeSimType(CDealMgr::SimQuestion::IsSimulated);
}

// Keeps a reference: the settings must outlive the ladder, and a change to them takes effect at
// the next Compose.
CLadder::CLadder(const CQTModeData4& settings)
    : m_settings(settings)
{
}

void CLadder::SetSymbol(const CStockAttr& symbol, int volumeUnit)
{
    m_symbol = symbol;
    // At least 1, since ComposeSide divides by it.
    m_volumeUnit = std::max(volumeUnit, 1);
    m_quote = {};
    m_prices = {};
    m_topRow = m_betterTicks = 0;
    m_isAimedAt = false;
    SetOrders({}, {});
}

void CLadder::SetQuote(const Quote& quote)
{
    m_quote = quote;
    // Decided before Follow, because MayStayFor compares the new price with the rows that are on
    // the screen now.
    const bool recentres = m_settings.fiveCenter && !MayStayFor(quote);
    // Follow stands first so that it runs in both cases; with the operands swapped, `recentres`
    // would skip the update of the rows.
    if (m_prices.Follow(m_symbol, quote, HasMarketOrders(), recentres) || recentres)
        CenterLastPrice();
}

void CLadder::SetOrders(std::span<const COrder> orders, std::span<const COrder> touchOrders)
{
    m_buys.clear();
    m_sells.clear();
    for (const COrder& order : orders) {
        if (order.stateClass == StateClass::Failed)
            continue;
        // Orders at the same ladder price share one entry. An order for 5 with 2 cancelled and 1
        // filled adds 3 to the volume and 1 to the matched part.
        CQTPriceOrder& sum = (order.bs == NyT_BS::Buy ? m_buys : m_sells)[GetLadderPrice(order, m_symbol)];
        sum.volume += order.vol - order.cancelVol;
        sum.matched += order.matchVol;
    }
    // Touch orders are placed by the price that triggers them, not by the price at which they will
    // be sent.
    for (const COrder& order : touchOrders)
        (order.bs == NyT_BS::Buy ? m_buys : m_sells)[m_symbol.PriceFromDouble(order.userPrice)].touchVolume +=
            order.vol;
}

void CLadder::SetPageRows(int rows)
{
    m_pageRows = std::max(rows, 1);
    // A new page size changes how far one can scroll, so the top row is worked out again in either
    // mode.
    m_settings.fiveCenter ? CenterLastPrice() : SetTopRow(m_topRow);
}

void CLadder::SetTopRow(int row)
{
    // The outer max matters when there are fewer rows than places and the difference is negative.
    // Scrolled to the very end, the priceless last row falls on the place of the totals.
    m_topRow = std::max(0, std::min(row, m_prices.GetCount() - m_pageRows));
}

void CLadder::CenterLastPrice()
{
    // Of 9 places, (9 - 2) / 2 = 3 lie above the last price, so it stands in the fourth.
    SetTopRow(m_prices.GetCentreRow() - (m_pageRows - 2) / 2);
}

void CLadder::KeepStill(bool isAimedAt)
{
    // Acts when the user stops aiming, not at repeated calls with false. This catches up on the
    // centring that was held back.
    if (std::exchange(m_isAimedAt, isAimedAt) && !isAimedAt && m_settings.fiveCenter)
        CenterLastPrice();
}

void CLadder::ImproveKeyPrices(int ticks)
{
    const int centre = m_prices.GetCentreRow();
    // The bound is the longer way to an end of the prices, so that presses beyond it don't pile up
    // and have to be undone. With 20 rows above the centre and 100 below, it is 100; GetKeyRow
    // stops the shorter side. The 0 keeps the bounds of clamp in order when there are no prices.
    const int farthest = std::max({centre - m_prices.GetTopPriceRow(), m_prices.GetBottomPriceRow() - centre, 0});
    m_betterTicks = std::clamp(m_betterTicks + ticks, -farthest, farthest);
}

int CLadder::GetKeyPrice(char side, int lastPrice) const
{
    const int row = m_prices.FindRow(lastPrice);
    // FindRow returns a nearby row for a price that isn't in the ladder. The comparison turns that
    // into 0, so that no key orders at a price derived from the wrong row.
    return m_prices[row] == lastPrice ? m_prices[GetKeyRow(side, row)] : 0;
}

std::vector<CQuickTradeRec3> CLadder::Compose() const
{
    std::vector<CQuickTradeRec3> records;
    if (!m_symbol.IsKnown())
        return records;
    records.reserve(m_pageRows);
    for (int place = 0; place < m_pageRows - 1; ++place)
        records.push_back(ComposeRow(GetRowAt(place)));
    records.push_back(ComposeTotals());
    return records;
}

// True while the user aims at the ladder, and the last price is still in the middle third of the rows. Then the rows
// don't move.
bool CLadder::MayStayFor(const Quote& quote) const
{
    // With 9 rows the margin is 3, so the last price may wander over places 3 to 5.
    const int place = m_prices.FindRow(quote.last) - m_topRow, margin = m_pageRows / 3;
    return m_isAimedAt && place >= margin && place < m_pageRows - margin;
}

// Returns the row to show at a place on the screen. While the ladder follows the market, its first and last places
// always show the limit prices and the rows for market orders.
int CLadder::GetRowAt(int place) const
{
    // Example with market rows and 9 places: pinned is 2, so places 0 and 1 show rows 0 and 1.
    // Places 6 and 7 are 3 and 2 from the end and show the lowest price and the lower market row.
    // The totals take place 8.
    const int pinned = m_prices.GetTopPriceRow() + 1, fromEnd = m_pageRows - place;
    if (!m_settings.fiveCenter || m_pageRows < fewestRowsToPin || m_prices.GetCount() <= m_pageRows)
        return m_topRow + place;
    return place < pinned ? place : fromEnd <= pinned + 1 ? m_prices.GetCount() - fromEnd : m_topRow + place;
}

int CLadder::GetKeyRow(char side, int centreRow) const
{
    // Rows count downwards, so a better buy price means a smaller row number. Not std::clamp:
    // without prices the bottom row is -1 and lies above the top row 0, which clamp doesn't allow.
    const int row = centreRow + (side == NyT_BS::Buy ? -m_betterTicks : m_betterTicks);
    return std::max(m_prices.GetTopPriceRow(), std::min(row, m_prices.GetBottomPriceRow()));
}

// Fills the cells of a row. There are two rows for market orders: the upper one is for buying, the lower one for
// selling.
CQuickTradeRec3 CLadder::ComposeRow(int row) const
{
    CQuickTradeRec3 record{m_prices[row]};
    record.cells[Price] = ComposePrice(row);
    for (const char side : sides) {
        const bool isBuy = side == NyT_BS::Buy;
        // Both market rows have the same price, so the row number tells them apart: row 0 takes
        // the buys, the lower one the sells. A row with price 0 has neither.
        const bool isOfSide = record.price == MARKET_PRICE ? isBuy == (row == 0) : record.price != 0;
        const Orders& orders = isBuy ? m_buys : m_sells;
        const auto own = orders.find(record.price);
        ComposeSide(record, side, isOfSide && own != orders.end() ? own->second : CQTPriceOrder(),
                    isOfSide ? VolumeOf(isBuy ? m_quote.bids : m_quote.asks, record.price) : 0);
    }
    return record;
}

CQuickTradeRec3 CLadder::ComposeTotals() const
{
    CQuickTradeRec3 record;
    for (const char side : sides) {
        const bool isBuy = side == NyT_BS::Buy;
        CQTPriceOrder total;
        for (const auto& [price, own] : isBuy ? m_buys : m_sells)
            total = {total.volume + own.volume, total.matched + own.matched, total.touchVolume + own.touchVolume};
        // Once everything ordered is filled, the total of orders is left blank; with 3 ordered and
        // 1 filled it reads 3(1).
        if (total.matched >= total.volume)
            total.volume = 0;
        ComposeSide(record, side, total, VolumeOf(isBuy ? m_quote.bids : m_quote.asks, std::nullopt));

        for (const Role role : {Role::Orders, Role::CancelOrders, Role::TouchOrders, Role::CancelTouchOrders}) {
            LadderCell& cell = record.cells[ColumnOf(role, side)];
            // Builds the cell anew from its text, which also drops the mark that ComposeSide gave
            // to the cancel buttons.
            cell = {cell.text, m_settings.GetItemColor(isBuy ? LadderColor::OwnBuysTotal : LadderColor::OwnSellsTotal)};
        }
        record.cells[ColumnOf(Role::Market, side)].ink =
            m_settings.GetItemColor(isBuy ? LadderColor::BidsTotal : LadderColor::AsksTotal);
    }
    record.cells[Price] = {m_quote.state == TradingState::Halted ? LoadString(IDS_HALTED)
                                                                 : m_symbol.FormatField(Field::Time, m_quote.time),
                           m_settings.GetItemColor(LadderColor::Time)};
    return record;
}

void CLadder::ComposeSide(CQuickTradeRec3& record, char side, const CQTPriceOrder& own, int marketVolume) const
{
    const bool isBuy = side == NyT_BS::Buy;
    const LadderInk ink = m_settings.GetItemColor(isBuy ? LadderColor::OwnBuys : LadderColor::OwnSells);
    const auto cell = [&](Role role) -> LadderCell& { return record.cells[ColumnOf(role, side)]; };
    cell(Role::Market) = {TextUnlessZero(marketVolume),
                          m_settings.GetItemColor(isBuy ? LadderColor::Bids : LadderColor::Asks)};
    // Division rounds down to whole units: with a unit of 1000, 3500 ordered and 1200 filled read
    // 3(1).
    cell(Role::Orders) = {
        own.volume > 0 ? fmt::format("{}({})", own.volume / m_volumeUnit, own.matched / m_volumeUnit) : "", ink};
    // Marked while a part is still unfilled, which is what a cancel could take back.
    cell(Role::CancelOrders) = {{}, ink, own.matched < own.volume};
    cell(Role::TouchOrders) = {TextUnlessZero(own.touchVolume / m_volumeUnit), ink};
    cell(Role::CancelTouchOrders) = {{}, ink, own.touchVolume > 0};
}

LadderCell CLadder::ComposePrice(int row) const
{
    const int price = m_prices[row];
    if (!CLadderPrices::IsPrice(price))
        return {price == MARKET_PRICE ? LoadString(IDS_MARKET_PRICE) : "", m_settings.GetItemColor(LadderColor::Price)};

    LadderCell cell{m_symbol.GetPriceString(price), m_settings.GetItemColor(GetPriceColor(row)),
                    m_settings.fiveCenter && price == m_quote.LastOrReference()};
    // The ends of the price range take their own ink, which replaces the colour chosen by
    // GetPriceColor.
    if (const bool isTop = row == m_prices.GetTopPriceRow(); isTop || row == m_prices.GetBottomPriceRow())
        cell.ink = {CColorSet::OfTrend(isTop, GetTheme().limitUp, GetTheme().limitDown), GetTheme().limitInk};
    return cell;
}

LadderColor CLadder::GetPriceColor(int row) const
{
    const int centre = m_prices.GetCentreRow();
    // Without improved ticks both keys point at the centre row. Neither key colour is used then,
    // and the row can show on which side the last trade took place.
    const bool buysHere = row == GetKeyRow(NyT_BS::Buy, centre), sellsHere = row == GetKeyRow(NyT_BS::Sell, centre);
    if (m_settings.keyEnable && buysHere != sellsHere)
        return buysHere ? LadderColor::KeyBuyPrice : LadderColor::KeySellPrice;
    if (m_prices[row] != m_quote.LastOrReference() || m_quote.side == TradeSide::Neither)
        return LadderColor::Price;
    return m_quote.side == TradeSide::AtBid ? LadderColor::TradedAtBid : LadderColor::TradedAtAsk;
}
