// The futures and options on the market index.

#include "platform/core/Calendar.h"
#include "simulator/catalog/Listing.h"
#include "simulator/clock/TradingDays.h"

#include <cmath>

namespace {

constexpr BaseAttr::Sessions CONTRACT_HOURS = {8451345, -1, -1, -1};
constexpr int STRIKE_STEP = 100;
constexpr int STRIKES_EACH_SIDE = 11;
constexpr int OPTION_MULTIPLIER = 50;

struct FuturesProduct {
    const char* idCode;
    const char* productCode;
    const char* name;
    int multiplier;
    int dailyContracts;
    double activity;
};

constexpr FuturesProduct INDEX_FUTURES = {"FITXN", "TXF", "台指", 200, 96000, 620};
constexpr FuturesProduct MINI_FUTURES = {"FIMTX", "MXF", "小台指", 50, 148000, 380};

struct Month {
    int expiry;
    double liveliness;  // against the near month
};

std::array<Month, 2> TradedMonths(int date)
{
    const auto expiryIn = [date](int months) {
        const int day = AddMonths(date, months);
        return ExpiryDate(YearOf(day), MonthOf(day));
    };
    const int skipped = expiryIn(0) < date ? 1 : 0;
    return {{{expiryIn(skipped), 1}, {expiryIn(skipped + 1), 0.08}}};
}

// The exchange's "A7": month letter and last digit of the year. Puts go on from M.
CString MonthCode(int expiry, char january = 'A')
{
    return fmt::format("{}{}", static_cast<char>(january + MonthOf(expiry) - 1), YearOf(expiry) % 10);
}

Listing Contract(cstr code, cstr name, int type, PriceGrid grid, cstr productCode)
{
    Listing contract = MakeListing(code, Exchange::TaiwanFutures, name, type, grid, 0);
    contract.attr.sessions = CONTRACT_HOURS;
    contract.attr.productCode = productCode;
    contract.attr.spotId = MARKET_INDEX_ID;
    contract.attr.extended[ExtAttr::RelatedContract] = fmt::format("V1={}", NEAR_FUTURES_ID);
    contract.attr.numbers[Field::AnnualRate] = INTEREST_RATE * 10000;
    contract.attr.numbers[Field::VolatilityParameter] = INDEX_VOLATILITY * 100;
    return contract;
}

Listing Futures(const FuturesProduct& product, const Month& month)
{
    const CString number = fmt::format("{:02}", MonthOf(month.expiry));
    Listing futures = Contract(product.idCode + number, product.name + number, SymbolType::Futures,
                               PriceGrid::WholePoints, product.productCode);
    futures.attr.tradeCode = product.productCode + MonthCode(month.expiry);
    futures.attr.multiplier = product.multiplier;
    futures.attr.lastTradingDate = month.expiry;
    futures.attr.averageVolume = static_cast<int>(product.dailyContracts * month.liveliness);
    futures.profile.pricing = Pricing::Futures;
    futures.profile.activity = product.activity * month.liveliness;
    return futures;
}

Listing Spread(const Month& near, const Month& far)
{
    const CString months = fmt::format("{:02}/{:02}", MonthOf(near.expiry), MonthOf(far.expiry));
    Listing spread = Futures(INDEX_FUTURES, {near.expiry, 0.015});
    spread.attr.id = SymbolIdOf(INDEX_FUTURES.idCode + months, Exchange::TaiwanFutures);
    spread.attr.name = "台指價差" + months;
    spread.attr.subType = SubType::Spread;
    spread.attr.tradeCode += "/" + MonthCode(far.expiry);
    spread.profile.pricing = Pricing::Spread;
    spread.profile.farExpiry = far.expiry;
    return spread;
}

Listing Option(cstr productCode, const Month& month, int strike, bool isCall, double indexLevel)
{
    const CString code = fmt::format("{}{}{}", productCode, strike, MonthCode(month.expiry, isCall ? 'A' : 'M'));
    const CString name = fmt::format("台指選{:02} {}{}", MonthOf(month.expiry), strike, isCall ? 'C' : 'P');
    const double outOfTheMoney = (strike - indexLevel) * (isCall ? 1 : -1);
    const double liveliness = month.liveliness * (0.02 + std::exp(-std::pow((outOfTheMoney - 350) / 480, 2)));

    Listing option = Contract(code, name, SymbolType::Option, PriceGrid::Options, productCode);
    option.attr.tradeCode = code;
    option.attr.spotId = OPTION_SPOT_ID;
    option.attr.multiplier = OPTION_MULTIPLIER;
    option.attr.lastTradingDate = month.expiry;
    option.attr.strike = strike;
    option.attr.isCall = isCall;
    option.attr.averageVolume = static_cast<int>(10 + 4200 * liveliness);
    option.attr.extended[ExtAttr::OptionContract] = fmt::format("V1={};V2={:02};V3={};V4={}", YearOf(month.expiry),
                                                                MonthOf(month.expiry), strike, isCall ? 'C' : 'P');
    option.profile.pricing = Pricing::Option;
    option.profile.activity = 0.6 + 26 * liveliness;
    return option;
}

Listing Mirror(const Listing& source, cstr id, cstr name)
{
    Listing mirror{source.attr, {.pricing = Pricing::Mirror, .sourceId = source.attr.id}};
    mirror.attr.id = id;
    mirror.attr.readId = source.attr.id;
    mirror.attr.name = name;
    return mirror;
}

void AddOptionProduct(std::vector<Listing>& listings)
{
    Listing product = Contract("TXO", "台指選擇權", SymbolType::Option, PriceGrid::WholePoints, "TXO");
    product.attr.spotId = OPTION_SPOT_ID;
    product.attr.multiplier = OPTION_MULTIPLIER;
    product.attr.extended[ExtAttr::FurtherOptionSeries] = "V1=";
    listings.push_back(product);

    Listing spot = Contract("TXO00", "台指選現貨", SymbolType::Option, PriceGrid::WholePoints, "TXO");
    spot.profile = {.pricing = Pricing::Tracker, .beta = 1, .activity = 120};
    listings.push_back(spot);
}

}  // namespace

