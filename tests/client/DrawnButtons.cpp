#include "tests/client/DrawnButtons.h"

namespace {

// True if the tip belongs to a button. Tips of rows, lines and points are recognised by the figures in their texts.
bool IsOfButton(const TOOLINFO& tip)
{
    constexpr UINT_PTR firstNumber = 1000;
    return tip.uId >= firstNumber
           && std::ranges::none_of(tip.lpszText, [](char sign) { return sign >= '0' && sign <= '9'; });
}

}  // namespace

std::vector<TOOLINFO> FindDrawnButtons(const CWnd& window)
{
    constexpr int step = 6;  // pixels; smaller than any button
    const CRect area = window.GetClientRect();
    std::vector<TOOLINFO> buttons;
    for (CPoint point = area.TopLeft(); point.y < area.bottom; point.y += step) {
        for (point.x = area.left; point.x < area.right; point.x += step) {
            TOOLINFO tip;
            const INT_PTR tool = window.OnToolHitTest(point, &tip);
            if (tool != -1 && IsOfButton(tip) && window.ChildWindowFromPoint(point) == &window
                && std::ranges::count(buttons, tip.uId, &TOOLINFO::uId) == 0)
                buttons.push_back(tip);
        }
    }
    return buttons;
}
