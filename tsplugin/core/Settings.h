#pragma once

#include "platform/core/Calendar.h"
#include "protocol/plugin/TSObj.h"
#include "tsplugin/resources/Resources.h"

namespace Ts {

struct Proxy {
    CString server;  // address of the proxy; empty: the system's proxy
    CString bypass, user, password;
};

// CServerClock: the broker's clock, as far as it is known here. It counts the time since a Moment of the machine's
// uptime, because the machine's clock may be set at any time.
class CServerClock {
public:
    using Moment = std::chrono::steady_clock::time_point;
    static Moment Uptime() { return std::chrono::steady_clock::now(); }

    CTime Now() const { return CTime(SecondsOf(Uptime()) + m_lead); }
    void Set(CTime now) { m_lead = now.GetTime() - SecondsOf(Uptime()); }

    // Learns the time from an answer that says when the broker has made it; that was between `asked` and now. While the
    // clock agrees it stays as it is: the answer may have been on its way for long.
    void Learn(cstr serverTime, Moment asked);

private:
    static std::int64_t SecondsOf(Moment moment)
    {
        return std::chrono::duration_cast<std::chrono::seconds>(moment.time_since_epoch()).count();
    }

    // seconds from the uptime to the broker's time; before he has told it, the machine's clock counts
    std::int64_t m_lead = CTime::GetCurrentTime().GetTime() - SecondsOf(Uptime());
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
    CServerClock serverClock;
    bool isSimulation = false;
    CString userText, idText;
    CSecret sessionText;
    Row firstIds, secondIds;
    ILotUnits* lotUnits = nullptr;

    // Reads the settings from an XML text. False, with nothing changed, if the text is no XML or has an impossible
    // reset time.
    bool Read(cstr initData);

    CTime GetServerNow() const { return serverClock.Now(); }
    cstr ServerOf(bool isSubBrokerage, bool isTrade) const;
};

}  // namespace Ts
