/*
 * Turns a quote symbol and a clicked field into an order that a form can show. FindTradedSymbol
 * settles whether the symbol can be traded and under which ids, the field table gives the command,
 * GetFieldPrice the price, and BuildOrder joins them with the trade settings. KeepTermsOf can then
 * carry over terms from an order already begun. The functions keep no state of their own between
 * calls.
 */
#include "trade/frame/QuoteOrders.h"

#include "app/OrderEntryInterface.h"
#include "modules/quotes/Directory.h"
#include "modules/records/StockKey.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OddShares.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/PriceGrid.h"
#include "trade/frame/ActReportConfig.h"
#include "trade/frame/TradeCodeMaps.h"
#include "ui/trade/bars/OrderDraft.h"

namespace {

using namespace OrderCommand;

struct FieldRange {
    int first, last;
    UINT command;
};

// Both ends of a range are included, and the first match wins, so a new range must not overlap
// another. Field 30 lies in 27 to 31 and gives Sell; field 12 lies in none.
constexpr FieldRange orderFields[] = {
    {6, 9, Buy},  // a click on the reference, open, high or low price (fields 6 to 9) prepares an order to buy
    {10, 11, KeepSide},
    {17, 21, Buy},
    {27, 31, Sell},
    {44, 44, KeepSide},
    {48, 49, Buy},
    {50, 50, Sell},
    {82, 85, KeepSide},
    {143, 143, KeepSide},
    {170, 171, KeepSide},
    {226, 226, BuyOddShares},
    {227, 227, SellOddShares},
    {228, 228, BuyOddShares},
    {827, 831, BuyOddShares},
    {837, 841, SellOddShares},
    {848, 848, BuyOddShares},
    {850, 854, BuyOddShares},
    {866, 866, BuyOddShares},
    {1001, 1001, KeepSide},
    {1003, 1003, KeepSide},
};

const FieldRange* FindField(int field)
{
    const auto found = std::ranges::find_if(
        orderFields, [&](const FieldRange& range) { return field >= range.first && field <= range.last; });
    return found != std::end(orderFields) ? found : nullptr;
}

bool HasTradeCode(cstr id)
{
    return !NyDGetTradeID(id).empty();
}

int TradeTypeOf(int dealType, UINT command, int odd)
{
    if (dealType != NyT_DEAL::Securities || command == BuyLots || command == SellLots)
        return COrderUtil::TradeTypeOf(dealType);
    // An `odd` of -1 leaves the choice to the command, 1 forces an odd lot, and other values rule
    // it out: Buy with 1 becomes OddInSession, BuyOddShares with 0 becomes None.
    const bool isOdd = odd == -1 ? command == BuyOddShares || command == SellOddShares : odd == 1;
    return isOdd ? NyT_TT::OddInSession : NyT_TT::None;
}

}  // namespace

std::optional<TradedSymbol> FindTradedSymbol(cstr tsid, const CStockAttr& symbol)
{
    TradedSymbol traded{symbol.GetReadID().empty() ? symbol.GetID() : COrderUtil::FindMonth(symbol.GetID()),
                        {},
                        SymbolTypeToDealType(symbol.GetSymbolType(), symbol.GetSubType())};
    if (traded.dealType == NyT_DEAL::NotTradable || !CanTradeSymbol(tsid, traded.id)
        || !DealMgr()->IsSupportedTradeSymbolType(tsid, symbol.GetSymbolType()))
        return std::nullopt;
    // The combination must be split before the codes are looked up, because the split fills in
    // secondId. It gets a copy of the id, as traded.id also receives the first leg. Both legs need
    // a trade code.
    const bool isTraded = traded.dealType == NyT_DEAL::FuturesCombination
                              ? COrderUtil::FutureMID2TwoID(CString(traded.id), traded.id, traded.secondId)
                                    && HasTradeCode(traded.id) && HasTradeCode(traded.secondId)
                              : HasTradeCode(traded.id);
    return isTraded ? std::optional(traded) : std::nullopt;
}

bool CanTradeSymbol(cstr tsid, cstr id)
{
    return id.Contains(".")
           && std::ranges::count(DealMgr()->GetConfigObject(tsid).markets, COrderUtil::MarketCodeOf(id)) > 0;
}

