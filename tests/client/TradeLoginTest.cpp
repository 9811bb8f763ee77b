/*
 * Takes the client through logins, failures, logouts and relogins, and checks what stays and what
 * goes: accounts, entries, notices, orders, settings and stored passwords. Force tells the
 * simulated services how to behave, so it comes before the step that it is meant for. LogInAgain
 * and Choose are given the expected dialogs in their order, with entries, a button and sometimes
 * steps to take inside. The data folder is created before the client, and so outlives it. A
 * session goes on by messages after its dialog has closed, which is why IsSessionLive is awaited
 * before anything is checked.
 */
#include "app/commands/ManagerCommands.h"
#include "frame/manager/FrameMgr.h"
#include "modules/common/Messages.h"
#include "modules/login/LoginInfo.h"
#include "modules/login/TradeBoard.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrdersUnderWay.h"
#include "modules/trade/logic/StockMgr2.h"
#include "platform/dialogs/DialogKeys.h"
#include "services/Session.h"
#include "services/VelcMgr.h"
#include "services/accounts/TradeSvcAccount.h"
#include "tests/client/LoginSteps.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"
#include "trade/frame/TradeCodeMaps.h"
#include "trade/frame/TradeDesk.h"
#include "trade/frame/TradeWindows.h"
#include "trade/messages/ActReportWnd.h"
#include "trade/messages/ReportOptions.h"
#include "trade/mit/TaskMgr.h"

#include <set>

namespace {

constexpr int IDC_REMEMBER_PASSWORD = 1217, IDC_STATUS = 6535;

// Searches the files below the data folder for the text as it stands, so it finds a password only
// where that is stored in clear. Settings that are still in memory must be flushed first.
bool AnyStoredFileHolds(cstr text)
{
    return std::ranges::any_of(std::filesystem::recursive_directory_iterator(DataFolder()), [&](const auto& entry) {
        return entry.is_regular_file() && CString(*ReadFile(entry)).Contains(text);
    });
}

}  // namespace

TEST_CASE("each trade login brings accounts, reports and holdings, and each logout leaves nothing")
{
    // Hears the client in two ways: login messages come to it as a window and are noted as words
    // in their order, while trade data comes by the interface and is counted. It is declared
    // before the client and so outlives it.
    struct CListener : CWnd, ITradeDataUpdateEvent {
        LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override
        {
            if (message == WM_LOGIN_EVENT && wParam == VelsNotify::TradeStatus)
                heard += FromParam<const VELS_NOTIFY>(lParam)->isLoggedIn ? "in " : "out ";
            return CWnd::WindowProc(message, wParam, lParam);
        }
        void OnTradeDataUpdate(int, const CMsgSymbol&) override { ++reports; }
        CString heard;
        int reports = 0;
    } listener;

    const CFreshDataFolder data;
    const CTestClient client;
    listener.CreateMessageWindow();
    // Registered when the client is already logged in, so the first word heard is "out".
    TradeHub()->AddNotifyWnd(listener.m_hWnd);
    GetMgrMsg().AddListener(&listener);
    // The second round begins with the logout from the first, and so shows that an order and
    // holdings leave nothing behind either.
    for (const char* symbol : {"2603", "2882"}) {
        Logout();
        CHECK(AccountIds() == "");
        CHECK(CTradeSvcAccountVector::FindActiveService()->GetUsers().empty());
        CHECK(VELSGetTSAccounts("KORVAN").empty());
        Choose(ManagerCommand::LogIn, {{"輸入登入資料"}});
        REQUIRE(PumpUntil(IsSessionLive));
        CHECK(AccountIds() == "SIM0-0000001 SIM0-1000001 SIM0-2000001");

        // Set back so that the updates from the login do not count for the order.
        listener.reports = 0;
        REQUIRE(Buy(STOCKS, CString(symbol) + ".TW").sendState == SendState::Accepted);
        Force("step 10");
        CHECK(PumpUntil([&] { return listener.reports >= 2; }));
        // Holdings are not looked at until a refresh has been asked for. The answer comes later,
        // hence the wait.
        GetMgrNyT2().RequestAccountRefresh({}, AccountKind::Securities);
        CHECK(PumpUntil([&] { return VELSGetTSAccounts("KORVAN").at(0).holdings.Contains(symbol + CString(".TW")); }));
    }
    DoRelogin();
    REQUIRE(PumpUntil(IsSessionLive));
    // Two rounds and the relogin give three pairs. A relogin is thus heard as a logout and a
    // login, like one made by hand.
    CHECK(listener.heard == "out in out in out in ");
    GetMgrMsg().RemoveListener(&listener);
}

