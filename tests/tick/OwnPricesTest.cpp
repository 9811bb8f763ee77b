/*
 * Checks how the tick chart shows the user's own prices: fills, waiting orders and alerts. Both
 * cases start a trading client in a fresh folder and open a chart pane, then change something and
 * read texts, places and colors back from what is painted. For alerts, CAlertPrices takes the
 * place of the alert manager; it has to exist before the pane.
 */
#include "modules/alerts/AlertMgrInterface.h"
#include "modules/records/StockKey.h"
#include "modules/trade/logic/OrderUtil.h"
#include "panes/tick/chart/TickChartWnd.h"
#include "panes/tick/testing/TestTickPane.h"
#include "platform/windows/NotifyWindows.h"
#include "tests/support/Testing.h"
#include "tests/trading/TradingClient.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr const char* SYMBOL = "1504.TW";

struct ChartPane : CTestTickPane {
    ChartPane()
        : CTestTickPane(SYMBOL,
                        [](CTickModeData& settings) {
                            OnlyKind(TickKind::Chart)(settings);
                            settings.m_showMOPrice = settings.m_showAlertPrice = true;
                        },
                        {560, 420})
    {
    }

    // Converts the price to the symbol's own unit first, then to a pixel row on the scale that the
    // chart has at this moment.
    int YOf(double price) const
    {
        return GetShownView(TickKind::Chart)->ValueToY(ChartArea::Price, GetStockKey()->PriceFromDouble(price));
    }
};

// Hands out prices set by the test, the same for whichever symbol is asked. It is the global
// instance while it lives and leaves none behind.
class CAlertPrices : public IAlertMgr {
public:
    CAlertPrices() { s_instance = this; }
    ~CAlertPrices() { s_instance = nullptr; }

    void Set(std::vector<double> prices)
    {
        // The prices must be in place before the message goes out, because a window that gets it
        // asks for them again.
        m_prices = std::move(prices);
        m_windows.Send(WM_ALERTS_CHANGED, 0, 0);
    }

    const Path& GetDataFolder() const override { return m_folder; }
    const Path& GetSoundFolder() const override { return m_folder; }
    const CString& GetUser() const override { return m_user; }
    const std::vector<AlertDefinition>& GetAlerts() const override { return m_alerts; }
    void SetAlerts(std::vector<AlertDefinition>) override {}
    std::vector<double> GetAlertPrices(cstr) const override { return m_prices; }
    int GetTradingDate(cstr) const override { return 0; }
    void AddNotifyWnd(HWND window) override { m_windows.Add(window); }

private:
    Path m_folder;
    const CString m_user;
    std::vector<AlertDefinition> m_alerts;
    std::vector<double> m_prices;
    CNotifyWindows m_windows;
};

}  // namespace

TEST_CASE("the chart marks fills and waiting orders as they come and go")
{
    CFreshDataFolder folder;
    CTradingClient client(folder.GetPath());
    ChartPane pane;
    const auto send = [&](char side, double price) {
        COrder order = CTradingClient::NewOrder(SYMBOL, side, price, 1000);
        const bool isAccepted = client.Send(order);
        REQUIRE_MESSAGE(isAccepted, order.resultText);
        PumpMessages();
        return order;
    };
    const double paid = COrderUtil::GetFitPrice(SYMBOL, NyT_BS::Buy);
    const double asked = std::round(paid) + 2;
    // A buy order at the upper limit is filled at once. The next two, 2 below and 2 above the
    // rounded price, stay waiting.
    send(NyT_BS::Buy, CTradingClient::PriceOf(SYMBOL, NyT_PT::LimitUp));
    COrder bid = send(NyT_BS::Buy, std::round(paid) - 2);
    send(NyT_BS::Sell, asked);
    KeepPicture(pane, "tick-orders");

    const auto bought = FindPaintedText(pane, "買"), waiting = FindPaintedText(pane, "委買");
    const auto offered = FindPaintedText(pane, "委賣");
    REQUIRE((bought && waiting && offered));
    // Rows count downwards. The mark of the fill ends at its price, give or take 2 pixels, and the
    // label of the waiting order lies above the mark, with at most one pixel in common.
    CHECK(std::abs(bought->rect.bottom - pane.YOf(paid)) <= 2);
    CHECK(waiting->rect.bottom <= bought->rect.top + 1);
    CHECK(ShowsText(pane, Format("%.2f", std::round(paid) - 2)));
    CHECK(ShowsText(pane, Format("%.2f", asked)));
    CHECK(offered->color == CColorSet().GetColor(Color::TickAskLine));

    REQUIRE(client.Send(bid, AUTH_OPTION::Cancel));
    PumpMessages();
    CHECK_FALSE(ShowsText(pane, "委買"));

    // Twenty orders share three prices. If the paid price rounds to 50, these are 47, 47.5 and 48.
    for (int count = 0; count < 20; ++count)
        send(NyT_BS::Buy, std::round(paid) - 3 + count % 3 * 0.5);
    KeepPicture(pane, "tick-many-orders");
    CHECK(ShowsText(pane, Format("%.2f", std::round(paid) - 3)));

    client.TradeLogout();
    CHECK_FALSE(ShowsText(pane, "買"));
}

TEST_CASE("an alert is a line at its price, for as long as it is set")
{
    CFreshDataFolder folder;
    CTradingClient client(folder.GetPath());
    CAlertPrices alerts;
    ChartPane pane;
    const double price = COrderUtil::GetFitPrice(SYMBOL, NyT_BS::Buy) - 2;
    // Looks at a single pixel in column 400. The row is computed at each call, since the scale may
    // have moved.
    const auto hasLine = [&] {
        return GetShownColor(pane, {400, pane.YOf(price)}) == CColorSet().GetColor(Color::TickAlertLine);
    };
    CHECK_FALSE(hasLine());

    alerts.Set({1, price});
    KeepPicture(pane, "tick-alerts");
    CHECK(hasLine());
    CHECK(ShowsText(pane, "警"));

    alerts.Set({});
    CHECK_FALSE(hasLine());
}
