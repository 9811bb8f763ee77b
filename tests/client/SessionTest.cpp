/*
 * Tests a client's session from the login dialog to the exit: refusals, automatic login, lost
 * lines, forced logouts, password changes and what is kept on disk. The usual path is a client on
 * a fresh data folder, a command to the embedded services that brings about a fault, and a wait
 * for the text or state that must follow. Handlers for modal windows are registered first, since
 * the call that opens such a window can block until it closes. Listeners and folders are declared
 * before the client and so outlive it.
 */
#include "services/Session.h"
#include "app/StockMgrUtil.h"
#include "app/UrlMacros.h"
#include "app/ViewModes.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/ManagerCommands.h"
#include "app/settings/Config.h"
#include "frame/manager/FrameMgr.h"
#include "modules/alerts/AlertData.h"
#include "modules/common/Messages.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/login/Login.h"
#include "modules/login/LoginInfo.h"
#include "modules/quotes/Directory.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/PageView.h"
#include "platform/controls/Button.h"
#include "platform/dialogs/DialogIds.h"
#include "platform/windows/MessageLoop.h"
#include "services/ServerGroups.h"
#include "services/VelcMgr.h"
#include "simulator/host/EmbeddedServices.h"
#include "start/CommandLine.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"

namespace {

constexpr int IDC_USER = 6510;
// Also the first of three fields in the dialog that changes the password, where they are numbered
// 6511 to 6513.
constexpr int IDC_PASSWORD = 6511;
constexpr int IDC_AUTO_LOGIN = 6515;
constexpr int IDC_STATUS = 6516;

void Force(cstr command)
{
    // A command that is not answered with ok ends the test here, and not later at a wait that
    // would be hard to explain.
    REQUIRE(CEmbeddedServices::Shared()->Do(command).starts_with("ok"));
}

CWnd* FindWindowShowing(cstr text)
{
    // Notices are windows of their own and not children of the frame, so the search goes over the
    // top-level windows.
    for (const HWND handle : CWnd::GetTopLevelWindows()) {
        if (CWnd* window = CWnd::FromHandle(handle); window && window->IsWindowVisible() && ShowsText(*window, text))
            return window;
    }
    return nullptr;
}

bool LoginSays(CWnd& login, cstr text)
{
    return PumpUntil([&] { return login.GetDlgItemText(IDC_STATUS).Contains(text); });
}

void InLoginDialog(std::function<void(CWnd&)> act)
{
    // Has to come first: the command opens the dialog, and act runs inside its modal loop before
    // SendMessage returns.
    WhenModal(std::move(act));
    CFrameMgr::Get()->SendMessage(WM_COMMAND, ManagerCommand::LogIn);
}

bool AnyStoredFileHolds(cstr text)
{
    // Looks into the files themselves and not at the settings interface, so the caller must flush
    // unwritten settings first.
    return std::ranges::any_of(std::filesystem::recursive_directory_iterator(DataFolder()), [&](const auto& entry) {
        return entry.is_regular_file() && CString(*ReadFile(entry)).Contains(text);
    });
}

}  // namespace

TEST_CASE("a refused login is answered in words and can be tried again")
{
    const CFreshDataFolder data;
    const CTestClient client("quote");
    Logout();
    InLoginDialog([](CWnd& login) {
        // The dialog comes up with the password filled in; it is kept here because the wrong one
        // takes its place.
        const CString password = login.GetDlgItemText(IDC_PASSWORD);
        TypeText("wrong");
        PressKey(VK_RETURN);
        CHECK(LoginSays(login, "帳號ID或是密碼錯誤"));
        KeepPicture(login, "login");

        TypeText(password);
        // Now the password is right and the server refuses for another reason, so the dialog must
        // show the server's own words.
        Force("maintenance 1 今晚維護");
        PressKey(VK_RETURN);
        CHECK(LoginSays(login, "今晚維護"));
        CHECK(!IsLoggedIn());

        Force("maintenance 0");
        PressKey(VK_RETURN);
    });
    CHECK(PumpUntil(IsQuoteDataFlowing));
}

