#pragma once

#include "platform/bars/FloatingWnd.h"
#include "platform/bars/TabControl.h"
#include "platform/frames/DockingPane.h"

#include <optional>

// The window around one or more docking panes: a caption, the chosen pane's window, tabs when there are several, and,
// while docked, an edge to drag.
class CDockingPaneContainer : public CWnd {
public:
    explicit CDockingPaneContainer(CXTPDockingPaneManager& manager);
    ~CDockingPaneContainer() override;

    void Add(CXTPDockingPane& pane);  // takes it from its old container
    int GetPaneCount() const { return static_cast<int>(m_panes.size()); }
    CXTPDockingPane* GetSelected() const;  // null when all are closed
    void Select(CXTPDockingPane& pane);

    void Dock(XTPDockingPaneDirection direction);
    void Float(const CRect& screenRect);
    bool IsFloating() const { return m_floats; }
    XTPDockingPaneDirection GetDirection() const { return m_direction; }
    CSize GetContentSize() const { return m_contentSize; }
    void SetContentSize(CSize size) { m_contentSize = size; }

    void Refresh();  // after any change of its panes
    void TakeRoom(CRect& free);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct Areas {
        CRect edge, caption, closeButton, ownButton, tabs, content;
    };
    enum class Drag { None, Edge, Caption };

    void OnPaint();
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonDblClk(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonUp(UINT flags, CPoint point);
    void OnRButtonUp(UINT flags, CPoint point);
    BOOL OnSetCursor(CWnd* under);
    void OnTabChosen();

    Side GetSide() const { return static_cast<Side>(m_direction); }
    Areas AreasIn(CRect rect) const;
    CSize GetTrimSize() const;
    void LayOut();
    void AskForWindow();
    void DragEdgeTo(CPoint point);
    void DropAt(CPoint screenPoint);
    void CloseByUser();
    void FloatByUser(CPoint screenTopLeft);
    void DockByUser(XTPDockingPaneDirection direction);

    CXTPDockingPaneManager& m_manager;
    std::vector<CXTPDockingPane*> m_panes;
    CXTPDockingPane* m_chosen = nullptr;
    CXTPTabControl m_tabs;
    CFloatingWnd m_floatingWnd;
    XTPDockingPaneDirection m_direction = xtpPaneDockLeft;
    bool m_floats = false;
    CSize m_contentSize;  // while docked
    Drag m_drag = Drag::None;
    CPoint m_dragStart;
};
