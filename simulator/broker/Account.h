#pragma once

#include "simulator/broker/Event.h"

#include <deque>
#include <map>
#include <tuple>

namespace Broker {

enum class AccountKind { Securities = 1, Futures = 2, SubBrokerage = 3 };

struct AccountTerms {
    const char* id;
    AccountKind kind;
    const char* title;
    const char* messageId;    // ID of the message that pushes reports; empty: none are pushed
    int rollOverTime;         // the time (hhmmss) from which on orders belong to the next trading day
    const char* bankAccount;  // bank account of the customer, to which withdrawals are paid
    std::array<Money, std::size(currencyCodes)> startMoney;  // money that a new account gets, by currency
    // The user to whom the account belongs; empty: all users who have none of their own.
    std::string_view owner = {};
    bool mayUseTouchOrders = true;

    bool IsOf(std::string_view user) const;
};

constexpr AccountTerms accountTerms[] = {
    {"SIM0-0000001", AccountKind::Securities, "模擬證券", "M1", 143000, "80700000000011", {10'000'000}},
    {"SIM0-1000001", AccountKind::Futures, "模擬期權", "M2", 150000, "80700000000029", {2'000'000}},
    {"SIM0-2000001",
     AccountKind::SubBrokerage,
     "模擬複委託",
     "M3",
     163000,
     "80700000000037",
     {0, 2'000'000'00, 300'000'00}},
    {"SIM0-0000002", AccountKind::Securities, "模擬證券", "M1", 143000, "80700000000045", {5'000'000}, "demo2"},
    {"SIM0-1000002", AccountKind::Futures, "模擬期權", "M2", 150000, "80700000000053", {1'000'000}, "demo2", false},
    {"SIM0-0000003", AccountKind::Securities, "模擬證券", "M1", 143000, "80700000000061", {5'000'000}, "several"},
    {"SIM0-0000004", AccountKind::Securities, "模擬證券", "M1", 143000, "80700000000079", {5'000'000}, "several"},
    {"SIM0-1000003", AccountKind::Futures, "模擬期權", "M2", 150000, "80700000000087", {1'000'000}, "several"},
    {"SIM0-1000004", AccountKind::Futures, "模擬期權", "M2", 150000, "80700000000095", {1'000'000}, "several"},
};

int TradeDateOf(const AccountTerms& account, const IExchange& exchange);
int PayDateOf(int tradeDate, const IExchange& exchange);

// Position: holdings of a product on one side.
struct Position {
    Product product;
    Quantity quantity = 0;
    Quantity yesterday = 0;
    Quantity reserved = 0;      // held back for open orders
    Quantity dayTradeable = 0;  // bought today and not sold since
    Money cost = 0;             // value of the trades that opened the position
    Money tied = 0;  // the customer's own money in the position: the full price, a share of it, or the margin
    Money yesterdayCost = 0, yesterdayTied = 0;
    std::deque<Opening> openings;  // the fills that opened the position, oldest first; only for futures and options

    Quantity Free() const { return quantity - reserved; }
    Price AveragePrice() const;
};

struct PositionKey {
    std::string code;
    Book book = Book::Own;
    Side side = Side::Buy;

    auto operator<=>(const PositionKey&) const = default;
};

// Combination: a pair of contracts that one order has opened. Both contracts are also part of the account's positions.
// When contracts are closed alone, those that belong to no pair go first.
struct Combination {
    std::array<PositionKey, 2> contracts;
    Quantity quantity = 0;
    Money relief = 0;  // how much less money the pair ties up than its two contracts alone
};

// Lowers the margins of two contracts that are held as a pair: first that of the sold one, then that of the other.
void TakeRelief(Money& sold, Money& other, Money relief);

// Subscription to new shares. Their price is reserved until they are allotted.
struct Subscription {
    int id = 0;
    std::string cid;
    Product product;
    Quantity quantity = 0;
    Price price = 0;
    int tradeDate = 0, allotDate = 0;
    Money fee = 0;
    bool isAllotted = false, isCancelled = false;

    bool IsPending() const { return !isAllotted && !isCancelled; }
};

// Withdrawal: its money is reserved, and is paid out when the trade date ends.
struct Withdrawal {
    enum class State { Asked = 1, Paid = 2, Cancelled = 4 };

    int id = 0;
    std::string cid, source;
    Currency currency = Currency::TWD;
    Money amount = 0;
    int tradeDate = 0;
    Moment created, updated;
    State state = State::Asked;
};

// A change of an account's cash, with the balance after it.
struct Movement {
    Event::Kind cause = Event::Kind::Deposited;
    Moment when;
    int tradeDate = 0;
    Currency currency = Currency::TWD;
    Money amount = 0, balance = 0;
};

struct DayEnd {
    int tradeDate = 0;
    Money cash = 0, equity = 0;
};

// The money of an account in one currency.
struct Purse {
    Money cash = 0;                       // the account's money, including payments for trades that are not settled yet
    Money reserved = 0;                   // held back for open orders, subscriptions and withdrawals
    std::map<int, Money> netByTradeDate;  // still to be paid for the trades of each date; positive: to the customer
    bool isOpened = false;

    Money Available() const { return cash - reserved; }
};

// A position that was closed by the expiry of its contract.
struct FinalSettlement {
    Leg leg;  // the expired contract, with the side that closes the position
    Price price = 0;
    Closing closing;
    Money fee = 0, tax = 0;
    Moment when;
};

// Money and positions of one account. Shares, credit, futures and options follow one rule:
// opening ties money up, closing frees it together with the gain.
struct Account {
    const AccountTerms* terms = nullptr;
    int tradeDate = 0;
    std::array<Purse, std::size(currencyCodes)> purses;
    std::map<PositionKey, Position> positions;
    std::vector<Combination> combinations;  // oldest first
    std::map<std::string, int> oidByCid;
    std::map<int, Subscription> subscriptions;  // subscriptions to new shares, by id
    std::map<int, Withdrawal> withdrawals;
    // cost of a share by product, as the customer has noted it; changes no money
    std::map<std::string, Price> notedCosts;
    std::vector<FinalSettlement> finalSettlements;
    std::vector<Movement> movements;
    std::vector<DayEnd> dayEnds;

    Purse& In(Currency currency) { return purses.at(static_cast<std::size_t>(currency)); }
    const Purse& In(Currency currency) const { return purses.at(static_cast<std::size_t>(currency)); }

    // Returns the position that an order for this leg can close, such as the shares for a sale. Empty: there is none.
    const Position& Against(const Leg& leg) const;

    // How much of a fill of this leg closes an opposite position. The rest opens a new one.
    Quantity ClosedBy(const Leg& leg, Quantity quantity) const;

    void Reserve(const Order& order, int sign);
    void Open(const Leg& leg, const Opening& opening, Price tiePerUnit);
    // Returns the money that is needed to close `closed` contracts if some of them belong to pairs. The other contract
    // of each such pair then ties up its full money again.
    Money NeededToPart(const Leg& leg, Quantity closed) const;

    Closing Close(const Leg& leg, Quantity quantity, Price price);
    void Combine(const std::array<Leg, 2>& legs, Quantity filled, const std::array<Closing, 2>& closings, Price relief);
    void Part(Combination& combination, Quantity quantity);
    void SplitBrokenCombinations();
    void BeginDay(int date);
};

}  // namespace Broker
