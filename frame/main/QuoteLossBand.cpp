#include "frame/main/QuoteLossBand.h"

#include "platform/controls/ControlLook.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/WindowDC.h"

namespace {

constexpr UINT BAND_ID = 9607;
constexpr int height = 28;

}  // namespace

const MessageMap CQuoteLossBand::s_messages{&CControlBar::s_messages, {{WM_PAINT, &CQuoteLossBand::OnPaint}}};

BOOL CQuoteLossBand::Create(CWnd& frame)
{
    SetHeight(height);
    return CControlBar::Create(frame, BAND_ID);
}

void CQuoteLossBand::ShowText(cstr text)
{
    SetWindowText(text);
    SetVisible(!text.empty());
    Invalidate();
}

void CQuoteLossBand::OnPaint()
{
    CPaintDC dc(this);
    const CRect client = GetClientRect();
    dc.FillSolidRect(client, GetTheme().stale);
    dc.SetFont(GetThemeFont());
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(GetTheme().ground);
    dc.DrawText(GetWindowText(), client.Deflated(Measure::groupGap, 0), DT_CELL);
}
