/*
 * Turns bars into point-and-figure columns. ReadBar converts a bar to whole boxes, AddBars gathers
 * bars until StartWithBar or StartWithTick can make the first column, and from then on AddBar
 * extends the last column or starts the opposite one. Since each column depends on the one before,
 * a live change drops the last columns it can touch and replays the bars from there through the
 * same AddBars.
 */
#include "charts/kline/model/OXChartData.h"

#include "charts/kline/bars/KBarSeries.h"
#include "charts/kline/model/Tail.h"
#include "modules/utility/Frequency.h"

namespace {

void Widen(OXColumn& column, const OXColumn& bar)
{
    column.high = std::max(column.high, bar.high);
    column.low = std::min(column.low, bar.low);
}

}  // namespace

OXPrice COXChartData::NormalizePrice(int price, int decimals)
{
    OXPrice normal = price;
    for (; decimals < OX_DECIMALS; ++decimals)
        normal *= 10;
    // Surplus decimals are cut off, not rounded: 1234567 with 6 decimals becomes 12345.
    for (; decimals > OX_DECIMALS; --decimals)
        normal /= 10;
    return normal;
}

COXChartData::Rule COXChartData::CalcRule(const std::array<int, 3>& params, int reference, int decimals)
{
    constexpr double WHOLE = 10000;  // 100 % in the unit of the settings: hundredths of a percent

    const auto [isShare, value, reversal] = params;
    // For a reference of 10000 with 2 decimals, which is 1000000 here, a value of 50 (half a
    // percent) gives a box of 5000.
    const auto share = static_cast<OXPrice>(static_cast<double>(NormalizePrice(reference, decimals)) * value / WHOLE);
    // Both lower limits of 1 matter: ReadBar and AddBar divide by the box size, and a reversal of
    // 0 would let a bar turn the column without moving back a box.
    return {std::max<OXPrice>(isShare ? share : value, 1), std::max(reversal, 1), decimals};
}

void COXChartData::Load(const CKBarSeries& bars, Rule rule)
{
    m_rule = rule;
    m_columns.clear();
    AddBars(bars, 0);
}

// Keeps the columns before the one that `firstChanged` may continue. Makes that column and all later ones anew.
std::optional<int> COXChartData::RefreshLive(const CKBarSeries& bars, int firstChanged)
{
    // Counts the columns that start before the changed bar. The last of these is remade too,
    // because the changed bar may have extended it. The first column can only be remade from bar
    // 0, as it sums up all bars gathered before it.
    const auto begun = std::ranges::lower_bound(m_columns, firstChanged, {}, &OXColumn::startBar) - m_columns.begin();
    const auto kept = std::max<std::ptrdiff_t>(begun - 1, 0);
    const int first = kept > 0 ? m_columns[kept].startBar : 0;
    return RemakeTail(m_columns, kept, [&] { AddBars(bars, first); });
}

std::optional<OXColumn> COXChartData::GetReferencePoint(const CKBarSeries& bars) const
{
    std::optional<OXColumn> point;
    for (int bar = 0; !point && bar < bars.GetCount(); ++bar)
        point = ReadBar(bars, bar);
    // Here the bottom is rounded down, unlike in ReadBar, so that a bar within a single box still
    // has a box to show.
    if (point)
        point->bottom = point->low / m_rule.boxSize * m_rule.boxSize;
    return point;
}

std::optional<OXColumn> COXChartData::ReadBar(const CKBarSeries& bars, int bar) const
{
    const VELHistData& record = bars[bar];
    const bool isTick = bars.GetFrequency() == FREQ_TICK;
    const OXPrice box = m_rule.boxSize, close = NormalizePrice(record.close, m_rule.decimals);
    const OXPrice high = isTick ? close : NormalizePrice(record.high, m_rule.decimals);
    const OXPrice low = isTick ? close : NormalizePrice(record.low, m_rule.decimals);
    if (high <= 0 || low <= 0)
        return std::nullopt;
    // Only boxes that the bar covers fully count: the low is rounded up and the high down. With
    // boxes of 10, prices from 101 to 109 give bottom 110 and top 100, so top can lie below
    // bottom.
    return OXColumn{false, record.date, 0, bar, (low + box - 1) / box * box, high / box * box, close, high, low, close};
}

