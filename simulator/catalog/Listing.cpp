/*
 * Builds the lasting part of the symbol catalog as one vector, in which later steps read what
 * earlier ones appended. Stocks come first, then funds, warrants and made-up symbols, and after
 * those the indices, which gather members and turnover by scanning the vector. Turnover shares and
 * links to futures are filled in once the indices exist. Some helpers return references into the
 * growing vector, and such a reference must not be used after another append.
 */
#include "simulator/catalog/Listing.h"

#include "platform/core/Calendar.h"
#include "protocol/feed/SymbolTypes.h"
#include "simulator/catalog/AlertLists.h"
#include "simulator/catalog/Companies.h"
#include "simulator/catalog/Directory.h"
#include "simulator/catalog/OtherMarkets.h"
#include "simulator/catalog/StockFutures.h"
#include "simulator/clock/TradingDays.h"

#include <algorithm>
#include <cmath>
#include <functional>

namespace {

using Listings = std::vector<Listing>;

// An entry packs the start and end of a session: 9001330 runs from 9:00 to 13:30. -1 marks an
// unused slot.
constexpr BaseAttr::Sessions STOCK_HOURS = {9001330, -1, -1, -1};
constexpr BaseAttr::Sessions ODD_LOT_HOURS = {9101330, -1, -1, -1};
constexpr int SHARES_PER_LOT = 1000;
constexpr double MARKET_INDEX_LEVEL = 22186.53;

// Usual turnover of a day in units of 10,000 dollars, as indices count it.
double TurnoverOf(const Listing& stock)
{
    // The double comes first, so the product can't overflow an int. A stock at 100.00 with 2000
    // lots a day gives 10000 / 100 * 2000 * 1000 / 10000 = 20000.
    return stock.profile.startPrice / PriceScale(stock.attr) * stock.attr.averageVolume * SHARES_PER_LOT / 10000;
}

// Funds and warrants have the type Stock too, but no sector; sector indices have a sector, but
// another type. It takes both tests to pick out companies.
bool IsCompany(const Listing& listing)
{
    return listing.profile.sector != Profile::NO_SECTOR && listing.attr.type == SymbolType::Stock;
}

// The ID must be listed, since the result is dereferenced without a test.
Listing& Find(Listings& listings, cstr id)
{
    return *std::ranges::find(listings, id, [](const Listing& listing) { return listing.attr.id; });
}

Listing TradedLikeStock(cstr code, cstr name, PriceGrid grid, double price, int dailyLots)
{
    Listing listing = MakeListing(code, Exchange::Taiwan, name, SymbolType::Stock, grid, price);
    listing.attr.sessions = STOCK_HOURS;
    listing.attr.tradingUnit = SHARES_PER_LOT;
    listing.attr.averageVolume = dailyLots;
    listing.attr.subExchange = "T";
    listing.attr.tradeCode = code;
    listing.attr.extended[ExtAttr::SimulationWindows] = "V1=08300900;V2=13251330";
    // The exponents let activity grow more slowly than volume: twice the lots give about 1.57
    // times the activity. A warrant at 2 dollars with 900 lots gets about 2.6.
    listing.profile.activity = std::pow(dailyLots, 0.35) * std::pow(price * dailyLots, 0.3) / 40;
    return listing;
}

Listing Stock(const Company& company)
{
    Listing stock = TradedLikeStock(company.code, company.name, PriceGrid::Stocks, company.price, company.dailyLots);
    stock.attr.oddSessions = ODD_LOT_HOURS;
    stock.attr.subExchange = company.isOverTheCounter ? "O" : "T";
    stock.attr.extended[ExtAttr::TurnoverBase] = fmt::format("V1={},{}", MARKET_INDEX_ID, OTC_INDEX_ID);
    stock.profile.pricing = Pricing::Wander;
    stock.profile.dailyMove = company.dailyMovePercent / 100;
    // The product is the market value in millions. Up to 1e7, beta grows with the daily move: 1.5
    // percent gives 0.45 + 0.5 = 0.95.
    stock.profile.beta = company.price * company.millionShares > 1e7 ? 1.1 : 0.45 + company.dailyMovePercent / 3;
    // Must be set before SetCompanyFigures, which needs it for the market value.
    stock.profile.shares = company.millionShares * 1e6;
    stock.profile.sector = company.sector;
    stock.attr.hasAdjustedBars = true;
    SetCompanyFigures(stock, company.price);
    return stock;
}

// Sets no sector, so a fund adds to a market's turnover without becoming a member of an index.
Listing Fund(cstr code, cstr name, double price, int dailyLots, double beta)
{
    Listing fund = TradedLikeStock(code, name, PriceGrid::Funds, price, dailyLots);
    fund.attr.subType = SubType::Fund;
    fund.attr.oddSessions = ODD_LOT_HOURS;
    fund.profile.pricing = Pricing::Tracker;
    fund.profile.beta = beta;
    return fund;
}

// Odd numbers give calls and even ones puts, which expire 6 to 9 months ahead. On a stock at 100,
// number 1 becomes the call 030001 with strike 105 and an expiry 7 months ahead; number 2 becomes
// a put with strike 95.
Listing Warrant(int number, const Listing& stock, int date)
{
    const bool isCall = number % 2 == 1;
    const int expiry = AddMonths(date, 6 + number % 4);
    const double price = stock.profile.startPrice / PriceScale(stock.attr);
    const CString name = fmt::format("{}{}{:X}{}{:02}", stock.attr.name, YearOf(expiry) % 10, MonthOf(expiry),
                                     isCall ? "購" : "售", number % 100);

    Listing warrant = TradedLikeStock(fmt::format("{:06}", 30000 + number), name, PriceGrid::Warrants, 2, 900);
    warrant.attr.subType = isCall ? SubType::CallWarrant : SubType::PutWarrant;
    warrant.attr.subExchange = stock.attr.subExchange;
    warrant.attr.isCall = isCall;
    warrant.attr.strike = static_cast<int>(std::lround(price * (isCall ? 1.05 : 0.95)));
    warrant.attr.lastTradingDate = ExpiryDate(YearOf(expiry), MonthOf(expiry));
    warrant.attr.spotId = stock.attr.id;
    warrant.attr.extended[ExtAttr::Underlying] = "V1=" + stock.attr.id;
    warrant.profile.pricing = Pricing::Warrant;
    warrant.profile.sourceId = stock.attr.id;
    // One unit gives stock worth 20 dollars at the start price, such as 0.2 shares of a stock at
    // 100.
    warrant.profile.shares = 20 / price;
    return warrant;
}

void AddMadeUpSymbols(Listings& listings, int date, int count)
{
    // An index rather than a reference, so it still finds the first made-up stock after the vector
    // has grown.
    const int first = static_cast<int>(listings.size());
    // Rounding up gives at least one stock for any count above 0, which the modulo for the
    // warrants below needs. A count of 100 makes 7 stocks, 26 options and 67 warrants.
    const int stockCount = (count + 14) / 15;
    const int optionCount = count * 4 / 15;
    for (int i = 0; i < stockCount; ++i) {
        const CString code = std::to_string(70001 + i);
        const CString name = "模擬" + code;
        const int sector = i % static_cast<int>(Sectors().size());
        listings.push_back(Stock({code.c_str(), name.c_str(), sector, 12.0 + i * 37 % 240, 300 + i * 53 % 2500, 60,
                                  1 + i % 10 / 10.0, i % 3 == 0}));
    }
    for (int i = 0; i < count - stockCount - optionCount; ++i)
        listings.push_back(Warrant(1001 + i, listings[first + i % stockCount], date));
    for (int i = 0; i < optionCount; ++i)
        listings.push_back(MadeUpOption(i, date, MARKET_INDEX_LEVEL));
    for (Listing& listing : std::span(listings).subspan(first))
        listing.profile.isMadeUp = true;
}

// Scans what is listed so far, so the stocks, funds and warrants must be there before the call.
// `isMember` is asked after the type test: for a plain index it sees companies alone, for a market
// index funds and warrants too. The result refers to the new last element and is valid until the
// next append.
template <class IsMember>
Listing& AddIndex(Listings& listings, cstr code, cstr name, int type, double level, IsMember isMember)
{
    Listing index = MakeListing(code, Exchange::Taiwan, name, type, PriceGrid::Hundredths, level);
    index.attr.sessions = STOCK_HOURS;
    index.attr.subExchange = "T";
    index.profile.pricing = Pricing::Members;
    index.profile.beta = 1;
    double turnover = 0;
    for (const Listing& listing : listings) {
        const bool isCompany = IsCompany(listing);
        // Funds and warrants count for the turnover of a whole market, but are no members of its index.
        if ((isCompany || (type == SymbolType::MarketIndex && listing.attr.type == SymbolType::Stock))
            && isMember(listing)) {
            turnover += TurnoverOf(listing);
            if (isCompany)
                index.profile.memberIds.push_back(listing.attr.id);
        }
    }
    index.attr.averageVolume = static_cast<int>(turnover);
    return listings.emplace_back(std::move(index));
}

void AddMarketIndices(Listings& listings)
{
    const auto isListed = [](const Listing& stock) { return stock.attr.subExchange == "T"; };
    Listing& market = AddIndex(listings, "TSE", "加權指數", SymbolType::MarketIndex, MARKET_INDEX_LEVEL, isListed);
    market.attr.extended[ExtAttr::RelatedContract] = fmt::format("V1={}", NEAR_FUTURES_ID);
    market.attr.numbers[Field::VolatilityParameter] = INDEX_VOLATILITY * 100;

    // The copy keeps the turnover and other attributes, but its whole profile is replaced below:
    // it has no members and takes its quotes from the market index.
    Listing detail = market;
    detail.attr.id = DETAIL_INDEX_ID;
    detail.attr.name = "加權指數明細";
    detail.profile = {.pricing = Pricing::Mirror, .sourceId = MARKET_INDEX_ID};
    listings.push_back(detail);

    Listing& otc = AddIndex(listings, "OTC", "櫃買指數", SymbolType::MarketIndex, 268.41, std::not_fn(isListed));
    otc.attr.subExchange = "O";
    otc.profile.dailyMove = 0.006;

    AddIndex(listings, "TW50", "台灣50指數", SymbolType::Index, 18342.76, [&](const Listing& stock) {
        // at() throws if the figure is missing. Companies have it from SetCompanyFigures, and for
        // this index type AddIndex asks about companies alone. At 100 dollars, 1.5 billion shares
        // give 1.5e11 and pass; 1 billion give 1e11 and fail.
        return isListed(stock) && stock.attr.numbers.at(Field::MarketValue) > 1.2e11;
    }).profile.dailyMove = 0.001;
}

void AddSectorIndices(Listings& listings)
{
    for (int number = 0; const Sector& sector : Sectors()) {
        // The lambda reads `number` by reference while AddIndex runs, so the increment must come
        // after the call. Companies of both markets count here.
        Listing& index =
            AddIndex(listings, sector.indexCode, fmt::format("{}類指數", sector.name), SymbolType::Index,
                     sector.indexLevel, [&](const Listing& stock) { return stock.profile.sector == number; });
        index.attr.extended[ExtAttr::TurnoverBase] = fmt::format("V1={},{}", MARKET_INDEX_ID, OTC_INDEX_ID);
        index.profile.sector = number++;
        index.profile.dailyMove = 0.006;
    }
}

// Needs the market indices, whose turnovers add up to the whole, and the sector indices, whose
// averageVolume already is a turnover. A sector with 500000 out of 25000000 gets 0.02.
void SetAverageTurnoverShares(Listings& listings)
{
    const double whole =
        1.0 * Find(listings, MARKET_INDEX_ID).attr.averageVolume + Find(listings, OTC_INDEX_ID).attr.averageVolume;
    for (Listing& listing : listings) {
        if (listing.profile.sector != Profile::NO_SECTOR) {
            const double turnover = IsCompany(listing) ? TurnoverOf(listing) : listing.attr.averageVolume;
            listing.attr.numbers[Field::AverageTurnoverShare] = turnover / whole;
        }
    }
}

void AddWarrants(Listings& listings, int date)
{
    constexpr std::pair<const char*, int> WARRANTS_ON[] = {
        {"2330.TW", 4}, {"2317.TW", 3}, {"2454.TW", 3}, {"3293.TW", 2}};
    // `number` runs on across the stocks, so codes don't repeat: 2330.TW gets 030001 to 030004,
    // and 2317.TW goes on with 030005.
    for (int number = 0; const auto& [id, count] : WARRANTS_ON) {
        Find(listings, id).attr.extended[ExtAttr::RelatedWarrants] = "V1=" + WarrantGroupOf(id);
        for (int i = 0; i < count; ++i)
            listings.push_back(Warrant(++number, Find(listings, id), date));
    }
}

// Runs after AddMarketIndices, because Find needs the market index as well as the stocks that have
// futures.
void NameRelatedFutures(Listings& listings)
{
    std::vector<CString> ids = {MARKET_INDEX_ID};
    std::ranges::transform(STOCK_FUTURES, std::back_inserter(ids), &StockFutures::stockId);
    for (const CString& id : ids)
        Find(listings, id).attr.extended[ExtAttr::RelatedFutures] = "V1=" + FuturesGroupOf(id);
}

Listing BlockTables()
{
    Listing carrier =
        MakeListing("BLOCK", Exchange::TaiwanFutures, "鉅額交易", SymbolType::Futures, PriceGrid::WholePoints, 1);
    carrier.attr.subType = SubType::BlockTables;
    carrier.attr.sessions = {8451345, -1, -1, -1};
    carrier.profile.pricing = Pricing::Carrier;
    return carrier;
}

}  // namespace

