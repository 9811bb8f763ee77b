#pragma once

#include "platform/core/String.h"
#include "platform/windows/Messaging.h"
#include "protocol/broker/TradeCodes.h"

// Posted to the window of NyTPInit: wParam is a TradeNotice kind, lParam a handle for NyTGetNotify.
// Sent on from there to every registered window with lParam = const TradeNotice*.
constexpr UINT WM_TRADE_NOTICE = WM_USER + 150;

// Trade types here are NyT_TT, products trade codes.
struct OrderRef {
    int tradeType = NyT_TT::WholeLots;
    CString oid;
    int tradeDate = 0;
};

struct SingleOrderNotice : OrderRef {
    CString product, product2, orderNo;
    bool hasNewFill = false;
};

// Says "look again". It carries no amounts, and the NyTPGet_ functions have the new state before it is posted.
struct TradeNotice {
    enum Kind : int { Invalid = -1, Link = 0, Report = 1, QueryAll = 2, OtherAccount = 3, Several = 4, One = 5 };
    static constexpr int linkIsUp = 100;

    Kind kind = Invalid;
    CString tsid, accountId;
    int accountKind = 0;
    int code = 0, flag = 0;                 // for the kinds Link and Report
    int orders = 0, fills = 0, ignore = 0;  // QueryAll: what has changed
    std::vector<OrderRef> list;             // for the kind Several
    SingleOrderNotice one;
};
