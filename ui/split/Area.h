#pragma once

#include "platform/core/Geometry.h"

#include <optional>
#include <vector>

enum class SplitKind { TwoRows, TwoColumns, ThreeRows, ThreeColumns };

// On which side of a removed pane the other panes take over its place.
enum class MergeSide { Left, Right, Below, Above };

// SplitBar: a gap between panes, and all panes beside it, whose edges move with it.
struct SplitBar {
    bool isUpright = false;
    CRect rect;
    std::vector<int> before;  // the panes at its left, or above it
    std::vector<int> after;

    int GetPosition() const { return isUpright ? rect.left : rect.top; }
};

// A rectangle that is divided into panes, with a bar between neighbours and a border around all.
class CArea {
public:
    static constexpr int MAX_PANES = 32;
    static constexpr int BAR_WIDTH = 2;
    static constexpr int MAX_EXTENT = 1'000'000;

    CArea() = default;
    CArea(CSize size, std::vector<CRect> panes);

    void SetBorder(int width) { m_border = width; }
    // The smallest width and height that splitting and dragging leave to a pane.
    void SetMinSize(int extent) { m_minSize = extent; }
    int GetMinSize() const { return m_minSize; }
    int GetBorder() const { return m_border; }

    void SetSize(int cx, int cy);  // replaces all panes by a single one of that size
    CSize GetSize() const { return m_size; }
    int GetPaneCount() const { return static_cast<int>(m_panes.size()); }
    const CRect& GetPaneRect(int pane) const { return m_panes[pane]; }
    const std::vector<CRect>& GetPaneRects() const { return m_panes; }

    // True: there is at least one pane, none is empty, and all lie inside without overlapping.
    bool IsValid() const;
    // Returns this area in another size. All bars keep their relative positions. If the size is very small, panes can
    // become empty.
    CArea Scaled(CSize size) const;

    // Split divides a pane, which keeps the first part. New panes are added at the end of the list.
    bool CanSplit(int pane, SplitKind kind) const;
    bool Split(int pane, SplitKind kind);
    static int GetPartCount(SplitKind kind);

    // Merge removes a pane. Its neighbours on `side` take the place, if they are together exactly as long as the pane's
    // edge.
    bool CanMerge(int pane, MergeSide side) const { return !FindHeirs(pane, side).empty(); }
    bool Merge(int pane, MergeSide side);

    std::optional<SplitBar> FindBar(CPoint point, int tolerance = 0) const;
    void MoveBar(const SplitBar& bar, int position);  // moves the bar, but not so far that a pane would get too small

    // Sorts the panes into reading order. Returns the old index of each pane.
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
