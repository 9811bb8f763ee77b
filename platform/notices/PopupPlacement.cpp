#include "platform/notices/PopupPlacement.h"

#include "platform/drawing/Theme.h"
#include "platform/notices/PopupControl.h"
#include "platform/windows/Keys.h"
#include "platform/windows/MessageLoop.h"
#include "platform/windows/Monitors.h"

namespace {

struct ShownPopup {
    HWND window;
    PopupRank rank;
    CPoint corner;  // the popup's bottom right corner as the program has placed it; the user may have dragged it away
};

constexpr UINT shortStayMs = 8000;  // how long a popup stays that covers something the user may need

struct NeededPart {
    HWND window;
    // size of the part that popups must not cover; it begins at the window's top left corner
    CSize size{wholeExtent, wholeExtent};
    bool endsWithControls = false;
};

// Surroundings: the windows that popups keep away from, and the screen that they are on.
struct Surroundings {
    CRect screen;
    std::vector<CRect> orderWindows, spared;
    std::vector<CRect> forms;  // whole order forms, including their empty part, on which popups may lie

    bool operator==(const Surroundings&) const = default;
};

std::vector<NeededPart> s_orderWindows, s_sparedWindows;
std::vector<ShownPopup> s_shown;  // oldest first
Surroundings s_arrangedFor;

// The distance from the window's left edge to the end of its last control.
int GetReachOfControls(const CWnd& window)
{
    int reach = 0;
    for (const HWND handle : window.GetChildren()) {
        const CWnd& child = *CWnd::FromHandle(handle);
        if (!child.IsWindowVisible())
            continue;
        const CRect rect = child.GetRectInParent();
        reach = std::max(reach, child.GetChildren().empty() ? rect.right : rect.left + GetReachOfControls(child));
    }
    return reach;
}

// The visible top-level windows but popups, the frontmost first.
std::vector<const CWnd*> GetMainWindows()
{
    std::vector<const CWnd*> windows;
    for (const HWND handle : CWnd::GetTopLevelWindows()) {
        const CWnd* const window = CWnd::FromHandle(handle);
        if (window && !(window->GetExStyle() & WS_EX_NOACTIVATE) && window->IsWindowVisible() && !window->IsIconic())
            windows.push_back(window);
    }
    return windows;
}

// True when another main window covers the whole of `rect`, a part of `window`.
bool LiesBehindAnother(const CWnd& window, const CRect& rect, const std::vector<const CWnd*>& mainWindows)
{
    const auto self = std::ranges::find(mainWindows, window.GetTopLevelWindow());
    return std::any_of(mainWindows.begin(), self,
                       [&](const CWnd* other) { return (other->GetWindowRect() & rect) == rect; });
}

std::vector<CRect> GetShownParts(std::vector<NeededPart>& parts, const std::vector<const CWnd*>& mainWindows)
{
    std::erase_if(parts, [](const NeededPart& part) { return !CWnd::FromHandle(part.window); });
    std::vector<CRect> rects;
    for (const NeededPart& part : parts) {
        const CWnd& window = *CWnd::FromHandle(part.window);
        const CRect rect = window.GetWindowRect();
        if (!window.IsWindowVisible() || window.GetTopLevelWindow()->IsIconic()
            || LiesBehindAnother(window, rect, mainWindows))
            continue;
        const int width = part.endsWithControls ? GetReachOfControls(window) : part.size.cx;
        rects.push_back({rect.TopLeft(), CSize(std::min(width, rect.Width()), std::min(part.size.cy, rect.Height()))});
    }
    return rects;
}

enum class Others { All, Above };

std::vector<CRect> GetPinned(const CWnd* self, Others which = Others::All)
{
    std::vector<CRect> pinned;
    for (const HWND handle : CWnd::GetTopLevelWindows()) {
        const CWnd* const window = CWnd::FromHandle(handle);
        if (window && window == self && which == Others::Above)
            break;
        if (window && window != self && window->IsWindowVisible() && !window->IsIconic()
            && (window->GetExStyle() & (WS_EX_TOPMOST | WS_EX_NOACTIVATE)) == WS_EX_TOPMOST)
            pinned.push_back(window->GetWindowRect());
    }
    return pinned;
}

bool MeetsPinned(const CWnd& window, Others which)
{
    return std::ranges::any_of(GetPinned(&window, which),
                               [&](const CRect& pinned) { return pinned.Intersects(window.GetWindowRect()); });
}

Surroundings LookAround(const CRect& screen, const CWnd* self = nullptr)
{
    const std::vector<const CWnd*> mainWindows = GetMainWindows();
    Surroundings found{screen, GetShownParts(s_orderWindows, mainWindows), GetShownParts(s_sparedWindows, mainWindows)};
    for (const NeededPart& part : s_orderWindows) {
        const CWnd& window = *CWnd::FromHandle(part.window);
        const CRect rect = window.GetWindowRect();
        if (part.endsWithControls && window.IsWindowVisible() && !LiesBehindAnother(window, rect, mainWindows))
            found.forms.push_back(rect);
    }
    std::ranges::copy(GetPinned(self), std::back_inserter(found.spared));
    if (const CWnd* const dialog = CWnd::GetInnermostModal())
        found.spared.push_back(dialog->GetWindowRect());
    return found;
}

struct Place {
    CPoint corner;
    int covered;  // how many pixels the popup would cover of windows that should stay free
};

// Finds a place clear of other popups and of order forms, which covers as little as possible of pinned windows, prices,
// menus and an open dialog. Of several such places the lowest, and there the rightmost.
std::optional<Place> FindPlace(CSize size, const Surroundings& around, std::vector<CRect> taken)
{
    std::ranges::copy(around.orderWindows, std::back_inserter(taken));

    // Leaves room at the right edge of the screen, where a list has its scroll bar.
    const CRect& screen = around.screen;
    const CRect room(screen.left, screen.top, screen.right - Measure::groupGap, screen.bottom - Measure::statusBar);
    std::vector<int> bottoms{room.bottom}, rights{room.right, room.left + size.cx};
    for (const std::vector<CRect>& rects : {std::cref(taken), std::cref(around.spared)}) {
        for (const CRect& other : rects) {
            bottoms.push_back(other.top);
            rights.push_back(other.left);
        }
    }
    std::ranges::sort(bottoms, std::greater());
    std::ranges::sort(rights, std::greater());

    std::optional<Place> best;
    for (const int bottom : bottoms) {
        for (const int right : rights) {
            const CRect wanted(CPoint(right, bottom) - size, size);
            if ((wanted & room) != wanted
                || std::ranges::any_of(taken, [&](const CRect& other) { return other.Intersects(wanted); }))
                continue;
            int covered = 0;
            for (const CRect& other : around.spared)
                covered += (other & wanted).Width() * (other & wanted).Height();
            if (!best || covered < best->covered)
                best = {wanted.BottomRight(), covered};
        }
    }
    return best;
}

Surroundings WithOrderWindowsSpared(Surroundings around)
{
    std::ranges::copy(std::exchange(around.orderWindows, {}), std::back_inserter(around.spared));
    return around;
}

CXTPPopupControl* PopupOf(const ShownPopup& shown)
{
    return dynamic_cast<CXTPPopupControl*>(CWnd::FromHandle(shown.window));
}

void ForgetClosedPopups()
{
    std::erase_if(s_shown, [](const ShownPopup& shown) {
        const CXTPPopupControl* const popup = PopupOf(shown);
        return !popup || popup->GetWindowRect().BottomRight() != shown.corner;
    });
}

// The popup that is closed when there are too many: the oldest one of the lowest rank. The newest popup is never
// closed.
ShownPopup& FindWhatGivesWay()
{
    return *std::ranges::min_element(std::span(s_shown).first(s_shown.size() - 1), {}, &ShownPopup::rank);
}

// True when the popups hide too much of what lies below.
bool AreTooMany()
{
    // Up to 4 popups may be open, but only 2 if several of them have the rank GivesWay, as reports of success do. An
    // order that is filled at once has two such reports.
    constexpr int most = 4, mostWithSuccesses = 2;
    return s_shown.size() > most
           || (s_shown.size() > mostWithSuccesses
               && std::ranges::count(s_shown, PopupRank::GivesWay, &ShownPopup::rank) > 1);
}

// PlaceShownPopups gives each popup a place, first those of the highest rank, and of these the newest first. Returns
// the first popup for which there is no place, or null.
ShownPopup* PlaceShownPopups(const Surroundings& around)
{
    std::vector<ShownPopup*> ordered;
    for (ShownPopup& shown : s_shown | std::views::reverse)
        ordered.push_back(&shown);
    std::ranges::stable_sort(ordered, std::greater(), &ShownPopup::rank);

    // Popups make way for an open dialog, and go back when it closes. So a popup that covers something only meanwhile
    // need not close early.
    const bool hasDialog = CWnd::GetInnermostModal();
    std::vector<CRect> placed;
    for (ShownPopup* shown : ordered) {
        CXTPPopupControl& popup = *PopupOf(*shown);
        const bool givesWay = shown->rank == PopupRank::GivesWay;
        auto place = FindPlace(popup.GetPopupSize(), around, placed);
        // Price ladders may fill the screen. One popup then covers them for a moment, or the user would not hear of a
        // refused order.
        if (!place && !givesWay && placed.empty())
            place = FindPlace(popup.GetPopupSize(), WithOrderWindowsSpared(around), {});
        if (!place)
            return shown;
        popup.SetPopupPos(shown->corner = place->corner);
        const CRect rect = popup.GetWindowRect();
        const bool isBesideForm =
            std::ranges::any_of(around.forms, [&](const CRect& form) { return form.Intersects(rect); });
        // A popup of rank GivesWay closes soon, except for one beside an order form.
        if (givesWay ? !isBesideForm || !placed.empty() : place->covered > 0 && !hasDialog)
            popup.LimitShowDelay(shortStayMs);
        placed.push_back(rect);
    }
    return nullptr;
}

void Close(const ShownPopup& leaving)
{
    CXTPPopupControl* const popup = PopupOf(leaving);
    s_shown.erase(s_shown.begin() + (&leaving - s_shown.data()));
    popup->Close();
}

// The screen with the foremost main frame: a window that no other one owns. The primary screen when none is shown.
CRect GetScreenOfProgram()
{
    for (const HWND handle : CWnd::GetTopLevelWindows()) {
        const CWnd* const window = CWnd::FromHandle(handle);
        if (window && !window->GetParent() && !(window->GetExStyle() & WS_EX_NOACTIVATE) && window->IsWindowVisible())
            return MonitorFromRect(window->GetWindowRect()).workArea;
    }
    return GetMonitors().front().workArea;
}

void ArrangePopups(const CRect& screen)
{
    s_arrangedFor = LookAround(screen);
    while (AreTooMany())
        Close(FindWhatGivesWay());
    while (const ShownPopup* const homeless = PlaceShownPopups(s_arrangedFor))
        Close(*homeless);
}

// Arranges the popups anew, but not while a button is pressed: a popup that moved away under the pointer would leave
// the click to the window below.
void FollowSurroundings()
{
    if (IsKeyDown(VK_LBUTTON))
        return;
    const std::size_t count = s_shown.size();
    ForgetClosedPopups();
    // Popups stay on their screen when the user goes to a main frame on another one. Only the next popup takes them
    // there.
    const CRect screen = MonitorFromRect(s_arrangedFor.screen).workArea;
    if (s_shown.size() != count || LookAround(screen) != s_arrangedFor)
        ArrangePopups(screen);
}

}  // namespace