TEST_CASE("what a user has entered or switched off waits for him, and never stands ready for another")
{
    const CFreshDataFolder data;
    const CTestClient client;
    CTradeDesk& desk = *client.Frame().GetTradeDesk();
    // Opens the places that have an order bar of their own, so that the checks below reach them
    // too.
    for (const TradeWindowKind kind : {TradeWindowKind::OrderFolder, TradeWindowKind::MiniTrade})
        CTradeWindows::Open(kind, client.Frame());
    REQUIRE(desk.OpenTradeView(GroupKind::Securities, TradeViewKind::Query));
    REQUIRE(client.Frame().ExecuteCommandString("module://23?1", 0));
    REQUIRE(PumpUntil([&] { return desk.GetPaneManager().GetPageBar() != nullptr; }));
    desk.GetPaneManager().GetOrderBar();

    std::vector<CTradeBar*> bars;
    // Looks through a window and its children for order bars. It calls itself by its own name,
    // which needs std::function and the capture by reference.
    const std::function<void(HWND)> collect = [&](HWND handle) {
        CWnd* window = CWnd::FromHandle(handle);
        if (auto* bar = dynamic_cast<CTradeBar*>(window))
            bars.push_back(bar);
        std::ranges::for_each(window->GetChildren(), collect);
    };
    // Collects the bars anew and returns stock and account of their orders as a set. Equal orders
    // fall together, so a set of one entry means that the bars agree.
    const auto entered = [&] {
        bars.clear();
        std::ranges::for_each(CWnd::GetTopLevelWindows(), collect);
        std::set<CString> orders;
        for (const CTradeBar* bar : bars) {
            const COrder order = bar->GetActiveTradeDlgInterface()->GetOrder();
            orders.insert(order.prodId + " " + order.accountId);
        }
        return orders;
    };
    entered();
    // order bars are in the frame, the trade work-space, a page, the order folder and the mini trade window
    REQUIRE(bars.size() == 5);
    for (CTradeBar* bar : bars)
        REQUIRE(bar->ShowOrder({.bs = NyT_BS::Sell, .price = 180, .vol = 1000, .prodId = "2317.TW"}));
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    DealMgr()->GetTradeSetting()->safety.maxUnits = 3;
    // Stored while demo is logged in, so that these settings are his. Those of the reports are
    // stored below.
    REQUIRE(DealMgr()->SaveTradeSetting());
    ReportOptions reports = ReportOptions::Get();
    reports.ofOrders = false;
    reports.usesCentre = true;
    reports.Store();

    const CString own = CString("2317.TW ") + STOCKS;
    // The first login is demo again, and his entry is still there. demo2 then finds an empty
    // stock, his own account and no limit. When demo comes back, his settings return, but the
    // entry is gone.
    const struct {
        const char* user;
        std::set<CString> entered;
        int maxUnits;
    } logins[] = {
        {"demo", {own}, 3}, {"demo2", {CString(" ") + SECOND_STOCKS}, 0}, {"demo", {CString(" ") + STOCKS}, 3}};
    for (const auto& login : logins) {
        INFO(login.user);
        LogInAgain({LoginAs(login.user)});
        REQUIRE(PumpUntil(IsSessionLive));
        CHECK(entered() == login.entered);
        CHECK(bars.size() == 5);
        // A limit of 3 marks demo and 0 marks demo2, so the same number tells what to expect of
        // the other settings.
        CHECK(DealMgr()->GetTradeSetting()->SkipsConfirmation(NyT_DEAL::Securities) == (login.maxUnits == 3));
        CHECK(DealMgr()->GetTradeSetting()->safety.maxUnits == login.maxUnits);
        CHECK(ReportOptions::Get().ofOrders == (login.maxUnits == 0));
        CHECK(ReportOptions::Get().usesCentre == (login.maxUnits == 3));
    }
}

