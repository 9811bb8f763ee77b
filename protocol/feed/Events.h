#pragma once

#include "protocol/feed/Symbols.h"

#include <bitset>
#include <variant>

// The kinds of quote events, sent as wParam. Many events carry details, such as a SeriesDetail, in their NyDNotify.
namespace NyDEvent {
enum : int {
    SystemStatus = 0,          // the connection to the quote server has changed; the StatusDetail holds a LineStatus
    ExchChange = 1,            // all symbols of an exchange may have changed; the ExchangeDetail names the exchange
    ExchSymbolChange = 2,      // some symbols of an exchange have new attributes; the ExchangeDetail lists them
    Sunrise = 3,               // a new trading day begins for a symbol
    SymbolChange = 4,          // a symbol has new data, but no new trades; the SeriesDetail tells in which series
    SymbolTick = 5,            // a symbol has new trades; the SeriesDetail tells which series have changed
    SymbolTickListChange = 6,  // many trades of a symbol were added or replaced at once; the StretchDetail tells which
    DBSystemStatus = 7,
    DBDataChange = 8,     // a table of a symbol has changed; the NumberDetail holds its DBBlock, or 0 for all tables
    TADataChange = 9,     // a data series for charts has come or changed; carries a HistoryDetail
    HistDataChange = 10,  // price bars have come or changed; carries a HistoryDetail
    InfoDataChange = 11,  // a table that belongs to no symbol has changed; the NumberDetail holds its InfoTable
    DirectoryChange = 12,
    GroupTypeChange = 13,  // all groups of one class may have changed; the GroupDetail names the class
    GroupChange = 14,      // the symbols of one group have changed; the GroupDetail names the group
    SpreadTableChange = 15,
    NewsProviderChange = 16,  // the news providers have changed; carries a NewsDetail, as do the events 17 to 22
    NewsSunrise = 17,
    NewsTick = 18,
    NewsTickList = 19,
    NewsText = 20,
    StockNewsHeadline = 21,
    StockNewsText = 22,
    NewsCategoryChange = 23,
    SymbolFixPageChange = 24,
    SymbolTickArray = 25,
    Relogin = 30,          // the client must log in again at the time in the TimeDetail
    TradeInfoChange = 31,  // carries an ExchangeDetail, as do the events 32 and 34 to 36
    KeloTradeInfoChange = 32,
    ExtendDataChange = 33,
    KeloExtendDataChange = 34,
    ExchChangeStart = 35,
    ExchChangeEnd = 36,
    ServerTime = 38,
    DiffSession = 40,
    PastDayLoaded = 42,  // the requested trades of an earlier day have come; the TimeDetail names the day
    WarningMsg = 47,     // a warning, such as of late quotes, begins or ends; the WarningDetail tells which
    Invalid = 48,
    MsgData = 49,  // data that a window has asked for have come; the NumberDetail holds their MsgDataKind
};
}

namespace LineStatus {
enum : int {
    Connected = 100,
    Lost = 101,
    ConnectFailed = 102,
    ServerGivesUp = 104,
    ServerSilent = 105,
    Reconnected = 106,
    LostAgain = 107,
    Resumed = 108,
    Suspended = 109,
    WrongVersion = 202,
    AliveFrameError = 203,
    UnknownError = 299,
};

constexpr bool IsUp(int status)
{
    return status == Connected || status == Reconnected || status == Resumed;
}
}  // namespace LineStatus

namespace MsgDataKind {
enum : int { TimeAndSales = 6, NewSignals = 7 };
}

// The kinds of server messages that are not sent to the window of quote events.
enum class MessageKind { System = 0, Push = 1, AlertRecord = 2 };

using SeriesSet = std::bitset<64>;  // the bits are TickSeries numbers

struct StatusDetail {
    int status = 0;
};

struct ExchangeDetail {
    enum Change { Changed = 0, Added = 1, Removed = 2 };
    int exchange = 0;
    Change change = Changed;
    std::vector<CString> symbols;
};

struct SeriesDetail {
    SeriesSet series;  // the series that have changed; empty: any of them may have

    bool Touches(int number) const { return series.none() || (number >= 0 && number < 64 && series[number]); }
};

struct StretchDetail {
    int series = 0;
    int first = 1;  // number of the first changed record; the series begins with record 1
    int count = 0;
};

struct NumberDetail {
    int number = 0;
};

struct HistoryDetail {
    int frequency = 0;  // 0: every frequency
    int dataType = 0;
    CString key;
};

struct GroupDetail {
    int groupClass = 0;
    CString group;
};

struct NewsDetail {
    CString provider;
    int date = 0;
    int firstSequence = 0;
    int count = 0;
};

struct TimeDetail {
    int date = 0;
    int time = 0;  // hhmmss
};

struct WarningDetail {
    enum Type : int { QuoteDelay = 1, NetworkDelay, CpuLoad, CpuMonitorFailed };
    int type = 0;
    int parameter = 0;
    bool isOn = false;
};

// A quote event. Windows get its address as lParam, valid only while they handle the message.
struct NyDNotify {
    int event = NyDEvent::Invalid;
    CString symbol;  // empty unless the event is about one symbol
    SymbolHandle handle = 0;
    std::variant<std::monostate, StatusDetail, ExchangeDetail, SeriesDetail, StretchDetail, NumberDetail, HistoryDetail,
                 GroupDetail, NewsDetail, TimeDetail, WarningDetail>
        detail;

    // Returns an empty Detail when the event carries another kind.
    template <class Detail>
    const Detail& As() const
    {
        static const Detail none;
        const Detail* found = std::get_if<Detail>(&detail);
        return found ? *found : none;
    }
};
