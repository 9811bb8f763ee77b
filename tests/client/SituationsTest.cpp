// Rare situations: the client is too old, the broker can't be reached, or he has an announcement.
#include "app/ViewModes.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/ManagerCommands.h"
#include "app/commands/TradeCommands.h"
#include "app/settings/VersionInfo.h"
#include "frame/manager/FrameMgr.h"
#include "frame/modes/MiniWindow.h"
#include "modules/alerts/AlertMgrInterface.h"
#include "modules/quotes/Directory.h"
#include "modules/records/StockKey.h"
#include "platform/resources/Resources.h"
#include "services/Session.h"
#include "services/accounts/TradeSvcAccount.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/MenuItems.h"
#include "tests/client/Steps.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"
#include "trade/frame/OrderEntry.h"
#include "trade/frame/TradeDesk.h"
#include "trade/frame/panes/HtmlPaneWnd.h"
#include "trade/frame/views/VeltView.h"
#include "trade/frame/views/ViewTabContainer.h"
#include "trade/orderentry/ViewTrade.h"
#include "ui/trade/bars/TradeBar.h"
#include "web/WebAccess.h"
#include "web/download/DLProgressDlg.h"

namespace {

constexpr int IDC_LOGIN_ID = 1124;
constexpr int IDC_SKIP = 6679;
constexpr UINT_PTR SKIP_TIMER = 2;

// Changes the running services in the middle of a test. A reply that does not start with "ok" ends
// the test case, so later steps can rely on the change.
void Force(cstr command)
{
    REQUIRE(CEmbeddedServices::Shared()->Do(command).starts_with("ok"));
}

// Writes settings for the services that the next client of this folder starts
void SetUp(cstr lines)
{
    const Path folder = DataFolder() / "embedded";
    REQUIRE(MakeFolders(folder));
    REQUIRE(WriteFileAtomically(folder / "embedded.ini", lines));
}

// Returns the first visible top-level window with this text, or null. The null lets PumpUntil()
// use it as a condition, and lets a test check that a window has gone.
CWnd* FindWindowThatShows(cstr text)
{
    for (const HWND handle : CWnd::GetTopLevelWindows()) {
        if (CWnd* const window = CWnd::FromHandle(handle);
            window && window->IsWindowVisible() && ShowsText(*window, text))
            return window;
    }
    return nullptr;
}

// Compares the whole title and leaves hidden windows out. Several windows can bear the title of
// the program, so tests count them before and after a command to see whether one was added.
std::vector<CWnd*> FindWindows(cstr title)
{
    std::vector<CWnd*> found;
    for (const HWND handle : CWnd::GetTopLevelWindows()) {
        if (CWnd* const window = CWnd::FromHandle(handle);
            window->IsWindowVisible() && window->GetWindowText() == title)
            found.push_back(window);
    }
    return found;
}

// Searches depth first and returns null if there is no such window. A hidden child is skipped
// together with all that it contains, so a visible pane within a hidden parent does not count as
// shown.
template <class Window>
Window* FindShown(const CWnd& parent)
{
    for (const HWND handle : parent.GetChildren()) {
        CWnd& child = *CWnd::FromHandle(handle);
        if (!child.IsWindowVisible())
            continue;
        if (auto* const window = dynamic_cast<Window*>(&child))
            return window;
        if (auto* const window = FindShown<Window>(child))
            return window;
    }
    return nullptr;
}

}  // namespace

TEST_CASE("who logs in with a version that is too old is led to the update")
{
    const CFreshDataFolder data;
    const CTestClient client;
    Force("version PELMKORVAN 1.1");
    Logout();
    // The command is posted, so the lambda returns before the login dialog opens. The last answer
    // is no, which ends the test at the question and installs nothing.
    TakeSteps([] { CFrameMgr::Get()->PostMessage(WM_COMMAND, ManagerCommand::LogIn); },
              {{"輸入登入資料", IDOK, {{IDC_LOGIN_ID, "code17"}}}, {"立即安裝", IDOK}, {"是否立即安裝", IDNO}});
}

TEST_CASE("a broker who can't be found at the start is asked for again, and then the program goes on")
{
    const CFreshDataFolder data;
    // The broker is away from the first moment, because InitInstance() already looks for him. The
    // services are declared before the app and so are destroyed after it.
    const auto services = CEmbeddedServices::Start({data / "embedded", "Speed = 0\nDo = broker away"});
    CvelApp app;
    // The first retry fails again and brings the same box back. In the second box the broker
    // returns before the button is pressed, so this retry leads on to the login.
    TakeSteps([&] { CHECK(app.InitInstance()); },
              {{"無法取得交易主機位址", IDRETRY},
               {"無法取得交易主機位址", IDRETRY, {}, [](CWnd&) { Force("broker back"); }},
               {"輸入登入資料", IDOK}});
    CHECK(PumpUntil(IsSessionLive));
    app.ExitInstance();
}

