#pragma once

#include "protocol/feed/News.h"
#include "simulator/market/Instrument.h"

#include <variant>

struct ServerMessage {
    MessageKind kind;
    CString data;
};

using Announcement = std::variant<NyDNotify, ServerMessage, SignalBlock>;

// COutbox: what has happened in the market since somebody last took it. All changes of one symbol become one event.
// Used under the services' lock.
class COutbox {
public:
    void Add(Announcement announcement);

    // Adds an event about the symbol, if anybody watches it.
    void AddAbout(const CInstrument& instrument, NyDNotify notice);
    // Adds a change of the symbol, which is announced as NyDEvent::SymbolChange.
    void NoteChange(CInstrument& instrument, SeriesSet series = {});
    // Adds new trades of the symbol, which are announced as NyDEvent::SymbolTick.
    void NoteTicks(CInstrument& instrument, SeriesSet series);

    // Turns the changes noted so far into events, so that they come before all events that are added later.
    void SealChanges();

    std::vector<Announcement> Take();

private:
    std::vector<Announcement> m_announcements;
    std::vector<CInstrument*> m_changed;
};

template <class... Numbers>
constexpr SeriesSet SeriesOf(Numbers... numbers)
{
    return ((1ULL << numbers) | ...);
}
