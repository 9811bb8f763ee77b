#pragma once

#include "ui/trade/bars/TradeBar.h"

class COrderTicket;
class CStockAttr;

// The order tabs: an order bar that stands upright, with the kinds of trade that the service and its accounts have.
// Its parent gets what the owner of any order bar gets.
class CMiniTradeMainTab : public CTradeBar {
public:
    static constexpr UINT WM_TOGGLE_QUOTES = WM_USER + 380;  // to the parent, from the button of a form

    enum class Place { OwnWindow, Page };

    bool CreateIn(CWnd& parent, Place place, int firstTrade = TRADE_TYPE::Securities);  // false: no kind is offered
    void SetTradeServiceState(cstr tsid, bool isConnected);

    bool OpenOrder(const COrder& order);          // false: there is no tab for it
    bool FollowSymbol(const CStockAttr& symbol);  // unless an order was typed
    COrder GetEnteredOrder() const;
    void ShowOddLotHint();  // once, when the tab of odd lots is shown
};

// Hands a form's order to the desk of the window's main frame. Answers whether it left.
int SendMiniOrder(COrderTicket& ticket, const CWnd& frameOrChild);
