#pragma once

#include "panes/sectors/SymbolTableWnd.h"
#include "platform/controls/ToolTipCtrl.h"
#include "ui/widgets/Buttons.h"

// The table of sectors. Depending on the settings, its last column is the chart, and it shows its next page at
// intervals.
class CSectorGrid : public CSymbolTableWnd {
public:
    static constexpr UINT ID_CAROUSEL = 8428;

    explicit CSectorGrid(CSectorPaneWnd& pane);

    // Redraws all rows. Needed when a single value has changed, because all shares and bars may differ then.
    void OnValuesChanged();
    void OnChartTypeChanged();
    void ShowSettings() override;
    void OnKey(UINT key) override;

protected:
    std::vector<Column> GetColumns() const override;
    std::vector<int> GetOrderOfGivingWay() const override { return {1, 3, 4, 5, 8, 7, 6, 2}; }
    Sort LoadSort() const override;
    void SaveSort(Sort sort) override;
    QuoteCell MakeCell(const CStockKey& symbol, int field) const override;
    bool DrawOwnCell(CDC& dc, const CRect& rect, const CStockKey& symbol, int field) const override;
    bool IsLink(int field) const override { return field == Field::Name || field == CHANGE_BAR_FIELD; }
    double GetSortValue(const CStockKey& symbol, int field) const override;
    void PlaceExtras(CRect& room, CRect& scrollBar) override;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr UINT_PTR CAROUSEL_TIMER = 2;

    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnTimer(UINT_PTR id);
    void OnCarousel();

    void ApplyCycleSettings();
    // the symbol's value divided by the largest one in the chart: -1 to 1
    double GetBarLength(const CStockKey& symbol) const;

    CVELTwoStateBtn m_carousel;
    CToolTipCtrl m_tips;
};
