// Symbols that belong to another. For a list of them, join the IDs into a CListID of ListType::Symbols.
#pragma once

#include "platform/core/String.h"

class CStockAttr;

// `relation` is a Relation, such as an option's underlying.
std::vector<CString> GetRelatedSymbolIDs(cstr id, int relation);

// What a symbol is compared with, the most fitting first.
std::vector<CString> GetBenchmarkIDs(cstr id);
std::optional<CString> GetBenchmarkID(cstr id);

struct GroupName {
    CString id;  // as a CListID of ListType::Group has it
    CString name;
};

// The sectors and other classes that a stock is listed in; none for other symbols.
std::vector<GroupName> GetSymbolGroups(const CStockAttr& symbol);
