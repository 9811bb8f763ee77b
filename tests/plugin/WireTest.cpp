#include "modules/trade/plugin/PluginQuery.h"
#include "modules/trade/plugin/PluginRecords.h"
#include "platform/core/Encoding.h"
#include "platform/core/Gzip.h"
#include "protocol/envelope/EncryptEngine.h"
#include "protocol/envelope/Texts.h"
#include "tests/plugin/PluginCaller.h"
#include "tests/plugin/ScriptedServer.h"
#include "tests/support/Testing.h"

using namespace Ts;
using Then = CScriptedServer::Then;

namespace {

constexpr int orderCommand = 1, ordersQuery = 3, severalOrders = 10;
const Row threeLots{"B1-1", "0", "0", "1", "2330", "3", "0", "940.5", "0", "CID1", "", "", "2"};
const Row oneOfSeveral{"B1-1", "", "0", "0", "2", "2330", "3", "0", "940.5"};
constexpr const char* accepted = "<Result><Data><Row Mode='1' OID='7' OrderNo='A0007' Code='0'/></Data></Result>";

struct Wire : CFreshDataFolder, CScriptedServer, CPluginCaller {
    explicit Wire(int timeOutSecs = 30)
        : CPluginCaller(Url(), {"B1-1", "user", "KEY&SECRET", "PASSWORD", "B1", 1}, timeOutSecs)
    {
    }

    Reply Order(std::stop_token stop = {}) const { return Ask(Market::Securities, orderCommand, {threeLots}, stop); }

    Reply Query(int marketType, int command, cstr content)
    {
        Say(Http(ToBig5Xml("<Result ServerTime='T'>" + content + "</Result>")));
        return Ask(marketType, command, {{"0"}});
    }

    static std::map<CString, CString> FieldsOf(const Envelope& envelope)
    {
        std::map<CString, CString> fields;
        for (cstr field : Split(*Unwrap(envelope), '&'))
            fields[Split(field, '=').at(0)] = UrlDecode(Split(field, '=').at(1));
        return fields;
    }
};

std::string Repeated(std::string_view text, int count)
{
    std::string all;
    while (count-- > 0)
        all += text;
    return all;
}

}  // namespace

TEST_CASE_FIXTURE(Wire, "an order goes as an enciphered form, and the logs hold none of its secrets")
{
    Say(Http("<Result><Error Code='9' Msg='no u3=KEY%26SECRET'/></Result>"));
    signatures = {"SIGNED", "SIGNER", "", "CERTIFICATE"};
    const Reply reply = Order();
    CHECK(reply.At<CResultOrder>(0).Qoriginal == "3000");

    const Request request = TakeRequests().at(0);
    CHECK(request.path == "/ts/eOrder.aspx");
    CHECK(IsEnciphered(request.envelope));
    auto fields = FieldsOf(request.envelope);
    for (const auto& [name, value] : std::map<CString, CString>{{"u0", "user"},
                                                                {"u3", "KEY&SECRET"},
                                                                {"u6", "5"},
                                                                {"ca0", "CERTIFICATE"},
                                                                {"p3", "B"},
                                                                {"p5", "3"},
                                                                {"p7", "940.5"},
                                                                {"p12", "I"},
                                                                {"Enc", "M1"}})
        CHECK(fields[name] == value);
    CHECK(CEncryptEngine::Get().DecipherWithSalt(fields["u4"]) == "PASSWORD");

    const CString log = LogText();
    CHECK(log.Contains("p7=940.5"));
    for (cstr secret :
         Row{"KEY&SECRET", "KEY%26", "PASSWORD", "SIGNED", "SIGNER", "CERTIFICATE", fields["u4"], fields["t1"]})
        CHECK_MESSAGE(!log.Contains(secret), secret);
}

