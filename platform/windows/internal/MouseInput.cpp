#include "platform/core/ScopeExit.h"
#include "platform/windows/MessageLoop.h"
#include "platform/windows/SeenPicture.h"
#include "platform/windows/internal/Focus.h"
#include "platform/windows/internal/Input.h"
#include "platform/windows/internal/Loop.h"
#include "platform/windows/internal/Placement.h"

namespace {

constexpr int samePlace = 16;  // pixels: two presses this near to each other are at the same place

std::vector<HWND> s_awaitingLeave;
HWND s_inFrameOf;  // the window whose border, title or scroll bar is under the pointer
HWND s_lastPressed;

struct MissedPress {
    HWND in;
    CPoint place;
    Clock::time_point at;  // when the press was missed, or the last key was typed for what it should have opened
    bool isTyped = false;
};

MissedPress s_missed;

struct PressSeries {
    Clock::time_point beganAt;
    Clock::time_point lastAt;
    CPoint place;
    Clock::time_point aimedAt;  // the last press to which the user moved the mouse, or before which he paused
};

PressSeries s_series;
UINT s_flags = 0;
bool s_dropsRelease = false;
HWND s_dragging;  // the window that handles a mouse message that it has captured

bool IsPress(UINT message)
{
    return message == WM_LBUTTONDOWN || message == WM_RBUTTONDOWN || message == WM_MBUTTONDOWN;
}

bool IsDoubleClick(UINT message)
{
    return message == WM_LBUTTONDBLCLK || message == WM_RBUTTONDBLCLK || message == WM_MBUTTONDBLCLK;
}

bool IsSamePlace(CPoint one, CPoint other)
{
    return CRect(one, CSize()).Inflated(samePlace, samePlace).PtInRect(other);
}

bool IsRelease(UINT message)
{
    return message == WM_LBUTTONUP || message == WM_RBUTTONUP || message == WM_MBUTTONUP;
}

// Notes the press that is being handled. It goes on with a series if the user can't have reacted to the press before.
void NoteSeries(CPoint place)
{
    const Clock::time_point now = CSeenPicture::GetPressTime();
    const auto follows = [&](Clock::duration within) {
        return s_series.lastAt <= now && now - s_series.lastAt < within;
    };
    const bool isThere = IsSamePlace(s_series.place, place);
    const bool goesOn = isThere && follows(CSeenPicture::timeToReact);
    const bool isAimed = !isThere || !follows(CSeenPicture::timeToAim);
    s_series = {goesOn ? s_series.beganAt : now, now, place, isAimed ? now : s_series.aimedAt};
}

Hit HitTestTree(const NodePtr& node, CPoint screenPoint)
{
    const CPoint inWindow = screenPoint + -node->ScreenOrigin();
    if (!node->HasStyle(WS_VISIBLE) || node->HasStyle(WS_MINIMIZE) || !node->Bounds().PtInRect(inWindow)
        || (node->IsTopLevel() && node->HasExStyle(WS_EX_TRANSPARENT)))
        return {};
    if (node->shape && !node->shape->contains(ToQt(inWindow)))
        return {};
    if (node->HasStyle(WS_DISABLED))
        return node->IsTopLevel() ? Hit{node, HTERROR} : Hit{};

    if (node->client.PtInRect(inWindow))
        for (const NodePtr& child : std::vector(node->children))
            if (Hit hit = HitTestTree(child, screenPoint); hit.node)
                return hit;
    const auto part = static_cast<int>(node->Send(WM_NCHITTEST, 0, PackPoint(screenPoint)));
    return part == HTTRANSPARENT ? Hit{} : Hit{node, part};
}

void NoteState(const MouseInput& input)
{
    NoteModifiers(input.modifiers);
    NoteKey(VK_LBUTTON, input.buttons & MK_LBUTTON);
    NoteKey(VK_RBUTTON, input.buttons & MK_RBUTTON);
    NoteKey(VK_MBUTTON, input.buttons & MK_MBUTTON);
    s_flags = input.buttons | (input.modifiers.shift ? MK_SHIFT : 0) | (input.modifiers.control ? MK_CONTROL : 0);
}

void ReportLeaving(const Hit& now)
{
    const HWND under = now.node ? now.node->hwnd : nullptr;
    const HWND inClientOf = now.part == HTCLIENT ? under : nullptr;
    for (const HWND hwnd : std::vector(s_awaitingLeave)) {
        if (hwnd != inClientOf && std::erase(s_awaitingLeave, hwnd) > 0)
            RouteMessage({hwnd, WM_MOUSELEAVE, 0, 0, GetCursorPos()});
    }
    const HWND old = std::exchange(s_inFrameOf, inClientOf ? nullptr : under);
    if (old != s_inFrameOf)
        SendMessage(old, WM_NCMOUSELEAVE);
}

// Finds a disabled text field at a point. Clicks on it go to the window below.
NodePtr FindFieldThatIsOff(const WindowNode& below, CPoint screenPoint)
{
    for (const NodePtr& child : std::vector(below.children)) {
        if (!child->IsVisible() || !child->Bounds().PtInRect(screenPoint + -child->ScreenOrigin()))
            continue;
        if (!child->TakesInput() && (child->Send(WM_GETDLGCODE) & DLGC_HASSETSEL))
            return child;
        if (NodePtr field = FindFieldThatIsOff(*child, screenPoint))
            return field;
    }
    return nullptr;
}

// Activates the window that was pressed. False: the window wants the press to be dropped. A press on a disabled text
// field gives that field the focus: the user believes that the cursor is there now, and what he types must not go into
// another field.
bool ActivateByPress(const Hit& hit, UINT message, CPoint screenPoint)
{
    const NodePtr root = hit.node->Root().shared_from_this();
    const LRESULT answer =
        hit.node->Send(WM_MOUSEACTIVATE, WPARAM(root->hwnd), MAKELPARAM(hit.part, static_cast<int>(message)));
    if (answer != MA_NOACTIVATE && answer != MA_NOACTIVATEANDEAT) {
        if (ActiveNode() == root && WindowNode::TopLevels().front() != root)
            // Windows that came up by themselves may lie over the active one.
            Restack(*root, &CWnd::wndTop);
        Activate(root, WA_CLICKACTIVE);
    }
    RaiseQuestionsAbove(*root);
    if (const NodePtr field = FindFieldThatIsOff(*hit.node, screenPoint))
        GiveFocus(field);
    return answer != MA_ACTIVATEANDEAT && answer != MA_NOACTIVATEANDEAT;
}

// True when the program has brought a window, page or pane there by itself, before the user can have seen it. A press
// that only moves the cursor into a text field, or opens a list, still counts: otherwise what the user types would go
// into the field that he used before.
bool HasJustComeUnasked(const Hit& hit, CPoint screenPoint)
{
    // s_series.aimedAt: a page's clicking game would choose a file in a window that the page opens under the mouse, and
    // who presses the button of an order's question three times would press what lies under it.
    const Clock::time_point aimedAt = std::min(CSeenPicture::GetAimTime(), s_series.aimedAt);
    return hit.node->Root().unaskedAt > aimedAt
           || (CameUnaskedAt(*hit.node, screenPoint) > aimedAt
               && !(hit.node->Send(WM_GETDLGCODE) & (DLGC_HASSETSEL | DLGC_DROPSDOWN)));
}

// True for the second click of a double click when the first went to another window: this window has come up between
// the two, and the user did not mean it.
bool IsStray(const Hit& hit, UINT message)
{
    return IsDoubleClick(message) && hit.node->hwnd != s_lastPressed && hit.part == HTCLIENT
           && !hit.node->Root().HasExStyle(WS_EX_NOACTIVATE);
}

// A second click counts as a double click only in the window of the first, and only when that window wants double
// clicks.
UINT MessageFor(const Hit& hit, UINT message)
{
    constexpr UINT fromPress = WM_LBUTTONDBLCLK - WM_LBUTTONDOWN;
    if (!IsPress(message) && !IsDoubleClick(message))
        return message;
    const bool isSameWindow = s_lastPressed == hit.node->hwnd;
    const bool takesDouble = hit.part != HTCLIENT || hit.node->classStyle & CS_DBLCLKS;
    return IsDoubleClick(message) && !(isSameWindow && takesDouble) ? message - fromPress : message;
}

MSG ToMessage(const Hit& hit, UINT message, CPoint screenPoint, int wheelDelta)
{
    const HWND hwnd = hit.node->hwnd;
    if (message == WM_MOUSEWHEEL)
        return {hwnd, message, MAKEWPARAM(static_cast<int>(s_flags), wheelDelta), PackPoint(screenPoint), screenPoint};
    if (hit.part != HTCLIENT)
        return {hwnd, message - WM_MOUSEMOVE + WM_NCMOUSEMOVE, hit.part, PackPoint(screenPoint), screenPoint};
    return {hwnd, message, s_flags, PackPoint(screenPoint + -hit.node->ClientScreenOrigin()), screenPoint};
}

}  // namespace

