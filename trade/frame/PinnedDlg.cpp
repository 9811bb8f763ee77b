#include "trade/frame/PinnedDlg.h"

#include "app/FrameMgrInterface.h"
#include "modules/common/WindowUtil.h"
#include "platform/resources/Resources.h"
#include "platform/windows/Monitors.h"

namespace {

constexpr UINT IDS_PIN = 62721;    // 設置最上層
constexpr UINT IDS_UNPIN = 62722;  // 取消最上層

constexpr int widthPercent = 90, heightPercent = 60;

}  // namespace

const MessageMap CPinnedDlg::s_messages{&COwnerDrawCaptionDlg::s_messages,
                                        {
                                            {WM_SYSCOMMAND, &CPinnedDlg::OnSysCommand},
                                        }};

bool CPinnedDlg::CreateOver(CWnd& frame, UINT templateId)
{
    if (!Create(templateId, &GetFrameMgr()->GetManagerWindow()))
        return false;
    const CRect screen = MonitorFromRect(frame.GetWindowRect()).workArea;
    MoveWindow(
        screen.Deflated(screen.Width() * (100 - widthPercent) / 200, screen.Height() * (100 - heightPercent) / 200));
    m_tips.Create(this);
    m_tips.AddHitTestTool(this);
    Pin(true);
    velSetFilterHwnd({m_hWnd});
    return true;
}

INT_PTR CPinnedDlg::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    CRect pin = GetPinRect() + GetWindowRect().TopLeft();
    ScreenToClient(&pin);
    if (!pin.PtInRect(point))
        return -1;
    *info = {m_hWnd, 0, pin, LoadString(IsPinned() ? IDS_UNPIN : IDS_PIN)};
    return 0;
}

void CPinnedDlg::OnSysCommand(UINT command, LPARAM value)
{
    command == SC_MINIMIZE ? void(ShowWindow(SW_HIDE)) : COwnerDrawCaptionDlg::OnSysCommand(command, value);
}

void CPinnedDlg::Pin(bool isOnTop)
{
    SetPinned(isOnTop);
    SetWindowPos(isOnTop ? &wndTopMost : &wndNoTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
}
