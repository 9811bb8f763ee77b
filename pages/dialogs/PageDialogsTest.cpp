/*
 * Drives the page dialogs through real windows with simulated clicks and keys, on a fresh data
 * folder for each test. A dialog call blocks until the dialog closes, so a test first hands its
 * steps to WhenModal and then opens the dialog. Steps that open a further box must likewise
 * register the answer before the click or key that brings it up. The numbers passed to GetDlgItem
 * repeat the control ids of the dialogs and must change together with them.
 */
#include "pages/dialogs/PageDialogs.h"

#include "app/UrlMacros.h"
#include "app/settings/Config.h"
#include "pages/config/CommonPages.h"
#include "pages/config/PageNoTable.h"
#include "pages/dialogs/MovedPages.h"
#include "pages/model/PageFile.h"
#include "platform/dialogs/Dialog.h"
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"

namespace {

// The order of the members matters: data is set up before pages asks the configuration for the
// page folder, and both exist when the constructor's body writes the files.
struct PageFolder {
    PageFolder()
    {
        for (const char* file : {"first.velp", "notes.txt", "sub/inner.velp"})
            REQUIRE(WriteFileAtomically(pages / file, "x"));
        // The table is shared by the whole program, so it is loaded anew from the fresh folder
        // instead of keeping numbers from an earlier test.
        GetPageNoTable().Load(data.GetPath());
    }

    CFreshDataFolder data;
    Path pages = GetConfig().GetUserPageFolder();
    CTestWindow owner;
};

// Call this before the action that opens the box, because that action returns only after the box
// was answered.
void AnswerNextBox(int button)
{
    WhenModal([button](CWnd& box) { Click(*box.GetDlgItem(button)); });
}

}  // namespace

TEST_CASE_FIXTURE(PageFolder, "the open dialog enters folders, stays in its root and answers a page")
{
    WhenModal([](CWnd& dialog) {
        CHECK_FALSE(ShowsText(dialog, "notes"));
        // The dialog is at its root here, so Backspace must not lead to the folder above;
        // otherwise "sub" would not be found next.
        PressKey(VK_BACK);
        ClickText(dialog, "sub");
        KeepPicture(dialog, "open-page");
        PressKey(VK_RETURN);
        // If the page isn't listed, Escape closes the dialog, so the test fails at the check below
        // instead of waiting forever.
        PressKey(ClickText(dialog, "inner") ? VK_RETURN : VK_ESCAPE);
    });
    CHECK(AskPageToOpen(&owner) == pages / "sub/inner.velp");
}

TEST_CASE_FIXTURE(PageFolder, "the save dialog refuses names that are no plain ones, and asks before it replaces")
{
    WhenModal([](CWnd& dialog) {
        // The first three names are refused with a message. The last belongs to an existing page,
        // and No declines to replace it. The dialog must stay open after all four.
        for (const auto& [name, answer] : {std::pair{"../out", IDOK}, {"a/b", IDOK}, {"a;b", IDOK}, {"first", IDNO}}) {
            TypeText(name);
            AnswerNextBox(answer);
            PressKey(VK_RETURN);
            CHECK(dialog.ContinueModal());
        }
        // The spaces around the name must be gone in the resulting path.
        TypeText(" second ");
        KeepPicture(dialog, "save-page");
        PressKey(VK_RETURN);
    });
    CHECK(AskPageSavePath(&owner, "").value().file == pages / "second.velp");
}

TEST_CASE_FIXTURE(PageFolder, "a double click beside the pages exports nothing")
{
    WhenModal([](CWnd& dialog) {
        CWnd& list = *dialog.GetDlgItem(26089);
        // A spot just inside the lower right corner, which the few entries don't reach.
        DoubleClick(list, list.GetClientRect().BottomRight() - CSize(8, 8));
        CHECK(dialog.ContinueModal());
        PressKey(VK_ESCAPE);
    });
    ExportPages(&owner);
}

TEST_CASE_FIXTURE(PageFolder, "favourites can be exported, also without any page")
{
    const CPageUrl target(UrlKind::Page, (pages / "first.velp").string());
    REQUIRE(SaveLinkFile(GetConfig().GetFavoriteFolder() / "mine.vell", target));
    const Path file = data / "out.velo";
    WhenModal([&](CWnd& dialog) {
        // The check box for favourites. With no page selected it has to be ticked first, since OK
        // is disabled until there is something to export.
        Click(*dialog.GetDlgItem(1107));
        KeepPicture(dialog, "export-pages");
        // Registered before the click on OK, which opens the file dialog; that in turn prepares
        // the answer to the box that follows it.
        WhenModal([&](CWnd&) {
            TypeText(file.string());
            AnswerNextBox(IDOK);
            PressKey(VK_RETURN);
        });
        Click(*dialog.GetDlgItem(IDOK));
    });
    ExportPages(&owner);
    CHECK(FileExists(file));
}