Listing MakeListing(const CString& code, int exchange, const CString& name, int type, PriceGrid grid, double price)
{
    Listing listing;
    listing.attr.exchange = exchange;
    listing.attr.id = SymbolIdOf(code, exchange);
    listing.attr.name = name;
    listing.attr.type = type;
    listing.attr.spreadRule = &RuleOf(grid);
    // Must be set before startPrice, because PriceScale reads it: 182.35 with 2 decimals becomes
    // 18235.
    listing.attr.decimals = RuleOf(grid).decimals;
    listing.attr.currency = "TWD";
    listing.profile.startPrice = std::round(price * PriceScale(listing.attr));
    return listing;
}

bool IsIndex(const BaseAttr& attr)
{
    return IsAnyIndexType(attr.type);
}

bool IsHongKongStock(const BaseAttr& attr)
{
    return attr.type == SymbolType::ForeignStock && attr.exchange == Exchange::HongKong;
}

CString UnderlyingIdOf(const BaseAttr& attr)
{
    // A spot ID that ends in ".TF" names a symbol of the futures exchange, not a stock, so it
    // leads to the market index just as an empty one does.
    return attr.spotId.empty() || attr.spotId.ends_with(".TF") ? CString(MARKET_INDEX_ID) : attr.spotId;
}

