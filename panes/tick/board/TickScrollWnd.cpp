#include "panes/tick/board/TickScrollWnd.h"

#include "app/MainFrameInterface.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT ID_SCROLL_BAR = 7600;
constexpr int COLUMN_WIDTH = Measure::smallIcon;
constexpr int ROWS_PER_NOTCH = 3;

void ShowIf(CWnd& window, bool shown)
{
    if (((window.GetStyle() & WS_VISIBLE) != 0) != shown)
        window.ShowWindow(shown ? SW_SHOWNA : SW_HIDE);
}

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
    return *std::ranges::find(m_buttons, static_cast<int>(id), &CTickButton::GetDlgCtrlID);
}

CRect CTickScrollWnd::GetContentRect() const
{
    CRect content = GetClientRect().Deflated(SIDE_MARGIN, 1);
    content.right = GetClientRect().right - COLUMN_WIDTH;  // the scroll bar has a margin of its own
    return content;
}

int CTickScrollWnd::SetScrollState(int rowCount, int rowsInView, int position)
{
    m_rowsInView = std::max(rowsInView, 1);
    const SCROLLINFO info{.nMax = rowCount - 1, .nPage = m_rowsInView, .nPos = position};
    m_scrollBar.SetScrollInfo(&info);
    return m_scrollBar.GetScrollPos();
}

void CTickScrollWnd::OnContentShown(bool shown)
{
    const IMainFrame* mainFrame = GetMainFrame(this);
    ShowIf(m_scrollBar, shown && !(mainFrame && mainFrame->IsPlainFullScreen()));
    for (CTickButton& button : m_buttons)
        ShowIf(button, shown);
}

int CTickScrollWnd::OnCreate(CREATESTRUCT*)
{
    if (!m_scrollBar.Create(WS_CHILD | SBS_VERT, {}, this, ID_SCROLL_BAR) || !m_tips.Create(this))
        return -1;
    m_tips.AddHitTestTool(this);
    CreateButtons();
    return 0;
}

void CTickScrollWnd::OnSize(UINT type, int cx, int cy)
{
    CTickBoardWnd::OnSize(type, cx, cy);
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
    switch (code) {
    case SB_LINEUP: return ScrollBy(-1);
    case SB_LINEDOWN: return ScrollBy(1);
    case SB_PAGEUP: return ScrollBy(-GetPageStep());
    case SB_PAGEDOWN: return ScrollBy(GetPageStep());
    case SB_THUMBPOSITION:
    case SB_THUMBTRACK: return ScrollBy(static_cast<int>(position) - m_scrollBar.GetScrollPos());
    }
}

BOOL CTickScrollWnd::OnMouseWheel(UINT /*flags*/, short delta, CPoint /*screen*/)
{
    m_wheelRest += delta * ROWS_PER_NOTCH;
    ScrollBy(-m_wheelRest / WHEEL_DELTA);
    m_wheelRest %= WHEEL_DELTA;
    return TRUE;
}

void CTickScrollWnd::OnKeyDown(UINT key, UINT /*repeat*/, UINT /*flags*/)
{
    switch (key) {
    case VK_UP: return ScrollBy(-1);
    case VK_DOWN: return ScrollBy(1);
    case VK_PRIOR: return ScrollBy(-GetPageStep());
    case VK_NEXT: return ScrollBy(GetPageStep());
    }
}

void CTickScrollWnd::ScrollBy(int rows)
{
    const int before = m_scrollBar.SetScrollPos(m_scrollBar.GetScrollPos() + rows);
    if (m_scrollBar.GetScrollPos() == before)
        return;
    ScrollTo(m_scrollBar.GetScrollPos());
    Recompose();
}

COLORREF CTickScrollWnd::CSideScrollBar::GetGroundColor(CDC&)
{
    return GetFrameColorSet(this)->GetColor(Color::BG);
}
