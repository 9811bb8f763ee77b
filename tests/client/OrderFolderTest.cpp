/*
 * Drives the list of several orders through its windows and checks what becomes of its rows, its
 * files and the orders that reach the broker. A case usually puts orders in with HandOver, then
 * acts by key, click or command, and at the end reads the rows of a view or the store behind it,
 * GetBucketOrderMgr. Views of the same tab share that store, so a change made in one must show in
 * the other. Prompts are answered by handlers, and these have to be set before the act that raises
 * the prompt. Start begins the client anew, and what is expected after it must have come from
 * disk.
 */
#include "app/FrameMgrInterface.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/TradeCommands.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/StockMgr2.h"
#include "platform/settings/FileProblems.h"
#include "settings/system/UserFolders.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/MultiOrderTesting.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"
#include "trade/bucket/BucketOrderMgr.h"
#include "trade/bucket/VeltBucketWnd.h"
#include "trade/frame/TradeCodeMaps.h"
#include "trade/frame/TradeDesk.h"
#include "trade/orderentry/OrderRow.h"
#include "trade/orderentry/ViewTradeM.h"

using namespace std::chrono_literals;

TEST_CASE_FIXTURE(Multi, "nothing is sent when a row was deleted in another window while its confirmation stood open")
{
    // Both rows would go together. The send must then refuse both when one of them is gone, and
    // not send the rest.
    HandOver({NewOrder("2317.TW"), NewOrder("2330.TW")});
    CBucketOrderMgr& store = *GetBucketOrderMgr();
    int problems = 0;
    prompts->onProblem = [&] { ++problems; };
    // Runs while the confirmation is open: it removes the first order from the store, as a second
    // window would, and then says yes. The keys are passed as copies, since the originals belong
    // to the tab and to the very order that is being removed.
    prompts->answer = [&] {
        const CBucketTabItem* tab = store.GetTabs("V", BucketType::Securities).at(0);
        store.RemoveOrder({}, CString(tab->key), CString(tab->GetOrders().front().bucketKey));
        return true;
    };
    // The answer was yes, yet the send has to fail with exactly one problem reported. The row that
    // is left must not stay locked, or it could not be sent by the next press.
    CHECK(!View().SendCheckedOrders());
    CHECK(problems == 1);
    CHECK(CountOrdersAtBroker() == 0);
    REQUIRE(View().GetRows().size() == 1);
    CHECK(!View().GetRows()[0]->IsLocked());

    // The old handler has to be replaced first, for it would remove the remaining row as well.
    prompts->answer = [] { return true; };
    CHECK(View().SendCheckedOrders());
    CHECK(CountOrdersAtBroker() == 1);
}

TEST_CASE_FIXTURE(Multi, "a press in one window does not send what it has just made of the row in another")
{
    HandOver({NewOrder("2317.TW")});
    client->Command(FrameCommand::NewTradeFrame);
    REQUIRE(PumpUntil([] { return GetFrameMgr()->GetFrameCount() == 2; }));
    auto& other = dynamic_cast<CViewTradeM&>(
        *client->Frame(1).GetTradeDesk()->OpenTradeView(GroupKind::Securities, TradeViewKind::OrderBucket));
    // No Enter follows, so the text is still in the open cell of the first window when the other
    // window is pressed. That press is what turns it into a change of the row which both windows
    // show.
    TypeIntoRow(View(), OrderField::Volume, "4");
    std::function<void()> press;
    // The test body runs from the top once for each subcase, with a new fixture. So `press` is set
    // by one of them in each run, and the count of orders starts at zero.
    SUBCASE("by its own button")
    {
        press = [&] { ClickCell(other, OrderField::Send); };
    }
    SUBCASE("by that for all")
    {
        press = [&] { Click(*other.GetDlgItem(CViewTradeM::SendTicked)); };
    }
    // The count at the broker is cumulative: the first press must leave it at 0, the second brings
    // it to 1. Each press comes at least timeToAim after the one before, so the first is not held
    // back merely for coming too early, but for the change that it caused itself.
    for (const int orders : {0, 1}) {
        std::this_thread::sleep_for(CSeenPicture::timeToAim);
        const auto now = std::chrono::steady_clock::now();
        const CSeenPicture picture(now, now);
        press();
        CHECK(CountOrdersAtBroker() == orders);
    }
}

