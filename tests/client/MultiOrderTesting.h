// Helpers for tests of the order lists, in the whole client.
#pragma once

#include "app/settings/Config.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderPrompts.h"
#include "modules/trade/logic/OrderUtil.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"
#include "trade/frame/TradeCodeMaps.h"
#include "trade/frame/TradeDesk.h"
#include "trade/orderentry/OrderEdits.h"
#include "trade/orderentry/ViewTradeM.h"

// Takes the place of the client's order prompts, so that tests answer by callback and no box
// opens. The defaults confirm each order and ignore problems.
struct Prompts : IOrderPrompts {
    // The answer runs before `send`, so a test that looks around in it sees the rows under way but
    // not yet sent. If it returns false, `send` is never called.
    void Confirm(const OrderArray&, OrderAction, CWnd*, std::stop_token, const std::function<void()>& send) override
    {
        if (answer())
            send();
    }
    void ShowProblem(cstr, CWnd*) override { onProblem(); }

    std::function<bool()> answer = [] { return true; };
    std::function<void()> onProblem = [] {};
};

// Makes a buy order that is complete enough to be sent. `units` counts in the order's own unit: 2
// units of whole lots are 2000 shares.
inline COrder NewOrder(cstr id, int tradeType = NyT_TT::WholeLots, int units = 1)
{
    const int dealType = COrderUtil::Convert(tradeType);
    COrder order{.dealType = dealType,
                 .tradeType = tradeType,
                 .bs = NyT_BS::Buy,
                 .orderType = COrderUtil::GetTradeSetOT(dealType),
                 .prodId = id};
    // Comes after the other fields, since the fit is made from the order itself.
    order.price = OrderEdits::GetFitPrice(order);
    order.vol = units * order.GetVolUnit();
    return order;
}

// Multi: the client with its order lists.
struct Multi {
    Multi() { Start(); }

    void Start(cstr edition = "broker")
    {
        using namespace std::chrono_literals;
        // The old client ends before the new one begins, so that two never run at once. The data
        // folder stays, and with it the stored rows.
        client.reset();
        client.emplace(edition);
        // Set anew at each start, so that no test waits long for a look-up unless it sets longer
        // pauses itself.
        DealMgr()->SetPrompts(prompts);
        DealMgr()->SetLookUpPauses({1ms, 1ms, 1ms});
    }

    // Opens the list or brings it back. The cast throws if the desk returns another kind of view.
    CViewTradeM& View(int groupKind = GroupKind::Securities) const
    {
        // the client opens the reports a moment after orders were sent; waits for this, so that they do not hide the
        // list
        PumpMessages();
        return dynamic_cast<CViewTradeM&>(
            *client->Frame().GetTradeDesk()->OpenTradeView(groupKind, TradeViewKind::OrderBucket));
    }

    void HandOver(std::vector<COrder> orders) const
    {
        PumpMessages();
        REQUIRE(client->Frame().GetTradeDesk()->HandOverOrders(CTradeUtility::ArrayOf(orders)));
    }

    // Call this before the action that opens the box, because that action returns only after the
    // box has closed.
    static void ExpectMessage(cstr part)
    {
        WhenModal([=](CWnd& box) {
            CHECK_MESSAGE(ShowsText(box, part), part);
            PressKey(VK_RETURN);
        });
    }

    // The cell of `field` in the topmost row
    static CRect CellOf(const CViewTradeM& view, OrderField field, int kind = 0)
    {
        auto& grid = *view.GetDlgItemAs<CVeltReportCtrl>(CViewTradeM::Grid);
        const std::vector<ColumnSpan> columns = grid.GetColumnSpans();
        // Looks the column up by its item, not by its position on the screen.
        const auto column = std::ranges::find(columns, GetOrderGridKinds()[kind].FindItem(field),
                                              [](const ColumnSpan& span) { return span.column->GetItemIndex(); });
        REQUIRE(column != columns.end());
        return column->CellIn(grid.GetRowRect(0));
    }

    static void ClickCell(const CViewTradeM& view, OrderField field, int kind = 0)
    {
        Click(*view.GetDlgItem(CViewTradeM::Grid), CellOf(view, field, kind).TopLeft() + CSize(8, 8));
    }

    // Types into a cell of the topmost row without pressing Enter
    static void TypeIntoRow(const CViewTradeM& view, OrderField field, cstr text, int kind = 0)
    {
        ClickCell(view, field, kind);
        text.empty() ? PressKey(VK_DELETE) : TypeText(text);
    }

    static Path BucketFile() { return GetConfig().GetPersonFolder("demo") / "OrderBucket.xml"; }

    // Declared before the client and therefore destroyed after it, so the client can still write
    // while it closes.
    CFreshDataFolder folder;
    const std::shared_ptr<Prompts> prompts = std::make_shared<Prompts>();
    std::optional<CTestClient> client;
};
