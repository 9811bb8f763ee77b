/*
 * Checks the buffer behind the currency table with four currencies: how cross rates read, which
 * cells count as changed after an update, and when the marks end.
 */
#include "panes/currencies/FXTableBuf.h"

#include "tests/support/Testing.h"

TEST_CASE("cross rates come from two dollar rates, and only those that read otherwise are marked for three seconds")
{
    CFXTableBuf rates;
    rates.Reset({1.0, 32.0, 200.0, std::nullopt});
    CHECK(rates.GetText(1, 2) == "6.2500");
    CHECK(rates.GetText(2, 0) == "0.0050");
    CHECK(rates.GetText(3, 3) == "1");
    CHECK(rates.GetText(3, 1) == "--");

    rates.UpdateRate(2, 200.0000001, 100);
    CHECK_FALSE(rates.IsChanged(1, 2));
    rates.UpdateRate(2, 201, 100);
    CHECK(rates.IsChanged(1, 2));
    CHECK_FALSE(rates.IsChanged(2, 0));  // the rate has changed, but its text is still 0.0050
    CHECK_FALSE(rates.IsChanged(0, 1));
    // The change dates from second 100, so it still counts at 102 and ends at 103.
    CHECK_FALSE(rates.ExpireChanges(102));
    CHECK(rates.ExpireChanges(103));
    CHECK_FALSE(rates.IsChanged(1, 2));
}