TEST_CASE_FIXTURE(Wire, "whatever the server does, an order is posted once and is settled only by the broker's word")
{
    using enum Delivery;
    const std::string whole = Http(accepted), unsized = "HTTP/1.1 200 OK\r\n\r\n",
                      packed = "Content-Encoding: GZIP\r\n";
    std::string manyAttributes;
    for (int i = 0; i < 300; ++i)
        manyAttributes += fmt::format(" a{}=''", i);

    const struct {
        const char* when;
        std::string answer;
        Delivery delivery;
        const char* error = "";
        Then then = Then::Close;
    } cases[] = {
        {"accepted", whole, Accepted},
        {"packed, behind long headers", Http(Gzip(accepted), Repeated("X-Filler: 0123456789\r\n", 200) + packed),
         Accepted},
        {"refused in its row, without a mode", Http("<Result><Data><Row Code='12'/></Data></Result>"), Refused},
        {"refused as a whole", Http("<Result><Error Code='E1' Msg='A&amp;B'/></Result>"), Refused, "A&B"},
        {"closed without a word", "", Unknown, "(E001)"},
        {"cut in the body", whole.substr(0, whole.size() - 5), Unknown, "(E001)"},
        {"cut, with no length given", unsized + std::string(accepted, 60), Unknown, "(E003)"},
        {"no HTTP", "\x01\x02\x03 garbage\r\n\r\n", Unknown, "(E001)"},
        {"redirected", "HTTP/1.1 307 Again\r\nLocation: /ts/eOrder.aspx\r\nContent-Length: 0\r\n\r\n", Unknown,
         "[307]"},
        {"asked to try without Expect", "HTTP/1.1 417 No\r\nContent-Length: 0\r\n\r\n", Unknown, "[417]"},
        {"server error", "HTTP/1.1 500 Oh\r\nContent-Length: 0\r\n\r\n", Unknown, "(E002)"},
        {"empty", Http(""), Unknown, "(E003)"},
        {"somebody else's page", Http("<html><body>Welcome</body></html>"), Unknown, "(E004)"},
        {"no row", Http("<Result><Data/></Result>"), Unknown, "(E004)"},
        {"an empty row", Http("<Result><Data><Row/></Data></Result>"), Unknown, "(E004)"},
        {"a row of 300 attributes", Http("<Result><Data><Row OID='7'" + manyAttributes + "/></Data></Result>"), Unknown,
         "(E004)"},
        {"a million rows", Http("<Result><Data>" + Repeated("<Row/>", 1'000'000) + "</Data></Result>"), Unknown,
         "(E004)"},
        {"nested deeply", Http(Repeated("<Result>", 100'000) + Repeated("</Result>", 100'000)), Unknown, "(E004)"},
        {"badly packed", Http(accepted, packed), Unknown, "(E007)"},
        {"unpacks without bounds", Http(Gzip(std::string(mostAnswerBytes + 1, ' ')), packed), Unknown, "(E007)"},
        {"no key", Http(accepted, "X-Tarn-EncMethod: M1\r\nX-Tarn-EncKey: 20201022\r\n"), Unknown, "(E008)"},
        {"the wrong key", Http(accepted, "X-Tarn-EncMethod: M1\r\nX-Tarn-EncKey: 20201022-1\r\n"), Unknown, "(E003)"},
        {"a body without end", unsized + std::string(1 << 16, ' '), Unknown, "(E001)", Then::Repeat},
        {"headers without end", "HTTP/1.1 200 OK\r\n" + Repeated("X-A: b\r\n", 1 << 13), Unknown, "(E001)",
         Then::Repeat},
    };
    for (const auto& c : cases) {
        INFO(std::string(c.when));
        Say(c.answer, c.then);
        const Reply reply = Order();
        CHECK(reply.holder.DeliveryOf(0) == c.delivery);
        CHECK_MESSAGE(reply.holder.errorText.Contains(c.error), FromBig5(reply.holder.errorText));
        CHECK(reply.outcome == (*c.error == '\0'));
        CHECK(TakeRequests().size() == 1);
    }
}

TEST_CASE("an answer that does not come ends at the time-out, or when the caller gives up")
{
    for (const bool givesUp : {false, true}) {
        Wire wire(givesUp ? 3600 : 2);
        wire.Say("HTTP/1.1 200 OK\r\n\r\n<Result>", Then::StaySilent);
        std::stop_source stop;
        const std::jthread caller([&] {
            while (givesUp && !wire.HasRequest())
                std::this_thread::yield();
            if (givesUp)
                stop.request_stop();
        });
        CHECK(wire.Order(stop.get_token()).holder.DeliveryOf(0) == Delivery::Unknown);
        CHECK(wire.TakeRequests().size() == 1);
    }
}

