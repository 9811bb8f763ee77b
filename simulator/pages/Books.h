// The data for pages about an account, and the functions that write the rows of these pages.
#pragma once

#include "simulator/pages/Markup.h"
#include "simulator/pages/Pages.h"

namespace Pages {

using Orders = std::vector<Broker::Order>;

// Books: an account at one moment, and the request that asks about it.
struct Books {
    const Visit& visit;
    CValues row;  // the values that the request has sent
    std::string account;
    Broker::Statement statement;
    Orders orders;  // the orders of the days that the page is about
    int firstDate = 0, lastDate = std::numeric_limits<int>::max();
    Broker::AccountPast past;  // the account's finished days; filled only for Days::All

    const Broker::AccountTerms& Terms() const;
    bool Covers(int date) const { return date >= firstDate && date <= lastDate; }
};

// The customer's bank. The broker itself uses the same one.
constexpr const char* bankNumber = "807";
constexpr const char* bankName = "模擬銀行";

enum class Days { Today, Listed, All };  // Listed: those of CBroker::ListedOrdersOf

// BooksOf returns the data of an account. Throws PageError unless the sender may use this account.
Books BooksOf(const Visit& visit, const std::string& account, Days days);

CString Data(const Books& books, cstr rows, Attributes more = {});

using FillUser = std::function<void(const Broker::Order&, const Broker::OrderStep& fill, std::size_t index)>;
void ForEachFill(const Orders& orders, const FillUser& use);

// Rows about securities
CString HoldingRows(const Books& books);
CString CreditRow(const Books& books);
CString PositionListRows(const Books& books);
CString CreditRatioRows(const Books& books);
CString UnrealisedGainRows(const Books& books);
CString TransactionRows(const Books& books);
CString SettlementRows(const Books& books);
CString RealisedGainRows(const Books& books);
CString QuotaRow(const Books& books);
CString StockQuotaRows(const Books& books);
CString WarningRows(const Books& books);
CString WarningGroupRows(const Books& books);

// Rows about futures and options
CString PositionRows(const Books& books);
CString CarriedPositionRows(const Books& books);
CString PositionSumRows(const Books& books);
CString ClosedPositionRows(const Books& books);
CString CoveredCallRows(const Books& books);
CString MarginRows(const Books& books);

// Rows about money
CString BankMovementRows(const Books& books);
CString BankAccountRows(const Books& books);
CString WithdrawalRows(const Books& books);
CString EquityText(const Books& books);
CString EquityHistoryRows(const Books& books);
CString MarginCallRows(const Books& books);
CString StatementRows(const Books& books);
CString StatementText(const Books& books);

// Rows about the sub-brokerage
CString OverseasFillRows(const Books& books);
CString OverseasHoldingRows(const Books& books);
CString OverseasTransactionRows(const Books& books);
CString OverseasBalanceRows(const Books& books);
CString OverseasBankRow(const Books& books);
CString OverseasPaymentRows(const Books& books);
CString CurrencyRateRows(const Books& books);

// Rows about orders that the broker keeps for later
CString ConditionalOrderRows(const Books& books);
CString SlicedOrderRows(const Books& books);
CString PastSlicedOrderRows(const Books& books);
CString OfferRow(const Books& books);
CString SubscriptionRows(const Books& books);

}  // namespace Pages
