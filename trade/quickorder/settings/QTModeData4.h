#pragma once

#include "platform/core/Files.h"
#include "platform/core/Geometry.h"
#include "platform/core/Types.h"

#include <array>
#include <vector>

// LadderColor: parts of a ladder that can be coloured, in the order of the settings.
enum class LadderColor {
    OwnBuys,
    Bids,
    Price,
    Asks,
    OwnSells,
    TradedAtBid,
    TradedAtAsk,
    KeyBuyPrice,
    KeySellPrice,
    OwnBuysTotal,
    BidsTotal,
    Time,
    OwnSellsTotal,
    AsksTotal,
    Count
};

struct LadderInk {
    COLORREF ground = 0, text = 0;

    bool operator==(const LadderInk&) const = default;
};

LadderInk GetDefaultInk(LadderColor item);

// KeyFunction: what a key can do in a ladder, by the numbers stored in the settings.
namespace KeyFunction {
enum : int { Buy, Sell, Better, Worse, CancelAll, CancelBuys, CancelSells, BuyAtMarket, SellAtMarket, Count };
}

// The settings of one quick order window.
struct CQTModeData4 {
    static constexpr int mostSpreadPt = 3, mostSpreadNum = 10, fontSizeCount = 4;
    static constexpr int noDeal = 99;

    CQTModeData4();

    void CopySharedFrom(const CQTModeData4& source);
    // Takes over the settings that each user has for himself: how he orders, and his symbols and quantities.
    void TakePersonal(const CQTModeData4& person);
    bool GetSpreadOrder() const { return spreadOrder && !keyEnable; }
    int GetMITPrice(char side) const;  // an MITPriceCode
    bool IsKeyActive(int function) const;
    LadderInk GetItemColor(LadderColor item) const;
    int GetFontPixels() const;
    // width of the side bar, as a percentage of the window's width
    int GetSideBarPercent() const { return mitEnable ? 25 : 30; }

    bool operator==(const CQTModeData4&) const = default;

    // Settings that are the same in all windows
    bool dblClk = true;
    bool rBtnDel = false;
    bool noConfirmation = false;
    bool spreadOrder = false;
    int spreadPt = 1, spreadNum = 1;  // several orders sent by one click: ticks between their prices, and their number
    bool keyEnable = false;
    std::vector<int> keyList{0, 1, 2, 3, 4, 5, 6, 7, 8};

    // Settings that each window has for itself
    std::vector<int> volList{1, 2, 3, 5, 10, 15, 20, 50};
    bool sideBar = true, fiveCenter = true, topMost = true;
    bool mitEnable = false;
    int mitBuyPrice = -1, mitSellPrice = -1;
    int fontSize = 1;  // 0 (large) to 3 (tiny)
    std::array<LadderInk, static_cast<int>(LadderColor::Count)> colors;
    std::vector<CString> prodList;  // symbols listed in the side bar for stocks

    // State of the window when it was closed last
    int lastDeal = noDeal;
    CString lastProdId, lastAccount;
    int lastVol = 0, lastOffset = 4, lastCond = ' ', lastTT = 0, lastOT = 0;
    int left = 0, top = 0, width = 0, height = 0;

    // Settings that have no effect here, but are written back to the file unchanged.
    bool lockMatchPrice = true, show = false;
    std::vector<CString> fiveProd;
};

using QuickTradeSettings = std::array<CQTModeData4, 10>;

// Loads the settings. Missing or invalid values get their defaults.
QuickTradeSettings LoadQuickTradeSettings(const Path& file);
void SaveQuickTradeSettings(const QuickTradeSettings& settings, const Path& file);

// QuickTradeFiles: a user's settings files. Several users may share the file `shared`, but the choices and switches of
// one must not apply to the next: these are loaded from `person`.
struct QuickTradeFiles {
    Path shared, person;

    static QuickTradeFiles OfTradeUser();
    QuickTradeSettings Load() const;
    void Save(const QuickTradeSettings& settings) const;
};
