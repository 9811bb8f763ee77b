#include "ui/widgets/TopMostDlg.h"

#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_PIN = 62721;    // 設置最上層
constexpr UINT IDS_UNPIN = 62722;  // 取消最上層

}  // namespace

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
