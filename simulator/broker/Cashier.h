// Money that comes into an account or leaves it without a trade.
#pragma once

#include "simulator/broker/Office.h"

namespace Broker {

struct WithdrawalRequest {
    std::string account, cid, source;
    Currency currency = Currency::TWD;
    Money amount = 0;
};

// Credits the account with its start money, in each currency that has not had it yet.
void OpenPurses(const Office& office, const AccountTerms& terms);

// Withdraw reserves the money, which is paid out when the trade date ends. The answer has the withdrawal's id in place
// of an OID. A request whose CID was used before gets its first answer again.
Answer Withdraw(const Office& office, const WithdrawalRequest& request);
Answer CancelWithdrawal(const Office& office, const std::string& account, int id);

void PayWithdrawals(const Office& office, const std::string& account);

// Stores what a share has cost the customer, as he says. The figure is only shown.
Answer NoteCost(const Office& office, const std::string& account, const std::string& code, Price cost);

}  // namespace Broker