TEST_CASE_FIXTURE(Wire, "what cannot be sent safely does not leave the machine")
{
    Say(Http(accepted));
    const auto isHeldBack = [&](const Reply& reply, int code) {
        return reply.holder.code == code && reply.holder.DeliveryOf(0) == Delivery::NotSent && !HasRequest();
    };
    Row withSeparator = oneOfSeveral;
    withSeparator[5] = "2330|499";
    CHECK(isHeldBack(Ask(Market::Securities, orderCommand, {{"B1-1", "0", "0", "1"}}), ResultCode::BadRequest));
    CHECK(isHeldBack(Ask(Market::Securities, orderCommand, {threeLots, threeLots}), ResultCode::BadRequest));
    CHECK(isHeldBack(Ask(Market::Securities, severalOrders, {withSeparator}), ResultCode::BadRequest));
    CHECK(isHeldBack(Ask(Market::Securities, 63, {threeLots}), ResultCode::NotOffered));

    Reply page;
    plugin.RequestUrl2(Market::Mixed, 5, "../eOrder", {account}, {threeLots}, {}, page.xml, &page.holder);
    CHECK(isHeldBack(page, ResultCode::BadRequest));

    std::stop_source stopped;
    stopped.request_stop();
    CHECK(isHeldBack(Order(stopped.get_token()), ResultCode::Failed));

    // `unsafe` would reach our server, but not by the loopback address, so nothing may be sent there.
    CString unsafe = Url();
    unsafe.Replace("127.0.0.1", "0.0.0.0");
    for (cstr server : Row{unsafe, "ftp://127.0.0.1/", "http://127.0.0.1:1/"}) {
        plugin.SetServers(server, "", "", "");
        CHECK_MESSAGE(isHeldBack(Order(), ResultCode::Failed), server);
    }

    plugin.SetServiceFlags(Service::Options);
    CHECK(isHeldBack(Order(), ResultCode::NotOffered));
    plugin.Release();
    CHECK(Order().xml.empty());
}

TEST_CASE_FIXTURE(Wire, "of several orders each has its own result, and one without a row has none")
{
    Say(Http("<Result><Data><Row OID='1'/><Row ErrMsg='no'/></Data></Result>"));
    const Reply reply = Ask(Market::Securities, severalOrders, {oneOfSeveral, oneOfSeveral, oneOfSeveral});
    CHECK(reply.holder.DeliveryOf(0) == Delivery::Accepted);
    CHECK(reply.holder.DeliveryOf(1) == Delivery::Refused);
    CHECK(reply.holder.DeliveryOf(2) == Delivery::Unknown);
    CHECK(reply.xml.Contains("<Record F0='8200' F1='' F2='no' "));

    auto fields = FieldsOf(TakeRequests().at(0).envelope);
    CHECK(fields["p0"] == "3");
    CHECK(fields["p3"] == "B1-1||0|0|S|2330|3|0|940.5");
}

TEST_CASE_FIXTURE(Wire, "a block of a batch is settled only by the answer for its own account")
{
    const Row row{"B1-1", "", "0", "0", "2", "2330", "3", "0", "940.5", "0", "CID1"};
    AccountEntry other = account;
    other.accountId = "B1-2";
    const BatchMap batch{{0, {{}, {row}, {}, {account}}}, {1, {{}, {row}, {}, {other}}}};

    Say(Http("<Result><Data id='B1-1' mk='s'><Row OID='1'/></Data></Result>"));
    const Reply half = AskBatch(1, batch);
    CHECK(half.holder.DeliveryOf(0, 0) == Delivery::Accepted);
    CHECK(half.holder.DeliveryOf(1, 0) == Delivery::Unknown);

    Say(Http("<Result><Data id='B1-2' mk='S'><Row OID='1'/></Data></Result>"));
    CHECK(AskBatch(1, batch).holder.DeliveryOf(0, 0) == Delivery::Unknown);

    other.marketKind = 0;
    CHECK(AskBatch(1, {{0, {{}, {row}, {}, {other}}}}).holder.DeliveryOf(0, 0) == Delivery::NotSent);
    CHECK(Ask(Market::Mixed, 1, {row}).holder.code == ResultCode::BadRequest);
}