TEST_CASE_FIXTURE(Multi, "Esc drops what is typed in the floating folder, and neither closes it nor changes the row")
{
    client->Command(TradeCommand::OpenOrderFolder);
    CViewTradeM* folder = nullptr;
    // The floating folder belongs to no frame that the test holds, so it is looked for among the
    // top-level windows: it is the one with a descendant of the grid's ID whose parent is a
    // CViewTradeM.
    for (const HWND window : CWnd::GetTopLevelWindows()) {
        const CWnd* grid = CWnd::FromHandle(window)->GetDescendantWindow(CViewTradeM::Grid);
        if (auto* view = grid ? dynamic_cast<CViewTradeM*>(grid->GetParent()) : nullptr)
            folder = view;
    }
    REQUIRE(folder);
    // 3 lots are held as 3000 shares. Had Esc let the typed 8 through, the volume below would be
    // 8000.
    COrder order = NewOrder("2317.TW", NyT_TT::WholeLots, 3);
    REQUIRE(folder->AddOrderRows({&order}));
    TypeIntoRow(*folder, OrderField::Volume, "8");
    PressKey(VK_ESCAPE);
    CHECK(folder->IsWindowVisible());
    CHECK(folder->GetRows().at(0)->GetOrder().vol == 3000);
}

TEST_CASE_FIXTURE(Multi, "an order file comes back as it went; a bad one changes nothing")
{
    COrder touched = NewOrder("2317.TW");
    // Set only to show at the end that this field does not come back from an export and import,
    // where the row has 0 in it.
    touched.userPrice = 48.5;
    HandOver({touched, NewOrder("2330.TW", NyT_TT::OddAfterHours, 300)});
    const Path file = folder.GetPath() / "orders.xml";
    REQUIRE(View().ExportOrders(file));

    // Builds a file of `count` equal orders, which differ from a good one only by `attributes`.
    // With a count of 0 the list of orders is there but empty.
    const auto fileOf = [](cstr attributes, int count = 1) {
        CString text = "<QrnOrdersFile><Orders>";
        while (count-- > 0)
            text += "<Order Deal='0' TT='0' Prod='2330.TW' " + attributes + "/>";
        return text + "</Orders></QrnOrdersFile>";
    };
    // An account that is logged in, so that each bad case fails for its own fault and not for the
    // account.
    const CString own = "Account='SIM0-0000001' ";
    // Each case has one fault and the message that must name it. The file of 501 orders is one
    // over the limit of 500, though each order in it is well formed.
    const struct {
        CString text, message;
    } cases[] = {
        {"<QrnOrdersFile><Orders>", "匯入格式不合"},
        {"<Other/>", "匯入格式不合"},
        {fileOf(own + "PT='77'"), "匯入格式不合"},
        {fileOf(own + "Vol='-1'"), "匯入格式不合"},
        {fileOf(own + "Vol='1x'"), "匯入格式不合"},
        {fileOf(own + "Broker='" + CString(100, 'W') + "'"), "匯入格式不合"},
        {fileOf(own + "Price='1,010'"), "匯入格式不合"},
        {fileOf(own, 501), "委託數不可以超過500筆"},
        {fileOf("Account='SIM0-9'"), "未登入帳號"},
        {fileOf(own, 0), "沒有適用"},
    };
    // ExpectMessage comes before the import because the message appears during it. The two rows
    // from the start must outlast each failed import.
    for (const auto& c : cases) {
        REQUIRE(WriteFileAtomically(folder.GetPath() / "bad.xml", c.text));
        ExpectMessage(c.message);
        CHECK(!View().ImportOrders(folder.GetPath() / "bad.xml"));
        CHECK(View().GetRows().size() == 2);
    }

    // adds the order once more: the list has it twice now, and the file once
    HandOver({NewOrder("2330.TW", NyT_TT::OddAfterHours, 300)});
    // The list now holds 2317 once and 2330 twice, the file each of them once. The question has to
    // name only the order that would be lost, 2330, and the answer no must leave all three rows.
    WhenModal([](CWnd& box) {
        CHECK(ShowsText(box, "台積電"));
        CHECK(!ShowsText(box, "鴻海"));
        PressKey('N', WithAlt);
    });
    CHECK(!View().ImportOrders(file));
    CHECK(View().GetRows().size() == 3);
    // With yes the file replaces the list instead of adding to it: three rows become the two of
    // the file. The odd lot is still 300 shares, not 300 lots.
    WhenModal([](CWnd&) { PressKey('Y', WithAlt); });
    REQUIRE(View().ImportOrders(file));
    REQUIRE(View().GetRows().size() == 2);
    CHECK(View().GetRows()[1]->GetOrder().vol == 300);
    CHECK(View().GetRows()[0]->GetOrder().userPrice == 0);
}

