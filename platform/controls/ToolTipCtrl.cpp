#include "platform/controls/ToolTipCtrl.h"

#include "platform/drawing/Theme.h"
#include "platform/windows/Monitors.h"

#include <set>

namespace {

constexpr UINT_PTR showTimer = 1, hideTimer = 2, leaveTimer = 3;
constexpr UINT leaveCheckMs = 200;
constexpr CSize padding(8, 4);
constexpr int pointerHeight = 22;
constexpr UINT textFormat = DT_WORDBREAK | DT_NOPREFIX | DT_EXPANDTABS;

std::set<HWND> livingTips;

bool EndsTip(UINT message)
{
    return message == WM_KEYDOWN || message == WM_SYSKEYDOWN || (message > WM_MOUSEMOVE && message <= WM_MOUSELAST);
}

bool IsSameTool(const std::optional<TOOLINFO>& a, const std::optional<TOOLINFO>& b)
{
    return a && b ? a->hwnd == b->hwnd && a->uId == b->uId && a->rect == b->rect : !a && !b;
}

}  // namespace

const MessageMap CToolTipCtrl::s_messages{&CControl::s_messages,
                                          {
                                              {WM_TIMER, &CToolTipCtrl::OnTimer},
                                          }};

BOOL CToolTipCtrl::Create(CWnd* parent, DWORD)
{
    // A single observer serves the tips of all windows.
    static const CMessageObserver mouseMoves(WM_MOUSEMOVE, OnAnyMouseMove);
    if (!CreateEx(WS_EX_NOACTIVATE | WS_EX_TOOLWINDOW | WS_EX_TRANSPARENT, "ToolTip", "", WS_POPUP | WS_BORDER, {},
                  parent))
        return FALSE;
    std::erase_if(livingTips, [](HWND tip) { return !IsWindow(tip); });
    livingTips.insert(m_hWnd);
    return TRUE;
}

BOOL CToolTipCtrl::AddTool(CWnd* window, cstr text, const CRect* rect, UINT_PTR id)
{
    if (!HandleOf(window))
        return FALSE;
    m_tools.push_back({window->m_hWnd, id, rect ? std::optional(*rect) : std::nullopt, text});
    return TRUE;
}

void CToolTipCtrl::AddHitTestTool(CWnd* window)
{
    if (AddTool(window))
        m_tools.back().byHitTest = true;
}

void CToolTipCtrl::DelTool(CWnd* window, UINT_PTR id)
{
    std::erase_if(m_tools, [&](const Tool& tool) { return tool.window == HandleOf(window) && tool.id == id; });
    Pop();
}

void CToolTipCtrl::DelAllTools()
{
    m_tools.clear();
    Pop();
}

void CToolTipCtrl::UpdateTipText(cstr text, CWnd* window, UINT_PTR id)
{
    if (Tool* tool = FindTool(window, id))
        tool->text = text;
}

void CToolTipCtrl::Activate(BOOL active)
{
    m_active = active;
    m_current.reset();
    Pop();
}

void CToolTipCtrl::SetDelayTime(int which, int ms)
{
    (which == TTDT_AUTOPOP ? m_autoPopMs : m_initialMs) = ms;
}

void CToolTipCtrl::Pop()
{
    for (const UINT_PTR timer : {showTimer, hideTimer, leaveTimer})
        KillTimer(timer);
    m_endingInput.reset();
    ShowWindow(SW_HIDE);
}

void CToolTipCtrl::ShowTip(cstr text, CPoint screenPoint)
{
    CDC measuring;
    measuring.SetFont(*GetFont());
    CRect rect(0, 0, m_maxWidth, 0);
    measuring.DrawText(text, &rect, textFormat | DT_CALCRECT);
    rect.InflateRect(padding.cx + 1, padding.cy + 1);
    // The tip must not lie under the pointer, which would then leave the tool.
    const bool fitsBelow =
        screenPoint.y + pointerHeight + rect.Height() <= MonitorFromPoint(screenPoint).workArea.bottom;
    rect.MoveToXY(screenPoint.x, screenPoint.y + (fitsBelow ? pointerHeight : -rect.Height() - padding.cy));
    SetWindowText(text);
    MoveWindow(MovedIntoWorkArea(rect));
    ShowWindow(SW_SHOWNA);
}

void CToolTipCtrl::Paint(CDC& dc)
{
    dc.FillSolidRect(GetClientRect(), Theme::notice);
    dc.SetTextColor(Theme::noticeInk);
    dc.DrawText(GetWindowText(), GetClientRect().Deflated(padding.cx, padding.cy), textFormat);
}

