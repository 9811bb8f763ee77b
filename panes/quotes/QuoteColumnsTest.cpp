/*
 * Checks the widths and the scroll position that result for four columns which need 50 pixels
 * each, the first of them fixed.
 */
#include "panes/quotes/QuoteColumns.h"

#include "tests/support/Testing.h"

TEST_CASE("columns that fit share the spare room, and none is cut off")
{
    struct {
        const char* when;
        int room;
        int scrolls;
        std::vector<int> ownWidths;
        // Columns out of view are listed as well, with the 50 pixels they need.
        std::vector<int> widths;
        int firstScrolled;
    } cases[] = {
        {"all fit", 242, 0, {}, {61, 61, 60, 60}, 1},
        {"one is set by hand", 240, 0, {48, 30}, {70, 30, 70, 70}, 1},
        {"stored nonsense", 200, 0, {48, -5, 50, INT_MIN, 49}, {50, 50, 50, 50}, 1},
        {"one is held while there is room", 240, 0, {48, -80}, {54, 80, 53, 53}, 1},
        {"one is held, and gives way", 200, 0, {48, -80}, {50, 50, 50, 50}, 1},
        {"the last does not fit", 180, 0, {}, {60, 60, 60, 50}, 1},
        {"scrolled beyond the end", 180, 9, {}, {60, 50, 60, 60}, 2},
        {"too narrow for one figure", 80, 0, {}, {50, 50, 50, 50}, 1},
    };
    for (const auto& c : cases) {
        INFO(std::string(c.when));
        CQuoteColumns columns;
        // Has to precede NoteNeededWidth, because it sets all needed widths back to 0.
        columns.SetColumnSet({"T", "test", 10, "2,48,49,50"});
        for (int column = 0; column < columns.GetCount(); ++column)
            columns.NoteNeededWidth(column, 50);
        columns.LoadOwnWidths(c.ownWidths);
        // FitWidths cuts the 9 to 2, then to 1: the last two columns need 100 of the 130 pixels
        // beside the fixed one, all three would need 150.
        columns.ScrollBy(c.scrolls);
        CHECK(columns.FitWidths(c.room) == c.widths);
        CHECK(columns.GetFirstScrolled() == c.firstScrolled);
    }
}