TEST_CASE("a notice for one user goes with his login")
{
    const CFreshDataFolder data;
    const CTestClient client;
    // Finds the notice by a text that it shows. A hidden window does not count, so a notice that
    // was put away is as good as none.
    const auto findNotice = [] {
        const std::vector<HWND> windows = CWnd::GetTopLevelWindows();
        const auto found = std::ranges::find_if(windows, [](HWND handle) {
            CWnd& window = *CWnd::FromHandle(handle);
            return window.IsWindowVisible() && ShowsText(window, "下次不再通知我");
        });
        return found != windows.end() ? CWnd::FromHandle(*found) : nullptr;
    };
    const auto isNoticeShown = [&] { return findNotice() != nullptr; };
    // Logs in without a dialog. Messages are pumped before the wait, so that it does not end on
    // the session that is just being replaced.
    const auto logInUnasked = [] {
        DoRelogin();
        PumpMessages();
        REQUIRE(PumpUntil(IsSessionLive));
        PumpMessages();
    };
    LogInAgain({LoginAs("notices"), {"投資人依延遲報價進行委託者"}});
    REQUIRE(PumpUntil(isNoticeShown));
    logInUnasked();
    CHECK(isNoticeShown());
    // Hides the notice as if the user had put it away. A login that he did not ask for must not
    // bring it back.
    findNotice()->ShowWindow(SW_HIDE);
    logInUnasked();
    CHECK(!isNoticeShown());

    // A login by the user himself shows the notice again, and a logout takes it away.
    LogInAgain({LoginAs("notices"), {"投資人依延遲報價進行委託者"}});
    REQUIRE(PumpUntil(isNoticeShown));
    Logout();
    CHECK(PumpUntil([&] { return !isNoticeShown(); }));

    PumpMessages();  // lets the popups of the ended session close
    CActReportWnd& reports = *CActReportWnd::Get();
    reports.ShowTradeFailWarning({}, true);  // shows the warning for an order whose answer was lost with the session
    PumpMessages();
    // The warning is shown after the logout and stays while nobody is logged in. It goes when
    // another user logs in, since the order was not his.
    CHECK(reports.GetPopups().GetShown().size() == 1);
    Choose(ManagerCommand::LogIn, {LoginAs("demo2")});
    REQUIRE(PumpUntil(IsSessionLive));
    CHECK(reports.GetPopups().GetShown().empty());
}

TEST_CASE("a trade login that fails says why and can be tried again; a remembered password is not stored in clear")
{
    const CFreshDataFolder data;
    const CTestClient client;
    // Makes a step for a dialog out of a command, so that the line fails and comes back at the
    // right point in the list below.
    const auto force = [](const char* command) { return [command](CWnd&) { Force(command); }; };
    // Runs in the last dialog, after three failures, none of which may have left an account
    // behind.
    const auto remember = [](CWnd& login) {
        CHECK(AccountIds() == "");
        Force("delay login 0");
        Click(*login.GetDlgItem(IDC_REMEMBER_PASSWORD));
    };
    const auto checkTab = [](CWnd& login) {
        CHECK(GetNextTabStop(login, login.GetDlgItem(IDC_LOGIN_ID)) == login.GetDlgItem(IDC_LOGIN_PASSWORD));
    };
    // An empty password, a wrong one and a broken line each end in a message, and then the login
    // dialog is back. From the third failure on only the password is entered, so the ID must have
    // stayed in its field.
    LogInAgain({
        {"輸入登入資料", IDOK, {{IDC_LOGIN_ID, "demo"}, {IDC_LOGIN_PASSWORD, ""}}, checkTab},
        {"請輸入密碼"},
        LoginAs("demo", "wrong"),
        {"帳號ID或是密碼錯誤"},
        {"輸入登入資料", IDOK, {{IDC_LOGIN_PASSWORD, "demo1234"}}, force("line off")},
        {"網路錯誤", IDOK, {}, force("line on")},
        {"輸入登入資料", IDOK, {{IDC_LOGIN_PASSWORD, "demo1234"}}, remember},
    });
    REQUIRE(PumpUntil(IsSessionLive));
    // The ID is stored in capitals although it was typed in small letters.
    CHECK(LoadSecretSetting("TradePID") == "DEMO");
    CHECK(LoadSecretSetting("TradePIDPWDEnc") == "demo1234");

    Choose(ManagerCommand::ChangePassword,
           {{"原密碼", IDOK, {{6511, "demo1234"}, {6512, "Secret-4711"}, {6513, "Secret-4711"}}}, {"密碼變更成功"}});
    // The session goes on after the change of the password.
    CHECK(Buy(STOCKS).sendState == SendState::Accepted);
    // One more digit makes the ID that of another user, for whom no password is remembered, so the
    // mark goes. Without the digit it comes back.
    const auto checkAnotherUser = [](CWnd& login) {
        const auto remembers = [&] { return dynamic_cast<CDialog&>(login).IsDlgButtonChecked(IDC_REMEMBER_PASSWORD); };
        login.GetDlgItem(IDC_LOGIN_ID)->SetFocus();
        PressKey(VK_END);
        TypeText("2");
        CHECK_FALSE(remembers());
        PressKey(VK_BACK);
        CHECK(remembers());
    };
    // No password is entered here. The login works only if the remembered one was replaced when
    // the user changed it.
    LogInAgain({{"輸入登入資料", IDOK, {}, checkAnotherUser}});
    CHECK(PumpUntil(IsSessionLive));
    // Writes out the settings, or the search in the files could miss what is not yet on disk.
    REQUIRE(CRegConfig::Flush());
    CHECK(!AnyStoredFileHolds("Secret-4711"));
}

