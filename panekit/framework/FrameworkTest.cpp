/*
 * Checks panes, their tabs and their settings, from loading XML up to menus and dialogs. Three
 * small window types over one settings template stand for real ones, and the tests reach them
 * through their modes. A fixture gives each test that uses it a market and a page; panes are added
 * to the page, commands run on it, and the results are read back from frames, settings and painted
 * pixels. Commands that open a dialog block until it closes, so the answer is always prepared
 * before the command runs.
 */
#include "market/testing/TestMarket.h"
#include "modules/xml/XmlDoc.h"
#include "panekit/framework/ModeDefaults.h"
#include "panekit/framework/PaneServices.h"
#include "panekit/framework/SymbolPaneWnd.h"
#include "panekit/framework/sheet/ModePropertySheet.h"
#include "panekit/framework/testing/TestPage.h"
#include "platform/controls/CheckListBox.h"
#include "platform/controls/Edit.h"
#include "platform/core/ScopeExit.h"
#include "platform/resources/StyleColors.h"
#include "tests/support/Testing.h"

namespace {

constexpr UINT IDS_ROTATE = 47252;      // 輪播
constexpr UINT IDS_MENU = 47250;        // 選單
constexpr UINT IDS_FIRST_MODE = 36002;  // 商品盤勢

// One set of settings for several window types: the mode number as template argument makes each a
// distinct C++ type, so GetSettings<TickData> and GetSettings<ChartData> ask for different classes
// although the members are the same.
template <int mode>
struct SampleData : CModeDataOf<SampleData<mode>, mode, CSymbolModeData> {
    bool m_rotates = false;
    // The initial 5 is also what remains when a file holds a value outside 3 to 180: a CycleTime
    // of 9999 is saved again as 5, not cut down to 180.
    int m_cycleSecs = 5;
    int m_kind = 1;
    // Neither this list nor the ticked one is in the settings table; only the settings sheet fills
    // them here.
    std::vector<int> m_order;
    std::vector<int> m_ticked;

    static const SettingsTable<SampleData> s_settings;
};

// The names are the XML attributes under which the members are stored, so renaming one cuts off
// the files that already hold it.
template <int mode>
const SettingsTable<SampleData<mode>> SampleData<mode>::s_settings{
    {"SymbolID", &SampleData::m_symbolID},
    {"WatchListID", &SampleData::m_listID},
    {"LockSymbol", &SampleData::m_lockSymbol},
    {"Rotate", &SampleData::m_rotates, Required},
    {"Kind", &SampleData::m_kind},
    {"CycleTime", &SampleData::m_cycleSecs, Optional, Range{3, 180}},
};

using TickData = SampleData<PaneMode::Tick>;
using ChartData = SampleData<PaneMode::KChart>;

// Stores a symbol sent by another pane, but only after AcceptsSymbol has agreed. The result is
// false if either step refuses.
class CSampleWnd : public CPaneWnd {
    BOOL OnSymbolSync(cstr symbol) override { return AcceptsSymbol(symbol) && GetActiveModeData()->SetSymbol(symbol); }
};

// The smallest possible window type with a symbol: it only paints the symbol's record.
class CSymbolSampleWnd : public CSymbolPaneWnd {
    void PaintContent(CDC* dc) override
    {
        // Both texts stand at the top left, which leaves the centre of the window to the
        // background. Without a symbol, empty texts are drawn.
        dc->TextOut(0, 0, m_symbol ? m_symbol->GetID() : CString());
        dc->TextOut(0, 20, m_symbol ? m_symbol->GetFieldText(Field::Last) : CString());
    }
};

// Describes the one page of the sheet for TickData. The order of the fields matters: the tests
// find edit boxes by counting, the first being the symbol and the third the seconds. The seconds
// can be edited only while the rotation box is ticked.
std::vector<SettingsPage> TickPages()
{
    return {
        {IDS_FIRST_MODE,
         {
             SymbolField(IDS_FIRST_MODE, &TickData::m_symbolID),
             ListField(IDS_FIRST_MODE + 3, &TickData::m_listID),
             CheckField(IDS_ROTATE, &TickData::m_rotates),
             NumberField(IDS_MENU, &TickData::m_cycleSecs, {3, 180}).When(&TickData::m_rotates),
             ChoiceField(IDS_MENU, &TickData::m_kind, NumberedItems(1, 2, IDS_FIRST_MODE + 1)),
             OrderedField(IDS_MENU, &TickData::m_order, &TickData::m_ticked, NumberedItems(1, 3, IDS_FIRST_MODE + 7)),
             FontField(),
         }}};
}

// Nothing refers to these three objects by name; the tests reach the types through their modes. No
// type is defined here for PaneMode::Sector, which the tests use as a mode that cannot be chosen.
const WindowType<TickData, CSampleWnd> tickType(36002);                                  // 商品盤勢
const WindowType<ChartData, CSampleWnd> chartType(36011);                                // 技術分析
const WindowType<SampleData<PaneMode::MultiChart>, CSymbolSampleWnd> symbolType(36013);  // 多圖比較
const SettingsSheet tickSheet{PaneMode::Tick, TickPages};

// Returns null if the pane refuses the XML. Text that is not XML at all ends the test at once
// through REQUIRE.
std::shared_ptr<CMultiPaneDataSet> LoadPane(cstr xml)
{
    CXmlDoc document;
    REQUIRE(document.LoadString(xml));
    auto pane = std::make_shared<CMultiPaneDataSet>();
    return pane->Load(CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Read).get(), PAGE_VERSION) ? pane
                                                                                                              : nullptr;
}