// The price is divided by 11 plus a remainder taken from the ID, so a symbol gets the same ratio
// on each run. With a remainder of 1, a price of 600 gives earnings of 50, a net worth of 185 and
// a dividend of 27.5. The assignment replaces the whole map, so callers must add their own numbers
// afterwards.
void SetCompanyFigures(Listing& stock, double price)
{
    const double earnings = std::round(price / (11 + ToInt(stock.attr.id) % 17) * 100) / 100;
    stock.attr.numbers = {
        {Field::EarningsPerShare, earnings},
        {Field::NetWorthPerShare, 10 + earnings * 3.5},
        {Field::DividendPerShare, std::round(earnings * 5.5) / 10},
    };
    SetPriceFigures(stock.attr, stock.profile, price);
}

void SetPriceFigures(BaseAttr& attr, const Profile& profile, double price)
{
    // at() throws unless the earnings are set, so they must be there before the first call.
    attr.numbers[Field::PriceEarningsRatio] = price / attr.numbers.at(Field::EarningsPerShare);
    attr.numbers[Field::MarketValue] = price * profile.shares;
}

int MemberCountOf(const Profile& profile)
{
    constexpr int UNLISTED_MEMBERS = 320;
    return profile.memberIds.empty() ? UNLISTED_MEMBERS : static_cast<int>(profile.memberIds.size());
}