TEST_CASE("a slow trade login can be given up")
{
    const CFreshDataFolder data;
    const CTestClient client;
    Logout();
    // Long enough that the login cannot end by itself, so only the second OK can end it.
    Force("delay login 60000");
    WhenModal([](CWnd& login) {
        login.PostMessage(WM_COMMAND, IDOK);  // presses OK a second time while the login waits, which cancels it
        // Begins the login and does not return until that is over. The OK posted above is handled
        // in the meantime.
        login.SendMessage(WM_COMMAND, IDOK);
        CHECK(login.GetDlgItemText(IDC_STATUS).Contains("取消登入"));
        CHECK(!IsLoggedIn());
        CHECK(!CDealMgr::bDelayQuery);
        Force("delay login 0");
        // The dialog is still open after the cancelled login and must be able to log in.
        login.PostMessage(WM_COMMAND, IDOK);
    });
    CFrameMgr::Get()->SendMessage(WM_COMMAND, ManagerCommand::LogIn);
    CHECK(PumpUntil(IsSessionLive));
}

TEST_CASE("a relogin that comes while the user waits for the broker lets him finish, and takes his new password")
{
    const CFreshDataFolder data;
    const CTestClient client;
    // Two calls that wait for the broker: one checks the password of another user without logging
    // him in, the other changes the password of the present one.
    const std::function<bool()> waits[] = {
        [] { return GetMgrNyT2().HandleConnUID("KORVAN", "demo2", "demo1234", CMgrNyT2::Join::OnlyCheck); },
        [] { return GetMgrNyT2().ChangePwd(0, "demo", "fresh99"); },
    };
    for (const auto& wait : waits) {
        Force("delay login 200");
        // Queued, so that the relogin starts from within the wait below.
        PostCall([] { DoRelogin(); });
        CHECK(wait());
        PumpMessages();
        CHECK(PumpUntil(IsSessionLive));
        // After the check of demo2 the accounts are still those of demo. After the change, the
        // relogin has to use the new password to get them.
        CHECK(AccountIds().starts_with(STOCKS));
    }
}

TEST_CASE("who must change the password trades only after that")
{
    const CFreshDataFolder data;
    const CTestClient client;
    // Whoever cancels the change is not logged in, although his password was right.
    LogInAgain({LoginAs("newpass"), {"首次登入更改密碼", IDCANCEL}});
    CHECK(!IsLoggedIn());
    LogInAgain({LoginAs("newpass"),
                {"首次登入更改密碼", IDOK, {{6511, "demo1234"}, {6512, "fresh99"}, {6513, "fresh99"}}},
                {"密碼變更成功"}});
    REQUIRE(PumpUntil(IsSessionLive));
    CHECK(Buy(STOCKS).sendState == SendState::Accepted);
}

TEST_CASE("a relogin does not ask once more what the login before has left open")
{
    const CFreshDataFolder data;
    const CTestClient client;
    // Runs while the dialog for the new password is open. It logs in again, lets the quotes flow,
    // and then expects the same dialog on top, because a second question would lie over it.
    const auto relogin = [](CWnd& dialog) {
        DoRelogin();
        PumpMessages();
        CHECK(PumpUntil([] { return IsQuoteDataFlowing() && !CDealMgr::bDelayQuery; }));
        PumpMessages();
        CHECK(CWnd::GetInnermostModal() == &dialog);
    };
    LogInAgain({LoginAs("newpass"),
                {"首次登入更改密碼", IDOK, {{6511, "demo1234"}, {6512, "fresh99"}, {6513, "fresh99"}}, relogin},
                {"密碼變更成功"}});
    CHECK(IsLoggedIn());
}

