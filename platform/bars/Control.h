// Controls of a tool bar. Controls are no windows: their bar owns, places and draws them.
#pragma once

#include "platform/core/Geometry.h"
#include "platform/core/String.h"
#include "platform/menus/Menu.h"
#include "platform/windows/Wnd.h"

class CDC;
class CXTPControl;
class CXTPPaintManager;
class CXTPToolBar;

// CBN_XTP_EXECUTE: the user has executed a control. Sent to the bar's owner as WM_NOTIFY from the control's id, with an
// NMXTPCONTROL. Unless the handler sets a result other than 0, WM_COMMAND follows.
constexpr int CBN_XTP_EXECUTE = 100;

struct NMXTPCONTROL {
    NMHDR hdr;
    CXTPControl* pControl;
};

// WM_XTP_INITCOMMANDSPOPUP: sent to the bar's owner before a popup control opens, so that the owner can fill its menu.
// lParam: the CXTPControlPopup.
constexpr UINT WM_XTP_INITCOMMANDSPOPUP = WM_USER + 9307;

// Automatic: the icon, or the caption when the command has no icon.
enum XTPButtonStyle { xtpButtonAutomatic, xtpButtonCaption, xtpButtonIcon, xtpButtonIconAndCaption };

enum XTPControlFlags : DWORD {
    xtpFlagRightAlign = 0x1,
    xtpFlagManualUpdate = 0x8,  // the owner enables and ticks the control itself, so no update handler is asked
};

enum XTPControlHideFlags : DWORD {
    xtpNoHide = 0,
    xtpHideGeneric = 0x1,          // hidden by SetVisible(FALSE)
    xtpHideWrap = 0x2,             // hidden because the bar is too short; offered in its overflow menu
    xtpHideDockingPosition = 0x4,  // hidden because the bar stands upright
};

// A command on a bar. Its texts come from the string of its id, its icon is the icon of that number.
class CXTPControl {
public:
    virtual ~CXTPControl() = default;

    UINT GetID() const { return m_id; }
    void SetID(UINT id);
    CXTPToolBar* GetParent() const { return m_bar; }
    const CRect& GetRect() const { return m_rect; }

    const CString& GetCaption() const { return m_caption; }
    const CString& GetTooltip() const { return m_tooltip; }
    const CString& GetDescription() const { return m_description; }
    UINT GetIconId() const { return m_iconId; }
    XTPButtonStyle GetStyle() const { return m_style; }
    DWORD GetFlags() const { return m_flags; }
    BOOL GetBeginGroup() const { return m_beginGroup; }
    void SetCaption(cstr caption);
    void SetTooltip(cstr tooltip) { m_tooltip = tooltip; }
    void SetDescription(cstr description) { m_description = description; }
    void SetIconId(UINT id);
    void SetStyle(XTPButtonStyle style);
    void SetFlags(DWORD flags);
    void SetBeginGroup(BOOL separatorBefore);

    BOOL GetEnabled() const { return m_enabled; }
    BOOL GetChecked() const { return m_checked; }
    BOOL IsVisible() const { return m_hideFlags == xtpNoHide; }
    DWORD GetHideFlags() const { return m_hideFlags; }
    virtual void SetEnabled(BOOL enabled);
    void SetChecked(BOOL checked);
    void SetVisible(BOOL visible);
    void SetHideFlags(DWORD flags);
    BOOL GetSelected() const;  // true while the mouse is over the control
    BOOL GetPressed() const;

    // Tells the bar's owner that the user has executed the control. The owner may delete it, so don't use it
    // afterwards.
    virtual void OnExecute();

    // The bar calls the functions below.
    virtual void OnAdded() {}  // called once the control is on its bar: make child windows here
    // OnCalcDynamicSize is called before each layout of the bar. A control that is too wide for an upright bar hides
    // itself here.
    virtual void OnCalcDynamicSize(bool upright);
    virtual CSize GetSize(CDC* dc);
    // places the control on its bar; `rect` is empty while the control is hidden
    virtual void SetRect(const CRect& rect);
    virtual void Draw(CDC* dc);
    // OnPress returns true if it has handled the mouse press. After false, the control is executed when the button is
    // released.
    virtual bool OnPress(CPoint point);
    virtual void OnUpdateCmdUI(CWnd& target, BOOL disableIfNoHandler);
    virtual void AddToOverflowMenu(CMenu& menu);

protected:
    CXTPPaintManager& GetPaintManager() const;
    bool ShowsIcon() const;
    bool ShowsCaption() const;
    CSize GetFaceSize() const;  // size of icon and caption with their margins
    void DrawFace(CDC& dc, const CRect& rect) const;
    void Redraw();
    void DelayLayoutParent();
    void SetHideFlag(DWORD flag, bool on);
    LRESULT NotifySite(int code);

private:
    friend class CXTPControls;
    friend class CXTPToolBar;