TEST_CASE_FIXTURE(Wire, "a command of two pages asks both, but not the second when the first fails")
{
    CHECK(!Query(Market::Securities, 37, "<Data><Row/><Row/></Data>").xml.Contains("<Summary"));
    const std::vector<Request> both = TakeRequests();
    REQUIRE(both.size() == 2);
    CHECK(both[0].path + " " + both[1].path == "/ts/eCredit.aspx /ts/ePositionlist.aspx");

    Say("");
    CHECK(!Ask(Market::Securities, 37, {{"0"}}).outcome);
    CHECK(TakeRequests().size() == 1);
}

TEST_CASE_FIXTURE(Wire, "an empty answer is no word on a combination order or a subscription")
{
    Say(Http("<Result><Data><Row/></Data></Result>"));
    CHECK(!Ask(Market::Futures, 50, {{"", "", "1", "", "", "2"}}).outcome);
    CHECK(!Ask(Market::Subscription, 3, {{"B1-1", "2330"}}).outcome);
}

TEST_CASE_FIXTURE(Wire, "a refusal in a row whose columns have no place for it fails the whole request")
{
    enum { SetConditional = 28, CancelConditional = 32, SetSliced = 54, CancelSliced = 55 };
    Say(Http("<Result><Data><Row IOID='1' SAOID='1' Code='12' CodeMsg='too late'/></Data></Result>"));
    for (const int command : {SetConditional, CancelConditional, SetSliced, CancelSliced}) {
        INFO(command);
        const Reply reply = Ask(Market::Securities, command, {Row(19, "1")});
        CHECK(reply.outcome == Outcome::Failed);
        CHECK(reply.holder.DeliveryOf(0) == Delivery::Refused);
        CHECK(reply.xml.Contains("too late"));
    }
}

TEST_CASE_FIXTURE(Wire, "a ticket in place of the balances asks for a follow-up, which is made once")
{
    constexpr int balances = 19;
    const CString whole =
        "<Row AID='a' Currency='HKD' Balance='5' BuyingPower='' ConfirmDate='' ConfirmTime='' Cookie='old'/>";
    plugin.SetServers("", "", Url(), "");
    plugin.SetServiceFlags(Service::SubBrokerage);
    CHECK(Query(Market::SubBrokerage, balances, "<Data>" + whole + "</Data>")
              .xml.Contains("F2='HKD' F3='' F4='' F5='5'"));

    const Reply pending = Query(Market::SubBrokerage, balances, "<Data>" + whole + "<Row Cookie='a&amp;b'/></Data>");
    CHECK(pending.outcome == Outcome::FollowUp);
    CHECK(
        pending.xml
        == "<Request Cmd='5' SubCmd= '20'>\r\n\t<ParametersArray Count='1'>\r\n\t\t<Parameters Count='2'>\r\n"
           "\t\t\t<P0>0</P0>\r\n\t\t\t<P1>a&amp;b</P1>\r\n\t\t</Parameters>\r\n\t</ParametersArray>\r\n</Request>\r\n");

    TakeRequests();
    Reply reply;
    CHECK(!QueryPlugin(plugin, account, {Market::SubBrokerage, balances}, reply.xml, reply.holder));
    const std::vector<Request> requests = TakeRequests();
    REQUIRE(requests.size() == 2);
    CHECK(*Unwrap(requests[0].envelope) == "u0=user&Enc=M1");
    CHECK(requests[1].path + "?" + *Unwrap(requests[1].envelope) == "/ts/eHKBankBalance2.aspx?p0=0&p1=a%26b&Enc=M1");
    CHECK(!LogText().Contains("a&b"));  // the log does not contain the ticket, which is as good as a login

    Say(Http("<Result><Data><Row Cook ie='SECRETTICKET"));
    CHECK(Ask(Market::SubBrokerage, balances, {}).outcome == Outcome::Failed);
    CHECK(!LogText().Contains("SECRETTICKET"));
}

