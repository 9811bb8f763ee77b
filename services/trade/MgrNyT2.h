#pragma once

#include "modules/trade/RequestTracker.h"
#include "modules/trade/TradeProxy.h"
#include "services/MgrObj.h"

class CTradeSvcVelc2;

// The manager of the brokers' trade services, which are numbered from 0. Main thread only.
// Listeners get WM_TRADE_NOTICE with a const TradeNotice*, and WM_TRADE_ACCOUNTS. Who must know of each session hears
// of it by WM_LOGIN_EVENT of kind VelsNotify::TradeStatus, from either stock manager.
class CMgrNyT2 : public CMgrObj {
public:
    CMgrNyT2();
    ~CMgrNyT2() override;

    bool InitPre() override;
    void TermPre() override;
    void TermPos() override;

    // Has run at the start. False: there is none, and NyTGetLastError may say why; it can be tried again.
    bool LoadServices();

    // Services. One that does not exist gives null, -1 or an empty text.
    int GetTradeServiceCount() const { return static_cast<int>(m_services.size()); }
    CTradeSvcVelc2* GetTradeService(int service) const;
    CTradeSvcVelc2* FindTradeService(cstr tsid) const { return GetTradeService(FindTradeServiceIndex(tsid)); }
    int FindTradeServiceIndex(cstr tsid) const;
    CString GetTradeServiceId(int service) const;
    ITSObject* GetTSObject(int service) const;
    CString GetServiceUID(int service) const;  // the ID that it was logged in with

    // A ConnState.
    int TradeConnState(int service) const;
    void SetTradeConnState(int service, int state);

    // Has the holdings of accounts of that kind fetched again. An empty id means every service.
    bool RequestAccountRefresh(cstr tsid, int accountKind);

    // The requests below serve messages while they wait, so a window may call AbortRequest meanwhile. After a failure
    // there is a text for the user.
    void AbortRequest() { m_tracker.Abort(); }
    void CallAfterRequest(std::function<void()> call) { m_tracker.CallAfterWait(std::move(call)); }
    cstr GetLastErrorText() const { return m_lastError; }
    int GetLastLoginCode() const { return m_lastLoginCode; }  // a VelsResult

    // HandleConn and StartSession are the two steps of a login, with that to the quote service between them. The first
    // takes the accounts; after the second, reports are pushed and the trade windows are live. `take` gets the answer
    // as soon as it comes, null after a failure: a dialog that was opened meanwhile holds up only the return.
    using TakeLogin = std::function<void(const std::optional<ITSResultLogin>&)>;
    void HandleConn(int service, NyTP_LOGIN_INFO login, const TakeLogin& take);
    // `activeUid` becomes the active ID if it is logged in, else the main ID
    void StartSession(int service, cstr activeUid);
    void LogoutService(int service);  // works also after a login that got no further than its first step

    // Adds what another account of the same person brings to a session that stands.
    bool ReloginService(int service, NyTP_LOGIN_INFO login);

    // How a further login ID joins the session, each with its own password.
    enum class Join {
        OnlyCheck,  // only checks the password; the ID does not stay logged in
        Aside,      // the ID's accounts are traded on once it is the active ID
        Together,   // the ID's accounts stand beside those of the main ID
    };
    bool HandleConnUID(cstr tsid, cstr uid, cstr password, Join join);
    bool HandleDisconnUID(cstr tsid, cstr uid);
    bool SwitchActiveUID(cstr tsid, cstr uid);

    bool IsPasswordOf(int service, cstr uid, cstr password) const;
    bool ChangePwd(int service, cstr uid, cstr newPassword);

    // Proves to the broker that the certificate signs.
    bool SignCheck(int service, const CAInfo& certificate);

protected:
    bool AttachModule() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnTradeNotice(int kind, LPARAM handle);

    void Await(const TSRequestPtr& request, const char* operation, UINT failureTextId,
               const std::function<void(const TSResultPtr&)>& take);
    TSResultPtr ReadAnswer(const TSRequestPtr& request, std::optional<int> status, const char* operation,
                           UINT failureTextId);
    void RequestLogin(int service, NyTP_LOGIN_INFO login, const TakeLogin& take);
    std::optional<ITSResultLogin> ReadLogin(int service, const NyTP_LOGIN_INFO& login, const TSResultPtr& result);
    void TakeUser(int service, const ITSResultLogin& login, cstr password, Join join);
    void SendLogoutRequest(int service, cstr uid);
    void UseAccountsOf(int service, cstr uid);
    void ShowAccounts(int service);
    void HideAccounts(int service);
    void ConnectReports(int service);
    void TellOfAccounts(int service);

    std::vector<std::unique_ptr<CTradeSvcVelc2>> m_services;
    CRequestTracker m_tracker;
    CString m_lastError;
    int m_lastLoginCode = VelsResult::Accepted;
};

CMgrNyT2& GetMgrNyT2();
