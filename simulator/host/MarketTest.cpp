/*
 * Runs the embedded services as a whole and checks the market that they simulate, mostly by
 * comparing figures that reach the reader by different ways. Most cases build a PausedMarket,
 * whose clock stands still, move time with commands such as step and time, and read the result
 * through the quote feed. As nothing moves in between, two readings in a row see the same moment,
 * and exact comparisons are possible. The last cases turn to the settings file, the control
 * socket, and data that a reader gets late.
 */
#include "protocol/feed/QuoteFeed.h"
#include "simulator/catalog/Listing.h"
#include "simulator/clock/TradingDays.h"
#include "simulator/host/EmbeddedServices.h"
#include "simulator/market/TradingHours.h"
#include "tests/support/Testing.h"

#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>
#include <utility>

namespace {

// Dates are plain yyyymmdd numbers. MONDAY + 1 is the next trading day only because no month or
// week ends between the two.
constexpr int MONDAY = 20250303;

// A market that stands at 09:10:00 on MONDAY unless the settings say otherwise. They follow the
// default lines, and a second Clock line prevails over the first. A Do line is a command that is
// carried out at the start.
struct PausedMarket {
    explicit PausedMarket(const std::string& settings = "")
        : services({.settings = "Speed = 0\nClock = 20250303-091000\n" + settings})
    {
    }

    QuoteSnapshot Of(cstr id) const { return feed.Snapshot(feed.Find(id)); }
    // Returns the last price in ordinary units, so that symbols with different numbers of decimals
    // can be compared.
    double Level(cstr id) const { return Of(id).quote.last / PriceScale(*Of(id).attr); }
    void Do(const std::string& command)
    {
        // A refused command ends the test case at once, since the checks after it would look at
        // the wrong moment.
        const std::string answer = services.Do(command);
        REQUIRE_MESSAGE(answer.starts_with("ok"), command, ": ", answer);
    }

    // Members are built in this order: the fresh folder has to be there before the services start
    // and must outlast them, and the feed is taken from the finished services.
    CFreshDataFolder folder;
    CEmbeddedServices services;
    IQuoteFeed& feed = services.Feed();
};

// Checks the five levels of both sides: prices on the rule's grid, a volume of at least 1, and
// each level strictly worse than the one before. The first level without a price ends a side, so
// an empty side passes.
bool IsSoundBook(const Quote& quote, const SpreadRule& rule)
{
    const auto isSound = [&](const BookSide& side, int direction) {
        for (int i = 0; i < 5 && side[i].price != NO_VALUE; ++i) {
            // The direction turns the comparison round for bids: from 940 to 939 the difference is
            // -1, times -1 gives 1, which passes. For asks the price has to rise.
            if (!rule.IsOnGrid(side[i].price) || side[i].volume < 1
                || (i > 0 && (side[i].price - side[i - 1].price) * direction <= 0))
                return false;
        }
        return true;
    };
    // Without asks the best bid must stand at the upper limit, the one case in which a missing ask
    // side is accepted. Otherwise the best bid must lie below the best ask.
    const bool isUncrossed = quote.asks[0].price == NO_VALUE ? quote.bids[0].price == quote.limitUp
                                                             : quote.bids[0].price < quote.asks[0].price;
    return isUncrossed && isSound(quote.bids, -1) && isSound(quote.asks, 1);
}

// Checks that trades lie within the day's limits and on the price grid, that time never runs
// backwards, and that each total is the sum of the volumes so far. No trades pass as well.
bool AreSoundTrades(const QuoteSnapshot& day)
{
    const int start = SessionStart(day.attr->sessions[0]);
    const auto sinceStart = [&](const Trade& trade) {
        // A day with a night session passes midnight, so times are counted from its start: for a
        // start at 15:00, a trade at 00:30 gives (1800 - 54000 + 86400) % 86400 = 34200 seconds,
        // later than one at 23:00 with 28800.
        return HasNight(*day.attr) ? (trade.time - start + SECONDS_PER_DAY) % SECONDS_PER_DAY : trade.time;
    };
    int total = 0;
    int time = 0;
    return std::ranges::all_of(day.trades, [&](const Trade& trade) {
        const bool isInside =
            day.quote.limitUp == NO_VALUE || (day.quote.limitDown <= trade.price && trade.price <= day.quote.limitUp);
        // The exchange hands out the previous trade's time while it stores the present one, and
        // the sum grows in the same way. The check therefore depends on visiting the trades in
        // order, once each.
        return isInside && day.attr->spreadRule->IsOnGrid(trade.price)
               && std::exchange(time, sinceStart(trade)) <= sinceStart(trade)
               && (total += trade.volume) == trade.totalVolume;
    });
}

bool AreSoundBars(const SharedSeries<VELHistData>& bars)
{
    // Equal keys count as out of order too, so a bar that appears twice is found. The sequence
    // tells apart bars of the same second.
    const auto isOutOfOrder = [](const VELHistData& a, const VELHistData& b) {
        return std::tie(a.date, a.time, a.sequence) >= std::tie(b.date, b.time, b.sequence);
    };
    return std::ranges::adjacent_find(bars, isOutOfOrder) == bars.end()
           && std::ranges::all_of(bars, [](const VELHistData& bar) {
                  return bar.low > 0 && bar.low <= std::min(bar.open, bar.close)
                         && std::max(bar.open, bar.close) <= bar.high;
              });
}

}  // namespace

