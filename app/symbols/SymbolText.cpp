/*
 * Translates between symbol IDs and the texts that a user reads or types. Both directions go
 * through the stock manager's symbol table, and a missing manager counts as an unknown symbol.
 * ResolveSymbolText tries several readings of a text in turn, and the first match wins.
 */
#include "app/symbols/SymbolText.h"

#include "app/StockMgrUtil.h"
#include "modules/lists/SymbolTableMgr.h"
#include "modules/quotes/Directory.h"
#include "modules/utility/TextUtil.h"
#include "platform/core/Encoding.h"
#include "platform/resources/Resources.h"

namespace {

SharedAttr LookUp(cstr symbol)
{
    return GetStockMgr() ? GetStockMgr()->GetSymbolTableMgr().LookUpSymbol(symbol) : nullptr;
}

// Finds the symbol in a text made by GetSymbolDisplayText. Only the last bracket holds the code, since names may have
// brackets, too.
std::optional<CString> FindShownSymbol(cstr text)
{
    const std::size_t open = text.rfind('(');
    // For "ABC(2330)" the bracket is at 3 and the size is 9, so 9 - 3 - 2 = 4 characters are
    // taken: "2330".
    const SharedAttr symbol =
        open != CString::npos && text.ends_with(')') ? LookUp(text.substr(open + 1, text.size() - open - 2)) : nullptr;
    // The text is made anew from the symbol found and compared, so a right code behind a wrong
    // name is refused.
    return symbol && ToSearchText(GetSymbolDisplayText(symbol->id, ShownId::Yes)) == ToSearchText(text)
               ? std::optional(symbol->id)
               : std::nullopt;
}

}  // namespace

bool SymbolExists(cstr id)
{
    return LookUp(id) != nullptr;
}

CString GetSymbolDisplayText(cstr id, ShownId shown)
{
    const SharedAttr symbol = LookUp(id);
    if (!symbol)
        return id;
    if (shown == ShownId::No)
        return symbol->name;
    const CString code = GetStockMgr()->HandleDefaultExchangeSymbol(symbol->id);
    return fmt::format("{}({})", symbol->name.empty() ? code : symbol->name, code);
}

std::optional<CString> GetSymbolInfoText(cstr id)
{
    const SharedAttr symbol = LookUp(id);
    if (!symbol)
        return std::nullopt;
    return GetStockMgr()->HandleDefaultExchangeSymbol(symbol->id) + " " + symbol->name;
}

std::optional<CString> ResolveSymbolText(cstr typed)
{
    const CString text = Trimmed(WithHalfWidth(typed));
    // LookUp copes without a manager, but the direct calls below do not.
    if (text.empty() || !GetStockMgr())
        return std::nullopt;
    const CString code = GetSubstringBefore(text, " "), name = Trimmed(GetSubstringAfter(text, " "));
    const auto hasName = [&](const BaseAttr& symbol) {
        return name.empty() || ToSearchText(symbol.name) == ToSearchText(name);
    };
    // For "2330 ABC" both the code and the name must fit. Otherwise a name whose first word is
    // also a code would give the wrong symbol.
    if (const SharedAttr symbol = LookUp(code); symbol && hasName(*symbol))
        return symbol->id;
    if (std::optional<CString> id = FindShownSymbol(text))
        return id;
    if (CString id; GetStockMgr()->GetSymbolTableMgr().LookUpNameGetSymbolID(text, id))
        return id;

    // Searches all other exchanges for a code that does not exist on the default ones.
    std::vector<SharedAttr> found = GetStockMgr()->GetSymbolTableMgr().Search({code + "."});
    std::erase_if(found, [&](const SharedAttr& symbol) { return !hasName(*symbol); });
    // Two or more matches are ambiguous, so none is taken, and only the code for orders is left to
    // try.
    if (found.size() == 1)
        return found.front()->id;
    const SharedAttr traded = NyDGetBaseAttr(NyDGetKeloID(Exchange::Any, ToUpper(code)));
    return traded && hasName(*traded) ? std::optional(traded->id) : std::nullopt;
}