TEST_CASE("the login dialog says that a name is locked")
{
    const CFreshDataFolder data;
    const CTestClient client("quote");
    Logout();
    InLoginDialog([](CWnd& login) {
        for (int tries = 0; tries < 6; ++tries) {
            TypeText("wrong");
            PressKey(VK_RETURN);
            REQUIRE(PumpUntil([] { return GetLoginState() == ConnState::Out; }));
        }
        CHECK(LoginSays(login, "帳號鎖定一分鐘"));
        KeepPicture(login, "login-locked");
        login.SendMessage(WM_COMMAND, IDCANCEL);
    });
    CHECK(!IsLoggedIn());
}

TEST_CASE("who logs in the morning after finds no prices of the day before in the trend chart")
{
    const CFreshDataFolder data;
    const CTestClient client("quote");
    client.Frame().ExecuteCommandString(ExpandUrlMacros("page://[PELM.RCFILE]\\個股分析?2330.TW"), 0);
    // The arrow serves as the sign that the chart has a day to show. The first wait proves that it
    // does appear, which gives its absence at the end a meaning.
    const auto showsDay = [] { return ShowsText(*TopmostShownWindow(), "←"); };
    CHECK(PumpUntil(showsDay));
    Logout();
    // The clock moves on while nobody is logged in, so the new day must be noticed at the login.
    Force("time 20250304-084600");
    InLoginDialog([](CWnd&) { PressKey(VK_RETURN); });
    REQUIRE(PumpUntil(IsQuoteDataFlowing));
    CHECK(PumpUntil([&] { return !showsDay(); }));
}

TEST_CASE("the first login that grants other symbols than those loaded asks for a new start")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    // Without the stored value this counts as a first login; the set named by the server then
    // differs from the one already loaded.
    GetUserReg().DeleteValue("Settings", "DataSet");
    REQUIRE(VELSSetUserExtra("<DataSet>Other</DataSet>"));
    CHECK(GetMgrVels().TakeLoginResult() == CMgrVels::Outcome::RestartNeeded);
}

TEST_CASE("a slow login can be given up")
{
    const CFreshDataFolder data;
    const CTestClient client("quote");
    Logout();
    // Long enough for the login to be still under way when the button is clicked. The delay must
    // go before the second attempt, or that would hang as well.
    Force("delay login 60000");
    InLoginDialog([](CWnd& login) {
        PressKey(VK_RETURN);
        CHECK(GetLoginState() == ConnState::UnderWay);
        CHECK(ClickText(login, "放棄"));
        CHECK(!IsLoggedIn());
        CHECK(!VELSIsLogin());

        Force("delay login 0");
        CHECK(ClickText(login, "登入"));
    });
    CHECK(PumpUntil(IsQuoteDataFlowing));
}

TEST_CASE("where nobody can trade, a sales user is offered only the reports whose windows are there")
{
    const CFreshDataFolder data;
    const CTestClient client("quote");
    Logout();
    InLoginDialog([](CWnd& login) {
        login.SetDlgItemText(IDC_USER, "sales");
        login.SetDlgItemText(IDC_PASSWORD, "demo1234");
        login.PostMessage(WM_COMMAND, IDOK);
    });
    REQUIRE(PumpUntil([] { return IsQuoteDataFlowing() && IsOrderRouterAvailable(); }));
    PumpMessages();
    client.Command(FrameCommand::ShowReports);
    CHECK(PumpUntil([&] { return client.Frame().GetWindowText().Contains("警示回報"); }));
    // This report must show first: it proves that the list has been drawn, so the absence of the
    // next one means something.
    CHECK(ShowsText(client.Frame(), "證券回報(981)"));
    CHECK(!ShowsText(client.Frame(), "證券庫存(983)"));
}

