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

    // Does nothing for symbols that nobody watches.
    void AddAbout(const CInstrument& instrument, NyDNotify notice);
    void NoteChange(CInstrument& instrument, SeriesSet series = {});  // announced as NyDEvent::SymbolChange
    void NoteTicks(CInstrument& instrument, SeriesSet series);        // announced as NyDEvent::SymbolTick

    // Makes the changes noted so far come before whatever is added next.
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
