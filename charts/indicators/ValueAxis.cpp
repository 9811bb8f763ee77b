#include "charts/indicators/ValueAxis.h"

#include <cmath>

namespace {

using enum TAAxisKind;

constexpr int FEWEST_LINES = 3, MOST_LINES = 5;

// An axis measured in steps: its ends, and the number of grid lines from the top down.
struct Grid {
    double step;
    double top, bottom;  // whole numbers of steps
    int lines;

    double LowestLine() const { return top - (lines - 1); }
};

TARange FixedRange(TAAxisKind kind)
{
    switch (kind) {
    case Stochastic:
    case Percent:
    case Share: return {100, 0};
    case Williams: return {0, -100};
    case SignedShare: return {100, -100};
    default: return {};
    }
}

std::vector<double> FixedMarks(TAAxisKind kind, TAAxisRoom room)
{
    const double middle = kind == Williams ? -50 : 50;
    const double aside = kind == Percent ? 25 : 30;
    if ((room.height / 2 - room.fontHeight / 2) / room.fontHeight < 2)
        return {middle};
    return {middle + aside, middle, middle - aside};
}

// If all values are equal, returns a range around them, so that their line does not lie on its edge.
TARange OpenUp(TARange data, TAAxisKind kind)
{
    if (data.Span() > 0)
        return data;
    const double room = data.max != 0 ? std::abs(data.max) / 10 : 1;
    return {data.max + room, kind == FromZero ? 0 : data.min - room};
}

TARange AddMargins(TARange range, TAAxisKind kind)
{
    const double parts = range.Span() < 10 ? 10 : 100;
    if (const double lower = range.min - range.Span() / parts; lower > 0 || kind == MayGoNegative || kind == AroundZero)
        range.min = lower;
    range.max += range.Span() / parts;
    return range;
}

// `step` rounded up to 1, 2, 5, 10, 20 ...
double RoundStep(double step)
{
    const double decade = std::pow(10, std::floor(std::log10(step)));
    for (double factor : {1, 2, 5})
        if (step <= factor * decade * (1 + 1e-9))
            return factor * decade;
    return 10 * decade;
}

Grid RoundOut(TARange range, TAAxisKind kind, int lines)
{
    double step = RoundStep(range.Span() / (lines - 1));
    if (kind == WholeUnits || kind == FromZero)
        step = std::max(step, 1.0);
    if (!FixedRange(kind).IsEmpty())
        return {step, range.max / step, range.min / step, lines};
    return {step, std::trunc(range.max / step + 1), std::trunc(range.min / step - (range.min < 0)), lines};
}

// Sets the number of grid lines: one at every step. If a line is wanted in the middle, extends the axis to an odd
// number of lines.
void FitLines(Grid& grid, TAAxisKind kind, TACentreLine centre)
{
    const int filling = static_cast<int>(grid.top - grid.bottom) + 1;
    if (centre == TACentreLine::Any || kind == AroundZero) {
        grid.lines = filling;
        return;
    }
    grid.lines = std::max(grid.lines, filling);
    if (grid.bottom >= 0 && kind != MayGoNegative)
        grid.lines = static_cast<int>(std::min<double>(grid.lines, grid.top + 1));
    if (grid.lines <= FEWEST_LINES)
        return;
    if (grid.lines % 2 == 0) {
        grid.top += grid.LowestLine() == 0;
        ++grid.lines;
    }
    grid.bottom = grid.LowestLine();
}

// Moves the axis up while more steps are empty below the data than above.
void Centre(Grid& grid, TARange data)
{
    while (std::floor(data.min / grid.step - grid.bottom) > std::floor(grid.top - data.max / grid.step)) {
        ++grid.top;
        ++grid.bottom;
    }
}

// Puts a mark at each grid line but the top and the bottom one. An axis with few lines gets a single mark in its
// middle.
TAValueAxis ToAxis(const Grid& grid)
{
    TAValueAxis axis{{grid.top * grid.step, grid.bottom * grid.step}, grid.step, {}};
    if (grid.lines > FEWEST_LINES) {
        for (int line = 1; line < grid.lines - 1; ++line)
            axis.marks.push_back((grid.top - line) * grid.step);
        return axis;
    }
    const double middle = (grid.top + grid.bottom) / 2;
    axis.marks.push_back(middle * grid.step);
    if (middle != std::trunc(middle))
        axis.step /= 2;
    return axis;
}

// Adds marks between the present ones where the axis is tall enough for their labels.
void Subdivide(TAValueAxis& axis, TAAxisKind kind, TAAxisRoom room)
{
    // The least distance between two marks, in heights of a label. It may be smaller when the only mark is 0, since 0
    // alone says nothing about the size of the values.
    constexpr double FEWEST_LINES_APART = 3, FEWEST_BESIDE_ZERO = 1.2;

    const bool isLoneZero = axis.marks.size() == 1 && axis.marks.front() == 0;
    const double least =
        (isLoneZero ? FEWEST_BESIDE_ZERO : FEWEST_LINES_APART) * room.fontHeight * axis.range.Span() / room.height;
    const double step = std::max(RoundStep(least), kind == WholeUnits || kind == FromZero ? 1.0 : 0.0);
    if (2 * step > axis.step)
        return;
    axis.step = step;
    axis.marks.clear();
    for (double mark = std::floor(axis.range.max / step - 0.5); mark >= axis.range.min / step + 0.5; --mark)
        axis.marks.push_back(mark * step);
}

TAValueAxis BuildRatioAxis(TARange range)
{
    const double top = range.max > 1 / range.min ? std::ceil(range.max) : std::ceil(1 / range.min + 0.5);
    return {{top, 1 / top}, std::trunc((top - 1 / top) * 100) / 1000, {1}, true};
}

}  // namespace

