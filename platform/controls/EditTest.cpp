/*
 * Runs a CEdit in a small host window with simulated keys, clicks and input method text, then
 * checks its text, the clipboard and what is drawn. Field creates the window pair and gives the
 * edit the focus, which matters because TypeText and PressKey name no window. The clipboard
 * outlives a case, so cases that paste or read it fill it themselves first.
 */
#include "platform/controls/Edit.h"
#include "platform/core/ScopeExit.h"
#include "platform/system/Clipboard.h"
#include "platform/testing/WindowTesting.h"
#include "platform/windows/SeenPicture.h"
#include "tests/support/Testing.h"

namespace {

// The host is declared before the edit, so it exists when the edit is created and is destroyed
// after it.
struct Field {
    explicit Field(DWORD style, CSize size = {200, 30})
    {
        edit.Create(WS_VISIBLE | WS_BORDER | style, {CPoint(10, 10), size}, &host, 7);
        edit.SetFocus();
    }

    CTestWindow host{{400, 300}};
    CEdit edit;
};

}  // namespace

TEST_CASE("an edit takes only what its style and its limit allow")
{
    // The same text is typed character by character and then pasted in one piece, which may end
    // differently. With limit 5, typing "台積電a" reaches 4 bytes, refuses 電 and still takes "a",
    // while pasting stops at 電 and drops the rest.
    const struct {
        const char* what;
        DWORD style;
        int limit;
        const char* entered;
        const char* typed;
        const char* pasted;
    } cases[] = {
        {"anything", 0, 0, "台積電 2330", "台積電 2330", "台積電 2330"},
        {"a Chinese character counts two", 0, 5, "台積電a", "台積a", "台積"},
        {"digits", ES_NUMBER, 0, "1a2", "12", ""},
        {"capitals", ES_UPPERCASE, 0, "txo", "TXO", "TXO"},
        {"read-only", ES_READONLY, 0, "a", "", ""},
    };
    for (const auto& c : cases) {
        INFO(c.what);
        Field field(c.style);
        field.edit.SetLimitText(c.limit);
        TypeText(c.entered);
        CHECK(field.edit.GetWindowText() == c.typed);
        // Emptied first, since the typed text would otherwise use up the limit for the pasted one.
        field.edit.SetWindowText("");
        SetClipboardText(c.entered);
        PressKey('V', WithControl);
        CHECK(field.edit.GetWindowText() == c.pasted);
    }
}

