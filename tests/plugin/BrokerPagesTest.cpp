/*
 * Tests the broker's order and query pages against the embedded broker. The cases on Desk send
 * rows of text fields and check the reply, and many then compare the journal, which shows what the
 * broker did and not just what it answered. The cases on PausedBroker work at other levels,
 * through a raw socket or through a CPluginLink that has logged in. Rows are positional, so a test
 * alters a field by its index. Order numbers count up from A0001 and a refused order uses one up
 * too, so the sequence of orders within a test matters.
 */
#include "modules/quotes/Connection.h"
#include "modules/trade/plugin/PluginLink.h"
#include "platform/core/ScopeExit.h"
#include "simulator/host/BrokerRecords.h"
#include "simulator/host/LoginHost.h"
#include "tests/plugin/PagesDesk.h"
#include "tests/plugin/ScriptedServer.h"

#include <future>
#include <sched.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

using namespace PagesDesk;

namespace {

// CPluginLink::Start takes a receiver of events, but these tests look only at what the calls
// return. Each test declares it before the link, so that it is destroyed after the link.
struct CIgnoredEvents : IBrokerEvents {
    void OnAccountUpdate(const AccountUpdate&) override {}
    void OnLineChanged(BrokerLine) override {}
};

}  // namespace

TEST_CASE_FIXTURE(Desk,
                  "orders for stocks, futures and options are placed, changed and cancelled as the journal has it")
{
    const CResultAnyOrder stock = Accepted(Market::Securities, Place, Stock("S"));
    // `kind` decides which of the other two fields counts: "1" takes `lots` off the order, "2"
    // sets `price`, and "0" cancels what is left. The order starts with 2000 shares, so taking off
    // one lot of 1000 leaves 1000.
    const auto modify = [&](cstr kind, cstr lots, cstr price) {
        return Accepted(Market::Securities, Modify,
                        {stocks, stock.TDate, "0", "0", stock.OID, stock.OrderNo, "2330", "1", "2", "2", "0", "0", kind,
                         lots, price, "0"});
    };
    CHECK(stock.Qcurrent == "2000");
    CHECK(modify("1", "1", "").Qcurrent == "1000");
    CHECK(modify("2", "", "901").Price == "901");
    CHECK(modify("0", "", "").State == "97");

    for (const auto& [type, code, price, newPrice] :
         {std::tuple("0", "TXFC5", "21000", "21001"), {"1", "TXO22200C5", "1.5", "1.6"}}) {
        const CResultAnyOrder order = Accepted(Market::Futures, Place, Contract(code, type, code, price));
        for (const char* kind : {"1", "2", "0"}) {
            const Row row{kind, order.TDate, order.OID, order.OrderNo, "3",      type, "3", "0",
                          "0",  "2",         "",        "0",           newPrice, "0"};
            // Three contracts are placed and the reduction takes one off, so 2 remain. The new
            // price leaves them at 2, and the cancellation brings them to 0.
            CHECK(Accepted(Market::Futures, Modify, row).Qcurrent == (*kind == '0' ? "0" : "2"));
        }
    }

    CHECK(stock.OrderNo == "A0001");
    // F14 keeps the price at which the order was placed, while F15 has the price after the change.
    CHECK(Page(Market::Futures, Orders).Contains("F14='21000' F15='21001'"));
    CHECK(Page(Market::Futures, Orders).Contains("F36='1.5' F37='0' F38='0'"));
    CHECK(Journal()
          == "S A0001, new 2000 at 900, reduce 1000 at 900, reprice 1000 at 901, cancel 1000 at 901\n"
             "TXFC5 A0002, new 3 at 21000, reduce 1 at 21000, reprice 2 at 21001, cancel 2 at 21001\n"
             "TXO22200C5 A0003, new 3 at 1.5, reduce 1 at 1.5, reprice 2 at 1.6, cancel 2 at 1.6\n");
}

