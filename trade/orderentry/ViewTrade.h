#pragma once

#include "ui/trade/OrderGate.h"
#include "ui/trade/ViewFooter.h"

class CTradeBar;

// Base of the views in which orders are entered. Where the broker's layout has no order bar above the views, it has
// one of its own.
class CViewTrade : public CViewStrategyBaseFooter {
public:
    CViewTrade();
    ~CViewTrade() override;

    virtual bool ShowOrderInTradeBar(const COrder& order);  // shows the order in the view's own bar, else in its host's

    // For an order that another window hands over: these give it an account and a trade date. False: there is no
    // account. AcceptIncomingOrder also asks about a faulty order, and answers false if the user does not want it.
    static bool FillOrderAccount(COrder& order, int accountKind);
    static bool PrepareIncomingOrder(COrder& order);
    bool AcceptIncomingOrder(COrder& order);

    int SendBarOrder(COrderTicket ticket);  // the view may be gone afterwards

    void SetOrder(const COrder& order) override { ShowOrderInTradeBar(order); }
    void EnableDeal(cstr tsid, bool isOn) override;

protected:
    CViewTrade(UINT templateId, int trade);  // a TRADE_TYPE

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