COLORREF CToolTipCtrl::GetBorderColor() const
{
    return GetTheme().line;
}

void CToolTipCtrl::OnTimer(UINT_PTR id)
{
    const CWnd* under = FromHandle(m_hwndUnderPointer);
    if (!under || !under->IsWindowVisible() || !under->GetWindowRect().PtInRect(GetCursorPos())) {
        m_current.reset();
        Pop();
    } else if (id == showTimer) {
        ShowTipOfTool();
    } else if (id == hideTimer) {
        Pop();
    }
}

void CToolTipCtrl::OnAnyMouseMove(const MSG& message)
{
    for (const HWND hwnd : std::vector(livingTips.begin(), livingTips.end())) {
        if (auto* tip = FromHandleAs<CToolTipCtrl>(hwnd))
            tip->PointerMoved(message.wParam & MK_LBUTTON ? nullptr : message.hwnd, UnpackPoint(message.lParam));
    }
}

CToolTipCtrl::Tool* CToolTipCtrl::FindTool(const CWnd* window, UINT_PTR id)
{
    const auto found = std::ranges::find_if(
        m_tools, [&](const Tool& tool) { return tool.window == HandleOf(window) && tool.id == id; });
    return found == m_tools.end() ? nullptr : &*found;
}

std::optional<TOOLINFO> CToolTipCtrl::ToolAt(HWND hwnd, CPoint point) const
{
    const CWnd* window = FromHandle(hwnd);
    for (const Tool& tool : m_tools) {
        if (!window || tool.window != hwnd)
            continue;
        if (tool.byHitTest) {
            TOOLINFO info{.hwnd = hwnd};
            if (const INT_PTR hit = window->OnToolHitTest(point, &info); hit != -1) {
                info.uId = info.uId ? info.uId : hit;
                return info;
            }
        } else if (!tool.rect) {
            return TOOLINFO{
                HandleOf(window->GetParent()), static_cast<UINT_PTR>(window->GetDlgCtrlID()), {}, tool.text};
        } else if (tool.rect->PtInRect(point)) {
            return TOOLINFO{hwnd, tool.id, *tool.rect, tool.text};
        }
    }
    return std::nullopt;
}

void CToolTipCtrl::PointerMoved(HWND window, CPoint point)
{
    const std::optional<TOOLINFO> tool = m_active ? ToolAt(window, point) : std::nullopt;
    if (IsSameTool(tool, std::exchange(m_current, tool)))
        return;
    const bool wasShown = IsWindowVisible();
    Pop();
    if (!tool)
        return;
    m_hwndUnderPointer = window;
    SetTimer(showTimer, wasShown ? m_initialMs / 5 : m_initialMs);
    m_endingInput = std::make_unique<CMessageHook>([this](const MSG& message) {
        if (EndsTip(message.message))
            Pop();
        return false;
    });
}

void CToolTipCtrl::ShowTipOfTool()
{
    KillTimer(showTimer);
    const HWND self = m_hWnd;
    CPoint pointer = GetCursorPos();
    FromHandle(m_hwndUnderPointer)->ScreenToClient(&pointer);
    if (const auto now = ToolAt(m_hwndUnderPointer, pointer); IsSameTool(now, m_current))
        m_current = now;  // takes the tool's present text, which may have changed while the pointer rested here
    TOOLTIPTEXT request{{m_hWnd, m_current->uId, TTN_NEEDTEXT}, m_current->lpszText};
    if (request.lpszText.IsEmpty())
        ::SendMessage(m_current->hwnd, WM_NOTIFY, static_cast<WPARAM>(m_current->uId), ToParam(&request));
    if (!IsWindow(self))
        return;
    if (request.lpszText.IsEmpty())
        return Pop();
    // Without room below, the tip stands above the whole tool, which it would hide otherwise.
    const CPoint cursor = GetCursorPos();
    CPoint top = m_current->rect.TopLeft();
    FromHandle(m_hwndUnderPointer)->ClientToScreen(&top);
    const bool hasRoomBelow = cursor.y + 3 * pointerHeight <= MonitorFromPoint(cursor).workArea.bottom;
    ShowTip(request.lpszText, {cursor.x, hasRoomBelow ? cursor.y : std::min(top.y, cursor.y)});
    SetTimer(hideTimer, m_autoPopMs);
    SetTimer(leaveTimer, leaveCheckMs);
}
