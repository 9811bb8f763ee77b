#pragma once

#include "services/LoginSequence.h"
#include "services/MgrAlert.h"
#include "services/MgrMsg.h"
#include "services/MgrNyd.h"
#include "services/MgrNydQuote.h"
#include "services/MgrTOR.h"
#include "services/MgrVels.h"
#include "services/UserProfile.h"
#include "services/trade/MgrNyT2.h"

// Owns the service managers and the user's profile. Only one object of this class may exist.
class CVelcMgr {
public:
    CVelcMgr();
    CVelcMgr(const CVelcMgr&) = delete;
    ~CVelcMgr();

    // Init and InitPos start the managers in their order, and stop at the first one that fails.
    Result<> Init();
    Result<> InitPos(CWnd& parent, ISessionHost& host);
    // Ends the managers in the reverse order.
    void Term();

    ISessionHost& GetHost() const { return *m_host; }

    CUserProfile profile;
    CLoginSequence session;
    CMgrVels login;
    CMgrNyd quotes;
    CMgrNydQuote quoteApi;
    CMgrNyT2 trade;
    CMgrAlert alerts;
    CMgrMsg tradeMessages;
    CMgrTOR router;

private:
    std::vector<CMgrObj*> m_order;  // the managers in the order of their start; empty before Init and after Term
    ISessionHost* m_host = nullptr;
};

// The references that these functions return are valid while the CVelcMgr exists.
CVelcMgr& GetVelcMgr();
CUserProfile& GetUserProfile();
CMgrVels& GetMgrVels();
CMgrNyd& GetMgrNyd();
CMgrAlert& GetMgrAlert();
CMgrMsg& GetMgrMsg();
CMgrTOR& GetMgrTOR();