std::vector<Listing> ListContracts(int date, double indexLevel)
{
    const auto [near, next] = TradedMonths(date);
    const Listing nearFutures = Futures(INDEX_FUTURES, near);
    const Listing nextFutures = Futures(INDEX_FUTURES, next);
    const Listing nearMini = Futures(MINI_FUTURES, near);
    std::vector<Listing> listings = {
        nearFutures,
        nextFutures,
        nearMini,
        Futures(MINI_FUTURES, next),
        Spread(near, next),
        Mirror(nearFutures, NEAR_FUTURES_ID, "台指近月"),
        Mirror(nextFutures, NEXT_FUTURES_ID, "台指次月"),
        Mirror(nearMini, "FIMTX00.TF", "小台指近月"),
    };
    AddOptionProduct(listings);

    const int atTheMoney = static_cast<int>(std::lround(indexLevel / STRIKE_STEP)) * STRIKE_STEP;
    for (const Month& month : {near, next}) {
        for (int step = -STRIKES_EACH_SIDE; step <= STRIKES_EACH_SIDE; ++step) {
            for (const bool isCall : {true, false})
                listings.push_back(Option("TXO", month, atTheMoney + step * STRIKE_STEP, isCall, indexLevel));
        }
    }
    return listings;
}

int ExpiryOfContract(std::string_view tradeCode, int listedOn)
{
    constexpr int MOST_MONTHS_AHEAD = 12;
    for (int months = 0; months <= MOST_MONTHS_AHEAD; ++months) {
        const int day = AddMonths(listedOn, months);
        if (tradeCode.ends_with(MonthCode(day)) || tradeCode.ends_with(MonthCode(day, 'M')))
            return ExpiryDate(YearOf(day), MonthOf(day));
    }
    return 0;
}

Listing MadeUpOption(int number, int date, double indexLevel)
{
    constexpr int STRIKES = 40;
    const int strike = (static_cast<int>(indexLevel) / STRIKE_STEP + number / 2 % STRIKES - STRIKES / 2) * STRIKE_STEP;
    const Month month = {TradedMonths(AddMonths(date, 6))[0].expiry, 0.1};
    return Option(fmt::format("Z{:02X}", number / (2 * STRIKES)), month, strike, number % 2 == 0, indexLevel);
}