CString SavedXml(const CMultiPaneDataSet& pane)
{
    CXmlDoc document("Pane");
    pane.Save(CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Write).get(), PAGE_VERSION);
    return XmlTextOf(document.GetRoot());
}

// Reads the symbol through the tab's window, so it also works for hidden tabs. The text stays
// empty if the tab has no symbol.
CString SymbolOf(const CPaneFrame& frame, int tab)
{
    CString symbol;
    frame.GetPaneWnd(tab)->GetSymbol(symbol);
    return symbol;
}

// Sends the command a button click would send: the high word of the parameter is zero, which is
// BN_CLICKED. SendMessage returns only after the dialog has handled it.
void Press(CWnd& dialog, UINT button)
{
    dialog.SendMessage(WM_COMMAND, button);
}

// Must be called before the step that opens the box. The button is captured by value, because the
// lambda runs after this function has returned.
void AnswerWith(UINT button)
{
    WhenModal([button](CWnd& box) { Press(box, button); });
}

// Looks only at the active page of the sheet. The counter goes down only for children of the
// wanted type, since && stops at the others: with 2 skipped, the third match is returned. Throws
// if there are too few, so callers need no null check.
template <class Control>
Control& FindControl(CWnd& sheet, int skipped = 0)
{
    for (const HWND child : dynamic_cast<CPropertySheet&>(sheet).GetActivePage()->GetChildren()) {
        if (auto* found = CWnd::FromHandleAs<Control>(child); found && skipped-- == 0)
            return *found;
    }
    throw std::logic_error("no such control");
}

// The members are built before the constructor body runs, so market and page exist when the
// defaults are loaded. The page is destroyed before the market.
struct PageFixture {
    PageFixture() { LoadModeDefaults(); }

    CTestMarket market;
    CTestPage page;
};

}  // namespace

