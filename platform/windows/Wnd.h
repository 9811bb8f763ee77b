#pragma once

#include "platform/drawing/Brush.h"
#include "platform/windows/CmdTarget.h"
#include "platform/windows/Cursor.h"
#include "platform/windows/Keys.h"
#include "platform/windows/Styles.h"

class CBitmap;
class CFont;
class CRgn;
class CScrollBar;
struct TOOLINFO;
struct WindowNode;

// CREATESTRUCT: arguments of a new window; PreCreateWindow may change them.
struct CREATESTRUCT {
    void* lpCreateParams = nullptr;
    HWND hwndParent;  // the owner, unless the style has WS_CHILD
    UINT id = 0;
    int x = 0, y = 0, cx = 0, cy = 0;
    DWORD style = 0;
    DWORD dwExStyle = 0;
    CString lpszName;
    CString lpszClass;
    UINT classStyle = CS_DBLCLKS | CS_HREDRAW | CS_VREDRAW;
    HCURSOR cursor{IDC_ARROW};
    HBRUSH background = nullptr;  // fills the window at WM_ERASEBKGND; must outlive it
};

// A window. The object may outlive its window; calls then do nothing and answer "nothing". Main thread only.
// Any call that sends messages may destroy windows: keep handles across it, not pointers.
class CWnd : public CCmdTarget {
public:
    // Places in the z-order for SetWindowPos
    static const CWnd wndTop, wndBottom, wndTopMost, wndNoTopMost;

    CWnd() = default;
    CWnd(const CWnd&) = delete;
    CWnd& operator=(const CWnd&) = delete;
    ~CWnd() override;  // destroys the window; handlers of derived classes no longer run

    // Making and destroying. The class name is only a label and may be null. When WM_CREATE answers -1 or
    // PreCreateWindow FALSE, the answer is FALSE and PostNcDestroy has run.
    BOOL Create(const char* className, cstr text, DWORD style, const CRect& rect, CWnd* parent, UINT id,
                void* parameter = nullptr);
    BOOL CreateEx(DWORD exStyle, const char* className, cstr text, DWORD style, const CRect& rect, CWnd* parent,
                  UINT id = 0, void* parameter = nullptr);
    BOOL CreateMessageWindow(CWnd* parent = nullptr);  // never shown; for messages and timers
    virtual BOOL DestroyWindow();
    // Takes over a living window with its place, style, id, text, font and children. The old object is left without.
    BOOL SubclassWindow(HWND hwnd);
    BOOL SubclassDlgItem(UINT id, CWnd* parent);

    // Handles
    HWND GetSafeHwnd() const { return m_hWnd; }  // not for null pointers: see HandleOf
    static CWnd* FromHandle(HWND hwnd);          // null for a dead one
    template <class Class>
    static Class* FromHandleAs(HWND hwnd)
    {
        return dynamic_cast<Class*>(FromHandle(hwnd));
    }

    // Attributes
    DWORD GetStyle() const;
    DWORD GetExStyle() const;
    BOOL ModifyStyle(DWORD remove, DWORD add, UINT positionFlags = 0);
    int GetDlgCtrlID() const;
    void SetDlgCtrlID(int id);
    LPARAM GetUserData() const;
    void SetUserData(LPARAM data);
    void SetWindowText(cstr text);  // sends WM_SETTEXT, whose default stores it
    virtual CString GetWindowText() const;
    void GetWindowText(CString& text) const { text = GetWindowText(); }
    void SetFont(const CFont* font, BOOL redraw = TRUE);  // keeps a copy
    CFont* GetFont() const;                               // never null: the dialog font at first
    void SetIcon(const CBitmap& icon);
    void SetOpacity(int alpha);  // of a top-level window: 0 ... 255
    void SetWindowRgn(const CRgn* region);
    virtual BOOL IsFrameWnd() const { return FALSE; }

    // Relatives. Children stand in z-order, topmost first; a new child goes last.
    CWnd* GetParent() const;  // of a top-level window: its owner
    CWnd* SetParent(CWnd* parent);
    CWnd* GetOwner() const;  // the window that gets the notifications: the parent unless SetOwner said otherwise
    void SetOwner(CWnd* owner);
    CWnd* GetTopLevelWindow() const;  // the window without WS_CHILD that holds this one, or this one
    CWnd* GetTopLevelParent() const;  // goes on through the owners
    CWnd* GetWindow(UINT relation) const;
    CWnd* GetNextWindow(UINT relation = GW_HWNDNEXT) const { return GetWindow(relation); }
    std::vector<HWND> GetChildren() const;
    static std::vector<HWND> GetTopLevelWindows();  // topmost first, hidden ones too
    BOOL IsChild(const CWnd* descendant) const;
    CWnd* GetDlgItem(int id) const;
    CWnd* GetDescendantWindow(int id) const;
    CWnd* ChildWindowFromPoint(CPoint clientPoint) const;  // a visible child, else this one; null outside
    static CWnd* WindowFromPoint(CPoint screenPoint);
    void SetDlgItemText(int id, cstr text);
    CString GetDlgItemText(int id) const;

