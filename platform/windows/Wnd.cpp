// CWnd: making and destroying windows, and their attributes. The other subjects of the class have a Wnd*.cpp each.
#include "platform/windows/Wnd.h"

#include "platform/drawing/Rgn.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/internal/Focus.h"
#include "platform/windows/internal/NativeWindow.h"
#include "platform/windows/internal/Painting.h"
#include "platform/windows/internal/Placement.h"

namespace {

// Returns the first rectangle of a window. A given position and width are used as they are, with
// negative sizes raised to 0. Otherwise a child starts empty, and a top-level window is centred on
// the first monitor: a given 300 x 200 is kept, while without a size a work area of 1600 x 1000
// yields 1200 x 750.
CRect StartRect(const CREATESTRUCT& cs)
{
    if (cs.x != CW_USEDEFAULT && cs.cx != CW_USEDEFAULT)
        return {CPoint(cs.x, cs.y), CSize(std::max(cs.cx, 0), std::max(cs.cy, 0))};
    if (cs.style & WS_CHILD)
        return {};
    const CRect work = GetMonitors().front().workArea;
    const bool hasSize = cs.cx > 0 && cs.cy > 0;
    return work.Centered(hasSize ? CSize(cs.cx, cs.cy) : CSize(work.Width() * 3 / 4, work.Height() * 3 / 4));
}

// Extent returns the distance from one edge to another. If one of them is CW_USEDEFAULT, the result wraps round instead
// of overflowing.
int Extent(int from, int to)
{
    return static_cast<int>(static_cast<UINT>(to) - static_cast<UINT>(from));
}

void Describe(WindowNode& node, const CREATESTRUCT& cs)
{
    // Leaves out the state bits, because CreateEx applies WS_MAXIMIZE and WS_VISIBLE only after
    // WM_CREATE.
    node.style = cs.style & ~(WS_VISIBLE | WS_MAXIMIZE | WS_MINIMIZE);
    node.exStyle = cs.dwExStyle;
    node.classStyle = cs.classStyle;
    node.className = cs.lpszClass;
    node.id = static_cast<int>(cs.id);
    node.text = cs.lpszName;
    node.font = GetThemeFont();
    node.cursor = cs.cursor;
    node.background = cs.background;
    node.rect = node.normalRect = StartRect(cs);
}

// Sends WM_DESTROY to a parent before its children. Handlers may change the list, so it walks a
// copy, and skips children that have moved elsewhere or are being destroyed already.
void SendDestroy(WindowNode& node)
{
    node.Send(WM_DESTROY);
    for (const NodePtr& child : std::vector(node.children))
        if (child->parent == &node && !std::exchange(child->isDestroying, true))
            SendDestroy(*child);
}

// Removes the children before their parent, so WM_NCDESTROY goes from the bottom up. The loop ends
// only because each call takes its child out of `children`; the NodePtr keeps that child alive
// meanwhile. Owned windows are looked for again, since handlers of WM_DESTROY may have made new
// ones.
void RemoveTree(WindowNode& node)
{
    node.isDestroying = true;
    for (const NodePtr& owned : std::vector(WindowNode::TopLevels()))
        if (owned->owner == node.hwnd && owned->wnd)
            owned->wnd->CWnd::DestroyWindow();
    while (!node.children.empty())
        RemoveTree(*NodePtr(node.children.front()));
    node.Send(WM_NCDESTROY);
    if (node.isAlive)
        node.Remove();
}

// Destroys a window in two passes: the whole tree hears WM_DESTROY before RemoveTree takes any of
// it apart. Windows owned by it or by its descendants go first. `isDestroying` makes a second call
// return at once, for example one from a WM_DESTROY handler.
void Destroy(const NodePtr& node, Manner manner)
{
    if (std::exchange(node->isDestroying, true))
        return;
    for (const NodePtr& owned : std::vector(WindowNode::TopLevels()))
        if (owned->wnd && node->Holds(WindowNode::Find(owned->owner).get()))
            owned->wnd->CWnd::DestroyWindow();

    NoteGoing(*node);
    ShowPlace(*node);
    node->style &= ~WS_VISIBLE;
    GiveUpCapture(*node, manner);
    GiveUpFocus(*node, manner);
    SendDestroy(*node);
    if (node->isAlive)
        RemoveTree(*node);
    RequestFrame();
}

}  // namespace

