// The multi-order views and their buckets, in the whole client.
#include "app/FrameMgrInterface.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/TradeCommands.h"
#include "app/settings/Config.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderPrompts.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "platform/settings/FileProblems.h"
#include "platform/windows/SeenPicture.h"
#include "services/Session.h"
#include "settings/system/UserFolders.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"
#include "trade/bucket/BucketOrderMgr.h"
#include "trade/bucket/VeltBucketWnd.h"
#include "trade/frame/TradeCodeMaps.h"
#include "trade/frame/TradeDesk.h"
#include "trade/frame/TradeWindows.h"
#include "trade/messages/ActReportWnd.h"
#include "trade/options/OptionOrders.h"
#include "trade/orderentry/OrderEdits.h"
#include "trade/orderentry/OrderRow.h"
#include "trade/orderentry/ViewTradeM.h"

using namespace std::chrono_literals;

namespace {

struct Prompts : IOrderPrompts {
    void Confirm(const OrderArray&, OrderAction, CWnd*, std::stop_token, const std::function<void()>& send) override
    {
        if (answer())
            send();
    }
    void ShowProblem(cstr, CWnd*) override { onProblem(); }

    std::function<bool()> answer = [] { return true; };
    std::function<void()> onProblem = [] {};
};

COrder NewOrder(cstr id, int tradeType = NyT_TT::WholeLots, int units = 1)
{
    const int dealType = COrderUtil::Convert(tradeType);
    COrder order{.dealType = dealType,
                 .tradeType = tradeType,
                 .bs = NyT_BS::Buy,
                 .orderType = COrderUtil::GetTradeSetOT(dealType),
                 .prodId = id};
    order.price = OrderEdits::GetFitPrice(order);
    order.vol = units * order.GetVolUnit();
    return order;
}

struct Multi {
    Multi() { Start(); }

    void Start(cstr edition = "broker")
    {
        client.reset();
        client.emplace(edition);
        DealMgr()->SetPrompts(prompts);
        DealMgr()->SetLookUpPauses({1ms, 1ms, 1ms});
    }

    CViewTradeM& View(int groupKind = GroupKind::Securities) const
    {
        PumpMessages();  // after a sending the reports come to the front
        return dynamic_cast<CViewTradeM&>(
            *client->Frame().GetTradeDesk()->OpenTradeView(groupKind, TradeViewKind::OrderBucket));
    }

    void HandOver(std::vector<COrder> orders) const
    {
        PumpMessages();
        REQUIRE(client->Frame().GetTradeDesk()->HandOverOrders(CTradeUtility::ArrayOf(orders)));
    }

    static void ExpectMessage(cstr part)
    {
        WhenModal([=](CWnd& box) {
            CHECK_MESSAGE(ShowsText(box, part), part);
            PressKey(VK_RETURN);
        });
    }

    // Of the topmost row
    static CRect CellOf(const CViewTradeM& view, OrderField field, int kind = 0)
    {
        auto& grid = *view.GetDlgItemAs<CVeltReportCtrl>(CViewTradeM::Grid);
        const std::vector<ColumnSpan> columns = grid.GetColumnSpans();
        const auto column = std::ranges::find(columns, GetOrderGridKinds()[kind].FindItem(field),
                                              [](const ColumnSpan& span) { return span.column->GetItemIndex(); });
        REQUIRE(column != columns.end());
        return column->CellIn(grid.GetRowRect(0));
    }

    static void ClickCell(const CViewTradeM& view, OrderField field, int kind = 0)
    {
        Click(*view.GetDlgItem(CViewTradeM::Grid), CellOf(view, field, kind).TopLeft() + CSize(8, 8));
    }

    // Without an Enter
    static void TypeIntoRow(const CViewTradeM& view, OrderField field, cstr text, int kind = 0)
    {
        ClickCell(view, field, kind);
        text.empty() ? PressKey(VK_DELETE) : TypeText(text);
    }

    static Path BucketFile() { return GetConfig().GetPersonFolder("demo") / "OrderBucket.xml"; }

    CFreshDataFolder folder;
    const std::shared_ptr<Prompts> prompts = std::make_shared<Prompts>();
    std::optional<CTestClient> client;
};

}  // namespace

