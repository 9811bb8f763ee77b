/*
 * Drives the client through its login and ID dialogs and checks what follows the ID in use:
 * accounts, orders, reports of fills, order settings and touch orders. `Choose` gives a command
 * and the dialogs expected after it, in order, each step with a text to recognise the dialog by
 * and, where needed, a button and entries. Each test begins with a fresh data folder and a client,
 * declared in that order so that the client is destroyed first. Several effects arrive only with
 * later messages, so such checks wait in `PumpUntil`.
 */
#include "app/commands/ManagerCommands.h"
#include "app/settings/Config.h"
#include "modules/trade/logic/DealMgr.h"
#include "platform/dialogs/DialogIds.h"
#include "services/Session.h"
#include "services/VelcMgr.h"
#include "services/accounts/AccountMgr.h"
#include "services/accounts/TradeSvcAccount.h"
#include "tests/client/LoginSteps.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"
#include "trade/frame/TradeDesk.h"
#include "trade/frame/TradeWindows.h"
#include "trade/messages/ActReportWnd.h"
#include "trade/mit/TaskMgr.h"
#include "ui/trade/bars/TradeBar.h"

namespace {

// The same numbers serve several dialogs. IDC_ID is also the field for the branch and, when IDs
// are verified, the one for a password, and the two buttons mean something different in each
// dialog.
constexpr int IDC_ID = 1121, IDC_PASSWORD = 1122, IDC_FIRST_BUTTON = 1101, IDC_SECOND_BUTTON = 1102;
constexpr int IDC_LOG_OUT = 1107;

// Needs a client that is logged in already. Afterwards demo2 is logged in beside the first ID and
// is the one in use, so `AccountIds()` starts with SECOND_STOCKS.
void AddAndUseSecondId()
{
    Choose(ManagerCommand::IdSetup, {{"新增身分證號", IDOK, {{IDC_ID, "demo2"}, {IDC_PASSWORD, "demo1234"}}},
                                     {"登入成功"},
                                     {"demo2 (已登入)", IDC_SECOND_BUTTON}});
}

}  // namespace

TEST_CASE("a further ID logs in with its own password, and the trade side follows the active one")
{
    const CFreshDataFolder data;
    const CTestClient client;
    // After the wrong password the same dialog is back, and only the password is entered again, so
    // the ID typed before must still be there.
    Choose(ManagerCommand::IdSetup, {
                                        {"新增身分證號", IDOK, {{IDC_ID, "demo2"}, {IDC_PASSWORD, "wrong"}}},
                                        {"帳號ID或是密碼錯誤"},
                                        {"新增身分證號", IDOK, {{IDC_PASSWORD, "demo1234"}}},
                                        {"登入成功"},
                                        {"demo2 (已登入)", IDC_SECOND_BUTTON},
                                    });
    // The whole text is compared, which also shows that no account of the first ID is listed while
    // demo2 is in use.
    CHECK(AccountIds() == "SIM0-0000002 SIM0-1000002");
    CHECK(Buy(SECOND_STOCKS).sendState == SendState::Accepted);

    // Logging out the ID in use has to be confirmed, and the trade side then falls back to the
    // first ID.
    Choose(ManagerCommand::IdSetup,
           {{"新增身分證號", IDC_LOG_OUT}, {"登出後", IDYES}, {"demo2 (未登入)", IDC_SECOND_BUTTON}});
    CHECK(AccountIds().starts_with(STOCKS));

    LogInAgain({LoginAs("demo")});
    // Adding 1 to the command picks the second ID of the list. It is still known after the new
    // login but not logged in, so only its password is asked for.
    Choose(ManagerCommand::FirstLoginId + 1, {{"狀態:", IDOK, {{IDC_PASSWORD, "demo1234"}}}, {"登入成功"}});
    CHECK(AccountIds().starts_with(SECOND_STOCKS));
    const CTradeBar& bar = *client.Frame().GetTradeDesk()->GetPaneManager().GetOrderBar();
    // The order bar changes to the new account a moment after the last dialog has closed: see CPageGate.
    CHECK(PumpUntil([&] { return bar.GetActiveTradeDlgInterface()->GetOrder().accountId == SECOND_STOCKS; }));
}

