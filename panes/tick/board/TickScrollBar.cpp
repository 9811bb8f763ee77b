/*
 * Switches a scroll bar's visibility and turns scroll codes into positions; the caller has to set
 * the position, and so gets it clipped.
 */
#include "panes/tick/board/TickScrollBar.h"

#include "app/MainFrameInterface.h"
#include "ui/style/ColorSet.h"

void CTickScrollBar::Show(bool isWanted)
{
    const IMainFrame* mainFrame = GetMainFrame(this);
    const bool shown = isWanted && !(mainFrame && mainFrame->IsPlainFullScreen());
    // Tests the style bit, not the visibility on screen, so a hidden parent doesn't matter and
    // repeated calls change nothing.
    if (((GetStyle() & WS_VISIBLE) != 0) != shown)
        ShowWindow(shown ? SW_SHOWNA : SW_HIDE);
}

int CTickScrollBar::GetTarget(UINT code, UINT thumb, int pageStep) const
{
    switch (code) {
    case SB_LINEUP: return GetScrollPos() - 1;
    case SB_LINEDOWN: return GetScrollPos() + 1;
    case SB_PAGEUP: return GetScrollPos() - pageStep;
    case SB_PAGEDOWN: return GetScrollPos() + pageStep;
    case SB_THUMBPOSITION:
    case SB_THUMBTRACK: return static_cast<int>(thumb);
    case SB_TOP: return 0;
    case SB_BOTTOM: {
        SCROLLINFO info;
        GetScrollInfo(&info);
        // With a page above one row this lies past the last reachable position.
        return info.nMax;
    }
    default: return GetScrollPos();
    }
}

COLORREF CTickScrollBar::GetGroundColor(CDC&)
{
    return GetFrameColorSet(this)->GetColor(Color::BG);
}
