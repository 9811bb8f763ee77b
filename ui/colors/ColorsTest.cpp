/*
 * Drives the colour controls with simulated clicks and key presses, then checks the resulting
 * colour and the notices that reach the host window. The steps of a case build on each other: a
 * click opens a popup, Topmost finds it, and the next input works in it. The host gathers notices
 * from the start, so the comparison at the end covers the whole case.
 */
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"
#include "ui/colors/ColorListCtrl.h"
#include "ui/colors/ColorPicker.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT CONTROL_ID = 7;

// Takes the first visible window in the order of GetTopLevelWindows, and throws if there is none,
// so a popup that failed to open ends the test.
CWnd& Topmost()
{
    for (const HWND hwnd : CWnd::GetTopLevelWindows())
        if (CWnd::FromHandle(hwnd)->IsWindowVisible())
            return *CWnd::FromHandle(hwnd);
    throw std::logic_error("no window is shown");
}

}  // namespace

TEST_CASE("a picker takes a colour, or its default, by mouse and keyboard")
{
    CTestWindow host({400, 300});
    CVelColorPicker picker;
    picker.Create(WS_CHILD | WS_VISIBLE, {320, 10, 390, 40}, &host, CONTROL_ID);
    picker.SetDefaultColor(RGB(1, 2, 3));
    picker.SetColor(CColorSet::GetPalette(0)[0]);

    Click(picker);
    KeepPicture(Topmost(), "color-popup");
    CHECK(Topmost().GetWindowRect().right <= host.GetWindowRect().right);
    // Down and right lead from entry 0 to entry 9, which fits rows of eight: 0 + 8 + 1.
    PressKey(VK_DOWN);
    PressKey(VK_RIGHT);
    PressKey(VK_RETURN);
    CHECK(picker.GetColor() == CColorSet::GetPalette(0)[9]);

    PressKey(VK_SPACE);
    PressKey(VK_RIGHT);
    PressKey(VK_ESCAPE);
    CHECK(picker.GetColor() == CColorSet::GetPalette(0)[9]);

    Click(picker);
    REQUIRE(ClickText(Topmost(), "預設顏色"));
    // The default is reported as CLR_DEFAULT, not as the RGB(1, 2, 3) set above.
    CHECK(picker.GetColor() == CLR_DEFAULT);
    CHECK(host.m_commands
          == std::vector<CTestWindow::Notice>{
              {CONTROL_ID, CPN_XT_SELENDOK}, {CONTROL_ID, CPN_XT_SELENDCANCEL}, {CONTROL_ID, CPN_XT_SELENDOK}});
}

TEST_CASE("only the colour cells of a list drop down the palette")
{
    CTestWindow host({400, 300});
    CColorListCtrl list;
    list.Create(WS_CHILD | WS_VISIBLE, host.GetClientRect(), &host, CONTROL_ID);
    list.InsertColumn(0, "name");
    list.InsertColumn(1, "colour");
    CHECK_FALSE(list.SetColorColumn(2));
    REQUIRE(list.SetColorColumn(1));
    list.SetPalette({RGB(255, 0, 16), RGB(0, 0, 255)});
    list.InsertItem(0, "price");
    // Five hex digits do not make a colour, so the cell has none yet.
    list.SetItemText(0, 1, "FF000");
    CHECK_FALSE(list.GetCellColor(0, 1));

    Click(list, list.GetSubItemRect(0, 0).CenterPoint());
    CHECK_FALSE(list.GetEditedCell());

    Click(list, list.GetSubItemRect(0, 1).CenterPoint());
    Click(Topmost(), {12, 12});
    CHECK(list.GetItemText(0, 1) == "FF0010");
    CHECK(list.GetCellColor(0, 1) == RGB(255, 0, 16));
    CHECK(host.m_commands == std::vector<CTestWindow::Notice>{{CONTROL_ID, CPN_XT_SELENDOK}});
}
