// Exports symbol lists to files and imports them. Call SaveSymbolList after an import, so that the panes show the new
// lists.
#pragma once

#include "modules/lists/SymbolListMgr.h"

// Writes the lists with these IDs to a .velsl file.
Result<> ExportSymbolLists(const CVELSymbolListMgr& lists, const std::vector<CString>& ids, const Path& file);

// Adds the lists of a .velsl file and returns how many were added. Never overwrites a list: if its ID belongs to a
// different list already, it gets a new ID; if the user has an equal list, it is left out. A file with other contents,
// no lists or too many lists is refused as a whole.
Result<int> ImportSymbolLists(CVELSymbolListMgr& lists, const Path& file);

struct ImportedSymbols {
    std::vector<CString> symbols;
    std::vector<CString> unknown;  // words that are no symbol codes, to be shown to the user
};

// Reads symbol codes or IDs from a text or CSV file, separated by line ends, commas, semicolons or tabs; in a line
// without any of these also by blanks. In a table, such as a broker's export of holdings, only one column is read:
// numbers of shares and costs can look like codes. Words that are not plain ASCII, such as company names, are ignored.
// A file with more different words than there are symbols is refused.
Result<ImportedSymbols> ReadSymbolText(const CSymbolTableMgr& table, const Path& file);