TEST_CASE("an automatic login does not tell once more what its user has read on that day")
{
    const CFreshDataFolder data;
    const CTestClient client;
    LogInAgain({LoginAs("cert"), {"無法找到指定憑證", IDCANCEL}});
    REQUIRE(PumpUntil(IsSessionLive));
    bool isToldAgain = false;
    // Stays registered until a modal window appears. The first relogin must leave it unused, and
    // the second, on another day, must set it off.
    WhenModal([&](CWnd& question) {
        isToldAgain = true;
        question.PostMessage(WM_COMMAND, IDCANCEL);
    });
    const auto logInUnasked = [] {
        DoRelogin();
        PumpMessages();
        CHECK(PumpUntil(IsSessionLive));
        PumpMessages();
    };
    logInUnasked();
    CHECK(!isToldAgain);
    // Moves the clock to another day, on which the message is due again.
    Force("time 20250304-100000");
    logInUnasked();
    CHECK(isToldAgain);
}

TEST_CASE("touch orders outlast each session that a server ends, but not their user's")
{
    const CFreshDataFolder data;
    const CTestClient client;
    const CTradeBar& bar = *client.Frame().GetTradeDesk()->GetPaneManager().GetOrderBar();
    // The account in the order bar shows that the accounts have arrived, which a live session
    // alone does not tell.
    const auto hasAccount = [&] { return bar.GetActiveTradeDlgInterface()->GetOrder().accountId == STOCKS; };
    REQUIRE(PumpUntil(hasAccount));
    COrder order{.bs = NyT_BS::Buy, .userPrice = 9000, .vol = 1000, .prodId = "2330.TW", .accountId = STOCKS};
    order.serviceId = "KORVAN";
    GetMITHost()->AddTask(CMITTask(order, MITPriceCode::Market, 940));
    const auto isBack = [&] { return IsSessionLive() && hasAccount(); };

    // Two answers that the server may give to a relogin. The task must be there after both, once
    // and not twice.
    for (const char* answer : {"login 0", "login 99 2"}) {
        INFO(CString(answer));
        Force(answer);
        DoRelogin();
        PumpMessages();
        CHECK(PumpUntil(isBack));
        CHECK(GetMITHost()->GetTaskCount() == 1);
    }
    // Ends the session from the server's side. The touch order is then paused and not deleted, and
    // the same user finds it when he logs in.
    Force("duplicate");
    REQUIRE(PumpUntil([] { return !IsLoggedIn(); }));
    CHECK(PumpUntil([] { return ShowsNotice("1 筆觸價條件單暫停洗價"); }));
    Choose(ManagerCommand::LogIn, {LoginAs("demo")});
    CHECK(PumpUntil(isBack));
    CHECK(GetMITHost()->GetTaskCount() == 1);

    Force("duplicate");
    REQUIRE(PumpUntil([] { return !IsLoggedIn(); }));
    // Another user logs in this time, so the order expires, and the notice says so.
    Choose(ManagerCommand::LogIn, {LoginAs("demo2")});
    CHECK(PumpUntil([] { return ShowsNotice("1 筆觸價條件單已失效"); }));
    CHECK(GetMITHost()->GetTaskCount() == 0);
}

TEST_CASE("an order without an answer is remembered over another user's login and a restart")
{
    const CFreshDataFolder data;
    // Declared outside the block, so that it can be looked for after the first client is gone.
    COrder order;
    const auto isRemembered = [&] {
        const auto now = std::chrono::steady_clock::now();
        return !OrdersUnderWay().FindUnanswered(order, OrderAction::New, COrdersUnderWay::Same::Side, now).empty();
    };
    {
        const CTestClient client;
        Force("order lose");
        order = Buy(STOCKS);
        REQUIRE(order.sendState == SendState::Unknown);
        LogInAs("demo2");
        // While demo2 is logged in the order is not found, so nothing of it is shown to him. It is
        // only set aside, as the next login of demo proves.
        CHECK(!isRemembered());
        LogInAs("demo");
        CHECK(isRemembered());
    }
    // The second client uses the same data folder, which makes this a restart.
    const CTestClient restarted;
    CHECK(isRemembered());
}

