#include "trade/frame/PinnedDlg.h"

#include "app/FrameMgrInterface.h"
#include "modules/common/WindowUtil.h"
#include "platform/windows/Monitors.h"

namespace {

constexpr int widthPercent = 90, heightPercent = 60;
constexpr int widthOfOrderBar = 1320;  // with its last button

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
    const int width = std::min(screen.Width(), std::max(screen.Width() * widthPercent / 100, widthOfOrderBar));
    MoveWindow(screen.Deflated((screen.Width() - width) / 2, screen.Height() * (100 - heightPercent) / 200));
    ApplyTopMost(true);
    velSetFilterHwnd({m_hWnd});
    return true;
}

void CPinnedDlg::OnSysCommand(UINT command, LPARAM value)
{
    command == SC_MINIMIZE ? void(ShowWindow(SW_HIDE)) : CTopMostDlg::OnSysCommand(command, value);
}