TEST_CASE("a session that the server ends says why, and a click leads back to the login")
{
    // Each case pairs the command that ends the session with the words that the notice must then
    // show.
    const std::pair<const char*, const char*> cases[] = {
        {"duplicate", "帳號重複登入"},
        {"message <RTMsg2 Type='1'><AppID>PELMKORVAN</AppID><ID Type='1'>pelmkorvan</ID>"
         "<FrameTime>20990101-000000</FrameTime><Text>強制登出</Text></RTMsg2>",
         "強制登出"},
    };
    const CFreshDataFolder data;
    const CTestClient client("quote");
    Force("wait 0");
    // A round ends with data flowing again, because the next one needs a live session to end.
    for (const auto& [command, reason] : cases) {
        INFO(CString(command));
        Force(command);
        REQUIRE(PumpUntil([] { return !IsLoggedIn(); }));
        CHECK(!IsQuoteDataFlowing());
        CWnd* notice = FindWindowShowing(reason);
        REQUIRE(notice);
        KeepPicture(*notice, "login-prompt");

        // A notice that is clicked while a question is open comes back after the question.
        WhenModal([clicked = notice->m_hWnd](CWnd&) {
            CHECK(ClickText(*CWnd::FromHandle(clicked), "按一下此處開啟登入畫面"));
            CHECK(PumpUntil([&] { return !IsWindow(clicked); }));
            PressKey(VK_ESCAPE);
        });
        ShowMessageBox(&client.Frame(), "");
        notice = FindWindowShowing(reason);
        REQUIRE(notice);

        WhenModal([](CWnd&) { PressKey(VK_RETURN); });
        REQUIRE(ClickText(*notice, "按一下此處開啟登入畫面"));
        REQUIRE(PumpUntil(IsQuoteDataFlowing));
    }
}

TEST_CASE("a client that is turned away for a while says why, and comes back by itself")
{
    const CFreshDataFolder data;
    const CTestClient client("quote");
    Force("maintenance 1 今晚維護");
    CHECK(PumpUntil([] { return FindWindowShowing("今晚維護") != nullptr; }));
    CHECK(!IsQuoteDataFlowing());
    Force("maintenance 0");
    CHECK(PumpUntil(IsQuoteDataFlowing));
    CHECK(PumpUntil([] { return !FindWindowShowing("今晚維護"); }));
}

TEST_CASE("while each login is followed by a wrong key, the logins become rare")
{
    struct CListener : CWnd {
        LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override
        {
            // Adds 1 for an accepted connection and 0 for another result; the message goes on to
            // the base class in either case.
            if (message == WM_LOGIN_EVENT && wParam == VelsNotify::Connection)
                logins += FromParam<const VELS_NOTIFY>(lParam)->code == VelsResult::Accepted;
            return CWnd::WindowProc(message, wParam, lParam);
        }
        int logins = 0;
    } listener;
    const CFreshDataFolder data;
    const CTestClient client("quote");
    listener.CreateMessageWindow();
    GetMgrVels().AddListener(listener.m_hWnd);
    Force("habit key-wrong");
    DoRelogin();
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(1500);
    // A wait for the clock lets messages run for 1500 ms, where a sleep would stop the client's
    // own timers.
    CHECK(PumpUntil([&] { return std::chrono::steady_clock::now() > end; }));
    CHECK(listener.logins > 1);
    // At least two logins show that the client tries again, at most three that it waits between
    // tries instead of going round at full speed.
    CHECK(listener.logins <= 3);
    Force("habit key-wrong off");
    CHECK(PumpUntil(IsQuoteDataFlowing));
}

TEST_CASE("who logs in sees the program, also where it was put away when the last session ended")
{
    const CFreshDataFolder data;
    const CTestClient client("quote");
    GetViewModes()->SwitchDisplayMode(ViewMode::Hidden);
    Force("wait 0");
    Force("duplicate");
    REQUIRE(PumpUntil([] { return !IsLoggedIn(); }));
    WhenModal([](CWnd&) { PressKey(VK_RETURN); });
    REQUIRE(ClickText(*FindWindowShowing("帳號重複登入"), "按一下此處開啟登入畫面"));
    REQUIRE(PumpUntil(IsQuoteDataFlowing));
    // Nothing in the test shows the frame again, so the login must have done so.
    CHECK(client.Frame().IsWindowVisible());
}

