#pragma once

#include "protocol/feed/History.h"
#include "simulator/catalog/Listing.h"

// How the listed symbols are grouped and related.

struct ListedSymbol {
    SharedAttr attr;
    std::shared_ptr<const Profile> profile;
};

using ListedSymbols = std::vector<ListedSymbol>;

std::vector<SymbolGroup> GroupsOf(const ListedSymbols& symbols, int groupClass);
std::vector<CString> RelatedIds(const ListedSymbols& symbols, const BaseAttr& attr, int relation);
std::vector<CString> BenchmarkIds(const BaseAttr& attr, const Profile& profile);

// By InfoTable.
TextTable InformationRows(int table);
