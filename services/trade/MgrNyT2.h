#pragma once

#include "modules/trade/RequestTracker.h"
#include "modules/trade/TradeProxy.h"
#include "services/MgrObj.h"

class CTradeSvcVelc2;

// The manager of the brokers' trade services, which are numbered from 0. Main thread only. Listeners get
// WM_TRADE_NOTICE with a const TradeNotice*, and WM_TRADE_ACCOUNTS. The start and end of each session is announced to
// all windows by WM_LOGIN_EVENT of the kind VelsNotify::TradeStatus.
class CMgrNyT2 : public CMgrObj {
public:
    CMgrNyT2();
    ~CMgrNyT2() override;

    bool InitPre() override;
    void TermPre() override;
    void TermPos() override;

    // Loads the trade services when the program starts. False if there are none; NyTGetLastError may then say why. It
    // can be called again.
    bool LoadServices();

    // If `service` does not exist, these functions return null, -1 or an empty text.
    int GetTradeServiceCount() const { return static_cast<int>(m_services.size()); }
    CTradeSvcVelc2* GetTradeService(int service) const;
    CTradeSvcVelc2* FindTradeService(cstr tsid) const { return GetTradeService(FindTradeServiceIndex(tsid)); }
    int FindTradeServiceIndex(cstr tsid) const;
    CString GetTradeServiceId(int service) const;
    ITSObject* GetTSObject(int service) const;
    CString GetServiceUID(int service) const;  // the ID with which the user logged in to the service

    // Returns whether the user is logged in to the trade service, as a ConnState.
    int TradeConnState(int service) const;
    void SetTradeConnState(int service, int state);

    // Fetches the holdings of all accounts of one kind again. An empty `tsid` stands for all services.
    bool RequestAccountRefresh(cstr tsid, int accountKind);

    // The requests below handle messages while they wait, so that a window can call AbortRequest. After a failure
    // GetLastErrorText says why.
    void AbortRequest() { m_tracker.Abort(); }
    void CallAfterRequest(std::function<void()> call) { m_tracker.CallAfterWait(std::move(call)); }
    cstr GetLastErrorText() const { return m_lastError; }
    int GetLastLoginCode() const { return m_lastLoginCode; }  // a VelsResult

    // HandleConn sends the login to the broker. `take` gets the accounts as soon as they arrive, or null after a
    // failure; HandleConn itself may return much later.
    using TakeLogin = std::function<void(const std::optional<ITSResultLogin>&)>;
    void HandleConn(int service, NyTP_LOGIN_INFO login, const TakeLogin& take);
    // Starts the order reports, when the user is also logged in to the quote service. Makes `activeUid` the active ID
    // if it is logged in, else the main ID.
    void StartSession(int service, cstr activeUid);
    void LogoutService(int service);  // logs out, even if the login has only reached HandleConn

    // Logs in with another account of the same person, and adds the accounts that this brings to the running session.
    bool ReloginService(int service, NyTP_LOGIN_INFO login);

    // Join: what happens when a further login ID logs in. Each ID has its own password.
    enum class Join {
        OnlyCheck,  // only checks the password, and logs the ID out again
        Aside,      // logs the ID in, but shows its accounts only after it was made the active ID
        Together,   // logs the ID in, and shows its accounts together with those of the main ID
    };
    bool HandleConnUID(cstr tsid, cstr uid, cstr password, Join join);
    bool HandleDisconnUID(cstr tsid, cstr uid);
    bool SwitchActiveUID(cstr tsid, cstr uid);

    bool IsPasswordOf(int service, cstr uid, cstr password) const;
    bool ChangePwd(int service, cstr uid, cstr newPassword);

    // Sends the broker a signature, to prove that the certificate works.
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
