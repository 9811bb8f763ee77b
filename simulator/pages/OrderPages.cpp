// The pages that place, change and cancel orders. All rows of a request are read before the first is carried out.
#include "protocol/signing/SignedText.h"
#include "simulator/broker/Cashier.h"
#include "simulator/broker/Plans.h"
#include "simulator/pages/Markup.h"
#include "simulator/pages/Pages.h"

namespace Pages {
namespace {

using namespace Broker;

Side SideOf(cstr text)
{
    if (text == "B")
        return Side::Buy;
    return text == "S" ? Side::Sell : Side::None;
}

Condition ConditionOf(cstr letter)
{
    return letter.size() == 1 ? Condition(letter[0]) : throw PageError::Malformed();
}

// StockTradeType turns the page's number into a trade type.
TradeType StockTradeType(int number)
{
    const auto found = std::ranges::find(stockTradeTypes, number, &std::pair<int, TradeType>::first);
    return found != std::end(stockTradeTypes) ? found->second : throw PageError::Of(Refusal::WrongTradeType);
}

TradeType FuturesTradeType(int number)
{
    return number >= 0 && number < std::ssize(byProductType) ? byProductType[number]
                                                             : throw PageError::Of(Refusal::WrongTradeType);
}

Action ChangeOf(int number)
{
    constexpr Action actions[] = {Action::Cancel, Action::Quantity, Action::Price};
    return number >= 0 && number < std::ssize(actions) ? actions[number] : throw PageError::Malformed();
}

// Converts a page's quantity to shares: the pages count whole lots in lots.
Quantity SharesOf(const Visit& visit, TradeType tradeType, cstr code, Quantity quantity)
{
    const bool isInLots = tradeType == TradeType::WholeLots || tradeType == TradeType::FixedPrice;
    return isInLots ? quantity * visit.broker.FindProduct(code).value_or(Product()).lotSize : quantity;
}

OrderRequest ReadShareOrder(const Visit& visit, const CValues& row, TradeType tradeType)
{
    enum { Account, Type, OT, BS, StockID, Qty, PT, Limit, PreOrder, CID, PromoteBroker, PayType, Cond };
    return {.account = row.Text(Account),
            .cid = row.Text(CID),
            .source = visit.form["u6"],
            .tradeType = tradeType,
            .credit = Credit(row.Number(OT)),
            .product = row.Text(StockID),
            .side = SideOf(row.Text(BS)),
            .priceType = PriceType(row.Number(PT)),
            .price = row.Price(Limit),
            .quantity = SharesOf(visit, tradeType, row.Text(StockID), row.Number(Qty)),
            .condition = row.Text(Cond).empty() ? Condition::RestOfDay : ConditionOf(row.Text(Cond)),
            .marketMaker = row.Text(PromoteBroker),
            .payType = row.NumberOr(PayType, 0)};
}

OrderRequest ReadStockOrder(const Visit& visit, const CValues& row)
{
    return ReadShareOrder(visit, row, StockTradeType(row.Number(1)));
}

// Reads an order for a foreign stock. The row's trade type is ignored, because the market follows from the stock.
OrderRequest ReadOverseasOrder(const Visit& visit, const CValues& row)
{
    return ReadShareOrder(visit, row, TradeType::SubBrokerage);
}

OrderRequest ReadFuturesOrder(const Visit& visit, const CValues& row)
{
    enum { Account, Type, CommID, BS, PT, Limit, Qty, OpenClose, Cond, CommID2, BS2, Spare, CID };
    return {.account = row.Text(Account),
            .cid = row.Text(CID),
            .source = visit.form["u6"],
            .tradeType = FuturesTradeType(row.Number(Type)),
            .product = row.Text(CommID),
            .product2 = row.Text(CommID2),
            .side = SideOf(row.Text(BS)),
            .side2 = SideOf(row.Text(BS2)),
            .priceType = PriceType(row.Number(PT)),
            .price = row.Price(Limit),
            .quantity = row.Number(Qty),
            .condition = ConditionOf(row.Text(Cond)),
            .offset = Offset(row.Number(OpenClose))};
}

// Combinations and planned orders: their rows have the values in another order than those of plain orders.

// Reads an order of two legs. Its contracts tell whether it is a spread of futures or a pair of options.
OrderRequest ReadCombination(const Visit& visit, const CValues& row)
{
    enum { Account, CommID, BS, Qty, CommID2, BS2, PT, Limit, OpenClose, Cond, CID };
    const bool isOfOptions = visit.broker.FindProduct(row.Text(CommID)).value_or(Product()).IsOption();
    const int type = ProductTypeOf(isOfOptions ? TradeType::OptionCombination : TradeType::FutureSpread);
    return ReadFuturesOrder(visit, CValues({row.Text(Account), std::to_string(type), row.Text(CommID), row.Text(BS),
                                            row.Text(PT), row.Text(Limit), row.Text(Qty), row.Text(OpenClose),
                                            row.Text(Cond), row.Text(CommID2), row.Text(BS2), "", row.Text(CID)}));
}

// Reads a stock order that is part of a plan. Its terms, from the trade type to the price, are the values `first` to
// `last` of the row.
OrderRequest ReadPlannedStockOrder(const Visit& visit, const CValues& row, int first, int last, int cid)
{
    std::vector<CString> values{visit.Account(AccountKind::Securities)};
    for (int place = first; place <= last; ++place)
        values.push_back(row.Text(place));
    values.insert(values.end(), {"", row.Text(cid)});
    return ReadStockOrder(visit, CValues(std::move(values)));
}

PlanRequest ReadConditionalStockOrder(const Visit& visit, const CValues& row)
{
    enum { FromDate, EndDate, Type, OT, BS, StockID, Qty, PT, Limit, CID };
    enum { TTime = 12, ReachFlag, Mark, Volume, TQty, TSec };
    const OrderRequest order = ReadPlannedStockOrder(visit, row, Type, Limit, CID);
    const auto shares = [&](int place) {
        return SharesOf(visit, order.tradeType, order.product, row.NumberOr(place, 0));
    };
    return {PlanKind::Conditional,
            order,
            {row.NumberOr(FromDate, 0), row.NumberOr(EndDate, 0), row.NumberOr(TTime, 0),
             Reach(row.NumberOr(ReachFlag, 0)), row.Price(Mark), shares(Volume), shares(TQty), row.NumberOr(TSec, 0)}};
}

PlanRequest ReadConditionalFuturesOrder(const Visit& visit, const CValues& row)
{
    enum { Account, EndDate, Type, CommID, BS, PT, Limit, Qty, OpenClose, Cond, CID };
    enum { TTime = 11, ReachFlag, Mark, Volume, TQty, TSec, Exch, CommID2, BS2 };
    const CValues values({row.Text(Account), row.Text(Type), row.Text(CommID), row.Text(BS), row.Text(PT),
                          row.Text(Limit), row.Text(Qty), row.Text(OpenClose), row.Text(Cond), row.Text(CommID2),
                          row.Text(BS2), "", row.Text(CID)});
    return {PlanKind::Conditional,
            ReadFuturesOrder(visit, values),
            {0, row.NumberOr(EndDate, 0), row.NumberOr(TTime, 0), Reach(row.NumberOr(ReachFlag, 0)), row.Price(Mark),
             row.NumberOr(Volume, 0), row.NumberOr(TQty, 0), row.NumberOr(TSec, 0)}};
}

PlanRequest ReadSlicedOrder(const Visit& visit, const CValues& row)
{
    enum { TDate, Type, OT, BS, StockID, Qty, PT, Limit, Spare, CID, TTime = 12, TQty, TSec };
    const OrderRequest order = ReadPlannedStockOrder(visit, row, Type, Limit, CID);
    return {PlanKind::Sliced,
            order,
            {.firstDate = row.NumberOr(TDate, 0),
             .lastDate = row.NumberOr(TDate, 0),
             .time = row.NumberOr(TTime, 0),
             .slice = SharesOf(visit, order.tradeType, order.product, row.Number(TQty)),
             .pauseSecs = row.Number(TSec)}};
}

// Finds the order that a row names by its number and, for stocks, its product.
std::optional<Order> FindOrder(const Visit& visit, const std::vector<std::string>& accounts, int number, cstr product)
{
    for (const std::string& account : accounts) {
        for (const Order& order : visit.broker.OrdersOf(account)) {
            if (order.number == number && (product.empty() || order.request.product == product))
                return order;
        }
    }
    return std::nullopt;
}

ChangeRequest ReadStockChange(const Visit& visit, const CValues& row)
{
    enum { Account, OID = 4, StockID = 6, Filled = 10, Kind = 12, NewQty, NewPrice };
    const auto order = FindOrder(visit, {row.Text(Account)}, row.Number(OID), row.Text(StockID));
    ChangeRequest change{row.Text(Account), order ? order->oid : row.Number(OID), ChangeOf(row.Number(Kind)), 0,
                         row.Price(NewPrice)};
    if (order && change.action == Action::Quantity) {
        const auto shares = [&](int place) {
            return SharesOf(visit, order->request.tradeType, order->request.product, row.Number(place));
        };
        change.quantity = shares(NewQty);
        change.filled = shares(Filled);
    }
    return change;
}

// Reads a change of an order for futures or options. The request names no account, so the order's own is used if it
// belongs to the sender.
ChangeRequest ReadFuturesChange(const Visit& visit, const CValues& row)
{
    enum { Kind, OID = 2, Filled = 7, NewQty = 9, NewPrice = 12 };
    const std::optional<Order> order = FindOrder(visit, visit.Accounts(AccountKind::Futures), row.Number(OID), {});
    ChangeRequest change{order ? order->request.account : visit.Account(AccountKind::Futures),
                         order ? order->oid : row.Number(OID), ChangeOf(row.Number(Kind)), 0, row.Price(NewPrice)};
    if (change.action == Action::Quantity) {
        change.quantity = row.Number(NewQty);
        change.filled = row.Number(Filled);
    }
    return change;
}

template <std::size_t OID>
ChangeRequest ReadCancel(const Visit& visit, const CValues& row)
{
    const auto order = FindOrder(visit, {row.Text(0)}, row.Number(OID), row.Text(OID + 2));
    return {row.Text(0), order ? order->oid : row.Number(OID)};
}

template <auto Read>
OrderRequest ReadWithoutSpare(const Visit& visit, const CValues& row)
{
    return Read(visit, row.WithoutSpare());
}

CString SignedLineOf(const OrderRequest& order)
{
    const bool isOfContracts = std::ranges::count(byProductType, order.tradeType) > 0;
    return SignedOrder{order.account,        order.cid,
                       order.product,        order.product2,
                       int(order.side),      int(order.side2),
                       int(order.tradeType), isOfContracts ? int(order.offset) : int(order.credit),
                       int(order.priceType), FromPrice(order.price),
                       order.quantity,       char(order.condition)}
        .ToLine();
}

CString SignedLineOf(const ChangeRequest& change)
{
    switch (change.action) {
    case Action::Quantity: return SignedQuantityChange(change.account, change.oid, change.quantity);
    case Action::Price: return SignedPriceChange(change.account, change.oid, FromPrice(change.price));
    default: return SignedCancel(change.account, change.oid);
    }
}

// Refuses requests whose terms differ from the signed text, even if the signature itself is valid.
template <class Request>
void RequireSigned(const Visit& visit, const std::vector<Request>& requests)
{
    if (!visit.signedText)
        return;
    CString text;
    for (const Request& request : requests)
        text += SignedLineOf(request);
    if (text != *visit.signedText)
        throw PageError::BadSignature("簽章的內容與委託不符");
}

CBroker::Answers CarryOut(const Visit& visit, const std::vector<OrderRequest>& orders)
{
    RequireSigned(visit, orders);
    CBroker::Answers answers = visit.broker.Place(visit.tradeKey, orders);
    if (visit.broker.Faults().TakeDenial())
        throw PageError{"9", "system busy"};
    return answers;
}

CBroker::Answers CarryOut(const Visit& visit, const std::vector<ChangeRequest>& changes)
{
    RequireSigned(visit, changes);
    return visit.broker.Change(visit.tradeKey, changes);
}

enum class Rows { One, Several };

CString AnswerRow(const Visit& visit, const Answer& answer, Rows rows)
{
    Attributes row{{"Mode", 1}, {"Code", answer.code}, {"CodeMsg", answer.text}};
    if (rows == Rows::Several)
        row = std::move(row) + FaultAttributes(answer);
    if (const std::optional<Order> order = visit.broker.FindOrder(answer.oid)) {
        row.insert(row.end(), {{"Type", int{order->state == OrderState::PreOrder}},
                               {"UpdateTime", MomentText(order->steps.back().when)}});
        return Row(std::move(row) + OrderAttributes(*order));
    }
    // The order can no longer be looked up if its day has just ended. The row then has only what the answer tells.
    if (answer.oid != 0)
        row.insert(row.end(), {{"OID", IdText(answer.oid)}, {"OrderNo", answer.orderNo}});
    return Row(row);
}

template <auto Read, Rows rows>
std::optional<CString> Trade(const Visit& visit)
{
    std::vector<decltype(Read(visit, visit.form.OneRow()))> requests;
    for (const CValues& row : rows == Rows::One ? std::vector{visit.form.OneRow()} : visit.form.SeveralRows())
        requests.push_back(Read(visit, row));

    const CBroker::Answers answers = CarryOut(visit, requests);
    if (!answers)
        return std::nullopt;
    CString xml;
    for (const Answer& answer : *answers)
        xml += AnswerRow(visit, answer, rows);
    return Element("Data", {}, xml);
}

template <auto ReadStock, auto ReadFutures, auto ReadOverseas>
std::optional<CString> MixedTrade(const Visit& visit)
{
    const std::vector<RowGroup> groups = visit.form.Groups();
    std::vector<decltype(ReadStock(visit, visit.form.OneRow()))> requests;
    for (const RowGroup& group : groups) {
        const std::map<std::string_view, decltype(ReadStock)> readers = {
            {"S", ReadStock}, {"EMG", ReadStock}, {"F", ReadFutures}, {"HK", ReadOverseas}};
        if (!readers.contains(group.marketLetters))
            throw PageError::Malformed();
        for (const CValues& row : group.rows)
            requests.push_back(readers.at(group.marketLetters)(visit, row.WithoutSpare()));
    }

    const CBroker::Answers answers = CarryOut(visit, requests);
    if (!answers)
        return std::nullopt;
    CString xml;
    auto answer = answers->begin();
    for (const RowGroup& group : groups) {
        CString rows;
        for (std::size_t i = 0; i < group.rows.size(); ++i)
            rows += AnswerRow(visit, *answer++, Rows::Several);
        xml += Element("Data", {{"id", group.accountId}, {"mk", group.marketLetters}}, rows);
    }
    return xml;
}

// Reports a refusal as an error of the whole request: answers about plans and subscriptions have no other place for it.
void RequireAccepted(const Answer& answer)
{
    if (answer.code != 0)
        throw PageError{std::to_string(answer.code), answer.text};
}

Attributes PlanAttributes(const Visit& visit, const std::string& account, const Answer& answer)
{
    Attributes row{{"Mode", 1}, {"IOID", IdText(answer.oid)}, {"SAOID", IdText(answer.oid)}};
    for (const Plan& plan : visit.broker.StatementOf(account).plans) {
        if (plan.id == answer.oid)
            row.insert(row.end(), {{"Date", plan.tradeDate}, {"TDate", plan.trigger.firstDate}});
    }
    return row;
}

std::optional<CString> PlanAnswer(const Visit& visit, const std::string& account, const std::optional<Answer>& answer)
{
    if (!answer)
        return std::nullopt;
    RequireAccepted(*answer);
    return Element("Data", {}, Row(PlanAttributes(visit, account, *answer)));
}

template <auto Read>
std::optional<CString> SetPlan(const Visit& visit)
{
    const PlanRequest request = Read(visit, visit.form.OneRow());
    return PlanAnswer(visit, request.order.account, visit.broker.SetPlan(visit.tradeKey, request));
}

std::optional<Answer> CarryOut(const Visit& visit, const Business& business)
{
    const CBroker::Answers answers = visit.broker.Transact(visit.tradeKey, {&business, 1});
    return answers ? std::optional(answers->front()) : std::nullopt;
}

// Makes a request for CBroker::Transact, which calls `decide` for the plan, subscription or withdrawal `id`.
Business About(const std::string& account, int id, Answer (*decide)(const Office&, const std::string&, int))
{
    return {account, [=](const Office& office) { return decide(office, account, id); }};
}

template <PlanKind kind>
Answer CancelPlanOf(const Office& office, const std::string& account, int id)
{
    return Broker::CancelPlan(office, account, kind, id);
}

std::string AccountOfMarket(const Visit& visit, cstr letter)
{
    if (letter != "S" && letter != "F")
        throw PageError::Malformed();
    return visit.Account(letter == "F" ? AccountKind::Futures : AccountKind::Securities);
}

Business ReadConditionalCancel(const Visit& visit, const CValues& row)
{
    enum { Date, Market, IOID };
    return About(AccountOfMarket(visit, row.Text(Market)), row.Number(IOID), CancelPlanOf<PlanKind::Conditional>);
}

Business ReadSlicedCancel(const Visit& visit, const CValues& row)
{
    enum { TDate, SAOID };
    return About(visit.Account(AccountKind::Securities), row.Number(SAOID), CancelPlanOf<PlanKind::Sliced>);
}

Business ReadExecution(const Visit& visit, const CValues& row)
{
    enum { Account, Date, Market, IOID };
    return About(AccountOfMarket(visit, row.Text(Market)), row.Number(IOID), ExecutePlan);
}

template <auto Read>
std::optional<CString> ChangePlan(const Visit& visit)
{
    const Business business = Read(visit, visit.form.OneRow());
    return PlanAnswer(visit, business.account, CarryOut(visit, business));
}

template <auto Read>
std::optional<CString> CancelPlans(const Visit& visit)
{
    std::vector<Business> cancels;
    for (const CValues& row : visit.form.SeveralRows())
        cancels.push_back(Read(visit, row));
    const CBroker::Answers answers = visit.broker.Transact(visit.tradeKey, cancels);
    if (!answers)
        return std::nullopt;
    CString rows;
    for (std::size_t i = 0; i < cancels.size(); ++i)
        rows += Row(PlanAttributes(visit, cancels[i].account, answers->at(i)) + FaultAttributes(answers->at(i)));
    return Element("Data", {}, rows);
}

std::optional<CString> WithdrawalAnswer(const Visit& visit, const Business& business)
{
    const std::optional<Answer> answer = CarryOut(visit, business);
    if (!answer)
        return std::nullopt;
    RequireAccepted(*answer);
    Attributes row{{"Code", 0}, {"OID", IdText(answer->oid)}, {"Msg", "已受理，序號 " + IdText(answer->oid)}};
    for (const Withdrawal& withdrawal : visit.broker.StatementOf(business.account).withdrawals) {
        if (withdrawal.id == answer->oid)
            row.emplace_back("Amount", MoneyText(withdrawal.amount, withdrawal.currency));
    }
    return Element("Data", {}, Row(row));
}

// Carries out the customer's request for a withdrawal. An amount with more decimals than its currency has is refused,
// not rounded.
std::optional<CString> AskWithdrawal(const Visit& visit)
{
    enum { Account, CurrencyCode, Amount, CID };
    const CValues row = visit.form.OneRow();
    const std::optional<Currency> currency = FindCurrency(row.Text(CurrencyCode));
    const Price units = currency ? row.Price(Amount) * UnitsOf(*currency) : 0;
    if (!currency || units % priceScale != 0)
        throw PageError::Of(Refusal::BadAmount);
    const WithdrawalRequest request{row.Text(Account), row.Text(CID), visit.form["u6"], *currency, units / priceScale};
    return WithdrawalAnswer(visit, {request.account, [&](const Office& office) { return Withdraw(office, request); }});
}

std::optional<CString> TakeWithdrawalBack(const Visit& visit)
{
    enum { Account, OID };
    const CValues row = visit.form.OneRow();
    return WithdrawalAnswer(visit, About(row.Text(Account), row.Number(OID), CancelWithdrawal));
}

std::optional<CString> Unsubscribe(const Visit& visit)
{
    enum { Account, OID };
    const CValues row = visit.form.OneRow();
    const std::optional<Answer> answer = CarryOut(visit, About(row.Text(Account), row.Number(OID), CancelSubscription));
    if (!answer)
        return std::nullopt;
    RequireAccepted(*answer);
    return Element("Data", {}, "已取消申購，序號 " + IdText(answer->oid));
}

std::optional<CString> Subscribe(const Visit& visit)
{
    enum { Account, StockID, CID };
    const CValues row = visit.form.OneRow();
    const auto answer = visit.broker.Subscribe(visit.tradeKey, {row.Text(Account), row.Text(StockID), row.Text(CID)});
    if (!answer)
        return std::nullopt;
    RequireAccepted(*answer);
    return Element("Data", {}, "申購成功，序號 " + IdText(answer->oid));
}

}  // namespace

Page FindOrderPage(std::string_view name)
{
    static const std::map<std::string_view, Page> pages = {
        {"eOrder", Trade<ReadStockOrder, Rows::One>},
        {"eMultiOrder", Trade<ReadWithoutSpare<ReadStockOrder>, Rows::Several>},
        {"eModifyOrder", Trade<ReadStockChange, Rows::One>},
        {"eMultiCancelOrder", Trade<ReadCancel<4>, Rows::Several>},
        {"efOrder", Trade<ReadFuturesOrder, Rows::One>},
        {"efMultiOrder", Trade<ReadWithoutSpare<ReadFuturesOrder>, Rows::Several>},
        {"efModifyOrder", Trade<ReadFuturesChange, Rows::One>},
        {"efMultiCancelOrder", Trade<ReadCancel<2>, Rows::Several>},
        {"efComOrder", Trade<ReadCombination, Rows::One>},
        {"eIOrderSet", SetPlan<ReadConditionalStockOrder>},
        {"efIOrderSet", SetPlan<ReadConditionalFuturesOrder>},
        {"eIOrderCancel", ChangePlan<ReadConditionalCancel>},
        {"eSAOrderSet", SetPlan<ReadSlicedOrder>},
        {"eSAOrderCancel", ChangePlan<ReadSlicedCancel>},
        {"eOrderUnderwriting", Subscribe},
        {"eXMultiOrder", MixedTrade<ReadStockOrder, ReadFuturesOrder, ReadOverseasOrder>},
        {"eXMultiCancelOrder", MixedTrade<ReadCancel<4>, ReadCancel<2>, ReadCancel<4>>},
        {"eHKOrder", Trade<ReadOverseasOrder, Rows::One>},
        {"eHKMultiOrder", Trade<ReadWithoutSpare<ReadOverseasOrder>, Rows::Several>},
        {"eHKModifyOrder", Trade<ReadStockChange, Rows::One>},
        {"eHKCancelPreDelete", Trade<ReadCancel<3>, Rows::One>},
        {"eHKMultiCancelOrder", Trade<ReadCancel<3>, Rows::Several>},
        {"eIExecute", ChangePlan<ReadExecution>},
        {"eIOrderMultiCancel", CancelPlans<ReadConditionalCancel>},
        {"eSAOrderMultiCancel", CancelPlans<ReadSlicedCancel>},
        {"eCancelUnderwriting", Unsubscribe},
        {"efWithdrawApply", AskWithdrawal},
        {"efWithdrawCancel", TakeWithdrawalBack},
        {"eHKWithdraw", AskWithdrawal},
        {"eHKWithdrawCancel", TakeWithdrawalBack},
    };
    return pages.contains(name) ? pages.at(name) : nullptr;
}

}  // namespace Pages
