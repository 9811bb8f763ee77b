#pragma once

#include "protocol/broker/LoginRecords.h"

// Ways to log in, as NyTP_LOGIN_INFO names them.
namespace LoginKind {
enum : int { Id = 0, Account = 1, FuturesAccount = 2, FuturesPassword = 4, GeneralId = 9 };
}

// CTradeLoginProfile: what the dialogs of the trade login remember. Names and passwords are stored only at the user's
// wish.
struct CTradeLoginProfile {
    enum LoginMethod : int { ById = 1, ByAccount = 2, ByFuturesAccount = 4, ByGeneralId = 8 };

    void Load();
    void Save() const;

    // The password for the present method; only ById and ByAccount have one.
    CString GetPassword() const { return Method == ById ? PIDPassword : Method == ByAccount ? Password : CString(); }
    void SetPassword(cstr password);
    NyTP_LOGIN_INFO ToLoginInfo(cstr password) const;

    int Method = ById;
    CString PID, PIDPassword;
    CString LoginSerial;  // what is typed behind the ID, from its "-" on
    bool RemPID = false, KeepPass = false;

    CString BID;  // the branch
    CString IVACNO, Password;
    bool RemAcc = false, KeepAccPass = false;

    CString FOID, FutOptPass;
    bool KeepFutOptPass = false;
    CString GenID;
};
