// The futures and options on the market index.

#include "platform/core/Calendar.h"
#include "simulator/catalog/Listing.h"
#include "simulator/clock/TradingDays.h"

#include <cmath>

namespace {

// The opening time times 10000 plus the closing time: 845 and 1345 make 8451345.
constexpr BaseAttr::Sessions CONTRACT_HOURS = {8451345, -1, -1, -1};
// On its last day a contract trades only until the stock market closes.
constexpr BaseAttr::Sessions LAST_DAY_HOURS = {8451330, -1, -1, -1};
constexpr BaseAttr::Sessions INDEX_HOURS = {9001330, -1, -1, -1};
constexpr int STRIKE_STEP = 100;
constexpr int WEEKS[] = {1, 2, 4, 5};  // weeks in which weekly options expire; in the third the monthly ones do

struct FuturesProduct {
    const char* idCode;
    const char* productCode;
    const char* name;
    int multiplier;
    // This and `activity` are figures for the near month, whose `liveliness` is 1. Futures()
    // scales them down for later months.
    int dailyContracts;
    double activity;
};

constexpr FuturesProduct INDEX_FUTURES = {"FITXN", "TXF", "台指", 200, 96000, 620};
constexpr FuturesProduct MINI_FUTURES = {"FIMTX", "MXF", "小台指", 50, 148000, 380};

struct OptionProduct {
    const char* code;
    const char* name;
    const char* futuresId;
    int multiplier;
    int strikesEachSide;
    double liveliness;
};

constexpr OptionProduct INDEX_OPTIONS = {"TXO", "台指選", NEAR_FUTURES_ID, 50, 20, 1};
constexpr OptionProduct MINI_OPTIONS = {"MXO", "小台選", NEAR_MINI_FUTURES_ID, 10, 8, 0.1};

struct Month {
    int expiry;
    double liveliness;  // trading volume relative to the near month
    int week = 0;       // week of the month in which a weekly series expires; 0: a monthly one
};

std::array<Month, 3> TradedMonths(int date)
{
    const auto expiryIn = [date](int months) {
        const int day = AddMonths(date, months);
        return ExpiryDate(YearOf(day), MonthOf(day));
    };
    // The comparison is strict, so a contract is still listed on its last day. On 20250319 the
    // near month is March; on 20250320 March has expired, and the three months begin with April.
    const int skipped = expiryIn(0) < date ? 1 : 0;
    return {{{expiryIn(skipped), 1}, {expiryIn(skipped + 1), 0.08}, {expiryIn(skipped + 2), 0.02}}};
}

// The next weekly series to expire. A week whose Wednesday is a holiday has none.
Month TradedWeek(int date)
{
    // Goes on month by month until a series is found. On 20250320 weeks 1 and 2 of March are past,
    // so week 4 is next, on 20250326. The month is compared because a fifth Wednesday may fall
    // into the following month, where it would be the first.
    for (int day = date;; day = AddMonths(day, 1)) {
        for (const int week : WEEKS) {
            const int expiry = WednesdayOf(YearOf(day), MonthOf(day), week);
            if (expiry >= date && MonthOf(expiry) == MonthOf(day) && IsTradingDay(expiry))
                return {expiry, 0.3, week};
        }
    }
}

CString WeeklyCode(int week)
{
    return fmt::format("TX{}", week);
}

// Must form the same code as the spot symbol that AddOptionProduct() lists, such as "TXO00", since
// the options refer to their underlying by this ID.
CString SpotIdOf(const OptionProduct& product)
{
    return SymbolIdOf(fmt::format("{}00", product.code), Exchange::TaiwanFutures);
}

// Month code as the exchange writes it, such as "A7": a letter for the month, and the last digit of the year. The
// letters of puts begin with M.
CString MonthCode(int expiry, char january = 'A')
{
    // March 2025 gives "C5" for futures and calls, and "O5" for puts. Calls use A to L and puts M
    // to X, so the letter alone tells them apart. The year's digit repeats after ten years.
    return fmt::format("{}{}", static_cast<char>(january + MonthOf(expiry) - 1), YearOf(expiry) % 10);
}

// Sets what the contracts have in common. The underlying is the market index unless the caller
// replaces it, as options do, and the hours are those of an ordinary day until ListContracts()
// shortens them.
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

// The code holds the month but no year, such as "FITXN03", while the trade code has both, such as
// "TXFC5". Volume shrinks with the month: 96000 contracts a day become about 7680 at a liveliness
// of 0.08.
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

Listing Spread(const Listing& nearFutures, const Listing& farFutures, const Month& near, const Month& far)
{
    const CString months = fmt::format("{:02}/{:02}", MonthOf(near.expiry), MonthOf(far.expiry));
    // Starts as a near-month future, so the spread expires with its near leg. The ID must then be
    // replaced, as it would equal that of the near future.
    Listing spread = Futures(INDEX_FUTURES, {near.expiry, 0.015});
    spread.attr.id = SymbolIdOf(INDEX_FUTURES.idCode + months, Exchange::TaiwanFutures);
    spread.attr.name = "台指價差" + months;
    spread.attr.subType = SubType::Spread;
    // Gives codes such as "TXFC5/D5". RelatedIds() finds the two legs by looking for their month
    // codes in this text.
    spread.attr.tradeCode += "/" + MonthCode(far.expiry);
    spread.profile.pricing = Pricing::Spread;
    spread.profile.farExpiry = far.expiry;
    spread.profile.memberIds = {nearFutures.attr.id, farFutures.attr.id};
    return spread;
}

Listing Option(const OptionProduct& product, cstr productCode, const Month& month, int strike, bool isCall,
               double indexLevel)
{
    const CString code = fmt::format("{}{}{}", productCode, strike, MonthCode(month.expiry, isCall ? 'A' : 'M'));
    const CString week = month.week ? fmt::format("W{}", month.week) : "";
    const CString name =
        fmt::format("{}{:02}{} {}{}", product.name, MonthOf(month.expiry), week, strike, isCall ? 'C' : 'P');
    const double outOfTheMoney = (strike - indexLevel) * (isCall ? 1 : -1);
    // Trading peaks at strikes 350 points out of the money and falls off on both sides, but never
    // below the share of 0.02. With the index at 22000 and a strike of 22300, the call is 300
    // points out and gets about 1.01, while the put is 300 points in the money and gets about
    // 0.18, before the factors for product and month.
    const double liveliness =
        product.liveliness * month.liveliness * (0.02 + std::exp(-std::pow((outOfTheMoney - 350) / 480, 2)));

    Listing option = Contract(code, name, SymbolType::Option, PriceGrid::Options, productCode);
    option.attr.tradeCode = code;
    option.attr.spotId = SpotIdOf(product);
    option.attr.multiplier = product.multiplier;
    option.attr.lastTradingDate = month.expiry;
    option.attr.strike = strike;
    option.attr.isCall = isCall;
    option.attr.averageVolume = static_cast<int>(10 + 4200 * liveliness);
    option.attr.extended[ExtAttr::OptionContract] = fmt::format("V1={};V2={:02};V3={};V4={}", YearOf(month.expiry),
                                                                MonthOf(month.expiry), strike, isCall ? 'C' : 'P');
    if (month.week)
        option.attr.extended[ExtAttr::OptionContract] += fmt::format(";V5=W;V6={}", month.week);
    option.profile.pricing = Pricing::Option;
    option.profile.activity = 0.3 + 26 * liveliness;
    return option;
}

// Copies all attributes, including the last trading date and the trade code, but of the profile
// sets only the pricing and the source. `readId` marks the copy, and RelatedIds() uses it to keep
// the same contract from appearing twice.
Listing Mirror(const Listing& source, cstr id, cstr name)
{
    Listing mirror{source.attr, {.pricing = Pricing::Mirror, .sourceId = source.attr.id}};
    mirror.attr.id = id;
    mirror.attr.readId = source.attr.id;
    mirror.attr.name = name;
    return mirror;
}

// Makes the entry for the product itself. It sets no strike and no last trading date, which is how
// the directory tells it from the options that can be traded.
Listing OptionSeries(const OptionProduct& product, cstr code, cstr name)
{
    Listing series = Contract(code, name, SymbolType::Option, PriceGrid::WholePoints, code);
    series.attr.spotId = SpotIdOf(product);
    series.attr.multiplier = product.multiplier;
    series.attr.extended[ExtAttr::RelatedContract] = fmt::format("V1={}", product.futuresId);
    return series;
}

// Adds an option product and its weekly series. These are products of their own, whose IDs the monthly product lists.
void AddOptionProduct(std::vector<Listing>& listings, const OptionProduct& product, std::span<const int> weeks)
{
    std::vector<CString> weeklyIds;
    // WeeklyCode() does not depend on the product, so only one product can have weekly series; a
    // second one would list the same codes again. With no weeks, the list of further series is
    // just "V1=".
    for (const int week : weeks) {
        listings.push_back(OptionSeries(product, WeeklyCode(week), fmt::format("{}W{}", product.name, week)));
        weeklyIds.push_back(listings.back().attr.id);
    }
    listings.push_back(OptionSeries(product, product.code, fmt::format("{}擇權", product.name)));
    listings.back().attr.extended[ExtAttr::FurtherOptionSeries] = "V1=" + Join(weeklyIds, ",");

    Listing spot = Contract(fmt::format("{}00", product.code), fmt::format("{}現貨", product.name), SymbolType::Option,
                            PriceGrid::Hundredths, product.code);
    spot.attr.sessions = INDEX_HOURS;
    // The spot symbol only shows the index, and needs no trades of its own. But without its `activity` the market would
    // draw other random trades for all symbols.
    spot.profile = {
        .pricing = Pricing::Mirror, .activity = 120 * std::sqrt(product.liveliness), .sourceId = MARKET_INDEX_ID};
    listings.push_back(spot);
}

void AddOptions(std::vector<Listing>& listings, const OptionProduct& product, const Month& month, double indexLevel)
{
    const CString code = month.week ? WeeklyCode(month.week) : CString(product.code);
    // Rounds to the nearest strike: 22040 gives 22000, and 22060 gives 22100. With 20 strikes on
    // each side, a month has 41 strikes and 82 options.
    const int atTheMoney = static_cast<int>(std::lround(indexLevel / STRIKE_STEP)) * STRIKE_STEP;
    for (int step = -product.strikesEachSide; step <= product.strikesEachSide; ++step) {
        for (const bool isCall : {true, false})
            listings.push_back(Option(product, code, month, atTheMoney + step * STRIKE_STEP, isCall, indexLevel));
    }
}

}  // namespace