    // The nearest window of a class among the parents and owners.
    template <class Class>
    Class* FindAncestor() const
    {
        for (CWnd* window = GetParent(); window; window = window->GetParent())
            if (auto* found = dynamic_cast<Class*>(window))
                return found;
        return nullptr;
    }

    // Place and size. A frame drawn by the desktop lies outside the window's rectangle.
    CRect GetClientRect() const;
    void GetClientRect(CRect* rect) const { *rect = GetClientRect(); }
    CRect GetWindowRect() const;  // on the screen
    void GetWindowRect(CRect* rect) const { *rect = GetWindowRect(); }
    CRect GetRectInParent() const;  // in the form that MoveWindow takes
    void ClientToScreen(CPoint* point) const;
    void ClientToScreen(CRect* rect) const;
    void ScreenToClient(CPoint* point) const;
    void ScreenToClient(CRect* rect) const;
    void MapWindowPoints(const CWnd* to, CPoint* points, int count = 1) const;  // null: the screen
    void MapWindowPoints(const CWnd* to, CRect* rect) const;
    void MoveWindow(const CRect& rect, BOOL repaint = TRUE);
    void MoveWindow(int x, int y, int cx, int cy, BOOL repaint = TRUE) { MoveWindow({x, y, x + cx, y + cy}, repaint); }
    BOOL SetWindowPos(const CWnd* insertAfter, int x, int y, int cx, int cy, UINT flags);
    void BringWindowToTop();
    void CenterWindow(const CWnd* over = nullptr);
    void CalcWindowRect(CRect* clientRect) const;  // grows it by border and own caption
    BOOL GetWindowPlacement(WINDOWPLACEMENT* placement) const;
    BOOL SetWindowPlacement(const WINDOWPLACEMENT* placement);

    // State
    BOOL ShowWindow(int command);  // answers whether it had WS_VISIBLE
    BOOL IsWindowVisible() const;  // with all its parents
    BOOL IsIconic() const { return (GetStyle() & WS_MINIMIZE) != 0; }
    BOOL IsZoomed() const { return (GetStyle() & WS_MAXIMIZE) != 0; }
    void SetFullScreen(bool on);
    BOOL EnableWindow(BOOL enable = TRUE);  // answers whether it was disabled
    BOOL IsWindowEnabled() const;

    // Focus, activation and capture. Only code gives the focus: a click alone moves it to no child.
    CWnd* SetFocus();
    static CWnd* GetFocus();
    bool HasFocus() const { return GetFocus() == this; }
    static CWnd* GetActiveWindow();
    BOOL SetForegroundWindow();          // restores, raises and activates
    static CWnd* GetForegroundWindow();  // null while another program is in front
    CWnd* SetCapture();
    static CWnd* GetCapture();
    bool HasCapture() const { return GetCapture() == this; }
    void TrackMouseEvent();  // asks for one WM_MOUSELEAVE
    // Lets the input method work while this window or one inside it has the focus, and tells it where the caret is.
    void SetInputCaret(const CRect& clientRect);

    // Painting. Invalid parts gather and get one WM_PAINT a frame. A window's children are not invalidated with it.
    void Invalidate(BOOL erase = TRUE);
    void InvalidateRect(const CRect* rect, BOOL erase = TRUE);
    void InvalidateRect(const CRect& rect, BOOL erase = TRUE) { InvalidateRect(&rect, erase); }
    void InvalidateRgn(const CRgn* region, BOOL erase = TRUE);
    void InvalidateFrame();  // the non-client area
    BOOL GetUpdateRect(CRect* rect) const;
    void UpdateWindow();  // paints it and its children now
    void RedrawWindow(const CRect* rect = nullptr, const CRgn* region = nullptr,
                      UINT flags = RDW_INVALIDATE | RDW_UPDATENOW | RDW_ERASE);
    void SetRedraw(BOOL redraw = TRUE);
    // Moves pixels and invalidates what comes free. Without `rect` the children move too.
    void ScrollWindow(int dx, int dy, const CRect* rect = nullptr, const CRect* clip = nullptr);
    void Print(CDC* dc, UINT flags);  // WM_PRINT: paints into another device context
    // For controls: prepares `dc` with the theme's colours, lets the parent change them, answers the ground.
    CBrush QueryControlColors(CDC& dc, UINT kind);

