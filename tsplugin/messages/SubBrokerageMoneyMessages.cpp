// The pages about money in the sub-brokerage. Instead of the bank balances the broker may send a ticket, with which to
// ask for them again.
#include "protocol/envelope/Texts.h"
#include "tsplugin/messages/Records.h"

namespace Ts {
namespace {

// The follow-up request and the command table both use fetchBalances. Sharing the constant keeps
// the request that AskAgainWithTicket makes tied to CHKBankBalanceGetData.
constexpr int askBalances = 19, fetchBalances = 20;

// Sends the login of the first account as u0; further accounts are ignored. Without accounts the
// form is empty.
CString LoginIdOnly(const AccountList& accounts, const SignatureList&, const RowList&)
{
    CString form;
    if (!accounts.empty())
        AppendField(form, "u0", accounts.front().loginId);
    return form;
}

// Turns the request row into p0 and p1. For the row {"0", ticket} made by AskAgainWithTicket, p0
// is "0" and p1 the ticket.
CString TicketOnly(const AccountList&, const SignatureList&, const RowList& rows)
{
    CString form;
    // Any number of rows other than one gives an empty form. The single row must have at least two
    // cells.
    if (rows.size() == 1) {
        AppendField(form, "p0", rows.front().at(0));
        AppendField(form, "p1", rows.front().at(1));
    }
    return form;
}

// Either field is enough, and its text is not interpreted: an ErrCode of "0" counts as a failure
// too.
bool HasFailed(const CAnswerRow& row)
{
    return !row["ErrCode"].empty() || !row["ErrMsg"].empty();
}

// AskAgainWithTicket returns true, so that a row without balances is kept. If the row has a ticket, the broker is still
// collecting the balances, and `followUp` requests them again.
bool AskAgainWithTicket(const CAnswerRow& row, std::optional<RequestEcho>& followUp)
{
    // A failed row is not asked for again, even if it has a ticket. In that case, and without a
    // ticket, `followUp` keeps the value it had.
    if (!row["Cookie"].empty() && !HasFailed(row))
        followUp = {Market::SubBrokerage, fetchBalances, {"0", row["Cookie"]}};
    return true;
}

// Returns a figure of the balances. It stays empty when the row lacks AID, Currency or another figure that comes before
// it.
CValue Figure(const char* attribute)
{
    // Captures the pointer, not the text, so `attribute` must outlive the column. The callers pass
    // string literals, which do.
    return CValue([attribute](const CAnswerRow& row) {
        // The list is the order in which fields are required. Figure("Balance") needs AID,
        // Currency and Balance; Figure("T3") needs the first four; Figure("ConfirmTime") needs all
        // five.
        for (const View earlier : {"AID", "Currency", "Balance", "BuyingPower", "ConfirmDate"}) {
            // ConfirmDate is a condition for ConfirmTime alone. Without this exit the T figures
            // would stay empty in a row that has balances but no confirmation date.
            if (earlier == "ConfirmDate" && View(attribute) != "ConfirmTime")
                break;
            // The first pass already tests for failure, so a failed row leaves each figure empty,
            // AID included.
            if (HasFailed(row) || !row.Has(earlier.data()))
                return CString();
            // Fields that come after the wanted one do not matter to it, so a missing BuyingPower
            // leaves Balance visible.
            if (earlier == attribute)
                break;
        }
        return CString(row[attribute]);
    });
}

// clang-format off

RowTable Balances(CValue market, CValue type)
{
    // A row that lacks one of the required fields goes to AskAgainWithTicket, which keeps it and
    // may ask again. Market and type are parameters because CHKBankBalanceGetData leaves these two
    // columns at their default.
    return {.columns = {
                {0, Figure("AID")}, {1, market}, {2, Figure("Currency")}, {3, Figure("T2")}, {4, Figure("T1")},
                {5, Figure("Balance")}, {6, Figure("BuyingPower")}, {7, Figure("ConfirmDate")},
                {8, Figure("ConfirmTime")}, {9, type}, {10, Figure("TDate")}, {11, Figure("T3")},
                {12, Figure("T4")}, {13, Figure("T5")}, {14, Figure("T6")}, {15, Figure("T7")}, {16, Figure("T8")},
                {17, Figure("T9")}, {18, Figure("T10")}, {19, Figure("Amount2")}, {20, Figure("Amount3")},
                {21, Figure("T-1")}, {22, Figure("T-2")}, {23, Figure("BankAccount")}},
            .required = {"AID", "Currency", "Balance", "BuyingPower", "ConfirmDate", "ConfirmTime"},
            .OnRecordFieldMissing = AskAgainWithTicket};
}

// Used as account columns by CHKBankBalance, which adds BankUrl as column 6, and as the rows of
// CHKBankID.
const Columns banks{
    {0, "BrokerBankID"}, {1, "BrokerBankName"}, {2, "BrokerBankAcc"}, {3, "InvestBankID"}, {4, "InvestBankName"},
    {5, "InvestBankAcc"}};

const CXMLParser CHKBankBalance{.page = "eHKBankBalance", .flags = Secrets, .rows = Balances(Figure("Market"), Figure("Type")),
    .accountColumns = banks + Columns{{6, "BankUrl"}}, .BuildFormBody = LoginIdOnly};

const CXMLParser CHKBankBalanceGetData{.page = "eHKBankBalance2", .flags = Secrets, .rows = Balances({}, {}),
    .BuildFormBody = TicketOnly};

// Sends the same ticket form to the same page as CHKBankBalanceGetData, but has no table, since
// its form is Nothing.
const CXMLParser CHKGetDataCancel{.page = "eHKBankBalance2", .flags = Secrets, .form = AnswerForm::Nothing,
    .BuildFormBody = TicketOnly};

const CXMLParser CHKGetDataForceCancel{.page = "eHKBankBalance2", .flags = Secrets, .form = AnswerForm::TimedOut,
    .BuildFormBody = TicketOnly};

// Asks the same page as CHKBankBalance without its required fields or ticket handling: the columns
// are read directly, and a record is added.
const CXMLParser CHKBankBalanceWithCache{"eHKBankBalance", StatusQuery | MultiAccount, {.columns = {
    {0, "AID"}, {1, "Currency"}, {2, "Balance"}, {3, "BuyingPower"}, {4, "TWD1"}, {5, "TWD2"}, {6, "TWD3"},
    {7, "BalanceTWD"}},
    .record = OverseasBalanceRecord()}};

const CXMLParser CHKBankID{"eHKBankID", 0, {banks}};

const CXMLParser CHKQueryCurrencyRate{"eHKCurrencyRate", 0, {{
    {0, "Currency"}, {1, "CurrencyName"}, {2, "TEXRATE"}, {3, "CEXRATE"}, {4, "FIXPART"}, {5, "RATE"},
    {6, "MDATE"}, {7, "MTIME"}}}};

const CXMLParser CHKPayMoney{"eHKPayMoney", 0, {{
    {0, "TDate"}, {1, "NetPay"}, {2, "Currency"}}}};

// Pages for withdrawals

const Columns verdict{{0, "OID"}, {1, "Amount"}, {2, "Code"}};
// Differs from CHKWithdrawCancel in the page alone; both share `verdict`, BuildWithdrawal and
// CompleteWithdrawal, so a change to these affects withdrawing and cancelling.
const CXMLParser CHKWithdraw{"eHKWithdraw", Signed | Acts, {verdict}, BuildWithdrawal, CompleteWithdrawal};
const CXMLParser CHKWithdrawCancel{"eHKWithdrawCancel", Signed | Acts, {verdict}, BuildWithdrawal, CompleteWithdrawal};

const CXMLParser CHKQueryWithdraw{"eHKQueryWithdraw", ToTradeServer, {{
    {0, "AID"}, {1, "OID"}, {2, "FuncID"}, {3, "TDate"}, {4, "TTime"}, {5, "Currency"}, {6, "Amount"},
    {7, "ConfirmDate"}, {8, "Status"}, {9, "ConfirmTime"}, {10, "CodeMsg"}, {11, "Action"}, {12, "WebID"},
    {13, "Source"}}}};

// Matches CHKQueryWithdraw up to column 6. After that Status is 7 instead of 8, CodeMsg 8 instead
// of 10 and Source 10 instead of 13.
const CXMLParser CHKQueryHisWithdraw{"eHKQueryHisWithdraw", 0, {{
    {0, "AID"}, {1, "OID"}, {2, "FuncID"}, {3, "TDate"}, {4, "TTime"}, {5, "Currency"}, {6, "Amount"},
    {7, "Status"}, {8, "CodeMsg"}, {9, "ApplyDate"}, {10, "Source"}}}};

// clang-format on

}  // namespace

std::vector<Command> SubBrokerageMoneyMessages()
{
    return {
        {Market::SubBrokerage, {askBalances}, &CHKBankBalance},
        {Market::SubBrokerage, {fetchBalances}, &CHKBankBalanceGetData},
        {Market::SubBrokerage, {21}, &CHKGetDataCancel},
        {Market::SubBrokerage, {22}, &CHKGetDataForceCancel},
        {Market::SubBrokerage, {28}, &CHKBankBalanceWithCache},
        {Market::SubBrokerage, {14}, &CHKBankID},
        {Market::SubBrokerage, {26}, &CHKQueryCurrencyRate},
        {Market::SubBrokerage, {27}, &CHKPayMoney},
        {Market::SubBrokerage, {15}, &CHKWithdraw},
        {Market::SubBrokerage, {16}, &CHKWithdrawCancel},
        {Market::SubBrokerage, {18}, &CHKQueryWithdraw},
        {Market::SubBrokerage, {17}, &CHKQueryHisWithdraw},
    };
}

}  // namespace Ts
