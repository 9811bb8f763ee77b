// Sends every command of the plug-in to the embedded broker, and checks the answer.
#include "modules/trade/plugin/PluginQuery.h"
#include "tests/plugin/PagesDesk.h"

#include <set>

using namespace PagesDesk;

namespace {

// The columns have fixed places that differ from one kind of row to another. The CID stands last
// here, where the tests set it to tell orders apart.
Row Abroad(cstr cid, cstr price, cstr side = "1")
{
    return {overseas, "", "12", side, "0005.HK", "400", "0", price, "0", cid};
}

Row Conditional(cstr cid)
{
    // The first field, which in other rows has the account id, is empty. Run hands the account to
    // QueryPlugin separately.
    return {"", "", "0", "0", "1", "2330", "1", "0", "900", cid, "", "", "", "1", "800", "", "", "", ""};
}

Row ConditionalFuture(cstr cid)
{
    return {futures, "", "0", "TXFC5", "1", "0", "21000", "1", "2", "0", cid, "", "1", "20000", "", "", "", "", "", ""};
}

Row Sliced(cstr cid)
{
    return {"", "0", "0", "1", "2330", "2", "0", "900", "", cid, "", "", "130000", "1", "60"};
}

Row StockChange(cstr oid, cstr kind)
{
    // The row has both a number of lots and a price, and `kind` tells which one applies: "1" the
    // lots, "2" the price.
    return {stocks, "", "0", "0", oid, "", "2330", "1", "2", "2", "0", "0", kind, "1", "901", "0"};
}

Row FuturesChange(cstr oid, cstr kind)
{
    // Here `kind` is the first field, not the thirteenth as for stocks.
    return {kind, "", oid, "", "3", "0", "3", "0", "0", "1", "", "0", "21001", "0"};
}

// Sends tables of commands and remembers which ones were sent, so that the test can afterwards go
// through the commands that no table has. Since it derives from Desk, all tables of a test work on
// the same broker.
struct Catalogue : Desk {
    struct Case {
        int market;
        std::vector<int> commands;
        Row row;
        const char* expected;  // a text that the result must contain
    };

    void Run(std::initializer_list<Case> cases)
    {
        for (const Case& c : cases) {
            // All commands of a case get the same row and must give the same expected text. They
            // run strictly in the order written, because each may change the broker's state for
            // those that follow.
            for (const int command : c.commands) {
                Reply reply;
                QueryPlugin(plugin, account, {c.market, command, c.row}, reply.xml, reply.holder);
                // The answer is in Big5, while the expected texts are in the encoding of the
                // source. A failed check does not end the run, so one wrong answer still lets the
                // remaining commands be tried.
                CHECK_MESSAGE(FromBig5(reply.xml).Contains(c.expected), c.market, "/", command, " ",
                              FromBig5(reply.xml));
                asked.emplace(c.market, command);
            }
        }
    }

    std::set<std::pair<int, int>> asked;
};

}  // namespace