TEST_CASE_FIXTURE(Wire, "the key and the ids of a session are not sent after its end")
{
    plugin.SetSessionText("SESSIONKEY");
    plugin.AddUniqueIDs({"first"}, {"B1-9"}, "first");
    plugin.SetSessionText({});
    Say(Http(accepted));
    Order();
    CHECK(Unwrap(TakeRequests().at(0).envelope)->Contains("&u5=&u6=5&u7=0&u8=&u9=&"));
}

TEST_CASE_FIXTURE(Wire, "an order takes its state from an answer of Mode 1 only, and keeps its own terms")
{
    for (const auto& [mode, filled] : {std::pair("0", ""), {"1", "1000"}}) {
        Say(Http(fmt::format(
            "<Result><Data><Row Mode='{}' OID='7' BS='S' Qoriginal='5' Qmatched='1000'/></Data></Result>", mode)));
        const CResultOrder order = Order().At<CResultOrder>(0);
        CHECK(Join({order.OID, order.SideCode, order.Qoriginal}, " ") == "7 1 3000");
        CHECK(order.Qmatched == filled);
    }
}

TEST_CASE_FIXTURE(Wire, "pages with rules of their own read their answers by them")
{
    plugin.SetServers("", "", Url(), "");
    const struct {
        int market, command;
        const char *answer, *expected;
    } cases[] = {
        {1, 9, "<Data><CA Type='1'/><CA/><CA Type='3'/></Data>", R"(<Info><Data><CA Type="1"/><CA Type="3"/></Data>)"},
        {1, 9, "<Data/>", "(E004)"},
        {2, 61, "<Data><Row TT='1' TradeTime='0900'/><Row TT='2' TradeTime='09-13'/></Data>",
         "<Records><Record F0='2' F1='09' F2='13' F3='' "},
        {4, 9, "<Data><Row State='4' CanModify='y'/></Data>", "F13='1' F14='' F15='' F16='' F17='0' "},
        {4, 13, "<Data/>", "(E004)"},
        {5, 5, "<Data><Row Price='12.5' Qmatched='200' MatchTime='093015123'/></Data>",
         "F7='2500.00' F8='' F9='' F10='093015' "},
        {5, 8, "<Data><Row IsPreOrder='Y' Qmatched='300'/></Data>", "F9='0' "},
        {5, 19, "<Data><Row AID='a' Currency='HKD' T1='1' BuyingPower='2'/></Data>",
         "F2='HKD' F3='' F4='' F5='' F6='' "},
        {5, 22, "<Data/>", "<ErrCode></ErrCode>\r\n\t\t<Desc>Time Out</Desc>"},
        {5, 24, "<Data><Row Qoriginal='1000' Qnext='400' CanCancel='Y' CanCancelPreDelete='Y'/></Data>",
         "F10='600' F11='9' "},
    };
    for (const auto& c : cases) {
        Say(Http(fmt::format("<Result>{}</Result>", c.answer)));
        const CString xml = Ask(c.market, c.command, {{"0", "1"}}).xml;
        CHECK_MESSAGE(xml.Contains(c.expected), FromBig5(xml));
    }
}

TEST_CASE("every kind of purchase that the broker names reaches the client as a purchase")
{
    for (const auto& [code, side] : {std::pair("", 0), {"1", 1}, {"2", 2}, {"3", 1}, {"4", 2}, {"5", 1}, {"6", 2}}) {
        CResultTfxOrder order;
        order.SideCode = order.SideCode2 = code;
        CHECK(ToRecord(order).side == side);
        CHECK(ToRecord(order).side2 == side);
    }
}

