/*
 * Keeps a rectangle divided into panes whose neighbours are exactly BAR_WIDTH apart. Bars are not
 * stored but found from matching pane edges, so an edge that is off by one pixel would lose its
 * bar. Panes are known by their index: Split appends, Merge closes the gap and Sort reorders, and
 * a caller with a parallel list must follow each of these changes. Axis lets one piece of code
 * serve both directions.
 */
#include "ui/split/Area.h"

#include <numeric>

namespace {

// Lets the same code handle both directions: `low` is left or top, `high` right or bottom.
struct Axis {
    int CRect::*low;
    int CRect::*high;

    int LengthOf(const CRect& rect) const { return rect.*high - rect.*low; }
    bool Overlap(const CRect& a, const CRect& b) const { return a.*low < b.*high && b.*low < a.*high; }
};

constexpr Axis AxisOf(bool isAcross)
{
    return isAcross ? Axis{&CRect::left, &CRect::right} : Axis{&CRect::top, &CRect::bottom};
}

Axis AxisOf(SplitKind kind)
{
    return AxisOf(kind == SplitKind::TwoColumns || kind == SplitKind::ThreeColumns);
}

bool IsAcross(MergeSide side)
{
    return side == MergeSide::Left || side == MergeSide::Right;
}

bool IsBefore(MergeSide side)
{
    return side == MergeSide::Left || side == MergeSide::Above;
}

}  // namespace

CArea::CArea(CSize size, std::vector<CRect> panes)
    : m_size(size)
    , m_panes(std::move(panes))
{
}

void CArea::SetSize(int cx, int cy)
{
    m_size = {cx, cy};
    m_panes = {CRect(0, 0, cx, cy).Deflated(m_border, m_border)};
}

bool CArea::IsValid() const
{
    if (m_panes.empty() || GetPaneCount() > MAX_PANES || std::max(m_size.cx, m_size.cy) > MAX_EXTENT)
        return false;
    const CRect whole(0, 0, m_size.cx, m_size.cy);
    return std::ranges::all_of(m_panes, [&](const CRect& pane) {
        // The count includes the pane itself, so 1 means no conflict. An empty pane intersects
        // nothing, not even itself, and fails with 0.
        const auto overlapping =
            std::ranges::count_if(m_panes, [&](const CRect& other) { return other.Intersects(pane); });
        return (pane & whole) == pane && overlapping == 1;
    });
}

CArea CArea::Scaled(CSize size) const
{
    CArea scaled = *this;
    scaled.m_size = size;
    const auto scale = [&](Axis axis, int from, int to) {
        // Scales the middle of the bar, so that the panes on both sides work out the same place.
        // From width 400 to 800, a bar at 199 has its middle at 200, which becomes 400, and the
        // bar starts at 399.
        const auto barAt = [&](int position) {
            const double middle = position + BAR_WIDTH / 2.0;
            return static_cast<int>(std::lround(middle * to / from - BAR_WIDTH / 2.0));
        };
        for (CRect& pane : scaled.m_panes) {
            int& low = pane.*axis.low;
            int& high = pane.*axis.high;
            // A low edge is turned into the start of the bar before it, scaled and turned back.
            // Edges at the border are not scaled, as the border keeps its width in pixels.
            low = low <= m_border ? m_border : barAt(low - BAR_WIDTH) + BAR_WIDTH;
            // `low` already has its new value here. In a tiny size the scaled high edge can fall
            // below it; the pane then becomes empty instead of inverted.
            high = std::max(low, high >= from - m_border ? to - m_border : barAt(high));
        }
    };
    scale(AxisOf(true), m_size.cx, size.cx);
    scale(AxisOf(false), m_size.cy, size.cy);
    return scaled;
}

int CArea::GetPartCount(SplitKind kind)
{
    return kind == SplitKind::ThreeRows || kind == SplitKind::ThreeColumns ? 3 : 2;
}

bool CArea::CanSplit(int pane, SplitKind kind) const
{
    const int parts = GetPartCount(kind);
    return pane >= 0 && pane < GetPaneCount() && GetPaneCount() + parts - 1 <= MAX_PANES
           && AxisOf(kind).LengthOf(m_panes[pane]) >= parts * m_minSize + (parts - 1) * BAR_WIDTH;
}

bool CArea::Split(int pane, SplitKind kind)
{
    if (!CanSplit(pane, kind))
        return false;
    const Axis axis = AxisOf(kind);
    // Cuts off one part per round and goes on with the rest. Rounding up gives spare pixels to the
    // first parts: 198 pixels in three parts become 65, 65 and 64, with two bars of 2.
    for (int parts = GetPartCount(kind); parts > 1; --parts) {
        CRect rest = m_panes[pane];
        const int room = axis.LengthOf(rest) - (parts - 1) * BAR_WIDTH;
        m_panes[pane].*axis.high = rest.*axis.low + (room + parts - 1) / parts;
        rest.*axis.low = m_panes[pane].*axis.high + BAR_WIDTH;
        pane = GetPaneCount();
        m_panes.push_back(rest);
    }
    return true;
}