TEST_CASE("a pane loads what is sound and saves again what it does not know")
{
    // Four entries are stored, but the one without a Rect is dropped, so three tabs remain.
    // Active="2" still means the entry with Index 2, which is now tab 1. The unusable SyncID 77
    // becomes NO_SYNC, and mode 16 becomes Unassigned.
    const auto pane = LoadPane(R"(
        <Pane ModeNo="4" Active="2" RotateTime="-4" MultiSync="1">
         <Modes Index="0"><Param Mode="1"/></Modes>
         <Modes Index="1"><Param Rect="1,1,9,9" Mode="9" SyncID="77"/>
          <Mode Index="9" Init="1" FontSize="99" Layout="2"><Column Width="5"/></Mode></Modes>
         <Modes Index="2"><Param Rect="1,1,9,9" Mode="1" SyncID="3" PaneName="甲"/>
          <Mode Index="1" Init="1" FontSize="20" SymbolID="2330.TW" CycleTime="9999" Kind="x" Later="7"><More A="1"/></Mode>
         </Modes>
         <Modes Index="3"><Param Rect="1,1,9,9" Mode="16" SyncID="-1"/></Modes>
        </Pane>)");
    REQUIRE(pane);
    REQUIRE(pane->GetTabCount() == 3);
    CHECK(pane->GetActiveTab()->GetPaneName() == "甲");
    CHECK(pane->RotateTime == 3);
    CHECK(pane->GetTab(0)->GetSyncID() == CPaneData::NO_SYNC);
    CHECK(pane->GetTab(2)->GetMode() == PaneMode::Unassigned);

    // Resetting the font shows that the saved text comes from the present settings and not from
    // the loaded XML: FontSize 20 must be gone, while the unknown attribute and child element
    // survive even the clone.
    pane->GetActiveTab()->GetActiveModeData()->m_font = {};
    const CString saved = SavedXml(*pane->Clone());
    for (const char* kept :
         {R"(Init="1" FontSize="99" Layout="2")", R"(<Column Width="5")", R"(Later="7")", R"(<More A="1")",
          R"(SymbolID="2330.TW")", R"(CycleTime="5")", R"(Kind="1")", R"(MultiSync="1")"}) {
        INFO(kept);
        CHECK(saved.Contains(kept));
    }
    CHECK_FALSE(saved.Contains(R"(FontSize="20")"));
    // Saving is stable: what was repaired on the first load is not changed again by a second one.
    CHECK(SavedXml(*LoadPane(saved)) == saved);
    CHECK_FALSE(LoadPane("<Pane/>"));
}

TEST_CASE_FIXTURE(PageFixture, "a start parameter gives symbol and list, but not to a locked pane")
{
    TickData settings;
    // The part before the bar becomes the symbol. Of the rest, the symbols up to the semicolon
    // become the list, without the leading number and without what follows the semicolon.
    settings.SetInitParam("2317.TW|5,2317.TW,2330.TW;rest", TRUE);
    CHECK(settings.m_symbolID == "2317.TW");
    CHECK(settings.m_listID == CListID(ListType::Symbols, "2317.TW,2330.TW"));
    settings.m_lockSymbol = true;
    settings.SetInitParam("2330.TW", TRUE);
    CHECK(settings.m_symbolID == "2317.TW");
    CHECK_FALSE(settings.SetSymbol("NOSUCH.TW"));
}

TEST_CASE_FIXTURE(PageFixture, "a window that paints only texts stands on the background of its colours")
{
    const CPaneFrame& frame = page.AddPane({PaneMode::MultiChart});
    CPaneWnd& window = *frame.GetActivePaneWnd();
    // Two styles are tried, so a window that kept one fixed background would fail in at least one
    // of them. The centre is clear of the painted texts.
    for (const int style : {CColorSet::STYLE_WHITE, CColorSet::STYLE_BLACK}) {
        page.SetStyle(style);
        CHECK(GetShownColor(window, window.GetClientRect().CenterPoint()) == window.GetColorSet().GetColor(Color::BG));
    }
}

