#pragma once

#include "protocol/feed/Symbols.h"

#include <bitset>
#include <variant>

// The wParam of a quote event. The comment names the detail of its record.
namespace NyDEvent {
enum : int {
    SystemStatus = 0,          // StatusDetail
    ExchChange = 1,            // ExchangeDetail
    ExchSymbolChange = 2,      // ExchangeDetail
    Sunrise = 3,               // a symbol's new trading day
    SymbolChange = 4,          // SeriesDetail
    SymbolTick = 5,            // SeriesDetail
    SymbolTickListChange = 6,  // StretchDetail
    DBSystemStatus = 7,
    DBDataChange = 8,     // NumberDetail: the block; 0: every block
    TADataChange = 9,     // HistoryDetail
    HistDataChange = 10,  // HistoryDetail
    InfoDataChange = 11,  // NumberDetail: the table
    DirectoryChange = 12,
    GroupTypeChange = 13,  // GroupDetail
    GroupChange = 14,      // GroupDetail
    SpreadTableChange = 15,
    NewsProviderChange = 16,  // NewsDetail, as for 17 to 22
    NewsSunrise = 17,
    NewsTick = 18,
    NewsTickList = 19,
    NewsText = 20,
    StockNewsHeadline = 21,
    StockNewsText = 22,
    NewsCategoryChange = 23,
    SymbolFixPageChange = 24,
    SymbolTickArray = 25,
    Relogin = 30,          // TimeDetail
    TradeInfoChange = 31,  // ExchangeDetail, as for 32 and 34 to 36
    KeloTradeInfoChange = 32,
    ExtendDataChange = 33,
    KeloExtendDataChange = 34,
    ExchChangeStart = 35,
    ExchChangeEnd = 36,
    ServerTime = 38,
    DiffSession = 40,
    PastDayLoaded = 42,  // TimeDetail
    WarningMsg = 47,     // WarningDetail
    Invalid = 48,
    MsgData = 49,  // NumberDetail: a MsgDataKind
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

constexpr bool IsUp(int status)  // whichever way it is connected
{
    return status == Connected || status == Reconnected || status == Resumed;
}
}  // namespace LineStatus

namespace MsgDataKind {
enum : int { TimeAndSales = 6, NewSignals = 7 };
}

// Messages of the server that bypass the window.
enum class MessageKind { System = 0, Push = 1, AlertRecord = 2 };

using SeriesSet = std::bitset<64>;  // by TickSeries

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
    SeriesSet series;     // empty: any series may have changed
    bool passOn = false;  // even while the symbol's updates are held back

    bool Touches(int number) const { return series.none() || (number >= 0 && number < 64 && series[number]); }
};

struct StretchDetail {
    int series = 0;
    int first = 1;  // from 1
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

// The record of a quote event. Windows get its address as lParam, valid during the send.
struct NyDNotify {
    int event = NyDEvent::Invalid;
    CString symbol;  // empty unless the event is about one symbol
    SymbolHandle handle = 0;
    std::variant<std::monostate, StatusDetail, ExchangeDetail, SeriesDetail, StretchDetail, NumberDetail, HistoryDetail,
                 GroupDetail, NewsDetail, TimeDetail, WarningDetail>
        detail;

    // An event without this kind of detail answers an empty one.
    template <class Detail>
    const Detail& As() const
    {
        static const Detail none;
        const Detail* found = std::get_if<Detail>(&detail);
        return found ? *found : none;
    }
};