TEST_CASE("an announcement that one user has read is still news to the next")
{
    const CFreshDataFolder data;
    const CTestClient client("quote");
    const auto isTold = [] { return FindWindowShowing("維護公告") != nullptr; };
    const auto logInAs = [](cstr user) {
        Logout();
        InLoginDialog([&](CWnd& login) {
            login.SetDlgItemText(IDC_USER, user);
            login.SetDlgItemText(IDC_PASSWORD, "demo1234");
            login.PostMessage(WM_COMMAND, IDOK);
        });
        REQUIRE(PumpUntil(IsQuoteDataFlowing));
        PumpMessages();
    };
    Force("notice 維護公告");
    REQUIRE(PumpUntil(isTold));
    REQUIRE(ClickText(*FindWindowShowing("維護公告"), "按一下此處獲得更多的資訊"));
    logInAs("demo2");
    CHECK(PumpUntil(isTold));
    // The notice may still stand from the session of demo2, so the check below waits for it to go.
    logInAs("demo");
    CHECK(PumpUntil(std::not_fn(isTold)));
}

TEST_CASE("a lost or silent line comes back without a click")
{
    const CFreshDataFolder data;
    const CTestClient client("quote");
    for (const char* fault : {"line off", "line silent"}) {
        Force(fault);
        REQUIRE(PumpUntil([] { return !IsQuoteDataFlowing(); }));
        CHECK(IsLoggedIn());
        // Compares two truths, so it also fails when the lost line shows the notice that belongs
        // to the silent one.
        CHECK(ShowsNotice("伺服器無回應") == (CString("line silent") == fault));
        Force("line on");
        CHECK(PumpUntil(IsQuoteDataFlowing));
        CHECK_FALSE(ShowsNotice("伺服器無回應"));
    }
}

TEST_CASE("the password is kept only when asked for, and never in clear")
{
    const CFreshDataFolder data;
    const CString password = "Secret-4711";
    const auto logInWith = [&](bool automatic) {
        Logout();
        InLoginDialog([&](CWnd& login) {
            login.SetDlgItemText(IDC_PASSWORD, password);
            static_cast<CButton*>(login.GetDlgItem(IDC_AUTO_LOGIN))->SetCheck(automatic);
            PressKey(VK_RETURN);
        });
        REQUIRE(PumpUntil(IsQuoteDataFlowing));
    };

    const CTestClient client("quote");
    REQUIRE(VELSChangePwd(password));
    logInWith(false);
    CHECK(LoadSecretSetting("PasswordEnc") == "");

    logInWith(true);
    CHECK(LoadSecretSetting("PasswordEnc") == password);
    // Without the flush, the search might pass merely because the settings had not reached the
    // disk.
    REQUIRE(CRegConfig::Flush());
    CHECK(!AnyStoredFileHolds(password));

    Logout();
    // logs in automatically, without any input by the user
    CFrameMgr::Get()->SendMessage(WM_COMMAND, ManagerCommand::LogIn);
    REQUIRE(PumpUntil(IsQuoteDataFlowing));

    WhenModal([](CWnd& question) { question.SendMessage(WM_COMMAND, IDYES); });
    client.Command(ManagerCommand::LogOut);
    InLoginDialog([](CWnd& login) {
        PumpMessages();
        // after a logout the dialog does not log in by itself, so that the user can switch this off
        CHECK(!IsLoggedIn());
        // Unticking the box must remove the stored password at once, for the dialog is then left
        // with Escape and not confirmed.
        CHECK(ClickText(login, "自動登入"));
        PressKey(VK_ESCAPE);
    });
    CHECK(LoadSecretSetting("PasswordEnc") == "");
}