TEST_CASE("a morning that is caught up equals one that is lived through, and another seed gives another")
{
    // 660 seconds from 08:59:00 lead to 09:10:00, the moment at which the other market starts.
    PausedMarket lived("Clock = 20250303-085900\nDo = step 660");
    PausedMarket caughtUp;
    for (const SharedAttr& attr : lived.feed.AllSymbols())
        CHECK_MESSAGE(std::ranges::equal(lived.Of(attr->id).trades, caughtUp.Of(attr->id).trades), attr->id);
    CHECK(caughtUp.Of("2330.TW").trades.front().time == Hms(90000));
    CHECK_FALSE(std::ranges::equal(PausedMarket("Seed = 2").Of("2330.TW").trades, caughtUp.Of("2330.TW").trades));
}

TEST_CASE("the services are there before the market has caught up, and whoever works with it waits")
{
    const CFreshDataFolder folder;
    // With Morning::Follows the constructor does not wait for the trades between the opening and
    // 13:00. The clock can be read at once, while the command and the snapshot have to wait for
    // them.
    CEmbeddedServices services({.settings = "Speed = 0\nClock = 20250303-130000"}, CEmbeddedServices::Morning::Follows);
    IQuoteFeed& feed = services.Feed();
    CHECK(feed.Now().time == 130000);
    CHECK(services.Do("price 2330.TW 950") == "ok");
    const QuoteSnapshot day = feed.Snapshot(feed.Find("2330.TW"));
    // A first trade at 09:00:00 shows that the command did not overtake the morning. The last one,
    // at 13:00:00, fits the trade that the price command made.
    CHECK(day.trades.front().time == Hms(90000));
    CHECK(day.trades.back().time == Hms(130000));
}

TEST_CASE("a whole day keeps to the exchange's rules and hangs together")
{
    PausedMarket market("Clock = 20250303-132000\nDo = step 60");
    double turnover = 0;
    int atLimitUp = 0;
    for (const SharedAttr& attr : market.feed.AllSymbols()) {
        INFO(attr->id);
        const QuoteSnapshot day = market.Of(attr->id);
        CHECK(AreSoundTrades(day));
        // The book is checked only for symbols with a trade code, those that can be ordered.
        if (!attr->tradeCode.empty())
            CHECK(IsSoundBook(day.quote, *attr->spreadRule));
        if (attr->type == SymbolType::Stock && attr->subExchange == "T")
            turnover += day.quote.tradedValue;
        atLimitUp += day.quote.HasTraded() && day.quote.high == day.quote.limitUp;
    }
    // At least one symbol has to reach its upper limit, or the limits would hold without ever
    // being put to the test.
    CHECK(atLimitUp > 0);
    // The index carries the traded value of its whole market. The tolerance is there for the
    // rounding of a long sum of floating-point numbers.
    CHECK(market.Of("TSE.TW").quote.tradedValue == doctest::Approx(turnover).epsilon(1e-6));
    CHECK(market.Of("2330.TW").quote.limitUp == 103000);  // 940 + 10 % = 1034, rounded down to the price step of 5
    // 940 - 10 % = 846, which is on the price step already and needs no rounding.
    CHECK(market.Of("2330.TW").quote.limitDown == 84600);
    CHECK(!market.Of("2330.TW").oddTrades.empty());

    const double index = market.Level("TSE.TW");
    CHECK(market.Level("FITXN*1.TF") == doctest::Approx(index).epsilon(0.004));
    CHECK(market.Of("FITXN*1.TF").attr->readId == "FITXN03.TF");
    const auto middleOf = [&](cstr id) {
        // Half the sum is the middle of bid and ask, and another tenth removes the one decimal of
        // the option prices, hence 20.
        return (market.Of(id).quote.bids[0].price + market.Of(id).quote.asks[0].price) / 20.0;
    };
    // Put-call parity: strike plus call minus put gives the level of the underlying. C5 is the
    // call and O5 the put of March 2025, both with a strike of 22200.
    CHECK(22200 + middleOf("TXO22200C5.TF") - middleOf("TXO22200O5.TF") == doctest::Approx(index).epsilon(0.004));

    const MinuteSeries minutes = market.feed.Minutes(market.feed.Find("TSE.TW"), Lot::Board);
    // One entry for each minute from 09:00 to 13:21, both included: 4 hours and 21 minutes are
    // 261, plus 1.
    REQUIRE(minutes.size() == 262);
    // The twenty minutes after the opening must have more than twice the volume of those from
    // 11:40 to 12:00.
    CHECK(minutes[20].totalVolume - minutes[0].totalVolume > 2 * (minutes[180].totalVolume - minutes[160].totalVolume));
}

