/*
 * Tests the path of an order from the gate through SendTradeOrders to its outcome, against a test
 * client whose confirmation prompts and faults the tests control. COrderGate::Admit makes a ticket
 * from pointers to the orders, and SendTradeOrders writes the outcomes back into these same
 * orders, where the checks read them. The last two tests send nothing: they check how notices are
 * matched to an account and what happens to codes without a configuration.
 */
#include "trade/frame/SendOrders.h"

#include "modules/trade/logic/StockMgr2.h"
#include "platform/dialogs/MessageBox.h"
#include "platform/windows/SeenPicture.h"
#include "tests/support/Testing.h"
#include "tests/trading/TradingClient.h"
#include "trade/frame/ActReportConfig.h"
#include "trade/frame/TradeCodeMaps.h"

namespace {

struct Fixture {
    // Buys at limit-down, the lowest price of the day, so that the order is meant to rest in the
    // book and not to be filled at once.
    static COrder Resting(int shares = 1000)
    {
        return CTradingClient::NewOrder("2330.TW", NyT_BS::Buy, CTradingClient::PriceOf("2330.TW", NyT_PT::LimitDown),
                                        shares);
    }

    // The order of these members matters: the client works in the folder, so the folder must be
    // made before it and destroyed after it.
    CFreshDataFolder folder;
    CTradingClient client{folder.GetPath()};
    CTestWindow owner{{100, 100}};
};

}  // namespace

