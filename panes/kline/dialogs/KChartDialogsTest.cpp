/*
 * Drives the K-line dialogs through simulated keys and clicks, then checks the resulting settings
 * or the stored sets. A dialog call blocks until its window closes, so the actions are handed to
 * WhenModal beforehand and run once the window is open. Where an action opens a further window,
 * such as a message box, its handler is likewise set up just before that action. The Chart fixture
 * gives each of its tests new settings, and tests of indicator sets save a store first if they
 * need particular ones.
 */
#include "panes/kline/dialogs/KChartDialogs.h"

#include "charts/kline/settings/ParamLayouts.h"
#include "market/testing/TestMarket.h"
#include "panekit/framework/sheet/ModePropertySheet.h"
#include "panes/kline/dialogs/KChartGraSetStore.h"
#include "platform/controls/ComboBox.h"
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"

namespace {

constexpr int RSI = 1001, BAND_WIDTH = 1033, LARGE_HOLDERS = 56, ECONOMIC_FIGURE = 38, OBV = 2002;
constexpr int IDC_INDICATORS = 26089, IDC_FIRST_VALUE = 1121, IDC_CODE = 1125, IDC_SEARCH = 1104,
              IDC_CHECKED_SETS = 26090;

void Press(CWnd& dialog, int id)
{
    Click(*dialog.GetDlgItem(id));
}

void TypeInto(CWnd& dialog, int id, cstr text)
{
    dialog.GetDlgItem(id)->SetFocus();
    // Selects the present text, so that typing replaces it instead of adding to it.
    PressKey('A', WithControl);
    TypeText(text);
}

// Expects the next message box to contain the text `part`.
void ExpectMessage(cstr part)
{
    WhenModal([part](CWnd& box) {
        CHECK(ShowsText(box, part));
        PressKey(VK_RETURN);
    });
}

void ChooseIndicator(CWnd& dialog, int id)
{
    auto& list = dynamic_cast<CListBox&>(*dialog.GetDlgItem(IDC_INDICATORS));
    // The line is looked up by the indicator id stored with it, not by its title. It must be
    // scrolled into view before its rectangle is read, or the click would miss it.
    const int line = list.FindItemData(id);
    list.ScrollIntoView(line);
    Click(list, list.GetItemRect(line).CenterPoint());
}

struct Chart {
    // Follows m_freq: after a change of frequency, the same position refers to the sub-chart in
    // another layout.
    CKChartSubSetting& Sub(int position) { return settings.GetSubSetting(settings.m_freq, position); }

    void ShowIndicator(int id)
    {
        Sub(0).SetIndicatorID(id);
        // The defaults belong to an indicator and a frequency, so both must be set before this
        // call.
        settings.ApplyFreqDefaults(settings.m_freq, Sub(0));
    }

    CTestMarket market;
    CTestWindow owner;
    CKChartModeData settings;
};

}  // namespace

TEST_CASE_FIXTURE(Chart, "every indicator starts with parameters that its dialog accepts")
{
    for (const int id : GetIndicatorIds()) {
        for (const auto& frequency : CFrequencyUtility::ALL) {
            INFO(id);
            // Must precede ShowIndicator, which fills in the defaults for the current frequency.
            settings.m_freq = frequency.code;
            ShowIndicator(id);
            // Row n edits nParam[n]. Each default is turned into the text of its field and read
            // back, as if the user had pressed OK without typing.
            for (int row = 0; const auto& [label, entry] : GetParamLayout(id).rows)
                CHECK(entry.Read(entry.TextOf(Sub(0).nParam[row++])));
        }
    }
}

TEST_CASE("every indicator that starts with parameters lets the user change them")
{
    for (const int id : GetIndicatorIds()) {
        INFO(GetIndicatorTitle(id), ", see ParamLayouts.cpp");
        const std::optional<TADefaultParams> start = GetBuiltinTADefaultParams(id);
        // Overlays and indicators without built-in defaults are skipped.
        if (FindTASpec(id)->IsOverlay() || !start)
            continue;
        const ParamLayout& layout = GetParamLayout(id);
        CHECK_FALSE(layout.IsEmpty());
        // A parameter of 0 counts as unused. Defaults of {9, 3, 3, 0} would count 3 and so need at
        // least three rows. A layout without rows passes as well, if it has some other control.
        const auto used = std::ranges::count_if(start->params, [](int value) { return value != 0; });
        // Each parameter needs a row in the dialog, which would otherwise lose it.
        CHECK((layout.rows.empty() || std::ssize(layout.rows) >= used));
    }
}

