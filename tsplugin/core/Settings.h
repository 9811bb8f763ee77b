#pragma once

#include "platform/core/Calendar.h"
#include "protocol/plugin/TSObj.h"
#include "tsplugin/resources/Resources.h"

namespace Ts {

struct Proxy {
    CString server;  // empty: the system's proxy
    CString bypass, user, password;
};

// All that the trade layer has set. A request works on its own copy.
struct Settings {
    // TSInitData; periods and time-outs in seconds, reset times as hhmm
    CString StockServer, StockServerForTrade, StockServerSim, StockServerSimForTrade;
    CString HKStockServer, HKStockServerForTrade;
    CString EncryptMethod, VELSEncryptMethod, LogFolder;
    int StockTradeCheckPeriod = 0, HKStockTradeCheckPeriod = 0;
    int StockPwdLevel = 0, FuturePwdLevel = 0, HKPwdLevel = 0;
    int Encrypt = 1, SocketEncrypt = 0, VELSEncrypt = 1, SocketOrder = 0;
    int LogLevel = 7;  // answers that are logged: 1 and 2 of trades, 4 of status queries
    int StockOrderExpireTime = 30, FutureOrderExpireTime = 30;
    int StockResetTime = 200, FutureResetTime = 130;
    int HttpTimeout = 120, TradeHttpTimeout = 120, MultiTradeHttpTimeout = 120;
    int SocketTimeout = 120, TradeSocketTimeout = 120, MultiTradeSocketTimeout = 120;

    CString loginScheme = LoadText(Text::LoginScheme);

    // Set later
    Proxy proxy;
    int serviceFlags = 0;
    int timeOffsetSecs = 0;
    bool isSimulation = false;
    CString userText, idText;
    CSecret sessionText;
    Row firstIds, secondIds;
    ILotUnits* lotUnits = nullptr;

    // Changes nothing when the text is no XML or names an impossible reset time.
    bool Read(cstr initData);

    CTime GetServerNow() const { return CTime::GetCurrentTime() + -timeOffsetSecs; }
    cstr ServerOf(bool isSubBrokerage, bool isTrade) const;
};

}  // namespace Ts
