/*
 * Draws a small warning sign whose look follows a state: it blinks on a timer, then rests, and
 * reacts to the mouse. SetWarning keeps the set of reasons; the first starts the sign and the
 * removal of the last puts it out. SetState repaints after each change.
 */
#include "frame/main/WarningMsgStatic.h"

#include "app/FrameMgrInterface.h"
#include "app/commands/ManagerCommands.h"
#include "platform/drawing/DC.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/WindowDC.h"

namespace {

constexpr UINT BLINK_TIMER = 1000;
constexpr UINT BLINK_MS = 500;
constexpr int BLINKS = 10;

struct Look {
    COLORREF ground, ink;
};
// Indexed by State, so the rows must keep the order of that enum. In the first row ink and ground
// are equal, which makes the mark of a hidden sign invisible.
constexpr Look looks[] = {
    {RGB(215, 215, 229), RGB(215, 215, 229)}, {RGB(22, 161, 155), RGB(255, 255, 255)},
    {RGB(212, 20, 20), RGB(255, 255, 255)},   {RGB(255, 202, 19), RGB(164, 113, 13)},
    {RGB(212, 20, 20), RGB(255, 255, 255)},
};

}  // namespace

const MessageMap CWarningMsgStatic::s_messages{&CWnd::s_messages,
                                               {
                                                   {WM_PAINT, &CWarningMsgStatic::OnPaint},
                                                   {WM_TIMER, &CWarningMsgStatic::OnTimer},
                                                   {WM_MOUSEMOVE, &CWarningMsgStatic::OnMouseMove},
                                                   {WM_MOUSELEAVE, &CWarningMsgStatic::OnMouseLeave},
                                                   {WM_LBUTTONDOWN, &CWarningMsgStatic::OnLButtonDown},
                                               }};

bool CWarningMsgStatic::Create(CWnd& parent, UINT id)
{
    return CWnd::Create(nullptr, "", WS_CHILD, {}, &parent, id);
}

bool CWarningMsgStatic::SetWarning(int kind, bool on)
{
    if (on) {
        m_kinds.insert(kind);
        // A reason that is already in the set starts the blinking anew as well.
        m_blinks = BLINKS;
        SetTimer(BLINK_TIMER, BLINK_MS);
        SetState(State::Steady);
    } else if (m_kinds.erase(kind) > 0 && m_kinds.empty()) {
        KillTimer(BLINK_TIMER);
        SetState(State::Hidden);
    }
    return !m_kinds.empty();
}

void CWarningMsgStatic::SetState(State state)
{
    m_state = state;
    Invalidate();
}

void CWarningMsgStatic::OnTimer()
{
    // The first tick turns the sign teal without being counted. With BLINKS at 10, nine more ticks
    // alternate red and teal, and the eleventh, after about 5.5 seconds, ends in Steady.
    if (m_state == State::Steady || m_state == State::Hovered)
        return SetState(State::Teal);
    const bool isOver = --m_blinks <= 0;
    if (isOver)
        KillTimer(BLINK_TIMER);
    SetState(isOver ? State::Steady : m_state == State::Teal ? State::Red : State::Teal);
}

void CWarningMsgStatic::OnMouseMove()
{
    // Windows sends WM_MOUSELEAVE only after it has been asked for, and once per request.
    TrackMouseEvent();
    // While the sign blinks, the mouse does not change its colour.
    if (m_state == State::Steady)
        SetState(State::Hovered);
}

void CWarningMsgStatic::OnMouseLeave()
{
    if (m_state == State::Hovered)
        SetState(State::Steady);
}

void CWarningMsgStatic::OnLButtonDown()
{
    if (m_state != State::Hidden)
        GetFrameMgr()->GetManagerWindow().PostMessage(WM_COMMAND, ManagerCommand::SystemMessages);
}

void CWarningMsgStatic::OnPaint()
{
    CPaintDC dc(this);
    const Look& look = looks[static_cast<int>(m_state)];
    dc.FillSolidRect(GetClientRect(), look.ground);
    dc.SetFont(GetThemeFont(ThemeFont::PaneTitle));
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(look.ink);
    dc.DrawText("！", GetClientRect(), DT_CENTER | DT_VCENTER | DT_SINGLELINE);
}