// The tables depend on each other: the first places and changes orders, the second makes plans,
// subscriptions and withdrawals, and the later ones read back what these have left. A row that
// creates something, if added or removed in the middle, shifts the numbers that later rows expect.
TEST_CASE_FIXTURE(Catalogue, "each command gets the broker's answer from the state that those before it have left")
{
    // The values are the market numbers sent to the plug-in. They must stay consecutive, since the
    // last loop counts from Acc to Abr.
    enum { Acc = 1, Sec, Sub, Fut, Abr };
    // Asks the broker which share is on offer that day, so that the subscription below needs no
    // fixed code. There must be an offer, as the result is used unchecked.
    const CString offered = services->Trading().Core().OfferOn(20250303)->product.code;
    Do("time 20250303-100000");

    // The orders in this table get the OIDs 1 to 11, which later rows use.
    Run({
        {Sec, {1}, Stock("sold", "860", "1", "0", "2"), "F1='A0001'"},
        {Sec, {10}, {stocks, "", "0", "0", "1", "2330", "2", "0", "900", "0", "waits"}, "F4='A0002'"},
        {Sec, {2}, StockChange("2", "1"), "F5='1'"},
        {Sec, {62}, StockChange("2", "2"), "F5='1'"},
        {Sec, {12}, {stocks, "", "0", "0", "2", "", "2330", "1", "0"}, "F8='1'"},
        {Fut, {1}, Contract("bought", "0", "TXFC5", "23500"), "F1='A0003'"},
        {Fut, {1}, {futures, "0", "TXFC5", "2", "0", "21000", "1", "2", "0", "", "", "", "closes"}, "F1='A0004'"},
        {Fut, {10}, OfSeveral(Contract("waits", "0", "TXFC5", "21000")), "F4='A0005'"},
        {Fut, {2}, FuturesChange("5", "1"), "F5='1'"},
        {Fut, {48}, FuturesChange("5", "2"), "F5='1'"},
        {Fut, {11}, {futures, "", "5", "", "", "0", "0"}, "F8='1'"},
        {Fut, {50}, {futures, "TXO22200C5", "1", "1", "TXO22200O5", "1", "0", "1", "2", "R", "pair"}, "F1='A0006'"},
        {Abr, {1}, Abroad("bought", "500"), "F2='A0007'"},
        {Abr, {10}, OfSeveral(Abroad("waits", "10")), "F4='A0008'"},
        {Abr, {2}, {overseas, "", "", "12", "8", "", "0005.HK", "1", "", "", "", "0", "2", "", "11"}, "F3='A0008'"},
        {Abr, {11}, {overseas, "", "", "8", "", "0005.HK", "1"}, "F0='0'"},
        {Abr, {1}, Abroad("third", "10"), "F2='A0009'"},
        {Abr, {23}, {overseas, "", "", "9", "", "0005.HK", "1"}, "F2='A0009'"},
    });

    // The plans, subscriptions and withdrawals in this table get the ids 1 to 13, which later rows use.
    Run({
        {Sec, {28}, Conditional("c1"), "F1='00000001'"},
        {Sec, {28}, Conditional("c2"), "F1='00000002'"},
        {Sec, {28}, Conditional("c3"), "F1='00000003'"},
        {Sec, {31}, {stocks, "", "0", "1"}, "F0='1' F1='00000001'"},
        {Sec, {32}, {"", "0", "2"}, "F0='1' F1='00000002'"},
        {Sec, {35}, {"", "0", "3"}, "F0='0' F1='' F2='' F3='1' F4='00000003'"},
        {Sec, {35}, {"", "0", "1"}, "F0='8200' F1='1017'"},
        {Fut, {32}, ConditionalFuture("f4"), "F1='00000004'"},
        {Fut, {32}, ConditionalFuture("f5"), "F1='00000005'"},
        {Fut, {32}, ConditionalFuture("f6"), "F1='00000006'"},
        {Fut, {38}, {futures, "", "1", "4"}, "F0='1' F1='00000004'"},
        {Fut, {39}, {"", "1", "5"}, "F0='1' F1='00000005'"},
        {Fut, {40}, {"", "1", "6"}, "F3='1' F4='00000006'"},
        {Sec, {54}, Sliced("s7"), "F1='00000007'"},
        {Sec, {54}, Sliced("s8"), "F1='00000008'"},
        {Sec, {55}, {"", "7"}, "F1='00000007'"},
        {Sec, {56}, {"", "8"}, "F3='1' F4='00000008'"},
        {Sub, {3}, {stocks, offered, "new"}, "申購成功，序號 00000009"},
        {Sub, {2}, {stocks, "9"}, "已取消申購"},
        {Fut, {13}, {futures, "TWD", "5000", "w10"}, "F0='0' F1='已受理，序號 00000010'"},
        {Fut, {13}, {futures, "TWD", "7000", "w11"}, "F0='0'"},
        {Fut, {14}, {futures, "11"}, "F0='0'"},
        {Abr, {15}, {overseas, "USD", "100.25", "w12"}, "F0='00000012' F1='100.25' F2='0'"},
        {Abr, {15}, {overseas, "HKD", "7", "w13"}, "F0='00000013'"},
        {Abr, {16}, {overseas, "13"}, "F0='00000013'"},
        {Sec, {27}, {stocks, "2330", "512.5"}, "F0='0'"},
    });

    // The table below reads back what the first two have left, and two of its commands must name
    // the stock halted here. Its sums follow from the withdrawals: 300000.00 less the 100.25
    // withdrawn gives 299899.75 USD, while HKD is back at 2000000.00 because withdrawal 13 was
    // cancelled.
    Do("halt 2317.TW 1");
    Run({
        {Acc, {10}, {stocks}, "正常"},
        {Acc, {11}, {stocks}, "現金"},
        {Sec, {3, 11, 14, 15, 46, 47, 48}, {""}, "F8='A0010'"},
        {Sec, {4, 23, 5, 8, 9, 42, 33, 34, 53, 40, 26, 6, 18, 24, 43, 38, 39}, {stocks}, "'2330'"},
        {Sec, {7, 37}, {stocks}, "<Summary F0='0'"},
        {Sec, {13, 36, 45}, {stocks}, "<Record "},
        {Sec, {44}, {stocks, "1"}, "F6='A0001'"},
        {Sec, {19}, {stocks}, "F4='0' F5='20' F6='退還申購處理費'"},
        {Sec, {41}, {stocks}, "F1='入金' F2='10000000' F3='80700000000011'"},
        {Sec, {20}, {stocks}, R"(OT1UsedQuota="0")"},
        {Sec, {21, 49}, {stocks}, R"(StockID="2317")"},
        {Sec, {22, 50}, {stocks}, "<Result Code='0'>"},
        {Sec, {24}, {stocks}, "F19='512.5'"},
        {Sec, {25}, {stocks}, R"(StockID="2330")"},
        {Sec, {29, 30}, {stocks}, "F16='已全部送出'"},
        {Sec, {51}, {stocks}, "F0='SIM0' F1='SIM0-0000001'"},
        {Sec, {52}, {stocks, "2317"}, "F2='0' F3='0' F4='60'"},
        {Sec, {57, 58}, {stocks}, "F2='00000008'"},
        {Sec, {61}, {stocks}, "F5='20250227' F6='20250303' F7='1' F8='0' F9='20250303' F10='143000' F11='20250304'"},
        {Sub, {1}, {stocks}, "F6='已取消'"},
        {Sub, {4}, {stocks}, "F8='20250303' F9='20250307' F10='20250310'"},
        {Fut,
         {3, 15, 16, 17, 44, 45, 46, 4, 31, 5, 6, 36, 37, 7, 26, 43, 47, 51, 52, 53, 20, 21, 27, 33, 34},
         {futures},
         "'TXFC5'"},
        {Fut, {8}, {futures}, "手續費 80"},
        {Fut, {9}, {futures}, "F6='7000' F7='TWD' F8='807' F9='80700000000029' F10='已取消'"},
        {Fut, {12, 42}, {futures}, "入金 2000000 2000000"},
        {Fut, {23, 24, 30, 49}, {futures}, "<Result Code='0'>"},
        {Fut, {25, 29, 35}, {futures}, "'TWD'"},
        {Fut, {41}, {futures}, "F2='184000'"},
        {Abr, {5, 6, 7, 8, 9, 24, 25}, {overseas}, "'0005.HK'"},
        {Abr, {14}, {overseas}, "F5='80700000000037'"},
        {Abr, {18}, {overseas}, "F5='USD' F6='100.25'"},
        {Abr, {19}, {}, "F2='USD' F3='0.00' F4='0.00' F5='300000.00' F6='299899.75'"},
        {Abr, {20, 21, 22}, {"0", "made up"}, "<ErrCode>1001</ErrCode>"},
        {Abr, {26}, {overseas}, "F0='USD' F1='美元' F2='32."},
        {Abr, {27}, {overseas}, "F0='20250303' F1='-"},
        {Abr, {28}, {overseas}, "F1='HKD' F2='2000000.00'"},
    });

    // Withdrawals are shown as paid out only on the next day, so this step must come after the
    // tables that expect the state of the first day.
    Do("time 20250304-100000");
    Run({
        {Sec, {59, 60}, {stocks}, "F2='00000007'"},
        {Fut, {22}, {futures}, "F7='5000'"},
        {Fut, {28}, {futures}, "F10='已撥款'"},
        {Abr, {17}, {overseas}, "F6='100.25' F7='已撥款'"},
    });

    // The two certificate commands are tested elsewhere. Any other command that is not in these tables must be refused.
    asked.insert({{Acc, 8}, {Acc, 9}});
    for (int market = Acc; market <= Abr; ++market) {
        // The limit of 64 lies above the highest number in the tables, 62, so the gaps between
        // them and the number 63 are tried as well. A command that the broker starts to answer
        // fails here until a table has a row for it.
        for (int command = 0; command < 64; ++command) {
            if (!asked.contains({market, command}))
                CHECK_MESSAGE(Ask(market, command, {}).holder.code == ResultCode::NotOffered, market, "/", command);
        }
    }
}