TEST_CASE("the night leads from the last close to the morning, on Friday evening and Saturday")
{
    PausedMarket market("Do = step 60");
    const QuoteSnapshot day = market.Of("FITXA*1.TF");
    // The projection turns times of the day session into 08:45:00 and others into 0, so the search
    // stops at the first trade of the morning, whatever its second. What lies before it is the
    // night.
    const auto morning = std::ranges::find(day.trades, Hms(84500), [](const Trade& trade) {
        return Hms(84500) <= trade.time && trade.time < Hms(134500) ? Hms(84500) : 0;
    });
    REQUIRE(morning - day.trades.begin() > 1000);
    REQUIRE(day.trades.end() - morning > 100);
    CHECK(day.trades.front().time < Hms(150100));
    CHECK(day.trades.front().price == doctest::Approx(day.quote.reference).epsilon(0.001));
    CHECK(std::prev(morning)->time > Hms(45900));
    // The morning has to begin near where the night ended, without a jump at the seam.
    CHECK(std::prev(morning)->price == doctest::Approx(morning->price).epsilon(0.002));
    // The symbol with the night and the one without it follow the same contract, so they must
    // agree during the day.
    CHECK(day.quote.last == doctest::Approx(market.Of("FITXN*1.TF").quote.last).epsilon(0.002));
    CHECK(day.quote.state == TradingState::Open);

    const SharedSeries<VELHistData> bars =
        market.feed.Bars(market.feed.Find("FITXA*1.TF"), {.unit = BarLength::Minutes, .count = 60});
    // A set, since only the starting times matter. The trading day is 24 February, a Monday, while
    // displayDate holds the calendar day on which the bar began.
    std::set<std::pair<int, int>> firstBars;
    for (const VELHistData& bar : bars) {
        if (bar.date == 20250224)
            firstBars.emplace(bar.displayDate, bar.time);
    }
    // Monday's trading day begins on Friday at 15:00 and runs into Saturday morning; its day
    // session begins on Monday itself.
    CHECK(firstBars.contains({20250221, 150000}));
    CHECK(firstBars.contains({20250222, 40000}));
    CHECK(firstBars.contains({20250224, 84500}));
    // Hourly bars: 14 from 15:00 to 05:00 and 5 from 08:45 to 13:45.
    CHECK(firstBars.size() == 14 + 5);
}

TEST_CASE("what a reader has taken stays as it was while the market goes on")
{
    PausedMarket market;
    const QuoteSnapshot before = market.Of("2330.TW");
    const std::vector<Trade> copy(before.trades.begin(), before.trades.end());
    // The same address means that two snapshots share one store of trades. That makes the next
    // check worthwhile: the store must not change under a reader when the market writes on.
    CHECK(market.Of("2330.TW").trades.begin() == before.trades.begin());
    market.Do("time 20250304-092000");
    CHECK(std::ranges::equal(before.trades, copy));
}

TEST_CASE("past days end at today's reference and agree across bar lengths")
{
    PausedMarket market;
    for (const char* id : {"2330.TW", "TSE.TW", "FITXN*1.TF", "TXO22200C5.TF", "030001.TW", "HSI.HK", "TWD.FX",
                           "FICDF*1.TF", "HSI*1.HK", "AAPL.US", "RIT01.TW"}) {
        INFO(id);
        const SymbolHandle symbol = market.feed.Find(id);
        const auto days = market.feed.Bars(symbol, {BarLength::Day});
        REQUIRE(!days.empty());
        // Today is still under way and has no daily bar.
        CHECK(days.back().date == PreviousTradingDay(MONDAY));
        CHECK(days.back().close == market.Of(id).quote.reference);
        for (const BarLength length :
             {BarLength{BarLength::Day}, {BarLength::Week}, {BarLength::Minutes, 45}, {BarLength::Tick}})
            CHECK(AreSoundBars(market.feed.Bars(symbol, length)));

        // A past day that is read in full must give the same open, high, low, close and volume as
        // its daily bar. The factor 1.0 makes the volume a floating-point number like the bar's.
        for (const VELHistData& day : std::span(days).last(10)) {
            const Quote quote = market.feed.PastDay(symbol, day.date).quote;
            CHECK(std::tuple(quote.open, quote.high, quote.low, quote.last, 1.0 * quote.totalVolume)
                  == std::tuple(day.open, day.high, day.low, day.close, day.volume));
        }
    }
    CHECK(market.feed.Bars(market.feed.Find("2330.TW"), {BarLength::Day}).size() == 5000);
    // 09:00 to 13:30 has 270 minutes, thus 54 bars of five minutes for each of 60 days.
    CHECK(market.feed.Bars(market.feed.Find("2330.TW"), {BarLength::Minutes, 5}).size() == 60 * 54);
}

