/*
 * Builds requests as functions that the service proxy runs in one of its lanes, and reads typed
 * data back from their results. Such a function gets the broker link, the account and a stop
 * token, and packs the broker's reply into an ITSResult. The type packed there must be the one
 * that the matching reader asks for. Sending and look-ups also use the proxy's reported orders and
 * its orderOrigins to tell which order belongs to which row. The NyTPGet_ functions make no
 * request and read from the proxy directly.
 */
#include "modules/trade/Requests.h"

#include "modules/trade/TradeObject.h"
#include "modules/trade/proxy/OrderSending.h"
#include "modules/trade/proxy/ServiceProxy.h"

namespace {

using Lane = CServiceProxy::Lane;
using Account = const NyTP_ACCOUNT_INFO&;
using Orders = std::vector<NyTP_QUERYORDER_RECORD>;
using Holdings = std::vector<NyTP_HOLDING>;

// The subject that all logins and logouts share, so that only one of them runs at a time.
constexpr const char* session = "session";

// The cast is unchecked, so `service` must be null or a CServiceProxy. Null gives a null request,
// which is why the functions below pass `service` on without a test. The subjects in `turn` make
// jobs that share one wait for each other.
TSRequestPtr Make(ITSObject* service, Lane lane, CServiceProxy::Work work, JobTurn turn = {})
{
    return service ? static_cast<CServiceProxy*>(service)->MakeRequest(lane, std::move(work), std::move(turn))
                   : nullptr;
}

// An error keeps its code and texts but gets no content. On success the content is stored under
// exactly the type `Content`, and Read finds it only under that same type.
template <class Content>
ITSResult ResultOf(BrokerReply<Content> reply)
{
    if (!reply)
        return {reply.error().code, reply.error().errorCode, reply.error().message};
    return ITSResult::Of(*std::move(reply));
}

// Copies the content, because a result is shared and const. A failed request has no content, so it
// gives nullopt just as a wrong type does.
template <class Content>
std::optional<Content> Read(const ITSResult& result)
{
    const Content* content = result.As<Content>();
    return content ? std::optional(*content) : std::nullopt;
}

// Tells whether a record of `tradeType` belongs in the answer to a query for `queried`. The first
// three kinds let every record pass. AllWholeLots takes two kinds, and any other value must match
// exactly.
bool Covers(int queried, int tradeType)
{
    switch (queried) {
    case NyT_TT::AllSecurities:
    case NyT_TT::SubBrokerageQuery:
    case NyTP_TTType::AllDerivatives: return true;
    case NyT_TT::AllWholeLots: return tradeType == NyT_TT::WholeLots || tradeType == NyT_TT::FixedPrice;
    default: return tradeType == queried;
    }
}

// The queries of IBrokerLink take no trade type, so the list is narrowed here. If WholeLots was
// asked for, a FixedPrice record is dropped; with AllWholeLots it stays. An error passes through
// unchanged.
template <class Reply>
ITSResult ResultOf(Reply reply, int tradeType)
{
    if (reply)
        std::erase_if(*reply, [&](const auto& record) { return !Covers(tradeType, record.tradeType); });
    return ResultOf(std::move(reply));
}

// Returns the function with which sending and look-ups find a row's order among those already
// reported. It keeps `service` as a plain pointer, so it must not outlive the service.
FindReported FindReportedBy(ITSObject* service, OrderAction action)
{
    using Reported = std::optional<NyTP_QUERYORDER_RECORD>;
    // A change or cancel refers to an existing order, so the row itself can name it. A new order
    // has to be recognized among the reported ones instead.
    return [=, proxy = static_cast<CServiceProxy*>(service)](const NyTP_ORDER_ROW& row) -> Reported {
        if (action != OrderAction::New)
            return proxy->FindOrder(row.account.accountId, row);
        // The filter keeps the orders that have this product in either leg. IsOrderOf then
        // decides, with the help of the origins noted so far.
        const Orders orders = NyTPGet_QueryAll(service, row.account, {row.product});
        const auto found =
            std::ranges::find_if(orders, [&](const auto& order) { return IsOrderOf(order, row, proxy->orderOrigins); });
        if (found == orders.end())
            return std::nullopt;
        // Without a CID, an equal row of the same sending would be taken for this order, too.
        proxy->orderOrigins.NoteOrder(row.account.accountId, *found, row.cid);
        return *found;
    };
}

// A pointer to a query of IBrokerLink, so that MakeQuery serves holdings and positions alike.
// Calls through it are still virtual and reach the link of the actual broker.
template <class Record>
using Query = BrokerReply<std::vector<Record>> (IBrokerLink::*)(Account, std::stop_token);

template <class Record>
TSRequestPtr MakeQuery(ITSObject* service, Query<Record> query, int tradeType)
{
    return Make(service, Lane::Queries, [=](IBrokerLink& link, Account account, std::stop_token stop) {
        return ResultOf((link.*query)(account, stop), tradeType);
    });
}

// Asks through the proxy's own QueryOrders, unlike MakeQuery, and so leaves the link unused. The
// narrowing by trade type is the same.
TSRequestPtr MakeOrderQuery(ITSObject* service, int tradeType)
{
    return Make(service, Lane::Queries, [=](IBrokerLink&, Account account, std::stop_token stop) {
        return ResultOf(static_cast<CServiceProxy*>(service)->QueryOrders(account, stop), tradeType);
    });
}

// Lists each product once, in the order of first appearance: held records of A, B and A give A, B.
// Records that `isHeld` rejects are skipped before the comparison, so a later held record of the
// same product still counts.
template <class Record, class IsHeld>
std::vector<CString> ProductsOf(const std::vector<Record>& records, IsHeld isHeld)
{
    std::vector<CString> products;
    for (const Record& record : records) {
        if (isHeld(record) && std::ranges::find(products, record.product) == products.end())
            products.push_back(record.product);
    }
    return products;
}

std::optional<ITSResultOrderMatch> WithFills(const std::optional<NyTP_QUERYORDER_RECORD>& order)
{
    return order ? std::optional(ITSResultOrderMatch{*order, FillsOf(*order)}) : std::nullopt;
}

}  // namespace

