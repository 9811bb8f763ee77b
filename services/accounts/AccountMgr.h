#pragma once

#include "modules/trade/logic/AccountMgrInterface.h"
#include "platform/core/Files.h"
#include "platform/core/Secret.h"

// CUIDItem: a login ID that the user trades under.
struct CUIDItem {
    enum Status : int { InUse = 1, BeingRemoved = 2 };

    struct Account {
        CString id;
        int use = 0;
    };
    struct CCaItem {
        CString keyPath;
        CSecret password;
        int method = 1;
    };

    bool IsInUse() const { return status & InUse; }

    CString uid;
    CSecret password;  // the ID's password; empty for the main ID
    int status = InUse;
    std::vector<Account> accounts;
    CCaItem certificate;
};

// The IDs that log in along with the main one, and the default account of each kind. Main thread only. Each main ID has
// its own file, which only SaveFile writes.
class CAccountMgr final : public IAccountMgr {
public:
    static constexpr UINT IDS_VERIFY_ACCOUNTS = 47781;  // 為了您其它帳號的安全，請至「多帳號設定」中進行安全性認證
    static constexpr UINT IDS_ACCOUNTS_DAMAGED = 47782;  // 多帳號設定檔損壞，請重新加入多帳號

    // AccountFlag: which fact about an account GetAccountFlag returns: whether it may order, or its managerValue.
    enum AccountFlag : int { MayOrder = 1, ManagerValue = 5 };

    bool Load(cstr mainUid);
    bool SaveFile();
    void RemoveEncipheredFile();
    void RemoveAll() { *this = {}; }
    // Returns 0, or the ID of a text that says why the login IDs in the file cannot be trusted.
    UINT GetFileError() const { return m_fileError; }
    void SetVerified() { m_fileError = 0; }

    // The login IDs. Upper and lower case are the same.
    const std::vector<CUIDItem>& GetUIDItems() const { return m_items; }
    CUIDItem* FindUIDItem(cstr uid);
    // Adds a login ID, or changes its password; an empty password does not replace the old one.
    CUIDItem& AddUIDItem(cstr uid, cstr password);
    bool DelUIDItem(cstr uid);
    // Replaces the accounts of an ID. Accounts that were known before keep their `use`.
    void SetAccounts(cstr uid, const std::vector<AccInfo>& accounts);
    void SetDefAccount(cstr type, cstr accountId) { m_defaults[type] = accountId; }

    // Returns the fact `flag` about an account. -1: the login ID is not in use, or has no such account.
    int GetAccountFlag(cstr uid, cstr accountId, int accountKind, AccountFlag flag) const;
    // Returns 1 if GetAccountFlag returns 1 for any account of the main ID. Otherwise returns the value of the last
    // account; -1: there is none.
    int FindServiceAccount(AccountFlag flag) const;

    // Overrides of IAccountMgr
    CString GetDefAccount(cstr type) const override;
    std::vector<CString> GetUIDList() const override;
    CString GetUIDPassword(cstr uid) const override;
    std::optional<AccInfo> GetMainStockAccountInfo() const override;

private:
    const CUIDItem* Find(cstr uid) const;
    UINT CheckDigest(cstr text) const;
    CString PlainName() const { return m_mainUid + "-AccountMgr.xml"; }
    Path File() const;

    CString m_mainUid;
    std::vector<CUIDItem> m_items;
    std::map<CString, CString> m_defaults;  // IDs of the default accounts, by the letter of the account's type
    UINT m_fileError = 0;
};

CAccountMgr& GetAccountMgr();
