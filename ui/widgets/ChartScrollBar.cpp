#include "ui/widgets/ChartScrollBar.h"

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

COLORREF CChartScrollBar::GetGroundColor(CDC&)
{
    return GetFrameColorSet(this)->GetColor(Color::BG);
}
