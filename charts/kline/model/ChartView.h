#pragma once

#include "charts/indicators/Bars.h"

// How many places for bars a chart has from left to right.
struct ChartRoom {
    int fitting = 1;   // how many bars of the chosen width fit; a short history has fewer, wider ones
    int nullSize = 0;  // how many places stay empty after the last bar

    bool operator==(const ChartRoom&) const = default;
};

// Which slots of a chart are in view. Slot 0 holds the oldest bar of the whole history. After the newest bar come slots
// for indicator lines that run ahead of the bars, and then empty slots.
class CChartView {
public:
    enum class Growth { Scrolls, FillsEmptySlots };

    // SetRoom, SetMargin and SetBarCount keep the last slot in view; a view at the end stays at the end.
    void SetRoom(ChartRoom room);
    void SetMargin(int slots);
    void SetBarCount(int count, Growth growth = Growth::Scrolls);

    // Scrolls by a number of slots. False: the view did not move.
    bool ScrollBy(int slots);
    bool ScrollTo(int first) { return ScrollBy(first - GetFirst()); }

    int GetSlotCount() const { return m_slots; }
    int GetVisibleCount() const { return std::clamp(m_slots, 1, m_room.fitting); }
    int GetFirst() const { return std::max(m_last - GetVisibleCount() + 1, 0); }
    int GetLast() const { return GetFirst() + GetVisibleCount() - 1; }
    bool ShowsNewestBar() const { return GetLast() >= m_bars - 1; }

    // The bars in view with those that the indicators read before and after them.
    TAWindow GetWindow(int lookBack, int lookAhead) const;

private:
    int GetNullSize() const { return std::clamp(m_room.nullSize, 0, m_room.fitting - 1); }
    int GetMargin() const { return std::min(m_margin, m_room.fitting - GetNullSize() - 1); }
    void CountSlots();
    void SetLast(std::int64_t last);

    ChartRoom m_room;
    int m_bars = 0;
    int m_margin = 0;
    int m_slots = 0;
    int m_last = -1;
};
