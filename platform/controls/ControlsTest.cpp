/*
 * Drives real control windows by mouse and keys, and checks both their state and what their owner
 * is told. Each test case makes its own CHost as parent, reads the reports collected in
 * m_commands, and may step in through m_answer. Key helpers name no window, so a click or SetFocus
 * has to bring the focus to the right control first. The host is declared before its controls, so
 * it is destroyed after them.
 */
#include "platform/controls/Button.h"
#include "platform/controls/CheckListBox.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/DateTimeCtrl.h"
#include "platform/controls/ListCtrl.h"
#include "platform/controls/ScrollBar.h"
#include "platform/controls/SpinButtonCtrl.h"
#include "platform/controls/ToolTipCtrl.h"
#include "platform/controls/TreeCtrl.h"
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"

namespace {

constexpr UINT controlId = 7;
constexpr CRect fieldRect(10, 10, 210, 40);
constexpr CRect listRect(10, 10, 310, 160);

// A parent window whose messages a test can see, and answer by m_answer.
class CHost : public CTestWindow {
public:
    int CountEvents(int code) const
    {
        // Only notices with controlId count; a second control in the same host needs another id to
        // stay out of the sum.
        return static_cast<int>(std::ranges::count(m_commands, Notice{controlId, code}));
    }

    std::function<LRESULT(UINT message, WPARAM, LPARAM)> m_answer;

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override
    {
        // A result other than 0 ends the message here, so the base class never sees it. An answer
        // that only wants to watch must return 0.
        const LRESULT own = m_answer ? m_answer(message, wParam, lParam) : 0;
        return own ? own : CTestWindow::WindowProc(message, wParam, lParam);
    }
};

template <class Record>
Record* NoticeOf(int code, UINT message, LPARAM lParam)
{
    // The message is tested first, because lParam points to an NMHDR only with WM_NOTIFY. The
    // caller must name the record type that belongs to `code`.
    return message == WM_NOTIFY && FromParam<NMHDR>(lParam)->code == code ? FromParam<Record>(lParam) : nullptr;
}

}  // namespace

TEST_CASE("a button clicks only when released over it, and may be deleted by its click")
{
    CHost host;
    auto button = std::make_unique<CButton>();
    button->Create("送出", WS_VISIBLE, fieldRect, &host, controlId);
    // The button is 30 pixels high, so a release at y = 100 is well outside it. The press has
    // still given it the focus, which is why the space key below reaches it.
    Drag(*button, {5, 5}, {5, 100});
    CHECK(host.CountEvents(BN_CLICKED) == 0);
    PressKey(VK_SPACE);
    CHECK(host.CountEvents(BN_CLICKED) == 1);

    // The comma expression deletes the button inside its own report and then answers 1, so that
    // the message goes no further.
    host.m_answer = [&](UINT message, WPARAM, LPARAM) { return message == WM_COMMAND ? (button.reset(), 1) : 0; };
    // The click aims at a point of the host, since a reference to the button would dangle once the
    // handler has deleted it.
    Click(host, fieldRect.CenterPoint());
    CHECK(button == nullptr);
}

