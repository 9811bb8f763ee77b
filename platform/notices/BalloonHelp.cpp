#include "platform/notices/BalloonHelp.h"

#include "platform/drawing/Theme.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/WindowDC.h"

namespace {

constexpr int margin = 8, tail = 12, tailInset = 12, mostTextWidth = 420;
constexpr UINT textFormat = DT_WORDBREAK | DT_NOPREFIX | DT_EXPANDTABS;

CFont TitleFont()
{
    return GetThemeFont().WithWeight(FW_BOLD);
}

}  // namespace

const MessageMap CBalloonHelp::s_messages{&CWnd::s_messages,
                                          {
                                              {WM_PAINT, &CBalloonHelp::OnPaint},
                                              {WM_DESTROY, &CBalloonHelp::OnDestroy},
                                              {WM_TIMER, &CBalloonHelp::Close},
                                              {WM_LBUTTONDOWN, &CBalloonHelp::Close},
                                          }};

BOOL CBalloonHelp::Create(cstr title, cstr content, CPoint anchor, UINT options, CWnd* parent)
{
    Close();
    m_title = title;
    m_content = content;
    m_options = options;
    m_pointerAtStart = GetCursorPos();
    const DWORD passesPressesOn = options ? WS_EX_TRANSPARENT : 0;
    if (!CreateEx(WS_EX_NOACTIVATE | WS_EX_TOOLWINDOW | passesPressesOn, "Balloon", title, WS_POPUP, {}, parent))
        return FALSE;
    if (parent)
        parent->ClientToScreen(&anchor);
    Shape(MeasureTexts() + CSize(2 * margin, 2 * margin), anchor);
    ShowWindow(SW_SHOWNA);
    if (m_timeoutMs > 0)
        SetTimer(1, m_timeoutMs);
    m_hook.emplace([this](MSG& message) {
        if (IsClosedBy(message))
            Close();
        return false;
    });
    return TRUE;
}

void CBalloonHelp::OnPaint()
{
    CPaintDC dc(this);
    dc.FillSolidRect(GetClientRect(), Theme::notice);
    dc.SetPen({PS_SOLID, 1, MixColors(Theme::notice, Theme::noticeInk, 40)});
    dc.Polyline(m_outline);
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(Theme::noticeInk);
    CRect text = m_body.Deflated(margin, margin);
    if (!m_title.empty()) {
        dc.SetFont(TitleFont());
        text.top += dc.DrawText(m_title, text, DT_SINGLELINE | DT_NOPREFIX);
    }
    dc.SetFont(GetThemeFont());
    dc.DrawText(m_content, text, textFormat);
}

void CBalloonHelp::OnDestroy()
{
    m_hook.reset();
}

void CBalloonHelp::Close()
{
    DestroyWindow();
}

bool CBalloonHelp::IsClosedBy(const MSG& message) const
{
    const CSize moved = message.pt - m_pointerAtStart;
    switch (message.message) {
    case WM_LBUTTONDOWN: return m_options & unCLOSE_ON_LBUTTON_DOWN;
    case WM_KEYDOWN: return m_options & unCLOSE_ON_KEYPRESS;
    case WM_MOUSEMOVE:
        return (m_options & unCLOSE_ON_MOUSE_MOVE) && std::max(std::abs(moved.cx), std::abs(moved.cy)) > m_tolerance;
    default: return false;
    }
}

CSize CBalloonHelp::MeasureTexts() const
{
    CClientDC dc(this);
    CRect content(0, 0, mostTextWidth, 0);
    dc.DrawText(m_content, &content, textFormat | DT_CALCRECT);
    const CSize title = m_title.empty() ? CSize() : TitleFont().GetTextExtent(m_title);
    return {std::max({content.Width(), title.cx, tail + tailInset}), title.cy + content.Height()};
}

// Sets the balloon's outline and place: above its anchor and to the right of it, unless the screen ends there.
void CBalloonHelp::Shape(CSize bodySize, CPoint anchor)
{
    const CRect workArea = MonitorFromPoint(anchor).workArea;
    const CSize size = bodySize + CSize(0, tail);
    const bool below = anchor.y - size.cy<workArea.top, leftwards = anchor.x - tailInset + size.cx> workArea.right;
    const int right = size.cx - 1, bottom = size.cy - 1, base = bottom - tail;
    m_outline = {{0, 0},    {right, 0}, {right, base}, {tailInset + tail, base}, {tailInset, bottom}, {tailInset, base},
                 {0, base}, {0, 0}};
    for (CPoint& point : m_outline)
        point = {leftwards ? right - point.x : point.x, below ? bottom - point.y : point.y};
    m_body = {CPoint(0, below ? tail : 0), bodySize};

    const CPoint tip = m_outline[4];
    MoveWindow({anchor + -tip, size});
    CRgn shape, body;
    shape.CreatePolygonRgn(m_outline.data(), static_cast<int>(m_outline.size()), WINDING);
    body.CreateRectRgnIndirect(m_body);
    shape.CombineRgn(&shape, &body, RGN_OR);
    SetWindowRgn(&shape);
}
