#pragma once

#include "simulator/market/Breadth.h"
#include "simulator/market/InstrumentTable.h"
#include "simulator/market/TradingFloor.h"

// CStatistics: everything that follows from other prices, such as indices, market statistics, basis and option values.
class CStatistics {
public:
    static constexpr int INTERVAL_SECS = 5;

    CStatistics(CPriceModel& model, CTradingFloor& floor, COutbox& outbox);

    void OpenDay(const CInstrumentTable& table, std::uint64_t seed, int date);

    // FollowMembers sets the index level of the price model to the level that results from the fair prices of the
    // index's members.
    void FollowMembers();

    // Adds a record to each series of the statistics.
    void Record(int seconds);

    // Records only the trades of the indices, which are kept even for a day that is passed through quickly.
    void RecordIndexTrades(int seconds);

    // Copies the newest values of the statistics into the quotes.
    void Show();

private:
    struct OptionFigures;

    // For several kinds of symbols (Statistics.cpp)
    bool AreBooksFresh(int seconds) const;
    void RecordBooks(int seconds);
    void RecordTrialMatches(int seconds);
    void RecordBook(CInstrument& instrument, int series, const WaitingOrders& book, int seconds);
    void RecordOrders(CInstrument& instrument, int series, const Activity& traded, const WaitingOrders& waiting,
                      int seconds);
    static void CopyNewestRow(const CInstrument& instrument, int series, FieldValues& values);
    static double Level(const CInstrument& instrument);

    // For indices (IndexStatistics.cpp)
    void RecordIndex(CInstrument& index, int seconds);
    MarketBreadth WithWarrants(const CInstrument& index, MarketBreadth stocks) const;
    void TradeIndex(CInstrument& index, const MarketBreadth& stocks, const MarketBreadth& withWarrants, int seconds);
    void RecordBreadth(CInstrument& index, const MarketBreadth& breadth, std::array<int, 4> series, int seconds);
    void RecordMemberBooks(CInstrument& index, const MemberBooks& books, int seconds);
    void RecordMarket(CInstrument& index, const MarketBreadth& stocks, const WaitingOrders& stockBooks, int seconds);
    void RecordIndexWithoutMembers(CInstrument& index, int seconds);
    std::vector<CInstrument*> OthersOf(const CInstrument& index, int subType) const;
    double TurnoverOfOthers(const CInstrument& index, int subType) const;
    // The newest market statistics of an index; empty for all other symbols.
    static FieldValues NewestBreadth(const CInstrument& instrument);
    void ShowMarket(CInstrument& index);
    void ShowDetail();

    // For futures, options and warrants (ContractStatistics.cpp)
    void RecordContracts(int seconds);
    void RecordOption(CInstrument& option, int seconds);
    void ShowContracts();
    OptionFigures FiguresOf(const CInstrument& option) const;
    double PutCallPercent(int Quote::*figure) const;

    // For block trades (BlockTrades.cpp)
    void RecordBlockTrades(int seconds);
    void RecordBlockTrade(CInstrument& contract, int seconds, CRandom& random);
    void RecordCombination(int seconds, CRandom& random);
    CInstrument& DrawBlockContract(CRandom& random) const;
    static bool HasBlockTrades(const BaseAttr& attr);
    void AddBlockBook(const CInstrument& contract, FieldValues& values) const;
    void ShowBlockTables();

    // For Hong Kong (HongKongRules.cpp)
    void ShowHongKong();

    CPriceModel& m_model;
    CTradingFloor& m_floor;
    COutbox& m_outbox;
    std::uint64_t m_noiseSeed = 0;
    int m_date = 0;
    const CInstrumentTable* m_table = nullptr;
    CInstrument* m_market = nullptr;
    CInstrument* m_otc = nullptr;
    CInstrument* m_detail = nullptr;
    CInstrument* m_nearFutures = nullptr;
    CInstrument* m_blockTables = nullptr;

    // Today's instruments by kind, without the made-up ones.
    std::vector<CInstrument*> m_indices;
    std::vector<CInstrument*> m_indicesWithoutMembers;
    std::vector<CInstrument*> m_tradable;
    std::vector<CInstrument*> m_contracts;  // futures, options and warrants
    std::vector<CInstrument*> m_fundsAndWarrants;
    std::vector<CInstrument*> m_turnoverParts;
    std::vector<CInstrument*> m_blockContracts;
    std::vector<CInstrument*> m_hongKong;  // indices, stocks, futures and text pages
};