TEST_CASE("a user who must change the password is asked, and the next login takes the new one")
{
    const CFreshDataFolder data;
    const CTestClient client("quote");
    Logout();
    InLoginDialog([](CWnd& login) {
        login.SetDlgItemText(IDC_USER, "newpass");
        PressKey(VK_RETURN);
    });
    bool isChanged = false;
    // Registered after the login dialog has closed, so that it meets the next dialog, the one that
    // demands the new password. The flag tells that the handler ran to its end.
    WhenModal([&](CWnd& dialog) {
        CHECK(ShowsText(dialog, "首次登入更改密碼"));
        KeepPicture(dialog, "change-password");
        // Old password, new password, its repetition, and the words expected in reply. The row
        // that succeeds must stand last, since demo1234 is no longer the old password after it.
        const std::array<const char*, 4> tries[] = {
            {"demo1234", "", "", "密碼不可空白"},
            {"guess", "fresh99", "fresh99", "密碼錯誤"},
            {"demo1234", "fresh99", "fresh98", "不符"},
            {"demo1234", "ab", "ab", "密碼長度"},
            {"demo1234", "fresh99", "fresh99", "密碼變更成功"},
        };
        for (const auto& typed : tries) {
            for (const int field : {0, 1, 2})
                dialog.SetDlgItemText(IDC_PASSWORD + field, typed[field]);
            WhenModal([&](CWnd& box) {
                CHECK(ShowsText(box, typed[3]));
                PressKey(VK_RETURN);
            });
            dialog.SendMessage(WM_COMMAND, IDOK);
        }
        isChanged = true;
    });
    REQUIRE(PumpUntil([&] { return isChanged; }));
    DoRelogin();
    CHECK(PumpUntil(IsQuoteDataFlowing));
    CHECK(!GetMgrVels().IsPasswordChangeDemanded());
}

TEST_CASE("the end of the desktop session saves the page and asks nothing, whatever is open")
{
    const std::function<void(const CTestClient&)> openers[] = {
        [](const CTestClient& client) { client.Command(FrameCommand::SystemParameters); },
        [](const CTestClient& client) {
            CMenu menu;
            menu.AppendMenu(MF_STRING, FrameCommand::Exit, "item");
            const HWND frame = client.Frame().m_hWnd;
            // TrackPopupMenu runs a loop of its own, in which the frames are told to close. The
            // window must still exist when the call returns, because the menu belongs to it.
            menu.TrackPopupMenu(0, 100, 100, &client.Frame());
            CHECK(IsWindow(frame));
        },
    };
    for (const auto& open : openers) {
        const CFreshDataFolder data;
        const auto page = [](const CTestClient& client) { return client.Frame().GetWorkspaces().GetActiveDoc(); };
        {
            // The block ends this client before a second one opens the same folder to read the
            // page back.
            const CTestClient client("quote");
            page(client)->GetActivePageData()->Name = "改過";
            page(client)->SetModifiedLevel(Modified::Settings);
            WhenModal([](CWnd&) { CFrameMgr::Get()->CloseAllFrames(); });
            open(client);
            REQUIRE(PumpUntil([] { return !CFrameMgr::Get()->m_hWnd; }));
        }
        // The temporary client lives until the comparison is done, so the page it owns can still
        // be read.
        CHECK(page(CTestClient("quote"))->GetActivePageData()->Name == "改過");
    }
}

TEST_CASE("a second start does not take the page away under a dialog")
{
    const CFreshDataFolder data;
    const CTestClient client("quote");
    const auto address = [&] { return client.Frame().GetWorkspaces().GetActiveDoc()->GetPageUrl().GetUrl(); };
    const CString before = address();
    WhenModal([&](CWnd&) {
        // A link and then a plain start come in under the dialog. Neither may change the page or
        // add a frame; the link waits and is followed after Escape.
        CFrameMgr::Get()->OnCommandLine("x,tick,2317.TW,");
        CFrameMgr::Get()->OnCommandLine("");
        PumpMessages();
        CHECK(address() == before);
        CHECK(CFrameMgr::Get()->GetFrameCount() == 1);
        PressKey(VK_ESCAPE);
    });
    client.Command(FrameCommand::SystemParameters);
    CHECK(PumpUntil([&] { return address().Contains("2317.TW"); }));
}

TEST_CASE("the login data of a launching program are no link")
{
    // The second argument has no slash in front, yet it must not be taken for a link to open.
    const char* const arguments[] = {"/launchIlvo", "a=A123456789&c=token"};
    CHECK(CommandLine::Read(arguments)->link == "");
}

