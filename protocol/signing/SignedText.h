// The text that a customer signs with his orders. Client and broker each build it from their own records, one line for
// each row of the request, and both texts must be identical. Codes are from OrderCodes; quantities are shares or
// contracts.
#pragma once

#include "platform/core/String.h"

struct SignedOrder {
    CString account, cid;
    CString product, product2;
    int side = 0, side2 = 0;
    int tradeType = 0;
    int creditOrOffset = 0;  // for shares an OrderCodes::Credit, for contracts an OrderCodes::Offset
    int priceType = 0;
    double price = 0;
    std::int64_t quantity = 0;
    char condition = 0;

    CString ToLine() const
    {
        return fmt::format("order,{},{},{},{},{},{},{},{},{},{:.4f},{},{};", account, cid, product, side, product2,
                           product2.empty() ? 0 : side2, tradeType, creditOrOffset, priceType, price, quantity,
                           condition);
    }
};

inline CString SignedCancel(cstr account, int oid)
{
    return fmt::format("cancel,{},{};", account, oid);
}

inline CString SignedQuantityChange(cstr account, int oid, std::int64_t quantity)
{
    return fmt::format("quantity,{},{},{};", account, oid, quantity);
}

inline CString SignedPriceChange(cstr account, int oid, double price)
{
    return fmt::format("price,{},{},{:.4f};", account, oid, price);
}
