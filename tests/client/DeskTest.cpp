// Bookmarks, the split page, and how a user's settings move to another installation.
#include "app/ViewModes.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/PageCommands.h"
#include "app/commands/PaneCommands.h"
#include "app/settings/Config.h"
#include "frame/main/PictureDlg.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/PaneFrame.h"
#include "platform/bars/CommandBars.h"
#include "platform/dialogs/DialogIds.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"

namespace {

// Drives a whole client by command, then reads the open page, the bookmark bar and the painted
// text to see the result. Every test sets up a fresh data folder before it creates the client;
// locals are destroyed in reverse order, so the client goes first at the end. Answers to a modal
// dialog are handed to WhenModal before the command that opens it, since that command returns only
// when the dialog has closed.
const CvelDoc& DocOf(const CTestClient& client)
{
    return *client.Frame().GetWorkspaces().GetActiveDoc();
}

const CXTPToolBar& BookmarkBarOf(const CTestClient& client)
{
    return *client.Frame().GetCommandBars()->GetToolBar(CBookmarkBar::BAR_ID);
}

std::vector<CString> BookmarksOf(const CTestClient& client)
{
    std::vector<CString> captions;
    for (const auto& control : *BookmarkBarOf(client).GetControls()) {
        // The bar may hold other controls too, so only ids in the bookmark range count, both ends
        // included. The captions keep the order of the bar.
        if (control->GetID() >= FrameCommand::FirstBookmark && control->GetID() <= FrameCommand::LastBookmark)
            captions.push_back(control->GetCaption());
    }
    return captions;
}

// AnswerBoxes answers message boxes that come one after the other.
void AnswerBoxes(std::vector<int> answers)
{
    // The answers are copied, since the box opens after this call has returned. For {IDYES, IDOK},
    // the first box prepares a handler for {IDOK} and only then gets IDYES, because the second box
    // may open before SendMessage returns. The list must not be empty.
    WhenModal([=](CWnd& box) {
        if (answers.size() > 1)
            AnswerBoxes({answers.begin() + 1, answers.end()});
        box.SendMessage(WM_COMMAND, answers.front());
    });
}

void Transfer(const CTestClient& client, UINT command, const Path& file, const std::vector<int>& answers)
{
    // Captures by reference, so the dialog has to open and close within the Command call below.
    // The path goes to whatever has the focus, which must be the field for the file name.
    WhenModal([&](CWnd& dialog) {
        CWnd::GetFocus()->SetWindowText(file.string());
        AnswerBoxes(answers);
        dialog.SendMessage(WM_COMMAND, IDOK);
    });
    client.Command(command);
}

}  // namespace

TEST_CASE("a bookmarked page opens from the bar; when it is gone, the user is told")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    client.Command(FrameCommand::ToggleBookmarkBar);
    client.Command(FrameCommand::CopyToNewPage);
    client.SavePageAs("mine");
    WhenModal([](CWnd& dialog) {
        KeepPicture(dialog, "add-bookmark");
        PressKey(VK_RETURN);
    });
    client.Command(FrameCommand::AddPageToBookmarks);
    const std::vector<CString> bookmarks = BookmarksOf(client);
    REQUIRE(bookmarks.back() == "mine");

    // Bookmark commands are numbered in the order of the bar: with four bookmarks, the last one is
    // FirstBookmark + 3.
    const UINT last = FrameCommand::FirstBookmark + static_cast<UINT>(bookmarks.size()) - 1;
    client.Command(FrameCommand::FirstBookmark);
    CHECK(DocOf(client).IsSystemPage());
    client.Command(last);
    CHECK(DocOf(client).GetTitle() == "mine");

    // Leaves the page before its file is deleted, so that the last check can tell that the failed
    // bookmark kept the system page open.
    client.Command(FrameCommand::FirstBookmark);
    std::filesystem::remove(GetConfig().GetUserPageFolder() / "mine.velp");
    WhenModal([](CWnd& box) {
        CHECK(ShowsText(box, "mine"));
        box.PostMessage(WM_COMMAND, IDOK);
    });
    client.Command(last);
    CHECK(DocOf(client).IsSystemPage());
}

