/*
 * Gives fuzz input to the parsers of text messages, such as order reports, alerts, logins, list
 * IDs and bill filters. MessageReaders pairs each parser with a sample of its format. Many readers
 * drop the result, so that only a crash tells of a fault. The others write an accepted value, read
 * it again and abort through Require if it does not come back. Refused input is an ordinary
 * outcome and is passed over.
 */
#include "modules/alerts/AlertMessages.h"
#include "modules/lists/ListID.h"
#include "modules/login/CachedLogin.h"
#include "modules/records/StockAttr.h"
#include "panes/bills/BillTrades.h"
#include "platform/core/Encoding.h"
#include "protocol/companion/CompanionMessage.h"
#include "services/CachedLogin.h"
#include "services/MsgSymbol.h"
#include "services/Products.h"
#include "services/SystemMessage.h"
#include "settings/updates/CheckComponentDlg.h"
#include "tests/fuzz/Readers.h"
#include "trade/frame/TradeViewSpec.h"
#include "trade/messages/ReportRecords.h"
#include "trade/options/OptionChain.h"

namespace {

// Both report readers get this fixed origin, so that only the input differs from run to run.
const ReportOrigin origin{"KORVAN", "SIM0-0000001", "x", AccountKind::Securities};

void TryCompanion(cstr text)
{
    using enum CompanionMessage::Sender;
    // The text is tried as a message of either side. Reading, writing and reading again must name
    // the same sender.
    for (const auto sender : {Client, Companion}) {
        if (const auto message = CompanionMessage::Read(sender, text)) {
            message->ForLog();
            Require(CompanionMessage::Read(sender, message->ToText(sender)).has_value(), "a message comes back");
        }
    }
}

void TryLogin(cstr text)
{
    LoginGrant grant;
    ReadCachedLogin(text, grant);
    ReadTaggedValues(text, grant);
}

void TryListId(cstr text)
{
    // Both forms use the same two objects, so the second form is read into IDs that the first may
    // have filled already.
    CListID id, again;
    if (id.FromString(text))
        Require(again.FromString(id.ToString()) && again == id, "a list's ID comes back");
    if (id.FromStringForList(text))
        Require(again.FromStringForList(id.ToStringForList()) && again == id, "a list comes back");
}

void TryAlert(cstr text)
{
    // The two alert samples have different formats but share this function, so each text goes to
    // all three readers.
    ReadAlertRecord(text);
    CreatePushMsgData(text);
    if (const auto alert = ReadAlertLine(text))
        Require(ReadAlertLine(WriteAlertLine(*alert)).has_value(), "an alert comes back");
}

void TryEncodings(cstr text)
{
    FromBig5(text);
    FromGb2312(text);
    // The result must be valid UTF-8 whatever the bytes were, as the steps below go on with it and
    // not with the input.
    const CString read = FromUtf8OrBig5(text);
    Require(IsValidUtf8(read), "a text is UTF-8");
    ToBig5Xml(read);
    // Five is odd, while a Chinese character takes two bytes in Big5: of three such characters (6
    // bytes) only two whole ones (4 bytes) fit.
    Require(Big5Length(CutToBig5Length(read, 5)) <= 5, "a text is cut");
}

// Builds a keyed record: a short head closed by endOfHead, then the fields. {9, "2330"} becomes 9,
// endOfNumber, 2330, endOfField. Nothing is escaped, so a value must not contain one of these
// marks.
CString Record(std::initializer_list<std::pair<int, const char*>> fields)
{
    using namespace KeyedRecord;
    CString text = std::string("1") + endOfNumber + "2" + endOfField + endOfHead;
    for (const auto& [number, value] : fields)
        text += std::to_string(number) + endOfNumber + value + endOfField;
    return text;
}

}  // namespace

// The order matters: Main.cpp chooses a reader by its place in the joined list, so an entry added
// in the middle sends stored inputs to other readers.
std::vector<Reader> MessageReaders()
{
    using namespace std::string_literals;
    const CString report = Record({{1, "1"},
                                   {4, "0000001"},
                                   {5, "0"},
                                   {8, "B"},
                                   {9, "2330"},
                                   {18, "940"},
                                   {22, "1"},
                                   {23, "1"},
                                   {27, "A0001"},
                                   {30, "20250303"},
                                   {31, "091005"},
                                   {42, "TWD"}});
    // A sample with zero bytes needs the s suffix. Without it the pushed alert would end at its
    // first zero byte, after four characters.
    return {
        {"record", [](cstr text) { PushRecord::Read(text); }, report},
        {"report", [](cstr text) { ReadKeyedReport(text, origin); }, report},
        {"fixed report", [](cstr text) { ReadFixedReport(text, origin); },
         "1 0000001 B2330      0094000000001000A0001 20250303091005" + std::string(120, '0')},
        {"alert", TryAlert,
         "02" + std::string(36, 'a') + R"({"Symbol":"2330.TW","Price":9.5,"TriggerTime_ms":"20250303-091005250"})"},
        {"pushed alert", TryAlert,
         "002\2\0\0\0xy<XSMsg Type='1'><Symbol val='2330.TW'/><Price val='940.5'/></XSMsg>\0"s},
        {"system message", [](cstr text) { SystemMessage::Read(text, "A", "B"); },
         "<SysMsg Type='3' Time='20250303-091005'><Title>a</Title><Text>b</Text></SysMsg>"},
        {"products", [](cstr text) { ParseProductList(text); },
         "<ECCenter><ECURL/><Exch><A ID='HK' IDList='7,8' Display='x' Cost='300;900' "
         "SubDisplay='a;b'/></Exch></ECCenter>"},
        {"components", [](cstr text) { ReadComponentList(text); },
         "<A><Modules><M UnInstallKey='A' Name='a' Version='1' MustRemove='1' Path='x'/></Modules></A>"},
        {"login", TryLogin, BuildCachedLoginXml()},
        {"companion", TryCompanion,
         CompanionMessage{.action = "open", .params = {{"id", "x"}}}.ToText(CompanionMessage::Sender::Client)},
        {"list ID", TryListId, "1,KeloSYSLIST1|name|2330.TW,2317.TW"},
        {"contract", [](cstr text) { ParseContractAttributes(text); }, "V1=2015;V2=12;V3=8500;V4=C"},
        {"attribute", [](cstr text) { CStockAttr::ParseExtAttr(text, "V1"); }, "V1=2015;V2=12"},
        {"trade view", [](cstr text) { TradeViewSpec::Parse(text); }, "Q:KORVAN:0:1:account:1"},
        {"bill filter",
         [](cstr text) {
             for (const auto form : {BillFilter::Form::Chart, BillFilter::Form::List}) {
                 const auto filter = ParseBillFilter(text, form);
                 // Only a filter with at least one category and one trade kind has to come back.
                 // It is compared as a whole, so a refused second read fails too.
                 if (filter && filter->categories.any() && filter->tradeKinds.any())
                     Require(ParseBillFilter(WriteBillFilter(*filter, form), form) == filter, "a filter comes back");
             }
             FindFilterFault(text);
         },
         "10,1,30-1,2,3-1,2"},
        {"encodings", TryEncodings, "\xA5\xA4\xA4\xE5 text"},
    };
}
