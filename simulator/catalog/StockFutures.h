#pragma once

// The stocks that have futures. These are quoted, but the embedded broker does not trade them.

struct StockFutures {
    const char* stockId;
    const char* productCode;
    const char* name;
    int dailyContracts;
};

constexpr StockFutures STOCK_FUTURES[] = {
    {"2330.TW", "CDF", "台積電期", 9000},
    {"2317.TW", "DHF", "鴻海期", 14000},
    {"2603.TW", "CZF", "長榮期", 11000},
};