TEST_CASE_FIXTURE(Multi, "orders from a file are new ones, though an earlier one had no answer when it was written")
{
    // The order is written as ticked and with an UnansweredCID. Neither may be taken over, as the
    // row would otherwise come in locked or ready to go. The file holds it twice with the same ID,
    // and both copies must arrive.
    const CString order = "<Order Deal='0' TT='0' OT='0' Prod='2330.TW' BS='B' Price='900' Vol='1000' "
                          "Account='SIM0-0000001' Tick='1' UnansweredCID='one'/>";
    const Path file = folder.GetPath() / "orders.xml";
    REQUIRE(WriteFileAtomically(file, "<QrnOrdersFile><Orders>" + order + order + "</Orders></QrnOrdersFile>"));
    REQUIRE(View().ImportOrders(file));
    REQUIRE(View().GetRows().size() == 2);
    for (const COrderRow* row : View().GetRows()) {
        CHECK(!row->IsLocked());
        CHECK(!row->IsTicked());
    }
    // The import leaves the rows unticked, so they have to be ticked here before anything can be
    // sent. Two orders at the broker show that the equal IDs did not merge them.
    View().SendMessage(WM_COMMAND, CViewTradeM::TickAll);
    REQUIRE(View().SendCheckedOrders());
    CHECK(CountOrdersAtBroker() == 2);
}

TEST_CASE_FIXTURE(Multi, "bucket tabs agree in their windows and last over a restart, with orders of absent accounts")
{
    // The host window lives through the restart. The block below ends the two bucket windows and
    // the reference to the store before Start, after which the store is fetched again.
    CTestWindow host;
    {
        CBucketOrderMgr& store = *GetBucketOrderMgr();
        CVeltBucketWnd first(store, "X", CVeltBucketWnd::Form::Embedded),
            second(store, "X", CVeltBucketWnd::Form::Embedded);
        for (CVeltBucketWnd* window : {&first, &second}) {
            REQUIRE(window->Create(host, 1));
            window->ActivateMarket(GroupKind::Securities);
        }
        // A copy of the list in its first order, so tabs[0] goes on meaning the renamed tab after
        // the tabs are moved. The new order is 2, 0, 1, which puts that tab at index 1 in both
        // windows and after the restart.
        const auto tabs = store.GetTabs("X", BucketType::Securities);
        REQUIRE(tabs.size() == 3);
        // The quote, the angle bracket and the ampersand all have a meaning in XML, so the name
        // returns intact only if it is escaped on saving.
        store.RenameTab({}, tabs[0]->key, "a'<&");
        store.SetKeepOrder(tabs[0]->key, true);
        REQUIRE(store.ReorderTabs({}, "X", BucketType::Securities, {tabs[2]->key, tabs[0]->key, tabs[1]->key}));
        CHECK(second.GetTabCaption(1) == "a'<&");

        COrder order = NewOrder("2317.TW");
        dynamic_cast<CViewTradeM&>(*first.GetActiveView()).AddOrderRows({&order, &order});
        // This order goes straight into the store, for an account that is not logged in. The tab
        // then holds three orders, but the views show two rows. After one row is deleted, two
        // orders are left to be found after the restart.
        order.accountId = "SIM0-9";
        store.AddOrderCopy({}, tabs[0]->key, order);
        auto& other = dynamic_cast<CViewTradeM&>(*second.GetActiveView());
        REQUIRE(other.GetRows().size() == 2);

        auto& grid = *other.GetDlgItemAs<CVeltReportCtrl>(CViewTradeM::Grid);
        grid.SetFocus();
        grid.SetFocusedRow(grid.GetRow(0));
        PressKey(VK_DELETE);
        CHECK(dynamic_cast<CViewTradeM&>(*first.GetActiveView()).GetRows().size() == 1);

        // With the first window hidden and the second filling the host, a click at the place of a
        // tab reaches the second. Tab 1 is clicked last and so stays the chosen one.
        first.ShowWindow(SW_HIDE);
        second.MoveWindow(host.GetClientRect());
        for (const int tab : {2, 1}) {
            WhenModal([&](CWnd&) {
                CHECK_MESSAGE(second.GetChosenTab() == tab, "the menu is about the tab under the pointer");
                PressKey(VK_ESCAPE);
            });
            RightClick(*second.GetMainTab(), second.GetMainTab()->GetItemRect(tab).CenterPoint());
        }
    }
    Start();
    const auto tabs = GetBucketOrderMgr()->GetTabs("X", BucketType::Securities);
    REQUIRE(tabs.size() == 3);
    CHECK(tabs[1]->name == "a'<&");
    CHECK(tabs[1]->isActive);
    CHECK(tabs[1]->GetOrders().size() == 2);
    CHECK(tabs[1]->KeepsOrdersNow());
    // Whether a tab keeps its orders depends on the user who is logged in to trade. The real user
    // is put back, since the deletion below must happen in his name.
    const CString user = TradeHub()->GetTradeUser(), tsid = DealMgr()->GetActServiceTSID();
    TradeHub()->SetTradeUser(tsid, "somebody else");
    CHECK_FALSE(tabs[1]->KeepsOrdersNow());
    TradeHub()->SetTradeUser(tsid, user);

    CVeltBucketWnd window(*GetBucketOrderMgr(), "X", CVeltBucketWnd::Form::Embedded);
    REQUIRE(window.Create(host, 1));
    window.ActivateMarket(GroupKind::Securities);
    constexpr UINT deleteTab = 25157;
    // Deleting the tab removes the order that could be seen. The one of the absent account must
    // move to a tab that is left, as the user was never shown it.
    WhenModal([](CWnd& question) { question.PostMessage(WM_COMMAND, IDOK); });
    window.SendMessage(WM_COMMAND, deleteTab);
    const auto left = GetBucketOrderMgr()->GetTabs("X", BucketType::Securities);
    REQUIRE(left.size() == 2);
    REQUIRE(left[0]->GetOrders().size() == 1);
    CHECK(left[0]->GetOrders().front().accountId == "SIM0-9");
}

