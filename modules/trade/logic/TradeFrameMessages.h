// Messages of trade windows to the frame that holds them, and of the trade manager to trade windows.
#pragma once

#include "platform/windows/Messaging.h"

// WM_TRADE_FRAME: wParam is a TradeFrame code, lParam its value. A value "from the heap" must be deleted by the
// receiver, or by the sender if the message cannot be delivered.
constexpr UINT WM_TRADE_FRAME = WM_USER + 311;

namespace TradeFrame {
enum : int {
    HandOverOrder = -2,      // puts the order into the list for sending several orders; value: COrder*
    PublishFocus = -4,       // the order bar has changed to another form; value: the CTradeBar*
    ConnectionChanged = -5,  // the order buttons were enabled or disabled
    FooterChanged = -7,      // the view's footer must fit the form in the order bar; value: its TRADE_TYPE
    HidePane = -8,           // closes the order bar or, for the value IReportBarContent::ID, the order reports
    OpenQuickTrade = -9,
    ChangeMode = -10,      // opens the list of orders or fills that a TradeModeRequest* from the heap names
    FillOrderBar = -11,    // fills the order form, without sending; value: COrder* from the heap
    SendOrders = -13,      // sends the order from the order form; value: COrderTicket*, which can be used only once
    HandOverOrders = -14,  // puts several orders into the list for sending them together; value: OrderArray*
    FurtherFuturesLogin = -15,
    LinkSymbol = -18,     // shows the order's product in the panes of the page; value: COrder* from the heap
    OpenSettings = -19,   // value: 0 opens the safety settings, any other the trade settings
    FillQuickPane = -22,  // fills the order form inside the page; value: COrder* from the heap
    BucketChanged = -23,
    QuotaDetail = -24,  // shows the holding of the order's stock, and its credit; value: COrder* from the heap
    SwitchToView = -26,
    ShowSymbol = -27,  // value: const COrder* from the order bar; the page changes to its symbol
};
}

struct TradeModeRequest {
    int dealType = 0;
    int mode = 0;
};
