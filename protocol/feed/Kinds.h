#pragma once

// The codes that client and servers share: exchanges, symbol types, trading states, series, tables.

namespace Exchange {
enum : int {
    Any = -1,
    Taiwan = 1,  // listed and over-the-counter stocks; BaseAttr::subExchange tells which
    Emerging = 2,
    TaiwanFutures = 3,
    Singapore = 4,
    Rates = 5,
    ForeignStocks = 6,
    HongKong = 7,
    Shanghai = 8,
    Shenzhen = 9,
    Japan = 11,
    UnitedStates = 12,
    London = 21,
    Germany = 22,
};
}

namespace SymbolType {
enum : int {
    Stock = 1,  // also funds and others that trade like stocks
    MarketIndex = 2,
    Index = 3,
    OrderIndex = 4,
    Futures = 6,
    DerivativesIndex = 8,
    Option = 9,
    QuantityIndex = 11,
    EmergingStock = 12,
    ForeignIndex = 15,
    ForeignStock = 16,
    Rate = 17,
    TextPage = 20,
    QuantityQuote = 26,  // a symbol whose quote gives the totals of all orders, as that of a QuantityIndex does
    BrokerQuoted = 27,
    BillRate = 31,
    BillTrades = 32,
};
}

namespace SubType {
enum : int {
    Common = 0,
    Spread = 1,  // for futures: a spread between two months, whose price can be 0 or negative
    Fund = 1,    // Fund, CallWarrant and PutWarrant are for SymbolType::Stock
    CallWarrant = 2,
    PutWarrant = 3,
    BlockTables = 9,      // for futures: a symbol that carries the block trades of all contracts
    HongKongStock = 201,  // for SymbolType::ForeignStock
};
}

// Values of Field::State.
namespace TradingState {
enum : char {
    Open = '0',
    Closed = '1',
    Halted = '2',
    CloseDeferred = '3',
    OpeningAuction = '4',
    BeforeOpen = '5',
    ClosingAuction = '6',
    OpenDeferred = '7',
    OtherAuction = '8',
    Simulated = '9',
};
}

// Values of Field::Side.
namespace TradeSide {
enum : char { Neither = '0', AtBid = '1', AtAsk = '2' };
}

// Values of Field::BookSide.
namespace OrderSide {
enum : char { Bid = '0', Ask = '1' };
}

// Values of Field::BillRemark. A correction or cancellation has the serial number of the trade that it changes.
namespace BillRemarkKind {
enum : int { Ordinary = 0, Correction = 1, Cancellation = 2 };
}

enum class Lot { Board, Odd };

namespace TickSeries {
enum : int {
    Trades = 1,
    Orders = 2,
    BookEntries = 3,
    StocksAtBidAsk = 4,
    AmountsAtBidAsk = 5,
    Breadth = 6,
    BreadthTurnover = 7,
    BookTotals = 8,
    BrokerQuotes = 9,  // for a Hong Kong stock: its queue of brokers, one broker number in each record
    Ranking = 10,
    // DetailTrades and the other Detail... series hold a single record: the newest one of the series that has the name
    // without "Detail".
    DetailTrades = 11,
    DetailStocksAtBidAsk = 12,
    DetailAmountsAtBidAsk = 13,
    DetailBookTotals = 14,
    DetailEffectiveBookTotals = 15,
    DetailWeightedBookTotals = 16,
    DetailBreadth = 17,
    DetailBreadthTurnover = 18,
    EffectiveBookTotals = 19,
    WeightedBookTotals = 20,
    OptionValues = 21,
    OptionStatistics = 22,  // statistics of an underlying and all its options
    DetailHighsLows = 23,
    HighsLows = 26,
    SpecialTrades = 28,
    MarketOrders = 33,
    FundOrders = 34,
    StockOrders = 35,
    CallWarrantOrders = 36,
    PutWarrantOrders = 37,
    VolatilityIndex = 38,
    BlockTrades = 39,
    BlockOrders = 40,  // sums of all orders for block trades
    CombinationTrades = 42,
    CombinationOrders = 43,
    AmountsAtBidAskWithoutWarrants = 44,
    BreadthWithoutWarrants = 45,
    StocksAtBidAskWithoutWarrants = 46,
    BreadthTurnoverWithoutWarrants = 47,
    SimulatedMatches = 48,  // for futures and options: results of an auction if it ended now
    TrialMatches = 49,      // for stocks: results of an auction if it ended now
    Minutes = 50,
    ChartMinutes = 51,
    BlockQuotes = 53,
    VolumeByPrice = 54,
    MinuteStatistics = 55,
    OddTrades = 58,
    OddTrialMatches = 59,
    OddMinutes = 60,
    OddPriceGap = 62,
};
}

