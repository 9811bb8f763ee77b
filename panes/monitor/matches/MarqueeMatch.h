#pragma once

#include "modules/quotes/Monitors.h"
#include "news/ticker/Marquee.h"
#include "news/ticker/Rotation.h"

// The ticker that repeats the latest trades of the monitored symbols. A new trade is shown next.
class CMarqueeMatch : public CMarquee {
public:
    // adds new trades to the ticker; `matches` begins with the oldest
    void AddMatches(const std::vector<MatchRecord>& matches);
    void Clear();

    CString GetSymbolAt(CPoint screenPoint) const;  // the symbol whose name is there; empty: none
    std::vector<CString> GetSymbolList() const;     // the symbols of the latest trades, newest first

protected:
    std::unique_ptr<CMarqueeItem> NextItem() override;

private:
    static constexpr size_t SYMBOLS_KEPT = 400;

    CRotation<MatchRecord, SYMBOLS_KEPT> m_buffer;
};
