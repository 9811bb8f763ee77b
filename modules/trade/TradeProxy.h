// Starts and ends the trade proxy, and gives access to its services.
#pragma once

#include "modules/login/LoginTypes.h"
#include "modules/trade/TradeNotice.h"
#include "protocol/broker/BrokerSession.h"

class IBrokerLink;

// ITSObject: a broker's service. It lives from NyTPInit to NyTPFini; any thread may call it.
class ITSObject {
public:
    virtual const ITSConfig& GetConfig() const = 0;

    // Whether the user is logged in to the service, as a ConnState. The client sets it; notices are posted only while
    // it is ConnState::In.
    virtual int GetState() const = 0;
    virtual void SetState(int state) = 0;

    // The accounts of the logged-in users, added by the client. An account is identified by its kind and ID.
    virtual std::vector<NyTP_ACCOUNT_INFO> GetAccounts() const = 0;
    // Adds or replaces the account; its password is not stored here
    virtual void AddAccount(NyTP_ACCOUNT_INFO account) = 0;
    virtual void RemoveAccount(const NyTP_ACCOUNT_INFO& account) = 0;
    virtual void ClearAccounts() = 0;  // removes the certificates, too

    // True while an order is open about which the broker has pushed no report. Only a query tells what becomes of it.
    virtual bool LacksReports() const = 0;

    virtual void AddCertificate(const CAInfo& certificate) = 0;  // replaces one for the same user and account kind
    virtual std::optional<CAInfo> GetCertificate(int accountKind, cstr uid) const = 0;

protected:
    ~ITSObject() = default;
};

// Starts the trade proxy, on the main thread. `window` gets WM_TRADE_NOTICE. After a failure, NyTGetLastError tells the
// reason.
BOOL NyTPInit(HWND window);                                                   // uses the broker of GetServers
BOOL NyTPInit(HWND window, std::vector<std::unique_ptr<IBrokerLink>> links);  // uses the given brokers

// Stops all running requests and waits for their threads. The client's own worker threads must have ended before.
void NyTPFini();

int NyTPGetTSCount();
BOOL NyTPGetTSInfo(int index, NyTP_TSINFO& info);
ITSObject* NyTPGetTSObject(cstr tsid);      // null: unknown service
ICAPlugin* NyTPGetCAObject(cstr pluginId);  // null: no broker has this certificate plug-in
std::string_view NyTLoadBitmap(cstr tsid);  // the picture for the login dialog, as PNG; may be empty

// Returns the posted notice and forgets it. An unknown or used handle gives TradeNotice::Invalid.
TradeNotice NyTGetNotify(LPARAM handle);

// Forgets the orders and positions of a service after its logout.
void NyTClearAllCache(cstr tsid);

// What the service can trade, as SupportTrade bits: those of its configuration, until NyTSetTSServiceType sets others.
// 0 for an unknown service.
int NyTGetTSServiceType(cstr tsid);
void NyTSetTSServiceType(cstr tsid, int bits);
