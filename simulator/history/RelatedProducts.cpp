/*
 * Lists the symbols that are related to one symbol, as rows of a mark and a comma-separated list
 * of ids. DerivedIds gathers what hangs on the symbol or what it hangs on, while ComparedIds
 * starts with the benchmarks and fills up with peers that IsPeer accepts. Both walk the same
 * directory listing, taken once at the start of RelatedProducts.
 */
#include "simulator/history/RelatedProducts.h"

#include "simulator/catalog/Directory.h"

#include <algorithm>

namespace {

constexpr std::size_t MOST_COMPARED = 40;

void Append(std::vector<CString>& ids, const std::vector<CString>& more)
{
    ids.insert(ids.end(), more.begin(), more.end());
}

// The underlying of a symbol and the contracts on it, then the members of an index. A stock in Hong Kong has no
// contracts of its own, so it gets those of its market.
std::vector<CString> DerivedIds(const ListedSymbols& listed, const BaseAttr& attr, const Profile& profile)
{
    std::vector<CString> ids = RelatedIds(listed, attr, Relation::Underlying);
    const bool isWarrant = attr.type == SymbolType::Stock && !attr.spotId.empty();
    // A warrant gets the contracts on its stock, which is found through the spot id. If that stock
    // is not listed, the warrant itself is looked up.
    const auto stock = std::ranges::find_if(listed, [&](const auto& other) { return other.attr->id == attr.spotId; });
    Append(ids, RelatedIds(listed, isWarrant && stock != listed.end() ? *stock->attr : attr, Relation::Contracts));
    Append(ids, profile.memberIds);
    for (const ListedSymbol& other : listed) {
        if (IsHongKongStock(attr) && other.attr->exchange == attr.exchange && other.attr->type == SymbolType::Futures)
            ids.push_back(other.attr->id);
    }
    return ids;
}

bool IsPeer(const ListedSymbol& other, const BaseAttr& attr, const Profile& profile)
{
    // Symbols based on another one, such as warrants, are no peers on either side.
    if (other.attr->type != attr.type || !attr.spotId.empty() || !other.attr->spotId.empty())
        return false;
    if (attr.type == SymbolType::ForeignStock)
        return other.attr->exchange == attr.exchange;
    return attr.type != SymbolType::Stock || other.profile->sector == profile.sector;
}

std::vector<CString> ComparedIds(const ListedSymbols& listed, const BaseAttr& attr, const Profile& profile)
{
    std::vector<CString> ids = BenchmarkIds(attr, profile);
    for (const ListedSymbol& other : listed) {
        // The limit holds back peers only, so benchmarks are never cut. The count keeps out peers
        // that are already in the list as benchmarks.
        if (ids.size() < MOST_COMPARED && IsPeer(other, attr, profile) && std::ranges::count(ids, other.attr->id) == 0)
            ids.push_back(other.attr->id);
    }
    return ids;
}

}  // namespace

std::vector<DBItem> RelatedProducts(const CInstrumentTable& table, const CInstrument& instrument)
{
    const ListedSymbols listed = table.Directory();
    const SharedAttr attr = instrument.ShareAttr();
    const auto profile = instrument.ShareProfile();
    const auto item = [&](const char* mark, std::vector<CString> ids) {
        // A symbol can pass as its own peer, so its id is taken out here.
        std::erase(ids, attr->id);
        return DBItem{.texts = {mark, Join(ids, ",")}};
    };
    return {item(RelatedMark::Derived, DerivedIds(listed, *attr, *profile)),
            item(RelatedMark::Compared, ComparedIds(listed, *attr, *profile))};
}

std::vector<DBItem> RelatedFutures(const CInstrumentTable& table, const CInstrument& instrument)
{
    return {{.texts = {RelatedMark::Derived, Join(FuturesOn(table.Directory(), instrument.ShareAttr()->id), ",")}}};
}
