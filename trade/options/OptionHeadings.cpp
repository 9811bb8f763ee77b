/*
 * Builds the column titles and widths for the option grids and the spread grid from the user's
 * settings. Widths come from sample texts measured in the font of the digits, not from current
 * quotes, so they don't change as prices move. A hidden grid yields an empty list.
 */
#include "trade/options/OptionHeadings.h"

#include "trade/options/OptionCells.h"

GridHeadings MakeOptionHeadings(const COptionModeData& settings, const COptionTable& table, OptionSide side)
{
    const CFontRef& digits = settings.GetFont(FontKind::BoldDigits);
    const auto widthOf = [&](int field) {
        return digits.CalcTextSize(GetWidthSample(field)).cx + digits.GetDigitWidth();
    };
    GridHeadings headings;
    if (!settings.Shows(side))
        return headings;
    // Contract rows become columns here, each as wide as the widest field. The put fields serve
    // both sides, and the list must not be empty when there are rows, because ranges::max needs an
    // element.
    if (settings.IsTransposed()) {
        const std::vector<int> fields = settings.GetFields(OptionSide::Put);
        for (int row = 0; row < table.GetRowCount(); ++row)
            headings.columns.push_back(
                {table.GetRow(row).label, std::ranges::max(fields | std::views::transform(widthOf))});
        return headings;
    }
    const std::optional<OptionSortKey> sort = settings.GetSortKey();
    for (const int field : settings.GetFields(side)) {
        // Read before the column is added, the size is this column's index.
        if (sort && sort->side == side && sort->field == field)
            headings.sortColumn = static_cast<int>(headings.columns.size());
        headings.columns.push_back({GetOptionFieldTitle(field), widthOf(field)});
    }
    return headings;
}

std::vector<COptGrid::Heading> MakeSpreadHeadings(const COptionModeData& settings)
{
    std::vector<COptGrid::Heading> headings;
    const int character = 2 * settings.GetFont(FontKind::Text).GetCjkWidth();
    for (int column = 0; settings.ShowsSpreads() && column < SpreadColumn::Count; ++column)
        headings.push_back({GetSpreadColumnTitle(column), GetSpreadColumnCharacters(column) * character});
    return headings;
}
