#include "frame/manager/FrameMgr.h"
#include "modules/trade/logic/BrokerConfig.h"
#include "protocol/feed/Events.h"
#include "tests/client/TestClient.h"
#include "tests/trading/Trading.h"
#include "trade/frame/SendOrders.h"
#include "trade/messages/ActReportWnd.h"
#include "trade/messages/ReportOptions.h"

namespace {

void Place(COrder order)
{
    OrderArray orders{&order};
    SendTradeOrders(orders, AUTH_OPTION::New, nullptr, nullptr, TRUE);
}

}  // namespace

TEST_CASE_FIXTURE(CFreshDataFolder, "each order, fill and refusal is told once")
{
    CTestClient client;
    CActReportWnd& reports = *CActReportWnd::Get();
    Place(Trading::AboveTheAsk());
    REQUIRE(PumpUntil([&] { return reports.GetPopups().GetShown().size() >= 2; }));
    CHECK(ShowsText(*reports.GetPopups().GetShown()[0], "委託成功"));
    CHECK(ShowsText(*reports.GetPopups().GetShown()[1], "完全成交"));
    CHECK(reports.IsLightFlashing());
    CHECK(ClickText(*reports.GetPopups().GetShown()[0], "關閉全部"));
    CHECK(PumpUntil([&] { return reports.GetPopups().GetShown().empty(); }));

    ReportOptions{.ofOrders = false, .usesCentre = true}.Store();
    ActReportControl& cards = reports.GetCentre().GetCards();
    Place(Trading::NewOrder("2317.TW", NyT_BS::Sell, Trading::PriceOf("2317.TW", NyT_PT::LimitUp), 400'000));
    Place(Trading::AboveTheAsk());
    REQUIRE(PumpUntil([&] { return cards.GetCount(ActReportData::Fill) > 0; }));
    REQUIRE(cards.GetCount() == 2);
    CHECK(cards.GetShown(1)->texts.status.starts_with("委託失敗 "));
    Click(cards, cards.GetDeleteRect(0).CenterPoint());
    CHECK(ShowsText(reports.GetCentre(), "全部 1"));
    CHECK(cards.GetShown(0)->type == ActReportData::Order);
}

TEST_CASE_FIXTURE(CFreshDataFolder, "a flood of fills does not push a failure off the screen")
{
    CActPopups popups([](const COrder&) {});
    popups.Show({.stateText = "refused", .report = {.flags = ReportFlag::Failed}}, false);
    for (std::size_t count = 0; count < 2 * CActPopups::mostShown; ++count)
        popups.Show({.report = {.flags = ReportFlag::Fill}}, false);
    CHECK(popups.GetShown().size() == CActPopups::mostShown);
    CHECK(ShowsText(*popups.GetShown()[0], "refused"));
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
