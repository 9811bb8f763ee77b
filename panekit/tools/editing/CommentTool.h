#pragma once

#include "panekit/tools/editing/PlacingTool.h"

// Places a note: the user drags its box, then a dialog asks for the text.
class CCommentTool : public CPlacingTool {
public:
    explicit CCommentTool(CToolMgr& manager)
        : CPlacingTool(manager, Tool::Note)
    {
    }

private:
    bool WaitsForSecondClick() const override { return true; }
    void Finish(CToolPaneBase& chart, const ToolData& drawing) override;
};