bool IsOrderQuoteField(int field)
{
    return FindField(field) != nullptr;
}

// A field outside the table also gives KeepSide, so only IsOrderQuoteField tells whether a click
// on it concerns orders.
UINT QuoteFieldToCommand(int field)
{
    return FindField(field) ? FindField(field)->command : KeepSide;
}

double GetFieldPrice(const CStockKey& symbol, int field)
{
    if (const double theory = field == Field::TheoreticalPrice ? symbol.GetDoubleField(field) : 0; theory > 0)
        return NearestOnGrid(symbol, theory);
    // Tries the clicked field, then the last price, then the reference price. A zero counts as
    // missing except for a spread, whose price can really be zero. MARKET_PRICE is returned
    // unconverted so that BuildOrder can recognise it.
    for (const int candidate : {field, int{Field::Last}, int{Field::Reference}}) {
        const int value = CStockAttr::IsScaledByDecimals(candidate) ? symbol.GetField(candidate) : NO_VALUE;
        if (value != NO_VALUE && (value != 0 || symbol.IsSpread()))
            return value == MARKET_PRICE ? MARKET_PRICE : symbol.PriceToDouble(value);
    }
    return 0;
}

char SideOfCommand(UINT command)
{
    if (command == Buy || command == BuyLots || command == BuyOddShares)
        return NyT_BS::Buy;
    return command == Sell || command == SellLots || command == SellOddShares ? NyT_BS::Sell : NyT_BS::None;
}

COrder BuildOrder(cstr tsid, const TradedSymbol& symbol, UINT command, char side, double price, int odd)
{
    // MARKET_PRICE is a marker and must not reach the order as a number, so the order gets price 0
    // and the type Market.
    const bool isMarket = price == MARKET_PRICE;
    COrder order{.dealType = symbol.dealType,
                 .tradeType = TradeTypeOf(symbol.dealType, command, odd),
                 .bs = side,
                 .orderType = COrderUtil::GetTradeSetOT(symbol.dealType),
                 .priceType = isMarket ? NyT_PT::Market : NyT_PT::Limit,
                 .price = isMarket ? 0 : price,
                 .prodId = symbol.id,
                 .prodId2 = symbol.secondId,
                 .serviceId = tsid};
    if (isMarket && COrderUtil::AccountKindOf(symbol.dealType) == AccountKind::Futures)
        order.cond = NyT_COND::ImmediateOrCancel;
    // Without settings or a default offset, the order keeps the offset it was constructed with.
    if (const CTradePriceSetting* settings = DealMgr()->GetTradeSetting())
        order.offset = settings->safety.GetDefaultOffset().value_or(order.offset);
    if (const CActReportConfig* config = GetActReportConfig(tsid))
        config->ResolveExchange(order, symbol.dealType == NyT_DEAL::SubBrokerage);
    return order;
}

void KeepTermsOf(const COrder& begun, COrder& order)
{
    const SharedAttr symbol = NyDGetBaseAttr(order.prodId);
    // This has to come before the comparison below, which rejects orders that differ in lot type.
    // The adopted type stays even if a later check returns early.
    if (order.tradeType == NyT_TT::None && begun.IsOddLot() && symbol && TradesOddShares(*symbol))
        order.tradeType = begun.tradeType;
    if (!EqualsNoCase(begun.prodId, order.prodId) || !EqualsNoCase(begun.prodId2, order.prodId2)
        || begun.dealType != order.dealType || begun.IsOddLot() != order.IsOddLot())
        return;
    // Two opposite sides end the carry-over, while a side that is still None conflicts with
    // neither.
    if (begun.bs != NyT_BS::None && order.bs != NyT_BS::None && begun.bs != order.bs)
        return;
    if (begun.vol > 0) {
        order.vol = begun.vol;
        order.emergingType = begun.emergingType;
    }
    order.orderType = begun.orderType;
    order.offset = begun.offset;
    // The condition belongs to the price type. If a limit order was begun and the new one is a
    // market order for futures, the ImmediateOrCancel from BuildOrder stays.
    if (order.IsMarket() == begun.IsMarket())
        order.cond = begun.cond;
}
