#include "ui/numbers/FieldTexts.h"

#include "tests/support/Testing.h"

TEST_CASE("large amounts are written in ten thousands and hundred millions, with three digits")
{
    const std::pair<double, const char*> cases[] = {
        {5.5, "5.5"},         {9999, "9999"},       {12345, "1.23萬"},
        {-456000, "-45.6萬"}, {78900000, "7890萬"}, {123456789, "1.23億"},
    };
    for (const auto& [value, text] : cases)
        CHECK(FormatNumberWanYi(value, true) == text);
}
