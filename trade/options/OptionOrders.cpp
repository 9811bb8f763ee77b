/*
 * Turns contracts and a column or kind of spread into orders that are ready for the order form. An
 * arbitrage becomes three separate market orders, sized by the contracts' multipliers, while a
 * spread becomes one combination order with two legs and a limit on the premium. Nothing is sent
 * from here.
 */
#include "trade/options/OptionOrders.h"

#include "modules/records/StockKey.h"
#include "modules/trade/logic/OrderUtil.h"

namespace {

constexpr std::size_t MULTIPLIER_COLUMN = 2;

// Returns 0 if the multiplier is unknown, which the caller takes as a reason to make no orders.
int MultiplierOf(const CStockKey& contract)
{
    const TextRow* row = CStockKey::GetInfoStringArray(InfoTable::Multipliers, contract.GetBaseAttr().productCode);
    return row && row->size() > MULTIPLIER_COLUMN ? ToInt((*row)[MULTIPLIER_COLUMN]) : 0;
}

COrder FillOrder(const CStockKey& contract, char side, int quantity)
{
    COrder order;
    // The deal type comes first, since the trade type and the converted symbol depend on it.
    order.dealType = contract.GetSymbolType() == SymbolType::Option ? NyT_DEAL::Options : NyT_DEAL::Futures;
    order.tradeType = COrderUtil::TradeTypeOf(order.dealType);
    const COrderUtil::Product product = COrderUtil::ConvertSymbol(contract.GetID(), order.dealType);
    order.prodId = product.id;
    order.prodName = product.name;
    order.bs = side;
    order.vol = quantity;
    order.priceType = NyT_PT::Market;
    order.offset = NyT_OFFSET::Open;
    order.cond = NyT_COND::ImmediateOrCancel;
    return order;
}

}  // namespace

std::vector<COrder> BuildArbitrageOrders(int field, const CStockKey& call, const CStockKey& put,
                                         const CStockKey& futures)
{
    const int multiplier = MultiplierOf(put);
    // With multipliers of 200 for the futures and 50 for the options, four calls and four puts
    // balance one futures contract. A smaller futures multiplier gives 0 and thus no orders.
    const int ratio = multiplier > 0 ? MultiplierOf(futures) / multiplier : 0;
    if (ratio < 1 || !CalcArbitrageCell(field, 0, GetBidAsk(&call), GetBidAsk(&put), GetBidAsk(&futures)))
        return {};
    // Buying the call and selling the put acts like buying futures, so the futures contract is
    // sold against them. The short arbitrage reverses all three.
    const char callSide = field == OptionField::LongArbitrage ? NyT_BS::Buy : NyT_BS::Sell;
    const char otherSide = COrderUtil::Opposite(callSide);
    return {FillOrder(call, callSide, ratio), FillOrder(put, otherSide, ratio), FillOrder(futures, otherSide, 1)};
}

// Makes an order for a vertical spread. Its price is the second leg's price minus the first's. The more expensive leg
// comes second, so that this is the premium and above 0.
COrder BuildSpreadOrder(SpreadKind kind, const CStockKey& lower, const CStockKey& upper, double openingPrice)
{
    // A call is worth more at the lower strike, a put at the upper one.
    const bool isLowerDearer = SideOf(kind) == OptionSide::Call;
    const CStockKey& first = isLowerDearer ? upper : lower;
    const CStockKey& second = isLowerDearer ? lower : upper;
    // A bull call buys the lower strike and a bear put the upper one, in both cases the dearer
    // leg. The other two kinds sell it.
    const bool buysSecond = isLowerDearer == IsBull(kind);

    COrder order;
    order.dealType = NyT_DEAL::OptionCombination;
    order.tradeType = NyT_TT::OptionCombination;
    order.prodId = first.GetID();
    order.prodName = first.GetName();
    order.prodId2 = second.GetID();
    order.prodName2 = second.GetName();
    order.bs2 = buysSecond ? NyT_BS::Buy : NyT_BS::Sell;
    order.bs = COrderUtil::Opposite(order.bs2);
    // When the second leg is bought, the opening price is negative: -30 becomes a premium of 30.
    order.price = first.PriceToDouble(first.PriceFromDouble(buysSecond ? -openingPrice : openingPrice));
    order.cond = NyT_COND::ImmediateOrCancel;  // the exchange accepts combinations only as immediate orders
    return order;
}
