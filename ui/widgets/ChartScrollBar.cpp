#include "ui/widgets/ChartScrollBar.h"

#include "platform/windows/WindowPicture.h"
#include "ui/style/ColorSet.h"

void CChartScrollBar::SetScrollState(int count, int visible, int first)
{
    SCROLLINFO state;
    state.fMask = SIF_RANGE | SIF_PAGE | SIF_POS;
    state.nMax = std::max(count - 1, 0);
    state.nPage = visible;
    state.nPos = first;
    SetScrollInfo(&state);
}

void CChartScrollBar::Paint(CDC& dc)
{
    if (IsOnPaper(dc))
        dc.FillSolidRect(GetClientRect(), GetGroundColor(dc));
    else
        CScrollBar::Paint(dc);
}

COLORREF CChartScrollBar::GetGroundColor(CDC&)
{
    return GetFrameColorSet(this)->GetColor(Color::BG);
}