std::vector<Listing> ListContracts(int date, double indexLevel)
{
    const auto [near, next, far] = TradedMonths(date);
    const Listing nearFutures = Futures(INDEX_FUTURES, near);
    const Listing nextFutures = Futures(INDEX_FUTURES, next);
    const Listing nearMini = Futures(MINI_FUTURES, near);
    std::vector<Listing> listings = {
        nearFutures,
        nextFutures,
        Futures(INDEX_FUTURES, far),
        nearMini,
        Futures(MINI_FUTURES, next),
        Futures(MINI_FUTURES, far),
        Spread(nearFutures, nextFutures, near, next),
        Mirror(nearFutures, NEAR_FUTURES_ID, "台指近月"),
        Mirror(nextFutures, NEXT_FUTURES_ID, "台指次月"),
        Mirror(nearMini, NEAR_MINI_FUTURES_ID, "小台指近月"),
    };
    AddOptionProduct(listings, INDEX_OPTIONS, WEEKS);
    AddOptionProduct(listings, MINI_OPTIONS, {});
    for (const Month& month : {near, next, far, TradedWeek(date)})
        AddOptions(listings, INDEX_OPTIONS, month, indexLevel);
    AddOptions(listings, MINI_OPTIONS, near, indexLevel);
    // Runs after everything is listed, so that the mirrors of an expiring contract close early
    // too, and not only the contract itself.
    for (Listing& contract : listings) {
        if (contract.attr.lastTradingDate == date)
            contract.attr.sessions = LAST_DAY_HOURS;
    }
    return listings;
}