TEST_CASE_FIXTURE(Desk, "several orders go at once, in their units, and one that is refused stops no other")
{
    // The quantity is 2 in all rows, but the fourth argument decides its unit. With "1" and "7" it
    // means 2 shares, and otherwise 2 lots, which the journal shows as 2000. The row "fixed" has
    // no price and is entered at 0.
    RowList rows{Stock("lots"), Stock("dear", "5000"), Stock("late", "900", "2", "1"), Stock("fixed", "", "2", "2"),
                 Stock("odd", "900", "2", "7")};
    for (Row& row : rows)
        (row = OfSeveral(row)).back() = "R";
    const Reply placed = Ask(Market::Securities, PlaceSeveral, rows);
    CHECK(placed.holder.DeliveryOf(1) == Delivery::Refused);
    // The message comes in Big5 and must be converted before it can be compared with a literal of
    // the source.
    CHECK(FromBig5(placed.At<CResultOrder>(1).ErrMsg) == "委託價格超過漲跌停範圍");

    const auto cancel = [&](cstr oid) { return Row{stocks, "", "0", "0", oid, "", "2330", "1", "0"}; };
    // The unknown OID 99 stands first on purpose: the valid cancellation behind it must still go
    // through.
    const Reply cancelled =
        Ask(Market::Securities, CancelSeveralStocks, {cancel("99"), cancel(placed.At<CResultOrder>(0).OID)});
    CHECK(cancelled.holder.DeliveryOf(0) == Delivery::Refused);
    CHECK(cancelled.holder.DeliveryOf(1) == Delivery::Accepted);

    const CResultAnyOrder future =
        Accepted(Market::Futures, PlaceSeveral, OfSeveral(Contract("F", "0", "TXFC5", "21000")));
    Accepted(Market::Futures, CancelSeveralFutures, {futures, "", future.OID, "", "", "0", "0"});

    // A quantity that is not a number spoils the whole request, unlike a price that is too high,
    // which costs only its own row. The first row is renamed so that the journal would show
    // "never" if any part of the request had been taken.
    rows[4][6] = "two";
    rows[0][10] = "never";
    CHECK(Ask(Market::Securities, PlaceSeveral, rows).holder.errorCode == "SIM400");
    // "dear" has no order number here, yet it used one up: the next order is A0003.
    CHECK(Journal()
          == "lots A0001, new 2000 at 900, cancel 2000 at 900\ndear , refuse 2000 at 5000\nlate A0003, new 2 at 900\n"
             "fixed A0004, new 2000 at 0\nodd A0005, new 2 at 900\nF A0006, new 3 at 21000, cancel 3 at 21000\n");
}

TEST_CASE_FIXTURE(Desk, "stocks and futures are placed and cancelled in one batch, each account in its block")
{
    const AccountList ofStocks{{.accountId = stocks, .marketKind = MarketKind::Securities}},
        ofFutures{{.accountId = futures, .marketKind = MarketKind::Futures}};
    // The first argument is the command, 1 for placing and 2 for cancelling. The four lists of a
    // block have its rows in the second and its accounts in the fourth. DeliveryOf takes the block
    // first, then the row within it.
    const Reply placed =
        AskBatch(1, {{0, {{}, {OfSeveral(Stock("dear", "5000")), OfSeveral(Stock("S"))}, {}, ofStocks}},
                     {1, {{}, {OfSeveral(Contract("F", "0", "TXFC5", "23000", "2"))}, {}, ofFutures}}});
    CHECK(placed.holder.DeliveryOf(0, 0) == Delivery::Refused);
    CHECK(placed.holder.DeliveryOf(0, 1) == Delivery::Accepted);
    CHECK(placed.holder.DeliveryOf(1, 0) == Delivery::Accepted);
    // Numbers run on across the blocks: the refused stock order took the first, "S" the second, so
    // the future gets A0003.
    CHECK(
        placed.xml.Contains("<OrderBlock id='SIM0-1000001' mk='F'>\r\n<Record F0='0' F1='' F2='' F3='0' F4='A0003' "));

    const auto oidOf = [&](int block) {
        // Takes the last record of the block, which for the stocks is "S", since the refused
        // "dear" stands before it. A record of another type makes the cast throw, which fails the
        // test.
        return dynamic_cast<const CResultAnyOrder&>(*placed.holder.blocks.at(block).records.back()).OID;
    };
    const Row stock{stocks, "", "", "0", "0", oidOf(0), "", "2330", "1", "", "", "", "0"},
        future{futures, "", "", oidOf(1), "", "", "0", "", "", "0"};
    // The blocks now come in reverse order, futures first, so block 1 is the stock's. That the
    // future was cancelled too is left to the journal to show.
    const Reply cancelled = AskBatch(2, {{0, {{}, {future}, {}, ofFutures}}, {1, {{}, {stock}, {}, ofStocks}}});
    CHECK(cancelled.holder.DeliveryOf(1, 0) == Delivery::Accepted);
    CHECK(Journal()
          == "dear , refuse 2000 at 5000\nS A0002, new 2000 at 900, cancel 2000 at 900\n"
             "F A0003, new 3 at 23000, cancel 3 at 23000\n");
}

