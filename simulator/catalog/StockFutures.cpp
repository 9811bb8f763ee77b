#include "simulator/catalog/StockFutures.h"

#include "platform/core/Calendar.h"
#include "simulator/catalog/Listing.h"

namespace {

constexpr int SHARES_PER_CONTRACT = 2000;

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

}  // namespace

std::vector<Listing> ListAllContracts(int date, double indexLevel)
{
    std::vector<Listing> listings = ListContracts(date, indexLevel);
    const BaseAttr near = listings.front().attr;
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
    for (Listing& listing : listings) {
        if (listing.attr.lastTradingDate != 0 && listing.attr.subType != SubType::Spread)
            listing.attr.extended[ExtAttr::SimulationWindows] = "V1=08300845;V2=13401345";
    }
    return listings;
}