TEST_CASE_FIXTURE(Wire, "a caller can carry a trade request itself, but no query")
{
    SocketReqInfo socket;
    Reply reply;
    CHECK(
        !plugin.Request(Market::Securities, ordersQuery, {account}, {}, {{"0"}}, nullptr, socket, reply.xml, nullptr));
    CHECK(reply.xml.Contains("<Result Code='8001'>"));

    const BatchMap batch{{0, {{"SIGNED"}, {threeLots}, {}, {account}}}};
    REQUIRE(plugin.Request2(Market::Securities, orderCommand, "", {account}, {}, batch, socket, reply.xml, nullptr));
    CHECK(socket.BodyForLog.Contains("<Data id='B1-1' mk='S'><Row aid='B1-1'  p0='0' p1='0' p2='B' "));
    CHECK(!socket.BodyForLog.Contains("SIGNED"));

    REQUIRE(plugin.Request(Market::Securities, orderCommand, {account}, {}, {threeLots}, nullptr, socket, reply.xml,
                           &reply.holder));
    CHECK(socket.ApiName == "eOrder");
    CHECK(socket.Data == socket.Body);
    CHECK(reply.holder.DeliveryOf(0) == Delivery::Unknown);

    socket.Headers = {{"Content-Encoding", "gzip"}};
    socket.Data = Gzip(accepted);
    CHECK(plugin.Request3(Market::Securities, orderCommand, socket, reply.xml, &reply.holder));
    CHECK(reply.holder.DeliveryOf(0) == Delivery::Accepted);
    CHECK(reply.At<CResultOrder>(0).OrderNo == "A0007");
    CHECK(!HasRequest());
}

TEST_CASE_FIXTURE(Wire, "rows come back as numbered columns")
{
    const struct {
        int marketType, command;
        const char* rows;
        Row columns;  // in the order of the result
    } cases[] = {
        {2,
         3,
         "<Row BS='MS' Qoriginal='10' Qcurrent='4' Qnext='7' State='10' CanCancel='y' CanHigh='Y' Cond='F' "
         "CodeMsg='許&apos;&#21151;'"
         " CreateTime='20240305 090702250'><Detail><Subrow Action='2' MatchTime='090703'/></Detail></Row>"
         "<Row Qoriginal='10' Qcurrent='4' State='95'/><Row Qoriginal='10' Qcurrent='4' State='97'/>",
         {"F3='4'", "F11='3' F12='5' F13='20240305' F14='090702' F15='0'", "F19='許&apos;功'",
          "F34='1' F35='090702.250'", " ><Detail F0='99'", "F23='090703.000'  /></Record>", "F11='0'", "F15='1'",
          "F11='6'"}},
        {2,
         8,
         "<Row OrderNo='old' CreateTime='20240304 130000'/><Row OrderNo='none'/><Row OrderNo='new' "
         "CreateTime='20240305 090000'/>",
         {"F8='new'", "F8='old'", "F8='none'"}},
        {2, 5, "<Row BS='S' F7='10' F9='5' Benefit='8'/>", {"F1='' ", "F4='2'", "F14='15'", "F34='8'"}},
        {2,
         6,
         "<Row Qty0Info1='100' Qty0Info4='20' Qty0Info5='30' Qty0Info6='5' Qty1Info1='10' Qty1Info4='8' Qty1Info5='2'"
         " Qty2Info1='4' Qty2Info4='1' Qty2Info5='5' Fee='9'/>",
         {"F3='95'", "F10='11'", "F17='3'", "F30='0'", "F48='9'"}},
        {2,
         29,
         "<Row ReachType='10' TargetTime='t' CanSuspend='Y'><Detail><Subrow StateMsg='m'/></Detail></Row>",
         {"F12='4'", "F30='1'", "F39='t'", "F25='m'"}},
        {4,
         3,
         "<Row State='50' RejectFlag='Y' UpdateTime='090702' RejectPrice='5'><Detail><Subrow "
         "Session='1'/></Detail></Row>",
         {"F15='99'", "F21='2'", "F27='090702.000'", "F39='999'", "F41='5'", "F20='1'"}},
        {4,
         7,
         "<Row ProductType='1' CommID='AAA'/><Row CommID='CCC' Price2='p'/><Row ProductType='3' CommID='BBB'/>",
         {"F1='BBB'", "F1='CCC'", "F39='p'", "F1='AAA'"}},
        {4, 33, "<Row Qcancel='2' TargetTime='t'/>", {"F20='2'", "F42='t'"}},
        {2, 25, "<Row A='&lt;'/>", {"<Info><Data><Row A=\"&lt;\"/></Data></Info>"}},
        {1, 11, "a<b>]]&gt;</b>c", {"<Info><Data><![CDATA[a]]]]><![CDATA[>c]]></Data></Info>"}},
    };
    for (const auto& c : cases) {
        const CString xml = FromBig5(Query(c.marketType, c.command, fmt::format("<Data>{}</Data>", c.rows)).xml);
        int position = 0;
        for (cstr column : c.columns)
            CHECK_MESSAGE((position = xml.Find(column, std::max(position, 0))) >= 0, column, " in ", xml);
    }
    CHECK(Query(2, 3, "<Data/>").xml
          == "<?xml version='1.0' encoding='big5' ?>\r\n<Result "
             "Code='0'>\r\n\t<Data>\r\n\t\t<ServerTime>T</ServerTime>\r\n"
             "\t</Data>\r\n</Result>");
}

