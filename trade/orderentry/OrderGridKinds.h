// Differences between the multi-order views.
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
    UnitKind,  // emerging stocks: lots or odd shares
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

// The broker's two sets of views differ in some rules, too.
enum class ViewEdition { First, Second };

struct OrderGridKind {
    const char* className;  // name in the broker's layout
    UINT templateId;
    int trade;  // a TRADE_TYPE
    int bucketType;
    ViewEdition edition;
    std::span<const OrderColumn> columns;

    int FindItem(OrderField field) const;  // -1: the view has no such column
};

constexpr std::size_t orderGridKindCount = 8;
std::span<const OrderGridKind, orderGridKindCount> GetOrderGridKinds();
