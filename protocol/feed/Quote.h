#pragma once

#include "protocol/feed/SharedSeries.h"
#include "protocol/feed/Symbols.h"

#include <optional>

// Prices are scaled by the symbol's decimals and times are seconds of the day. Volumes count lots
// or contracts; those of odd lots count shares, those of indices 10,000 dollars of turnover.

struct BookLevel {
    int price = NO_VALUE;
    int volume = NO_VALUE;
    bool operator==(const BookLevel&) const = default;
};

using BookSide = std::array<BookLevel, 5>;  // best first

// The best price without orders at the market, which stand first in the book. NO_VALUE when there are no other orders.
int FindBestPrice(const BookSide& levels);

// SimulatedMatch: the result of an auction if it ended now.
struct SimulatedMatch {
    int time = NO_VALUE;
    int price = NO_VALUE;
    int volume = NO_VALUE;
};

struct Quote {
    int tradingDate = 0;  // yyyymmdd
    char state = TradingState::BeforeOpen;
    char side = TradeSide::Neither;
    int time = NO_VALUE;  // time of the last trade
    int reference = NO_VALUE;
    int limitUp = NO_VALUE;
    int limitDown = NO_VALUE;
    int open = NO_VALUE;
    int high = NO_VALUE;
    int low = NO_VALUE;
    int last = NO_VALUE;
    int previousTrade = NO_VALUE;
    int average = NO_VALUE;
    int settlement = NO_VALUE;
    int volume = NO_VALUE;  // volume of the last trade
    int totalVolume = 0;
    int previousVolume = 0;
    int innerVolume = 0;
    int outerVolume = 0;
    int tradeCount = 0;
    int openInterest = NO_VALUE;
    double tradedValue = 0;  // dollars
    double priceTimesVolume = 0;
    BookSide bids;
    BookSide asks;
    SimulatedMatch simulated;
    std::array<char, 13> trend{};  // the latest price moves, newest last: U up, E equal, D down; ends with a zero

    bool HasTraded() const { return last != NO_VALUE; }
    int LastOrReference() const { return HasTraded() ? last : reference; }
};

struct Trade {
    int time;
    int price;
    int volume;
    int totalVolume;
    int bid;
    int ask;
    char side;
    bool operator==(const Trade&) const = default;
};

// The trades of one minute, with the day's running totals at its end.
struct Minute {
    int time;  // first second of the minute
    int open;
    int high;
    int low;
    int close;
    int volume;
    int totalVolume;
    int average;
    int innerVolume;
    int outerVolume;
    int tradesAtBid;
    int tradesAtAsk;
    bool operator==(const Minute&) const = default;
};

// The minutes of a day in which there were trades. `current` is kept apart because new trades still change it.
struct MinuteSeries {
    SharedSeries<Minute> finished;
    std::optional<Minute> current;

    int size() const { return finished.size() + current.has_value(); }
    const Minute& operator[](int index) const { return index < finished.size() ? finished[index] : *current; }
};

// A series whose records are rows of numbered fields.
struct FieldSeries {
    std::vector<int> fields;
    SharedSeries<double> values;  // the fields of the first row, then those of the second, and so on

    int size() const { return fields.empty() ? 0 : values.size() / static_cast<int>(fields.size()); }
    double Get(int index, int field) const;  // NO_DOUBLE for an unknown record or field
};

using FieldValues = std::map<int, double>;

// QuoteSnapshot: the data of a symbol at one instant. Cheap to take, and never changes afterwards.
struct QuoteSnapshot {
    SharedAttr attr;  // null: unknown symbol
    Quote quote;
    SharedSeries<Trade> trades;
    std::optional<Quote> oddQuote;
    SharedSeries<Trade> oddTrades;
    // further fields, such as statistics, basis and option values; may be null
    std::shared_ptr<const FieldValues> further;

    // FurtherField returns the value of `field` from `further`, or if it is not there from attr->numbers. NO_DOUBLE:
    // neither has the field.
    double FurtherField(int field) const;
};

// Sums up the trades of each minute as they come in.
class CMinuteBuilder {
public:
    // Returns the minutes of the day. `trades` is the whole day so far; only what is new is read.
    MinuteSeries Update(const SharedSeries<Trade>& trades);

private:
    void StartMinute(const Trade& trade);
    void Add(const Trade& trade);

    GrowingSeries<Minute> m_finished;
    std::optional<Minute> m_current;
    int m_tradesRead = 0;
    double m_priceTimesVolume = 0;
};
