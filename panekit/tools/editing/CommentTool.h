#pragma once

#include "panekit/tools/editing/PlacingTool.h"

// Spans the box of a note, then asks for its text.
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
