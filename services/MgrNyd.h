#pragma once

#include "services/MgrObj.h"
#include "services/ServerOrders.h"

#include <set>

struct NyDNotify;
struct WarningDetail;

// Manager of the quote module. Listeners get WM_QUOTE_EVENT with a const NyDNotify* that lives only during the send.
class CMgrNyd : public CMgrObj {
public:
    CMgrNyd()
        : CMgrObj("MgrNyD")
    {
    }

    bool InitPre() override;
    void TermPre() override;
    void TermPos() override;

    // A lost line comes back by itself until Disconnect.
    void ConnectAfterLogin();
    void Disconnect();
    void Reconnect();
    QuoteLine GetState() const { return m_state; }

    // Takes two lists joined with ",", in step.
    void SetPullFrequencies(cstr exchanges, cstr frequencies);

    // Moves the line to the group of that name; without a name, to any other. False: there is none.
    bool SwapServerGroup(cstr name);

    // Tells the listeners, as if the module had posted it.
    void Announce(const NyDNotify& notice) const;

protected:
    bool AttachModule() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnQuoteEvent(int event, LPARAM handle);

    void Connect();
    bool ConnectRealTime();
    void SubscribeExchanges(const CString& exchanges);  // unsubscribes all other exchanges
    void OnLineStatus(int status);
    void OnConnectFailed();
    void OnWarning(const WarningDetail& warning);
    void SetState(QuoteLine state);

    QuoteLine m_state = QuoteLine::NotConnected;
    bool m_wasConnectedOnce = false;  // true: the line has worked since the login
    bool m_usesHttp = false;
    std::set<int> m_pushedExchanges;
    CServerOrders m_orders;
};
