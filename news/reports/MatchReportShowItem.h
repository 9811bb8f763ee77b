#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

// CMatchReportShowItem: a row of the match reports, for an event of an order or of one leg.
struct CMatchReportShowItem {
    enum class Change { Order, Fill, Cancel, Amend, PriceChange };
    enum class Side { None, BuyFill, SellFill, BuyOrder, SellOrder };
    enum class Limit { None, Up, Down };
    enum Column { Link, Time, OrderNumber, Account, What, Product, BuyOrSell, Price, Quantity, COLUMN_COUNT };

    bool HasKeyOf(const CMatchReportShowItem& other) const;  // true when both rows report the same event
    COLORREF GetTextColor(int style, int column) const;

    // msgId and recordIndex tell which record the row was made from.
    CString msgId;
    int recordIndex = 0;
    int seqNo = 0;
    bool isDerivative = false;
    bool isContinuation = false;  // true: the row shows the second leg of an order for two contracts

    int date = 0;
    int time = 0;  // hhmmss
    Change change = Change::Order;
    Side side = Side::None;
    Limit limit = Limit::None;  // whether the price is at one of the day's limits
    int quantity = 0;
    CString symbolId;  // the symbol's ID; the record's code when the symbol is unknown

    std::array<CString, COLUMN_COUNT> texts;  // what the row shows in each Column; empty for Link
};

enum class Legs { RowEach, InOneRow };

// Makes the rows for a record of type "10" (securities) or "11" (futures and options). Returns none for other types and
// for a damaged record.
std::vector<CMatchReportShowItem> ParseReportRecord(cstr record, int index, cstr msgId, Legs legs);