TEST_CASE_FIXTURE(Chart, "the parameter dialog stores what each kind of control was given")
{
    // Each case names an indicator, the user's actions and the complete parameters expected
    // afterwards. Text and lines that a case leaves out are expected to be empty and off.
    const struct {
        int id;
        std::function<void(CWnd&)> act;
        TAParams params;
        CString text = {};
        std::array<bool, 4> lines = {};
    } cases[] = {
        {RSI, [](CWnd& d) { TypeInto(d, IDC_FIRST_VALUE + 1, "14"); }, {6, 14, 2, 2}},
        {IndicatorId::KDJ, [](CWnd& d) { Press(d, 1197), Press(d, 1219); }, {9, 3, 3, 2}, "", {1, 1, 0, 1}},
        {IndicatorId::Volume, [](CWnd& d) { Press(d, 1216), Press(d, 1218); }, {5, 10, 20, 60}, "", {0, 1, 1, 0}},
        {BAND_WIDTH,
         [](CWnd& d) { TypeInto(d, IDC_FIRST_VALUE + 1, "1.5"), Press(d, 1221); },
         {20, 150, 200, 3},
         "1",
         {0, 0, 1, 0}},
        {IndicatorId::ComparedSymbol,
         [](CWnd& d) { TypeInto(d, IDC_CODE, "2330"), PressKey(VK_RETURN), Press(d, 1207); },
         {2, 2, 2, 2},
         "2330.TW"},
        {IndicatorId::ComparedSymbol,
         [](CWnd& d) {
             // The search button opens a second modal window, so its handler must be in place
             // before the button is pressed.
             WhenModal([](CWnd&) { TypeText("2317"), PressKey(VK_RETURN); });
             Press(d, IDC_SEARCH);
         },
         {1, 2, 2, 2},
         "2317.TW"},
        {LARGE_HOLDERS, [](CWnd&) { PressKey(VK_DOWN), PressKey(VK_DOWN); }, {2, 2, 2, 2}, "800,9999"},
        {OBV, [](CWnd& d) { CHECK(ShowsText(d, "無任何參數")); }, {2, 2, 2, 2}, "", {1, 1, 0, 0}},
    };
    for (const auto& c : cases) {
        INFO(c.id);
        // The cases share one fixture, so each begins by giving sub-chart 0 its own indicator and
        // that indicator's defaults.
        ShowIndicator(c.id);
        WhenModal([&](CWnd& dialog) {
            c.act(dialog);
            KeepPicture(dialog, fmt::format("parameters-{}", c.id));
            Press(dialog, IDOK);
        });
        REQUIRE(AskSubChartParams(&owner, settings, 0));
        // Comparing everything also shows that the controls left alone kept their values. For RSI
        // just the second value was typed, and {6, 14, 2, 2} is expected.
        CHECK(Sub(0).GetParams() == TADefaultParams{c.params, c.text, 0, c.lines});
    }
}

TEST_CASE_FIXTURE(Chart, "a long period below the short one is refused, and Cancel changes nothing")
{
    // A copy, since the call below works on the same settings.
    const CKChartSubSetting before = Sub(1);
    WhenModal([](CWnd& dialog) {
        TypeInto(dialog, IDC_FIRST_VALUE, "30");
        // The lower limit of the second field follows the first: with 30 typed there, the message
        // names 30 to 360 as the range. The refusal leaves the dialog open, which is why Cancel
        // can still be pressed.
        ExpectMessage("30 至 360");
        Press(dialog, IDOK);
        Press(dialog, IDCANCEL);
    });
    CHECK_FALSE(AskSubChartParams(&owner, settings, 1));
    CHECK(Sub(1) == before);
}

TEST_CASE_FIXTURE(Chart, "the selection dialog keeps what was typed while the user looks at other indicators")
{
    // The defaults differ by frequency, and the 18 expected below is the one for weeks.
    settings.m_freq = FREQ_WEEK;
    WhenModal([](CWnd& dialog) {
        CHECK(dialog.GetWindowText() == "新增副圖指標設定");
        // The key goes to the control that has the focus when the dialog opens. The check that
        // follows shows that it has selected the MACD.
        TypeText("4");
        // the second default parameter of a MACD in a week chart
        CHECK(dialog.GetDlgItemText(IDC_FIRST_VALUE + 1) == "18");
        TypeInto(dialog, IDC_FIRST_VALUE, "7");
        KeepPicture(dialog, "selection");
        ChooseIndicator(dialog, ECONOMIC_FIGURE);
        CHECK_FALSE(dialog.GetDlgItemText(IDC_CODE).empty());
        KeepPicture(dialog, "selection-of-item");
        // Coming back must bring up the typed 7 again, not the default. The result {7, 18, 5, 2}
        // has just this one value changed.
        ChooseIndicator(dialog, IndicatorId::MACD);
        Press(dialog, IDOK);
    });
    REQUIRE(AskSubChartIndicator(&owner, settings, 3));
    CHECK(Sub(3).IsShown());
    CHECK(Sub(3).GetIndicatorID() == IndicatorId::MACD);
    CHECK(Sub(3).nParam == TAParams{7, 18, 5, 2});
}

