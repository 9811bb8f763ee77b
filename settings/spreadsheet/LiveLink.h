#pragma once

#include "modules/quotes/QuoteTypes.h"
#include "modules/records/StockKey.h"
#include "platform/core/Files.h"

// LiveLink: the source of a CSV file: quotes of several symbols, or the last bars of one.
struct LiveLink {
    CString file;  // without folder and ending
    std::vector<CString> symbols;
    std::vector<int> fields;  // fields of quotes
    int frequency = 0;        // frequency of bars; 0: the link has quotes
    int barCount = 0;

    bool IsOfBars() const { return frequency != 0; }
};

CString FormatDateCell(int date);  // "2026/12/24": spreadsheets take it for a date

// The newest links of a user, oldest first.
std::vector<LiveLink> LoadLiveLinks(const Path& userDataFolder);
void SaveLiveLinks(const Path& userDataFolder, const std::vector<LiveLink>& links);

// A heading, and the values of each symbol or bar. `symbols` are the link's; null for one that is listed no more: its
// row stays, since the cells of a workbook go by their places.
TextTable QuoteTable(const LiveLink& link, const std::vector<const CStockKey*>& symbols);
TextTable BarTable(const CStockKey& symbol, int frequency, int count);
TextTable BarTable(const CStockKey& symbol, int frequency, int firstDate, int lastDate);  // bars of finished days
// The table with "--" for every value.
TextTable WithoutValues(TextTable table, bool keepsFirstColumns);