TSRequestPtr NyTPRequest_Login(ITSObject* service, NyTP_LOGIN_INFO info)
{
    // `info` is taken by value so that this can be filled in before the function below copies it.
    info.client = NyTGetClientInfo();
    return Make(service, Lane::Orders,
                [info](IBrokerLink& link, Account, std::stop_token stop) { return ResultOf(link.LogIn(info, stop)); },
                {{session}});
}

std::optional<ITSResultLogin> NyTPResult_Login(const ITSResult& result)
{
    return Read<ITSResultLogin>(result);
}

TSRequestPtr NyTPRequest_Logout(ITSObject* service, const NyTP_LOGOUT_INFO& info)
{
    // The shared subject only keeps logins and logouts apart, as order requests don't have it.
    // `isLast` is what makes the logout wait for orders being sent.
    return Make(service, Lane::Orders,
                [info](IBrokerLink& link, Account, std::stop_token) {
                    link.LogOut(info);
                    // LogOut reports nothing back, so a logout that has run ends with code 0.
                    return ITSResult();
                },
                {.subjects = {session}, .isLast = true});
}

TSRequestPtr NyTPRequest_ChangePwd(ITSObject* service, const NyTP_CHANGEPWD_INFO& info)
{
    return Make(service, Lane::Queries, [info](IBrokerLink& link, Account, std::stop_token stop) {
        return ResultOf(link.ChangePassword(info, stop));
    });
}

std::optional<ITSResultChangePwd> NyTPResult_ChangePwd(const ITSResult& result)
{
    return Read<ITSResultChangePwd>(result);
}

TSRequestPtr NyTPRequest_CASignCheck(ITSObject* service, const NyTP_CASIGNCHECK& info)
{
    return Make(service, Lane::Queries, [info](IBrokerLink& link, Account, std::stop_token stop) {
        return ResultOf(link.CheckSignature(info, stop));
    });
}

