#pragma once

#include "services/TradeLoginProfile.h"

// How the client connects to the quote servers. The proxy is not used, but saved for other programs that read the file.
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
    bool AutoRT = true;  // true: quotes come over a direct connection; false: over HTTP
    HttpMethod NonAutoRTOption = HttpMethod::Streaming;
};

// CUserProfile: the stored settings of the login and its user. The running session is in CLoginSequence, and its rights
// are in the login module.
struct CUserProfile {
    enum class AutoLogin { Off, On, Deployed };  // Deployed: the installation decides which user logs in

    void Load();
    // Saves the password only if the login is automatic.
    void Save() const;
    // Loads the options of order reports. Each person has his own, so that nobody misses his reports because another
    // user has switched them off.
    void LoadReportOptions(cstr person);
    // Loads which system messages the person has seen, unless he is the same as before.
    void LoadSeenMessages(cstr person);

    CString Name;
    CString Password;
    AutoLogin AutoPro = AutoLogin::Off;
    int SysMsgSeq = 0;  // number of the newest system message that was seen
    // number of the last system message whose window the user has closed; such messages come back in the next run
    int closedMessages = 0;
    CString MessageReader;  // the user to whom SysMsgSeq and closedMessages belong
    bool ShowPopup = true;
    int ActReportStyle = 1;  // way to show order reports; 1: popups; 2: the message centre
    CString ActReportUser;   // the user whose options of order reports are in force
    CTradeLoginProfile TradeLogin;
    CNetConfig Net;
};

// Secret settings are stored encrypted, and only this user can read them. Saving an empty text removes one.
CString LoadSecretSetting(cstr name);
// Returns true once if a secret could not be decrypted, because the key or the setting was damaged.
bool TakeUnreadableSecrets();
void SaveSecretSetting(cstr name, cstr text);
