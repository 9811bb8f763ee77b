#include "app/UrlMacros.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/PageCommands.h"
#include "app/settings/Config.h"
#include "app/settings/SysParam.h"
#include "frame/main/LastPages.h"
#include "frame/manager/FrameMgr.h"
#include "market/symbolbox/SymbolEditComboBox.h"
#include "pages/config/Bookmarks.h"
#include "pages/config/PlayLists.h"
#include "pages/view/PageServices.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/PaneFrame.h"
#include "platform/controls/ListCtrl.h"
#include "platform/dialogs/DialogIds.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"

namespace {

constexpr int folderList = 26089;

CvelDoc& DocOf(const CTestClient& client)
{
    return *client.Frame().GetWorkspaces().GetActiveDoc();
}

void AnswerQuestionAbout(CString title, UINT answer)
{
    WhenModal([=](CWnd& box) {
        CHECK(ShowsText(box, title));
        box.PostMessage(WM_COMMAND, answer);
    });
}

int PaneCountIn(const char* name)
{
    const Result<LoadedPage> page = LoadPage((GetConfig().GetUserPageFolder() / name).string());
    return page ? page->pages->GetActivePage()->GetPaneCount() : 0;
}

}  // namespace

TEST_CASE("a page that the user made comes back after a restart; once damaged, it is refused and left alone")
{
    const CFreshDataFolder folder;
    Path file;
    {
        const CTestClient client;
        REQUIRE(DocOf(client).IsSystemPage());
        client.Command(FrameCommand::CopyToNewPage);
        client.SavePageAs("mine");
        file = GetConfig().GetUserPageFolder() / "mine.velp";
        client.Command(PageCommand::SplitTwoRows);
    }
    {
        const CTestClient client;
        CHECK(DocOf(client).GetTitle() == "mine");
        CHECK(DocOf(client).GetActivePageData()->GetPaneCount() == 5);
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

TEST_CASE("a new page that was left unsaved is asked about at the end, wherever the user went since")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    client.Command(FrameCommand::CopyToNewPage);
    const CString title = DocOf(client).GetTitle();
    client.Command(PageCommand::Back);
    const CPageUrl start = DocOf(client).GetPageUrl();
    client.Enter("5");
    const CPageUrl last = DocOf(client).GetPageUrl();
    CHECK(DocOf(client).GetHistory().GetRecord(-1)->url == start);

    AnswerQuestionAbout(title, IDNO);
    CHECK(client.Frame().SaveModified());
    CHECK(DocOf(client).GetPageUrl() == last);

    AnswerQuestionAbout(title, IDCANCEL);
    CHECK_FALSE(client.Frame().SaveModified());
    CHECK(DocOf(client).GetTitle() == title);
    client.SavePageAs("kept");
    CHECK(PaneCountIn("kept.velp") == 4);
    CHECK(client.Frame().SaveModified());
}

TEST_CASE("an older copy of a page in another window does not go over the newer file")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    client.Command(FrameCommand::CopyToNewPage);
    client.SavePageAs("mine");
    const CString url = DocOf(client).GetPageUrl().GetUrl();
    client.Command(FrameCommand::NewQuoteFrame);
    client.Frame(1).ExecuteCommandString(url, 0);
    client.Command(PageCommand::SplitThreeRows);
    client.Command(PageCommand::SplitTwoRows, 1);
    client.Command(PageCommand::Save, 1);
    AnswerQuestionAbout("mine", IDNO);
    CHECK(client.Frame().SaveModified());
    CHECK(PaneCountIn("mine.velp") == 5);
}

TEST_CASE("a saved page keeps its symbol over a crash, its place and bookmarks when it is renamed, and stays deleted")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    client.Command(FrameCommand::CopyToNewPage);
    client.SavePageAs("old");
    REQUIRE(client.Frame().GetWorkspaces().ShowSymbol("2454.TW"));
    client.Command(PageCommand::Save);
    const LastPages atNextStart = LoadLastPages(client.Frame().GetReg(), client.Frame().GetSettingsSection());
    CHECK(atNextStart.at(0).url.Contains("2454"));

    const Path pages = GetConfig().GetUserPageFolder();
    BookmarkModel bookmarks = LoadBookmarkModel();
    bookmarks.front().children = {{"mine", MacroizeUrl(DocOf(client).GetPageUrl().GetUrl())}};
    REQUIRE(SaveBookmarkModel(bookmarks));
    REQUIRE(SavePlayLists({{"list", "1", {{"old", MacroizeUrl((pages / "old.velp").string())}}}}));
    WhenModal([](CWnd& dialog) {
        auto& list = *dynamic_cast<CListCtrl*>(dialog.GetDescendantWindow(folderList));
        list.SelectItem(0);
        list.EditLabel(0);
        TypeText("new");
        PressKey(VK_RETURN);
        dialog.PostMessage(WM_COMMAND, IDCANCEL);
    });
    client.Command(FrameCommand::OpenPage);
    CHECK(DocOf(client).GetTitle() == "new");
    CHECK(client.Frame().GetPageCommands().GetRecentPages().GetLinks().front().stem() == "new");
    client.Command(PageCommand::SplitTwoRows);
    client.Command(PageCommand::Save);
    CHECK(PaneCountIn("new.velp") == 5);
    CHECK_FALSE(FileExists(pages / "old.velp"));
    CHECK(LoadBookmarkModel().front().children.front().url.Contains("new.velp"));
    CHECK(LoadPlayLists().front().items.front().name == "new");

    std::filesystem::remove(pages / "new.velp");
    client.Command(PageCommand::SplitTwoRows);
    DocOf(client).AutoSave();
    CHECK_FALSE(FileExists(pages / "new.velp"));
    CHECK(DocOf(client).NeedsSaveQuestion());
}

