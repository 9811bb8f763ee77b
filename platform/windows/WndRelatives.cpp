// CWnd: parents, owners, children and siblings.
#include "platform/windows/Wnd.h"
#include "platform/windows/internal/Input.h"
#include "platform/windows/internal/Painting.h"
#include "platform/windows/internal/Placement.h"

namespace {

// Callers get handles because a window may end while they walk the list; FromHandle then gives
// null for it.
std::vector<HWND> HandlesOf(const std::vector<NodePtr>& nodes)
{
    std::vector<HWND> handles;
    for (const NodePtr& node : nodes)
        handles.push_back(node->hwnd);
    return handles;
}

// An index outside the list gives null, so GetWindow can ask for a neighbour past either end, or
// for the first child of a window without children.
CWnd* WindowAt(const std::vector<NodePtr>& nodes, std::ptrdiff_t index)
{
    return index >= 0 && index < std::ssize(nodes) ? nodes[index]->wnd : nullptr;
}

}  // namespace

CWnd* CWnd::GetParent() const
{
    return m_node ? WindowOf(m_node->ParentOrOwner()) : nullptr;
}

CWnd* CWnd::SetParent(CWnd* parent)
{
    const NodePtr node = WindowNode::Of(this);
    const NodePtr above = WindowNode::Of(parent);
    // Refuses a parent that is the window itself, lies inside it or belongs to a window it owns,
    // since that would close a loop. The null result is the same as for a window that had no
    // parent.
    if (!node || node->Holds(above.get()) || (above && node->Owns(above->Root())))
        return nullptr;
    // Kept as a handle, so a former parent that ends during the change comes back as null and not
    // as a dangling pointer.
    const HWND old = HandleOf(GetParent());
    // Has to come before Unlink, while the window's place under its old parent can still be found.
    ShowPlace(*node);
    node->Unlink();
    // WS_CHILD and WS_POPUP exclude each other: without a new parent the window becomes a popup.
    node->style = above ? (node->style | WS_CHILD) & ~WS_POPUP : (node->style | WS_POPUP) & ~WS_CHILD;
    Link(*node, above);
    Restack(*node, &wndTop);
    InvalidateTree(*node);
    RecalculateFrame(*node);
    return FromHandle(old);
}

// A window named with SetOwner comes before the parent. If it has since ended, the answer is null,
// without falling back to the parent.
CWnd* CWnd::GetOwner() const
{
    return m_node && m_node->notified ? FromHandle(m_node->notified) : GetParent();
}

void CWnd::SetOwner(CWnd* owner)
{
    // This redirects GetOwner only; the owner that GW_OWNER reports is a separate field.
    if (m_node)
        m_node->notified = HandleOf(owner);
}

CWnd* CWnd::GetTopLevelWindow() const
{
    return m_node ? m_node->Root().wnd : nullptr;
}

CWnd* CWnd::GetTopLevelParent() const
{
    const CWnd* const above = GetParent();
    // Climbs through owners as well as parents, so a control in an owned popup leads to the
    // popup's owner, whereas GetTopLevelWindow stops at the popup.
    return above ? above->GetTopLevelParent() : GetTopLevelWindow();
}

CWnd* CWnd::GetWindow(UINT relation) const
{
    if (!m_node)
        return nullptr;
    const std::vector<NodePtr>& siblings = m_node->Siblings();
    // Siblings stand in z-order with the topmost first, so the next one lies below.
    const std::ptrdiff_t index = std::ranges::find(siblings, m_node, &NodePtr::get) - siblings.begin();
    switch (relation) {
    case GW_HWNDFIRST: return WindowAt(siblings, 0);
    case GW_HWNDLAST: return WindowAt(siblings, std::ssize(siblings) - 1);
    case GW_HWNDNEXT: return WindowAt(siblings, index + 1);
    case GW_HWNDPREV: return WindowAt(siblings, index - 1);
    case GW_OWNER: return FromHandle(m_node->owner);
    case GW_CHILD: return WindowAt(m_node->children, 0);
    default: return nullptr;
    }
}

std::vector<HWND> CWnd::GetChildren() const
{
    return m_node ? HandlesOf(m_node->children) : std::vector<HWND>();
}

std::vector<HWND> CWnd::GetTopLevelWindows()
{
    return HandlesOf(WindowNode::TopLevels());
}

BOOL CWnd::IsChild(const CWnd* descendant) const
{
    return m_node && descendant && descendant != this && m_node->Holds(descendant->m_node);
}

CWnd* CWnd::GetDlgItem(int id) const
{
    if (!m_node)
        return nullptr;
    const auto found = std::ranges::find(m_node->children, id, &WindowNode::id);
    return found != m_node->children.end() ? (*found)->wnd : nullptr;
}

CWnd* CWnd::GetDescendantWindow(int id) const
{
    // A direct child wins over a deeper one with the same id. Below that, the branches are
    // searched in z-order.
    CWnd* found = GetDlgItem(id);
    for (const HWND hwnd : GetChildren())
        if (const CWnd* const child = FromHandle(hwnd); child && !found)
            found = child->GetDescendantWindow(id);
    return found;
}

CWnd* CWnd::ChildWindowFromPoint(CPoint clientPoint) const
{
    // Also covers a window without a node: its client rectangle is empty and holds no point, so
    // m_node isn't touched below.
    if (!GetClientRect().PtInRect(clientPoint))
        return nullptr;
    // The first hit is the topmost. Only direct children count, hidden ones are passed over, and a
    // point on none of them gives the window itself.
    for (const NodePtr& child : m_node->children)
        if (child->HasStyle(WS_VISIBLE) && child->rect.PtInRect(clientPoint))
            return child->wnd;
    return m_node->wnd;
}

CWnd* CWnd::WindowFromPoint(CPoint screenPoint)
{
    return WindowOf(HitTest(screenPoint).node);
}

void CWnd::SetDlgItemText(int id, cstr text)
{
    if (CWnd* const item = GetDlgItem(id))
        item->SetWindowText(text);
}

CString CWnd::GetDlgItemText(int id) const
{
    const CWnd* const item = GetDlgItem(id);
    return item ? item->GetWindowText() : CString();
}
