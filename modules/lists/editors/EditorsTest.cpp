/*
 * Drives the real dialogs by simulated keys and clicks, then checks what they left in the lists
 * and column sets. The dialogs are modal and block their caller, so each test hands its script to
 * WhenModal before the call that opens the dialog. A message box that a script step brings up
 * needs its own WhenModal before that step. The test cases share the User fixture, whose list "A"
 * is the starting point of most expectations.
 */
#include "modules/lists/ListExchange.h"
#include "modules/lists/TitleMgr.h"
#include "modules/lists/editors/CollectionsDlg.h"
#include "modules/lists/editors/ListEditors.h"
#include "modules/records/testing/PausedMarket.h"
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"

namespace {

// Each test case gets a fresh User, so changes made in one don't reach another. Within a case they
// do persist, and several loops below build on that.
struct User {
    User()
    {
        lists.Init(market.GetFolder());
        titles.Init(market.GetFolder());
        lists.AddSymbolList("A", "甲", "2330.TW,2317.TW");
    }

    // Looks the list up anew at each call, so it shows the state after the last dialog. List "A"
    // must still exist.
    CString Entries() const { return Join(lists.FindList("A")->entries, ","); }

    // Must stay the first member: the managers are initialized with its folder, and it is
    // destroyed after them.
    CPausedMarket market;
    CVELSymbolListMgr lists;
    CVELTitleMgr titles;
    CTestWindow owner;
};

void Press(CWnd& dialog, UINT button)
{
    Click(*dialog.GetDlgItem(button));
}

void Choose(CWnd& dialog, UINT box, cstr text)
{
    // A missing row ends the test here, before later steps act on a wrong selection.
    REQUIRE(ClickText(*dialog.GetDlgItem(box), text));
}

}  // namespace

TEST_CASE_FIXTURE(User, "the search follows the typing, and Enter takes the marked row")
{
    WhenModal([](CWnd& dialog) {
        // Nothing matches "no such name", so Enter must leave the dialog open.
        PressKey(VK_RETURN);
        CHECK(dialog.IsWindowVisible());
        TypeText("23");
        KeepPicture(dialog, "search-symbol");
        // "231" no longer matches 2330, the code of 台積電. Backspace returns to "23", and Down moves
        // the mark from the first hit to the second, which is at(1) below.
        TypeText("1");
        CHECK_FALSE(ShowsText(dialog, "台積電"));
        PressKey(VK_BACK);
        PressKey(VK_DOWN);
        PressKey(VK_RETURN);
    });
    const SharedAttr chosen = DoSearchUI(lists, &owner, "no such name");
    CHECK(chosen == lists.GetSymbolTableMgr().Search({"23"}).at(1));
}

TEST_CASE_FIXTURE(User, "the list editor changes nothing before OK")
{
    // Cancel comes first, because it must leave "A" as it was for the pass with OK.
    for (const UINT answer : {IDCANCEL, IDOK}) {
        WhenModal([&](CWnd& dialog) {
            // 2412 and 東元 (1504) are new, while 台積電 (2330) is in the list already and must not
            // appear twice. Once 鴻海 (2317) is removed, three symbols remain, with 1504 on top.
            for (const char* typed : {"2412", "台積電", "東元"}) {
                TypeText(typed);
                PressKey(VK_RETURN);
            }
            Press(dialog, CCollectionsDlg::IDC_ENTRIES_UP);
            Choose(dialog, CCollectionsDlg::IDC_ENTRIES, "鴻海");
            Press(dialog, CCollectionsDlg::IDC_REMOVE_ENTRIES);
            KeepPicture(dialog, "symbol-lists");
            Press(dialog, answer);
        });
        CHECK(DoSymbolListUI(lists, &owner, "A") == (answer == IDOK));
        CHECK(Entries() == (answer == IDOK ? "1504.TW,2330.TW,2412.TW" : "2330.TW,2317.TW"));
    }
}

TEST_CASE_FIXTURE(User, "OK also takes a code that was typed and not yet added, but no mere search")
{
    // The second pass works on the result of the first. "2412" raises the list from two to three
    // entries, and "23", which is no complete code, must leave it at three.
    for (const char* typed : {"2412", "23"}) {
        WhenModal([&](CWnd& dialog) {
            TypeText(typed);
            Press(dialog, IDOK);
        });
        CHECK(DoSymbolListUI(lists, &owner, "A"));
        CHECK(Entries().Contains("2412.TW"));
        CHECK(lists.FindList("A")->entries.size() == 3);
    }
}