// A complaint by the broker is a successful result with text in it. The three outcomes are nullopt
// for a check that failed, an empty text for an accepted signature, and otherwise the reason for
// the refusal.
std::optional<CString> NyTPResult_CASignCheck(const ITSResult& result)
{
    return Read<CString>(result);
}

TSRequestPtr NyTPRequest_CAFetch(ITSObject* service, const CAInfo& certificate)
{
    return Make(service, Lane::Queries, [certificate](IBrokerLink& link, Account, std::stop_token stop) {
        return ResultOf(link.FetchCertificate(certificate, stop));
    });
}

TSRequestPtr NyTPRequest_TDate(ITSObject* service, int accountKind)
{
    return Make(service, Lane::Queries, [accountKind](IBrokerLink& link, Account, std::stop_token stop) {
        auto reply = link.QueryDates(stop);
        if (reply) {
            // QueryDates isn't told the account kind, so both lists may hold dates of other kinds.
            // Both must be trimmed, or they would disagree.
            const auto isOfOtherKind = [&](const auto& date) { return date.accountKind != accountKind; };
            std::erase_if(reply->dates, isOfOtherKind);
            std::erase_if(reply->accountDates, isOfOtherKind);
        }
        return ResultOf(std::move(reply));
    });
}

std::optional<ITSResultTDate> NyTPResult_TDate(const ITSResult& result)
{
    return Read<ITSResultTDate>(result);
}

TSRequestPtr NyTPRequest_Order(ITSObject* service, const NyTP_ORDER_INFO& info)
{
    JobTurn turn;  // Changes of one order's quantity or price wait for each other. New orders and cancels do not wait.
    // Each row adds its oid as a subject. A price change of orders A and B thus waits for an
    // earlier quantity change of B, but not for one of C.
    if (info.action == OrderAction::Quantity || info.action == OrderAction::Price)
        std::ranges::transform(info.rows, std::back_inserter(turn.subjects), &NyTP_ORDER_ROW::oid);
    return Make(
        service, Lane::Orders,
        [info, service](IBrokerLink& link, Account, std::stop_token stop) {
            // TransmitOrders accepts only rows of one account, while `info` may mix several;
            // SendByAccount stands between the two.
            std::vector<NyTP_ORDER_RESULT> results =
                SendByAccount(link, info, FindReportedBy(service, info.action),
                              static_cast<CServiceProxy*>(service)->orderOrigins, stop);
            // Result i belongs to row i, so the account can be taken from `info.rows`. Rows
            // without a reported order are skipped. The proxy gets the orders before the request
            // ends, so whoever is told of the end can already find them there.
            for (std::size_t i = 0; i < results.size(); ++i) {
                if (results[i].order)
                    static_cast<CServiceProxy*>(service)->TakeAnswered(*results[i].order, info.rows[i].account,
                                                                       info.action);
            }
            return ITSResult::Of(std::move(results));
        },
        std::move(turn));
}

TSRequestPtr NyTPRequest_FindOrders(ITSObject* service, const NyTP_ORDER_INFO& info,
                                    std::vector<std::chrono::milliseconds> pauses)
{
    // A look-up without a pause must not wait for the pauses of others.
    const bool isAtOnce = std::ranges::count(pauses, std::chrono::milliseconds(0)) == std::ssize(pauses);
    // The usual pauses of 2, 3 and 5 seconds contain no zero, and 0 is not 3, so they go to
    // LookUps. A single pause of zero gives 1 and 1, and an empty list 0 and 0; both go to
    // Queries.
    const Lane lane = isAtOnce ? Lane::Queries : Lane::LookUps;
    return Make(service, lane, [info, pauses, service](IBrokerLink& link, Account, std::stop_token stop) {
        return ITSResult::Of(FindUnansweredOrders(link, info, pauses, FindReportedBy(service, info.action),
                                                  static_cast<CServiceProxy*>(service)->orderOrigins, stop));
    });
}

