/*
 * Reads the pane numbers for warrants out of a page's Content, and looks up two extra attributes
 * of a symbol: its underlying and its group of constituents.
 */
#include "pages/model/PageRules.h"

#include "app/StockMgrUtil.h"
#include "modules/lists/SymbolTableMgr.h"
#include "modules/records/StockAttr.h"
#include "modules/utility/TextUtil.h"

namespace {

CString AttributeOf(cstr symbol, int attribute)
{
    // The lookup uses the part of the symbol before "|". The result is empty without a stock
    // manager, for an unknown symbol and for a missing attribute.
    const SharedAttr found =
        GetStockMgr() ? GetStockMgr()->GetSymbolTableMgr().LookUpSymbol(GetSubstringBefore(symbol, "|")) : nullptr;
    return found ? CStockAttr(found).GetExtAttrField(attribute).value_or("") : CString();
}

}  // namespace

std::vector<CPageRule> CPageRule::ParseAll(cstr content)
{
    std::vector<CPageRule> rules;
    for (cstr part : Split(content, ';')) {
        const CString kind = GetSubstringBefore(part, ":");
        const std::vector<CString> items = Split(GetSubstringAfter(part, ":"), ',', EmptyParts::Skip);
        // Items count by position; the word before "-" is not read. "Warrant:Search-3" gives {3,
        // -1, -1}.
        const auto paneOf = [&](std::size_t item) {
            return item < items.size() ? ToInt(GetSubstringAfter(items[item], "-")) : -1;
        };
        if ((kind == "Warrant" || kind == "Warrant_HK") && !items.empty())
            rules.push_back({paneOf(0), paneOf(1), paneOf(2)});
    }
    return rules;
}

CString CPageRule::GetUnderlying(cstr warrant)
{
    return AttributeOf(warrant, ExtAttr::Underlying);
}

CString GetConstituentsGroup(cstr symbol)
{
    return AttributeOf(symbol, ExtAttr::Components);
}
