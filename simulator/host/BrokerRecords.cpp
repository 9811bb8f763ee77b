/*
 * Translates the broker's own types into the flat records of the client protocol: enumerations
 * become ints, prices and money become doubles, and missing values become empty text. The ToRecord
 * overloads build on each other: an account update holds the record of its account, its open
 * interest and its orders, and an order record is put together from its terms, its permitted
 * actions and its history of steps. Nothing is kept between calls, so a record depends only on its
 * argument.
 */
#include "simulator/host/BrokerRecords.h"

using Broker::FromPrice;

namespace {

template <class Value>
constexpr int Int(Value value)
{
    return static_cast<int>(value);
}

constexpr double Dollars(Broker::Money money)
{
    return static_cast<double>(money);
}

// Eight digits with leading zeros, so 42 becomes "00000042". Zero stands for no number and gives
// an empty text.
CString OidText(int oid)
{
    return oid != 0 ? fmt::format("{:08}", oid) : std::string();
}

bool IsOverseas(const Broker::Order& order)
{
    return order.request.tradeType == Broker::TradeType::SubBrokerage;
}

// Tells the client which actions to offer. A closed order offers none, and only a refused one is
// marked as failed. An open order can at least be cancelled, and the other flags are added by its
// kind and state.
int ActionFlagsOf(const Broker::Order& order)
{
    if (!order.IsOpen())
        return order.state == Broker::OrderState::Refused ? ActionFlag::Failed : 0;
    const bool hasOwnPrice = !order.request.IsMarket() && order.request.tradeType != Broker::TradeType::FixedPrice;
    const bool waitsOverseas = IsOverseas(order) && order.state == Broker::OrderState::PreOrder;
    // With a unit of 1000, a rest of 3000 can be reduced but a rest of 1000 cannot.
    const bool canShrink = order.Rest() > order.Unit();  // the last unit cannot be reduced, only cancelled
    return ActionFlag::Cancel | (canShrink ? ActionFlag::ChangeQuantity : 0)
           | (hasOwnPrice ? ActionFlag::ChangePrice : 0) | (waitsOverseas ? ActionFlag::CancelOverseas : 0);
}

// Gives one detail per step in the same order, so an index into the steps is also an index into
// the details.
std::vector<NyTP_ORDER_DETAIL> DetailsOf(const Broker::Order& order)
{
    std::vector<NyTP_ORDER_DETAIL> details;
    // The quantity that the order stands at after each step. Reductions and cancellations lower
    // it, but fills do not: an order for 5 that is reduced by 2, filled for 1 and cancelled for
    // the remaining 2 shows 3, 3 and 1.
    int current = Int(order.request.quantity);
    for (const Broker::OrderStep& step : order.steps) {
        if (step.action == Broker::Action::Quantity || step.action == Broker::Action::Cancel)
            current -= Int(step.quantity);
        // Only fills get a number. It is the count of details before this one, so a fill in the
        // third step gets "0002", and the numbers have gaps where other steps lie between fills.
        const bool isFill = step.action == Broker::Action::Fill;
        details.push_back({Int(step.action),
                           step.when.date,
                           step.when.time,
                           Int(step.quantity),
                           current,
                           FromPrice(step.price),
                           {FromPrice(step.legPrices[0]), FromPrice(step.legPrices[1])},
                           ToDollars(step.amount, order.GetCurrency()),
                           ToDollars(step.fee, order.GetCurrency()),
                           ToDollars(step.tax, order.GetCurrency()),
                           isFill ? fmt::format("{:04}", details.size()) : std::string()});
    }
    return details;
}

// Only overseas orders name their currency; for others the field stays empty.
NyTP_ORDER_TERMS TermsOf(const Broker::Order& order)
{
    const Broker::OrderRequest& request = order.request;
    return {
        .tradeType = Int(request.tradeType),
        .orderType = Int(request.credit),
        .product = request.product,
        .product2 = request.product2,
        .side = Int(request.side),
        .side2 = Int(request.side2),
        .priceType = Int(request.priceType),
        .price = FromPrice(request.price),
        .offset = Int(request.offset),
        .cond = static_cast<char>(request.condition),
        .tradeDate = order.tradeDate,
        .isPreOrder = order.state == Broker::OrderState::PreOrder,
        .orderNo = order.OrderNo(),
        .oid = OidText(order.number),
        .cid = request.cid,
        .brokerId = request.marketMaker,
        .payType = request.payType,
        .currency = IsOverseas(order) ? CodeOf(order.GetCurrency()) : "",
    };
}

}  // namespace

