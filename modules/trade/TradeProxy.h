// Life of the trade proxy, and its services.
#pragma once

#include "modules/login/LoginTypes.h"
#include "modules/trade/TradeNotice.h"
#include "protocol/broker/BrokerSession.h"

class IBrokerLink;

// ITSObject: a broker's service. It lives from NyTPInit to NyTPFini; any thread may call it.
class ITSObject {
public:
    virtual const ITSConfig& GetConfig() const = 0;

    // A ConnState, kept for the client. Notices are posted while it is In.
    virtual int GetState() const = 0;
    virtual void SetState(int state) = 0;

    // The client puts the accounts of a login here. An account is named by its kind and id.
    virtual std::vector<NyTP_ACCOUNT_INFO> GetAccounts() const = 0;
    virtual void AddAccount(NyTP_ACCOUNT_INFO account) = 0;  // adds or updates; only the link keeps a password
    virtual void RemoveAccount(const NyTP_ACCOUNT_INFO& account) = 0;
    virtual void ClearAccounts() = 0;  // removes the certificates, too

    virtual void AddCertificate(const CAInfo& certificate) = 0;  // adds or updates
    virtual std::optional<CAInfo> GetCertificate(int accountKind, cstr uid) const = 0;

protected:
    ~ITSObject() = default;
};

// Main thread. The window gets WM_TRADE_NOTICE. After a failure see NyTGetLastError.
BOOL NyTPInit(HWND window);                                                   // with the broker of GetServers
BOOL NyTPInit(HWND window, std::vector<std::unique_ptr<IBrokerLink>> links);  // with any other brokers

// Ends the requests under way and joins their threads. The client's own workers must have stopped.
void NyTPFini();

int NyTPGetTSCount();
BOOL NyTPGetTSInfo(int index, NyTP_TSINFO& info);
ITSObject* NyTPGetTSObject(cstr tsid);      // null: unknown
ICAPlugin* NyTPGetCAObject(cstr pluginId);  // null: no broker has brought it
std::string_view NyTLoadBitmap(cstr tsid);  // the banner of its login, as PNG; empty without one

// Takes the record of a posted notice; an unknown or used handle gives TradeNotice::Invalid.
TradeNotice NyTGetNotify(LPARAM handle);

// Forgets the orders of a service that is logged out.
void NyTClearAllCache(cstr tsid);

// SupportTrade bits, at first those of the service's configuration; 0 for an unknown service.
int NyTGetTSServiceType(cstr tsid);
void NyTSetTSServiceType(cstr tsid, int bits);
