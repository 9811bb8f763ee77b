/*
 * Opens the window types of the program in a test client and checks that they bear odd settings,
 * typed codes and changes of style. Each test makes a fresh data folder, starts a client on it and
 * takes the page of the active document. Three of the tests then walk the modes from
 * PaneMode::Tick up to PaneMode::Count and pass over those that are hidden or not built. Settings
 * reach a pane through a CUniformSet, and what a pane shows is read back from its painted texts.
 */
#include "panekit/framework/WindowTypes.h"
#include "app/commands/FrameCommands.h"
#include "modules/utility/TextUtil.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/PaneFrame.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"
#include "ui/style/ColorSet.h"

namespace {

// The colours and text heights that a pane painted, each kept once. Two looks thus compare equal
// even if the number or order of the texts has changed in between.
struct Look {
    std::set<COLORREF> colors;
    std::set<int> heights;
};

Look LookOf(CWnd& pane)
{
    Look look;
    for (const PaintedText& text : GetPaintedTexts(pane)) {
        look.colors.insert(text.color);
        look.heights.insert(text.rect.Height());
    }
    return look;
}

// Stored settings of any window type, all with the same value. Symbols and lists are missing: a pane that knew none of
// them would show nothing.
class CUniformSet : public IAttrSet {
public:
    explicit CUniformSet(cstr value)
        : m_value(value)
    {
    }

    // Names in the table come first, and an entry of nullopt there means that the setting is
    // missing. All other names get the value of this set.
    std::optional<CString> GetText(cstr name) const override
    {
        static const std::map<CString, std::optional<CString>> others{
            {"SymbolID", std::nullopt}, {"WatchListID", std::nullopt},
            {"ListID", std::nullopt},   {"Index", "0"},  // the first sub-chart of a K-line chart
            {"ID", "1000,1010"},                         // its indicator, which adds its period to the index of a bar
        };
        const auto found = others.find(name);
        return found != others.end() ? found->second : m_value;
    }
    // The child carries the same value, so settings nested at any depth meet the same numbers. It
    // does not know the table's names any differently from its parent.
    std::unique_ptr<IAttrSet> GetChild(cstr) override { return std::make_unique<CUniformSet>(m_value); }
    std::unique_ptr<IAttrSet> GetKeyedChild(cstr name, cstr, int) override { return GetChild(name); }
    // Gives exactly one child for any name, so that loops over stored items run once instead of
    // being skipped.
    std::vector<std::unique_ptr<IAttrSet>> GetChildren(cstr name) override
    {
        std::vector<std::unique_ptr<IAttrSet>> children;
        children.push_back(GetChild(name));
        return children;
    }
    CString GetXml() const override { return "<Mode/>"; }

    void SetText(cstr, cstr) override {}
    std::string GetFileBytes() const override { return {}; }
    bool SetXml(cstr) override { return false; }

private:
    CString m_value;
};

}  // namespace

TEST_CASE("no window type is harmed by the numbers of a page file")
{
    // The folder is declared before the client and is therefore destroyed after it, so the client
    // has its data until it is gone.
    const CFreshDataFolder folder;
    const CTestClient client;
    client.Command(FrameCommand::CopyToNewPage);
    auto& page = static_cast<CPageViewWnd&>(*client.Frame().GetWorkspaces().GetActiveDoc()->GetRootWindow());
    CPaneFrame& frame = *page.GetActivePaneFrame();
    for (int mode = PaneMode::Tick; mode < PaneMode::Count; ++mode) {
        if (IsModeHidden(mode) || !IsModeBuilt(mode))
            continue;
        // The largest and the smallest 32-bit int: adding to the one or negating the other
        // overflows.
        for (const CString number : {"2147483647", "-2147483648"}) {
            // Tries the number alone and then eight of it joined by commas, for settings that hold
            // a list.
            for (const CString& value : {number, Join(std::vector<CString>(8, number), ",")}) {
                INFO(GetModeName(mode), " ", value);
                CUniformSet stored(value);
                std::unique_ptr<CModeData> settings = MakeModeData(mode);
                settings->Load(stored, PAGE_VERSION);
                const auto tab = std::make_shared<CPaneData>();
                tab->SetMode(mode);
                tab->AddModeData(std::move(settings));
                // A failure ends the test here, since the lines below use the pane of the new tab.
                REQUIRE(frame.ReplaceTab(0, tab));
                // The pane is asked for anew at each poll, so no reference to a replaced one is
                // kept.
                REQUIRE(PumpUntil([&] { return frame.GetActivePaneWnd()->IsReady(); }));
                PumpMessages();
                // The texts are dropped, as it is the painting with these settings that is tried.
                GetPaintedTexts(*frame.GetActivePaneWnd());
            }
        }
    }
}