TEST_CASE_FIXTURE(Desk, "the credit query gives what is borrowed, then the positions")
{
    Row onMargin = Stock("margin", "1000", "1");
    onMargin[2] = "5";
    // The loan depends on the price at which the order was filled, not on its limit, so it is
    // taken from the answer. A price above 0 also proves that the order was filled at once.
    const double price = ToDouble(Accepted(Market::Securities, Place, onMargin).AvgPrice);
    REQUIRE(price > 0);
    const CString xml = Ask(Market::Securities, 7, {{stocks}}).xml;
    // One lot of 1000 shares is lent at 60 percent, hence 600 times the price: a fill at 900 gives
    // a loan of 540000.
    CHECK(Page(Market::Securities, 6).Contains(fmt::format("F42='{:.0f}'", price * 600)));
    CHECK(Ask(Market::Securities, 44, {{stocks, "1"}}).xml.Contains(fmt::format("F14='0' F15='{:.0f}'", price * 600)));
    CHECK(Page(Market::Securities, 43).Contains("F7='16"));
    CHECK_MESSAGE(xml.Contains(fmt::format("<Summary F0='{:.0f}' F1='0' F2='' F3='' F4=''  /><Records>", price * 600)),
                  xml);
}

TEST_CASE("an order without an answer is unknown; its CID finds it, and it is never taken twice")
{
    // The third value tells whether the order reached the broker although its answer did not come
    // back. The sender can't tell the two cases apart, so all four must give Unknown. Only the
    // first element names std::tuple, because the type of the list is deduced from it.
    for (const auto& [fault, mend, hasArrived] : {std::tuple("order drop", "order drop 0", true),
                                                  {"order lose", "order lose 0", false},
                                                  {"delay order 20000", "delay order 0", true},
                                                  {"line silent", "line on", false}}) {
        INFO(std::string(fault));
        // A new desk for each fault starts with an empty journal and the number A0001.
        Desk desk(2);
        desk.Do(fault);
        CHECK(desk.Ask(Market::Securities, Place, {Desk::Stock("once")}).holder.DeliveryOf(0) == Delivery::Unknown);
        desk.Do(mend);

        const Reply found = desk.Ask(Market::Securities, Orders, {{""}});
        CHECK(found.holder.records.size() == (hasArrived ? 1 : 0));
        CHECK(found.xml.Contains("F30='once'") == hasArrived);
        // The same CID is sent again. If the first order had arrived, the answer is that order; if
        // not, it is placed only now. Both ways it is A0001, and the journal has a single entry.
        CHECK(desk.Accepted(Market::Securities, Place, Desk::Stock("once")).OrderNo == "A0001");
        CHECK(desk.Journal() == "once A0001, new 2000 at 900\n");
    }
}

TEST_CASE_FIXTURE(Desk, "an order is answered while 200 queries wait, and a slow answer still counts")
{
    Do("delay query 25000");
    Do("delay order 100");
    std::stop_source stop;
    std::vector<std::future<Reply>> queries;
    for (int i = 0; i < 200; ++i)
        queries.push_back(
            std::async(std::launch::async, [&] { return Ask(Market::Securities, Orders, {{""}}, stop.get_token()); }));
    // Declared after `queries`, so it runs before they are destroyed, also when a REQUIRE fails.
    // The destructor of a future made by std::async waits for its thread, so without the stop
    // request the test would sit through the delay.
    const ScopeExit giveUp([&] { stop.request_stop(); });

    Accepted(Market::Securities, Place, Stock("first"));
    Accepted(Market::Securities, Place, Stock("second"));
    for (const std::future<Reply>& query : queries)
        REQUIRE(query.wait_for(std::chrono::seconds(0)) == std::future_status::timeout);
}