TEST_CASE("the statistics of the day agree with the trades and the books")
{
    using namespace TickSeries;
    PausedMarket market("Do = step 60");
    // Reads a field from the last row of a series. A field without a value ends the test case,
    // since a sum with it would mean nothing.
    const auto newest = [&](cstr id, int series, int field) {
        const FieldSeries rows = market.feed.Series(market.feed.Find(id), series);
        const double value = rows.Get(rows.size() - 1, field);
        REQUIRE_MESSAGE(value != NO_DOUBLE, id, " ", series, " ", field);
        CHECK(rows.size() >= 10);
        return value;
    };
    const auto bidsOf = [&](cstr id) {
        double sum = 0;
        // An empty level may have a negative volume as its mark, which must not lower the sum.
        for (const BookLevel& level : market.Of(id).quote.bids)
            sum += std::max(level.volume, 0);
        return sum;
    };
    for (const char* id : {"2330.TW", "FITXN*1.TF", "TXO22200C5.TF"})
        CHECK(newest(id, BookTotals, Field::BookBidVolume) == bidsOf(id));
    // The plain totals of the sector take in the books of three members, the weighted ones just
    // those of the first two.
    CHECK(newest("TSE11.TW", BookTotals, Field::BookBidVolume)
          == bidsOf("1101.TW") + bidsOf("1102.TW") + bidsOf("1104.TW"));
    CHECK(newest("TSE11.TW", WeightedBookTotals, Field::BookBidVolume) == bidsOf("1101.TW") + bidsOf("1102.TW"));
    // Whatever was traded had a buy order, and the bids still in the book were ordered on top, so
    // the volume ordered has to exceed both together.
    CHECK(newest("FITXN*1.TF", MinuteStatistics, Field::BuyOrderVolume)
          > market.Of("FITXN*1.TF").quote.totalVolume + bidsOf("FITXN*1.TF"));

    const auto counted = [&](cstr id, int series) {
        return newest(id, series, Field::Advancing) + newest(id, series, Field::Declining)
               + newest(id, series, Field::Unchanged);
    };
    CHECK(counted("TSE.TW", Breadth) > counted("TSE.TW", BreadthWithoutWarrants));
    CHECK(counted("XVEI.TE", Breadth) == MemberCountOf({}));

    double shares = 0;
    // The first column tells the market of a sector and the sixth its symbol. The series is read
    // only for rows of the wanted market.
    for (const TextRow& sector : market.feed.InformationTable(InfoTable::Sectors))
        shares += sector[0] != "台股" ? 0 : newest(sector[5], MinuteStatistics, Field::TurnoverShare);
    CHECK(shares < 100);  // the sectors have most of the market's turnover; funds and warrants have the rest
    CHECK(shares > 90);

    CHECK(newest("TXO22200C5.TF", OptionStatistics, Field::VolumePutCall) == doctest::Approx(100).epsilon(0.4));
    // The volatility index is drawn from option prices, so it must lie near the implied volatility
    // of an option whose strike is close to the index.
    CHECK(newest("FITXN*1.TF", VolatilityIndex, Field::VolatilityIndex)
          == doctest::Approx(newest("TXO22200C5.TF", OptionValues, Field::ImpliedVolatility)).epsilon(0.05));
}

TEST_CASE("a morning that was caught up has the series of every view")
{
    using namespace TickSeries;
    // There is no step here on purpose: any rows found must come from catching up, not from the
    // market going on.
    PausedMarket market("Clock = 20250303-100000");
    const std::pair<const char*, std::vector<int>> wanted[] = {
        {"2330.TW", {BookEntries, TrialMatches, OddTrialMatches}},
        {"FITXN*1.TF", {SimulatedMatches, BlockTrades, BlockOrders}},
        {"BLOCK.TF", {BlockTrades, BlockQuotes, CombinationTrades, CombinationOrders}},
        {"7801.TE", {BrokerQuotes}},
        {"AU9901.TE", {BrokerQuotes}},
        {"0005.HK", {BrokerQuotes}},
        {"XVEI.TE", {Orders}},
    };
    for (const auto& [id, numbers] : wanted) {
        for (const int series : numbers)
            CHECK_MESSAGE(market.feed.Series(market.feed.Find(id), series).size() > 1, std::string(id), " ", series);
    }
    const FieldSeries matches = market.feed.Series(market.feed.Find("FITXN*1.TF"), SimulatedMatches);
    // The last simulated match before the opening sets the price at which trading opens.
    CHECK(matches.Get(matches.size() - 1, Field::Last) == market.Of("FITXN*1.TF").quote.open);
    CHECK(market.Of("OTC.TW").FurtherField(Field::CallWarrantTurnover) > 0);
    double turnover = 0;
    // The four segments must make up the turnover of the market without gap or overlap. For this
    // index, totalVolume holds that turnover.
    for (const int segment :
         {Field::StockTurnover, Field::FundTurnover, Field::CallWarrantTurnover, Field::PutWarrantTurnover})
        turnover += market.Of("TSE.TW").FurtherField(segment);
    CHECK(turnover == market.Of("TSE.TW").quote.totalVolume);
    CHECK(market.Of("TSE.TW").FurtherField(Field::FundTurnover) > 0);
    CHECK(market.Of("0005.HK").FurtherField(Field::AuctionUpperLimit) > market.Of("0005.HK").quote.last);
    CHECK(market.Level("FICDF*1.TF") == doctest::Approx(market.Level("2330.TW")).epsilon(0.01));
    // At 10:00 in Taipei the American session is over, and the quote keeps the local time of its
    // close.
    CHECK(market.Of("AAPL.US").quote.state == TradingState::Closed);
    CHECK(market.Of("AAPL.US").quote.time == Hms(160000));
}

TEST_CASE("the accumulated bill rate is the average of the trades that stand")
{
    PausedMarket market("Clock = 20250303-110000");
    const QuoteSnapshot bills = market.Of("SIRQ.TW");
    const FieldSeries details = market.feed.Series(bills.attr->handle, TickSeries::Trades);
    std::map<double, Trade> standing;  // the bill trades that were not cancelled, by serial number
    int amendments = 0;
    // Only whole blocks of 40 rows are used: 95 trades would give 80. The same index reads a
    // bill's details in one series and its price and volume in the other.
    for (int i = 0; i < bills.trades.size() / 40 * 40; ++i) {
        const double serial = details.Get(i, Field::BillSerial);
        const int remark = static_cast<int>(details.Get(i, Field::BillRemark));
        amendments += remark != BillRemarkKind::Ordinary;
        // A cancellation takes out the bill with its serial number. Any other remark stores the
        // row under that number, so a correction replaces the earlier entry. Bills of more than 30
        // days do not count.
        if (remark == BillRemarkKind::Cancellation)
            standing.erase(serial);
        else if (details.Get(i, Field::BillTenor) <= 30)
            standing[serial] = bills.trades[i];
    }
    double volume = 0, sum = 0;
    for (const auto& [serial, trade] : standing) {
        volume += trade.volume;
        sum += 1.0 * trade.price * trade.volume;
    }
    // Without some amendments the test would pass even if the rate ignored them.
    REQUIRE(amendments > 2);
    // The rate is read at the row that belongs to this number of standing bills, not at its newest
    // one.
    const Trade rate = market.Of("RI01.TW").trades[static_cast<int>(standing.size()) - 1];
    // The average is weighted by volume: 100 at 1500 and 300 at 1540 give 612000 / 400 = 1530. The
    // total volume must be that of the same bills.
    CHECK(std::pair(rate.price, 1.0 * rate.totalVolume)
          == std::pair(static_cast<int>(std::lround(sum / volume)), volume));
}

