// Follows quotes all the way from the market to the screen. The expected texts are made here from the market's own
// record, without the client's formatting.

#include "app/settings/SysParam.h"
#include "market/testing/TestMarket.h"
#include "panes/quotes/testing/TestQuoteTable.h"
#include "platform/core/ScopeExit.h"
#include "platform/testing/WindowTesting.h"
#include "protocol/feed/QuoteFeed.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/support/Testing.h"

#include <fmt/chrono.h>

namespace {

constexpr const char* SYMBOLS = "2330.TW,2317.TW,2412.TW,3017.TW,2615.TW,0050.TW,TSE.TW,FITXN*1.TF,TWD.FX";
constexpr const char* FIELDS = "1,48,78,79,51,52,49,50,8,9,7,6,47";

// Prices are integers with the decimals implied: 12345 with 2 decimals becomes "123.45".
CString Fixed(int value, int decimals)
{
    return value == NO_VALUE ? "--" : fmt::format("{:.{}f}", value / std::pow(10.0, decimals), decimals);
}

std::map<int, CString> TextsInRecord(const QuoteSnapshot& record)
{
    const Quote& quote = record.quote;
    const int decimals = record.attr->decimals;
    const int change = quote.last - quote.reference;
    // In hundredths of a percent: a rise from 500 to 505 gives 100, which becomes "+1.00" below.
    // The factor is a double, so that the division keeps its fraction until lround.
    const int percent = static_cast<int>(std::lround(10000.0 * change / quote.reference));
    std::map<int, CString> texts{
        {Field::Last, Fixed(quote.last, decimals)},
        {Field::Change, Fixed(std::abs(change), decimals)},
        {Field::ChangePercent, (percent > 0 ? "+" : "") + Fixed(percent, 2)},
        {Field::Bid, Fixed(quote.bids[0].price, decimals)},
        {Field::Ask, Fixed(quote.asks[0].price, decimals)},
        {Field::High, Fixed(quote.high, decimals)},
        {Field::Low, Fixed(quote.low, decimals)},
        {Field::Open, Fixed(quote.open, decimals)},
        {Field::Reference, Fixed(quote.reference, decimals)},
        {Field::Time, fmt::format("{:%T}", std::chrono::seconds(quote.time))},
    };
    // Volumes of indices are amounts of money, rates have none, and millions are abridged.
    if (!CStockAttr(record.attr).IsIndex() && quote.totalVolume > 0 && quote.totalVolume < 1'000'000) {
        texts[Field::Volume] = Fixed(quote.volume, 0);
        texts[Field::TotalVolume] = Fixed(quote.totalVolume, 0);
    }
    return texts;
}

// Compares each row in view with the feed's record of the same symbol, so it should run when the
// table has caught up with the market.
void CheckAgainstMarket(CTestQuoteTable& table)
{
    const IQuoteFeed& feed = CEmbeddedServices::Shared()->Feed();
    const auto cells = table.ReadCells();
    // Without this, a table that showed no rows would pass, as the loop would have nothing to
    // compare.
    REQUIRE(std::ssize(cells) == std::min(table.GetRows().GetCount(), table.GetRows().GetPageSize()));
    for (int row = table.GetRows().GetTopRow(); const std::vector<CString>& shown : cells) {
        const CString id = table.GetRows().GetSymbolID(row++);
        const QuoteSnapshot record = feed.Snapshot(feed.Find(id));
        INFO(id);
        // The cell may leave out the end of the ID: "2330" is accepted for 2330.TW.
        CHECK(id.starts_with(shown.front()));
        if (!record.quote.HasTraded()) {
            CHECK(shown[table.ColumnOf(Field::Last)] == "--");
            continue;
        }
        for (const auto& [field, text] : TextsInRecord(record)) {
            INFO("field ", field);
            CString cell = shown[table.ColumnOf(field)];
            // Removes the state marks, which are no part of the market's figures.
            std::erase_if(cell, [](char mark) { return mark == 's' || mark == '!'; });
            CHECK(cell == text);
        }
    }
}

}  // namespace

// Each step advances the market by a minute, as one second does at 60 times the speed.
TEST_CASE("through a whole day every cell agrees with the market's own record")
{
    CTestMarket market("Clock = 20240612-084500\nAlwaysOpen = 0");
    GetSysParam().FieldAutoSort = true;
    market.m_stocks.GetTitleMgr().SetTitle({"DAY", "day", 10, FIELDS});
    CTestWindow host({1300, 900});
    CQuoteModeData gainers = CTestQuoteTable::Showing(ListType::AllSymbols, "", "DAY");
    // The end of the test reads the percentages of this table and expects them in descending
    // order.
    gainers.m_sortColumn = 3;
    gainers.m_ascending = false;
    CTestQuoteTable mixed(host, CTestQuoteTable::Showing(ListType::Symbols, SYMBOLS, "DAY"), CRect(0, 0, 1300, 300));
    CTestQuoteTable sorted(host, gainers, CRect(0, 300, 1300, 600));
    CTestQuoteTable paged(host, CTestQuoteTable::Showing(ListType::AllSymbols, "", "DAY"), CRect(0, 600, 1300, 900));
    const auto checkAll = [&](cstr picture) {
        INFO(picture);
        // Lets messages run until the page is subscribed; cells read earlier might still lack
        // their quotes.
        REQUIRE(PumpUntil([&] { return paged.GetRows().IsPageSubscribed(); }));
        for (CTestQuoteTable* table : {&mixed, &sorted, &paged})
            CheckAgainstMarket(*table);
        KeepPicture(host, picture);
    };
    // Sends the timer messages itself, so that sorting and paging follow the simulated minutes and
    // not the real clock. The count starts anew with each call: live(5) never pages, live(70) does
    // so seven times.
    const auto live = [&](int minutes) {
        for (int minute = 1; minute <= minutes; ++minute) {
            market.Do("step 60");
            sorted.SendMessage(WM_TIMER, CQuotePaneWnd::SORT_TIMER);
            if (minute % 10 == 0)
                paged.SendMessage(WM_TIMER, CQuotePaneWnd::PAGE_TIMER);
        }
    };

    // The clock starts at 08:45, so this ends at 08:50, as the picture's name says. The later
    // steps add up likewise: 70 and 30 minutes lead to 10:30, 177 to 13:27 and 23 to 13:50.
    live(5);
    KeepPicture(host, "quotes-0850");
    live(70);
    market.Do("halt 2317.TW 1");
    live(30);
    checkAll("quotes-1030");
    // Row 1 is 2317.TW, the second of SYMBOLS. The mark needs a check of its own because
    // CheckAgainstMarket strips it.
    CHECK(mixed.ReadColumn(Field::Last)[1].Contains("!"));
    market.Do("halt 2317.TW 0");
    {
        // Holds only inside this block; the steps after it run with the former setting again.
        const ScopedValue withoutTrials(GetSysParam().ShowSimQuote, false);
        live(177);
        checkAll("quotes-1327");
    }
    live(23);
    checkAll("quotes-1350");

    std::vector<double> percents;
    for (cstr text : sorted.ReadColumn(Field::ChangePercent))
        percents.push_back(std::stod(text));
    // Equal neighbours are accepted, since std::greater only objects to a rise.
    CHECK(std::ranges::is_sorted(percents, std::greater()));

    // Jumps to the next day without stepping through the night, so the tables must replace the old
    // day's figures.
    market.Do("time 20240613-093000");
    checkAll("quotes-next-day");
    // Undoes FieldAutoSort, which would otherwise stay on for tests that run later in the same
    // process.
    GetSysParam().ResetToDefaults();
}
