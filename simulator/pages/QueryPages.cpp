// The pages that tell about an account. The first value of a request is the account, unless a page says otherwise.
#include "platform/core/Calendar.h"
#include "simulator/broker/Cashier.h"
#include "simulator/pages/Books.h"

namespace Pages {
namespace {

using namespace Broker;
using Rows = CString (*)(const Books&);

// The caller passes the time of the last change as `update`, since securities and futures pages
// write it under different attributes. All else in the row is the same for both.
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

// A row for each order. UpdateDate and UpdateTime tell when it last changed.
CString FuturesOrderRows(const Books& books)
{
    CString rows;
    for (const Order& order : books.orders) {
        const Moment update = order.steps.back().when;
        // The time is a number, so a morning hour loses its leading zero; the format restores it:
        // 90530 becomes "090530".
        rows += OrderRow(order, {{"UpdateDate", update.date}, {"UpdateTime", fmt::format("{:06}", update.time)}});
    }
    return rows;
}

CString FillRows(const Books& books)
{
    CString rows;
    // Gives a row for each fill, not for each order: an order filled in three parts yields three
    // rows, told apart by their index.
    ForEachFill(books.orders, [&](const Order& order, const OrderStep&, std::size_t index) {
        rows += Row(FillAttributes(order, index));
    });
    return rows;
}

CString FillSumRows(const Books& books)
{
    CString rows;
    for (const Order& order : books.orders) {
        // An order without a fill has nothing to sum up and gets no row.
        if (order.filled > 0)
            rows += Row(OrderAttributes(order) + Attributes{{"Qty", order.request.quantity}, {"Amount", order.amount}});
    }
    return rows;
}

// Returns the payments that are still due, or the day's fills if the request's second value is 1.
CString TransferRows(const Books& books)
{
    // Values are counted from 0, so this is the second one, after the account.
    if (books.row.Text(1) != "1")
        return SettlementRows(books);
    // The page is listed with Days::All, so the books at hand reach over more days than wanted
    // here. Books for today alone are made anew for the same account.
    return TransactionRows(BooksOf(books.visit, books.account, Days::Today));
}

CString TodaysWithdrawalRows(const Books& books)
{
    // Works on a copy whose first date is moved up to the trade date, so that WithdrawalRows can
    // serve this page and the one for past days alike.
    Books today = books;
    today.firstDate = books.statement.tradeDate;
    return WithdrawalRows(today);
}

// The statement as rows and as text: two different messages of the client read one each.
CString StatementRowsAndText(const Books& books)
{
    return StatementRows(books) + StatementText(books);
}

// Returns no rows: this broker takes no securities as margin.
CString DepositedSecurityRows(const Books&)
{
    return {};
}

// A row with the trading days for each trade type. State: 1 while orders are still taken for today, 0 once they are
// pre-orders for a later day.
CString CalendarRows(const Books& books)
{
    const auto frozen = books.visit.broker.Freeze();
    const IExchange& exchange = books.visit.broker.Exchange();
    const int date = books.statement.tradeDate;
    // Searches backwards from the day before: for a Monday it passes Sunday and Saturday and stops
    // at Friday, or earlier if that was a holiday.
    int lastDate = AddDays(date, -1);
    while (!exchange.IsTradingDay(lastDate))
        lastDate = AddDays(lastDate, -1);

    CString rows;
    for (const auto& [number, tradeType] : stockTradeTypes) {
        rows += Row({{"TT", number},
                     {"TradeTime", tradeType == TradeType::Emerging ? "090000-150000" : "090000-133000"},
                     {"LastTDate", lastDate},
                     {"TDate", date},
                     {"NextTDate", exchange.NextTradingDay(date)},
                     {"State", int{exchange.Now().date == date}},
                     {"NextState", 0},
                     {"NextChangTime", MomentText({date, books.Terms().rollOverTime})}});
    }
    return rows;
}

// Takes the account from the request's "p0". visit.Account throws PageError unless the sender may
// use it, so the pages built on this overload need no check of their own.
Books BooksOf(const Visit& visit, Days days = Days::Today)
{
    return BooksOf(visit, visit.Account(visit.form["p0"]), days);
}

// The row function is a template argument rather than a parameter, so each instance is a plain
// function with the signature of Page and fits into the table in FindQueryPage.
template <Rows rows, Days days = Days::Today>
std::optional<CString> List(const Visit& visit)
{
    const Books books = BooksOf(visit, days);
    return Data(books, rows(books));
}

// A page about past days. The second and third values of the request may name the first and the last trade date.
template <Rows rows>
std::optional<CString> History(const Visit& visit)
{
    // Loads all days first and narrows them afterwards. A date that the request leaves out keeps
    // the limit that the books came with.
    Books books = BooksOf(visit, Days::All);
    books.firstDate = books.row.NumberOr(1, books.firstDate);
    books.lastDate = books.row.NumberOr(2, books.lastDate);
    // Both limits belong to the range. Only the orders are thinned out here; row functions that
    // read other records must go by firstDate and lastDate themselves, as PlanRows does through
    // Covers.
    std::erase_if(books.orders, [&](const Order& order) {
        return order.tradeDate < books.firstDate || order.tradeDate > books.lastDate;
    });
    return Data(books, rows(books));
}

// Puts several lists into one answer, each in its own Data element. Orders and fills come from the
// listed days, positions from today's books.
template <Rows... positionRows>
std::optional<CString> WholeDay(const Visit& visit)
{
    const Books listed = BooksOf(visit, Days::Listed), today = BooksOf(visit);
    CString sections;
    // Type numbers the sections in sequence: 0 for orders, 1 for fills, then from 2 on the
    // positionRows in the order of the template arguments. Changing that order changes what the
    // client finds under a number.
    int type = 0;
    for (const Rows rows : {OrderRows, FillRows})
        sections += Data(listed, rows(listed), {{"Type", type++}});
    for (const Rows rows : {positionRows...})
        sections += Data(today, rows(today), {{"Type", type++}});
    return sections;
}

// A page whose request names no account: it covers all securities accounts of the sender.
template <Rows rows, Days days = Days::Today>
std::optional<CString> ListOfAll(const Visit& visit)
{
    CString all;
    for (const std::string& account : visit.Accounts(AccountKind::Securities))
        all += rows(BooksOf(visit, account, days));
    // The rows of all accounts stand in a single Data element, which is made from the books of the
    // sender's first account.
    return Data(BooksOf(visit, visit.Account(AccountKind::Securities), Days::Today), all);
}

// Orders that fit the request's values: emerging stocks, trade date, order number, OID. An empty value fits all.
CString ChosenOrderRows(const Books& books)
{
    // Positions of the values in the request. No account comes first here, because ListOfAll takes
    // the accounts from the sender.
    enum { Emerging, TradeDate, OrderNo, OID };
    Books chosen = books;
    const CValues& row = books.row;
    std::erase_if(chosen.orders, [&](const Order& order) {
        // An order goes as soon as one value contradicts it. An empty number falls back to the
        // order's own, which makes the comparison come out equal. So a request with only the date
        // 20240315 keeps the orders of that day, whatever their type, number or OID.
        return (row.Text(Emerging) == "1" && order.request.tradeType != TradeType::Emerging)
               || row.NumberOr(TradeDate, order.tradeDate) != order.tradeDate
               || row.NumberOr(OID, order.oid) != order.oid
               || (!row.Text(OrderNo).empty() && row.Text(OrderNo) != order.OrderNo());
    });
    return OrderRows(chosen);
}

std::optional<CString> AccountText(const Visit& visit)
{
    const Books books = BooksOf(visit);
    const Statement& money = books.statement;
    return Element("Data", {},
                   fmt::format("{} 現金 {} 圈存 {} 權益 {}", books.account, money.cash, money.reserved, money.equity));
}

std::optional<CString> AccountStatus(const Visit& visit)
{
    const Books books = BooksOf(visit);
    // Has no test of its own for the margin: the status is good exactly when MarginCallRows has
    // nothing to list for this account.
    const char* status = MarginCallRows(books).empty() ? "正常" : "保證金不足";
    return Element("Data", {}, fmt::format("{} {} {}", books.Terms().title, books.account, status));
}

// A row for each account: phone and e-mail of its branch.
std::optional<CString> Contacts(const Visit& visit)
{
    CString rows;
    // Each row of the request names one account, and each is checked. One that the sender may not
    // use throws, so the whole page is refused rather than that row left out.
    for (const CValues& row : visit.form.SeveralRows()) {
        const CString account = visit.Account(row.Text(0));
        // The branch is the part of the account before the dash: "5550-123" gives "5550".
        rows += Row({{"BID", account.Left(account.Find('-'))},
                     {"AID", account},
                     {"Phone", "02-5550-1688"},
                     {"Email", "desk@korvan.example"}});
    }
    return Element("Data", {}, rows);
}

// Answers a menu function with the address of a page on the broker's site, which the client then opens.
std::optional<CString> SiteAddress(std::string_view page)
{
    return Element("Data", {}, fmt::format("http://[PELM.HTMLSERVER]/broker/{}", page));
}

// Stores the cost that the customer names for a holding. It changes data although it stands among
// the query pages, so it goes through Transact with the trade key, as one piece of business.
std::optional<CString> OwnCost(const Visit& visit)
{
    enum { Account, StockID, Cost };
    const CValues row = visit.form.OneRow();
    // The cost is read from the request while the lambda is built, before Transact begins. The row
    // is captured by reference, which holds because `noting` is used up within this function.
    const Business noting{row.Text(Account), [&, cost = row.Price(Cost)](const Office& office) {
                              return NoteCost(office, row.Text(Account), row.Text(StockID), cost);
                          }};
    const CBroker::Answers answers = visit.broker.Transact(visit.tradeKey, {&noting, 1});
    // No answers at all means that the connection is cut. Otherwise the single business has a
    // single answer, whose fault, if any, goes into the row.
    if (!answers)
        return std::nullopt;
    return Element("Data", {}, Row(FaultAttributes(answers->front())));
}

}  // namespace

Page FindQueryPage(std::string_view name)
{
    // Built once, at the first call, and only read afterwards, so threads can share it. The keys
    // are literals and outlive the map. Upper and lower case count: ePositionlist and
    // ePositionList are different pages.
    static const std::map<std::string_view, Page> pages = {
        {"eQueryAll", ListOfAll<ChosenOrderRows, Days::Listed>},
        {"eQueryHisOrder", History<OrderRows>},
        {"eIQuery", List<ConditionalOrderRows, Days::All>},
        {"eSAQuery", ListOfAll<SlicedOrderRows>},
        {"eQueryUnderwriting", List<SubscriptionRows>},
        {"eQueryTrade", WholeDay<HoldingRows>},
        {"eQueryTrade2", WholeDay<HoldingRows>},
        {"eMatch", List<FillRows, Days::Listed>},
        {"eMatchSum", List<FillSumRows, Days::Listed>},
        {"eTrans", History<TransactionRows>},
        {"eRtPosition", List<HoldingRows>},
        {"eCredit", List<CreditRow>},
        {"ePositionlist", List<PositionListRows>},
        {"ePositionList", List<CreditRatioRows>},
        {"eUnGains", List<UnrealisedGainRows>},
        {"eGainlist", List<UnrealisedGainRows>},
        {"eTransMoney", List<TransferRows, Days::All>},
        {"ePayMoney", List<SettlementRows, Days::All>},
        {"eSAHisQuery", History<PastSlicedOrderRows>},
        {"eListUnderwriting", List<OfferRow>},
        {"eHisMatch", History<FillRows>},
        {"eRtTrans", List<TransactionRows>},
        {"eGains", History<RealisedGainRows>},
        {"eIavg", OwnCost},
        {"eFundWeb", [](const Visit&) { return SiteAddress("overseas"); }},
        {"eCACenterTrust", [](const Visit&) { return SiteAddress("certificate"); }},
        {"eChangPwdTrust", [](const Visit&) { return SiteAddress("password"); }},
        {"eBankBalance", History<BankMovementRows>},
        {"eQuota", List<QuotaRow>},
        {"eQueryQuota", List<QuotaRow>},
        {"eRtQuota", List<StockQuotaRows>},
        {"eCaveator", List<WarningRows>},
        {"eCaveatorGroup", List<WarningGroupRows>},
        {"etdate", List<CalendarRows>},
        {"eContactPersonal", Contacts},
        {"eAccountStatusHtm", AccountStatus},
        {"eQueryAccountHtm", AccountText},
        {"efQueryAll", List<FuturesOrderRows, Days::Listed>},
        {"efQueryHisOrder", History<OrderRows>},
        {"efIQuery", List<ConditionalOrderRows, Days::All>},
        {"efQueryTrade", WholeDay<PositionRows, CarriedPositionRows>},
        {"efMatch", List<FillRows, Days::Listed>},
        {"efHisMatch", History<FillRows>},
        {"efClosedPosition", History<ClosedPositionRows>},
        {"efPosition", List<PositionRows>},
        {"efPositionSum", List<PositionSumRows>},
        {"efCoverCall", List<CoveredCallRows>},
        {"efQueryMargin", List<MarginRows>},
        {"efEquity", List<EquityText>},
        {"efHisEquity", History<EquityHistoryRows>},
        {"efMarginpress", List<MarginCallRows>},
        {"efDeposit", List<DepositedSecurityRows>},
        {"efPayBankAccount", List<BankAccountRows>},
        {"efWithdrawAmount", List<BankAccountRows>},
        {"efWithdrawBankAccount", List<BankAccountRows>},
        {"efQueryWithdraw", List<TodaysWithdrawalRows>},
        {"efQueryHisWithdraw", History<WithdrawalRows>},
        {"efTrans", History<StatementRowsAndText>},
        {"efmergeTrans", History<StatementText>},
        {"eHKQueryAll", List<OrderRows, Days::Listed>},
        {"eHKQueryHisOrder", History<OrderRows>},
        {"eHKMatch", List<OverseasFillRows, Days::Listed>},
        {"eHKHisMatch", History<OverseasFillRows>},
        {"eHKTrans", History<OverseasTransactionRows>},
        {"eHKRtPosition", List<OverseasHoldingRows>},
        {"eHKBankBalance", List<OverseasBalanceRows>},
        {"eHKBankID", List<OverseasBankRow>},
        {"eHKCurrencyRate", List<CurrencyRateRows>},
        {"eHKPayMoney", List<OverseasPaymentRows>},
        {"eHKQueryWithdraw", List<TodaysWithdrawalRows>},
        {"eHKQueryHisWithdraw", History<WithdrawalRows>},
    };
    // Null makes CPages::Content answer that the page is not offered.
    return pages.contains(name) ? pages.at(name) : nullptr;
}

}  // namespace Pages
