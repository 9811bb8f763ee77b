#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "modules/records/StockKey.h"
#include "platform/core/Files.h"

// LiveLink describes the contents of a CSV file to which a workbook is linked: quotes of several symbols, or the last
// bars of one.
struct LiveLink {
    CString file;  // name of the CSV file, without folder and extension
    std::vector<CString> symbols;
    std::vector<int> fields;  // the quote fields to write; empty for bars
    int frequency = 0;        // for a link to bars: their frequency; 0: the link is to quotes
    int barCount = 0;

    bool IsOfBars() const { return frequency != 0; }
};

CString FormatDateCell(int date);  // returns "2026/12/24", which spreadsheets take for a date

// Loads the user's links, the oldest first. Only the newest are kept.
std::vector<LiveLink> LoadLiveLinks(const Path& userDataFolder);
void SaveLiveLinks(const Path& userDataFolder, const std::vector<LiveLink>& links);

// Returns a table with a heading and a row for each symbol. A symbol that no longer exists is null but keeps its row,
// since workbooks refer to cells by their position.
TextTable QuoteTable(const LiveLink& link, const std::vector<const CStockKey*>& symbols);
TextTable BarTable(const CStockKey& symbol, int frequency, int count);
// Returns the bars of finished days between two dates.
TextTable BarTable(const CStockKey& symbol, int frequency, int firstDate, int lastDate);
// Replaces the values by "--", as at the end of a session. With `keepsFirstColumns` the names of the symbols stay.
TextTable WithoutValues(TextTable table, bool keepsFirstColumns);
