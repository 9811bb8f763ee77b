#pragma once

#include "modules/log/Log.h"

// Writes to a channel of its own.
class IKeloLogHelper {
public:
    enum Type : int { Detail = 1, Info = 2, Error = 3 };  // others are timings

    constexpr explicit IKeloLogHelper(const char* channel)
        : m_log(channel)
    {
    }

    void Log(int type, cstr text) const;

private:
    CVELLog m_log;
};

// Prices and symbols, by quote id.
class CKeloHelperImp {
public:
    // Whether a trade is fresh enough to act on. The note, if any, is for the log.
    struct TickAge {
        bool isUsable;
        CString note;
    };

    static IKeloLogHelper GetWTLogHelper() { return IKeloLogHelper("WTrade"); }

    // Any thread
    static CString FormatPrice(double price);  // at most four decimals, and no zeros at their end
    static bool IsNumberText(cstr text);
    static TickAge CheckTickTime(int tickSecs);  // of the day; against the server's time
    static TickAge CheckTickTime(int tickSecs, int serverHhmmss);
    // A step along the grid, within the day's limits; 0 for an unknown symbol. Two legs have no grid: a step is 1.
    static double GetNextTickPrice(cstr symbol, cstr secondLeg, bool up, double price);
    static CString GetQuoteFieldString(cstr symbol, int field);
    static CString GetSpotID(cstr symbol);
    static CString GetDisplayID(cstr symbol);  // of a continuous contract its month

    static double GetBarPrice(cstr symbol, char side, int dealType);  // that the user has a new order start with
    static double GetSymbolMultiplier(cstr symbol);                   // NT$ a point; 1 for what is no contract
    static int GetMaxVol(int dealType, int tradeType, cstr symbol);
};
