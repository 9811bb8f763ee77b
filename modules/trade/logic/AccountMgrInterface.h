#pragma once

#include "protocol/broker/LoginRecords.h"

// IAccountMgr: the user's login IDs, for trade windows. Reached by DealMgr()->GetAccMgrIF().
class IAccountMgr {
public:
    // Converts an AccountKind to the letter for GetDefAccount. Emerging stocks use the account for securities.
    static CString DefaultTypeOf(int accountKind)
    {
        return accountKind == AccountKind::Futures ? "F" : accountKind == AccountKind::SubBrokerage ? "H" : "S";
    }

    virtual CString GetDefAccount(cstr type) const = 0;  // ID of the default account; empty: none was chosen
    virtual std::vector<CString> GetUIDList() const = 0;
    virtual CString GetUIDPassword(cstr uid) const = 0;

    // The first securities account of the ID that the user logged in with.
    virtual std::optional<AccInfo> GetMainStockAccountInfo() const = 0;

protected:
    ~IAccountMgr() = default;
};