TEST_CASE_FIXTURE(Fixture, "each order gets its own outcome back")
{
    COrder first = Resting(), second = Resting(2000);
    // The sell order stands between the two buy orders, so the test also shows that a refusal
    // doesn't stop the order after it.
    COrder unheld = CTradingClient::NewOrder("2330.TW", NyT_BS::Sell, first.price, 499'000);
    const TradeSend sent = SendTradeOrders(
        *COrderGate::Admit(owner, {&first, &unheld, &second}, AUTH_OPTION::New, {}, COrderGate::Asks::InDoubt),
        nullptr);
    CHECK(sent.handed);
    CHECK(sent.accepted == 2);
    CHECK(first.sendState == SendState::Accepted);
    CHECK(first.orderNo != second.orderNo);
    CHECK(unheld.sendState == SendState::Refused);
    CHECK(!unheld.resultText.empty());

    // The user declines the confirmation.
    client.prompts->answer = [] { return false; };
    CHECK(SendTradeOrders(*COrderGate::Admit(owner, {&first}, AUTH_OPTION::New, {}, COrderGate::Asks::Always), nullptr)
              .accepted
          == 0);
    // The order was accepted above. A declined attempt must not leave that earlier result in it.
    CHECK(!(first.status & OrderStatus::Accepted));
}

TEST_CASE_FIXTURE(Fixture, "an owner that is sending sends nothing more, but an order without an owner passes")
{
    COrder order = Resting(), again = Resting(), touched = Resting(3000);
    // The prompt appears while the first order is still under way, so these checks run in the
    // middle of a sending by the same owner.
    client.prompts->answer = [&] {
        CHECK_FALSE(COrderGate::Admit(owner, {&again}, AUTH_OPTION::New, {}, COrderGate::Asks::InDoubt));
        CHECK(SendTradeOrders(COrderTicket::WithoutPress({&touched}), nullptr).accepted == 1);
        return true;
    };
    CHECK(SendTradeOrders(*COrderGate::Admit(owner, {&order}, AUTH_OPTION::New, {}, COrderGate::Asks::Always), nullptr)
              .accepted
          == 1);
    // The two orders are `order` and `touched`; `again` was not admitted. Once the first sending
    // has returned, the owner can send again.
    CHECK(client.Orders().size() == 2);
    CHECK(SendTradeOrders(*COrderGate::Admit(owner, {&again}, AUTH_OPTION::New, {}, COrderGate::Asks::InDoubt), nullptr)
              .accepted
          == 1);
}

TEST_CASE_FIXTURE(Fixture,
                  "before a change or cancel is sent again, the broker is asked about the one without an answer")
{
    using namespace std::chrono_literals;
    // `question` is a text that the message box must show at the second press, or null if no box
    // is expected. `confirmations` counts the prompts of both presses, `accepted` only the orders
    // of the second.
    const struct {
        int auth;
        const char *fault, *question;
        int confirmations;
        int accepted;
    } cases[] = {
        {AUTH_OPTION::ChangePrice, "order lose", "尚未回覆前一次改價", 0, 1},
        {AUTH_OPTION::ChangeQuantity, "order lose", "尚未回覆前一次改量", 0, 1},
        {AUTH_OPTION::Cancel, "order lose", "尚未回覆前一次刪單", 0, 1},
        {AUTH_OPTION::ChangePrice, "order drop", nullptr, 1, 1},
        {AUTH_OPTION::Cancel, "order drop", nullptr, 0, 0},
    };
    for (const auto& c : cases) {
        INFO(c.auth, " ", c.fault);
        COrder order = Resting(3000);
        REQUIRE(client.Send(order));
        const std::vector<COrder> listed = client.Orders();
        // The change must refer to the order as the broker lists it, so the copy made here is
        // replaced by the listed one.
        order = *std::ranges::find(listed, order.orderNo, &COrder::orderNo);
        // Returns how many orders were accepted, 0 also if the gate admits nothing. `ago` sets the
        // time of the seen picture: the first press uses one from before the fault, the second a
        // current one.
        const auto press = [&](std::chrono::seconds ago) {
            const auto at = std::chrono::steady_clock::now() - ago;
            const CSeenPicture picture(at, at);
            auto ticket = COrderGate::Admit(owner, {&order}, c.auth, {}, COrderGate::Asks::InDoubt);
            return ticket ? SendTradeOrders(std::move(*ticket), nullptr).accepted : 0;
        };
        int confirmations = 0;
        // The incremented count is never 0, so each prompt is also answered with yes.
        client.prompts->answer = [&] { return ++confirmations; };
        order.vol = 2000;
        order.price += 1;
        client.Do(c.fault);
        CHECK(press(10s) == 0);
        // The second attempt asks for other values than the first: the quantity goes from 3000 to
        // 2000 to 1000, and the price rises by 1 each time.
        order.vol = 1000;
        order.price += 1;
        if (c.question)
            WhenModal([&](CWnd& question) {
                CHECK(ShowsText(question, c.question));
                question.PostMessage(WM_COMMAND, IDYES);
            });
        CHECK(press(0s) == c.accepted);
        CHECK(confirmations == c.confirmations);
    }
}

TEST_CASE_FIXTURE(Fixture, "an order that wants a confirmation gets it among others that don't")
{
    const CString optionId = TradeHub()->arrOption().LookupFromTargetID("TXO00.TF")->months.front().front().id;
    COrder future = CTradingClient::NewOrder("FIMTX00.TF", NyT_BS::Buy, 1, 1);
    COrder option = CTradingClient::NewOrder(optionId, NyT_BS::Buy, 1, 1);
    // Confirmations are switched off in general, but afterFutures = 0 makes the future ask for one
    // again. A ticket has a single confirmation for all its orders, so the future decides for the
    // option too.
    CTradePriceSetting& settings = *DealMgr()->GetTradeSetting();
    settings.SetSkipsConfirmation(true);
    const auto isConfirmed = [&](const OrderArray& orders) {
        return COrderGate::Admit(owner, orders, AUTH_OPTION::New, {})->IsConfirmed();
    };
    CHECK(isConfirmed({&option, &future}));
    settings.afterFutures = 0;
    CHECK(isConfirmed({&option}));
    CHECK_FALSE(isConfirmed({&option, &future}));
}

TEST_CASE_FIXTURE(Fixture, "a notice concerns only its own account")
{
    using enum TradeNotice::Kind;
    const CString tsid = DealMgr()->GetActServiceTSID();
    // Each notice is compared with account "A" of kind 1 at the active service. The link notices
    // carry no account, because they concern the whole service; their last number is the flag that
    // tells whether the link is up.
    const struct {
        const char* what;
        TradeNotice notice;
        int action;
    } cases[] = {
        {"one order", {One, tsid, "A", 1}, NoticeAction::QueryOne},
        {"several", {Several, tsid, "A", 1}, NoticeAction::QuerySeveral},
        {"another kind of account", {One, tsid, "A", 2}, NoticeAction::Nothing},
        {"another service", {QueryAll, "X", "A", 1}, NoticeAction::Nothing},
        {"the link is up", {Link, tsid, "", 0, 100, 1}, NoticeAction::QueryAll},
        {"the link is down", {Link, tsid, "", 0, 100, 0}, NoticeAction::Nothing},
        {"a fill", {Report, tsid, "A", 1, ReportCode::Filled}, NoticeAction::QueryAll},
        {"a report of no interest", {Report, tsid, "A", 1, ReportCode::Accepted}, NoticeAction::Nothing},
    };
    for (const auto& c : cases) {
        INFO(c.what);
        CHECK(IsTradeNotifyForAccount(c.notice.kind, &c.notice, ReportFlag::Fill, tsid, "A", 1) == c.action);
    }
}

TEST_CASE_FIXTURE(Fixture, "what the broker has not configured keeps its code")
{
    const CActReportConfig& config = *GetActReportConfig(DealMgr()->GetActServiceTSID());
    COrder order{.prodId = "2330.XX", .report = {.code = 9, .flags = 1}};
    CHECK(!config.ApplyReportInfo(ReportKind::Securities, order));
    // Without a configured text the code itself is shown with two digits, so 9 becomes "09", and
    // the flags are cleared. For the exchange, the part after the dot in the product id takes the
    // place of a name.
    CHECK(order.report.codeText == "09");
    CHECK(order.report.flags == 0);
    CHECK(!config.ResolveExchange(order, true));
    CHECK(order.exchangeName == "XX");
    order.prodId = "2330.TW";
    CHECK(config.ResolveExchange(order, false));
    CHECK(order.marketNumber >= 0);
}
