#pragma once

#include "platform/bars/ToolBar.h"

// The most used commands of a window type, in a row above its pane; the user shows it from the menu of the tabs.
// The pane frame is its parent and runs the commands, so each window type handles its own.
class CModeToolBar : public CXTPToolBar {
public:
    BOOL Create(CWnd* frame);
    void ShowToolsOf(int mode);  // a PaneMode

private:
    int m_mode = -1;
};
