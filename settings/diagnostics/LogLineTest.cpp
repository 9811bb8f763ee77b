/*
 * Runs sample lines through LogLine::Read and LogFilter::Takes together, as the log window does.
 */
#include "settings/diagnostics/LogLine.h"

#include "tests/support/Testing.h"

TEST_CASE("lines pass by source and level, and words of no level always do")
{
    // The default filter ends at Info (2), so debug (3) is left out, while the unknown word
    // "timing" (-1) passes even at Error (0).
    struct {
        const char* text;
        LogFilter filter;
        const char* message;  // null if the filter leaves the line out
    } cases[] = {
        {"VEL 10:00:00 info Hello  there \r\n", {}, "Hello  there"},
        {"VEL 10:00:00 debug x", {}, nullptr},
        {"VEL 10:00:00 debug x", {"", LogLine::Debug}, "x"},
        {"VEL 10:00:00 timing x", {"", LogLine::Error}, "x"},
        {"TS 10:00:00 error x", {"vel"}, nullptr},
        {"VEL 10:00:00", {}, nullptr},
    };
    for (const auto& c : cases) {
        INFO(c.text);
        const std::optional<LogLine> line = LogLine::Read(c.text);
        const bool isShown = line && c.filter.Takes(*line);
        // REQUIRE ends the test on a mismatch, so the next check never compares with a null
        // message.
        REQUIRE(isShown == (c.message != nullptr));
        CHECK((!isShown || line->message == c.message));
    }
}
