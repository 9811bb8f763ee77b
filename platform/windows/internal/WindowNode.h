#pragma once

#include "platform/drawing/Bitmap.h"
#include "platform/drawing/Font.h"
#include "platform/drawing/internal/QtBridge.h"
#include "platform/windows/ScrollBarTrack.h"
#include "platform/windows/Wnd.h"

class CNativeWindow;

// Code that sends messages holds its nodes by this: a handler may destroy any window, and a dead node ignores all.
using NodePtr = std::shared_ptr<WindowNode>;

// A window as the framework knows it; the CWnd only brings the handlers.
struct WindowNode : std::enable_shared_from_this<WindowNode> {
    WindowNode();
    ~WindowNode();

    // The handle table
    static NodePtr Make(CWnd& window);
    static NodePtr Find(HWND hwnd);
    static NodePtr Of(const CWnd* window);
    static std::vector<NodePtr>& TopLevels();  // topmost first
    void AttachTo(CWnd* window);
    void Remove();  // the handle dies and PostNcDestroy runs

    LRESULT Send(UINT message, WPARAM wParam = 0, LPARAM lParam = 0);
    COLORREF GetBorderColor() const;

    // The tree
    bool IsTopLevel() const { return !parent; }
    WindowNode& Root();
    NodePtr ParentOrOwner() const;
    std::vector<NodePtr>& Siblings();
    bool Holds(const WindowNode* other) const;    // true for itself too
    bool Owns(const WindowNode& topLevel) const;  // directly or not
    void Unlink();
    // Calls `visit` for this window and then for its descendants, which `visit` may change.
    void ForTree(const std::function<void(WindowNode&)>& visit);

    // State, with that of the parents
    bool IsVisible() const;
    bool TakesInput() const;
    bool HasStyle(DWORD bits) const { return (style & bits) == bits; }
    bool HasExStyle(DWORD bits) const { return (exStyle & bits) == bits; }

    CRect Bounds() const { return {CPoint(), rect.Size()}; }
    CPoint ScreenOrigin() const;
    CPoint ClientScreenOrigin() const { return ScreenOrigin() + client.TopLeft(); }

    HWND hwnd;
    CWnd* wnd = nullptr;
    bool isAlive = true;
    bool isDestroying = false;

    WindowNode* parent = nullptr;
    std::vector<NodePtr> children;  // topmost first
    HWND owner;                     // of a top-level window
    HWND notified;                  // set by CWnd::SetOwner

    DWORD style = 0;
    DWORD exStyle = 0;
    UINT classStyle = 0;
    CString className;
    int id = 0;
    LPARAM userData = 0;
    CString text;
    CFont font;
    HCURSOR cursor;
    HBRUSH background = nullptr;
    std::optional<CRect> inputCaret;
    std::optional<QRegion> shape;

    CRect rect;                                      // in the parent's client area, or on the screen
    CRect client;                                    // in the window
    std::chrono::steady_clock::time_point placedAt;  // when it last came to its place or into sight
    // placedAt, if the program placed or showed the window by itself; else zero
    std::chrono::steady_clock::time_point unaskedAt;
    UINT reportedSizeType = SIZE_RESTORED;

    std::shared_ptr<CSurface> surface;  // the whole window
    QRegion invalid;                    // client coordinates
    bool needsErase = false;
    bool needsFramePaint = false;
    bool awaitsPaint = false;  // the window is on the list for the next frame
    bool hasBegunPaint = false;
    bool redraws = true;

    struct ScrollBar {
        CScrollBarTrack track;
    };
    ScrollBar scrollBars[2] = {{CScrollBarTrack(SB_HORZ)}, {CScrollBarTrack(SB_VERT)}};
    bool isCloseButtonHot = false;

    // Top-level windows only
    std::unique_ptr<CNativeWindow> native;  // made when it is first shown
    CRect normalRect;                       // its place while neither maximised nor full screen
    bool isFullScreen = false;
    int opacity = 255;
    CBitmap icon;
    HWND lastFocus;
    std::chrono::steady_clock::time_point activatedAt;  // when it was last activated
    QRegion changed;                                    // not yet on the screen
    std::vector<CRect> bands;                           // drawn by InvertScreenFrame
    bool isModal = false;
    int modalResult = -1;
    std::vector<HWND> blocked;  // take no input before this dialog is answered
};

inline CWnd* WindowOf(const NodePtr& node)
{
    return node ? node->wnd : nullptr;
}

// The message being handled; null outside all handlers.
const MSG* CurrentMessage();
