/*
 * Sends orders and changes to the broker, and settles what became of them from three sources: his
 * direct answer, the reports looked up through `findReported`, and his lists of orders.
 * SendByAccount splits the rows by account and runs TransmitAndWatch for each part, where a report
 * can end the wait for a late answer. FindUnansweredOrders then works in rounds on rows whose
 * outcome is open. Both write what they learn into `origins`, and a sending must be noted there
 * before it leaves, or a listed order without a CID can't be matched to it later.
 */
#include "modules/trade/proxy/OrderSending.h"

#include <cmath>
#include <condition_variable>
#include <thread>

namespace {

// Keeps positions instead of rows, so that results can go back to the caller's order. Rows of
// accounts A, B, A give A: 0, 2 and B: 1. Rows without an account ID form a group of their own.
std::map<CString, std::vector<std::size_t>> IndexesByAccount(const std::vector<NyTP_ORDER_ROW>& rows)
{
    std::map<CString, std::vector<std::size_t>> indexes;
    for (std::size_t i = 0; i < rows.size(); ++i)
        indexes[rows[i].account.accountId].push_back(i);
    return indexes;
}

// Waits for the given time. False when `stop` was requested.
bool Pause(std::chrono::milliseconds time, std::stop_token stop)
{
    // Nothing notifies this condition, so the mutex can be local: the wait ends by time or by the
    // stop token.
    std::mutex mutex;
    std::unique_lock lock(mutex);
    return !std::condition_variable_any().wait_for(lock, stop, time, [&] { return stop.stop_requested(); });
}

constexpr double tolerance = 1e-4;

// True when the order has no open quantity left.
bool IsOver(const NyTP_QUERYORDER_RECORD& order)
{
    return order.qtyMatched + order.qtyCancelled >= order.qtyOrdered;
}

// Compares the broker's order with the row as it was before the change. Ordered minus current
// quantity counts as already cancelled: with 1000 ordered and 800 current, 200 cancelled shows no
// effect yet, but 300 does. A cancel must also leave nothing open.
bool HasChanged(const NyTP_QUERYORDER_RECORD& order, const NyTP_ORDER_ROW& before, OrderAction action)
{
    if (action == OrderAction::Price)
        return std::abs(order.price - before.newPrice) < tolerance;
    const bool isLess = order.qtyCancelled > before.qtyOrdered - before.qtyCurrent;
    return isLess && (action == OrderAction::Quantity || IsOver(order));
}

NyTP_ORDER_RESULT ResultOf(const NyTP_QUERYORDER_RECORD& order)
{
    // An accepted result carries the whole order, a refused one the broker's code and text, or the
    // state text if he gave no other.
    if (StageOf(order) != OrderStage::Refused)
        return {SendState::Accepted, 0, {}, order.orderNo, order.oid, order};
    return {SendState::Refused, order.code, order.codeText.empty() ? order.stateText : order.codeText, order.orderNo,
            order.oid};
}

// The outcome of an order or change, read from the broker's list of orders. nullopt: no effect of the change so far.
std::optional<NyTP_ORDER_RESULT> OutcomeOf(const NyTP_QUERYORDER_RECORD& order, const NyTP_ORDER_ROW& sent,
                                           OrderAction action)
{
    if (action == OrderAction::New)
        return ResultOf(order);
    // Must come before IsOver, since a cancel that worked also ends the order and would otherwise
    // read as refused. An order of 1000 that was filled completely, with nothing cancelled, gets
    // past this test and counts as a refused cancel.
    if (HasChanged(order, sent, action))
        return NyTP_ORDER_RESULT{SendState::Accepted, 0, {}, order.orderNo, order.oid};
    if (IsOver(order))
        return NyTP_ORDER_RESULT{SendState::Refused, 0, {}, order.orderNo, order.oid};
    return std::nullopt;
}

// True when the order may be from an earlier trading day. The broker's lists show the current day only, so a missing
// order proves nothing then.
bool MayBeOfPastDay(IBrokerLink& link, const NyTP_ORDER_ROW& row, std::stop_token stop)
{
    const auto answer = link.QueryDates(stop);
    // Without an answer the day is in doubt, so this returns true and the caller leaves the row
    // Unknown instead of Missing.
    return !answer || std::ranges::any_of(answer->dates, [&](const NyTP_TDATE_RECORD& current) {
        return current.accountKind == row.account.kind && current.date > row.tradeDate;
    });
}

// The outcome of an order or change as the broker has reported it. nullopt: he has reported nothing so far.
std::optional<NyTP_ORDER_RESULT> ReportedResult(const NyTP_ORDER_ROW& row, OrderAction action,
                                                const FindReported& findReported)
{
    const auto order = findReported(row);
    // A reported order that is over but doesn't show the change gives nullopt here, so this path
    // never turns a change into a refusal.
    const bool tellsMore = order && (action == OrderAction::New || HasChanged(*order, row, action));
    return tellsMore ? OutcomeOf(*order, row, action) : std::nullopt;
}

// All or nothing: one row without a report gives nullopt, because the result ends the wait for the
// whole transmission.
std::optional<std::vector<NyTP_ORDER_RESULT>> ReportedResults(const NyTP_ORDER_INFO& info,
                                                              const FindReported& findReported)
{
    std::vector<NyTP_ORDER_RESULT> results;
    for (const NyTP_ORDER_ROW& row : info.rows) {
        const auto result = ReportedResult(row, info.action, findReported);
        if (!result)
            return std::nullopt;
        results.push_back(*result);
    }
    return results;
}

// An order that was refused at once may have neither number, and then there is nothing to know it
// by.
void NoteOrigin(COrderOrigins& origins, const NyTP_ORDER_ROW& row, const NyTP_ORDER_RESULT& result)
{
    if (!result.orderNo.empty() || !result.oid.empty())
        origins.NoteOrder(row.account.accountId, {.product = row.product, .orderNo = result.orderNo, .oid = result.oid},
                          row.cid);
}

// Blocks until the broker answers, every row has been reported, or `stop` is requested. The last
// two reach TransmitOrders through `isSettled`.
std::vector<NyTP_ORDER_RESULT> TransmitAndWatch(IBrokerLink& link, const NyTP_ORDER_INFO& info,
                                                const FindReported& findReported, std::stop_token stop)
{
    constexpr std::chrono::seconds timeToAnswer(1);
    std::optional<std::vector<NyTP_ORDER_RESULT>> reported;
    std::stop_source isSettled;
    const std::stop_callback passOn(stop, [&] { isSettled.request_stop(); });
    // Looks once a second. `reported` needs no lock, because the calling thread reads it only
    // after the join.
    std::jthread watch([&](std::stop_token isAnswered) {
        while (!reported && Pause(timeToAnswer, isAnswered))
            reported = ReportedResults(info, findReported);
        if (reported)
            isSettled.request_stop();
    });
    std::vector<NyTP_ORDER_RESULT> answered = link.TransmitOrders(info, isSettled.get_token());
    watch.request_stop();
    watch.join();
    if (reported)
        return *reported;
    // Rows that the answer leaves out become Unknown with code 0. They aren't errors, so the loop
    // below leaves them as they are.
    answered.resize(info.rows.size(), {SendState::Unknown});
    for (std::size_t i = 0; i < answered.size(); ++i) {
        // An error of the whole answer, such as that the broker is busy, gives way to his report.
        const bool isError = answered[i].state == SendState::Unknown && answered[i].code != 0;
        if (const auto told = isError ? ReportedResult(info.rows[i], info.action, findReported) : std::nullopt)
            answered[i] = *told;
    }
    return answered;
}

}  // namespace

