/*
 * Tests menus as plain values, as open windows driven by keys and mouse, and in where they are
 * placed. Track hands the test's action to WhenModal before it opens the menu, because
 * TrackPopupMenu returns only when the menu has closed. It then reads the owner's list of commands
 * to see what was chosen. Most tests share the items of SampleMenu, and CMenuOwner's message map
 * decides which of them are grey.
 */
#include "platform/menus/MenuTracker.h"
#include "platform/testing/WindowTesting.h"
#include "platform/windows/Monitors.h"
#include "tests/support/Testing.h"

namespace {

enum : UINT { ID_OPEN = 100, ID_LOCKED, ID_ORPHAN, ID_FAST, ID_SLOW };

class CMenuOwner : public CTestWindow {
public:
    // As the owner is a frame, commands without a handler turn grey.
    BOOL IsFrameWnd() const override { return TRUE; }

    // Counts the characters that reach this window; keys meant for an open menu must not add to
    // it.
    int m_characters = 0;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnCommandRun() {}
    void OnUpdateLocked(CCmdUI* state) { state->Enable(FALSE); }
    void OnUpdateFast(CCmdUI* state) { state->SetCheck(); }
    void OnCharacter() { ++m_characters; }
};

// ID_ORPHAN has no entry here, so its item is grey without an update handler.
const MessageMap CMenuOwner::s_messages{&CWnd::s_messages,
                                        {
                                            {WM_CHAR, &CMenuOwner::OnCharacter},
                                            {Command{ID_OPEN, ID_LOCKED}, &CMenuOwner::OnCommandRun},
                                            {Command{ID_FAST, ID_SLOW}, &CMenuOwner::OnCommandRun},
                                            {UpdateCommand{ID_LOCKED}, &CMenuOwner::OnUpdateLocked},
                                            {UpdateCommand{ID_FAST}, &CMenuOwner::OnUpdateFast},
                                        }};

CMenu SampleMenu()
{
    CMenu menu;
    // Separates nothing and so is not shown, but it still counts as position 0, which makes
    // "Speed" position 5.
    menu.AppendMenu(MF_SEPARATOR);
    menu.AppendMenu(MF_STRING, ID_OPEN, "&Open\tCtrl+O");
    menu.AppendMenu(MF_STRING, ID_LOCKED, "&Locked");
    menu.AppendMenu(MF_STRING, ID_ORPHAN, "Orphan");
    menu.AppendMenu(MF_SEPARATOR);
    CMenu& speed = menu.AppendPopup("S&peed");
    speed.AppendMenu(MF_STRING, ID_FAST, "&Fast");
    speed.AppendMenu(MF_STRING, ID_SLOW, "&Slow");
    return menu;
}

// Opens the menu, runs `act`, and returns the command that the owner got; 0: none.
UINT Track(CMenuOwner& owner, const CMenu& menu, std::function<void(CWnd&)> act)
{
    // One owner serves several runs, so commands of an earlier run must go.
    owner.m_commands.clear();
    WhenModal(std::move(act));
    const CPoint at = owner.GetWindowRect().TopLeft() + CSize(20, 20);
    menu.TrackPopupMenu(TPM_LEFTALIGN, at.x, at.y, &owner);
    // The command is posted, so it reaches the owner only when messages are pumped.
    PumpMessages();
    return owner.m_commands.empty() ? 0 : owner.m_commands.back().id;
}

}  // namespace

TEST_CASE("items are found and changed by id in sub-menus, and a copy is a menu of its own")
{
    const CMenu original = SampleMenu();
    CMenu copy = original;
    // ID_SLOW is in the sub-menu, so the new item goes there, between Fast and Slow. Once Fast is
    // deleted it stands at position 0.
    CHECK(copy.InsertMenu(ID_SLOW, MF_STRING, 200, "Medium"));
    CHECK(copy.DeleteMenu(ID_FAST));
    CHECK_FALSE(copy.DeleteMenu(999));
    CHECK(copy.GetSubMenu(5)->GetMenuItemID(0) == 200);
    // The copy has a sub-menu of its own, so the original still begins with Fast.
    CHECK(original.GetSubMenu(5)->GetMenuItemID(0) == ID_FAST);
    CHECK(StripMnemonics("R&&D(&R)\tF2") == "R&D(R)");
    CHECK(AccessKeyOf("R&&D(&x)") == 'X');
}