TEST_CASE("a refresh reaches every window with what was ticked, and the page goes on")
{
    struct CListener : CWnd {
        LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override
        {
            if (message == WM_QUOTE_EVENT && wParam == NyDEvent::ExchChange)
                exchanges.push_back(FromParam<const NyDNotify>(lParam)->As<ExchangeDetail>().exchange);
            return CWnd::WindowProc(message, wParam, lParam);
        }
        std::vector<int> exchanges;
    } listener;
    constexpr int IDC_UPDATE = 6677, IDC_LEAVE = 6678;

    const CFreshDataFolder data;
    const CTestClient client("quote");
    listener.CreateMessageWindow();
    GetStockMgr()->AddNotifyWnd(listener.m_hWnd);
    WhenModal([&](CWnd& dialog) {
        for (const char* tab : {"系統設定", "商品分類", "商品資料"}) {
            REQUIRE(ClickText(dialog, tab));
            KeepPicture(dialog, "refresh");
            WhenModal([](CWnd& progress) {
                CHECK(PumpUntil([&] { return ShowsText(progress, "已更新資料"); }));
                KeepPicture(progress, "refreshing");
                progress.SendMessage(WM_COMMAND, IDC_LEAVE);
            });
            dialog.SendMessage(WM_COMMAND, IDC_UPDATE);
        }
        PressKey(VK_ESCAPE);
    });
    client.Command(ManagerCommand::RefreshData);
    // Three updates have run, yet the events must be just as many as the exchanges; a second tab
    // that announced them would break this.
    CHECK(listener.exchanges.size() == NyDGetExch().size());
    Force("price 2330.TW 987");
    CHECK(PumpUntil([&] { return ShowsText(client.Frame(), "987"); }));
}

TEST_CASE("the server's alerts are kept for their day")
{
    const CFreshDataFolder data;
    const CTestClient client("quote");
    const auto count = [](cstr symbol) {
        return GetIKeloSymbolAlertData()->GetTriggerCount(symbol, AlertDirection::Any);
    };
    // The unknown symbol goes first: once both alerts for 2330.TW are counted, it has been dealt
    // with too, and its count of 0 is final.
    Force("message <XSMsg Type='1'><Symbol val='NONE.XX'/></XSMsg>");
    Force("message <XSMsg Type='1'><Symbol val='2330.TW'/></XSMsg>");
    Force("alert 2330.TW");
    REQUIRE(PumpUntil([&] { return count("2330.TW") == 2; }));
    CHECK(count("NONE.XX") == 0);

    // A new login must neither lose the two alerts nor count them twice; the change of day below
    // clears them.
    DoRelogin();
    REQUIRE(PumpUntil(IsQuoteDataFlowing));
    CHECK(count("2330.TW") == 2);
    Force("time 20250304-083000");
    CHECK(PumpUntil([&] { return count("2330.TW") == 0; }));
}

TEST_CASE("a module hears of login and line once each, and opens pages only while no dialog is open")
{
    struct CSink : IKeloAppEvent {
        // Appends a word for each event, so one string proves both the order and the number of
        // calls.
        void OnLoginState(int state) override { heard += state == Connected ? "in " : "out "; }
        void OnQuoteState(int state) override { heard += state == Connected ? "up " : "down "; }
        CString heard;
    } sink;
    const CFreshDataFolder data;
    const CTestClient client("quote");
    IKeloApp& app = CFrameMgr::Get()->GetAppInterface();
    CHECK(app.AddEventSink(&sink));
    // The second registration is refused, so that the sink does not hear an event twice.
    CHECK(!app.AddEventSink(&sink));
    DoRelogin();
    REQUIRE(PumpUntil(IsQuoteDataFlowing));
    CHECK(sink.heard == "down out in up ");

    WhenModal([&](CWnd&) {
        // Refused while the dialog is open; the same call succeeds below, once Escape has closed
        // it.
        CHECK(!app.ExecuteSymbolFunction("2603.TW", IKeloApp::TrendPage));
        PressKey(VK_ESCAPE);
    });
    app.EditSymbolLists(client.Frame().m_hWnd);
    CHECK(app.ExecuteSymbolFunction("2603.TW", IKeloApp::TrendPage));
    CHECK(PumpUntil([&] { return client.Frame().GetWorkspaces().GetCurrentSymbol() == "2603.TW"; }));

    WhenModal([](CWnd&) { PressKey(VK_RETURN); });
    app.AddSymbolsToList(client.Frame().m_hWnd, "2603.TW,2609.TW");
    // Counts the lists that hold both symbols exactly once. The total of 1 rules out a doubled
    // entry as well as a second such list.
    CHECK(std::ranges::count_if(GetStockMgr()->GetSymbolListMgr().GetLists(),
                                [](const CSymbolList& list) {
                                    return std::ranges::count(list.entries, "2603.TW") == 1
                                           && std::ranges::count(list.entries, "2609.TW") == 1;
                                })
          == 1);
}

