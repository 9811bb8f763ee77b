#include "app/settings/Config.h"
#include "app/settings/SysParam.h"
#include "frame/main/FrameCommands.h"
#include "pages/view/PageCommands.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "platform/dialogs/DialogIds.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"

namespace {

CvelDoc& DocOf(const CTestClient& client)
{
    return *client.Frame().GetWorkspaces().GetActiveDoc();
}

}  // namespace

TEST_CASE("a page that the user made comes back after a restart; once damaged, it is refused and left alone")
{
    const CFreshDataFolder folder;
    Path file;
    {
        const CTestClient client;
        REQUIRE(DocOf(client).IsSystemPage());
        GetSysParam().UseLastPage = true;
        GetSysParam().Save();
        client.Command(FrameCommand::CopyToNewPage);
        WhenModal([](CWnd&) {
            TypeText("mine");
            PressKey(VK_RETURN);
        });
        client.Command(PageCommand::Save);
        file = GetConfig().GetUserPageFolder() / "mine.velp";
        client.Command(PageCommand::SplitTwoRows);
        CHECK(client.Frame().GetWorkspaces().SaveModified());
    }
    {
        const CTestClient client;
        CHECK(DocOf(client).GetTitle() == "mine");
        CHECK(DocOf(client).GetActivePageData()->GetPaneCount() == 4);
    }

    CString damaged = *ReadFile(file);
    REQUIRE(damaged.Replace("2330", "2331") > 0);
    REQUIRE(WriteFileAtomically(file, damaged));
    GetSysParam().UseLastPage = false;
    GetSysParam().Save();
    const CTestClient client;
    const CChildViewWnd* running = DocOf(client).GetRootWindow();
    WhenModal([](CWnd& box) {
        CHECK(ShowsText(box, "檢查碼"));
        box.PostMessage(WM_COMMAND, IDOK);
    });
    CHECK_FALSE(client.Frame().ExecuteCommandString(file.string(), 0));
    CHECK(DocOf(client).GetRootWindow() == running);
    CHECK(*ReadFile(file) == damaged);
}

TEST_CASE("every built-in page opens by its number, and a typed symbol opens its own page")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    for (const char* number : {"2", "3", "4", "5", "6", "7", "8", "9", "11", "12"}) {
        INFO(CString(number));
        const CPageUrl before = DocOf(client).GetPageUrl();
        client.Enter(number);
        CHECK(DocOf(client).GetPageUrl() != before);
        KeepPicture(client.Frame(), CString("page-") + number);
    }
    client.Enter("2317");
    CHECK(DocOf(client).GetPageUrl().GetPath().ends_with("個股分析"));
}