TEST_CASE("of a whole log in the clipboard an edit takes only the beginning")
{
    Field field(0);
    // That is 1,048,576 characters of one byte each. No limit is set here, so the edit's own
    // default cuts them.
    SetClipboardText(CString(1 << 20, 'x'));
    PressKey('V', WithControl);
    CHECK(field.edit.GetWindowTextLength() == 30'000);
}

TEST_CASE("of several copied lines a field takes the first that has a text")
{
    Field field(0);
    SetClipboardText("\r\n2330\r\n2317");
    PressKey('V', WithControl);
    CHECK(field.edit.GetWindowText() == "2330");
}

TEST_CASE("a click into a field that has only just come up gives it the keys all the same")
{
    Field field(0);
    // Field has already focused the edit, so the focus is moved away to let the click bring it
    // back.
    field.host.SetFocus();
    const auto now = std::chrono::steady_clock::now();
    const CSeenPicture picture(now, now);
    Click(field.edit);
    CHECK(field.edit.HasFocus());
}

TEST_CASE("a window that has just come up by itself says that it takes no text yet")
{
    // Static, because a lambda that is turned into a plain function pointer cannot capture a local
    // variable.
    static int s_told;
    s_told = 0;
    const ScopedValue tell(
        s_tellOfMissedPress, +[](CWnd&) { ++s_told; });
    // Set before the field exists, so that its window comes up without an act of the user.
    const ScopedValue byItself(s_isSetOffByUser, false);
    Field field(0);
    const auto now = std::chrono::steady_clock::now();
    // With no time between the two moments the key is refused and told of. After 1000 ms it is
    // taken, and the count stays at 1.
    for (const auto& [wait, text] : {std::pair{0, ""}, {1000, "a"}}) {
        const CSeenPicture picture(now, now + std::chrono::milliseconds(wait));
        TypeText("a");
        CHECK(field.edit.GetWindowText() == text);
        CHECK(s_told == 1);
    }
}

TEST_CASE("keys move over, choose and delete whole characters, and undo goes back step by step")
{
    Field field(0);
    TypeText("買進 2330");
    PressKey(VK_HOME);
    PressKey(VK_RIGHT, WithShift);
    PressKey('X', WithControl);
    CHECK(GetClipboardText() == "買");
    PressKey(VK_END);
    // Ctrl+Backspace takes "2330", and the next two presses take the blank and 進, each as a step
    // of its own.
    PressKey(VK_BACK, WithControl);
    PressKey(VK_BACK);
    PressKey(VK_BACK);
    CHECK(field.edit.GetWindowText().IsEmpty());
    // The first four steps bring back what was deleted, the latest first. The typing itself makes
    // two steps, because the blank ends the first.
    for (const char* before : {"進", "進 ", "進 2330", "買進 2330", "買進 ", ""}) {
        PressKey('Z', WithControl);
        CHECK(field.edit.GetWindowText() == before);
    }
}

TEST_CASE("a note is undone sentence by sentence, and brought back")
{
    Field field(ES_MULTILINE);
    TypeText("壓力在此，量縮。buy 900");
    // The comma, the full stop and the blank each end a step, so there are four steps between five
    // texts.
    const char* steps[] = {"壓力在此，量縮。buy 900", "壓力在此，量縮。buy ", "壓力在此，量縮。", "壓力在此，", ""};
    for (const char* step : steps) {
        CHECK(field.edit.GetWindowText() == step);
        // The fifth press finds nothing left to undo and must leave the empty text alone. The same
        // holds for the last Ctrl+Y below.
        PressKey('Z', WithControl);
    }
    for (const char* step : std::views::reverse(steps)) {
        CHECK(field.edit.GetWindowText() == step);
        PressKey('Y', WithControl);
    }
    PressKey('Z', WithControl);
    PressKey('Z', WithControl | WithShift);
    CHECK(field.edit.GetWindowText() == steps[0]);
    PressKey('Z', WithControl);
    // Typing after an undo discards what could be redone, so the Ctrl+Y that follows must not
    // bring "900" back.
    TypeText("5");
    PressKey('Y', WithControl);
    CHECK(field.edit.GetWindowText() == "壓力在此，量縮。buy 5");
}

TEST_CASE("a double click chooses a whole price, or a code with its market")
{
    Field field(0);
    for (const char* text : {"-1,234.5", "AAPL.US"}) {
        field.edit.SetWindowText(text);
        DoubleClick(field.edit, {12, 15});
        PressKey('C', WithControl);
        CHECK(GetClipboardText() == text);
        Click(field.edit, {12, 15});  // the third click at the same place selects the whole text
        // An ordinary click would have dropped the selection and put the "3" among the old
        // characters.
        TypeText("3");
        CHECK(field.edit.GetWindowText() == "3");
    }
}

TEST_CASE("a password is neither shown nor copied")
{
    Field field(ES_PASSWORD);
    SetClipboardText("before");
    TypeText("secret");
    PressKey('A', WithControl);
    PressKey('C', WithControl);
    // Cut must not delete what it cannot copy, so the password has to survive this key.
    PressKey('X', WithControl);
    CHECK(GetClipboardText() == "before");
    CHECK(field.edit.GetWindowText() == "secret");
    CHECK(ShowsText(field.edit, "••••••"));
}

TEST_CASE("what the input method composes is shown at the caret, but is not yet text")
{
    Field field(0);
    TypeText("ab");
    PressKey(VK_LEFT);
    ComposeText("ㄊㄞ");
    CHECK(ShowsText(field.edit, "aㄊㄞb"));
    CHECK(field.edit.GetWindowText() == "ab");
    TypeText("台");
    CHECK(ShowsText(field.edit, "a台b"));
    TypeText("台");  // chosen from what the input method offers to go on with
    CHECK(ShowsText(field.edit, "a台台b"));

    // The banner belongs to an empty field. It must stay hidden while composed characters stand in
    // for the selected text.
    field.edit.SetCueBanner("代碼或名稱");
    field.edit.SetSel(0, -1);
    ComposeText("ㄉ");
    CHECK(ShowsText(field.edit, "ㄉ"));
    CHECK_FALSE(ShowsText(field.edit, "代碼"));
    // The selected text must not come back when the input method drops what was typed: Enter would take it.
    ComposeText("");
    CHECK(field.edit.GetWindowText().empty());
}

TEST_CASE("what is being composed stays in the field that is left")
{
    Field field(0);
    CEdit other;
    other.Create(0, {0, 40, 100, 60}, field.edit.GetParent(), 2);
    TypeText("a");
    ComposeText("台");
    // Leaving the field turns the composed character into text there.
    other.SetFocus();
    TypeText("台");  // some input methods send their text a second time after the focus has moved
    CHECK(field.edit.GetWindowText() == "a台");
    CHECK(other.GetWindowText().empty());
    CHECK(GetCompositionText().empty());
}

TEST_CASE("several lines break between words and keep the caret in sight")
{
    Field field(ES_MULTILINE, {120, 60});
    field.edit.SetWindowText("connecting somewhere\r\n\r\nend");
    // The lines are "connecting", "somewhere", the empty one and "end". The fourth does not fit
    // into the height.
    CHECK(field.edit.GetLineCount() == 4);
    CHECK(field.edit.GetLine(1) == "somewhere");
    CHECK_FALSE(ShowsText(field.edit, "end"));

    PressKey(VK_END, WithControl);
    CHECK(ShowsText(field.edit, "end"));
    PressKey(VK_UP);
    // On the empty line Delete takes "\r\n" as one character, which leaves three lines.
    PressKey(VK_DELETE);
    CHECK(field.edit.GetWindowText() == "connecting somewhere\r\nend");

    Click(field.edit, field.edit.PosFromChar(field.edit.LineIndex(2) + 1));
    TypeText("!");
    CHECK(field.edit.GetLine(2) == "e!nd");
}

TEST_CASE("a very long word is broken into lines at once")
{
    Field field(ES_MULTILINE, {120, 60});
    const auto begin = std::chrono::steady_clock::now();
    field.edit.SetWindowText(CString(200'000, 'W'));
    // The bound would be missed if each line were found by measuring all the text that remains.
    CHECK(std::chrono::steady_clock::now() - begin < std::chrono::seconds(3));
    // A thousand lines would mean 200 letters in each, far more than 120 pixels can hold.
    CHECK(field.edit.GetLineCount() > 1000);
}
