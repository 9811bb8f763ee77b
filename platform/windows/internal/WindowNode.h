#pragma once

#include "platform/drawing/Bitmap.h"
#include "platform/drawing/Font.h"
#include "platform/drawing/internal/QtBridge.h"
#include "platform/windows/ScrollBarTrack.h"
#include "platform/windows/Wnd.h"

class CNativeWindow;

// NodePtr: code that sends messages must hold its windows by this. A handler may destroy any window; calls on its node
// then do nothing.
using NodePtr = std::shared_ptr<WindowNode>;

// WindowNode: everything that is known about a window. Its CWnd only has the handlers.
struct WindowNode : std::enable_shared_from_this<WindowNode> {
    WindowNode();
    ~WindowNode();

    // Making and finding the nodes of windows.
    static NodePtr Make(CWnd& window);
    static NodePtr Find(HWND hwnd);
    static NodePtr Of(const CWnd* window);
    static std::vector<NodePtr>& TopLevels();  // topmost first
    void AttachTo(CWnd* window);
    void Remove();  // takes the window out of the table of handles, and calls PostNcDestroy

    LRESULT Send(UINT message, WPARAM wParam = 0, LPARAM lParam = 0);
    COLORREF GetBorderColor() const;

    bool IsTopLevel() const { return !parent; }
    WindowNode& Root();
    NodePtr ParentOrOwner() const;
    std::vector<NodePtr>& Siblings();
    bool Holds(const WindowNode* other) const;    // also true for the window itself
    bool Owns(const WindowNode& topLevel) const;  // also when other owners stand between them
    void Unlink();
    // Calls `visit` for this window and then for its descendants, which `visit` may change.
    void ForTree(const std::function<void(WindowNode&)>& visit);

    // IsVisible and TakesInput are true only if this also holds for all parents.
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
    HWND owner;                     // only for a top-level window
    HWND notified;                  // the window that gets the notifications of this one, if set by CWnd::SetOwner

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
    bool keepsInputMethodOff = false;
    std::optional<QRegion> shape;

    CRect rect;    // in the parent's client area; for a top-level window on the screen
    CRect client;  // the client area, in the window's coordinates
    std::chrono::steady_clock::time_point placedAt;  // when the window was last shown or moved
    // when the program placed or showed the window by itself; zero if the user did it
    std::chrono::steady_clock::time_point unaskedAt;
    UINT reportedSizeType = SIZE_RESTORED;

    std::shared_ptr<CSurface> surface;  // the picture of the whole window
    QRegion invalid;                    // the part of the client area that must be painted again
    bool needsErase = false;
    bool needsFramePaint = false;
    bool awaitsPaint = false;  // the window is on the list of those that the next frame paints
    bool hasBegunPaint = false;
    bool redraws = true;

    struct ScrollBar {
        CScrollBarTrack track;
    };
    ScrollBar scrollBars[2] = {{CScrollBarTrack(SB_HORZ)}, {CScrollBarTrack(SB_VERT)}};
    bool isCloseButtonHot = false;

    // Only used for top-level windows.
    std::unique_ptr<CNativeWindow> native;  // made when the window is first shown
    CRect normalRect;                       // the window's place while neither maximised nor full screen
    bool isFullScreen = false;
    int opacity = 255;
    CBitmap icon;
    HWND lastFocus;
    std::chrono::steady_clock::time_point activatedAt;
    QRegion changed;           // the part of the pictures that is not yet on the screen
    std::vector<CRect> bands;  // frames drawn by InvertScreenFrame
    bool isModal = false;
    int modalResult = -1;
    std::vector<HWND> blocked;  // the windows that take no input until this dialog is answered
};

inline CWnd* WindowOf(const NodePtr& node)
{
    return node ? node->wnd : nullptr;
}

// The message that is being handled; null when no handler runs.
const MSG* CurrentMessage();
