/*
 * Gives each control on a bar its start, and each bar in a row its length. ArrangeSlots works from
 * both ends: far-end slots first, then the others in the room that is left.
 */
#include "platform/bars/BarLayout.h"

#include <algorithm>
#include <numeric>
#include <ranges>

namespace {

int GapBefore(const BarSlot& slot, int used)
{
    return used == 0 ? 0 : slot.beginsGroup ? barGroupGap : barControlGap;
}

}  // namespace

int NeededLength(const std::vector<BarSlot>& slots)
{
    int used = 0;
    for (const BarSlot& slot : slots)
        used += GapBefore(slot, used) + slot.length;
    return used;
}

int ArrangeSlots(std::vector<BarSlot>& slots, int length)
{
    const bool overflows = NeededLength(slots) > length;
    int end = length;
    for (BarSlot& slot : slots | std::views::reverse) {
        if (slot.atFarEnd) {
            slot.start = end - slot.length;
            end = slot.start - barControlGap;
        }
    }
    if (overflows)
        end -= barOverflowLength;

    int used = 0;
    bool full = false;
    for (BarSlot& slot : slots) {
        if (slot.atFarEnd)
            continue;
        const int start = used + GapBefore(slot, used);
        // Once one slot is left out, so are those after it, even shorter ones.
        full = full || (overflows && start + slot.length > end);
        slot.start = full ? -1 : start;
        used = start + slot.length;
    }
    return full ? std::max(end, 0) : -1;
}

std::vector<int> ShareRow(std::vector<int> wanted, int length, int least)
{
    int excess = std::accumulate(wanted.begin(), wanted.end(), 0) - length;
    for (int& share : wanted | std::views::reverse) {
        // With 200 and 100 wanted, 200 available and 64 as the least, the last is cut by 36 to 64,
        // the first by 64 to 136.
        const int cut = std::clamp(excess, 0, std::max(share - least, 0));
        share -= cut;
        excess -= cut;
    }
    return wanted;
}
