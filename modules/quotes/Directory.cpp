/*
 * Answers questions about symbols, exchanges and groups by asking the current feed, then filters,
 * sorts or converts the result. Lookups by ID first turn the ID into a handle and then fetch the
 * attributes for it. Functions that return SharedAttr may give null for an unknown symbol, while
 * those that return SymbolInfo give copies and leave such symbols out.
 */
#include "modules/quotes/Directory.h"

#include "modules/quotes/QuoteModule.h"
#include "platform/resources/Resources.h"

#include <algorithm>

namespace {

std::vector<SymbolInfo> InfosOf(const std::vector<SharedAttr>& attrs)
{
    std::vector<SymbolInfo> infos;
    for (const SharedAttr& attr : attrs) {
        if (attr)
            infos.push_back(*attr);
    }
    return infos;
}

// Returns the ID without its last "." and what follows: "AB.C.X" gives "AB.C", and an ID without a
// dot comes back whole. The view points into `symbol.id` and must not outlive it.
std::string_view CodeOf(const SymbolInfo& symbol)
{
    return std::string_view(symbol.id).substr(0, symbol.id.rfind('.'));
}

// Searches depth first, a group before its branches, so the first match in that order wins if an
// ID occurs twice. The result points into `tree`.
const SymbolGroup* FindGroup(const SymbolGroup& tree, const CString& id)
{
    if (tree.id == id)
        return &tree;
    for (const SymbolGroup& branch : tree.groups) {
        if (const SymbolGroup* found = FindGroup(branch, id))
            return found;
    }
    return nullptr;
}

SymbolGroup GroupOf(int groupClass, const CString& id)
{
    const SymbolGroup top{.groups = NyDGetGroups(groupClass)};
    const SymbolGroup* found = FindGroup(top, id);
    // Copied, because `found` points into `top`, which ends with this function.
    return found ? *found : SymbolGroup{};
}

}  // namespace

std::vector<ExchangeInfo> NyDGetExch()
{
    return AskFeed(&IQuoteFeed::Exchanges);
}

SymbolHandle NyDGetSymbol(const CString& id)
{
    return AskFeed(&IQuoteFeed::Find, id);
}

SharedAttr NyDGetBaseAttr(SymbolHandle symbol)
{
    return AskFeed(&IQuoteFeed::Attr, symbol);
}

SharedAttr NyDGetBaseAttr(const CString& id)
{
    return NyDGetBaseAttr(NyDGetSymbol(id));
}

std::vector<SharedAttr> NyDGetBaseAttrs(const CString& symbols)
{
    std::vector<SharedAttr> attrs;
    // Unknown IDs keep their place as null entries, so the result lines up with the split list.
    for (const CString& id : SplitSymbols(symbols))
        attrs.push_back(NyDGetBaseAttr(id));
    return attrs;
}

std::vector<SharedAttr> NyDGetAllBaseAttrs()
{
    return AskFeed(&IQuoteFeed::AllSymbols);
}

std::vector<SymbolInfo> NyDGetSymbolInfos(const CString& symbols)
{
    return InfosOf(NyDGetBaseAttrs(symbols));
}

std::vector<SymbolInfo> NyDGetSymbolRelation(SymbolHandle symbol, int relation)
{
    return InfosOf(AskFeed(&IQuoteFeed::Related, symbol, relation));
}

std::vector<CString> NyDGetSymbolRelationID(SymbolHandle symbol, int relation)
{
    std::vector<CString> ids;
    std::ranges::transform(NyDGetSymbolRelation(symbol, relation), std::back_inserter(ids), &SymbolInfo::id);
    return ids;
}

std::vector<BenchmarkInfo> NyDGetSymbolBenchmark(SymbolHandle symbol)
{
    return AskFeed(&IQuoteFeed::Benchmarks, symbol);
}

std::vector<SymbolInfo> NyDFindSymbol(const CString& text, int exchange)
{
    const CString wanted = ToSearchText(text);
    std::vector<SymbolInfo> found;
    // An empty text finds nothing; otherwise it would match every symbol.
    for (const SharedAttr& attr : text.empty() ? std::vector<SharedAttr>() : NyDGetAllBaseAttrs()) {
        const bool isOfExchange = exchange == Exchange::Any || attr->exchange == exchange;
        // An ID must begin with the text, but a name may contain it anywhere.
        if (isOfExchange && (StartsWithNoCase(attr->id, wanted) || ToSearchText(attr->name).Contains(wanted)))
            found.push_back(*attr);
    }
    // Moves exact matches of code, ID or name to the front and keeps the feed's order within both
    // parts. For "12", the symbol "12.X" thus comes before "123.X", even if the feed lists it
    // later.
    std::ranges::stable_partition(found, [&](const SymbolInfo& symbol) {
        return EqualsNoCase(CodeOf(symbol), wanted) || EqualsNoCase(symbol.id, wanted)
               || ToSearchText(symbol.name) == wanted;
    });
    return found;
}

CString NyDGetTradeID(const CString& id)
{
    const SharedAttr attr = NyDGetBaseAttr(id);
    return attr ? attr->tradeCode : CString();
}

CString NyDGetKeloID(int exchange, const CString& tradeCode)
{
    const SharedAttr attr = NyDGetBaseAttr(AskFeed(&IQuoteFeed::FindByTradeCode, tradeCode));
    // The feed searches by trade code alone, so the exchange can only reject its answer, not lead
    // to another symbol with the same code.
    return attr && (exchange == Exchange::Any || attr->exchange == exchange) ? attr->id : CString();
}

std::vector<CString> NyDEX2KeloID2(const CString& exchangeCode)
{
    const CString id = NyDGetKeloID(Exchange::Any, exchangeCode);
    return id.empty() ? std::vector<CString>() : std::vector{id};
}

SharedAttr NyDGetTradeSymbolInfo2(const CString& id)
{
    const SharedAttr attr = NyDGetBaseAttr(id);
    // A symbol without a trade code counts as not found, so a result that is not null has one.
    return attr && !attr->tradeCode.empty() ? attr : nullptr;
}

std::vector<SymbolGroup> NyDGetGroups(int groupClass)
{
    return AskFeed(&IQuoteFeed::Groups, groupClass);
}

std::vector<SymbolInfo> NyDGetGroupSymbol(int groupClass, const CString& groupId)
{
    // Takes only the symbols listed in the group itself, not those of its branches. An unknown
    // group gives an empty list.
    return NyDGetSymbolInfos(Join(GroupOf(groupClass, groupId).symbols, ","));
}

TextTable NyDGetInfoTable(int table)
{
    return AskFeed(&IQuoteFeed::InformationTable, table);
}
