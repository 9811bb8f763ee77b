/*
 * Searches symbols by the start of their code or by any part of their name. The constructor
 * converts the texts once and groups them by exchange; Search converts the query the same way,
 * runs Collect for codes and again for names, and puts the code matches first.
 */
#include "modules/lists/SymbolIndex.h"

#include "platform/resources/Resources.h"

CSymbolIndex::CSymbolIndex(const std::vector<SharedAttr>& symbols)
{
    for (const SharedAttr& attr : symbols)
        m_byExchange[attr->exchange].push_back({ToSearchText(attr->id), ToSearchText(attr->name), attr});

    for (auto& [exchange, entries] : m_byExchange)
        std::ranges::sort(entries, {}, &Entry::id);
}

// Results follow the order of `query.exchanges`, then the ID. An empty list of types admits all
// types. The pointers refer to entries in m_byExchange.
template <class Condition>
std::vector<const CSymbolIndex::Entry*> CSymbolIndex::Collect(const SymbolQuery& query, Condition matches) const
{
    std::vector<const Entry*> found;
    for (const int exchange : query.exchanges) {
        const auto entries = m_byExchange.find(exchange);
        if (entries == m_byExchange.end())
            continue;
        for (const Entry& entry : entries->second) {
            if (matches(entry)
                && (query.symbolTypes.empty() || std::ranges::count(query.symbolTypes, entry.attr->type) > 0))
                found.push_back(&entry);
        }
    }
    return found;
}

// Returns the symbols that fit the query. Short names come first, so that a stock stands before the many warrants that
// are named after it.
std::vector<SharedAttr> CSymbolIndex::Search(const SymbolQuery& query) const
{
    // An empty text is the start of each code, so it finds all symbols that pass the filters.
    const CString text = Trimmed(ToSearchText(query.text));
    const auto byCode = Collect(query, [&](const Entry& entry) { return entry.id.starts_with(text); });
    auto byName =
        Collect(query, [&](const Entry& entry) { return entry.name.Contains(text) && !entry.id.starts_with(text); });
    // The stable sort keeps names of equal length in the order of Collect.
    std::ranges::stable_sort(byName, {}, [](const Entry* entry) { return entry->name.size(); });

    std::vector<SharedAttr> found;
    for (const auto* entries : {&byCode, &std::as_const(byName)}) {
        for (const Entry* entry : *entries) {
            // A limit of 0 or less means no limit.
            if (query.limit <= 0 || std::ssize(found) < query.limit)
                found.push_back(entry->attr);
        }
    }
    return found;
}
