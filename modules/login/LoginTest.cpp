/*
 * Drives the login module from start to end against the embedded services, without a network or a
 * visible window. The Client fixture starts the services, then the module, and owns two message
 * windows: `manager` gets the module's notices and `dialog` the results of logins. Tests cause
 * events through the public functions or through text commands to the services, then pump messages
 * and compare the recorded notices. Because notices are posted, nothing shows up in a window until
 * messages are pumped.
 */
#include "modules/login/Login.h"

#include "modules/login/LoginInfo.h"
#include "modules/login/TradeBoard.h"
#include "platform/testing/WindowTesting.h"
#include "protocol/login/LoginServer.h"
#include "simulator/host/EmbeddedServices.h"
#include "simulator/host/LoginHost.h"
#include "tests/support/Testing.h"

#include <sys/resource.h>

namespace {

using Events = std::vector<std::pair<int, int>>;  // type and code of each notice

// Records each login notice that arrives as a pair of kind and code, and keeps the last one in
// full.
struct CReceiver : CWnd {
    CReceiver() { CreateMessageWindow(); }

    LRESULT WindowProc(UINT message, WPARAM type, LPARAM value) override
    {
        if (message != WM_LOGIN_EVENT)
            return CWnd::WindowProc(message, type, value);
        // For these kinds the message carries a handle, and the record must be fetched with
        // VELSGetNotify. For the others the value is the code itself.
        const bool hasRecord =
            type == VelsNotify::Call || type == VelsNotify::TradeStatus || type == VelsNotify::Holdings;
        last = hasRecord ? VELSGetNotify(value) : VELS_NOTIFY{int(type), int(value)};
        events.emplace_back(last.kind, last.code);
        return 0;
    }

    // Delivers what is waiting, then empties the list, so each check sees only the notices since
    // the previous one.
    Events Take()
    {
        PumpMessages();
        return std::exchange(events, {});
    }

    Events events;
    VELS_NOTIFY last;
};

// The constructor starts the module in the order that Login.h demands. The members are ready
// before its body runs, and the destructor's body ends the module before services and windows go.
struct Client {
    Client()
    {
        REQUIRE(VELSInitData2());
        REQUIRE(VELSPInit(manager.GetSafeHwnd()));
        REQUIRE(VELSRegister("APP", VELSGetNewID("APP")));
    }

    ~Client() { VELSFiniData(); }

    // Waits for the result, requires that it is the only notice to the dialog, and returns its
    // code, whether the login was accepted or refused.
    int LogIn(cstr user = "demo", cstr password = "demo1234")
    {
        REQUIRE(VELSLogin(dialog.GetSafeHwnd(), user, password));
        REQUIRE(PumpUntil([&] { return !dialog.events.empty(); }));
        REQUIRE(dialog.Take().size() == 1);
        return dialog.last.code;
    }

    // Declared before `services`, which uses its path and must be destroyed first.
    CFreshDataFolder folder;
    std::shared_ptr<CEmbeddedServices> services =
        CEmbeddedServices::Start({folder / "embedded", "Speed = 0\nClock = 20250303-100000"});
    CReceiver manager, dialog;
};

// Has what the embedded service never has: new versions and messages.
struct CServerWithNews : ILoginServer {
    LoginServerEntry Describe() const override { return {}; }
    LoginGrant GrantBeforeLogin() const override { return {}; }
    CTime Now() const override { return {}; }
    std::optional<DemoLogin> Demo() const override { return {}; }
    LoginAnswer LogIn(cstr, cstr, cstr, EndHandler, std::stop_token) override { return {}; }
    void LogOut() override {}
    Result<> ChangePassword(cstr) override { return {}; }

    // Measured against an installed "1.9": one version is larger only if 10 counts as a number,
    // one differs by a trailing zero, and one is smaller.
    std::vector<UpdateGroup> Versions() const override
    {
        return {
            {"newer", {{"", "1.10", "", ""}}}, {"same", {{"", "1.9.0", "", ""}}}, {"older", {{"", "1.8.77", "", ""}}}};
    }

