#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "platform/core/Files.h"

// Tables for the user's spreadsheet program. They go as CSV files; there are no live links.

// The menu commands for live links show this.
constexpr UINT IDS_NO_SPREADSHEET_LINKS = 21300;  // 本系統不支援試算表即時連結。

// Writes the rows to a new file, which it answers, and opens it with the desktop's spreadsheet.
Result<Path> DDETA(cstr title, const TextTable& rows);

// The same for the current quotes: one row for each symbol, one column for each field. Both lists are joined with ",".
Result<> ddeQuoteSeltitle(cstr title, cstr symbols, cstr fields);

// Their steps.
TextTable QuoteRows(cstr symbols, cstr fields);
std::string ToCsv(const TextTable& rows);
Result<Path> WriteExport(cstr title, const TextTable& rows);
