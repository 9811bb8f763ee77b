// Messages of trade windows to the frame that holds them, and of the trade manager to trade windows.
#pragma once

#include "platform/windows/Messaging.h"

// WM_TRADE_FRAME: wParam is a TradeFrame code, lParam its value. A value "from the heap" must be deleted by the
// receiver, or by the sender if the message cannot be delivered.
constexpr UINT WM_TRADE_FRAME = WM_USER + 311;

namespace TradeFrame {
enum : int {
    HandOverOrder = -2,      // value: COrder*, for the active trade view
    SymbolChanged = -3,      // value: COrder*; within the mini trade window only
    PublishFocus = -4,       // value: CTradeBar*, which now shows another form
    ConnectionChanged = -5,  // the order buttons were enabled or disabled
    FooterChanged = -7,      // value: the TRADE_TYPE that the order bar shows
    HidePane = -8,           // value: the pane's id; 0: the first order bar
    OpenQuickTrade = -9,
    ChangeMode = -10,    // value: TradeModeRequest* from the heap
    FillOrderBar = -11,  // value: COrder* from the heap
    HideMiniTrade = -12,
    SendOrders = -13,      // value: COrderTicket*, which can be used only once
    HandOverOrders = -14,  // value: OrderArray*
    FurtherFuturesLogin = -15,
    GroupSettingsChanged = -17,
    LinkSymbol = -18,     // value: COrder* from the heap
    OpenSettings = -19,   // value: 0 opens the safety settings, any other the trade settings
    FillQuickPane = -22,  // value: COrder* from the heap
    BucketChanged = -23,
    QuotaDetail = -24,  // value: COrder* from the heap
    SwitchToView = -26,
    ShowSymbol = -27,  // value: const COrder* from the order bar; the page changes to its symbol
};
}

struct TradeModeRequest {
    int dealType = 0;
    int mode = 0;
};
