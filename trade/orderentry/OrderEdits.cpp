/*
 * Keeps the terms of an order consistent while single terms are edited. Each setter writes its
 * term into the order it is given and then adjusts what depends on it: quantity, order type, price
 * type, price or condition. SetPrice and SetToMarket go through SetPriceType, which overwrites the
 * price and fits the condition, so whatever they set themselves has to come after that call. The
 * list functions name the choices that suit the order as it stands, and FindProblem judges the
 * result without changing it.
 */
#include "trade/orderentry/OrderEdits.h"

#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "platform/resources/Resources.h"
#include "ui/trade/OrderCells.h"
#include "ui/trade/OrderQuote.h"

namespace {

constexpr UINT IDS_TRADING_PAUSE = 37021;  // 暫停交易時間
constexpr UINT IDS_NO_PRICE = 37452;       // 請填入價格
constexpr UINT IDS_NO_SIDE = 37453;        // 請填入買賣別
constexpr UINT IDS_NO_QUANTITY = 37460;    // 請填入委託數量
constexpr UINT IDS_BAD_QUANTITY = 59590;   // 委託數量輸入錯誤

constexpr double typedForMarket = 999'999'999;
constexpr int agencyCreditSystem = 2;

bool IsDerivative(const COrder& order)
{
    return COrderUtil::AccountKindOf(order.dealType) == AccountKind::Futures;
}

bool IsWholeLotOfStock(const COrder& order)
{
    return order.dealType == NyT_DEAL::Securities && order.GetTradeType() == NyT_TT::WholeLots;
}

bool IsSimulated()
{
    return DealMgr()->IsTradeSimType(CDealMgr::SimQuestion::IsSimulated);
}

AccInfo AccountOf(const COrder& order)
{
    AccInfo account;
    CDealMgr::BuildRequestAccInfo(DealMgr()->GetTSObject(), account, order.accountId, {},
                                  COrderUtil::AccountKindOf(order.dealType));
    return account;
}

void ChangeUnit(COrder& order, const std::function<void()>& change)
{
    // The unit and the displayed number must be read before the change. For example, 3000 shares
    // in units of 1000 are shown as 3; if the unit becomes 1, the order is for 3 shares. The other
    // way round, 3 shares would become 3000, so the quantity is set to 0. It is also cleared if
    // the number exceeds the new maximum.
    const int unit = OrderEdits::GetShownUnit(order), shown = order.vol / unit;
    change();
    const bool mayKeep = OrderEdits::GetShownUnit(order) <= unit && shown <= OrderEdits::GetMostShown(order);
    order.vol = mayKeep ? shown * OrderEdits::GetShownUnit(order) : 0;
}

// The day's limit price at which an order of this side is filled at once, like a market order.
int LimitTypeOf(char side)
{
    return side == NyT_BS::Buy ? NyT_PT::LimitUp : NyT_PT::LimitDown;
}

// Fits an order's condition to its price type. A market order for futures or options can't stay in the order book, so
// it becomes immediate; with a limit price it may stay again.
void FitCondition(COrder& order, bool wasMarket, ViewEdition edition)
{
    if (!IsDerivative(order))
        return;
    const TradeBarSetting broker = DealMgr()->GetTradeBarSetting({}, NyT_DEAL::FuturesCombination);
    // Whether a condition returns to RestOfDay when a market order gets a limit price: FillOrKill
    // does so only in the second edition and if the broker wants it, ImmediateOrCancel in the
    // first edition always and in the second if the broker wants it.
    const bool resets = order.cond == NyT_COND::FillOrKill ? edition == ViewEdition::Second && broker.limitResetsFok
                                                           : edition == ViewEdition::First || broker.limitResetsIoc;
    if (order.IsMarket() && order.cond == NyT_COND::RestOfDay)
        order.cond = NyT_COND::ImmediateOrCancel;
    else if (wasMarket && !order.IsMarket() && resets)
        order.cond = NyT_COND::RestOfDay;
}

}  // namespace

