/*
 * Runs symbol records against a simulated market that the tests drive with text commands such as
 * "price" or "time". Each test gets its own Pane: a command given to market.Do raises events, the
 * Pane's handler hands them to the pool, and the pool lets its records update themselves before Do
 * returns, so the next line can read the new values. Many checks get one number by two routes, for
 * example from the quote and from a series, and so need no fixed prices.
 */
#include "modules/records/StockKey.h"

#include "modules/quotes/Directory.h"
#include "modules/quotes/Quotes.h"
#include "modules/records/InstantData.h"
#include "modules/records/OptionValues.h"
#include "modules/records/StockkeyPoolMgr.h"
#include "modules/records/testing/MinuteBars.h"
#include "modules/records/testing/PausedMarket.h"
#include "modules/utility/Frequency.h"
#include "platform/core/Calendar.h"
#include "tests/support/Testing.h"

namespace {

// Passes the market's events to a pool of symbols, as a pane does.
struct Pane {
    Pane()
    {
        market.m_onEvent = [this](const NyDNotify& notice) { changes += pool.DoNyDSDataNotify(notice.event, &notice); };
    }

    void Trade(int price, int volume)
    {
        market.Do(fmt::format("price 2330.TW {} {}", stock.GetPriceString(price), volume));
    }

    // The order of these members matters: `stock` is looked up in `pool`, so the pool must exist
    // first, and the market is destroyed last, after the records have ended their subscriptions.
    CPausedMarket market;
    CStockkeyPoolMgr pool;
    CStockKey& stock = *pool.AddPoolStockKey("2330.TW");
    int changes = 0;
};

}  // namespace

TEST_CASE_FIXTURE(Pane, "a record is filled at once, and follows each trade")
{
    REQUIRE(stock.IsQuoteValid());
    CHECK(stock.GetFieldText(Field::TradingDate, TextOption::Bare) == "20240612");
    CHECK(stock.GetFieldText(Field::Name) == "台積電");
    CHECK(stock.GetField(Field::BidPrice1) == stock.GetField(Field::Bid));
    CHECK(stock.GetField(Field::AskVolume1) == stock.GetField(Field::BestAskVolume));
    CHECK(stock.GetField(Field::AskPrice1 + 1) > stock.GetField(Field::Ask));
    CHECK(stock.GetField(Field::OddAskPrice1) == stock.GetField(Field::OddAsk));
    // True only while less than half of the estimated volume has been traded, so the market must
    // start early enough in the day.
    CHECK(stock.GetField(Field::EstimatedVolume) > 2 * stock.GetField(Field::TotalVolume));
    CHECK(stock.GetFieldText(Field::SimulatedTime) == "--");
    CHECK(stock.GetFieldText(4) == "--");

    stock.UpdateTick(TickSeries::Minutes);
    // The count is also the index that the next trade will get: if there are 50 trades, the new
    // one is at 50 and index 51 must still be out of range.
    const int count = stock.GetTickCurrentIndex(TickSeries::Trades);
    const int price = stock.FindUpperPrice(stock.GetField(Field::Reference));
    Trade(price, 7);

    CHECK(changes > 0);
    CHECK(stock.IsTickUpdated(TickSeries::Trades));
    CHECK(stock.UpdateTick(TickSeries::Minutes));
    CHECK(stock.GetField(Field::Last) == price);
    CHECK(stock.GetField(Field::Change) == stock.FindSpread(price));
    CHECK(stock.GetTickField(TickSeries::Trades, count, Field::Volume) == 7);
    CHECK(stock.GetTickField(TickSeries::Trades, count + 1, Field::Volume) == NO_VALUE);
    const int lastMinute = stock.GetTickCurrentIndex(TickSeries::Minutes) - 1;
    CHECK(stock.GetTickField(TickSeries::Minutes, lastMinute, Field::MinuteTotalVolume)
          == stock.GetField(Field::TotalVolume));
}

TEST_CASE_FIXTURE(Pane, "a new day empties the series and adds the old day to the history")
{
    stock.UpdateTick(TickSeries::Minutes);
    const int days = stock.GetHistData(FREQ_DAY).size();
    market.Do("time 20240613-085500");
    CHECK(stock.GetTradingDate() == 20240613);
    CHECK(stock.GetTickCurrentIndex(TickSeries::Trades) == 0);
    CHECK(stock.GetTickCurrentIndex(TickSeries::Minutes) == 0);
    CHECK(stock.GetFieldText(Field::Change) == "--");
    CHECK(stock.GetHistData(FREQ_DAY).size() == days + 1);
    // A default BarKey means the newest bar, so a count of 1 gives the day that has just ended;
    // its close is the new day's reference price.
    CHECK(stock.GetNewKData(FREQ_DAY, BarKey(), 1).at(0).close == stock.GetField(Field::Reference));
}

