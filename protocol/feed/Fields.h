#pragma once

// Returned when a field, series or table has no value. Shown as "--".
constexpr int NO_VALUE = -2147483647 - 1;
constexpr double NO_DOUBLE = NO_VALUE;

// Stands for "at the market" where a bid or an ask is expected.
constexpr int MARKET_PRICE = 999999999;

// Field: one numbering for quotes, tick series, table columns and symbol attributes. A name that ends in 1 is the first
// of five levels, best first.
namespace Field {
enum : int {
    // Identity, day and state
    ID = 1,
    Name = 2,
    TradingDate = 3,
    State = 5,
    DeferredMatch = 12,
    Time = 47,
    ClassLetter = 109,
    SymbolType = 110,
    SubType = 111,
    Exchange = 112,
    FirstCalendarDate = 124,
    SecondCalendarDate = 125,
    Area = 136,  // such as "A-TW"; used in the addresses of web pages
    FullName = 155,
    EnglishShortName = 156,
    EnglishFullName = 157,
    ShortName = 164,
    LimitDate = 169,  // LimitDate, TableLimitUp and TableLimitDown come from the symbol table
    TableLimitUp = 170,
    TableLimitDown = 171,
    ColorClass = 172,
    TickDate = 535,
    Entitlement = 714,
    DelayMinutes = 715,  // how many minutes late the data are
    Decimals = 1005,
    SpreadRule = 1006,

    // Prices of the day
    Reference = 6,
    Open = 7,
    High = 8,
    Low = 9,
    LimitUp = 10,
    LimitDown = 11,
    Settlement = 39,
    Last = 48,
    Bid = 49,
    Ask = 50,
    Average = 77,
    Change = 78,
    ChangePercent = 79,
    PreviousTrade = 82,
    RatePair = 103,
    PreviousRate = 104,
    Trend = 126,
    SecondTrend = 168,
    Amplitude = 225,

    // Volumes and turnover
    PreviousVolume = 13,
    InnerVolume = 14,
    OuterVolume = 15,
    AfterHoursVolume = 16,
    Volume = 51,
    TotalVolume = 52,
    Side = 53,
    InnerShare = 80,
    EstimatedVolume = 96,
    VolumePerTrade = 119,
    TradingUnit = 128,
    TradedValue = 158,
    SharesPerUnit = 176,
    AverageVolume = 178,
    ShownUnit = 186,

    // Order book
    BidPrice1 = 17,
    BidVolume1 = 22,
    AskPrice1 = 27,
    AskVolume1 = 32,
    BookSide = 71,
    BookBidVolume = 72,
    BookBidAmount = 73,
    BookAskVolume = 74,
    BookAskAmount = 75,
    BestBidVolume = 101,
    BestAskVolume = 102,
    BidVolumeSum = 106,
    AskVolumeSum = 107,

    // Derived...: the best prices of a futures contract that follow from orders for spreads. Block...: the order book
    // for block trades.
    DerivedBid = 193,
    DerivedBidVolume = 194,
    DerivedAsk = 195,
    DerivedAskVolume = 196,
    BlockBidPrice1 = 397,
    BlockBidVolume1 = 402,
    BlockAskPrice1 = 407,
    BlockAskVolume1 = 412,

    // Emerging...: the order book of an emerging stock. Its volumes count whole trading units; the odd shares beyond
    // them have fields of their own.
    EmergingBidPrice1 = 670,
    EmergingBidVolume1 = 675,
    EmergingAskPrice1 = 680,
    EmergingAskVolume1 = 685,
    EmergingBidShares1 = 690,
    EmergingAskShares1 = 695,
    TotalOddShares = 1001,
    BidOddShares = 1002,
    AskOddShares = 1003,

    // Hong Kong's closing auction and cooling-off period
    AuctionReference = 520,
    AuctionLowerLimit = 521,
    AuctionUpperLimit = 522,
    IndicativePrice = 523,
    IndicativeVolume = 524,
    ImbalanceVolume = 525,
    ImbalanceDirection = 526,  // 'B' more to buy, 'S' more to sell, 'N' neither
    CoolingOffStart = 527,
    CoolingOffEnd = 528,
    CoolingOffReference = 529,
    CoolingOffLowerLimit = 530,
    CoolingOffUpperLimit = 531,

