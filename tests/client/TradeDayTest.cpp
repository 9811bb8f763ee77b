// A trading day in the whole client. Each report and each view of holdings must end with what the broker's own books
// say.
#include "modules/quotes/Directory.h"
#include "modules/trade/Requests.h"
#include "modules/trade/logic/OrderUtil.h"
#include "platform/web/WebViewHost.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/TestClient.h"
#include "tests/client/Tour.h"
#include "tests/trading/Trading.h"
#include "trade/frame/SendOrders.h"
#include "trade/frame/TradeDesk.h"
#include "trade/frame/TradeWindows.h"
#include "trade/frame/views/TradeViewHost.h"
#include "trade/queries/ModeViews.h"
#include "trade/reports/QuickReportPane.h"

namespace {

using namespace NyT_BS;

using Facts = std::map<CString, CString>;

constexpr const char* reportsPage = "page://[PELM.RCFILE]\\委託成交回報";
constexpr const char* holdingsPage = "page://[PELM.RCFILE]\\庫存與部位";
constexpr const char* chartPage = "page://[PELM.RCFILE]\\指數走勢";

// Gives a command to the embedded services and stops the test unless the answer begins with "ok".
// Returns what follows these two letters, after the client has handled the messages that the
// command caused.
std::string Do(cstr command)
{
    const std::string answer = CEmbeddedServices::Shared()->Do(command);
    REQUIRE_MESSAGE(answer.starts_with("ok"), command, ": ", answer);
    PumpMessages();
    return answer.substr(2);
}

// An account without entries gives a null value. Its lists are then empty, so the functions below
// return no facts instead of failing.
Json::Value BooksOf(cstr account)
{
    Json::Value all;
    REQUIRE(Json::Reader().parse(Do("orders"), all));
    return all[account.c_str()];
}

// Removes the commas between thousands: "1,000" in the list must equal "1000" from the books.
CString Lots(const CXTPReportRecord& row, int item)
{
    CString text = row.GetItem(item)->GetCaption();
    text.Replace(",", "");
    return text;
}

// Facts in the broker's books

Facts OrdersAtBroker(cstr account)
{
    // Keyed by cid. The sentence must have the same wording as in OrdersIn, since the two are
    // compared as text, for example "1000 of 3000 filled, 0 taken back".
    Facts facts;
    const Json::Value books = BooksOf(account);
    for (const Json::Value& order : books["orders"])
        facts[order["cid"].asString()] = fmt::format(
            "state {}, {} of {} filled, {} taken back, at {}", order["state"].asInt(), order["filled"].asInt(),
            order["quantity"].asInt(), order["cancelled"].asInt(), order["price"].asDouble());
    return facts;
}

Facts FillsAtBroker(cstr account)
{
    Facts facts;
    const Json::Value books = BooksOf(account);
    for (const Json::Value& order : books["orders"]) {
        // Orders without a fill are left out, as a list of fills has no row for them.
        if (order["filled"].asInt() > 0)
            facts[order["cid"].asString()] = order["filled"].asString();
    }
    return facts;
}

Facts HoldingsAtBroker(cstr account)
{
    Facts facts;
    // A copy of its own, because the value that BooksOf returns is gone after this line.
    const Json::Value held = BooksOf(account)["holdings"];
    for (const std::string& stock : held.getMemberNames()) {
        // The books count shares, the view counts lots of 1000. The division drops the rest: 3500
        // shares are 3 lots, and a stock with less than one lot in each group is left out.
        const auto lots = [&](const char* group) { return held[stock][group].asInt() / 1000; };
        if (lots("custody") != 0 || lots("margin") != 0 || lots("short") != 0)
            facts[stock] = fmt::format("{} {} {}", lots("custody"), lots("margin"), lots("short"));
    }
    return facts;
}

Facts PositionsAtBroker(cstr account)
{
    Facts facts;
    const Json::Value held = BooksOf(account)["positions"];
    for (const std::string& contract : held.getMemberNames()) {
        // The name of the side is part of the key, so long and short in one contract stay two
        // facts. PositionsIn forms the same keys.
        for (const std::string& side : held[contract].getMemberNames())
            facts[contract + " " + side] = held[contract][side].asString();
    }
    return facts;
}

Facts FillSumsAtBroker(cstr account)
{
    std::map<CString, std::array<int, 2>> sums;
    const Json::Value books = BooksOf(account);
    for (const Json::Value& order : books["orders"]) {
        // The comparison with "S" serves as the index: false is 0 for bought, true is 1 for sold.
        // Purchases of 3000 and sales of 1000 give "3000 1000". Both sums start at 0.
        if (const int filled = order["filled"].asInt(); filled > 0)
            sums[order["product"].asString()][order["side"].asString() == "S"] += filled;
    }
    Facts facts;
    for (const auto& [stock, shares] : sums)
        facts[stock] = fmt::format("{} {}", shares[0], shares[1]);
    return facts;
}

// Facts that the views show

template <class Use>
void ForEachRow(CTradeReportPaneImpl& pane, ReportSide side, Use use)
{
    const CReportRows& rows = pane.GetReport(side).GetRows();
    for (int index = 0; index < rows.GetCount(); ++index)
        use(*rows.GetRecordData(index)->order, rows.GetRecordData(index)->leg);
}

// The leg is ignored: if an order has a row for each leg, both rows write the same fact under the
// same cid.
Facts OrdersIn(CTradeReportPaneImpl& pane)
{
    Facts facts;
    ForEachRow(pane, ReportSide::Orders, [&](const COrder& order, RowLeg) {
        facts[order.cid] = fmt::format("state {}, {} of {} filled, {} taken back, at {}", order.state, order.matchVol,
                                       order.vol, order.cancelVol, order.price);
    });
    return facts;
}

// An order can be filled in parts, each with a row of its own, so 1000 and 2000 become "3000".
// Second legs add 0; a spread that is filled once counts as 1, not 2.
Facts FillsIn(CTradeReportPaneImpl& pane)
{
    std::map<CString, int> sums;
    ForEachRow(pane, ReportSide::Fills,
               [&](const COrder& fill, RowLeg leg) { sums[fill.cid] += leg == RowLeg::Second ? 0 : fill.vol; });
    Facts facts;
    for (const auto& [cid, quantity] : sums)
        facts[cid] = std::to_string(quantity);
    return facts;
}

// The cast is not checked at run time, so this may be used only for views whose records are
// CStockTradeRec.
template <class Use>
void ForEachRecord(CGridQueryDlg& view, Use use)
{
    for (const auto& row : *view.GetReport().GetRecords())
        use(static_cast<const CStockTradeRec&>(*row));
}

Facts HoldingsIn(CGridQueryDlg& view)
{
    // Columns of the list. They have to follow its layout, and their order here must match that of
    // the three numbers in HoldingsAtBroker.
    constexpr int custody = 6, margin = 12, shortSale = 18;
    Facts facts;
    ForEachRecord(view, [&](const CStockTradeRec& row) {
        const CString lots = fmt::format("{} {} {}", Lots(row, custody), Lots(row, margin), Lots(row, shortSale));
        if (lots != "0 0 0")
            facts[NyDGetTradeID(row.GetOrder().prodId)] = lots;
    });
    return facts;
}

// Adds up all rows of a contract and side. After a purchase of 2 near contracts and a spread that
// sells 1 near and buys 1 next, the result is near long 2, near short 1 and next long 1.
Facts PositionsIn(CGridQueryDlg& view)
{
    std::map<CString, int> sums;
    const auto add = [&](cstr id, char side, int quantity) {
        sums[NyDGetTradeID(id) + (side == Buy ? " long" : " short")] += quantity;
    };
    ForEachRecord(view, [&](const CStockTradeRec& row) {
        const COrder& position = row.GetOrder();
        add(position.prodId, position.bs, position.vol);
        // The second leg has its own contract and side but shares the quantity of the first.
        if (position.HasTwoLegs())
            add(position.prodId2, position.bs2, position.vol);
    });
    Facts facts;
    for (const auto& [contract, quantity] : sums)
        facts[contract] = std::to_string(quantity);
    return facts;
}

Facts FillSumsIn(CGridQueryDlg& view)
{
    constexpr int bought = 7, sold = 8;
    Facts facts;
    ForEachRecord(view, [&](const CStockTradeRec& row) {
        // Assigned, not added: the view is expected to have one row for each stock, with both sums
        // already in it.
        facts[NyDGetTradeID(row.GetOrder().prodId)] = Lots(row, bought) + " " + Lots(row, sold);
    });
    return facts;
}

CString TextOf(const Facts& facts)
{
    CString text;
    for (const auto& [name, fact] : facts)
        text += name + ": " + fact + "\n";
    return text;
}

// The fixture of both tests. Send puts orders into the books. CheckAll goes through pages and
// trade book, CheckViews finds the views in them, and Check compares each with the facts of the
// broker.
struct Day {
    void Open(cstr page) { REQUIRE(client->Frame().ExecuteCommandString(page, 0)); }

