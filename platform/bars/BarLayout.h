// Computes where controls and bars stand in a row, from their lengths alone: no windows.
#pragma once

#include <vector>

// BarSlot: the place of one control on a bar. Lengths are pixels along the bar.
struct BarSlot {
    int length = 0;
    bool beginsGroup = false;
    bool atFarEnd = false;

    int start = -1;  // set by ArrangeSlots; -1: the control does not fit
};

constexpr int barGroupGap = 12;
constexpr int barControlGap = 2;
constexpr int barOverflowLength = 16;

// The length that all slots need.
int NeededLength(const std::vector<BarSlot>& slots);

// Places the slots one after the other within `length`. If not all fit, the last ones are left out, but never those at
// the far end. The result is then the start of the overflow button; else it is -1.
int ArrangeSlots(std::vector<BarSlot>& slots, int length);

// Returns the length that each bar of a row gets: the wanted one while there is room. When there is too little, the
// last bars shrink first, down to `least`.
std::vector<int> ShareRow(std::vector<int> wanted, int length, int least);
