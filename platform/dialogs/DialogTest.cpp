/*
 * Works dialogs, message boxes, sheets and file and colour windows with keys and clicks, as a user
 * would, and checks what they answer. A modal call returns only when its window closes, so a test
 * first hands WhenModal a function that acts while the window is open, and checks the result after
 * the call. Where a key opens a second box, a nested WhenModal has to be set before that key is
 * pressed. The two classes and ThreePages supply a dialog with a range check and pages that can
 * refuse.
 */
#include "platform/controls/XTButton.h"
#include "platform/dialogs/ColorDialog.h"
#include "platform/dialogs/FileDialog.h"
#include "platform/dialogs/MessageBox.h"
#include "platform/dialogs/PropertySheet.h"
#include "platform/testing/WindowTesting.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/SeenPicture.h"
#include "tests/support/Testing.h"

namespace {

constexpr UINT IDD_ROTATION = 25183, IDD_RENAME = 221, IDD_GENERAL_PAGE = 219, IDD_ADVANCED_PAGE = 220,
               IDD_MARKETS_PAGE = 223;
constexpr int offRadio = 1196, onRadio = 1197, firstEdit = 1121;

// A small dialog with data exchange: a pair of radio buttons, where m_mode is 0 for offRadio and 1
// for onRadio, and a number from 3 to 180.
class CRotationDlg : public CDialog {
public:
    CRotationDlg()
        : CDialog(IDD_ROTATION)
    {
    }

    int m_mode = 0;
    int m_seconds = 5;
    CXTButton m_ok;

protected:
    void DoDataExchange(CDataExchange* exchange) override
    {
        DDX_Control(exchange, IDOK, m_ok);
        DDX_Radio(exchange, offRadio, m_mode);
        DDX_Text(exchange, firstEdit, m_seconds);
        // Names no control, so it has to come directly after the DDX_Text of the field that it
        // checks.
        DDV_MinMaxInt(exchange, m_seconds, 3, 180);
    }
};

// A page whose answers the test sets from outside, also while the sheet is open.
class CTestPage : public CPropertyPage {
public:
    using CPropertyPage::CPropertyPage;

    BOOL OnKillActive() override { return m_letsGo; }
    // The comma counts the call first and then returns m_applies, so that refused calls count too.
    BOOL OnApply() override { return ++m_applied, m_applies; }
    LRESULT OnWizardNext() override { return m_next; }

    bool m_letsGo = true;
    bool m_applies = true;
    int m_applied = 0;
    // 0 leads to the page that follows, and the id of a template to the page made from it.
    LRESULT m_next = 0;
};

// The sheet holds pointers to the pages and the host. It is declared last, so that it is made
// after them and destroyed before them.
struct ThreePages {
    ThreePages()
    {
        for (CTestPage* page : {&first, &second, &third})
            sheet.AddPage(page);
    }

    CTestWindow host;
    CTestPage first{IDD_GENERAL_PAGE}, second{IDD_ADVANCED_PAGE}, third{IDD_MARKETS_PAGE};
    CPropertySheet sheet{"設定", &host};
};

int FocusId()
{
    return CWnd::GetFocus() ? CWnd::GetFocus()->GetDlgCtrlID() : 0;
}

}  // namespace

TEST_CASE("every template makes a dialog, and an unknown one none")
{
    CTestWindow host({1400, 900});
    // Takes its ids from the templates themselves, so that a new one is tested without a change
    // here.
    for (const UINT id : ListDialogTemplates()) {
        INFO(id);
        CDialog dialog;
        REQUIRE(dialog.Create(id, &host));
        dialog.ShowWindow(SW_SHOW);
        // Each entry of the template has to become exactly one direct child.
        CHECK(dialog.GetChildren().size() == LoadDialogTemplate(id)->controls.size());
        KeepPicture(dialog, fmt::format("dialog-{}", id));
    }
    CHECK(CDialog(19999).DoModal() == -1);
}

