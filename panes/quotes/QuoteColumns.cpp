/*
 * Works out which field each column shows and how wide it is, without touching a window. Widths
 * come from two sources: those set or held, kept by main field, and those the contents need, kept
 * by position. FitWidths combines them with the scroll position, which it also corrects, so
 * GetFirstScrolled should be read after it. SetColumnSet comes first, as it gives the needed
 * widths their size.
 */
#include "panes/quotes/QuoteColumns.h"

#include "ui/grid/QuoteCell.h"

#include <numeric>

namespace {

constexpr int MOST_FIXED_COLUMNS = 2;
constexpr int LARGEST_WIDTH = 2000;

}  // namespace

void CQuoteColumns::SetColumnSet(const CVELTitle& set)
{
    m_set = set;
    m_level = 0;
    ForgetNeededWidths();
}

CVELTitle CQuoteColumns::WithColumnMoved(int from, int to) const
{
    std::vector<VELTitleField> columns = m_set.GetColumns();
    const VELTitleField moved = columns.at(from);
    columns.erase(columns.begin() + from);
    // `to` is the place in the finished order: moving column 0 of A, B, C to 2 leaves B, C and
    // then gives B, C, A. Larger values also put it last.
    columns.insert(columns.begin() + std::clamp(to, 0, GetCount() - 1), moved);
    CVELTitle set = m_set;
    set.SetColumns(std::move(columns));
    return set;
}

void CQuoteColumns::ShowNextLevel()
{
    m_level = m_level + 1 < m_set.GetLevelCount() ? m_level + 1 : 0;
}

bool CQuoteColumns::HasLevels(int column) const
{
    return std::ranges::count_if(m_set.GetColumns().at(column), [](int field) { return field > 0; }) > 1;
}

std::vector<int> CQuoteColumns::GetFields() const
{
    std::vector<int> fields;
    for (int column = 0; column < GetCount(); ++column)
        fields.push_back(GetField(column));
    return fields;
}

int CQuoteColumns::FindColumn(int mainField) const
{
    for (int column = 0; column < GetCount(); ++column) {
        if (GetMainField(column) == mainField)
            return column;
    }
    return NONE;
}

void CQuoteColumns::LoadOwnWidths(const std::vector<int>& stored)
{
    m_ownWidths.clear();
    // A field without a width at the end of the list is ignored.
    for (std::size_t at = 0; at + 1 < stored.size(); at += 2) {
        // Zero is dropped because GetStoredWidth returns it for "no width". Testing both bounds
        // also copes with INT_MIN, whose absolute value does not fit in an int.
        if (const int width = stored[at + 1]; width != 0 && width >= -LARGEST_WIDTH && width <= LARGEST_WIDTH)
            m_ownWidths[stored[at]] = width;
    }
}

std::vector<int> CQuoteColumns::SaveOwnWidths() const
{
    std::vector<int> stored;
    for (const auto& [field, width] : m_ownWidths)
        stored.insert(stored.end(), {field, width});
    return stored;
}

void CQuoteColumns::NoteNeededWidth(int column, int width)
{
    m_neededWidths.at(column) = std::max(m_neededWidths.at(column), width);
}

int CQuoteColumns::GetFixedCount() const
{
    int count = 0;
    // Stops at the first column that is no text, so a figure moved to the front leaves no column
    // fixed.
    while (count < MOST_FIXED_COLUMNS && IsTextField(GetMainField(count)))
        ++count;
    return count;
}

std::vector<int> CQuoteColumns::FitWidths(int room)
{
    std::vector<int> widths;
    for (int column = 0; column < GetCount(); ++column)
        widths.push_back(HasOwnWidth(column) ? GetStoredWidth(column) : m_neededWidths[column]);

    const int fixedCount = GetFixedCount();
    const int scrollRoom = room - std::reduce(widths.begin(), widths.begin() + fixedCount);
    m_scrolledOut = std::min(m_scrolledOut, std::max(GetCount() - fixedCount - 1, 0));
    // Scrolls back while the column before the first scrolled one would fit together with all
    // those behind it.
    while (m_scrolledOut > 0 && std::reduce(widths.begin() + GetFirstScrolled() - 1, widths.end()) <= scrollRoom)
        --m_scrolledOut;

    std::vector<int> stretching;
    for (int column = 0; column < GetCount(); ++column) {
        if (column >= fixedCount && column < GetFirstScrolled())
            continue;
        if (widths[column] > room) {
            // The first column behind the fixed ones is shown even if it does not fit: else there would be no figures
            // at all.
            room = column <= GetFirstScrolled() ? 0 : room;
            break;
        }
        room -= widths[column];
        if (!HasOwnWidth(column))
            stretching.push_back(column);
    }
    // Held columns grow first, as far as the room goes, and then leave the list, so that they get
    // no share of the rest.
    std::erase_if(stretching, [&](int column) {
        const int growth = std::clamp(GetHeldWidth(column) - widths[column], 0, std::max(room, 0));
        widths[column] += growth;
        room -= growth;
        return GetHeldWidth(column) > 0;
    });
    // Dividing anew each time spends the remainder, too: 42 pixels for four columns go out from
    // the right as 10, 10, 11 and 11.
    for (int left = static_cast<int>(stretching.size()); left > 0; --left) {
        const int share = room / left;
        widths[stretching[left - 1]] += share;
        room -= share;
    }
    return widths;
}
