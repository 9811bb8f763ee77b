/*
 * Switches a pane between a ticker over its whole area and other content below an optional title
 * line. Changes of size, visibility or settings lead to ApplyDisplay, which reads the references
 * from GetTickerParts, sets up the ticker and places the children. OnCmdMsg handles the commands
 * for title and speed by writing through these references and then calling CommitDisplay.
 */
#include "news/ticker/TickerPaneWnd.h"

#include "news/ticker/Marquee.h"
#include "platform/drawing/DC.h"
#include "platform/menus/Menu.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr int HEADER_PADDING = 4;

}  // namespace

const MessageMap CTickerPaneWnd::s_messages{&CPaneWnd::s_messages,
                                            {
                                                {WM_SIZE, &CTickerPaneWnd::ApplyDisplay},
                                                {WM_CONTEXTMENU, &CTickerPaneWnd::OnContextMenu},
                                            }};

void CTickerPaneWnd::OnViewVisible(BOOL shown)
{
    m_isPageShown = shown;
    ApplyDisplay();
}

BOOL CTickerPaneWnd::OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo)
{
    // With fast = 100, command 102 gives 3, which is Slow. A smaller id such as 99 gives 0 and
    // falls outside the range.
    const int speed = static_cast<int>(id - m_commands.fast) + CMarquee::Fast;
    const bool isSpeed = speed >= CMarquee::Fast && speed <= CMarquee::Slow;
    if ((code != CN_COMMAND && code != CN_UPDATE_COMMAND_UI) || (!isSpeed && id != m_commands.showTitle))
        return CPaneWnd::OnCmdMsg(id, code, extra, handlerInfo);
    // With handlerInfo the caller just asks whether the command has a handler, so nothing may
    // change.
    if (handlerInfo)
        return TRUE;

    const TickerParts parts = GetTickerParts();
    if (code == CN_UPDATE_COMMAND_UI) {
        // The speeds apply while the ticker is shown, the title while it is not.
        const bool applies = isSpeed == parts.isShown;
        static_cast<CCmdUI*>(extra)->Enable(applies);
        static_cast<CCmdUI*>(extra)->SetCheck(applies && (isSpeed ? parts.speed == speed : parts.showTitle));
    } else if (!isSpeed) {
        parts.showTitle = !parts.showTitle;
        CommitDisplay();
    } else if (std::exchange(parts.speed, speed) != speed) {
        CommitDisplay();
    }
    return TRUE;
}

void CTickerPaneWnd::ApplyDisplay()
{
    if (!IsReady())
        return;
    const TickerParts parts = GetTickerParts();
    parts.ticker.SetFonts(GetActiveModeData()->m_font);
    // The speed is set before SetPaused, so that a timer started there has the right period from
    // the outset.
    parts.ticker.SetSpeed(parts.speed);
    parts.ticker.SetPaused(!parts.isShown || !IsInView());
    Place(parts.ticker, parts.isShown, GetClientRect());
    LayoutChildren();
    Invalidate();
}

void CTickerPaneWnd::CommitDisplay()
{
    ApplyDisplay();
    SetPageModified(Modified::Settings);
}

CRect CTickerPaneWnd::GetBodyRect()
{
    CRect body = GetClientRect();
    // A font 20 pixels high puts the top of the body at 28. The limit keeps the rectangle from
    // turning upside down in a low window.
    if (GetTickerParts().showTitle)
        body.top =
            std::min(GetActiveModeData()->GetLargerFont(FontKind::Text).GetHeight() + 2 * HEADER_PADDING, body.bottom);
    return body;
}

void CTickerPaneWnd::Place(CWnd& child, bool isShown, const CRect& rect)
{
    if (isShown)
        child.MoveWindow(rect);
    // SW_SHOWNA shows the child without activating it.
    child.ShowWindow(isShown ? SW_SHOWNA : SW_HIDE);
}

void CTickerPaneWnd::PaintBackground(CDC* dc)
{
    dc->FillSolidRect(GetClientRect(), GetColorSet().GetColor(Color::BG));
    if (const TickerParts parts = GetTickerParts(); parts.isShown || !parts.showTitle)
        return;
    dc->SetFont(GetActiveModeData()->GetLargerFont(FontKind::Text).GetFont());
    dc->SetBkMode(TRANSPARENT);
    dc->SetTextColor(GetColorSet().GetColor(Color::Text));
    dc->DrawText(GetHeaderText(), CRect(HEADER_PADDING, 0, GetClientRect().right, GetBodyRect().top),
                 DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
}

void CTickerPaneWnd::OnContextMenu(CWnd*, CPoint screenPoint)
{
    CMenu menu = CMenu::LoadPopup(m_commands.menu);
    ShowContextMenu(menu, screenPoint);
}
