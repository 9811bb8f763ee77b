// A click means the row that was pressed, even if the list moves before the release. Tested for every list whose clicks
// order, change, cancel or delete.
#include "app/OrderEntryInterface.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"
#include "trade/frame/SendOrders.h"
#include "trade/frame/TradeCodeMaps.h"
#include "trade/frame/TradeDesk.h"
#include "trade/frame/views/VeltView.h"
#include "trade/orderentry/OrderEdits.h"
#include "trade/orderentry/ViewTradeM.h"
#include "trade/queries/AccountQueryDlg.h"
#include "trade/strategy/StrategyMgr.h"
#include "trade/strategy/views/ViewStrategyDeal.h"
#include "trade/strategy/views/ViewStrategyTrack.h"

namespace {

constexpr int strategyGroup = 502, dealTab = 5, trackTab = 6;

// Fixture with a running client and the helpers for clicking in its lists. The folder is declared
// before the client, so it exists first and goes last.
struct Lists {
    template <class View>
    View& Open(TradeViewLocation location) const
    {
        // The cast is to a reference, so a location that holds another kind of view throws here
        // instead of giving a null pointer.
        View& view = dynamic_cast<View&>(*client.Frame().GetTradeDesk()->OpenTradeView(location));
        PumpMessages();
        return view;
    }

    static CPoint In(CVeltReportCtrl& list, int row, int item)
    {
        // Columns are found by item index and not by position, so a different column order does
        // not matter. A negative row means the header. The point is 10 pixels inside the cell: a
        // cell at (120, 40) gives (130, 50).
        for (const ColumnSpan& span : list.GetColumnSpans()) {
            if (span.column->GetItemIndex() == item)
                return span.CellIn(row < 0 ? list.GetHeaderRect() : list.GetRowRect(row)).TopLeft() + CSize(10, 10);
        }
        // FAIL leaves the test by an exception; the return after it is there for the compiler.
        FAIL("no such column");
        return {};
    }

    // Presses a delete button, calls `move`, releases the button, and returns the row that the question names.
    static CString ClickWhile(CVeltReportCtrl& list, CPoint button, const std::function<void()>& move)
    {
        CString asked;
        PressMouse(list, button);
        // The list has to move between press and release, and the messages are pumped so that it
        // has really done so before the button goes up.
        move();
        PumpMessages();
        // The release opens the question, so the answer must be ready before it. If no question
        // comes, the result stays empty.
        WhenModal([&](CWnd& box) {
            for (const PaintedText& text : GetPaintedTexts(box))
                asked += text.text + "\n";
            // Escape declines, so the record is not deleted.
            PressKey(VK_ESCAPE);
        });
        ReleaseMouse(list, button);
        return asked;
    }

    // Edits a cell of the first row, then clicks that row's delete button. The press ends the edit, and the sorted list
    // moves the row to its other end. The click must still delete this row.
    static void CheckSorted(CVeltReportCtrl& list, int sortedItem, int deleteItem)
    {
        PumpMessages();
        // A click on the header sorts the list by the column that is edited next.
        Click(list, In(list, -1, sortedItem));
        REQUIRE(list.GetRowCount() > 1);
        const auto nameOf = [&](int row) {
            return static_cast<CStockTradeRec*>(list.GetRow(row)->GetRecord())->GetOrder().FormatSymbolString();
        };
        // Both names are read before the edit, because row 0 may hold another record afterwards.
        const CString pressed = nameOf(0), other = nameOf(1);
        Click(list, In(list, 0, sortedItem));
        TypeText("8");
        // Nothing has to be done in between, as the press itself sets the list moving.
        const CString asked = ClickWhile(list, In(list, 0, deleteItem), [] {});
        CHECK_MESSAGE(asked.Contains(pressed), asked);
        CHECK_MESSAGE(!asked.Contains(other), asked);
    }

    CFreshDataFolder folder;
    CTestClient client;
};

COrder OrderFor(cstr id, int lots)
{
    // Volume is in shares, with 1000 to a lot, so 2 lots are 2000. The price is asked for
    // afterwards, from an order that already names its product.
    COrder order{.bs = NyT_BS::Buy, .vol = lots * 1000, .prodId = id};
    order.price = OrderEdits::GetFitPrice(order);
    return order;
}

}  // namespace