TEST_CASE("a first login that waits for the settings of the system can go on without them")
{
    const CFreshDataFolder data;
    // Has to be written before the services start, because they take it from their folder.
    SetUp("Do = delay data 60000");
    const auto services = CEmbeddedServices::Start({data / "embedded", "Speed = 0"});
    CvelApp app;
    // The button for skipping is hidden at first and appears with a timer. Sending the timer
    // message by hand saves the wait; the check before it shows that the button was not there from
    // the start.
    const auto wait = [](CWnd& dialog) {
        CHECK_FALSE(dialog.GetDlgItem(IDC_SKIP)->IsWindowVisible());
        dialog.SendMessage(WM_TIMER, SKIP_TIMER);
        CHECK(dialog.GetDlgItem(IDC_SKIP)->IsWindowVisible());
    };
    TakeSteps([&] { CHECK(app.InitInstance()); }, {{"輸入登入資料", IDOK}, {"新聞分類", IDC_SKIP, {}, wait}});
    app.ExitInstance();
}

TEST_CASE("who asks for news of the system and there are none is shown the way to their page")
{
    constexpr int IDC_WEB_PAGE = 6965, IDC_MORE = 6539;
    const CFreshDataFolder data;
    const CTestClient client;
    Logout();
    // This user gets a further message after the login, which has to be answered before the board
    // can be opened.
    TakeSteps([] { CFrameMgr::Get()->PostMessage(WM_COMMAND, ManagerCommand::LogIn); },
              {{"輸入登入資料", IDOK, {{IDC_LOGIN_ID, "notices"}}}, {"投資人依延遲報價進行委託者"}});
    client.Command(FrameCommand::SystemMessages);
    const std::vector<CWnd*> boards = FindWindows("系統訊息");
    REQUIRE(boards.size() == 1);
    // Counted after the board is open, so that the difference at the end comes from the button
    // alone.
    const std::size_t pages = FindWindows(GetAppTitle()).size();
    TakeSteps([&] { boards[0]->SendMessage(WM_COMMAND, IDC_WEB_PAGE); }, {{"無新的系統通告", IDC_MORE}});
    CHECK(FindWindows(GetAppTitle()).size() == pages + 1);
}

TEST_CASE("a page of the broker that is about one account asks who has several")
{
    const CFreshDataFolder data;
    const CTestClient client;
    LogInAs("several");
    const std::vector<MenuItem> items = CollectMenuItems(client.Frame());
    // Looks the entry up by its text, because its command is not fixed here. Without the entry the
    // test ends before the iterator is read.
    const auto margins = std::ranges::find(items, CString("期權保證金"), &MenuItem::text);
    REQUIRE(margins != items.end());
    TakeSteps([&] { client.Command(margins->id); }, {{"請選擇帳號"}});
}

TEST_CASE("a menu that a broker has of his own opens his pages")
{
    constexpr UINT funds = 11102;  // a menu entry whose page the broker's settings name
    const CFreshDataFolder data;
    const CTestClient client;
    // The page opens as a window with the title of the program, so one more of these than before
    // means success.
    const std::size_t pages = FindWindows(GetAppTitle()).size();
    client.Command(funds);
    CHECK(FindWindows(GetAppTitle()).size() == pages + 1);
}

TEST_CASE("a further ID can be moved up, logged out and in again")
{
    constexpr int IDC_ID = 1121, IDC_PASSWORD = 1122, IDC_UP = 1103, IDC_LOG_IN = 1106, IDC_LOG_OUT = 1107;
    const CFreshDataFolder data;
    const CTestClient client;
    // Builds the step that adds an ID; both added IDs have the same password.
    const auto logIn = [&](cstr uid) {
        return Step{"新增身分證號", IDOK, {{IDC_ID, uid}, {IDC_PASSWORD, "demo1234"}}};
    };
    // Asks for the users anew at each call, because the steps below change their order.
    const auto users = [] { return CTradeSvcAccountVector::FindService("KORVAN")->GetUsers(); };
    // The texts serve as checks too: the list must show "several" as 已登入 before it is moved and
    // logged out, and as 未登入 before it logs in again.
    TakeSteps([] { CFrameMgr::Get()->PostMessage(WM_COMMAND, ManagerCommand::IdSetup); },
              {logIn("demo2"),
               {"登入成功"},
               logIn("several"),
               {"登入成功"},
               {"several (已登入)", IDC_UP},
               {"several (已登入)", IDC_LOG_OUT},
               {"登出後", IDYES},
               {"several (未登入)", IDC_LOG_IN},
               {"狀態:", IDOK, {{IDC_PASSWORD, "demo1234"}}},
               {"登入成功"},
               {"several (已登入)", IDCANCEL}});
    // The IDs were added as demo2, several. Moving the second one up gives several, demo2, and
    // logging out and in again must not put it back at the end.
    CHECK(users().at(1).uid == "several");
    CHECK(users().at(2).uid == "demo2");
}

