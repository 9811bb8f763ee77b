#include "platform/notices/PopupPlacement.h"

#include "platform/drawing/Theme.h"
#include "platform/notices/PopupControl.h"
#include "platform/windows/Monitors.h"

namespace {

// Up from there, past what is in the way.
std::optional<CPoint> FindInColumn(CSize size, CPoint corner, std::span<const CRect> taken)
{
    while (corner.x >= size.cx && corner.y >= size.cy) {
        const CRect wanted(corner - size, size);
        const auto obstacle = std::ranges::find_if(taken, [&](const CRect& other) { return other.Intersects(wanted); });
        if (obstacle == taken.end())
            return corner;
        corner.y = obstacle->top;
    }
    return std::nullopt;
}

}  // namespace

std::optional<CPoint> FindPopupCorner(CSize size, CPoint origin, std::span<const CRect> taken)
{
    std::vector<int> columns{origin.x};
    for (const CRect& other : taken) {
        if (other.left < origin.x)
            columns.push_back(other.left);
    }
    std::ranges::sort(columns, std::greater());
    for (const int right : columns) {
        if (const auto corner = FindInColumn(size, {right, origin.y}, taken))
            return corner;
    }
    return std::nullopt;
}

std::vector<CPoint> StackPopups(std::span<const CSize> sizes, CPoint origin, std::span<const CRect> taken)
{
    std::vector<CPoint> corners;
    for (const CSize size : sizes) {
        const auto corner = FindInColumn(size, origin, taken);
        if (!corner)
            break;
        corners.push_back(*corner);
        origin.y = corner->y - size.cy;
    }
    return corners;
}

namespace {

struct ShownPopup {
    HWND window;
    PopupRank rank;
    CPoint corner;  // where it was put; once the user has dragged it, it stays where he left it
};

std::vector<HWND> s_keptClear;
HWND s_tradedTable;
std::vector<ShownPopup> s_shown;  // oldest first

// The space between and around them may be covered.
CRect GetControlsRect(const CWnd& window)
{
    CRect controls;
    for (const HWND child : window.GetChildren()) {
        if (const CWnd* const control = CWnd::FromHandle(child); control && control->IsWindowVisible())
            controls |= control->GetWindowRect();
    }
    return controls;
}

std::vector<CRect> GetKeptClearRects()
{
    std::erase_if(s_keptClear, [](HWND window) { return !CWnd::FromHandle(window); });
    std::vector<CRect> rects;
    for (const HWND window : s_keptClear) {
        if (CWnd::FromHandle(window)->IsWindowVisible())
            rects.push_back(GetControlsRect(*CWnd::FromHandle(window)));
    }
    return rects;
}

struct Place {
    CPoint corner;
    std::vector<CRect> taken;  // what it keeps clear of
};

// On a full screen it lies over the table that is traded from, else over a pinned window, never over what is to stay
// clear.
std::optional<Place> FindPlace(CSize size, const CRect& screen, const CWnd* self = nullptr)
{
    std::vector<CRect> taken = GetKeptClearRects();
    const std::size_t controls = taken.size();
    for (const HWND handle : CWnd::GetTopLevelWindows()) {
        const CWnd* const window = CWnd::FromHandle(handle);
        if (window && window != self && window->IsWindowVisible() && !window->IsIconic()
            && (window->GetExStyle() & (WS_EX_TOPMOST | WS_EX_NOACTIVATE)) == WS_EX_TOPMOST)
            taken.push_back(window->GetWindowRect());
    }
    const std::size_t windows = taken.size();
    if (const CWnd* const table = CWnd::FromHandle(s_tradedTable); table && table->IsWindowVisible())
        taken.push_back(table->GetWindowRect());

    const CSize clearOfStatusBar(Measure::groupGap, Measure::statusBar + Measure::groupGap);
    const CPoint origin = screen.BottomRight() - clearOfStatusBar;
    for (const std::size_t count : {taken.size(), windows, controls}) {
        taken.resize(count);
        if (const auto corner = FindPopupCorner(size, origin, taken))
            return Place{*corner, taken};
    }
    return std::nullopt;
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

// The oldest of the lowest rank; the newest only when it is alone.
std::size_t FindWhatGivesWay(std::span<const ShownPopup> shown)
{
    const auto older = shown.first(std::max<std::size_t>(shown.size() - 1, 1));
    return std::ranges::min_element(older, {}, &ShownPopup::rank) - older.begin();
}

// The page below is needed too: what gives way may take a third of the screen's height, or be a single one.
bool IsColumnTooHigh(const CRect& screen)
{
    int count = 0, height = 0;
    for (const ShownPopup& shown : s_shown) {
        if (shown.rank == PopupRank::GivesWay) {
            ++count;
            height += PopupOf(shown)->GetPopupSize().cy;
        }
    }
    return count > 1 && height > screen.Height() / 3;
}

// One column, the newest on top. What finds no place in it is closed.
void StackShownPopups()
{
    const CRect screen = GetMonitors().front().workArea;
    while (!s_shown.empty()) {
        std::vector<CSize> sizes;
        for (const ShownPopup& shown : s_shown)
            sizes.push_back(PopupOf(shown)->GetPopupSize());
        const CSize largest(std::ranges::max(sizes, {}, &CSize::cx).cx, std::ranges::max(sizes, {}, &CSize::cy).cy);
        const auto place = FindPlace(largest, screen);
        const std::vector<CPoint> corners =
            place ? StackPopups(sizes, place->corner, place->taken) : std::vector<CPoint>();
        if (corners.size() == sizes.size() && !IsColumnTooHigh(screen)) {
            for (std::size_t index = 0; index < corners.size(); ++index) {
                s_shown[index].corner = corners[index];
                PopupOf(s_shown[index])->SetPopupPos(corners[index]);
            }
            return;
        }
        const auto leaving = s_shown.begin() + static_cast<std::ptrdiff_t>(FindWhatGivesWay(s_shown));
        CXTPPopupControl* const popup = PopupOf(*leaving);
        s_shown.erase(leaving);
        popup->Close();
    }
}

}  // namespace

void KeepClearOfPopups(const CWnd& window)
{
    s_keptClear.push_back(window.GetSafeHwnd());
}

void KeepTradedTableClear(const CWnd& table)
{
    s_tradedTable = table.GetSafeHwnd();
}

void MovePopupsOffControls()
{
    ForgetClosedPopups();
    const std::vector<CRect> controls = GetKeptClearRects();
    const bool isAnyCovered = std::ranges::any_of(s_shown, [&](const ShownPopup& shown) {
        const CRect covered = PopupOf(shown)->GetWindowRect();
        return std::ranges::any_of(controls, [&](const CRect& rect) { return rect.Intersects(covered); });
    });
    if (isAnyCovered)
        StackShownPopups();
}

BOOL ShowPopupInCorner(CXTPPopupControl& popup, CWnd* notifyWindow, PopupRank rank)
{
    ForgetClosedPopups();
    const BOOL isShown = popup.Show(notifyWindow);
    s_shown.push_back({popup.GetSafeHwnd(), rank, {}});
    StackShownPopups();
    return isShown;
}

void MoveClearOfOrders(CWnd& window, const CRect& screen)
{
    const CSize size = window.GetWindowRect().Size();
    const auto place = FindPlace(size, screen, &window);
    window.MoveWindow(MovedIntoWorkArea({(place ? place->corner : screen.BottomRight()) - size, size}));
}