TEST_CASE_FIXTURE(Lists, "a click is for the record that was pressed, however its list moves meanwhile")
{
    // doctest runs the test once for each subcase with a new fixture, so each list starts with a
    // client of its own.
    SUBCASE("orders that wait to be sent")
    {
        std::vector<COrder> orders{OrderFor("2412.TW", 2), OrderFor("2317.TW", 3), OrderFor("2330.TW", 9)};
        REQUIRE(client.Frame().GetTradeDesk()->HandOverOrders(CTradeUtility::ArrayOf(orders)));
        const CWnd& view =
            *client.Frame().GetTradeDesk()->OpenTradeView(GroupKind::Securities, TradeViewKind::OrderBucket);
        const OrderGridKind& kind = GetOrderGridKinds()[0];
        CheckSorted(dynamic_cast<CVeltReportCtrl&>(*view.GetDlgItem(CViewTradeM::Grid)),
                    kind.FindItem(OrderField::Volume), kind.FindItem(OrderField::Delete));
    }
    SUBCASE("legs of a strategy")
    {
        auto& deal = Open<CViewStrategyDeal>({strategyGroup, dealTab});
        std::vector<StrategyLeg> legs;
        for (const COptSymbolList& month : TradeHub()->arrOption().LookupFromTargetID("TXO00.TF")->months) {
            // Two options of each month become legs with rising volumes: 1 and 2 for the first
            // month, 3 and 4 for the second. All volumes differ, so sorting by them gives one
            // clear order.
            for (std::size_t option = 0; option < 2; ++option)
                legs.push_back({MakeLegOrder(month.at(option), NyT_BS::Buy, static_cast<int>(legs.size()) + 1)});
        }
        deal.AddStrategyLegs(legs);
        CheckSorted(deal.GetReport(), CDealRow::Volume, CDealRow::Actions);
    }
    SUBCASE("holdings")
    {
        CTradeDesk& desk = *client.Frame().GetTradeDesk();
        CWnd& view = *desk.OpenTradeView({GroupKind::FirstId + GroupKind::SecuritiesAccounts, 0});
        auto& query = dynamic_cast<CGridQueryDlg&>(*CWnd::FromHandle(view.GetChildren().at(0)));
        CVeltReportCtrl& list = query.GetReport();
        // Gives the product that the order entry is about to sell, or an empty string if it holds
        // a buy.
        const auto sold = [&] {
            const COrder& order = desk.GetTradeWorkView().GetTradeBar()->GetActiveTradeDlgInterface()->GetOrder();
            return order.bs == NyT_BS::Sell ? order.prodId : CString();
        };
        const auto yesterdays = [&](int row) {
            const std::vector<ColumnSpan> columns = list.GetColumnSpans();
            return columns.at(1).CellIn(list.GetRowRect(row)).CenterPoint();
        };
        const auto productOf = [&](int row) {
            return static_cast<CStockTradeRec*>(list.GetRow(row)->GetRecord())->GetOrder().prodId;
        };
        // The first query has to be over, or its own rows could later be taken for the row of the
        // new order.
        REQUIRE(PumpUntil([&] { return list.GetRowCount() > 1 && !query.IsQuerying(); }));
        const CString pressed = productOf(0);
        // The point is kept, not the row: once the list has moved, another record lies under the
        // same point.
        const CPoint place = yesterdays(0);
        const auto count = list.GetRecords()->GetCount();
        PressMouse(list, place);
        // this order's row appears at the top of the list, and moves the others down
        COrder order = OrderFor("1504.TW", 1);
        order.priceType = NyT_PT::LimitUp;
        order.accountId = DealMgr()->GetAccounts()[0].accountId;
        REQUIRE(SendTradeOrders(COrderTicket::WithoutPress({&order}), nullptr).accepted == 1);
        // This wait comes between press and release, so the button goes up only when the new row
        // is in the list.
        REQUIRE(PumpUntil([&] { return list.GetRecords()->GetCount() > count && !query.IsQuerying(); }));
        ReleaseMouse(list, place);
        CHECK(sold() == pressed);
    }
    SUBCASE("tracked strategies")
    {
        const std::shared_ptr<CStrategyMgr> store = GetStrategyMgr();
        const auto& options = TradeHub()->arrOption().LookupFromTargetID("TXO00.TF")->months.front();
        // The three strategies hold 1, 2 and 3 units, so the quantity in the question tells which
        // one is meant.
        for (const int leg : {0, 1, 2})
            store->FindOrAddStrategy(std::to_string(leg), 20250303).units = {{options.at(leg).id, leg + 1, 10}};
        store->Save();
        CVeltReportCtrl& list = Open<CViewStrategyTrack>({strategyGroup, trackTab}).GetReport();
        REQUIRE(list.GetRowCount() == 3);
        // Row 1, with 2 units, is pressed, and then row 0 is removed. The pressed strategy moves
        // up to row 0, and the one with 3 units comes under the mouse.
        const CString asked = ClickWhile(list, In(list, 1, CTrackDetailRec::Delete), [&] {
            store->RemoveByKey(static_cast<CTrackDetailRec*>(list.GetRow(0)->GetRecord())->GetStrategy().key);
            store->Save();
        });
        // "+3" here would mean that the click went by place and not by record.
        CHECK_MESSAGE(asked.Contains("+2"), asked);
    }
}
