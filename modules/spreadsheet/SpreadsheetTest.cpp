/*
 * Checks three promises of the CSV export: risky cells are escaped, files stay in their folder
 * without replacing each other, and quotes form a table with a heading. The last test starts the
 * embedded services, since QuoteRows needs quotes.
 */
#include "modules/spreadsheet/Spreadsheet.h"

#include "modules/quotes/Connection.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/support/Testing.h"

TEST_CASE("cells are quoted where needed and never become formulas")
{
    // A leading minus alone brings no apostrophe: "-1.50" and "--" stay, but "-2+cmd" gets one.
    // Leading spaces don't hide a formula.
    const std::pair<const char*, const char*> cases[] = {
        {"台積電", "台積電"},  {"-1.50", "-1.50"},   {"+2.31%", "+2.31%"},
        {"--", "--"},          {"=1+1", "'=1+1"},    {" @SUM(A1)", "' @SUM(A1)"},
        {"-2+cmd", "'-2+cmd"}, {"a;=1", "\"a;=1\""}, {"a,\"b\"", "\"a,\"\"b\"\"\""},
    };
    for (const auto& [text, cell] : cases)
        CHECK(ToCsv({{text, "x"}}) == fmt::format("\xEF\xBB\xBF{},x\r\n", cell));
}

TEST_CASE("an export stays in its folder and replaces no other")
{
    CFreshDataFolder folder;
    const Result<Path> first = WriteExport("../outside", {{"1"}});
    // The same title again must give a second file, or the first would now read "2".
    const Result<Path> second = WriteExport("../outside", {{"2"}});
    REQUIRE((first && second));
    CHECK(first->parent_path() == folder / "export");
    CHECK(*ReadFile(*first) == ToCsv({{"1"}}));
    CHECK(*ReadFile(*second) == ToCsv({{"2"}}));
}

TEST_CASE("quotes become a heading and one row for each known symbol")
{
    const auto services =
        CEmbeddedServices::Start({.settings = "Speed = 0\nClock = 20250303-090010\nDo = price 2330.TW 950"});
    REQUIRE(NyDInitData());
    const TextTable rows = QuoteRows("NONE.TW,2330.TW,", "2,48,");
    NyDFiniData();
    // The heading and 2330.TW; the unknown symbol and the trailing comma add no row.
    REQUIRE(rows.size() == 2);
    CHECK(!rows[0][1].empty());
    CHECK(rows[1][0] == "台積電");
    CHECK(ToDouble(rows[1][1]) == 950);
}
