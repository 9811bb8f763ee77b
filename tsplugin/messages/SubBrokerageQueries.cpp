// The bank balances of the sub-brokerage. In their place the broker may answer a ticket to ask again with.
#include "protocol/envelope/Texts.h"
#include "tsplugin/messages/Message.h"

namespace Ts {
namespace {

constexpr int askBalances = 19, fetchBalances = 20;

CString LoginIdOnly(const AccountList& accounts, const RowList&)
{
    CString form;
    if (!accounts.empty())
        AppendField(form, "u0", accounts.front().loginId);
    return form;
}

CString TicketOnly(const AccountList&, const RowList& rows)
{
    CString form;
    if (rows.size() == 1) {
        AppendField(form, "p0", rows.front().at(0));
        AppendField(form, "p1", rows.front().at(1));
    }
    return form;
}

// A row that lacks its figures is kept; with a ticket it stands for balances that are still being gathered.
bool AskAgainWithTicket(const CAnswerRow& row, std::optional<RequestEcho>& followUp)
{
    if (!row["Cookie"].empty())
        followUp = {Market::SubBrokerage, fetchBalances, {"0", row["Cookie"]}};
    return true;
}

// clang-format off

RowTable Balances(CValue market, CValue type)
{
    return {.columns = {"AID", market, "Currency", "T2", "T1", "Balance", "BuyingPower", "ConfirmDate", "ConfirmTime", type,
                        "TDate", "T3", "T4", "T5", "T6", "T7", "T8", "T9", "T10", "Amount2",
                        "Amount3", "T-1", "T-2", "BankAccount"},
            .required = {"AID", "Currency", "Balance", "BuyingPower", "ConfirmDate", "ConfirmTime"},
            .OnRecordFieldMissing = AskAgainWithTicket};
}

const CXMLParser CHKBankBalance{.page = "eHKBankBalance", .flags = Secrets, .rows = Balances("Market", "Type"), .BuildFormBody = LoginIdOnly};
const CXMLParser CHKBankBalanceGetData{.page = "eHKBankBalance2", .flags = Secrets, .rows = Balances({}, {}),
                                       .BuildFormBody = TicketOnly};

// clang-format on

}  // namespace

std::vector<Command> SubBrokerageQueries()
{
    return {{Market::SubBrokerage, {askBalances}, &CHKBankBalance},
            {Market::SubBrokerage, {fetchBalances}, &CHKBankBalanceGetData}};
}

}  // namespace Ts