TEST_CASE_FIXTURE(Pane, "the pool keeps a record for as long as anybody needs it")
{
    CHECK(pool.AddPoolStockKey("NONE.TW") == nullptr);
    // The lower-case ID finds the record that Pane added and raises its uses from 1 to 2, so the
    // DelPoolStockKey below leaves 1 and the record stays.
    const CStockkeyPoolMgr::ListHandle list = pool.AddQuoteListWithData("2330.tw,2317.TW,NONE.TW");
    const CStockKey* other = pool.GetPoolStockKey("2317.TW");
    pool.DelPoolStockKey("2330.TW");
    CHECK(pool.GetPoolStockKey("2330.TW") == &stock);

    // 2317.TW goes from one use to two and back to one, so it keeps its address. 2330.TW loses its
    // last use and is destroyed; from here on `stock` must not be touched.
    pool.UpdateQuoteListWithData(list, "2317.TW");
    CHECK(pool.GetPoolStockKey("2317.TW") == other);
    CHECK(pool.GetPoolStockKey("2330.TW") == nullptr);

    // Empties the list and with it the pool. No subscription is left, so a further step of the
    // market may bring only events without a symbol.
    pool.UpdateQuoteListWithData(list, "");
    int symbolEvents = 0;
    market.m_onEvent = [&](const NyDNotify& notice) { symbolEvents += !notice.symbol.empty(); };
    market.Do("step 60");
    CHECK(symbolEvents == 0);
}

TEST_CASE_FIXTURE(Pane, "bars are found around a key")
{
    // Gives only the day of the month, so 20240531 becomes 31 and 20240603 becomes 3. {date}
    // leaves the key's time and sequence at 0.
    const auto dates = [&](int date, int count, BarRange range) {
        std::vector<int> found;
        for (const VELHistData& bar : stock.GetNewKData(FREQ_DAY, {date}, count, range))
            found.push_back(bar.date % 100);
        return found;
    };
    // Friday has a bar, Saturday has none: UpToKey then falls back to the 31st and FromKey goes on
    // to Monday the 3rd.
    constexpr int friday = 20240531, saturday = 20240601;
    CHECK(dates(friday, 2, BarRange::UpToKey) == std::vector{30, 31});
    CHECK(dates(friday, 2, BarRange::BeforeKey) == std::vector{29, 30});
    CHECK(dates(friday, 2, BarRange::FromKey) == std::vector{31, 3});
    CHECK(dates(friday, 2, BarRange::AfterKey) == std::vector{3, 4});
    CHECK(dates(saturday, 1, BarRange::UpToKey) == std::vector{31});
    CHECK(dates(saturday, 1, BarRange::FromKey) == std::vector{3});
    // Today is the 12th and still unfinished, so the newest bar is that of the 11th and nothing
    // comes after it.
    CHECK(dates(BarKey::NEWEST, 1, BarRange::UpToKey) == std::vector{11});
    CHECK(dates(BarKey::NEWEST, 5, BarRange::AfterKey).empty());
    CHECK(dates(friday, -1, BarRange::UpToKey).empty());
    // Here the numbers are indexes, from `first` up to but excluding `end`. A negative start is
    // cut to 0, which leaves bars 0 and 1.
    CHECK(stock.GetNewKData(FREQ_DAY, -5, 2).size() == 2);

    const std::vector<TAData> margin = stock.GetNewTAData(DataType::Margin, FREQ_DAY, "", saturday, 3);
    REQUIRE(margin.size() == 3);
    CHECK(margin.back().date == friday);
}

TEST_CASE_FIXTURE(Pane, "a past day folds into the very bars that the history has for it")
{
    for (const char* id : {"2330.TW", "FITXN*1.TF"}) {
        const CStockKey& symbol = *pool.AddPoolStockKey(id);
        const std::unique_ptr<CStockKey> day = symbol.GetHistDaily(20240611);
        REQUIRE(day);
        for (const int frequency : {FREQ_1_MIN, FREQ_5_MIN, FREQ_45_MIN, FREQ_60_MIN}) {
            INFO(std::string(id), " ", frequency);
            std::vector<std::array<int, 3>> folded, stored;
            // Folded bars carry seconds of the day and stored ones hhmmss, so one side is
            // converted: 33300 becomes 91500.
            for (const VELMinTick& bar : AddUpMinutes(*day, frequency))
                folded.push_back({ToHhmmss(bar.seconds), bar.close, bar.volume});
            // Time 0 in the key starts at the day's first bar. No later day is finished, so only
            // bars of the 11th can follow, and 1000 is merely an upper limit.
            for (const VELHistData& bar : symbol.GetNewKData(frequency, {20240611}, 1000, BarRange::FromKey))
                stored.push_back({bar.time, bar.close, static_cast<int>(bar.volume)});
            REQUIRE_FALSE(folded.empty());
            CHECK(folded == stored);
        }
    }
    CHECK_FALSE(stock.GetHistDaily(20240609));
}

