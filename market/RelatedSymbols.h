// Symbols that belong to another. For a list of them, join the IDs into a CListID of ListType::Symbols.
#pragma once

#include "platform/core/String.h"

class CStockAttr;

// `relation` is a Relation, such as an option's underlying.
std::vector<CString> GetRelatedSymbolIDs(cstr id, int relation);

// GetBenchmarkIDs: the symbols with which a symbol is compared, the most fitting first.
std::vector<CString> GetBenchmarkIDs(cstr id);
std::optional<CString> GetBenchmarkID(cstr id);

struct GroupName {
    CString id;  // as CListID has it for ListType::Group
    CString name;
};

// The sectors and other classes that a stock is listed in; none for other symbols.
std::vector<GroupName> GetSymbolGroups(const CStockAttr& symbol);
