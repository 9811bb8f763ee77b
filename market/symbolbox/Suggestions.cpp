/*
 * Builds the rows of a symbol box's list from the recent symbols, which are filtered, matched and
 * sorted here, and the found symbols, which are taken over in their given order.
 */
#include "market/symbolbox/Suggestions.h"

#include "market/SymbolSearchTask.h"
#include "modules/lists/SymbolSort.h"
#include "platform/resources/Resources.h"

#include <algorithm>

namespace {

// Joins code and exchange, "2330.TW" to "2330TW", so that the dot plays no part in matching.
CString WithoutDot(cstr id)
{
    const auto [code, exchange] = CSymbolTableMgr::GetSymbolAndExchID(id);
    return code + exchange;
}

}  // namespace

std::vector<CString> Suggestions::Rows(const std::vector<CString>& recent, const std::vector<CString>& found) const
{
    const CString key = WithoutDot(Trimmed(ToSearchText(typed)));
    std::vector<CString> rows;
    std::ranges::copy_if(recent, std::back_inserter(rows), [&](cstr id) {
        return !id.empty() && PassesFilter(id) && ToSearchText(WithoutDot(id) + nameOf(id)).Contains(key);
    });
    // Sorts before the separator and the found rows are added, so that those keep their places.
    SortSymbolList(rows);

    if (!rows.empty() && !found.empty())
        rows.emplace_back(SEPARATOR_ROW);
    const size_t shown = std::min<size_t>(found.size(), CSymbolSearchTask::SHOWN_RESULTS);
    rows.insert(rows.end(), found.begin(), found.begin() + shown);
    if (found.size() > shown)
        rows.emplace_back(MORE_ROW);
    return rows;
}

bool Suggestions::PassesFilter(cstr id) const
{
    const CString exchange = CSymbolTableMgr::GetSymbolAndExchID(id).exchange;
    const std::vector<CString> allowed = Split(exchangeFilter, ',', EmptyParts::Skip);
    return exchange.empty() || allowed.empty()
           || std::ranges::any_of(allowed, [&](cstr suffix) { return EqualsNoCase(suffix, exchange); });
}
