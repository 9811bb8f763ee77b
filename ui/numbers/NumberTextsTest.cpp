#include "ui/numbers/NumberTexts.h"
#include "tests/support/Testing.h"

TEST_CASE("large numbers get the suffix and the decimals of their size")
{
    const struct {
        double value;
        const char* text;
    } cases[] = {
        {9999, "9999"},   {12000, "12K"},    {12345, "12.3K"}, {123456, "123K"}, {-2500000, "-2.50M"},
        {1.2e9, "1.20B"}, {2.5e10, "250億"}, {3e12, "3兆"},    {-0.2, "0"},
    };
    for (const auto& c : cases)
        CHECK(FormatNumberLargeUnit(c.value, LargeUnits::Chinese, false) == c.text);
}

TEST_CASE("a scale's label has the decimals that its step needs")
{
    const struct {
        double value, unit;
        ScaleMarks marks;
        const char* text;
    } cases[] = {
        {0.6000000001, 1, {0.2, 1}, "0.6"},
        {1500000, 1, {500000, 2000000}, "1500K"},
        {7500, 1, {2500, 15000}, "7.5K"},
        {6000, 1, {2000, 8000}, "6000"},
        {3000000, 1, {1000000, 4000000}, "3M"},
        {12345, 1, {5000, 20000, true}, "12.3K"},
        {12345, 1, {5000, 20000, true, false}, "12345.0"},
        {35000, 10000, {5000, 50000}, "3.5"},
        {0, 1, {0.05, 1}, "0"},
    };
    for (const auto& c : cases)
        CHECK(FormatScaleValueByUnit(c.value, c.unit, c.marks) == c.text);
}