TEST_CASE_FIXTURE(Multi, "each multi-order view of both editions sends an order")
{
    const struct {
        int groupKind;
        const char* id;
        int tradeType;
    } cases[] = {
        {GroupKind::Securities, "2330.TW", NyT_TT::WholeLots},
        {GroupKind::Derivatives, "FITXN*1.TF", NyT_TT::Futures},
        {GroupKind::Emerging, "7801.TE", NyT_TT::Emerging},
        {GroupKind::SubBrokerage, "0005.HK", NyT_TT::SubBrokerage},
    };
    for (const CString edition : {"broker", "broker2"}) {
        Start(edition);
        for (const auto& c : cases) {
            INFO(edition, " ", c.id);
            HandOver({NewOrder(c.id, c.tradeType)});
            CViewTradeM& view = View(c.groupKind);
            CHECK((view.GetDlgItem(CViewTradeM::AccountList) != nullptr)
                  == (edition == "broker2" || c.groupKind == GroupKind::Emerging));
            const int before = CountOrdersAtBroker();
            CHECK(view.SendCheckedOrders());
            CHECK(CountOrdersAtBroker() == before + 1);
            CHECK(view.GetRows().empty());
        }
    }
}

TEST_CASE_FIXTURE(Multi, "the side of a spread turns both legs, also at the broker")
{
    COrder spread = NewOrder("FITXN*1.TF", NyT_TT::FuturesSpread);
    spread.prodId2 = "FITXN*2.TF";
    spread.bs = NyT_BS::Sell;
    spread.bs2 = NyT_BS::Buy;
    spread.price = OrderEdits::GetFitPrice(spread);
    HandOver({spread});
    CViewTradeM& view = View(GroupKind::Derivatives);
    WhenModal([](CWnd&) { PressKey(VK_RETURN); });
    REQUIRE(ClickText(view, "商品"));
    CHECK_MESSAGE(view.GetRows().at(0)->GetOrder().price == spread.price, "0 would be a price that nobody has typed");
    REQUIRE(ClickText(view, "賣"));
    prompts->answer = [&] {
        CHECK(view.GetRows().at(0)->GetOrder().GetLegSides() == std::pair<char, char>(NyT_BS::Buy, NyT_BS::Sell));
        return true;
    };
    CHECK(view.SendCheckedOrders());
    CHECK(view.GetRows().empty());
}

TEST_CASE_FIXTURE(Multi, "the three orders of an arbitrage in the option table become rows, and reach the broker")
{
    const auto futures = CStockMgr2::GetNewStockKey("FITXN*1.TF");
    const COptSymbolList pair =
        TradeHub()->arrOption().LookupFromTargetID("TXO00.TF")->GetNearestStrikeList(CStockMgr2::GetPriceNow(*futures));
    const auto call = CStockMgr2::GetNewStockKey(pair.at(0).id), put = CStockMgr2::GetNewStockKey(pair.at(1).id);
    REQUIRE(GetOrderEntry()->PassOrdersToMultiEntry(
        put.get(), OptionField::LongArbitrage, FALSE, "1",
        BuildArbitrageOrders(OptionField::LongArbitrage, *call, *put, *futures)));
    CHECK(View(GroupKind::Derivatives).GetRows().size() == 3);
    CHECK(View(GroupKind::Derivatives).SendCheckedOrders());
    CHECK(CountOrdersAtBroker() == 3);
}

TEST_CASE_FIXTURE(Multi, "too many odd shares become a row for each order, unless their sum breaks the user's limit")
{
    CTradePriceSetting& settings = *DealMgr()->GetTradeSetting();
    settings.splitsOddLots = true;
    const COrder shares = NewOrder("2330.TW", NyT_TT::OddInSession, 2100);
    HandOver({shares});
    CHECK(View().SendCheckedOrders());
    CHECK(CountOrdersAtBroker() == 3);

    settings.safety.stockMask = CTradeSafeSetting::MaxAmount;
    settings.safety.maxAmount = 110;  // 萬元: enough for each of them alone
    HandOver({shares});
    ExpectMessage("委託數量輸入錯誤");
    CHECK(!View().SendCheckedOrders());
}

TEST_CASE_FIXTURE(Multi, "accepted rows leave for good; a refused one stays with its reason")
{
    HandOver({NewOrder("2317.TW", NyT_TT::WholeLots, 1), NewOrder("2317.TW", NyT_TT::WholeLots, 2)});
    CEmbeddedServices::Shared()->Do("order refuse 1234 NOWAY");
    View().SendCheckedOrders();
    REQUIRE(View().GetRows().size() == 1);
    CHECK(View().GetRows()[0]->GetOrder().vol == 2000);  // the lowest goes first
    CHECK(View().GetRows()[0]->GetPreviewText().Contains("NOWAY"));

    Start();
    REQUIRE(View().GetRows().size() == 1);
    View().SendCheckedOrders();
    CHECK(View().GetRows().empty());
}

