// Helpers for the tests in this folder: a report connected to the embedded broker.
#pragma once

#include "modules/login/LoginInfo.h"
#include "modules/trade/logic/StockMgr2.h"
#include "tests/trading/Trading.h"
#include "trade/reports/TradeReportPane.h"
#include "trade/reports/TradeReportPaneImpl.h"

using enum ReportField;
using enum ReportSide;
using Texts = std::vector<CString>;
using Pane = CTradeReportPaneImpl;

// Returns the texts of one column from top to bottom. The leg is passed on, so a spread gives two
// texts, one for each of its rows.
inline Texts ColumnOf(Pane& pane, ReportSide side, ReportField field)
{
    const CReportRows& rows = pane.GetReport(side).GetRows();
    Texts texts;
    for (int index = 0; index < rows.GetCount(); ++index) {
        const auto row = *rows.GetRecordData(index);
        texts.push_back(GetCellText(field, {*row.order, rows.GetDefinition().market, row.leg}));
    }
    return texts;
}

// Returns a point to click in the coordinates of the orders report. A negative row means the
// header. The test fails if the layout doesn't show the field.
inline CPoint MiddleOf(Pane& pane, int row, ReportField field)
{
    CAuthMatchReportCtrl& report = pane.GetReport(Orders);
    for (const ColumnSpan& span : report.GetColumnSpans()) {
        // The item index leads into the table of the report and not to a place on the screen, so
        // this also works after the user has moved columns.
        if (report.GetRows().GetDefinition().columns[span.column->GetItemIndex()].field == field)
            return span.CellIn(row < 0 ? report.GetHeaderRect() : report.GetRowRect(row)).CenterPoint();
    }
    FAIL("no such column is shown");
    return {};
}

// Waits until the pane has its data. Messages are pumped before the wait, because a query that
// starts only through a posted message would otherwise be missed and the wait would end too early.
inline void Settle(Pane& pane)
{
    pane.UpdateWindow();
    PumpMessages();
    REQUIRE(PumpUntil([&] { return !pane.IsQuerying(); }));
}

inline void Choose(Pane& pane, int listId, int index)
{
    pane.GetDlgItemAs<CComboBox>(listId)->SetCurSel(index);
    // SetCurSel alone sends no notification, so the pane would not learn of the choice without
    // this.
    pane.GetDlgItem(listId)->SendControlEvent(CBN_SELCHANGE);
}

// The report bar, with orders and fills side by side.
struct ReportDesk : Trading {
    explicit ReportDesk(cstr user = "demo")
        : Trading(user)
    {
        // The layout is set before Create, so that the pane starts with both reports next to each
        // other.
        settings.layout = ReportLayout::Horizontal;
        pane.Create(&host);
        pane.MoveWindow(host.GetClientRect());
        pane.ShowWindow(SW_SHOW);
        Settle(pane);
    }

    void Place(COrder order)
    {
        Send(order);
        AwaitBroker();
    }

    // Waits until the report shows the orders and fills that the broker has recorded.
    void AwaitBroker(const char* account = stocks)
    {
        // Goes from the broker's orders to the rows: each order needs a row with the same state,
        // price and quantities. Additional rows are not noticed here, so tests check the row count
        // themselves.
        const auto agrees = [&] {
            const CReportRows& rows = pane.GetReport(ReportSide::Orders).GetRows();
            int filled = 0;
            for (const COrder& order : Orders(account)) {
                const auto row = rows.GetRecordData(rows.IndexOf(order.orderKey));
                if (!row || row->order->state != order.state || row->order->price != order.price
                    || row->order->matchVol != order.matchVol || row->order->cancelVol != order.cancelVol)
                    return false;
                // Both legs of a spread have fill rows of their own: 2 matched spreads count as 4.
                // The rows of the fills are subtracted below, and 0 means that none is missing or
                // doubled.
                filled += order.matchVol * (order.HasTwoLegs() ? 2 : 1);
            }
            const CReportRows& fills = pane.GetReport(Fills).GetRows();
            for (int index = 0; index < fills.GetCount(); ++index)
                filled -= fills.GetRecordData(index)->order->vol;
            return filled == 0 && !pane.IsQuerying();
        };
        REQUIRE(PumpUntil(agrees));
    }

    // Only spreads the news. The login itself has to be changed before, with TradeLogout or
    // TradeLogin.
    void TellLogin(bool isLoggedIn)
    {
        const TradeAccounts news = isLoggedIn ? TradeAccounts::Back : TradeAccounts::Gone;
        TradeHub()->SendMessage(WM_TRADE_ACCOUNTS, static_cast<WPARAM>(news),
                                ToParam(service->GetConfig().tsid.c_str()));
    }

    // Sends a futures order while the mouse pointer is over the stock orders. Therefore the report doesn't switch to
    // the futures order.
    void SendFutureWhileLookingAtStocks()
    {
        VELSSetUserInfo(LoginItem::ReportFlags, "10");
        // Gives the report a row for the pointer to rest on.
        Place(FarBelow());
        MoveMouse(orders, orders.GetRowRect(0).CenterPoint());
        COrder future = NewOrder(nearFuture, NyT_BS::Buy, PriceOf(nearFuture, NyT_PT::LimitUp), 1);
        Send(future);
        // Asks the broker and not the report: AwaitBroker would wait in vain, because the report
        // still shows stocks.
        REQUIRE(PumpUntil([&] { return Orders(futures).size() == 1; }));
    }

    Texts Column(ReportField field, ReportSide side = ReportSide::Orders) { return ColumnOf(pane, side, field); }

    // The order of these members matters. The pane is built from the settings and `orders` refers
    // into the pane, and in the reverse order the pane is destroyed before its settings and its
    // host window.
    CTestWindow host{{1500, 320}};
    CTradeReportModeData settings;
    CTradeReportPane pane{settings};
    CAuthMatchReportCtrl& orders = pane.GetReport(ReportSide::Orders);
};
