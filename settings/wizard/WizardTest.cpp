/*
 * Drives the wizard through its dialog, from the page command that opens it to the settings that
 * end up in the pane. Two small window types are set up, each with one flag behind a check box, so
 * that a click leaves a trace to check. WhenModal has to come before page.Run, because Run does
 * not return until the dialog is closed.
 */
#include "market/testing/TestMarket.h"
#include "panekit/framework/testing/TestPage.h"
#include "settings/wizard/WizardPropertySheet.h"
#include "tests/support/Testing.h"

namespace {

constexpr UINT IDS_RENAME = 59324;     // 重新命名
constexpr UINT IDS_SHOW_TABS = 59334;  // 顯示標籤

// The mode is a template argument, so each window type gets a settings class and table of its own.
template <int mode>
class CTestModeData : public CModeDataOf<CTestModeData<mode>, mode, CSymbolModeData> {
public:
    bool m_flag = false;
    static inline const SettingsTable<CTestModeData> s_settings{{"Flag", &CTestModeData::m_flag}};
};

using TickData = CTestModeData<PaneMode::Tick>;
using ChartData = CTestModeData<PaneMode::KChart>;

const WindowType<TickData, CPaneWnd> tickType(36002);    // 商品盤勢
const WindowType<ChartData, CPaneWnd> chartType(36011);  // 技術分析
// The check boxes of the two types have different labels, which tells their pages apart although
// the page titles are equal.
const SettingsSheet tickSheet{
    PaneMode::Tick, [] {
        return std::vector<SettingsPage>{{IDS_RENAME, {CheckField(IDS_RENAME, &TickData::m_flag)}}};
    }};
const SettingsSheet chartSheet{PaneMode::KChart, [] {
                                   return std::vector<SettingsPage>{
                                       {IDS_RENAME, {CheckField(IDS_SHOW_TABS, &ChartData::m_flag)}},
                                       {IDS_RENAME, {FontField()}}};
                               }};

}  // namespace

TEST_CASE("the wizard shows the pages of the chosen type, which starts with the pane's symbol")
{
    CTestMarket market;
    CTestPage page;
    CPaneFrame& frame = page.AddPane({PaneMode::Tick});
    // Set on the Tick settings only, so finding it in the chart later proves that it was carried
    // over.
    frame.GetActiveTabData()->GetActiveModeData()->SetSymbol("2317.TW");

    // Both rounds make the same choices. The check at the start of the second proves that
    // cancelling the first left the pane as it was.
    for (const int lastButton : {int{IDCANCEL}, int{ID_WIZFINISH}}) {
        CHECK(frame.GetActiveTabData()->GetMode() == PaneMode::Tick);
        WhenModal([&](CWnd& wizard) {
            CHECK_FALSE(ShowsText(wizard, "報價組合"));
            // Nothing has been chosen yet, so Next leads to the page of the pane's current type.
            Click(*wizard.GetDlgItem(ID_WIZNEXT));
            CHECK(ShowsText(wizard, "重新命名"));
            Click(*wizard.GetDlgItem(ID_WIZBACK));
            CHECK(ClickText(wizard, GetModeName(PaneMode::KChart)));
            Click(*wizard.GetDlgItem(ID_WIZNEXT));
            CHECK(ClickText(wizard, "顯示標籤"));
            Click(*wizard.GetDlgItem(lastButton));
        });
        page.Run(PaneCommand::Wizard);
    }
    // Ends the test on failure, since the lines below read the settings as ChartData.
    REQUIRE(frame.GetActiveTabData()->GetMode() == PaneMode::KChart);
    CHECK(frame.GetActivePaneWnd()->GetSettings<ChartData>().m_flag);
    CHECK(frame.GetActivePaneWnd()->GetSettings<ChartData>().m_symbolID == "2317.TW");
}

TEST_CASE("for a fixed type it opens on that type's first page")
{
    CTestMarket market;
    CTestPage page;
    CPaneFrame& frame = page.AddPane({PaneMode::Unassigned});
    WhenModal([](CWnd& wizard) {
        // The check box is reachable without Next, because a fixed type has no page to choose it
        // on.
        CHECK(ClickText(wizard, "重新命名"));
        PressKey(VK_RETURN);
    });
    page.Run(UINT{PaneCommand::WizardForModeBase} + PaneMode::Tick);
    REQUIRE(frame.GetActiveTabData()->GetMode() == PaneMode::Tick);
    CHECK(frame.GetActivePaneWnd()->GetSettings<TickData>().m_flag);
}
