#pragma once

#include "simulator/broker/Ledger.h"

namespace Broker {

// HoldingGroup: one part of a holding, such as the shares that were bought on margin. Holding::Group lists the parts.
struct HoldingGroup {
    Quantity yesterday = 0, balance = 0;
    // today's quantities; the ordered ones include what has been filled
    Quantity buyOrdered = 0, bought = 0, sellOrdered = 0, sold = 0;
    // What the shares cost, and how much of this is the customer's own money. For odd shares both are part of
    // Holding::Custody.
    Money cost = 0, tied = 0;

    bool operator==(const HoldingGroup&) const = default;
};

struct Holding {
    enum Group { Custody, Margin, Short, Odd, GroupCount };

    Product product;
    std::array<HoldingGroup, GroupCount> groups;
    Money cost = 0;
    Price price = 0;   // current market price
    Money value = 0;   // market value, less that of shares sold short
    Money equity = 0;  // the customer's own money in the position, and its gain

    Money Loan() const { return groups[Margin].cost - groups[Margin].tied; }  // money borrowed for margin purchases
    Money Pledge() const { return groups[Short].tied; }  // the customer's own money for short sales
};

// OpenInterest: the position in one future or option on one side.
struct OpenInterest {
    Product product;
    Side side = Side::Buy;
    Quantity quantity = 0;
    Price averagePrice = 0;
    Price price = 0;  // current market price
    Money gain = 0;
    Money margin = 0;
    Quantity yesterday = 0;
    Money cost = 0;
    Opening newestOpening;
};

// ListedInterest: a line in the broker's list of positions. It stands for two contracts that were opened together, or
// for a single one.
struct ListedInterest {
    OpenInterest first, second;

    bool HasTwoLegs() const { return second.quantity > 0; }
    TradeType GetTradeType() const;
    bool IsPaidInFull() const;  // true when the position cannot lose more money than it ties up
};

struct Settlement {
    int tradeDate = 0, payDate = 0;
    Money net = 0;  // sum to be paid; positive: to the customer
    int age = 0;    // trading days since the trade
    Currency currency = Currency::TWD;
};

// All that an account holds, valued at the market.
struct Statement {
    int tradeDate = 0;
    Money cash = 0, reserved = 0;      // cash, reserved and equity: in NT$, without foreign currencies
    Money equity = 0;                  // worth of the account: cash, money tied up in positions, and their gain
    std::map<Currency, Purse> purses;  // currencies that the account has
    std::vector<Holding> holdings;
    std::vector<OpenInterest> openInterest;
    std::vector<ListedInterest> listedInterest;  // openInterest as the customer sees it; a pair is one entry
    std::vector<OpenInterest> carriedInterest;   // positions that were open when the day began, at its reference prices
    std::vector<Settlement> settlements;         // payments that are due on tradeDate or later
    std::vector<Plan> plans;
    std::vector<Subscription> subscriptions;
    std::vector<FinalSettlement> finalSettlements;
    std::vector<Withdrawal> withdrawals;
    std::map<std::string, Price> notedCosts;

    // Money that can be withdrawn. Proceeds of sales do not count before they are settled, and losses of open contracts
    // are deducted.
    Money Withdrawable(Currency currency) const;
};

// AccountPast: what an account did on finished days.
struct AccountPast {
    std::vector<Movement> movements;
    std::vector<DayEnd> dayEnds;
    std::vector<Plan> plans;
};

// Sold calls, and the shares of the index fund that cover them. The shares do not lower the margin.
struct CoveredCall {
    Product call, fund;
    Quantity contracts = 0, shares = 0;
    Money cost = 0;  // cost of the shares
};

std::vector<CoveredCall> CoveredCallsOf(const Statement& securities, const Statement& derivatives);

Statement StatementOf(const Account& account, const CLedger& ledger, const IExchange& exchange);

}  // namespace Broker