TEST_CASE_FIXTURE(Desk, "the pages take an order only from the user who has logged in")
{
    const AccountEntry sound = account;
    Accepted(Market::Securities, Place, Stock("sound"));
    // Spoils one thing, checks that the order is refused, then puts back the account and the time,
    // so that each case differs from a valid order in one respect only.
    const auto codeAfter = [&](const std::function<void()>& spoil) {
        spoil();
        const Reply reply = Ask(Market::Securities, Place, {Stock("spoilt")});
        CHECK(reply.holder.DeliveryOf(0) == Delivery::Refused);
        account = sound;
        TakeTime();
        return reply.holder.errorCode;
    };
    CHECK(codeAfter([&] { account.tradeKey = "guessed"; }) == "1001");
    CHECK(codeAfter([&] { account.loginId = "sales"; }) == "1001");
    CHECK(codeAfter([&] { account.password = "guessed"; }) == "SIM403");
    CHECK(codeAfter([&] { plugin.SetTimeOffset(3600); }) == "SIM401");
    // This must stay last: logging out ends the session at the broker, and putting back the
    // account does not revive it.
    CHECK(codeAfter([&] { services->Trading().Core().LogOut(sound.tradeKey); }) == "1001");

    CHECK(!LogText().Contains(sound.tradeKey));
    // None of the "spoilt" orders has left a trace, not even as a refusal.
    CHECK(Journal() == "sound A0001, new 2000 at 900\n");
}

TEST_CASE_FIXTURE(Desk, "when the broker's clock is set, his next answer tells it, although it is a refusal")
{
    for (const int ahead : {3600, -86400}) {
        Do(fmt::format("habit other-clock {}", ahead));
        // This refusal brings the broker's time along, so the next order passes without anyone
        // setting the offset. The second round starts from the offset learnt in the first, and is
        // therefore refused once as well.
        CHECK(Ask(Market::Securities, Place, {Stock("refused")}).holder.errorCode == "SIM401");
        Accepted(Market::Securities, Place, Stock(fmt::format("ahead by {}", ahead)));
    }
}

TEST_CASE_FIXTURE(Desk, "a password holds no longer once it is changed")
{
    Accepted(Market::Securities, Place, Stock("before"));
    REQUIRE(services->Login().Service().ChangePassword("demo", "密碼1234"));
    // The change was made at the broker alone, so the desk still sends the old password here.
    CHECK(Ask(Market::Securities, Place, {Stock("old")}).holder.errorCode == "SIM403");
    // The account entry holds its password in Big5, while the login service was given the text as
    // it stands in the source.
    account.password = *ToBig5("密碼1234");
    Accepted(Market::Securities, Place, Stock("new"));
}

TEST_CASE_FIXTURE(Desk, "a value that no answer could carry is not taken")
{
    // The length is given because a plain literal would end at the zero byte and arrive as "a".
    CHECK(Ask(Market::Securities, Place, {Stock(std::string("a\0b", 3))}).holder.errorCode == "SIM400");
    // The list of orders can still be read, so the bad value has not got into it.
    CHECK(Ask(Market::Securities, Orders, {{""}}).outcome);
}

TEST_CASE_FIXTURE(Desk, "an emerging stock is refused in its own row")
{
    // The fourth argument "5" makes this an order for an emerging stock. It is well-formed, so
    // unlike a malformed quantity it must not take the other row down with it.
    RowList rows{Stock("emerging", "900", "2", "5"), Stock("lots")};
    for (Row& row : rows)
        (row = OfSeveral(row)).back() = "R";
    const Reply reply = Ask(Market::Securities, PlaceSeveral, rows);
    CHECK(reply.holder.DeliveryOf(0) == Delivery::Refused);
    CHECK(reply.holder.DeliveryOf(1) == Delivery::Accepted);
}

TEST_CASE_FIXTURE(Desk, "an order needs no port of the machine, which strangers could have taken")
{
    if (geteuid() != 0)
        return;  // skipped: a network for the test can be made by root only
    // unshare changes the network only for the thread that calls it, so the order is sent from a
    // thread of its own and the rest of the program keeps its network. A Unix socket with a path
    // in the file system can still be reached from there.
    std::jthread([&] {
        // gives only this thread a network of its own, without a working loopback device
        REQUIRE(unshare(CLONE_NEWNET) == 0);
        Accepted(Market::Securities, Place, Stock("S"));
    }).join();
}