TEST_CASE("the program can be ended from the mini window")
{
    const CFreshDataFolder data;
    const CTestClient client;
    GetViewModes()->SwitchDisplayMode(ViewMode::Mini);
    // The mini window must be on top after the switch; the cast also fails if there is no window
    // at all.
    CWnd* const mini = TopmostShownWindow();
    REQUIRE(dynamic_cast<CMiniWindow*>(mini));
    mini->SendMessage(WM_COMMAND, CMiniWindow::ID_EXIT);
    // The program ends some time after the command, and the alert manager being gone is the sign
    // of it.
    CHECK(PumpUntil([] { return !GetAlertMgr(); }));
}

TEST_CASE("a file of a web page comes while the user trades, and a stranger's installer is not offered to run")
{
    constexpr int nameBox = 1122;
    const CFreshDataFolder data;
    const CTestClient client;
    // Name and version match the file TOOL-1.2.run in the cases below.
    Force("component TOOL 1.2");
    const Path kept = data / "kept", sent = data / "sent";
    // Fetches a file from the content server into `sent`, offers it as a download and saves it as
    // `kept`. The file returned is not complete yet: the caller decides whether it finishes or is
    // cancelled.
    const auto offer = [&](cstr address, cstr site) {
        const CString url = GetContentServerUrl() + address;
        REQUIRE(WriteFileAtomically(sent, FetchFromWeb(MakeWebRequest(url), 1 << 20, {})->body));
        auto file = std::make_shared<CWebFile>(url, "", sent);
        const CWnd* const focus = CWnd::GetFocus();
        TakeSteps([&] { CDLProgressDlg::OfferFile(client.Frame(), file, site); },
                  {{"修改日期", IDOK, {{nameBox, kept.string()}}}});
        // The offer must give the focus back, or the keys of a user who is typing an order would
        // go elsewhere.
        CHECK(CWnd::GetFocus() == focus);
        return file;
    };
    // The same installer comes twice: without a site it may be run, but from a.example it is just
    // stored, like the page in the first case.
    const struct {
        const char *address, *site, *end;
        bool canInstall;
    } cases[] = {
        {"/quorbit_pelm_aspx/kelowebInstallV2.aspx", "", "檔案已儲存於", false},
        {"/download/TOOL-1.2.run", "", "是否立即安裝", true},
        {"/download/TOOL-1.2.run", "a.example", "檔案已儲存於", false},
    };
    for (const auto& c : cases) {
        // Completes the download, upon which the progress window shows its final text.
        offer(c.address, c.site)->SetPercent(CWebFile::COMPLETE);
        REQUIRE(PumpUntil([&] { return FindWindowThatShows(c.end); }));
        CWnd& progress = *FindWindowThatShows(c.end);
        CHECK(progress.GetDlgItem(IDOK)->IsWindowVisible() == c.canInstall);
        progress.SendMessage(WM_COMMAND, IDCANCEL);
        // remove() returns true if there was a file, so this checks that it was saved under the
        // chosen name, and clears the name for the next case.
        CHECK(std::filesystem::remove(kept));
    }

    // This download is never completed. Cancelling it must delete the fetched file as well as the
    // one under the chosen name.
    offer(cases[0].address, "");
    FindWindowThatShows("kept")->SendMessage(WM_COMMAND, IDCANCEL);
    CHECK_FALSE(FileExists(sent));
    CHECK_FALSE(FileExists(kept));
}

TEST_CASE("the commands of a symbol's menu fill the order form with their side")
{
    const CFreshDataFolder data;
    const CTestClient client;
    COrderEntry& entry = client.Frame().GetTradeDesk()->GetOrderEntry();
    // Stocks are ordered with the commands for lots and futures with the plain ones, with both
    // sides for either kind.
    const struct {
        const char* symbol;
        UINT command;
        char side;
    } cases[] = {
        {"2330.TW", OrderCommand::BuyLots, NyT_BS::Buy},
        {"2317.TW", OrderCommand::SellLots, NyT_BS::Sell},
        {"FITXN*1.TF", OrderCommand::Buy, NyT_BS::Buy},
        {"FITXN*1.TF", OrderCommand::Sell, NyT_BS::Sell},
    };
    for (const auto& c : cases) {
        INFO(c.symbol, " ", LoadString(c.command));
        CMenu menu;
        // The command carries no symbol. The menu built here tells the order form which one is
        // meant, so it has to come before the command.
        entry.AppendOrderItems(menu, CStaticKey(c.symbol));
        REQUIRE(menu.FindItem(c.command));
        client.Command(c.command);
        const COrder order =
            client.Frame().GetTradeDesk()->GetPaneManager().GetOrderBar()->GetActiveTradeDlgInterface()->GetOrder();
        CHECK(order.bs == c.side);
        // Both go through NyDGetTradeID(), so that two spellings of the same product compare as
        // equal.
        CHECK(NyDGetTradeID(order.prodId) == NyDGetTradeID(c.symbol));
    }
    // The commands fill in the form but must not send an order.
    CHECK(CountOrdersAtBroker() == 0);
}