TEST_CASE_FIXTURE(Chart, "the sheet sets the scale for all frequencies, and indicators for the chosen one")
{
    settings.m_symbolID = "2330.TW";
    WhenModal([](CWnd& window) {
        auto& sheet = dynamic_cast<CPropertySheet&>(window);
        const char* const toClick[] = {"顯示格線", "對數座標", "MA5", "BBand", "副圖二"};
        // Makes one click on each of the five pages. `page` goes up in the picture's name, after
        // it has selected the page.
        for (int page = 0; const char* text : toClick) {
            sheet.SetActivePage(page);
            CHECK(ClickText(sheet, text));
            KeepPicture(sheet, fmt::format("sheet-{}", page++));
        }
        // Answers the selection dialog that the click on "修改" opens from the last page, which is
        // still the active one.
        WhenModal([](CWnd& dialog) {
            ChooseIndicator(dialog, RSI);
            Press(dialog, IDOK);
        });
        CHECK(ClickText(sheet, "修改"));
        // The sheet must show the new indicator at once, in place of the volume.
        CHECK_FALSE(ShowsText(sheet, "成交量"));
        Press(sheet, IDOK);
    });
    REQUIRE(AskKChartSettings(&owner, settings));

    CHECK_FALSE(settings.m_showGrid);
    // The expected week is a default layout with nothing but the scale changed. Comparing whole
    // layouts proves that the averages, bands and sub-charts chosen for the day did not reach the
    // week.
    KChartLayout week = CKChartModeData().GetLayout(FREQ_WEEK);
    week.main.Coord = PriceScale::Logarithmic;
    CHECK(settings.GetLayout(FREQ_WEEK) == week);
    const KChartLayout& day = settings.GetLayout(FREQ_DAY);
    // The averages are counted from 0, so MA5 is bMA[4].
    CHECK((day.main.bMA[4] && day.main.bBBand));
    CHECK(day.GetShownPositions() == std::vector{0, 2});
    CHECK(Sub(0).GetIndicatorID() == RSI);
}

TEST_CASE_FIXTURE(Chart, "pages that the settings hide are left out")
{
    settings.m_showPan = {1, 0, 1, 0};
    // No handler is set up here, because the only page asked for is hidden: the call must answer
    // false without opening a window.
    CHECK_FALSE(AskKChartSettings(&owner, settings, KChartPages::MainChart));
    WhenModal([](CWnd& sheet) {
        CHECK(dynamic_cast<CPropertySheet&>(sheet).GetPageCount() == 3);
        // MA8 is visible only if the sheet has opened at the moving averages.
        CHECK(ShowsText(sheet, "MA8"));
        Press(sheet, IDCANCEL);
    });
    CHECK_FALSE(AskKChartSettings(&owner, settings, KChartPages::AllFromAverages));
}

TEST_CASE_FIXTURE(Chart, "a saved set brings its frequency and indicators to another chart, but not its symbols")
{
    settings.m_symbolID = "2330.TW";
    settings.m_freq = FREQ_WEEK;
    ShowIndicator(RSI);
    WhenModal([](CWnd& dialog) {
        // The first Return meets an empty field and brings up the message. The dialog stays open,
        // and the second try starts with a space that must not become part of the name.
        ExpectMessage("不能為空白");
        PressKey(VK_RETURN);
        TypeText(" 波段 A");
        KeepPicture(dialog, "save-set");
        PressKey(VK_RETURN);
    });
    CHECK(AskToSaveIndicatorSet(&owner, settings) == "波段 A");

    CKChartModeData other;
    other.m_symbolID = "2317.TW";
    other.SetCompareSymbol("OTC.TW");
    // An unknown name must be reported, and the checks after the next call would reveal it if
    // `other` had lost its symbols.
    CHECK_FALSE(LoadIndicatorSet("波段 B", other));
    // The lower case "a" finds the set saved as "波段 A".
    REQUIRE(LoadIndicatorSet("波段 a", other));
    CHECK(other.m_symbolID == "2317.TW");
    // The set was saved without a compared symbol, so the chart keeps its own.
    CHECK(other.GetCompareSymbol() == "OTC.TW");
    CHECK(other.m_freq == FREQ_WEEK);
    CHECK(other.GetLayout(FREQ_WEEK) == settings.GetLayout(FREQ_WEEK));
}

