#include "platform/windows/internal/Placement.h"

#include "platform/drawing/internal/Surface.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/Question.h"
#include "platform/windows/SeenPicture.h"
#include "platform/windows/internal/Focus.h"
#include "platform/windows/internal/Input.h"
#include "platform/windows/internal/Loop.h"
#include "platform/windows/internal/NativeWindow.h"
#include "platform/windows/internal/NonClient.h"
#include "platform/windows/internal/Painting.h"

namespace {

UINT SizeTypeOf(const WindowNode& node)
{
    if (node.HasStyle(WS_MINIMIZE))
        return SIZE_MINIMIZED;
    return node.HasStyle(WS_MAXIMIZE) ? SIZE_MAXIMIZED : SIZE_RESTORED;
}

int LayerOf(const NodePtr& topLevel, bool isAnyPinned)
{
    const int topMost = topLevel->isModal && isAnyPinned ? 2 : topLevel->HasExStyle(WS_EX_TOPMOST);
    const int own = topLevel->HasExStyle(WS_EX_NOACTIVATE) ? 3 : topMost;
    const NodePtr owner = topLevel->ParentOrOwner();
    return owner ? std::max(own, LayerOf(owner->Root().shared_from_this(), isAnyPinned)) : own;
}

// OrderTopLevels sorts the top-level windows. Menus, tips and notices come first. Then, if any window is pinned, come
// the modal dialogs and after them the pinned windows. All others follow. `moved` stays below the windows that it owns.
void OrderTopLevels(const WindowNode& moved)
{
    const bool isAnyPinned = IsAnyWindowPinned();
    std::vector<NodePtr>& all = WindowNode::TopLevels();
    const auto place = std::ranges::find(all, &moved, &NodePtr::get);
    std::stable_partition(place, all.end(), [&](const NodePtr& other) { return moved.Owns(*other); });
    auto rest = all.begin();
    // three partitions are faster than a sort, which would call LayerOf far more often
    for (const int layer : {3, 2, 1})
        rest = std::stable_partition(rest, all.end(),
                                     [&](const NodePtr& each) { return LayerOf(each, isAnyPinned) == layer; });
}

using Cover = std::pair<NodePtr, NodePtr>;  // a window, and one that lies over it

// The desktop's order of the windows, topmost first; empty when the desktop tells none. Never destroyed, because static
// windows are destroyed late.
std::vector<HWND>& s_stacking = *new std::vector<HWND>;

// All top-level windows, topmost first, as the desktop shows them. Its list lacks notices, menus and hidden windows.
// Notices come first here, since they lie above all others. Menus come last, as if they covered nothing: the user has
// seen what is below a menu before he opened it.
std::vector<NodePtr> OrderOnScreen()
{
    constexpr DWORD notice = WS_EX_TOPMOST | WS_EX_NOACTIVATE;
    std::vector<NodePtr> order = WindowNode::TopLevels();
    std::ranges::stable_sort(order, {}, [](const NodePtr& each) {
        return (each->exStyle & notice) == notice ? s_stacking.begin() : std::ranges::find(s_stacking, each->hwnd);
    });
    return order;
}

// Finds which windows cover each other. With `topLevel` only those over that window and the windows it owns, which come
// up together with it.
std::vector<Cover> FindCovers(const std::vector<NodePtr>& topmostFirst, const WindowNode* topLevel = nullptr)
{
    constexpr int sliver = 16;  // pixels: a window that covers no more than this hides nothing
    std::vector<Cover> covers;
    std::vector<NodePtr> above;
    for (const NodePtr& each : topmostFirst) {
        if (!each->IsVisible())
            continue;
        const CRect core = each->rect.Deflated(sliver, sliver);
        for (const NodePtr& other : above) {
            if ((!topLevel || each.get() == topLevel || topLevel->Owns(*each)) && core.Intersects(other->rect))
                covers.emplace_back(each, other);
        }
        if (!each->HasStyle(WS_MINIMIZE))
            above.push_back(each);
    }
    return covers;
}

struct FormerCover {
    HWND below;
    CRect place;
    Clock::time_point until;
};

// Windows that were covered until lately. Never destroyed, because static windows are destroyed late.
std::deque<FormerCover>& s_formerCovers = *new std::deque<FormerCover>;

// Places and times of the top-level windows that the program closed last, the latest first. A notice often goes
// together with a question.
std::array<std::pair<CRect, Clock::time_point>, 8> s_gone;

void NoteRaised(const std::vector<Cover>& before, const std::vector<Cover>& after)
{
    constexpr std::size_t remembered = 32;
    for (const auto& [raised, other] : before) {
        if (std::ranges::count(after, Cover(raised, other)) == 0 && !other->isModal)
            s_formerCovers.push_front({raised->hwnd, other->rect, Clock::now()});
    }
    s_formerCovers.resize(std::min(s_formerCovers.size(), remembered));
}

void NotePlace(WindowNode& node)
{
    node.placedAt = Clock::now();
    node.unaskedAt = s_isSetOffByUser ? Clock::time_point() : node.placedAt;
}

void InvalidateAfterResize(WindowNode& node, const CRect& oldClient)
{
    const CRect area(CPoint(), node.client.Size());
    const bool redrawsAll = node.client.TopLeft() != oldClient.TopLeft()
                            || (node.classStyle & CS_HREDRAW && area.Width() != oldClient.Width())
                            || (node.classStyle & CS_VREDRAW && area.Height() != oldClient.Height());
    if (node.surface)
        node.surface->Resize(node.rect.Size());
    InvalidateClient(node, QRegion(ToQt(area)) - (redrawsAll ? QRect() : QRect({0, 0}, ToQt(oldClient.Size()))), true);
    InvalidateNonClient(node);
}

CRect RoomOf(const WindowNode& node)
{
    return node.parent ? CRect(CPoint(), node.parent->client.Size()) : MonitorFromRect(node.rect).workArea;
}

void Place(WindowNode& node, const CRect& rect, bool frameChanged)
{
    const NodePtr held = node.shared_from_this();
    const CRect oldRect = node.rect;
    const CRect oldClient = node.client;
    const bool isResized = frameChanged || rect.Size() != oldRect.Size();

    if (node.parent && (isResized || rect != oldRect))
        ShowPlace(node);
    node.rect = rect;
    if (rect.TopLeft() != oldRect.TopLeft())
        NotePlace(node);
    if (!node.HasStyle(WS_MAXIMIZE) && !node.isFullScreen)
        node.normalRect = rect;
    if (isResized) {
        node.client = AskClientArea(node);
        InvalidateAfterResize(node, oldClient);
    }
    if (isResized || (node.parent && rect != oldRect))
        ShowPlace(node);
    if (node.native)
        RequestFrame();

    // A drag moves what was there in the old size. Only the drag itself may change the size of its window.
    if (node.parent && node.client.Size() != oldClient.Size() && CaptureNode() == held && !IsDragging(node))
        CancelCapture();
    if (node.client.Size() != oldClient.Size() || SizeTypeOf(node) != node.reportedSizeType)
        ReportSize(node);
    if (rect.TopLeft() != oldRect.TopLeft())
        ReportPosition(node);
}

}  // namespace