TEST_CASE("what the broker announces stands beside the first window")
{
    const CFreshDataFolder data;
    // Must come before the client, whose services read it when they start.
    SetUp("Message = 10001 週五停止交易");
    const CTestClient client;
    CWnd* const announcement = FindWindowThatShows("週五停止交易");
    REQUIRE(announcement);
    KeepPicture(*announcement, "announcement");
    announcement->SendMessage(WM_COMMAND, IDCANCEL);
    CHECK_FALSE(FindWindowThatShows("週五停止交易"));
}

// Once the broker is connected, an order bar takes the place of his web page.
TEST_CASE("a broker who takes orders on a web page shows it until he is connected")
{
    const CFreshDataFolder data;
    const auto services = CEmbeddedServices::Start({data / "embedded", "Speed = 0\nWebOrderBar = 1"});
    CvelApp app;
    // Returns null as long as there is no frame, so it can be called at any time during the start.
    const auto findPage = [] {
        IManagedFrame* const frame = CFrameMgr::Get()->GetFrameAt(0);
        return frame ? FindShown<CHtmlPaneWnd>(frame->GetFrameWindow()) : nullptr;
    };
    const auto lookAtPage = [&](CWnd&) {
        REQUIRE(findPage());
        KeepPicture(CFrameMgr::Get()->GetFrameAt(0)->GetFrameWindow(), "web-order-bar");
    };
    // The login dialog is still open when lookAtPage() runs, which is the time before the broker
    // is connected. After the session is live the same search must find nothing.
    TakeSteps([&] { CHECK(app.InitInstance()); }, {{"輸入登入資料", IDOK, {}, lookAtPage}});
    CHECK(PumpUntil(IsSessionLive));
    CHECK_FALSE(findPage());
    app.ExitInstance();
}

TEST_CASE("the second edition has a form for single contracts, and the accounts behind tabs of their own")
{
    const CFreshDataFolder data;
    const CTestClient client("broker2");
    client.Command(TradeCommand::ShowTradeWorkspace);
    CVeltView& view = client.Frame().GetTradeDesk()->GetTradeWorkView();
    // The view may refuse a group or tab, and without the switch the cast below would look at
    // another form.
    REQUIRE(view.SwitchGroup(GroupKind::Derivatives, 5));
    CHECK(dynamic_cast<CViewTradeFutOpt*>(view.GetActiveView()));
    KeepPicture(client.Frame(), "single-contracts");
    view.SelectTab(6);
    for (const char* const title : {"未平倉", "權益"}) {
        KeepPicture(client.Frame(), CString("accounts-") + title);
        CHECK(view.GetActiveView());
    }
}

TEST_CASE("below the order views of the second edition stands the broker's notice for the form that they show")
{
    const CFreshDataFolder data;
    const CTestClient client("broker2");
    client.Command(TradeCommand::ShowTradeWorkspace);
    CVeltView& view = client.Frame().GetTradeDesk()->GetTradeWorkView();
    // Two tabs of the derivatives are listed with the same notice, so changing the form within a
    // group must not lose it.
    const struct {
        int group, tab;
        const char* notice;
    } cases[] = {
        {GroupKind::Securities, 0, "整股以張為單位"},          {GroupKind::Emerging, 0, "興櫃股票與推薦證券商議價成交"},
        {GroupKind::SubBrokerage, 3, "複委託以當地幣別計價"},  {GroupKind::Derivatives, 0, "期貨交易須先繳足保證金"},
        {GroupKind::Derivatives, 5, "期貨交易須先繳足保證金"},
    };
    for (const auto& c : cases) {
        INFO(c.notice);
        REQUIRE(view.SwitchGroup(c.group, c.tab));
        // Polls, because the notice can appear later than the view itself.
        CHECK(PumpUntil([&] { return ShowsText(*view.GetActiveView(), c.notice); }));
    }
    // Needs the last case above, which leaves the derivatives open at tab 5. Choosing options
    // there must change the notice, though group and tab stay the same.
    REQUIRE(ClickText(*view.GetActiveView(), "選擇權"));
    CHECK(PumpUntil([&] { return ShowsText(*view.GetActiveView(), "賣出選擇權須繳交保證金"); }));
}
