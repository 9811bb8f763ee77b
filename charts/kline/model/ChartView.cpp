/*
 * Keeps the range of slots that a chart shows while its width, margin and bar count change. The
 * setters recount the slots through CountSlots when they have to, and CountSlots and ScrollBy hand
 * the wanted last slot to SetLast, which clamps it. Only that last slot is stored; the first one
 * is derived from it.
 */
#include "charts/kline/model/ChartView.h"

#include <utility>

void CChartView::SetRoom(ChartRoom room)
{
    room.fitting = std::max(room.fitting, 1);
    if (std::exchange(m_room, room) != room)
        CountSlots();
}

void CChartView::SetMargin(int slots)
{
    if (std::exchange(m_margin, slots) != slots)
        CountSlots();
}

void CChartView::SetBarCount(int count, Growth growth)
{
    const bool follows = ShowsNewestBar();
    const int added = count - std::exchange(m_bars, count);
    // m_last and m_slots grow by the same amount, so CountSlots still recognizes a view that was
    // at the end.
    if (growth == Growth::Scrolls && follows)
        m_last += added;
    if (growth == Growth::Scrolls)
        m_slots += added;
    if (growth == Growth::Scrolls || added < 0 || m_bars + GetMargin() > m_slots)
        CountSlots();
    if (follows && !ShowsNewestBar())
        SetLast(m_slots - 1);
}

bool CChartView::ScrollBy(int slots)
{
    const int firstBefore = GetFirst();
    SetLast(std::int64_t{m_last} + slots);
    return GetFirst() != firstBefore;
}

TAWindow CChartView::GetWindow(int lookBack, int lookAhead) const
{
    TAWindow window{.view = GetVisibleCount()};
    window.shown = std::clamp(m_bars - GetFirst(), 0, window.view);
    window.before = std::min(std::max(lookBack, 1), GetFirst());
    window.future = std::min(GetMargin(), window.view - window.shown);
    window.after = std::clamp(m_bars - GetFirst() - window.shown, 0, lookAhead);
    return window;
}

void CChartView::CountSlots()
{
    const bool wasAtEnd = m_last >= m_slots - 1;
    m_slots = m_bars > 0 ? m_bars + GetMargin() + GetNullSize() : 0;
    SetLast(wasAtEnd ? m_slots - 1 : m_last);
}

void CChartView::SetLast(std::int64_t last)
{
    // Without slots both limits are -1, and so is m_last.
    m_last = static_cast<int>(std::clamp<std::int64_t>(last, std::min(GetVisibleCount(), m_slots) - 1, m_slots - 1));
}