bool IsAnyWindowPinned()
{
    return std::ranges::any_of(WindowNode::TopLevels(), [](const NodePtr& node) {
        return node->IsVisible() && (node->exStyle & (WS_EX_TOPMOST | WS_EX_NOACTIVATE)) == WS_EX_TOPMOST;
    });
}

bool StaysOnTop(const WindowNode& topLevel)
{
    return topLevel.HasExStyle(WS_EX_TOPMOST) || (topLevel.isModal && IsAnyWindowPinned());
}

void Link(WindowNode& node, const NodePtr& above)
{
    const bool isChild = node.HasStyle(WS_CHILD);
    node.parent = isChild ? above.get() : nullptr;
    node.owner = above && !isChild ? above->hwnd : nullptr;
    node.native.reset();
    node.Siblings().push_back(node.shared_from_this());
    if (!isChild)
        Restack(node, &CWnd::wndTop);
}

void Restack(WindowNode& node, const CWnd* insertAfter)
{
    const NodePtr self = node.shared_from_this();
    const NodePtr after = WindowNode::Of(insertAfter);
    if (!node.isAlive || after == self || (after && after->parent != node.parent))
        return;
    if (insertAfter == &CWnd::wndTopMost)
        node.exStyle |= WS_EX_TOPMOST;
    else if (insertAfter == &CWnd::wndNoTopMost)
        node.exStyle &= ~WS_EX_TOPMOST;

    const std::vector<Cover> covers = node.parent ? std::vector<Cover>() : FindCovers(OrderOnScreen(), &node);
    std::vector<NodePtr>& siblings = node.Siblings();
    std::erase(siblings, self);
    auto place = after ? std::ranges::find(siblings, after) + 1 : siblings.begin();
    if (insertAfter == &CWnd::wndBottom)
        place = siblings.end();
    const bool isRaised = place == siblings.begin();
    siblings.insert(place, self);

    if (node.parent)
        return ShowPlace(node);
    OrderTopLevels(node);
    NoteRaised(covers, FindCovers(WindowNode::TopLevels(), &node));
    if (node.native && isRaised)
        node.native->Ask(CNativeWindow::Raise);
    if (isRaised)
        RaiseQuestionsAbove(node);
}

