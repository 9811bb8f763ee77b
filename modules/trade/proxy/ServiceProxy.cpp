/*
 * Stands between the client and one broker link, and keeps a cache of orders and positions for
 * each account. Requests run on queues and reach the link from there; what they bring back through
 * QueryOrders and TakeAnswered goes into the same cache as the broker's own reports from
 * OnAccountUpdate. What is new is posted as a TradeNotice. The cache is changed under its guard,
 * and notices are posted after the guard is released.
 */
#include "modules/trade/proxy/ServiceProxy.h"

#include "modules/quotes/Connection.h"
#include "modules/trade/messages/AccountReports.h"
#include "modules/trade/messages/MessageFeed.h"
#include "modules/trade/proxy/QueuedRequest.h"

namespace {

// Seven changed orders are still listed one by one; with eight, the notice asks for a query of
// everything.
constexpr std::size_t mostOrdersInANotice = 7;
constexpr std::size_t mostOrderRequests = 32;  // the highest number of order requests that run at the same time

// The returned test refers to `account` and must not outlive it. IDs that differ only in case are
// the same account, if the kind is equal too.
auto IsSameAs(const NyTP_ACCOUNT_INFO& account)
{
    return [&](const NyTP_ACCOUNT_INFO& other) {
        return other.kind == account.kind && EqualsNoCase(other.accountId, account.accountId);
    };
}

OrderRef RefTo(const NyTP_QUERYORDER_RECORD& order)
{
    if (order.tradeType == NyTP_TTType::SubBrokerage)
        return {NyT_TT::SubBrokerage, order.key, order.oid, order.tradeDate};
    const bool isCombination = order.tradeType == NyTP_TTType::OptionCombination;
    return {isCombination ? NyT_TT::OptionCombination : order.tradeType, order.key, order.oid, order.tradeDate};
}

// `firstNewDetail` is an index and may be at most the number of details. With three details and an
// index of 2, only the third is looked at; with 3, none is.
bool HasNewFill(const OrderUpdate& update)
{
    return std::any_of(update.order.details.begin() + static_cast<std::ptrdiff_t>(update.firstNewDetail),
                       update.order.details.end(),
                       [](const NyTP_ORDER_DETAIL& detail) { return detail.action == DetailAction::Fill; });
}

TradeNotice NoticeOf(const AccountUpdate& update)
{
    if (update.isWholeDay || update.orders.size() > mostOrdersInANotice)
        return {.kind = TradeNotice::QueryAll, .orders = 1, .fills = 1};

    // Reports a single order by its order number, as TradeNotice::One. An order that was refused at once has no number.
    if (update.orders.size() == 1 && !update.orders[0].order.orderNo.empty()) {
        const NyTP_QUERYORDER_RECORD& order = update.orders[0].order;
        return {.kind = TradeNotice::One,
                .one = {RefTo(order), order.product, order.product2, order.orderNo, HasNewFill(update.orders[0])}};
    }
    // Also takes a single order without a number, which can be named by its key. An update without
    // orders gives an empty list.
    TradeNotice notice{TradeNotice::Several};
    for (const OrderUpdate& changed : update.orders)
        notice.list.push_back(RefTo(changed.order));
    return notice;
}

}  // namespace

// The configuration must be read before `m_link` takes the link over.
CServiceProxy::CServiceProxy(std::unique_ptr<IBrokerLink> link, NoticePoster post)
    : m_config(link->Config())
    , m_post(std::move(post))
    , m_link(std::move(link))
    , m_queues{std::make_shared<CWorkQueue>(mostOrderRequests), std::make_shared<CWorkQueue>(2),
               std::make_shared<CWorkQueue>(1)}
{
    serviceType = m_config.supportTrade;
    // Comes last, because from here on the link can call back into this object, which then needs
    // its queues and its cache.
    m_link->Start(*this);
}

CServiceProxy::~CServiceProxy()
{
    // Queued work holds a plain reference to the link, so the queues are closed before the link is
    // deleted.
    for (const auto& queue : m_queues)
        queue->Close();
    m_link.reset();
}

void CServiceProxy::AddAccount(NyTP_ACCOUNT_INFO account)
{
    // The password is removed before the account is stored, so GetAccounts can't hand it out.
    account.password.clear();
    m_accounts.With([&](auto& accounts) {
        if (const auto known = std::ranges::find_if(accounts, IsSameAs(account)); known != accounts.end())
            *known = account;
        else
            accounts.push_back(account);
    });
}

