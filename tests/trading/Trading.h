#pragma once

#include "tests/support/Testing.h"
#include "tests/trading/TradingClient.h"

#include <json/json.h>

constexpr const char* tsmc = "2330.TW";
constexpr const char* nearFuture = "FITXN*1.TF";
constexpr int codeTag = 1, quantityTag = 22, formerQuantityTag = 23;

// Trading: a client without windows, in a fresh data folder.
struct Trading : CFreshDataFolder, CTradingClient {
    explicit Trading(cstr user = "demo", cstr settings = {})
        : CTradingClient(GetPath(), user, settings)
    {
    }

    // Reads the books of the embedded broker directly, not through the client's modules.
    Json::Value Books(const char* account = stocks)
    {
        Json::Value all;
        Json::Reader().parse(Do("orders"), all);
        return all[account];
    }

    static COrder FarBelow(int shares = 1000)
    {
        return NewOrder(tsmc, NyT_BS::Buy, PriceOf(tsmc, NyT_PT::LimitDown), shares);
    }
    static COrder AboveTheAsk(int shares = 1000)
    {
        return NewOrder(tsmc, NyT_BS::Buy, PriceOf(tsmc, NyT_PT::LimitUp), shares);
    }

    CString ReportCodes()
    {
        CString codes;
        for (Fields& report : TakeReports())
            codes += report[codeTag] + " ";
        return codes.TrimRight();
    }
};
