#pragma once

#include "services/TradeLoginProfile.h"

// How the quote line reaches its servers. The proxy is only kept for other programs that read the file.
struct CNetConfig {
    enum class HttpMethod { Polling, Streaming };

    void Load();
    void Save() const;

    bool AutoProxy = true;
    CString ProxyIP;
    int ProxyPort = 0;
    bool AuthProxy = false;
    CString AuthID;
    CString AuthPwd;
    bool AutoRT = true;  // false: over HTTP
    HttpMethod NonAutoRTOption = HttpMethod::Streaming;
};

// CUserProfile: what is stored of who logs in and how. The running session is kept by CLoginSequence, its grant by the
// login module.
struct CUserProfile {
    enum class AutoLogin { Off, On, Deployed };  // the last: the installation names the user

    void Load();
    // The password is kept only for the automatic login.
    void Save() const;
    // Options of order reports are each person's own: switched off by one, they still tell the next of his orders.
    void LoadReportOptions(cstr person);
    void LoadSeenMessages(cstr person);  // a further login of the same person changes nothing

    CString Name;
    CString Password;
    AutoLogin AutoPro = AutoLogin::Off;
    int SysMsgSeq = 0;       // number of the newest system message that was seen
    int closedMessages = 0;  // newest system message that was closed without being read; it comes back in the next run
    CString MessageReader;   // the user to whom SysMsgSeq and closedMessages belong
    bool ShowPopup = true;
    int ActReportStyle = 1;  // 1: popups; 2: the message centre
    CString ActReportUser;   // the user whose options of order reports are in force
    CTradeLoginProfile TradeLogin;
    CNetConfig Net;
};

// Values of the settings store that only this user can read. An empty text removes one.
CString LoadSecretSetting(cstr name);
// True once after a secret could not be deciphered: the key or the setting was damaged.
bool TakeUnreadableSecrets();
void SaveSecretSetting(cstr name, cstr text);
