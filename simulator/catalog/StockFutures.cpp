/*
 * Extends the list from ListContracts with futures on single stocks and a whole-day version of the
 * near index futures. Each product gives two listings: the contract, priced from its stock, and a
 * near-month symbol that mirrors the contract and names it as its readId. Both take their sessions
 * and last trading date from the near index futures.
 */
#include "simulator/catalog/StockFutures.h"

#include "platform/core/Calendar.h"
#include "simulator/catalog/Listing.h"
#include "simulator/clock/TradingDays.h"

namespace {

constexpr int SHARES_PER_CONTRACT = 2000;

// The price of 0 is no real start price, and the caller replaces the whole profile.
Listing FuturesOn(const StockFutures& product, cstr code, cstr name, const BaseAttr& indexFutures)
{
    Listing futures = MakeListing(code, Exchange::TaiwanFutures, name, SymbolType::Futures, PriceGrid::Stocks, 0);
    futures.attr.sessions = indexFutures.sessions;
    futures.attr.lastTradingDate = indexFutures.lastTradingDate;
    futures.attr.productCode = product.productCode;
    futures.attr.spotId = product.stockId;
    futures.attr.multiplier = SHARES_PER_CONTRACT;
    futures.attr.averageVolume = product.dailyContracts;
    return futures;
}

// WholeDayFutures: the near month as a symbol whose day includes the night session before it. Orders go to the near
// month itself.
Listing WholeDayFutures(Listing near, int date)
{
    BaseAttr& attr = near.attr;
    // exchange() sets the new ID and returns the old one, so readId keeps the near month's ID.
    attr.readId = std::exchange(attr.id, WHOLE_DAY_FUTURES_ID);
    attr.name = "台指全日";
    // The braces read sessions[0] before the assignment overwrites it, so the old day session
    // moves to the third slot.
    attr.sessions = {15002400, 500, attr.sessions[0], -1};  // night session until and after midnight; day session
    attr.numbers[Field::FirstCalendarDate] = static_cast<double>(CTime(PreviousTradingDay(date), 0).GetTime());
    attr.numbers[Field::SecondCalendarDate] = static_cast<double>(CTime(date, 0).GetTime());
    return near;
}

}  // namespace

std::vector<Listing> ListAllContracts(int date, double indexLevel)
{
    std::vector<Listing> listings = ListContracts(date, indexLevel);
    // A copy, because the inserts below may move the vector's elements. ListContracts must put the
    // near month first.
    const Listing nearFutures = listings.front();
    const BaseAttr& near = nearFutures.attr;
    const CString month = fmt::format("{:02}", MonthOf(near.lastTradingDate));
    for (const StockFutures& product : STOCK_FUTURES) {
        const CString code = fmt::format("FI{}", product.productCode);
        Listing contract = FuturesOn(product, code + month, product.name + month, near);
        contract.profile = {.pricing = Pricing::Futures, .activity = 15, .sourceId = product.stockId};
        Listing continuous = FuturesOn(product, code + "*1", product.name + CString("近月"), near);
        continuous.attr.readId = contract.attr.id;
        continuous.profile = {.pricing = Pricing::Mirror, .sourceId = contract.attr.id};
        listings.insert(listings.end(), {contract, continuous});
    }
    listings.push_back(WholeDayFutures(nearFutures, date));
    // Runs last, so that it reaches the added symbols too. Spreads and symbols without an expiry
    // are left out.
    for (Listing& listing : listings) {
        if (listing.attr.lastTradingDate != 0 && listing.attr.subType != SubType::Spread)
            listing.attr.extended[ExtAttr::SimulationWindows] = "V1=08300845;V2=13401345";
    }
    return listings;
}