TEST_CASE_FIXTURE(User, "OK doesn't bring back a code that was added and removed again")
{
    WhenModal([](CWnd& dialog) {
        TypeText("2412");
        Press(dialog, CCollectionsDlg::IDC_ADD);
        // The test above shows that OK adds a typed code. Here the code was added and then removed
        // on purpose, so OK must not add it once more.
        Press(dialog, CCollectionsDlg::IDC_REMOVE_ENTRIES);
        Press(dialog, IDOK);
    });
    CHECK(DoSymbolListUI(lists, &owner, "A"));
    CHECK(Entries() == "2330.TW,2317.TW");
}

TEST_CASE_FIXTURE(User, "a system list cannot be deleted, and two lists cannot get one name")
{
    WhenModal([](CWnd& dialog) {
        // Without a list ID the dialog opens on its first list, here a system list.
        CHECK_FALSE(dialog.GetDlgItem(CCollectionsDlg::IDC_DELETE)->IsWindowEnabled());
        Press(dialog, CCollectionsDlg::IDC_NEW);
        TypeText("甲");
        // Registered before OK is pressed, since the refusal of the second "甲" is itself modal and
        // would block the script.
        WhenModal([](CWnd&) { PressKey(VK_RETURN); });
        Press(dialog, IDOK);
        TypeText("乙");  // types over the refused name "甲", which the dialog has selected
        CHECK(dialog.GetDlgItem(CCollectionsDlg::IDC_NAME)->GetWindowText() == "乙");
        // Deletes the new list, which is selected and isn't a system list. The checks below then
        // find the user's lists as they were.
        Press(dialog, CCollectionsDlg::IDC_DELETE);
        Press(dialog, IDOK);
    });
    CHECK(DoSymbolListUI(lists, &owner));
    CHECK(std::ranges::count(lists.GetLists(), "甲", &CSymbolList::name) == 1);
    CHECK(Entries() == "2330.TW,2317.TW");
}

