// CAreaChartWnd: mouse, keys and commands.
#include "app/settings/SysParam.h"
#include "charts/kline/settings/KChartModeData.h"
#include "charts/kline/window/AreaChartWnd.h"
#include "panekit/framework/PaneWnd.h"
#include "panekit/tools/ToolMgr.h"
#include "ui/alerts/AlertMarks.h"

namespace {

constexpr int LINE_KEYS = 0;  // the keyboard type with which the left and right arrows scroll by single bars
// A point outside the client area, passed to OnHover to say that the mouse is over nothing.
constexpr CPoint NOWHERE(-1, -1);

// Returns the signed number of bars to scroll, or nothing if the key does not scroll under the
// chosen keyboard type; OnChartKey then reports the key as unhandled. With a page of 59, the left
// arrow gives -1 when it scrolls by single bars and -59 otherwise. Page Up and Page Down work in
// the first type, Home and End in the other.
std::optional<int> GetScrollOfKey(UINT key, int page, int all)
{
    const bool byLines = GetSysParam().KeyBoardType == LINE_KEYS;
    switch (key) {
    case VK_LEFT: return byLines ? -1 : -page;
    case VK_RIGHT: return byLines ? 1 : page;
    case VK_PRIOR: return byLines ? std::optional(-page) : std::nullopt;
    case VK_NEXT: return byLines ? std::optional(page) : std::nullopt;
    case VK_HOME: return byLines ? std::nullopt : std::optional(-all);
    case VK_END: return byLines ? std::nullopt : std::optional(all);
    default: return std::nullopt;
    }
}

}  // namespace

void CAreaChartWnd::OnScroll(UINT code, int trackPosition)
{
    const CChartView& view = GetView();
    switch (code) {
    case SB_LEFT:
    case SB_LINELEFT: return ScrollBars(-1);
    case SB_RIGHT:
    case SB_LINERIGHT: return ScrollBars(1);
    case SB_PAGELEFT: return ScrollBars(-GetPageSlots());
    case SB_PAGERIGHT: return ScrollBars(GetPageSlots());
    case SB_THUMBPOSITION:
    // The track position is an absolute first slot, as ReportBars gave it to the scroll bar, so it
    // is turned into a distance: from first slot 120 to position 150 is a scroll of 30.
    case SB_THUMBTRACK: return ScrollBars(trackPosition - view.GetFirst());
    }
}

void CAreaChartWnd::ScrollBars(int count)
{
    // Indicators and places are computed again only when the view reports a move.
    if (GetOwnView().ScrollBy(count))
        CalcCurrentTA();
}

bool CAreaChartWnd::OnChartKey(UINT key)
{
    const CChartView& view = GetView();
    // Must be tested before the plain Return key, or Ctrl+Return would move the focus instead of
    // enlarging the area.
    if (IsKeyDown(VK_CONTROL) && (key == VK_RETURN || key == VK_UP))
        OnSubChartsChanged();
    else if (key == VK_RETURN || key == VK_SPACE)
        MoveFocusArea(true);
    else if (const auto count = GetScrollOfKey(key, GetPageSlots(), view.GetSlotCount()))
        ScrollBars(*count);
    else
        return false;
    return true;
}

// Changes the width of the bars. When all bars are in view they fill the chart's width anyway, so steps that would
// change nothing are skipped.
void CAreaChartWnd::OnPaneCommand(UINT command)
{
    CKChartModeData& settings = GetKChartModeData();
    const int shownWidth = m_places.placeWidth;
    const CChartView& view = GetView();
    if (command == ChartCommand::MoreBars && view.GetVisibleCount() < view.GetSlotCount()) {
        settings.StepBarWidthDown();
    } else if (command == ChartCommand::FewerBars) {
        // The set width can be smaller than the width shown when few bars fill the chart. With 5
        // set and 12 shown, steps up to 12 would look the same, so the loop goes on to the first
        // one above 12 or until there is no larger step.
        while (settings.StepBarWidthUp() && settings.GetBarWidth() <= shownWidth)
            continue;
    } else if (command == ChartCommand::DefaultBarWidth) {
        settings.ResetStatusIdx();
        GetOwnView().ScrollBy(view.GetSlotCount());
    }
    RecalcLayout();
}

void CAreaChartWnd::OnSubChartsChanged()
{
    if (!TakesIndicators(m_look.mainType))
        return;
    CKChartModeData& settings = GetKChartModeData();
    const int focus = GetFocusArea();
    const std::vector<int> shown = GetLayout().GetShownPositions();
    // Areas are numbered from the top, while positions are fixed places in the settings. The
    // position has to be read before the areas change, because it is what identifies the sub-chart
    // afterwards. With positions 0, 2 and 3 shown, focus 3 means position 3; if that one alone
    // remains, its area becomes 1.
    const int position = focus == MAIN_AREA ? CKChartModeData::MAIN_CHART : shown.at(focus - 1);
    if (!settings.HasMaximizedArea(settings.m_freq)) {
        settings.MaximizeArea(settings.m_freq, position);
    } else {
        settings.RestoreAreas(settings.m_freq);
    }

    // Keeps the focus on its area, whose number may have changed, because areas are numbered from the top.
    const std::vector<int> nowShown = GetLayout().GetShownPositions();
    settings.m_focusIndex =
        focus == MAIN_AREA ? MAIN_AREA : 1 + static_cast<int>(std::ranges::find(nowShown, position) - nowShown.begin());
    ApplyChartSettings();
}

