#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Files.h"

// Tables for the user's spreadsheet program. They go as CSV files.

// Writes the rows to a new file, which it answers, and opens it with the desktop's spreadsheet.
Result<Path> DDETA(cstr title, const TextTable& rows);

// The quotes of the symbols, one column for each field, in a workbook that follows them. Both lists are joined with
// ",".
Result<> ddeQuoteSeltitle(cstr title, cstr symbols, cstr fields);

// Makes workbooks whose quotes are kept fresh. Without a maker, quotes are exported as they are now.
using QuoteLinkMaker =
    std::function<Result<>(cstr title, const std::vector<CString>& symbols, const std::vector<int>& fields)>;
void SetQuoteLinkMaker(QuoteLinkMaker maker);

// Steps of the export
TextTable QuoteRows(cstr symbols, cstr fields);
std::string ToCsv(const TextTable& rows);
Result<Path> WriteExport(cstr title, const TextTable& rows);
