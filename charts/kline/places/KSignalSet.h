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
    int image = 0;  // the number of the sign's picture: first the swing signals, then the short-term ones
    int date = 0;
    double price = 0;
    CRect rect{};  // where the sign is drawn; empty: it is not in view
};

// The trading signals of one symbol's day bars: when to buy, sell, sell short and cover.
class CKSignalSet {
public:
    // Reads the signals from `items`, which come from DBBlock::TradingSignals. Of several signals on one day only the
    // last is shown.
    void LoadKSignals(const std::vector<DBItem>& items, const CKBarSeries& bars);
    // Places the signs at the top of the plot. Those that would overlap are placed below each other. `xOf` returns the
    // x of a bar that is in view. Returns the rectangles where signs were or are now, to be painted again.
    std::vector<CRect> Place(const CRect& plot, const std::function<std::optional<int>(int slot)>& xOf);

    const std::vector<KSignal>& GetSignals() const { return m_signals; }
    const KSignal* HitTest(CPoint point) const;
    void DrawKSignals(CDC& dc, int colorStyle) const;

private:
    std::vector<KSignal> m_signals;  // sorted by slot
};
