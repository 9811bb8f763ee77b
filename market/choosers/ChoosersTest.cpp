/*
 * Tests the two ways of choosing symbols: the pair of drop-downs that offers lists, and the dialog
 * that edits a list row by row. The dialog works on Rows, a plain vector behind the table's
 * interface, so each command's effect can be read from its IDs. Keys are typed into the real
 * dialog from callbacks that run while it is modal.
 */
#include "market/choosers/SymbolEditDlg.h"
#include "market/choosers/SymbolGroupSelector.h"
#include "market/testing/TestMarket.h"
#include "platform/bars/ControlComboBox.h"
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"

namespace {

// Rows: a list of symbols without a window. Its cursor always stands on the last symbol.
struct Rows : IEditableSymbolRows {
    // With fewer than two symbols the last one is also the first, so the cursor can't move either
    // way.
    Cursor GetCursor() const override { return {ids.empty() ? CString() : ids.back(), ids.size() < 2, true}; }
    bool CanMoveSymbols() const override { return true; }
    void CursorUp() override {}
    void CursorDown() override {}
    void DeleteCursorSymbol() override { ids.pop_back(); }
    void MoveSymbolUp() override {}
    void MoveSymbolDown() override {}
    void InsertSymbolBefore(cstr) override {}
    void InsertSymbolAfter(cstr id) override { ids.push_back(id); }
    void ReplaceCursorSymbol(cstr id) override { ids.back() = id; }

    std::vector<CString> ids;
};

std::string EnabledButtons(const CWnd& dialog)
{
    std::string digits;
    // One digit for each button in the order of the IDs: up, down, delete, move up, move down,
    // search, add before, add after, replace.
    for (UINT id = CSymbolEditDlg::IDC_CURSOR_UP; id <= CSymbolEditDlg::IDC_REPLACE; ++id)
        digits += dialog.GetDlgItem(id)->IsWindowEnabled() ? '1' : '0';
    return digits;
}

}  // namespace

TEST_CASE_FIXTURE(CTestMarket, "the selector shows a list, and keeps it through a reload")
{
    CXTPControlComboBox categories, items;
    CSymbolGroupSelector selector(categories, items);
    const SymbolGroup& category = m_stocks.GetSymbolListMgr().GetGroups(GroupClass::Sectors).back();
    // A group's list ID joins the category's ID and its own with a comma.
    const CListID group(ListType::Group, category.id + "," + category.groups.back().id);

    selector.ShowList(Rankings::Yes, &group);
    CHECK(categories.GetEditText() == category.name);
    selector.Reload();
    CHECK(selector.GetSelectedListId() == group);

    categories.SetCurSel(0);
    // Picking another category selects its first list at once.
    selector.OnCategoryChanged();
    CHECK(selector.GetSelectedListId().ToString() == "1,KeloSYSLIST1");

    const CListID gone(ListType::Group, "GONE,TOO");
    selector.ShowList(Rankings::Yes, &gone);
    CHECK(categories.GetCurSel() == -1);
    CHECK(items.GetCount() == 0);
    // With nullopt no lists are offered, so even a known group leaves the categories empty.
    selector.ShowList(std::nullopt, &group);
    CHECK(categories.GetCount() == 0);

    CVELSymbolListMgr& lists = m_stocks.GetSymbolListMgr();
    const CListID toCome(ListType::User, "TO_COME");
    // The list doesn't exist yet, so it can't be selected. The selector has to remember it and
    // select it on the reload after it was added.
    selector.ShowList(Rankings::Yes, &toCome);
    lists.AddSymbolList("TO_COME", "to come", "2330.TW");
    selector.Reload();
    CHECK(selector.GetSelectedListId() == toCome);
}

TEST_CASE_FIXTURE(CTestMarket, "Enter adds a known code at once, but only shows what had to be searched")
{
    CTestWindow table;
    Rows rows;
    // The callback is set up before DoModal, which doesn't return until the dialog closes.
    WhenModal([&](CWnd& dialog) {
        // The list is empty: searching and both ways of adding work, but there is no row to move,
        // delete or replace.
        CHECK(EnabledButtons(dialog) == "000001110");
        TypeText("2317");
        PressKey(VK_RETURN);
        CHECK(EnabledButtons(dialog) == "001001111");
        CHECK(dialog.GetDlgItemText(CSymbolEditDlg::IDC_CURSOR_SYMBOL) == "2317 鴻海");

        TypeText("台積");
        // A part of a name opens the search dialog, and this inner callback accepts its choice.
        // That fills the field but leaves the list at one symbol, so a second Enter is needed to
        // add it.
        WhenModal([](CWnd&) { PressKey(VK_RETURN); });
        PressKey(VK_RETURN);
        CHECK(dialog.GetDlgItemText(CSymbolEditDlg::IDC_INPUT) == "2330 台積電");
        CHECK(rows.ids.size() == 1);
        KeepPicture(dialog, "edit-symbols");
        PressKey(VK_RETURN);
        // Two symbols with the cursor on the last: up and move up are now possible, down and move
        // down are not.
        CHECK(EnabledButtons(dialog) == "101101111");
        TypeText("2454");
        // 2454 is still in the field, and OK adds it before closing.
        Click(*dialog.GetDlgItem(IDOK));
    });
    CSymbolEditDlg(rows, &table).DoModal();
    CHECK(Join(rows.ids, ",") == "2317.TW,2330.TW,2454.TW");
}
