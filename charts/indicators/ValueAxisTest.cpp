/*
 * Checks the axis builders with plain numbers. Tables of known cases pin exact ends and marks,
 * while a sweep over pairs of values checks only what has to hold for each of them. The last test
 * covers TAScale, which maps values to pixel rows and back.
 */
#include "charts/indicators/ValueAxis.h"
#include "tests/support/Testing.h"

#include <fmt/ranges.h>

using enum TAAxisKind;

TEST_CASE("an axis has round ends and round marks")
{
    const struct {
        std::string when;
        TARange data;
        TAAxisKind kind;
        // Height of the axis in labels, not the number of marks: 8 makes 96 pixels.
        int lines;
        // Top..bottom, then the marks from the top down.
        const char* axis;
    } cases[] = {
        {"tens", {87.9, 12.3}, General, 8, "100..0: 80 60 40 20"},
        {"three lines have one mark", {0.87, 0.12}, General, 8, "1..0: 0.5"},
        {"low area", {87.9, 12.3}, General, 2, "100..0: 50"},
        {"across zero", {35, -12}, General, 5, "40..-20: 20 0"},
        {"whole units", {0.3, 0.1}, WholeUnits, 5, "1..0: 0.5"},
        {"volume", {13800, 4000}, FromZero, 4, "15000..0: 10000 5000"},
        {"tall volume", {83000, 4000}, FromZero, 20, "100000..0: 80000 60000 40000 20000"},
        {"all zero", {0, 0}, General, 3, "2..-2: 0"},
        {"all equal", {50, 50}, General, 3, "60..40: 50"},
        {"zero in the middle", {0.9, 0.2}, AroundZero, 5, "1..-1: 0.5 0 -0.5"},
        {"up and down", {700, 100}, Symmetric, 5, "1000..-1000: 500 0 -500"},
        {"ratio", {1.6, 0.8}, Ratio, 5, "2..0.5: 1"},
        {"stochastic", {60, 40}, Stochastic, 8, "100..0: 80 50 20"},
        {"low Williams", {}, Williams, 3, "0..-100: -50"},
        {"no data", {}, General, 5, "1..-1: "},
        {"no room", {9, 3}, General, 1, "9..3: "},
    };
    for (const auto& c : cases) {
        INFO(c.when);
        const TAValueAxis axis = BuildValueAxis(c.data, c.kind, {12 * c.lines, 12}, TACentreLine::Any);
        CHECK(fmt::format("{:g}..{:g}: {:g}", axis.range.max, axis.range.min, fmt::join(axis.marks, " ")) == c.axis);
    }
}

TEST_CASE("prices are marked at round ones")
{
    // 16 pixels are worth about 39800 here, so the step is 50000. A mark at 2000000 would lie less
    // than half a label above the bottom, so it is left out.
    CHECK(BuildPriceAxis({2218653, 1993400}, 100, {96, 12}).marks
          == std::vector<double>{2200000, 2150000, 2100000, 2050000});
    CHECK(BuildPriceAxis({1715, 1490}, 5, {96, 12}).marks == std::vector<double>{1700, 1650, 1600, 1550, 1500});
    CHECK(BuildPriceAxis({1000, 1000}, 5, {24, 12}).marks == std::vector<double>{1000});
    CHECK(RoundPriceStep(130, 5) == 200);
    CHECK(RoundPriceStep(130, 0) == 200);  // a symbol without price steps
    // 0.01 has no exact binary form, so the remainder is not quite 0 and needs the tolerance.
    CHECK(RoundPriceStep(3e6, 0.01) == 5e6);
}

TEST_CASE("an axis holds its data, and its marks lie inside it")
{
    const double values[] = {-3e9, -812, -7, -0.004, 0, 1e-5, 0.3, 1, 49.99, 50, 123456, 123457};
    for (TAAxisKind kind : {General, MayGoNegative, WholeUnits, AroundZero})
        for (TACentreLine centre : {TACentreLine::Any, TACentreLine::Wanted})
            for (int lines : {2, 4, 9})
                for (double low : values)
                    for (double high : values) {
                        // Equal ends stay in, since an axis has to open up around a single value
                        // too.
                        if (high < low)
                            continue;
                        const TAValueAxis axis = BuildValueAxis({high, low}, kind, {12 * lines, 12}, centre);
                        INFO(low, " to ", high, ", ", lines, " lines, kind ", static_cast<int>(kind));
                        REQUIRE(axis.range.With(high).With(low) == axis.range);
                        // Strict, so that a mark on either end fails. Marks run downwards, which
                        // makes the front one the highest.
                        REQUIRE((axis.marks.front() < axis.range.max && axis.marks.back() > axis.range.min));
                    }
}

TEST_CASE("rows and values convert both ways, also on a logarithmic scale")
{
    // 100 rows cover 50 units, so 70 lies 20 rows below the top at 10. From 4 to 0.25 there are
    // four halvings of 25 rows each, which puts 2 at 35 and 1 at 60.
    const TAScale plain{{0, 10, 50, 110}, {80, 30}}, logarithmic{plain.rect, {4, 0.25}, true};
    CHECK(plain.ValueToY(70) == 30);
    CHECK(plain.YToValue(30) == doctest::Approx(70));
    CHECK(logarithmic.ValueToY(2) == 35);
    CHECK(logarithmic.YToValue(60) == doctest::Approx(1));
}