TEST_CASE("a list takes the row that was clicked, or marked by keys and left by Enter or Tab; a click elsewhere only "
          "closes it")
{
    CHost host;
    CTestWindow other({200, 100});
    // Moved aside so that its button can be clicked without the host's window being in the way.
    other.SetWindowPos(&CWnd::wndTop, 500, 400, 0, 0, SWP_NOSIZE);
    CButton button, farButton;
    button.Create("下單", WS_VISIBLE, {10, 200, 110, 230}, &host, controlId + 1);
    farButton.Create("下單", WS_VISIBLE, {10, 10, 110, 40}, &other, controlId);
    CComboBox combo;
    combo.Create(WS_VISIBLE | CBS_DROPDOWNLIST, {10, 10, 210, 300}, &host, controlId);
    // The 290 pixels asked for make room for the list; the closed box is only as high as a text
    // field.
    CHECK(combo.GetWindowRect().Height() == 30);
    for (const char* text : {"ROD", "IOC", "FOK"})
        combo.AddString(text, text[0]);

    // Each case starts with row 0 chosen and the mark moved to row 1 by the Down key. Enter and
    // Tab therefore give 1, the click on FOK gives 2, and every other way out must bring back 0.
    const struct {
        const char* how;
        std::function<void()> leave;
        int chosen;
    } cases[] = {
        {"Enter", [] { PressKey(VK_RETURN); }, 1},
        {"Tab", [] { PressKey(VK_TAB); }, 1},
        {"a click on another row", [&] { ClickText(combo.GetListBox(), "FOK"); }, 2},
        {"Escape", [] { PressKey(VK_ESCAPE); }, 0},
        {"a second click on the box", [&] { Click(combo); }, 0},
        {"a click on a button", [&] { Click(button); }, 0},
        {"a double click on a button",
         [&] {
             DoubleClick(button, {5, 5});
         },
         0},
        {"a click into another window", [&] { Click(farButton); }, 0},
        {"the wheel elsewhere",
         [&] {
             TurnWheel(host, {300, 200}, -1);
         },
         0},
        {"another program", [&] { other.SetForegroundWindow(); }, 0},
    };
    for (const auto& c : cases) {
        INFO(c.how);
        // The last way out of the list may have put the other window in front, so the host has to
        // be fetched back.
        host.SetForegroundWindow();
        combo.SetCurSel(0);
        // Cleared after SetCurSel, so that only what follows from the user's actions is counted.
        host.m_commands.clear();
        Click(combo);
        PressKey(VK_DOWN);
        MoveMouse(combo.GetListBox(), {20, 50});
        c.leave();
        CHECK_FALSE(combo.GetDroppedState());
        CHECK(combo.GetCurSel() == c.chosen);
        // The comparison yields 0 or 1: exactly one report if the choice has changed, none if it
        // went back to row 0.
        CHECK(host.CountEvents(CBN_SELCHANGE) == (c.chosen != 0));
        // The click that closes the list must be used up by that and not also press the button
        // under it.
        CHECK(std::ranges::count(host.m_commands, BN_CLICKED, &CTestWindow::Notice::code) == 0);
        CHECK(other.m_commands.empty());
    }
    // With the list closed, the same button takes a click again at once. The count is 1 because
    // the loop's last round left no click behind.
    Click(button);
    CHECK(std::ranges::count(host.m_commands, BN_CLICKED, &CTestWindow::Notice::code) == 1);

    CEdit field;
    field.Create(WS_VISIBLE, {10, 240, 110, 270}, &host, controlId + 2);
    Click(combo);
    Click(field);
    CHECK_FALSE(combo.GetDroppedState());
    CHECK(field.HasFocus());  // otherwise what is typed next would go on at the list
}

TEST_CASE("keys in quick succession choose the item that begins with them, one key again and again the next ones")
{
    // The search starts at "15". "3" goes to the next match, 30, and "33" steps on to 32, because
    // a repeated key means the next item. "ioc" shows that case does not matter. Nothing begins
    // with "1r", so in "1rod" the r must start a new word, which leads to ROD.
    const std::pair<const char*, const char*> cases[] = {{"32", "32"}, {"16", "16"},   {"3", "30"},
                                                         {"33", "32"}, {"ioc", "IOC"}, {"1rod", "ROD"}};
    for (const auto& [typed, chosen] : cases) {
        CAPTURE(typed);
        CHost host;
        CComboBox combo;
        combo.Create(WS_VISIBLE | CBS_DROPDOWNLIST, {10, 10, 210, 300}, &host, controlId);
        for (const char* text : {"10", "15", "16", "30", "32", "FOK", "IOC", "ROD"})
            combo.AddString(text);
        combo.SetCurSel(1);
        combo.SetFocus();
        TypeText(typed);
        CHECK(combo.GetLBText(combo.GetCurSel()) == chosen);

        // The list control gets the same items in the same order and has to give the same answers
        // as the combo box.
        CListCtrl list;
        list.Create(WS_VISIBLE | LVS_LIST, listRect, &host, controlId + 1);
        for (int index = 0; index < combo.GetCount(); ++index)
            list.InsertItem(index, combo.GetLBText(index));
        list.SelectItem(1);
        list.SetFocus();
        TypeText(typed);
        CHECK(list.GetItemText(list.GetNextItem(-1, LVNI_SELECTED)) == chosen);
    }
}

