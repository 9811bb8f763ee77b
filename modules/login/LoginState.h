// Inside the login module.
#pragma once

#include "modules/login/LoginTypes.h"
#include "modules/login/NoticeTable.h"
#include "platform/core/Guarded.h"
#include "protocol/login/LoginServer.h"

struct LoginState {
    struct TradeService {
        std::vector<VELS_ACCOUNTINFO> accounts;
    };

    // Posts a notice that carries a record.
    BOOL Post(VELS_NOTIFY notice);

    // Takes another grant. Items that the client itself has set stay.
    void TakeOver(LoginGrant next);

    std::shared_ptr<ILoginServer> server;  // never called with the lock held: it calls back
    std::vector<LoginServerEntry> serverList;
    HWND window;
    CString applicationId;
    int registeredId = -1, lastId = 0;
    CNoticeTable<VELS_NOTIFY> notices;

    int loginState = ConnState::Out;
    CString lastError;
    LoginGrant grant;
    std::vector<UpdateGroup> updates;
    std::function<CString(cstr)> installedVersion;
    std::function<int()> seenSequence;
    std::function<CString(cstr)> fileTime;

    int clientConnState = ConnState::Out;
    int appInitState = AppInitState::None;
    std::map<CString, TradeService> tradeServices;
};

Guarded<LoginState>& TheLoginState();
std::shared_ptr<ILoginServer> TheLoginServer();  // null before the start and after the end
