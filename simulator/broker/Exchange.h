#pragma once

#include "simulator/broker/Money.h"

#include <algorithm>
#include <array>
#include <compare>
#include <optional>
#include <string>

namespace Broker {

struct Moment {
    int date = 0;  // yyyymmdd
    int time = 0;  // hhmmss

    auto operator<=>(const Moment&) const = default;
};

enum class ProductKind { Stock, Fund, Warrant, Future, MiniFuture, Call, Put, EmergingStock, ForeignStock };

// Product: the attributes of a traded symbol that do not change.
struct Product {
    std::string code;  // the trade code, such as "2330"
    std::string name;
    ProductKind kind = ProductKind::Stock;
    int lotSize = 1;     // shares in a lot
    int multiplier = 1;  // Money for each point, or for each dollar of the price
    Price strike = 0;
    int lastTradingDate = 0;  // last trading day of a future or option; 0 for all others
    Currency currency = Currency::TWD;

    bool IsSecurity() const { return kind <= ProductKind::Warrant || kind >= ProductKind::EmergingStock; }
    bool IsOption() const { return kind == ProductKind::Call || kind == ProductKind::Put; }
    bool IsFuture() const { return !IsSecurity() && !IsOption(); }
    bool AllowsCredit() const { return kind == ProductKind::Stock || kind == ProductKind::Fund; }
    Money ValueOf(Price price, Quantity quantity) const { return AmountOf(price * multiplier, quantity); }
    // FinalPrice returns the price at which an expired contract is settled if the index has closed at `index`. For a
    // future this is `index`; for an option it is the amount by which the option is in the money, or 0.
    Price FinalPrice(Price index) const
    {
        if (!IsOption())
            return index;
        return std::max<Price>(kind == ProductKind::Call ? index - strike : strike - index, 0);
    }
    bool ExpiresBefore(int date) const { return lastTradingDate != 0 && lastTradingDate < date; }
};

// Board: the order book in which an order is traded. Odd lots have one of their own.
enum class Board { Main, OddLots };

enum class Phase { BeforeOpen, Open, Halted, Closed };

// Level: a price of the order book. A quantity of 0: there is none.
struct Level {
    Price price = 0;
    Quantity quantity = 0;
};
using Levels = std::array<Level, 5>;  // best price first

// The prices and the order book of a product at one moment. A price of 0: none.
struct MarketView {
    int tradingDate = 0;
    Phase phase = Phase::BeforeOpen;
    Price reference = 0, limitUp = 0, limitDown = 0, last = 0;
    Price settlement = 0;  // settlement price; only of futures and options, after their close
    Levels bids, asks;
    Quantity lastQuantity = 0;
    Price underlying = 0;     // price of the underlying; only of options
    std::int64_t serial = 0;  // number of the symbol's last tick; changes with each new quote

    Price LastOrReference() const { return last != 0 ? last : reference; }
    bool HasLimits() const { return limitUp != 0; }
};

// All that the broker knows of the market.
class IExchange {
public:
    virtual ~IExchange() = default;

    virtual Moment Now() const = 0;
    virtual bool IsTradingDay(int date) const = 0;
    virtual int NextTradingDay(int date) const = 0;
    virtual std::optional<Product> FindProduct(const std::string& code) const = 0;
    virtual std::optional<MarketView> QuoteOf(const std::string& code, Board board = Board::Main) const = 0;
    virtual Price StepAt(const std::string& code, Price price) const = 0;

    // The last trading day of the contract that had this code on the date `listedOn`, even if it has expired since. 0:
    // not known.
    virtual int LastTradingDateOf(const std::string& code, int listedOn) const = 0;

    // The close of the index that all futures and options are written on; nothing until that day has closed.
    virtual std::optional<Price> IndexCloseOn(int date) const = 0;

    // The price of one dollar of the currency in NT$; 0: not known.
    virtual Price RateOf(Currency currency) const = 0;
};

}  // namespace Broker
