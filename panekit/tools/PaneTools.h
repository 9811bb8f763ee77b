#pragma once

#include "platform/core/Types.h"

class CToolPaneBase;
class CWnd;
struct CmdHandlerInfo;

// Registers the drawing tools with the pane framework. Until then their commands are disabled.
void InstallPaneTools();

// Runs a drawing tool command for a chart that is in no pane. `owner` keeps the focus while a tool is in use.
BOOL RunToolCommand(CWnd& owner, CToolPaneBase& chart, UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo);