NyTP_ACCOUNT_INFO ToRecord(const Broker::AccountTerms& terms)
{
    NyTP_ACCOUNT_INFO account{Int(terms.kind), terms.id};
    account.displayText = fmt::format("{} {}", terms.title, terms.id);
    // The kind was copied as a plain int and is compared here with the protocol's AccountKind, so
    // the broker's enumeration must keep the same numbers.
    account.hasCredit = account.mayOrderSecurities = account.kind == AccountKind::Securities;
    account.mayOrderFutures = account.kind == AccountKind::Futures;
    account.managerValue = account.mayOrderSecurities;
    // A sub-brokerage account gets no touch orders, whatever its terms say.
    account.mayUseTouchOrders = terms.mayUseTouchOrders && terms.kind != Broker::AccountKind::SubBrokerage;
    account.messageId = terms.messageId;
    account.messageKey = terms.id;
    account.messageHost = "127.0.0.1";
    account.messagePort = 1;

    using namespace SupportTrade;
    // The kinds exclude each other: securities, then futures, and whatever is left is treated as
    // sub-brokerage.
    if (account.mayOrderSecurities)
        account.supportTrade = Securities | Emerging;
    else
        account.supportTrade = account.mayOrderFutures ? Futures | Options | OptionCombination : SubBrokerage;
    return account;
}

// The order must have at least one step, because the first gives the time of creation and the last
// the time of the update.
NyTP_QUERYORDER_RECORD ToRecord(const Broker::Order& order)
{
    NyTP_QUERYORDER_RECORD record{TermsOf(order), order.request.account, order.request.source};
    record.productName = order.legs[0].product.name;
    record.productName2 = order.legs[1].product.name;
    record.lotSize = order.legs[0].product.lotSize;
    record.qtyOrdered = Int(order.request.quantity);
    record.qtyCancelled = Int(order.cancelled);
    record.qtyMatched = Int(order.filled);
    record.averagePrice = FromPrice(order.AveragePrice());
    record.amount = ToDollars(order.amount, order.GetCurrency());
    record.state = Int(order.state);
    record.stateText = Broker::StateText(order);
    record.code = order.code;
    record.codeText = order.codeText;
    record.actionFlags = ActionFlagsOf(order);
    record.createDate = order.steps.front().when.date;
    record.createTime = order.steps.front().when.time;
    record.updateDate = order.steps.back().when.date;
    record.updateTime = order.steps.back().when.time;
    record.details = DetailsOf(order);
    return record;
}

// The second leg is copied even when the position has only one. Its side is then None, which marks
// the rest of that half as unused.
NyTP_TFX_QUERYOI_REC ToRecord(const Broker::ListedInterest& position)
{
    const Broker::OpenInterest &first = position.first, &second = position.second;
    return {Int(position.GetTradeType()),
            first.product.code,
            first.product.name,
            Int(first.side),
            Int(first.quantity),
            FromPrice(first.averagePrice),
            FromPrice(first.price),
            Dollars(first.gain),
            Dollars(first.margin),
            second.product.code,
            second.product.name,
            position.HasTwoLegs() ? Int(second.side) : NyTP_Side::None,
            FromPrice(second.averagePrice),
            FromPrice(second.price),
            Dollars(second.gain),
            Dollars(second.margin)};
}

// The account pointer must not be null. Orders are added one by one because each record travels
// with the index of its first new step, which points into the record's details.
AccountUpdate ToRecord(const Broker::AccountNews& news)
{
    AccountUpdate update{ToRecord(*news.account), news.isWholeDay, {}, ToRecords(news.openInterest)};
    for (const Broker::OrderReport& report : news.reports)
        update.orders.push_back({ToRecord(report.order), report.firstNewStep});
    return update;
}
