#pragma once

#include "modules/lists/SymbolTableMgr.h"

// All symbols, prepared for searching. It never changes, so searches need no lock.
class CSymbolIndex {
public:
    explicit CSymbolIndex(const std::vector<SharedAttr>& symbols);

    bool IsEmpty() const { return m_byExchange.empty(); }

    // Looks only at the exchanges that the query names.
    std::vector<SharedAttr> Search(const SymbolQuery& query) const;

private:
    // The texts are in upper case.
    struct Entry {
        CString id;
        CString name;
        SharedAttr attr;
    };

    template <class Condition>
    std::vector<const Entry*> Collect(const SymbolQuery& query, Condition matches) const;

    std::map<int, std::vector<Entry>> m_byExchange;  // entries of each exchange, by code
};
