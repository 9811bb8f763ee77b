#pragma once

#include "platform/bars/FrameLayout.h"
#include "platform/windows/Wnd.h"

class CDockingPaneContainer;
class CXTPDockingPane;

enum XTPDockingPaneDirection { xtpPaneDockLeft, xtpPaneDockRight, xtpPaneDockTop, xtpPaneDockBottom };

enum XTPDockingPaneOptions : DWORD {
    xtpPaneNoCloseable = 0x1,
    xtpPaneNoFloatable = 0x4,
    xtpPaneNoCaption = 0x8,
};

// To the manager's site; wParam is one of the XTP_DPN codes.
constexpr UINT XTPWM_DOCKINGPANE_NOTIFY = WM_USER + 9901;
constexpr WPARAM XTP_DPN_SHOWWINDOW = 1;  // lParam: a CXTPDockingPane that has no window yet; attach one now
constexpr WPARAM XTP_DPN_RCLICK = 2;      // lParam: the CXTPDockingPane whose caption was clicked
constexpr WPARAM XTP_DPN_ACTION = 4;      // lParam: XTP_DOCKINGPANE_ACTION

// What the user does to a pane; told before it happens.
enum XTPDockingPaneAction { xtpPaneActionFloating, xtpPaneActionClosing, xtpPaneActionDocking };

struct XTP_DOCKINGPANE_ACTION {
    XTPDockingPaneAction action = xtpPaneActionClosing;
    BOOL bCancel = FALSE;
    CXTPDockingPane* pPane = nullptr;
    XTPDockingPaneDirection dockDirection = xtpPaneDockLeft;  // when docking
};

// A titled place for one window, docked at a side of the frame or floating. Its manager owns it.
class CXTPDockingPane {
public:
    virtual ~CXTPDockingPane() = default;

    UINT GetID() const { return m_id; }
    const CString& GetTitle() const { return m_title; }
    void SetTitle(cstr title);
    DWORD GetOptions() const { return m_options; }
    void SetOptions(DWORD options);
    void SetTrackSizes(CSize least, CSize most);  // of its window

    void Attach(CWnd* window);  // it is made a child of the pane's container; its owner keeps it
    CWnd* GetChild() const { return CWnd::FromHandle(m_child); }

    BOOL IsClosed() const { return m_closed; }
    BOOL IsFloating() const;
    BOOL IsSelected() const;  // the one that its container shows

    // An icon button in the caption, before the close button; 0: none.
    void SetCaptionButton(UINT iconId);
    virtual void OnCaptionButtonClick() {}

private:
    friend class CDockingPaneContainer;
    friend class CXTPDockingPaneManager;

    CDockingPaneContainer* m_container = nullptr;
    UINT m_id = 0;
    UINT m_captionIcon = 0;
    CString m_title;
    DWORD m_options = 0;
    CSize m_leastSize{40, 20}, m_mostSize{0x7FFF, 0x7FFF};
    HWND m_child;
    bool m_closed = false;
};

// The docking panes of one frame. Panes that were made earlier lie nearer the frame's edge. A frame may have several
// managers. Each is a hidden child of the frame.
class CXTPDockingPaneManager : public CWnd {
public:
    CXTPDockingPaneManager();
    ~CXTPDockingPaneManager() override;

    BOOL InstallDockingPanes(CWnd* site);
    CWnd* GetSite() const { return GetParent(); }

    // The title is the string of the id. Of `rect` only the size counts.
    CXTPDockingPane* CreatePane(UINT id, const CRect& rect, XTPDockingPaneDirection direction);
    CXTPDockingPane* FindPane(UINT id) const;
    std::vector<CXTPDockingPane*> GetPaneList() const;
    void DestroyAll();

    void ShowPane(CXTPDockingPane* pane);
    void ClosePane(CXTPDockingPane* pane);
    void HidePane(CXTPDockingPane* pane) { ClosePane(pane); }
    void DockPane(CXTPDockingPane* pane, XTPDockingPaneDirection direction);
    void FloatPane(CXTPDockingPane* pane, const CRect& screenRect);
    void AttachPane(CXTPDockingPane* pane,
                    CXTPDockingPane* neighbour);  // as a further tab of the neighbour's container
    XTPDockingPaneDirection
    GetPaneDirection(const CXTPDockingPane* pane) const;  // of a floating pane: where it was last

protected:
    virtual std::unique_ptr<CXTPDockingPane> OnCreatePane();
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    friend class CDockingPaneContainer;

    void OnSizeParent(FrameLayout* layout);

    bool Allows(XTP_DOCKINGPANE_ACTION action) const;  // asks the site
    CDockingPaneContainer& NewContainer(XTPDockingPaneDirection direction, CSize size);
    CDockingPaneContainer& ContainerOfItsOwn(CXTPDockingPane& pane);
    void RecalcFrameLayout() const;

    std::vector<std::unique_ptr<CXTPDockingPane>> m_panes;
    std::vector<std::unique_ptr<CDockingPaneContainer>> m_containers;  // one without panes is used again
};