    // Puts the number it was asked with into the text, so a test can see that the callback's value
    // arrived: 7 gives "number 8".
    std::vector<UpdateGroup> SystemMessages(int afterSequence) const override
    {
        return {{"SysMsgUpdate", {{fmt::format("number {}", afterSequence + 1), "20250303100000", "", ""}}}};
    }
};

}  // namespace

TEST_CASE_FIXTURE(Client, "the result goes to the window of the login alone, with everything granted by then")
{
    // Set before the login on purpose: it is one of the items that must survive when the new grant
    // replaces the old one.
    VELSSetUserInfo(LoginItem::ReportFlags, "10");
    CHECK(!VELSGetHtmlHost().empty());
    CHECK(VELSGetVELSInfo().size() == 1);

    CHECK(LogIn("demo", "wrong") == VelsResult::WrongUserOrPassword);
    CHECK(!VELSIsLogin());
    CHECK(LogIn() == VelsResult::Accepted);
    CHECK(VELSIsLogin());
    // The results of both logins went to the dialog, so the module's own window has received
    // nothing.
    CHECK(manager.Take().empty());
    CHECK(VELSGetLoginInfo(LoginItem::Exchanges) == "1,2,3,5,7,8,9,12");
    CHECK(VELSGetLoginInfo(LoginItem::ServerTime) == "20250303-100000");
    CHECK(VELSGetLoginInfo(LoginItem::SubstituteExchange, "1").empty());
    CHECK(VELSGetUserInfo(LoginItem::ReportFlags) == "10");
    CHECK(VELSGetUserExtraValue("UIFUNC") == "RTSORT");
    CHECK(VELSGetLoginInfoAuth(RightKind::Application).at(0).id == "APP");
    CHECK(VELSGetTORInfo().kind == 0);
    CHECK(VELSServerGroupNext(""));  // switches to the second of the two groups that every user has

    VELSLogout(manager.GetSafeHwnd());
    // The second logout finds nobody logged in and must stay silent, hence the single event below.
    VELSLogout(manager.GetSafeHwnd());
    CHECK(manager.Take() == Events{{VelsNotify::Connection, VelsResult::LoggedOut}});
}

TEST_CASE_FIXTURE(Client, "forced faults reach the client")
{
    // Forces code 17 on the next two logins; the third is accepted again.
    CHECK(services->Do("login 17 2").starts_with("ok"));
    CHECK(LogIn() == 17);
    CHECK(LogIn() == 17);
    // Both logins were refused, so there is no session that a duplicate could end.
    CHECK(services->Do("duplicate").starts_with("error"));
    CHECK(LogIn() == VelsResult::Accepted);
    services->Do("duplicate");
    CHECK(manager.Take() == Events{{VelsNotify::DuplicateUser, 0}});

    LogIn();
    services->Do("maintenance 1 until noon");
    // The end of a running session goes to the module's window, not to the dialog that started the
    // login.
    CHECK(manager.Take() == Events{{VelsNotify::Connection, VelsResult::Maintenance}});
    CHECK(LogIn() == VelsResult::Maintenance);
    CHECK(VELSLastError() == "until noon");
    services->Do("maintenance 0");

    services->Do("line off");
    CHECK(LogIn() == VelsResult::NetworkError);
    for (const char* nonsense : {"login", "login x", "login 3 -1", "maintenance 2", "delay login soon"})
        CHECK(services->Do(nonsense).starts_with("error"));
}

TEST_CASE_FIXTURE(Client, "a locked user is told why the right password does not help")
{
    // Five wrong passwords give no explanation. After them even the right one is refused with the
    // same code, and only the text tells that the user is locked.
    for (int tries = 0; tries < 5; ++tries) {
        CHECK(LogIn("demo", "guess") == VelsResult::WrongUserOrPassword);
        CHECK(VELSLastError().empty());
    }
    CHECK(LogIn() == VelsResult::WrongUserOrPassword);
    CHECK(VELSLastError().Contains("鎖定"));
    CHECK(!VELSIsLogin());
    // A refused login hands over no grant, so there is no key.
    CHECK(VELSGetLoginInfo(LoginItem::DataKey).empty());
    CHECK(!VELSChangePwd("secret99"));
    // The lock applies to the one user; another can still log in.
    CHECK(LogIn("sales") == VelsResult::Accepted);
}

