#include "app/commands/FrameCommands.h"
#include "app/commands/ManagerCommands.h"
#include "app/commands/PaneCommands.h"
#include "app/settings/Config.h"
#include "frame/manager/FrameMgr.h"
#include "modules/common/Messages.h"
#include "modules/login/TradeBoard.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "panekit/framework/sheet/ModePropertySheet.h"
#include "platform/dialogs/DialogIds.h"
#include "platform/dialogs/DialogKeys.h"
#include "services/Session.h"
#include "services/VelcMgr.h"
#include "services/accounts/AccountMgr.h"
#include "services/accounts/TradeSvcAccount.h"
#include "simulator/host/EmbeddedServices.h"
#include "simulator/login/Secrets.h"
#include "tests/client/Steps.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"
#include "trade/accounts/CertificateChecks.h"
#include "trade/frame/TradeCodeMaps.h"
#include "trade/frame/TradeDesk.h"
#include "trade/frame/TradeWindows.h"
#include "trade/messages/ActReportWnd.h"
#include "trade/messages/ReportOptions.h"
#include "trade/mit/TaskMgr.h"
#include "ui/trade/bars/TradeBar.h"

#include <set>

namespace {

constexpr int IDC_LOGIN_ID = 1124, IDC_LOGIN_PASSWORD = 1123, IDC_REMEMBER_PASSWORD = 1217, IDC_STATUS = 6535;
constexpr int IDC_ID = 1121, IDC_PASSWORD = 1122, IDC_FIRST_BUTTON = 1101, IDC_SECOND_BUTTON = 1102;
constexpr int IDC_LOG_OUT = 1107;
constexpr const char* STOCKS = "SIM0-0000001";
constexpr const char* SECOND_STOCKS = "SIM0-0000002";

Step LoginAs(cstr user, cstr password = "demo1234")
{
    return {"輸入登入資料", IDOK, {{IDC_LOGIN_ID, user}, {IDC_LOGIN_PASSWORD, password}}};
}

void Run(UINT command, std::deque<Step> steps)
{
    TakeSteps([&] { CFrameMgr::Get()->PostMessage(WM_COMMAND, command); }, std::move(steps));
}

void LogInAgain(std::deque<Step> steps)
{
    Logout();
    Run(ManagerCommand::LogIn, std::move(steps));
}

void Force(cstr command)
{
    REQUIRE(CEmbeddedServices::Shared()->Do(command).starts_with("ok"));
}

CString AccountIds()
{
    std::vector<CString> ids;
    std::ranges::transform(DealMgr()->GetAccounts(), std::back_inserter(ids), &AccInfo::accountId);
    return Join(ids, " ");
}

COrder Send(COrder order, int auth = 0)
{
    DealMgr()->SendOrder({&order}, auth, nullptr, nullptr, nullptr, TRUE);
    return order;
}

COrder Buy(cstr account, cstr symbol = "2317.TW", int priceType = NyT_PT::LimitUp)
{
    COrder order{.bs = NyT_BS::Buy, .vol = 1000, .prodId = symbol, .accountId = account};
    order.price = COrderUtil::GetExpectedPrice({.priceType = priceType, .prodId = symbol});
    return Send(order);
}

bool AnyStoredFileHolds(cstr text)
{
    return std::ranges::any_of(std::filesystem::recursive_directory_iterator(DataFolder()), [&](const auto& entry) {
        return entry.is_regular_file() && CString(*ReadFile(entry)).Contains(text);
    });
}

}  // namespace

TEST_CASE("each trade login brings accounts, reports and holdings, and each logout leaves nothing")
{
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
    TradeHub()->AddNotifyWnd(listener.m_hWnd);
    GetMgrMsg().AddListener(&listener);
    for (const char* symbol : {"2603", "2882"}) {
        Logout();
        CHECK(AccountIds() == "");
        CHECK(CTradeSvcAccountVector::FindActiveService()->GetUsers().empty());
        CHECK(VELSGetTSAccounts("KORVAN").empty());
        Run(ManagerCommand::LogIn, {{"輸入登入資料"}});
        REQUIRE(PumpUntil(IsSessionLive));
        CHECK(AccountIds() == "SIM0-0000001 SIM0-1000001 SIM0-2000001");

        listener.reports = 0;
        REQUIRE(Buy(STOCKS, CString(symbol) + ".TW").sendState == SendState::Accepted);
        Force("step 10");
        CHECK(PumpUntil([&] { return listener.reports >= 2; }));
        GetMgrNyT2().RequestAccountRefresh({}, AccountKind::Securities);
        CHECK(PumpUntil([&] { return VELSGetTSAccounts("KORVAN").at(0).holdings.Contains(symbol + CString(".TW")); }));
    }
    DoRelogin();
    REQUIRE(PumpUntil(IsSessionLive));
    CHECK(listener.heard == "out in out in out in ");
    GetMgrMsg().RemoveListener(&listener);
}

