#pragma once

#include "platform/windows/Wnd.h"
#include "ui/split/Area.h"

// Shows a CArea: a child window in each pane, and bars that the user can drag. Derived classes paint the background.
// Resizing the window does not change the CArea, so that no proportions are lost by rounding.
class CVELSplitWnd : public CWnd {
public:
    using Panes = std::vector<std::unique_ptr<CWnd>>;

    // Shows `area`, with one of the windows `panes` in each part. `area` must be valid, and the windows must be
    // children of this one.
    void SetPanes(const CArea& area, Panes panes);
    const CArea& GetArea() const { return m_area; }
    int GetPaneCount() const { return static_cast<int>(m_panes.size()); }
    CWnd* GetPane(int index) const;            // null: no such pane
    int GetPaneIndex(const CWnd* pane) const;  // -1: no pane of this window

    // Functions that split and merge panes. Afterwards all panes are numbered in reading order.
    bool CanSplit(const CWnd* pane, SplitKind kind) const;
    bool Split(const CWnd* pane, SplitKind kind, Panes newPanes);
    bool CanMergedBy(const CWnd* pane, MergeSide side) const;
    bool MergedBy(const CWnd* pane, MergeSide side);  // destroys `pane`; its neighbours on that side take the place

    void MoveEdge(const CWnd* pane, int pixels);  // moves the bar at the right of `pane`

    // Undo takes back the last drags of bars, until a pane is added or removed.
    bool CanUndo() const { return !m_history.empty(); }
    void Undo();

    void ZoomPane(const CWnd* pane);  // shows only `pane`, in the whole window; null: shows all again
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

    CArea m_area;  // the panes as last changed by the user, for the window's size at that time
    Panes m_panes;
    const CWnd* m_zoomed = nullptr;
    std::optional<Drag> m_drag;
    std::vector<Arrangement> m_history;
};