TEST_CASE("a fill is told also when another ID is in use by then, and not once its own has logged out")
{
    const CFreshDataFolder data;
    const CTestClient client;
    // All three texts must stand in the same popup, otherwise the fill of one account could pass
    // for that of another. Gives null if there is no such popup.
    const auto findFillOf = [](cstr account, cstr symbol) {
        const std::vector<CXTPPopupControl*> shown = CActReportWnd::Get()->GetPopups().GetShown();
        const auto found = std::ranges::find_if(shown, [&](CXTPPopupControl* popup) {
            return ShowsText(*popup, "完全成交") && ShowsText(*popup, account) && ShowsText(*popup, symbol);
        });
        return found != shown.end() ? *found : nullptr;
    };
    // The orders here are bought at the lowest price of the day, so they wait. Moving the market
    // to an order's own price fills it at the moment the test chooses.
    const auto fill = [](const COrder& order) { Force(fmt::format("price {} {}", order.prodId, order.price)); };
    const COrder first = Buy(STOCKS, "2317.TW", NyT_PT::LimitDown);
    AddAndUseSecondId();
    REQUIRE(AccountIds().starts_with(SECOND_STOCKS));
    fill(first);
    REQUIRE(PumpUntil([&] { return findFillOf(STOCKS, "鴻海"); }));
    bool isShown = false;
    // Set up before the click, because the modal dialog keeps its own loop running until something
    // closes it, here the Esc key.
    WhenModal([&](CWnd& dialog) {
        isShown = ShowsText(dialog, "鴻海") && ShowsText(dialog, "成交");
        PressKey(VK_ESCAPE);
    });
    ClickText(*findFillOf(STOCKS, "鴻海"), "[ 詳細 ]");
    CHECK(PumpUntil([&] { return isShown; }));

    // This order is still open when its ID logs out below, so its fill comes at a time when nobody
    // should be told of it.
    const COrder ofLoggedOut = Buy(SECOND_STOCKS, "2603.TW", NyT_PT::LimitDown);
    Choose(ManagerCommand::FirstLoginId, {});
    Choose(ManagerCommand::IdSetup,
           {{"新增身分證號", IDC_LOG_OUT}, {"登出後", IDYES}, {"demo2 (未登入)", IDC_SECOND_BUTTON}});
    const COrder own = Buy(STOCKS, "2882.TW", NyT_PT::LimitDown);
    // The fill that must stay untold is forced first. Once the later one is shown, the absence of
    // the earlier is more than a matter of not having waited long enough.
    fill(ofLoggedOut);
    fill(own);
    CHECK(PumpUntil([&] { return findFillOf(STOCKS, "國泰金"); }));
    CHECK(!findFillOf(SECOND_STOCKS, "長榮"));
}

TEST_CASE("the ID in use stays in use when the server begins a session anew")
{
    const CFreshDataFolder data;
    const CTestClient client;
    AddAndUseSecondId();
    const CString accounts = AccountIds();
    REQUIRE(accounts.starts_with(SECOND_STOCKS));
    CTradeBar& bar = *client.Frame().GetTradeDesk()->GetPaneManager().GetOrderBar();
    REQUIRE(PumpUntil([&] { return bar.GetActiveTradeDlgInterface()->GetOrder().accountId == SECOND_STOCKS; }));
    // An entry that is typed but not sent. Its account and its 7000 shares must both outlast the
    // new sessions.
    bar.GetActiveTradeDlgInterface()->SetOrder({.bs = NyT_BS::Buy, .vol = 7000, .prodId = "2317.TW"});
    // The second round replaces a session that itself came from a relogin.
    for (int session = 0; session < 2; ++session) {
        DoRelogin();
        REQUIRE(PumpUntil(IsSessionLive));
        // Handles what is still queued after the session has become live, so that a late reset of
        // the form would be seen by the checks below.
        PumpMessages();
        CHECK(AccountIds() == accounts);
        const COrder entered = bar.GetActiveTradeDlgInterface()->GetOrder();
        CHECK(std::pair(entered.accountId, entered.vol) == std::pair(CString(SECOND_STOCKS), 7000));
        CHECK(Buy(SECOND_STOCKS).sendState == SendState::Accepted);
    }
    // A login by the user, unlike the server's new session above, goes back to the first ID.
    LogInAgain({LoginAs("demo")});
    CHECK(AccountIds().starts_with(STOCKS));
}

