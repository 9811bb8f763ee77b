/*
 * Checks the records module with hand-made symbols: the price grid, the text of fields, extended
 * attributes, trading sessions, delay rules and the user's stored data. Symbol() builds a record
 * in memory, and HandMadeKey puts field values into such a record so that a CStockKey can be read
 * without a live quote. Many cases are tables of inputs and expected results, run in a loop. The
 * expected numbers depend on the grid and the session hours set up in the helpers, so a change
 * there affects several tests.
 */
#include "modules/records/StockAttr.h"

#include "modules/records/ExchAuthUtil.h"
#include "modules/records/StockData.h"
#include "modules/records/StockKey.h"
#include "modules/records/TradeSessions.h"
#include "platform/core/Calendar.h"
#include "tests/support/Testing.h"

namespace {

// Builds a known symbol, as its handle is not 0. The grid has steps of 1 below 1000, of 5 below
// 5000 and of 10 from there on.
CStockAttr Symbol(int type = SymbolType::Stock, int subType = SubType::Common, int tradeTime = 9001330)
{
    // Static, because the record stores just a pointer to the rule and outlives this call.
    static const SpreadRule stocks{1, 2, 0, {{0, 1000, 1}, {1000, 5000, 5}, {5000, SpreadRule::OPEN_END, 10}}};
    BaseAttr attr;
    attr.handle = 1;
    attr.type = type;
    attr.subType = subType;
    attr.spreadRule = &stocks;
    attr.sessions[0] = tradeTime;
    // V11 and the empty V5 are there for the test of whole keys.
    attr.extended[ExtAttr::OptionContract] = "V1=2024;V11=x;V2=06;V5=";
    return CStockAttr(std::make_shared<const BaseAttr>(attr));
}

// A record with the given fields, for symbol types that the embedded market lacks.
struct HandMadeKey : CStockKey {
    // Starts from the record of Symbol() and replaces its numbers and extended attributes, so the
    // option contract text is gone unless the caller passes one.
    HandMadeKey(int type, std::map<int, double> numbers, std::map<int, CString> extended = {})
    {
        BaseAttr attr = Symbol(type).GetBaseAttr();
        attr.tradingUnit = 1000;
        attr.numbers = std::move(numbers);
        attr.extended = std::move(extended);
        Setup(std::make_shared<const BaseAttr>(attr));
    }
};

// Takes a date as yyyymmdd and a time as hhmmss without leading zeros: 50000 is 05:00:00.
std::int64_t At(int date, int time)
{
    return CTime(date, time).GetTime();
}

}  // namespace

// 1002 is off the grid and tests the rounding. 5000 lies between two bands, so it steps up by 10
// but down by 5. The price 1 has nothing valid below it and returns itself.
TEST_CASE("prices step along the grid, across the borders of its bands")
{
    const struct {
        int price, above, below, roundedUp, roundedDown;
    } cases[] = {
        {999, 1000, 998, 999, 999},
        {1000, 1005, 999, 1000, 1000},
        {1002, 1005, 1000, 1005, 1000},
        {5000, 5010, 4995, 5000, 5000},
        {1, 2, 1, 1, 1},
        {-1000, -999, -1005, -1000, -1000},
        {NO_VALUE, NO_VALUE, NO_VALUE, NO_VALUE, NO_VALUE},
    };
    for (const auto& c : cases) {
        CAPTURE(c.price);
        CHECK(Symbol().FindUpperPrice(c.price) == c.above);
        CHECK(Symbol().FindLowerPrice(c.price) == c.below);
        CHECK(Symbol().CheckUpperPrice(c.price) == c.roundedUp);
        CHECK(Symbol().CheckLowerPrice(c.price) == c.roundedDown);
    }
    // The same step from 1 reaches 0 here, as a spread may cost nothing.
    CHECK(Symbol(SymbolType::Futures, SubType::Spread).FindLowerPrice(1) == 0);
    CHECK(CStockAttr().FindSpread(500) == 1);
}

