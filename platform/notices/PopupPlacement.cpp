#include "platform/notices/PopupPlacement.h"

#include "platform/drawing/Theme.h"
#include "platform/notices/PopupControl.h"
#include "platform/windows/Monitors.h"

namespace {

struct ShownPopup {
    HWND window;
    PopupRank rank;
    CPoint corner;  // where it was put; once the user has dragged it, it stays where he left it
};

constexpr UINT shortStayMs = 5000;  // over something that the user may need

struct NeededPart {
    HWND window;
    int width = std::numeric_limits<int>::max();  // from the left
};

std::vector<NeededPart> s_orderWindows, s_sparedWindows;
std::vector<ShownPopup> s_shown;  // oldest first

void AddShown(std::vector<NeededPart>& parts, std::vector<CRect>& rects)
{
    std::erase_if(parts, [](const NeededPart& part) { return !CWnd::FromHandle(part.window); });
    for (const auto& [handle, width] : parts) {
        CWnd& window = *CWnd::FromHandle(handle);
        const CRect rect = window.GetWindowRect();
        if (window.IsWindowVisible() && !window.GetTopLevelWindow()->IsIconic())
            rects.push_back({rect.TopLeft(), CSize(std::min(width, rect.Width()), rect.Height())});
    }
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

struct Place {
    CPoint corner;
    int covered;  // pixels of what is spared
};

enum class OrderWindows { Taken, Spared };

// Clear of what is taken and of what orders are given in, over as little as possible of pinned windows, prices, menus
// and an open dialog. Of several such places the lowest, and there the rightmost.
std::optional<Place> FindPlace(CSize size, const CRect& screen, std::vector<CRect> taken, const CWnd* self = nullptr,
                               OrderWindows orderWindows = OrderWindows::Taken)
{
    std::vector<CRect> spared;
    AddShown(s_orderWindows, orderWindows == OrderWindows::Taken ? taken : spared);
    AddShown(s_sparedWindows, spared);
    std::ranges::copy(GetPinned(self), std::back_inserter(spared));
    if (const CWnd* const dialog = CWnd::GetInnermostModal())
        spared.push_back(dialog->GetWindowRect());

    // At the right a list's scroll bar stays free.
    const CRect room(screen.left, screen.top, screen.right - Measure::groupGap, screen.bottom - Measure::statusBar);
    std::vector<int> bottoms{room.bottom}, rights{room.right, room.left + size.cx};
    for (const auto& rects : {taken, spared}) {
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
            for (const CRect& other : spared)
                covered += (other & wanted).Width() * (other & wanted).Height();
            if (!best || covered < best->covered)
                best = {wanted.BottomRight(), covered};
        }
    }
    return best;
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

// The oldest of the lowest rank, but not the newest.
ShownPopup& FindWhatGivesWay()
{
    return *std::ranges::min_element(std::span(s_shown).first(s_shown.size() - 1), {}, &ShownPopup::rank);
}

// What lies below is needed too.
bool AreTooMany()
{
    constexpr int most = 4, mostWithSuccesses = 2;  // an order that is filled at once has two reports
    return s_shown.size() > most
           || (s_shown.size() > mostWithSuccesses
               && std::ranges::count(s_shown, PopupRank::GivesWay, &ShownPopup::rank) > 1);
}

// The newest first, but those that stay before the others, of which only one that has the corner stays as long as the
// user chose. Answers the first that finds no place, if any. Where ladders fill the screen, the first that stays lies
// over them for a moment: else nobody would hear of a refused order.
ShownPopup* PlaceShownPopups(const CRect& screen)
{
    std::vector<ShownPopup*> ordered;
    for (ShownPopup& shown : s_shown | std::views::reverse)
        ordered.push_back(&shown);
    std::ranges::stable_sort(ordered, std::greater(), &ShownPopup::rank);

    const bool hasDialog = CWnd::GetInnermostModal();  // what makes way for it comes back
    std::vector<CRect> placed;
    for (ShownPopup* shown : ordered) {
        CXTPPopupControl& popup = *PopupOf(*shown);
        const bool givesWay = shown->rank == PopupRank::GivesWay;
        auto place = FindPlace(popup.GetPopupSize(), screen, placed);
        if (!place && !givesWay && placed.empty())
            place = FindPlace(popup.GetPopupSize(), screen, {}, nullptr, OrderWindows::Spared);
        if (!place)
            return shown;
        if ((place->covered > 0 && (givesWay || !hasDialog)) || (givesWay && !placed.empty()))
            popup.SetShowDelay(shortStayMs);
        popup.SetPopupPos(shown->corner = place->corner);
        placed.push_back(popup.GetWindowRect());
    }
    return nullptr;
}

void Close(const ShownPopup& leaving)
{
    CXTPPopupControl* const popup = PopupOf(leaving);
    s_shown.erase(s_shown.begin() + (&leaving - s_shown.data()));
    popup->Close();
}

}  // namespace

void KeepClearOfPopups(const CWnd& orderWindow, int leftPart)
{
    s_orderWindows.push_back({orderWindow.GetSafeHwnd(), leftPart});
}

void SpareFromPopups(const CWnd& window)
{
    s_sparedWindows.push_back({window.GetSafeHwnd()});
}

void ArrangePopups()
{
    ForgetClosedPopups();
    const CRect screen = GetMonitors().front().workArea;
    while (AreTooMany())
        Close(FindWhatGivesWay());
    while (const ShownPopup* const homeless = PlaceShownPopups(screen))
        Close(*homeless);
}

BOOL ShowPopupInCorner(CXTPPopupControl& popup, CWnd* notifyWindow, PopupRank rank)
{
    const BOOL isShown = popup.Show(notifyWindow);
    s_shown.push_back({popup.GetSafeHwnd(), rank, popup.GetWindowRect().BottomRight()});
    ArrangePopups();
    return isShown;
}

void MoveClearOfOrders(CWnd& window, const CRect& screen)
{
    const CSize size = window.GetWindowRect().Size();
    const auto place = FindPlace(size, screen, {}, &window);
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