    CXTPToolBar* m_bar = nullptr;
    UINT m_id = 0;
    UINT m_iconId = 0;
    CString m_caption, m_tooltip, m_description;
    XTPButtonStyle m_style = xtpButtonAutomatic;
    DWORD m_flags = 0;
    DWORD m_hideFlags = xtpNoHide;
    bool m_beginGroup = false;
    bool m_enabled = true;
    bool m_checked = false;
    CRect m_rect;
};

class CXTPControlButton : public CXTPControl {};

// A caption that takes no clicks.
class CXTPControlStatic : public CXTPControl {
public:
    CSize GetSize(CDC* dc) override;
    void Draw(CDC* dc) override;
    bool OnPress(CPoint) override { return true; }
    void OnUpdateCmdUI(CWnd&, BOOL) override {}
    void AddToOverflowMenu(CMenu&) override {}
};

// Opens a menu. A split button runs its own command, and only its arrow opens the menu.
class CXTPControlPopup : public CXTPControl {
public:
    enum class Kind { Menu, SplitButton };

    explicit CXTPControlPopup(Kind kind = Kind::Menu)
        : m_kind(kind)
    {
    }

    CMenu& GetMenu() { return m_menu; }
    void SetMenu(CMenu menu) { m_menu = std::move(menu); }
    Kind GetKind() const { return m_kind; }
    CMenu PrepareMenu();  // lets the bar's owner fill the menu, then returns it

    CSize GetSize(CDC* dc) override;
    void Draw(CDC* dc) override;
    bool OnPress(CPoint point) override;
    void OnUpdateCmdUI(CWnd& target, BOOL disableIfNoHandler) override;
    void AddToOverflowMenu(CMenu& menu) override;

private:
    CRect GetArrowRect() const;

    Kind m_kind;
    CMenu m_menu;
};

// Keeps room on the bar for a child window.
class CXTPControlCustom : public CXTPControl {
public:
    CXTPControlCustom(CWnd& window, CSize size)
        : m_window(window.GetSafeHwnd())
        , m_size(size)
    {
    }

    void SetEnabled(BOOL enabled) override;
    CSize GetSize(CDC*) override { return m_size; }
    void SetRect(const CRect& rect) override;
    void Draw(CDC*) override {}
    bool OnPress(CPoint) override { return true; }
    void AddToOverflowMenu(CMenu&) override {}

private:
    HWND m_window;
    CSize m_size;
};

// The controls of one bar, from left to right.
class CXTPControls {
public:
    static constexpr int atEnd = -1;

    explicit CXTPControls(CXTPToolBar& bar)
        : m_bar(bar)
    {
    }

    template <class Control>
    Control* Add(std::unique_ptr<Control> control, UINT id, int before = atEnd)
    {
        Control* added = control.get();
        Insert(std::move(control), id, before);
        return added;
    }
    CXTPControl* AddButton(UINT id, int before = atEnd)
    {
        return Add(std::make_unique<CXTPControlButton>(), id, before);
    }
    void Remove(const CXTPControl* control);  // does nothing for null
    void RemoveAll();

    int GetCount() const { return static_cast<int>(m_controls.size()); }
    CXTPControl* GetAt(int index) const;
    int IndexOf(const CXTPControl* control) const;  // -1: not on this bar
    CXTPControl* FindControl(UINT id) const;
    template <class Control>
    Control* Find(UINT id) const
    {
        return dynamic_cast<Control*>(FindControl(id));
    }

    auto begin() const { return m_controls.begin(); }
    auto end() const { return m_controls.end(); }

private:
    void Insert(std::unique_ptr<CXTPControl> control, UINT id, int before);

    CXTPToolBar& m_bar;
    std::vector<std::unique_ptr<CXTPControl>> m_controls;
};