std::optional<std::vector<NyTP_ORDER_RESULT>> NyTPResult_Order(const ITSResult& result)
{
    return Read<std::vector<NyTP_ORDER_RESULT>>(result);
}

TSRequestPtr NyTPRequest_QueryAll(ITSObject* service, const NyTP_QUERY_INFO& info)
{
    return MakeOrderQuery(service, info.tradeType);
}

TSRequestPtr NyTPRequest_TFXQueryAll(ITSObject* service, const NyTP_TFX_QUERY_INFO& info)
{
    return MakeOrderQuery(service, info.tradeType);
}

std::optional<ITSResultQueryOrder> NyTPResult_QueryAll(const ITSResult& result, const NyTP_FILTER_INFO& filter)
{
    const Orders* orders = result.As<Orders>();
    if (!orders)
        return std::nullopt;
    ITSResultQueryOrder list;
    for (const NyTP_QUERYORDER_RECORD& order : *orders) {
        // Update needs the flag, but nobody reads it here. If a key occurs twice, the later record
        // replaces the earlier one and keeps its place.
        if (bool isNew = false; filter.Passes(order))
            list.Update(order, isNew);
    }
    return list;
}

// Queries the orders, whose details include the fills. That way the lists of orders and fills always agree.
TSRequestPtr NyTPRequest_QueryMatch(ITSObject* service, const NyTP_QUERY_INFO& info)
{
    return NyTPRequest_QueryAll(service, info);
}

std::optional<ITSResultQueryMatch> NyTPResult_QueryMatch(const ITSResult& result, const NyTP_FILTER_INFO& filter)
{
    // The content is a list of orders, not of fills, because NyTPRequest_QueryMatch makes an order
    // query. The fills are taken out of each order below.
    const Orders* orders = result.As<Orders>();
    if (!orders)
        return std::nullopt;
    ITSResultQueryMatch list;
    for (const NyTP_QUERYORDER_RECORD& order : *orders) {
        for (const NyTP_QUERYMATCH_RECORD& fill : FillsOf(order)) {
            // The filter looks at the product of the fill itself, not at that of its order.
            if (bool isNew = false; filter.Passes(fill))
                list.Update(fill, isNew);
        }
    }
    return list;
}

TSRequestPtr NyTPRequest_QueryHolding(ITSObject* service)
{
    // AllSecurities lets every record pass Covers, so the broker's list of holdings stays whole.
    return MakeQuery(service, &IBrokerLink::QueryHoldings, NyT_TT::AllSecurities);
}

std::optional<Holdings> NyTPResult_QueryHolding(const ITSResult& result, const NyTP_FILTER_INFO& filter)
{
    auto holdings = Read<Holdings>(result);
    if (holdings && !filter.product.empty())
        std::erase_if(*holdings, [&](const NyTP_HOLDING& holding) { return holding.product != filter.product; });
    return holdings;
}

TSRequestPtr NyTPRequest_TFXQueryOI(ITSObject* service, const NyTP_TFX_QUERYOI_INFO& info)
{
    return MakeQuery(service, &IBrokerLink::QueryPositions, info.tradeType);
}

std::optional<ITSResultTFXQueryOI> NyTPResult_TFXQueryOI(const ITSResult& result, const NyTP_FILTER_INFO& filter)
{
    auto positions = Read<ITSResultTFXQueryOI>(result);
    if (positions && !filter.product.empty())
        std::erase_if(*positions, [&](const NyTP_TFX_QUERYOI_REC& position) {
            // Dropped only if neither leg matches: a filter for X keeps a position in X and Y
            // whichever leg comes first.
            return position.product != filter.product && position.product2 != filter.product;
        });
    return positions;
}

TSRequestPtr NyTPRequest_TFXQueryMyOI(ITSObject* service)
{
    return NyTPRequest_TFXQueryOI(service);
}

