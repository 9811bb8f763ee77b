// The pages that tell about an account. It is the first value of the row, unless a page says otherwise.
#include "simulator/pages/Books.h"

namespace Pages {
namespace {

using namespace Broker;
using Rows = CString (*)(const Books&);

// Rows

CString OrderRow(const Order& order, Attributes update)
{
    return Row(OrderAttributes(order) + std::move(update)
                   + Attributes{{"Code", order.code}, {"CodeMsg", order.codeText}},
               OrderDetails(order));
}

CString OrderRows(const Books& books)
{
    CString rows;
    for (const Order& order : books.orders)
        rows += OrderRow(order, {{"UpdateTime", MomentText(order.steps.back().when)}});
    return rows;
}

// Here the moment of the last change stands in two attributes.
CString FuturesOrderRows(const Books& books)
{
    CString rows;
    for (const Order& order : books.orders) {
        const Moment update = order.steps.back().when;
        rows += OrderRow(order, {{"UpdateDate", update.date}, {"UpdateTime", fmt::format("{:06}", update.time)}});
    }
    return rows;
}

CString FillRows(const Books& books)
{
    CString rows;
    ForEachFill(books.orders, [&](const Order& order, const OrderStep&, std::size_t index) {
        rows += Row(FillAttributes(order, index));
    });
    return rows;
}

CString FillSumRows(const Books& books)
{
    CString rows;
    for (const Order& order : books.orders) {
        if (order.filled > 0)
            rows += Row(OrderAttributes(order) + Attributes{{"Qty", order.request.quantity}, {"Amount", order.amount}});
    }
    return rows;
}

// With a second value of 1 it gives the day's fills instead.
CString TransferRows(const Books& books)
{
    if (books.row.Text(1) != "1")
        return SettlementRows(books);
    return TransactionRows(BooksOf(books.visit, books.account, Days::Today));
}

// Pages

Books BooksOf(const Visit& visit, Days days = Days::Today)
{
    return BooksOf(visit, visit.Account(visit.form["p0"]), days);
}

template <Rows rows, Days days = Days::Today>
std::optional<CString> List(const Visit& visit)
{
    const Books books = BooksOf(visit, days);
    return Data(books, rows(books));
}

// The second and third values may name the first and the last trade date.
template <Rows rows>
std::optional<CString> History(const Visit& visit)
{
    Books books = BooksOf(visit, Days::All);
    books.firstDate = books.row.NumberOr(1, books.firstDate);
    books.lastDate = books.row.NumberOr(2, books.lastDate);
    std::erase_if(books.orders, [&](const Order& order) {
        return order.tradeDate < books.firstDate || order.tradeDate > books.lastDate;
    });
    return Data(books, rows(books));
}

template <Rows... positionRows>
std::optional<CString> WholeDay(const Visit& visit)
{
    const Books books = BooksOf(visit);
    CString sections;
    int type = 0;
    for (const Rows rows : {OrderRows, FillRows, positionRows...})
        sections += Data(books, rows(books), {{"Type", type++}});
    return sections;
}

// Names no account. Its values, where given, narrow the list: emerging stocks, trade date, order number, OID.
std::optional<CString> StockOrders(const Visit& visit)
{
    enum { Emerging, TradeDate, OrderNo, OID };
    Books books = BooksOf(visit, visit.Account(AccountKind::Securities), Days::Today);
    const CValues& row = books.row;
    std::erase_if(books.orders, [&](const Order& order) {
        return row.Text(Emerging) == "1" || row.NumberOr(TradeDate, order.tradeDate) != order.tradeDate
               || row.NumberOr(OID, order.oid) != order.oid
               || (!row.Text(OrderNo).empty() && row.Text(OrderNo) != order.OrderNo());
    });
    return Data(books, OrderRows(books));
}

// Names no account.
std::optional<CString> SlicedOrders(const Visit& visit)
{
    const Books books = BooksOf(visit, visit.Account(AccountKind::Securities), Days::Today);
    return Data(books, SlicedOrderRows(books));
}

std::optional<CString> AccountText(const Visit& visit)
{
    const Books books = BooksOf(visit);
    const Statement& money = books.statement;
    return Element("Data", {},
                   fmt::format("{} 現金 {} 圈存 {} 權益 {}", books.account, money.cash, money.reserved, money.equity));
}

}  // namespace

Page FindQueryPage(std::string_view name)
{
    static const std::map<std::string_view, Page> pages = {
        {"eQueryAll", StockOrders},
        {"eQueryHisOrder", History<OrderRows>},
        {"eIQuery", List<ConditionalOrderRows, Days::All>},
        {"eSAQuery", SlicedOrders},
        {"eQueryUnderwriting", List<SubscriptionRows>},
        {"eQueryTrade", WholeDay<HoldingRows>},
        {"eQueryTrade2", WholeDay<HoldingRows>},
        {"eMatch", List<FillRows>},
        {"eMatchSum", List<FillSumRows>},
        {"eTrans", History<TransactionRows>},
        {"eRtPosition", List<HoldingRows>},
        {"eCredit", List<CreditRow>},
        {"ePositionlist", List<PositionListRows>},
        {"ePositionList", List<CreditRatioRows>},
        {"eUnGains", List<UnrealisedGainRows>},
        {"eGainlist", List<UnrealisedGainRows>},
        {"eTransMoney", List<TransferRows, Days::All>},
        {"ePayMoney", List<SettlementRows, Days::All>},
        {"eQueryAccountHtm", AccountText},
        {"efQueryAll", List<FuturesOrderRows>},
        {"efQueryHisOrder", History<OrderRows>},
        {"efIQuery", List<ConditionalOrderRows, Days::All>},
        {"efQueryTrade", WholeDay<PositionRows, CarriedPositionRows>},
        {"efMatch", List<FillRows>},
        {"efHisMatch", History<FillRows>},
        {"efClosedPosition", History<ClosedPositionRows>},
        {"efPosition", List<PositionRows>},
        {"efPositionSum", List<PositionSumRows>},
        {"efCoverCall", List<CoveredCallRows>},
        {"efQueryMargin", List<MarginRows>},
    };
    return pages.contains(name) ? pages.at(name) : nullptr;
}

}  // namespace Pages