TEST_CASE_FIXTURE(Desk, "a withdrawal has the four outcomes of an order, and is there once")
{
    // Each call sends one row, so its outcome is always that of row 0.
    const auto withdraw = [&](Row row) { return Ask(Market::SubBrokerage, 15, {std::move(row)}).holder.DeliveryOf(0); };
    const Row once{overseas, "HKD", "1000", "once"};
    // Without a row there is nothing to send, which gives the first of the four outcomes.
    CHECK(Ask(Market::SubBrokerage, 15, {}).holder.DeliveryOf(0) == Delivery::NotSent);
    // In turn these are zero, a negative amount, a fraction of a cent, one cent more than the
    // balance of 2000000.00, a number far too large, and no number at all.
    for (const char* amount : {"0", "-5", "1.005", "2000000.01", "1e30", "nan"})
        CHECK_MESSAGE(withdraw({overseas, "HKD", amount, ""}) == Delivery::Refused, CString(amount));
    Do("order drop");
    // The withdrawal reaches the broker, but its answer is lost. The repetition has the same CID,
    // so it is answered with the one already there and reserves nothing more.
    CHECK(withdraw(once) == Delivery::Unknown);
    CHECK(withdraw(once) == Delivery::Accepted);
    account.password = "wrong";
    CHECK(withdraw({overseas, "HKD", "1000", "thief"}) == Delivery::Refused);
    // Amounts are kept in hundredths, so 1'000'00 means 1000.00 HKD. Twice that would mean that
    // the repetition had been taken as a second withdrawal, and the one with the wrong password
    // would add to it as well.
    CHECK(services->Trading().Core().StatementOf(overseas).purses[Broker::Currency::HKD].reserved == 1'000'00);
}