TEST_CASE("a dialog is worked by keys, and stays open over a value out of range")
{
    CTestWindow host;
    CRotationDlg dialog;
    // The radio button moves from "off" to "on" by the arrow alone, which also chooses it. Tab
    // then selects the whole field, so that "181" replaces the 5 instead of being added to it.
    WhenModal([&](CWnd&) {
        CHECK_FALSE(host.IsWindowEnabled());
        CHECK(FocusId() == offRadio);
        PressKey(VK_DOWN);
        CHECK(dialog.GetCheckedRadioButton(offRadio, onRadio) == onRadio);
        PressKey(VK_TAB);
        TypeText("181");
        // Set before Enter is pressed, because 181 is above the limit of 180 and the message box
        // comes up within that key press.
        WhenModal([](CWnd& box) {
            CHECK(ShowsText(box, "3 到 180"));
            KeepPicture(box, "message-box");
            PressKey(VK_RETURN);
        });
        PressKey(VK_RETURN);
        // The refused field has the focus again with its text selected, so "60" replaces "181".
        CHECK(FocusId() == firstEdit);
        TypeText("60");
        PressKey('K', WithAlt);
    });
    CHECK(dialog.DoModal() == IDOK);
    CHECK(dialog.m_mode == 1);
    CHECK(dialog.m_seconds == 60);
    CHECK(CWnd::GetActiveWindow() == &host);

    // The same object is shown a second time: m_ok has to take over the new button, and the field
    // gets the 60 kept in m_seconds. Destroying the owner then ends the dialog like Cancel.
    WhenModal([&](CWnd&) {
        CHECK(dialog.GetDlgItem(IDOK) == &dialog.m_ok);
        CHECK(dialog.GetDlgItemText(firstEdit) == "60");
        host.DestroyWindow();
    });
    CHECK(dialog.DoModal() == IDCANCEL);
}