void KeepClearOfPopups(const CWnd& orderWindow, CSize part)
{
    s_orderWindows.push_back({orderWindow.GetSafeHwnd(), part});
}

void KeepFormClearOfPopups(const CWnd& orderForm)
{
    s_orderWindows.push_back({.window = orderForm.GetSafeHwnd(), .endsWithControls = true});
}

void SpareFromPopups(const CWnd& window)
{
    s_sparedWindows.push_back({window.GetSafeHwnd()});
}

BOOL ShowPopupInCorner(CXTPPopupControl& popup, CWnd* notifyWindow, PopupRank rank)
{
    static const CMessageObserver idleTimes(WM_IDLEUPDATECMDUI, [](const MSG& message) {
        if (std::ranges::count(s_shown, message.hwnd, &ShownPopup::window) > 0)
            FollowSurroundings();
    });
    ForgetClosedPopups();
    const BOOL isShown = popup.Show(notifyWindow);
    s_shown.push_back({popup.GetSafeHwnd(), rank, popup.GetWindowRect().BottomRight()});
    ArrangePopups(GetScreenOfProgram());
    return isShown;
}

void MoveClearOfOrders(CWnd& window, const CRect& screen)
{
    const CSize size = window.GetWindowRect().Size();
    const auto place = FindPlace(size, LookAround(screen, &window), {});
    window.MoveWindow(MovedIntoWorkArea({(place ? place->corner : screen.BottomRight()) - size, size}));
}

bool HidesPinnedWindow(const CWnd& window)
{
    return MeetsPinned(window, Others::All);
}

bool IsUnderPinnedWindow(const CWnd& window)
{
    return MeetsPinned(window, Others::Above);
}