const CWnd CWnd::wndTop, CWnd::wndBottom, CWnd::wndTopMost, CWnd::wndNoTopMost;

CWnd::~CWnd()
{
    // Destroys the window without messages about the focus, since this object may be a member of a window that is half
    // destroyed itself.
    if (const NodePtr node = WindowNode::Of(this)) {
        // Detaches the object first, because its derived part is already gone and must get no
        // messages.
        node->AttachTo(nullptr);
        Destroy(node, Manner::Silently);
    }
}

BOOL CWnd::Create(const char* className, cstr text, DWORD style, const CRect& rect, CWnd* parent, UINT id,
                  void* parameter)
{
    // Without WS_POPUP the window becomes a child, and CreateEx then refuses a null parent unless
    // PreCreateWindow changes the style.
    return CreateEx(0, className, text, style & WS_POPUP ? style : style | WS_CHILD, rect, parent, id, parameter);
}

BOOL CWnd::CreateEx(DWORD exStyle, const char* className, cstr text, DWORD style, const CRect& rect, CWnd* parent,
                    UINT id, void* parameter)
{
    // An object holds one window at a time. This refusal does not call PostNcDestroy, so the
    // object and its present window stay.
    if (m_node)
        return FALSE;
    CREATESTRUCT cs{parameter,
                    HandleOf(parent),
                    id,
                    rect.left,
                    rect.top,
                    Extent(rect.left, rect.right),
                    Extent(rect.top, rect.bottom),
                    style,
                    exStyle,
                    text,
                    className};
    const bool agreed = PreCreateWindow(cs);
    // Looked up after PreCreateWindow, which may have changed the parent.
    const NodePtr above = WindowNode::Find(cs.hwndParent);
    if (!agreed || (cs.style & WS_CHILD && !above)) {
        // The object may delete itself here, so no member may be used afterwards.
        PostNcDestroy();
        return FALSE;
    }

    const NodePtr node = WindowNode::Make(*this);
    Describe(*node, cs);
    Link(*node, above);
    // The client area is the whole window for now, so that PreSubclassWindow finds a usable one
    // before AskClientArea settles it.
    node->client = node->Bounds();
    PreSubclassWindow();
    node->client = AskClientArea(*node);
    // Handlers may destroy the window and the object with it. From here on the code relies on the
    // local `node`, and calls a method of this object only while `node->wnd` is set.
    if (node->Send(WM_CREATE, 0, ToParam(&cs)) == -1)
        Destroy(node, Manner::WithMessages);

    ReportSize(*node);
    ReportPosition(*node);
    if (cs.style & WS_MAXIMIZE)
        SetSizeState(*node, WS_MAXIMIZE);
    if (cs.style & WS_VISIBLE && node->wnd)
        ShowWindow(SW_SHOW);
    return node->isAlive;
}

BOOL CWnd::CreateMessageWindow(CWnd* parent)
{
    // Without a parent it must be a popup, since CreateEx refuses a child that has none.
    return CreateEx(0, nullptr, "", HandleOf(parent) ? WS_CHILD : WS_POPUP, {}, parent);
}

BOOL CWnd::PreCreateWindow(CREATESTRUCT&)
{
    return TRUE;
}

BOOL CWnd::DestroyWindow()
{
    const NodePtr node = WindowNode::Of(this);
    if (node)
        Destroy(node, Manner::WithMessages);
    // Uses only the local pointer, as PostNcDestroy may have deleted this object. The result is
    // TRUE even if the window was already being destroyed.
    return node != nullptr;
}

