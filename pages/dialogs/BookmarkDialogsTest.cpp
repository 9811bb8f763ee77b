/*
 * Drives the modal bookmark dialogs with simulated keys and clicks, and compares what they save
 * with an expected model. WhenModal takes a callback for the next modal window, so it is called
 * before the action that opens that window, and nested dialogs are prepared inside the callback of
 * the outer one. OneBar gives each case a data folder with one saved bar to start from.
 */
#include "pages/dialogs/BookmarkDialogs.h"

#include "app/settings/Config.h"
#include "pages/config/Bookmarks.h"
#include "platform/dialogs/Dialog.h"
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"

namespace {

constexpr int IDC_ADD = 1104, IDC_DELETE = 1106, IDC_NEW_FOLDER = 1107;

struct OneBar {
    // The members are constructed before this body runs, so the bar is saved into the fresh data
    // folder.
    OneBar() { REQUIRE(SaveBookmarkModel({{"bar", "", {{"old", "page://old"}}}})); }

    const CFreshDataFolder data;
    CTestWindow owner;
    const std::vector<MenuEntry> menus{{.text = "menu", .children = {{"offered", "page://offered"}}}};
};

void NameFolder(const char* name)
{
    // Captures by value, because the callback runs after this function has returned.
    WhenModal([=](CWnd&) {
        TypeText(name);
        PressKey(VK_RETURN);
    });
}

void ExpectText(const char* text)
{
    WhenModal([=](CWnd& box) {
        CHECK_MESSAGE(ShowsText(box, text), text);
        PressKey(VK_RETURN);
    });
}

}  // namespace

TEST_CASE_FIXTURE(OneBar, "pages go into the selected folder under names of their own; folders nest three deep")
{
    WhenModal([](CWnd& dialog) {
        auto& groups = *static_cast<CDialog&>(dialog).GetDlgItemAs<CWnd>(26139);
        groups.SetFocus();
        PressKey(VK_DOWN);
        REQUIRE(ClickText(dialog, "offered"));
        Click(*dialog.GetDlgItem(IDC_ADD));
        Click(*dialog.GetDlgItem(IDC_ADD));
        // Each new folder is made inside the one before, as the selection moves into it: one, then
        // one/two, then one/two/three.
        for (const char* folder : {"one", "two", "three"}) {
            NameFolder(folder);
            Click(*dialog.GetDlgItem(IDC_NEW_FOLDER));
        }
        WhenModal([](CWnd&) {
            TypeText("four");
            ExpectText("3層");
            PressKey(VK_RETURN);
        });
        Click(*dialog.GetDlgItem(IDC_NEW_FOLDER));
        // The selection is still on "three", where "offered" is unused, so this page keeps its
        // plain name.
        Click(*dialog.GetDlgItem(IDC_ADD));
        KeepPicture(dialog, "bookmark-bar");
        REQUIRE(ClickText(dialog, "old"));
        Click(*dialog.GetDlgItem(IDC_DELETE));
        Click(*dialog.GetDlgItem(IDOK));
    });
    CHECK(EditBookmarkBar(&owner, 0, menus));
    const CBookmark offered{"offered", "page://offered"};
    CHECK(LoadBookmarkModel()
          == BookmarkModel{
              {"bar",
               "",
               {offered, {"offered(1)", "page://offered"}, {"one", "", {{"two", "", {{"three", "", {offered}}}}}}}}});
}

TEST_CASE_FIXTURE(OneBar, "a page that is added gets a free name; a full bar takes no more")
{
    WhenModal([](CWnd&) { PressKey(VK_RETURN); });
    CHECK(AddPageToBookmarks(&owner, 0, "old", "page://a&b"));
    CHECK(LoadBookmarkModel().front().children.back() == CBookmark{"old(1)", "page://a&b"});

    BookmarkModel full = LoadBookmarkModel();
    // resize keeps the two pages already there and fills the rest of the bar with copies of "x".
    full.front().children.resize(CBookmark::MAX_CHILDREN, {"x", "page://x"});
    REQUIRE(SaveBookmarkModel(full));
    WhenModal([](CWnd&) {
        ExpectText("30個");
        PressKey(VK_RETURN);
        PressKey(VK_ESCAPE);
    });
    CHECK_FALSE(AddPageToBookmarks(&owner, 0, "new", "page://new"));
    CHECK(LoadBookmarkModel() == full);
}

TEST_CASE_FIXTURE(OneBar, "bookmarks that cannot be written stay as they were, and the dialog stays open")
{
    const Path folder = GetConfig().GetUserDataFolder(), file = folder / "BookMark.xml";
    const std::string before = *ReadFile(file);
    WhenModal([&](CWnd& dialog) {
        // With the folder moved away and a plain file under its name, saving cannot create the
        // bookmark file.
        std::filesystem::rename(folder, folder.string() + "-away");
        REQUIRE(WriteFileAtomically(folder, "in the way"));
        ExpectText("書籤保存失敗");
        PressKey(VK_RETURN);
        CHECK(static_cast<CDialog&>(dialog).ContinueModal());
        PressKey(VK_ESCAPE);
    });
    CHECK_FALSE(AddPageToBookmarks(&owner, 0, "new", "page://new"));
    CHECK(*ReadFile(folder.string() + "-away/BookMark.xml") == before);
}
