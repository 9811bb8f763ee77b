/*
 * Tests how an order without an answer is traced, at two levels. The first two cases run
 * FindUnansweredOrders against a fake broker with pauses of a millisecond and no reports, so that
 * his lists alone decide. The other two call COrderOrigins directly, where the order of the Note
 * calls sets the turns that IsOf compares.
 */
#include "modules/trade/proxy/OrderSending.h"

#include "tests/support/Testing.h"

using namespace std::chrono_literals;

namespace {

// CLenientBroker: a broker for tests, who lists the same orders for any account, even for one without an ID.
class CLenientBroker : public IBrokerLink {
public:
    // A test can change this list between two look-ups to play a broker whose state moves on.
    std::vector<NyTP_QUERYORDER_RECORD> orders;

private:
    ITSConfig Config() const override { return {}; }
    void Start(IBrokerEvents&) override {}
    BrokerReply<ITSResultLogin> LogIn(const NyTP_LOGIN_INFO&, std::stop_token) override { return ITSResultLogin(); }
    void LogOut(const NyTP_LOGOUT_INFO&) override {}
    BrokerReply<ITSResultChangePwd> ChangePassword(const NyTP_CHANGEPWD_INFO&, std::stop_token) override
    {
        return ITSResultChangePwd();
    }
    // Has to succeed for a row to become Missing: a failed query of the dates would leave it
    // Unknown.
    BrokerReply<ITSResultTDate> QueryDates(std::stop_token) override { return ITSResultTDate(); }
    std::vector<NyTP_ORDER_RESULT> TransmitOrders(const NyTP_ORDER_INFO&, std::stop_token) override { return {}; }
    BrokerReply<std::vector<NyTP_QUERYORDER_RECORD>> QueryOrders(Account, std::stop_token) override { return orders; }
    BrokerReply<std::vector<NyTP_HOLDING>> QueryHoldings(Account, std::stop_token) override
    {
        return std::vector<NyTP_HOLDING>();
    }
    BrokerReply<std::vector<NyTP_TFX_QUERYOI_REC>> QueryPositions(Account, std::stop_token) override
    {
        return std::vector<NyTP_TFX_QUERYOI_REC>();
    }
    BrokerReply<CString> QueryPage(Account, cstr, const std::vector<CString>&, std::stop_token) override
    {
        return CString();
    }
};

}  // namespace

// Three pauses bring three empty lists, so the first row is counted missing three times out of
// three. The second row has no account ID, its group is skipped, and its count stays at 0.
TEST_CASE("an order counts as missing only when its own account was asked about")
{
    NyTP_ORDER_INFO info{OrderAction::New};
    info.rows.resize(2);
    info.rows[0].account.accountId = "SIM0-0000001";
    CLenientBroker broker;
    COrderOrigins origins;
    const auto results = FindUnansweredOrders(broker, info, LookUpPauses{1ms, 1ms, 1ms},
                                              [](auto&) { return std::nullopt; }, origins, {});
    REQUIRE(results.size() == 2);
    CHECK(results[0].state == SendState::Missing);
    CHECK(results[1].state == SendState::Unknown);
}

// The other product's order stands first in the list, so a search by OID alone would find it and
// report the cancel as done.
TEST_CASE("a lost cancel is not taken for done because another product's order with the same OID is cancelled")
{
    const auto orderFor = [](cstr product, int cancelled) {
        NyTP_QUERYORDER_RECORD order{{.product = product, .oid = "1"}};
        order.qtyOrdered = 1000;
        order.qtyCancelled = cancelled;
        return order;
    };
    CLenientBroker broker;
    broker.orders = {orderFor("2317", 1000), orderFor("2330", 0)};
    NyTP_ORDER_ROW row{{.product = "2330", .oid = "1"}, {.accountId = "SIM0-0000001"}, 1000, 1000};
    row.qtyOrdered = 1000;
    COrderOrigins origins;
    // With a single pause, one list without the effect is enough for Missing.
    const auto findState = [&] {
        return FindUnansweredOrders(broker, {OrderAction::Cancel, {row}}, std::array{1ms},
                                    [](auto&) { return std::nullopt; }, origins, {})
            .at(0)
            .state;
    };
    // The right order is found, but 0 cancelled is no effect, and an order found without an effect
    // counts like one not found.
    CHECK(findState() == SendState::Missing);
    // Now 1000 of 1000 are cancelled, so the order has changed and is over, which makes the cancel
    // Accepted.
    broker.orders.back() = orderFor("2330", 1000);
    CHECK(findState() == SendState::Accepted);
}

