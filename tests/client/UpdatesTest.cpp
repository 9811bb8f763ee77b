#include "settings/updates/Updates.h"
#include "app/commands/ManagerCommands.h"
#include "app/settings/Config.h"
#include "frame/manager/FrameMgr.h"
#include "modules/login/Login.h"
#include "modules/login/LoginInfo.h"
#include "modules/xml/XmlDoc.h"
#include "platform/dialogs/DialogIds.h"
#include "platform/menus/Menu.h"
#include "services/VelcMgr.h"
#include "settings/updates/CheckComponentDlg.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"

namespace {

constexpr int IDC_CHECK = 6645, IDC_RECEIVED = 6654, IDC_DOWNLOAD = 6657, IDC_CANCEL = 6658;

void Force(cstr command)
{
    REQUIRE(CEmbeddedServices::Shared()->Do(command).starts_with("ok"));
}

CWnd* FindWindowWith(int control)
{
    for (const HWND handle : CWnd::GetTopLevelWindows()) {
        CWnd* const window = CWnd::FromHandle(handle);
        if (CWnd* const child = window && window->IsWindowVisible() ? window->GetDescendantWindow(control) : nullptr)
            return child->GetParent();
    }
    return nullptr;
}

// Runs `act`. True when a message with `text` has come up, which gets `answer`.
bool EndsInMessage(const std::function<void()>& act, cstr text, int answer)
{
    bool hasCome = false;
    WhenModal([&](CWnd& message) {
        hasCome = ShowsText(message, text);
        message.PostMessage(WM_COMMAND, answer);
    });
    act();
    return PumpUntil([&] { return hasCome && !CWnd::GetInnermostModal(); });
}

bool AnyFileBelow(const Path& folder, cstr extension)
{
    std::error_code none;
    return std::ranges::any_of(std::filesystem::directory_iterator(folder, none),
                               [&](const auto& entry) { return entry.path().extension() == extension.c_str(); });
}

}  // namespace

TEST_CASE("an update goes on after a cut, is checked, and runs when the program has ended")
{
    const CFreshDataFolder data;
    {
        const CTestClient client;
        Force("version PELMKORVAN 1.1");
        Force("download cut 1000");
        client.Command(ManagerCommand::VersionUpdate);
        CWnd* const page = FindWindowWith(IDC_CHECK);
        REQUIRE(page);
        const auto press = [&](int button) { return [page, button] { page->SendMessage(WM_COMMAND, button); }; };
        REQUIRE(EndsInMessage(press(IDC_CHECK), "請按下方按鈕下載更新", IDOK));
        CHECK(ShowsText(*page, "1.1 ( TW )"));
        KeepPicture(*page->GetTopLevelWindow(), "version-update");

        REQUIRE(EndsInMessage(press(IDC_DOWNLOAD), "檔案下載失敗", IDOK));
        CHECK(page->GetDlgItemText(IDC_RECEIVED) == "1000");
        CHECK(AnyFileBelow(data / "Download", ".vel!"));

        GetMgrVels().VersionCheck();  // a check for new versions must not lose what was downloaded
        PumpMessages();
        CHECK(page->GetDlgItemText(IDC_RECEIVED) == "1000");
        REQUIRE(EndsInMessage(press(IDC_DOWNLOAD), "是否立即安裝", IDYES));
        CHECK(AnyFileBelow(data / "Download", ".run"));
        REQUIRE(PumpUntil([] { return CFrameMgr::Get()->GetFrameCount() == 0 || !CFrameMgr::Get()->m_hWnd; }));
    }
    CHECK_FALSE(FileExists(data / "Components/PELMKORVAN/component.ini"));
    CHECK(RunPendingUpdate());
    CHECK(FileExists(data / "Components/PELMKORVAN/component.ini"));
}

TEST_CASE("a download that its user breaks off can be begun again")
{
    const CFreshDataFolder data;
    const CTestClient client;
    Force("version PELMKORVAN 1.1");
    client.Command(ManagerCommand::VersionUpdate);
    CWnd* const page = FindWindowWith(IDC_CHECK);
    REQUIRE(page);
    REQUIRE(EndsInMessage([&] { page->SendMessage(WM_COMMAND, IDC_CHECK); }, "請按下方按鈕下載更新", IDOK));
    page->SendMessage(WM_COMMAND, IDC_DOWNLOAD);
    CHECK_FALSE(page->GetDlgItem(IDC_DOWNLOAD)->IsWindowEnabled());
    page->SendMessage(WM_COMMAND, IDC_CANCEL);
    CHECK(page->GetDlgItem(IDC_DOWNLOAD)->IsWindowEnabled());
    CHECK(EndsInMessage([&] { page->SendMessage(WM_COMMAND, IDC_DOWNLOAD); }, "是否立即安裝", IDNO));
}

