// Commands about trading: what they do to the broker's books and to the user's files.
#include "app/commands/TradeCommands.h"
#include "app/commands/ManagerCommands.h"
#include "app/settings/Config.h"
#include "frame/manager/FrameMgr.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/xml/XmlDoc.h"
#include "platform/dialogs/DialogIds.h"
#include "services/accounts/AccountMgr.h"
#include "services/accounts/TradeSvcAccount.h"
#include "tests/client/Steps.h"
#include "tests/client/Tour.h"
#include "tests/support/Testing.h"
#include "trade/bucket/VeltBucketWnd.h"
#include "trade/frame/TradeDesk.h"
#include "trade/orderentry/OrderEdits.h"
#include "trade/orderentry/ViewTradeM.h"
#include "trade/strategy/LegStore.h"
#include "trade/strategy/views/ViewStrategyDeal.h"
#include "trade/strategy/views/ViewStrategyTrack.h"

namespace {

constexpr int IDC_NAME = 1121;

Path UserFolder()
{
    // The files of the user demo. The tests read them with objects of their own, so they see what
    // was stored and not what the client holds in memory.
    return GetConfig().GetPersonFolder("demo");
}

}  // namespace

TEST_CASE("tabs and orders of the order folder are in its file as its commands leave them")
{
    // The values count up from the first, so ReorderTabs is 25159.
    enum : UINT { AddTab = 25156, DeleteTab, RenameTab, ReorderTabs };
    constexpr int IDC_DOWN = 1102, IDC_FILE = 1122;
    const CFreshDataFolder folder;
    const CTestClient client;
    client.Command(TradeCommand::OpenOrderFolder);
    CVeltBucketWnd* window = nullptr;
    // The order folder is looked for below each top-level window, as it need not be inside the
    // main frame.
    for (const HWND handle : CWnd::GetTopLevelWindows()) {
        for (CVeltBucketWnd* found : FindShown<CVeltBucketWnd>(*CWnd::FromHandle(handle)))
            window = found;
    }
    REQUIRE(window);
    // Handles waiting messages first, then loads the file afresh. Each tab becomes its name and
    // the number of nodes below it, so a new tab without orders reads "Mine 0, ".
    const auto stored = [] {
        PumpMessages();
        CXmlDoc file;
        REQUIRE(file.LoadFile(UserFolder() / "OrderBucket.xml"));
        CString tabs;
        for (const pugi::xml_node tab : file.GetRoot())
            tabs += Format("%s %d, ", tab.attribute("Name").value(),
                           static_cast<int>(std::distance(tab.begin(), tab.end())));
        return tabs;
    };
    const auto run = [&](UINT command, std::deque<Step> steps) {
        TakeSteps([&] { window->SendMessage(WM_COMMAND, command); }, std::move(steps));
    };
    run(AddTab, {{"暫存匣", IDOK, {{IDC_NAME, "Mine"}}}});
    CHECK(stored() == "籃子1 0, 籃子2 0, 籃子3 0, Mine 0, ");
    run(RenameTab, {{"暫存匣", IDOK, {{IDC_NAME, "Yours"}}}});
    // Both steps act on the same dialog: the first moves a tab down, the second accepts. The order
    // 1, 2, 3, Yours becomes 2, 1, 3, Yours.
    run(ReorderTabs, {{"Yours", IDC_DOWN}, {"Yours", IDOK}});
    CHECK(stored() == "籃子2 0, 籃子1 0, 籃子3 0, Yours 0, ");
    run(DeleteTab, {{"確定要刪除", IDOK}});
    CHECK(stored() == "籃子2 0, 籃子1 0, 籃子3 0, ");

    auto& list = dynamic_cast<CViewTradeM&>(*window->GetActiveView());
    const auto press = [&](int button, std::deque<Step> steps) {
        TakeSteps([&] { list.SendMessage(WM_COMMAND, button); }, std::move(steps));
    };
    COrder order{.dealType = NyT_DEAL::Securities,
                 .tradeType = NyT_TT::WholeLots,
                 .bs = NyT_BS::Buy,
                 .orderType = COrderUtil::GetTradeSetOT(NyT_DEAL::Securities),
                 .vol = 1000,
                 .prodId = "2330.TW"};
    // Set after the other fields, because GetFitPrice works the price out from the order itself.
    order.price = OrderEdits::GetFitPrice(order);
    // The same order is passed twice and gives two rows, which is the 2 that the checks below look
    // for.
    REQUIRE(list.AddOrderRows({&order, &order}));
    // The space and the comma keep the name 籃子2 from matching: in "籃子2 0, " the digit follows the
    // name directly and no comma comes after it.
    CHECK(stored().Contains(" 2,"));
    // Export and import use the same step, so what is read back is the file that was just written.
    const Step chooseFile{"", IDOK, {{IDC_FILE, (folder / "orders.xml").string()}}};
    press(CViewTradeM::Export, {chooseFile});
    // The rows are deleted between export and import. The 2 after the import can therefore only
    // come from the file.
    press(CViewTradeM::DeleteTicked, {{"刪除", IDYES}});
    CHECK_FALSE(stored().Contains(" 2,"));
    press(CViewTradeM::Import, {chooseFile});
    CHECK(stored().Contains(" 2,"));
}

