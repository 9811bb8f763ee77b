// Messages of trade windows to the frame that holds them, and of the trade manager to trade windows.
#pragma once

#include "platform/windows/Messaging.h"

// wParam is a TradeFrame code. A receiver that gets a heap record frees it; so does a sender that cannot deliver.
constexpr UINT WM_TRADE_FRAME = WM_USER + 311;

namespace TradeFrame {
enum : int {
    HandOverOrder = -2,      // COrder*, to the active trade view
    SymbolChanged = -3,      // COrder*; inside the mini trade window
    PublishFocus = -4,       // of the order bar
    ConnectionChanged = -5,  // of the active service
    FooterChanged = -7,      // the kind of trade that the order bar shows
    HidePane = -8,           // value: the pane's id; 0: the first order bar
    OpenQuickTrade = -9,
    ChangeMode = -10,    // heap TradeModeRequest
    FillOrderBar = -11,  // heap COrder
    HideMiniTrade = -12,
    SendOrders = -13,      // COrderTicket*, which it uses up
    HandOverOrders = -14,  // OrderArray*
    FurtherFuturesLogin = -15,
    GroupSettingsChanged = -17,
    LinkSymbol = -18,     // heap COrder
    OpenSettings = -19,   // not 0: trade settings; 0: safety settings
    FillQuickPane = -22,  // heap COrder
    BucketChanged = -23,
    QuotaDetail = -24,  // heap COrder
    SwitchToView = -26,
    ShowSymbol = -27,  // const COrder*, whose symbol was entered in the order bar: the page follows
};
}

struct TradeModeRequest {
    int dealType = 0;
    int mode = 0;
};
