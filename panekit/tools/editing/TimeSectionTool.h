#pragma once

#include "panekit/tools/editing/PlacingTool.h"

// Marks a span of days, and asks for what the controlling brokers did in it. Nothing is stored.
class CTimeSectionTool : public CPlacingTool {
public:
    explicit CTimeSectionTool(CToolMgr& manager)
        : CPlacingTool(manager, Tool::TimeSection)
    {
    }

private:
    void Finish(CToolPaneBase& chart, const ToolData& drawing) override;
};