TEST_CASE("orders are guarded as the ID in use has set it, else as the one that it joined")
{
    const CFreshDataFolder data;
    const CTestClient client;
    using Guard = std::pair<int, bool>;
    const auto guard = [] {
        const CTradePriceSetting& settings = *DealMgr()->GetTradeSetting();
        return Guard(settings.safety.maxUnits, settings.SkipsConfirmation(NyT_DEAL::Securities));
    };
    // Changes the settings of whichever ID is in use. They must also be saved, since a relogin
    // follows before they are compared again.
    const auto set = [](const Guard& wanted) {
        DealMgr()->GetTradeSetting()->safety.maxUnits = wanted.first;
        DealMgr()->GetTradeSetting()->SetSkipsConfirmation(wanted.second);
        REQUIRE(DealMgr()->SaveTradeSetting());
    };
    set({2, true});
    AddAndUseSecondId();
    // The joining ID takes over the limit of 2 units but not the skipped confirmation: (2, true)
    // becomes (2, false), so its orders are confirmed until it is set otherwise.
    CHECK(guard() == Guard(2, false));
    set({5, false});
    DoRelogin();
    REQUIRE(PumpUntil(IsSessionLive));
    CHECK(guard() == Guard(5, false));
    Choose(ManagerCommand::FirstLoginId, {});
    // The first ID still has (2, true), so the (5, false) saved for demo2 went to demo2 alone.
    CHECK(guard() == Guard(2, true));
}

TEST_CASE("who would rather keep the touch orders of an ID does not log it out")
{
    const CFreshDataFolder data;
    const CTestClient client;
    const auto setTouchOrder = [] {
        GetMITHost()->AddTask(CMITTask(
            {.bs = NyT_BS::Buy, .userPrice = 9000, .vol = 1000, .prodId = "2330.TW", .accountId = SECOND_STOCKS},
            MITPriceCode::Market, 940));
    };
    // The logout is confirmed first and the question about touch orders comes after it. A No there
    // must undo the whole step: demo2 stays logged in and its one task stays in place.
    const auto logOutAfterAll = [] {
        Choose(ManagerCommand::IdSetup, {{"新增身分證號", IDC_LOG_OUT},
                                         {"登出後", IDYES},
                                         {"觸價條件單", IDNO},
                                         {"demo2 (已登入)", IDC_SECOND_BUTTON}});
        CHECK(AccountIds().Contains(SECOND_STOCKS));
        CHECK(GetMITHost()->GetTaskCount() == 1);
    };
    AddAndUseSecondId();
    setTouchOrder();
    logOutAfterAll();
    Choose(ManagerCommand::LoginFuturesAccount, {{"身份證號", IDOK, {{IDC_PASSWORD, "demo1234"}}}});
    CHECK(GetMITHost()->GetTaskCount() == 1);

    // Adding an ID here would end in a logout of the whole program, as a later test shows. The No
    // to the last question prevents that too.
    Choose(ManagerCommand::MultiAccount,
           {
               {"帳戶類型", IDC_FIRST_BUTTON},
               {"密碼:", IDC_FIRST_BUTTON, {{IDC_ID, "demo2"}, {IDC_PASSWORD, "demo1234"}}},
               {"已加入帳號 DEMO2"},
               {"DEMO2"},
               {"觸價條件單", IDNO},
           });
    CHECK(IsLoggedIn());
    // Returns how many tasks were removed. Without this the task set further down would be the
    // second, and the count of 1 in `logOutAfterAll` would fail.
    CHECK(GetMITHost()->RemoveAllTasks() == 1);

    LogInAgain({LoginAs("demo")});
    REQUIRE(PumpUntil(IsSessionLive));
    REQUIRE(AccountIds().starts_with(STOCKS));  // both IDs are logged in, and the accounts of "demo" come first
    setTouchOrder();
    logOutAfterAll();
}

