#pragma once

#include "platform/core/Guarded.h"
#include "simulator/catalog/AlertLists.h"
#include "simulator/market/Market.h"

// CSignalDesk watches all trades of the stocks for the conditions of the alert lists, and sends an alert for the
// strongest of them. Any thread may read; writing needs the services' lock.
class CSignalDesk : public IMarketReporter {
public:
    explicit CSignalDesk(CMarket& market);

    // Today's signals of a list, such as "AL000001.TW".
    SignalBlock Signals(const CString& listId) const;

    // Makes a signal that a tester asks for, whatever the symbol's trades say.
    void Signal(const AlertList& list, const CInstrument& instrument, CTime now);
    void SendAlert(const AlertList& list, const CInstrument& instrument, CTime now);

    void OnDayOpened(int date) override;
    void OnSecond(CTime now) override;

private:
    struct Watched {
        const CInstrument* stock;
        Quote before;  // the quote when the stock was last looked at
        int tradesSeen = 0;
    };

    void LookAt(Watched& watched, CTime now);
    void SendRecord(const AlertList& list, const CInstrument& instrument, const SignalEntry& entry, CTime now);
    void Publish(const AlertList& list, std::vector<SignalEntry> entries);

    CMarket& m_market;
    std::vector<Watched> m_watched;
    std::map<const AlertList*, std::vector<SignalEntry>> m_found;  // the signals that LookAt has found so far
    Guarded<std::map<CString, SignalBlock, LessNoCase>> m_blocks;  // today's signals, by the code of the alert list
};
