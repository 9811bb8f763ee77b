#pragma once

#include "platform/core/String.h"
#include "platform/windows/Messaging.h"
#include "protocol/broker/TradeCodes.h"

// Posted to the window of NyTPInit: wParam is a TradeNotice::Kind, lParam a handle for NyTGetNotify. Then sent to every
// registered window, with a const TradeNotice* as lParam.
constexpr UINT WM_TRADE_NOTICE = WM_USER + 150;

// Refers to an order. `tradeType` is an NyT_TT; products are trade codes.
struct OrderRef {
    int tradeType = NyT_TT::WholeLots;
    CString key;  // NyTPGet_QueryOrderMatch finds the order by it
    CString oid;
    int tradeDate = 0;
};

struct SingleOrderNotice : OrderRef {
    CString product, product2, orderNo;
    bool hasNewFill = false;
};

// Tells that an account's orders, fills or connection have changed. The notice has no amounts: read them with the
// NyTPGet_ functions, which already return the new state.
struct TradeNotice {
    enum Kind : int { Invalid = -1, Link = 0, Report = 1, QueryAll = 2, OtherAccount = 3, Several = 4, One = 5 };
    static constexpr int linkIsUp = 100;

    Kind kind = Invalid;
    CString tsid, accountId;
    int accountKind = 0;
    int code = 0, flag = 0;                 // set for the kinds Link and Report only
    int orders = 0, fills = 0, ignore = 0;  // for QueryAll: not 0 if the orders, or the fills, must be read again
    std::vector<OrderRef> list;             // the orders that have changed, for the kind Several
    SingleOrderNotice one;
};