TEST_CASE_FIXTURE(PageFixture, "another window type takes the symbol along, and the old one keeps its settings")
{
    CPaneFrame& frame = page.AddPane({PaneMode::Tick});
    frame.GetActivePaneWnd()->GetSettings<TickData>().m_cycleSecs = 44;
    SendSymbol(*frame.GetActivePaneWnd(), "2317.TW");

    page.Run(PaneCommand::SwitchModeBase + PaneMode::KChart);
    CHECK(frame.GetActivePaneWnd()->GetSettings<ChartData>().m_symbolID == "2317.TW");
    CHECK(frame.GetActivePaneWnd()->IsReady());
    CHECK(page.m_modifiedLevel == Modified::Settings);

    // On a locked page the command must do nothing, so the pane stays a chart. The lock is taken
    // off again before the way back is tested.
    page.m_state.isLocked = true;
    page.Run(PaneCommand::SwitchModeBase + PaneMode::Tick);
    CHECK(frame.GetActivePaneWnd()->GetMode() == PaneMode::KChart);
    page.m_state.isLocked = false;
    page.Run(PaneCommand::WizardForModeBase + PaneMode::Tick);
    // The 44 was set before the change to the chart, so the settings of the type that was left
    // must have been kept in the pane.
    CHECK(frame.GetActivePaneWnd()->GetSettings<TickData>().m_cycleSecs == 44);
    CHECK_FALSE(page.IsEnabled(PaneCommand::SwitchModeBase + PaneMode::Sector));
}

TEST_CASE_FIXTURE(PageFixture, "the wizard replaces the shown type's settings only after a question")
{
    // Puts a wizard in place that always delivers 2412.TW, without a window of its own.
    // ScopedValue restores the former one at the end of the test, which matters because the
    // services are shared.
    const ScopedValue<PaneWizard> wizard(GetPaneServices().wizard,
                                         [](CPaneWnd&, int, bool) -> std::unique_ptr<CModeData> {
                                             auto settings = std::make_unique<TickData>();
                                             settings->m_symbolID = "2412.TW";
                                             return settings;
                                         });
    CPaneFrame& frame = page.AddPane({PaneMode::Tick});
    AnswerWith(IDNO);
    page.Run(PaneCommand::Wizard);
    CHECK(SymbolOf(frame, 0) == "");
    AnswerWith(IDYES);
    page.Run(PaneCommand::Wizard);
    CHECK(SymbolOf(frame, 0) == "2412.TW");
    // No answer is prepared here: a new tab has no settings to lose, so the wizard's result is
    // taken without a question.
    page.Run(PaneCommand::AddTab);
    CHECK(SymbolOf(frame, 1) == "2412.TW");
}

TEST_CASE_FIXTURE(PageFixture, "tabs are added, renamed, reordered, rotated and deleted")
{
    CPaneFrame& frame = page.AddPane({PaneMode::Tick, PaneMode::KChart});
    // Returns the modes in tab order, and on the way checks that each window belongs to the data
    // at its index and that only the active tab is visible.
    const auto modes = [&] {
        std::vector<int> all;
        for (int tab = 0; tab < frame.GetTabCount(); ++tab) {
            CHECK(frame.GetPaneWnd(tab)->GetPaneData() == frame.GetTabData(tab));
            CHECK(frame.GetPaneWnd(tab)->IsVisibleTab() == (tab == frame.GetActiveTabIndex()));
            all.push_back(frame.GetTabData(tab)->GetMode());
        }
        return all;
    };
    page.Run(PaneCommand::AddTab);
    // The new tab goes behind the active one, not to the end, and becomes active: the rename below
    // acts on it.
    CHECK(modes() == std::vector<int>{PaneMode::Tick, PaneMode::Unassigned, PaneMode::KChart});
    CHECK(ShowsText(frame, "請設定欄框內容"));

    WhenModal([](CWnd&) {
        // Prepared inside the dialog, because the message about the refused name opens on top of
        // it. The dialog then stays open for the second name.
        AnswerWith(IDOK);
        TypeText("技術分析");  // refused: another tab shows this title
        PressKey(VK_RETURN);
        TypeText("我的");
        PressKey(VK_RETURN);
    });
    page.Run(PaneCommand::RenameTab);
    CHECK(frame.GetActiveTabData()->GetPaneName() == "我的");
    // Confirming the unchanged name must pass without a message: a tab's own name does not count
    // as taken.
    WhenModal([](CWnd&) { PressKey(VK_RETURN); });
    page.Run(PaneCommand::RenameTab);
    CHECK(frame.GetActiveTabData()->GetPaneName() == "我的");

    WhenModal([](CWnd& dialog) {
        constexpr UINT up = 1101;
        ClickText(dialog, "我的");
        KeepPicture(dialog, "tab-order");
        Press(dialog, up);
        Press(dialog, IDOK);
    });
    page.Run(PaneCommand::ReorderTabs);
    CHECK(modes() == std::vector<int>{PaneMode::Unassigned, PaneMode::Tick, PaneMode::KChart});
    // The moved tab is still the active one; the index follows the tab from 1 to 0.
    CHECK(frame.GetActiveTabIndex() == 0);

    CHECK(ClickText(frame, "技術分析"));
    CHECK(frame.GetActiveTabIndex() == 2);
    AnswerWith(IDOK);
    page.Run(PaneCommand::DeleteTab);
    CHECK(modes() == std::vector<int>{PaneMode::Unassigned, PaneMode::Tick});

    frame.GetPane()->Rotate = true;
    frame.GetPane()->RotateTime = 1;
    frame.StartRotation(TRUE);
    frame.SetCapture();  // the user is dragging something, so the tabs must not rotate
    // The wait of 1200 ms is longer than the rotation time of 1 set above, so a change of tab
    // would be noticed.
    CHECK_FALSE(RunLoopUntil([&] { return frame.GetActiveTabIndex() == 0; }, std::chrono::milliseconds(1200)));
    ReleaseCapture();
    CEdit field;
    field.Create(WS_CHILD | WS_VISIBLE, {0, 0, 50, 20}, frame.GetActivePaneWnd(), 1);
    field.SetFocus();  // nor while he types
    CHECK_FALSE(RunLoopUntil([&] { return frame.GetActiveTabIndex() == 0; }, std::chrono::milliseconds(1200)));
    // With the field gone nothing holds the rotation back, and the active tab must now change from
    // 1 to 0.
    field.DestroyWindow();
    CHECK(PumpUntil([&] { return frame.GetActiveTabIndex() == 0; }));
    CHECK_FALSE(page.IsEnabled(PaneCommand::AddTab));
    CHECK(page.IsEnabled(PaneCommand::SetRotation));
}

