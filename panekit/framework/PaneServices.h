// The drawing tools and the wizard for window types. They are made in other folders, which register them here when the
// program starts.
#pragma once

#include "platform/windows/CmdTarget.h"

class CModeData;
class CPaneWnd;

// The drawing tools. They reach a pane's chart by CPaneWnd::GetToolChild, and their manager by GetToolMgr.
class IPaneTools {
public:
    // Starts the current drawing tool in a pane that becomes active, and stops it in one that no longer is.
    virtual void ActivateDrawTools(CPaneWnd& pane, bool active) = 0;
    // chooses the pointer tool; call it when a tab has changed its window type
    virtual void OnPaneReplaced(CPaneWnd& newPane) = 0;
    virtual void OnPaneDestroying(CPaneWnd& pane) = 0;
    virtual void CancelTool(CPaneWnd& pane) = 0;
    // Offers a command of the active pane to the drawing tools: after the pane's frame, and before the pane itself.
    virtual BOOL OnToolCommand(CPaneWnd& pane, UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo) = 0;

protected:
    ~IPaneTools() = default;
};

// PaneWizard: a dialog in which the user chooses a window type and its settings; with `isModeFixed`, only the settings
// of `mode`. Returns null if he cancels.
using PaneWizard = std::unique_ptr<CModeData> (*)(CPaneWnd& pane, int mode, bool isModeFixed);

struct PaneServices {
    IPaneTools* tools = nullptr;
    PaneWizard wizard = nullptr;  // without it, a type chosen from the menu starts with its defaults
};

PaneServices& GetPaneServices();
