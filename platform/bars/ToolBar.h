#pragma once

#include "platform/bars/Control.h"

#include <optional>
#include <span>

class CXTPCommandBars;

enum XTPBarPosition { xtpBarTop, xtpBarBottom, xtpBarLeft, xtpBarRight, xtpBarFloating };

// XTPToolBarFlags: places to which the user may move a bar.
enum XTPToolBarFlags : DWORD {
    xtpFlagAlignTop = 0x1,
    xtpFlagAlignBottom = 0x2,
    xtpFlagAlignLeft = 0x4,
    xtpFlagAlignRight = 0x8,
    xtpFlagFloating = 0x10,
    xtpFlagAlignAny = 0x1F,
    xtpFlagStretched = 0x40,  // the bar has a row to itself, and the user cannot drag it
};

// WM_XTP_BEFORECREATECONTROL is sent to a bar's owner for each button that the bar makes from an id. lParam is a
// CREATECONTROLSTRUCT, in which the owner may hand in a control of its own.
constexpr UINT WM_XTP_BEFORECREATECONTROL = WM_USER + 9310;

struct CREATECONTROLSTRUCT {
    CXTPToolBar* pCommandBar = nullptr;
    UINT nID = 0;
    XTPButtonStyle buttonStyle = xtpButtonAutomatic;
    std::unique_ptr<CXTPControl> pControl;  // null: a plain button
    bool skip = false;  // true: the handler has added controls of its own for this id, so the bar makes no button
};

// A row or column of controls. It belongs to a frame's CXTPCommandBars, or stands alone as a child of any window.
// Commands, notifications and update requests go to its site: that frame, or else its parent.
class CXTPToolBar : public CWnd {
public:
    CXTPToolBar();
    ~CXTPToolBar() override;

    BOOL CreateToolBar(DWORD style, CWnd* parent, UINT id = 0);
    BOOL LoadToolBar(UINT resourceId);
    BOOL SetButtons(std::span<const UINT> ids);  // makes a button for each id; an id of 0 makes a separator

    CXTPControls* GetControls() { return &m_controls; }
    const CXTPControls* GetControls() const { return &m_controls; }
    UINT GetBarID() const { return m_barId; }
    const CString& GetTitle() const { return m_title; }
    void SetTitle(cstr title) { m_title = title; }
    CWnd* GetSite() const;
    CXTPCommandBars* GetCommandBars() const { return m_commandBars; }

    BOOL IsVisible() const { return m_visible; }
    void SetVisible(BOOL visible);
    XTPBarPosition GetPosition() const { return m_position; }
    bool IsUpright() const { return m_position == xtpBarLeft || m_position == xtpBarRight; }
    DWORD GetDockingFlags() const { return m_dockingFlags; }
    void EnableDocking(DWORD flags) { m_dockingFlags = flags; }
    BOOL IsTextBelowIcons() const { return m_textBelowIcons; }
    void ShowTextBelowIcons(BOOL below);

    CXTPPaintManager* GetPaintManager() const;
    void SetPaintManager(std::unique_ptr<CXTPPaintManager> manager);

    CSize CalcBarSize();  // the size that holds every control
    // lays out the bar a little later, so that several changes of its controls need only one layout
    void DelayLayout();
    void RecalcBarLayout();
    void OnUpdateCmdUI();  // asks the bar's frame or parent for the state of each control

    // Opens a control's menu, and those of its neighbours as the mouse or the arrow keys reach them.
    void TrackPopup(CXTPControlPopup& control, bool byKeyboard);
    bool IsSelected(const CXTPControl& control) const { return &control == m_hot; }
    bool IsPressed(const CXTPControl& control) const;

    // Called for each button that is made from an id; by default the bar's frame or parent may replace it by a control
    // of its own.
    virtual void OnCreateControl(CREATECONTROLSTRUCT& create);
    virtual CRect GetToolBarBorder() const;
    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

protected:
    virtual void OnBarContextMenu(CPoint screenPoint);
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    friend class CXTPCommandBars;
    friend class CXTPControls;

    // Messages
    void OnPaint();
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave();
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonUp(UINT flags, CPoint point);
    void OnContextMenu(CWnd* window, CPoint screenPoint);
    void OnCaptureChanged();

    std::vector<CXTPControl*> GetShownControls();
    std::vector<struct BarSlot> MeasureControls(const std::vector<CXTPControl*>& controls, int& thickness);
    void LayOutIfPending();
    CXTPControl* HitTest(CPoint point) const;
    void SetHot(CXTPControl* control);
    void Forget(const CXTPControl& control);
    void ShowOverflowMenu();
    bool CanBeDragged() const;
    void ShowDragOutline(const CRect& screenRect);
    CXTPControlPopup* NextPopup(const CXTPControl& from, int step) const;

    CXTPControls m_controls{*this};
    std::unique_ptr<CXTPPaintManager> m_paintManager;  // null: the bar uses XTPPaintManager()
    std::unique_ptr<class CToolTipCtrl> m_tips;
    CXTPCommandBars* m_commandBars = nullptr;
    UINT m_barId = 0;
    CString m_title;
    XTPBarPosition m_position = xtpBarTop;
    DWORD m_dockingFlags = xtpFlagAlignAny;
    bool m_visible = true;
    bool m_textBelowIcons = false;
    bool m_layoutPending = false;

    CRect m_overflowButton;  // the button that opens a menu of the controls without room; empty while all fit
    CXTPControl* m_hot = nullptr;
    CXTPControl* m_pressed = nullptr;
    CXTPControl* m_popped = nullptr;
    std::optional<CPoint> m_dragStart;  // where the drag began; empty unless the user drags the bar
    CRect m_dragOutline;                // frame that shows where the user is dragging the bar, in screen coordinates
};

// A frame's menus: one popup control for each menu of a resource. Alt and an access key opens one.
class CXTPMenuBar : public CXTPToolBar {
public:
    BOOL LoadMenu(UINT resourceId);
    void SetMenu(const CMenu& menu);
    bool OpenByAccessKey(UINT key);

    CRect GetToolBarBorder() const override;
};