TEST_CASE_FIXTURE(PageFixture, "pasted tabs get names of their own, and no pane gets more than sixteen")
{
    CPaneFrame& frame = page.AddPane({PaneMode::Tick});
    frame.GetTabData(0)->SetPaneName("甲");
    std::vector<std::shared_ptr<CPaneData>> copies;
    // Each copy is an object of its own, since every tab keeps its data by pointer. With the tab
    // already there they make one more than MAX_TABS.
    for (int copy = 0; copy < CMultiPaneDataSet::MAX_TABS; ++copy)
        copies.push_back(std::make_shared<CPaneData>(*frame.GetTabData(0)));
    // False means that not all copies found room. Those that fit are inserted all the same, so the
    // pane ends up full.
    CHECK_FALSE(frame.InsertTabsAfter(0, copies));
    CHECK(frame.GetTabCount() == CMultiPaneDataSet::MAX_TABS);
    CHECK(frame.GetTabData(2)->GetPaneName() == "甲(2)");
    CHECK_FALSE(page.IsEnabled(PaneCommand::AddTab));
}

TEST_CASE_FIXTURE(PageFixture, "a symbol reaches the shown tabs of its group, and hidden ones only where all follow")
{
    CPaneFrame& source = page.AddPane({PaneMode::Tick, PaneMode::KChart}, 0);
    CPaneFrame& allTabs = page.AddPane({PaneMode::Tick, PaneMode::KChart, PaneMode::Tick}, 0);
    CPaneFrame& outsider = page.AddPane({PaneMode::Tick, PaneMode::Sector});
    allTabs.GetPane()->MultiSync = true;
    allTabs.GetPaneWnd(2)->GetSettings<TickData>().m_lockSymbol = true;

    // A hidden tab must not send to its group. This has to be checked before the next broadcast,
    // which fills the same tab.
    source.GetPaneWnd(1)->BroadcastSymbol("2412.TW");
    CHECK(SymbolOf(allTabs, 0) == "");
    source.GetPaneWnd(0)->BroadcastSymbol("2317.TW");
    // The source does not have MultiSync, so its own hidden tab gets nothing, while in the other
    // pane the hidden tab 1 follows and only the locked tab 2 stays empty.
    CHECK(SymbolOf(source, 1) == "");
    CHECK(SymbolOf(allTabs, 0) == "2317.TW");
    CHECK(SymbolOf(allTabs, 1) == "2317.TW");
    CHECK(SymbolOf(allTabs, 2) == "");
    CHECK(SymbolOf(outsider, 0) == "");
    CHECK(ShowsText(allTabs, "鴻海"));

    page.m_state.showsSyncState = true;
    outsider.SelectTab(1);
    for (int style = 0; style < colorStyleCount; ++style) {
        page.SetStyle(style);
        CHECK(GetShownColor(source, {1, 100}) == page.GetColorSet()->GetColor(Color::SyncBorder1));
        CHECK(GetShownColor(outsider, {0, 100}) == page.GetColorSet()->GetColor(Color::ActiveBorder));
        KeepPicture(page, fmt::format("frames-{}", style));
    }
}