    // Sends an order, and returns how it stands at the broker now.
    static COrder Send(COrder order, int auth = AUTH_OPTION::New)
    {
        // The array points to the local copy. Find reads the cid from that same copy once the
        // order has been sent.
        OrderArray orders{&order};
        SendTradeOrders(COrderTicket::WithoutPress(orders, auth), nullptr);
        PumpMessages();
        return Find(order);
    }

    // Asks for all orders of the account and takes over the record with the same cid. If there is
    // none, the order comes back as it was passed.
    static COrder Find(COrder order)
    {
        const int kind = order.accountId == Trading::futures ? AccountKind::Futures : AccountKind::Securities;
        ITSObject* service = DealMgr()->GetTSObject();
        for (const auto& record : NyTPGet_QueryAll(service, {.kind = kind, .accountId = order.accountId})) {
            if (record.cid == order.cid)
                order.ImportQueryResData(record);
        }
        return order;
    }

    // Reads the view again and again while messages are handled, until it agrees or PumpUntil
    // gives up. The last reading is kept for the message. The comparison is counted even if it
    // fails, so that CheckAll can tell a wrong view from one that was not found.
    template <class Read>
    void Check(cstr what, const Facts& expected, Read read)
    {
        Facts shown;
        const bool agrees = PumpUntil([&] { return (shown = read()) == expected; });
        CHECK_MESSAGE(agrees, what, " shows\n", TextOf(shown), "but the broker says\n", TextOf(expected));
        ++checked[what];
    }