TEST_CASE("the line moves to another server group only when there is one")
{
    const CFreshDataFolder data;
    const CTestClient client("quote");
    CHECK(!HandleChangeServerGroup("備援"));
    CHECK(IsQuoteDataFlowing());

    // Read before the groups are replaced, because the current name has to be part of the new
    // list.
    const CString first = CurrentServerGroupName();
    // Ids and names are parallel lists: 1 goes with the present group, 2 with 備援.
    VELSSetLoginInfo(LoginItem::AllServerGroupIds, "1,2");
    VELSSetLoginInfo(LoginItem::AllServerGroupNames, first + ",備援");
    CHECK(HandleChangeServerGroup("備援"));
    CHECK(PumpUntil(IsQuoteDataFlowing));
    // The old group is now the other one, which proves that the line has moved.
    CHECK(Join(OtherServerGroupNames(), ",") == first);
}

TEST_CASE("damaged settings files are all reported, however many, and the client starts all the same")
{
    const CFreshDataFolder data;
    const Path folder = data / "User/Data";
    const auto names = {"SysParam.xml", "TitleList.xml", "BookMark.xml"};
    for (const char* name : names)
        REQUIRE(WriteFileAtomically(folder / name, "<cut"));
    const CTestClient client("quote");
    CHECK(PumpUntil([&] {
        // Asks for the three notices at the same moment, so one that took the place of another
        // would not do.
        return std::ranges::all_of(names, [](cstr name) { return FindWindowShowing(name + ".damaged") != nullptr; });
    }));
    for (const char* name : names)
        CHECK(FileExists(folder / (CString(name) + ".damaged").c_str()));
}

// A folder takes the place of the file, so that writing fails as on a full disk.
TEST_CASE("whoever leaves is told which settings could not be written, and has the time to read it")
{
    const CFreshDataFolder data;
    const CTestClient client;
    // The inner folder keeps this one from being empty, so it cannot simply be removed or replaced
    // by the file.
    std::filesystem::create_directories(GetConfig().GetPersonFolder() / "SymbolList.xml/x");
    // Gives the program a change that it has to write to the blocked file.
    REQUIRE(GetStockMgr()->GetSymbolListMgr().AddSymbolList("a", "a", "2330.TW"));
    bool wasTold = false;
    WhenModal([&](CWnd& box) {
        constexpr auto moment = std::chrono::milliseconds(200);
        const auto end = std::chrono::steady_clock::now() + moment;
        const HWND handle = box.m_hWnd;
        // The wait ends when the box closes or 200 ms have passed; IsWindow then tells which. The
        // text is read last, as a closed box has none to read.
        wasTold = PumpUntil([&] { return !IsWindow(handle) || std::chrono::steady_clock::now() > end; })
                  && IsWindow(handle) && ShowsText(box, "SymbolList.xml");
        PressKey(VK_RETURN);
    });
    client.Command(ManagerCommand::Exit);
    CHECK(wasTold);
    REQUIRE(PumpUntil([] { return !CFrameMgr::Get()->m_hWnd; }));
}