TEST_CASE("the IDs of the multi-account settings log in together, and one that the broker refuses is dropped")
{
    const CFreshDataFolder data;
    const CTestClient client;
    // The new list of IDs takes effect with a login, so the program logs out by itself after the
    // last message.
    Choose(ManagerCommand::MultiAccount,
           {
               {"帳戶類型", IDC_FIRST_BUTTON},
               {"密碼:", IDC_FIRST_BUTTON, {{IDC_ID, "demo2"}, {IDC_PASSWORD, "demo1234"}}},
               {"已加入帳號 DEMO2"},
               {"DEMO2"},
               {"程式將自動登出"},
           });
    CHECK(!IsLoggedIn());
    LogInAgain({LoginAs("demo")});
    REQUIRE(PumpUntil(IsSessionLive));
    CHECK(AccountIds().Contains(STOCKS));
    CHECK(Buy(SECOND_STOCKS).sendState == SendState::Accepted);
    CHECK(DealMgr()->GetAccMgrIF()->GetDefAccount("S") == STOCKS);

    // The box to tick has no text of its own. Its column is taken from the heading and its row
    // from the account number, and `value()` throws if either is not painted.
    const auto tickSecondStocks = [](CWnd& dialog) {
        const CRect title = FindPaintedText(dialog, "預設").value().rect;
        const CRect row = FindPaintedText(dialog, SECOND_STOCKS).value().rect;
        Click(dialog, {title.left + 4, row.CenterPoint().y});
    };
    // A second default account for stocks is refused, and the settings stay open until they are
    // cancelled.
    Choose(ManagerCommand::MultiAccount,
           {{SECOND_STOCKS, IDOK, {}, tickSecondStocks}, {"只能設定一個預設證券帳號"}, {"帳戶類型", IDCANCEL}});

    // Stores a password for demo2 that the broker will not accept, so the next login drops this ID
    // and still succeeds for demo.
    GetAccountMgr().AddUIDItem("demo2", "changed elsewhere");
    GetAccountMgr().SaveFile();
    LogInAgain({LoginAs("demo"), {"此帳號將被剔除"}});
    CHECK(PumpUntil(IsSessionLive));
    CHECK(GetAccountMgr().GetUIDList() == std::vector<CString>{"demo"});
}

TEST_CASE("a new default account is that of the order forms from the next login on, whichever was chosen before")
{
    const CFreshDataFolder data;
    const CTestClient client;
    LogInAgain({LoginAs("several")});
    REQUIRE(PumpUntil(IsSessionLive));
    const CTradeBar& bar = *client.Frame().GetTradeDesk()->GetPaneManager().GetOrderBar();
    // A choice made by hand before the default changes. If it outlived the next login, the order
    // bar would go on showing account 3 instead of 4.
    bar.GetActiveTradeDlgDealHelper()->ChooseAccount("SIM0-0000003");
    client.Command(TradeCommand::OpenBook);
    CWnd& holdings = *CTradeWindows::Find(TradeWindowKind::Book)->GetWindow();
    REQUIRE(ShowsText(holdings, "SIM0-0000003"));

    // The test runs from its start once for each SUBCASE, with a new client, so the flag is false
    // again each time.
    bool usesMouse = false;
    SUBCASE("by keys") {}
    SUBCASE("by mouse")
    {
        usesMouse = true;
    }
    // Both ways switch account 3 before account 4, so that only one is ticked when OK is pressed;
    // two defaults for stocks would be refused.
    const auto turnDefaults = [&](CWnd& dialog) {
        if (!usesMouse) {
            for (const UINT key : {VK_TAB, VK_DOWN, VK_SPACE, VK_DOWN, VK_SPACE})
                PressKey(key);
            return;
        }
        const CRect title = FindPaintedText(dialog, "預設").value().rect;
        for (const char* account : {"SIM0-0000003", "SIM0-0000004"})
            Click(dialog, {title.left + 4, FindPaintedText(dialog, account).value().rect.CenterPoint().y});
    };
    Choose(ManagerCommand::MultiAccount, {{"SIM0-0000004", IDOK, {}, turnDefaults}, {"程式將自動登出"}});
    LogInAgain({LoginAs("several")});
    CHECK(PumpUntil([&] { return bar.GetActiveTradeDlgInterface()->GetOrder().accountId == "SIM0-0000004"; }));
    // A helper without any earlier choice shows the default itself, apart from what the order bar
    // may remember.
    CDealHelper ofNewWindow(AccountKind::Securities, [] {});
    ofNewWindow.EnableDeal({}, true);
    CHECK(ofNewWindow.GetAccount().value().accountId == "SIM0-0000004");
    client.Command(TradeCommand::OpenBook);
    // the trade book opens with the default account, since none was chosen there yet
    CHECK(PumpUntil([&] { return ShowsText(holdings, "SIM0-0000004"); }));
}

