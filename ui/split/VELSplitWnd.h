#pragma once

#include "platform/windows/Wnd.h"
#include "ui/split/Area.h"

// Shows an area: a child window in each pane, and bars that the user drags. Derived classes paint the ground.
// Resizing never changes the area itself, so no proportion is lost to rounding.
class CVELSplitWnd : public CWnd {
public:
    using Panes = std::vector<std::unique_ptr<CWnd>>;

    // Needs a valid area, and a child of this window for each of its panes.
    void SetPanes(const CArea& area, Panes panes);
    const CArea& GetArea() const { return m_area; }
    int GetPaneCount() const { return static_cast<int>(m_panes.size()); }
    CWnd* GetPane(int index) const;            // null: no such pane
    int GetPaneIndex(const CWnd* pane) const;  // -1: no pane of this window

    // After each change the panes stand in reading order.
    bool CanSplit(const CWnd* pane, SplitKind kind) const;
    bool Split(const CWnd* pane, SplitKind kind, Panes newPanes);
    bool CanMergedBy(const CWnd* pane, MergeSide side) const;
    bool MergedBy(const CWnd* pane, MergeSide side);  // destroys the pane

    void MoveEdge(const CWnd* pane, int pixels);  // moves the bar at the pane's right

    // The last drags, while the panes stay the same.
    bool CanUndo() const { return !m_history.empty(); }
    void Undo();

    void ZoomPane(const CWnd* pane);  // the pane alone fills the window; null: all are shown again
    bool IsPaneZoomed() const { return m_zoomed != nullptr; }
    bool IsTracking() const { return m_drag.has_value(); }

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    virtual bool CanDrag() const { return true; }
    virtual void OnPanesChanged() {}  // called after a split, merge, drag or undo

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct Arrangement {
        CArea area;
        std::vector<const CWnd*> panes;
    };
    struct Drag {
        SplitBar bar;
        CPoint start;
        CArea shown;
    };

    // Messages
    BOOL OnSetCursor(CWnd* under, UINT hitTest, UINT message);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonUp();
    void OnCaptureChanged();
    void PlacePanes();

    CArea GetShownArea() const;
    std::optional<SplitBar> FindBarToDrag(CPoint point) const;
    void EndDrag(bool keep);
    void TakeArea(CArea area);

    CArea m_area;  // in the size that the window had at its last change
    Panes m_panes;
    const CWnd* m_zoomed = nullptr;
    std::optional<Drag> m_drag;
    std::vector<Arrangement> m_history;
};
