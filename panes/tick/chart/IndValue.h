#pragma once

#include "panes/tick/chart/IndicatorCatalog.h"

class CStockKey;

struct IndValueItem {
    int time = 0;
    std::array<double, 3> figures{};  // the figures of the indicator's source, in its unit; NO_DOUBLE: unknown
};

// The values of one real-time indicator for one symbol's day.
class CIndValue {
public:
    CIndValue(const IndicatorDef& indicator, CStockKey& symbol);  // subscribes the indicator's series

    // Reads the new records, and the last known one again.
    void Update(const CStockKey& symbol);

    const IndicatorDef& GetIndicator() const { return m_indicator; }
    const std::vector<IndValueItem>& GetItems() const { return m_items; }
    double GetValue(int item, int line) const;  // the value of an indicator's line; NO_DOUBLE: unknown

private:
    int GetSeriesToRead(int series) const;
    double ReadField(const CStockKey& symbol, int series, int index, int field) const;
    double ReadFigure(const CStockKey& symbol, int index, const IndicatorFigure& figure) const;
    double Combine(const IndValueItem& item) const;

    IndicatorDef m_indicator;
    bool m_leavesOutWarrants = false;
    std::vector<IndValueItem> m_items;  // the values for each record of the series
};
