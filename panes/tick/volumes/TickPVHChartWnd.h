#pragma once

#include "panes/tick/volumes/TickPVHWnd.h"
#include "panes/tick/volumes/VolumePlot.h"

// A horizontal bar for the volume at each price. The bar of the last price has another colour.
class CTickPVHChartWnd : public CTickPVHWnd {
protected:
    void ComposeLevels(CBoard& board, const CStockKey& symbol, std::vector<CSession> levels) override;

private:
    VolumePlot MakePlot(const CStockKey& symbol, const std::vector<CSession>& levels) const;
    void AddFrame(CBoard& board, const CRect& frame) const;
    void AddPriceAxis(CBoard& board, const VolumePlot& plot, const CStockKey& symbol) const;
    void AddVolumeAxis(CBoard& board, const VolumePlot& plot, const CStockKey& symbol) const;
    void AddBars(CBoard& board, const VolumePlot& plot, const std::vector<CSession>& levels);

    const CFontRef& GetAxisFont() const { return GetModeData().GetSmallerFont(FontKind::BoldDigits); }
    int MeasureLabel(cstr text) const { return GetAxisFont().CalcTextSize(text).cx; }
};