TEST_CASE_FIXTURE(Client, "a second login ends the first: silently when it is our own")
{
    CLoginService& service = services->Login().Service();
    LogIn();
    const CString firstKey = VELSGetLoginInfo(LoginItem::DataKey);
    CHECK(LogIn() == VelsResult::Accepted);
    // Our own second login logs the first out before it starts, so no notice about a duplicate
    // arises.
    CHECK(manager.Take().empty());
    CHECK(!service.HasSession(firstKey));

    // Opens a session directly at the service, as a login from another place would.
    const CString elsewhere = service.OpenSession("demo", [](SessionEnd, cstr) {});
    CHECK(manager.Take() == Events{{VelsNotify::DuplicateUser, 0}});
    CHECK(!VELSChangePwd("secret99"));
    VELSLogout(nullptr);
    // The logout must not end the session of the other place, although it belongs to the same
    // user.
    CHECK(service.HasSession(elsewhere));
}

TEST_CASE_FIXTURE(Client, "the checks report only what the program does not have yet")
{
    // Replaces the server of the fixture. This also resets the state, so the window must be given
    // again and the callbacks set afterwards.
    REQUIRE(VELSInitData2(std::make_shared<CServerWithNews>()));
    REQUIRE(VELSPInit(manager.GetSafeHwnd()));
    VELSSetVerInfoCallback([](cstr) { return "1.9"; });
    VELSSetMsgInfoCallback([] { return 7; });

    VELSVersionCheck();
    CHECK(manager.Take() == Events{{VelsNotify::Version, 0}});
    // Of the three components, the same and the older version have been dropped.
    REQUIRE(VELSGetUpdateInfo().size() == 1);
    CHECK(VELSGetUpdateInfo()[0].name == "newer");
    VELSMessageCheck();
    CHECK(manager.Take() == Events{{VelsNotify::SystemMessages, 0}});
    CHECK(VELSGetUpdateInfo().at(0).entries.at(0)[0] == "number 8");
}

TEST_CASE_FIXTURE(Client, "many messages that come together are told once")
{
    LogIn();
    manager.Take();
    // The first message posts a check and the others find it pending, because no messages are
    // pumped in between. The one check then returns all three.
    for (const char* title : {"a", "b", "c"})
        services->Do("notice " + CString(title));
    CHECK(manager.Take() == Events{{VelsNotify::SystemMessages, 0}});
    CHECK(VELSGetUpdateInfo().at(0).entries.size() == 3);
}

TEST_CASE_FIXTURE(Client, "every server group gets its turn")
{
    VELSSetLoginInfo(LoginItem::AllServerGroupIds, "1,2,3");
    VELSSetLoginInfo(LoginItem::AllServerGroupNames, "a,b,c");
    CString visited;
    // Starting from group 1, the empty name leads to b, c and round to a. From there "c" skips b,
    // which gives "bcac".
    for (const char* name : {"", "", "", "c"}) {
        CHECK(VELSServerGroupNext(name));
        visited += VELSGetLoginInfo(LoginItem::ServerGroupName);
    }
    CHECK(visited == "bcac");
    // The current group is already c, and no other group has that name.
    CHECK(!VELSServerGroupNext("c"));
    CHECK(VELSServerGroupDefault());
    CHECK(VELSGetLoginInfo(LoginItem::ServerGroupId) == "1");
}

TEST_CASE_FIXTURE(Client, "a login that is given up has no result and leaves no session")
{
    // Keeps the login waiting at the service, so that VELSAbort meets it while it is under way.
    services->Do("delay login 20000");
    REQUIRE(VELSLogin(dialog.GetSafeHwnd(), "demo", "demo1234"));
    CHECK(VELSIsLogin());
    VELSAbort();
    CHECK(!VELSIsLogin());
    CHECK(dialog.Take().empty());
    // The service has no session to end, so the abandoned login left none behind.
    CHECK(services->Do("duplicate").starts_with("error"));
}