std::optional<std::vector<CString>> NyTPResult_QueryMyHolding(const ITSResult& result)
{
    const auto* holdings = result.As<Holdings>();
    if (!holdings)
        return std::nullopt;
    // A holding may be in the list although nothing is left of it. It counts as soon as one group
    // has a nonzero `today`.
    return ProductsOf(*holdings, [](const NyTP_HOLDING& holding) {
        return std::ranges::any_of(holding.groups, [](const HoldingSlots& group) { return group.today != 0; });
    });
}

std::optional<std::vector<CString>> NyTPResult_TFXQueryMyOI(const ITSResult& result)
{
    const auto* positions = result.As<ITSResultTFXQueryOI>();
    if (!positions)
        return std::nullopt;
    // ProductsOf reads only `product`, so a position with two legs must be split first, or its
    // second product would be lost.
    return ProductsOf(LegsOf(*positions), [](const auto& position) { return position.quantity != 0; });
}

TSRequestPtr NyTPRequest_HKQueryMergeOrder(ITSObject* service)
{
    // Covers lets every record pass for this kind, so nothing is removed from the proxy's answer.
    return MakeOrderQuery(service, NyT_TT::SubBrokerageQuery);
}

TSRequestPtr NyTPRequest_HKQueryHolding(ITSObject* service)
{
    return MakeQuery(service, &IBrokerLink::QueryHoldings, NyT_TT::SubBrokerageQuery);
}

std::optional<ITSResultHKHolding> NyTPResult_HKQueryHolding(const ITSResult& result)
{
    // Both holding queries store the same type, so one reader serves them.
    return NyTPResult_QueryHolding(result);
}

TSRequestPtr NyTPRequest_QueryTrade(ITSObject* service)
{
    return NyTPRequest_QueryAll(service);
}

TSRequestPtr NyTPRequest_TFX_QueryTrade(ITSObject* service)
{
    return NyTPRequest_TFXQueryAll(service);
}

TSRequestPtr NyTPRequest_QueryContact(ITSObject* service)
{
    // A link that doesn't override QueryContact answers NotOffered, which arrives here as a failed
    // result.
    return Make(service, Lane::Queries, [](IBrokerLink& link, Account account, std::stop_token stop) {
        return ResultOf(link.QueryContact(account, stop));
    });
}

TSRequestPtr NyTPRequest_MIXQueryData(ITSObject* service, cstr page, std::vector<CString> parameters)
{
    return Make(service, Lane::Queries,
                [page, parameters = std::move(parameters)](IBrokerLink& link, Account account, std::stop_token stop) {
                    return ResultOf(link.QueryPage(account, page, parameters, stop));
                });
}

std::optional<CString> NyTPResult_MIXQueryData(const ITSResult& result)
{
    // Pages, contacts and signature checks all store a CString. The type therefore can't tell them
    // apart, and the caller must know which request the result came from.
    return Read<CString>(result);
}

std::optional<ITSResultOrderMatch> NyTPGet_QueryOrderMatch(ITSObject* service, Account account, cstr key)
{
    // Gives nullopt both without a service and when the proxy knows no such order.
    return service ? WithFills(static_cast<CServiceProxy*>(service)->FindOrder(account.accountId, key)) : std::nullopt;
}

std::optional<ITSResultOrderMatch> NyTPGet_QueryOrderMatch2(ITSObject* service, Account account,
                                                            const NyTP_ORDER_TERMS& named)
{
    return service ? WithFills(static_cast<CServiceProxy*>(service)->FindOrder(account.accountId, named))
                   : std::nullopt;
}

Orders NyTPGet_QueryAll(ITSObject* service, Account account, const NyTP_FILTER_INFO& filter)
{
    // Without a service the list is empty, so callers can't tell this from an account without
    // orders.
    return service ? static_cast<CServiceProxy*>(service)->FindOrders(account.accountId, filter) : Orders();
}

std::optional<ITSResultTFXQueryOI> NyTPGet_TFXQueryOI(ITSObject* service, Account account)
{
    return service ? static_cast<CServiceProxy*>(service)->FindPositions(account.accountId) : std::nullopt;
}