void CServiceProxy::RemoveAccount(const NyTP_ACCOUNT_INFO& account)
{
    m_accounts.With([&](auto& accounts) { std::erase_if(accounts, IsSameAs(account)); });
}

void CServiceProxy::ClearAccounts()
{
    m_accounts.Exchange({});
    m_certificates.Exchange({});
}

// True if an open order is in the cache that no report has brought, but only a query or an answer.
// Such an order suggests that reports don't arrive.
bool CServiceProxy::LacksReports() const
{
    return m_cache.With([](const Cache& cache) {
        return std::ranges::any_of(cache | std::views::values, [](const AccountCache& known) {
            return std::ranges::any_of(known.orders.GetAll(), [&](const NyTP_QUERYORDER_RECORD& order) {
                return StageOf(order) == OrderStage::Open && !known.reported.contains(order.key);
            });
        });
    });
}

void CServiceProxy::AddCertificate(const CAInfo& certificate)
{
    m_certificates.With([&](auto& known) { known[{certificate.accountKind, certificate.uid}] = certificate; });
}

std::optional<CAInfo> CServiceProxy::GetCertificate(int accountKind, cstr uid) const
{
    return m_certificates.With([&](const auto& known) {
        const auto found = known.find({accountKind, uid});
        return found != known.end() ? std::optional(found->second) : std::nullopt;
    });
}

// The lane's number is the index of its queue. The link is bound as the first argument of the
// work, by reference, which leaves the account and the stop token for CQueuedRequest to pass.
TSRequestPtr CServiceProxy::MakeRequest(Lane lane, Work work, JobTurn turn)
{
    return std::make_shared<CQueuedRequest>(m_queues[static_cast<int>(lane)], std::move(turn),
                                            std::bind_front(std::move(work), std::ref(*m_link)));
}

BrokerReply<std::vector<NyTP_QUERYORDER_RECORD>> CServiceProxy::QueryOrders(const NyTP_ACCOUNT_INFO& account,
                                                                            std::stop_token stop)
{
    auto listed = m_link->QueryOrders(account, stop);
    if (!listed)
        return listed;
    for (NyTP_QUERYORDER_RECORD& order : *listed)
        order.accountId = account.accountId;  // the list need not repeat it
    AccountUpdate news{account};
    // Merges the list into the cache and returns the cache's orders instead of the broker's, so
    // the caller sees them with their keys.
    m_cache.With([&](Cache& cache) {
        CDayOrders& orders = cache[account.accountId].orders;
        for (NyTP_QUERYORDER_RECORD& changed : orders.TakeWholeDay(*listed, NyDGetServerDate()))
            news.orders.push_back({std::move(changed)});
        *listed = orders.GetAll();
    });
    // No notice is posted if the list has brought nothing new.
    if (!news.orders.empty())
        Post(account, NoticeOf(news));
    return listed;
}

void CServiceProxy::TakeAnswered(const NyTP_QUERYORDER_RECORD& order, const NyTP_ACCOUNT_INFO& account,
                                 OrderAction action)
{
    AccountUpdate news{account};
    m_cache.With([&](Cache& cache) {
        CDayOrders& orders = cache[account.accountId].orders;
        const NyTP_QUERYORDER_RECORD* known = orders.FindSame(order);
        // The answer to a new order may say little, so what is known already counts more.
        const bool isNeeded = action == OrderAction::New ? !known : known != nullptr;
        if (isNeeded)
            news.orders.push_back({orders.Take(order)});
    });
    if (!news.orders.empty())
        Post(account, NoticeOf(news));
}

std::vector<NyTP_QUERYORDER_RECORD> CServiceProxy::FindOrders(cstr accountId, const NyTP_FILTER_INFO& filter) const
{
    return m_cache.With([&](const Cache& cache) {
        std::vector<NyTP_QUERYORDER_RECORD> orders;
        if (const auto known = cache.find(accountId); known != cache.end())
            std::ranges::copy_if(known->second.orders.GetAll(), std::back_inserter(orders),
                                 [&](const NyTP_ORDER_TERMS& order) { return filter.Passes(order); });
        return orders;
    });
}