TEST_CASE("each field is written in its own form")
{
    // A last price of 0 means no trade and gives "--", while a change of 0 is a real value. A
    // theta that rounds to zero must lose its minus sign. Neighbouring numbers can differ in form:
    // AuctionReference + 3 is scaled by the decimals, AuctionReference + 4 is not.
    const struct {
        int field;
        double value;
        const char* plain;
        // A row names this text just when the bare form differs from the plain one.
        const char* bare = plain;
    } cases[] = {
        {Field::Last, 58005, "580.05"},
        {Field::Last, 0, "--"},
        {Field::AskPrice1 + 4, 7, "0.07"},
        {Field::Bid, MARKET_PRICE, "市價"},
        {Field::Change, -5, "-0.05", "0.05"},
        {Field::Change, 150, "+1.50", "1.50"},
        {Field::Change, 0, "0.00"},
        {Field::ChangePercent, 123, "+1.23"},
        {Field::InnerShare, 45126, "45.13%"},
        {Field::Volume, 0, "--"},
        {Field::TotalVolume, 0, "0"},
        {Field::TradedValue, 5e10, "50000000000"},
        {Field::Time, 32405, "09:00:05"},
        {Field::Time, 0, "--"},
        {Field::TradingDate, double(At(20240102, 120000)), "2024/01/02", "20240102"},
        {Field::Gamma, 0.00126, "0.0013"},
        {Field::Theta, -0.001, "0.00"},
        {Field::State, '2', "2"},
        {Field::SecondChange, -5, "-0.05", "0.05"},
        {Field::BlockAskPrice1 + 4, 1250, "12.50"},
        {Field::AuctionReference + 3, 1250, "12.50"},
        {Field::AuctionReference + 4, 1250, "1250"},
        {Field::CoolingOffStart + 1, 32405, "09:00:05"},
        {Field::Open, NO_DOUBLE, "--"},
        {99999, 1.5, "1.50"},
    };
    for (const auto& c : cases) {
        CAPTURE(c.field);
        CHECK(Symbol().FormatField(c.field, c.value) == c.plain);
        CHECK(Symbol().FormatField(c.field, c.value, TextOption::Bare) == c.bare);
    }
    // For a spread, 0 is a genuine price and must not become "--".
    CHECK(Symbol(SymbolType::Futures, SubType::Spread).FormatField(Field::Last, 0) == "0.00");
}

TEST_CASE("ratios round half away from zero and survive large prices")
{
    // One step on 20000 is exactly half a hundredth of a percent, so these two lines show the
    // rounding in both directions.
    CHECK(CStockAttr::GetPriceChangeRatioString(20001, 20000) == "+0.01%");
    CHECK(CStockAttr::GetPriceChangeRatioString(19999, 20000) == "-0.01%");
    // 200000 * 10000 comes to two billion, close to the limit of int.
    CHECK(CStockAttr::GetPriceChangeRatioString(2200000, 2000000) == "+10.00%");
    CHECK(CStockAttr::GetPriceChangeRatioString(100, 0) == "--");
    CHECK(CStockAttr::GetPriceChangeRatioString(NO_VALUE, 100) == "--");
}

TEST_CASE("extended attributes are found by their whole key")
{
    CHECK(Symbol().GetExtAttrIntField(ExtAttr::OptionContract) == 2024);
    CHECK(Symbol().GetExtAttrField(ExtAttr::OptionContract, "V2") == "06");
    CHECK(Symbol().GetExtAttrField(ExtAttr::OptionContract, "V5") == "");
    // The keys in the text all begin with "V", so a search by prefix would wrongly succeed here.
    CHECK_FALSE(Symbol().GetExtAttrField(ExtAttr::OptionContract, "V"));
    CHECK_FALSE(Symbol().GetExtAttrIntField(ExtAttr::BookDepth));
}

TEST_CASE("some columns take their values from extended attributes")
{
    // With no numbers given, the lookup falls through to the attribute columns. "V3=none" is
    // present but no number, hence "--" for column 162.
    const HandMadeKey key(SymbolType::Stock, {}, {{9, "V1=12.5;V2=-3;V3=none"}, {11, "V1=7"}});
    CHECK(key.GetField(152) == 7);
    CHECK(key.GetFieldText(153) == "12.50");
    CHECK(key.GetField(154) == -3);
    CHECK(key.GetFieldText(162) == "--");
}