TEST_CASE("a dialog that the user asks for comes up above pinned windows, also when it isn't modal")
{
    CTestWindow host, pinned;
    pinned.SetWindowPos(&CWnd::wndTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
    CDialog dialog;
    REQUIRE(dialog.Create(IDD_RENAME, &host));
    dialog.BringUp();
    CHECK(TopmostShownWindow() == &dialog);
    CHECK(CWnd::GetActiveWindow() == &dialog);
}

TEST_CASE("a question stays above a window that is pinned while it waits")
{
    CTestWindow host, other;
    WhenModal([&](CWnd& box) {
        // SWP_NOACTIVATE leaves the box active, so that Escape reaches it afterwards.
        other.SetWindowPos(&CWnd::wndTopMost, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
        CHECK(TopmostShownWindow() == &box);
        PressKey(VK_ESCAPE);
    });
    MessageBox(&host, "確定離開？", "", MB_OK);
}

TEST_CASE("a message box answers its default to Enter, and the safe choice to Escape")
{
    // Escape gives No where there is no Cancel, and OK where that is the only button.
    // MB_DEFBUTTON2 moves Enter to the second button, but leaves the letter Y with Yes.
    const struct {
        UINT type;
        UINT key;
        int answer;
    } cases[] = {
        {MB_OK, VK_ESCAPE, IDOK},
        {MB_YESNO, VK_RETURN, IDYES},
        {MB_YESNO | MB_DEFBUTTON2, VK_RETURN, IDNO},
        {MB_YESNO, VK_ESCAPE, IDNO},
        {MB_YESNO | MB_DEFBUTTON2, 'Y', IDYES},
        {MB_RETRYCANCEL, VK_ESCAPE, IDCANCEL},
    };
    CTestWindow host;
    for (const auto& c : cases) {
        INFO(c.type, " ", c.key);
        WhenModal([&](CWnd&) { PressKey(c.key); });
        CHECK(MessageBox(&host, "確定離開？", "", c.type) == c.answer);
    }
}

TEST_CASE("a key that was held before a box came up does not answer it")
{
    CTestWindow host;
    WhenModal([](CWnd& box) {
        const std::pair<UINT, UINT> held[] = {{WM_KEYDOWN, VK_RETURN}, {WM_KEYDOWN, VK_ESCAPE}, {WM_KEYDOWN, VK_SPACE},
                                              {WM_KEYDOWN, VK_TAB},    {WM_KEYDOWN, VK_LEFT},   {WM_SYSKEYDOWN, 'Y'}};
        for (const auto& [message, key] : held) {
            // The low word is a repeat count of 1, and the high word holds KF_REPEAT, the bit by
            // which HandleDialogKey knows a held key. The release follows, since a button may act
            // on that.
            CWnd::GetFocus()->PostMessage(message, key, MAKELPARAM(1, KF_REPEAT));
            CWnd::GetFocus()->PostMessage(WM_KEYUP, key, 1);
        }
        PumpMessages();
        REQUIRE(box.IsWindowVisible());
        // A fresh Enter does count, and gets No, the default.
        PressKey(VK_RETURN);
    });
    CHECK(MessageBox(&host, "確定刪除？", "", MB_YESNO | MB_DEFBUTTON2) == IDNO);
}

TEST_CASE("what was pressed before a box could be read does not answer it")
{
    CTestWindow host;
    WhenModal([](CWnd& box) {
        const auto shown = std::chrono::steady_clock::now();
        // Each round continues with the same box. The moment is passed to CSeenPicture as a value,
        // so the test doesn't have to wait for five seconds.
        for (const auto& [wait, isAnswer] : {std::pair{300, false}, {600, false}, {5000, true}}) {
            // After 600 ms the user has had time to aim at the box, but is still typing for the window that he used
            // before.
            const CSeenPicture picture(shown, shown + std::chrono::milliseconds(wait));
            PressKey('Y');
            // ContinueModal is true as long as the box stays open, which has to be so until the
            // last round.
            REQUIRE(box.ContinueModal() == !isAnswer);
            if (!isAnswer)
                PressKey(VK_RETURN);
            // A click is tried at 300 ms only. At 600 ms it could already be aimed at the box.
            if (wait < 500)
                Click(*box.GetDlgItem(IDNO));
            REQUIRE(box.ContinueModal() == !isAnswer);
        }
    });
    CHECK(MessageBox(&host, "確定刪除？", "", MB_YESNO) == IDYES);
}

TEST_CASE("what is typed for the window behind a question does not answer it")
{
    CTestWindow host;
    WhenModal([](CWnd& box) {
        const auto shown = std::chrono::steady_clock::now();
        const CSeenPicture picture(shown, shown + std::chrono::milliseconds(100));
        // A "+" means that the next character is pressed with Alt, so "+B" is Alt+B, which belongs
        // to no button here. The rest is typed plainly, with Enter, Tab, Space and a "y", and the
        // box has to outlast each key.
        for (const char* key = "1504\r+B57\t\r2y\r "; *key; ++key) {
            *key == '+' ? PressKey(*++key, WithAlt) : TypeText(CString(1, *key));
            REQUIRE(box.ContinueModal());
        }
        // The named key answers although the picture is only 100 ms old.
        PressKey('Y', WithAlt);
    });
    CHECK(MessageBox(&host, "仍要另外送出？", "", MB_YESNO | MB_NAMEDANSWERS) == IDYES);
}

TEST_CASE("a message inside a window fits into it, and takes no keys from other windows")
{
    CTestWindow host, other;
    host.SetWindowPos(nullptr, 0, 0, 400, 300, SWP_NOMOVE | SWP_NOZORDER);
    other.SetFocus();
    int answer = 0;
    CString text;
    // A hundred lines don't fit into a window 300 pixels high, yet the buttons have to remain
    // within reach.
    for (int line = 0; line < 100; ++line)
        text += "確定離開？\n";
    // This call doesn't wait for the answer, which comes later through the function. Until then
    // `answer` stays 0.
    const auto message =
        ShowMessageInside(host, text, MB_YESNO | MB_NAMEDANSWERS, [&](int button) { answer = button; });
    CHECK(other.HasFocus());
    CHECK(message->GetDlgItem(IDYES)->GetWindowText() == "是");  // it has no keys yet
    const CRect button = message->GetDlgItem(IDYES)->GetWindowRect();
    // The part that two rectangles share equals the button only if the button lies wholly inside
    // the host.
    CHECK((button & host.GetWindowRect()) == button);

    // A click near the corner, beside the buttons, brings the focus into the message. From then on
    // its labels name their keys, until the focus leaves again.
    Click(*message, {2, 2});
    CHECK(message->IsChild(CWnd::GetFocus()));
    CHECK(message->GetDlgItem(IDYES)->GetWindowText() == "是 Alt+&Y");
    other.SetFocus();
    CHECK(message->GetDlgItem(IDYES)->GetWindowText() == "是");
    message->SetFocus();
    for (const UINT key : {VK_RETURN, VK_SPACE, UINT{'Y'}})
        PressKey(key);
    // Tab is given to PreTranslateMessage directly, to see from its result that the message takes
    // the key for itself.
    MSG tab{CWnd::GetFocus()->GetSafeHwnd(), WM_KEYDOWN, VK_TAB};
    CHECK(message->PreTranslateMessage(&tab));
    CHECK(answer == 0);
    PressKey('Y', WithAlt);
    CHECK(answer == IDYES);
}

TEST_CASE("controls follow their anchors, and the size comes back next time")
{
    // Lies outside the loop, so that the second dialog finds the size that the first one stored.
    // Being fresh, it holds no size from earlier runs.
    const CFreshDataFolder folder;
    CTestWindow host;
    for (const bool isFirstTime : {true, false}) {
        CXTResizeDialog dialog;
        dialog.Create(IDD_RENAME, &host);
        const CRect edit = dialog.GetDlgItemRect(firstEdit);
        const CSize size = dialog.GetWindowRect().Size();
        // Both anchors are at the top: the left edge stays, the right edge follows the width, and
        // the extra 50 pixels of height change nothing.
        dialog.SetResize(firstEdit, SZ_TOP_LEFT, SZ_TOP_RIGHT);
        dialog.LoadPlacement("Rename");
        // The second dialog isn't resized here, so the check below holds for it only if
        // LoadPlacement brought the size back.
        if (isFirstTime)
            dialog.MoveWindow({CPoint(), size + CSize(101, 50)});
        CHECK(dialog.GetDlgItemRect(firstEdit) == CRect(edit.left, edit.top, edit.right + 101, edit.bottom));
        dialog.DestroyWindow();
    }
}

TEST_CASE("a sizable dialog that is wider than the screen comes up as wide as that")
{
    CTestWindow host;
    CXTResizeDialog dialog;
    REQUIRE(dialog.CreateIndirect({.frame = DialogFrame::Resizable, .width = 5000, .height = 100}, &host));
    CHECK(dialog.GetWindowRect().Width() == GetMonitors().front().workArea.Width());
}

TEST_CASE("a sheet makes its pages as they are shown, and a refusing page holds it")
{
    ThreePages pages;
    WhenModal([&](CWnd& sheet) {
        KeepPicture(sheet, "sheet");
        // The second page has no window until it is first shown.
        CHECK_FALSE(pages.second.m_hWnd);
        pages.first.m_letsGo = false;
        PressKey(VK_TAB, WithControl);
        CHECK(pages.sheet.GetActiveIndex() == 0);

        // Now the page lets go but refuses to apply. The second page can be shown, but Enter
        // doesn't close the sheet and leads back to the page that refused.
        pages.first.m_letsGo = true;
        pages.first.m_applies = false;
        Click(*pages.sheet.GetTabControl(), pages.sheet.GetTabControl()->GetItemRect(1).CenterPoint());
        CHECK(pages.second.IsWindowVisible());
        PressKey(VK_RETURN);
        CHECK(pages.sheet.GetActiveIndex() == 0);
        pages.first.m_applies = true;
        ClickText(sheet, "確定");
    });
    CHECK(pages.sheet.DoModal() == IDOK);
    // One call, not two: at the first attempt the first page refused before the second was asked.
    // The third page was never shown and so isn't applied.
    CHECK(pages.second.m_applied == 1);
    CHECK(pages.third.m_applied == 0);
}

TEST_CASE("a wizard goes where its page says, and finishes on the last")
{
    ThreePages pages;
    pages.sheet.SetWizardMode();
    // Leads from the first page straight to the third, past the second.
    pages.first.m_next = IDD_MARKETS_PAGE;
    WhenModal([&](CWnd& wizard) {
        KeepPicture(wizard, "wizard");
        CHECK_FALSE(wizard.GetDlgItem(ID_WIZBACK)->IsWindowEnabled());
        PressKey(VK_RETURN);
        CHECK(pages.sheet.GetActivePage() == &pages.third);
        ClickText(wizard, "完成");
    });
    CHECK(pages.sheet.DoModal() == ID_WIZFINISH);
}

TEST_CASE("the file dialog filters, walks into folders and out, and asks before it replaces")
{
    constexpr int upButton = 1101;
    const CFreshDataFolder folder;
    // The capitals in "mine.CSV" show that the filter "*.csv" ignores case.
    for (const char* name : {"lists/mine.CSV", "lists/old.csv", "lists/note.txt"})
        REQUIRE(WriteFileAtomically(folder / name, "x"));
    CTestWindow host;
    CFileDialog dialog(FALSE, "csv", "", OFN_OVERWRITEPROMPT, "CSV|*.csv||", &host);
    dialog.SetInitialDir(folder.GetPath());
    WhenModal([&](CWnd& window) {
        DoubleClick(window, FindPaintedText(window, "lists")->rect.CenterPoint());
        KeepPicture(window, "file-dialog");
        CHECK(ShowsText(window, "mine.CSV"));
        CHECK_FALSE(ShowsText(window, "note.txt"));
        // Back out of the folder, and in again by keys: the click selects it and Enter opens it.
        Click(*window.GetDlgItem(upButton));
        REQUIRE(ClickText(window, "lists"));
        PressKey(VK_RETURN);
        PressKey('N', WithAlt);
        TypeText("old");
        // "old" gets the extension csv and meets an existing file. Enter gives the question its
        // default answer, which replaces nothing, so the dialog stays open for "new".
        WhenModal([](CWnd&) { PressKey(VK_RETURN); });
        PressKey(VK_RETURN);
        TypeText("new");
        PressKey(VK_RETURN);
    });
    CHECK(dialog.DoModal() == IDOK);
    CHECK(dialog.GetPathName() == (folder / "lists/new.csv").string());

    const CString taken = (folder / "lists/note.txt").string();
    CFileDialog download(FALSE, "", taken, OFN_OVERWRITEPROMPT | OFN_NEWNAME, "", &host);
    // The proposed name is taken. With OFN_NEWNAME the dialog offers "note(1).txt" instead, so a
    // single Enter is enough and no question comes up.
    WhenModal([](CWnd&) { PressKey(VK_RETURN); });
    CHECK(download.DoModal() == IDOK);
    CHECK(download.GetPathName() == (folder / "lists/note(1).txt").string());
}

TEST_CASE("the file dialog opens several files if it may")
{
    const CFreshDataFolder folder;
    // One name contains spaces and a quotation mark, which must not split it when several names
    // are chosen.
    for (const char* name : {"sub/x.txt", "a.txt", "b 27\" c.txt", "d.txt"})
        REQUIRE(WriteFileAtomically(folder / name, "x"));
    const CString first = (folder / "a.txt").string(), last = (folder / "d.txt").string();
    // In each case "a.txt" is clicked first and "d.txt" second, with `held` down. Without
    // OFN_ALLOWMULTISELECT the second click replaces the first choice even with Ctrl; with it,
    // Ctrl adds one file and Shift takes those between as well.
    const struct {
        DWORD flags;
        HeldKeys held;
        std::vector<CString> chosen;
    } cases[] = {
        {0, WithControl, {last}},
        {OFN_NEEDSBUTTON, NoKey, {last}},
        {OFN_ALLOWMULTISELECT, NoKey, {last}},
        {OFN_ALLOWMULTISELECT, WithControl, {first, last}},
        {OFN_ALLOWMULTISELECT, WithShift, {first, (folder / "b 27\" c.txt").string(), last}},
    };
    for (const auto& [flags, held, chosen] : cases) {
        CAPTURE(flags);
        CAPTURE(held);
        CTestWindow host;
        CFileDialog dialog(TRUE, "", "", flags, "", &host);
        dialog.SetInitialDir(folder.GetPath());
        WhenModal([&](CWnd& window) {
            Click(window, FindPaintedText(window, "a.txt")->rect.CenterPoint());
            // With OFN_NEEDSBUTTON a double click must not close the dialog, or the click on
            // "d.txt" would come too late.
            if (flags == OFN_NEEDSBUTTON)
                DoubleClick(window, FindPaintedText(window, "a.txt")->rect.CenterPoint());
            Click(window, FindPaintedText(window, "d.txt")->rect.CenterPoint(), held);
            PressKey(VK_RETURN);
        });
        CHECK(dialog.DoModal() == IDOK);
        CHECK(dialog.GetPathNames() == chosen);
    }
}

TEST_CASE("a colour is typed or pointed at")
{
    constexpr int shadeField = 1151;
    CTestWindow host;
    CColorDialog dialog(RGB(10, 20, 200), &host);
    WhenModal([&](CWnd& window) {
        // The typing goes to the red value, which has the focus at the start and changes from 10
        // to 20.
        TypeText("20");
        CHECK(dialog.GetColor() == RGB(20, 20, 200));
        KeepPicture(window, "color-dialog");
        const CRect field = dialog.GetDlgItemRect(shadeField);
        // The right edge is exclusive, hence the 1. This corner holds the pure form of the hue, so
        // the blue of (20, 20, 200) becomes (0, 0, 255).
        Click(window, {field.right - 1, field.top});
        PressKey(VK_RETURN);
    });
    CHECK(dialog.DoModal() == IDOK);
    CHECK(dialog.GetColor() == RGB(0, 0, 255));
}