TEST_CASE("what a user has entered or switched off waits for him, and never stands ready for another")
{
    const CFreshDataFolder data;
    const CTestClient client;
    CTradeDesk& desk = *client.Frame().GetTradeDesk();
    for (const TradeWindowKind kind : {TradeWindowKind::OrderFolder, TradeWindowKind::MiniTrade})
        CTradeWindows::Open(kind, client.Frame());
    REQUIRE(desk.OpenTradeView(GroupKind::Securities, TradeViewKind::Query));
    REQUIRE(client.Frame().ExecuteCommandString("module://23?1", 0));
    REQUIRE(PumpUntil([&] { return desk.GetPaneManager().GetPageBar() != nullptr; }));
    desk.GetPaneManager().GetOrderBar();

    std::vector<CTradeBar*> bars;
    const std::function<void(HWND)> collect = [&](HWND handle) {
        CWnd* window = CWnd::FromHandle(handle);
        if (auto* bar = dynamic_cast<CTradeBar*>(window))
            bars.push_back(bar);
        std::ranges::for_each(window->GetChildren(), collect);
    };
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
    REQUIRE(bars.size() == 5);  // of frame, work-space, page, order folder and mini trade window
    for (CTradeBar* bar : bars)
        REQUIRE(bar->ShowOrder({.bs = NyT_BS::Sell, .price = 180, .vol = 1000, .prodId = "2317.TW"}));
    DealMgr()->GetTradeSetting()->SetSkipsConfirmation(true);
    DealMgr()->GetTradeSetting()->safety.maxUnits = 3;
    REQUIRE(DealMgr()->SaveTradeSetting());
    ReportOptions reports = ReportOptions::Get();
    reports.ofOrders = false;
    reports.usesCentre = true;
    reports.Store();

    const CString own = CString("2317.TW ") + STOCKS;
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
    const auto findNotice = [] {
        const std::vector<HWND> windows = CWnd::GetTopLevelWindows();
        const auto found = std::ranges::find_if(windows, [](HWND handle) {
            CWnd& window = *CWnd::FromHandle(handle);
            return window.IsWindowVisible() && ShowsText(window, "下次不再通知我");
        });
        return found != windows.end() ? CWnd::FromHandle(*found) : nullptr;
    };
    const auto isNoticeShown = [&] { return findNotice() != nullptr; };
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
    findNotice()->ShowWindow(SW_HIDE);
    logInUnasked();
    CHECK(!isNoticeShown());

    LogInAgain({LoginAs("notices"), {"投資人依延遲報價進行委託者"}});
    REQUIRE(PumpUntil(isNoticeShown));
    Logout();
    CHECK(PumpUntil([&] { return !isNoticeShown(); }));

    PumpMessages();  // the end of the session closes popups too
    CActReportWnd& reports = *CActReportWnd::Get();
    reports.ShowTradeFailWarning({}, true);  // an answer was lost with the session
    PumpMessages();
    CHECK(reports.GetPopups().GetShown().size() == 1);
    Run(ManagerCommand::LogIn, {LoginAs("demo2")});
    REQUIRE(PumpUntil(IsSessionLive));
    CHECK(reports.GetPopups().GetShown().empty());
}