TEST_CASE("which of the listed orders is the unanswered one, if the broker returns no CID")
{
    COrderOrigins origins;
    const auto listed = [](cstr oid, int quantity = 1000) {
        NyTP_QUERYORDER_RECORD order{{.product = "2330", .side = NyTP_Side::Buy, .price = 900, .oid = oid}};
        order.qtyOrdered = quantity;
        return order;
    };
    const auto sent = [](cstr cid) {
        return NyTP_ORDER_ROW{{.product = "2330", .side = NyTP_Side::Buy, .price = 900, .cid = cid}, {}, 1000};
    };
    // The turns run from 1 to 5 in the order of these calls: "earlier" is 1, the sendings are 2
    // and 3, "of answered" is 4 and "reported since" is 5.
    origins.NoteOrder("", listed("earlier"));
    origins.NoteSending("answered");
    origins.NoteSending("unanswered");
    origins.NoteOrder("", listed("of answered"), "answered");
    origins.NoteOrder("", listed("reported since"));

    const auto isOf = [&](cstr cid, const NyTP_QUERYORDER_RECORD& order) { return origins.IsOf(order, sent(cid)); };
    // Turn 1 is not after the sending's turn 3, so this order was there before.
    CHECK(!isOf("unanswered", listed("earlier")));
    CHECK(!isOf("unanswered", listed("of answered")));
    // Known without a CID, but at turn 5, after the sending at 3, so it may be the one.
    CHECK(isOf("unanswered", listed("reported since")));
    CHECK(isOf("unanswered", listed("new")));
    CHECK(!isOf("unanswered", listed("new", 2000)));
    // This CID was never noted as a sending, so there is no turn to compare with and the answer is
    // false.
    CHECK(!isOf("sent before the start", listed("new")));

    origins.NoteOrder("", listed("new"), "unanswered");
    origins.NoteSending("next");
    CHECK(!isOf("next", listed("new")));
    // The same order that fitted before: its turn 5 now lies before the turn 7 of "next".
    CHECK(!isOf("next", listed("reported since")));
}

TEST_CASE("a listed order that was sent on other terms is not the unanswered one, whatever the broker leaves out")
{
    using Terms = NyTP_ORDER_TERMS;
    // `bare` is what a broker lists who leaves out everything: a price of 0 and the usual terms.
    const Terms limit{.price = 295}, market{.priceType = NyT_PT::Market}, bare{};
    const Terms immediate{.price = 295, .cond = NyT_COND::ImmediateOrCancel};
    const Terms margin{.orderType = NyT_OT::Margin, .price = 295},
        ownMargin{.orderType = NyT_OT::OwnMargin, .price = 295};
    const Terms afterClose{.tradeType = NyT_TT::FixedPrice};
    const struct {
        const char* when;
        Terms listed, sent;
        bool isOf;
    } cases[] = {
        {"limit order, market order sent", limit, market, false},
        {"market order, limit order sent", market, limit, false},
        {"market order", market, market, true},
        {"market order, its kind of price left out", bare, market, true},
        {"immediate order, one for the day sent", immediate, limit, false},
        {"immediate order, its condition left out", limit, immediate, true},
        {"margin order, cash order sent", margin, limit, false},
        {"margin order, listed as the kind that the broker has chosen", ownMargin, margin, true},
        {"order after the close, market order sent", afterClose, market, false},
        {"order after the close, its trade type left out", bare, afterClose, true},
    };
    for (const auto& c : cases) {
        INFO(c.when);
        // A new object for each case, since all cases use the same OID and would otherwise know
        // each other's order.
        COrderOrigins origins;
        origins.NoteSending("sent");
        NyTP_QUERYORDER_RECORD order{c.listed};
        // Without an order number or OID there would be no key, and IsOf would be false in every
        // case.
        order.oid = "1";
        NyTP_ORDER_ROW row{c.sent};
        row.cid = "sent";
        CHECK(origins.IsOf(order, row) == c.isOf);
    }
}
