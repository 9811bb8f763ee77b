/*
 * Adds emerging stocks, bills, currencies and the Hong Kong, mainland and US symbols from built-in
 * rows. A Venue supplies what a market's symbols share and a Row what differs; Add joins the two
 * into a listing with a random walk, and callers then change single fields through the reference
 * it returns. That reference holds until the next append. Foreign stocks also get made-up company
 * figures, and text pages collect the IDs of Hong Kong symbols listed before them.
 */
#include "simulator/catalog/OtherMarkets.h"

#include "platform/core/Calendar.h"
#include "simulator/clock/TradingDays.h"

namespace {

using Listings = std::vector<Listing>;
using enum PriceGrid;

constexpr int END_OF_DAY = 2;  // Field::Entitlement: users without the right get data after the day's end only

struct Venue {
    int exchange;
    BaseAttr::Sessions sessions;
    const char* currency;
};

constexpr Venue EMERGING = {Exchange::Emerging, {9001500, -1, -1, -1}, "TWD"};
// Bills use the stock exchange's number, so their IDs end in ".TW" too.
constexpr Venue BILLS = {Exchange::Taiwan, {9001530, -1, -1, -1}, "TWD"};
// The currency is a start value, which AddCurrencies replaces for each rate.
constexpr Venue RATES = {Exchange::Rates, {9001600, -1, -1, -1}, "USD"};
constexpr Venue HONG_KONG = {Exchange::HongKong, {9301200, 13001600, -1, -1}, "HKD"};
constexpr Venue SHANGHAI = {Exchange::Shanghai, {9301130, 13001500, -1, -1}, "CNY"};
// Takes over Shanghai's sessions, so a change there applies to both.
constexpr Venue SHENZHEN = {Exchange::Shenzhen, SHANGHAI.sessions, "CNY"};
constexpr Venue NEW_YORK = {Exchange::UnitedStates, {9301600, -1, -1, -1}, "USD"};

// Row: a symbol whose price follows a random walk of its own.
struct Row {
    const char* code;
    const char* name;
    // Not scaled yet: MakeListing multiplies it by the power of ten that the grid's decimals give.
    double price;
    int volume;  // usual volume of a day, counted in `unit`
    double beta;
    double dailyMove;
    int unit = 1;
};

// Sets the pricing to Wander, so a symbol that follows another must have it changed after the
// call.
Listing& Add(Listings& listings, const Venue& venue, int type, PriceGrid grid, double activity, const Row& row)
{
    Listing listing = MakeListing(row.code, venue.exchange, row.name, type, grid, row.price);
    listing.attr.sessions = venue.sessions;
    listing.attr.currency = venue.currency;
    listing.attr.averageVolume = row.volume;
    listing.attr.tradingUnit = row.unit;
    listing.profile.pricing = Pricing::Wander;
    listing.profile.beta = row.beta;
    listing.profile.dailyMove = row.dailyMove;
    listing.profile.activity = activity;
    return listings.emplace_back(std::move(listing));
}

// Adds a foreign stock. Its trade code is its whole ID, because exchanges may use the same short code for different
// stocks.
Listing& AddForeignStock(Listings& listings, const Venue& venue, PriceGrid grid, double activity, const Row& row)
{
    constexpr double DAYS_TO_TURN_OVER = 500;
    Listing& stock = Add(listings, venue, SymbolType::ForeignStock, grid, activity, row);
    stock.attr.tradeCode = stock.attr.id;
    // Must come before the company figures, whose market value needs it. A volume of 42000 in
    // units of 400 gives 500 * 42000 * 400 = 8.4e9 shares.
    stock.profile.shares = DAYS_TO_TURN_OVER * row.volume * row.unit;
    SetCompanyFigures(stock, row.price);
    return stock;
}

void AddEmerging(Listings& listings)
{
    // Invented companies
    constexpr Row STOCKS[] = {
        {"7801", "晨曦生技", 86.4, 900, 0.6, 0.021, 1000},  {"7802", "嶺峰半導", 212.5, 1400, 0.9, 0.02, 1000},
        {"7803", "海嵐綠能", 41.35, 650, 0.5, 0.018, 1000}, {"7804", "青禾食品", 28.6, 400, 0.3, 0.012, 1000},
        {"7805", "星橋軟體", 134, 520, 0.7, 0.019, 1000},
    };
    for (const Row& row : STOCKS)
        Add(listings, EMERGING, SymbolType::EmergingStock, Stocks, 6, row).attr.tradeCode = row.code;
    Add(listings, EMERGING, SymbolType::BrokerQuoted, WholePoints, 4, {"AU9901", "黃金現貨", 10420, 2400, -0.1, 0.007});
    // The code and the venue's suffix must together give EMERGING_INDEX_ID.
    Add(listings, EMERGING, SymbolType::QuantityIndex, Hundredths, 30,
        {"XVEI", "興櫃指數", 312.64, 450000, 0.6, 0.005});
}

// Adds two rates for each tenor, the newest and the day's average, and then the bill trades from which they follow.
void AddBills(Listings& listings)
{
    constexpr int MILLION = 1'000'000;
    constexpr double SHORT_RATE = 0.0142;
    std::vector<CString> rateIds;
    for (const int months : BILL_RATE_MONTHS) {
        // The newest rate comes before the average, and rateIds keeps that order: RIT01, RI01,
        // RIT03 and so on.
        for (const auto& [prefix, kind] : {std::pair{"RIT", "分盤"}, {"RI", "累計"}}) {
            const CString code = fmt::format("{}{:02}", prefix, months);
            const CString name = fmt::format("{}個月{}利率", months, kind);
            // The row points into `code` and `name`, so it must not outlive this pass of the loop.
            // Rates are fractions: 12 months give 0.0142 + 0.0012 = 0.0154, which six decimals
            // turn into a start price of 15400.
            const Row row = {code.c_str(), name.c_str(), SHORT_RATE + 0.0001 * months, 8000, 0, 0.002, MILLION};
            rateIds.push_back(Add(listings, BILLS, SymbolType::BillRate, BillRates, 0, row).attr.id);
        }
    }
    // Comes after the loop, because its members are the IDs of all the rates. It has an activity
    // of 16, while the rates, which follow from it, have 0.
    Add(listings, BILLS, SymbolType::BillTrades, BillRates, 16,
        {"SIRQ", "票券成交", SHORT_RATE, 40000, 0, 0.004, MILLION})
        .profile.memberIds = rateIds;
}

void AddCurrencies(Listings& listings)
{
    const struct {
        Row row;
        PriceGrid grid;
        // True where the price counts dollars for one unit of the currency, such as 1.084 for EUR;
        // otherwise it counts units of the currency for one dollar, such as 32.415 for TWD.
        bool isInDollars = false;
    } rates[] = {
        {{"TWD", "美元/台幣", 32.415, 0, -0.1, 0.002}, Thousandths},
        {{"JPY", "美元/日圓", 153.28, 0, 0, 0.004}, Thousandths},
        {{"EUR", "歐元/美元", 1.084, 0, 0, 0.003}, TenThousandths, true},
        {{"CNY", "美元/人民幣", 7.246, 0, 0, 0.001}, TenThousandths},
        {{"GBP", "英鎊/美元", 1.2712, 0, 0, 0.003}, TenThousandths, true},
        {{"CHF", "美元/瑞郎", 0.8846, 0, 0, 0.003}, TenThousandths},
        {{"HKD", "美元/港幣", 7.7815, 0, 0, 0.0002}, TenThousandths},
        {{"KRW", "美元/韓元", 1392.45, 0, -0.1, 0.004}, Hundredths},
        {{"CAD", "美元/加幣", 1.3974, 0, 0, 0.002}, TenThousandths},
        {{"AUD", "澳幣/美元", 0.6528, 0, 0.1, 0.004}, TenThousandths, true},
        {{"NZD", "紐幣/美元", 0.5913, 0, 0.1, 0.004}, TenThousandths, true},
    };
    // Sets the currency in which the price is written: USD for the EUR row, TWD for the TWD row.
    for (const auto& [row, grid, isInDollars] : rates)
        Add(listings, RATES, SymbolType::Rate, grid, 15, row).attr.currency = isInDollars ? "USD" : row.code;
}

// Must run after the symbols it shows were added, as it takes the matching IDs found so far, in
// list order. Testing the type alone would not do: the block trade symbol of the Taiwan futures
// exchange also has the type Futures.
void AddTextPage(Listings& listings, cstr number, cstr name, int shownType)
{
    Listing page = MakeListing(number, Exchange::HongKong, name, SymbolType::TextPage, Hundredths, 0);
    for (const Listing& listing : listings) {
        if (listing.attr.exchange == Exchange::HongKong && listing.attr.type == shownType)
            page.profile.memberIds.push_back(listing.attr.id);
    }
    listings.push_back(std::move(page));
}

void AddHongKong(Listings& listings, int date)
{
    constexpr Row INDICES[] = {
        {"HSI", "恆生指數", 19426.34, 12000000, 0.5, 0.009},    {"HSCEI", "國企指數", 6984.52, 5200000, 0.5, 0.011},
        {"HSF", "恆生金融分類", 33218.67, 3600000, 0.4, 0.008}, {"HSP", "恆生地產分類", 15842.09, 900000, 0.4, 0.012},
        {"HSU", "恆生公用分類", 35127.48, 400000, 0.2, 0.006},  {"HSC", "恆生工商分類", 11063.71, 7100000, 0.6, 0.012},
    };
    // The main index must stay the first row: its volume is the measure for the shares below, and
    // its address picks the higher activity. Its own share is 1; HSF gets 3600000 / 12000000 =
    // 0.3.
    const double usualTurnover = INDICES[0].volume;  // turnover of the main index, in units of 10,000 dollars
    for (const Row& row : INDICES)
        Add(listings, HONG_KONG, SymbolType::ForeignIndex, Hundredths, &row == INDICES ? 30 : 12, row)
            .attr.numbers[Field::AverageTurnoverShare] = row.volume / usualTurnover;

    constexpr int ABROAD = 301;
    constexpr std::pair<Row, const char*> FUTURES[] = {
        {{"HSI*1", "恆指期近月", 19452, 110000, 0.5, 0.009}, "HSI.HK"},
        {{"HHI*1", "國企期近月", 6995, 120000, 0.5, 0.011}, "HSCEI.HK"},
    };
    for (const auto& [row, indexId] : FUTURES) {
        Listing& futures = Add(listings, HONG_KONG, SymbolType::Futures, WholePoints, 15, row);
        // The price follows this index, so the indices are added before the futures.
        futures.attr.spotId = futures.profile.sourceId = indexId;
        futures.attr.subType = ABROAD;
        futures.attr.multiplier = 50;
        futures.profile.pricing = Pricing::Follower;
    }

    constexpr std::pair<Row, const char*> STOCKS[] = {
        {{"0002", "中電控股", 65.85, 6000, 0.2, 0.008, 500}, "HSU.HK"},
        {{"0005", "匯豐控股", 71.4, 42000, 0.4, 0.009, 400}, "HSF.HK"},
        {{"0016", "新鴻基地產", 76.55, 7000, 0.4, 0.014, 500}, "HSP.HK"},
        {{"0388", "香港交易所", 298.4, 52000, 0.6, 0.016, 100}, "HSF.HK"},
        {{"00700", "騰訊控股", 402.6, 180000, 0.6, 0.014, 100}, "HSC.HK"},
        {{"0941", "中國移動", 72.25, 36000, 0.3, 0.009, 500}, "HSC.HK"},
        {{"1299", "友邦保險", 57.3, 130000, 0.5, 0.015, 200}, "HSF.HK"},
        {{"1810", "小米集團", 28.15, 600000, 0.7, 0.02, 200}, "HSC.HK"},
    };
    for (const auto& [row, sectorIndexId] : STOCKS) {
        Listing& stock = AddForeignStock(listings, HONG_KONG, HongKong, 25, row);
        stock.attr.subType = SubType::HongKongStock;
        // Reads the dividend that AddForeignStock has just set, so it must come after that call.
        stock.attr.numbers[Field::LatestDividend] = stock.attr.numbers[Field::DividendPerShare] / 2;
        // Goes back 20 to 109 days. The remainder comes from the code, so a stock keeps its
        // distance from `date` on each run.
        stock.attr.numbers[Field::LatestDividendDate] = LatestTradingDay(AddDays(date, -20 - ToInt(row.code) % 90));
        stock.profile.sectorIndexId = sectorIndexId;
        // Turnover in units of 10,000 dollars, divided by that of the main index. For 0005 it is
        // 71.4 * 42000 * 400 / 10000 = 119952, and 119952 / 12000000 is about 0.01.
        stock.attr.numbers[Field::AverageTurnoverShare] = row.price * row.volume * row.unit / 10000 / usualTurnover;
    }

    AddTextPage(listings, "8001", "指數行情", SymbolType::ForeignIndex);
    AddTextPage(listings, "8002", "股票行情", SymbolType::ForeignStock);
    AddTextPage(listings, "8003", "期貨行情", SymbolType::Futures);
}

// The exchange's suffix is part of an ID, so 000001 becomes 000001.SH and can't clash with the
// same code in Shenzhen.
void AddMainland(Listings& listings)
{
    constexpr int INDEX = SymbolType::ForeignIndex;
    Add(listings, SHANGHAI, INDEX, Hundredths, 30, {"000001", "上證指數", 3268.19, 42000000, 0.3, 0.008});
    Add(listings, SHENZHEN, INDEX, Hundredths, 30, {"399001", "深證成指", 10438.72, 56000000, 0.3, 0.011});
    Add(listings, SHENZHEN, INDEX, Hundredths, 30, {"399106", "深證綜指", 1966.91, 56000000, 0.3, 0.011});
    AddForeignStock(listings, SHANGHAI, Hundredths, 15, {"600000", "浦發銀行", 9.86, 450000, 0.2, 0.01, 100});
}

// Adds US stocks. They trade during Taiwan's night: their whole day is known when this market opens.
void AddUnitedStates(Listings& listings)
{
    constexpr Row STOCKS[] = {
        {"AAPL", "蘋果", 228.52, 48000000, 0, 0.014},
        {"NVDA", "輝達", 138.25, 210000000, 0, 0.021},
        {"TSM", "台積電ADR", 189.74, 13000000, 0, 0.019},
        {"KO", "可口可樂", 63.92, 15000000, 0, 0.008},
    };
    // The entitlement must be set after AddForeignStock, whose company figures replace the whole
    // map of numbers.
    for (const Row& row : STOCKS)
        AddForeignStock(listings, NEW_YORK, Hundredths, 0, row).attr.numbers[Field::Entitlement] = END_OF_DAY;
}

}  // namespace

// These groups don't read one another's symbols, so their order here decides just the order in the
// list. Inside AddHongKong the order matters, because futures and text pages refer to symbols
// added before them.
void AddOtherMarkets(Listings& listings, int date)
{
    AddEmerging(listings);
    AddBills(listings);
    AddCurrencies(listings);
    AddHongKong(listings, date);
    AddMainland(listings);
    AddUnitedStates(listings);
}
