#pragma once

#include "app/PluginQuotes.h"
#include "modules/log/Log.h"

// Lets an add-in write to a log channel of its own.
class IKeloLogHelper {
public:
    // kinds of log messages; any other number stands for a measured time
    enum Type : int { Detail = 1, Info = 2, Error = 3 };

    constexpr explicit IKeloLogHelper(const char* channel)
        : m_log(channel)
    {
    }

    void Log(int type, cstr text) const;

private:
    CVELLog m_log;
};

// Gives add-ins the prices and other data of symbols, by quote id.
class CKeloHelperImp final : public IKeloHelper {
public:
    // Tells whether a trade is recent enough to act on. The note, which may be empty, is for the log.
    struct TickAge {
        bool isUsable;
        CString note;
    };

    static TickAge CheckTickTime(int tickSecs, int serverHhmmss);  // `tickSecs`: seconds since midnight

    // FormatPrice uses at most four decimals, and no zeros at the end. Like the next functions, it can be called on any
    // thread.
    CString FormatPrice(double price) const override;
    bool IsNumberText(cstr text) const override;
    bool CheckTickTime(int tickSecs, CString& note) const override;
    void Log(int type, cstr text) const override;

    // returns the next valid price, within the day's limits
    double GetNextTickPrice(cstr symbol, bool up, double price) const override;
    CString GetQuoteFieldString(cstr symbol, int field) const override;
    CString GetSpotID(cstr symbol) const override;
    CString GetDisplayID(cstr symbol) const override;  // for a continuous contract, the ID of its current month
    CString GetSymbolListIDs(cstr list) const override;

    // returns the price that an order form suggests for a new order, as the user has set it
    double GetBarPrice(cstr symbol, char side, int dealType) const override;
    // returns how many NT$ one point is worth; 1 for a symbol that is no contract
    double GetSymbolMultiplier(cstr symbol) const override;
    int GetMaxVol(int dealType, int tradeType, cstr symbol) const override;

    CString GetTradeMainUID() const override;
    int ShowMessage(HWND parent, cstr text, UINT style) const override;
    bool ShowAnnounce(HWND parent, cstr url, cstr html, int width, int height) const override;
};

CKeloHelperImp& GetKeloHelper();