std::vector<NyTP_ORDER_RESULT> SendByAccount(IBrokerLink& link, const NyTP_ORDER_INFO& info,
                                             const FindReported& findReported, COrderOrigins& origins,
                                             std::stop_token stop)
{
    // These values remain if a stop was requested before anything left; otherwise every row gets
    // its own result below.
    std::vector<NyTP_ORDER_RESULT> results(info.rows.size(), {SendState::NotSent, TradeError::NoConnection});
    if (stop.stop_requested())
        return results;
    const auto send = [&](const std::vector<std::size_t>& indexes) {
        NyTP_ORDER_INFO part{info.action};
        for (const std::size_t index : indexes) {
            part.rows.push_back(info.rows[index]);
            origins.NoteSending(info.rows[index].cid);
        }
        std::vector<NyTP_ORDER_RESULT> answered = TransmitAndWatch(link, part, findReported, stop);
        for (std::size_t i = 0; i < indexes.size(); ++i) {
            // Comes before the move, which empties the numbers that it reads.
            NoteOrigin(origins, part.rows[i], answered[i]);
            results[indexes[i]] = std::move(answered[i]);
        }
    };
    // One thread for each further account, so that a late answer delays no other account
    std::vector<std::jthread> others;
    // The threads hold references into `parts`, so it must live until they have ended. They write
    // to different elements of `results` and need no lock for that.
    const auto parts = IndexesByAccount(info.rows);
    for (const auto& indexes : parts | std::views::values | std::views::drop(1))
        others.emplace_back(send, std::cref(indexes));
    if (!parts.empty())
        send(parts.begin()->second);
    // Joins the threads. Without it, `results` would be returned while they still write to it.
    others.clear();
    return results;
}

