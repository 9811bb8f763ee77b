#pragma once

#include "panekit/tools/editing/PlacingTool.h"

// CCorrelationCoefficient lets the user drag over a range of bars, which GetBars then returns as input for
// Correlation(). The user cannot choose this tool, because CToolMgr does not create it.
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
