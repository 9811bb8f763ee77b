#pragma once

#include "protocol/feed/Symbols.h"

#include <bitset>
#include <variant>

// The kinds of quote events, sent as wParam. Many events carry details, such as a SeriesDetail, in their NyDNotify.
namespace NyDEvent {
enum : int {
    SystemStatus = 0,          // carries a StatusDetail
    ExchChange = 1,            // carries an ExchangeDetail
    ExchSymbolChange = 2,      // carries an ExchangeDetail
    Sunrise = 3,               // a symbol's new trading day
    SymbolChange = 4,          // carries a SeriesDetail
    SymbolTick = 5,            // carries a SeriesDetail
    SymbolTickListChange = 6,  // carries a StretchDetail
    DBSystemStatus = 7,
    DBDataChange = 8,     // carries a NumberDetail: the DBBlock that changed; 0: all blocks
    TADataChange = 9,     // carries a HistoryDetail
    HistDataChange = 10,  // carries a HistoryDetail
    InfoDataChange = 11,  // carries a NumberDetail: the InfoTable that changed
    DirectoryChange = 12,
    GroupTypeChange = 13,  // carries a GroupDetail
    GroupChange = 14,      // carries a GroupDetail
    SpreadTableChange = 15,
    NewsProviderChange = 16,  // carries a NewsDetail, as do the events 17 to 22
    NewsSunrise = 17,
    NewsTick = 18,
    NewsTickList = 19,
    NewsText = 20,
    StockNewsHeadline = 21,
    StockNewsText = 22,
    NewsCategoryChange = 23,
    SymbolFixPageChange = 24,
    SymbolTickArray = 25,
    Relogin = 30,          // carries a TimeDetail
    TradeInfoChange = 31,  // carries an ExchangeDetail, as do the events 32 and 34 to 36
    KeloTradeInfoChange = 32,
    ExtendDataChange = 33,
    KeloExtendDataChange = 34,
    ExchChangeStart = 35,
    ExchChangeEnd = 36,
    ServerTime = 38,
    DiffSession = 40,
    PastDayLoaded = 42,  // carries a TimeDetail
    WarningMsg = 47,     // carries a WarningDetail
    Invalid = 48,
    MsgData = 49,  // carries a NumberDetail: a MsgDataKind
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
    SeriesSet series;  // empty: any series may have changed

    bool Touches(int number) const { return series.none() || (number >= 0 && number < 64 && series[number]); }
};

struct StretchDetail {
    int series = 0;
    int first = 1;  // number of the first changed record, counted from 1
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
