#include "ui/widgets/TopMostDlg.h"

#include "platform/controls/ControlLook.h"
#include "platform/drawing/DC.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_PIN = 62721;        // 設置最上層
constexpr UINT IDS_UNPIN = 62722;      // 取消最上層
constexpr UINT IDS_LINE_LOST = 22613;  // 斷線
constexpr UINT IDS_REPORTS = 37173;    // 主動回報

CString s_lostLine;

}  // namespace

void CTopMostDlg::ShowLostLines(bool areQuotesLost, bool areReportsLost)
{
    s_lostLine = areQuotesLost || areReportsLost ? LoadString(IDS_LINE_LOST) : CString();
    if (areReportsLost && !areQuotesLost)
        s_lostLine = LoadString(IDS_REPORTS) + s_lostLine;
    for (const HWND window : GetTopLevelWindows()) {
        if (auto* dialog = dynamic_cast<CTopMostDlg*>(FromHandle(window)))
            dialog->RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_FRAME);
    }
}

void CTopMostDlg::ApplyTopMost(bool isOnTop)
{
    if (!m_tips.m_hWnd && m_tips.Create(this))
        m_tips.AddHitTestTool(this);
    SetPinned(isOnTop);
    SetWindowPos(isOnTop ? &wndTopMost : &wndNoTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
}

INT_PTR CTopMostDlg::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    return IsOverCaptionButton(GetPinRect(), IsPinned() ? IDS_UNPIN : IDS_PIN, point, info) ? 0 : -1;
}

bool CTopMostDlg::IsOverCaptionButton(CRect button, UINT tipId, CPoint point, TOOLINFO* info) const
{
    button.OffsetRect(GetWindowRect().TopLeft());
    ScreenToClient(&button);
    if (button.PtInRect(point))
        *info = {m_hWnd, tipId, button, LoadString(tipId)};
    return button.PtInRect(point);
}

void CTopMostDlg::DrawTitleBarDetail(CDC& dc)
{
    if (!s_lostLine.empty()) {
        const CFont& font = GetThemeFont(ThemeFont::PageTab);
        CRect sign = GetCaptionRect();
        sign.left += font.GetTextWidth(GetWindowText()) + 3 * Measure::cellPadding;
        sign.right = sign.left + font.GetTextWidth(s_lostLine) + 2 * Measure::cellPadding;
        dc.FillSolidRect(sign, GetTheme().stale);
        dc.SetFont(font);
        dc.SetBkMode(TRANSPARENT);
        dc.SetTextColor(GetTheme().ground);
        dc.DrawText(s_lostLine, sign, DT_CELL | DT_CENTER);
    }
    COwnerDrawCaptionDlg::DrawTitleBarDetail(dc);
}