TEST_CASE("a mark in an open list stays until the program chooses anew; Escape goes back to that choice")
{
    CHost host;
    CComboBox combo;
    combo.Create(WS_VISIBLE | CBS_DROPDOWNLIST, {10, 10, 210, 300}, &host, controlId);
    for (const char* text : {"ROD", "IOC", "FOK"})
        combo.AddString(text);
    combo.SetCurSel(0);
    Click(combo);
    PressKey(VK_DOWN);
    // Row 0 is what was chosen when the list opened, so this call brings nothing new and the mark
    // stays on row 1.
    combo.SetCurSel(0);
    CHECK(combo.GetCurSel() == 1);
    // A different row is a new choice: it moves the mark, and it becomes the row to which Escape
    // returns. After the two keys Escape must therefore give 2, not the 0 from before the list
    // opened.
    combo.SetCurSel(2);
    PressKey(VK_DOWN);
    PressKey(VK_UP);
    PressKey(VK_ESCAPE);
    CHECK(combo.GetCurSel() == 2);
}

TEST_CASE("typing into a combo box leaves its list behind")
{
    CHost host;
    CComboBox combo;
    combo.Create(WS_VISIBLE | CBS_DROPDOWN, fieldRect, &host, controlId);
    combo.AddString("2330");
    combo.SetCurSel(0);
    combo.SetFocus();
    // SetCurSel also puts "2330" into the text field, but a change made by the program must not be
    // reported as typing.
    CHECK(host.CountEvents(CBN_EDITCHANGE) == 0);
    TypeText("15");
    CHECK(combo.GetWindowText() == "15");
    // No row reads "15", so the old choice must not linger beside the new text.
    CHECK(combo.GetCurSel() == CB_ERR);
    // With nothing chosen, Down takes the first row, and its text replaces what was typed.
    PressKey(VK_DOWN);
    CHECK(combo.GetWindowText() == "2330");
}

TEST_CASE("after a click into a combo box that is off, the keys change neither that nor the field before")
{
    CHost host;
    CEdit before;
    before.Create(WS_VISIBLE, {10, 100, 110, 130}, &host, controlId + 1);
    CComboBox combo;
    combo.Create(WS_VISIBLE | CBS_DROPDOWN, fieldRect, &host, controlId);
    for (const char* text : {"2330", "2317"})
        combo.AddString(text);
    combo.SetCurSel(0);
    combo.EnableWindow(FALSE);
    // This gives the focus to the field, so that the next click has something to take it away
    // from.
    Click(before);
    // A disabled window gets no mouse input; the click goes to its parent. It is therefore aimed
    // at the host, at the place where the combo box lies.
    Click(host, combo.GetRectInParent().CenterPoint());
    TypeText("15");
    PressKey(VK_DOWN);
    PressKey(VK_BACK);
    CHECK(combo.GetWindowText() == "2330");
    CHECK(before.GetWindowText().empty());
}

TEST_CASE("a list box keeps choice and checks with their items, and scrolls to the keys")
{
    CHost host;
    CCheckListBox list;
    list.Create(WS_VISIBLE | LBS_EXTENDEDSEL, listRect, &host, controlId);
    for (int i = 0; i < 50; ++i)
        list.AddString(fmt::format("item {}", i));
    // At x = 15 the click lands on the check mark of item 1, so it both checks and chooses that
    // row.
    Click(list, {15, list.GetItemRect(1).CenterPoint().y});
    Click(list, list.GetItemRect(3).CenterPoint(), WithShift);
    // Shift has extended the choice to rows 1 to 3. The insertion moves it to 2 to 4, and deleting
    // row 3 removes "item 2" from its middle, which leaves rows 2 and 3. The check travels with
    // "item 1" to row 2.
    list.InsertString(0, "first");
    list.DeleteString(3);
    CHECK(list.GetSelItems() == std::vector{2, 3});
    CHECK(list.GetCheck(2) == BST_CHECKED);
    CHECK(host.CountEvents(CLBN_CHKCHANGE) == 1);
    PressKey(VK_END);
    CHECK(ShowsText(list, "item 49"));
    list.ResetContent();
    CHECK(list.GetTopIndex() == 0);
}

TEST_CASE("a press in a list that was made before a row had gone chooses none of those that moved up")
{
    CHost host;
    CListCtrl list;
    list.Create(WS_VISIBLE | LVS_REPORT, listRect, &host, controlId);
    for (const char* name : {"a", "b", "c"})
        list.InsertItem(list.GetItemCount(), name);
    list.UpdateWindow();
    // The point is taken once and kept: it lies on "b" now, and on "c" after the first row has
    // been deleted.
    const CPoint second = list.GetItemRect(1).CenterPoint();
    const auto seen = std::chrono::steady_clock::now();
    const CSeenPicture picture(seen, seen + std::chrono::seconds(5));
    // This first click shows that the point works while the rows are still where they were seen.
    Click(list, second);
    CHECK(list.GetSelectedItems() == std::vector{1});
    list.DeleteItem(0);
    list.UpdateWindow();
    Click(list, second);
    // Row "c" now lies under the point but must not be chosen, and the earlier choice of "b" is
    // gone too.
    CHECK(list.GetSelectedCount() == 0);
}

