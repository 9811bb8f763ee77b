#include "market/RelatedSymbols.h"

#include "modules/quotes/Directory.h"
#include "modules/records/StockAttr.h"

std::vector<CString> GetRelatedSymbolIDs(cstr id, int relation)
{
    return NyDGetSymbolRelationID(NyDGetSymbol(id), relation);
}

std::vector<CString> GetBenchmarkIDs(cstr id)
{
    std::vector<CString> ids;
    for (const SymbolInfo& benchmark : NyDGetSymbolBenchmark(NyDGetSymbol(id)))
        ids.push_back(benchmark.id);
    return ids;
}

std::optional<CString> GetBenchmarkID(cstr id)
{
    const std::vector<CString> ids = GetBenchmarkIDs(id);
    return ids.empty() ? std::nullopt : std::optional(ids.front());
}

std::vector<CString> GetSymbolGroups(const CStockAttr& symbol)
{
    std::vector<CString> groups;
    for (cstr group : Split(symbol.GetExtAttrField(ExtAttr::TurnoverBase).value_or(""), ',', EmptyParts::Skip)) {
        if (std::ranges::count(groups, group) == 0)
            groups.push_back(group);
    }
    return groups;
}
