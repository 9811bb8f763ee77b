#include "modules/trade/proxy/OrderSending.h"

#include <cmath>
#include <condition_variable>
#include <thread>

namespace {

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

bool HasChanged(const NyTP_QUERYORDER_RECORD& order, const NyTP_ORDER_ROW& before, OrderAction action)
{
    if (action == OrderAction::Price)
        return std::abs(order.price - before.newPrice) < tolerance;
    const bool isLess = order.qtyCancelled > before.qtyOrdered - before.qtyCurrent;
    return isLess && (action == OrderAction::Quantity || IsOver(order));
}

bool IsAsSent(const NyTP_QUERYORDER_RECORD& order, const NyTP_ORDER_ROW& sent)
{
    const bool hasOwnPrice = sent.priceType == NyT_PT::Limit && sent.tradeType != NyT_TT::FixedPrice;
    const double firstPrice = !order.details.empty() && order.details.front().action != DetailAction::Fill
                                  ? order.details.front().price
                                  : order.price;
    return order.product == sent.product && order.side == sent.side && order.qtyOrdered == sent.qtyShares
           && (!hasOwnPrice || std::abs(firstPrice - sent.price) < tolerance);
}

// Returns the result for a new order that the broker knows by its CID. If he has it with other terms, an earlier copy
// has reached him, and the edited order counts as refused.
NyTP_ORDER_RESULT ResultOf(const NyTP_QUERYORDER_RECORD& order, const NyTP_ORDER_ROW& sent)
{
    if (order.state == OrderState::Refused)
        return {SendState::Refused, order.code, order.codeText, order.orderNo, order.oid};
    if (!IsAsSent(order, sent))
        return {SendState::Refused, TradeError::EarlierCopyStands, {}, order.orderNo, order.oid};
    return {SendState::Accepted, 0, {}, order.orderNo, order.oid};
}

// The outcome of an order or change, read from the broker's list of orders. nullopt: no effect of the change so far.
std::optional<NyTP_ORDER_RESULT> OutcomeOf(const NyTP_QUERYORDER_RECORD& order, const NyTP_ORDER_ROW& sent,
                                           OrderAction action)
{
    if (action == OrderAction::New)
        return ResultOf(order, sent);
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
    return !answer || std::ranges::any_of(answer->dates, [&](const NyTP_TDATE_RECORD& current) {
        return current.accountKind == row.account.kind && current.date > row.tradeDate;
    });
}

std::optional<std::vector<NyTP_ORDER_RESULT>> ReportedResults(const NyTP_ORDER_INFO& info,
                                                              const FindReported& findReported)
{
    std::vector<NyTP_ORDER_RESULT> results;
    for (const NyTP_ORDER_ROW& row : info.rows) {
        const auto order = findReported(row);
        const bool isNew = info.action == OrderAction::New;
        if (!order || !(isNew ? IsAsSent(*order, row) : HasChanged(*order, row, info.action)))
            return std::nullopt;
        results.push_back(*OutcomeOf(*order, row, info.action));
    }
    return results;
}

// BelieveReports: an order that the broker has reported as standing counts as accepted, whatever the answer says. A
// refusal can come from a server in front of the broker. Such an answer also gives way to the broker's own refusal.
void BelieveReports(std::vector<NyTP_ORDER_RESULT>& answered, const std::vector<NyTP_ORDER_ROW>& rows,
                    const FindReported& findReported)
{
    for (std::size_t i = 0; i < std::min(answered.size(), rows.size()); ++i) {
        const auto order = answered[i].state == SendState::Refused ? findReported(rows[i]) : std::nullopt;
        if (order && (answered[i].mayStand || ResultOf(*order, rows[i]).state == SendState::Accepted))
            answered[i] = ResultOf(*order, rows[i]);
    }
}

std::vector<NyTP_ORDER_RESULT> TransmitAndWatch(IBrokerLink& link, const NyTP_ORDER_INFO& info,
                                                const FindReported& findReported, std::stop_token stop)
{
    constexpr std::chrono::seconds timeToAnswer(1);
    std::optional<std::vector<NyTP_ORDER_RESULT>> reported;
    std::stop_source isSettled;
    const std::stop_callback passOn(stop, [&] { isSettled.request_stop(); });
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
    if (info.action == OrderAction::New)
        BelieveReports(answered, info.rows, findReported);
    return answered;
}

}  // namespace

std::vector<NyTP_ORDER_RESULT> SendByAccount(IBrokerLink& link, const NyTP_ORDER_INFO& info,
                                             const FindReported& findReported, std::stop_token stop)
{
    std::vector<NyTP_ORDER_RESULT> results(info.rows.size(), {SendState::NotSent, TradeError::NoConnection});
    if (stop.stop_requested())
        return results;
    const auto send = [&](const std::vector<std::size_t>& indexes) {
        NyTP_ORDER_INFO part{info.action};
        for (const std::size_t index : indexes)
            part.rows.push_back(info.rows[index]);
        std::vector<NyTP_ORDER_RESULT> answered = TransmitAndWatch(link, part, findReported, stop);
        answered.resize(indexes.size(), {SendState::Unknown});
        for (std::size_t i = 0; i < indexes.size(); ++i)
            results[indexes[i]] = std::move(answered[i]);
    };
    // One thread for each further account, so that a late answer delays no other account
    std::vector<std::jthread> others;
    const auto parts = IndexesByAccount(info.rows);
    for (const auto& indexes : parts | std::views::values | std::views::drop(1))
        others.emplace_back(send, std::cref(indexes));
    if (!parts.empty())
        send(parts.begin()->second);
    others.clear();
    return results;
}

std::vector<NyTP_ORDER_RESULT> FindUnansweredOrders(IBrokerLink& link, const NyTP_ORDER_INFO& info,
                                                    const LookUpPauses& pauses, std::stop_token stop)
{
    const std::vector<NyTP_ORDER_ROW>& rows = info.rows;
    const auto isMeant = [&](const NyTP_QUERYORDER_RECORD& order, const NyTP_ORDER_ROW& row) {
        return info.action == OrderAction::New ? order.cid == row.cid : order.oid == row.oid;
    };
    std::vector<NyTP_ORDER_RESULT> results(rows.size(), {SendState::Unknown});
    std::vector<std::size_t> timesMissing(rows.size());
    const auto isAnyUnknown = [&] {
        return std::ranges::count(results, SendState::Unknown, &NyTP_ORDER_RESULT::state) > 0;
    };

    for (const auto pause : pauses) {
        if (!isAnyUnknown() || !Pause(pause, stop))
            break;
        for (const auto& [account, indexes] : IndexesByAccount(rows)) {
            if (account.empty())
                continue;  // a logged-out account has no list of orders; it may come back when the session is renewed
            const auto orders = link.QueryOrders(rows[indexes.front()].account, stop);
            if (!orders)
                continue;
            for (const std::size_t i : indexes) {
                const auto found =
                    std::ranges::find_if(*orders, [&](const auto& order) { return isMeant(order, rows[i]); });
                const auto outcome = found != orders->end() ? OutcomeOf(*found, rows[i], info.action) : std::nullopt;
                if (outcome)
                    results[i] = *outcome;
                else if (++timesMissing[i] == pauses.size() && !MayBeOfPastDay(link, rows[i], stop))
                    results[i].state = SendState::NotSent;
            }
        }
    }
    return results;
}
