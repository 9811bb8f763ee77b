#pragma once

#include "platform/bars/FloatingWnd.h"
#include "platform/bars/FrameLayout.h"

enum XTPDockingPaneDirection { xtpPaneDockLeft, xtpPaneDockRight, xtpPaneDockTop, xtpPaneDockBottom };

// CXTPDockingPane: a panel with a title that holds one window. It is docked at a side of the frame, or floats. Its
// manager owns it.
class CXTPDockingPane : public CWnd {
public:
    CXTPDockingPane(CWnd& site, cstr title, CSize size, XTPDockingPaneDirection direction);
    ~CXTPDockingPane() override;

    void SetTitle(cstr title);
    void Attach(CWnd* window);  // makes the window a child of the pane, which does not own the object

    BOOL IsClosed() const { return m_isClosed; }
    BOOL IsFloating() const { return m_floats; }

    // GetDockedSize returns the size that the pane's window has while it is docked. A floating pane takes this size
    // when it docks again.
    CSize GetDockedSize() const { return m_contentSize; }
    void SetDockedSize(CSize size);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    friend class CXTPDockingPaneManager;

    struct Areas {
        CRect edge, caption, closeButton, content;
    };
    enum class Drag { None, Edge, Caption };

    void OnPaint();
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonDblClk(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonUp(UINT flags, CPoint point);
    BOOL OnSetCursor(CWnd* under);

    void SetClosed(bool isClosed);
    void Dock(XTPDockingPaneDirection direction);
    void Float(const CRect& screenRect);
    void Rearrange();
    void TakeRoom(CRect& free);

    CWnd& GetSite() const { return *FromHandle(m_site); }
    Side GetSide() const { return static_cast<Side>(m_direction); }
    Areas AreasIn(CRect rect) const;
    CSize GetTrimSize() const;
    void LayOut();
    void DragEdgeTo(CPoint point);
    void DropAt(CPoint screenPoint);

    HWND m_site, m_child;
    CFloatingWnd m_floatingWnd;
    XTPDockingPaneDirection m_direction;
    bool m_floats = false;
    bool m_isClosed = false;
    CSize m_contentSize;  // size of the pane's window while docked
    Drag m_drag = Drag::None;
    CPoint m_dragStart;
};

// The docking panes of one frame. Panes that were made earlier lie nearer the frame's edge. A frame may have several
// managers. Each is a hidden child of the frame.
class CXTPDockingPaneManager : public CWnd {
public:
    BOOL InstallDockingPanes(CWnd* site);

    // CreatePane makes a pane. Its title is the string with the number `id`; only the size of `rect` is used.
    CXTPDockingPane* CreatePane(UINT id, const CRect& rect, XTPDockingPaneDirection direction);

    void ShowPane(CXTPDockingPane* pane) { pane->SetClosed(false); }
    void HidePane(CXTPDockingPane* pane) { pane->SetClosed(true); }
    void DockPane(CXTPDockingPane* pane, XTPDockingPaneDirection direction) { pane->Dock(direction); }
    void FloatPane(CXTPDockingPane* pane, const CRect& screenRect) { pane->Float(screenRect); }
    // Returns the side where the pane is docked; for a floating pane, where it was docked last.
    XTPDockingPaneDirection GetPaneDirection(const CXTPDockingPane* pane) const { return pane->m_direction; }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnSizeParent(FrameLayout* layout);

    std::vector<std::unique_ptr<CXTPDockingPane>> m_panes;
};
