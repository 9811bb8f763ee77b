/*
 * Opens panes with a single view in a test market and checks what the views show. The first test
 * drives the small K chart with a trade, a menu command and a new symbol, and reads the chart's
 * model after each step. The second scans the integrated views for the order of their price
 * fields.
 */
#include "market/testing/TestMarket.h"
#include "panes/tick/TickKinds.h"
#include "panes/tick/board/TickBoardWnd.h"
#include "panes/tick/integrated/PaneKWnd.h"
#include "panes/tick/testing/TestTickPane.h"
#include "tests/support/Testing.h"

TEST_CASE("the small K chart follows trades, symbol and the frequency chosen, which the pane keeps")
{
    CTestMarket market;
    CTestTickPane pane("2330.TW", OnlyKind(TickKind::KChart), {500, 300});
    auto& view = dynamic_cast<CPaneKWnd&>(*pane.GetDlgItem(TickKind::KChart));
    const CTAObj& model = view.GetChartWnd().GetModel();
    // Looks up the last bar at each call, because every step below can change it.
    const auto lastClose = [&] { return model.GetBars()[model.GetBarCount() - 1].close; };

    market.Do("price 2330.TW 941 1");
    // Prices in the model are whole numbers with two decimals included, so 941 is 94100.
    CHECK(lastClose() == 94100);
    // The price area and the volume area below it.
    CHECK(view.GetChartWnd().GetAreaCount() == 2);
    KeepPicture(pane, "small-k");

    // Sends the command that a choice in the frequency menu gives, without opening the menu.
    view.SendMessage(WM_COMMAND, CFrequencyUtility::SwitchKChartPopupID(FREQ_WEEK));
    SendSymbol(pane, "2317.TW");
    CHECK(pane.GetTickSettings().m_freqType == FREQ_WEEK);
    CHECK(model.GetFrequency() == FREQ_WEEK);
    CHECK(lastClose() == pane.GetStockKey()->GetQuote().last);
}

TEST_CASE("in the integrated views the asks go down to the best, and the bids on from the best")
{
    CTestMarket market;
    // The low height of 210 makes sure that all five levels a side still appear when there is
    // little room.
    for (const auto& [kind, height] :
         {std::pair{TickKind::Integrated, 340}, {TickKind::IntegratedTwo, 340}, {TickKind::Integrated, 210}}) {
        CTestTickPane pane("2330.TW", OnlyKind(kind), {600, height});
        pane.UpdateWindow();
        KeepPicture(pane, "integrated-" + std::to_string(kind));

        CWnd& view = *pane.GetDlgItem(kind);
        std::vector<int> fields;
        // Goes down the middle of the view pixel by pixel, where the price columns of asks and
        // bids overlap, and notes a field when it differs from the one before.
        for (CPoint point(view.GetClientRect().CenterPoint().x, 0); point.y < view.GetClientRect().bottom; ++point.y) {
            CPoint inside = point;
            auto* side = dynamic_cast<CTickBoardWnd*>(view.ChildWindowFromPoint(point));
            if (!side)
                continue;
            // The hit test needs the point in the coordinates of the child, hence the way over the
            // screen.
            view.ClientToScreen(&inside);
            side->ScreenToClient(&inside);
            if (const auto field = side->HitTestCell(inside); field && (fields.empty() || fields.back() != *field))
                fields.push_back(*field);
        }
        CHECK(fields == std::vector{31, 30, 29, 28, 27, 17, 18, 19, 20, 21});
    }
}
