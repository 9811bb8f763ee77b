/*
 * Adds a right-hand column with a scroll bar and a stack of buttons to a composed view. Wheel and
 * keys are translated into scroll codes and share one path with the bar: the bar clips the new
 * position, ScrollTo hands it to the derived view, and Recompose has it drawn. In the other
 * direction, Compose reports its row count through SetScrollState, which sets up the bar and the
 * page size.
 */
#include "panes/tick/board/TickScrollWnd.h"

#include "platform/resources/Resources.h"
#include "platform/windows/ScrollBarTrack.h"

namespace {

constexpr UINT ID_SCROLL_BAR = 7600;
constexpr int COLUMN_WIDTH = CTickScrollBar::WIDTH;
constexpr int ROWS_A_NOTCH = 3;

}  // namespace

const MessageMap CTickScrollWnd::s_messages{&CTickBoardWnd::s_messages,
                                            {
                                                {WM_CREATE, &CTickScrollWnd::OnCreate},
                                                {WM_SIZE, &CTickScrollWnd::OnSize},
                                                {WM_VSCROLL, &CTickScrollWnd::OnVScroll},
                                                {WM_MOUSEWHEEL, &CTickScrollWnd::OnMouseWheel},
                                                {WM_KEYDOWN, &CTickScrollWnd::OnKeyDown},
                                            }};

void CTickScrollWnd::AddButton(UINT id, UINT stripId, int picture, UINT tipId)
{
    // The tool tip control is given the button's address, which a std::list keeps valid while more
    // buttons are added.
    CTickButton& button = m_buttons.emplace_back();
    button.Create(this, id, stripId, COLUMN_WIDTH);
    button.SetImage(picture);
    m_tips.AddTool(&button, LoadString(tipId));
}

void CTickScrollWnd::SetButtonLook(UINT id, int picture, UINT tipId)
{
    GetButton(id).SetImage(picture);
    m_tips.UpdateTipText(LoadString(tipId), &GetButton(id));
}

void CTickScrollWnd::CheckButton(UINT id, bool checked)
{
    GetButton(id).SetCheck(checked ? BST_CHECKED : BST_UNCHECKED);
}

CTickButton& CTickScrollWnd::GetButton(UINT id)
{
    // `id` must belong to a button added with AddButton, because the search result is dereferenced
    // directly.
    return *std::ranges::find(m_buttons, static_cast<int>(id), &CTickButton::GetDlgCtrlID);
}

CRect CTickScrollWnd::GetContentRect() const
{
    CRect content = GetClientRect().Deflated(SIDE_MARGIN, 1);
    // no margin at the right, because the scroll bar's column has one
    content.right = GetClientRect().right - COLUMN_WIDTH;
    return content;
}

int CTickScrollWnd::SetScrollState(int rowCount, int rowsInView, int position)
{
    m_rowsInView = std::max(rowsInView, 1);
    // The bar ends one page before the last row: 50 rows with 20 in view give nMax 49 and a last
    // position of 49 - 19 = 30.
    const SCROLLINFO info{.nMax = rowCount - 1, .nPage = m_rowsInView, .nPos = position};
    m_scrollBar.SetScrollInfo(&info);
    return m_scrollBar.GetScrollPos();
}

void CTickScrollWnd::OnContentShown(bool shown)
{
    m_scrollBar.Show(shown);
    // AreButtonsWanted concerns the buttons alone; the bar above depends on the content.
    shown &= AreButtonsWanted();
    for (CTickButton& button : m_buttons) {
        if (((button.GetStyle() & WS_VISIBLE) != 0) != shown)
            button.ShowWindow(shown ? SW_SHOWNA : SW_HIDE);
    }
}

int CTickScrollWnd::OnCreate(CREATESTRUCT*)
{
    // Returning -1 makes the creation of the window fail. The tips must exist before
    // CreateButtons, since AddButton registers one for each button.
    if (!m_scrollBar.Create(this, ID_SCROLL_BAR) || !m_tips.Create(this))
        return -1;
    m_tips.AddHitTestTool(this);
    CreateButtons();
    return 0;
}

void CTickScrollWnd::OnSize(UINT type, int cx, int cy)
{
    CTickBoardWnd::OnSize(type, cx, cy);
    // The buttons are stacked up from the bottom and the bar gets the rest. With cy = 200 and two
    // buttons, the bar ends at 200 - 32 = 168 and the buttons start at 168 and 184. In a very low
    // window the top becomes negative, and the bar's height is held at 0.
    CRect place(cx - COLUMN_WIDTH, cy - static_cast<int>(m_buttons.size()) * COLUMN_WIDTH, cx, 0);
    m_scrollBar.MoveWindow({place.left, 0, cx, std::max(place.top, 0)});
    for (CTickButton& button : m_buttons) {
        place.bottom = place.top + COLUMN_WIDTH;
        button.MoveWindow(place);
        place.top = place.bottom;
    }
}

void CTickScrollWnd::OnVScroll(UINT code, UINT position, CScrollBar*)
{
    // SetScrollPos returns the earlier position and clips the new one. A page moves at least one
    // row, although GetPageStep is 0 when a single row is in view. At an end of the range nothing
    // moves, so ScrollTo isn't called.
    const int before = m_scrollBar.SetScrollPos(m_scrollBar.GetTarget(code, position, std::max(GetPageStep(), 1)));
    if (m_scrollBar.GetScrollPos() == before)
        return;
    ScrollTo(m_scrollBar.GetScrollPos());
    Recompose();
}

BOOL CTickScrollWnd::OnMouseWheel(UINT /*flags*/, short delta, CPoint /*screen*/)
{
    // Whole notches count: a delta of 240 gives 2 * 3 = 6 single-row steps.
    for (int row = 0; row < std::abs(delta) / WHEEL_DELTA * ROWS_A_NOTCH; ++row)
        Scroll(delta > 0 ? SB_LINEUP : SB_LINEDOWN);
    return TRUE;
}

void CTickScrollWnd::OnKeyDown(UINT key, UINT /*repeat*/, UINT /*flags*/)
{
    if (const std::optional<UINT> code = ScrollCodeOf(key))
        Scroll(*code);
}
