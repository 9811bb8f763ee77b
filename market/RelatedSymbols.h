// Looks up the symbols that are related to a given one. To show them as a list, join the IDs into a CListID of
// ListType::Symbols.
#pragma once

#include "platform/core/String.h"

class CStockAttr;

// Returns the symbols that are related to `id` in the given way. `relation` is a Relation, such as
// Relation::Underlying.
std::vector<CString> GetRelatedSymbolIDs(cstr id, int relation);

// GetBenchmarkIDs: the symbols with which a symbol is compared, the most fitting first.
std::vector<CString> GetBenchmarkIDs(cstr id);
std::optional<CString> GetBenchmarkID(cstr id);

struct GroupName {
    CString id;  // the group's ID, in the form that CListID takes for ListType::Group
    CString name;
};

// The sectors and other groups that a stock belongs to. Empty for other kinds of symbols.
std::vector<GroupName> GetSymbolGroups(const CStockAttr& symbol);