std::vector<NyTP_ORDER_RESULT> FindUnansweredOrders(IBrokerLink& link, const NyTP_ORDER_INFO& info,
                                                    std::span<const std::chrono::milliseconds> pauses,
                                                    const FindReported& findReported, COrderOrigins& origins,
                                                    std::stop_token stop)
{
    const std::vector<NyTP_ORDER_ROW>& rows = info.rows;
    const auto isMeant = [&](const NyTP_QUERYORDER_RECORD& order, const NyTP_ORDER_ROW& row) {
        return info.action == OrderAction::New ? IsOrderOf(order, row, origins) : IsNamed(order, row);
    };
    std::vector<NyTP_ORDER_RESULT> results(rows.size(), {SendState::Unknown});
    // Counts the lists that didn't settle a row. Missing needs one in every round, so with three
    // pauses a single failed query leaves the row Unknown.
    std::vector<std::size_t> timesMissing(rows.size());
    const auto isAnyUnknown = [&] {
        return std::ranges::count(results, SendState::Unknown, &NyTP_ORDER_RESULT::state) > 0;
    };

    for (const auto pause : pauses) {
        if (!isAnyUnknown() || !Pause(pause, stop))
            break;
        // Reports are cheaper than a query, and when they settle all rows the round ends without
        // one.
        for (std::size_t i = 0; i < rows.size(); ++i) {
            if (const auto told = ReportedResult(rows[i], info.action, findReported))
                results[i] = *told;
        }
        if (!isAnyUnknown())
            break;
        for (const auto& [account, indexes] : IndexesByAccount(rows)) {
            if (account.empty())
                continue;  // a logged-out account has no list of orders; it may come back when the session is renewed
            const auto orders = link.QueryOrders(rows[indexes.front()].account, stop);
            if (!orders)
                continue;
            for (const std::size_t i : indexes) {
                if (results[i].state != SendState::Unknown)
                    continue;
                const auto found =
                    std::ranges::find_if(*orders, [&](const auto& order) { return isMeant(order, rows[i]); });
                const auto outcome = found != orders->end() ? OutcomeOf(*found, rows[i], info.action) : std::nullopt;
                // Noting the origin at once keeps a second row with the same terms from claiming
                // this order too: it now belongs to the first row's CID.
                if (outcome)
                    NoteOrigin(origins, rows[i], results[i] = *outcome);
                else if (++timesMissing[i] == pauses.size() && !MayBeOfPastDay(link, rows[i], stop))
                    results[i].state = SendState::Missing;
            }
            // Makes the listed orders known from now on, so that a later sending isn't taken for
            // one of them.
            for (const NyTP_QUERYORDER_RECORD& order : *orders)
                origins.NoteOrder(account, order, order.cid);
        }
    }
    return results;
}
