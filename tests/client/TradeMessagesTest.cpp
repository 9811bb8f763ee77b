/*
 * Checks how the client tells its user of orders, fills and failures, and which of these messages
 * stay or go. Some tests start a CTestClient on a fresh data folder, send an order and pump
 * messages until its report turns up in a popup or as a card in the message centre. The embedded
 * services play the broker and take text commands that set the time, cut the line or lose an
 * order. Other tests build a CActPopups alone and feed it ready-made reports. Reports of sent
 * orders arrive through the message loop, so the tests pump before they look.
 */
#include "app/commands/FrameCommands.h"
#include "app/commands/TradeCommands.h"
#include "frame/manager/FrameMgr.h"
#include "modules/trade/logic/BrokerConfig.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "platform/core/Gzip.h"
#include "protocol/feed/Events.h"
#include "services/Session.h"
#include "settings/diagnostics/LogPackage.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/TestClient.h"
#include "tests/trading/Trading.h"
#include "trade/frame/SendOrders.h"
#include "trade/messages/ActReportWnd.h"
#include "trade/messages/ReportOptions.h"
#include "trade/queries/ModeViews.h"

namespace {

// Drops the count that SendTradeOrders returns, so a refusal shows only in the reports, where
// these tests look for it. A test that changes or cancels its order later keeps a COrder of its
// own instead.
void Place(COrder order)
{
    // The array points to the parameter, which lives until the call below has returned.
    OrderArray orders{&order};
    SendTradeOrders(COrderTicket::WithoutPress(orders), nullptr);
}

}  // namespace

