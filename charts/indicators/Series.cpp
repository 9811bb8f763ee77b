/*
 * Copies the chart's bars into the columns that a formula reads and keeps a stamp of date and time
 * for each. Prepare checks the stamps, cuts the columns back to `from`, appends the newer bars and
 * empties the lines from there on, ready for the formula to write them. An empty stamp marks a bar
 * without data.
 */
#include "charts/indicators/Series.h"

#include <algorithm>

namespace {

enum Column { OPEN, HIGH, LOW, CLOSE, VOLUME };

bool HasPrices(const KBar& bar)
{
    return bar.Date > 0 && std::min({bar.Open, bar.High, bar.Low, bar.Close}) != TA_EMPTY;
}

}  // namespace

void CTASeries::Clear()
{
    m_stamps.clear();
    for (std::vector<double>& column : m_columns)
        column.clear();
    m_lines.EmptyFrom(0, 0);
}

bool CTASeries::Prepare(const TABars& bars, int from, int barCount)
{
    if (from < 0 || from > barCount || barCount > std::ssize(bars) || (from > 0 && !ContinuesAt(bars, from, barCount)))
        return false;

    m_stamps.resize(from);
    // Records fill only four columns; without the limit, resizing would fill the fifth with zeros.
    for (std::vector<double>& column : m_columns)
        column.resize(std::min<std::size_t>(from, column.size()));
    for (int bar = from; bar < barCount; ++bar)
        m_input == Input::Prices ? AppendPrices(bars, bar) : AppendRecord(bars[bar]);
    m_lines.EmptyFrom(from, static_cast<int>(bars.size()));
    return true;
}

bool CTASeries::ContinuesAt(const TABars& bars, int from, int barCount) const
{
    if (from > GetBarCount() || barCount < GetBarCount())
        return false;
    // Compares the last kept bar and all bars about to be replaced: with 100 stored and `from` 99,
    // these are bars 98 and 99. A bar stored without data matches anything, as its data may arrive
    // later.
    for (int bar = from - 1; bar < GetBarCount(); ++bar)
        if (m_stamps[bar].date != 0 && m_stamps[bar] != Stamp{bars[bar].Date, bars[bar].Time})
            return false;
    return true;
}

// Formulas know no gaps: a bar without prices repeats the nearest close and has no volume.
void CTASeries::AppendPrices(const TABars& bars, int index)
{
    const KBar& bar = bars[index];
    std::array<double, 5> values{1.0 * bar.Open, 1.0 * bar.High, 1.0 * bar.Low, 1.0 * bar.Close,
                                 std::max(bar.Volume, 0.0)};
    if (!HasPrices(bar)) {
        const auto firstClose = [&] {
            const auto first = std::ranges::find_if(bars, HasPrices);
            return first != bars.end() ? first->Close : 0;
        };
        // The last stored close may itself be a repeated one, so a gap of any length carries it
        // on. Only bar 0 looks ahead, and it takes 0 if no bar has prices.
        values.fill(index > 0 ? m_columns[CLOSE].back() : firstClose());
        values[VOLUME] = 0;
    }
    m_stamps.push_back(HasPrices(bar) ? Stamp{bar.Date, bar.Time} : Stamp{});
    for (int column = OPEN; column <= VOLUME; ++column)
        m_columns[column].push_back(values[column]);
}

void CTASeries::AppendRecord(const KBar& bar)
{
    m_stamps.push_back(bar.Date > 0 ? Stamp{bar.Date, bar.Time} : Stamp{});
    // Unlike prices, gaps in records stay empty and are not filled from a neighbour.
    for (int column = 0; double value : bar.Extra)
        m_columns[column++].push_back(bar.Date > 0 ? value : TA_EMPTY);
}

TAColumns CTASeries::GetColumns() const
{
    const auto& c = m_columns;
    if (m_input == Input::Records)
        return {{}, {}, {}, {}, {}, {c[0], c[1], c[2], c[3]}};
    return {c[OPEN], c[HIGH], c[LOW], c[CLOSE], c[VOLUME], {}};
}

bool CTASeries::HasDataInRange(int first, int last) const
{
    for (int bar = std::max(first, 0); bar <= std::min(last, GetBarCount() - 1); ++bar)
        if (m_stamps[bar].date > 0)
            return true;
    return false;
}