TEST_CASE_FIXTURE(Multi, "without a confirmation rows of yesterday are asked about, also after an edit and a restart")
{
    HandOver({NewOrder("2330.TW"), NewOrder("2317.TW")});
    // The client is ended before the clock moves, so the new day begins between two runs and the
    // rows are loaded as those of yesterday.
    client.reset();
    CEmbeddedServices::Shared()->Do("time 20250304-091000");
    Start();
    Click(*View().GetDlgItem(CViewTradeM::KeepOrders));
    TypeIntoRow(View(), OrderField::Volume, "2");
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    int questions = 0;
    // Declines the first question and accepts the second. Although confirmations are off and a row
    // was edited, the first press must ask and send nothing. The second asks again and sends both
    // rows.
    prompts->answer = [&] { return ++questions == 2; };
    for (const int sent : {0, 2}) {
        CHECK(View().GetRows().at(0)->IsTicked());
        View().SendCheckedOrders();
        CHECK(CountOrdersAtBroker() == sent);
    }
    // a row that is kept after it was sent is today's
    CHECK_FALSE(DealMgr()->OutlastsDay(View().GetRows().at(0)->GetOrder()));
}

TEST_CASE_FIXTURE(Multi, "each user finds his order folder as he left it, however settings are kept")
{
    CBucketOrderMgr& store = *GetBucketOrderMgr();
    const auto add = [&](cstr name) {
        const CString key = store.AddTab({}, "X", BucketType::Securities, 0, name)->key;
        store.SetKeepOrder(key, true);
    };
    // Lists only the tabs that keep their orders for the present user, each name followed by a
    // space.
    const auto names = [&] {
        CString all;
        for (const CBucketTabItem* tab : store.GetTabs("X", BucketType::Securities))
            all += tab->KeepsOrdersNow() ? tab->name + " " : "";
        return all;
    };
    // "first" is made by the user at the start and "third" after demo2's settings were switched to
    // being kept by account. Once that is switched back, demo must find both, and demo2 must not
    // have lost "second" in between.
    add("first");
    LogInAs("demo2");
    CHECK(names() == "");
    add("second");
    KeepSettingsByAccount(true, "demo2");
    LogInAs("demo");
    add("third");
    LogInAs("demo2");
    CHECK(names() == "second ");
    KeepSettingsByAccount(false, "demo2");
    LogInAs("demo");
    CHECK(names() == "third first ");
}

TEST_CASE_FIXTURE(Multi, "what is sound in a damaged bucket file is used, and the file is kept aside")
{
    // Two faults in a file that can otherwise be read: an order with TT='5' beside a good one, and
    // a second tab with the key K.
    const std::string text =
        "<BucketTabs><Tab Inst='X' Type='0' Key='K'><Order Deal='0' TT='0' Prod='2330.TW'/>"
        "<Order Deal='0' TT='5' Prod='2330.TW'/></Tab><Tab Inst='X' Type='0' Key='K'/></BucketTabs>";
    REQUIRE(WriteFileAtomically(folder.GetPath() / "OrderBucket.xml", text));
    // Load reports failure and yet keeps what it could use: one tab with one order. The file named
    // in the problem must hold the damaged text unchanged, so that nothing dropped here is lost
    // for good.
    CHECK(!GetBucketOrderMgr()->Load(folder.GetPath(), {}));
    CHECK(*ReadFile(TakeFileProblems().at(0).file) == text);
    REQUIRE(GetBucketOrderMgr()->GetTabs("X", 0).size() == 1);
    CHECK(GetBucketOrderMgr()->FindTab("K")->GetOrders().size() == 1);
}
