#pragma once

#include "modules/lists/SymbolTableMgr.h"

// Sorts by codes, whatever their case and exchange.
inline void SortSymbolList(std::vector<CString>& ids)
{
    std::ranges::stable_sort(ids, LessNoCase(), [](cstr id) { return CSymbolTableMgr::GetSymbolAndExchID(id).code; });
}