    // The window's own scroll bars. They hide while there is nothing to scroll.
    virtual BOOL SetScrollInfo(int bar, const SCROLLINFO* info, BOOL redraw = TRUE);
    virtual BOOL GetScrollInfo(int bar, SCROLLINFO* info, UINT mask = SIF_ALL) const;
    int SetScrollPos(int bar, int position, BOOL redraw = TRUE);
    int GetScrollPos(int bar) const;
    void SetScrollRange(int bar, int minimum, int maximum, BOOL redraw = TRUE);
    int GetScrollLimit(int bar) const;  // the highest position

    // Timers. The same id starts its timer anew.
    UINT_PTR SetTimer(UINT_PTR id, UINT periodMs, std::nullptr_t = nullptr);
    BOOL KillTimer(UINT_PTR id);

    // Messages
    LRESULT SendMessage(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const;
    BOOL PostMessage(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const;
    void SendMessageToDescendants(UINT message, WPARAM wParam = 0, LPARAM lParam = 0, BOOL deep = TRUE) const;
    LRESULT SendControlEvent(int event) const;                           // WM_COMMAND to the owner
    LRESULT SendNotification(int event, NMHDR* record = nullptr) const;  // WM_NOTIFY to the owner; fills the head
    // Sees each key, mouse and posted message of this window and its descendants first; TRUE ends its way.
    virtual BOOL PreTranslateMessage(MSG* message);
    virtual INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const;  // -1: no tip here

    // Runs a nested loop until EndModalLoop or the window's end (which answers -1). Meanwhile the owner of a
    // top-level window takes no input, nor does an earlier dialog, whose loop could not return before this one;
    // WM_KICKIDLE comes at idle times. It shows the window if need be.
    int RunModalLoop();
    void EndModalLoop(int result);
    void UnblockOthers();  // already before the loop has returned
    BOOL ContinueModal() const;
    static CWnd* GetInnermostModal();  // null: no modal loop runs

    HWND m_hWnd;  // set by the framework

protected:
    virtual BOOL PreCreateWindow(CREATESTRUCT& cs);
    virtual void PreSubclassWindow() {}  // the handle is there: before WM_CREATE, or in SubclassWindow
    virtual void PostNcDestroy() {}      // the window has gone; who owns itself deletes itself here

    virtual LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam);
    virtual BOOL OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result);
    virtual BOOL OnCommand(WPARAM wParam, LPARAM lParam);
    virtual BOOL OnNotify(WPARAM wParam, LPARAM lParam, LRESULT* result);
    virtual LRESULT DefWindowProc(UINT message, WPARAM wParam, LPARAM lParam);
    LRESULT Default();  // DefWindowProc for the message being handled
    static const MSG* GetCurrentMessage();

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // The signatures that handlers have. Each of these does the default.
    int OnCreate(CREATESTRUCT*) { return static_cast<int>(Default()); }
    void OnDestroy() { Default(); }
    void OnNcDestroy() { Default(); }
    void OnClose() { Default(); }
    void OnMove(int /*x*/, int /*y*/) { Default(); }
    void OnSize(UINT /*type*/, int /*cx*/, int /*cy*/) { Default(); }
    void OnSizing(UINT /*side*/, CRect*) { Default(); }
    void OnMoving(UINT /*side*/, CRect*) { Default(); }
    void OnGetMinMaxInfo(MINMAXINFO*) { Default(); }
    void OnWindowPosChanging(WINDOWPOS*) { Default(); }
    void OnWindowPosChanged(WINDOWPOS*) { Default(); }
    void OnShowWindow(BOOL /*show*/, UINT /*status*/) { Default(); }
    void OnEnable(BOOL /*enabled*/) { Default(); }
    void OnActivate(UINT /*state*/, CWnd* /*other*/, BOOL /*minimized*/) { Default(); }
    void OnActivateApp(BOOL /*active*/, DWORD) { Default(); }
    void OnSetFocus(CWnd* /*old*/) { Default(); }
    void OnKillFocus(CWnd* /*next*/) { Default(); }
    void OnCancelMode() { Default(); }
    void OnCaptureChanged(CWnd* /*next*/) { Default(); }
    void OnTimer(UINT_PTR /*id*/) { Default(); }
    void OnSysCommand(UINT /*id*/, LPARAM) { Default(); }
    void OnSysColorChange() { Default(); }

    void OnPaint() { Default(); }
    BOOL OnEraseBkgnd(CDC*) { return static_cast<BOOL>(Default()); }
    HBRUSH OnCtlColor(CDC*, CWnd* /*control*/, UINT /*kind*/) { return FromParam<const CBrush>(Default()); }
    void OnDrawItem(int /*id*/, DRAWITEMSTRUCT*) { Default(); }
    void OnMeasureItem(int /*id*/, MEASUREITEMSTRUCT*) { Default(); }