    void CheckReports(CTradeReportPaneImpl& pane)
    {
        for (const char* account : {Trading::stocks, Trading::futures}) {
            // Passes over an account that this pane cannot show, so a pane for one market is not
            // compared with the books of the other.
            if (!pane.ShowAccount(account))
                continue;
            if (pane.GetReport(ReportSide::Orders).IsWindowVisible())
                Check("orders", OrdersAtBroker(account), [&] { return OrdersIn(pane); });
            if (pane.GetReport(ReportSide::Fills).IsWindowVisible())
                Check("fills", FillsAtBroker(account), [&] { return FillsIn(pane); });
        }
    }

    // Checks all reports and holdings that are visible in a window.
    void CheckViews(CWnd& window)
    {
        // Leaves out a hidden window together with all that is inside it.
        if (!window.IsWindowVisible())
            return;
        // Carries out a pending paint before the content is read.
        window.UpdateWindow();
        // Each recognised view returns at once, so the search does not go into its children. Only
        // other windows are searched further down.
        if (auto* pane = dynamic_cast<CTradeReportPaneImpl*>(&window))
            return CheckReports(*pane);
        if (auto* view = dynamic_cast<CModeViewFutOptTFXQueryOI*>(&window))
            return Check("positions", PositionsAtBroker(Trading::futures), [&] { return PositionsIn(*view); });
        if (auto* view = dynamic_cast<CModeViewStockMatchSum*>(&window))
            return Check("fill sums", FillSumsAtBroker(Trading::stocks), [&] { return FillSumsIn(*view); });
        if (auto* view = dynamic_cast<CModeViewStockHolding*>(&window))
            return Check("holdings", HoldingsAtBroker(view->GetSelectedAccount()->accountId),
                         [&] { return HoldingsIn(*view); });
        for (const HWND child : window.GetChildren()) {
            if (CWnd* inner = CWnd::FromHandle(child))
                CheckViews(*inner);
        }
    }

    // Checks the trade book. Its tabs are shown one by one: hidden ones may be out of date, or not made yet.
    void CheckBook()
    {
        CWnd& book = *CTradeWindows::Find(TradeWindowKind::Book)->GetWindow();
        for (const HWND child : book.GetChildren()) {
            auto* host = dynamic_cast<CTradeViewHost*>(CWnd::FromHandle(child));
            // An empty caption marks the end of the tabs. Children of the book that are no tab
            // host are passed over by the first condition.
            for (int tab = 0; host && !host->GetTabCaption(tab).empty(); ++tab) {
                host->SelectTab(tab);
                CheckViews(book);
            }
        }
    }

    void CheckAll()
    {
        // The counts below must come from this pass alone, as the test calls CheckAll several
        // times.
        checked.clear();
        for (const char* page : {reportsPage, holdingsPage}) {
            Open(page);
            PumpMessages();
            CheckViews(client->Frame());
        }
        CheckBook();
        CHECK(checked["orders"] >= 4);  // the orders of two accounts, each on a page and in the report bar
        // Guards against a pass that succeeds only because no such view was found.
        for (const char* view : {"fills", "holdings", "positions", "fill sums"})
            CHECK_MESSAGE(checked[view] > 0, view);
    }

    // Declared before the client, so the folder exists when the client starts and is removed only
    // after the client has ended.
    CFreshDataFolder folder;
    // Optional, so that a test can end the client and start another in the same folder.
    std::optional<CTestClient> client{std::in_place};
    std::map<CString, int> checked;
};

}  // namespace

