// The pages about the money of a futures account: equity, statements and withdrawals.
#include "tsplugin/messages/Records.h"

namespace Ts {
namespace {

// Without ToTradeServer, IsTradeRequest() is false for these messages, although they are signed
// and DoesAct() is true. WithPassword makes NeedsPassword return true at level 0 as well as at
// level 1.
constexpr unsigned movesMoney = Signed | WithPassword | Acts;

// Turns a state into a flag: "4" gives "0", and any other number, such as "3", gives "1".
CString UnlessCancelled(View state)
{
    constexpr int cancelledState = 4;
    return ToInt(state) == cancelledState ? "0" : "1";
}

// clang-format off

const CXMLParser CXMLParser_TfxEquity{.page = "efEquity", .form = AnswerForm::Text};
const CXMLParser CXMLParser_TfxQueryReport{.page = "efmergeTrans", .form = AnswerForm::Text};
// Asks the same page as CXMLParser_TfxQueryTrans. Command 42 gets the whole answer as text,
// command 27 gets it split into columns.
const CXMLParser CXMLParser_TfxQueryReport2{.page = "efTrans", .form = AnswerForm::Text};

// The attribute names F1 to F11 are the broker's and do not match the numbers of the result
// columns: attribute F1 lands in column 2.
const CXMLParser CXMLParser_TfxHisEquity{"efHisEquity", 0, {{
    {0, "Date"}, {1, "Currency"}, {2, "F1"}, {3, "F2"}, {4, "F3"}, {5, "F4"}, {6, "F5"}, {7, "F6"}, {8, "F7"},
    {9, "F8"}, {10, "F9"}, {11, "F10"}, {12, "F11"}}}};

const CXMLParser CXMLParser_TfxMarginpress{"efMarginpress", 0, {{
    {0, "AID"}, {1, "TDate"}, {2, "F1"}, {3, "F2"}, {4, "F3"}, {5, "F4"}, {6, "F5"}, {7, "F6"}, {8, "F7"},
    {9, "Amount"}, {10, "Currency"}}}};

const CXMLParser CXMLParser_TfxDeposit{"efDeposit", 0, {{
    {0, "ClearDate"}, {1, "BrokerID"}, {2, "IB"}, {3, "ForeignNo"}, {4, "ForeignAgent"}, {5, "StockID"},
    {6, "StockName"}, {7, "DepositAMT1"}, {8, "DepositAMT2"}, {9, "MarketValue"}, {10, "RefPrice"}}}};

const CXMLParser CXMLParser_TfxPayBankAccount{"efPayBankAccount", 0, {{
    {0, "BankNo"}, {1, "BankAccount"}, {2, "Currency"}, {3, "BankName"}, {4, "Amount"}}}};

// Here attributes F1 to F8 do land in the columns of the same number. F3 alone passes through
// SideToCode on its way.
const CXMLParser CXMLParser_TfxQueryTrans{"efTrans", 0, {{
    {0, "TDate"}, {1, "F1"}, {2, "F2"}, {3, {SideToCode, "F3"}}, {4, "F4"}, {5, "F5"}, {6, "F6"}, {7, "F7"},
    {8, "F8"}, {9, "Currency"}, {10, "BillPrice"}, {11, "OrderNo"}}}};

// Pages for withdrawals

const CXMLParser CXMLParser_TfxWithdrawAmount{"efWithdrawAmount", 0, {{
    {0, "AID"}, {1, "Amount"}, {2, "Currency"}}}};

// Unlike CXMLParser_TfxPayBankAccount, this has AID in column 4, which moves Amount to column 5.
const CXMLParser CXMLParser_TfxWithdrawBankAccount{"efWithdrawBankAccount", 0, {{
    {0, "BankNo"}, {1, "BankAccount"}, {2, "Currency"}, {3, "BankName"}, {4, "AID"}, {5, "Amount"}}}};

const Columns verdict{{0, "Code"}, {1, "Msg"}};
// Applying and cancelling share flags, columns, row builder and completer, so a change to
// BuildWithdrawal or CompleteWithdrawal affects both pages.
const CXMLParser CXMLParser_TfxWithdraw{"efWithdrawApply", movesMoney, {verdict}, BuildWithdrawal, CompleteWithdrawal};
const CXMLParser CXMLParser_TfxWithdrawCancel{"efWithdrawCancel", movesMoney, {verdict}, BuildWithdrawal, CompleteWithdrawal};

// Columns 0 to 13, common to the current and the past withdrawals. Whatever is appended has to
// start at 14, because the numbers must rise within a list.
const Columns withdrawal{
    {0, "AID"}, {1, "TDate"}, {2, createDate}, {3, createTime}, {4, "OID"}, {5, "WD"}, {6, "Amount"},
    {7, "Currency"}, {8, "BankNo"}, {9, "BankAccount"}, {10, "Status"}, {11, "Type"}, {12, "TTime"},
    {13, {YFlag, "CanModify"}}};

const CXMLParser CXMLParser_TfxQueryWithdraw{"efQueryWithdraw", 0, {withdrawal + Columns{
    {14, "CID"}, {15, "Source"}, {16, "Action"}, {17, {UnlessCancelled, "State"}}, {18, "Code"}, {19, "CodeMsg"}}}};

// BankName takes column 14 here, so the later columns differ from those of
// CXMLParser_TfxQueryWithdraw: CID is 16 instead of 14, and State is 18 instead of 17.
const CXMLParser CXMLParser_TfxQueryHisWithdraw{"efQueryHisWithdraw", 0, {withdrawal + Columns{
    {14, "BankName"}, {15, "Action"}, {16, "CID"}, {17, "Source"}, {18, {UnlessCancelled, "State"}}, {19, "Code"},
    {20, "CodeMsg"}}}};

// clang-format on

}  // namespace

// The commands point to constants of this file, which live as long as the program. No number here
// is also used for futures in FuturesQueries or OrderMessages. One that was would make
// CreateMessageParsers return two messages for the command.
std::vector<Command> FuturesMoneyMessages()
{
    return {
        {Market::Futures, {8}, &CXMLParser_TfxEquity},
        {Market::Futures, {12}, &CXMLParser_TfxQueryReport},
        {Market::Futures, {42}, &CXMLParser_TfxQueryReport2},
        {Market::Futures, {22}, &CXMLParser_TfxHisEquity},
        {Market::Futures, {23}, &CXMLParser_TfxMarginpress},
        {Market::Futures, {49}, &CXMLParser_TfxDeposit},
        {Market::Futures, {35}, &CXMLParser_TfxPayBankAccount},
        {Market::Futures, {27}, &CXMLParser_TfxQueryTrans},
        {Market::Futures, {25}, &CXMLParser_TfxWithdrawAmount},
        {Market::Futures, {29}, &CXMLParser_TfxWithdrawBankAccount},
        {Market::Futures, {13}, &CXMLParser_TfxWithdraw},
        {Market::Futures, {14}, &CXMLParser_TfxWithdrawCancel},
        {Market::Futures, {9}, &CXMLParser_TfxQueryWithdraw},
        {Market::Futures, {28}, &CXMLParser_TfxQueryHisWithdraw},
    };
}

}  // namespace Ts