TEST_CASE_FIXTURE(Chart, "twenty sets are listed by themselves, a hundred are kept")
{
    CKChartGraSetStore store;
    // Each addition counts the sets listed so far: numbers 1 to 20 are listed, and from 21 on the
    // sets are merely stored.
    for (int number = 1; number <= 100; ++number)
        store.AddGraSet(std::to_string(number), settings);
    REQUIRE(store.Save());
    CHECK(GetListedIndicatorSets().size() == 20);

    // With 100 sets the message comes instead of the dialog for the name.
    ExpectMessage("上限100組");
    CHECK_FALSE(AskToSaveIndicatorSet(&owner, settings));

    WhenModal([](CWnd& dialog) {
        // Selects the last set, number 100, which is not listed yet. Choosing it must put it into
        // the menu, and the next call reads that from the file.
        PressKey(VK_END);
        KeepPicture(dialog, "choose-set");
        PressKey(VK_RETURN);
    });
    CHECK(AskForIndicatorSet(&owner) == "100");
    CHECK(GetListedIndicatorSets().back() == "100");
}

TEST_CASE_FIXTURE(Chart, "sets are renamed, moved, hidden and deleted only with OK")
{
    CKChartGraSetStore store;
    for (const char* name : {"a", "b", "c", "d"})
        store.AddGraSet(name, settings);
    REQUIRE(store.Save());

    // Cancel goes first. The check at the start of the second round then proves that the same
    // steps left the file as it was.
    for (const int button : {IDCANCEL, IDOK}) {
        CHECK(GetListedIndicatorSets() == std::vector<CString>{"a", "b", "c", "d"});
        // Deleting "a" selects "b", which moves below "c" and is then renamed. "C" is refused
        // because of "c", but "B" is accepted as the set's own name. End and Space then take "d"
        // off the menu, leaving "c" and "B" listed.
        WhenModal([button](CWnd& dialog) {
            ClickText(dialog, "刪除");
            ClickText(dialog, "下移");
            ClickText(dialog, "更名");
            TypeText("C");
            ExpectMessage("不能重複");
            PressKey(VK_RETURN);
            TypeText("B");
            KeepPicture(dialog, "manage-sets");
            PressKey(VK_RETURN);
            dialog.GetDlgItem(IDC_CHECKED_SETS)->SetFocus();
            PressKey(VK_END);
            PressKey(VK_SPACE);
            Press(dialog, button);
        });
        ManageIndicatorSets(&owner);
    }
    CHECK(GetListedIndicatorSets() == std::vector<CString>{"c", "B"});
    // A set that is off the menu is still stored.
    CHECK(CKChartGraSetStore::Load().Find("d"));
}

TEST_CASE_FIXTURE(Chart, "a name that is still being typed counts when OK is pressed by its key")
{
    CKChartGraSetStore store;
    store.AddGraSet("a", settings);
    REQUIRE(store.Save());
    WhenModal([](CWnd& dialog) {
        ClickText(dialog, "更名");
        TypeText(" ");
        ExpectMessage("不能為空白");
        // Pressing the button takes the focus from the editor, which ends the edit with a blank
        // name and opens the message. The button must have lost the mouse by then, so that
        // releasing it does not count as OK.
        PressMouse(*dialog.GetDlgItem(IDOK), {5, 5});
        CHECK_FALSE(CWnd::GetCapture());
        ReleaseMouse(*dialog.GetDlgItem(IDOK), {5, 5});
        TypeText("b");
        // The access key works without moving the focus first, so the dialog itself has to accept
        // the open edit.
        PressKey('K', WithAlt);
    });
    ManageIndicatorSets(&owner);
    CHECK(GetListedIndicatorSets() == std::vector<CString>{"b"});
}

TEST_CASE_FIXTURE(Chart, "the arrow keys step a width with decimals by hundredths")
{
    ShowIndicator(BAND_WIDTH);
    WhenModal([](CWnd& dialog) {
        TypeInto(dialog, IDC_FIRST_VALUE + 1, "1.5");
        PressKey(VK_UP);
        Press(dialog, IDOK);
    });
    REQUIRE(AskSubChartParams(&owner, settings, 0));
    // The width is stored in hundredths: 1.5 is 150, and one step up makes 151.
    CHECK(Sub(0).nParam[1] == 151);
}
