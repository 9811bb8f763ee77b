/*
 * Sets, releases and ends plans. SetPlan records a plan once its terms and trigger are checked;
 * ReleasePlans then looks for plans that are due, and Release turns the next part of each into an
 * order. Every change goes through office.record, which updates the ledger before it returns, so
 * the functions read their outcome back from there. Each released order passes CAcceptance anew
 * and can be refused although its plan was accepted.
 */
#include "simulator/broker/Plans.h"

#include "platform/core/Calendar.h"
#include "simulator/broker/Acceptance.h"

#include <ranges>

namespace Broker {
namespace {

using Kind = Event::Kind;

Event EventAbout(const Plan& plan, Kind kind)
{
    Event event(kind, plan.order.account);
    event.subject = plan.id;
    return event;
}

// The answer that the plan got when it was set. A plan stays accepted, even if one of its orders was refused later.
Answer FirstAnswerTo(const Plan& plan)
{
    const bool wasRefused = plan.state == PlanState::Failed && plan.firstRelease.date == 0;
    return wasRefused ? Answer{plan.code, plan.codeText, plan.id} : Answer{0, {}, plan.id};
}

Trigger WithDates(Trigger trigger, int tradeDate)
{
    trigger.firstDate = trigger.firstDate != 0 ? trigger.firstDate : tradeDate;
    // Uses the first day filled in above, so a first day after the trade date moves a missing last
    // day along with it. If the first day is already past, the trade date becomes the last day.
    trigger.lastDate = trigger.lastDate != 0 ? trigger.lastDate : std::max(trigger.firstDate, tradeDate);
    return trigger;
}

// Answers a request whose CID was used before. With other terms it is refused: it must neither pass for accepted nor
// become a second plan.
Answer AnswerToCopy(PlanRequest copy, const Plan& plan)
{
    // The source does not count as a term: the same request sent from elsewhere is still a copy.
    copy.order.source = plan.order.source;
    // The dates are filled in with the plan's own trade date, not today's, so a copy without dates
    // still equals the plan when it arrives on a later day.
    const bool isSame =
        copy.kind == plan.kind && copy.order == plan.order && WithDates(copy.trigger, plan.tradeDate) == plan.trigger;
    const Answer first = FirstAnswerTo(plan);
    return first.code != 0 || isSame ? first : AnswerOf(Refusal::TakenWithOtherTerms);
}

bool IsSound(const Event& plan)
{
    const Trigger& trigger = plan.trigger;
    const bool hasDays = IsValidDate(trigger.firstDate) && IsValidDate(trigger.lastDate)
                         && trigger.lastDate >= std::max(trigger.firstDate, plan.tradeDate);
    // The time must come back unchanged from the conversion to seconds, which refuses numbers that
    // are no proper time of day.
    const bool hasTime =
        trigger.time >= 0 && Hms(trigger.time) < SECONDS_PER_DAY && ToHhmmss(Hms(trigger.time)) == trigger.time;
    const bool hasMark = trigger.price >= 0 && trigger.price < highestPrice && trigger.volume >= 0
                         && (trigger.reach == Reach::AtOrAbove || trigger.reach == Reach::AtOrBelow);
    const Quantity unit = plan.request.IsOddLot() ? 1 : plan.legs[0].product.lotSize;
    // With a lot size of 1,000, a slice of 2,000 passes and one of 1,500 does not. Conditional
    // plans may have slices too, but only they may do without.
    const bool hasSlices = trigger.slice > 0 && trigger.slice % unit == 0 && trigger.pauseSecs > 0;
    return hasDays && hasTime && hasMark
           && (hasSlices || (trigger.slice == 0 && plan.planKind == PlanKind::Conditional));
}

bool IsReached(const Trigger& trigger, const MarketView& quote)
{
    // Before the first trade `last` is 0, which would satisfy any AtOrBelow price; hence the test
    // for a positive price below.
    const bool isAtPrice =
        trigger.reach == Reach::AtOrAbove ? quote.last >= trigger.price : quote.last <= trigger.price;
    return (trigger.price == 0 || (quote.last > 0 && isAtPrice)) && quote.lastQuantity >= trigger.volume;
}

bool IsDue(const Office& office, const Plan& plan)
{
    const Trigger& trigger = plan.trigger;
    const auto quote = office.exchange.QuoteOf(plan.order.product);
    const Moment now = office.exchange.Now();
    const int date = office.ledger.FindAccount(plan.order.account)->tradeDate;
    // The quote must belong to the account's current trade date, or a session of another day could
    // fire the plan.
    if (!quote || quote->phase != Phase::Open || quote->tradingDate != date)
        return false;
    if (date < trigger.firstDate || date > trigger.lastDate || now.time < trigger.time)
        return false;
    // The price and volume count only until the first release. After that only the pause matters:
    // with 60 seconds, a slice released at 09:00:00 is followed by the next from 09:01:00 on,
    // wherever the price has gone.
    if (plan.state == PlanState::Waiting)
        return IsReached(trigger, *quote);
    return CTime(now.date, now.time) - CTime(plan.lastRelease.date, plan.lastRelease.time) >= trigger.pauseSecs;
}

void Release(const Office& office, const Plan& plan)
{
    Event event = EventAbout(plan, Kind::Accepted);
    event.oid = office.ledger.NextOid();
    event.request = plan.order;
    // The order stays tied to its plan by the plan's ID in event.subject.
    event.request.cid.clear();  // leaves out the CID: it identifies the plan, which can place several orders
    // 5,000 in slices of 2,000 go out as 2,000, 2,000 and 1,000. Without slices, everything left
    // goes out at once.
    event.request.quantity =
        std::min(plan.Unreleased(), plan.trigger.slice > 0 ? plan.trigger.slice : plan.Unreleased());

    const Account& account = *office.ledger.FindAccount(plan.order.account);
    const Answer verdict = AnswerOf(CAcceptance(office.exchange, office.tariff, account).Accept(event));
    // A refused order is recorded as well, so that the ledger learns the reason.
    event.kind = verdict.code == 0 ? Kind::Accepted : Kind::Refused;
    event.code = verdict.code;
    event.text = verdict.text;
    office.record(std::move(event));
}

const Plan* FindPlan(const Office& office, const std::string& account, PlanKind kind, int id)
{
    const auto found = office.ledger.Plans().find(id);
    // A plan of another account, or of the other kind, counts as not found.
    const bool fits = found != office.ledger.Plans().end() && found->second.order.account == account;
    return fits && found->second.kind == kind ? &found->second : nullptr;
}

}  // namespace

Answer SetPlan(const Office& office, const PlanRequest& request)
{
    // Looks for a copy before anything is recorded, so a repeated CID uses up no new plan ID.
    // Requests without a CID are never taken for copies.
    for (const Plan& known : office.ledger.Plans() | std::views::values) {
        if (!request.order.cid.empty() && known.order.cid == request.order.cid
            && known.order.account == request.order.account)
            return AnswerToCopy(request, known);
    }

    Event event(Kind::Planned, request.order.account);
    event.subject = office.ledger.NextSubject();
    event.request = request.order;
    event.planKind = request.kind;
    const Account& account = *office.ledger.FindAccount(request.order.account);
    Refusal refusal = CAcceptance(office.exchange, office.tariff, account).AcceptTerms(event);
    event.trigger = WithDates(request.trigger, event.tradeDate);
    // IsSound divides by the lot size of the first leg, so it may run only after AcceptTerms has
    // found no fault with the order.
    if (refusal == Refusal::None && !IsSound(event))
        refusal = Refusal::BadTrigger;
    event.code = static_cast<int>(refusal);
    event.text = RefusalText(refusal);
    // Refused plans are recorded too, and the lookup below relies on that. The event is copied,
    // not moved, because its subject is still needed.
    office.record(event);
    return FirstAnswerTo(office.ledger.Plans().at(event.subject));
}

Answer CancelPlan(const Office& office, const std::string& account, PlanKind kind, int id)
{
    const Plan* plan = FindPlan(office, account, kind, id);
    if (!plan || !plan->IsOpen())
        return AnswerOf(plan ? Refusal::NothingLeft : Refusal::UnknownOrder);
    office.record(EventAbout(*plan, Kind::PlanCancelled));
    return {0, {}, id};
}

Answer ExecutePlan(const Office& office, const std::string& account, int id)
{
    const Plan* plan = FindPlan(office, account, PlanKind::Conditional, id);
    if (!plan || plan->state != PlanState::Waiting)
        return AnswerOf(plan ? Refusal::NothingLeft : Refusal::UnknownOrder);
    // Skips IsDue, so neither the trigger nor the market phase is checked here. With slices, only
    // the first one is released.
    Release(office, *plan);
    // `plan` points into the ledger, so its code already reflects the order just recorded.
    return {plan->code, plan->codeText, id};
}

void ReleasePlans(const Office& office, const std::optional<std::string>& onlyCode)
{
    for (const Plan& plan : office.ledger.Plans() | std::views::values) {
        // A plan releases at most one slice per call, however long ago the last one was.
        if (plan.IsOpen() && (!onlyCode || plan.order.product == *onlyCode) && IsDue(office, plan))
            Release(office, plan);
    }
}

void ExpirePlans(const Office& office, const std::string& account, int newTradeDate)
{
    const auto hasExpired = [&](const Leg& leg) { return leg.product.ExpiresBefore(newTradeDate); };
    for (const Plan& plan : office.ledger.Plans() | std::views::values) {
        // A plan whose last day is the new trade date itself stays open.
        if (plan.order.account == account && plan.IsOpen()
            && (plan.trigger.lastDate < newTradeDate || std::ranges::any_of(plan.legs, hasExpired)))
            office.record(EventAbout(plan, Kind::PlanCancelled));
    }
}

}  // namespace Broker
