#pragma once

#include "panekit/tools/editing/PlacingTool.h"

// The user drags over a span of days to see what brokers bought and sold in it. No drawing is stored.
class CTimeSectionTool : public CPlacingTool {
public:
    explicit CTimeSectionTool(CToolMgr& manager)
        : CPlacingTool(manager, Tool::TimeSection)
    {
    }

private:
    void Finish(CToolPaneBase& chart, const ToolData& drawing) override;
};
