#pragma once

#include "panekit/tools/editing/PlacingTool.h"

// The user drags over a range of bars; GetBars is then the input for Correlation(). The user cannot choose this tool:
// CToolMgr does not create it.
class CCorrelationCoefficient : public CPlacingTool {
public:
    explicit CCorrelationCoefficient(CToolMgr& manager)
        : CPlacingTool(manager, Tool::Correlation)
    {
    }

    const std::vector<CToolLogicPoint>& GetBars() const { return m_bars; }  // the bars of the last range, oldest first

private:
    bool IsWorthFinishing(const CToolPaneBase&, const ToolData&) const override { return true; }
    void Finish(CToolPaneBase& chart, const ToolData& drawing) override;

    std::vector<CToolLogicPoint> m_bars;
};