TEST_CASE("a list control asks before it changes")
{
    CHost host;
    CListCtrl list;
    list.Create(WS_VISIBLE | LVS_REPORT | LVS_EDITLABELS, listRect, &host, controlId);
    list.InsertColumn(0, "name");
    list.InsertColumn(1, "code");
    for (const char* name : {"c", "a", "locked"})
        list.InsertItem(list.GetItemCount(), name);
    // The two codes read the answer in opposite ways. For LVN_ITEMCHANGING a non-zero result
    // forbids the change, so "locked" cannot be selected; for LVN_ENDLABELEDIT it accepts the
    // text, so everything but "bad" is taken. Other messages give 0 and pass through.
    host.m_answer = [&](UINT message, WPARAM, LPARAM lParam) -> LRESULT {
        if (const auto* change = NoticeOf<NMLISTVIEW>(LVN_ITEMCHANGING, message, lParam))
            return list.GetItemText(change->iItem) == "locked";
        const auto* edit = NoticeOf<NMLVDISPINFO>(LVN_ENDLABELEDIT, message, lParam);
        return edit && edit->text != "bad";
    };

    ClickText(list, "c");
    ClickText(list, "locked");
    // The refused click must also leave the earlier selection on "c" alone.
    CHECK(list.GetSelectedItems() == std::vector{0});
    for (const auto& [typed, key, kept] :
         {std::tuple{"bad", VK_RETURN, "c"}, {"x", VK_ESCAPE, "c"}, {"b", VK_RETURN, "b"}}) {
        PressKey(VK_F2);
        TypeText(typed);
        PressKey(key);
        CHECK(list.GetItemText(0) == kept);
    }
    // The names are now b, a, locked. Sorting moves "b" from row 0 to row 1, and the selection has
    // to go with it.
    list.SortItems([&](int first, int second) { return list.GetItemText(first) < list.GetItemText(second); });
    CHECK(list.GetSelectedItems() == std::vector{1});

    // The drag takes hold of the border between the columns at x = 100 and moves it by 40, so the
    // second column starts at 140.
    Drag(*list.GetHeaderCtrl(), {100, 10}, {140, 10});
    CHECK(list.GetSubItemRect(0, 1).left == 140);
}

TEST_CASE("a tree opens by keys, and a deleted branch hands the choice on")
{
    CHost host;
    CTreeCtrl tree;
    tree.Create(WS_VISIBLE, listRect, &host, controlId);
    const HTREEITEM stocks = tree.InsertItem("stocks");
    const HTREEITEM listed = tree.InsertItem("listed", stocks);
    const HTREEITEM futures = tree.InsertItem("futures");
    CHECK_FALSE(ShowsText(tree, "listed"));
    ClickText(tree, "stocks");
    // The first Right opens the branch, the second steps to its child.
    PressKey(VK_RIGHT);
    PressKey(VK_RIGHT);
    CHECK(tree.GetSelectedItem() == listed);

    // Deleting the branch removes its child as well, and the child was selected; the selection
    // passes to the next item that remains.
    tree.DeleteItem(stocks);
    CHECK(tree.GetSelectedItem() == futures);
    // The handle of the deleted child must be harmless: it yields an empty text, and nothing can
    // be inserted below it.
    CHECK(tree.GetItemText(listed).IsEmpty());
    CHECK(tree.InsertItem("orphan", listed) == 0);
}

