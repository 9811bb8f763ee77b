#pragma once

#include "panekit/tools/editing/PlacingTool.h"

// Spans a range of bars and collects them, as the input of Correlation(). It has no command: the manager makes none.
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
