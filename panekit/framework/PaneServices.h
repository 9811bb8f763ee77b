// Functions of higher folders that panes call. Each is handed in at the start; without it, its commands are grey.
#pragma once

#include "platform/windows/CmdTarget.h"

class CModeData;
class CPaneWnd;

// The drawing tools. They reach a pane's chart by CPaneWnd::GetToolChild, and their manager by GetToolMgr.
class IPaneTools {
public:
    virtual void ActivateDrawTools(CPaneWnd& pane, bool active) = 0;  // the pane's tab or frame came or went
    virtual void OnPaneReplaced(CPaneWnd& newPane) = 0;               // a tab shows another window type
    virtual void OnPaneDestroying(CPaneWnd& pane) = 0;
    virtual void CancelTool(CPaneWnd& pane) = 0;
    // Is offered every command of the active pane, after its frame and before the pane itself.
    virtual BOOL OnToolCommand(CPaneWnd& pane, UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo) = 0;

protected:
    ~IPaneTools() = default;
};

// Lets the user choose a window type, unless `mode` is fixed, and its settings. Null: cancelled.
using PaneWizard = std::unique_ptr<CModeData> (*)(CPaneWnd& pane, int mode, bool isModeFixed);

struct PaneServices {
    IPaneTools* tools = nullptr;
    PaneWizard wizard = nullptr;  // without it, a type chosen from the menu starts with its defaults
};

PaneServices& GetPaneServices();