TEST_CASE_FIXTURE(Multi, "of rows that are kept, those that are live go again only when they are ticked again")
{
    HandOver({NewOrder("2317.TW"), NewOrder("2330.TW"), NewOrder("2412.TW")});
    Click(*View().GetDlgItem(CViewTradeM::KeepOrders));
    int tries = 3;
    SUBCASE("one was sent by its own button")
    {
        ClickCell(View(), OrderField::Send);
        REQUIRE(CountOrdersAtBroker() == 1);
    }
    SUBCASE("one was refused at first")
    {
        CEmbeddedServices::Shared()->Do("order refuse 1234 NOWAY");
        View().SendCheckedOrders();
        ++tries;
    }
    View().SendCheckedOrders();
    CHECK(CountOrdersAtBroker() == tries);
    ExpectMessage("請勾選委託單");
    CHECK(!View().SendCheckedOrders());
    Click(*View().GetDlgItem(CViewTradeM::TickAll));
    View().SendCheckedOrders();
    CHECK(CountOrdersAtBroker() == tries + 3);
}

TEST_CASE_FIXTURE(Multi, "a row that is kept after it has gone by its own button does not go again with the others")
{
    HandOver({NewOrder("2317.TW"), NewOrder("2330.TW")});
    Click(*View().GetDlgItem(CViewTradeM::KeepOrders));
    REQUIRE(ClickText(View(), "送出"));
    CHECK(CountOrdersAtBroker() == 1);
    View().SendCheckedOrders();
    CHECK(CountOrdersAtBroker() == 2);
}

TEST_CASE_FIXTURE(Multi, "rows that are under way cannot be sent again, also not by a view that is made meanwhile")
{
    HandOver({NewOrder("2317.TW")});
    prompts->answer = [&] {
        View(GroupKind::Derivatives);
        CHECK(View().GetRows().at(0)->IsLocked());
        ExpectMessage(COrderUtil::OrderCheckErrorString(ORDER_UNANSWERED));
        CHECK(!View().SendCheckedOrders());
        return true;
    };
    View().SendCheckedOrders();
    CHECK(CountOrdersAtBroker() == 1);
    CHECK(View().GetRows().empty());
}

TEST_CASE_FIXTURE(Multi, "nothing is sent when a row was deleted in another window while its confirmation stood open")
{
    HandOver({NewOrder("2317.TW"), NewOrder("2330.TW")});
    CBucketOrderMgr& store = *GetBucketOrderMgr();
    int problems = 0;
    prompts->onProblem = [&] { ++problems; };
    prompts->answer = [&] {
        const CBucketTabItem* tab = store.GetTabs("V", BucketType::Securities).at(0);
        store.RemoveOrder({}, CString(tab->key), CString(tab->GetOrders().front().bucketKey));
        return true;
    };
    CHECK(!View().SendCheckedOrders());
    CHECK(problems == 1);
    CHECK(CountOrdersAtBroker() == 0);
    REQUIRE(View().GetRows().size() == 1);
    CHECK(!View().GetRows()[0]->IsLocked());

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
    TypeIntoRow(View(), OrderField::Volume, "4");
    std::function<void()> press;
    SUBCASE("by its own button")
    {
        press = [&] { ClickCell(other, OrderField::Send); };
    }
    SUBCASE("by that for all")
    {
        press = [&] { Click(*other.GetDlgItem(CViewTradeM::SendTicked)); };
    }
    for (const int orders : {0, 1}) {
        std::this_thread::sleep_for(CSeenPicture::timeToAim);
        const auto now = std::chrono::steady_clock::now();
        const CSeenPicture picture(now, now);
        press();
        CHECK(CountOrdersAtBroker() == orders);
    }
}

TEST_CASE_FIXTURE(Multi, "a row without an answer is settled by the look-up")
{
    for (const CString fault : {"order drop", "order lose"}) {
        INFO(fault);
        HandOver({NewOrder("2317.TW")});
        CEmbeddedServices::Shared()->Do(fault);
        View().SendCheckedOrders();
        REQUIRE(PumpUntil([&] { return std::ranges::none_of(View().GetRows(), &COrderRow::IsLocked); }));
        CHECK(CountOrdersAtBroker() == 1);
    }
    REQUIRE(View().GetRows().size() == 1);
    CHECK(View().GetRows()[0]->GetOrder().keepsCid);
}

