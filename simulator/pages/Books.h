// What the pages that tell about an account answer from, and the kinds of rows they make of it.
#pragma once

#include "simulator/pages/Markup.h"
#include "simulator/pages/Pages.h"

namespace Pages {

using Orders = std::vector<Broker::Order>;

// One account at one moment.
struct Books {
    const Visit& visit;
    CValues row;  // of the request
    std::string account;
    Broker::Statement statement;
    Orders orders;  // of the days that the page is about
    int firstDate = 0, lastDate = std::numeric_limits<int>::max();
};

enum class Days { Today, All };

// The account is one that the sender may use.
Books BooksOf(const Visit& visit, const std::string& account, Days days);

CString Data(const Books& books, cstr rows, Attributes more = {});

using FillUser = std::function<void(const Broker::Order&, const Broker::OrderStep& fill, std::size_t index)>;
void ForEachFill(const Orders& orders, const FillUser& use);

// Securities
CString HoldingRows(const Books& books);
CString CreditRow(const Books& books);
CString PositionListRows(const Books& books);
CString CreditRatioRows(const Books& books);
CString UnrealisedGainRows(const Books& books);
CString TransactionRows(const Books& books);
CString SettlementRows(const Books& books);

// Futures and options
CString PositionRows(const Books& books);
CString CarriedPositionRows(const Books& books);
CString PositionSumRows(const Books& books);
CString ClosedPositionRows(const Books& books);
CString CoveredCallRows(const Books& books);
CString MarginRows(const Books& books);

// What the broker keeps for later
CString ConditionalOrderRows(const Books& books);
CString SlicedOrderRows(const Books& books);
CString SubscriptionRows(const Books& books);

}  // namespace Pages
