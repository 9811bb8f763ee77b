// Data that the user keeps with a symbol, such as its benchmarks: one file a symbol.
#pragma once

#include "platform/core/Files.h"

struct StockData {
    int value = 0;
    std::vector<CString> texts;
    std::vector<int> numbers;
    bool operator==(const StockData&) const = default;
};

// The user's data folder; until it is set, the program's.
void SetStockDataFolder(const Path& userDataFolder);

std::optional<StockData> fnStockDataGet(cstr symbol, cstr name);
bool fnStockDataSet(cstr symbol, cstr name, const StockData& data);  // writes the file
