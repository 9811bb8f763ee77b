// The kinds of content that a tick pane can show. A view is registered by one line in its source:
//
//     static const TickView<CTickTSWnd> view{TickKind::Trades};
//
// Kinds without a view are offered nowhere.
#pragma once

#include "platform/core/String.h"

#include <memory>

class CStockAttr;
class CTickChildWnd;

// Page files and the menu configuration store these numbers.
namespace TickKind {
enum : int {
    Chart = 1,
    Quote = 2,
    Trades = 3,
    PriceVolumeTable = 4,
    PriceVolumeChart = 5,
    SupportAndResistance = 6,
    OrderBook = 7,
    KChart = 8,
    News = 9,
    BuyingPower = 12,
    OpeningOrders = 13,
    RelatedSymbols = 18,
    ComparedSymbols = 19,
    VolumeTable = 21,
    Market = 26,
    DerivedOrders = 28,
    BestBidAsk = 30,
    OddQuote = 31,
    PriceVolumeAnalysis = 37,
    HongKong = 38,
    Integrated = 39,
    IntegratedTwo = 40,
    MatchStatistics = 42,
    PastDay = 43,
    BlockSingles = 45,
    BlockTables = 46,
    PreMarket = 47,
    RelatedFutures = 49,
    TrialMatches = 50,
    MarketRules = 51,
    OddChart = 52,
    OddTrades = 53,
    Last = 53,
};
}

struct TickViewType {
    std::unique_ptr<CTickChildWnd> (*make)();
    // tells whether the view can show a symbol; null: it can show all
    bool (*isSymbolSupported)(const CStockAttr& symbol);
};

void RegisterTickView(int kind, TickViewType type);

template <class View>
struct TickView {
    explicit TickView(int kind, bool (*isSymbolSupported)(const CStockAttr&) = nullptr)
    {
        const auto make = []() -> std::unique_ptr<CTickChildWnd> { return std::make_unique<View>(); };
        RegisterTickView(kind, {make, isSymbolSupported});
    }
};

bool IsTickKindBuilt(int kind);
bool DoesTickViewSupport(int kind, const CStockAttr& symbol);
std::unique_ptr<CTickChildWnd> MakeTickView(int kind);  // null when the program has no view of this kind
CString GetTickKindCaption(int kind);                   // the name of a kind of content, such as "明細"

// Whether the symbol is a foreign stock with an analysis page of its own.
bool IsSpecialSubType16(int symbolType, int subType);
// True for a Hong Kong stock if the user has no live data: he gets neither the volumes of single trades nor the bids
// and asks below the best ones.
bool AreDetailsWithheld(const CStockAttr& symbol);

// The kinds that have a view, as the settings sheet lists them.
std::vector<int> GetTickKindsInDefaultOrder();
