/*
 * Keeps a copy of one account's orders, indexed by key, and brings it up to date from the trade
 * proxy. Query sets the service and account that the other calls read from, and sends the request.
 * TakeAnswer then matches the cookie, reads the orders again and tells whether a few or all of
 * them must be redrawn, while LookUp refreshes a single order in between. The list and its index
 * must change together, so changes go through Assign and Store.
 */
#include "trade/reports/AccountDay.h"

#include "modules/quotes/Connection.h"
#include "modules/trade/logic/DealMgr.h"
#include "platform/resources/Resources.h"
#include "trade/reports/ReportColumns.h"

#include <utility>

namespace {

constexpr UINT IDS_ERROR_CODE = 37438;  // 錯誤代碼
constexpr UINT IDS_ERROR_TEXT = 37439;  // 錯誤訊息
constexpr UINT IDS_NO_RESULT = 37490;   // 系統錯誤-無法取得結果

constexpr std::size_t mostChangesOneByOne = 100;

TSRequestPtr MakeRequest(ITSObject* service, int accountKind)
{
    switch (MarketOfAccount(accountKind).value_or(ReportMarket::Stock)) {
    case ReportMarket::FutOpt: return NyTPRequest_TFXQueryAll(service);
    case ReportMarket::Overseas: return NyTPRequest_HKQueryMergeOrder(service);
    default: return NyTPRequest_QueryAll(service);
    }
}

CString DescribeFailure(const ITSResult* result)
{
    // Covers a request that could not be sent, for which Fail gets null, and an answer that was
    // rejected without an error code.
    if (!result || result->GetResultCode() == 0)
        return LoadString(IDS_NO_RESULT);
    CString message = result->GetMessage();
    CDealMgr::XferErrorCode(result->GetResultCode(), message);
    const CString code =
        result->GetErrorCode().empty() ? CString(std::to_string(result->GetResultCode())) : result->GetErrorCode();
    return fmt::format("{}:{}\n{}:{}", LoadString(IDS_ERROR_CODE), code, LoadString(IDS_ERROR_TEXT), message);
}

// HasEnded: true once the trading day after the order's own has begun. The trade date changes earlier, in the
// afternoon.
bool HasEnded(const NyTP_QUERYORDER_RECORD& record)
{
    // An example: the record has trade date 3 and GetOrderTDate gives 4. While the server date is
    // still 3 the order is kept; from 4 on it has ended. If no trade date can be found, the order
    // is kept, too.
    COrder order;
    order.ImportQueryResData(record);
    return DealMgr()->GetOrderTDate(&order) && order.tradeDate > record.tradeDate
           && order.tradeDate <= NyDGetServerDate();
}

}  // namespace

bool CAccountDay::Query(cstr tsid, const NyTP_ACCOUNT_INFO& account, HWND window)
{
    // Ends the running query before the account changes, because TakeAnswer would read the orders
    // of the new account for an old answer. Known orders stay, so a caller that changes the
    // account calls Forget first.
    m_query.Cancel();
    m_service = DealMgr()->GetTSObject(tsid);
    m_account = {account.kind, account.accountId};
    if (!m_isKnown && m_failure.empty())
        Assign(NyTPGet_QueryAll(m_service, m_account));

    if (!m_query.Start(m_service, MakeRequest(m_service, account.kind), account, {window}))
        Fail(nullptr);
    return IsAsking();
}

CAccountDay::Answer CAccountDay::TakeAnswer(LPARAM cookie)
{
    const std::optional<TSResultPtr> taken = m_query.TakeResult(cookie);
    if (!taken)
        return {Answer::Outdated};
    const TSResultPtr& result = *taken;
    if (!result || !NyTPResult_QueryAll(*result)) {
        Fail(result.get());
        return {Answer::Failed};
    }
    m_failure.clear();
    // Reads the orders from the proxy, because they may have changed since the answer was made.
    return Take(NyTPGet_QueryAll(m_service, m_account));
}

// Reads from the proxy and sends nothing. The pointer leads into m_orders, so it is valid only
// until the next order is stored or the list is replaced.
const CAccountDay::Record* CAccountDay::LookUp(cstr key)
{
    auto found = NyTPGet_QueryOrderMatch(m_service, m_account, key);
    return m_isKnown && found ? &Store(std::move(found->order)) : nullptr;
}

const CAccountDay::Record* CAccountDay::Find(cstr key) const
{
    const auto place = m_places.find(key);
    return place != m_places.end() ? &m_orders[place->second] : nullptr;
}

void CAccountDay::Forget()
{
    m_query.Cancel();
    Assign({});
    // Must follow Assign, which marks even an empty list as known.
    m_isKnown = false;
    m_failure.clear();
}

// Stores why a query failed. The orders known before are kept, except those whose day has ended.
void CAccountDay::Fail(const ITSResult* result)
{
    m_query.Cancel();
    const bool wasKnown = m_isKnown;
    std::vector<Record> orders = std::move(m_orders);
    std::erase_if(orders, HasEnded);
    Assign(std::move(orders));
    // If no order is left, the day counts as unknown, so the next good answer is reported as
    // WholeDay.
    m_isKnown = wasKnown && !m_orders.empty();
    m_failure = DescribeFailure(result);
}

CAccountDay::Answer CAccountDay::Take(std::vector<Record> orders)
{
    std::vector<Record> changed;
    std::size_t continued = 0;  // how many of the known orders still exist
    for (const Record& order : orders) {
        const Record* known = Find(order.key);
        continued += known != nullptr;
        if (!known || *known != order)
            changed.push_back(order);
    }
    // An example: A, B and C are known. An answer with A, a changed B, C and a new D gives
    // FewChanges with B and D. An answer without C continues only two of three orders, so the
    // whole list is replaced.
    if (!m_isKnown || continued < m_orders.size() || changed.size() > mostChangesOneByOne) {
        Assign(std::move(orders));
        return {Answer::WholeDay};
    }
    for (const Record& order : changed)
        Store(order);
    return {Answer::FewChanges, std::move(changed)};
}

void CAccountDay::Assign(std::vector<Record> orders)
{
    m_orders = std::move(orders);
    m_isKnown = true;
    m_places.clear();
    for (std::size_t place = 0; place < m_orders.size(); ++place)
        m_places[m_orders[place].key] = place;
}

const CAccountDay::Record& CAccountDay::Store(Record order)
{
    // The size before the insertion is the place that a new order will get. A known key keeps its
    // place, so the order of the list doesn't change.
    const auto [place, isNew] = m_places.try_emplace(order.key, m_orders.size());
    if (isNew)
        m_orders.emplace_back();
    return m_orders[place->second] = std::move(order);
}