double PriceScale(const BaseAttr& attr)
{
    // Decimals must be from 0 to 6; the grid BillRates uses the last entry.
    constexpr double POWERS_OF_TEN[] = {1, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6};
    return POWERS_OF_TEN[attr.decimals];
}

CString PriceText(const BaseAttr& attr, int price)
{
    return fmt::format("{:.{}f}", price / PriceScale(attr), attr.decimals);
}

std::vector<Listing> ListLastingSymbols(int date, int madeUpCount)
{
    Listings listings;
    listings.reserve(2 * Companies().size() + madeUpCount);
    for (const Company& company : Companies())
        listings.push_back(Stock(company));
    listings.push_back(Fund("0050", "台灣50", 182.35, 14000, 1.05));
    listings.push_back(Fund("0056", "台灣高股息", 38.62, 32000, 0.65));
    listings.push_back(Fund("006201", "富櫃50", 23.41, 600, 1));
    listings.back().attr.subExchange = "O";
    AddWarrants(listings, date);

    // Made-up stocks must be listed before the indices, which count them as members like the
    // others.
    AddMadeUpSymbols(listings, date, madeUpCount);
    AddMarketIndices(listings);
    AddSectorIndices(listings);
    SetAverageTurnoverShares(listings);
    NameRelatedFutures(listings);
    listings.push_back(BlockTables());
    AddOtherMarkets(listings, date);
    // Alert lists get a price of 0, and their pricing stays None.
    for (const AlertList& list : ALERT_LISTS) {
        listings.push_back(MakeListing(list.code, list.exchange, list.name, ALERT_LIST_TYPE, PriceGrid::Hundredths, 0));
        listings.back().attr.subType = list.trend;
    }
    return listings;
}