TEST_CASE_FIXTURE(Multi, "a row whose look-up has met a cut line is settled when the line is back")
{
    CEmbeddedServices& services = *CEmbeddedServices::Shared();
    DealMgr()->SetLookUpPauses({50ms, 1ms, 1ms});
    HandOver({NewOrder("2317.TW")});
    services.Do("order drop");
    prompts->onProblem = [&] { services.Do("line off"); };
    View().SendCheckedOrders();
    const auto lookedUp = std::chrono::steady_clock::now() + 300ms;
    REQUIRE(PumpUntil([&] { return std::chrono::steady_clock::now() > lookedUp; }));
    services.Do("line on");
    CHECK(PumpUntil([&] { return std::ranges::none_of(View().GetRows(), &COrderRow::IsLocked); }));
}

TEST_CASE_FIXTURE(Multi, "a row whose answer was lost with the session is settled after the next login")
{
    CEmbeddedServices& services = *CEmbeddedServices::Shared();
    CTradeWindows::Open(TradeWindowKind::OrderFolder, client->Frame());
    CWnd& folder = *CTradeWindows::Find(TradeWindowKind::OrderFolder)->GetWindow();
    const auto view = [&]() -> CViewTradeM& {
        return dynamic_cast<CViewTradeM&>(*folder.GetDescendantWindow(CViewTradeM::Grid)->GetParent());
    };
    COrder order = NewOrder("2317.TW");
    view().AddOrderRows({&order});
    services.Do("order drop");
    services.Do("delay order 200");
    PostCall(folder.m_hWnd, [&] { services.Do("duplicate"); });
    view().SendCheckedOrders();
    CHECK(!IsLoggedIn());
    services.Do("delay order 0");
    const auto givenUp = std::chrono::steady_clock::now() + 300ms;
    REQUIRE(PumpUntil([&] { return std::chrono::steady_clock::now() > givenUp; }));

    WhenModal([](CWnd&) { CWnd::GetInnermostModal()->PostMessage(WM_COMMAND, IDOK); });
    LoginOrLogout();
    REQUIRE(PumpUntil(IsSessionLive));
    CHECK(PumpUntil([&] { return view().GetRows().empty(); }));
    CHECK(CountOrdersAtBroker() == 1);
    CHECK(CActReportWnd::Get()->GetPopups().GetShown().empty());  // none says still that nothing is known
}

TEST_CASE_FIXTURE(Multi, "a row whose answer was lost is settled when the server begins a new session")
{
    CEmbeddedServices& services = *CEmbeddedServices::Shared();
    DealMgr()->SetLookUpPauses({200ms, 1ms, 1ms});
    HandOver({NewOrder("2317.TW")});
    services.Do("order drop");
    View().SendCheckedOrders();
    REQUIRE(View().GetRows().at(0)->IsLocked());
    services.Do("delay login 1000");
    DoRelogin();
    REQUIRE(PumpUntil(IsSessionLive));
    CHECK(PumpUntil([&] { return View().GetRows().empty(); }));
    CHECK(CountOrdersAtBroker() == 1);
}

TEST_CASE_FIXTURE(Multi, "after a kill in the middle of a sending the row is locked until the broker has been asked")
{
    HandOver({NewOrder("2317.TW")});
    const Path file = BucketFile();
    std::string whileSending;
    prompts->answer = [&] {
        whileSending = *ReadFile(file);
        return true;
    };
    View().SendCheckedOrders();
    client.reset();
    REQUIRE(WriteFileAtomically(file, whileSending));

    Start();
    CViewTradeM& view = View();
    CHECK(view.GetRows().at(0)->IsLocked());
    CHECK(PumpUntil([&] { return view.GetRows().empty(); }));
    CHECK(CountOrdersAtBroker() == 1);
}

