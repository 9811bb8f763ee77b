/*
 * Collects what happens in the market until Take hands it over. Events go straight into one list,
 * while changes mark their instrument and wait in a second list. SealChanges turns each marked
 * instrument into one event.
 */
#include "simulator/market/Outbox.h"

#include <utility>

void COutbox::Add(Announcement announcement)
{
    m_announcements.push_back(std::move(announcement));
}

void COutbox::AddAbout(const CInstrument& instrument, NyDNotify notice)
{
    if (!instrument.isWatched)
        return;
    notice.symbol = instrument.Attr().id;
    notice.handle = instrument.Attr().handle;
    Add(std::move(notice));
}

void COutbox::NoteChange(CInstrument& instrument, SeriesSet series)
{
    if (!instrument.isWatched)
        return;
    if (!std::exchange(instrument.hasChanged, true))
        m_changed.push_back(&instrument);
    instrument.changedSeries |= series;
}

void COutbox::NoteTicks(CInstrument& instrument, SeriesSet series)
{
    NoteChange(instrument, series);
    // For an unwatched symbol NoteChange returns early, so copying hasChanged avoids marking ticks
    // for an instrument that is not in m_changed.
    instrument.hasNewTicks = instrument.hasChanged;
}

void COutbox::SealChanges()
{
    for (CInstrument* instrument : m_changed) {
        const int event = instrument->hasNewTicks ? NyDEvent::SymbolTick : NyDEvent::SymbolChange;
        AddAbout(*instrument, {.event = event, .detail = SeriesDetail{std::exchange(instrument->changedSeries, {})}});
        // Flags are cleared even if AddAbout drops the event, so the next change can enter the
        // list again.
        instrument->hasChanged = instrument->hasNewTicks = false;
    }
    m_changed.clear();
}

std::vector<Announcement> COutbox::Take()
{
    SealChanges();
    return std::exchange(m_announcements, {});
}