TEST_CASE_FIXTURE(Pane, "a table can be read as one text until it is released")
{
    REQUIRE(stock.UpdateDBData(DBBlock::FinishedDays));
    const std::vector<DBItem>& days = stock.GetDBItems(DBBlock::FinishedDays);
    CHECK(stock.GetDBBlockData(DBBlock::FinishedDays).starts_with(days.front().texts.front()));
    CHECK(stock.GetDBBlockData(DBBlock::FinishedDays).ends_with(days.back().texts.back()));
    // Also ends the use of `days`, which refers to the released table.
    stock.ReleaseDBData(DBBlock::FinishedDays);
    CHECK(stock.GetDBBlockData(DBBlock::FinishedDays).empty());
}

TEST_CASE_FIXTURE(Pane, "an index has its statistics, and today's value of its data series")
{
    CStockKey& index = *pool.AddPoolStockKey("TSE.TW");
    // Unlike trades, this series stays empty until UpdateTick asks for it; from then on events
    // extend it.
    CHECK(index.GetTickCurrentIndex(TickSeries::Breadth) == 0);
    CHECK(index.UpdateTick(TickSeries::Breadth));
    const int count = index.GetTickCurrentIndex(TickSeries::Breadth);
    market.Do("step 10");
    CHECK(index.GetTickCurrentIndex(TickSeries::Breadth) == count + 2);
    CHECK(index.GetTickField(TickSeries::Breadth, count + 1, Field::Advancing) == index.GetField(Field::Advancing));

    const std::optional<TAData> orders = GetInstantData(index, DataType::Orders);
    REQUIRE(orders);
    CHECK(orders->date == CPausedMarket::TODAY);
    CHECK(orders->values[0] - orders->values[1] == index.GetField(Field::OrderVolumeGap));
    CHECK(GetInstantData(index, DataType::OpeningOrders).value().values[0] < orders->values[0]);
    CHECK_FALSE(GetInstantData(stock, DataType::Delta));
}

TEST_CASE_FIXTURE(Pane, "a future's basis fits the prices beside it")
{
    const CStockKey &index = *pool.AddPoolStockKey("TSE.TW"), &future = *pool.AddPoolStockKey("FITXN*1.TF");
    market.Do("price FITXN*1.TF " + future.GetPriceString(future.GetQuote().last + 700));
    // Index minus future: with the index at 20000 and the future at 20007 the basis is -7 and the
    // price gap 7.
    const double basis = index.PriceToDouble(index.GetQuote().last) - future.PriceToDouble(future.GetQuote().last);
    CHECK(future.GetDoubleField(Field::Basis) == doctest::Approx(basis));
    CHECK(future.GetDoubleField(Field::PriceGap) == doctest::Approx(-basis));
}

TEST_CASE_FIXTURE(Pane, "an option's implied volatility gives its price back")
{
    const CStockKey& index = *pool.AddPoolStockKey("TSE.TW");
    const double level = index.PriceToDouble(index.GetField(Field::Last));
    int valued = 0;
    for (cstr id : NyDGetSymbolRelationID(NyDGetSymbol("TXO.TF"), Relation::Contracts)) {
        const CStockKey& option = *pool.AddPoolStockKey(id);
        // Keeps to strikes near the index level and to options that have traded, since without a
        // last price there is nothing to derive a volatility from.
        if (std::abs(option.GetBaseAttr().strike - level) > 200 || !option.GetQuote().HasTraded())
            continue;
        CAPTURE(id);
        const double price = option.PriceToDouble(option.GetField(Field::Last));
        // The last argument is the volatility used for valuing. Putting the implied one back in
        // must return the price that it was derived from.
        const double implied = GetOptField(option, Field::ImpliedVolatility, index, 20);
        CHECK(GetOptField(option, Field::TheoreticalPrice, index, implied) == doctest::Approx(price));
        CHECK((GetOptField(option, Field::Delta, index, 20) > 0) == option.GetBaseAttr().isCall);
        CHECK(GetOptInnerValue(option, index) + GetOptTimeValue(option, index) == doctest::Approx(price));
        const TAData yesterday =
            option.GetNewTAData(DataType::ImpliedVolatility, FREQ_DAY, "", BarKey::NEWEST, 1).at(0);
        CHECK(GetInstantData(option, DataType::ImpliedVolatility).value().values[0] < 2 * yesterday.values[0]);
        const FieldSeries minutes = NyDGetFieldSeries(option.GetBaseAttr().handle, TickSeries::OptionValues);
        // doctest multiplies epsilon by 1 plus the larger value: at a price of 99 the two may
        // differ by up to 0.3.
        CHECK(minutes.Get(minutes.size() - 1, Field::TheoreticalPrice)
              == doctest::Approx(option.GetDoubleField(Field::TheoreticalPrice)).epsilon(0.003));
        ++valued;
    }
    // Without this the test would also pass if the filter skipped each contract.
    CHECK(valued > 0);
    CHECK(GetOptField(stock, Field::Delta, index, 20) == NO_DOUBLE);
}