TEST_CASE("a spin counts on from what its buddy shows, within its range")
{
    CHost host;
    CEdit edit;
    CSpinButtonCtrl spin;
    edit.Create(WS_VISIBLE, fieldRect, &host, 1);
    // UDS_AUTOBUDDY takes the window that comes just before the spin, so the edit has to be
    // created first.
    spin.Create(WS_VISIBLE | UDS_AUTOBUDDY | UDS_SETBUDDYINT | UDS_ARROWKEYS, {210, 10, 230, 40}, &host, controlId);
    spin.SetRange(3, 180);
    // The number is written into the edit without telling the spin, which must read it from there.
    // The click makes 180, the end of the range, so the Up key changes nothing and Down gives 179.
    edit.SetWindowText("179");
    Click(spin, {10, 5});
    PressKey(VK_UP);
    CHECK(edit.GetWindowText() == "180");
    PressKey(VK_DOWN);
    CHECK(edit.GetWindowText() == "179");

    // A busy program may read timer ticks before the release of the button. Such late ticks must not change the number.
    edit.SetWindowText("5");
    PressMouse(spin, {10, 5});
    // Sleeping without reading messages plays the busy program. The press itself counts once, from
    // 5 to 6, and the time that passes here must add nothing.
    std::this_thread::sleep_for(std::chrono::milliseconds(500));
    PumpMessages();
    ReleaseMouse(spin, {10, 5});
    CHECK(edit.GetWindowText() == "6");
    PressMouse(spin, {10, 5});
    // Here messages are read while the button is held, so the number must run on by itself from 6
    // to at least 9.
    CHECK(PumpUntil([&] { return spin.GetPos() >= 9; }));
    std::this_thread::sleep_for(std::chrono::milliseconds(40));
    PumpMessages();
    const CString shown = edit.GetWindowText();
    std::this_thread::sleep_for(std::chrono::milliseconds(500));
    PumpMessages();
    ReleaseMouse(spin, {10, 5});
    CHECK(edit.GetWindowText() == shown);
}

TEST_CASE("a scroll bar reports positions beyond 16 bits")
{
    CHost host;
    CScrollBar bar;
    bar.Create(WS_VISIBLE | SBS_VERT, {0, 0, 16, 200}, &host, controlId);
    // The highest position is nMax - nPage + 1 = 99999 - 100 + 1 = 99900, which does not fit into
    // 16 bits.
    const SCROLLINFO info{.nMax = 99999, .nPage = 100};
    bar.SetScrollInfo(&info);
    int position = 0;
    host.m_answer = [&](UINT message, WPARAM wParam, LPARAM) {
        // The position is all of wParam above the low word, so it is shifted out; HIWORD would cut
        // it to 16 bits.
        if (message == WM_VSCROLL && LOWORD(wParam) == SB_THUMBPOSITION)
            position = static_cast<int>(wParam >> 16);
        return 0;
    };
    Drag(bar, {8, 5}, {8, 199});
    CHECK(position == 99900);
}

TEST_CASE("a date is typed or picked, and is always one that exists")
{
    CHost host;
    CDateTimeCtrl picker;
    picker.Create(WS_VISIBLE, fieldRect, &host, controlId);
    picker.SetTime({20250131, 90000});
    picker.SetFocus();
    // The digits set the year 2024 and the month 02. The day 31 does not exist there, so it
    // becomes 29, the end of February in a leap year, and the time part stays.
    TypeText("202402");
    CHECK(picker.GetTime() == CTime(20240229, 90000));

    PressKey(VK_F4);
    CMonthCalCtrl& calendar = *picker.GetMonthCalCtrl();
    // The picked day lies in the month after the one just typed, so the click has to change the
    // month as well as the day.
    Click(calendar, calendar.GetDayRect(20240301).CenterPoint());
    CHECK(picker.GetWindowText() == "2024/03/01");
    CHECK_FALSE(calendar.IsWindowVisible());
}

TEST_CASE("a tip asks for its text when the pointer rests, and goes at a key")
{
    CHost host;
    CToolTipCtrl tips;
    tips.Create(&host);
    // A short delay keeps the test from waiting long for the tip.
    tips.SetDelayTime(TTDT_INITIAL, 10);
    // The empty text makes the tip ask for one by TTN_NEEDTEXT, and the 5 comes back as idFrom.
    tips.AddTool(&host, "", &fieldRect, 5);
    host.m_answer = [](UINT message, WPARAM, LPARAM lParam) {
        if (auto* request = NoticeOf<TOOLTIPTEXT>(TTN_NEEDTEXT, message, lParam))
            request->lpszText = fmt::format("tool {}", request->hdr.idFrom);
        return 0;
    };
    MoveMouse(host, fieldRect.CenterPoint());
    // REQUIRE ends the test here if no tip appears, since the checks below would mean nothing
    // without one.
    REQUIRE(PumpUntil([&] { return tips.IsWindowVisible(); }));
    CHECK(ShowsText(tips, "tool 5"));
    PressKey(VK_SHIFT);
    CHECK_FALSE(tips.IsWindowVisible());
}