TEST_CASE("a desk that was arranged in one installation is the same in another")
{
    const CFreshDataFolder first;
    const Path file = first.GetPath() / "mine.velsf";
    std::vector<CString> bookmarks;
    {
        // This block ends the first client before the second data folder is set up. The exported
        // file lies in the first folder, which therefore stays in scope until the import.
        const CTestClient client;
        client.Command(FrameCommand::ToggleBookmarkBar);
        client.Command(FrameCommand::FirstColorStyle + 2);
        REQUIRE(GetViewModes()->ChangeHotkey(CHotkeySetting::HideKey, VK_F7));
        client.Command(FrameCommand::CopyToNewPage);
        client.SavePageAs("mine");
        client.Command(PageCommand::SplitTwoRows);
        WhenModal([](CWnd&) { PressKey(VK_RETURN); });
        client.Command(FrameCommand::AddPageToBookmarks);
        bookmarks = BookmarksOf(client);
        Transfer(client, FrameCommand::ExportSettings, file, {IDOK});
    }
    REQUIRE(FileExists(file));

    const CFreshDataFolder second;
    const CTestClient client;
    // Without this, a bar that is visible from the start would pass the check after the import.
    REQUIRE_FALSE(BookmarkBarOf(client).IsVisible());
    Transfer(client, FrameCommand::ImportSettings, file, {IDYES, IDOK});
    CHECK(BookmarkBarOf(client).IsVisible());
    CHECK(BookmarksOf(client) == bookmarks);
    CHECK(client.Frame().GetColorSet()->GetSelectedStyle() == 2);
    CHECK(GetViewModes()->GetHotkey(CHotkeySetting::HideKey) == VK_F7);
    CHECK(DocOf(client).GetTitle() == "mine");
    // The title alone would also fit the page in the first folder; the path shows that the client
    // uses a copy in its own.
    CHECK(DocOf(client).GetPageUrl().GetPath().Contains(second.GetPath().string()));
    CHECK(DocOf(client).GetActivePageData()->GetPaneCount() == 5);
    KeepPicture(client.Frame(), "desk-moved");
}

TEST_CASE("a split page goes through its list")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    REQUIRE(client.Frame().ExecuteCommandString("page://[PELM.RCFILE]\\多檔分割", 0));
    const auto& view = dynamic_cast<const CPageViewWnd&>(*DocOf(client).GetRootWindow());
    const auto symbolOf = [&](int pane) {
        CString id;
        view.GetPaneFrameAt(pane)->GetActivePaneWnd()->GetSymbol(id);
        return id;
    };
    CHECK(symbolOf(0) == "2330.TW");
    CHECK(symbolOf(3) == "2330.TW");
    client.Command(PaneCommand::NextSymbol);
    CHECK(symbolOf(0) == "2308.TW");
    CHECK(symbolOf(3) == "2308.TW");
    // The symbols change at once, but the name may be painted later, so this waits for it.
    CHECK(PumpUntil([&] { return ShowsText(client.Frame(), "台達電"); }));
    KeepPicture(client.Frame(), "split-page");

    // A right click opens the page's own menu, except on things inside a pane that have a menu themselves.
    CWnd& pane = *view.GetPaneFrameAt(0)->GetActivePaneWnd();
    // Returns true if the menu that opens shows the page menu's text. Escape closes it without
    // choosing an entry, so the next click starts from the same state.
    const auto opensPageMenu = [&](CPoint point) {
        bool isPageMenu = false;
        WhenModal([&](CWnd& menu) {
            isPageMenu = ShowsText(menu, "商品數");
            PressKey(VK_ESCAPE);
        });
        RightClick(pane, point);
        return isPageMenu;
    };
    CHECK(opensPageMenu(pane.GetClientRect().CenterPoint()));
    CHECK_FALSE(opensPageMenu(FindPaintedText(pane, "台達電(2308)").value().rect.CenterPoint()));
}

TEST_CASE("the greeting names the customer, and goes by itself")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    // Searches anew at each call, so no pointer to a greeting that has closed is kept. Null means
    // that none is shown.
    const auto find = []() -> CWnd* {
        for (const HWND handle : CWnd::GetTopLevelWindows()) {
            if (CWnd* window = CWnd::FromHandle(handle); window && ShowsText(*window, "親愛的 王小明 客戶您好"))
                return window;
        }
        return nullptr;
    };
    ShowBirthdayGreeting(&client.Frame(), "王小明");
    REQUIRE(find());
    KeepPicture(*find(), "greeting");
    CHECK(PumpUntil([&] { return !find(); }));
}
