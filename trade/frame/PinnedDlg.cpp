#include "trade/frame/PinnedDlg.h"

#include "app/FrameMgrInterface.h"
#include "modules/common/WindowUtil.h"
#include "platform/windows/Monitors.h"

namespace {

constexpr int widthPercent = 90, heightPercent = 60;

}  // namespace

const MessageMap CPinnedDlg::s_messages{&CTopMostDlg::s_messages,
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
    ApplyTopMost(true);
    velSetFilterHwnd({m_hWnd});
    return true;
}

void CPinnedDlg::OnSysCommand(UINT command, LPARAM value)
{
    command == SC_MINIMIZE ? void(ShowWindow(SW_HIDE)) : CTopMostDlg::OnSysCommand(command, value);
}
