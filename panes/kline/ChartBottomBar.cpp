/*
 * Draws the row below the chart and turns clicks on it into commands for the parent. The BUTTONS
 * table drives painting, hit testing and tooltips alike, and GetButtonRect places a button by its
 * distance from the right edge. The scroll bar takes the width that is left. Mouse messages change
 * only m_hotCommand, from which OnPaint picks the highlighted button.
 */
#include "panes/kline/ChartBottomBar.h"

#include "charts/kline/window/TABaseWnd.h"
#include "panes/kline/KChartCommands.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"
#include "platform/windows/WindowPicture.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDB_CHART_BUTTONS = 57;
constexpr UINT IDB_TOOL_BUTTON = 89;
constexpr UINT ID_SCROLL_BAR = 8551;
constexpr int BUTTON_SIZE = 24;
constexpr int LOW_PANE = 300;

struct Button {
    UINT command;
    UINT bitmap;
    int image;
    UINT tipId;
};

// The order is that on the screen, from left to right. A new entry moves those before it one
// button width to the left and shortens the scroll bar.
constexpr Button BUTTONS[] = {
    {KChartCommand::ToolMenu, IDB_TOOL_BUTTON, 0, 43682},          // 工具
    {KChartCommand::FrequencyMenu, IDB_CHART_BUTTONS, 10, 43655},  // 資料頻率
    {ChartCommand::MoreBars, IDB_CHART_BUTTONS, 1, 43650},         // 收斂
    {ChartCommand::FewerBars, IDB_CHART_BUTTONS, 2, 43651},        // 發散
    {ChartCommand::DefaultBarWidth, IDB_CHART_BUTTONS, 3, 43652},  // 回復
    {KChartCommand::IndicatorSheet, IDB_CHART_BUTTONS, 7, 43680},  // 指標設定
};

const Button* FindButton(UINT command)
{
    // An unknown command yields the end of the table and not null, so the result may be
    // dereferenced only for a command that is in it.
    return std::ranges::find(BUTTONS, command, &Button::command);
}

}  // namespace

// Windows sends a double-click message in place of the second press of a fast pair. Handling it
// like a press lets quick clicks on one button all count.
const MessageMap CChartBottomBar::s_messages{&CWnd::s_messages,
                                             {
                                                 {WM_SIZE, &CChartBottomBar::OnSize},
                                                 {WM_PAINT, &CChartBottomBar::OnPaint},
                                                 {WM_MOUSEMOVE, &CChartBottomBar::OnMouseMove},
                                                 {WM_MOUSELEAVE, &CChartBottomBar::OnMouseLeave},
                                                 {WM_LBUTTONDOWN, &CChartBottomBar::OnLButtonDown},
                                                 {WM_LBUTTONDBLCLK, &CChartBottomBar::OnLButtonDown},
                                             }};

int CChartBottomBar::GetHeightIn(int paneHeight)
{
    // A pane 299 high gets a bar of 16, one of 300 a bar of 24.
    return paneHeight < LOW_PANE ? SCROLL_BAR : BUTTON_SIZE;
}

BOOL CChartBottomBar::Create(CWnd* parent, UINT id)
{
    if (!CWnd::Create(nullptr, "", WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN, {}, parent, id)
        || !m_scrollBar.Create(WS_CHILD | WS_VISIBLE | SBS_HORZ, {}, this, ID_SCROLL_BAR) || !m_tips.Create(this))
        return FALSE;
    // The scroll bar is a child of this window, but its owner is the pane, which handles the
    // scrolling.
    m_scrollBar.SetOwner(parent);
    m_toolImages.Create(IDB_TOOL_BUTTON, Measure::smallIcon, 0, CLR_NONE);
    m_chartImages.Create(IDB_CHART_BUTTONS, Measure::smallIcon, 0, CLR_NONE);
    m_tips.AddHitTestTool(this);
    return TRUE;
}

CRect CChartBottomBar::GetButtonRect(UINT command) const
{
    // The first of the six buttons is 6 from the end and starts 144 left of the right edge; the
    // last starts 24 left of it.
    const int fromRight = static_cast<int>(std::end(BUTTONS) - FindButton(command));
    return {CPoint(GetClientRect().right - fromRight * BUTTON_SIZE, 0), CSize(BUTTON_SIZE, GetClientRect().Height())};
}

INT_PTR CChartBottomBar::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    const UINT command = HitTest(point);
    // HitTest returns 0 or a command of the table, so FindButton succeeds below. The result -1
    // means that no tool is there.
    if (command == 0)
        return -1;
    *info = {m_hWnd, command, GetButtonRect(command), LoadString(FindButton(command)->tipId)};
    return command;
}

void CChartBottomBar::OnSize()
{
    // WM_SIZE can already arrive while CWnd::Create runs, before the scroll bar exists. In a bar
    // 24 high, (24 - 16) / 2 = 4 is taken off above and below. The width stops at 0 when the
    // buttons need all the room.
    if (m_scrollBar.GetSafeHwnd())
        m_scrollBar.MoveWindow(
            CRect(0, 0, std::max(GetButtonRect(BUTTONS[0].command).left, 0), GetClientRect().Height())
                .Deflated(0, (GetClientRect().Height() - SCROLL_BAR) / 2));
    Invalidate();
}

void CChartBottomBar::OnPaint()
{
    constexpr int HOT_PERCENT = 20;

    CPaintDC dc(this);
    const CColorSet& colors = *GetFrameColorSet(this);
    const COLORREF ground = colors.GetColor(Color::BG);
    dc.FillSolidRect(GetClientRect(), ground);
    // On paper only the ground is painted, without buttons.
    if (IsOnPaper(dc))
        return;
    for (const Button& button : BUTTONS) {
        const CRect rect = GetButtonRect(button.command);
        const bool isHot = button.command == m_hotCommand;
        const COLORREF ink = colors.GetColor(isHot ? Color::Text : Color::ChartTimeLabel);
        if (isHot)
            dc.FillSolidRect(rect, MixColors(ground, ink, HOT_PERCENT));
        const CImageList& images = button.bitmap == IDB_TOOL_BUTTON ? m_toolImages : m_chartImages;
        images.DrawTinted(&dc, button.image, rect.Centered(images.GetImageSize()).TopLeft(), ink);
    }
}

void CChartBottomBar::OnMouseMove(UINT, CPoint point)
{
    // Windows reports the leaving of the mouse once for each request, so every move asks again.
    // Otherwise a button could stay highlighted.
    TrackMouseEvent();
    SetHotCommand(HitTest(point));
}

void CChartBottomBar::OnLButtonDown(UINT, CPoint point)
{
    if (const UINT command = HitTest(point))
        GetParent()->PostMessage(WM_COMMAND, command);
}

UINT CChartBottomBar::HitTest(CPoint point) const
{
    // PtInRect leaves out the right edge, so a point between two buttons belongs to the right one
    // alone.
    for (const Button& button : BUTTONS)
        if (GetButtonRect(button.command).PtInRect(point))
            return button.command;
    return 0;
}

void CChartBottomBar::SetHotCommand(UINT command)
{
    // Repaints only when the button changes, not at every mouse move.
    if (std::exchange(m_hotCommand, command) != command)
        Invalidate();
}
