#pragma once

#include "protocol/feed/History.h"
#include "simulator/catalog/Listing.h"

// How the listed symbols are grouped and related.

struct ListedSymbol {
    SharedAttr attr;
    std::shared_ptr<const Profile> profile;
};

using ListedSymbols = std::vector<ListedSymbol>;

// ID of the group that holds the warrants, or the futures, on a symbol. It is written "category.group".
CString WarrantGroupOf(const CString& id);
CString FuturesGroupOf(const CString& id);

std::vector<CString> FuturesOn(const ListedSymbols& symbols, const CString& id);

std::vector<SymbolGroup> GroupsOf(const ListedSymbols& symbols, int groupClass);
std::vector<CString> RelatedIds(const ListedSymbols& symbols, const BaseAttr& attr, int relation);
std::vector<CString> BenchmarkIds(const BaseAttr& attr, const Profile& profile);

// The rows of the InfoTable with that number.
TextTable InformationRows(int table);

// The usual value of a figure such as a raw material's price, around which its series moves. `code`: its code in the
// information table.
double UsualFigure(cstr code);
