#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Geometry.h"

#include <functional>

class CDC;
class CKBarSeries;

// A day on which a symbol went ex-dividend, ex-rights or both.
struct DRDateInfo {
    enum Kind { Dividend = 1, Rights, Both };

    int date = 0;
    CString description;
    int kind = 0;
};

// The ex-dividend and ex-rights mark above one bar.
struct CDRInfo {
    CString GetTitle() const;
    CString GetText() const;

    int slot = 0;
    std::vector<DRDateInfo> events;  // sorted by date
    CRect rect{};                    // where the mark is drawn; empty: it is not in view
};

// All ex-dividend and ex-rights marks of one symbol's bars.
class CDRMarkerSet {
public:
    // Finds the bar of each event in `items`, which come from DBBlock::ExRights. An event on a day without trading is
    // marked at the bar before.
    void MatchEvents(const std::vector<DBItem>& items, const CKBarSeries& bars, int today);
    // Places the marks above their bars. `anchorOf` returns the top of a bar that is in view. Returns the rectangles
    // where marks were or are now, to be painted again.
    std::vector<CRect> Place(const CRect& plot, const std::function<std::optional<CPoint>(int slot)>& anchorOf);

    const std::vector<CDRInfo>& GetMarkers() const { return m_markers; }
    const CDRInfo* HitTest(CPoint point) const;
    void DrawMarkers(CDC& dc) const;

private:
    std::vector<CDRInfo> m_markers;  // sorted by slot
};