TEST_CASE("what the quote service leaves out at the login is taken from the broker's record")
{
    const CFreshDataFolder data;
    const CTestClient client;
    const CString exchanges = VELSGetLoginInfo(LoginItem::PushExchanges);
    Force("habit few-items");
    LogInAgain({LoginAs("demo")});
    CHECK(PumpUntil(IsSessionLive));
    // Two empty texts would be equal as well, so the first must be known to hold something.
    CHECK(!exchanges.empty());
    CHECK(VELSGetLoginInfo(LoginItem::PushExchanges) == exchanges);
}

TEST_CASE("an automatic login goes on below a dialog that was opened before the broker answered")
{
    const CFreshDataFolder data;
    const CTestClient client;
    bool hasSecondId = false;
    // The case runs once for each of the two subcases. The second has another ID logged in beside
    // the first.
    SUBCASE("of one ID") {}
    SUBCASE("of two")
    {
        hasSecondId = GetMgrNyT2().HandleConnUID("KORVAN", "demo2", "demo1234", CMgrNyT2::Join::Aside);
        REQUIRE(hasSecondId);
    }
    Force("delay login 200");
    bool isIn = false;
    // Runs while DoRelogin below waits for the broker, so the message box opens in the middle of a
    // login. The login has to end beneath it, and then a second one too.
    PostCall([&] {
        REQUIRE(GetLoginState() == ConnState::UnderWay);
        WhenModal([&](CWnd& dialog) {
            REQUIRE(PumpUntil([] { return IsQuoteDataFlowing(); }));
            DoRelogin();  // logs in again while the dialog is still open
            CHECK(GetLoginState() == ConnState::UnderWay);
            isIn = PumpUntil([] { return IsQuoteDataFlowing(); });
            dialog.PostMessage(WM_COMMAND, IDOK);
        });
        ShowMessageBox(&client.Frame(), "-");
    });
    DoRelogin();
    // Was set inside the message box, so the second login had ended before the box was closed.
    CHECK(isIn);
    // The second ID is logged in after the relogins exactly when it was before.
    CHECK(CTradeSvcAccountVector::FindService("KORVAN")->IsUserLoggedIn("demo2") == hasSecondId);
    CHECK(PumpUntil(IsSessionLive));
    CHECK(Buy(STOCKS).sendState == SendState::Accepted);
}

TEST_CASE("the settlement reminder names what is to be paid, over a page that is open already")
{
    const CFreshDataFolder data;
    const CTestClient client;
    // Without a purchase there would be nothing to pay, and so no reminder.
    REQUIRE(Buy(STOCKS).sendState == SendState::Accepted);
    Force("step 10");
    DealMgr()->GetTradeSetting()->showsLoginAlert = true;
    // Saved, so that the setting also holds after the login that follows.
    REQUIRE(DealMgr()->SaveTradeSetting());
    bool showsPage = false;
    // Runs when the reminder is up, and notes whether the page below still has steps to take.
    LogInAgain({LoginAs("demo"), {.text = "證券 交割日期：2025/03/05 應收付交割款：應付", .before = [&](CWnd&) {
                                      showsPage = !client.Frame().GetPageGate().HasStepsToTake();
                                  }}});
    CHECK(showsPage);
}

TEST_CASE("a launching program names the ID for the login, and can end only that user's session")
{
    const CFreshDataFolder data;
    const CTestClient client;
    // The part after the comma is percent-encoded: %3D is an equals sign and %26 an ampersand, so
    // this reads a=OTHER. As that is not the user who is logged in, the session stays.
    CFrameMgr::Get()->OnCommandLine("logoutIlvo,a%3DOTHER");
    CHECK(IsLoggedIn());
    CFrameMgr::Get()->OnCommandLine("logoutIlvo,a%3DDEMO");
    CHECK(!IsLoggedIn());
    CFrameMgr::Get()->OnCommandLine("launchIlvo,a%3DA123456789%26c%3Dtoken4711");
    // No command is given here, because the command line has already asked for the login. The
    // dialog is recognized by the ID that it was handed.
    Choose(0, {{"A123456789", IDCANCEL}});
    CHECK(!AnyStoredFileHolds("token4711"));
}
