#pragma once

#include "ui/trade/bars/TradeBar.h"

class COrderTicket;
class CStockAttr;

// The order tabs: an order bar in upright format, with the kinds of trade that the service and the user's accounts
// allow. It sends its parent the same messages as any other order bar.
class CMiniTradeMainTab : public CTradeBar {
public:
    // Sent to the parent when the user clicks a form's button for the quotes.
    static constexpr UINT WM_TOGGLE_QUOTES = WM_USER + 380;

    enum class Place { OwnWindow, Page };

    // False: the user can trade nothing here.
    bool CreateIn(CWnd& parent, Place place, int firstTrade = TRADE_TYPE::Securities);
    void SetTradeServiceState(cstr tsid, bool isConnected);

    // shows the order in the tab for its kind; false: there is no such tab
    bool OpenOrder(const COrder& order);
    bool FollowSymbol(const CStockAttr& symbol);  // does nothing if the form contains an order that the user typed
    COrder GetEnteredOrder() const;
    void ShowOddLotHint();  // shows a hint about odd lots, once, when their tab is shown
};

// Sends the order through the main frame that contains `frameOrChild`. Returns 0 if nothing was sent.
int SendMiniOrder(COrderTicket& ticket, const CWnd& frameOrChild);
