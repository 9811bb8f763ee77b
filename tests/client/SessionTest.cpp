#include "services/Session.h"
#include "app/settings/Config.h"
#include "frame/manager/FrameMgr.h"
#include "modules/login/Login.h"
#include "platform/controls/Button.h"
#include "platform/dialogs/DialogIds.h"
#include "platform/windows/MessageLoop.h"
#include "services/VelcMgr.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"

namespace {

constexpr int IDC_PASSWORD = 6511;
constexpr int IDC_AUTO_LOGIN = 6515;
constexpr int IDC_STATUS = 6516;

void Force(cstr command)
{
    REQUIRE(CEmbeddedServices::Shared()->Do(command).starts_with("ok"));
}

CWnd* FindWindowShowing(cstr text)
{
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
    WhenModal(std::move(act));
    CFrameMgr::Get()->SendMessage(WM_COMMAND, IFrameMgr::ID_LOG_IN);
}

bool AnyStoredFileHolds(cstr text)
{
    return std::ranges::any_of(std::filesystem::recursive_directory_iterator(DataFolder()), [&](const auto& entry) {
        return entry.is_regular_file() && CString(*ReadFile(entry)).Contains(text);
    });
}

}  // namespace

TEST_CASE("a refused login is answered in words and can be tried again")
{
    const CFreshDataFolder data;
    const CTestClient client;
    Logout();
    InLoginDialog([](CWnd& login) {
        const CString password = login.GetDlgItemText(IDC_PASSWORD);
        TypeText("wrong");
        PressKey(VK_RETURN);
        CHECK(LoginSays(login, "帳號ID或是密碼錯誤"));
        KeepPicture(login, "login");

        TypeText(password);
        Force("maintenance 1 今晚維護");
        PressKey(VK_RETURN);
        CHECK(LoginSays(login, "今晚維護"));
        CHECK(!IsLoggedIn());

        Force("maintenance 0");
        PressKey(VK_RETURN);
    });
    CHECK(PumpUntil(IsQuoteDataFlowing));
}

TEST_CASE("a slow login can be given up")
{
    const CFreshDataFolder data;
    const CTestClient client;
    Logout();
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

TEST_CASE("a session that the server ends says why, and a click leads back to the login")
{
    const std::pair<const char*, const char*> cases[] = {
        {"duplicate", "帳號重複登入"},
        {"maintenance 1 今晚維護", "今晚維護"},
        {"message <RTMsg2 Type='1'><AppID>PELMKORVAN</AppID><ID Type='1'>pelmkorvan</ID>"
         "<FrameTime>20990101-000000</FrameTime><Text>強制登出</Text></RTMsg2>",
         "強制登出"},
    };
    const CFreshDataFolder data;
    const CTestClient client;
    Force("wait 0");
    for (const auto& [command, reason] : cases) {
        INFO(CString(command));
        Force(command);
        REQUIRE(PumpUntil([] { return !IsLoggedIn(); }));
        CHECK(!IsQuoteDataFlowing());
        CWnd* const notice = FindWindowShowing(reason);
        REQUIRE(notice);
        KeepPicture(*notice, "login-prompt");

        Force("maintenance 0");
        WhenModal([](CWnd&) { PressKey(VK_RETURN); });
        REQUIRE(ClickText(*notice, "按一下此處開啟登入畫面"));
        REQUIRE(PumpUntil(IsQuoteDataFlowing));
    }
}

TEST_CASE("a lost or silent line comes back without a click")
{
    const CFreshDataFolder data;
    const CTestClient client;
    for (const char* fault : {"line off", "line silent"}) {
        Force(fault);
        REQUIRE(PumpUntil([] { return !IsQuoteDataFlowing(); }));
        CHECK(IsLoggedIn());
        Force("line on");
        CHECK(PumpUntil(IsQuoteDataFlowing));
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

    const CTestClient client;
    REQUIRE(VELSChangePwd(password));
    logInWith(false);
    CHECK(LoadSecretSetting("PasswordEnc") == "");

    logInWith(true);
    CHECK(LoadSecretSetting("PasswordEnc") == password);
    REQUIRE(CRegConfig::Flush());
    CHECK(!AnyStoredFileHolds(password));

    Logout();
    CFrameMgr::Get()->SendMessage(WM_COMMAND, IFrameMgr::ID_LOG_IN);  // nobody touches the dialog
    CHECK(PumpUntil(IsQuoteDataFlowing));
}

TEST_CASE("a damaged settings file is reported and the client starts all the same")
{
    const CFreshDataFolder data;
    REQUIRE(WriteFileAtomically(data / "User/Data/SysParam.xml", "<SysParam"));
    const CTestClient client;
    CHECK(PumpUntil([] { return FindWindowShowing("設定檔已損毀") != nullptr; }));
    CHECK(FileExists(data / "User/Data/SysParam.xml.damaged"));
}
