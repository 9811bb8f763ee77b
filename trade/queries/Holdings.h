// Stocks that an account holds: the columns and rows of each layout, and the orders that would sell or cover them.
#pragma once

#include "ui/report/ReportHeaders.h"
#include "ui/trade/StockTradeRec.h"

struct NyTP_ACCOUNT_INFO;

enum class HoldingLayout { Regular = 1, OddShares = 2, Emerging = 3, HongKong = 4 };

struct HoldingColumns {
    std::vector<PelmFieldReport> fields;
    std::vector<int> summaryItems;  // item numbers of the columns that the summary shows; empty: all
};

HoldingColumns GetHoldingColumns(HoldingLayout layout);

// Makes the table row for a holding; null if this layout shows nothing of it.
std::unique_ptr<CStockTradeRec> MakeHoldingRow(HoldingLayout layout, const COrder& holding,
                                               const NyTP_ACCOUNT_INFO& account);

// Changes `order` from a holding into the order that closes it, when its cell `item` is clicked. Other cells leave
// `order` as it is.
void PrepareHoldingClose(HoldingLayout layout, int item, const NyTP_ACCOUNT_INFO& account, COrder& order);

// Returns how many shares of a foreign stock are held and not yet offered for sale.
int GetAvailableShares(const COrder& holding);
