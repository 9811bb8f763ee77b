#pragma once

#include "modules/lists/SymbolTableMgr.h"

// All symbols, prepared for searching. It never changes, so searches need no lock.
class CSymbolIndex {
public:
    explicit CSymbolIndex(const std::vector<SharedAttr>& symbols);

    bool IsEmpty() const { return m_byExchange.empty(); }

    // Finds symbols on the exchanges in `query.exchanges` only; an empty list finds nothing.
    std::vector<SharedAttr> Search(const SymbolQuery& query) const;

private:
    // A symbol with its texts as ToSearchText makes them.
    struct Entry {
        CString id;
        CString name;
        SharedAttr attr;
    };

    template <class Condition>
    std::vector<const Entry*> Collect(const SymbolQuery& query, Condition matches) const;

    std::map<int, std::vector<Entry>> m_byExchange;  // by exchange number; each exchange's entries are sorted by ID
};