TEST_CASE("a trade login that fails says why and can be tried again; a remembered password is not stored in clear")
{
    const CFreshDataFolder data;
    const CTestClient client;
    const auto force = [](const char* command) { return [command](CWnd&) { Force(command); }; };
    const auto remember = [](CWnd& login) {
        CHECK(AccountIds() == "");
        Force("delay login 0");
        Click(*login.GetDlgItem(IDC_REMEMBER_PASSWORD));
    };
    const auto checkTab = [](CWnd& login) {
        CHECK(GetNextTabStop(login, login.GetDlgItem(IDC_LOGIN_ID)) == login.GetDlgItem(IDC_LOGIN_PASSWORD));
    };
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
    CHECK(LoadSecretSetting("TradePID") == "DEMO");
    CHECK(LoadSecretSetting("TradePIDPWDEnc") == "demo1234");

    Run(ManagerCommand::ChangePassword,
        {{"原密碼", IDOK, {{6511, "demo1234"}, {6512, "Secret-4711"}, {6513, "Secret-4711"}}}, {"密碼變更成功"}});
    CHECK(Buy(STOCKS).sendState == SendState::Accepted);
    const auto checkAnotherUser = [](CWnd& login) {
        const auto remembers = [&] { return dynamic_cast<CDialog&>(login).IsDlgButtonChecked(IDC_REMEMBER_PASSWORD); };
        login.GetDlgItem(IDC_LOGIN_ID)->SetFocus();
        PressKey(VK_END);
        TypeText("2");
        CHECK_FALSE(remembers());
        PressKey(VK_BACK);
        CHECK(remembers());
    };
    LogInAgain({{"輸入登入資料", IDOK, {}, checkAnotherUser}});
    CHECK(PumpUntil(IsSessionLive));
    REQUIRE(CRegConfig::Flush());
    CHECK(!AnyStoredFileHolds("Secret-4711"));
}

TEST_CASE("a slow trade login can be given up")
{
    const CFreshDataFolder data;
    const CTestClient client;
    Logout();
    Force("delay login 60000");
    WhenModal([](CWnd& login) {
        login.PostMessage(WM_COMMAND, IDOK);  // arrives while the login waits
        login.SendMessage(WM_COMMAND, IDOK);
        CHECK(login.GetDlgItemText(IDC_STATUS).Contains("取消登入"));
        CHECK(!IsLoggedIn());
        CHECK(!CDealMgr::bDelayQuery);
        Force("delay login 0");
        login.PostMessage(WM_COMMAND, IDOK);
    });
    CFrameMgr::Get()->SendMessage(WM_COMMAND, ManagerCommand::LogIn);
    CHECK(PumpUntil(IsSessionLive));
}

TEST_CASE("a relogin that comes while the user waits for the broker lets him finish, and takes his new password")
{
    const CFreshDataFolder data;
    const CTestClient client;
    const std::function<bool()> waits[] = {
        [] { return GetMgrNyT2().HandleConnUID("KORVAN", "demo2", "demo1234", CMgrNyT2::Join::OnlyCheck); },
        [] { return GetMgrNyT2().ChangePwd(0, "demo", "fresh99"); },
    };
    for (const auto& wait : waits) {
        Force("delay login 200");
        PostCall([] { DoRelogin(); });
        CHECK(wait());
        PumpMessages();
        CHECK(PumpUntil(IsSessionLive));
        CHECK(AccountIds().starts_with(STOCKS));
    }
}

TEST_CASE("who must change the password trades only after that")
{
    const CFreshDataFolder data;
    const CTestClient client;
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
    Force("time 20250304-100000");
    logInUnasked();
    CHECK(isToldAgain);
}

TEST_CASE("a further ID logs in with its own password, and the trade side follows the active one")
{
    const CFreshDataFolder data;
    const CTestClient client;
    Run(ManagerCommand::IdSetup, {
                                     {"新增身分證號", IDOK, {{IDC_ID, "demo2"}, {IDC_PASSWORD, "wrong"}}},
                                     {"帳號ID或是密碼錯誤"},
                                     {"新增身分證號", IDOK, {{IDC_PASSWORD, "demo1234"}}},
                                     {"登入成功"},
                                     {"demo2 (已登入)", IDC_SECOND_BUTTON},
                                 });
    CHECK(AccountIds() == "SIM0-0000002 SIM0-1000002");
    CHECK(Buy(SECOND_STOCKS).sendState == SendState::Accepted);

    Run(ManagerCommand::IdSetup,
        {{"新增身分證號", IDC_LOG_OUT}, {"登出後", IDYES}, {"demo2 (未登入)", IDC_SECOND_BUTTON}});
    CHECK(AccountIds().starts_with(STOCKS));

    LogInAgain({LoginAs("demo")});
    Run(ManagerCommand::FirstLoginId + 1, {{"狀態:", IDOK, {{IDC_PASSWORD, "demo1234"}}}, {"登入成功"}});
    CHECK(AccountIds().starts_with(SECOND_STOCKS));
    const CTradeBar& bar = *client.Frame().GetTradeDesk()->GetPaneManager().GetOrderBar();
    // The main frame is told of the login before, once no question is open any more.
    CHECK(PumpUntil([&] { return bar.GetActiveTradeDlgInterface()->GetOrder().accountId == SECOND_STOCKS; }));
}

