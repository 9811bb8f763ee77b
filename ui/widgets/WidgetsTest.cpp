#include "platform/drawing/Theme.h"
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"
#include "ui/widgets/BalloonEdit.h"
#include "ui/widgets/Buttons.h"
#include "ui/widgets/FocusEdit.h"
#include "ui/widgets/GifAnimation.h"
#include "ui/widgets/GridButtonCtrl.h"
#include "ui/widgets/OwnerDrawCaptionDlg.h"
#include "ui/widgets/PlainControls.h"
#include "ui/widgets/VELCustomizeComboBox.h"
#include "ui/widgets/VELSpinBox.h"

namespace {

constexpr UINT IDD_EMPTY = 9766;
constexpr UINT IDB_PERIODS = 77, IDB_TOP_AND_BOTTOM = 88;
constexpr UINT ID_AS_LIST = 500;

// CWidgetsDlg: has one control of each kind, and a pin in its title bar.
class CWidgetsDlg : public COwnerDrawCaptionDlg {
public:
    CWidgetsDlg()
    {
        Create(IDD_EMPTY, &m_host);
        while (CWnd* control = GetWindow(GW_CHILD))
            control->DestroyWindow();
        AddButtons();
        AddFields();
        m_grid.Create(WS_VISIBLE | WS_BORDER, {16, 104, 330, 200}, this, 10);
        m_grid.Init(3);
        for (int index = 0; index < 17; ++index)
            m_grid.SetGridInfo(index, index == 0 ? "title" : std::to_string(2300 + index), index == 0);
        SetPinned(false);
        ShowWindow(SW_SHOW);
    }

    CTestWindow m_host{{900, 500}};
    CVELIconButton m_icon;
    CVELTwoStateBtn m_switch;
    CVELTwoStateTextBtn m_textSwitch;
    CCoolBtn m_menuButton;
    CGifAnimation m_waiting;
    CFocusEdit m_field;
    CVELSpinBox m_spin;
    CVELCustomizeComboBox m_combo;
    CGridButtonCtrlStk m_grid;
    int m_hundredths = 150;
    std::vector<UINT> m_commands;
    std::vector<WPARAM> m_gridEvents;

private:
    void AddButtons()
    {
        m_icon.Create("", WS_VISIBLE, {16, 16, 46, 46}, this, 3);
        REQUIRE(m_icon.InitBitmap(IDB_PERIODS, 16, 3));
        m_switch.Create("", WS_VISIBLE, {50, 16, 80, 46}, this, 4);
        REQUIRE(m_switch.InitBitmap(IDB_TOP_AND_BOTTOM, 16));
        m_textSwitch.Create("Buy", WS_VISIBLE, {90, 16, 160, 46}, this, 5);
        const Theme& theme = GetTheme();
        m_textSwitch.SetStateColors({theme.limitUp, theme.limitInk, theme.up}, {theme.panel, theme.up, theme.line});
        m_menuButton.Create("View", WS_VISIBLE, {170, 16, 260, 46}, this, 6);
        CMenu menu;
        menu.AppendMenu(MF_STRING, ID_AS_LIST, "List");
        m_menuButton.SetMenu(menu);
        m_waiting.Create(WS_VISIBLE, {280, 16, 310, 46}, this, 11);
        REQUIRE(m_waiting.Start());
    }

    void AddFields()
    {
        m_field.Create(WS_VISIBLE | WS_BORDER | ES_NUMBER, {16, 60, 110, 90}, this, 7);
        m_spin.Create(WS_VISIBLE | UDS_AUTOBUDDY | UDS_SETBUDDYINT | UDS_ARROWKEYS, {110, 60, 130, 90}, this, 8);
        m_spin.SetRange(1, 1000);
        m_spin.SetDP(2);
        UpdateData(FALSE);
        m_combo.Create(WS_VISIBLE | CBS_DROPDOWNLIST, {170, 60, 330, 60}, this, 9);
        m_combo.AddString("202406");
        m_combo.SetCurSel(0);
        m_combo.SetComboColors({GetTheme().ground, GetTheme().volume, GetTheme().volume});
    }

    void DoDataExchange(CDataExchange* exchange) override { DDX_SpinBox(exchange, m_spin, m_hundredths); }

    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (message == CGridButtonCtrl::WM_GRID_BUTTON)
            m_gridEvents.push_back(wParam);
        if (message == WM_COMMAND && HIWORD(wParam) == BN_CLICKED)
            m_commands.push_back(LOWORD(wParam));
        return COwnerDrawCaptionDlg::WindowProc(message, wParam, lParam);
    }
};

}  // namespace