// The data series that a chart can draw besides the price bars, with one record for each day or longer period.
namespace DataType {
enum : int {
    Margin = 1,
    ForeignInvestors = 2,
    InvestmentTrusts = 3,
    Dealers = 4,
    Institutions = 5,
    InstitutionShare = 6,
    DeclaredTransfers = 7,
    MarketValueAndProduct = 8,
    MajorPlayers = 9,
    Revenue = 10,
    InnerOuterVolume = 11,
    InnerOuterAverage = 12,
    OpeningOrders = 13,
    Orders = 14,
    AverageOrders = 15,
    AverageTrade = 16,
    Breadth = 17,
    LimitBreadth = 18,
    UpDownVolume = 19,
    MoneyFlow = 20,
    RealOrderRatio = 21,
    OpenInterest = 22,
    Basis = 23,
    IntrinsicValue = 24,
    RetailIndicator = 25,
    Strength = 26,
    ComparedSymbol = 27,  // another symbol, for comparison; the series' key begins with its ID: "ID,n"
    TimeValue = 28,
    Volatility = 29,
    Delta = 30,
    Gamma = 31,
    Theta = 32,
    Vega = 33,
    Rho = 34,
    TheoreticalPrice = 35,
    StrikeRatio = 36,
    ImpliedVolatility = 37,
    ImpliedStrikeRatio = 38,
    VolumePutCall = 39,
    OpenInterestPutCall = 40,
    EconomicFigure = 41,  // a figure of the economy; the series' key is its code in InfoTable::EconomicFigures
    Commodity = 57,
    ForeignFutures = 58,
    TradedValue = 59,
    BreadthAndVolume = 60,
    MarginUse = 61,
    BuyersAndSellers = 62,
    RawMaterial = 63,
    LargeTraders = 64,
    InstitutionContracts = 65,
    InstitutionOpenInterest = 66,
    ControllerPower = 67,
    Distribution = 68,
    RetailNet = 69,
    RealTraderNet = 70,
    ControllerNet = 71,
    BuyingByParty = 72,
    SellingByParty = 73,
    ControllerCost = 74,
    VolatilityIndex = 75,
    ForeignContracts = 76,
    ForeignOpenInterest = 77,
    SpecificTraders = 78,
    TrustContracts = 79,
    TrustOpenInterest = 80,
    DealerContracts = 81,
    DealerOpenInterest = 82,
    Lending = 88,
    LendingSales = 89,
    BidImpliedVolatility = 90,
    AskImpliedVolatility = 91,
    WarrantsInCirculation = 92,
    WarrantCirculationRatio = 93,
    VolumePerTrade = 94,
    DayTrades = 102,
    DayTradeAmounts = 103,
    HoldersBySize = 107,  // the key gives the range of holdings in lots: "from,to"
};
}

// DBBlock: numbers of the tables that the server keeps for each symbol.
namespace DBBlock {
enum : int {
    VolumeByPrice = 1,  // volume traded at each price in the nine days before today
    SupportAndResistance = 2,
    VolumeByPriceOfTenDays = 9,  // volume traded at each price in ten days, with today once it has closed
    Overview = 15,               // a text in HTML about the symbol
    FinishedDays = 16,
    Ratings = 17,
    RelatedProducts = 35,
    SectorMembers = 37,
    SectorPeers = 38,
    ExRights = 44,
    TradingSignals = 46,
    TradingDates = 47,    // a single text: the dates whose trades can be fetched, joined with ","
    RelatedFutures = 50,  // has the same columns as RelatedProducts
};
}

// The first text of an item in DBBlock::RelatedProducts: how the products are related. The last text holds their IDs,
// joined with ",".
namespace RelatedMark {
constexpr const char* Derived = "1";
constexpr const char* Compared = "2";
}  // namespace RelatedMark

// InfoTable: numbers of the tables that belong to no single symbol, such as the lists of brokers and sectors.
namespace InfoTable {
enum : int {
    EmergingBrokers = 1,  // columns: code, name, trading desk, telephone
    SupportAndResistanceKeys = 2,
    QuotingBrokers = 5,   // columns: code, name
    ColorClasses = 6,     // columns: number, name
    HongKongBrokers = 7,  // columns: first and last number, name
    EconomicFigures = 8,
    Commodities = 10,
    ForeignFutures = 11,
    Multipliers = 12,
    OptionProducts = 17,
    ArbitrageContracts = 21,
    RawMaterials = 24,
    Sectors = 26,
    StrategyMonths = 28,
};
}

// Further attributes of a symbol, each a text "V1=...;V2=...".
namespace ExtAttr {
enum : int {
    OptionContract = 3,  // its values: year, month, strike, "C" or "P"
    NoInnerOuterBar = 7,
    BookDepth = 8,
    Components = 10,
    TurnoverBase = 12,
    RelatedWarrants = 16,
    RelatedContract = 17,
    FurtherOptionSeries = 19,
    RelatedFutures = 21,
    SimulationWindows = 23,
    Underlying = 101,
};
}

namespace Relation {
enum : int { First = 1, Underlying = 3, Contracts = 4, SectorIndex = 6, SameLevel = 7, Last = 7 };
}

namespace GroupClass {
enum : int {
    Sectors = 1,
    SpecialLists = 3,
    Exchanges = 4,
    TextPages = Exchange::HongKong,
    AlertLists = 12,
    Further101 = 101,
    Further105 = 105
};
}