TEST_CASE_FIXTURE(Wire,
                  "records are found by their keys, and details stay with their order in any sequence of sections")
{
    const Reply orders =
        Query(2, ordersQuery,
              "<Data ResetTime='240305-083000'>"
              "<Row AID='a' TT='0' StockID='s' TDate='d' OrderNo='N' OID='1' UpdateTime='20240305 100000250'/>"
              "<Row AID='a' TT='0' StockID='s' TDate='d' OrderNo='N' OID='2' UpdateTime='20240304 110000'/></Data>");
    CHECK(orders.holder.keys.size() == 3);
    CHECK(orders.holder.keys.at("a_0_s_N_d") == orders.holder.records[1].get());
    CHECK(orders.holder.lastTime == 100000.25);
    CHECK(orders.holder.resetTime == "083000");

    const Reply day =
        Query(2, 50,
              "<Data Type='2'><Row StockID='B' Qty0Info1='100' Qty3Info1='30' Qty1Info6='9'/><Row StockID='A'/></Data>"
              "<Data Type='9'><Row/></Data><Data Type='0'><Row><Detail><Subrow Qmatched='5'/></Detail></Row></Data>");
    CHECK(day.holder.records.size() == 3);
    CHECK(day.At<CResultHolding>(1).Qty[0].Balance == "130");
    CHECK(day.At<CResultHolding>(1).Qty[1].Info6.empty());
    CHECK(day.At<CResultOrder>(2).RecordKind == "0");
    CHECK(day.At<CResultOrder>(2).DetailList.at(0).QtyMatch == "5");
}

TEST_CASE_FIXTURE(Wire, "the library shows one function, tells about its broker and keeps a quiet line alive")
{
    const std::unique_ptr<FILE, decltype(&pclose)> symbols(
        popen(fmt::format("nm -D --defined-only -j '{}'", (ProgramFolder() / "tsKORVAN.so").string()).c_str(), "r"),
        pclose);
    char exports[64] = {};
    CHECK(std::string_view(exports, fread(exports, 1, sizeof exports, symbols.get())) == "GetTSObject\n");

    CString name;
    CHECK((plugin.GetBrokerName(name) && FromBig5(name) == "岳禾證券"));
    CHECK(FromBig5(plugin.GetResourceXml(0)).Contains("證券交易"));
    CHECK(!plugin.GetResourceXml(4));
    CHECK(plugin.GetLogo().substr(1, 3) == "PNG");

    CHECK(!plugin.Init("<TSInitData><StockResetTime>2460</StockResetTime></TSInitData>"));
    CHECK(!plugin.Init("<TSInitData>"));
    REQUIRE(plugin.Init(fmt::format(
        "<TSInitData><HKStockServer>{}</HKStockServer><HKStockTradeCheckPeriod>3600</HKStockTradeCheckPeriod>"
        "<StockOrderExpireTime>7a</StockOrderExpireTime><FutureOrderExpireTime/></TSInitData>",
        Url())));
    CHECK(plugin.GetStockOrderExpireTime() == 30);
    CHECK(plugin.GetFutureOrderExpireTime() == 0);

    Say(Http(""));
    for (const int marketType : {7, 5, 5})
        plugin.CheckTradeConnection(marketType);
    const std::vector<Request> checks = TakeRequests();
    REQUIRE(checks.size() == 1);
    CHECK(checks[0].path == "/ts//check.aspx");
    CHECK(checks[0].envelope.bytes.empty());
}