void COXChartData::AddBars(const CKBarSeries& bars, int first)
{
    std::optional<OXColumn> gathered;  // all bars before the first column, as one range
    for (int index = first; index < bars.GetCount(); ++index) {
        const std::optional<OXColumn> bar = ReadBar(bars, index);
        if (!bar)
            continue;
        if (!m_columns.empty()) {
            AddBar(*bar);
            continue;
        }
        if (!gathered)
            gathered = bar;
        if (bars.GetFrequency() == FREQ_TICK) {
            StartWithTick(*gathered, *bar);
            continue;
        }
        StartWithBar(*gathered, *bar);
        if (!m_columns.empty()) {
            // ReadBar has already accepted this bar when gathering began, so the result holds a
            // value.
            const OXColumn firstBar = *ReadBar(bars, gathered->startBar);
            m_columns[0].open = m_columns[0].isRising ? firstBar.high : firstBar.low;
        }
    }
}

// Starts the first column once the gathered range spans the reversal number of boxes. The close
// against the middle of the range gives the direction: with a range of 100 to 140, a close of 119
// makes a falling column.
void COXChartData::StartWithBar(OXColumn& gathered, const OXColumn& bar)
{
    Widen(gathered, bar);
    gathered.top = std::max(gathered.top, bar.top);
    gathered.bottom = std::min(gathered.bottom, bar.bottom);
    if ((gathered.top - gathered.bottom) / m_rule.boxSize < m_rule.reversal)
        return;
    gathered.isRising = bar.close >= (gathered.top + gathered.bottom) / 2;
    gathered.close = gathered.isRising ? gathered.high : gathered.low;
    m_columns.push_back(gathered);
}

void COXChartData::StartWithTick(OXColumn& gathered, const OXColumn& tick)
{
    Widen(gathered, tick);
    // The bottom stays that of the first tick until a column starts; Widen changes only high and
    // low. One box of movement is enough here, whatever the reversal.
    const OXPrice reference = gathered.bottom;
    if (tick.bottom == reference)
        return;
    gathered.isRising = tick.bottom > reference;
    gathered.top = gathered.isRising ? tick.top : reference;
    gathered.bottom = gathered.isRising ? reference : tick.bottom;
    gathered.close = tick.close;
    m_columns.push_back(gathered);
}

void COXChartData::AddBar(const OXColumn& bar)
{
    OXColumn& last = m_columns.back();
    // Going on is tested first, so a wide bar that could also turn the column extends it. The edge
    // can only move outward.
    const bool goesOn = last.isRising ? bar.top >= last.top : bar.bottom <= last.bottom;
    const OXPrice against = last.isRising ? last.top - bar.bottom : bar.top - last.bottom;
    if (goesOn || against / m_rule.boxSize < m_rule.reversal) {
        if (goesOn)
            (last.isRising ? last.top : last.bottom) = last.isRising ? bar.top : bar.bottom;
        last.close = last.isRising ? bar.high : bar.low;
        return Widen(last, bar);
    }

    OXColumn next = bar;
    next.isRising = !last.isRising;
    next.sequence = bar.date == last.date ? last.sequence + 1 : 0;
    next.open = next.close = next.isRising ? bar.high : bar.low;
    // The new column starts one box inside the old one: after a rise to 140 with boxes of 10, the
    // falling column has its top at 130.
    if (next.isRising)
        next.bottom = last.bottom + m_rule.boxSize;
    else
        next.top = last.top - m_rule.boxSize;
    m_columns.push_back(next);
}