namespace OrderEdits {

int GetShownUnit(const COrder& order)
{
    return order.dealType == NyT_DEAL::SubBrokerage ? 1 : order.GetVolUnit();
}

int GetMostShown(const COrder& order)
{
    // The maximum counts volume units, not displayed ones. A foreign stock with a maximum of 10
    // and a unit of 100 may show up to 1000, since its shares are displayed singly.
    return order.GetMaxVol() * order.GetVolUnit() / GetShownUnit(order);
}

void SetShownVolume(COrder& order, double shown)
{
    // The range is tested before the cast, so that a huge typed number can't overflow the int. A
    // fraction is cut off: 2.7 becomes 2.
    order.vol = shown > 0 && shown <= GetMostShown(order) ? static_cast<int>(shown) * GetShownUnit(order) : 0;
}

void SetTradeType(COrder& order, int tradeType)
{
    ChangeUnit(order, [&] { order.tradeType = tradeType; });
    if (order.IsOddLot() || (order.orderType == NyT_OT::SellFirst && !CanSellFirst(order)))
        order.orderType = NyT_OT::Cash;
    if (!IsWholeLotOfStock(order))
        order.cond = NyT_COND::RestOfDay;
    if (!HasPriceOfItsOwn(order) || (order.IsOddLot() && order.IsMarket()))
        order.priceType = NyT_PT::Limit;
    // Needs the price type settled above. A limit price that is already there is kept; a 0, left
    // by a type that names no price, is replaced.
    if (order.priceType != NyT_PT::Limit || !HasPriceOfItsOwn(order))
        order.price = 0;
    else if (order.price == 0)
        order.price = GetFitPrice(order);
}

void SetUnitKind(COrder& order, bool isOddShares)
{
    ChangeUnit(order, [&] { order.emergingType = isOddShares; });
}

void SetSide(COrder& order, char side)
{
    // Must be worked out before the side changes. A buy order that SetToMarket put at limit-up
    // goes to limit-down when it becomes a sell order; a limit-up chosen through SetPriceType
    // stays, because that clears the flag.
    const bool follows = order.limitFollowsSide && order.priceType == LimitTypeOf(order.bs);
    if (!order.HasTwoLegs() || order.bs2 == NyT_BS::None) {
        order.bs = side;
    } else if (side != order.bs2) {
        // The second leg carries the side of the whole order. With legs buy and sell the order
        // counts as a sell; choosing buy makes them sell and buy.
        order.bs = COrderUtil::Opposite(order.bs);
        order.bs2 = order.combinationSide = side;
    }
    if (follows)
        order.priceType = LimitTypeOf(order.bs);
    if (order.orderType == NyT_OT::SellFirst && !CanSellFirst(order))
        order.orderType = NyT_OT::Cash;
}

void SetOrderType(COrder& order, int orderType)
{
    order.orderType = orderType;
    if (order.dealType == NyT_DEAL::SubBrokerage) {
        order.priceType = HasPriceOfItsOwn(order) ? NyT_PT::Limit : NyT_PT::Market;
        order.price = HasPriceOfItsOwn(order) ? FindMarketPrice(order, NyT_BS::None).value_or(0) : 0;
    }
}

void SetPrice(COrder& order, double price, ViewEdition edition)
{
    if (price == typedForMarket && edition == ViewEdition::Second && IsWholeLotOfStock(order))
        return SetPriceType(order, NyT_PT::Market, edition);
    // SetPriceType may reset the condition. It is put back if a press ended the entry, so that the
    // order keeps the condition the user saw when pressing.
    const char shownCondition = order.cond;
    // A long-lived order stays long-lived when its price is edited.
    if (order.priceType != NyT_PT::LongLivedLimit)
        SetPriceType(order, NyT_PT::Limit, edition);
    if (IsEntryEndedByPress())
        order.cond = shownCondition;
    order.price = price;
}

void SetPriceType(COrder& order, int priceType, ViewEdition edition)
{
    const bool wasMarket = order.IsMarket();
    order.priceType = priceType;
    // SetToMarket sets this again after its call, so only a limit price chosen there follows the
    // side.
    order.limitFollowsSide = false;
    order.price = priceType == NyT_PT::Limit ? GetFitPrice(order) : 0;
    FitCondition(order, wasMarket, edition);
}

void SetToMarket(COrder& order, ViewEdition edition)
{
    const bool hasMarketOrders =
        IsDerivative(order) || (edition == ViewEdition::Second && IsWholeLotOfStock(order) && !IsSimulated());
    if (hasMarketOrders) {
        SetPriceType(order, NyT_PT::Market, edition);
    } else if (HasPriceOfItsOwn(order) && order.bs != NyT_BS::None) {
        SetPriceType(order, LimitTypeOf(order.bs), edition);
        order.limitFollowsSide = true;
    }
}

void SetLongLived(COrder& order, bool isLongLived)
{
    // Sets the type directly, because SetPriceType would replace the price the user entered.
    if (!order.IsMarket())
        order.priceType = isLongLived ? NyT_PT::LongLivedLimit : NyT_PT::Limit;
}

void FitToSimulation(COrder& order)
{
    if (order.dealType != NyT_DEAL::Securities || !IsSimulated())
        return;
    order.cond = NyT_COND::RestOfDay;
    if (order.IsMarket()) {
        order.priceType = NyT_PT::Limit;
        order.price = FindMarketPrice(order, NyT_BS::None).value_or(0);
    }
}

double GetFitPrice(const COrder& order)
{
    return FindMarketPrice(order, order.GetNetSide()).value_or(0);
}

bool CanSellFirst(const COrder& order)
{
    // The order's own terms are tested first, so the account is built and the product looked up
    // only for a cash sale of whole lots. SellFirst itself is accepted too, or an order that has
    // it would lose it at the next check.
    return IsWholeLotOfStock(order) && order.bs == NyT_BS::Sell
           && (order.orderType == NyT_OT::Cash || order.orderType == NyT_OT::SellFirst)
           && CDealMgr::CanHedge(order.prodId, AccountOf(order)) == CDealMgr::AlsoSellFirst;
}

bool HasPriceOfItsOwn(const COrder& order)
{
    return order.tradeType != NyT_TT::FixedPrice && order.orderType != OverseasOrderType::Auction;
}

std::vector<int> GetOrderTypes(const COrder& order, ViewEdition edition)
{
    using namespace NyT_OT;
    if (order.dealType == NyT_DEAL::SubBrokerage)
        return {OverseasOrderType::Limit, OverseasOrderType::Auction};
    if (order.IsOddLot() || (edition == ViewEdition::First && !AccountOf(order).hasCredit))
        return {Cash};
    if (DealMgr()->GetCreditType() == agencyCreditSystem)
        return {Cash, AgencyMargin, AgencyShort, OwnMargin, OwnShort};
    return {Cash, Margin, Short};
}

std::vector<int> GetPriceTypes(const COrder& order, ViewEdition edition)
{
    using namespace NyT_PT;
    if (IsDerivative(order))
        return edition == ViewEdition::Second && order.dealType != NyT_DEAL::OptionCombination
                   ? std::vector<int>{Market, MarketWithRange}
                   : std::vector<int>{Market};
    if (order.dealType != NyT_DEAL::Securities)
        return {};
    return order.IsOddLot() || IsSimulated() ? std::vector<int>{LimitUp, Flat, LimitDown}
                                             : std::vector<int>{LimitUp, Flat, LimitDown, Market};
}

std::vector<int> GetConditions(const COrder& order, ViewEdition edition)
{
    using namespace NyT_COND;
    if (order.tradeType == NyT_TT::OptionCombination && edition == ViewEdition::First)
        return {};
    // RestOfDay is left out for market orders because FitCondition would not let them keep it.
    if (order.tradeType == NyT_TT::OptionCombination || (IsDerivative(order) && order.IsMarket()))
        return {ImmediateOrCancel, FillOrKill};
    if (IsDerivative(order) || IsWholeLotOfStock(order))
        return {RestOfDay, ImmediateOrCancel, FillOrKill};
    return {RestOfDay};
}

std::optional<Problem> FindProblem(const COrder& order)
{
    if (COrder dated = order; !DealMgr()->GetOrderTDate(&dated))
        return Problem{"CHECK_STOP", LoadString(IDS_TRADING_PAUSE)};
    const ORDER_CHECK_ERROR error = order.IsValid();
    // A copy with a quantity of one unit shows whether the price is missing as well. An order with
    // neither price nor quantity is thus reported for its price first, even if IsValid names the
    // quantity.
    COrder withQuantity = order;
    withQuantity.vol = order.GetVolUnit();
    if (error == ORDER_VALID)
        return std::nullopt;
    if (error == ORDER_NO_SIDE)
        return Problem{"CHECK_BS", LoadString(IDS_NO_SIDE)};
    if (withQuantity.IsValid() == ORDER_NO_PRICE)
        return Problem{"CHECK_PRICE", LoadString(IDS_NO_PRICE)};
    if (error == ORDER_BAD_QUANTITY || error == ORDER_BROKEN_UNIT)
        return Problem{error == ORDER_BROKEN_UNIT && order.dealType == NyT_DEAL::Emerging ? "CHECK_ZERO" : "CHECK_VOL",
                       LoadString(order.vol == 0 ? IDS_NO_QUANTITY : IDS_BAD_QUANTITY)};
    return Problem{"CHECK_ORDER", COrderUtil::OrderCheckErrorString(error, order.FormatSymbolString())};
}

}  // namespace OrderEdits