TEST_CASE("a day of bill rates begins where the last one ended")
{
    PausedMarket market("Clock = 20250303-110000");
    for (const char* day : {"20250304", "20250305", "20250306"}) {
        market.Do(fmt::format("time {}-091500", day));
        const QuoteSnapshot rate = market.Of("RIT01.TW");
        INFO(day, " ", rate.quote.reference, " ", rate.quote.open);
        // The opening may be at most 1.5 % away from the reference, on three days in a row, so
        // that a drift from day to day would show.
        CHECK(std::abs(rate.quote.open - rate.quote.reference) < 0.015 * rate.quote.reference);
    }
}

TEST_CASE("adjusted bars differ from the plain ones by the dividends that came after them")
{
    PausedMarket market;
    const SymbolHandle symbol = market.feed.Find("2330.TW");
    const auto plain = market.feed.Bars(symbol, {BarLength::Day});
    const auto adjusted = market.feed.Bars(symbol, {BarLength::Day, 1, true});
    const DBItem paid = market.feed.Table(symbol, DBBlock::ExRights).back();
    // The index of the latest day on which the stock went without its dividend. Both series have
    // the same days, so it fits either.
    const int exDay = static_cast<int>(std::ranges::find(plain, paid.date, &VELHistData::date) - plain.begin());
    // From the ex-dividend day on prices stand as they were. The day before is lowered, to about
    // the reference with which the ex-dividend day began.
    CHECK(adjusted[exDay] == plain[exDay]);
    CHECK(adjusted[exDay - 1].close < plain[exDay - 1].close);
    CHECK(adjusted[exDay - 1].close
          == doctest::Approx(market.feed.PastDay(symbol, paid.date).quote.reference).epsilon(0.003));
    // Weekly bars have to be built from adjusted days, so both series must open at the same price.
    CHECK(market.feed.Bars(symbol, {BarLength::Week, 1, true}).front().open == adjusted.front().open);
}

TEST_CASE("made-up figures agree with each other, and a week with its days")
{
    PausedMarket market;
    const auto series = [&](int type, BarLength length = {}) {
        return market.feed.DataSeries(market.feed.Find("2330.TW"), type, length, "");
    };
    const std::vector<TAData> foreign = series(DataType::ForeignInvestors);
    // Counts days backwards: day(0) is the latest, day(1) the one before.
    const auto day = [&](int back) { return foreign[foreign.size() - 1 - back].values; };
    // The first value is the day's net purchase, the second the holding after it, so one is the
    // difference of two of the other.
    CHECK(day(0)[0] == day(0)[1] - day(1)[1]);
    // the holding in lots and its percentage change by the same factor
    CHECK(day(0)[1] / day(0)[2] == doctest::Approx(day(50)[1] / day(50)[2]).epsilon(1e-5));
    CHECK(series(DataType::Institutions).back().values[0]
          == day(0)[0] + series(DataType::InvestmentTrusts).back().values[0]
                 + series(DataType::Dealers).back().values[0]);
    const auto bars = market.feed.Bars(market.feed.Find("2330.TW"), {});
    // Both series are read from their ends, which works because they end on the same day.
    CHECK(std::ranges::all_of(std::views::iota(0, 200), [&](int back) {
        // foreign investors cannot trade more than the day's volume
        return std::abs(day(back)[0]) < bars[bars.size() - 1 - back].volume;
    }));
    // The last week had only four trading days. Its first value is the change over these four.
    const TAData week = series(DataType::ForeignInvestors, {BarLength::Week}).back();
    // Days 0 to 3 are 27 to 24 February, so day(4) is Friday the 21st, the last day of the week
    // before.
    CHECK(week.values[0] == day(0)[1] - day(4)[1]);
    CHECK(week.values[1] == day(0)[1]);
    const auto holders = [&](cstr range) {
        return market.feed.DataSeries(market.feed.Find("2330.TW"), DataType::HoldersBySize, {}, range).back().values[2];
    };
    // The two ranges meet at 400 and must share out the holders without counting anyone twice,
    // hence 100 %.
    CHECK(holders("0,400") + holders("400,9999") == doctest::Approx(100));
    // Delta and open interest belong to derivatives, so a stock has no rows for them.
    CHECK(series(DataType::Delta).empty());
    CHECK(series(DataType::OpenInterest).empty());
}