CSeenPicture::Time GetSeriesStart()
{
    const CSeenPicture::Time pressed = CSeenPicture::GetPressTime();
    return pressed == s_series.lastAt ? s_series.beganAt : pressed;
}

void NoteMissedPress(const CWnd& window)
{
    // Clock::now(), not the time of the press: a busy program shows the user only later that his press was missed.
    s_missed = {window.m_hWnd, GetCursorPos(), Clock::now()};
}

void DropPress(CWnd& window)
{
    NoteMissedPress(window);
    if (s_tellOfMissedPress)
        s_tellOfMissedPress(window);
}

bool FollowsMissedPress()
{
    return s_missed.in && s_missed.at > (s_missed.isTyped ? CSeenPicture::GetLookUpTime() : CSeenPicture::GetAimTime());
}

void ForgetMissedPress()
{
    s_missed = {};
}

bool IsForMissedPress(const CWnd& window)
{
    if (s_missed.in != window.m_hWnd || s_missed.at < CSeenPicture::GetLookUpTime())
        return false;
    s_missed.at = Clock::now();
    s_missed.isTyped = true;
    return true;
}

Hit HitTest(CPoint screenPoint, HWND likelyTopLevel)
{
    std::vector<NodePtr> topLevels = WindowNode::TopLevels();
    std::ranges::stable_partition(topLevels, [&](const NodePtr& node) {
        return node->HasExStyle(WS_EX_NOACTIVATE) || node->hwnd == likelyTopLevel;
    });
    for (const NodePtr& topLevel : topLevels)
        if (Hit hit = HitTestTree(topLevel, screenPoint); hit.node)
            return hit;
    return {};
}

