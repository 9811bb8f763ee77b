// Computes where controls and bars stand in a row, from their lengths alone: no windows.
#pragma once

#include <vector>

// BarSlot: the place of one control on a bar. Lengths are pixels along the bar.
struct BarSlot {
    int length = 0;
    bool beginsGroup = false;
    bool atFarEnd = false;

    int start = -1;  // where the control begins on the bar, as calculated by ArrangeSlots; -1: there is no room for it
};

constexpr int barGroupGap = 12;
constexpr int barControlGap = 2;
constexpr int barOverflowLength = 16;

// The length that all slots need.
int NeededLength(const std::vector<BarSlot>& slots);

// ArrangeSlots places the slots one after the other within `length`, and those with atFarEnd at its end. If there is
// too little room, the last of the other slots are left out. The result is then the position of the overflow button,
// otherwise -1.
int ArrangeSlots(std::vector<BarSlot>& slots, int length);

// ShareRow returns the length that each bar of a row gets: the wanted length if there is room for all bars. Otherwise
// the last bars are shortened first, but not below `least`.
std::vector<int> ShareRow(std::vector<int> wanted, int length, int least);
