// The logins and accounts of each trade service. Main thread only. Keep no pointer to a user or an account: a login, a
// logout or a change of user frees them.
#pragma once

#include "platform/core/Files.h"
#include "protocol/broker/LoginRecords.h"

#include <deque>

// CUserAcc: a login ID of a service.
struct CUserAcc {
    // An account of the same kind and id is replaced. Passwords are not kept here.
    void AddAccInfo(AccInfo account);
    void AddCAInfo(const CAInfo& certificate);
    const AccInfo* FindAccInfo(cstr accountId) const;
    cstr GetDispUID() const { return displayUid.empty() ? uid : displayUid; }

    CString uid, displayUid;
    std::vector<AccInfo> accounts;
    std::vector<CAInfo> certificates;
    bool isLoggedIn = false;
    CString authKey;  // secret
};

// CTradeSvcAccount: a trade service with its login IDs.
class CTradeSvcAccount {
public:
    explicit CTradeSvcAccount(CString tsid)
        : m_tsid(std::move(tsid))
    {
    }

    cstr GetTSID() const { return m_tsid; }
    cstr GetServiceName() const { return m_name; }
    void SetServiceName(cstr name) { m_name = name.empty() ? m_name : name; }

    // The ID that logged in first, and the one whose accounts the trade windows show.
    cstr GetMainUID() const { return m_mainUid; }
    void SetMainUID(cstr uid) { m_mainUid = uid; }
    cstr GetActiveUID() const { return m_activeUid; }
    void SetActiveUID(cstr uid) { m_activeUid = uid; }

    // How many login IDs the broker allows; 0: only the main one.
    int GetMultiUID() const { return m_multiUid; }
    void SetMultiUID(int count) { m_multiUid = count; }

    // Users, in the order in which they are offered
    const std::vector<CUserAcc>& GetUsers() const { return m_users; }
    const CUserAcc* FindUserAcc(cstr uid) const;
    CUserAcc* FindUserAcc(cstr uid);
    bool IsUserLoggedIn(cstr uid) const;
    CUserAcc& AddUserAcc(cstr uid, cstr displayUid);  // an ID that is listed already stays as it is
    bool SwapUserAcc(cstr uid, cstr otherUid);
    void LogOutUserAcc(cstr uid);  // stays listed, without accounts
    void RemoveUserAcc(cstr uid);
    void RemoveAllUserAcc();

    // Accounts of all users
    void AddAccInfo(const AccInfo& account);
    std::vector<AccInfo> GetAccounts() const;
    bool HasAccount(int kind, cstr accountId, bool isPrefix) const;

    // Lines that tell the broker's own web pages who asks. They carry a secret: never send them elsewhere.
    CString GetHttpHeaders(cstr accountId = {}, cstr actingUid = {}) const;

    // Loads and saves the further IDs of the main one.
    bool LoadUIDFile();
    bool SaveUIDFile() const;

private:
    Path UidFile() const;

    CString m_tsid, m_name;
    CString m_mainUid, m_activeUid;
    int m_multiUid = 0;
    std::vector<CUserAcc> m_users;
};

// The table of all services. The trade-service manager fills it.
class CTradeSvcAccountVector {
public:
    static CTradeSvcAccount* FindService(cstr tsid);
    static CTradeSvcAccount* FindActiveService();
    static CTradeSvcAccount& AddService(cstr tsid);
    static void RemoveAll();

    static const CUserAcc* FindUserAcc(cstr tsid, cstr uid);
    static const AccInfo* FindAccInfo(cstr tsid, cstr uid, cstr accountId);
    static bool HasAccount(int kind, cstr accountId, bool isPrefix);
};