void DeliverMouse(const MouseInput& input)
{
    // s_press: the times of the last press. They also hold when the button is released, however long that takes.
    static CSeenPicture::Times s_press;
    const CSeenPicture picture(IsRelease(input.message) ? s_press : CSeenPicture::GetTimes());
    if (IsPress(input.message) || IsDoubleClick(input.message)) {
        s_press = CSeenPicture::GetTimes();
        NoteSeries(input.screenPoint);
    }

    if (IsPress(input.message)) {
        NotePress();
        s_dropsRelease = false;  // true here: another program has got the release that was to be dropped
    }
    const CPoint point = input.screenPoint;
    NotePointer(point);
    NoteState(input);

    const bool isCaptured = CaptureNode() != nullptr;
    const Hit hit = isCaptured ? Hit{CaptureNode(), HTCLIENT} : HitTest(point, input.topLevel);
    ReportLeaving(hit);
    if (!hit.node || (IsRelease(input.message) && std::exchange(s_dropsRelease, false)))
        return;

    const UINT message = MessageFor(hit, input.message);
    const bool presses = IsPress(message) || IsDoubleClick(message);
    // An open list hears of the press first. Activating the pressed window would close the list, and the press would
    // then do its work in that window. A text field gets the press all the same: otherwise what the user types would go
    // into the field that he used before.
    if (MSG activation{hit.node->hwnd, WM_MOUSEACTIVATE, 0, 0, point};
        presses && !isCaptured && OfferToHooks(activation) && !(hit.node->Send(WM_GETDLGCODE) & DLGC_HASSETSEL)) {
        s_lastPressed = {};  // otherwise the second click of a double click would act in the window
        return DropRelease();
    }
    if (presses && !isCaptured && (HasJustComeUnasked(hit, point) || IsStray(hit, input.message))) {
        // isNews: the user is told only once for a double click. For its second click he is told only if this window
        // had taken the first.
        const bool isNews = std::exchange(s_lastPressed, {}) == hit.node->hwnd || !IsDoubleClick(input.message);
        if (hit.node->wnd)
            isNews ? DropPress(*hit.node->wnd) : NoteMissedPress(*hit.node->wnd);
        return;
    }
    if (presses) {
        s_lastPressed = hit.node->hwnd;
        CSeenPicture::s_hitCameAt = CameUnaskedAt(*hit.node, point);
        NoteTarget(hit.part == HTERROR ? Target::Waiting : Target::Usable);
        // A second press at the same place: the user has seen that the first one was missed.
        if (s_missed.in == hit.node->hwnd && IsSamePlace(s_missed.place, point))
            ForgetMissedPress();
    }
    if (hit.part == HTERROR) {
        SetCursor(LoadCursor(IDC_ARROW));
        if (presses) {
            Restack(*hit.node, &CWnd::wndTop);  // raises the window, as desktops do with a pressed one
            Activate(hit.node, WA_CLICKACTIVE);
        }
        return;
    }
    if (!isCaptured) {
        const Clock::time_point before = Clock::now();
        if (presses && !ActivateByPress(hit, message, point))
            return;
        // ActivateByPress may have ended an entry in another window. If that has changed this window, the user did not
        // aim at what is here now.
        if (presses && StandsSince(*hit.node) > before)
            return hit.node->wnd ? DropPress(*hit.node->wnd) : void();
        hit.node->Send(WM_SETCURSOR, WPARAM(hit.node->hwnd), MAKELPARAM(hit.part, static_cast<int>(message)));
    }
    if (presses)
        FinishComposition();  // otherwise the pressed window would act on a field that lacks its last word
    {
        const ScopedValue dragging(s_dragging, isCaptured ? hit.node->hwnd : HWND());
        RouteMessage(ToMessage(hit, message, point, input.wheelDelta));
    }
    if (isCaptured && !CaptureNode())
        ReportLeaving(HitTest(GetCursorPos()));
}

void DropRelease()
{
    s_dropsRelease = IsKeyDown(VK_LBUTTON) || IsKeyDown(VK_RBUTTON) || IsKeyDown(VK_MBUTTON);
}

bool IsDragging(const WindowNode& node)
{
    return s_dragging == node.hwnd;
}

void DeliverMouseLeft()
{
    if (!CaptureNode())
        ReportLeaving({});
}

void WatchMouse(HWND hwnd)
{
    if (std::ranges::count(s_awaitingLeave, hwnd) == 0)
        s_awaitingLeave.push_back(hwnd);
}
