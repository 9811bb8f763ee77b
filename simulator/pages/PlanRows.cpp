// The rows that tell about conditional orders, sliced orders and subscriptions.
#include "simulator/pages/Books.h"

namespace Pages {

using namespace Broker;

namespace {

// StateWords: the text for a state of a plan, and the numbers by which the client knows it. Conditional and sliced
// orders have different numbers.
struct StateWords {
    PlanState state;
    // The State number in the row of a conditional order, and in that of a sliced one. They differ
    // for Released (30 and 20) and Cancelled (50 and 90).
    int ofConditional, ofSliced;
    const char* text;
};

// Needs an entry for each PlanState that a plan can have, because WordsFor uses the result of its
// search without a test.
constexpr StateWords stateWords[] = {
    {PlanState::Waiting, 0, 0, "等待觸發"},      {PlanState::Releasing, 10, 10, "分批送單中"},
    {PlanState::Released, 30, 20, "已全部送出"}, {PlanState::Cancelled, 50, 90, "已刪單"},
    {PlanState::Failed, 80, 80, "委託失敗"},
};

// The numbers go into the rows as they are, so they belong to the format that the client reads and
// must not be renumbered.
enum class SliceAction { Released = 10, Refused = 80 };
enum class SubscriptionStatus { OnOffer = 0, Subscribed = 1, Allotted = 2, Cancelled = 3 };
constexpr int reachTypeAtOrBelow = 10;

const StateWords& WordsFor(const Plan& plan)
{
    return *std::ranges::find(stateWords, plan.state, &StateWords::state);
}

// Builds what the rows of both kinds of plan share. `released` holds the orders that came out of
// this plan; fills are summed over them, while terms, state and trigger are the plan's own.
Attributes CommonAttributes(const Plan& plan, const Orders& released)
{
    Quantity filled = 0;
    Price priceTimesFilled = 0;
    for (const Order& order : released) {
        filled += order.filled;
        priceTimesFilled += order.priceTimesFilled;
    }
    return TermsAttributes(plan.order, plan.legs)
           + Attributes{{"Price", FromPrice(plan.order.price)},
                        {"Qmatched", filled},
                        {"AvgPrice", filled > 0 ? FromPrice(priceTimesFilled / filled) : 0},
                        {"CreateTime", MomentText(plan.created)},
                        {"StateMsg", WordsFor(plan).text},
                        {"Code", plan.code},
                        {"CodeMsg", plan.codeText},
                        {"CanCancel", plan.IsOpen()},
                        {"TTime", TimeText(plan.trigger.time)},
                        {"TQty", plan.trigger.slice},
                        {"TSec", plan.trigger.pauseSecs}};
}

// Describes one released order inside the row of its plan. The last step gives the time and the
// status, so an order must have at least one step.
Attributes ReleasedAttributes(const Order& order)
{
    return OrderAttributes(order)
           + Attributes{{"UpdateTime", MomentText(order.steps.back().when)},
                        {"LastStatus", order.steps.back().action},
                        {"Code", order.code},
                        {"CodeMsg", order.codeText}};
}

CString ConditionalOrderRow(const Plan& plan, const Orders& released)
{
    const Trigger& trigger = plan.trigger;
    // The part that was never released counts as failed or as cancelled, depending on how the plan
    // ended, and as neither while the plan goes on. A plan has one state, so it is never counted
    // twice.
    const Quantity failed = plan.state == PlanState::Failed ? plan.Unreleased() : 0;
    Quantity cancelled = plan.state == PlanState::Cancelled ? plan.Unreleased() : 0;
    CString subrows;
    for (const Order& order : released) {
        // Adds what was cancelled after its release. Take a plan for 10 that is cancelled with 6
        // unreleased, and 1 cancelled among the 4 released: Qcancel is 6 + 1 = 7, and Qcurrent is
        // 10 - 7 = 3. Filled quantities stay in Qcurrent.
        cancelled += order.cancelled;
        // OrgID repeats the plan's IOID, which ties the released order to its plan.
        subrows += Element("Subrow", ReleasedAttributes(order) + Attributes{{"OrgID", IdText(plan.id)}});
    }
    return Row(CommonAttributes(plan, released)
                   + Attributes{{"IOID", IdText(plan.id)},
                                {"Date", plan.tradeDate},
                                {"FromDate", trigger.firstDate},
                                {"EndDate", trigger.lastDate},
                                {"State", WordsFor(plan).ofConditional},
                                {"Qoriginal", plan.order.quantity},
                                {"Qcurrent", plan.order.quantity - cancelled - failed},
                                {"Qcancel", cancelled},
                                {"Qfail", failed},
                                {"CanExecute", plan.state == PlanState::Waiting},
                                {"CanSuspend", false},
                                {"UpdateDate", plan.updated.date},
                                {"UpdateTime", TimeText(plan.updated.time)},
                                {"TargetTime", plan.firstRelease.date != 0 ? TimeText(plan.firstRelease.time) : ""},
                                {"ReachType", trigger.reach == Reach::AtOrBelow ? reachTypeAtOrBelow : 0},
                                {"ComparePrice", FromPrice(trigger.price)},
                                {"CompareQty", trigger.volume}},
               Element("Detail", {}, subrows));
}

// Unlike a conditional order, this row gives each date and time of the plan in one text, and each
// subrow stands for one slice, with the quantity it carried out.
CString SlicedOrderRow(const Plan& plan, const Orders& released)
{
    CString subrows;
    for (const Order& order : released) {
        // A refused slice is still listed, but with a Qexec of 0: of two slices of 2 with the
        // second refused, the subrows say 2 and 0.
        const bool isRefused = order.state == OrderState::Refused;
        subrows +=
            Element("Subrow", ReleasedAttributes(order)
                                  + Attributes{{"Action", isRefused ? SliceAction::Refused : SliceAction::Released},
                                               {"Qexec", isRefused ? 0 : order.request.quantity}});
    }
    return Row(CommonAttributes(plan, released)
                   + Attributes{{"SAOID", IdText(plan.id)},
                                {"TDate", plan.trigger.firstDate},
                                {"State", WordsFor(plan).ofSliced},
                                {"Qtotal", plan.order.quantity},
                                {"Qexec", plan.released},
                                {"UpdateTime", MomentText(plan.updated)},
                                {"ExecTime", plan.firstRelease.date != 0 ? MomentText(plan.firstRelease) : ""}},
               Element("Detail", {}, subrows));
}

// Joins plans with the orders they have released and lets rowOf write each plan. Only plans of
// this kind whose trade date the books cover get a row. A plan that has released nothing yet still
// gets one, with an empty Detail.
CString PlanRows(const Books& books, const std::vector<Plan>& plans, PlanKind kind,
                 CString (*rowOf)(const Plan&, const Orders& released))
{
    CString rows;
    for (const Plan& plan : plans) {
        if (plan.kind != kind || !books.Covers(plan.tradeDate))
            continue;
        Orders released;
        // Goes by books.orders, so a released order that the page has already filtered out is
        // missing from the subrows and from the sums made over them. The orders keep their
        // sequence.
        std::ranges::copy_if(books.orders, std::back_inserter(released),
                             [&](const Order& order) { return order.plan == plan.id; });
        rows += rowOf(plan, released);
    }
    return rows;
}

// The part that an offer and a subscription have in common, so that the client reads the same
// product, price and allotment day from either row.
Attributes NewSharesAttributes(const Product& product, Price price, int allotDate)
{
    return {{"StockID", product.code},
            {"StockName", product.name},
            {"Price", FromPrice(price)},
            {"Qty1", product.lotSize},
            {"Date3", allotDate}};
}

}  // namespace

CString ConditionalOrderRows(const Books& books)
{
    return PlanRows(books, books.statement.plans, PlanKind::Conditional, ConditionalOrderRow);
}

CString SlicedOrderRows(const Books& books)
{
    return PlanRows(books, books.statement.plans, PlanKind::Sliced, SlicedOrderRow);
}

CString PastSlicedOrderRows(const Books& books)
{
    // Differs from SlicedOrderRows only in its source: the plans of past days instead of those in
    // the current statement.
    return PlanRows(books, books.past.plans, PlanKind::Sliced, SlicedOrderRow);
}

// A row for this week's new shares. Date1 to Date3: first day, last day, allotment.
CString OfferRow(const Books& books)
{
    const std::optional<Offer> offer = books.visit.broker.OfferOn(books.statement.tradeDate);
    // No offer on this trade date gives an empty text, which SubscriptionRows can put in front of
    // its own rows unchanged.
    if (!offer)
        return {};
    return Row(NewSharesAttributes(offer->product, offer->price, offer->allotDate)
               + Attributes{{"Status", SubscriptionStatus::OnOffer},
                            {"Msg", "開放申購"},
                            {"CanOrder", true},
                            {"CanCancel", false},
                            {"Date1", offer->firstDate},
                            {"Date2", offer->lastDate}});
}

// Rows for the customer's subscriptions. This week's new shares come first, if he has not subscribed to them.
CString SubscriptionRows(const Books& books)
{
    using enum SubscriptionStatus;
    const std::vector<Subscription>& subscriptions = books.statement.subscriptions;
    // Only a pending subscription hides the offer. After a cancellation the list shows the offer
    // first, open for ordering, and then the cancelled subscription.
    CString rows = std::ranges::none_of(subscriptions, &Subscription::IsPending) ? OfferRow(books) : CString();
    for (const Subscription& subscription : subscriptions) {
        // Worked out for each subscription, but used only if it is no longer pending: whatever
        // ended without an allotment counts as cancelled.
        const auto ended = subscription.isAllotted ? std::pair(Allotted, "已撥券") : std::pair(Cancelled, "已取消");
        const auto [status, text] = subscription.IsPending() ? std::pair(Subscribed, "已申購") : ended;
        rows += Row(NewSharesAttributes(subscription.product, subscription.price, subscription.allotDate)
                    + Attributes{{"Status", status},
                                 {"Msg", text},
                                 {"CanOrder", false},
                                 {"CanCancel", subscription.IsPending()},
                                 {"TDate", subscription.tradeDate},
                                 {"OID", IdText(subscription.id)},
                                 {"Memo", subscription.cid}});
    }
    return rows;
}

}  // namespace Pages
