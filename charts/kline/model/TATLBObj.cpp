/*
 * Turns closing prices into lines, oldest bar first: two different closes make the first line,
 * then AddClose compares each further close with the latest lines. No line depends on later bars,
 * so an update can keep the ones that ended before the change.
 */
#include "charts/kline/model/TATLBObj.h"

#include "charts/kline/bars/KBarSeries.h"
#include "charts/kline/model/Tail.h"

#include <span>

void CTATLBObj::BuildLines(const CKBarSeries& bars, int breakCount)
{
    m_breakCount = breakCount;
    m_lines.clear();
    AddBars(bars, 0);
}

std::optional<int> CTATLBObj::UpdateLines(const CKBarSeries& bars, int firstChanged)
{
    const auto kept = std::ranges::lower_bound(m_lines, firstChanged, {}, &TLBLine::endBar) - m_lines.begin();
    // With no line kept, the starting close has to be found again, so the bars are read from 0.
    return RemakeTail(m_lines, kept, [&] { AddBars(bars, kept > 0 ? firstChanged : 0); });
}

void CTATLBObj::AddBars(const CKBarSeries& bars, int first)
{
    std::optional<int> anchor;
    for (int bar = first; m_breakCount > 0 && bar < bars.GetCount(); ++bar) {
        const int close = bars[bar].close;
        if (close <= 0)
            continue;
        if (!m_lines.empty())
            AddClose(close, bar);
        else if (!anchor)
            anchor = bar;
        else if (const int start = bars[*anchor].close; close != start)
            m_lines.push_back({std::max(start, close), std::min(start, close), close > start, *anchor, bar});
    }
}

void CTATLBObj::AddClose(int close, int bar)
{
    const TLBLine last = m_lines.back();
    const bool rises = close > last.top;
    if (!rises && close >= last.bottom)
        return;

    // Going on takes one line, a turn up to m_breakCount. After three rising lines from 100 to
    // 115, each 5 high, a close of 108 adds nothing, while 99 adds a line from 110 down to 99.
    const auto toBreak = std::span(m_lines).last(rises == last.isRising ? 1 : std::min(m_breakCount, GetLineCount()));
    const auto isBroken = [&](const TLBLine& line) { return rises ? close > line.top : close < line.bottom; };
    if (std::ranges::all_of(toBreak, isBroken))
        m_lines.push_back({rises ? close : last.bottom, rises ? last.top : close, rises, toBreak.front().endBar, bar});
}
