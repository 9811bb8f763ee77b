#pragma once

#include "protocol/broker/LoginRecords.h"

// Numbers for the ways to log in, as in NyTP_LOGIN_INFO.
namespace LoginKind {
enum : int { Id = 0, Account = 1, FuturesAccount = 2, FuturesPassword = 4, GeneralId = 9 };
}

// CTradeLoginProfile: what the trade login dialogs remember. Names and passwords are stored only if the user wants it.
struct CTradeLoginProfile {
    enum LoginMethod : int { ById = 1, ByAccount = 2, ByFuturesAccount = 4, ByGeneralId = 8 };

    void Load();
    void Save() const;

    CString GetLoginID() const;  // the ID or account number for the chosen way to log in
    // Returns the password for the chosen way to log in. Only ById and ByAccount have one.
    CString GetPassword() const { return Method == ById ? PIDPassword : Method == ByAccount ? Password : CString(); }
    void SetPassword(cstr password);
    NyTP_LOGIN_INFO ToLoginInfo(cstr password) const;

    int Method = ById;
    CString PID, PIDPassword;
    CString LoginSerial;  // the text that the user types behind the ID, beginning with "-"
    bool RemPID = false, KeepPass = false;

    CString BID;  // the ID of the broker's branch
    CString IVACNO, Password;
    bool RemAcc = false, KeepAccPass = false;

    CString FOID, FutOptPass;
    bool KeepFutOptPass = false;
    CString GenID;

    // No dialog of this program shows these two. They are kept for the broker's other programs.
    bool FutOptContinue = false;  // after the login for securities, go on to the one for futures
    bool BookKeeping = false;
};