TEST_CASE("the volumes of an emerging stock show their odd shares behind the point")
{
    // With 1000 shares per unit, odd shares are thousandths: 0 lots and 5 shares read "0.005", and
    // 250 shares read ".25" without the last zero. BestBidVolume has no odd shares here and stays
    // whole.
    const std::map<int, double> numbers = {
        {Field::Volume, 0},
        {Field::OddVolume, 5},
        {Field::TotalVolume, 1234567},
        {Field::TotalOddShares, 250},
        {Field::EmergingAskVolume1 + 4, 2},
        {Field::EmergingAskShares1 + 4, 999},
        {Field::BestBidVolume, 8},
    };
    const HandMadeKey key(SymbolType::EmergingStock, numbers);
    CHECK(key.GetFieldText(Field::Volume) == "0.005");
    CHECK(key.GetFieldText(Field::TotalVolume) == "1234567.25");
    // The number holds the lots alone; odd shares appear just in the text.
    CHECK(key.GetField(Field::TotalVolume) == 1234567);
    CHECK(key.GetFieldText(Field::EmergingAskVolume1 + 4) == "2.999");
    CHECK(key.GetFieldText(Field::BestBidVolume) == "8");
    CHECK(key.GetFieldText(Field::BestAskVolume) == "--");
    // The same numbers on an ordinary stock show no odd shares.
    CHECK(HandMadeKey(SymbolType::Stock, numbers).GetFieldText(Field::TotalVolume) == "1234567");
}

TEST_CASE("sessions take the dates of the quote before those of the attributes")
{
    // The session runs from 15:00 to 05:00, so its start takes the first calendar date and its end
    // the second.
    const TradeSessions night{SessionOfTradeTime(15000500)};
    std::map<int, double> dates = {{Field::StaticFirstCalendarDate, At(20240105, 120000)},
                                   {Field::StaticSecondCalendarDate, At(20240106, 120000)}};
    // Captures `dates` by reference and builds a new key at each call, so the second check sees
    // the dates added below.
    const auto dated = [&] { return ToSessionDateTimes(HandMadeKey(SymbolType::Futures, dates), night).at(0); };
    CHECK(dated() == TradeSession{At(20240105, 150000), At(20240106, 50000)});

    dates[Field::FirstCalendarDate] = At(20400131, 120000);  // a time whose seconds since 1970 do not fit into 32 bits
    dates[Field::SecondCalendarDate] = At(20400201, 120000);
    CHECK(dated() == TradeSession{At(20400131, 150000), At(20400201, 50000)});
}

TEST_CASE("a day that begins the evening before is cut into its sessions, and its volume estimated over both")
{
    BaseAttr attr = Symbol(SymbolType::Futures).GetBaseAttr();
    attr.sessions = {15000500, 9001200, -1, -1};  // one session of 14 hours, and one of 3
    // Reads `attr` by reference, so the later change of its sessions takes effect. `times` must
    // not be empty, because the quote takes its time from the last trade.
    const auto dayWith = [&](std::vector<int> times) {
        std::vector<Trade> trades;
        for (const int time : times)
            trades.push_back({.time = Hms(time)});
        const Quote quote{.tradingDate = 20240612, .time = trades.back().time, .last = 100, .totalVolume = 300};
        auto key = std::make_unique<CStockKey>();
        // SetQuoteData takes over the attributes of the snapshot when the trading date changes,
        // which is why the quote above has one.
        key->SetQuoteData({std::make_shared<const BaseAttr>(attr), quote, SharedSeries<Trade>(trades)});
        return key;
    };
    using Sections = std::vector<std::pair<int, int>>;
    // The pairs are the first and last index of the trades in a session. The trade at 05:00:03
    // comes just after the close but still belongs to the night.
    CHECK(dayWith({150000, 235959, 100, 50003, 90000, 100000})->GetTimeSections() == Sections{{0, 3}, {4, 5}});
    CHECK(dayWith({90000, 120005})->GetTimeSections() == Sections{{0, 1}});
    CHECK(CStockKey().GetTimeSections().empty());

    // The sessions last 14 + 3 = 17 hours. At 18:00 3 have passed, at 01:00 10, and at 10:00 all
    // 14 of the night plus 1, so 300 grows to 1700, 510 and 340.
    CHECK(dayWith({180000})->GetField(Field::EstimatedVolume) == 300 * 17 / 3);
    CHECK(dayWith({10000})->GetField(Field::EstimatedVolume) == 300 * 17 / 10);
    CHECK(dayWith({100000})->GetField(Field::EstimatedVolume) == 300 * 17 / 15);

    // Trading from 9:00 to 13:30: by 9:15 usually a sixth of the day's volume has been traded, by 10:30 nearly half.
    attr.sessions = {9001330, -1, -1, -1};
    CHECK(dayWith({91500})->GetField(Field::EstimatedVolume) == doctest::Approx(300 * 6).epsilon(0.05));
    CHECK(dayWith({103000})->GetField(Field::EstimatedVolume) == doctest::Approx(300 * 2.1).epsilon(0.05));
    CHECK(dayWith({132500})->GetField(Field::EstimatedVolume) == doctest::Approx(300).epsilon(0.05));
}

