#pragma once

#include "charts/kline/window/AreaChartWnd.h"

// A chart without regard to time: its slots are lines or columns, made from the moves of the price.
class CPatternChartWnd : public CAreaChartWnd {
public:
    using CAreaChartWnd::CAreaChartWnd;

protected:
    virtual void BuildSlots(const CStockKey* symbol) = 0;  // makes all slots; GetBarCount then returns their number
    virtual std::optional<int> UpdateSlots(int firstChangedBar) = 0;  // returns the first slot that changed

    CChartView& GetOwnView() override { return m_view; }
    void PrepareSlots() override;
    void OnLiveBars(const CStockKey& symbol, CTAObj::Change change, int countBefore) override;

    int GetLastShownSlot() const { return std::min(m_view.GetLast(), GetBarCount(MAIN_AREA) - 1); }
    int SlotToX(const ChartPlaces& places, int slot) const { return places.PlaceToX(slot - m_view.GetFirst()); }
    bool CanDescribe(const ChartPlace& place) const;
    InspectorRow MakeRow(UINT label, cstr value) const;

private:
    CChartView m_view;
};
