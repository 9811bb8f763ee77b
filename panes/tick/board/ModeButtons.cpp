#include "panes/tick/board/ModeButtons.h"

namespace {

constexpr int PICTURE_WIDTH = 32;
constexpr int MARGIN = 2;

}  // namespace

void CModeButtons::Create(CWnd* view, UINT firstStripId, UINT secondStripId)
{
    const CRect place(MARGIN, 1, PICTURE_WIDTH + 3 * MARGIN, BAND_HEIGHT - 1);
    m_buttons[0].Create(view, ID_FIRST, firstStripId, PICTURE_WIDTH);
    m_buttons[0].MoveWindow(place);
    m_buttons[1].Create(view, ID_SECOND, secondStripId, PICTURE_WIDTH);
    m_buttons[1].MoveWindow(place + CSize(place.right, 0));
}

void CModeButtons::Show(bool shown, UINT checkedId)
{
    for (CTickButton& button : m_buttons) {
        button.SetCheck(button.GetDlgCtrlID() == static_cast<int>(checkedId));
        button.ShowWindow(shown ? SW_SHOWNA : SW_HIDE);
    }
}