// Brings orders into many different states, then compares three times: with the client that saw it
// all happen, with one that was started afterwards, and once more at a later time of day.
TEST_CASE_FIXTURE(Day, "after a day of all that can happen, every view agrees with the broker")
{
    const double low = Trading::PriceOf(tsmc, NyT_PT::LimitDown);
    // The book and the reports are open before the first order, so they have to follow each change
    // as it comes.
    client->Command(TradeCommand::OpenBook);
    Open(reportsPage);

    constexpr const char* thin = "1504.TW";
    COrder partly = Send(Trading::NewOrder(thin, Buy, COrderUtil::GetFitPrice(thin, Sell), 60'000));
    // Stops at the first fill, after at most 1000 steps. The two conditions below make sure that
    // the order is filled in part only: more than 0, but less than 60,000.
    for (int step = 0; step < 1000 && partly.matchVol == 0; ++step) {
        Do("step 1");
        partly = Find(partly);
    }
    REQUIRE(partly.matchVol > 0);
    REQUIRE(partly.matchVol < partly.vol);

    Send(Trading::AboveTheAsk(3000));
    // The changes below are made to what Send returned, since the cid in it tells which order is
    // meant.
    COrder reduced = Send(Trading::FarBelow(4000)), repriced = Send(Trading::FarBelow(1000));
    reduced.vol = 3000;
    Send(reduced, AUTH_OPTION::ChangeQuantity);
    repriced.price = low + 10;
    Send(repriced, AUTH_OPTION::ChangePrice);
    // The inner call places the order, the outer one cancels it.
    Send(Send(Trading::FarBelow(2000)), AUTH_OPTION::Cancel);
    // Given before the next order, so that it is refused and the reports have such a case to show,
    // too.
    Do("order refuse 1234 nomoney 1");
    Send(Trading::FarBelow(1000));

    // Opens a page without reports: the orders that follow come while no report is visible.
    Open(chartPage);
    Send(Trading::NewOrder(nearFuture, Buy, Trading::PriceOf(nearFuture, NyT_PT::LimitUp), 2));
    // Begins as a plain sale of the near contract and becomes a spread by its type and a second
    // leg that buys. It is the case for which FillsIn and PositionsIn treat legs separately.
    COrder spread = Trading::NewOrder(nearFuture, Sell, 1000, 1);
    spread.dealType = NyT_DEAL::FuturesCombination;
    spread.tradeType = NyT_TT::FuturesSpread;
    spread.prodId2 = "FITXN*2.TF";
    spread.bs2 = Buy;
    Send(spread);
    // The price moves while the client is cut off, so it cannot see the fill happen and has to
    // catch up once the line is back.
    Do("line off");
    Do(fmt::format("price {} {}", tsmc, low));  // at this price the waiting order is filled
    Do("line on");
    // Comparing earlier would test a client that is still connecting.
    REQUIRE(PumpUntil(IsSessionLive));
    CheckAll();

    // The new client has nothing in memory from the orders above and must build its views from
    // what is stored and what the broker answers. The book has to be opened again, as CheckBook
    // expects its window.
    client.reset();
    client.emplace();
    client->Command(TradeCommand::OpenBook);
    CheckAll();

    Do("time 20250303-135000");
    Do("step 1");
    CheckAll();
}

// Goes through three states of one page: no fill yet, a fill while the page is in front, and a new
// date that begins while another tab is shown.
TEST_CASE_FIXTURE(
    Day, "the broker's page of fills in the trade book follows them, and the days that begin while it is hidden")
{
    client->Command(TradeCommand::OpenBook);
    CWnd& book = *CTradeWindows::Find(TradeWindowKind::Book)->GetWindow();
    auto& tabs = dynamic_cast<CTradeViewHost&>(*book.GetWindow(GW_CHILD));
    constexpr int holdingsTab = 0, fillsTab = 6;
    // Makes sure that the index still means this tab before the test relies on it.
    REQUIRE(tabs.GetTabCaption(fillsTab) == "成交網頁");
    // The text of a web page is read by selecting all of it. The pages are looked up at each try,
    // so one that appears late is found as well.
    const auto shows = [&](cstr text) {
        return PumpUntil([&] {
            book.UpdateWindow();
            const std::vector<CWebViewHost*> pages = FindShown<CWebViewHost>(book);
            return std::ranges::any_of(pages, [text](CWebViewHost* page) {
                page->SelectAll();
                return page->GetSelectedText().Contains(text);
            });
        });
    };
    tabs.SelectTab(fillsTab);
    // Shows that the page starts without fills; only then does the 2330 below prove that it
    // followed the order.
    REQUIRE(shows("當日沒有成交"));
    Send(Trading::AboveTheAsk());
    CHECK(shows("2330"));

    tabs.SelectTab(holdingsTab);
    // The date changes while the holdings are in front. Back on its tab, the page must be empty
    // again and not show the fill of the day before.
    Do("time 20250304-100000");
    tabs.SelectTab(fillsTab);
    CHECK(shows("當日沒有成交"));
}