TEST_CASE("a fill is told also when another ID is in use by then, and not once its own has logged out")
{
    const CFreshDataFolder data;
    const CTestClient client;
    const auto findFillOf = [](cstr account, cstr symbol) {
        const std::vector<CXTPPopupControl*> shown = CActReportWnd::Get()->GetPopups().GetShown();
        const auto found = std::ranges::find_if(shown, [&](CXTPPopupControl* popup) {
            return ShowsText(*popup, "完全成交") && ShowsText(*popup, account) && ShowsText(*popup, symbol);
        });
        return found != shown.end() ? *found : nullptr;
    };
    const auto fill = [](const COrder& order) { Force(fmt::format("price {} {}", order.prodId, order.price)); };
    const COrder first = Buy(STOCKS, "2317.TW", NyT_PT::LimitDown);
    Run(ManagerCommand::IdSetup, {
                                     {"新增身分證號", IDOK, {{IDC_ID, "demo2"}, {IDC_PASSWORD, "demo1234"}}},
                                     {"登入成功"},
                                     {"demo2 (已登入)", IDC_SECOND_BUTTON},
                                 });
    REQUIRE(AccountIds().starts_with(SECOND_STOCKS));
    fill(first);
    REQUIRE(PumpUntil([&] { return findFillOf(STOCKS, "鴻海"); }));
    bool isShown = false;
    WhenModal([&](CWnd& dialog) {
        isShown = ShowsText(dialog, "鴻海") && ShowsText(dialog, "成交");
        PressKey(VK_ESCAPE);
    });
    ClickText(*findFillOf(STOCKS, "鴻海"), "[ 詳細 ]");
    CHECK(PumpUntil([&] { return isShown; }));

    const COrder ofLoggedOut = Buy(SECOND_STOCKS, "2603.TW", NyT_PT::LimitDown);
    Run(ManagerCommand::FirstLoginId, {});
    Run(ManagerCommand::IdSetup,
        {{"新增身分證號", IDC_LOG_OUT}, {"登出後", IDYES}, {"demo2 (未登入)", IDC_SECOND_BUTTON}});
    const COrder own = Buy(STOCKS, "2882.TW", NyT_PT::LimitDown);
    fill(ofLoggedOut);
    fill(own);
    CHECK(PumpUntil([&] { return findFillOf(STOCKS, "國泰金"); }));
    CHECK(!findFillOf(SECOND_STOCKS, "長榮"));
}

TEST_CASE("the ID in use stays in use when the server begins a session anew")
{
    const CFreshDataFolder data;
    const CTestClient client;
    Run(ManagerCommand::IdSetup, {
                                     {"新增身分證號", IDOK, {{IDC_ID, "demo2"}, {IDC_PASSWORD, "demo1234"}}},
                                     {"登入成功"},
                                     {"demo2 (已登入)", IDC_SECOND_BUTTON},
                                 });
    const CString accounts = AccountIds();
    REQUIRE(accounts.starts_with(SECOND_STOCKS));
    CTradeBar& bar = *client.Frame().GetTradeDesk()->GetPaneManager().GetOrderBar();
    REQUIRE(PumpUntil([&] { return bar.GetActiveTradeDlgInterface()->GetOrder().accountId == SECOND_STOCKS; }));
    bar.GetActiveTradeDlgInterface()->SetOrder({.bs = NyT_BS::Buy, .vol = 7000, .prodId = "2317.TW"});
    for (int session = 0; session < 2; ++session) {
        DoRelogin();
        REQUIRE(PumpUntil(IsSessionLive));
        PumpMessages();
        CHECK(AccountIds() == accounts);
        const COrder entered = bar.GetActiveTradeDlgInterface()->GetOrder();
        CHECK(std::pair(entered.accountId, entered.vol) == std::pair(CString(SECOND_STOCKS), 7000));
        CHECK(Buy(SECOND_STOCKS).sendState == SendState::Accepted);
    }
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
    const auto set = [](const Guard& wanted) {
        DealMgr()->GetTradeSetting()->safety.maxUnits = wanted.first;
        DealMgr()->GetTradeSetting()->SetSkipsConfirmation(wanted.second);
        REQUIRE(DealMgr()->SaveTradeSetting());
    };
    set({2, true});
    Run(ManagerCommand::IdSetup, {
                                     {"新增身分證號", IDOK, {{IDC_ID, "demo2"}, {IDC_PASSWORD, "demo1234"}}},
                                     {"登入成功"},
                                     {"demo2 (已登入)", IDC_SECOND_BUTTON},
                                 });
    CHECK(guard() == Guard(2, false));
    set({5, false});
    DoRelogin();
    REQUIRE(PumpUntil(IsSessionLive));
    CHECK(guard() == Guard(5, false));
    Run(ManagerCommand::FirstLoginId, {});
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
    const auto logOutAfterAll = [] {
        Run(ManagerCommand::IdSetup, {{"新增身分證號", IDC_LOG_OUT},
                                      {"登出後", IDYES},
                                      {"觸價條件單", IDNO},
                                      {"demo2 (已登入)", IDC_SECOND_BUTTON}});
        CHECK(AccountIds().Contains(SECOND_STOCKS));
        CHECK(GetMITHost()->GetTaskCount() == 1);
    };
    Run(ManagerCommand::IdSetup, {
                                     {"新增身分證號", IDOK, {{IDC_ID, "demo2"}, {IDC_PASSWORD, "demo1234"}}},
                                     {"登入成功"},
                                     {"demo2 (已登入)", IDC_SECOND_BUTTON},
                                 });
    setTouchOrder();
    logOutAfterAll();
    Run(ManagerCommand::LoginFuturesAccount, {
                                                 {"身份證號", IDOK, {{IDC_PASSWORD, "demo1234"}}},
                                                 {"觸價條件單", IDNO},
                                                 {"身份證號", IDCANCEL},
                                             });
    CHECK(GetMITHost()->GetTaskCount() == 1);

    Run(ManagerCommand::MultiAccount, {
                                          {"帳戶類型", IDC_FIRST_BUTTON},
                                          {"密碼:", IDC_FIRST_BUTTON, {{IDC_ID, "demo2"}, {IDC_PASSWORD, "demo1234"}}},
                                          {"已加入帳號 DEMO2"},
                                          {"DEMO2"},
                                          {"觸價條件單", IDNO},
                                      });
    CHECK(IsLoggedIn());
    CHECK(GetMITHost()->RemoveAllTasks() == 1);

    LogInAgain({LoginAs("demo")});
    REQUIRE(PumpUntil(IsSessionLive));
    REQUIRE(AccountIds().starts_with(STOCKS));  // both IDs together
    setTouchOrder();
    logOutAfterAll();
}

