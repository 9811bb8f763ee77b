// Accounts, logins and trading dates as the trade proxy hands them out.
#pragma once

#include "platform/core/Secret.h"
#include "protocol/broker/Certificates.h"
#include "protocol/broker/TradeCodes.h"
#include "protocol/login/LoginGrant.h"

using NyTP_TSINFO = VELS_TSINFO;

struct NyTP_ACCOUNT_INFO {
    int kind = AccountKind::Any;
    CString accountId;  // branch, "-", number
    CString tradeKey;   // secret; holds until the logout
    CString displayText;
    CString uid, displayUid, ownerUid;
    CSecret password;
    CString source;  // the code that tells the broker where a request comes from
    bool mustChangePassword = false;
    bool hasCredit = false;
    bool mayOrderSecurities = false, mayOrderFutures = false, mayUseTouchOrders = false;
    int supportTrade = 0;

    CString messageHost;
    int messagePort = 0;
    CString messageId, messageKey, messageServerName;

    int flag = 0;
    CString creator;
    bool isSkipped = false;  // true: the login leaves this account out and shows skipMessage
    CString skipMessage;
    bool isInUse = false;
    int managerValue = 0;  // a number from the broker, which CAccountMgr::GetAccountFlag returns for ManagerValue
};
using AccInfo = NyTP_ACCOUNT_INFO;

// Describes the program to the broker at a login.
struct NyT_CLIENT_INFO {
    CString programId, applicationId, version;
    CString dataKey;  // secret
    int execOrderType = 0;
};

struct NyTP_LOGIN_INFO {
    CString loginName;
    CSecret password;
    CString branch;
    int loginKind = 0;
    bool isTradeOnly = false;  // true: a login for trading only, not the program's own login
    bool isMultiMarket = false, isSimulation = false;
    NyT_CLIENT_INFO client;  // filled in by NyTPRequest_Login
};

struct NyTP_LOGOUT_INFO {
    CString loginName, uid;
};

struct NyTP_CHANGEPWD_INFO {
    CString uid;
    CSecret oldPassword, newPassword;
    CString branch;
    int kind = 0;
};

struct NyTP_TDATE_RECORD {
    int kind = TDateKind::Securities, subKey = 0;
    int date = 0, dateNext = 0, dateLast = 0;  // yyyymmdd
    // the moment, by the server's clock, when dateNext becomes the current date
    CTime timeNext;
    int accountKind = 0;
    std::vector<CString> ids;  // the products that trade on these dates
};

struct NyTP_ACCTDATE_RECORD {
    int accountKind = 0;
    int date = 0;
    CTime timeNext;
    std::vector<int> subKeys;  // the NyTP_TDATE_RECORD::subKey values that belong to this session
    int session = 0;
};

struct ITSResultTDate {
    CTime serverTime;
    std::vector<NyTP_TDATE_RECORD> dates;
    std::vector<NyTP_ACCTDATE_RECORD> accountDates;
};

// Rights for quotes and news, sent when the trade login is also the program's own login. They hold where the quote
// service leaves them out.
struct NyTP_QUOTE_ACCOUNT {
    CString name;
    CString exchangeRights, newsRights, applicationRights;
    CString dataKey, sessionKey;
    QuoteServers servers;
    std::map<RightKind, std::vector<LoginRight>> rights;
    CString pullFrequencies;
    std::map<CString, CString> helpPaths;
    CString defaultExchanges, pushExchanges, rightsChangedAt, messageSequence, fullUserId, autoLogoutTime;
};

struct ITSResultLogin : ITSResultTDate {
    int loginCode = VelsResult::Accepted;
    CString errorCode, description;
    CString tradeUid, authKey;
    bool isTestAccount = false;
    std::vector<NyTP_ACCOUNT_INFO> accounts;
    CString extra, tradeExtra, userExtra;  // named values for VELSSetExtra and similar functions
    NyTP_QUOTE_ACCOUNT quoteAccount;
    std::vector<CAInfo> certificates;
    CString updateValue;  // the broker's text when it requires a newer version of the program
};

struct ITSResultChangePwd {
    bool hasFailed = false;
    CString errorCode, description;
};