TEST_CASE("keys walk a menu past grey items and into sub-menus")
{
    // In the second case the first Down selects Open and the next one passes Locked, Orphan and
    // the separator to reach Speed; Right opens it with Fast selected. In the third, Up starts
    // from the bottom at Speed. The grey item's access key runs nothing, so Escape has to close
    // the menu.
    struct {
        const char* what;
        std::vector<UINT> keys;
        UINT command;
    } cases[] = {
        {"first item", {VK_DOWN, VK_RETURN}, ID_OPEN},
        {"past the grey one and the one without handler", {VK_DOWN, VK_DOWN, VK_RIGHT, VK_RETURN}, ID_FAST},
        {"round the top", {VK_UP, VK_RETURN, VK_UP, VK_RETURN}, ID_SLOW},
        {"access keys", {'P', 'S'}, ID_SLOW},
        {"access key of a grey item", {'L', VK_ESCAPE}, 0},
        {"escape closes one level", {'P', VK_ESCAPE, 'O'}, ID_OPEN},
    };
    CMenuOwner owner;
    owner.SetFocus();
    for (const auto& c : cases) {
        INFO(c.what);
        CHECK(Track(owner, SampleMenu(), [&](CWnd&) { std::ranges::for_each(c.keys, [](UINT key) { PressKey(key); }); })
              == c.command);
    }
    // None of the keys above may have come through to the owner as a character, though it had the
    // focus.
    CHECK(owner.m_characters == 0);
}

TEST_CASE("the mouse chooses in a sub-menu, and a click outside chooses nothing")
{
    CMenuOwner owner;
    CHECK(Track(owner, SampleMenu(),
                [&](CWnd& menu) {
                    // A click on a grey item leaves the menu open, or the next click would find no
                    // "Speed".
                    ClickText(menu, "Locked");
                    ClickText(menu, "Speed");
                    KeepPicture(owner, "menu");
                    // The sub-menu is a top-level window of its own, here the first in the list.
                    ClickText(*CWnd::FromHandle(CWnd::GetTopLevelWindows().front()), "Slow");
                })
          == ID_SLOW);
    CHECK(Track(owner, SampleMenu(), [&](CWnd&) { Click(owner, {700, 500}); }) == 0);
}

TEST_CASE("a menu taller than the screen scrolls to its last item")
{
    CMenu menu;
    for (int row = 0; row < 300; ++row)
        menu.AppendMenu(MF_STRING, ID_OPEN, fmt::format("row {}", row));
    menu.AppendMenu(MF_STRING, ID_SLOW, "last");
    CMenuOwner owner;
    CHECK(Track(owner, menu,
                [](CWnd& shown) {
                    CHECK(shown.GetWindowRect().Height() <= GetMonitors().front().workArea.Height());
                    // The last row must be out of sight at first, or the End key would prove
                    // nothing.
                    CHECK_FALSE(ShowsText(shown, "last"));
                    PressKey(VK_END);
                    // If the click finds no such row, Escape closes the menu, so that the test
                    // fails and does not hang.
                    if (!ClickText(shown, "last"))
                        PressKey(VK_ESCAPE);
                })
          == ID_SLOW);
}

TEST_CASE("a menu closes when its owner is destroyed")
{
    CMenuOwner owner;
    // Tracking has to return by itself here, as no key or click closes the menu.
    CHECK(Track(owner, SampleMenu(), [&](CWnd&) { owner.DestroyWindow(); }) == 0);
}

TEST_CASE("a dialog that opens over a menu gets the keys, and the menu is gone")
{
    CMenuOwner owner;
    CHECK(Track(owner, SampleMenu(),
                [](CWnd& menu) {
                    // Selects Open, so a Return that went to the menu by mistake would run ID_OPEN
                    // and the result would not be 0.
                    PressKey(VK_DOWN);
                    CMenuOwner dialog;
                    // Runs inside the dialog's own modal loop, which is started below.
                    WhenModal([&](CWnd&) {
                        CHECK_FALSE(menu.IsWindowVisible());
                        dialog.SetFocus();
                        PressKey(VK_RETURN);
                        CHECK(dialog.m_characters == 1);
                        // Ends that loop; the 1 is what RunModalLoop returns.
                        dialog.EndModalLoop(1);
                    });
                    CHECK(dialog.RunModalLoop() == 1);
                })
          == 0);
}

TEST_CASE("a menu stays on the screen and off its button")
{
    const CRect screen(0, 0, 1000, 800);
    // The menu goes below its anchor if it fits. In the second case 770 + 300 passes 800, so it
    // ends at the anchor's top, 770 - 300 = 470, and its left edge moves to 1000 - 200 = 800. The
    // too tall one is cut at 800. At the point, 400 + 600 and 400 - 600 both leave the screen, so
    // it moves up to 800 - 600 = 200.
    struct {
        const char* what;
        CSize size;
        CRect anchor, place;
    } cases[] = {
        {"below", {200, 300}, {10, 0, 60, 30}, {10, 30, 210, 330}},
        {"above, shifted left", {200, 300}, {950, 770, 1000, 800}, {800, 470, 1000, 770}},
        {"too tall", {200, 2000}, {10, 0, 60, 30}, {10, 30, 210, 800}},
        {"at a point with room on neither side", {200, 600}, {10, 400, 10, 400}, {10, 200, 210, 800}},
    };
    for (const auto& c : cases) {
        INFO(c.what);
        CHECK(CMenuTracker::PlaceMenu(c.size, c.anchor, 0, screen) == c.place);
    }
}
