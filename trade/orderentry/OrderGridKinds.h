// The differences between the multi-order views of the markets.
#pragma once

#include "platform/core/Types.h"

#include <span>

// OrderField: the term of the row's order that a column shows.
enum class OrderField {
    Tick,
    Delete,
    Send,
    DeleteAndSend,
    Account,
    TradeType,
    TradeTypeText,
    UnitKind,  // for emerging stocks: whether the order is for lots or for odd shares
    OrderType,
    OrderTypeText,
    SellFirst,
    Side,
    Market,
    Product,
    ChangeProduct,
    Last,
    Volume,
    Price,
    Offset,
    Condition,
    Currency,
    Settlement,
    LongLived,
    MarketMaker,
};

struct OrderColumn {
    OrderField field;
    UINT captionId;
};

// Brokers use one of two sets of trade views, which differ in some rules.
enum class ViewEdition { First, Second };

struct OrderGridKind {
    const char* className;  // name in the broker's layout
    UINT templateId;
    int trade;  // a TRADE_TYPE
    int bucketType;
    ViewEdition edition;
    std::span<const OrderColumn> columns;

    int FindItem(OrderField field) const;  // index of the column for `field`; -1: the view has none
};

constexpr std::size_t orderGridKindCount = 8;
std::span<const OrderGridKind, orderGridKindCount> GetOrderGridKinds();
