#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Geometry.h"

#include <functional>

class CDC;
class CKBarSeries;

// The sign for one trading signal at the top of its day's bar.
struct KSignal {
    CString GetTitle() const;
    CString GetText() const;

    int slot = 0;
    int image = 0;  // swing signals first, then those for the short term
    int date = 0;
    double price = 0;
    CRect rect{};  // empty: not in view
};

// The trading signals of one symbol's day bars: when to buy, sell, sell short and cover.
class CKSignalSet {
public:
    // `items` are those of DBBlock::TradingSignals. The later one of a day counts.
    void LoadKSignals(const std::vector<DBItem>& items, const CKBarSeries& bars);
    // `xOf` answers where a bar stands that is in view. Signs that would overlap go below each other. Answers where
    // signs have left and arrived.
    std::vector<CRect> Place(const CRect& plot, const std::function<std::optional<int>(int slot)>& xOf);

    const std::vector<KSignal>& GetSignals() const { return m_signals; }
    const KSignal* HitTest(CPoint point) const;
    void DrawKSignals(CDC& dc, int colorStyle) const;

private:
    std::vector<KSignal> m_signals;  // by slot
};