void FollowStacking(std::vector<HWND> topmostFirst)
{
    const std::vector<Cover> covers = FindCovers(OrderOnScreen());
    s_stacking = std::move(topmostFirst);
    NoteRaised(covers, FindCovers(OrderOnScreen()));
}

void FollowScreens()
{
    const std::vector<NodePtr> topLevels = WindowNode::TopLevels();
    for (const NodePtr& node : topLevels) {
        const CPoint center = node->rect.CenterPoint();
        if (node->IsVisible() && !HasDesktopFrame(*node) && !MonitorFromPoint(center).bounds.PtInRect(center))
            SetRect(*node, MovedIntoWorkArea(node->rect));
    }
}

bool IsCovered(const CWnd& window, CRect part)
{
    const NodePtr node = WindowNode::Of(&window);
    part = part & window.GetClientRect();  // leaves out what lies beyond the window, such as the end of a long row
    window.ClientToScreen(&part);
    if (!node)
        return false;
    const HWND root = node->Root().hwnd;
    const Clock::time_point seen = CSeenPicture::GetAimTime();
    return std::ranges::any_of(FindCovers(OrderOnScreen(), &node->Root()),
                               [&](const Cover& cover) {
                                   return cover.first->hwnd == root && !cover.second->isModal
                                          && cover.second->rect.Intersects(part);
                               })
           || std::ranges::any_of(s_formerCovers, [&](const FormerCover& cover) {
                  return cover.below == root && cover.until > seen && cover.place.Intersects(part);
              });
}

void RaiseQuestionsAbove(const WindowNode& topLevel)
{
    for (const NodePtr& other : WindowNode::TopLevels()) {
        if (other.get() == &topLevel)
            break;
        // A question that stays on top needs no raising above a window that doesn't: some desktops would raise its
        // owner, too, which hides the window.
        if (other->isModal && other->native && StaysOnTop(*other) == StaysOnTop(topLevel))
            other->native->Ask(CNativeWindow::Raise);
    }
}

void SetRect(WindowNode& node, const CRect& rect)
{
    Place(node, rect, false);
}

void RecalculateFrame(WindowNode& node)
{
    Place(node, node.rect, true);
}

CRect AskClientArea(WindowNode& node)
{
    const CRect whole = node.rect;
    NCCALCSIZE_PARAMS sizes{{whole}};
    node.Send(WM_NCCALCSIZE, TRUE, ToParam(&sizes));
    const CRect client = sizes.rgrc[0] - whole.TopLeft();
    return {client.TopLeft(), CSize(std::max(client.Width(), 0), std::max(client.Height(), 0))};
}