TEST_CASE_FIXTURE(Client, "calls and the trade side's news come back as notices, after the call")
{
    VELSCall("", -1, VelsCall::ConnectionState, "2 KORVAN");
    // Addressed to a program that is not registered here, so no notice comes of it.
    VELSCall("OTHER", -1, VelsCall::ShowLogin, "");
    // The call above has returned, but its notice is still waiting in the queue.
    CHECK(manager.events.empty());
    CHECK(manager.Take() == Events{{VelsNotify::Call, VelsCall::ConnectionState}});
    CHECK(manager.last.text == "2 KORVAN");

    // Fails because the trade service is not added until the next line.
    CHECK(!VELSSetTSStatus("KORVAN", TRUE));
    VELSAddTS({"KORVAN", "broker"});
    VELSAddTSAccount("KORVAN", {1, "A-1"});
    VELSSetTSStatus("KORVAN", TRUE);
    VELSSetAccountHolding("KORVAN", "A-1", 1, "2330");
    // The same holdings again must not cause a second notice.
    VELSSetAccountHolding("KORVAN", "A-1", 1, "2330");
    VELSVersionCheck();
    // The notices keep the order of the calls. Version comes although there is nothing newer.
    CHECK(manager.Take() == Events{{VelsNotify::TradeStatus, 0}, {VelsNotify::Holdings, 0}, {VelsNotify::Version, 0}});
    CHECK(VELSGetTSAccounts("KORVAN").at(0).holdings == "2330");
}

TEST_CASE_FIXTURE(Client, "the last session's items are taken over without a login")
{
    // The unclosed text cannot be parsed and must be refused.
    CHECK(!VELSDefaultLogin("<Result><Data>"));
    // Exch occurs twice: the one with text becomes an item, the one with an ID becomes a right.
    // The empty HTMLServer must not erase the address from before the login, which the last check
    // confirms.
    CHECK(VELSDefaultLogin(R"(<Result><Data Code="0"><Exch>1,3</Exch><UserIDFull>anna</UserIDFull><HTMLServer/>
        <RTVer>3</RTVer><Exch ID="3" Valid="Y"/><HelpSite><App ID="APP" Help="page"/></HelpSite></Data></Result>)"));
    CHECK(!VELSIsLogin());
    CHECK(VELSGetUserInfo(LoginItem::FullUserId, "ignored") == "anna");
    CHECK(VELSGetLoginInfo(LoginItem::Exchanges) == "1,3");
    CHECK(VELSGetLoginInfoAuth(RightKind::Exchange).at(0).isInForce);
    CHECK(VELSGetUserInfo(LoginItem::HelpAddress, "APP") == "page");
    CHECK(VELSGetUserExtraValue("RTVer") == "3");
    CHECK(!VELSGetHtmlHost().empty());
}

TEST_CASE("web pages are there as soon as their server finds a port")
{
    const CFreshDataFolder folder;
    const auto services = CEmbeddedServices::Start({folder / "embedded", "Speed = 0"});
    rlimit most{};
    getrlimit(RLIMIT_NOFILE, &most);
    // Lowers only the soft limit. The hard limit stays, so the process may raise the soft one
    // again.
    const rlimit none{0, most.rlim_max};
    setrlimit(RLIMIT_NOFILE, &none);  // lets this process open no sockets, so that the content server gets no port
    const bool hasBegun = VELSInitData2();
    const CString before = VELSGetHtmlHost();
    // Restored before the first REQUIRE, since a failure there would leave the rest of the process
    // unable to open files.
    setrlimit(RLIMIT_NOFILE, &most);

    REQUIRE(hasBegun);
    CHECK(before.ends_with(":0"));
    // The stored address still ends in port 0, so VELSGetHtmlHost asks the server again, which can
    // open a socket by now.
    CHECK_FALSE(VELSGetHtmlHost().ends_with(":0"));
    VELSFiniData();
}
