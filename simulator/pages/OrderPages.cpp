// The pages that place, change and cancel. All rows of a request are read before the first is carried out.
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

// By the page's numbers for them.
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

// Whole lots are asked for in lots.
Quantity SharesOf(const Visit& visit, TradeType tradeType, cstr code, Quantity quantity)
{
    const bool isInLots = tradeType == TradeType::WholeLots || tradeType == TradeType::FixedPrice;
    return isInLots ? quantity * visit.broker.FindProduct(code).value_or(Product()).lotSize : quantity;
}

OrderRequest ReadStockOrder(const Visit& visit, const CValues& row)
{
    enum { Account, Type, OT, BS, StockID, Qty, PT, Limit, PreOrder, CID, PromoteBroker, PayType, Cond };
    const TradeType tradeType = StockTradeType(row.Number(Type));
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
            .condition = row.Text(Cond).empty() ? Condition::RestOfDay : ConditionOf(row.Text(Cond))};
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

ChangeRequest ReadStockChange(const Visit& visit, const CValues& row)
{
    enum { Account, OID = 4, Kind = 12, NewQty, NewPrice };
    ChangeRequest change{row.Text(Account), row.Number(OID), ChangeOf(row.Number(Kind)), 0, row.Price(NewPrice)};
    if (const auto order = visit.broker.FindOrder(change.oid); order && change.action == Action::Quantity)
        change.quantity = SharesOf(visit, order->request.tradeType, order->request.product, row.Number(NewQty));
    return change;
}

ChangeRequest ReadFuturesChange(const Visit& visit, const CValues& row)
{
    enum { Kind, OID = 2, NewQty = 9, NewPrice = 12 };
    const Action action = ChangeOf(row.Number(Kind));
    return {visit.Account(AccountKind::Futures), row.Number(OID), action,
            action == Action::Quantity ? row.Number(NewQty) : 0, row.Price(NewPrice)};
}

template <std::size_t OID>
ChangeRequest ReadCancel(const Visit&, const CValues& row)
{
    return {row.Text(0), row.Number(OID)};
}

template <auto Read>
OrderRequest ReadWithoutSpare(const Visit& visit, const CValues& row)
{
    return Read(visit, row.WithoutSpare());
}

CBroker::Answers CarryOut(const Visit& visit, const std::vector<OrderRequest>& orders)
{
    return visit.broker.Place(visit.tradeKey, orders);
}

CBroker::Answers CarryOut(const Visit& visit, const std::vector<ChangeRequest>& changes)
{
    return visit.broker.Change(visit.tradeKey, changes);
}

enum class Rows { One, Several };

CString AnswerRow(const Visit& visit, const Answer& answer, Rows rows)
{
    Attributes row{{"Mode", 1}, {"Code", answer.code}, {"CodeMsg", answer.text}};
    if (rows == Rows::Several && answer.code != 0)
        row.insert(row.end(), {{"ErrCode", answer.code}, {"ErrMsg", answer.text}});
    if (const std::optional<Order> order = visit.broker.FindOrder(answer.oid)) {
        row.insert(row.end(), {{"Type", int{order->state == OrderState::PreOrder}},
                               {"UpdateTime", MomentText(order->steps.back().when)}});
        return Row(std::move(row) + OrderAttributes(*order));
    }
    // Its day has ended in this very moment.
    if (answer.oid != 0)
        row.insert(row.end(), {{"OID", fmt::format("{:08}", answer.oid)}, {"OrderNo", answer.orderNo}});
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

template <auto ReadStock, auto ReadFutures>
std::optional<CString> MixedTrade(const Visit& visit)
{
    const std::vector<RowGroup> groups = visit.form.Groups();
    std::vector<decltype(ReadStock(visit, visit.form.OneRow()))> requests;
    for (const RowGroup& group : groups) {
        if (group.marketLetters != "S" && group.marketLetters != "EMG" && group.marketLetters != "F")
            throw PageError::NotOffered();
        for (const CValues& row : group.rows)
            requests.push_back((group.marketLetters == "F" ? ReadFutures : ReadStock)(visit, row.WithoutSpare()));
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
        {"eXMultiOrder", MixedTrade<ReadStockOrder, ReadFuturesOrder>},
        {"eXMultiCancelOrder", MixedTrade<ReadCancel<4>, ReadCancel<2>>},
    };
    return pages.contains(name) ? pages.at(name) : nullptr;
}

}  // namespace Pages
