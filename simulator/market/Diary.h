#pragma once

#include "platform/core/Files.h"
#include "simulator/market/Instrument.h"

// CMarketDiary keeps how the market's earlier days ended, so that a restart goes on from the same prices. A file that
// is damaged, too old or of another market counts as empty.
class CMarketDiary {
public:
    // `market` names the settings on which the course of the days depends. Each such market has a file of its own.
    // Without a folder nothing is kept.
    CMarketDiary(const Path& folder, CString market);

    void BeginOn(int date);  // forgets all stored days, and starts with `date`

    // Forgets the stored days from `date` on. Returns the market's first day, from which it must go through all days
    // again.
    int ResumeBefore(int date);

    bool Has(int date) const { return m_days.contains(date); }
    Quote Closed(const CInstrument& instrument) const;  // the instrument's quote at the end of that day

    void Note(const CInstrument& instrument);
    Result<> Save();  // writes the file when something has changed

private:
    using Figures = std::array<int, 6>;

    bool Load();

    const Path m_file;
    const CString m_market;
    int m_firstDate = 0;
    std::map<int, std::map<CString, Figures>> m_days;
    bool m_hasChanged = false;
};
