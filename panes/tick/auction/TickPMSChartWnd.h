#pragma once

#include "panes/tick/chart/TickChartWnd.h"

// The trial matches of futures or options, over the minutes of their auctions. It does not take drawing tools.
class CTickPMSChartWnd : public CTickChartWnd {
public:
    PaneKind GetPaneKind() const override { return PaneKind::Plain; }

protected:
    std::unique_ptr<CChartSource> MakeSource(CStockKey& symbol) override;
    void AdaptSettings(CTickModeData& copy) const override;
};
