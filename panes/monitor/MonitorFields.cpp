/*
 * Translates the column numbers of the settings into fields of the grids, and sets up a grid from
 * them. The tables are indexed by column number, so their order has to follow the enum in
 * MonitorColumn. Widths are spread separately, once the room is known.
 */
#include "panes/monitor/MonitorFields.h"

#include "panes/monitor/DUZModeData.h"
#include "platform/resources/Resources.h"
#include "ui/grid/QuoteDraw.h"

#include <numeric>

namespace {

// Indexed by m_nameKind, which the settings limit to 0 to 4.
constexpr int nameFields[] = {Field::Name, Field::ShortName, Field::FullName, Field::EnglishShortName,
                              Field::EnglishFullName};

// The fields of the columns: quoteFields for MonitorColumn::ID (0) and above, alertFields for AlertName (-1) and below.
constexpr int quoteFields[] = {Field::ID,     Field::Name,          Field::Time,        Field::Last,
                               Field::Change, Field::ChangePercent, Field::Volume,      Field::TotalVolume,
                               Field::Bid,    Field::Ask,           MonitorField::Note, MonitorField::Market};
constexpr int alertFields[] = {MonitorField::AlertName, MonitorField::TriggerCount, MonitorField::Direction,
                               MonitorField::BarVolume, MonitorField::BarChange,    MonitorField::BarChangePercent,
                               MonitorField::Message,   MonitorField::Source,       MonitorField::DataTime};

int FieldOf(int column, int nameKind)
{
    // For example, column -3 takes alertFields[3 - 1], the direction. Only the name depends on
    // nameKind.
    if (column == MonitorColumn::Name)
        return nameFields[nameKind];
    return column >= 0 ? quoteFields[column] : alertFields[-column - 1];
}

}  // namespace

int GetSortField(int column, int nameKind)
{
    // Note and Market use fields of the monitor's own in the grid, so the stored sort number is
    // given here explicitly.
    constexpr int NOTE = 150;
    switch (column) {
    case MonitorColumn::Note: return NOTE;
    case MonitorColumn::Market: return Field::Exchange;
    default: return column < 0 ? column : FieldOf(column, nameKind);
    }
}

void ShowMonitorColumns(CQuoteDraw& grid, const DUZModeData& settings, const std::vector<int>& columns)
{
    std::vector<int> fields;
    for (const int column : columns)
        fields.push_back(FieldOf(column, settings.m_nameKind));
    grid.SetLook(settings.m_font,
                 {.showsTriangles = settings.m_showUpDownSymbol, .showsStateMarks = false, .showsSymbolCode = false});
    grid.ShowHeader(settings.m_showHeader);
    // The two switches add up to 0, 1 or 2, which fits because GetColumns puts code and name
    // first.
    grid.SetFixedColumnCount(settings.m_showId + settings.m_showName);
    grid.SetFields(fields);
    for (int place = 0; place < std::ssize(columns); ++place)
        grid.SetColumnTitle(place, LoadString(MonitorColumn::GetTitleID(columns[place], settings.m_nameKind)));
}

std::vector<int> SpreadWidths(std::vector<int> widths, int room)
{
    const int spare = room - std::accumulate(widths.begin(), widths.end(), 0);
    const int count = static_cast<int>(widths.size() - std::ranges::count(widths, 0));
    for (int place = 0; int& width : widths) {
        if (spare > 0 && width > 0) {
            // Differences of rounded shares add up to exactly the spare room. Widths 50, 0, 40, 30
            // in a room of 130 leave 10 for three columns, which get 3, 3 and 4. If nothing is
            // spare, the widths stay. A count of 0 is no problem, since no width is then above 0.
            width += spare * (place + 1) / count - spare * place / count;
            ++place;
        }
    }
    return widths;
}
