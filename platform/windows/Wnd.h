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
    HBRUSH background = nullptr;  // fills the window before it is painted; the brush must outlive the window
};

// CWnd: a window. The object may outlive its window; calls then do nothing and return 0, null or an empty value. Main
// thread only. Any call that sends messages may destroy windows: keep handles across it, not pointers.
class CWnd : public CCmdTarget {
public:
    // Places in the z-order, for SetWindowPos.
    static const CWnd wndTop, wndBottom, wndTopMost, wndNoTopMost;

    CWnd() = default;
    CWnd(const CWnd&) = delete;
    CWnd& operator=(const CWnd&) = delete;
    ~CWnd() override;  // destroys the window; handlers of derived classes no longer run

    // Makes the window. The class name is only a label and may be null. When WM_CREATE returns -1 or PreCreateWindow
    // FALSE, Create returns FALSE, and PostNcDestroy has run.
    BOOL Create(const char* className, cstr text, DWORD style, const CRect& rect, CWnd* parent, UINT id,
                void* parameter = nullptr);
    BOOL CreateEx(DWORD exStyle, const char* className, cstr text, DWORD style, const CRect& rect, CWnd* parent,
                  UINT id = 0, void* parameter = nullptr);
    BOOL CreateMessageWindow(CWnd* parent = nullptr);  // a window that is never shown, for messages and timers
    virtual BOOL DestroyWindow();
    // Takes over an existing window with its place, style, id, text, font and children. The object that had it is left
    // without a window.
    BOOL SubclassWindow(HWND hwnd);
    BOOL SubclassDlgItem(UINT id, CWnd* parent);

    HWND GetSafeHwnd() const { return m_hWnd; }  // for a pointer that may be null, call HandleOf instead
    static CWnd* FromHandle(HWND hwnd);          // null when the window was destroyed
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
    void SetWindowText(cstr text);  // sends WM_SETTEXT, whose default handler stores the text
    virtual CString GetWindowText() const;
    void GetWindowText(CString& text) const { text = GetWindowText(); }
    void SetFont(const CFont* font, BOOL redraw = TRUE);  // keeps a copy of `font`
    CFont* GetFont() const;                               // never null: the dialog font at first
    void SetIcon(const CBitmap& icon);
    void SetOpacity(int alpha);  // 0 ... 255; for top-level windows only
    void SetWindowRgn(const CRgn* region);
    virtual BOOL IsFrameWnd() const { return FALSE; }

    // Children stand in z-order, topmost first; a new child goes last.
    CWnd* GetParent() const;  // for a top-level window its owner
    CWnd* SetParent(CWnd* parent);
    CWnd* GetOwner() const;  // the window that gets the notifications: the parent unless SetOwner said otherwise
    void SetOwner(CWnd* owner);
    CWnd* GetTopLevelWindow() const;  // the window without WS_CHILD that this one lies in, or this window itself
    CWnd* GetTopLevelParent() const;  // like GetTopLevelWindow, but goes on to the last owner
    CWnd* GetWindow(UINT relation) const;
    CWnd* GetNextWindow(UINT relation = GW_HWNDNEXT) const { return GetWindow(relation); }
    std::vector<HWND> GetChildren() const;
    static std::vector<HWND> GetTopLevelWindows();  // topmost first, hidden ones too
    BOOL IsChild(const CWnd* descendant) const;
    CWnd* GetDlgItem(int id) const;
    CWnd* GetDescendantWindow(int id) const;
    // The visible child at a point, or this window if no child is there. Null for a point outside the window.
    CWnd* ChildWindowFromPoint(CPoint clientPoint) const;
    static CWnd* WindowFromPoint(CPoint screenPoint);
    void SetDlgItemText(int id, cstr text);
    CString GetDlgItemText(int id) const;

    // FindAncestor finds the nearest window of a class among the parents and owners.
    template <class Class>
    Class* FindAncestor() const
    {
        for (CWnd* window = GetParent(); window; window = window->GetParent())
            if (auto* found = dynamic_cast<Class*>(window))
                return found;
        return nullptr;
    }

