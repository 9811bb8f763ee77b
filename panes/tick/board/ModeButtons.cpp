/*
 * Places two picture buttons side by side and shows or hides them together, checking the one whose
 * id is given.
 */
#include "panes/tick/board/ModeButtons.h"

namespace {

constexpr int MARGIN = 2;

}  // namespace

void CModeButtons::Create(CWnd* view, UINT firstStripId, UINT secondStripId, int secondWidth)
{
    // The first button spans x from 2 to 38; the second starts at 40 and, with the default width,
    // ends at 76.
    CRect place(MARGIN, 1, PICTURE_WIDTH + 3 * MARGIN, BAND_HEIGHT - 1);
    m_buttons[0].Create(view, ID_FIRST, firstStripId, PICTURE_WIDTH);
    m_buttons[0].MoveWindow(place);
    place.left = place.right + MARGIN;
    place.right = place.left + secondWidth + 2 * MARGIN;
    m_buttons[1].Create(view, ID_SECOND, secondStripId, secondWidth);
    m_buttons[1].MoveWindow(place);
}

void CModeButtons::Show(bool shown, UINT checkedId)
{
    for (CTickButton& button : m_buttons) {
        button.SetCheck(button.GetDlgCtrlID() == static_cast<int>(checkedId));
        button.ShowWindow(shown ? SW_SHOWNA : SW_HIDE);
    }
}
