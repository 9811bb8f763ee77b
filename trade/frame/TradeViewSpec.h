#pragma once

#include "trade/frame/TradeCodeMaps.h"
#include "ui/trade/ViewHost.h"

// TradeViewSpec: a parsed text such as "Q:KORVAN:0:1:account:1", which names a view of the trade work-space.
struct TradeViewSpec {
    enum class Form { None, Query, Order, Explicit };

    Form form = Form::None;  // which kind of text this was; None: shows the work-space only
    CString tsid;

    // the market, for Form::Query and Form::Order
    int groupKind = GroupKind::Securities;
    std::optional<int> fallbackKind;
    // the view to show; nullopt: the one that the user chose last
    std::optional<TradeViewKind> viewKind = TradeViewKind::Order;
    int tradeType = NyT_TT::WholeLots;
    CString accountId;

    TradeViewLocation location;  // used by Form::Explicit

    static TradeViewSpec Parse(cstr text);
};
