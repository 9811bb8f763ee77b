/*
 * Runs a table of typed texts through ReadTypedNumber and compares each outcome with the expected
 * number or fault. The rows cover accepted spellings first, then empty input and broken limits,
 * then texts that can't be read.
 */
#include "platform/controls/TypedNumber.h"
#include "tests/support/Testing.h"

TEST_CASE("a typed number is read as it was meant, or refused with its reason")
{
    using enum EntryFault;
    // `lots` keeps the default of no decimals, and `price` the default upper limit. Both refuse
    // zero and minus, which `spread` takes.
    const NumberRule lots{.most = 499'000}, price{.mostDecimals = 2}, spread{2, 9'999, true, true};
    const struct {
        const char* text;
        NumberRule rule;
        // Holds the number or the fault, so one column serves accepted and refused texts.
        std::variant<double, EntryFault> read;
    } cases[] = {
        {"12000", lots, 12'000.},
        {" 1,010 ", lots, 1'010.},
        {"1,234,567.5", price, 1'234'567.5},
        {"１０", lots, 10.},
        {"927\u00A0", lots, 927.},  // as copied from a web page
        {"\u200B927\u2009", lots, 927.},
        {"　１，０１０．５", price, 1'010.5},
        {"2.0", lots, 2.},
        {".5", price, .5},
        {"－１．５", spread, -1.5},
        {"0", spread, 0.},
        {"-0", spread, 0.},

        {"", lots, Empty},
        {"　 ", lots, Empty},
        {"2.5", lots, TooManyDecimals},
        {"53.725", price, TooManyDecimals},
        {"0", lots, TooSmall},
        {"0.00", price, TooSmall},
        {"-5", lots, TooSmall},
        {"499001", lots, TooLarge},
        {"99999999999999999999", price, TooLarge},
        {"-10,000", spread, TooLarge},

        {"1,01", lots, Unreadable},
        {"0,100", lots, Unreadable},
        {"0050", lots, Unreadable},
        {",100", lots, Unreadable},
        {"1,0100", lots, Unreadable},
        {"1234,567", lots, Unreadable},
        {"1.234,567", price, Unreadable},
        {"1e3", lots, Unreadable},
        {"1 0", lots, Unreadable},
        {"5張", lots, Unreadable},
        {"--5", spread, Unreadable},
        {"1.2.3", price, Unreadable},
        {"nan", price, Unreadable},
        {"-", spread, Unreadable},
        {".", price, Unreadable},
        {"+5", lots, Unreadable},
    };
    for (const auto& c : cases) {
        // Names the text in the report when its check fails, as all rows share one CHECK.
        INFO(c.text);
        const Result<double, EntryFault> read = ReadTypedNumber(c.text, c.rule);
        // Both outcomes become the same variant type, so a number can't equal a fault.
        CHECK((read ? std::variant<double, EntryFault>(*read) : read.error()) == c.read);
    }
}