    // Market and order statistics
    BuyOrderVolume = 40,
    BuyOrderCount = 41,
    SellOrderVolume = 42,
    SellOrderCount = 43,
    StocksAtBid = 54,
    StocksAtAsk = 55,
    Advancing = 56,
    Declining = 57,
    Unchanged = 58,
    AtLimitUp = 59,
    AtLimitDown = 60,
    AdvancingTurnover = 61,
    DecliningTurnover = 62,
    LimitUpTurnover = 63,
    LimitDownTurnover = 64,
    UnchangedTurnover = 65,
    TradedVolume = 97,
    TradeCount = 98,
    OrderVolumeGap = 115,  // volume of the buy orders minus that of the sell orders; all gaps are formed in this way
    OrderCountGap = 116,
    VolumePerBuyOrder = 117,
    VolumePerSellOrder = 118,
    VolumePerOrderGap = 120,
    BuyMatchCount = 122,  // number of buy orders that were filled
    SellMatchCount = 123,
    NewHighs = 165,
    NewLows = 166,
    MatchCountGap = 311,
    FundTurnover = 347,
    StockTurnover = 348,
    CallWarrantTurnover = 349,
    PutWarrantTurnover = 350,
    LimitBuyOrderVolume = 351,  // LimitBuy... and LimitSell... count only orders at the day's highest or lowest price
    LimitBuyOrderCount = 352,
    LimitSellOrderVolume = 353,
    LimitSellOrderCount = 354,
    TradesAtBid = 722,
    TradesAtAsk = 723,

    // Odd lots, in shares
    OddBid = 226,
    OddAsk = 227,
    OddLast = 228,
    OddVolume = 229,
    OddDeferredMatch = 826,
    OddBidPrice1 = 827,
    OddBidVolume1 = 832,
    OddAskPrice1 = 837,
    OddAskVolume1 = 842,
    OddTrialTime = 847,
    OddTrialPrice = 848,
    OddTrialVolume = 849,
    OddReference = 850,
    OddHigh = 851,
    OddLow = 852,
    OddLimitUp = 853,
    OddLimitDown = 854,
    OddInnerVolume = 855,
    OddOuterVolume = 856,
    OddBidVolumeSum = 858,
    OddAskVolumeSum = 859,
    OddTotalVolume = 860,
    OddPriceGap = 861,
    OddTime = 862,
    OddChange = 863,
    OddChangePercent = 864,
    OddSide = 865,
    OddPreviousTrade = 867,
    OddTrialSide = 871,
    OddState = 872,

    // Simulated matching during the auctions
    SimulatedTime = 467,
    SimulatedPrice = 468,
    SimulatedVolume = 469,
    SimulatedTotalVolume = 470,
    SimulatedSide = 473,
    SimulatedChange = 479,
    SimulatedChangePercent = 480,

    // Futures, options, warrants
    OpenInterest = 37,
    OpenInterestChange = 38,
    Basis = 66,
    IntrinsicValue = 114,
    Delta = 137,
    Gamma = 138,
    Theta = 139,
    Vega = 140,
    Volatility = 141,
    ImpliedVolatility = 142,
    TheoreticalPrice = 143,
    Rho = 144,
    VolumePutCall = 145,
    OpenInterestPutCall = 146,
    StrikeRatio = 147,
    ImpliedStrikeRatio = 148,
    TimeValue = 151,
    ProductCode = 184,
    AnnualRate = 185,
    LastTradingDate = 211,
    PriceGap = 217,
    VolatilityParameter = 219,
    DaysToExpiry = 254,
    VolatilityIndex = 357,  // in points, not scaled by the symbol's decimals
    MinuteBasis = 644,

    // Company data
    EarningsPerShare = 130,
    MarketValue = 132,
    TurnoverShare = 159,
    AverageTurnoverShare = 177,
    NetWorthPerShare = 188,
    DividendPerShare = 189,
    LatestDividend = 190,
    LatestDividendDate = 191,  // yyyymmdd
    PriceEarningsRatio = 206,

    // Fields of the records in tick series (see TickSeries)
    BrokerCode = 68,
    BrokerVolume = 69,
    Bank = 99,
    RankedSymbol = 105,  // the symbol in this row of a ranking: as a number its SymbolHandle, as a text its ID
    TradeCode = 197,     // a character that tells the kind of trade
    // index of a special trade among all trades of the day; if it isn't among them, that of the next one
    TradeIndex = 198,
    BillSerial = 220,
    BillCategory = 221,       // kind of the bill, a number from 1 to 5
    BillTradeKind = 222,      // 1 outright, 2 with repurchase
    BillTenor = 223,          // days until the bill is due
    BillRemark = 224,         // a BillRemarkKind
    CombinationNumber = 417,  // equal in all legs of a block trade
    MinuteOpen = 511,
    MinuteHigh = 512,
    MinuteLow = 513,
    MinuteClose = 514,
    MinuteVolume = 515,
    MinuteTotalVolume = 517,
    MinuteOddPriceGap = 518,

    // The fields below come from real servers only: the embedded market does not send them.
    FurtherPrice = 83,              // the first of three prices with consecutive numbers
    StaticFirstCalendarDate = 182,  // calendar date on which the trading day begins, for symbols without a quote
    StaticSecondCalendarDate = 183,
    BidPrice6 = 231,  // bid on level 6 of the order book; the next four numbers are levels 7 to 10, as for AskPrice6
    AskPrice6 = 241,
    SecondLast = 268,
    SecondChange = 269,
    SecondChangePercent = 270,
};
}
