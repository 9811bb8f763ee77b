#pragma once

#include "trade/frame/TradeCodeMaps.h"
#include "ui/trade/ViewHost.h"

// TradeViewSpec: a parsed text such as "Q:KORVAN:0:1:account:1", which names a view of the trade work-space.
struct TradeViewSpec {
    enum class Form { None, Query, Order, Explicit };

    Form form = Form::None;  // what the text asks for; None: the work-space, but no certain view
    CString tsid;

    // the market, for Form::Query and Form::Order
    int groupKind = GroupKind::Securities;
    std::optional<int> fallbackKind;
    // the view to show; nullopt: the one that the user chose last
    std::optional<TradeViewKind> viewKind = TradeViewKind::Order;
    int tradeType = NyT_TT::WholeLots;
    CString accountId;

    TradeViewLocation location;  // the view that a text of Form::Explicit names

    static TradeViewSpec Parse(cstr text);
};