TEST_CASE("the way back and a work-space that was not opened yet follow a renamed page")
{
    const CFreshDataFolder folder;
    std::optional<CTestClient> client(std::in_place);
    client->Command(FrameCommand::CopyToNewPage);
    client->SavePageAs("old");
    const Path file = ResolvePath(DocOf(*client).GetPageUrl().GetPath());
    client->Frame().GetWorkspaces().Switch(1);
    client->Frame().ExecuteCommandString("page://" + CString(file.string()), 0);
    client->Frame().GetWorkspaces().Switch(0);
    client.reset();
    client.emplace();
    client->Enter("01");

    const Path renamed = file.parent_path() / "new.velp";
    std::filesystem::rename(file, renamed);
    GetPageServices().onPagesMoved(file, renamed);
    client->Command(PageCommand::Back);
    CHECK(DocOf(*client).GetTitle() == "new");
    client->Frame().GetWorkspaces().Switch(1);
    CHECK(DocOf(*client).GetTitle() == "new");
}

TEST_CASE("a built-in page that cannot be stored is given up only by its user")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    const Path copies = GetConfig().GetUserDataFolder() / "SysFileTW";
    std::filesystem::remove_all(copies);
    REQUIRE(WriteFileAtomically(copies, ""));
    const CString title = DocOf(client).GetTitle();
    DocOf(client).SetModifiedLevel(Modified::Settings);
    WhenModal([&](CWnd& failure) {
        AnswerQuestionAbout(title, IDCANCEL);
        failure.PostMessage(WM_COMMAND, IDOK);
    });
    CHECK_FALSE(client.Frame().SaveModified());

    std::filesystem::remove(copies);
    CHECK(client.Frame().SaveModified());
    CHECK(std::filesystem::is_directory(copies));
}

TEST_CASE("two frames on one built-in page each come back with their own symbol")
{
    const CFreshDataFolder folder;
    const char* const symbols[] = {"2317.TW", "2454.TW"};
    {
        const CTestClient client;
        client.Command(FrameCommand::NewQuoteFrame);
        for (const int frame : {0, 1})
            REQUIRE(client.Frame(frame).GetWorkspaces().ShowSymbol(symbols[frame]));
    }
    const CTestClient client;
    // The second frame is missing if the client ended before it noted the number of frames, which happens each second.
    if (CFrameMgr::Get()->GetFrameCount() == 1)
        client.Command(FrameCommand::NewQuoteFrame);
    for (const int frame : {0, 1})
        CHECK(client.Frame(frame).GetWorkspaces().GetCurrentSymbol() == symbols[frame]);
}

TEST_CASE("what is set for a pane alone is enough to have its page saved")
{
    constexpr int IDC_PIN_SYMBOL = 1217;
    const CFreshDataFolder folder;
    const auto activeFrame = [](const CTestClient& client) -> CPaneFrame& {
        return *dynamic_cast<CPageViewWnd&>(*DocOf(client).GetRootWindow()).GetActivePaneFrame();
    };
    bool showedTabs = false;
    {
        const CTestClient client;
        client.Command(FrameCommand::CopyToNewPage);
        showedTabs = activeFrame(client).ShowsTabs();
        client.Command(PaneCommand::ShowTabs);
        client.SavePageAs("mine");
        REQUIRE_FALSE(activeFrame(client).GetActiveTabData()->GetActiveModeData()->m_useUserSymbol);
        WhenModal([](CWnd& pins) {
            Click(*pins.GetDlgItem(IDC_PIN_SYMBOL));
            pins.PostMessage(WM_COMMAND, IDOK);
        });
        client.Command(PaneCommand::SystemPageSettings);
    }
    const CTestClient client;
    CHECK(activeFrame(client).ShowsTabs() != showedTabs);
    CHECK(activeFrame(client).GetActiveTabData()->GetActiveModeData()->m_useUserSymbol);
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
    client.Command(PageCommand::Back);
    CHECK(PumpUntil([&] { return client.Frame().GetBars().GetSymbolBox(false)->GetEditText() != "2317"; }));
}
