// For the login module only.
#pragma once

#include "modules/login/LoginTypes.h"
#include "modules/login/NoticeTable.h"
#include "platform/core/Guarded.h"
#include "protocol/login/LoginServer.h"

struct LoginState {
    struct TradeService {
        std::vector<VELS_ACCOUNTINFO> accounts;
    };

    // Posts a notice whose details the receiver fetches with VELSGetNotify.
    BOOL Post(VELS_NOTIFY notice);

    // Replaces `grant`, but keeps the items that the client itself has set.
    void TakeOver(LoginGrant next);

    std::shared_ptr<ILoginServer> server;  // the login service; call it without the lock, because it calls this module
    std::vector<LoginServerEntry> serverList;
    HWND window;
    CString applicationId;
    int registeredId = -1, lastId = 0;
    CNoticeTable<VELS_NOTIFY> notices;

    int loginState = ConnState::Out;
    CString lastError;
    LoginGrant grant;
    std::vector<UpdateGroup> updates;
    // True while a check for messages is posted to `window`. Each answer has all messages, so many notices that come
    // together need only one.
    bool isMessageCheckPosted = false;
    std::function<CString(cstr)> installedVersion;
    std::function<int()> seenSequence;
    std::function<CString(cstr)> fileTime;

    int clientConnState = ConnState::Out;
    int appInitState = AppInitState::None;
    std::map<CString, TradeService> tradeServices;
};

Guarded<LoginState>& TheLoginState();
std::shared_ptr<ILoginServer> TheLoginServer();  // null before the module's start and after its end
