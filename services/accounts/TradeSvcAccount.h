// The logins and accounts of each trade service. Main thread only. Keep no pointer to a user or an account: a login, a
// logout or a change of user frees them.
#pragma once

#include "platform/core/Files.h"
#include "protocol/broker/LoginRecords.h"

#include <deque>

// CUserAcc: a login ID of a service.
struct CUserAcc {
    // Adds an account, or replaces the one with the same kind and ID. The account's password is not kept.
    void AddAccInfo(AccInfo account);
    void AddCAInfo(const CAInfo& certificate);
    const AccInfo* FindAccInfo(cstr accountId) const;
    cstr GetDispUID() const { return displayUid.empty() ? uid : displayUid; }

    CString uid, displayUid;
    std::vector<AccInfo> accounts;
    std::vector<CAInfo> certificates;
    bool isLoggedIn = false;
    CString authKey;  // secret: must not be logged or shown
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

    // The main ID is the one that logged in first. The active ID is the one whose accounts the trade windows show.
    cstr GetMainUID() const { return m_mainUid; }
    void SetMainUID(cstr uid) { m_mainUid = uid; }
    cstr GetActiveUID() const { return m_activeUid; }
    void SetActiveUID(cstr uid) { m_activeUid = uid; }

    // Returns the number of login IDs that the broker allows; 0: only the main one.
    int GetMultiUID() const { return m_multiUid; }
    void SetMultiUID(int count) { m_multiUid = count; }

    // All login IDs, in the order in which windows offer them
    const std::vector<CUserAcc>& GetUsers() const { return m_users; }
    const CUserAcc* FindUserAcc(cstr uid) const;
    CUserAcc* FindUserAcc(cstr uid);
    bool IsUserLoggedIn(cstr uid) const;
    CUserAcc& AddUserAcc(cstr uid, cstr displayUid);  // adds a login ID, unless it is listed already, and returns it
    bool SwapUserAcc(cstr uid, cstr otherUid);
    void LogOutUserAcc(cstr uid);  // removes the accounts of a login ID, which stays listed
    void RemoveUserAcc(cstr uid);
    void RemoveAllUserAcc();

    // AddAccInfo, GetAccounts and HasAccount are about the accounts of all login IDs.
    void AddAccInfo(const AccInfo& account);
    std::vector<AccInfo> GetAccounts() const;
    bool HasAccount(int kind, cstr accountId, bool isPrefix) const;

    // Returns HTTP headers that tell the broker's web pages who the user is. They contain a secret, and must not be
    // sent to any other server.
    CString GetHttpHeaders(cstr accountId = {}, cstr actingUid = {}) const;

    // Reads the file with the login IDs that the user has added to the main one.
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