TEST_CASE_FIXTURE(PageFixture, "a pane opens the symbol that it got behind another tab or by its settings")
{
    CPaneFrame& source = page.AddPane({PaneMode::Tick}, 0);
    CPaneFrame& frame = page.AddPane({PaneMode::MultiChart, PaneMode::Tick}, 0);
    frame.GetPane()->MultiSync = true;
    CPaneWnd& pane = *frame.GetPaneWnd(0);
    // Without a symbol of its own, the pane opens the first one of its list.
    CHECK(SymbolOf(frame, 0) == pane.GetStockList()->GetSymbolID(0));
    source.GetPaneWnd(0)->BroadcastSymbol("2412.TW");
    CHECK(ShowsText(pane, "2412.TW"));

    // The symbol arrives while the tab is hidden; selecting the tab must then show it without
    // another broadcast.
    frame.SelectTab(1);
    source.GetPaneWnd(0)->BroadcastSymbol("2317.TW");
    frame.SelectTab(0);
    CHECK(ShowsText(pane, "2317.TW"));

    // Edits a copy and hands it over, as the pane can only notice a new symbol by comparing it
    // with settings that are still the old ones.
    const std::unique_ptr<CModeData> edited = pane.GetActiveModeData()->Clone();
    edited->SetSymbol("2330.TW");
    pane.ApplyModeData(edited.get());
    CHECK(ShowsText(pane, "2330.TW"));
}

TEST_CASE_FIXTURE(PageFixture, "a pane that does no more than paint its symbol follows the market and the page keys")
{
    CPaneWnd& pane = *page.AddPane({PaneMode::MultiChart}).GetPaneWnd(0);
    REQUIRE(SendSymbol(pane, "2330.TW"));
    market.Do("price 2330.TW 951");
    // The price arrives through the message loop, so the test pumps messages until it is painted.
    CHECK(PumpUntil([&] { return ShowsText(pane, "951"); }));
    BOOL passOn = TRUE;
    CHECK(pane.RunKeyCode(VK_NEXT, passOn));
    CHECK_FALSE(ShowsText(pane, "2330.TW"));
}

