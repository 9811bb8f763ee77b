/*
 * Runs Correlation over a table of lists, in which an empty expected value means that the result
 * must be nullopt.
 */
#include "panekit/tools/drawings/Statistics.h"

#include "tests/support/Testing.h"

TEST_CASE("the correlation is that of a sample, and is refused where it has no meaning")
{
    // In "loose", the products of the deviations add up to 8 and the squares of each list to 10,
    // hence 0.8.
    const struct {
        const char* name;
        std::vector<double> xs, ys;
        std::optional<double> correlation;
    } cases[] = {
        {"loose", {1, 2, 3, 4, 5}, {2, 1, 4, 3, 5}, 0.8}, {"perfect", {0.1, 0.2, 0.7}, {0.1, 0.2, 0.7}, 1},
        {"opposite", {1, 2, 4}, {9, 7, 3}, -1},           {"one value", {1}, {2}, {}},
        {"unequal lengths", {1, 2, 3}, {1, 2}, {}},       {"constant", {1, 2, 3}, {0.1, 0.1, 0.1}, {}},
    };
    for (const auto& c : cases) {
        INFO(std::string(c.name));
        const auto correlation = Correlation(c.xs, c.ys);
        REQUIRE(correlation.has_value() == c.correlation.has_value());
        // Compares 0 with 0 if both are empty.
        CHECK(correlation.value_or(0) == doctest::Approx(c.correlation.value_or(0)));
    }
}