// Reverses MonthCode() by trying each month from `listedOn` on. Within 13 months no pair of letter
// and digit occurs twice, so the match is unique. "TX422000O5", listed on 20250320, matches March
// as a put, and its prefix "TX4" selects the fourth Wednesday, 20250326. A spread's code ends with
// its far month, so it gives the expiry of that leg. Returns 0 if no month matches.
int ExpiryOfContract(std::string_view tradeCode, int listedOn)
{
    constexpr int MOST_MONTHS_AHEAD = 12;
    const auto week =
        std::ranges::find_if(WEEKS, [&](int number) { return tradeCode.starts_with(WeeklyCode(number)); });
    for (int months = 0; months <= MOST_MONTHS_AHEAD; ++months) {
        const int day = AddMonths(listedOn, months);
        if (tradeCode.ends_with(MonthCode(day)) || tradeCode.ends_with(MonthCode(day, 'M')))
            return week == std::end(WEEKS) ? ExpiryDate(YearOf(day), MonthOf(day))
                                           : WednesdayOf(YearOf(day), MonthOf(day), *week);
    }
    return 0;
}

Listing MadeUpOption(int number, int date, double indexLevel)
{
    constexpr int STRIKES = 40;
    // Even numbers are calls and odd ones puts; each pair shares a strike, from 20 steps below the
    // index to 19 above, and after 80 numbers the code changes. With the index at 22040, number
    // 163 is in pair 81, which is strike 1 of its round: 220 + 1 - 20 = 201, so a put at 20100
    // with the code "Z02".
    const int strike = (static_cast<int>(indexLevel) / STRIKE_STEP + number / 2 % STRIKES - STRIKES / 2) * STRIKE_STEP;
    const Month month = {TradedMonths(AddMonths(date, 6))[0].expiry, 0.1};
    return Option(INDEX_OPTIONS, fmt::format("Z{:02X}", number / (2 * STRIKES)), month, strike, number % 2 == 0,
                  indexLevel);
}