TEST_CASE("the volumes by price of ten days count today once it has closed, those of nine never")
{
    PausedMarket market("Clock = 20250303-134459\nTradesPerSecond = 2");
    const SymbolHandle symbol = market.feed.Find("2330.TW");
    // The second text of a row is a number of shares, kept as text. 1000 shares make a lot, the
    // measure of the quote's volume.
    const auto lots = [&](int block) {
        double shares = 0;
        for (const DBItem& item : market.feed.Table(symbol, block))
            shares += ToDouble(item.texts[1]);
        return shares / 1000;
    };
    const double nineDays = lots(DBBlock::VolumeByPrice);
    CHECK(market.feed.Table(symbol, DBBlock::VolumeByPriceOfTenDays).at(0).date < MONDAY);
    // This second takes the clock to 13:45:00, where the day counts as closed and enters the table
    // of ten days.
    market.Do("step 1");
    CHECK(market.feed.Table(symbol, DBBlock::VolumeByPriceOfTenDays).at(0).date == MONDAY);
    CHECK(lots(DBBlock::VolumeByPrice) == nineDays);
    // With today added, the two tables differ by exactly today's volume.
    CHECK(lots(DBBlock::VolumeByPriceOfTenDays) == nineDays + market.Of("2330.TW").quote.totalVolume);
}

TEST_CASE("a closed day joins the history and the next starts from it")
{
    // Two seconds lead to 13:45:00, so the day is closed but still the present one. The stock's
    // last quote keeps its own closing time, 13:30:00.
    PausedMarket market("Clock = 20250303-134458\nTradesPerSecond = 2\nDo = step 2");
    const QuoteSnapshot monday = market.Of("2330.TW");
    CHECK(monday.quote.state == TradingState::Closed);
    CHECK(monday.quote.time == Hms(133000));
    const int settlement = market.Of("FITXN03.TF").quote.settlement;
    CHECK(market.Level("TXO00.TF") == market.Level("TSE.TW"));  // the spot of the options follows the index

    // As the market is always open by default, it skips the night, and half a minute is enough to
    // reach Tuesday morning.
    market.Do("step 30");
    CHECK(market.feed.Now().date == MONDAY + 1);
    const QuoteSnapshot tuesday = market.Of("2330.TW");
    CHECK(tuesday.trades.empty());
    // Before the opening there are simulated matches but no trades yet.
    CHECK(tuesday.quote.simulated.price != NO_VALUE);
    CHECK(tuesday.quote.reference == monday.quote.last);
    CHECK(tuesday.quote.previousVolume == monday.quote.totalVolume);
    // A future starts from the settlement price of the day before, not from its last trade as a
    // stock does.
    CHECK(market.Of("FITXN03.TF").quote.reference == settlement);
    CHECK(market.Of("TXO00.TF").quote.reference == market.Of("TSE.TW").quote.reference);
    CHECK(market.feed.Bars(monday.attr->handle, {}).back().high == monday.quote.high);
    CHECK(std::ranges::equal(market.feed.PastDay(monday.attr->handle, MONDAY).trades, monday.trades));
}

TEST_CASE("after an expiry the next month takes over")
{
    PausedMarket market;
    // The March contract expired on the third Wednesday, 19 March, so on this morning the nearest
    // contract is that of April.
    market.Do("time 20250320-085000");
    CHECK(market.Of("FITXN*1.TF").attr->readId == "FITXN04.TF");
    CHECK(market.Of("FITXN*1.TF").quote.last == market.Of("FITXN04.TF").quote.last);
    CHECK(market.Of("FITXN03.TF").quote.state == TradingState::Closed);
    CHECK(market.Of("FITXN03.TF").quote.bids == BookSide());  // an expired contract has no orders in its book
    CHECK(AreSoundBars(market.feed.Bars(market.feed.Find("FITXN05.TF"), {})));

    const auto legs = market.feed.Related(market.feed.Find("FITXN04/05.TF"), Relation::Contracts);
    REQUIRE(legs.size() == 2);
    // D stands for April and E for May, so the nearer leg comes first.
    CHECK(legs[0]->tradeCode == "TXFD5");
    CHECK(legs[1]->tradeCode == "TXFE5");
}

TEST_CASE("without AlwaysOpen the night passes second by second")
{
    PausedMarket market("Clock = 20250303-084458\nAlwaysOpen = 0\nTradesPerSecond = 1");
    // One step later the clock shows 08:44:59 and the old day is still there; only the second
    // step, to 08:45:00, brings the new one.
    CHECK(market.Of("2330.TW").quote.tradingDate == 20250227);  // the last trading day before a holiday and a weekend
    market.Do("step 1");
    CHECK(market.Of("2330.TW").quote.state == TradingState::Closed);
    market.Do("step 1");
    CHECK(market.Of("2330.TW").quote.tradingDate == MONDAY);
}

TEST_CASE("a market abroad shows its last day until its own session begins")
{
    PausedMarket market;
    market.Do("time 20250303-134400");
    const QuoteSnapshot before = market.Of("0005.HK");
    REQUIRE(before.quote.HasTraded());
    // A minute before Hong Kong opens. Taiwan has already turned to Tuesday, while the markets
    // abroad still show Monday, closed.
    market.Do("time 20250304-092900");
    for (const char* id : {"0005.HK", "HSI.HK", "000001.SH"}) {
        INFO(id);
        CHECK(market.Of(id).quote.tradingDate == MONDAY);
        CHECK(market.Of(id).quote.state == TradingState::Closed);
    }
    CHECK(market.Of("0005.HK").trades.size() >= before.trades.size());
    CHECK(market.Of("2330.TW").quote.tradingDate == MONDAY + 1);

    market.Do("step 60");
    const Quote quote = market.Of("0005.HK").quote;
    CHECK(std::pair(quote.tradingDate, quote.state) == std::pair(MONDAY + 1, char{TradingState::Open}));
    // Monday's trading went on after 13:44, when the first reading was taken, so the volume may
    // have grown but not shrunk.
    CHECK(quote.previousVolume >= before.quote.totalVolume);
}