    // The title bar and border that the desktop draws belong neither to the client area nor to the window's rectangle.
    CRect GetClientRect() const;
    void GetClientRect(CRect* rect) const { *rect = GetClientRect(); }
    CRect GetWindowRect() const;  // in screen coordinates
    void GetWindowRect(CRect* rect) const { *rect = GetWindowRect(); }
    CRect GetRectInParent() const;  // returns the window's rectangle as MoveWindow takes it
    void ClientToScreen(CPoint* point) const;
    void ClientToScreen(CRect* rect) const;
    void ScreenToClient(CPoint* point) const;
    void ScreenToClient(CRect* rect) const;
    void MapWindowPoints(const CWnd* to, CPoint* points, int count = 1) const;  // a null `to` means the screen
    void MapWindowPoints(const CWnd* to, CRect* rect) const;
    void MoveWindow(const CRect& rect, BOOL repaint = TRUE);
    void MoveWindow(int x, int y, int cx, int cy, BOOL repaint = TRUE) { MoveWindow({x, y, x + cx, y + cy}, repaint); }
    BOOL SetWindowPos(const CWnd* insertAfter, int x, int y, int cx, int cy, UINT flags);
    void BringWindowToTop();
    void CenterWindow(const CWnd* over = nullptr);
    // Grows a client area to the rectangle of the window, with border and own caption.
    void CalcWindowRect(CRect* clientRect) const;
    BOOL GetWindowPlacement(WINDOWPLACEMENT* placement) const;
    BOOL SetWindowPlacement(const WINDOWPLACEMENT* placement);

    BOOL ShowWindow(int command);  // returns whether the window had WS_VISIBLE
    BOOL IsWindowVisible() const;  // true when all parents are visible, too
    BOOL IsIconic() const { return (GetStyle() & WS_MINIMIZE) != 0; }
    BOOL IsZoomed() const { return (GetStyle() & WS_MAXIMIZE) != 0; }
    void SetFullScreen(bool on);
    BOOL EnableWindow(BOOL enable = TRUE);  // returns whether the window was disabled
    BOOL IsWindowEnabled() const;

    // Gives this window the keyboard. A click on a child does not do that by itself: the child's handler must call
    // SetFocus.
    CWnd* SetFocus();
    static CWnd* GetFocus();
    bool HasFocus() const { return GetFocus() == this; }
    static CWnd* GetActiveWindow();
    BOOL SetForegroundWindow();          // restores, raises and activates the window
    static CWnd* GetForegroundWindow();  // null while another program is in front
    // Sends all mouse messages to this window until ReleaseCapture. A key (Esc does nothing else), another size of the
    // window, a dialog or a menu cancel the drag: the window gets WM_CANCELMODE, and then not the release of the
    // button. `restore` puts back what a drag has changed so far; its default handler calls it.
    CWnd* SetCapture(std::function<void()> restore = {});
    // Cancels a drag in this window. To be called when what the user drags is about to go, such as a column.
    void CancelDrag();
    static CWnd* GetCapture();
    bool HasCapture() const { return GetCapture() == this; }
    void TrackMouseEvent();  // asks for one WM_MOUSELEAVE when the mouse leaves the window
    // Lets the input method work while this window or one inside it has the focus, and tells it where the caret is.
    void SetInputCaret(const CRect& clientRect);

    // Marks the client area as invalid. Invalid parts are gathered, and painted by one WM_PAINT a frame. A window's
    // children are not invalidated with it.
    void Invalidate(BOOL erase = TRUE);
    void InvalidateRect(const CRect* rect, BOOL erase = TRUE);
    void InvalidateRect(const CRect& rect, BOOL erase = TRUE) { InvalidateRect(&rect, erase); }
    void InvalidateRgn(const CRgn* region, BOOL erase = TRUE);
    void InvalidateFrame();  // invalidates the non-client area
    BOOL GetUpdateRect(CRect* rect) const;
    void UpdateWindow();  // paints the window and its children now
    void RedrawWindow(const CRect* rect = nullptr, const CRgn* region = nullptr,
                      UINT flags = RDW_INVALIDATE | RDW_UPDATENOW | RDW_ERASE);
    void SetRedraw(BOOL redraw = TRUE);
    // Moves the pixels of the window, and invalidates the part that they leave. Without `rect` the children move, too.
    void ScrollWindow(int dx, int dy, const CRect* rect = nullptr, const CRect* clip = nullptr);
    void Print(CDC* dc, UINT flags);  // sends WM_PRINT, which paints the window into another device context
    // For controls: gives `dc` the theme's colours, lets the parent change them, and returns the brush for the
    // background.
    CBrush QueryControlColors(CDC& dc, UINT kind);