TEST_CASE_FIXTURE(Multi, "the first faulty row from below stops the sending")
{
    const struct {
        std::function<void(COrder&)> spoil;
        CString message;
    } cases[] = {
        {[](COrder& order) { order.bs = NyT_BS::None; }, "請填入買賣別"},
        {[](COrder& order) { order.price = order.vol = 0; }, "請填入價格"},
        {[](COrder& order) { order.vol = 0; }, "請填入委託數量"},
        {[](COrder& order) { order.vol = 1500; }, "委託數量輸入錯誤"},
        {[](COrder& order) { order.price += 0.003; }, COrderUtil::OrderCheckErrorString(ORDER_OFF_GRID)},
    };
    for (const auto& c : cases) {
        COrder faulty = NewOrder("2317.TW");
        c.spoil(faulty);
        HandOver({faulty, NewOrder("2317.TW")});
        ExpectMessage(c.message);
        CHECK(!View().SendCheckedOrders());
    }
    CHECK(CountOrdersAtBroker() == 0);
    CHECK(View().GetRows().size() == 2 * std::size(cases));
}

TEST_CASE_FIXTURE(Multi, "a row is sent as it was typed, or neither it nor its list is")
{
    const int volume = GetOrderGridKinds()[0].FindItem(OrderField::Volume);
    HandOver({NewOrder("2317.TW", NyT_TT::WholeLots, 3)});
    for (const CString typed : {"1,01", "2.5", "1e3", "-5", "0", "600", ""}) {
        INFO(typed);
        TypeIntoRow(View(), OrderField::Volume, typed);
        ExpectMessage(typed.empty() ? "請填入委託數量" : typed);
        CHECK(!View().SendCheckedOrders());
        CHECK(View().GetRows().at(0)->GetItem(volume)->GetCaption() == typed);
        CHECK(View().GetRows().at(0)->GetPreviewText().Contains(typed));
    }
    CHECK(CountOrdersAtBroker() == 0);

    TypeIntoRow(View(), OrderField::Volume, "１０");
    prompts->answer = [&] {
        CHECK(View().GetRows().at(0)->GetOrder().vol == 10'000);
        return true;
    };
    CHECK(View().SendCheckedOrders());
    CHECK(CountOrdersAtBroker() == 1);
}

TEST_CASE_FIXTURE(Multi, "a row whose price can't be read is still there after a restart")
{
    HandOver({NewOrder("2317.TW", NyT_TT::WholeLots, 3)});
    TypeIntoRow(View(), OrderField::Price, "61-5");
    PressKey(VK_RETURN);
    Start();
    CHECK(TakeFileProblems().empty());
    REQUIRE(View().GetRows().size() == 1);
    CHECK(View().GetRows()[0]->GetOrder().vol == 3000);
    ExpectMessage("價格");
    CHECK(!View().SendCheckedOrders());
}

TEST_CASE_FIXTURE(Multi, "a row that had just moved when its quantity was to be typed does not go by the next press")
{
    HandOver({NewOrder("2317.TW"), NewOrder("2330.TW")});
    CViewTradeM& view = View();
    const CWnd& grid = *view.GetDlgItem(CViewTradeM::Grid);
    REQUIRE(PumpUntil([&] { return StandsSince(grid) < std::chrono::steady_clock::now() - CSeenPicture::timeToAim; }));
    REQUIRE(ShowsText(view, "送出"));
    const CBucketTabItem& tab = *GetBucketOrderMgr()->GetTabs("V", BucketType::Securities).at(0);
    GetBucketOrderMgr()->RemoveOrder({}, CString(tab.key), view.GetRows().at(0)->GetOrder().bucketKey);
    PumpMessages();
    const auto moved = std::chrono::steady_clock::now();
    const auto after = [&](std::chrono::milliseconds wait, const std::function<void()>& act) {
        REQUIRE(ShowsText(view, "送出"));
        const CSeenPicture picture(moved, moved + wait);
        act();
    };
    after(100ms, [&] { TypeIntoRow(view, OrderField::Volume, "53"); });
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    int questions = 0;
    prompts->answer = [&] { return ++questions > 1; };
    after(1500ms, [&] { ClickCell(view, OrderField::Send); });
    CHECK(questions == 1);
    CHECK(CountOrdersAtBroker() == 0);
    const auto later = std::chrono::steady_clock::now() + 3s;
    const CSeenPicture picture(later, later);
    ClickCell(view, OrderField::Send);
    CHECK(questions == 1);
    CHECK(CountOrdersAtBroker() == 1);
}

TEST_CASE_FIXTURE(Multi, "a row does not go by the next press when that on its price only closed a list")
{
    HandOver({NewOrder("2317.TW")});
    CViewTradeM& view = View();
    const CWnd& grid = *view.GetDlgItem(CViewTradeM::Grid);
    const CPoint price = CellOf(view, OrderField::Price).CenterPoint();
    WhenModal([&](CWnd&) { PressMouse(grid, price); });
    Click(grid, CellOf(view, OrderField::Volume).BottomRight() - CSize(8, 8));
    ReleaseMouse(grid, price);
    {
        const auto now = std::chrono::steady_clock::now();
        const CSeenPicture picture(now, now);
        TypeText("51.5");
    }
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    int questions = 0;
    prompts->answer = [&] { return ++questions > 1; };
    for (const int orders : {0, 1}) {
        REQUIRE(ShowsText(view, "送出"));
        const auto now = std::chrono::steady_clock::now();
        const CSeenPicture picture(now, now + 1s);
        ClickCell(view, OrderField::Send);
        CHECK(CountOrdersAtBroker() == orders);
        CHECK(questions == 1);
    }
}

TEST_CASE_FIXTURE(Multi,
                  "a row whose quantity lies under a pinned window is confirmed, also where that is switched off")
{
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    HandOver({NewOrder("2317.TW")});
    CViewTradeM& view = View();
    int questions = 0;
    prompts->answer = [&] { return ++questions == 0; };
    CRect quantity = CellOf(view, OrderField::Volume);
    view.GetDlgItem(CViewTradeM::Grid)->ClientToScreen(&quantity);
    CTestWindow pinned;
    pinned.SetWindowPos(&CWnd::wndTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
    for (const auto& [place, orders] : {std::pair{quantity, 0}, {quantity + CSize(0, quantity.Height()), 1}}) {
        pinned.MoveWindow(place);
        ClickCell(view, OrderField::Send);
        CHECK(CountOrdersAtBroker() == orders);
        CHECK(questions == 1);
    }
}

TEST_CASE_FIXTURE(Multi, "a row that is sent while its price is being typed goes with the condition that it shows")
{
    COrder future = NewOrder("FITXN*1.TF", NyT_TT::Futures);
    const CString lower = std::to_string(static_cast<int>(future.price) - 500);
    OrderEdits::SetToMarket(future, ViewEdition::First);
    HandOver({future});
    TypeIntoRow(View(GroupKind::Derivatives), OrderField::Price, lower, 1);
    Click(*View(GroupKind::Derivatives).GetDlgItem(CViewTradeM::SendTicked));
    CHECK(CString(CEmbeddedServices::Shared()->Do("orders")).Contains("\"cancelled\":1"));  // IOC: it doesn't rest
}

TEST_CASE_FIXTURE(Multi, "who has typed a row's quantity goes on to its price by Tab")
{
    HandOver({NewOrder("2317.TW"), NewOrder("2330.TW")});
    CViewTradeM& view = View();
    const double price = view.GetRows()[0]->GetOrder().price - 10;
    TypeIntoRow(view, OrderField::Volume, "5");
    PressKey(VK_TAB);
    TypeText(fmt::format("{}", price));
    PressKey(VK_TAB, WithShift);
    TypeText("6");
    PressKey(VK_RETURN);
    PumpMessages();
    const COrder& order = view.GetRows()[0]->GetOrder();
    CHECK(order.vol == 6000);
    CHECK(order.price == price);
}

TEST_CASE_FIXTURE(Multi, "who is typing into a row goes on with it when the server begins a new session")
{
    HandOver({NewOrder("2317.TW", NyT_TT::WholeLots, 3)});
    TypeIntoRow(View(), OrderField::Volume, "1");
    DoRelogin();
    CHECK(PumpUntil(IsSessionLive));
    TypeText("5");
    PressKey(VK_RETURN);
    CHECK(View().GetRows().at(0)->GetOrder().vol == 15000);
}

TEST_CASE_FIXTURE(Multi, "Esc drops what is typed in the floating folder, and neither closes it nor changes the row")
{
    client->Command(TradeCommand::OpenOrderFolder);
    CViewTradeM* folder = nullptr;
    for (const HWND window : CWnd::GetTopLevelWindows()) {
        const CWnd* grid = CWnd::FromHandle(window)->GetDescendantWindow(CViewTradeM::Grid);
        if (auto* view = grid ? dynamic_cast<CViewTradeM*>(grid->GetParent()) : nullptr)
            folder = view;
    }
    REQUIRE(folder);
    COrder order = NewOrder("2317.TW", NyT_TT::WholeLots, 3);
    REQUIRE(folder->AddOrderRows({&order}));
    TypeIntoRow(*folder, OrderField::Volume, "8");
    PressKey(VK_ESCAPE);
    CHECK(folder->IsWindowVisible());
    CHECK(folder->GetRows().at(0)->GetOrder().vol == 3000);
}

TEST_CASE_FIXTURE(Multi, "an order file comes back as it went; a bad one changes nothing")
{
    HandOver({NewOrder("2317.TW"), NewOrder("2330.TW", NyT_TT::OddAfterHours, 300)});
    const Path file = folder.GetPath() / "orders.xml";
    REQUIRE(View().ExportOrders(file));

    const auto fileOf = [](cstr attributes, int count = 1) {
        CString text = "<QrnOrdersFile><Orders>";
        while (count-- > 0)
            text += "<Order Deal='0' TT='0' Prod='2330.TW' " + attributes + "/>";
        return text + "</Orders></QrnOrdersFile>";
    };
    const CString own = "Account='SIM0-0000001' ";
    const struct {
        CString text, message;
    } cases[] = {
        {"<QrnOrdersFile><Orders>", "匯入格式不合"},
        {"<Other/>", "匯入格式不合"},
        {fileOf(own + "PT='77'"), "匯入格式不合"},
        {fileOf(own + "Vol='-1'"), "匯入格式不合"},
        {fileOf(own + "Vol='1x'"), "匯入格式不合"},
        {fileOf(own + "Price='1,010'"), "匯入格式不合"},
        {fileOf(own, 501), "委託數不可以超過500筆"},
        {fileOf("Account='SIM0-9'"), "未登入帳號"},
        {fileOf(own, 0), "沒有適用"},
    };
    for (const auto& c : cases) {
        REQUIRE(WriteFileAtomically(folder.GetPath() / "bad.xml", c.text));
        ExpectMessage(c.message);
        CHECK(!View().ImportOrders(folder.GetPath() / "bad.xml"));
        CHECK(View().GetRows().size() == 2);
    }

    HandOver({NewOrder("2330.TW")});
    REQUIRE(View().ImportOrders(file));
    REQUIRE(View().GetRows().size() == 2);
    CHECK(View().GetRows()[1]->GetOrder().vol == 300);
}

TEST_CASE_FIXTURE(Multi, "bucket tabs agree in their windows and last over a restart, with orders of absent accounts")
{
    CTestWindow host;
    {
        CBucketOrderMgr& store = *GetBucketOrderMgr();
        CVeltBucketWnd first(store, "X", CVeltBucketWnd::Form::Embedded),
            second(store, "X", CVeltBucketWnd::Form::Embedded);
        for (CVeltBucketWnd* window : {&first, &second}) {
            REQUIRE(window->Create(host, 1));
            window->ActivateMarket(GroupKind::Securities);
        }
        const auto tabs = store.GetTabs("X", BucketType::Securities);
        REQUIRE(tabs.size() == 3);
        store.RenameTab({}, tabs[0]->key, "a'<&");
        store.SetKeepOrder(tabs[0]->key, true);
        REQUIRE(store.ReorderTabs({}, "X", BucketType::Securities, {tabs[2]->key, tabs[0]->key, tabs[1]->key}));
        CHECK(second.GetTabCaption(1) == "a'<&");

        COrder order = NewOrder("2317.TW");
        dynamic_cast<CViewTradeM&>(*first.GetActiveView()).AddOrderRows({&order, &order});
        order.accountId = "SIM0-9";
        store.AddOrderCopy({}, tabs[0]->key, order);
        auto& other = dynamic_cast<CViewTradeM&>(*second.GetActiveView());
        REQUIRE(other.GetRows().size() == 2);

        auto& grid = *other.GetDlgItemAs<CVeltReportCtrl>(CViewTradeM::Grid);
        grid.SetFocus();
        grid.SetFocusedRow(grid.GetRow(0));
        PressKey(VK_DELETE);
        CHECK(dynamic_cast<CViewTradeM&>(*first.GetActiveView()).GetRows().size() == 1);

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
    const CString user = TradeHub()->GetTradeUser(), tsid = DealMgr()->GetActServiceTSID();
    TradeHub()->SetTradeUser(tsid, "somebody else");
    CHECK_FALSE(tabs[1]->KeepsOrdersNow());
    TradeHub()->SetTradeUser(tsid, user);

    CVeltBucketWnd window(*GetBucketOrderMgr(), "X", CVeltBucketWnd::Form::Embedded);
    REQUIRE(window.Create(host, 1));
    window.ActivateMarket(GroupKind::Securities);
    constexpr UINT deleteTab = 25157;
    WhenModal([](CWnd& question) { question.PostMessage(WM_COMMAND, IDOK); });
    window.SendMessage(WM_COMMAND, deleteTab);
    const auto left = GetBucketOrderMgr()->GetTabs("X", BucketType::Securities);
    REQUIRE(left.size() == 2);
    REQUIRE(left[0]->GetOrders().size() == 1);
    CHECK(left[0]->GetOrders().front().accountId == "SIM0-9");
}

TEST_CASE_FIXTURE(Multi, "rows of yesterday do not stand ready at yesterday's prices")
{
    HandOver({NewOrder("2330.TW")});
    const auto isTicked = [&] { return View().GetRows().at(0)->IsTicked(); };
    REQUIRE(isTicked());
    SUBCASE("when a new day begins")
    {
        CEmbeddedServices::Shared()->Do("time 20250304-091000");
    }
    SUBCASE("when the program is started on it")
    {
        client.reset();
        Start();
        REQUIRE(isTicked());
        client.reset();
        CEmbeddedServices::Shared()->Do("time 20250304-091000");
        Start();
    }
    REQUIRE(PumpUntil([&] { return !isTicked(); }));

    View().SendMessage(WM_COMMAND, CViewTradeM::TickAll);
    CEmbeddedServices::Shared()->Do("step 5");
    PumpMessages();
    CHECK(isTicked());
}

TEST_CASE_FIXTURE(Multi, "each user finds his order folder as he left it, however settings are kept")
{
    CBucketOrderMgr& store = *GetBucketOrderMgr();
    const auto add = [&](cstr name) {
        const CString key = store.AddTab({}, "X", BucketType::Securities, 0, name)->key;
        store.SetKeepOrder(key, true);
    };
    const auto names = [&] {
        CString all;
        for (const CBucketTabItem* tab : store.GetTabs("X", BucketType::Securities))
            all += tab->KeepsOrdersNow() ? tab->name + " " : "";
        return all;
    };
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
    const std::string text =
        "<BucketTabs><Tab Inst='X' Type='0' Key='K'><Order Deal='0' TT='0' Prod='2330.TW'/>"
        "<Order Deal='0' TT='5' Prod='2330.TW'/></Tab><Tab Inst='X' Type='0' Key='K'/></BucketTabs>";
    REQUIRE(WriteFileAtomically(folder.GetPath() / "OrderBucket.xml", text));
    CHECK(!GetBucketOrderMgr()->Load(folder.GetPath(), {}));
    CHECK(*ReadFile(TakeFileProblems().at(0).file) == text);
    REQUIRE(GetBucketOrderMgr()->GetTabs("X", 0).size() == 1);
    CHECK(GetBucketOrderMgr()->FindTab("K")->GetOrders().size() == 1);
}

TEST_CASE_FIXTURE(Multi, "a change of one term of a row takes the others along")
{
    using namespace OrderEdits;
    COrder shares = NewOrder("2330.TW", NyT_TT::OddAfterHours, 800);
    SetTradeType(shares, NyT_TT::WholeLots);
    CHECK(shares.vol == 0);  // not 800 lots
    SetShownVolume(shares, 999'999'999);
    CHECK(shares.vol == 0);
    SetShownVolume(shares, 7);
    SetTradeType(shares, NyT_TT::OddAfterHours);
    CHECK(shares.vol == 7);

    COrder future = NewOrder("FITXN*1.TF", NyT_TT::Futures);
    SetToMarket(future, ViewEdition::First);
    CHECK(future.cond == NyT_COND::ImmediateOrCancel);
    SetPriceType(future, NyT_PT::Limit, ViewEdition::First);
    CHECK(future.cond == NyT_COND::RestOfDay);
    CHECK(future.IsValid() == ORDER_VALID);

    COrder auction = NewOrder("0005.HK", NyT_TT::SubBrokerage);
    SetOrderType(auction, OverseasOrderType::Auction);
    HandOver({auction});
    View(GroupKind::SubBrokerage).SendCheckedOrders();
    CHECK(View(GroupKind::SubBrokerage).GetRows().empty());
}