TEST_CASE("a start past the close finds the best bid and ask beside it")
{
    PausedMarket market("Clock = 20250303-134400");
    for (const char* id : {"2330.TW", "2317.TW", "2603.TW", "2881.TW", "1301.TW", "3008.TW"}) {
        const Quote quote = market.Of(id).quote;
        INFO(id, " ", quote.last);
        REQUIRE(quote.state == TradingState::Closed);
        // The extra brackets are needed because doctest cannot take apart an expression with "or".
        CHECK((quote.last == quote.bids[0].price || quote.last == quote.asks[0].price));
    }
}

TEST_CASE("a clock without orders of its own goes on where the last start ended")
{
    // The folder stands outside the lambda, so the second start finds what the first one left.
    // Each services object is gone before the next begins.
    const CFreshDataFolder folder;
    const auto timeAtStart = [](const std::string& then) {
        CEmbeddedServices services({.settings = "Speed = 0\nTradesPerSecond = 1"});
        const std::string state = services.Do("state");
        REQUIRE(services.Do(then).starts_with("ok"));
        // The mark for the clock has 9 characters and the date 8, so 17 further on come the 7 of
        // the time, such as -100000. The date is left out of the comparison.
        return state.substr(state.find("\"clock\":\"") + 17, 7);
    };
    CHECK(timeAtStart("step 600") == "-100000");
    CHECK(timeAtStart("state") == "-101000");
}

TEST_CASE("a tester sets prices and halts trading")
{
    PausedMarket market;
    // The symbol is written in small letters to show that their case does not matter.
    market.Do("price 2330.tw 900 7");
    Quote quote = market.Of("2330.TW").quote;
    // The trade took 7 lots at 900, and the rest of the asks has to begin at that same price.
    CHECK(std::tuple(quote.last, quote.volume, quote.asks[0].price) == std::tuple(90000, 7, 90000));
    market.Do("step 10");
    CHECK(market.Level("2330.TW") == doctest::Approx(900).epsilon(0.01));

    market.Do("halt 2330.TW 1");
    // The number of trades is noted after the halt, so that 30 seconds later it must be unchanged,
    // and grow only once the halt is lifted.
    quote = market.Of("2330.TW").quote;
    market.Do("step 30");
    CHECK(market.Of("2330.TW").quote.state == TradingState::Halted);
    CHECK(market.Of("2330.TW").quote.tradeCount == quote.tradeCount);
    market.Do("halt 2330.TW 0");
    market.Do("step 30");
    CHECK(market.Of("2330.TW").quote.tradeCount > quote.tradeCount);
}

TEST_CASE("commands that make no sense are refused and change nothing")
{
    PausedMarket market;
    // This goes back from 09:10 and therefore has to come before ForbidRewind. Afterwards 09:00:00
    // lies in the past and is refused.
    market.Do("time 20250303-090500");
    market.services.Context().clock.ForbidRewind();
    const std::string state = market.services.Do("state");
    const int trades = market.Of("2330.TW").trades.size();
    // Among them are unknown words, missing or surplus arguments, a day and a minute that do not
    // exist, a price off the step (940.5) and one above the limit of 1030.
    for (const char* command : {"",
                                "dance",
                                "speed",
                                "speed -1",
                                "speed nan",
                                "step 0",
                                "step 1.5",
                                "step 99999999999",
                                "time 20250230-100000",
                                "time 20250303-106000",
                                "time 20250303-090000",
                                "time 20400101-100000",
                                "price NONE.TW 10",
                                "price 2330.TW",
                                "price 2330.TW 940.5",
                                "price 2330.TW 2000",
                                "price 2330.TW 940 -1",
                                "price TSE.TW 20000",
                                "halt 2330.TW",
                                "halt AL000001.TW 1",
                                "line",
                                "delay data soon",
                                "wait -1",
                                "event 50",
                                "event 5 NONE.TW",
                                "event 47 x",
                                "message hello",
                                "news",
                                "alert",
                                "signal NONE.TW",
                                "pause now",
                                "run 5",
                                "line off please",
                                "line silent 3",
                                "state all",
                                "orders all",
                                "reset not",
                                "duplicate 0",
                                "delay order 5 s",
                                "delay everything 5",
                                "maintenance 0 1",
                                "order drop -1",
                                "order lose 1 2",
                                "order refuse 0 no",
                                "order refuse 7"})
        CHECK_MESSAGE(market.services.Do(command).starts_with("error "), command);
    CHECK(market.services.Do("state") == state);
    CHECK(market.Of("2330.TW").trades.size() == trades);
}