TEST_CASE_FIXTURE(CFreshDataFolder, "each order, fill and refusal is told once")
{
    CTestClient client;
    CActReportWnd& reports = *CActReportWnd::Get();
    Place(Trading::AboveTheAsk());
    // An order priced above the ask is filled at once, so one popup tells that it was accepted and
    // the next that it was filled. REQUIRE ends the test before the indexes 0 and 1 are used on a
    // shorter list.
    REQUIRE(PumpUntil([&] { return reports.GetPopups().GetShown().size() >= 2; }));
    CHECK(ShowsText(*reports.GetPopups().GetShown()[0], "委託成功"));
    CHECK(ShowsText(*reports.GetPopups().GetShown()[1], "完全成交"));
    CHECK(reports.IsLightFlashing());
    CHECK(ClickText(*reports.GetPopups().GetShown()[0], "關閉全部"));
    CHECK(PumpUntil([&] { return reports.GetPopups().GetShown().empty(); }));

    const CWnd& button = *client.Frame().GetDescendantWindow(TradeCommand::OpenMessageCentre);
    CHECK_FALSE(button.IsWindowVisible());  // while reports appear in popups, there is no button for the message centre
    // With ofOrders off, an accepted order makes no card, while a refused one still does. The two
    // orders below must therefore give two cards, a failure and a fill, and not three.
    ReportOptions{.ofOrders = false, .usesCentre = true}.Store();
    reports.OnOptionsChanged();
    CHECK(button.IsWindowVisible());
    ActReportControl& cards = reports.GetCentre().GetCards();
    Place(Trading::NewOrder("2317.TW", NyT_BS::Sell, Trading::PriceOf("2317.TW", NyT_PT::LimitUp), 400'000));
    Place(Trading::AboveTheAsk());
    // The refused order goes out first, so both cards should be there once the later order is
    // filled. They are counted from the newest: 0 is the fill, 1 the failure.
    REQUIRE(PumpUntil([&] { return cards.GetCount(ActReportData::Fill) > 0; }));
    REQUIRE(cards.GetCount() == 2);
    CHECK(cards.GetShown(1)->texts.status.starts_with("委託失敗 "));
    // Deletes the fill. The failure is left, and its card is of type Order although reports of
    // orders are switched off.
    Click(cards, cards.GetDeleteRect(0).CenterPoint());
    CHECK(ShowsText(reports.GetCentre(), "全部 1"));
    CHECK(cards.GetShown(0)->type == ActReportData::Order);

    // Set before the click that opens the question, because that click does not return until the
    // question is closed. While it is open, the one card left becomes two.
    WhenModal([&](CWnd& question) {
        Place(Trading::AboveTheAsk());
        CHECK(PumpUntil([&] { return cards.GetCount() == 2; }));
        question.PostMessage(WM_COMMAND, IDOK);
    });
    Click(*reports.GetCentre().GetDlgItem(CWinActReportDlg::IDC_DELETE_ALL));
    // this card came while the question was open, and so was not deleted with the others
    REQUIRE(cards.GetCount() == 1);
    CHECK(cards.GetShown(0)->type == ActReportData::Fill);

    // What opens the centre shows there, whatever was filtered when it was closed.
    Click(*reports.GetCentre().GetDlgItem(CWinActReportDlg::IDC_FILLS));
    reports.GetCentre().ShowWindow(SW_HIDE);
    // The centre was hidden with its filter on fills, which would leave out this refusal, as its
    // card is of type Order.
    Place(Trading::NewOrder("2317.TW", NyT_BS::Sell, Trading::PriceOf("2317.TW", NyT_PT::LimitUp), 400'000));
    CHECK(PumpUntil([&] { return reports.GetCentre().IsWindowVisible(); }));
    CHECK(cards.GetShown(0)->texts.status.starts_with("委託失敗 "));
}

TEST_CASE_FIXTURE(CFreshDataFolder, "an order that waits for the next opening is told as such")
{
    CTestClient client;
    // Ten seconds past 13:30, when the regular session in Taiwan has ended.
    CEmbeddedServices::Shared()->Do("time 20250304-133010");
    COrder order = Trading::AboveTheAsk();
    // Waits until the client itself reckons that the order would wait. Placed earlier, it could
    // still be taken for an order of the running session.
    REQUIRE(PumpUntil([&] { return DealMgr()->WouldWait(order); }));
    Place(order);
    const auto shown = [] { return CActReportWnd::Get()->GetPopups().GetShown(); };
    REQUIRE(PumpUntil([&] { return !shown().empty(); }));
    CHECK(ShowsText(*shown()[0], "預約成功"));
}

TEST_CASE_FIXTURE(CFreshDataFolder, "the detail of a report waits until the question over the page is answered")
{
    CTestClient client;
    const auto isInTradeDesk = [&] { return client.Frame().GetCurWorkspace() == CWorkspaces::TRADE_WORKSPACE; };
    Place(Trading::AboveTheAsk());
    REQUIRE(PumpUntil([] { return !CActReportWnd::Get()->GetPopups().GetShown().empty(); }));
    // The link is clicked while the question is open, and pumping then gives the trade desk the
    // chance to open too early, which the check would catch.
    WhenModal([&](CWnd& question) {
        CHECK(ClickText(*CActReportWnd::Get()->GetPopups().GetShown()[0], "[ 詳細 ]"));
        PumpMessages();
        CHECK(!isInTradeDesk());
        question.PostMessage(WM_COMMAND, IDCANCEL);
    });
    // Returns after the handler has cancelled the question. Only then may the desk open, and it
    // must do so although the answer was to cancel.
    client.Command(FrameCommand::OpenPage);
    CHECK(PumpUntil(isInTradeDesk));
}

TEST_CASE_FIXTURE(CFreshDataFolder,
                  "a lost change of a price is no longer told once another price or a cancel came after it")
{
    using namespace std::chrono_literals;
    CTestClient client;
    // Pauses of 1 ms keep the test from waiting long for the report of a change that got no
    // answer.
    DealMgr()->SetLookUpPauses({1ms, 1ms, 1ms});
    // A buy at the lowest price of the day is meant to stay unfilled, so that it can still be
    // changed and cancelled.
    COrder order = Trading::NewOrder("2317.TW", NyT_BS::Buy, Trading::PriceOf("2317.TW", NyT_PT::LimitDown), 2000);
    OrderArray orders{&order};
    REQUIRE(SendTradeOrders(COrderTicket::WithoutPress(orders), nullptr).accepted == 1);
    const auto isTold = [] {
        return std::ranges::any_of(CActReportWnd::Get()->GetPopups().GetShown(),
                                   [](CXTPPopupControl* popup) { return ShowsText(*popup, "刪改單"); });
    };
    // From a first price P, the first turn loses a change to P+1 and has one to P+2 accepted; the
    // second loses P+3 and then cancels. The cancel comes last because it ends the order that both
    // turns work on.
    for (const int next : {AUTH_OPTION::ChangePrice, AUTH_OPTION::Cancel}) {
        INFO(next);
        order.price += 1;
        CEmbeddedServices::Shared()->Do("order lose");
        SendTradeOrders(COrderTicket::WithoutPress(orders, AUTH_OPTION::ChangePrice), nullptr);
        REQUIRE(PumpUntil(isTold));
        order.price += 1;
        REQUIRE(SendTradeOrders(COrderTicket::WithoutPress(orders, next), nullptr).accepted == 1);
        CHECK(PumpUntil([&] { return !isTold(); }));
        // Runs what is still in the queue, so that a report which came back after it had gone
        // would be noticed.
        PumpMessages();
        CHECK(!isTold());
    }
}

TEST_CASE_FIXTURE(CFreshDataFolder, "a failure stays on the screen over an automatic login, and goes with a logout")
{
    CTestClient client;
    CActReportWnd& reports = *CActReportWnd::Get();
    Place(Trading::NewOrder("2317.TW", NyT_BS::Sell, Trading::PriceOf("2317.TW", NyT_PT::LimitUp), 400'000));
    // Asks for exactly one popup, so a second report fails the check just as a missing one does.
    const auto isTold = [&] {
        const auto shown = reports.GetPopups().GetShown();
        return shown.size() == 1 && ShowsText(*shown[0], "委託失敗");
    };
    REQUIRE(PumpUntil(isTold));
    DoRelogin();
    REQUIRE(PumpUntil(IsSessionLive));
    CHECK(isTold());
    Logout();
    CHECK(PumpUntil([&] { return reports.GetPopups().GetShown().empty(); }));
}

TEST_CASE_FIXTURE(CFreshDataFolder, "an order whose confirmation an automatic login has closed is told as not sent")
{
    CTestClient client;
    CActReportWnd& reports = *CActReportWnd::Get();
    // Opens the confirmation of an order and runs the event while it is open. Admit returns once
    // the question is closed, and its ticket still goes to SendTradeOrders, whose reports are then
    // checked by the caller.
    const auto askDuring = [&](void (*event)()) {
        COrder order = Trading::AboveTheAsk();
        WhenModal([&](CWnd&) { event(); });
        SendTradeOrders(*COrderGate::Admit(client.Frame(), {&order}, AUTH_OPTION::New, {}, COrderGate::Asks::Always),
                        nullptr);
        PumpMessages();
    };
    askDuring(DoRelogin);
    REQUIRE(PumpUntil(IsSessionLive));
    REQUIRE(reports.GetPopups().GetShown().size() == 1);
    CHECK(ShowsText(*reports.GetPopups().GetShown()[0], "本次並未送出"));
    // After a logout there may be neither a new report nor the one left from the automatic login.
    askDuring(Logout);
    CHECK(reports.GetPopups().GetShown().empty());
}

TEST_CASE_FIXTURE(CFreshDataFolder, "fills in parts add up in cards and sums, over a lost line and a restart")
{
    constexpr int shares = 60'000, boughtItem = 1;
    // Builds a new view at each call, so that the sum comes from what the client loads and not
    // from a view that watched the fills. The row is null until the records have come.
    const auto sumsAgree = [](CTestWindow& host) {
        CModeViewStockMatchSum sums;
        sums.Create(&host);
        sums.ShowWindow(SW_SHOW);
        sums.UpdateWindow();
        return PumpUntil([&] {
            const CXTPReportRecord* row = sums.GetReport().GetRecords()->GetAt(0);
            return row && row->GetItem(boughtItem)->GetCaption() == "60,000";
        });
    };
    {
        CTestClient client;
        CEmbeddedServices& services = *CEmbeddedServices::Shared();
        ReportOptions{.ofOrders = false, .usesCentre = true}.Store();
        const ActReportControl& cards = CActReportWnd::Get()->GetCentre().GetCards();
        Place(Trading::NewOrder("1504.TW", NyT_BS::Buy, COrderUtil::GetFitPrice("1504.TW", NyT_BS::Sell), shares));
        // Moves the market on while the line is cut, so that fills made meanwhile have to be told
        // once it is back.
        services.Do("line off");
        services.Do("step 600");
        services.Do("line on");
        services.Do("step 9000");
        REQUIRE(PumpUntil([&] { return cards.GetShown(0) && cards.GetShown(0)->texts.status == "完全成交"; }));
        CTestWindow host;
        CHECK(sumsAgree(host));
        int told = 0;
        // Each card carries the volume of its own fill and not a running total: parts of 20,000
        // and 40,000 must add up to 60,000. A fill told twice would push the sum above that, and a
        // missing one would leave it short.
        for (int row = 0; row < cards.GetCount(); ++row) {
            CHECK(cards.GetShown(row)->texts.status == (row == 0 ? "完全成交" : "部分成交"));
            told += cards.GetShown(row)->report.matchVol;
        }
        // One complete fill alone would pass the loop above, without any fill in parts being
        // tested.
        CHECK(cards.GetCount() > 1);
        CHECK(told == shares);
    }
    // The first client ended with the block above. The new one must show the sums again, but not
    // tell the old fills anew as cards.
    CTestClient again;
    CTestWindow host;
    CHECK(sumsAgree(host));
    CHECK(CActReportWnd::Get()->GetCentre().GetCards().GetCount() == 0);
}

TEST_CASE_FIXTURE(CFreshDataFolder, "foreign and emerging stocks are told and held by the share")
{
    CTestClient client;
    ReportOptions{.ofOrders = false, .usesCentre = true}.Store();
    const ActReportControl& cards = CActReportWnd::Get()->GetCentre().GetCards();
    CEmbeddedServices::Shared()->Do("time 20250303-100000");  // a time at which the market in Hong Kong is open
    const COrder emerging{.dealType = NyT_DEAL::Emerging,
                          .tradeType = NyT_TT::Emerging,
                          .bs = NyT_BS::Buy,
                          .price = 200,
                          .vol = 300,
                          .prodId = "7801.TE",
                          .accountId = Trading::stocks,
                          .brokerId = "9100"};
    const COrder foreign{.dealType = NyT_DEAL::SubBrokerage,
                         .tradeType = NyT_TT::SubBrokerage,
                         .bs = NyT_BS::Buy,
                         .orderType = OverseasOrderType::Limit,
                         .price = 500,
                         .vol = 2000,
                         .prodId = "0005.HK",
                         .accountId = "SIM0-2000001"};
    // With reports of orders off, each order adds just the card of its fill, so one card is
    // awaited in the first turn and two in the second. The details must read 300股 and 2000股, not
    // numbers of lots.
    for (int count = 0; const COrder& order : {emerging, foreign}) {
        Place(order);
        ++count;
        REQUIRE(PumpUntil([&] { return cards.GetCount() == count; }));
        const auto& [report, texts, type] = *cards.GetShown(0);
        INFO(texts.detail);
        CHECK(std::tuple(texts.status, report.prodId, report.matchVol)
              == std::tuple("完全成交", order.prodId, order.vol));
        CHECK(texts.detail.Contains(fmt::format("{}股", order.vol)));
    }

    CTestWindow host;
    CModeViewHKStockHolding holdings;
    holdings.Create(&host);
    holdings.MoveWindow(host.GetClientRect());
    holdings.ShowWindow(SW_SHOW);
    CHECK(PumpUntil([&] { return ShowsText(holdings, "2,000") && ShowsText(holdings, "外幣"); }));
}

TEST_CASE_FIXTURE(CFreshDataFolder, "a flood of fills does not push a failure off the screen")
{
    CActPopups popups([](const COrder&) {});
    popups.Show({.stateText = "refused", .report = {.flags = ReportFlag::Failed}}, false);
    // The failure is the oldest report and would be the first to go if age alone decided, yet it
    // must still be at index 0.
    for (std::size_t count = 0; count < 2 * CActPopups::mostShown; ++count)
        popups.Show({.report = {.flags = ReportFlag::Fill}}, false);
    PumpMessages();
    CHECK(popups.GetShown().size() < CActPopups::mostShown);
    CHECK(ShowsText(*popups.GetShown()[0], "refused"));
}

TEST_CASE_FIXTURE(CFreshDataFolder, "failures share one place, and closing the newest shows the one before")
{
    CActPopups popups([](const COrder&) {});
    const auto isOnlyShown = [&](cstr text) {
        PumpMessages();
        return popups.GetShown().size() == 1 && ShowsText(*popups.GetShown()[0], text);
    };
    for (const char* reason : {"first", "second", "third"})
        popups.Show({.stateText = reason, .report = {.flags = ReportFlag::Failed}}, false);
    CHECK(isOnlyShown("third"));
    // Three failures have come and one is shown, which leaves two others to be counted.
    CHECK(isOnlyShown("另有 2 筆"));
    popups.GetShown()[0]->Close();
    CHECK(isOnlyShown("second"));
    popups.GetShown()[0]->Close();
    CHECK(isOnlyShown("first"));
    CHECK(!ShowsText(*popups.GetShown()[0], "另有"));
    // "fourth" now covers "first". Closing all must take both, or "first" would come up again.
    popups.Show({.stateText = "fourth", .report = {.flags = ReportFlag::Failed}}, false);
    ClickText(*popups.GetShown()[0], "關閉全部");
    PumpMessages();
    CHECK(popups.GetShown().empty());
}

TEST_CASE_FIXTURE(CFreshDataFolder, "the notice of an unanswered cancel closes with the outcome of that order only")
{
    CActPopups popups([](const COrder&) {});
    COrder cancelled, other;
    cancelled.prodId = "2330.TW";
    cancelled.oid = "1";
    cancelled.sendState = SendState::Unknown;
    cancelled.report.flags = ReportFlag::Failed;
    popups.Show(cancelled, false);
    PumpMessages();
    other = cancelled;
    other.prodId = "2317.TW";  // some brokers begin the OIDs anew for each product
    for (COrder* settled : {&other, &cancelled}) {
        // In the second turn this shows that the outcome of the other product's order, which has
        // the same oid "1", left the notice open.
        CHECK(popups.GetShown().size() == 1);
        const OrderArray orders{settled};
        // SendMessage returns after the popups have handled the array, so it may live on the
        // stack. A posted message would arrive after it was gone.
        popups.SendMessage(WM_ORDERS_SETTLED, 0, ToParam(&orders));
    }
    CHECK(popups.GetShown().empty());
}

TEST_CASE_FIXTURE(CFreshDataFolder, "a failure is told however long its reason is")
{
    CActPopups popups([](const COrder&) {});
    CString reason = "refused";
    // "refused" has 7 characters and " because" has 8, so the loop ends at 7 + 1250 * 8 = 10,007.
    while (reason.size() < 10'000)
        reason += " because";
    popups.Show({.stateText = reason, .report = {.flags = ReportFlag::Failed}}, false);
    PumpMessages();
    CHECK(ShowsText(*popups.GetShown().at(0), "refused"));
    CHECK(popups.GetShown()[0]->IsWindowVisible());
}

TEST_CASE_FIXTURE(CFreshDataFolder, "the warning of late quotes goes when they are on time again")
{
    CTestClient client;
    const auto isShown = [] { return ShowsText(*TopmostShownWindow(), "行情揭示延遲警告"); };
    CFrameMgr::Get()->ShowDelayWarning({WarningDetail::QuoteDelay, 30, true});
    CHECK(isShown());
    CFrameMgr::Get()->ShowDelayWarning({WarningDetail::QuoteDelay, 0, false});
    CHECK(!isShown());
}

TEST_CASE_FIXTURE(CFreshDataFolder, "the report of two options fits into the report bar of a low screen")
{
    constexpr int lowReportBar = 112;
    COrder order;
    order.dealType = NyT_DEAL::OptionCombination;
    order.tradeType = NyT_TT::OptionCombination;
    order.accountId = "SIM0-1000001";
    order.prodName = order.prodName2 = "台指選01 22400C";
    order.bs = NyT_BS::Buy;
    order.bs2 = NyT_BS::Sell;
    order.price = -96;
    order.vol = 1;
    CActPopups popups([](const COrder&) {});
    popups.Show(order, false);
    CHECK(popups.GetShown().at(0)->GetPopupSize().cy <= lowReportBar);
}

TEST_CASE_FIXTURE(CFreshDataFolder, "the logs for the support tell neither of the user nor of his orders")
{
    CTestClient client;
    Place(Trading::AboveTheAsk());
    REQUIRE(PumpUntil([] { return !CActReportWnd::Get()->GetPopups().GetShown().empty(); }));
    const Path package = GetPath() / "logs.gz";
    REQUIRE(PackLogs(package));
    const CString logs = Gzip2A(*ReadFile(package)).value_or("");
    // Shows that the log's text was really unpacked. Without it, the two checks for absent words
    // would pass on no text at all.
    CHECK(logs.Contains("** Login **"));
    CHECK_FALSE(logs.Contains("demo"));
    CHECK_FALSE(logs.Contains("SIM0"));
}
