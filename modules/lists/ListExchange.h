// Symbol lists to and from files. After an import, call SaveSymbolList so that the panes hear of it.
#pragma once

#include "modules/lists/SymbolListMgr.h"

// The user's lists of these IDs, as a .velsl file.
Result<> ExportSymbolLists(const CVELSymbolListMgr& lists, const std::vector<CString>& ids, const Path& file);

// Adds the lists of a .velsl file and answers their number. None of the user's lists is overwritten: one whose
// ID is taken by a different list gets a new ID, and one that the user already has is left out. A file that holds
// anything else, or no list at all, or more lists than a user can have use for, is refused as a whole.
Result<int> ImportSymbolLists(CVELSymbolListMgr& lists, const Path& file);

struct ImportedSymbols {
    std::vector<CString> symbols;
    std::vector<CString> unknown;  // the words that the user is to be told of
};

// Reads a text or CSV file: codes or IDs, parted by line ends, commas, semicolons or tabs. In a table, as brokers
// export holdings, only one column has them: shares and costs beside it may look like codes.
// Words that are not plain ASCII, such as the names beside the codes, are passed over. What holds more different words
// than there are symbols is refused before any is looked up.
Result<ImportedSymbols> ReadSymbolText(const CSymbolTableMgr& table, const Path& file);
