#include "panekit/framework/WindowTypes.h"
#include "app/commands/FrameCommands.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/PaneFrame.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"
#include "ui/style/ColorSet.h"

namespace {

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

}  // namespace

TEST_CASE("every window type has a code to type")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    client.Command(FrameCommand::CopyToNewPage);  // a copy, since the program's own pages keep their window types
    auto& page = static_cast<CPageViewWnd&>(*client.Frame().GetWorkspaces().GetActiveDoc()->GetRootWindow());
    for (int mode = PaneMode::Tick; mode < PaneMode::Count; ++mode) {
        if (IsModeHidden(mode) || !IsModeBuilt(mode))
            continue;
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
        CPaneWnd& pane = *frame.GetActivePaneWnd();
        REQUIRE(PumpUntil([&] { return pane.IsReady(); }));
        const Look usual = LookOf(pane);
        client.Command(FrameCommand::FirstColorStyle + CColorSet::STYLE_WHITE);
        const Look white = LookOf(pane);
        CHECK((usual.colors.empty() || white.colors != usual.colors));
        client.Command(FrameCommand::FirstColorStyle + CColorSet::STYLE_BLACK);
        if (!GetModeTraits(mode).hasFont)
            continue;
        for (int step = 0; step < 3; ++step)
            client.Command(CFontSize::ID_FONT_LARGER);
        CHECK((white.heights.empty() || LookOf(pane).heights != white.heights));
    }
}