TEST_CASE("sessions that touch overlap, those across midnight never do")
{
    const auto overlap = [](int one, int other) {
        const CStockAttr a = Symbol(SymbolType::Stock, 0, one), b = Symbol(SymbolType::Stock, 0, other);
        return SessionsOverlap(&a, &b);
    };
    // Both sessions contain 13:30, which is enough; starting at 13:31 is not.
    CHECK(overlap(9001330, 13301500));
    CHECK_FALSE(overlap(9001330, 13311500));
    // The first session spans the whole day, yet the second crosses midnight and so does not count
    // as overlapping.
    CHECK_FALSE(overlap(2400, 15000500));
    CHECK_FALSE(SessionsOverlap(nullptr, nullptr));
}

TEST_CASE("sessions fall on the date before or after midnight")
{
    // The dates lie in different months, so adding 1 to the number of the first would not give the
    // second.
    constexpr int eve = 20240131, day = 20240201;
    const struct {
        const char* when;
        std::vector<int> tradeTimes;
        TradeSessions dated;
    } cases[] = {
        {"a day", {9001330}, {{At(day, 90000), At(day, 133000)}}},
        {"through midnight",
         {15000500, 8451345},
         {{At(eve, 150000), At(day, 50000)}, {At(day, 84500), At(day, 134500)}}},
        {"evening, then morning",
         {17002400, 9001200},
         {{At(eve, 170000), At(eve, 235900)}, {At(day, 90000), At(day, 120000)}}},
    };
    for (const auto& c : cases) {
        INFO(c.when);
        TradeSessions sessions;
        std::ranges::transform(c.tradeTimes, std::back_inserter(sessions), SessionOfTradeTime);
        // A session goes to the eve if it runs through midnight or if a morning session follows
        // it. An end at 24:00 becomes 23:59 of the same date.
        CHECK(ToSessionDateTimes(sessions, eve, day) == c.dated);
        // Sessions that already have dates must come back unchanged.
        CHECK(ToSessionDateTimes(c.dated, eve, day) == c.dated);
    }
}

TEST_CASE("data are late only when the symbol says so and the user lacks the exchange")
{
    // The user now has real-time data for Taiwan alone, so the same delayed entitlement gives
    // different answers for the two exchanges below.
    CExchAuthUtil::SetRealTimeExchanges({Exchange::Taiwan});
    CHECK(CExchAuthUtil::IsDelay(Exchange::HongKong, Entitlement::Delayed));
    CHECK_FALSE(CExchAuthUtil::IsDelay(Exchange::Taiwan, Entitlement::Delayed));
    CHECK_FALSE(CExchAuthUtil::IsEOD(Exchange::HongKong, Entitlement::Live));
    CHECK_FALSE(CExchAuthUtil::IsTWClose(Exchange::HongKong, NO_VALUE));
}

TEST_CASE("what the user keeps with a symbol stays apart by name and symbol")
{
    const CFreshDataFolder folder;
    // The empty text in the middle must survive storing, or the texts after it would move up.
    const StockData first{1, {"TSE.TW", "", "OTC.TW"}, {1, 0, 0}};
    REQUIRE(fnStockDataSet("2330.TW", "Benchmark", {7}));
    REQUIRE(fnStockDataSet("2330.TW", "Benchmark2", {2}));
    // Replaces the {7} stored above under the same name and must leave Benchmark2 as it is.
    REQUIRE(fnStockDataSet("2330.TW", "Benchmark", first));
    // The lower-case symbol must lead to the same file.
    CHECK(fnStockDataGet("2330.tw", "Benchmark") == first);
    CHECK(fnStockDataGet("2330.TW", "Benchmark2") == StockData{2});
    CHECK_FALSE(fnStockDataGet("2317.TW", "Benchmark"));
    // A symbol with path parts is refused, since it becomes a file name.
    CHECK_FALSE(fnStockDataSet("../2330.TW", "Benchmark", first));
}