// Moves the focus in a circle. Going back adds count - 1 instead of subtracting 1, because % of a
// negative number is negative in C++. With three areas starting at 0, back from 0 gives (0 + 2) %
// 3 = 2. Without a main chart, the circle starts at area 1.
void CAreaChartWnd::MoveFocusArea(bool forward)
{
    const int first = m_look.mainType == MainChart::None ? 1 : MAIN_AREA;
    const int count = static_cast<int>(m_frame.areas.size()) - first;
    if (count > 0)
        SetFocusArea(first + (GetFocusArea() - first + (forward ? 1 : count - 1)) % count);
}

// The badge in the title is the one spot with a tip; -1 tells the framework that there is none at
// this point.
INT_PTR CAreaChartWnd::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    constexpr int BADGE_TOOL = 1;
    if (!m_title.GetBadgeRect().PtInRect(point))
        return -1;
    *info = {m_hWnd, BADGE_TOOL, m_title.GetBadgeRect(), m_title.GetBadgeTip()};
    return BADGE_TOOL;
}

// Leaves one bar of the old page in view as a landmark: 60 visible bars give a page of 59. The
// minimum of 1 keeps paging keys working when one bar or none is visible.
int CAreaChartWnd::GetPageSlots() const
{
    return std::max(GetView().GetVisibleCount() - 1, 1);
}

// Tells where the chart itself answers the mouse, whatever tool is chosen. Indicator titles count
// only with the pointer, so that a drawing tool can be used across them.
bool CAreaChartWnd::KeepsMouseAt(CPoint point) const
{
    return m_frame.HitTestDivider(point) != NO_AREA || GetTitleHotRect().PtInRect(point)
           || IsOverAlertMark(*this, point) || (GetCurrentToolID() == Tool::Pointer && HitTestTitle(point) != NO_AREA);
}

// Handles hovering and the focus here, so that they also work while a drawing tool handles the mouse.
BOOL CAreaChartWnd::OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result)
{
    if (message == WM_MOUSEMOVE) {
        // Windows drops the request once it has sent WM_MOUSELEAVE, so it is renewed with each
        // move.
        TrackMouseEvent();
        // During a drag nothing is highlighted, even if the mouse passes over a title.
        OnHover(HasCapture() ? NOWHERE : UnpackPoint(lParam));
    } else if (message == WM_MOUSELEAVE) {
        OnHover(NOWHERE);
    } else if (message == WM_LBUTTONDOWN || message == WM_RBUTTONDOWN) {
        HideSymbolBar();
        if (const int area = m_frame.HitTestArea(UnpackPoint(lParam)); area != NO_AREA)
            SetFocusArea(area);
    }
    // The message goes on in each case, so the handlers below run after the focus has moved.
    return CTABaseWnd::OnWndMsg(message, wParam, lParam, result);
}

void CAreaChartWnd::OnMouseMove(UINT, CPoint point)
{
    if (m_draggedDivider == NO_AREA)
        return;
    // Changes the frame alone. The settings keep the old heights until the button is released, and
    // RecalcLayout is avoided here because it would split the areas from those settings and undo
    // the drag.
    m_frame.MoveDivider(m_draggedDivider, point.y, GetKChartModeData().GetLargerFont(FontKind::Text).GetHeight());
    CalcKChartInfo();
}

void CAreaChartWnd::OnLButtonDown(UINT flags, CPoint point)
{
    // The order decides who gets a click where things overlap: the title, then alert marks, then
    // dividers, and last the drawing tools through the base class.
    if (OnTitleClick(WM_LBUTTONDOWN, point) || PassMouseToAlertMarks(MarkMouse::Click, *this, point))
        return;
    m_draggedDivider = m_frame.HitTestDivider(point);
    if (m_draggedDivider != NO_AREA)
        SetCapture();
    else
        CTABaseWnd::OnLButtonDown(flags, point);
}