TEST_CASE_FIXTURE(Desk, "a mixed batch places and cancels foreign orders, and a page can be asked for by name")
{
    AccountEntry abroad = account;
    abroad.accountId = overseas;
    abroad.marketKind = MarketKind::SubBrokerage;
    // Commands 1 and 2 place and cancel, and so do 3 and 4. The OID is the one that the broker is
    // expected to give, so the second round relies on the first having placed exactly one order.
    // It serves as the CID, too.
    for (const auto& [place, cancel, oid] : {std::tuple(1, 2, "1"), {3, 4, "2"}}) {
        CHECK(AskBatch(place, {{0, {{}, {OfSeveral(Abroad(oid, "10"))}, {}, {abroad}}}}).holder.DeliveryOf(0, 0)
              == Delivery::Accepted);
        // The order to cancel is found by the OID in the sixth field.
        const Row placed{overseas, "", "", "", "12", oid, "", "0005.HK", "1", "", "", "0"};
        CHECK(AskBatch(cancel, {{0, {{}, {placed}, {}, {abroad}}}}).holder.DeliveryOf(0, 0) == Delivery::Accepted);
    }
    for (const int command : {5, 6}) {
        CString xml;
        // The page is chosen by its name, so both commands must give the same text. No holder is
        // passed, and only the XML is checked.
        plugin.RequestUrl2(Market::Mixed, command, "eQueryQuota", {account}, {{stocks, "0"}}, {}, xml, nullptr);
        CHECK(xml.Contains(R"(DayQuota="10000000" UsedQuota="0" RemainQuota="10000000" OT1TradeQuota="15000000")"));
    }
}
