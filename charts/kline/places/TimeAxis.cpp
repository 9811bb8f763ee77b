/*
 * Chooses which bars get a label on the time axis and where the labels stand. Each bar is compared
 * with the one before it to find where a period turns, and each turn gets a rank and a date
 * pattern. The turns are then placed by rank, and a label that would touch one already placed is
 * left out. The result is sorted by x again.
 */
#include "charts/kline/places/TimeAxis.h"

#include "charts/indicators/Scale.h"
#include "modules/utility/Frequency.h"
#include "platform/core/Calendar.h"

namespace {

// The order of the values matters: labels are placed from the highest rank down, so FIRST gets its
// place before anything else.
enum Rank { SMALL, LARGE, FIRST };

struct Turn {
    int bar = 0;
    Rank rank = SMALL;
    const char* pattern = "";  // how CTime::Format writes the label
};

constexpr int HOUR = 60;

// Minutes since midnight, so that dividing by a step gives the number of the step within the day.
int MinuteOf(const KBar& bar)
{
    return Hms(bar.Time) / 60;
}

const char* GetFirstPattern(int frequency)
{
    if (!CFrequencyUtility::IsDayOrLonger(frequency))
        return "%m/%d %H:%M";
    if (CFrequencyUtility::IsDAdjustD(frequency) || CFrequencyUtility::IsWAdjustW(frequency))
        return "%Y/%m/%d";
    return CFrequencyUtility::IsYear(frequency) ? "%Y" : "%Y/%m";
}

// The minutes between two labels within a day: the longest step that gives at least ENOUGH labels; 0: no labels.
int ChooseClockStep(std::span<const KBar> bars, int frequency)
{
    constexpr int ENOUGH = 3;
    if (CFrequencyUtility::IsDayOrLonger(frequency) || CFrequencyUtility::GetMinutes(frequency) >= HOUR)
        return 0;
    // Counts the bars at which a new step begins and stops at ENOUGH. Five-minute bars from 10:00
    // to 11:30 cross one full hour, which is too few, but three half hours (10:30, 11:00, 11:30),
    // so the step is 30. If no step gives enough, 1 is returned.
    for (const int step : {HOUR, 30, 15, 5}) {
        int turns = 0;
        for (size_t bar = 1; bar < bars.size() && turns < ENOUGH; ++bar)
            turns += MinuteOf(bars[bar]) / step != MinuteOf(bars[bar - 1]) / step;
        if (turns == ENOUGH)
            return step;
    }
    return 1;
}

// Tests the longest period first, so a bar that begins both a year and a month is labelled for the
// year. The bar number in the result is 0; FindTurns fills it in.
std::optional<Turn> FindTurn(const KBar& before, const KBar& bar, int frequency, int clockStep)
{
    const bool isNewYear = YearOf(bar.ShownDate) != YearOf(before.ShownDate);
    const bool isNewMonth = MonthOf(bar.ShownDate) != MonthOf(before.ShownDate);
    const auto when = [](bool turns, Rank rank, const char* pattern) {
        return turns ? std::optional(Turn{0, rank, pattern}) : std::nullopt;
    };

    if (CFrequencyUtility::IsWAdjustW(frequency)) {
        // Weekly charts name months 3, 6 and 9 only.
        const bool isMarked = MonthOf(bar.ShownDate) % 3 == 0 && MonthOf(bar.ShownDate) != 12;
        return isNewYear ? Turn{0, LARGE, "%Y"} : when(isNewMonth && isMarked, SMALL, "%m");
    }
    if (CFrequencyUtility::IsDayOrLonger(frequency) && !CFrequencyUtility::IsDAdjustD(frequency))
        return when(isNewYear, SMALL, "%Y");
    if (isNewYear)
        return Turn{0, LARGE, "%Y/%m"};
    if (CFrequencyUtility::IsDAdjustD(frequency))
        return when(isNewMonth, SMALL, "%m");
    // A new day ranks above the clock labels. Without those, days are the smallest unit shown and
    // stay SMALL, so that a new year can outrank them.
    if (bar.ShownDate != before.ShownDate)
        return Turn{0, clockStep > 0 ? LARGE : SMALL, "%m/%d"};
    return when(clockStep > 0 && MinuteOf(bar) / clockStep != MinuteOf(before) / clockStep, SMALL,
                clockStep == HOUR ? "%H" : "%H:%M");
}

std::vector<Turn> FindTurns(std::span<const KBar> bars, int frequency)
{
    const int clockStep = ChooseClockStep(bars, frequency);
    std::vector turns{Turn{0, FIRST, GetFirstPattern(frequency)}};
    for (int bar = 1; bar < std::ssize(bars); ++bar)
        if (const auto turn = FindTurn(bars[bar - 1], bars[bar], frequency, clockStep))
            turns.push_back({bar, turn->rank, turn->pattern});
    return turns;
}

}  // namespace

std::vector<TimeLabel> CalcTimeAxisLabels(std::span<const KBar> bars, int frequency, const CRect& plot, int places,
                                          const CFont& font)
{
    if (bars.empty())
        return {};
    std::vector<Turn> turns = FindTurns(bars, frequency);
    // The sort has to be stable: turns of equal rank stay in order of time, so the earlier of two
    // that collide is placed first and wins.
    std::ranges::stable_sort(turns, std::greater(), &Turn::rank);

    const int gap = font.GetTextWidth("9");
    std::vector<TimeLabel> labels;
    for (const Turn& turn : turns) {
        const CString text = CTime(bars[turn.bar].ShownDate, bars[turn.bar].Time).Format(turn.pattern);
        const int x = BarToX(plot, turn.bar, 0, places - 1), width = font.GetTextWidth(text);
        // Centres the label on its bar, then pushes it into the plot. In a plot from 0 to 400, a
        // label of 40 at x 395 would begin at 375 and is moved to 360.
        const int left = std::max(std::min(x - width / 2, plot.right - width), plot.left);
        const auto isInTheWay = [&](const TimeLabel& other) {
            return left < other.right + gap && other.left < left + width + gap;
        };
        // A label wider than the plot is dropped; the shift above could not make it fit. The first
        // label is not bold, since its rank is FIRST and not LARGE.
        if (width <= plot.Width() && std::ranges::none_of(labels, isInTheWay))
            labels.push_back({x, left, left + width, text, turn.rank == LARGE});
    }
    std::ranges::sort(labels, {}, &TimeLabel::x);
    return labels;
}