TEST_CASE_FIXTURE(PageFixture, "the settings sheet writes only what the user changed, and refuses what is out of range")
{
    // The reference is read again after the sheet has closed, so the sheet must write into this
    // object and not replace it.
    auto& settings = page.AddPane({PaneMode::Tick}).GetActivePaneWnd()->GetSettings<TickData>();
    settings.m_symbolID = "2330.TW";
    // The sheet offers only 1 and 2. Pressing OK without touching the field must leave 14 as it
    // is.
    settings.m_kind = 14;
    const TickData before = settings;
    AnswerWith(IDOK);
    page.Run(PaneCommand::Settings);
    CHECK(settings.HasSameSettings(before));

    WhenModal([](CWnd& sheet) {
        KeepPicture(sheet, "sheet");
        CEdit& seconds = FindControl<CEdit>(sheet, 2);
        CHECK_FALSE(seconds.IsWindowEnabled());
        ClickText(sheet, "輪播");
        ClickText(sheet, "領先指標");
        FindControl<CEdit>(sheet).SetWindowText("2317");
        auto& rows = FindControl<CCheckListBox>(sheet);
        // Clicks the box of the second row. The list of ticks was empty, which the sheet shows as
        // all ticked, so 1 and 3 remain.
        Click(rows, {10, rows.GetItemRect(1).CenterPoint().y});

        // 2 is below the minimum of 3: OK brings a message, which the prepared answer closes, and
        // the sheet must stay open with nothing lost.
        seconds.SetWindowText("2");
        AnswerWith(IDOK);
        Press(sheet, IDOK);
        CHECK(sheet.ContinueModal());
        seconds.SetWindowText("60");
        Press(sheet, IDOK);
    });
    page.Run(PaneCommand::Settings);
    CHECK(settings.m_rotates);
    CHECK(settings.m_cycleSecs == 60);
    CHECK(settings.m_kind == 2);
    CHECK(settings.m_symbolID == "2317.TW");
    CHECK(settings.m_ticked == std::vector{1, 3});
}

TEST_CASE_FIXTURE(PageFixture, "saved defaults reach new panes, and a sheet that takes them keeps its symbol")
{
    auto& first = page.AddPane({PaneMode::Tick}).GetActivePaneWnd()->GetSettings<TickData>();
    first.m_symbolID = "2330.TW";
    first.m_cycleSecs = 77;
    // Opens the sheet of the active pane, presses one of the two default buttons, agrees to its
    // question and closes with OK.
    const auto useButton = [&](UINT button) {
        WhenModal([button](CWnd& sheet) {
            AnswerWith(IDYES);
            Press(sheet, button);
            Press(sheet, IDOK);
        });
        page.Run(PaneCommand::Settings);
    };
    useButton(CModePropertySheet::ID_SET_AS_DEFAULT);
    LoadModeDefaults();

    auto& second = page.AddPane({PaneMode::Tick}).GetActivePaneWnd()->GetSettings<TickData>();
    CHECK(second.m_cycleSecs == 77);
    second.m_cycleSecs = 9;
    second.m_symbolID = "2317.TW";
    useButton(CModePropertySheet::ID_USE_DEFAULT);
    CHECK(second.m_cycleSecs == 77);
    // The defaults were saved from a pane showing 2330.TW, yet only the cycle time is taken over
    // from them.
    CHECK(second.m_symbolID == "2317.TW");
}

TEST_CASE_FIXTURE(PageFixture, "the menus of a pane and of its tab strip run their commands")
{
    CPaneFrame& frame = page.AddPane({PaneMode::Unassigned, PaneMode::Tick});
    // The captures by reference hold, because the menu opens and closes before the lambda returns.
    // PumpMessages lets the chosen command run before the next check.
    const auto choose = [&](CPoint point, cstr item) {
        WhenModal([&](CWnd& menu) {
            CHECK_FALSE(ShowsText(menu, "績效比較"));
            CHECK(ClickText(menu, item));
        });
        RightClick(frame, point);
        PumpMessages();
    };
    choose({100, 100}, "技術分析");
    CHECK(frame.GetActivePaneWnd()->GetMode() == PaneMode::KChart);
    choose({400, 8}, "新增頁籤");
    CHECK(frame.GetTabCount() == 3);
    // On the tab strip this item selects the tab of that title. It was tab 1 and moved to 2 when
    // the new tab was put behind tab 0.
    choose({400, 8}, "商品盤勢");
    CHECK(frame.GetActiveTabIndex() == 2);
    choose({100, 100}, "新增頁籤...");
    CHECK(frame.GetTabCount() == 4);
    frame.SelectTab(2);

    const int size = frame.GetActivePaneWnd()->GetActiveModeData()->m_font.GetSize();
    page.Run(CFontSize::ID_FONT_LARGER);
    CHECK(frame.GetActivePaneWnd()->GetActiveModeData()->m_font.GetSize() > size);
}
