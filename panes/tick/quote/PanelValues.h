#pragma once

#include "ui/grid/QuoteCell.h"

// Page files store these numbers.
enum class MarketScope { Whole = 1, WithoutWarrants };

// The values of the quote panel as cells with texts and colours.
class CPanelValues {
public:
    CPanelValues(const CStockKey& symbol, MarketScope scope, const CColorSet& colors);

    static std::vector<int> GetSeriesToFollow(const CStockKey& symbol);

    QuoteCell MakeCell(int field) const;
    // The share of trades at the bid, 0 to 1; nothing before the first trade at a bid or an ask.
    std::optional<double> GetInnerShare(Lot lot) const;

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