TEST_CASE("an automatic login does not wait for someone to read that touch orders ended with the session before")
{
    const CFreshDataFolder data;
    const CTestClient client;
    const CTradeBar& bar = *client.Frame().GetTradeDesk()->GetPaneManager().GetOrderBar();
    const auto hasAccount = [&] { return bar.GetActiveTradeDlgInterface()->GetOrder().accountId == STOCKS; };
    REQUIRE(PumpUntil(hasAccount));
    COrder order{.bs = NyT_BS::Buy, .userPrice = 9000, .vol = 1000, .prodId = "2330.TW", .accountId = STOCKS};
    order.serviceId = "KORVAN";
    GetMITHost()->AddTask(CMITTask(order, MITPriceCode::Market, 940));

    bool isTold = false;
    WhenModal([&](CWnd&) {
        isTold = true;
        CHECK(PumpUntil(hasAccount));
        PressKey(VK_RETURN);
    });
    DoRelogin();
    CHECK(PumpUntil([&] { return isTold; }));
    CHECK(GetMITHost()->GetTaskCount() == 0);
}

TEST_CASE("an automatic login goes on below a dialog that was opened before the broker answered")
{
    const CFreshDataFolder data;
    const CTestClient client;
    bool hasSecondId = false;
    SUBCASE("of one ID") {}
    SUBCASE("of two")
    {
        hasSecondId = GetMgrNyT2().HandleConnUID("KORVAN", "demo2", "demo1234", CMgrNyT2::Join::Aside);
        REQUIRE(hasSecondId);
    }
    Force("delay login 200");
    bool isIn = false;
    PostCall([&] {
        REQUIRE(GetLoginState() == ConnState::UnderWay);
        WhenModal([&](CWnd& dialog) {
            REQUIRE(PumpUntil([] { return IsQuoteDataFlowing(); }));
            DoRelogin();  // another one, while it is still open
            CHECK(GetLoginState() == ConnState::UnderWay);
            isIn = PumpUntil([] { return IsQuoteDataFlowing(); });
            dialog.PostMessage(WM_COMMAND, IDOK);
        });
        ShowMessageBox(&client.Frame(), "-");
    });
    DoRelogin();
    CHECK(isIn);
    CHECK(CTradeSvcAccountVector::FindService("KORVAN")->IsUserLoggedIn("demo2") == hasSecondId);
    CHECK(PumpUntil(IsSessionLive));
    CHECK(Buy(STOCKS).sendState == SendState::Accepted);
}