TEST_CASE("the commands of the clock and the line show in the state")
{
    PausedMarket market;
    // The order matters: run returns to the speed set before the pause, and the steps that expect
    // an exact time come while the clock still stands.
    const std::pair<const char*, const char*> steps[] = {
        {"step 7", R"("clock":"20250303-091007")"},
        {"time 20250304-093000", R"("tradingDate":20250304)"},
        {"time 20250303-090100", R"("clock":"20250303-090100")"},
        {"speed 2.5", R"("speed":2.5)"},
        {"pause", R"("speed":0.0)"},
        {"run", R"("speed":2.5)"},
        {"line silent", R"("quoteLine":"silent")"},
        {"line off", R"("tradeLine":"off")"},
        {"line on", R"("quoteLine":"on")"},
    };
    for (const auto& [command, shown] : steps) {
        INFO(std::string(command));
        // The text must be absent beforehand, or its presence afterwards would not prove that the
        // command had any effect.
        CHECK_FALSE(CString(market.services.Do("state")).Contains(shown));
        market.Do(command);
        CHECK(CString(market.services.Do("state")).Contains(shown));
    }
    market.Do("wait 7");
    CHECK(market.feed.LongestLogoutDelaySecs() == 7);
}

TEST_CASE("a damaged settings file gives the defaults and complaints without secrets")
{
    CFreshDataFolder folder;
    // The file begins with a byte order mark, mixes line ends and writes speed in small letters,
    // none of which may cause a complaint. Four lines do: a seed that is no number, an unknown
    // name, a line without a value, and an unknown command.
    REQUIRE(WriteFileAtomically(folder / "embedded/embedded.ini",
                                "\xEF\xBB\xBFspeed=0\r\n# note\nSeed = many\nDemoPasword = secret\nsecret\nDo = dance\n"
                                "Clock = 20250303-085000\n"));
    CEmbeddedServices services({});
    // The exact second shows that speed and Clock were both read, though faulty lines stand
    // between them.
    CHECK(services.Do("step 1") == "ok 20250303-085001");
    const std::vector<std::string> complaints = services.Context().settings.Complaints();
    CHECK(complaints.size() == 4);
    // A mistyped line may hold a password, so a complaint must not repeat its text.
    CHECK(std::ranges::none_of(complaints, [](cstr complaint) { return complaint.Contains("secret"); }));
}

TEST_CASE("made-up symbols fill the number that is asked for")
{
    PausedMarket market("Symbols = 2000\nClock = 20250303-090000\nTradesPerSecond = 1000\nDo = step 5");
    // The number includes the regular symbols; made-up ones fill the rest and trade like any
    // other.
    CHECK(market.feed.AllSymbols().size() == 2000);
    CHECK(market.Of("70001.TW").quote.HasTraded());
}

TEST_CASE("the control socket answers line by line, however the bytes arrive")
{
    PausedMarket market("Control = 1");
    // The braces set the rest of the address to zero, and one byte fewer is copied than fits, so
    // the path keeps its closing zero.
    sockaddr_un address{AF_UNIX};
    (market.services.Context().folder / "control").string().copy(address.sun_path, sizeof address.sun_path - 1);
    const int client = socket(AF_UNIX, SOCK_STREAM, 0);
    REQUIRE(connect(client, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0);
    // The first command is cut in the middle of a word and ends with CR LF, the second with LF
    // alone. The bytes must be gathered into lines before they are read as commands.
    for (const std::string_view bytes : {"st", "ep 2\r\ndance\n"})
        REQUIRE(write(client, bytes.data(), bytes.size()) == std::ssize(bytes));

    const std::string expected = "ok 20250303-091002\nerror unknown command\n";
    std::string answers(expected.size(), ' ');
    // MSG_WAITALL keeps waiting until both answers are there, even if they come in pieces.
    recv(client, answers.data(), answers.size(), MSG_WAITALL);
    close(client);
    CHECK(answers == expected);
}

TEST_CASE("who has no right to an exchange's live data gets it late, and whole after the close")
{
    PausedMarket market("AlwaysOpen = 0\n");
    market.Do("time 20250303-113000");
    const QuoteSnapshot live = market.Of("0005.HK");
    // The live snapshot is taken before the options are set. From here on the same clock gives
    // this reader older data.
    market.feed.SetLineOptions({.substitutes = "7:67"});

    const QuoteSnapshot late = market.Of("0005.HK");
    REQUIRE(!late.trades.empty());
    CHECK(late.trades.size() < live.trades.size());
    // At 11:30 a delay of 15 minutes ends at 11:15. The first trade left out must be later than
    // that, so nothing is held back too long.
    CHECK(late.trades.back().time <= Hms(111500));
    CHECK(live.trades[late.trades.size()].time > Hms(111500));
    // The quote must fit the shortened list of trades, or the reader would learn the present price
    // from it.
    CHECK(late.quote.last == late.trades.back().price);
    CHECK(late.quote.totalVolume == late.trades.back().totalVolume);
    CHECK(IsSoundBook(late.quote, *late.attr->spreadRule));
    CHECK(late.FurtherField(Field::DelayMinutes) == 15);
    // Another exchange is not affected: its trades reach beyond 11:25.
    CHECK(market.Of("2330.TW").trades.back().time > Hms(112500));

    // At 16:05 the delay alone would end at 15:50, yet the reader gets as many trades as the live
    // data has. Clearing the options gives the live data to compare with, and the clock has not
    // moved in between.
    market.Do("time 20250303-160500");
    const QuoteSnapshot closed = market.Of("0005.HK");
    market.feed.SetLineOptions({});
    CHECK(closed.trades.size() == market.Of("0005.HK").trades.size());
}
