#pragma once

#include "ui/grid/QuoteCell.h"

// The numbers stand in page files.
enum class MarketScope { Whole = 1, WithoutWarrants };

// The values of the quote panel, with their texts and colours.
class CPanelValues {
public:
    CPanelValues(const CStockKey& symbol, MarketScope scope, const CColorSet& colors);

    static std::vector<int> GetSeriesToFollow(const CStockKey& symbol);

    QuoteCell MakeCell(int field) const;
    std::optional<double> GetInnerShare(Lot lot) const;  // 0 to 1; none before the first trade at a bid or an ask

private:
    std::optional<QuoteCell> MakeMarketIndexCell(int field) const;
    QuoteCell MakeCountsCell(int field, int limitField) const;
    QuoteCell MakeTextCell(int field, double value, cstr text) const;
    double GetValue(int field) const;
    double GetNewest(int series, int field) const;
    double Divide(int field, int byField) const;

    const CStockKey& m_symbol;
    const CColorSet& m_colors;
    bool m_leavesOutWarrants;
};
