#include "market/RelatedSymbols.h"

#include "app/StockMgrUtil.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/quotes/Directory.h"
#include "modules/records/StockAttr.h"

std::vector<CString> GetRelatedSymbolIDs(cstr id, int relation)
{
    return NyDGetSymbolRelationID(NyDGetSymbol(id), relation);
}

std::vector<CString> GetBenchmarkIDs(cstr id)
{
    std::vector<CString> ids;
    for (const BenchmarkInfo& benchmark : NyDGetSymbolBenchmark(NyDGetSymbol(id)))
        ids.push_back(benchmark.id);
    return ids;
}

std::optional<CString> GetBenchmarkID(cstr id)
{
    const std::vector<CString> ids = GetBenchmarkIDs(id);
    return ids.empty() ? std::nullopt : std::optional(ids.front());
}

static void CollectGroupsOf(cstr id, cstr path, const std::vector<SymbolGroup>& groups, std::vector<GroupName>& found)
{
    for (const SymbolGroup& group : groups) {
        if (std::ranges::count(group.symbols, id) > 0)
            found.push_back({path + group.id, group.name});
        CollectGroupsOf(id, path + group.id + ",", group.groups, found);
    }
}

std::vector<GroupName> GetSymbolGroups(const CStockAttr& symbol)
{
    std::vector<GroupName> found;
    if (symbol.GetSymbolType() == SymbolType::Stock || symbol.GetSymbolType() == SymbolType::EmergingStock)
        CollectGroupsOf(symbol.GetID(), "", GetStockMgr()->GetSymbolListMgr().GetGroups(GroupClass::Sectors), found);
    return found;
}
