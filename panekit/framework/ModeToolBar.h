#pragma once

#include "platform/bars/ToolBar.h"

// The tool bar above a pane, with the most used commands of its window type. The user shows it from the tab menu. Its
// parent, the pane frame, passes the commands on to the pane.
class CModeToolBar : public CXTPToolBar {
public:
    BOOL Create(CWnd* frame);
    void ShowToolsOf(int mode);  // shows the commands for window type `mode`, a PaneMode

private:
    int m_mode = -1;
};
