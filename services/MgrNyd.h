#pragma once

#include "services/HoldBack.h"
#include "services/MgrObj.h"
#include "services/Retry.h"
#include "services/ServerOrders.h"

#include <set>

struct NyDNotify;
struct WarningDetail;

// Manager of the quote module. Listeners get WM_QUOTE_EVENT with a const NyDNotify* that is valid only during the call.
class CMgrNyd : public CMgrObj {
public:
    CMgrNyd()
        : CMgrObj("MgrNyD")
    {
    }

    bool InitPre() override;
    void TermPre() override;
    void TermPos() override;

    // Connects to the quote servers. If they refuse the connection, give it up or lose it, it is made again until
    // Disconnect.
    void ConnectAfterLogin();
    void Disconnect();
    void Reconnect();
    QuoteLine GetState() const { return m_state; }

    // Sets how often the quotes of each exchange are fetched. Both lists are separated by ","; the first frequency is
    // for the first exchange, and so on.
    void SetPullFrequencies(cstr exchanges, cstr frequencies);

    void UpdateHongKong() { m_holdBack.FlushPendingUpdates(); }

    // Connects to another group of servers: the one called `name` or, without a name, any other. False if there is
    // none.
    bool SwapServerGroup(cstr name);

    // Sends the listeners a notice, as if it came from the quote module.
    void Announce(const NyDNotify& notice) const;

protected:
    bool AttachModule() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnQuoteEvent(int event, LPARAM handle);

    UINT Connect();  // returns the text of a failure; 0: the servers are being asked
    bool ConnectRealTime();
    void SubscribeExchanges(const CString& exchanges);  // unsubscribes all other exchanges
    void OnLineStatus(int status);
    void OnConnectFailed();
    void OnWarning(const WarningDetail& warning);
    void SetState(QuoteLine state);

    QuoteLine m_state = QuoteLine::NotConnected;
    bool m_wasConnectedOnce = false;  // true if the connection has worked since the login
    bool m_usesHttp = false;
    std::set<int> m_pushedExchanges;
    CHoldBack m_holdBack;
    CServerOrders m_orders;
    CRetry m_retry{[this] { Reconnect(); }};
};
