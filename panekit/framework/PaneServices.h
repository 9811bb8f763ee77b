// Functions of higher folders that panes call. Each is set when the program starts; without it, its commands are
// disabled.
#pragma once

#include "platform/windows/CmdTarget.h"

class CModeData;
class CPaneWnd;

// The drawing tools. They reach a pane's chart by CPaneWnd::GetToolChild, and their manager by GetToolMgr.
class IPaneTools {
public:
    // Call when the pane becomes active, or no longer is.
    virtual void ActivateDrawTools(CPaneWnd& pane, bool active) = 0;
    virtual void OnPaneReplaced(CPaneWnd& newPane) = 0;  // call when a tab has changed its window type
    virtual void OnPaneDestroying(CPaneWnd& pane) = 0;
    virtual void CancelTool(CPaneWnd& pane) = 0;
    // Called with each command of the active pane, after its frame and before the pane itself.
    virtual BOOL OnToolCommand(CPaneWnd& pane, UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo) = 0;

protected:
    ~IPaneTools() = default;
};

// Lets the user choose a window type and its settings. `isModeFixed`: only the settings of `mode`. Null: cancelled.
using PaneWizard = std::unique_ptr<CModeData> (*)(CPaneWnd& pane, int mode, bool isModeFixed);

struct PaneServices {
    IPaneTools* tools = nullptr;
    PaneWizard wizard = nullptr;  // without it, a type chosen from the menu starts with its defaults
};

PaneServices& GetPaneServices();