// nullopt means that nothing is cached for the account, which is not the same as having no
// positions.
std::optional<ITSResultTFXQueryOI> CServiceProxy::FindPositions(cstr accountId) const
{
    return m_cache.With([&](const Cache& cache) {
        return cache.contains(accountId) ? std::optional(cache.at(accountId).positions) : std::nullopt;
    });
}

void CServiceProxy::OnAccountUpdate(const AccountUpdate& update)
{
    for (const OrderUpdate& changed : update.orders)
        orderOrigins.NoteOrder(update.account.accountId, changed.order, changed.order.cid);
    // Must run before Remember, which replaces the cached details that it compares with and clears
    // the mark of the gap.
    const AccountUpdate missed = FindMissed(update);
    // Remember writes keys into the orders and may move `firstNewDetail`, so it gets a copy.
    AccountUpdate news = update;
    Remember(news);
    Post(update.account, NoticeOf(news));
    PublishAccountReports(news);
    PushAccountReports(missed);
}

void CServiceProxy::OnLineChanged(BrokerLine line)
{
    SetMessageLine(line);
    if (line != BrokerLine::Up) {
        // Marks the cached accounts, so that the next whole day is searched for reports that were
        // missed.
        return m_cache.With([](Cache& cache) {
            for (AccountCache& known : cache | std::views::values)
                known.hasGap = true;
        });
    }
    for (const NyTP_ACCOUNT_INFO& account : GetAccounts())
        Post(account, {.kind = TradeNotice::Link, .code = TradeNotice::linkIsUp, .flag = 1});
}

// Finds the reports that came while the connection was lost. The broker then sends the whole day again, but the user
// already knows the rest.
AccountUpdate CServiceProxy::FindMissed(const AccountUpdate& update) const
{
    AccountUpdate missed{update.account};
    m_cache.With([&](const Cache& cache) {
        const auto known = cache.find(update.account.accountId);
        if (!update.isWholeDay || known == cache.end() || !known->second.hasGap)
            return;
        for (const OrderUpdate& now : update.orders) {
            const NyTP_QUERYORDER_RECORD* before = known->second.orders.FindSame(now.order);
            // The cached details are those already told. With two cached and four listed now, the
            // report starts at index 2; an unknown order starts at 0.
            const std::size_t told = before ? before->details.size() : 0;
            if (told < now.order.details.size())
                missed.orders.push_back({now.order, told});
        }
    });
    return missed;
}

// Stores the update, and gives its orders the keys by which they are known. An acceptance that comes after another
// report of its order has nothing new: the user must not read that a cancelled order was accepted.
void CServiceProxy::Remember(AccountUpdate& update)
{
    m_cache.With([&](Cache& cache) {
        AccountCache& known = cache[update.account.accountId];
        known.positions = update.positions;
        if (!update.isWholeDay) {
            for (auto& [order, firstNewDetail] : update.orders) {
                // The key comes from the cached order, so a later report of the same order is
                // found under the same one.
                order.key = known.orders.Take(order).key;
                const bool isFirst = known.reported.insert(order.key).second;
                // Moves the index past the only detail, so it counts as already told. The order
                // itself stays in the update.
                if (!isFirst && order.details.size() == 1 && order.details[0].action == DetailAction::New)
                    firstNewDetail = 1;
            }
            return;
        }
        std::vector<NyTP_QUERYORDER_RECORD> listed;
        std::ranges::transform(update.orders, std::back_inserter(listed), &OrderUpdate::order);
        known.orders.TakeWholeDay(listed, NyDGetServerDate());
        // After a whole day, all cached orders count as reported, also those that first came from
        // a query.
        for (const NyTP_QUERYORDER_RECORD& order : known.orders.GetAll())
            known.reported.insert(order.key);
        // Only a whole day closes the gap; a single report leaves the mark, because others may
        // still be missing.
        known.hasGap = false;
    });
}

void CServiceProxy::Post(const NyTP_ACCOUNT_INFO& account, TradeNotice notice)
{
    // Notices are dropped unless the state is In. The cache is already up to date then, so a later
    // query still finds the orders.
    if (m_state != ConnState::In)
        return;
    notice.tsid = m_config.tsid;
    notice.accountId = account.accountId;
    notice.accountKind = account.kind;
    m_post(std::move(notice));
}
