#include "modules/login/LoginInfo.h"
#include "modules/quotes/Directory.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "modules/trade/logic/TradeFormatUtil.h"
#include "modules/xml/XmlDoc.h"
#include "panekit/framework/testing/TestPage.h"
#include "platform/resources/Resources.h"
#include "platform/settings/RegConfig.h"
#include "platform/windows/SeenPicture.h"
#include "tests/trading/Trading.h"
#include "trade/reports/QuickReportPaneWnd.h"
#include "trade/reports/QuickReportWnd.h"
#include "trade/reports/TradeReportDlg.h"

namespace {

using enum ReportField;
using enum ReportSide;
using Texts = std::vector<CString>;
using Pane = CTradeReportPaneImpl;

Texts ColumnOf(Pane& pane, ReportSide side, ReportField field)
{
    const CReportRows& rows = pane.GetReport(side).GetRows();
    Texts texts;
    for (int index = 0; index < rows.GetCount(); ++index) {
        const auto row = *rows.GetRecordData(index);
        texts.push_back(GetCellText(field, {*row.order, rows.GetDefinition().market, row.leg}));
    }
    return texts;
}

CPoint MiddleOf(Pane& pane, int row, ReportField field)
{
    CAuthMatchReportCtrl& report = pane.GetReport(Orders);
    for (const ColumnSpan& span : report.GetColumnSpans()) {
        if (report.GetRows().GetDefinition().columns[span.column->GetItemIndex()].field == field)
            return span.CellIn(row < 0 ? report.GetHeaderRect() : report.GetRowRect(row)).CenterPoint();
    }
    FAIL("no such column is shown");
    return {};
}

void Settle(Pane& pane)
{
    pane.UpdateWindow();
    PumpMessages();
    REQUIRE(PumpUntil([&] { return !pane.IsQuerying(); }));
}

void Choose(Pane& pane, int listId, int index)
{
    pane.GetDlgItemAs<CComboBox>(listId)->SetCurSel(index);
    pane.GetDlgItem(listId)->SendControlEvent(CBN_SELCHANGE);
}

// The report bar, with orders and fills side by side.
struct Bar : Trading {
    explicit Bar(cstr user = "demo")
        : Trading(user)
    {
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

    // Until the rows are what the broker's own books say.
    void AwaitBroker(const char* account = stocks)
    {
        const auto agrees = [&] {
            const CReportRows& rows = pane.GetReport(ReportSide::Orders).GetRows();
            int filled = 0;
            for (const COrder& order : Orders(account)) {
                const auto row = rows.GetRecordData(rows.IndexOf(order.orderKey));
                if (!row || row->order->state != order.state || row->order->price != order.price
                    || row->order->matchVol != order.matchVol || row->order->cancelVol != order.cancelVol)
                    return false;
                filled += order.matchVol * (order.HasTwoLegs() ? 2 : 1);
            }
            const CReportRows& fills = pane.GetReport(Fills).GetRows();
            for (int index = 0; index < fills.GetCount(); ++index)
                filled -= fills.GetRecordData(index)->order->vol;
            return filled == 0 && !pane.IsQuerying();
        };
        REQUIRE(PumpUntil(agrees));
    }

    void TellLogin(bool isLoggedIn)
    {
        const TradeAccounts news = isLoggedIn ? TradeAccounts::Back : TradeAccounts::Gone;
        TradeHub()->SendMessage(WM_TRADE_ACCOUNTS, static_cast<WPARAM>(news),
                                ToParam(service->GetConfig().tsid.c_str()));
    }

    // Its news waits until the pointer has left the list.
    void SendFutureWhileLookingAtStocks()
    {
        VELSSetUserInfo(LoginItem::ReportFlags, "10");
        Place(FarBelow());
        MoveMouse(orders, orders.GetRowRect(0).CenterPoint());
        COrder future = NewOrder(nearFuture, NyT_BS::Buy, PriceOf(nearFuture, NyT_PT::LimitUp), 1);
        Send(future);
        REQUIRE(PumpUntil([&] { return Orders(futures).size() == 1; }));
    }

    Texts Column(ReportField field, ReportSide side = ReportSide::Orders) { return ColumnOf(pane, side, field); }

    CTestWindow host{{1500, 320}};
    CTradeReportModeData settings;
    CTradeReportPane pane{settings};
    CAuthMatchReportCtrl& orders = pane.GetReport(ReportSide::Orders);
};

NyTP_QUERYORDER_RECORD Record(int number, double price, int ordered, std::vector<std::pair<int, double>> fills = {})
{
    NyTP_QUERYORDER_RECORD record{
        {.product = "X", .side = NyTP_Side::Buy, .price = price, .oid = std::to_string(number)}};
    record.qtyOrdered = ordered;
    record.createDate = 20250303;
    record.createTime = 90000 + number;
    for (const auto& [quantity, fillPrice] : fills) {
        record.qtyMatched += quantity;
        record.details.push_back({.action = DetailAction::Fill,
                                  .date = 20250303,
                                  .time = 100000 + static_cast<int>(record.details.size()),
                                  .quantity = quantity,
                                  .price = fillPrice,
                                  .amount = quantity * fillPrice,
                                  .matchId = std::to_string(record.details.size())});
    }
    record.actionFlags = record.qtyMatched < ordered ? ActionFlag::Cancel : 0;
    return record;
}

CString OidsOf(const CReportRows& rows)
{
    CString oids;
    for (int index = 0; index < rows.GetCount(); ++index)
        oids += rows.GetRecordData(index)->order->oid;
    return oids;
}

}  // namespace

TEST_CASE_FIXTURE(Trading, "rows keep their order, filter and ticks as notices come")
{
    CReportRows rows(GetReportDefinition(ReportMarket::Stock, ReportSide::Orders));
    rows.Assign({}, {.filter = OrderFilter::Unfinished});
    for (const auto& record : {Record(1, 30, 5), Record(3, 20, 5), Record(2, 10, 5)})
        rows.Update(record);
    CHECK(OidsOf(rows) == "321");
    rows.SortBy({{Price}});
    rows.CheckOrders([](const COrder&) { return true; });
    rows.Update(Record(2, 40, 5));
    rows.Update(Record(4, 25, 5));
    CHECK(OidsOf(rows) == "3412");
    CHECK(rows.CollectCheckedOrders().size() == 3);
    rows.Update(Record(4, 25, 5, {{5, 25}}));
    CHECK(OidsOf(rows) == "312");
    CHECK(rows.AreAllChecked());
}

TEST_CASE_FIXTURE(Trading, "the filters tell unfinished, failed and filled orders apart")
{
    NyTP_QUERYORDER_RECORD refused = Record(4, 10, 5), cancelled = Record(5, 10, 5), rest = Record(6, 10, 5, {{2, 10}});
    refused.state = OrderState::Refused;
    cancelled.qtyCancelled = 5;
    rest.qtyCancelled = 3;
    const std::pair<OrderFilter, const char*> cases[] = {{OrderFilter::All, "654321"},
                                                         {OrderFilter::Unfinished, "21"},
                                                         {OrderFilter::Failed, "4"},
                                                         {OrderFilter::Filled, "63"}};
    for (const auto& [filter, oids] : cases) {
        CReportRows rows(GetReportDefinition(ReportMarket::Stock, ReportSide::Orders));
        rows.Assign({}, {.filter = filter});
        for (const auto& record :
             {Record(1, 10, 5), Record(2, 10, 5, {{1, 10}}), Record(3, 10, 5, {{5, 10}}), refused, cancelled, rest})
            rows.Update(record);
        CHECK(OidsOf(rows) == oids);
    }
}

TEST_CASE_FIXTURE(Trading, "a summary has the sums and the average of an order's fills, each counted once")
{
    for (const bool isSummary : {true, false}) {
        CReportRows rows(GetReportDefinition(ReportMarket::Stock, Fills));
        rows.Assign({}, {.isSummary = isSummary});
        rows.Update(Record(1, 1100, 9, {{2, 1000}}));
        rows.Update(Record(1, 1100, 9, {{2, 1000}, {3, 1100}}));
        rows.Update(Record(1, 1100, 9, {{2, 1000}, {3, 1100}}));
        REQUIRE(rows.GetCount() == (isSummary ? 1 : 2));
        Texts texts;
        for (const ReportField field : {FillQuantity, FillPrice, Amount, Time})
            texts.push_back(GetCellText(field, {*rows.GetRecordData(0)->order, ReportMarket::Stock}));
        CHECK(texts
              == (isSummary ? Texts{"5", "1,060", "5,300", "10:00:01.000"}
                            : Texts{"3", "1,100", "3,300", "10:00:01.000"}));
    }
}

TEST_CASE_FIXTURE(Trading, "cells say what the order is")
{
    using enum ReportMarket;
    const COrder raised{.tradeType = NyT_TT::OddAfterHours, .vol = 3000, .cancelVol = -1000};
    const struct {
        COrder order;
        ReportMarket market;
        ReportField field;
        const char* text;
    } cases[] = {
        {raised, Stock, Ordered, "4,000"},
        {raised, Stock, Cancelled, "0"},
        {raised, Stock, Open, "4,000"},
        {{.priceType = NyT_PT::MarketWithRange}, FutOpt, Price, "範圍市價"},
        {{.tradeType = NyT_TT::FuturesSpread, .price = -3}, Stock, Price, "-3"},
        {{.oid = "7"}, Stock, OrderNo, "7"},
        {{}, Stock, Average, "--"},
        {{.sourceCode = "K"}, Stock, Source, "觸價單"},
        {{.bs = NyT_BS::Sell, .priceType = NyT_PT::LongLivedLimit}, Overseas, Kind, "賣(長)"},
    };
    for (auto c : cases) {
        c.order.serviceId = DealMgr()->GetActServiceTSID();
        CHECK(GetCellText(c.field, {c.order, c.market}) == c.text);
    }
}

TEST_CASE_FIXTURE(Trading, "what reads as a number stands at the right, as a figure")
{
    const COrder order{
        .price = 12.5, .vol = 3000, .orderNo = "A0001", .matchVol = 1000, .matchPrice = 12.5, .amount = 12500};
    for (const ReportMarket market : {ReportMarket::Stock, ReportMarket::FutOpt}) {
        for (const ReportSide side : {ReportSide::Orders, Fills}) {
            for (const ReportColumn& column : GetReportDefinition(market, side).columns) {
                const CString text = GetCellText(column.field, {order, market});
                INFO(LoadString(column.captionId), ": ", text);
                const bool isNumber = text.find_first_of("0123456789") != text.npos
                                      && text.find_first_not_of("0123456789.,%+-") == text.npos;
                CHECK((IsFigure(column.field) || !isNumber));
            }
        }
    }
}

TEST_CASE_FIXTURE(Trading, "every layout shows only columns that its report has, and every column has a layout")
{
    using enum ReportMarket;
    // The reports have these, but no layout shows them.
    std::set<std::tuple<ReportMarket, ReportSide, ReportField>> placed = {{Stock, ReportSide::Orders, Session},
                                                                          {Stock, ReportSide::Orders, ChangeTime},
                                                                          {Stock, ReportSide::Orders, MarketMaker},
                                                                          {Stock, ReportSide::Orders, Detail},
                                                                          {FutOpt, ReportSide::Orders, ChangeTime}};
    const auto check = [&](const ReportStyle& style, ReportMarket market, ReportSide side) {
        const std::span<const ReportColumn> columns = GetReportDefinition(market, side).columns;
        for (const ReportField field : style.fields) {
            REQUIRE_MESSAGE(std::ranges::count(columns, field, &ReportColumn::field) == 1, "field ",
                            static_cast<int>(field), " is placed, but has no title in this report's table");
            const bool hasTitle = std::ranges::find(columns, field, &ReportColumn::field)->captionId != 0;
            CHECK((hasTitle || !HoldsData(field)));
            placed.insert({market, side, field});
        }
    };
    for (const ReportMarket market : reportMarkets) {
        for (const ReportSide side : {ReportSide::Orders, Fills}) {
            for (const auto layout : {ReportLayout::Combined, ReportLayout::Vertical, ReportLayout::Horizontal})
                check(GetTradeReportStyle(layout, market, side), market, side);
        }
        for (int layout = 0; layout <= QuickLayout::Last; ++layout) {
            for (const bool isSummary : {false, true}) {
                if (const auto kind = ReportKindOf(layout))
                    check(GetQuickReportStyle(LayoutInMarket(layout, market), isSummary), market, kind->side);
            }
        }
        for (const ReportSide side : {ReportSide::Orders, Fills}) {
            for (const ReportColumn& column : GetReportDefinition(market, side).columns)
                CHECK_MESSAGE(placed.contains({market, side, column.field}), LoadString(column.captionId),
                              " is shown nowhere: give it a place in ReportStyles.cpp");
        }
    }
}

TEST_CASE_FIXTURE(Bar, "orders and fills follow the broker, also after being hidden and after a new login")
{
    Place(FarBelow());
    Place(AboveTheAsk(2000));
    CHECK(Column(Filled) == Texts{"2,000", "0"});
    CHECK(orders.IsMarked(*orders.GetRows().GetRecordData(0)->order));

    pane.ShowWindow(SW_HIDE);
    COrder unseen = AboveTheAsk(3000);
    Send(unseen);
    REQUIRE(PumpUntil([&] { return orders.GetRowCount() == 0; }));
    CHECK(!pane.IsQuerying());
    pane.ShowWindow(SW_SHOW);
    AwaitBroker();
    CHECK(orders.GetRowCount() == 3);

    Do("order refuse 1234 nomoney");
    Place(FarBelow());
    KeepPicture(host, "report-bar");
    WhenModal([&](CWnd& box) {
        CHECK(ShowsText(box, "nomoney"));
        PressKey(VK_RETURN);
    });
    Click(orders, MiddleOf(pane, 0, Status));

    TradeLogout();
    TellLogin(false);
    CHECK(orders.GetRowCount() == 0);
    CHECK(ShowsText(orders, "請登入系統"));
    TradeLogin("demo");
    TellLogin(true);
    AwaitBroker();
    CHECK(orders.GetRowCount() == 4);
}

TEST_CASE_FIXTURE(Bar, "what was filled while the line was down shows when it is back, under the same account")
{
    const COrder waiting = FarBelow(5000);
    Place(waiting);
    Do("line off");
    pane.SendMessage(WM_TRADE_QUERIED);
    Settle(pane);
    CHECK(orders.GetRowCount() == 1);
    Do(fmt::format("price {} {} 2", tsmc, waiting.price));
    Do("line on");
    REQUIRE(PumpUntil([&] { return pane.GetReport(Fills).GetRowCount() > 0; }));
    AwaitBroker();
    VELSSetUserInfo(LoginItem::ReportFlags, "10");
    pane.SendMessage(WM_TIMER, 9239);
    CHECK(pane.GetSelectedAccount()->accountId == stocks);

    Place(NewOrder(tsmc, NyT_BS::Sell, PriceOf(tsmc, NyT_PT::LimitUp), 1000));
    COrder future = NewOrder(nearFuture, NyT_BS::Buy, PriceOf(nearFuture, NyT_PT::LimitUp), 1);
    auto sendFuture = [&, sent = std::size_t{0}]() mutable {
        Send(future);
        REQUIRE(PumpUntil([&] { return Orders(futures).size() > sent; }));
        ++sent;
        pane.SendMessage(WM_TIMER, 9239);
    };
    for (const CWnd* used : {static_cast<CWnd*>(&orders), pane.GetDlgItem(Pane::IDC_SELECT)}) {
        MoveMouse(*used, {2, 2});  // under it nothing turns, nor when it leaves
        sendFuture();
        MoveMouse(host, {2, -50});
        pane.SendMessage(WM_TIMER, 9239);
        CHECK(pane.GetSelectedMarket() == ReportMarket::Stock);
    }
    for (const bool isTicked : {true, false}) {  // nor while the user is choosing what to cancel
        orders.CheckOrders([=](const COrder&) { return isTicked; });
        sendFuture();
        CHECK((pane.GetSelectedMarket() == ReportMarket::Stock) == isTicked);
    }
    AwaitBroker(futures);
}

TEST_CASE_FIXTURE(Bar, "the order just sent stays in sight when another account had older news")
{
    SendFutureWhileLookingAtStocks();
    Place(FarBelow());
    MoveMouse(host, {2, -50});
    pane.SendMessage(WM_TIMER, 9239);
    CHECK(pane.GetSelectedMarket() == ReportMarket::Stock);
}

TEST_CASE_FIXTURE(Bar, "an account that the user has chosen stays when another had older news")
{
    SendFutureWhileLookingAtStocks();
    REQUIRE(ClickText(pane, "複委託"));
    MoveMouse(host, {2, -50});
    pane.SendMessage(WM_TIMER, 9239);
    CHECK(pane.GetSelectedMarket() == ReportMarket::Overseas);
}

TEST_CASE_FIXTURE(Bar, "an order is reduced, repriced and cancelled from its row")
{
    Place(FarBelow(5000));
    int questions = 0;
    prompts->answer = [&] { return ++questions > 0; };
    const auto change = [&](cstr button, cstr value) {
        WhenModal([&](CWnd& dialog) {
            dialog.SetDlgItemText(1106, value);
            dialog.SendMessage(WM_COMMAND, IDOK);
        });
        REQUIRE(ClickText(orders, button));
        AwaitBroker();
    };
    change("改量", "3");
    CHECK(Column(Open) == Texts{"3,000"});
    const CString higher = std::to_string(static_cast<int>(FarBelow().price) / 10 * 10 + 10);
    change("追價", higher);
    CHECK(Column(Price) == Texts{higher});
    CHECK(questions == 0);  // the dialog was one
    REQUIRE(ClickText(orders, "刪單"));
    AwaitBroker();
    CHECK(questions == 1);
    CHECK(Column(Cancelled) == Texts{"5,000"});
    CHECK(!ShowsText(orders, "改量"));
}

TEST_CASE_FIXTURE(Bar, "an emerging stock's order of less than a lot is reduced by shares")
{
    COrder order{.bs = NyT_BS::Buy, .price = 1, .vol = 400, .prodId = "7801.TE", .accountId = stocks};
    order.dealType = NyT_DEAL::Emerging;
    order.tradeType = NyT_TT::Emerging;
    Place(order);
    WhenModal([&](CWnd& dialog) {
        CHECK(ShowsText(dialog, "1 × 400 股"));
        dialog.SetDlgItemText(1106, "250");
        dialog.SendMessage(WM_COMMAND, IDOK);
    });
    REQUIRE(ClickText(orders, "改量"));
    AwaitBroker();
    CHECK(Column(Open) == Texts{"250"});

    order.curVol = 1400;
    CHECK(CTradeFormatUtil::FormatQuantity(order, 1000) == "1,000 股");
}

TEST_CASE_FIXTURE(Bar, "an order is ticked, reduced and cancelled with the keys alone")
{
    Place(FarBelow(5000));
    Place(FarBelow(1000));
    pane.FocusRows();
    int stops = 0;  // of the controls above the rows, which Tab comes back from
    for (PressKey(VK_TAB); !orders.HasFocus() && stops < 10; ++stops)
        PressKey(VK_TAB);
    CHECK(stops > 0);
    PressKey(VK_END);
    PressKey(VK_SPACE);
    REQUIRE(orders.GetRows().CollectCheckedOrders().size() == 1);
    CHECK(orders.GetRows().CollectCheckedOrders()[0].vol == 5000);

    WhenModal([&](CWnd&) {
        WhenModal([](CWnd&) {
            TypeText("3");
            PressKey(VK_RETURN);
        });
        PressKey(VK_DOWN);
        PressKey(VK_DOWN);
        PressKey(VK_RETURN);
    });
    PressKey(VK_RETURN);
    AwaitBroker();
    CHECK(Column(Open) == Texts{"1,000", "3,000"});
    PressKey(VK_DELETE);
    AwaitBroker();
    CHECK(Column(Cancelled) == Texts{"0", "5,000"});
}

TEST_CASE_FIXTURE(Bar, "a click is for the order that was pressed, also when another one comes meanwhile")
{
    Place(FarBelow());
    const CPoint cancel = FindPaintedText(orders, "刪單")->rect.CenterPoint();
    PressMouse(orders, cancel);
    COrder other = FarBelow(2000);
    Send(other);
    REQUIRE(PumpUntil([&] { return Orders(stocks).size() == 2; }));
    Settle(pane);
    ReleaseMouse(orders, cancel);
    AwaitBroker();
    CHECK(Column(Cancelled) == Texts{"0", "1,000"});
}

TEST_CASE_FIXTURE(Bar, "a list that was scrolled keeps its place when orders come")
{
    for (int lots = 1; lots <= 12; ++lots)
        Place(FarBelow(lots * 1000));
    orders.SetFocus();
    PressKey(VK_END);
    const CPoint last = FindPaintedText(orders, "1,000")->rect.CenterPoint();
    Place(FarBelow(20000));
    REQUIRE(orders.GetTopIndex() > 0);
    CHECK(FindPaintedText(orders, "1,000")->rect.CenterPoint() == last);
}

TEST_CASE_FIXTURE(Bar, "ticked orders are cancelled together, and sorting keeps the ticks")
{
    for (const int shares : {2000, 3000, 1000})
        Place(FarBelow(shares));
    Click(orders, MiddleOf(pane, -1, Tick));
    Click(orders, MiddleOf(pane, 1, Tick));
    for (const Texts& expected :
         {Texts{"1,000", "2,000", "3,000"}, Texts{"3,000", "2,000", "1,000"}, Texts{"1,000", "3,000", "2,000"}}) {
        Click(orders, MiddleOf(pane, -1, Ordered));
        CHECK(Column(Ordered) == expected);
    }
    Click(*pane.GetDlgItem(Pane::IDC_CANCEL_TICKED));
    AwaitBroker();
    CHECK(Column(Cancelled) == Texts{"1,000", "0", "2,000"});
}

TEST_CASE_FIXTURE(Bar, "the broker cancels the side that was chosen from the menu, and no other")
{
    Place(FarBelow());
    Place(NewOrder(tsmc, NyT_BS::Sell, PriceOf(tsmc, NyT_PT::LimitUp), 1000));
    const auto cancelled = [&] {
        CString sides;
        for (const COrder& order : Orders(stocks))
            sides += order.cancelVol > 0 ? CString(1, order.bs) : CString();
        return sides;
    };
    const auto choose = [&](cstr entry) {
        WhenModal([=](CWnd& menu) { CHECK(ClickText(menu, entry)); });
        Click(*pane.GetDlgItem(Pane::IDC_SELECT));
    };
    choose("全部選取");
    choose("全部清除");
    CHECK_FALSE(pane.GetDlgItem(Pane::IDC_CANCEL_TICKED)->IsWindowEnabled());
    choose("賣單全選");
    Click(*pane.GetDlgItem(Pane::IDC_CANCEL_TICKED));
    AwaitBroker();
    CHECK(cancelled() == "S");
}

TEST_CASE_FIXTURE(Bar, "ticked orders are asked about when a tick was missed just before because the rows had moved")
{
    using namespace std::chrono_literals;
    Place(FarBelow());
    Click(orders, MiddleOf(pane, 0, Tick));
    const CWnd& cancel = *pane.GetDlgItem(Pane::IDC_CANCEL_TICKED);
    REQUIRE(
        PumpUntil([&] { return StandsSince(cancel) < std::chrono::steady_clock::now() - CSeenPicture::timeToAim; }));
    REQUIRE(FindPaintedText(orders, "1,000"));
    Place(FarBelow(2000));
    REQUIRE(FindPaintedText(orders, "2,000"));
    const auto moved = std::chrono::steady_clock::now();
    const auto after = [&](std::chrono::milliseconds wait, const std::function<void()>& act) {
        const CSeenPicture picture(moved, moved + wait);
        act();
    };
    after(100ms, [&] { Click(orders, MiddleOf(pane, 1, Tick)); });
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    int questions = 0;
    prompts->answer = [&] { return ++questions > 1; };
    after(400ms, [&] { Click(cancel); });
    AwaitBroker();
    CHECK(questions == 1);
    CHECK(Column(Cancelled) == Texts{"0", "0"});
    const auto later = std::chrono::steady_clock::now() + 3s;
    const CSeenPicture picture(later, later);
    Click(cancel);
    AwaitBroker();
    CHECK(questions == 1);
    CHECK(Column(Cancelled) == Texts{"0", "1,000"});
}

TEST_CASE_FIXTURE(Bar,
                  "to cancel in a row that a new order has just taken is asked about, also where that is switched off")
{
    using namespace std::chrono_literals;
    for (const int shares : {1000, 2000}) {
        Place(FarBelow(shares));
        REQUIRE(FindPaintedText(orders, shares == 1000 ? "1,000" : "2,000"));
    }
    const auto moved = std::chrono::steady_clock::now();
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    int questions = 0;
    prompts->answer = [&] { return ++questions > 1; };
    for (const auto& [wait, first] : {std::pair(1s, "0"), {5s, "2,000"}}) {
        const CSeenPicture picture(moved + wait, moved + wait);
        REQUIRE(ClickText(orders, "刪單"));
        AwaitBroker();
        CHECK(questions == 1);
        CHECK(Column(Cancelled) == Texts{first, "0"});
    }
}

TEST_CASE_FIXTURE(Bar, "a cancel just after its user has chosen another account is not asked about")
{
    using namespace std::chrono_literals;
    Place(FarBelow());
    for (const int account : {1, 0}) {
        Choose(pane, Pane::IDC_ACCOUNT, account);
        Settle(pane);
    }
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    int questions = 0;
    prompts->answer = [&] { return ++questions > 0; };
    const auto pressed = std::chrono::steady_clock::now() + 1s;
    const CSeenPicture picture(pressed, pressed);
    REQUIRE(ClickText(orders, "刪單"));
    AwaitBroker();
    CHECK(questions == 0);
    CHECK(Column(Cancelled) == Texts{"1,000"});
}

TEST_CASE_FIXTURE(Bar, "rows of one account never show under another")
{
    Place(FarBelow());
    Click(*pane.GetDlgItem(Pane::IDC_QUERY));
    pane.SendMessage(WM_COMMAND, Pane::IDC_QUERY);
    pane.SendMessage(WM_COMMAND, CTradeReportPane::IDC_FIRST_MARKET + 1);
    CHECK(orders.GetRowCount() == 0);
    Settle(pane);
    CHECK(pane.GetSelectedAccount()->accountId == futures);
    CHECK(orders.GetRowCount() == 0);

    COrder stock = FarBelow();
    notices.clear();
    Send(stock);
    REQUIRE(PumpUntil([&] { return !notices.empty(); }));
    CHECK(orders.GetRowCount() == 0);
    Click(*pane.GetDlgItem(Pane::IDC_STATE));
    AwaitBroker();
    CHECK(orders.GetRowCount() == 2);
}

TEST_CASE_FIXTURE(Bar, "what another account told goes with its day")
{
    pane.SendMessage(WM_COMMAND, CTradeReportPane::IDC_FIRST_MARKET + 1);
    COrder stock = FarBelow();
    notices.clear();
    Send(stock);
    REQUIRE(PumpUntil([&] { return !notices.empty(); }));
    Do("time 20250304-100000");
    REQUIRE(PumpUntil([&] { return Orders(stocks).empty(); }));
    Settle(pane);
    Click(*pane.GetDlgItem(Pane::IDC_STATE));
    CHECK(pane.GetSelectedAccount()->accountId == futures);
}

TEST_CASE("of several accounts under one ID each shows its own orders, though the broker answers for all")
{
    Bar bar("several");
    const std::map<CString, int> shares = {{"SIM0-0000003", 1000}, {"SIM0-0000004", 2000}};
    for (const auto& [account, quantity] : shares) {
        COrder order = bar.FarBelow(quantity);
        order.accountId = account;
        REQUIRE(bar.Send(order));
    }
    for (const auto& [account, quantity] : shares) {
        INFO(account);
        REQUIRE(bar.Orders(account).size() == 1);
        bar.pane.ShowAccount(account);
        bar.pane.SendMessage(WM_COMMAND, Pane::IDC_QUERY);
        Settle(bar.pane);
        REQUIRE(bar.orders.GetRows().GetCount() == 1);
        CHECK(bar.orders.GetRows().GetRecordData(0)->order->vol == quantity);
    }

    const auto isShown = [&](cstr account) { return ShowsText(bar.pane, account); };
    bar.pane.SwitchService({}, true);
    CHECK(isShown("SIM0-0000004"));
    for (const char* user : {"several", "another"})
        TradeHub()->SetTradeUser(DealMgr()->GetActServiceTSID(), user);
    bar.pane.SwitchService({}, true);
    CHECK(isShown("SIM0-0000003"));
}

TEST_CASE_FIXTURE(Bar, "a spread takes two rows, of which the first has the buttons")
{
    pane.SendMessage(WM_COMMAND, CTradeReportPane::IDC_FIRST_MARKET + 1);
    COrder spread = NewOrder(nearFuture, NyT_BS::Buy, -300, 2);
    spread.dealType = NyT_DEAL::FuturesCombination;
    spread.tradeType = NyT_TT::FuturesSpread;
    spread.prodId2 = "FITXN*2.TF";
    REQUIRE(Send(spread));
    AwaitBroker(futures);
    KeepPicture(host, "report-spread");
    CHECK(Column(Ordered) == Texts{"2", ""});
    CHECK(Column(Kind)[0].Contains("賣出"));
    CHECK(Column(Kind)[1].Contains("買進"));
    CHECK(Column(Product)[0] != Column(Product)[1]);
    REQUIRE(ClickText(orders, "刪單"));
    AwaitBroker(futures);
    CHECK(Column(Cancelled) == Texts{"2", ""});
}

TEST_CASE_FIXTURE(Bar, "orders abroad count lots, their fills shares")
{
    pane.SendMessage(WM_COMMAND, CTradeReportPane::IDC_FIRST_MARKET + 2);
    const CString account = pane.GetSelectedAccount()->accountId;
    for (const double price : {500, 10}) {
        COrder order{.dealType = NyT_DEAL::SubBrokerage,
                     .tradeType = NyT_TT::SubBrokerage,
                     .bs = NyT_BS::Buy,
                     .orderType = OverseasOrderType::Limit,
                     .price = price,
                     .prodId = "0005.HK",
                     .accountId = account};
        order.vol = 2 * order.GetVolUnit();
        REQUIRE(Send(order));
    }
    AwaitBroker(account.c_str());
    KeepPicture(host, "report-overseas");
    CHECK(Column(Ordered) == Texts{"2 張", "2 張"});
    CHECK(Column(FillQuantity, Fills) == Texts{"800 股"});
    REQUIRE(ClickText(orders, "刪單"));
    AwaitBroker(account.c_str());
    CHECK(Column(Cancelled) == Texts{"0", "2 張"});
}

TEST_CASE_FIXTURE(Bar, "a failed query leaves the rows; where there are none it shows its reason")
{
    AccInfo account = DealMgr()->GetAccounts()[0], withoutKey = account;
    withoutKey.tradeKey = "wrong";
    const auto failToQuery = [&] {
        service->AddAccount(withoutKey);
        pane.SendMessage(WM_TRADE_QUERIED);
        Settle(pane);
        CHECK(pane.GetDlgItem(Pane::IDC_QUERY)->IsWindowEnabled());
        service->AddAccount(account);
    };
    failToQuery();
    CHECK(ShowsText(orders, "錯誤代碼"));
    Place(FarBelow());
    failToQuery();
    CHECK(orders.GetRowCount() == 1);
    CHECK(orders.GetWhyOutdated().Contains("錯誤代碼"));
    Place(FarBelow());
    CHECK(orders.GetRowCount() == 2);
    pane.SendMessage(WM_TRADE_QUERIED);
    Settle(pane);
    CHECK(orders.GetWhyOutdated() == "");

    service->AddAccount(withoutKey);
    Do("time 20250304-100000");
    failToQuery();
    CHECK(orders.GetRowCount() == 0);
    CHECK(ShowsText(orders, "錯誤代碼"));
}

TEST_CASE_FIXTURE(Bar, "the orders of the day before leave the report")
{
    Place(AboveTheAsk());
    Do("time 20250304-100000");
    pane.SendMessage(WM_TRADE_QUERIED);
    REQUIRE(PumpUntil([&] { return orders.GetRowCount() == 0; }));
    CHECK(pane.GetReport(Fills).GetRowCount() == 0);
}

TEST_CASE_FIXTURE(Bar, "layout and splitter are kept")
{
    const CRect left = orders.GetRectInParent();
    Drag(pane, {left.right + 1, 100}, {375, 100});
    CHECK(orders.GetRectInParent().right == 375);
    pane.AdjustLayoutToDock(true);
    KeepPicture(host, "report-vertical");
    CHECK(ShowsText(pane, "成交回報"));
    settings.Save(CRegConfig("Frame"));
    CTradeReportModeData loaded;
    loaded.Load(CRegConfig("Frame"), "");
    CHECK(loaded.layout == ReportLayout::Vertical);
    CHECK(loaded.ratios.second == 0.25);
}

TEST_CASE_FIXTURE(Bar, "a report has the columns as the user left them in another one")
{
    const auto shapeOf = [](CAuthMatchReportCtrl& report) {
        Texts shape;
        for (const ColumnSpan& span : report.GetColumnSpans())
            shape.push_back(fmt::format("{} {} {}", span.column->GetCaption(), span.column->GetChosenWidth(),
                                        static_cast<int>(report.GetColumns()->GetSortMark(span.column))));
        return shape;
    };
    const Texts usual = shapeOf(orders);
    Drag(orders, MiddleOf(pane, -1, Price), MiddleOf(pane, -1, Product));
    const ColumnSpan sized = orders.GetColumnSpans()[2];
    Drag(orders, {sized.right, 10}, {sized.right + 40, 10});
    Click(orders, MiddleOf(pane, -1, Ordered));
    Click(orders, MiddleOf(pane, -1, Ordered));
    const Texts changed = shapeOf(orders);
    REQUIRE(changed != usual);

    CTradeReportPane next(settings);
    next.Create(&host);
    CHECK(shapeOf(next.GetReport(ReportSide::Orders)) == changed);
    settings.layout = ReportLayout::Combined;
    CTradeReportPane other(settings);
    other.Create(&host);
    CHECK(std::ranges::count_if(shapeOf(other.GetReport(ReportSide::Orders)),
                                [](cstr column) { return !column.Contains(" 0 0"); })
          == 0);
}

TEST_CASE_FIXTURE(Trading, "the floating report hides on Esc and comes back in its size")
{
    CTradeReportModeData settings;
    CTradeReportDlg dialog(settings);
    REQUIRE(dialog.Create(nullptr));
    dialog.m_onClose = [&] { dialog.Hide(); };
    dialog.Show();
    dialog.MoveWindow(20, 20, 700, 200);
    KeepPicture(dialog, "report-floating");
    dialog.SendMessage(WM_COMMAND, IDCANCEL);
    CHECK(!dialog.IsWindowVisible());
    dialog.Show();
    CHECK(dialog.GetWindowRect().Size() == CSize(700, 200));
    CHECK(dialog.GetPane().GetWindowRect().Size() == dialog.GetClientRect().Size());
}

TEST_CASE_FIXTURE(Trading, "the trade query pane shows its layout and follows the market of the chosen account")
{
    COrder order = AboveTheAsk();
    Send(order);
    CTestPage page;
    auto& window = static_cast<CQuickReportPaneWnd&>(*page.AddPane({PaneMode::QuickReport}).GetActivePaneWnd());
    CHECK(window.GetTabTitle(FALSE) == "委託");

    CQuickReportModeData edited;
    edited.SetLayout(QuickLayout::StockFills);
    window.ApplyModeData(&edited);
    auto& pane = dynamic_cast<CQuickReportPane&>(*window.GetView());
    Settle(pane);
    KeepPicture(page, "report-pane");
    CHECK(ShowsText(pane, "顯示"));
    CHECK(!ColumnOf(pane, Fills, FillQuantity).empty());

    Choose(pane, Pane::IDC_ACCOUNT, 1);
    CHECK(window.GetSettings<CQuickReportModeData>().GetLayout() == QuickLayout::FutOptFills);
    CHECK(ColumnOf(pane, Fills, FillQuantity).empty());
}

TEST_CASE_FIXTURE(Trading, "a report in a window of its own starts with the last filter")
{
    COrder filled = AboveTheAsk(), waiting = FarBelow(2000);
    Send({&filled, &waiting});
    CTestWindow host;
    for (const bool isFirst : {true, false}) {
        CQuickReportWnd window;
        window.Create(nullptr, "", WS_CHILD | WS_VISIBLE, {}, &host, 1);
        window.SetLayout(30);
        window.MoveWindow(host.GetClientRect());
        Settle(window.GetPane());
        if (isFirst)
            Choose(window.GetPane(), CQuickReportPane::IDC_FILTER, static_cast<int>(OrderFilter::Unfinished));
        CHECK(ColumnOf(window.GetPane(), ReportSide::Orders, Ordered) == Texts{"2,000"});
    }
    CDealMgr::nFilterOrder = -1;
}

TEST_CASE_FIXTURE(Trading, "orders that are placed while the day is still being asked for pass the filter too")
{
    Do("delay query 1000");
    CTestWindow host;
    CQuickReportWnd window;
    window.Create(nullptr, "", WS_CHILD | WS_VISIBLE, {}, &host, 1);
    window.SetLayout(30);
    window.MoveWindow(host.GetClientRect());
    Choose(window.GetPane(), CQuickReportPane::IDC_FILTER, static_cast<int>(OrderFilter::Unfinished));
    REQUIRE(PumpUntil([&] { return ShowsText(window, "資料讀取中"); }));
    COrder filled = AboveTheAsk(), waiting = FarBelow(2000);
    Send({&filled, &waiting});
    Settle(window.GetPane());
    CHECK(ColumnOf(window.GetPane(), ReportSide::Orders, Ordered) == Texts{"2,000"});
    CHECK(ColumnOf(window.GetPane(), ReportSide::Orders, Source) == Texts{"網路"});
    CDealMgr::nFilterOrder = -1;
}

TEST_CASE_FIXTURE(Trading, "the filter of one user does not hide the orders of the next")
{
    COrder waiting = FarBelow(2000);
    Send({&waiting});
    CTestWindow host;
    CQuickReportWnd window;
    window.Create(nullptr, "", WS_CHILD | WS_VISIBLE, {}, &host, 1);
    window.SetLayout(30);
    window.MoveWindow(host.GetClientRect());
    Settle(window.GetPane());
    Choose(window.GetPane(), CQuickReportPane::IDC_FILTER, static_cast<int>(OrderFilter::Failed));
    REQUIRE(ColumnOf(window.GetPane(), ReportSide::Orders, Ordered).empty());
    CHECK(ShowsText(window, "沒有符合篩選條件的委託"));
    for (const char* user : {"one", "another"})
        TradeHub()->SetTradeUser(DealMgr()->GetActServiceTSID(), user);
    CHECK(ColumnOf(window.GetPane(), ReportSide::Orders, Ordered) == Texts{"2,000"});
}

TEST_CASE_FIXTURE(Trading, "stored settings of the pane are mended as they are read")
{
    const struct {
        const char* attributes;
        int layout, syncType;
    } cases[] = {
        {"Layout='7' SyncTradeBar='1'", QuickLayout::StockOrders, MiniSync::BothWays},
        {"Layout='13' MiniSyncType='2'", QuickLayout::StockHoldings, MiniSync::None},
        {"Layout='18' SyncTradeBar='1' MiniSyncType='2'", QuickLayout::FutOptFills2, MiniSync::TradeOnly},
    };
    for (const auto& c : cases) {
        INFO(c.attributes);
        CXmlDoc document;
        REQUIRE(document.LoadString(fmt::format("<Mode {}/>", c.attributes)));
        CQuickReportModeData settings;
        settings.Load(*CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Read), PAGE_VERSION);
        CHECK(settings.GetLayout() == c.layout);
        CHECK(settings.GetMiniSyncType() == c.syncType);
    }
}
