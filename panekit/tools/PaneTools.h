#pragma once

#include "platform/core/Types.h"

class CToolPaneBase;
class CWnd;
struct CmdHandlerInfo;

// Hands the drawing tools to the pane framework; their commands are grey until then.
void InstallPaneTools();

// The commands of the tools for a chart that lies in no pane. `owner` keeps the focus while a tool is in hand.
BOOL RunToolCommand(CWnd& owner, CToolPaneBase& chart, UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo);
