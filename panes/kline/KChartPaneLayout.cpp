// CKChartPaneWnd: where its parts lie, and the splitter between value column and chart.
#include "panes/kline/KChartPaneWnd.h"

#include "app/MainFrameInterface.h"
#include "app/settings/SysParam.h"
#include "panekit/tools/inspector/RowPainting.h"
#include "panes/kline/ChartAreas.h"
#include "platform/drawing/DC.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr int SPLITTER_WIDTH = 2;
constexpr int NARROWEST_INSPECTOR = 15;

}  // namespace

// Cuts the parts off the client area one by one and gives the chart what remains. The order
// counts: the bottom bar starts to the right of the value column, and the side bar ends above the
// bottom bar.
void CKChartPaneWnd::RecalcLayout()
{
    CRect rest = GetClientRect();
    if (!IsReady() || rest.IsRectEmpty())
        return;

    // Emptied first, so that without a value column no point lies in the splitter and no drag can
    // start.
    const CRect oldSplitter = std::exchange(m_splitter, {});
    if (ShouldShowInspector()) {
        const int width = LimitInspectorWidth(GetInspectorWidth());
        m_inspector.MoveWindow({0, 0, width, rest.bottom});
        m_splitter = {width, 0, width + SPLITTER_WIDTH, rest.bottom};
        rest.left = m_splitter.right;
    }
    m_inspector.ShowWindow(GetInspectWnd() ? SW_SHOWNA : SW_HIDE);

    const IMainFrame* mainFrame = GetMainFrame(this);
    const bool showsBottomBar = m_chart->IsDataAvailable() && !(mainFrame && mainFrame->IsPlainFullScreen());
    if (showsBottomBar) {
        const int height = CChartBottomBar::GetHeightIn(rest.Height());
        // In a very low pane the chart shrinks to height 0 instead of getting a negative one.
        rest.bottom = std::max(rest.bottom - height, 0);
        m_bottomBar.MoveWindow({rest.left, rest.bottom, rest.right, rest.bottom + height});
    }
    m_bottomBar.ShowWindow(showsBottomBar ? SW_SHOWNA : SW_HIDE);

    const bool showsSideBar = showsBottomBar && m_chart->WantsVertScrollBar();
    if (showsSideBar) {
        rest.right = std::max(rest.right - CChartBottomBar::SCROLL_BAR, rest.left);
        m_sideBar.MoveWindow({rest.right, rest.top, rest.right + CChartBottomBar::SCROLL_BAR, rest.bottom});
    }
    m_sideBar.ShowWindow(showsSideBar ? SW_SHOWNA : SW_HIDE);

    m_chart->MoveWindow(rest);
    // The pane paints the splitter itself, so its new place needs a repaint, but only if it moved.
    if (m_splitter != oldSplitter)
        InvalidateRect(m_splitter);
}

// Returns whether the value column is shown: always with m_fixedShowInspectWnd, and with SingleFrameDockingInspect only
// while the chart fills the page.
bool CKChartPaneWnd::ShouldShowInspector() const
{
    // This comes before both options: even a fixed value column is hidden without data or with a
    // main chart that takes no indicators.
    if (!TakesIndicators(GetMainChartType()) || !m_chart->IsDataAvailable())
        return false;
    const PageState page = GetPageState();
    const bool fillsPage = page.paneCount == 1 || (page.isZoomed && GetActivePaneWnd() == this);
    return GetKChartModeData().m_fixedShowInspectWnd || (GetSysParam().SingleFrameDockingInspect && fillsPage);
}

// The width of the value column, which grows with the font until the user chooses a width.
int CKChartPaneWnd::GetInspectorWidth() const
{
    constexpr int DIGITS = 20;
    const int chosen = GetKChartModeData().m_inspWndWidth;
    // A stored width equal to the default counts as not chosen. The default is then the lower
    // bound: with digits 9 wide, the column gets 180 or the default, whichever is larger.
    return chosen != CKChartModeData::DEFAULT_INSPECTOR_WIDTH
               ? chosen
               : std::max(chosen, DIGITS * GetInspectorFont().GetTextWidth("0"));
}

int CKChartPaneWnd::LimitInspectorWidth(int width) const
{
    // Column and splitter together take at most a third: in a pane 1200 wide, the column gets up
    // to 400 - 2 = 398. The lower limit is applied last, so it wins in a pane too narrow for both.
    return std::max(std::min(width, GetClientRect().Width() / 3 - SPLITTER_WIDTH), NARROWEST_INSPECTOR);
}

void CKChartPaneWnd::OnColorSetChanged()
{
    ShowSettings();
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ALLCHILDREN);
}

void CKChartPaneWnd::UpdateScrollBar(int slots, int visible, int first)
{
    m_bottomBar.SetScrollState(slots, visible, first);
}

void CKChartPaneWnd::OnHScroll(UINT code, UINT position)
{
    m_chart->OnScroll(code, static_cast<int>(position));
}

void CKChartPaneWnd::OnLButtonDown(UINT, CPoint point)
{
    // The width at the start of the drag is held by value in the function given to SetCapture,
    // which puts it back and lays the pane out again.
    if (m_splitter.PtInRect(point))
        SetCapture([this, before = GetKChartModeData().m_inspWndWidth] {
            GetKChartModeData().m_inspWndWidth = before;
            RecalcLayout();
        });
}

void CKChartPaneWnd::OnMouseMove(UINT, CPoint point)
{
    // Half the splitter is taken off so that its middle follows the mouse.
    const int width = LimitInspectorWidth(point.x - SPLITTER_WIDTH / 2);
    // The splitter's left edge is the current column width. Moves that do not change it, such as
    // those beyond a limit, neither lay out the pane nor mark the page as modified.
    if (!HasCapture() || width == m_splitter.left)
        return;
    GetKChartModeData().m_inspWndWidth = width;
    RecalcLayout();
    SetPageModified(Modified::View);
}

void CKChartPaneWnd::OnLButtonUp()
{
    // The button may also be released here after a press that started no drag.
    if (HasCapture())
        ReleaseCapture();
}

// Shows the resize cursor over the splitter, the only part of the pane that no child window covers.
BOOL CKChartPaneWnd::OnSetCursor(CWnd* under, UINT hitTest, UINT message)
{
    if (CSymbolPaneWnd::OnSetCursor(under, hitTest, message))
        return TRUE;
    if (under == this)
        SetCursor(LoadCursor(IDC_SIZEWE));
    return under == this;
}
