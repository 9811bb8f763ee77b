#pragma once

#include "platform/core/Geometry.h"

#include <optional>
#include <vector>

enum class SplitKind { TwoRows, TwoColumns, ThreeRows, ThreeColumns };

// The side whose panes take over the place of a pane that goes.
enum class MergeSide { Left, Right, Below, Above };

// The gap between panes that can only move as a whole.
struct SplitBar {
    bool isUpright = false;
    CRect rect;
    std::vector<int> before;  // the panes to its left, or above it
    std::vector<int> after;

    int GetPosition() const { return isUpright ? rect.left : rect.top; }
};

// A rectangle divided into panes, with a bar between neighbours and a border around all.
class CArea {
public:
    static constexpr int MAX_PANES = 32;
    static constexpr int BAR_WIDTH = 2;
    static constexpr int MAX_EXTENT = 1'000'000;

    CArea() = default;
    CArea(CSize size, std::vector<CRect> panes);

    void SetBorder(int width) { m_border = width; }
    void SetMinSize(int extent) { m_minSize = extent; }  // splitting and dragging leave no pane smaller
    int GetMinSize() const { return m_minSize; }
    int GetBorder() const { return m_border; }

    void SetSize(int cx, int cy);  // makes it a single pane of that size
    CSize GetSize() const { return m_size; }
    int GetPaneCount() const { return static_cast<int>(m_panes.size()); }
    const CRect& GetPaneRect(int pane) const { return m_panes[pane]; }
    const std::vector<CRect>& GetPaneRects() const { return m_panes; }

    // True: there are panes, none is empty, and all lie inside and do not overlap.
    bool IsValid() const;
    // Every bar keeps its proportion. In a very small size, panes become empty.
    CArea Scaled(CSize size) const;

    // The pane keeps the first part; the others are appended.
    bool CanSplit(int pane, SplitKind kind) const;
    bool Split(int pane, SplitKind kind);
    static int GetPartCount(SplitKind kind);

    // Possible when the neighbours on that side together span exactly the pane's edge.
    bool CanMerge(int pane, MergeSide side) const { return !FindHeirs(pane, side).empty(); }
    bool Merge(int pane, MergeSide side);

    std::optional<SplitBar> FindBar(CPoint point, int tolerance = 0) const;
    void MoveBar(const SplitBar& bar, int position);  // stops where the bar's panes allow no more

    // Puts the panes into reading order. Answers the old place for each new one.
    std::vector<int> Sort();

    bool operator==(const CArea&) const = default;

private:
    std::vector<int> FindHeirs(int pane, MergeSide side) const;
    SplitBar GrowBar(int paneBefore, bool isUpright) const;

    CSize m_size;
    std::vector<CRect> m_panes;
    int m_border = 1;
    int m_minSize = 1;
};
