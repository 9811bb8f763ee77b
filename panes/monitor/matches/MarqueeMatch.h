#pragma once

#include "modules/quotes/Monitors.h"
#include "news/ticker/Marquee.h"
#include "news/ticker/Rotation.h"

// The ticker that repeats the latest trades of the monitored symbols. A new trade is shown next.
class CMarqueeMatch : public CMarquee {
public:
    void AddMatches(const std::vector<MatchRecord>& matches);  // oldest first
    void Clear();

    CString GetSymbolAt(CPoint screenPoint) const;  // empty unless a name is there
    std::vector<CString> GetSymbolList() const;     // newest first

protected:
    std::unique_ptr<CMarqueeItem> NextItem() override;

private:
    static constexpr size_t SYMBOLS_KEPT = 400;

    CRotation<MatchRecord, SYMBOLS_KEPT> m_buffer;
};
