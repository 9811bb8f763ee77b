#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Geometry.h"

#include <functional>

class CDC;
class CKBarSeries;

// The marks over the bars on which a symbol went ex-dividend, ex-rights or both.
class CDRMarkerSet {
public:
    enum Kind { Dividend = 1, Rights, Both };

    struct Event {
        int date = 0;
        CString description;
        int kind = 0;
    };

    struct Marker {
        CString GetTitle() const;
        CString GetText() const;

        int slot = 0;
        std::vector<Event> events;  // by date
        CRect rect{};               // empty: not in view
    };

    // `items` are those of DBBlock::ExRights. A day without trading counts with the bar before it.
    void MatchEvents(const std::vector<DBItem>& items, const CKBarSeries& bars, int today);
    // `anchorOf` answers the top of a bar that is in view. Answers where marks have left and arrived.
    std::vector<CRect> Place(const CRect& plot, const std::function<std::optional<CPoint>(int slot)>& anchorOf);

    const std::vector<Marker>& GetMarkers() const { return m_markers; }
    const Marker* HitTest(CPoint point) const;
    void Draw(CDC& dc) const;

private:
    std::vector<Marker> m_markers;  // by slot
};
