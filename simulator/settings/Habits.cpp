#include "simulator/settings/Habits.h"

#include <algorithm>

namespace {

// The names by which a tester calls the habits, in the order of Habit.
// clang-format off
constexpr std::string_view NAMES[] = {
    "no-trades",
    "zero-prices",
    "gives-up",
    "few-items",
    "key-wrong",
    "content-elsewhere",
    "redirected-uploads",
    "weak-tags",
    "other-clock",
    "repeated-cids",
    "late-orders",
    "busy",
    "no-cids",
    "bare-rows",
    "refused-state",
    "blanks",
    "late-acceptance",
    "no-reports",
    "late-lists",
    "late-holdings",
    "no-fill-numbers",
    "no-steps",
    "numbers-anew",
};
// clang-format on
static_assert(std::size(NAMES) == static_cast<int>(Habit::Count));

}  // namespace

bool CHabits::Set(std::string_view name, int value)
{
    const auto found = std::ranges::find(NAMES, name);
    if (found == std::end(NAMES))
        return false;
    m_values[found - std::begin(NAMES)] = value;
    return true;
}

void CHabits::ClearAll()
{
    for (std::atomic<int>& value : m_values)
        value = 0;
}

std::string CHabits::Describe() const
{
    std::string on = "on:", all = "; all:";
    for (std::size_t index = 0; index < std::size(NAMES); ++index) {
        if (const int value = m_values[index]; value != 0)
            on += fmt::format(" {}={}", NAMES[index], value);
        all += fmt::format(" {}", NAMES[index]);
    }
    return on + all;
}
