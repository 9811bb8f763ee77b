/*
 * Shows one message box naming the lists that an edit has pushed past 200 symbols.
 */
#include "modules/lists/editors/LongLists.h"

#include "modules/common/Messages.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_LONG_LIST = 46851;  // 「%s」已超過 %d 檔商品，報價更新可能變慢。

constexpr int ADVISED_SYMBOL_COUNT = 200;

bool IsLong(const CSymbolList& list)
{
    return std::ssize(list.GetSymbols()) > ADVISED_SYMBOL_COUNT;
}

}  // namespace

void WarnOfLongLists(CWnd* owner, const std::vector<CSymbolList>& before, const std::vector<CSymbolList>& after)
{
    std::vector<CString> names;
    for (const CSymbolList& list : after) {
        const auto old = std::ranges::find(before, list.id, &CSymbolList::id);
        // Lists are matched by ID, so a renamed list still counts as the same one. Growing from
        // 200 to 201 symbols warns, from 201 to 250 does not.
        if (IsLong(list) && (old == before.end() || !IsLong(*old)))
            names.push_back(list.name);
    }
    if (!names.empty())
        ShowMessageBox(owner, Format(LoadString(IDS_LONG_LIST), Join(names, ", "), ADVISED_SYMBOL_COUNT));
}
