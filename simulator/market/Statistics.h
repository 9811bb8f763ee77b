#pragma once

#include "simulator/market/InstrumentTable.h"
#include "simulator/market/TradingFloor.h"

// Everything that is worked out from other prices: indices, market statistics, basis, option values.
class CStatistics {
public:
    static constexpr int INTERVAL_SECS = 5;

    CStatistics(CPriceModel& model, CTradingFloor& floor, COutbox& outbox);

    void OpenDay(const CInstrumentTable& table, std::uint64_t seed, int date);

    // Gives the model the index that the members' fair prices make.
    void FollowMembers();

    // Adds a record to each series.
    void Record(int seconds);

    // Shows the newest values as fields.
    void Show();

private:
    struct Totals;

    Totals SumUp(const CInstrument& index) const;
    void RecordIndex(CInstrument& index, int seconds);
    void RecordBreadth(CInstrument& index, const Totals& totals, int seconds);
    void RecordMarket(CInstrument& index, const Totals& totals, int seconds);
    void RecordOrders(CInstrument& instrument, int series, double volume, double trades, int seconds);
    void RecordOption(CInstrument& option, int seconds);
    void ShowMarket(CInstrument& index);
    void ShowDetail();
    void ShowContract(CInstrument& contract);
    FieldValues OptionFields(const CInstrument& option) const;

    CPriceModel& m_model;
    CTradingFloor& m_floor;
    COutbox& m_outbox;
    std::uint64_t m_noiseSeed = 0;
    int m_date = 0;
    CInstrument* m_market = nullptr;
    CInstrument* m_otc = nullptr;
    CInstrument* m_detail = nullptr;
    CInstrument* m_nearFutures = nullptr;
    std::vector<CInstrument*> m_indices;
    std::vector<CInstrument*> m_contracts;  // and warrants
    std::vector<CInstrument*> m_funds;
    std::vector<CInstrument*> m_sectorsAndMembers;
};