TEST_CASE_FIXTURE(PausedBroker, "a request without end is cut off, and does not hold up the end")
{
    const CString url = services->Pages()->BaseUrl();
    sockaddr_un address{AF_UNIX};
    // The socket's path is the third part of the URL when it is split at the colons.
    const CString file = Split(url, ':').at(2);
    // copy adds no terminating zero. The initialisation has filled sun_path with zeros, and
    // leaving out its last byte keeps one of them at the end.
    file.copy(address.sun_path, sizeof address.sun_path - 1);
    const int line = socket(AF_UNIX, SOCK_STREAM, 0);
    const ScopeExit hangUp([&] { close(line); });
    // Without MSG_NOSIGNAL, writing to a connection that the broker has closed would raise SIGPIPE
    // and end the test program. This way send fails and the lambda returns false.
    const auto say = [&](const std::string& text) { return send(line, text.data(), text.size(), MSG_NOSIGNAL) > 0; };
    REQUIRE(connect(line, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0);
    REQUIRE(say("POST /ts/eOrder.aspx HTTP/1.1\r\nX-Filler: "));

    // Counts down, and anything left at the end means that a send failed, so the broker hung up
    // first. The flood could send 299 blocks of 100,000 bytes, about 30 MB, and the drops would go
    // on for about 30 seconds. Each subcase runs the test from the top, with a new connection and
    // a full count.
    int rounds = 300;
    SUBCASE("in a flood")
    {
        while (--rounds > 0 && say(std::string(100'000, 'x'))) {
        }
    }
    SUBCASE("in drops")
    {
        // Once this query is answered, the broker has also accepted the stranger's connection.
        CPluginCaller(url, {}).Ask(Market::Securities, Orders, {{""}});
        // The thread is joined at the end of this block, after services.reset() has shut the
        // broker down with the connection still open. `rounds` is therefore settled when it is
        // checked below.
        const std::jthread stranger([&] {
            while (--rounds > 0 && say("x"))
                std::this_thread::sleep_for(std::chrono::milliseconds(100));
        });
        services.reset();
    }
    CHECK(rounds > 0);
}

TEST_CASE_FIXTURE(Desk, "the pages tell what was traded, today and on past days")
{
    Accepted(Market::Securities, Place, Stock("sale", "846", "1", "0", "2"));
    // The limits of 23000 and 21500 let both orders be filled. Two contracts are bought and one is
    // sold, which leaves the position of 1 that the pages show further down.
    Row buy = Contract("buy", "0", "TXFC5", "23000"), sell = Contract("sell", "0", "TXFC5", "21500", "2");
    buy[6] = "2";
    sell[6] = "1";
    Accepted(Market::Futures, Place, buy);
    Do("step 30");
    Accepted(Market::Futures, Place, sell);

    using Pages = std::initializer_list<std::tuple<int, int, const char*>>;
    const auto check = [&](Pages pages) {
        for (const auto& [marketType, command, expected] : pages) {
            const CString xml = Page(marketType, command);
            CHECK_MESSAGE(xml.Contains(expected), marketType, "/", command, ": ", xml);
        }
    };
    // These pages are checked twice, today and after the change of day, and must read the same
    // both times.
    const Pages history = {{2, 8, "F8='A0001' F9='1000'"},
                           {2, 33, "F27='sale'"},
                           {2, 5, "F21='20250305'"},
                           {4, 5, "F13='A0003' F14='1'"},
                           {4, 6, "F19='sell'"},
                           {4, 20, "F3='TXFC5' F4='2' F5='1'"},
                           {4, 20, "<Detail F0='20250303' F1='0001' F2='A0002' F3='1'"},
                           {2, 45, "F0='20250303' F1='20250305'"}};
    check(history);
    // These are checked on the day of the trades only. The sale of 1000 shares brings the holding
    // from 5000 down to 4000.
    check({{2, 4, "F16='台積電'"},
           {2, 53, "F14='1000'"},
           {2, 6, "F1='2330' F2='5000' F3='4000'"},
           {2, 24, "F7='4000'"},
           {2, 25, "StockID=\"2330\""},
           {2, 38, "F5='4000'"},
           {2, 43, "F12='4000'"},
           {2, 36, "F3='0' F4='0' F5='0' F6='9"},
           {1, 11, "現金 1"},
           {4, 4, "F24='buy'"},
           {4, 7, "F7='1'"},
           {4, 51, "F8='2' F9='1' F10='1'"},
           {4, 41, "F2='184000'"}});
    CHECK(Ask(2, 22, {{stocks}}).At<CResultMatch>(1).CID == "sale");
    CHECK(Ask(4, 30, {{futures}}).holder.records.back()->RecordKind == "2");

    Do("time 20250304-100000");
    // The list of orders covers the current day only, so it is empty after the change of day,
    // while the position carries over.
    CHECK(Ask(2, Orders, {{""}}).holder.records.empty());
    check({{2, 13, "F0='1'"}});
    const Reply day = Ask(4, 30, {{futures}});
    CHECK(day.At<CResultTfxPosition>(0).OrderNo == "A0002");
    CHECK(day.At<CResultTfxOldPosition>(1).AvgPrice == day.At<CResultTfxPosition>(0).AvgPrice);
    check(history);
}

TEST_CASE_FIXTURE(PausedBroker, "when the plug-in's own time is up, an order is unknown and a query has failed")
{
    CIgnoredEvents events;
    REQUIRE(NyDInitData());
    // Declared before the link, so NyDFiniData runs only after the link is gone.
    const ScopeExit end(NyDFiniData);
    CPluginLink link(services->OpenBrokerSession(""), **LoadTradePlugin(services->Pages()->BaseUrl(), {}, 1));
    link.Start(events);
    const AccInfo account = link.LogIn({"demo", "demo1234"}, {})->accounts.at(0);
    // The line goes silent only now, because the login needs an answer.
    Do("line silent");

    const NyTP_ORDER_ROW row{
        {NyT_TT::WholeLots, NyT_OT::Cash, "2330", "", NyTP_Side::Buy, NyTP_Side::None, NyT_PT::Limit, 900},
        account,
        1000};
    // The order may have reached the broker, so it can't be called failed. A query changes
    // nothing, so it simply has no result.
    CHECK(link.TransmitOrders({OrderAction::New, {row}}, {}).at(0).state == SendState::Unknown);
    CHECK(!link.QueryOrders(account, {}));
}

TEST_CASE_FIXTURE(PausedBroker, "holdings that the broker returns for another account are dropped")
{
    CIgnoredEvents events;
    REQUIRE(NyDInitData());
    const ScopeExit end(NyDFiniData);
    CScriptedServer server;
    // The session belongs to the embedded broker, but the pages are asked from the scripted
    // server, which can give an answer that mixes two accounts.
    CPluginLink link(services->OpenBrokerSession(""), **LoadTradePlugin(server.Url()));
    link.Start(events);
    const AccInfo account = link.LogIn({"demo", "demo1234"}, {})->accounts.at(0);
    server.Say(CScriptedServer::Http("<Result ServerTime='T'><Data><Row AID='" + account.accountId
                                     + "' StockID='2330' Qty0Info1='1000'/><Row AID='SIM0-0000009' StockID='2317'/>"
                                       "</Data></Result>"));
    const auto holdings = link.QueryHoldings(account, {});
    REQUIRE(holdings);
    REQUIRE(holdings->size() == 1);
    CHECK(holdings->at(0).product == "2330");
}

TEST_CASE_FIXTURE(PausedBroker, "queries through the plug-in give the records that the broker pushes")
{
    CIgnoredEvents events;
    REQUIRE(NyDInitData());
    const ScopeExit end(NyDFiniData);
    CPluginLink link(services->OpenBrokerSession(""), **LoadTradePlugin(services->Pages()->BaseUrl()));
    link.Start(events);
    const std::vector<AccInfo> accounts = link.LogIn({"demo", "demo1234"}, {})->accounts;
    // The new password has characters outside Big5.
    REQUIRE(!link.ChangePassword({"demo", "demo1234", "密码 &é"}, {})->hasFailed);

    using namespace NyTP_Side;
    // Returns the states in the sequence of the rows, so that they can be compared or counted as a
    // whole.
    const auto send = [&](OrderAction action, const std::vector<NyTP_ORDER_ROW>& rows) {
        std::vector<SendState> states;
        std::ranges::transform(link.TransmitOrders({action, rows}, {}), std::back_inserter(states),
                               &NyTP_ORDER_RESULT::state);
        return states;
    };
    const auto stock = [&](int tradeType, int orderType, int side, double price, int shares) {
        return NyTP_ORDER_ROW{
            {tradeType, orderType, "2330", "", side, None, NyT_PT::Limit, price}, accounts[0], shares};
    };
    const std::vector<NyTP_ORDER_ROW> shares = {stock(NyT_TT::WholeLots, NyT_OT::Cash, Buy, 900, 3000),
                                                stock(NyT_TT::WholeLots, NyT_OT::Cash, Buy, 901, 2000),
                                                stock(NyT_TT::WholeLots, NyT_OT::Margin, Buy, 1000, 1000),
                                                stock(NyT_TT::WholeLots, NyT_OT::Short, Sell, 900, 1000),
                                                stock(NyT_TT::OddInSession, NyT_OT::Cash, Sell, 900, 7),
                                                stock(NyT_TT::WholeLots, NyT_OT::Cash, Buy, 900.3, 1000)};
    // Six orders are sent and five pass. The price 900.3 is the odd one, since it is no multiple
    // of the tick size at that level.
    CHECK(std::ranges::count(send(OrderAction::New, shares), SendState::Accepted) == 5);
    // 1500 shares are not a whole number of lots of 1000, so this order must be stopped before it
    // is sent.
    CHECK(send(OrderAction::New, {stock(NyT_TT::WholeLots, NyT_OT::Cash, Buy, 900, 1500)}).at(0) == SendState::NotSent);
    const NyTP_ORDER_ROW straddle{
        {NyTP_TTType::OptionCombination, 0, "TXO22200C5", "TXO22200O5", Buy, Buy, NyT_PT::Limit, 5000}, accounts[1], 1};
    const NyTP_ORDER_ROW future{{NyT_TT::Futures, 0, "TXFC5", "", Sell, None, NyT_PT::Limit, 23000}, accounts[1], 2};
    CHECK(send(OrderAction::New, {straddle, future}) == std::vector(2, SendState::Accepted));

    std::vector<NyTP_ORDER_ROW> waiting;
    // The result is kept in `orders` because the loop would otherwise read from a temporary that
    // is already destroyed.
    for (const auto orders = *link.QueryOrders(accounts[0], {});
         const NyTP_QUERYORDER_RECORD& order : orders | std::views::take(2))
        waiting.push_back({order, accounts[0], order.qtyOrdered, order.qtyOrdered, 0, 1000, 902});
    // The cancellation must come last, since it leaves nothing to change.
    for (const OrderAction action : {OrderAction::Quantity, OrderAction::Price, OrderAction::Cancel})
        CHECK(send(action, waiting) == std::vector(2, SendState::Accepted));
    Do("step 30");

    for (const AccInfo& account : {accounts[0], accounts[1]}) {
        const Broker::CBroker& broker = services->Trading().Core();
        // `direct` comes straight from the broker's core and `through` by way of the pages and the
        // plug-in. Comparing whole records finds a field that is lost or altered on the way.
        const auto direct = ToRecords(broker.OrdersOf(account.accountId)), through = *link.QueryOrders(account, {});
        REQUIRE(through.size() == direct.size());
        for (std::size_t i = 0; i < direct.size(); ++i)
            CHECK_MESSAGE((through[i] == direct[i]), direct[i].oid);
        CHECK(link.QueryHoldings(account, {})->size() == broker.StatementOf(account.accountId).holdings.size());
        CHECK((*link.QueryPositions(account, {}) == ToRecords(broker.StatementOf(account.accountId).listedInterest)));
    }
    CHECK(link.QueryPage(accounts[0], "eTransMoney", {}, {})->Contains(R"(PayDate="20250305" Net="0" Net2="1)"));
    CHECK(link.QueryPage(accounts[0], "eNoSuchPage", {}, {}).error().errorCode == "SIM404");

    Do("time 20250303-120000");  // the client's clock goes on from the time that the login told, so it is behind now
    CHECK(link.QueryOrders(accounts[0], {}));
}
