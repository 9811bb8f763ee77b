// Looks up the symbols that are related to a given one. To show them as a list, join the IDs into a CListID of
// ListType::Symbols.
#pragma once

#include "platform/core/String.h"

class CStockAttr;

// `relation` is a Relation, such as an option's underlying.
std::vector<CString> GetRelatedSymbolIDs(cstr id, int relation);

// GetBenchmarkIDs: the symbols with which a symbol is compared, the most fitting first.
std::vector<CString> GetBenchmarkIDs(cstr id);
std::optional<CString> GetBenchmarkID(cstr id);

struct GroupName {
    CString id;  // in the form that CListID takes for ListType::Group
    CString name;
};

// The sectors and other groups that a stock belongs to. Empty for other kinds of symbols.
std::vector<GroupName> GetSymbolGroups(const CStockAttr& symbol);
