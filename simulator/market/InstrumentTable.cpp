/*
 * Gives each symbol a lasting handle and finds instruments by handle, id or trade code. List adds
 * a symbol or updates a known one and then links it to its source and members. Handle n belongs to
 * place n - 1 of m_instruments, and 0 means that there is none, so the order of the list must
 * never change.
 */
#include "simulator/market/InstrumentTable.h"

namespace {

// Keys are trimmed and put in upper case only here, so they must already be stored in that form.
// The caller holds the lock.
SymbolHandle LookUp(const std::unordered_map<CString, SymbolHandle>& handles, const CString& key)
{
    const auto found = handles.find(ToUpper(Trimmed(key)));
    return found == handles.end() ? 0 : found->second;
}

}  // namespace

CInstrument& CInstrumentTable::List(Listing listing)
{
    std::unique_lock lock(m_mutex);
    // The first symbol gets handle 1. A known id keeps its handle, and the new number is ignored.
    const auto [entry, isNew] = m_byId.try_emplace(listing.attr.id, static_cast<int>(m_instruments.size()) + 1);
    const SymbolHandle handle = listing.attr.handle = entry->second;
    if (!listing.attr.tradeCode.empty() && listing.attr.readId.empty())
        m_byTradeCode[listing.attr.tradeCode] = handle;
    if (isNew)
        m_instruments.push_back(std::make_unique<CInstrument>(std::move(listing)));
    else
        m_instruments[handle - 1]->Relist(std::move(listing));
    CInstrument& instrument = *m_instruments[handle - 1];
    // Link looks up other symbols, and lookups such as HandleOf and At lock the same mutex, so it
    // must be free by then.
    lock.unlock();

    instrument.isListed = true;
    Link(instrument);
    return instrument;
}

void CInstrumentTable::Link(CInstrument& instrument) const
{
    const Profile& profile = instrument.GetProfile();
    // Leaving the old source first keeps a relisted mirror from being entered twice or staying
    // with a former source.
    if (instrument.source)
        std::erase(instrument.source->mirrors, &instrument);
    instrument.source = profile.sourceId.empty() ? nullptr : Find(profile.sourceId);
    // A mirror needs a source that is already listed.
    if (profile.pricing == Pricing::Mirror)
        instrument.source->mirrors.push_back(&instrument);

    // Members are looked up only here, so they must be listed before their index.
    instrument.members.clear();
    for (const CString& id : profile.memberIds)
        instrument.members.push_back(Find(id));
}

CInstrument* CInstrumentTable::At(SymbolHandle handle) const
{
    const std::shared_lock lock(m_mutex);
    // With 3 instruments, handles 1 to 3 are valid. All others, 0 included, give nullptr.
    return handle >= 1 && handle <= std::ssize(m_instruments) ? m_instruments[handle - 1].get() : nullptr;
}

SymbolHandle CInstrumentTable::HandleOf(const CString& id) const
{
    const std::shared_lock lock(m_mutex);
    return LookUp(m_byId, id);
}

SymbolHandle CInstrumentTable::HandleOfTradeCode(const CString& code) const
{
    const std::shared_lock lock(m_mutex);
    return LookUp(m_byTradeCode, code);
}

std::vector<CInstrument*> CInstrumentTable::Listed() const
{
    const std::shared_lock lock(m_mutex);
    std::vector<CInstrument*> listed;
    // The symbols come in the order of their handles. The pointers stay valid when the vector
    // grows, because it holds the instruments through unique_ptr.
    for (const auto& instrument : m_instruments) {
        if (instrument->isListed)
            listed.push_back(instrument.get());
    }
    return listed;
}

ListedSymbols CInstrumentTable::Directory() const
{
    ListedSymbols symbols;
    for (const CInstrument* instrument : Listed())
        symbols.push_back({instrument->ShareAttr(), instrument->ShareProfile()});
    return symbols;
}
