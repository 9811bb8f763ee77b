// Stores the user's own data about a symbol, such as its benchmarks. Each symbol has its own file.
#pragma once

#include "platform/core/Files.h"

struct StockData {
    int value = 0;
    std::vector<CString> texts;
    std::vector<int> numbers;
    bool operator==(const StockData&) const = default;
};

// Sets the folder of the user's data. Before the first call, the program's data folder is used.
void SetStockDataFolder(const Path& userDataFolder);

std::optional<StockData> fnStockDataGet(cstr symbol, cstr name);
bool fnStockDataSet(cstr symbol, cstr name, const StockData& data);  // stores the data in the symbol's file
