#pragma once

#include "panekit/tools/Tool.h"

// Removes all drawings under a click. The arrow keys move the mouse pointer; Space and Enter erase.
class CEraserTool : public CTool {
public:
    explicit CEraserTool(CToolMgr& manager)
        : CTool(manager, Tool::Eraser)
    {
    }

    Route OnMouseMessage(CToolPaneBase& chart, UINT message, CPoint point) override;
    Route OnKeyMessage(CToolPaneBase& chart, UINT message, UINT key) override;
};
