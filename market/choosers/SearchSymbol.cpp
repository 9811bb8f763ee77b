#include "market/choosers/SearchSymbol.h"

#include "app/StockMgrUtil.h"
#include "app/symbols/SymbolText.h"
#include "modules/lists/editors/ListEditors.h"
#include "modules/utility/TextUtil.h"
#include "platform/controls/Edit.h"

std::optional<CString> SearchSymbol(CWnd* owner, cstr typed)
{
    const std::optional<CString> id = ResolveSymbolText(typed);
    return id ? id : AskForSymbol(owner, typed);
}

// Lets the user search for a symbol. If `typed` is a code followed by its name, as a filled field shows it, the dialog
// searches for the code alone.
std::optional<CString> AskForSymbol(CWnd* owner, cstr typed)
{
    if (!GetStockMgr())
        return std::nullopt;
    const CString code = GetSubstringBefore(Trimmed(typed), " ");
    const SharedAttr symbol =
        DoSearchUI(GetStockMgr()->GetSymbolListMgr(), owner, SymbolExists(code) ? code : Trimmed(typed));
    return symbol ? std::optional(symbol->id) : std::nullopt;
}

std::optional<CString> ResolveSymbolInEdit(CEdit& edit, CWnd* owner)
{
    const std::optional<CString> id = SearchSymbol(owner, edit.GetWindowText());
    if (id) {
        edit.SetWindowText(GetSymbolInfoText(*id).value_or(*id));
        edit.SetSel(0, -1);
    }
    return id;
}