TEST_CASE_FIXTURE(User, "a double click deletes one list, not its neighbour too")
{
    using namespace std::chrono_literals;
    lists.AddSymbolList("B", "乙", "2412.TW");
    lists.AddSymbolList("C", "丙", "2412.TW");
    WhenModal([](CWnd& dialog) {
        const auto pressed = std::chrono::steady_clock::now();
        // The click at 0 ms deletes "A", the one at 100 ms is ignored, and the one after a minute
        // deletes "B", which was selected in place of "A". The times are passed to CSeenPicture,
        // so the test doesn't really wait.
        for (const auto wait : {0ms, 100ms, 60'000ms}) {
            const CSeenPicture picture(pressed + wait, pressed + wait);
            dialog.SendMessage(WM_COMMAND, CCollectionsDlg::IDC_DELETE);
        }
        Press(dialog, IDOK);
    });
    CHECK(DoSymbolListUI(lists, &owner, "A"));
    CHECK(!lists.FindList("A"));
    CHECK(!lists.FindList("B"));
    CHECK(lists.FindList("C"));
}

TEST_CASE_FIXTURE(User, "a double click removes one symbol, and a further click the next")
{
    using namespace std::chrono_literals;
    lists.SetEntries("A", {"2330.TW", "2317.TW", "2412.TW"});
    WhenModal([](CWnd& dialog) {
        Choose(dialog, CCollectionsDlg::IDC_ENTRIES, "台積電");
        const auto pressed = std::chrono::steady_clock::now();
        // 0 ms removes 2330 and 100 ms is ignored. At 400 ms the click counts as a new one and
        // removes 2317, which leaves 2412.
        for (const auto wait : {0ms, 100ms, 400ms}) {
            const CSeenPicture picture(pressed + wait, pressed + wait);
            dialog.SendMessage(WM_COMMAND, CCollectionsDlg::IDC_REMOVE_ENTRIES);
        }
        Press(dialog, IDOK);
    });
    CHECK(DoSymbolListUI(lists, &owner, "A"));
    CHECK(Entries() == "2412.TW");
}

TEST_CASE_FIXTURE(User, "symbols are added to a list once; an import fills a new one")
{
    WhenModal([](CWnd& dialog) {
        KeepPicture(dialog, "add-symbols");
        PressKey(VK_RETURN);
    });
    // 2317 is in the list already, so of the two symbols only 2412 is appended. Enter accepts the
    // proposed list.
    CHECK(DoSymbolAddUI(lists, &owner, "2317.TW,2412.TW", "1,A"));
    CHECK(Entries() == "2330.TW,2317.TW,2412.TW");

    const Path file = market.GetFolder() / "codes.txt";
    // 1504 and 1504.TW are the same symbol, so the three lines give a list of two.
    REQUIRE(WriteFileAtomically(file, "1504\r\n2330\r\n1504.TW\r\n"));
    WhenModal([](CWnd& dialog) {
        WhenModal([](CWnd&) { PressKey(VK_RETURN); });  // the message that lists unknown codes
        PressKey(VK_RETURN);
        TypeText("乙");
        Press(dialog, IDOK);
    });
    CHECK(DoSymbolImportUI(lists, &owner, file).value_or("").ends_with("：乙"));
    CHECK(lists.GetLists().back().name == "乙");
    CHECK(lists.GetSymbolListIDs(lists.GetLists().back().id) == "1504.TW,2330.TW");

    REQUIRE(ExportSymbolLists(lists, {"A"}, file));  // exports to "codes.txt": an import ignores the extension
    // Makes "A" differ from its exported state. The import then can't treat it as the same list,
    // and adds the three exported symbols as a new list named "甲(1)".
    lists.SetEntries("A", {"2330.TW"});
    CHECK(DoSymbolImportUI(lists, &owner, file).value_or("").ends_with("：" + lists.FindList("A")->name + "(1)"));
    CHECK(lists.GetSymbolListIDs(lists.GetLists().back().id) == "2330.TW,2317.TW,2412.TW");
    // The list from the previous import now matches the file, so a repeated import adds nothing.
    // These imports of an exported file run without a script, as they open no dialog.
    CHECK(DoSymbolImportUI(lists, &owner, file).value_or("").Contains("沒有新增"));
}

TEST_CASE_FIXTURE(User, "the user is told once that a list has grown beyond 200 symbols")
{
    // One symbol repeated 199 times is enough, since the warning depends on the number of entries.
    lists.SetEntries("A", std::vector<CString>(199, "1504.TW"));
    int warnings = 0;
    const auto add = [&](cstr symbol) {
        WhenModal([&](CWnd&) {
            // The three additions start at 199, 200 and 201 entries. Just the second one passes
            // 200, so a message is expected, and answered, in that round alone.
            if (lists.FindList("A")->entries.size() == 200) {
                WhenModal([&](CWnd&) {
                    ++warnings;
                    PressKey(VK_RETURN);
                });
            }
            PressKey(VK_RETURN);
        });
        CHECK(DoSymbolAddUI(lists, &owner, symbol, "A"));
    };
    for (const char* symbol : {"2330.TW", "2317.TW", "2412.TW"})
        add(symbol);
    CHECK(warnings == 1);
    CHECK(lists.FindList("A")->entries.size() == 202);
}

TEST_CASE_FIXTURE(User, "a new column set gets columns, and fields that take turns in one")
{
    WhenModal([](CWnd& dialog) {
        TypeText("高低");
        Choose(dialog, CCollectionsDlg::IDC_OFFER, "最高");
        // Adds the field as a column of its own, after the two that a new set starts with.
        Press(dialog, CCollectionsDlg::IDC_ADD);
        Choose(dialog, CCollectionsDlg::IDC_OFFER, "最低");
        // Puts 最低 into the column of 最高 instead of a new one, which gives "8/9" in the field list
        // below.
        REQUIRE(ClickText(dialog, "加入同欄輪播(C)"));
        KeepPicture(dialog, "column-sets");
        Press(dialog, IDOK);
    });
    REQUIRE(DoTitleNewUI(titles, &owner));
    titles.Update();
    CHECK(titles.GetTitleList().back().GetName() == "高低");
    CHECK(titles.GetTitleList().back().GetFieldList() == "1,2,8/9");
}

TEST_CASE_FIXTURE(User, "lists and indicators are chosen from where the user stands")
{
    CListID list(ListType::User, "A");
    WhenModal([](CWnd& dialog) {
        // The dialog opens with list "A" marked. One step down leads to a sector, which DoSelectUI
        // writes back into `list`.
        PressKey(VK_DOWN);
        KeepPicture(dialog, "select-list");
        PressKey(VK_RETURN);
    });
    CHECK(DoSelectUI(lists, &owner, list));
    CHECK(lists.GetGroupName(GroupClass::Sectors, list.GetID()) == list.GetName());

    WhenModal([](CWnd&) { PressKey(VK_RETURN); });
    CHECK_FALSE(DoSearchIndi(&owner, InfoTable::Commodities, "").value().code.empty());
}

TEST_CASE_FIXTURE(User, "a list's name leads to no other folder when it is exported")
{
    REQUIRE(lists.AddSymbolList("B", "../x/y", "2330.TW"));
    WhenModal([](CWnd& dialog) {
        REQUIRE(ClickText(dialog, "../x/y"));
        PressKey(VK_SPACE);
        WhenModal([](CWnd& fileDialog) {
            // The slashes of the name have become hyphens, so the proposed name contains no path.
            CHECK(ShowsText(fileDialog, "..-x-y.velsl"));
            PressKey(VK_ESCAPE);
        });
        REQUIRE(ClickText(dialog, "匯出(S)"));
        // Cancelling the file dialog leaves the export dialog open, so it needs an Escape of its
        // own.
        PressKey(VK_ESCAPE);
    });
    DoSymbolExportUI(lists, &owner);
}
