// The data from which pages answer about an account, and the kinds of rows that they make of it.
#pragma once

#include "simulator/pages/Markup.h"
#include "simulator/pages/Pages.h"

namespace Pages {

using Orders = std::vector<Broker::Order>;

// Books: an account at one moment.
struct Books {
    const Visit& visit;
    CValues row;  // values of the request
    std::string account;
    Broker::Statement statement;
    Orders orders;  // the orders of the days that the page is about
    int firstDate = 0, lastDate = std::numeric_limits<int>::max();
    Broker::AccountPast past;  // only with Days::All

    const Broker::AccountTerms& Terms() const;
    bool Covers(int date) const { return date >= firstDate && date <= lastDate; }
};

// The customer's bank, which is the broker's too.
constexpr const char* bankNumber = "807";
constexpr const char* bankName = "模擬銀行";

enum class Days { Today, All };

// The books of an account, which must be one that the sender may use.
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
CString RealisedGainRows(const Books& books);
CString QuotaRow(const Books& books);
CString StockQuotaRows(const Books& books);
CString WarningRows(const Books& books);
CString WarningGroupRows(const Books& books);

// Futures and options
CString PositionRows(const Books& books);
CString CarriedPositionRows(const Books& books);
CString PositionSumRows(const Books& books);
CString ClosedPositionRows(const Books& books);
CString CoveredCallRows(const Books& books);
CString MarginRows(const Books& books);

// Money
CString BankMovementRows(const Books& books);
CString BankAccountRows(const Books& books);
CString WithdrawalRows(const Books& books);
CString EquityText(const Books& books);
CString EquityHistoryRows(const Books& books);
CString MarginCallRows(const Books& books);
CString StatementRows(const Books& books);
CString StatementText(const Books& books);

// Sub-brokerage
CString OverseasFillRows(const Books& books);
CString OverseasHoldingRows(const Books& books);
CString OverseasTransactionRows(const Books& books);
CString OverseasBalanceRows(const Books& books);
CString OverseasBankRow(const Books& books);
CString OverseasPaymentRows(const Books& books);
CString CurrencyRateRows(const Books& books);

// Orders that the broker keeps for later
CString ConditionalOrderRows(const Books& books);
CString SlicedOrderRows(const Books& books);
CString PastSlicedOrderRows(const Books& books);
CString OfferRow(const Books& books);
CString SubscriptionRows(const Books& books);

}  // namespace Pages