    // The window's own scroll bars. They hide while there is nothing to scroll.
    virtual BOOL SetScrollInfo(int bar, const SCROLLINFO* info, BOOL redraw = TRUE);
    virtual BOOL GetScrollInfo(int bar, SCROLLINFO* info, UINT mask = SIF_ALL) const;
    int SetScrollPos(int bar, int position, BOOL redraw = TRUE);
    int GetScrollPos(int bar) const;
    void SetScrollRange(int bar, int minimum, int maximum, BOOL redraw = TRUE);
    int GetScrollLimit(int bar) const;  // the highest position that can be scrolled to

    // Starts a timer that sends WM_TIMER. A further call with the same id starts it anew.
    UINT_PTR SetTimer(UINT_PTR id, UINT periodMs, std::nullptr_t = nullptr);
    BOOL KillTimer(UINT_PTR id);

    // Messages
    LRESULT SendMessage(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const;
    BOOL PostMessage(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const;
    void SendMessageToDescendants(UINT message, WPARAM wParam = 0, LPARAM lParam = 0, BOOL deep = TRUE) const;
    LRESULT SendControlEvent(int event) const;  // sends WM_COMMAND to the owner
    // Sends WM_NOTIFY to the owner, and fills in the NMHDR.
    LRESULT SendNotification(int event, NMHDR* record = nullptr) const;
    // Sees each key, mouse and posted message of this window and its descendants before they do. TRUE keeps the message
    // from them.
    virtual BOOL PreTranslateMessage(MSG* message);
    // OnToolHitTest finds the place with a tip at `point`, and describes it in `info`. Returns -1 if there is none.
    virtual INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const;

    // Runs a nested message loop until EndModalLoop is called, and returns its result, or -1 if the window was
    // destroyed. Shows the window if need be. Meanwhile the owner of a top-level window takes no input, nor does an
    // earlier dialog, whose loop could not return before this one. At idle times the window gets WM_KICKIDLE.
    int RunModalLoop();
    void EndModalLoop(int result);
    void UnblockOthers();  // the windows that this dialog blocks take input again, even before its loop has returned
    BOOL ContinueModal() const;
    static CWnd* GetInnermostModal();  // null: no modal loop runs

    HWND m_hWnd;  // number of the window; only the framework sets it

protected:
    virtual BOOL PreCreateWindow(CREATESTRUCT& cs);
    virtual void PreSubclassWindow() {}  // called as soon as m_hWnd is set: before WM_CREATE, or in SubclassWindow
    // Called when the window has gone; an object that owns itself deletes itself here.
    virtual void PostNcDestroy() {}

    virtual LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam);
    virtual BOOL OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result);
    virtual BOOL OnCommand(WPARAM wParam, LPARAM lParam);
    virtual BOOL OnNotify(WPARAM wParam, LPARAM lParam, LRESULT* result);
    virtual LRESULT DefWindowProc(UINT message, WPARAM wParam, LPARAM lParam);
    LRESULT Default();  // calls DefWindowProc for the message that is being handled
    static const MSG* GetCurrentMessage();

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Message handlers with the signatures that derived classes use in their message maps. By default each does what is
    // usual for its message.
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
    // Sent to the window under the pointer; by default passed on to the parent.
    BOOL OnMouseWheel(UINT /*flags*/, short /*delta*/, CPoint /*screen*/) { return static_cast<BOOL>(Default()); }
    void OnContextMenu(CWnd* /*clicked*/, CPoint /*screen; (-1, -1) by key*/) { Default(); }
    BOOL OnSetCursor(CWnd* /*under*/, UINT /*hitTest*/, UINT /*message*/) { return static_cast<BOOL>(Default()); }
    int OnMouseActivate(CWnd* /*topLevel*/, UINT /*hitTest*/, UINT /*message*/) { return static_cast<int>(Default()); }
    // `bar` is null for the window's own scroll bars. The position has all 32 bits: see PackScroll.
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

    WindowNode* m_node = nullptr;  // the window itself, which the table of handles keeps
};

inline HWND HandleOf(const CWnd* window)
{
    return window ? window->m_hWnd : nullptr;
}

// Makes the wParam of WM_HSCROLL and WM_VSCROLL. Their lParam is the handle of the scroll bar control, or 0.
constexpr WPARAM PackScroll(UINT code, int position)
{
    return static_cast<WPARAM>(static_cast<std::uint64_t>(static_cast<std::uint32_t>(position)) << 16 | code);
}

BOOL ReleaseCapture();
