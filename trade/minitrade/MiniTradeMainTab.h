#pragma once

#include "ui/trade/bars/TradeBar.h"

class COrderTicket;
class CStockAttr;

// The order tabs: an order bar that stands upright, with the kinds of trade that the service and its accounts have.
// Its parent gets what the owner of any order bar gets.
class CMiniTradeMainTab : public CTradeBar {
public:
    static constexpr UINT WM_TOGGLE_QUOTES = WM_USER + 380;  // sent to the parent by the button of a form

    enum class Place { OwnWindow, Page };

    bool CreateIn(CWnd& parent, Place place, int firstTrade = TRADE_TYPE::Securities);  // false: no kind is offered
    void SetTradeServiceState(cstr tsid, bool isConnected);

    bool OpenOrder(const COrder& order);          // false: no tab takes such an order
    bool FollowSymbol(const CStockAttr& symbol);  // does nothing if an order was typed
    COrder GetEnteredOrder() const;
    void ShowOddLotHint();  // shows the hint once, with the tab of odd lots
};

// Hands a form's order to the desk of the window's main frame. Answers whether it left.
int SendMiniOrder(COrderTicket& ticket, const CWnd& frameOrChild);