TEST_CASE("what the strategy views add or delete by their buttons is so in the user's files")
{
    using Deal = CViewStrategyDeal;
    using Track = CViewStrategyTrack;
    constexpr int strategies = 502, bullish = 0, dealTab = 5, trackTab = 6;
    const CFreshDataFolder folder;
    const CTestClient client;
    // Without confirmation, sending opens no question, which is why ID_SEND below is run with an
    // empty list of steps.
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    const auto open = [&](int tab) -> CWnd& {
        return *client.Frame().GetTradeDesk()->OpenTradeView({strategies, tab});
    };
    // A new store is built at each call, so the count comes from the folder. The same holds for
    // the records below.
    const auto storedLegs = [] { return CLegStore(UserFolder()).GetLegs().size(); };
    const auto tracked = [] { return CStrategyMgr(UserFolder()).GetRecords().size(); };
    const auto run = [](CWnd& view, UINT command, std::deque<Step> steps) {
        TakeSteps([&] { view.SendMessage(WM_COMMAND, command); }, std::move(steps));
    };

    // A strategy is chosen from its tile before the deal tab is opened, so that ID_SEND has
    // something to send.
    Click(*open(bullish).GetDescendantWindow(CStrategyTiles::ID_FIRST_BUTTON));
    run(open(dealTab), Deal::ID_SEND, {});
    CHECK(CountOrdersAtBroker() == 1);
    CHECK(tracked() == 1);

    CWnd& deal = open(dealTab);
    run(deal, Deal::ID_ADD_FUTURES, {{"", IDOK}});
    run(deal, Deal::ID_ADD_OPTION, {{"", IDOK}});
    CHECK(storedLegs() == 2);
    run(deal, Deal::ID_TICK_ALL, {});
    run(deal, Deal::ID_DELETE_TICKED, {{"刪除", IDYES}});
    CHECK(storedLegs() == 0);

    CWnd& track = open(trackTab);
    // Answered with No first: the record must survive that, and go only after Yes.
    run(track, Track::ID_DELETE_TICKED, {{"刪除", IDNO}});
    CHECK(tracked() == 1);
    run(track, Track::ID_DELETE_TICKED, {{"刪除", IDYES}});
    CHECK(tracked() == 0);
}

TEST_CASE("an ID or account that is removed is no longer in the user's files")
{
    constexpr int IDC_ID = 1121, IDC_PASSWORD = 1122, IDC_DELETE = 1105, IDC_ADD = 1101;
    // Two names have the same number because they are buttons of different dialogs.
    constexpr int IDC_CLOSE = 1102, IDC_REMOVE = 1102;
    const CFreshDataFolder folder;
    const CTestClient client;
    const auto run = [](UINT command, std::deque<Step> steps) {
        // PostMessage returns at once; the command and its dialogs run later, from the message
        // loop.
        TakeSteps([&] { CFrameMgr::Get()->PostMessage(WM_COMMAND, command); }, std::move(steps));
    };
    const Step add{"新增身分證號", IDC_ADD, {{IDC_ID, "demo2"}, {IDC_PASSWORD, "demo1234"}}};

    // The main ID must be set before the file is loaded. It is not counted itself: with demo2
    // added the result is 1, and after the removal 0.
    const auto storedUsers = [] {
        CTradeSvcAccount file("KORVAN");
        file.SetMainUID("demo");
        REQUIRE(file.LoadUIDFile());
        return file.GetUsers().size();
    };
    run(ManagerCommand::IdSetup, {add, {"登入成功"}, {"demo2", IDC_CLOSE}});
    CHECK(storedUsers() == 1);
    run(ManagerCommand::IdSetup, {{"demo2", IDC_DELETE}, {"已登入", IDYES}, {"新增身分證號", IDC_CLOSE}});
    CHECK(storedUsers() == 0);

    const auto storedIds = [] {
        CAccountMgr file;
        REQUIRE(file.Load("demo"));
        return Join(file.GetUIDList(), " ");
    };
    // The list is painted and has no child window for its tick box, so the place to click is
    // worked out from the text: 20 pixels left of it, at half the height of the row.
    const auto tick = [](CWnd& dialog) {
        const CRect row = FindPaintedText(dialog, "demo2").value().rect;
        Click(dialog, {row.left - 20, row.CenterPoint().y});
    };
    // Added and saved without a dialog, so that the file surely holds both IDs before one is
    // removed.
    GetAccountMgr().AddUIDItem("demo2", "demo1234");
    GetAccountMgr().SaveFile();
    CHECK(storedIds() == "demo demo2");
    run(ManagerCommand::MultiAccount,
        {{"帳戶類型", IDC_ADD}, {"demo2", IDC_REMOVE, {}, tick}, {"已移除"}, {"密碼:", IDCANCEL}, {"自動登出"}});
    CHECK(storedIds() == "demo");
}

TEST_CASE("a trade service that is chosen from its menu brings its order bar into sight")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    const auto isBarShown = [&] { return ShowsText(client.Frame(), "預估金額"); };
    REQUIRE(isBarShown());
    // Hides the bar first; otherwise the last check would hold even if choosing a service did
    // nothing.
    client.Command(TradeCommand::ToggleOrderBar);
    REQUIRE_FALSE(isBarShown());
    // Set up before the command, because an open menu keeps control until it is closed. The two
    // keys move to an entry and choose it.
    WhenModal([](CWnd&) {
        PressKey(VK_DOWN);
        PressKey(VK_RETURN);
    });
    client.Command(TradeCommand::ChooseService);
    CHECK(isBarShown());
}
