#pragma once

#include "panes/monitor/MonitorGrid.h"
#include "panes/monitor/matches/MatchBuffers.h"

// One of several grids side by side that share the trades of a CMatchGridShowBuffer. Each item is one of its slots.
class CMatchGrid : public CMonitorGrid {
public:
    static constexpr int NEEDS_WIDTH = 8071;  // notification that a text has become too wide for its column

    explicit CMatchGrid(const CMatchGridShowBuffer& matches);

protected:
    int GetItemCount() const override { return m_matches.GetSlotCount(); }
    QuoteCell MakeCell(int item, int field) const override;
    CString GetSymbolID(int item) const override;
    void OnNeededWidthGrown() override { SendNotification(NEEDS_WIDTH); }
    void DrawRow(int row, const CRect& rowRect, CDC* dc) override;
    CString GetNotice() const override;

private:
    const CMatchGridShowBuffer& m_matches;
};
