#include "frame/main/Workspaces.h"

#include "frame/main/FrameCommands.h"
#include "frame/main/MainFrame.h"

using namespace FrameCommand;

const MessageMap CWorkspaces::s_messages{&CCmdTarget::s_messages,
                                         {
                                             {Command{FirstWorkspace, LastWorkspace}, &CWorkspaces::OnSwitch},
                                             {Command{FirstWorkspaceTab, LastWorkspaceTab}, &CWorkspaces::OnSwitch},
                                         }};

void CWorkspaces::OpenAll()
{
    Switch(0);
}

bool CWorkspaces::Switch(int workspace)
{
    CVELStatusBar& statusBar = m_frame.GetBars().GetStatusBar();
    if (statusBar.GetTabKind(workspace) == TabKind::NotOffered)
        return false;
    m_current = workspace;
    statusBar.SelectTabOfWorkspace(workspace);
    m_frame.OnUpdateFrameTitle(TRUE);
    return true;
}

void CWorkspaces::OnSwitch(UINT command)
{
    Switch(static_cast<int>(command - (command >= FirstWorkspace ? FirstWorkspace : FirstWorkspaceTab)));
}
