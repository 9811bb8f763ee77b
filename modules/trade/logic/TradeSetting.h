// The user's trade settings.
#pragma once

#include "modules/trade/logic/Order.h"
#include "platform/core/Files.h"

// Trade settings for one market.
struct CTPSettingType {
    enum ClickDirection : int { SameSide = 0, OtherSide = 1, NoSide = 2 };
    enum BarPrice : int { Last = 0, OwnSide = 1, OppositeSide = 2 };

    int clickDirection = SameSide;
    int defaultSide = NyT_BS::None;
    int defaultPieces = 1, defaultShares = 1;
    int barPrice = Last;
};

// Limits that the user puts on his own orders.
struct CTradeSafeSetting {
    enum StockRule : int {
        MaxUnits = 0x01,
        MaxAmount = 0x02,
        PriceBan = 0x04,
        CreditBan = 0x08,
        ExcludedList = 0x10,
        OnlyList = 0x20
    };
    enum Ban : int { LimitUp = 0x1, LimitDown = 0x2, MarginPurchase = 0x4, ShortSale = 0x8 };
    enum FuturesRule : int { DefaultOffset = 0x04 };
    enum FuturesCondition : int { Automatic = 0x1, DayTrade = 0x2 };
    static constexpr int amountUnit = 10'000;  // `maxAmount` counts in units of this many NT$

    int stockMask = 0, futuresMask = 0, subBrokerageMask = 0, warningMask = 0;
    int maxUnits = 0, maxContracts = 0, maxAmount = 0;
    int settlementCurrency = 0;
    int marginQuota = 0, shortQuota = 0;
    int bans = 0, futuresCondition = 0;
    std::vector<CString> excludedProducts, onlyProducts;

    static constexpr int anyRule = ~0;
    // The text of the first limit in `rules` that the order breaks; empty: none.
    CString FindBreach(const COrder& newOrder, int rules = anyRule) const;
    bool Allows(const COrder& newOrder) const { return FindBreach(newOrder).empty(); }
    std::optional<int> GetDefaultOffset() const;  // the user's NyT_OFFSET for new futures orders; nullopt: none
};

// What an order window does after an order: which fields it clears, and whether it asks for confirmation.
namespace AfterOrder {
enum : int {
    NoConfirmation = 0x0400,
    AnyNoConfirmation = 0x0401,  // all bits that mean "without confirmation", the one of older files, too
    ClearSide = 0x0002,
    ResetCondition = 0x0010,
    ResetOffset = 0x0020,
    ClearQuantity = 0x0100,
    ClearPrice = 0x0200,
    ClearAllSecurities = 0x1000,
    ClearAllDerivatives = 0x2000,
    ClearAllSubBrokerage = 0x4000,
};
}

struct CTradePriceSetting {
    enum EntrySurface : int { OrderBar = 0, MiniWindow = 1, PageEntry = 2, QuickWindows = 3 };
    enum OddSurface : int { AlwaysSecurities = 0, AlwaysOdd = 1, ByQuote = 2 };

    int entrySurface = OrderBar;
    int oddSurface = ByQuote;
    int afterSecurities = 0, afterFutures = 0, afterOptions = 0, afterSubBrokerage = 0;
    bool showsLoginAlert = false;
    bool priceToOrder = true, splitsOddLots = false;
    int tradeBarPaneType = 0;
    CTradeSafeSetting safety;
    std::map<int, CTPSettingType> markets = {{NyT_DEAL::Securities, {}},
                                             {NyT_DEAL::Futures, {}},
                                             {NyT_DEAL::Options, {}},
                                             {NyT_DEAL::SubBrokerage, {}},
                                             {NyT_DEAL::Emerging, {}}};

    // Returns the trade settings for a `dealType`; null if it has none. Combinations have the settings of their legs.
    const CTPSettingType* GetTPSettingType(int dealType) const;
    CTPSettingType* GetTPSettingType(int dealType);
    int GetAfterOrderWord(int dealType) const;

    bool SkipsConfirmation(int dealType) const { return GetAfterOrderWord(dealType) & AfterOrder::AnyNoConfirmation; }
    void SetSkipsConfirmation(bool skips);  // sets for all markets whether orders are sent without confirmation

    // Takes over the settings that affect which orders are sent: limits, confirmations, and which side a click on a
    // price means.
    void TakePersonal(const CTradePriceSetting& person);

    void Init() { *this = {}; }

    // Reads the settings from a file. Returns the defaults if the file is missing or damaged. A damaged file is renamed
    // and reported to the user.
    static CTradePriceSetting Load(const Path& file);
    bool Save(const Path& file) const;
};