TAValueAxis BuildValueAxis(TARange data, TAAxisKind kind, TAAxisRoom room, TACentreLine centre)
{
    const bool isFixed = !FixedRange(kind).IsEmpty();
    if (!isFixed && data.IsEmpty())
        return kind == Ratio ? TAValueAxis{{2, 0.5}, 0.015, {}, true} : TAValueAxis{};
    data = isFixed ? FixedRange(kind) : OpenUp(kind == FromZero ? data.With(0) : data, kind);
    if (room.fontHeight < 1 || room.height <= room.fontHeight)
        return {data, data.Span() / 100, {}, kind == Ratio};
    if (kind == Stochastic || kind == Percent || kind == Williams)
        return {data, 25, FixedMarks(kind, room)};

    TARange range = isFixed ? data : AddMargins(data, kind);
    if (kind == Ratio)
        return BuildRatioAxis(range);
    if (kind == Symmetric || kind == AroundZero)
        data = range = range.AroundZero();

    Grid grid = RoundOut(range, kind, std::clamp(room.height / room.fontHeight, FEWEST_LINES, MOST_LINES));
    if (grid.lines > FEWEST_LINES || kind == AroundZero) {
        FitLines(grid, kind, centre);
        if (kind != FromZero && kind != AroundZero)
            Centre(grid, data);
    }
    TAValueAxis axis = ToAxis(grid);
    Subdivide(axis, kind, room);
    return axis;
}

TAValueAxis BuildPriceAxis(TARange data, int unit, TAAxisRoom room)
{
    constexpr int LABEL_GAP = 4;
    if (data.IsEmpty() || room.height <= room.fontHeight)
        return {};
    const double span = data.Span();
    const double margin = span <= 0 ? unit : span * (span < 10 ? 0.5 : span < 40 ? 0.1 : 0.03);
    TAValueAxis axis;
    axis.range = {data.max + margin, data.min - margin >= 0 ? data.min - margin : data.min};
    const double perPixel = axis.range.Span() / room.height, halfLabel = room.fontHeight * perPixel / 2;
    axis.step = RoundPriceStep((room.fontHeight + LABEL_GAP) * perPixel, unit);
    for (double mark = std::floor((axis.range.max - halfLabel) / axis.step) * axis.step;
         mark >= axis.range.min + halfLabel; mark -= axis.step)
        axis.marks.push_back(mark);
    if (axis.marks.empty())
        axis.marks.push_back(std::round((data.max + data.min) / 2 / unit) * unit);
    return axis;
}

double RoundPriceStep(double least, double unit)
{
    for (double decade = std::pow(10, std::floor(std::log10(std::max(least, unit))));; decade *= 10)
        for (const double factor : {1, 2, 5}) {
            const double step = factor * decade;
            const bool isTooSmall = step < least;
            const bool isBetweenUnits = std::abs(std::remainder(step, unit)) > 1e-9 * step;
            // Negated comparisons, so that the loop also ends for a unit of 0 and for NaN.
            if (!isTooSmall && !isBetweenUnits)
                return step;
        }
}
