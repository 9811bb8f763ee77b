/*
 * Checks the data behind the indicators in a market whose clock stands still. The tables above the
 * test say which data types belong to which kind and which types each sample symbol has. The test
 * first makes sure that the samples cover the types in use, then asks each symbol for each of its
 * types and compares the history with the bars and today's value with recent days.
 */
#include "charts/indicators/Catalog.h"
#include "modules/records/InstantData.h"
#include "modules/records/testing/PausedMarket.h"
#include "modules/utility/Frequency.h"
#include "tests/support/Testing.h"

namespace {

using Types = std::vector<int>;

// clang-format off
const Types TYPES_OF_KIND[] = {
    {9, 10, 16, 20, 22, 23, 24, 28, 29, 30, 31, 32, 33, 34, 35, 36, 37, 38, 39, 40, 41, 57, 58, 59, 61, 63, 74, 75, 90, 91, 92, 93},
    {8, 11, 12, 13, 15, 17, 18, 19, 21, 25, 26, 62, 65, 66, 68, 69, 70, 71, 76, 77, 79, 80, 81, 82, 102},
    {2, 3, 4, 5, 6, 7, 14, 67, 72, 73, 88, 89, 94, 103, 107},
    {1, 27, 60, 64, 78},
};

// A new data type must be added to at least one symbol here, or the first loop of the test fails
// for the indicators that use it.
const std::pair<const char*, Types> TYPES_OF_SYMBOL[] = {
    {"2330.TW", {1, 2, 3, 4, 5, 6, 9, 10, 11, 12, 16, 19, 20, 21, 26, 27, 41, 57, 58, 59, 61, 62, 63, 67, 68, 69, 70, 71, 72, 73, 74, 88, 89, 94, 102, 103, 107}},
    {"TSE.TW", {1, 2, 5, 7, 8, 11, 13, 14, 15, 16, 17, 18, 19, 25, 27, 59, 60, 75}},
    {"TSE34.TW", {11, 17, 20, 59}},
    {"FITXN*1.TF", {11, 14, 15, 16, 22, 23, 29, 39, 40, 64, 65, 66, 75, 76, 77, 78, 79, 80, 81, 82}},
    {"TXO22200C4.TF", {14, 22, 24, 28, 29, 30, 31, 32, 33, 34, 35, 36, 37, 38, 39, 40, 64, 65}},
    {"030001.TW", {28, 29, 30, 31, 32, 33, 34, 35, 37, 90, 91, 92, 93}},
};
// clang-format on

bool Has(const Types& types, int type)
{
    return std::ranges::count(types, type) > 0;
}

}  // namespace

TEST_CASE("every indicator finds its data over the bars' dates, and today's value is like those before it")
{
    constexpr int HIGHEST_ID = 3600;
    for (int id = 1; id <= HIGHEST_ID; ++id) {
        const int type = GetTADataType(id);
        const auto hasType = [type](const auto& row) { return Has(row.second, type); };
        // A type of 0 or less passes, so ids without data or without an indicator do no harm.
        CHECK_MESSAGE((type <= 0 || std::ranges::any_of(TYPES_OF_SYMBOL, hasType)), id);
    }

    CPausedMarket market("Clock = 20240305-132000");
    for (const auto& [id, types] : TYPES_OF_SYMBOL) {
        CStockKey symbol;
        REQUIRE(symbol.Setup(id));
        symbol.UpdateQuote();
        for (const int type : types) {
            INFO(std::string(id), " ", type);
            // This type compares with a second symbol, which has to be named in the key; the
            // others take an empty one.
            const CString key = type == DataType::ComparedSymbol ? "2317.TW,1" : "";
            const int kind = symbol.GetTADataKind(type, FREQ_DAY);
            REQUIRE(kind > 0);
            // Kinds count from 1, so kind 1 is row 0 of the table.
            CHECK(Has(TYPES_OF_KIND[kind - 1], type));
            for (const int frequency : {FREQ_DAY, FREQ_MONTH}) {
                // Only the dates are compared, through the two projections; one date missing or
                // too many on either side fails.
                CHECK(std::ranges::equal(symbol.GetNewTAData(type, frequency, key, BarKey::NEWEST, 10'000),
                                         symbol.GetHistData(frequency), {}, &TAData::date, &VELHistData::date));
            }
            if (!HasInstantData(type))
                continue;

            const std::optional<TAData> today = GetInstantData(symbol, type, key);
            REQUIRE(today);
            const double live = std::abs(today->values[0]);
            double largest = 0;
            for (const TAData& day : symbol.GetNewTAData(type, FREQ_DAY, key, BarKey::NEWEST, 20))
                largest = std::max(largest, std::abs(day.values[0]));
            // These two can rightly be close to 0, so they have no lower bound to meet.
            const bool mayVanish = type == DataType::Basis || type == DataType::IntrinsicValue;
            // A rough check that catches wrong units: with a largest recent value of 100, today's
            // must lie between 20 and 300. Signs are dropped on both sides.
            CHECK_MESSAGE((mayVanish || (largest / 5 < live && live < largest * 3)), live, " against ", largest);
        }
    }
}
