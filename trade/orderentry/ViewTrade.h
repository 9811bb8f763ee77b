#pragma once

#include "ui/trade/OrderGate.h"
#include "ui/trade/ViewFooter.h"

class CTradeBar;

// Base of the views in which orders are entered. It has its own order bar if the broker's layout shows none above the
// views.
class CViewTrade : public CViewStrategyBaseFooter {
public:
    CViewTrade();
    ~CViewTrade() override;

    virtual bool ShowOrderInTradeBar(const COrder& order);  // shows the order in the view's own bar, else in its host's

    // These functions complete an order from another window with an account and a trade date; false if there is no
    // account. AcceptIncomingOrder also asks the user about an invalid order, and returns false if he doesn't want it.
    static bool FillOrderAccount(COrder& order, int accountKind);
    static bool PrepareIncomingOrder(COrder& order);
    bool AcceptIncomingOrder(COrder& order);

    int SendBarOrder(COrderTicket ticket);  // the view may have been destroyed when this returns

    void SetOrder(const COrder& order) override { ShowOrderInTradeBar(order); }
    CTradeBar* GetOwnBar() const override { return m_bar.get(); }
    void EnableDeal(cstr tsid, bool isOn) override;

protected:
    CViewTrade(UINT templateId, int trade);  // `trade`: a TRADE_TYPE

    CRect GetRoomBelowBar() const;

    BOOL OnInitDialog() override;
    LRESULT OnTradeFrame(WPARAM code, LPARAM value);
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    CTradeBar* GetTradeBar() const;

    const int m_trade;
    std::unique_ptr<CTradeBar> m_bar;
};

class CViewTradeFutOpt : public CViewTrade {
public:
    CViewTradeFutOpt();
};