std::vector<int> CArea::FindHeirs(int pane, MergeSide side) const
{
    if (pane < 0 || pane >= GetPaneCount())
        return {};
    const Axis axis = AxisOf(IsAcross(side)), along = AxisOf(!IsAcross(side));
    const CRect& gone = m_panes[pane];
    std::vector<int> heirs;
    CRect together;
    for (int index = 0; index < GetPaneCount(); ++index) {
        const CRect& other = m_panes[index];
        const int gap = IsBefore(side) ? gone.*axis.low - other.*axis.high : other.*axis.low - gone.*axis.high;
        if (gap == BAR_WIDTH && along.Overlap(gone, other)) {
            heirs.push_back(index);
            together |= other;
        }
    }
    // An heir that sticks out would grow over panes beside the removed one, so the ends must match
    // exactly.
    const bool spansEdge = together.*along.low == gone.*along.low && together.*along.high == gone.*along.high;
    return spansEdge ? heirs : std::vector<int>();
}

bool CArea::Merge(int pane, MergeSide side)
{
    const std::vector<int> heirs = FindHeirs(pane, side);
    if (heirs.empty())
        return false;
    const Axis axis = AxisOf(IsAcross(side));
    const auto edge = IsBefore(side) ? axis.high : axis.low;
    for (const int heir : heirs)
        m_panes[heir].*edge = m_panes[pane].*edge;
    // Erased last, because the heirs' indices count the list with the pane still in it.
    m_panes.erase(m_panes.begin() + pane);
    return true;
}

// Returns the bar at the right edge of `paneBefore` if `isUpright`, otherwise the bar at its lower edge. The bar is as
// long as all panes on both sides of it that must move together.
SplitBar CArea::GrowBar(int paneBefore, bool isUpright) const
{
    const Axis axis = AxisOf(isUpright), along = AxisOf(!isUpright);
    SplitBar bar{isUpright, m_panes[paneBefore], {}, {}};
    bar.rect.*axis.low = bar.rect.*axis.high;
    bar.rect.*axis.high += BAR_WIDTH;
    // Each pass gathers the panes along the bar known so far, whose ends may lengthen it. If the
    // pane at the left is 1..99 and the one at the right 1..199, the second pass also finds a left
    // pane at 101..199. The loop ends when nothing grows.
    for (CRect known; known != bar.rect;) {
        known = bar.rect;
        bar.before.clear();
        bar.after.clear();
        for (int index = 0; index < GetPaneCount(); ++index) {
            const CRect& pane = m_panes[index];
            const bool isBefore = pane.*axis.high == known.*axis.low;
            if (!along.Overlap(pane, known) || (!isBefore && pane.*axis.low != known.*axis.high))
                continue;
            (isBefore ? bar.before : bar.after).push_back(index);
            bar.rect.*along.low = std::min(bar.rect.*along.low, pane.*along.low);
            bar.rect.*along.high = std::max(bar.rect.*along.high, pane.*along.high);
        }
    }
    return bar;
}

std::optional<SplitBar> CArea::FindBar(CPoint point, int tolerance) const
{
    for (int pane = 0; pane < GetPaneCount(); ++pane) {
        for (const bool isUpright : {true, false}) {
            const SplitBar bar = GrowBar(pane, isUpright);
            const CRect grip = isUpright ? bar.rect.Inflated(tolerance, 0) : bar.rect.Inflated(0, tolerance);
            // An empty `after` means that this is an outer edge, not a bar.
            if (!bar.after.empty() && grip.PtInRect(point))
                return bar;
        }
    }
    return std::nullopt;
}

void CArea::MoveBar(const SplitBar& bar, int position)
{
    const Axis axis = AxisOf(bar.isUpright);
    // The tightest pane on each side sets the range. With a high edge of 199 and a minimum of 1,
    // the bar can start at 196 at most, which leaves 198..199.
    int first = 0, last = MAX_EXTENT;
    for (const int pane : bar.before)
        first = std::max(first, m_panes[pane].*axis.low + m_minSize);
    for (const int pane : bar.after)
        last = std::min(last, m_panes[pane].*axis.high - m_minSize - BAR_WIDTH);
    // No position suits all panes, and std::clamp needs first <= last.
    if (first > last)
        return;
    position = std::clamp(position, first, last);
    for (const int pane : bar.before)
        m_panes[pane].*axis.high = position;
    for (const int pane : bar.after)
        m_panes[pane].*axis.low = position + BAR_WIDTH;
}

std::vector<int> CArea::Sort()
{
    const auto place = [](const CRect& pane) { return std::pair(pane.top, pane.left); };
    std::vector<int> order(m_panes.size());
    std::iota(order.begin(), order.end(), 0);
    // The indices are sorted first, while m_panes still has the old order. The same stable sort on
    // both makes order[i] the old index of the new pane i.
    std::ranges::stable_sort(order, {}, [&](int pane) { return place(m_panes[pane]); });
    std::ranges::stable_sort(m_panes, {}, place);
    return order;
}
