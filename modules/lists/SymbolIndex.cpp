#include "modules/lists/SymbolIndex.h"

#include <limits>

CSymbolIndex::CSymbolIndex(const std::vector<SharedAttr>& symbols)
{
    for (const SharedAttr& attr : symbols)
        m_byExchange[attr->exchange].push_back({ToUpper(attr->id), ToUpper(attr->name), attr});

    const auto codeOf = [](const Entry& entry) { return std::string_view(entry.id).substr(0, entry.id.rfind('.')); };
    for (auto& [exchange, entries] : m_byExchange)
        std::ranges::sort(entries, {}, codeOf);
}

std::vector<SharedAttr> CSymbolIndex::Search(const SymbolQuery& query) const
{
    const CString text = ToUpper(Trimmed(query.text));
    const std::size_t limit = query.limit > 0 ? query.limit : std::numeric_limits<std::size_t>::max();

    std::vector<SharedAttr> found;
    const auto collect = [&](const auto& matches) {
        for (const int exchange : query.exchanges) {
            const auto entries = m_byExchange.find(exchange);
            if (entries == m_byExchange.end())
                continue;
            for (const Entry& entry : entries->second) {
                if (found.size() == limit)
                    return;
                if (matches(entry) && (query.symbolType == 0 || entry.attr->type == query.symbolType))
                    found.push_back(entry.attr);
            }
        }
    };
    collect([&](const Entry& entry) { return entry.id.starts_with(text); });
    collect([&](const Entry& entry) { return entry.name.Contains(text) && !entry.id.starts_with(text); });
    return found;
}
