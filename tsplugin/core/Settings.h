#pragma once

#include "platform/core/Calendar.h"
#include "protocol/plugin/TSObj.h"
#include "tsplugin/resources/Resources.h"

namespace Ts {

struct Proxy {
    CString server;  // address of the proxy; empty: the system's proxy
    CString bypass, user, password;
};

// All that the trade layer has set. A request works on its own copy.
struct Settings {
    // Read from TSInitData. Periods and time-outs are in seconds, reset times are written hhmm.
    CString StockServer, StockServerForTrade, StockServerSim, StockServerSimForTrade;
    CString HKStockServer, HKStockServerForTrade;
    CString EncryptMethod, VELSEncryptMethod, LogFolder;
    int StockTradeCheckPeriod = 0, HKStockTradeCheckPeriod = 0;
    int StockPwdLevel = 0, FuturePwdLevel = 0, HKPwdLevel = 0;
    int Encrypt = 1, SocketEncrypt = 0, VELSEncrypt = 1, SocketOrder = 0;
    int LogLevel = 7;  // sum of the kinds of answers that are logged: 1 and 2 for trades, 4 for status queries
    int StockOrderExpireTime = 30, FutureOrderExpireTime = 30;
    int StockResetTime = 200, FutureResetTime = 130;
    int HttpTimeout = 120, TradeHttpTimeout = 120, MultiTradeHttpTimeout = 120;
    int SocketTimeout = 120, TradeSocketTimeout = 120, MultiTradeSocketTimeout = 120;

    CString loginScheme = LoadText(Text::LoginScheme);

    // Set by later calls of the trade layer
    Proxy proxy;
    int serviceFlags = 0;
    int timeOffsetSecs = 0;
    bool isSimulation = false;
    CString userText, idText;
    CSecret sessionText;
    Row firstIds, secondIds;
    ILotUnits* lotUnits = nullptr;

    // Reads the settings from an XML text. False, with nothing changed, if the text is no XML or has an impossible
    // reset time.
    bool Read(cstr initData);

    CTime GetServerNow() const { return CTime::GetCurrentTime() + -timeOffsetSecs; }
    cstr ServerOf(bool isSubBrokerage, bool isTrade) const;
};

}  // namespace Ts