TEST_CASE("another account of the same person can be logged in, and none of somebody else")
{
    const CFreshDataFolder data;
    const CTestClient client;
    const CString own = AccountIds();
    // Branch 1 leads to the account that is logged in already, branch 2 to one of another person.
    // Both are refused with different messages, and neither may change the accounts in use.
    Choose(ManagerCommand::ReLoginOtherAccount, {
                                                    {"分公司別", IDOK, {{IDC_ID, "1"}, {IDC_PASSWORD, "demo1234"}}},
                                                    {"帳號重複登入"},
                                                    {"分公司別", IDOK, {{IDC_ID, "2"}}},
                                                    {"請登入相同身分證下的帳號"},
                                                    {"分公司別", IDCANCEL},
                                                });
    CHECK(AccountIds() == own);

    Choose(ManagerCommand::LoginFuturesAccount, {
                                                    {"身份證號", IDOK, {{IDC_PASSWORD, "wrong"}}},
                                                    {"帳號ID或是密碼錯誤"},
                                                    {"身份證號", IDOK, {{IDC_PASSWORD, "demo1234"}}},
                                                });
    CHECK(AccountIds() == own);
    CHECK(Buy(STOCKS).sendState == SendState::Accepted);

    // From here on the login name is an account number, written without its hyphen: sim00000002
    // stands for SIM0-0000002.
    GetUserProfile().TradeLogin.Method = CTradeLoginProfile::ByAccount;
    LogInAgain({LoginAs("sim00000002")});
    CHECK(PumpUntil([] { return AccountIds().starts_with(SECOND_STOCKS); }));
}

TEST_CASE("a further ID that must change its password is not taken")
{
    const CFreshDataFolder data;
    const CTestClient client;
    Choose(ManagerCommand::IdSetup, {
                                        {"新增身分證號", IDOK, {{IDC_ID, "newpass"}, {IDC_PASSWORD, "demo1234"}}},
                                        {"請更改密碼後重新加入"},
                                        {"新增身分證號", IDC_SECOND_BUTTON},
                                    });
    // A single user means that the refused ID has left no half-finished login behind.
    CHECK(CTradeSvcAccountVector::FindActiveService()->GetUsers().size() == 1);
    CHECK(Buy(STOCKS).sendState == SendState::Accepted);
}

TEST_CASE("IDs from a file that nobody vouches for log in only after their passwords were typed")
{
    const CFreshDataFolder data;
    const CTestClient client;
    Logout();
    // Replaces the whole Data folder, so nothing that the client had stored there beside the list
    // remains. The login then warns and leaves demo2 out, although the file holds a password for
    // it.
    const auto plant = [] {
        std::filesystem::remove_all(GetConfig().GetUserRoot() / "Data");
        REQUIRE(WriteFileAtomically(GetConfig().GetUserRoot() / "Data" / "demo-AccountMgr.xml",
                                    "<Data><UIDs><UID ID='demo'/><UID ID='demo2' PWD='ZGVtbzEyMzQ='/></UIDs></Data>"));
        LogInAgain({LoginAs("demo"), {"進行安全性認證"}});
        CHECK(!AccountIds().Contains(SECOND_STOCKS));
    };
    const Step verify{"帳戶類型", IDC_SECOND_BUTTON}, guess{"請輸入下列帳號的密碼", IDOK, {{IDC_ID, "guess"}}};

    plant();
    // After the third wrong password demo2 is gone from the list, which is why the file is planted
    // again before the right password is tried.
    Choose(ManagerCommand::MultiAccount, {verify, guess, {"失敗1次"}, guess, {"失敗2次"}, guess, {"失敗3次"}});
    LogInAgain({LoginAs("demo")});
    CHECK(GetAccountMgr().GetUIDList() == std::vector<CString>{"demo"});

    plant();
    Choose(ManagerCommand::MultiAccount, {verify, {guess.text, IDOK, {{IDC_ID, "demo1234"}}}, {"程式將自動登出"}});
    LogInAgain({LoginAs("demo")});
    CHECK(PumpUntil([] { return AccountIds().Contains(SECOND_STOCKS); }));

    // After the logout these settings can't be saved, and the client must not say that they take effect.
    Choose(ManagerCommand::MultiAccount, {{"帳戶類型", IDOK, {}, [](CWnd&) { Logout(); }}, {"目前尚未登入"}});
}
