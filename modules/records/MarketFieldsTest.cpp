/*
 * Checks, in a paused market, that each kind of symbol listed has a text for the field numbers
 * that belong to it. The numbers are kept as runs, and the runs in groups, so that several kinds
 * can share a group and add their own.
 */
#include "modules/quotes/Directory.h"
#include "modules/records/StockKey.h"
#include "modules/records/testing/PausedMarket.h"
#include "tests/support/Testing.h"

TEST_CASE("each kind of symbol has the fields that its views show")
{
    struct Run {
        // A run with one number, such as {82}, covers just that field, because `last` starts as
        // `first`.
        int first, last = first;
    };
    using Runs = std::vector<Run>;
    const Runs ofAll = {{1, 3}, {5, 9}, {12, 15}, {47, 48}, {51, 53}, {77, 80}, {82}, {126}, {128}, {186}, {714}};
    const Runs ofBook = {{10, 11}, {17, 36}, {49, 50}, {72}, {74}, {101, 102}, {106, 107}};
    const Runs ofMarket = {{40, 43}, {54, 65}, {72, 75}, {97, 98}, {347, 350}};

    CPausedMarket market;
    const CString option = NyDGetSymbolRelationID(NyDGetSymbol("TXO.TF"), Relation::Contracts).at(40);
    const std::pair<CString, std::vector<Runs>> cases[] = {
        {"2330.TW", {ofAll, ofBook}},
        {"0050.TW", {ofAll, ofBook}},
        {"030001.TW", {ofAll, ofBook}},
        {"FITXN*1.TF", {ofAll, ofBook, {{37}, {40, 43}, {66}, {184}, {211}, {254}}}},
        {option, {ofAll, ofBook, {{37}, {114}, {137, 145}, {147, 148}, {151}, {184}, {211}}}},
        {"TXO00.TF", {{{48}, {219}}}},
        {"TSE.TW", {ofAll, ofMarket, {{219}}}},
        {"OTC.TW", {ofAll, ofMarket}},
        {"TSEADV.TW", {ofAll, ofMarket}},
        {"TSE23.TW", {ofAll, {{54, 65}, {159}, {177}}}},
        {"XVEI.TE", {ofAll, {{54, 65}}}},
        {"TWD.FX", {{{6}, {48, 50}}}},
    };
    for (const auto& [id, groups] : cases) {
        CStockKey symbol;
        REQUIRE(symbol.Setup(id));
        symbol.UpdateQuote();
        // A field without a value must read "--". This shows that the comparison below can tell
        // missing fields from present ones.
        CHECK(symbol.GetFieldText(Field::SimulatedTime) == "--");
        for (const Runs& runs : groups) {
            for (const Run& run : runs) {
                for (int field = run.first; field <= run.last; ++field)
                    CHECK_MESSAGE(symbol.GetFieldText(field) != "--", id, " ", field);
            }
        }
    }
}