BOOL CWnd::SubclassWindow(HWND hwnd)
{
    const NodePtr node = WindowNode::Find(hwnd);
    if (!node || m_node)
        return FALSE;
    // Attached before PreSubclassWindow, which may use the handle. The frame and size are then
    // worked out anew, because this object may handle them differently; WM_CREATE is not sent
    // again.
    node->AttachTo(this);
    PreSubclassWindow();
    RecalculateFrame(*node);
    ReportSize(*node);
    InvalidateTree(*node);
    return TRUE;
}

BOOL CWnd::SubclassDlgItem(UINT id, CWnd* parent)
{
    return parent && SubclassWindow(HandleOf(parent->GetDlgItem(static_cast<int>(id))));
}

CWnd* CWnd::FromHandle(HWND hwnd)
{
    return WindowOf(WindowNode::Find(hwnd));
}

DWORD CWnd::GetStyle() const
{
    return m_node ? m_node->style : 0;
}

DWORD CWnd::GetExStyle() const
{
    return m_node ? m_node->exStyle : 0;
}

BOOL CWnd::ModifyStyle(DWORD remove, DWORD add, UINT /*positionFlags*/)
{
    const NodePtr node = WindowNode::Of(this);
    // `add` wins over `remove` for a bit in both: style 6 with remove 2 and add 3 gives 7.
    const DWORD style = (GetStyle() & ~remove) | add;
    if (!node || style == node->style)
        return FALSE;
    // Keeps the old WS_VISIBLE bit, so that SetVisible still sees the change and carries it out.
    node->style = (style & ~WS_VISIBLE) | (node->style & WS_VISIBLE);
    SetVisible(*node, style & WS_VISIBLE);
    RecalculateFrame(*node);
    InvalidateClient(*node, node->Bounds(), true);
    return TRUE;
}

int CWnd::GetDlgCtrlID() const
{
    return m_node ? m_node->id : 0;
}

void CWnd::SetDlgCtrlID(int id)
{
    if (m_node)
        m_node->id = id;
}

LPARAM CWnd::GetUserData() const
{
    return m_node ? m_node->userData : 0;
}

void CWnd::SetUserData(LPARAM data)
{
    if (m_node)
        m_node->userData = data;
}

void CWnd::SetWindowText(cstr text)
{
    // Sends a copy, because the handler may change the original.
    SendMessage(WM_SETTEXT, 0, ToParam(CString(text).c_str()));
}

CString CWnd::GetWindowText() const
{
    return m_node ? m_node->text : CString();
}

void CWnd::SetFont(const CFont* font, BOOL redraw)
{
    if (!m_node)
        return;
    m_node->font = font ? *font : GetThemeFont();
    if (redraw)
        Invalidate();
    // The message carries the window's own copy of the font, which does not depend on the
    // caller's.
    SendMessage(WM_SETFONT, ToParam(&m_node->font), redraw);
}

CFont* CWnd::GetFont() const
{
    // Without a window this is the theme's shared font, so callers must not change it through the
    // pointer.
    return m_node ? &m_node->font : const_cast<CFont*>(&GetThemeFont());
}

void CWnd::SetIcon(const CBitmap& icon)
{
    if (m_node)
        m_node->icon = icon;
    RequestFrame();
}

void CWnd::SetOpacity(int alpha)
{
    if (m_node)
        m_node->opacity = std::clamp(alpha, 0, 255);
    RequestFrame();
}

void CWnd::SetWindowRgn(const CRgn* region)
{
    if (!m_node)
        return;
    // Null removes the shape, whereas an empty region is stored as a shape.
    m_node->shape = region ? std::optional<QRegion>(region->GetData()) : std::nullopt;
    ShowPlace(*m_node);
}

COLORREF CWnd::GetBorderColor() const
{
    return GetTheme().line;
}
