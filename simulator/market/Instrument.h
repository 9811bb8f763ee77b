#pragma once

#include "protocol/feed/Events.h"
#include "protocol/feed/History.h"
#include "simulator/catalog/Listing.h"
#include "simulator/market/QuoteRules.h"
#include "simulator/market/Random.h"

#include <atomic>
#include <mutex>

class CInstrument;

// Motion: what moves a symbol's price and volume through the day.
struct Motion {
    // Two sequences of random numbers, for trades and for order books. So the trades stay the same in hours for which
    // the market makes no order books.
    CRandom trades;
    CRandom book;
    std::uint64_t waveSeed = 0;  // seed that decides when the symbol trades more than usual
    double walk = 0;             // how far the symbol has moved by itself today, as a logarithm
    // The part of the price's move that was planned for the day, such as a rise to the limit, as a logarithm.
    double story = 0;
    double offset = 0;  // added to the fair price, for example after a tester has moved the price
    double tradeSize = 1;
    int openInterestChange = 0;
    int walkedUntil = 0;  // second of the day up to which `walk` has been drawn
    int haltsAt = -1;     // second of the day at which a short halt begins
    bool isHalted = false;
};

// Past: the symbol's days before today.
struct Past {
    int firstDate = 0;       // date on which the symbol was first traded here; earlier days are made up
    int firstReference = 0;  // reference price on `firstDate`, to which the made-up days lead
    double usualTrades = 0;  // usual trades of a day; for an index, usualTrades and usualLots are those of its members
    double usualLots = 0;
    std::vector<VELHistData> finishedDays;
    std::vector<QuoteSnapshot> lastDays;  // the newest finished days with all their trades
};

// CInstrument: a symbol of the market. Any thread may read it: each reader gets a snapshot, under the instrument's own
// lock. Only the market writes, under the services' lock, so it may read without the instrument's lock.
class CInstrument {
public:
    using Row = std::initializer_list<std::pair<int, double>>;

    explicit CInstrument(Listing listing);

    // For readers on any thread
    SharedAttr ShareAttr() const;
    std::shared_ptr<const Profile> ShareProfile() const;
    QuoteSnapshot Snapshot() const;
    MinuteSeries Minutes(Lot lot) const;
    FieldSeries Series(int series) const;
    Past GetPast() const;

    // For the market only
    const BaseAttr& Attr() const { return *m_attr; }
    const Profile& GetProfile() const { return *m_profile; }
    const Quote& Current(Lot lot = Lot::Board) const { return Of(lot).quote; }
    bool HasOddLots() const { return m_attr->oddSessions[0] > 0; }
    bool HasPast() const { return m_past.firstDate != 0; }

    void Relist(Listing listing);
    void ForgetPast();
    void Retire();  // takes an expired contract out of trading; its last quote and day bars stay
    void OpenDay(const Quote& quote);
    // Sets the usual trades and lots of a day, but only on the symbol's first day.
    void SetUsualDay(double trades, double lots);
    void CloseDay();
    void Publish(Lot lot, const Quote& quote, const Trade* trade = nullptr);
    void SetFurther(std::shared_ptr<const FieldValues> values);
    void AppendRow(int series, Row row);
    void ReplaceRows(int series, FieldSeries rows);

    std::atomic<bool> isListed = true;  // false once a contract has expired
    std::atomic<bool> isWatched = false;

    // For the market only: no reader sees these members.
    Motion motion;
    CInstrument* source = nullptr;
    std::vector<CInstrument*> members;
    std::vector<CInstrument*> mirrors;
    SeriesSet changedSeries;
    bool hasChanged = false;
    bool hasNewTicks = false;

private:
    struct LotDay {
        Quote quote;
        GrowingSeries<Trade> trades;
        mutable CMinuteBuilder minutes;  // the day's minute bars, made from the trades when somebody first reads them
    };

    struct Rows {
        std::vector<int> fields;
        GrowingSeries<double> values;
    };

    const LotDay& Of(Lot lot) const { return lot == Lot::Board ? m_board : m_odd; }

    mutable std::mutex m_mutex;
    SharedAttr m_attr;
    std::shared_ptr<const Profile> m_profile;
    LotDay m_board;
    LotDay m_odd;
    std::shared_ptr<const FieldValues> m_further;
    std::map<int, Rows> m_series;
    Past m_past;
};