TEST_CASE("a spin with decimals steps by the last one and takes only what it could show")
{
    CWidgetsDlg dialog;
    Click(dialog.m_field);
    PressKey(VK_UP);
    CHECK(dialog.m_field.GetWindowText() == "1.51");

    const std::pair<const char*, std::optional<int>> cases[] = {
        {"0.07", 7}, {"10", 1000}, {"10.01", {}}, {"0", {}}, {"1.234", {}}, {"1e30", {}}, {"x", {}},
    };
    for (const auto& [typed, value] : cases) {
        INFO(typed);
        dialog.m_hundredths = -1;
        dialog.m_grid.SetFocus();
        Click(dialog.m_field);
        TypeText(typed);
        if (!value) {
            WhenModal([](CWnd& box) {
                CHECK(ShowsText(box, "0.01"));
                PressKey(VK_ESCAPE);
            });
        }
        CHECK(static_cast<bool>(dialog.UpdateData()) == value.has_value());
        CHECK(dialog.m_hundredths == value.value_or(-1));
    }
}

TEST_CASE("what is typed after the first click into a field replaces its text, also where the focus was there before")
{
    CWidgetsDlg dialog;
    dialog.m_field.SetFocus();
    Click(dialog.m_field);
    TypeText("23");
    CHECK(dialog.m_field.GetWindowText() == "23");
    Click(dialog.m_field, {1, 5});
    TypeText("1");
    CHECK(dialog.m_field.GetWindowText() == "123");
}

TEST_CASE("a drag in a field without the focus marks what was dragged over")
{
    CWidgetsDlg dialog;
    dialog.m_field.SetWindowText("125");
    dialog.SetFocus();
    dialog.m_field.SetFocus();
    Drag(dialog.m_field, dialog.m_field.PosFromChar(2), dialog.m_field.PosFromChar(3) + CSize(5, 0));
    TypeText("7");
    CHECK(dialog.m_field.GetWindowText() == "127");

    dialog.SetFocus();
    dialog.m_field.SetFocus();
    Drag(dialog.m_field, dialog.m_field.PosFromChar(3), dialog.m_field.PosFromChar(3) + CSize(20, 0));
    TypeText("5");
    CHECK(dialog.m_field.GetWindowText() == "5");
}

TEST_CASE("the button grid tells which button was clicked, also after scrolling, and titles are none")
{
    CWidgetsDlg dialog;
    CGridButtonCtrl& grid = dialog.m_grid;
    REQUIRE(ClickText(grid, "title"));
    REQUIRE(ClickText(grid, "2305"));
    grid.ScrollIntoView(5);
    REQUIRE(ClickText(grid, "2316"));
    Click(grid, FindPaintedText(grid, "2316")->rect.CenterPoint() + CSize(100, 0));
    CHECK(dialog.m_gridEvents
          == std::vector<WPARAM>{MAKEWPARAM(CGridButtonCtrl::Clicked, 5), MAKEWPARAM(CGridButtonCtrl::Clicked, 16)});
    CHECK(grid.GetCurSel() == 16);
}

TEST_CASE("switches leave their state to the owner; menu button and pin answer to clicks")
{
    CWidgetsDlg dialog;
    Click(dialog.m_switch);
    CHECK_FALSE(dialog.m_switch.GetChecked());
    WhenModal([](CWnd& menu) { CHECK(ClickText(menu, "List")); });
    Click(dialog.m_menuButton);
    CHECK(dialog.m_commands == std::vector<UINT>{4, ID_AS_LIST});

    CPoint pin = dialog.GetWindowRect().TopLeft()
                 + CSize(dialog.GetPinRect().CenterPoint().x, dialog.GetPinRect().CenterPoint().y);
    dialog.ScreenToClient(&pin);
    Click(dialog, pin);
    CHECK(dialog.IsPinned());

    dialog.m_switch.SetChecked(TRUE);
    dialog.m_textSwitch.SetChecked(TRUE);
    dialog.m_grid.SetCurSel(4);
    KeepPicture(dialog, "widgets");
}

TEST_CASE("number and password fields need no style from their owner")
{
    CTestWindow host;
    CNumEdit number;
    CBalloonEdit password;
    REQUIRE(number.Create(WS_VISIBLE, {0, 0, 100, 30}, &host, 1));
    REQUIRE(password.Create(WS_VISIBLE, {0, 40, 100, 70}, &host, 2));
    for (CEdit* field : std::initializer_list<CEdit*>{&number, &password}) {
        Click(*field);
        TypeText("1a2");
    }
    CHECK(number.GetWindowText() == "12");
    CHECK(password.GetWindowText() == "1a2");
    CHECK_FALSE(ShowsText(host, "1a2"));
}

TEST_CASE("the waiting picture moves")
{
    CWidgetsDlg dialog;
    const auto middleLine = [&] {
        std::vector<COLORREF> colors;
        for (int x = 0; x < 30; ++x)
            colors.push_back(GetShownColor(dialog.m_waiting, {x, 15}));
        return colors;
    };
    const auto first = middleLine();
    CHECK(PumpUntil([&] { return middleLine() != first; }));
}