TEST_CASE("every window type has a code to type")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    client.Command(FrameCommand::CopyToNewPage);  // a copy, since the program's own pages keep their window types
    auto& page = static_cast<CPageViewWnd&>(*client.Frame().GetWorkspaces().GetActiveDoc()->GetRootWindow());
    for (int mode = PaneMode::Tick; mode < PaneMode::Count; ++mode) {
        if (IsModeHidden(mode) || !IsModeBuilt(mode))
            continue;
        // The code is a star and the mode plus 20, so mode 3 is typed as "*23".
        CString code = fmt::format("*{}", 20 + mode);
        CHECK(page.HandleTypedCode(code));
        CHECK(GetModeName(page.GetActivePaneWnd()->GetMode()) == GetModeName(mode));
    }
}

TEST_CASE("a client without trading has no order reports for a pane")
{
    const CFreshDataFolder folder;
    const CTestClient client("quote");
    client.Command(FrameCommand::CopyToNewPage);
    auto& page = static_cast<CPageViewWnd&>(*client.Frame().GetWorkspaces().GetActiveDoc()->GetRootWindow());
    CString news = fmt::format("*{}", 20 + PaneMode::News), reports = fmt::format("*{}", 20 + PaneMode::QuickReport);
    // The code of the news window must work here. Otherwise the refusal below could just mean that
    // this client takes no codes at all.
    CHECK(page.HandleTypedCode(news));
    CHECK_FALSE(page.HandleTypedCode(reports));
}

TEST_CASE("every window type follows the colour style and the size of letters")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    auto& page = static_cast<CPageViewWnd&>(*client.Frame().GetWorkspaces().GetActiveDoc()->GetRootWindow());
    CPaneFrame& frame = *page.GetActivePaneFrame();
    for (int mode = PaneMode::Tick; mode < PaneMode::Count; ++mode) {
        if (IsModeHidden(mode) || !IsModeBuilt(mode))
            continue;
        INFO(GetModeName(mode));
        REQUIRE(frame.SwitchMode(mode));
        // Fetched after the switch, and used for all looks of this round, so that they compare the
        // same pane.
        CPaneWnd& pane = *frame.GetActivePaneWnd();
        REQUIRE(PumpUntil([&] { return pane.IsReady(); }));
        const Look usual = LookOf(pane);
        client.Command(FrameCommand::FirstColorStyle + CColorSet::STYLE_WHITE);
        const Look white = LookOf(pane);
        // A pane that painted no text has no colours to compare and passes. The extra parentheses
        // hand the whole condition to the macro as one value.
        CHECK((usual.colors.empty() || white.colors != usual.colors));
        // Comes before the check of the font, so that types without one also leave the black style
        // behind. If white stayed on, the usual look of the next type would already be white and
        // its colour check would fail.
        client.Command(FrameCommand::FirstColorStyle + CColorSet::STYLE_BLACK);
        if (!GetModeTraits(mode).hasFont)
            continue;
        for (int step = 0; step < 3; ++step)
            client.Command(CFontSize::ID_FONT_LARGER);
        // Compares with the heights read earlier in this round, because the letters are not set
        // back to their size between types.
        CHECK((white.heights.empty() || LookOf(pane).heights != white.heights));
    }
}