MINMAXINFO AskSizeLimits(WindowNode& node)
{
    MINMAXINFO limits;
    node.Send(WM_GETMINMAXINFO, 0, ToParam(&limits));
    return limits;
}

void ReportSize(WindowNode& node)
{
    node.reportedSizeType = SizeTypeOf(node);
    node.Send(WM_SIZE, node.reportedSizeType, MAKELPARAM(node.client.Width(), node.client.Height()));
}

void ReportPosition(WindowNode& node)
{
    node.Send(WM_MOVE, 0, PackPoint(node.rect.TopLeft() + node.client.TopLeft()));
}

std::chrono::steady_clock::time_point StandsSince(const WindowNode& node)
{
    return node.parent ? std::max(node.placedAt, StandsSince(*node.parent)) : node.placedAt;
}

bool HasJustComeUnasked(const WindowNode& topLevel)
{
    return topLevel.unaskedAt > CSeenPicture::GetAimTime();
}

Clock::time_point CameUnaskedAt(const WindowNode& node, CPoint screenPoint)
{
    if (node.parent)
        return std::max(node.unaskedAt, CameUnaskedAt(*node.parent, screenPoint));
    const auto gone = std::ranges::find_if(s_gone, [&](const auto& one) { return one.first.PtInRect(screenPoint); });
    return gone == s_gone.end() ? node.unaskedAt : std::max(node.unaskedAt, gone->second);
}

void NoteGoing(const WindowNode& node)
{
    if (!node.IsTopLevel() || !node.IsVisible() || s_isSetOffByUser || node.HasExStyle(WS_EX_TRANSPARENT))
        return;
    std::shift_right(s_gone.begin(), s_gone.end(), 1);
    s_gone.front() = {node.rect, Clock::now()};
}

void SetVisible(WindowNode& node, bool visible)
{
    const NodePtr held = node.shared_from_this();
    if (node.HasStyle(WS_VISIBLE) == visible || node.isDestroying)
        return;
    RequestFrame();
    if (visible) {
        node.style |= WS_VISIBLE;
        NotePlace(node);
        if (node.IsTopLevel())
            Restack(node, &CWnd::wndTop);
        return InvalidateTree(node);
    }

    NoteGoing(node);
    ShowPlace(node);
    node.style &= ~WS_VISIBLE;
    DropPictures(node);
    GiveUpCapture(node, Manner::WithMessages);
    if (node.IsTopLevel())
        GiveUpFocus(node, Manner::WithMessages);
}

void NoteReturn(WindowNode& node)
{
    NotePlace(node);
    InvalidateTree(node);  // paints the window again, since nothing was painted while it was minimised
}

void SetSizeState(WindowNode& node, DWORD state)
{
    if (node.HasStyle(WS_MINIMIZE))
        NoteReturn(node);
    if (state == WS_MINIMIZE) {
        node.style |= WS_MINIMIZE;  // keeps WS_MAXIMIZE, which tells later whether to restore the window maximised
        return SetRect(node, node.rect);
    }

    const bool staysMaximized = node.IsTopLevel() && node.HasStyle(WS_MAXIMIZE) && state == WS_MAXIMIZE;
    node.style = (node.style & ~(WS_MINIMIZE | WS_MAXIMIZE)) | state;
    SetRect(node, staysMaximized || node.isFullScreen ? node.rect : RectOfState(node));
}

CRect RectOfState(const WindowNode& node)
{
    if (node.isFullScreen)
        return MonitorFromRect(node.rect).bounds;
    return node.HasStyle(WS_MAXIMIZE) ? RoomOf(node) : node.normalRect;
}

CSize LimitedSize(CSize size, const MINMAXINFO& limits)
{
    return {std::max(std::min(size.cx, limits.ptMaxTrackSize.x), limits.ptMinTrackSize.x),
            std::max(std::min(size.cy, limits.ptMaxTrackSize.y), limits.ptMinTrackSize.y)};
}