TEST_CASE_FIXTURE(PageFolder, "renaming never replaces another page, and cutting moves one")
{
    // The content differs from the "x" that the fixture writes, so the check at the end would
    // notice if "first" had replaced this page.
    REQUIRE(WriteFileAtomically(pages / "other.velp", "kept"));
    WhenModal([](CWnd& dialog) {
        ClickText(dialog, "first");
        Click(*dialog.GetDlgItem(1104));
        TypeText("other");
        // The new name is taken, so the dialog shows a message, and "first" keeps its name and can
        // be cut next.
        AnswerNextBox(IDOK);
        PressKey(VK_RETURN);
        PressKey('X', WithControl);
        ClickText(dialog, "sub");
        PressKey(VK_RETURN);
        PressKey('V', WithControl);
        PressKey(VK_ESCAPE);
    });
    AskPageToOpen(&owner);
    CHECK(*ReadFile(pages / "other.velp") == "kept");
    CHECK(FileExists(pages / "sub/first.velp"));
    CHECK_FALSE(FileExists(pages / "first.velp"));
}

TEST_CASE_FIXTURE(PageFolder, "a favourite can take the first free page number")
{
    // Occupies 500, so the first free number is 501.
    GetPageNoTable().SetUserEntry(500, "taken");
    WhenModal([](CWnd& dialog) {
        Click(*dialog.GetDlgItem(1216));
        KeepPicture(dialog, "add-favorite");
        Click(*dialog.GetDlgItem(IDOK));
    });
    const Path file = AskFavoritePath(&owner, "www.site.tw - 台積電 | 新聞").value();
    // Loads the table from disk again, which proves that the dialog has saved the number and not
    // just set it in memory.
    GetPageNoTable().Load(data.GetPath());
    CHECK(ExpandUrlMacros(GetPageNoTable().GetEntry(501).value().url) == file.string());
}

TEST_CASE_FIXTURE(PageFolder, "cancelling gives a number its page back, also if that was renamed meanwhile")
{
    GetPageNoTable().SetUserEntry(500, (pages / "first.velp").string());
    // The dialog opens with its first row selected, so the unlink button works on 500 without a
    // click in the list.
    WhenModal([&](CWnd& dialog) {
        Click(*dialog.GetDlgItem(1102));
        CHECK_FALSE(GetPageNoTable().HasUserEntry(500));
        // No file needs to be renamed for this: a target that doesn't exist counts as a page, not
        // as a folder. The number is unlinked at this moment, so the address kept for cancelling
        // has to follow the move.
        FollowMovedPages(pages / "first.velp", pages / "renamed.velp");
        PressKey(VK_ESCAPE);
    });
    EditPageNumbers(&owner);
    CHECK(GetPageNoTable().GetEntry(500).value().title == "renamed");
}

TEST_CASE_FIXTURE(PageFolder, "common pages get names of their own and keep their order")
{
    WhenModal([](CWnd& dialog) {
        ClickText(dialog, "first");
        // Adds the page twice, which makes the second entry "first(1)", and then moves that one
        // up, as the checks below expect.
        for (const int button : {1104, 1104, 1102})
            Click(*dialog.GetDlgItem(button));
        KeepPicture(dialog, "common-pages");
        Click(*dialog.GetDlgItem(IDOK));
    });
    EditCommonPages(&owner);
    CHECK(LoadCommonPages()[0].name == "first(1)");
    CHECK(LoadCommonPages()[1].name == "first");
}

TEST_CASE_FIXTURE(PageFolder, "where no page can be chosen the lists say so")
{
    const std::vector<MenuEntry> noMenus;
    constexpr int addList = 1101;
    const auto readOffers = [&](cstr offer) {
        bool isShown = false;
        WhenModal([&](CWnd& dialog) {
            WhenModal([&](CWnd& sheet) {
                isShown = ShowsText(sheet, offer);
                PressKey(VK_ESCAPE);
            });
            Click(*dialog.GetDlgItem(addList));
            // Runs after the inner sheet was closed by its own Escape, and closes the play list
            // dialog.
            PressKey(VK_ESCAPE);
        });
        AskPlayList(&owner, noMenus);
        return isShown;
    };
    CHECK(readOffers("first"));
    // Comes after the first check, since it removes the pages that check relies on.
    std::filesystem::remove_all(pages);
    CHECK(readOffers("沒有其他已儲存的頁面"));
}

TEST_CASE_FIXTURE(PageFolder, "a new page gets the layout that was picked")
{
    WhenModal([](CWnd& dialog) {
        ClickText(dialog, "3_1");
        KeepPicture(dialog, "new-page");
        PressKey(VK_RETURN);
    });
    CHECK(AskLayout(&owner).value().GetPaneCount() == 3);

    // The user's own layouts come last, so the End key selects this one.
    REQUIRE(SaveLayoutFile(GetConfig().GetUserLayoutFolder() / "mine.vels", *LoadLayoutFromRcFile("2.vels")));
    // The dialog opens with the three-pane layout from the first part selected, so a result of two
    // panes shows that the End key reached the new layout.
    WhenModal([](CWnd&) {
        PressKey(VK_END);
        PressKey(VK_RETURN);
    });
    CHECK(AskLayout(&owner).value().GetPaneCount() == 2);
}
