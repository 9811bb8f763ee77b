// The pages about the customer, the bank account, quotas, certificates and the calendar.
#include "protocol/envelope/Texts.h"
#include "tsplugin/messages/Records.h"

namespace Ts {
namespace {

// Returns a form with signer, signature, signed text and serial number, but without the account.
CString SignatureOnly(const AccountList&, const SignatureList& signatures, const RowList&)
{
    CString form;
    int position = 0;
    for (const int index : {3, 0, 1, 5})
        AppendField(form, fmt::format("p{}", position++), signatures[index]);
    return form;
}

template <char sign>
CString Before(View text)
{
    return text.substr(0, text.find(sign));
}

template <char sign>
CString After(View text)
{
    return text.substr(text.find(sign) + 1);
}

bool HasWholeTimes(const CAnswerRow& row)
{
    const auto splits = [](View text, char sign) { return text.empty() || text.find(sign) != text.npos; };
    return splits(row["TradeTime"], '-') && splits(row["HaltTime"], '-') && splits(row["NextChangTime"], ' ');
}

// clang-format off

const CXMLParser CXMLParser_CASignCheck{.page = "eCASignCheck", .flags = Signed | Secrets, .form = AnswerForm::Markup,
                                        .BuildFormBody = SignatureOnly};
const CXMLParser CXMLParser_CAStatusCheck{.page = "eCAStatusCheck", .flags = Signed, .form = AnswerForm::Certificates};
const CXMLParser CXMLParser_AccountStatusHtm{.page = "eAccountStatusHtm", .form = AnswerForm::Text};
const CXMLParser CXMLParser_Caveator{.page = "eCaveator", .form = AnswerForm::Markup};
const CXMLParser CXMLParser_CaveatorGroup{.page = "eCaveatorGroup", .form = AnswerForm::Markup};
const CXMLParser CXMLParser_Quota{.page = "eQuota", .form = AnswerForm::Markup};

const CXMLParser CXMLParser_RtQuota{"eRtQuota", 0, {{
    {0, "StockID"}, {1, "StockName"}, {2, "Qty1"}, {3, "Qcurrent1"}, {4, "Marge1"}, {5, "Qty2"}, {6, "Qcurrent2"},
    {7, "Marge2"}, {8, "lastDate"}, {9, "TDate"}, {10, "Stop1"}, {11, "Stop2"}, {12, "DateTrade"}, {13, "Date1"},
    {14, "Date2"}, {15, "Reason"}}}};

const CXMLParser CXMLParser_BankBalance{"eBankBalance", 0, {{
    {0, "AID"}, {1, "TDate"}, {2, createDate}, {3, createTime}, {4, "Withdraw"}, {5, "Deposit"}, {6, "Note"},
    {7, "Amount"}, {8, "Remark"}}}};

const CXMLParser CXMLParser_BankBalance2{"eBankBalance", 0, {{
    {0, "AID"}, {1, "Note"}, {2, "Amount"}, {3, "BankAccount"}}}};

const CXMLParser CXMLParser_ContactPerson{"eContactPersonal", MultiRow, {{
    {0, "BID"}, {1, "AID"}, {2, "Phone"}, {3, "Email"}}}};

const CXMLParser CXMLParser_ETDate{"etdate", 0, {.columns = {
    {0, "TT"}, {1, {Before<'-'>, "TradeTime"}}, {2, {After<'-'>, "TradeTime"}}, {3, {Before<'-'>, "HaltTime"}},
    {4, {After<'-'>, "HaltTime"}}, {5, "LastTDate"}, {6, "TDate"}, {7, "State"}, {8, "NextState"},
    {9, {Before<' '>, "NextChangTime"}}, {10, {After<' '>, "NextChangTime"}}, {11, "NextTDate"}, {12, "Type"}},
    .IsSound = HasWholeTimes}};

// clang-format on

}  // namespace

std::vector<Command> AccountQueries()
{
    return {
        {Market::Account, {8}, &CXMLParser_CASignCheck},       {Market::Account, {9}, &CXMLParser_CAStatusCheck},
        {Market::Account, {10}, &CXMLParser_AccountStatusHtm}, {Market::Securities, {21}, &CXMLParser_Caveator},
        {Market::Securities, {49}, &CXMLParser_CaveatorGroup}, {Market::Securities, {20}, &CXMLParser_Quota},
        {Market::Securities, {52}, &CXMLParser_RtQuota},       {Market::Securities, {19}, &CXMLParser_BankBalance},
        {Market::Securities, {41}, &CXMLParser_BankBalance2},  {Market::Securities, {51}, &CXMLParser_ContactPerson},
        {Market::Securities, {61}, &CXMLParser_ETDate},
    };
}

}  // namespace Ts
