#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Files.h"

// Tables for the user's spreadsheet program. They go as CSV files.

// Writes the rows to a new file, which it answers, and opens it with the desktop's spreadsheet.
Result<Path> DDETA(cstr title, const TextTable& rows);

// The quotes of the symbols, one column for each field, in a workbook that follows them. Both lists are joined with
// ",".
Result<> ddeQuoteSeltitle(cstr title, cstr symbols, cstr fields);

// Whoever keeps such workbooks fresh; without him the quotes go as they are now.
using QuoteLinkMaker =
    std::function<Result<>(cstr title, const std::vector<CString>& symbols, const std::vector<int>& fields)>;
void SetQuoteLinkMaker(QuoteLinkMaker maker);

// Their steps.
TextTable QuoteRows(cstr symbols, cstr fields);
std::string ToCsv(const TextTable& rows);
Result<Path> WriteExport(cstr title, const TextTable& rows);
