// Managers of the trade side.
#pragma once

#include "services/MgrObj.h"

// The brokers' trade services. Listeners get WM_TRADE_NOTICE with a const TradeNotice*.
class CMgrNyT2 : public CMgrObj {
public:
    CMgrNyT2()
        : CMgrObj("MgrNyT2")
    {
    }

    bool InitPre() override;
    void TermPre() override;
    void TermPos() override;

    // A ConnState; Out for a service that does not exist.
    int TradeConnState(int service) const;

protected:
    bool AttachModule() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnTradeNotice(int kind, LPARAM handle);
};

// The order router of a sales user. Listeners get WM_ROUTER_EVENT as it came.
class CMgrTOR : public CMgrObj {
public:
    CMgrTOR()
        : CMgrObj("MgrTOR")
    {
    }

    void TermPre() override;

    void Connect();
    void Disconnect();

protected:
    bool AttachModule() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnRouterEvent(WPARAM wParam, LPARAM lParam);
};
