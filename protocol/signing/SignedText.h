// The text that a customer signs when he orders. Client and broker each write it from their own records, a line for
// each row of the request, and the two must agree to the letter. Codes are those of OrderCodes; quantities shares or
// contracts.
#pragma once

#include "platform/core/String.h"

struct SignedOrder {
    CString account, cid;
    CString product, product2;
    int side = 0, side2 = 0;
    int tradeType = 0;
    int creditOrOffset = 0;  // of shares, or of contracts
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