void CAreaChartWnd::OnLButtonUp(UINT flags, CPoint point)
{
    // The divider is cleared before ReleaseCapture, because that call sends WM_CAPTURECHANGED at
    // once. OnCaptureChanged would otherwise take the drag for interrupted and restore the old
    // heights.
    if (std::exchange(m_draggedDivider, NO_AREA) == NO_AREA)
        return CTABaseWnd::OnLButtonUp(flags, point);
    ReleaseCapture();

    // Splits a copy by the stored ratios to get the heights from before the drag. If they are
    // equal, the divider was clicked but not moved, and the page is not marked as modified.
    ChartFrame before = m_frame;
    before.SplitAreas(GetLayout(), m_look.mainType != MainChart::None);
    if (before.areas == m_frame.areas)
        return;
    // Writes to the layout in the settings, since GetLayout() of this class returns a copy.
    m_frame.StoreAreaRatios(GetKChartModeData().GetLayout(GetKChartModeData().m_freq));
    if (CPaneWnd* pane = GetHostPane())
        pane->SetPageModified(Modified::Settings);
}

void CAreaChartWnd::OnLButtonDblClk(UINT, CPoint point)
{
    if (!IsDataAvailable() || OnTitleClick(WM_LBUTTONDBLCLK, point))
        return;
    const int tool = GetCurrentToolID();
    // The button press that began the double-click has already moved the focus to this area in
    // OnWndMsg, so the focused indicators are those under the title.
    if (HitTestTitle(point) != NO_AREA)
        GetHost().EditFocusedIndicators();
    else if (m_frame.HitTestArea(point) != NO_AREA && (tool == Tool::Pointer || tool == Tool::Inspector)
             && IsToolAllowed(Tool::Inspector))
        GetToolMgr()->ChooseTool(Tool::Inspector, *this);
}

BOOL CAreaChartWnd::OnMouseWheel(UINT, short delta, CPoint)
{
    constexpr int NOTCHES_A_PAGE = 12;

    const int notchesUp = delta / WHEEL_DELTA;
    // Turning the wheel up scrolls back. One notch moves a twelfth of the visible bars, but at
    // least one: 8 of 100 bars, 1 of 5.
    if (!IsKeyDown(VK_CONTROL))
        ScrollBars(-notchesUp * std::max(GetView().GetVisibleCount() / NOTCHES_A_PAGE, 1));
    else
        OnPaneCommand(notchesUp > 0 ? ChartCommand::FewerBars : ChartCommand::MoreBars);
    return TRUE;
}

BOOL CAreaChartWnd::OnSetCursor(CWnd* under, UINT hitTest, UINT message)
{
    CPoint point = GetCursorPos();
    ScreenToClient(&point);
    const bool isOnDivider = m_draggedDivider != NO_AREA || m_frame.HitTestDivider(point) != NO_AREA;
    const IPageView* page = GetHostPane() ? GetHostPane()->GetPageViewWnd() : nullptr;
    // Leaves the cursor to the base class over child windows, away from the chart's own hot spots,
    // and while the page has a pick cursor of its own.
    if (under != this || (!isOnDivider && !KeepsMouseAt(point)) || (page && page->GetSyncPickCursor() != 0))
        return CTABaseWnd::OnSetCursor(under, hitTest, message);
    SetCursor(LoadCursor(isOnDivider ? IDC_SIZENS : IDC_HAND));
    return TRUE;
}

// When the drag of a divider is interrupted, the areas return to their former heights.
void CAreaChartWnd::OnCaptureChanged(CWnd*)
{
    if (std::exchange(m_draggedDivider, NO_AREA) != NO_AREA)
        RecalcLayout();
}

// The stored index can outlast the area it named, for instance after a sub-chart is removed. Such
// an index is read as the first area, while the setting itself stays as it is.
int CAreaChartWnd::GetFocusArea() const
{
    const int first = m_look.mainType == MainChart::None ? 1 : MAIN_AREA;
    const int wanted = GetKChartModeData().m_focusIndex;
    return wanted >= first && wanted < std::ssize(m_frame.areas) ? wanted : first;
}

void CAreaChartWnd::SetFocusArea(int area)
{
    // The whole chart is repainted, since both the old and the new area change their border.
    if (std::exchange(GetKChartModeData().m_focusIndex, area) != area)
        InvalidateRect(m_frame.chart);
}

int CAreaChartWnd::HitTestTitle(CPoint point) const
{
    const int area = m_frame.HitTestArea(point);
    // The places must be known to be filled before they are indexed by area in the next line.
    const bool hasTitles = TakesIndicators(m_look.mainType) && !m_places.IsEmpty();
    return area != NO_AREA && hasTitles && m_places.areas[area].title.PtInRect(point) ? area : NO_AREA;
}

void CAreaChartWnd::OnHover(CPoint point)
{
    OnTitleHover(point);
    PassMouseToAlertMarks(MarkMouse::Move, *this, point);
    const int hovered = KeepsMouseAt(point) ? HitTestTitle(point) : NO_AREA;
    const int before = std::exchange(m_hoveredTitle, hovered);
    // Repaints just the title that was left and the one that was entered. The former one may
    // belong to an area that has since gone, hence the check of the count.
    for (const int area : {before, hovered})
        if (before != hovered && area != NO_AREA && area < GetAreaCount())
            InvalidateRect(m_places.areas[area].title);
}
