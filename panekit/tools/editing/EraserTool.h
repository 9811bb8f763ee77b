#pragma once

#include "panekit/tools/Tool.h"

// Removes all drawings under a click. With the keyboard, arrows move the mouse pointer, and Space or Enter erase.
class CEraserTool : public CTool {
public:
    explicit CEraserTool(CToolMgr& manager)
        : CTool(manager, Tool::Eraser)
    {
    }

    Route OnMouseMessage(CToolPaneBase& chart, UINT message, CPoint point) override;
    Route OnKeyMessage(CToolPaneBase& chart, UINT message, UINT key) override;
};
