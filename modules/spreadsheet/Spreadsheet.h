#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Files.h"

// Tables for the user's spreadsheet program. They go as CSV files.

// Writes the rows to a new file, opens it in the user's spreadsheet program and returns its path.
Result<Path> DDETA(cstr title, const TextTable& rows);

// Opens a workbook with the quotes of the symbols, one column for each field, which stay up to date. `symbols` and
// `fields` are joined with ",".
Result<> ddeQuoteSeltitle(cstr title, cstr symbols, cstr fields);

// QuoteLinkMaker: a function that creates a workbook whose quotes stay up to date. Before SetQuoteLinkMaker has set
// one, ddeQuoteSeltitle exports only the present quotes.
using QuoteLinkMaker =
    std::function<Result<>(cstr title, const std::vector<CString>& symbols, const std::vector<int>& fields)>;
void SetQuoteLinkMaker(QuoteLinkMaker maker);

// The table that ddeQuoteSeltitle exports: field names in the first row, then a row for each symbol.
TextTable QuoteRows(cstr symbols, cstr fields);
std::string ToCsv(const TextTable& rows);
Result<Path> WriteExport(cstr title, const TextTable& rows);