TEST_CASE("a version that is announced during a download is offered when that has failed")
{
    const CFreshDataFolder data;
    const CTestClient client;
    Force("version PELMKORVAN 1.1");
    Force("download cut 1000");
    VELSCall("", -1, VelsCall::VersionUpdate, "");
    REQUIRE(PumpUntil([] { return FindWindowWith(IDC_CHECK); }));
    CWnd* const page = FindWindowWith(IDC_CHECK);
    REQUIRE(EndsInMessage([&] { page->SendMessage(WM_COMMAND, IDC_CHECK); }, "請按下方按鈕下載更新", IDOK));
    const auto announceMeanwhile = [&] {
        page->SendMessage(WM_COMMAND, IDC_DOWNLOAD);
        Force("version PELMKORVAN 1.2");
        GetMgrVels().VersionCheck();
    };
    REQUIRE(EndsInMessage(announceMeanwhile, "檔案下載失敗", IDOK));
    CHECK(ShowsText(*page, "1.2 ( TW )"));
}

TEST_CASE("what the user is asked to install stays the same while the programs are read anew")
{
    const CFreshDataFolder data;
    // made before the client, because the login service uses the last CUpdates made, which must be the client's
    CUpdates updates;
    const CTestClient client;
    const Path installer = data / "Download/PELMKORVAN_TW_9.9_Setup.run";
    REQUIRE(WriteFileAtomically(installer, "any"));
    updates.Reload();
    const CAppMenuItem* const item = updates.GetMap().FindReadyInstaller();
    REQUIRE(item);
    WhenModal([&](CWnd& question) {
        std::filesystem::remove(installer);
        updates.Reload();
        WhenModal([](CWnd& message) {
            CString text;  // without line breaks: a long path is broken anywhere, even within the name
            for (const PaintedText& line : GetPaintedTexts(message))
                text += line.text;
            CHECK(text.Contains("PELMKORVAN_TW_9.9_Setup.run"));
            message.PostMessage(WM_COMMAND, IDOK);
        });
        question.PostMessage(WM_COMMAND, IDYES);
    });
    CHECK_FALSE(updates.InstallUpdate(item->download, true, nullptr));
}

TEST_CASE("a component that the server asks for is fetched and installed; a spoilt one is not")
{
    const CFreshDataFolder data;
    const CTestClient client("quote");
    Force("component TOOL 1.2");
    Force("component WRONG 1.0");
    const CString list = fmt::format(R"(<Result><Modules>
        <A UnInstallKey="TOOL" Version="1.2" MustRemove="1" InstantInstall="1" Path="http://{0}/download/TOOL-1.2.run"/>
        <B UnInstallKey="WRONG" Version="2.0" MustRemove="1" InstantInstall="1" Path="http://{0}/download/WRONG-1.0.run"/>
        <C UnInstallKey="../X" Version="1.2" MustRemove="1" Path="http://{0}/download/TOOL-1.2.run"/>
        <D UnInstallKey="LEFT" Version="1.2" MustRemove="0" Path="http://{0}/download/TOOL-1.2.run"/>
        </Modules></Result>)",
                                     VELSGetHtmlHost());
    std::vector<RequiredComponent> components = ReadComponentList(list);
    REQUIRE(components.size() == 2);
    CCheckComponentDlg(components, &client.Frame()).DoModal();
    CHECK(FileExists(data / "Components/TOOL/component.ini"));
    CHECK_FALSE(FileExists(data / "Components/WRONG/component.ini"));
    CHECK(ReadComponentList(list).size() == 1);
}

TEST_CASE("a newer configuration takes the place of the old one, and its menus appear")
{
    const CFreshDataFolder data;
    const CTestClient client;
    Force("config");
    GetMgrVels().VersionCheck();
    const Path file = GetConfig().GetConfigFolder() / "PELMKORVAN.XML";
    REQUIRE(PumpUntil([&] { return FileExists(file); }));
    CHECK(CString(*ReadFile(file)).Contains("最新消息"));
    CXmlDoc document;
    CHECK(document.LoadFile(file));

    // a menu that is open while the configuration changes; it must close, since its commands are out of date
    CMenu menu;
    menu.AppendMenu(MF_STRING, 1, "old");
    PostCall([] { VELSCall("", -1, VelsCall::ConfigurationFileChanged, ""); });
    CHECK(menu.TrackPopupMenu(TPM_RETURNCMD, 100, 100, &client.Frame()) == 0);
}