TEST_CASE("the IDs of the multi-account settings log in together, and one that the broker refuses is dropped")
{
    const CFreshDataFolder data;
    const CTestClient client;
    Run(ManagerCommand::MultiAccount, {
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

    const auto tickSecondStocks = [](CWnd& dialog) {
        const CRect title = FindPaintedText(dialog, "預設").value().rect;
        const CRect row = FindPaintedText(dialog, SECOND_STOCKS).value().rect;
        Click(dialog, {title.left + 4, row.CenterPoint().y});
    };
    Run(ManagerCommand::MultiAccount,
        {{SECOND_STOCKS, IDOK, {}, tickSecondStocks}, {"只能設定一個預設證券帳號"}, {"帳戶類型", IDCANCEL}});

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
    bar.GetActiveTradeDlgDealHelper()->ChooseAccount("SIM0-0000003");
    client.Command(TradeCommand::OpenBook);
    CWnd& holdings = *CTradeWindows::Find(TradeWindowKind::Book)->GetWindow();
    REQUIRE(ShowsText(holdings, "SIM0-0000003"));

    bool usesMouse = false;
    SUBCASE("by keys") {}
    SUBCASE("by mouse")
    {
        usesMouse = true;
    }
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
    Run(ManagerCommand::MultiAccount, {{"SIM0-0000004", IDOK, {}, turnDefaults}, {"程式將自動登出"}});
    LogInAgain({LoginAs("several")});
    CHECK(PumpUntil([&] { return bar.GetActiveTradeDlgInterface()->GetOrder().accountId == "SIM0-0000004"; }));
    CDealHelper ofNewWindow(AccountKind::Securities, [] {});
    ofNewWindow.EnableDeal({}, true);
    CHECK(ofNewWindow.GetAccount().value().accountId == "SIM0-0000004");
    client.Command(TradeCommand::OpenBook);
    CHECK(PumpUntil([&] { return ShowsText(holdings, "SIM0-0000004"); }));  // none was chosen there
}

TEST_CASE("the settlement reminder names what is to be paid, over a page that is open already")
{
    const CFreshDataFolder data;
    const CTestClient client;
    REQUIRE(Buy(STOCKS).sendState == SendState::Accepted);
    Force("step 10");
    DealMgr()->GetTradeSetting()->showsLoginAlert = true;
    REQUIRE(DealMgr()->SaveTradeSetting());
    bool showsPage = false;
    LogInAgain({LoginAs("demo"), {.text = "證券 交割日期：2025/03/05 應收付交割款：應付", .before = [&](CWnd&) {
                                      showsPage = !client.Frame().GetPageGate().HasStepsToTake();
                                  }}});
    CHECK(showsPage);
}

TEST_CASE("a sales user has his customers' reports in a work-space of their own, and nobody else has")
{
    using namespace FrameCommand;
    const CFreshDataFolder data;
    const CTestClient client;
    CMainFrame& frame = client.Frame();
    client.Command(FirstReport);
    CHECK(frame.GetCurWorkspace() == 0);
    LogInAgain({LoginAs("sales")});
    REQUIRE(PumpUntil(IsSessionLive));
    REQUIRE(Buy(STOCKS).sendState == SendState::Accepted);

    const int own = frame.GetColorSet()->GetStyle();
    client.Command(ReportsInWhite);
    CHECK(frame.GetColorSet()->GetStyle() == own);
    client.Enter("98");
    REQUIRE(PumpUntil([&] { return frame.GetCurWorkspace() == CReportWorkspace::WORKSPACE; }));
    CHECK(frame.GetColorSet()->GetStyle() == CColorSet::STYLE_WHITE);
    CHECK(PumpUntil([&] { return ShowsText(frame, "鴻海(2317)"); }));
    KeepPicture(frame, "sales-reports");
    REQUIRE(ShowsText(frame, "全部委託"));
    client.Command(PaneCommand::PreviousSymbol);                      // the key -
    CHECK(PumpUntil([&] { return !ShowsText(frame, "全部委託"); }));  // but the fills

    WhenModal([](CWnd& sheet) {
        WhenModal([](CWnd& question) { question.SendMessage(WM_COMMAND, IDYES); });
        sheet.SendMessage(WM_COMMAND, CModePropertySheet::ID_USE_DEFAULT);
        CHECK(ShowsText(sheet, "0000001"));  // his customers are no matter of defaults
        sheet.SendMessage(WM_COMMAND, IDCANCEL);
    });
    client.Command(PaneCommand::Settings);

    CHECK(frame.ExecuteCommandString("page://[PELM.RCFILE]\\自選股報價", 0));  // keeps out of the reports
    CHECK(frame.GetCurWorkspace() == 0);
    client.Command(ShowReports);
    Logout();
    PumpMessages();
    CHECK(frame.GetCurWorkspace() == 0);
    CHECK(frame.GetColorSet()->GetStyle() == own);
    CHECK(frame.GetWorkspaces().GetKind(CReportWorkspace::WORKSPACE) == WorkspaceKind::None);
}

TEST_CASE("sales users who share their settings follow each his own customers")
{
    const CFreshDataFolder data;
    const CString salt = "salt", entry = "colleague\t" + salt + "\t" + HashPassword("demo1234", salt) + "\tr\n";
    REQUIRE(WriteFileAtomically(data / "embedded/users", entry));
    REQUIRE(WriteFileAtomically(GetConfig().GetUserDataFolder() / "MatchReport/Accounts0.xml",
                                "<Info BID='SIM0' Accounts='SIM00000001'/>"));  // where they used to lie
    const CTestClient client;
    LogInAs("sales");
    client.Command(FrameCommand::ToggleReportBar);

    constexpr int ID_REPORT_BAR = 7001;
    CWnd& bar = *client.Frame().GetDescendantWindow(ID_REPORT_BAR);
    for (const char* user : {"sales", "colleague", "sales"}) {
        INFO(user);
        LogInAs(user);
        REQUIRE(Buy(STOCKS).sendState == SendState::Accepted);
        PumpMessages();
        CHECK(bar.IsWindowVisible());
        CHECK(ShowsText(bar, "鴻海(2317)") == (CString(user) == "sales"));
    }
}

TEST_CASE("who needs a certificate fetches one, and no order leaves without a valid one")
{
    const auto life = [](const char* days) { return [days](CWnd&) { Force(CString("cert days ") + days); }; };
    const CFreshDataFolder data;
    const CTestClient client;
    LogInAgain({LoginAs("cert"), {"無法找到指定憑證", IDCANCEL}});
    REQUIRE(PumpUntil(IsSessionLive));
    CHECK(Buy(STOCKS).sendState == SendState::NotSent);

    LogInAgain({LoginAs("cert"),
                {"無法找到指定憑證"},
                {"申請憑證", IDC_FIRST_BUTTON, {}, life("0")},
                {"憑證已安裝"},
                {"憑證已過期", IDCANCEL}});
    REQUIRE(PumpUntil(IsSessionLive));
    CHECK(Buy(STOCKS).sendState == SendState::NotSent);

    LogInAgain({LoginAs("cert"),
                {"憑證已過期"},
                {"更新憑證", IDC_FIRST_BUTTON, {}, life("3")},
                {"憑證已安裝"},
                {"憑證即將過期", IDCANCEL}});
    REQUIRE(PumpUntil(IsSessionLive));
    COrder waiting = Buy(STOCKS, "2317.TW", NyT_PT::LimitDown);
    REQUIRE(waiting.sendState == SendState::Accepted);

    COrder future{.dealType = NyT_DEAL::Futures, .tradeType = NyT_TT::Futures, .bs = NyT_BS::Buy};
    future.prodId = "FIMTX00.TF";
    future.accountId = "SIM0-1000001";
    future.vol = 1;
    future.price = COrderUtil::GetExpectedPrice({.priceType = NyT_PT::LimitDown, .prodId = future.prodId});
    CHECK(Send(future).sendState == SendState::Accepted);
    CHECK(GetMgrNyT2().SignCheck(0, DealMgr()->GetTSObject()->GetCertificate(AccountKind::Securities, "cert").value()));
}

TEST_CASE("a launching program names the ID for the login, and can end only that user's session")
{
    const CFreshDataFolder data;
    const CTestClient client;
    CFrameMgr::Get()->OnCommandLine("logoutIlvo,a%3DOTHER");
    CHECK(IsLoggedIn());
    CFrameMgr::Get()->OnCommandLine("logoutIlvo,a%3DDEMO");
    CHECK(!IsLoggedIn());
    CFrameMgr::Get()->OnCommandLine("launchIlvo,a%3DA123456789%26c%3Dtoken4711");
    Run(0, {{"A123456789", IDCANCEL}});
    CHECK(!AnyStoredFileHolds("token4711"));
}

TEST_CASE("another account of the same person can be logged in, and none of somebody else")
{
    const CFreshDataFolder data;
    const CTestClient client;
    const CString own = AccountIds();
    Run(ManagerCommand::ReLoginOtherAccount, {
                                                 {"分公司別", IDOK, {{IDC_ID, "1"}, {IDC_PASSWORD, "demo1234"}}},
                                                 {"帳號重複登入"},
                                                 {"分公司別", IDOK, {{IDC_ID, "2"}}},
                                                 {"請登入相同身分證下的帳號"},
                                                 {"分公司別", IDCANCEL},
                                             });
    CHECK(AccountIds() == own);

    Run(ManagerCommand::LoginFuturesAccount, {
                                                 {"身份證號", IDOK, {{IDC_PASSWORD, "wrong"}}},
                                                 {"帳號ID或是密碼錯誤"},
                                                 {"身份證號", IDOK, {{IDC_PASSWORD, "demo1234"}}},
                                             });
    CHECK(AccountIds() == own);
    CHECK(Buy(STOCKS).sendState == SendState::Accepted);

    GetUserProfile().TradeLogin.Method = CTradeLoginProfile::ByAccount;
    LogInAgain({LoginAs("sim00000002")});
    CHECK(PumpUntil([] { return AccountIds().starts_with(SECOND_STOCKS); }));
}

TEST_CASE("a further ID that must change its password is not taken")
{
    const CFreshDataFolder data;
    const CTestClient client;
    Run(ManagerCommand::IdSetup, {
                                     {"新增身分證號", IDOK, {{IDC_ID, "newpass"}, {IDC_PASSWORD, "demo1234"}}},
                                     {"請更改密碼後重新加入"},
                                     {"新增身分證號", IDC_SECOND_BUTTON},
                                 });
    CHECK(CTradeSvcAccountVector::FindActiveService()->GetUsers().size() == 1);
    CHECK(Buy(STOCKS).sendState == SendState::Accepted);
}

TEST_CASE("IDs from a file that nobody vouches for log in only after their passwords were typed")
{
    const CFreshDataFolder data;
    const CTestClient client;
    Logout();
    const auto plant = [] {
        std::filesystem::remove_all(GetConfig().GetUserRoot() / "Data");
        REQUIRE(WriteFileAtomically(GetConfig().GetUserRoot() / "Data" / "demo-AccountMgr.xml",
                                    "<Data><UIDs><UID ID='demo'/><UID ID='demo2' PWD='ZGVtbzEyMzQ='/></UIDs></Data>"));
        LogInAgain({LoginAs("demo"), {"進行安全性認證"}});
        CHECK(!AccountIds().Contains(SECOND_STOCKS));
    };
    const Step verify{"帳戶類型", IDC_SECOND_BUTTON}, guess{"請輸入下列帳號的密碼", IDOK, {{IDC_ID, "guess"}}};

    plant();
    Run(ManagerCommand::MultiAccount, {verify, guess, {"失敗1次"}, guess, {"失敗2次"}, guess, {"失敗3次"}});
    LogInAgain({LoginAs("demo")});
    CHECK(GetAccountMgr().GetUIDList() == std::vector<CString>{"demo"});

    plant();
    Run(ManagerCommand::MultiAccount, {verify, {guess.text, IDOK, {{IDC_ID, "demo1234"}}}, {"程式將自動登出"}});
    LogInAgain({LoginAs("demo")});
    CHECK(PumpUntil([] { return AccountIds().Contains(SECOND_STOCKS); }));

    // What cannot be saved any more is not said to take effect.
    Run(ManagerCommand::MultiAccount, {{"帳戶類型", IDOK, {}, [](CWnd&) { Logout(); }}, {"目前尚未登入"}});
}

TEST_CASE("the broker's word about a certificate is shown without what surrounds its body")
{
    const CFreshDataFolder data;
    const CTestClient client;
    GetMgrNyT2().GetTSObject(0)->AddCertificate(
        {.accountKind = AccountKind::Securities, .uid = "demo", .message = "head<BODY>請換發憑證</BODY>tail"});
    CCertificateChecks checks;
    checks.SetupCA(0, &client.Frame());
    const std::vector<HWND> windows = CWnd::GetTopLevelWindows();
    const auto found =
        std::ranges::find(windows, "憑證狀態", [](HWND one) { return CWnd::FromHandle(one)->GetWindowText(); });
    REQUIRE(found != windows.end());
    CWnd* const window = CWnd::FromHandle(*found);
    CHECK(PumpUntil([&] { return ShowsText(*window, "請換發憑證"); }));
    CHECK(!ShowsText(*window, "tail"));
}