    void OnKeyDown(UINT /*key*/, UINT /*repeat*/, UINT /*flags*/) { Default(); }
    void OnKeyUp(UINT /*key*/, UINT /*repeat*/, UINT /*flags*/) { Default(); }
    void OnChar(UINT /*character*/, UINT /*repeat*/, UINT /*flags*/) { Default(); }
    void OnSysKeyDown(UINT /*key*/, UINT /*repeat*/, UINT /*flags*/) { Default(); }
    void OnSysKeyUp(UINT /*key*/, UINT /*repeat*/, UINT /*flags*/) { Default(); }
    void OnSysChar(UINT /*character*/, UINT /*repeat*/, UINT /*flags*/) { Default(); }
    UINT OnGetDlgCode() { return static_cast<UINT>(Default()); }

    void OnMouseMove(UINT /*flags*/, CPoint) { Default(); }
    void OnLButtonDown(UINT /*flags*/, CPoint) { Default(); }
    void OnLButtonUp(UINT /*flags*/, CPoint) { Default(); }
    void OnLButtonDblClk(UINT /*flags*/, CPoint) { Default(); }
    void OnRButtonDown(UINT /*flags*/, CPoint) { Default(); }
    void OnRButtonUp(UINT /*flags*/, CPoint) { Default(); }  // sends WM_CONTEXTMENU
    void OnRButtonDblClk(UINT /*flags*/, CPoint) { Default(); }
    void OnMButtonDown(UINT /*flags*/, CPoint) { Default(); }
    void OnMButtonUp(UINT /*flags*/, CPoint) { Default(); }
    void OnMouseLeave() { Default(); }
    // Comes to the window under the pointer; the default hands it to the parent.
    BOOL OnMouseWheel(UINT /*flags*/, short /*delta*/, CPoint /*screen*/) { return static_cast<BOOL>(Default()); }
    void OnContextMenu(CWnd* /*clicked*/, CPoint /*screen; (-1, -1) by key*/) { Default(); }
    BOOL OnSetCursor(CWnd* /*under*/, UINT /*hitTest*/, UINT /*message*/) { return static_cast<BOOL>(Default()); }
    int OnMouseActivate(CWnd* /*topLevel*/, UINT /*hitTest*/, UINT /*message*/) { return static_cast<int>(Default()); }
    // `bar` is null for the window's own. The position has all 32 bits: see PackScroll.
    void OnHScroll(UINT /*code*/, UINT /*position*/, CScrollBar* /*bar*/) { Default(); }
    void OnVScroll(UINT /*code*/, UINT /*position*/, CScrollBar* /*bar*/) { Default(); }

    void OnNcCalcSize(BOOL, NCCALCSIZE_PARAMS*) { Default(); }
    void OnNcPaint() { Default(); }
    BOOL OnNcActivate(BOOL /*active*/) { return static_cast<BOOL>(Default()); }
    LRESULT OnNcHitTest(CPoint /*screen*/) { return Default(); }
    void OnNcMouseMove(UINT /*hitTest*/, CPoint /*screen*/) { Default(); }
    void OnNcLButtonDown(UINT /*hitTest*/, CPoint /*screen*/) { Default(); }
    void OnNcLButtonUp(UINT /*hitTest*/, CPoint /*screen*/) { Default(); }
    void OnNcLButtonDblClk(UINT /*hitTest*/, CPoint /*screen*/) { Default(); }
    void OnNcRButtonDown(UINT /*hitTest*/, CPoint /*screen*/) { Default(); }
    void OnNcRButtonUp(UINT /*hitTest*/, CPoint /*screen*/) { Default(); }

    // The colour of WS_BORDER; call InvalidateFrame when it changes.
    virtual COLORREF GetBorderColor() const;

private:
    friend struct WindowNode;

    BOOL RunMessageEntry(MessageKey::Kind kind, const MSG& message, LRESULT* result);
    LRESULT ReflectToControl(const MSG& message);

    WindowNode* m_node = nullptr;  // the window itself, kept by the handle table
};

inline HWND HandleOf(const CWnd* window)
{
    return window ? window->m_hWnd : nullptr;
}

// wParam of WM_HSCROLL and WM_VSCROLL; lParam is the handle of the control, or 0.
constexpr WPARAM PackScroll(UINT code, int position)
{
    return static_cast<WPARAM>(static_cast<std::uint64_t>(static_cast<std::uint32_t>(position)) << 16 | code);
}

BOOL ReleaseCapture();
