/*
 * Runs the weekly offer of new shares. OfferOn derives the offer from the date and the market
 * alone, so nothing about it is stored. Subscribe, CancelSubscription and AllotSubscriptions check
 * the account's state in the ledger and then record an event for each change.
 */
#include "simulator/broker/Underwriting.h"

#include "platform/core/Calendar.h"
#include "simulator/broker/Refusal.h"

#include <ranges>

namespace Broker {
namespace {

// companies that offer new shares, one each week in turn
constexpr const char* issuers[] = {"2002", "2882", "2412", "2317"};
constexpr Rate shareOfMarketPrice = 95 * ratePerPercent;
constexpr int daysPerWeek = 7, mondayToFriday = 4;

}  // namespace

std::optional<Offer> OfferOn(const IExchange& exchange, int tradeDate)
{
    const int monday = AddDays(tradeDate, 1 - WeekdayOf(tradeDate)), friday = AddDays(monday, mondayToFriday);
    // The week number rises by one each Monday, so every day of a week gives the same issuer, and
    // the fifth week returns to the first.
    const std::string code = issuers[DayNumberOf(monday) / daysPerWeek % std::size(issuers)];
    const auto product = exchange.FindProduct(code);
    const auto quote = exchange.QuoteOf(code);
    if (!product || !quote)
        return std::nullopt;
    const Price price = AtRate(quote->reference, shareOfMarketPrice);
    // The minimum of 1 keeps the remainder below from dividing by zero. With a step of 50, a price
    // of 9,530 is rounded down to 9,500.
    const Price step = std::max<Price>(exchange.StepAt(code, price), 1);
    return Offer{*product, price - price % step, monday, friday, exchange.NextTradingDay(friday)};
}

Answer Subscribe(const Office& office, const SubscriptionRequest& request)
{
    const Account& account = *office.ledger.FindAccount(request.account);
    if (account.terms->kind != AccountKind::Securities)
        return AnswerOf(Refusal::WrongTradeType);
    // This comes before the checks of offer and cash, so a repeated request still gets its id
    // after the offer has changed. An empty CID matches nothing.
    for (const Subscription& known : account.subscriptions | std::views::values) {
        if (!request.cid.empty() && known.cid == request.cid)
            return known.product.code == request.product && !known.isCancelled ? Answer{0, {}, known.id}
                                                                               : AnswerOf(Refusal::TakenWithOtherTerms);
    }

    const std::optional<Offer> offer = OfferOn(office.exchange, account.tradeDate);
    if (!offer || offer->product.code != request.product)
        return AnswerOf(Refusal::NotOnOffer);
    if (std::ranges::any_of(account.subscriptions | std::views::values, &Subscription::IsPending))
        return AnswerOf(Refusal::AlreadySubscribed);

    Event event(Event::Kind::Subscribed, request.account);
    event.subject = office.ledger.NextSubject();
    event.request.cid = request.cid;
    event.legs[0] = {offer->product, Side::Buy};
    event.quantity = offer->product.lotSize;
    event.price = offer->price;
    event.fee = office.tariff.feeMin;
    // For this event the trade date holds the day of allotment, not today.
    event.tradeDate = offer->allotDate;
    if (AmountOf(event.price, event.quantity) + event.fee > account.In(Currency::TWD).Available())
        return AnswerOf(Refusal::NotEnoughCash);
    // The event is copied, not moved, because its subject is still needed for the answer.
    office.record(event);
    return {0, {}, event.subject};
}

Answer CancelSubscription(const Office& office, const std::string& account, int id)
{
    const std::map<int, Subscription>& subscriptions = office.ledger.FindAccount(account)->subscriptions;
    if (!subscriptions.contains(id))
        return AnswerOf(Refusal::UnknownOrder);
    // The id was looked up first because `at` throws for an unknown key.
    if (!subscriptions.at(id).IsPending())
        return AnswerOf(Refusal::TooLate);
    Event event(Event::Kind::SubscriptionCancelled, account);
    event.subject = id;
    office.record(std::move(event));
    return {0, {}, id};
}

void AllotSubscriptions(const Office& office, const std::string& account, int newTradeDate)
{
    for (const auto& [id, subscription] : office.ledger.FindAccount(account)->subscriptions) {
        // Allotment dates before the new trade date count too, so a subscription is not missed if
        // days are skipped.
        if (!subscription.IsPending() || subscription.allotDate > newTradeDate)
            continue;
        Event event(Event::Kind::Allotted, account);
        event.subject = id;
        office.record(std::move(event));
    }
}

}  // namespace Broker
