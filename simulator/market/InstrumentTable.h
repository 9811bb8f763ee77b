#pragma once

#include "simulator/catalog/Directory.h"
#include "simulator/market/Instrument.h"

#include <shared_mutex>
#include <unordered_map>

// CInstrumentTable: every symbol that was listed since the start. Any thread may look up. No instrument is ever
// deleted.
class CInstrumentTable {
public:
    // Adds a symbol, or gives the one with the same ID its new attributes. The symbols on which its price depends must
    // be listed before.
    CInstrument& List(Listing listing);

    // Returns the instrument of a symbol; null when there is none.
    CInstrument* At(SymbolHandle handle) const;
    CInstrument* Find(const CString& id) const { return At(HandleOf(id)); }

    SymbolHandle HandleOf(const CString& id) const;
    SymbolHandle HandleOfTradeCode(const CString& code) const;

    // All listed symbols in the order of their first listing, without the expired ones.
    std::vector<CInstrument*> Listed() const;
    ListedSymbols Directory() const;

private:
    void Link(CInstrument& instrument) const;

    mutable std::shared_mutex m_mutex;
    std::vector<std::unique_ptr<CInstrument>> m_instruments;  // the instrument with handle N is at index N - 1
    std::unordered_map<CString, SymbolHandle> m_byId;         // the keys of m_byId and m_byTradeCode are in upper case
    std::unordered_map<CString, SymbolHandle> m_byTradeCode;
};
