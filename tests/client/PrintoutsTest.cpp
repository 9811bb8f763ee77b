/*
 * Prints pages to PDF files and checks the result from outside: by the pictures in the file or by
 * the number of sheets. Both cases start a client on a fresh data folder, set the panes to the
 * wanted window types and wait until these are ready. They then pass the view that holds the page
 * to PrintPages. The wait matters, since a pane that is still loading would be printed without its
 * contents.
 */
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "pages/view/VelView.h"
#include "panekit/framework/PaneFrame.h"
#include "panekit/framework/WindowTypes.h"
#include "platform/printing/Printing.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"

namespace {

// In pixels. A wider picture in the PDF is taken as a sign that a window was printed as an image
// instead of as texts.
constexpr int widestIcon = 64;

// Reads the number after each mark; atoi stops at the first character that is no digit, so "/Width
// 48" followed by a line break gives 48. Without any match the result is 0. The mark relies on the
// width standing directly below the subtype, in uncompressed text.
int WidestPicture(const std::string& pdf)
{
    constexpr std::string_view mark = "/Subtype /Image\n/Width ";
    int widest = 0;
    for (std::size_t at = pdf.find(mark); at != std::string::npos; at = pdf.find(mark, at + 1))
        widest = std::max(widest, std::atoi(pdf.c_str() + at + mark.size()));
    return widest;
}

}  // namespace

TEST_CASE("every window type prints its texts as texts")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    auto& page = static_cast<CPageViewWnd&>(*client.Frame().GetWorkspaces().GetActiveDoc()->GetRootWindow());
    CPaneFrame& frame = *page.GetActivePaneWnd()->GetPaneFrame();
    IPrintable& view = *page.FindAncestor<CvelView>();
    for (int mode = PaneMode::Tick; mode < PaneMode::Count; ++mode) {
        if (!IsModeBuilt(mode))
            continue;
        INFO(mode);
        REQUIRE(frame.SwitchMode(mode));
        REQUIRE(PumpUntil([&] { return frame.GetActivePaneWnd()->IsReady(); }));
        CPrintInfo info;
        info.range = PrintRange::Selection;
        info.settings.pdfFile = (folder / fmt::format("{}.pdf", mode)).string();
        REQUIRE(PrintPages(view, info));
        const Result<std::string> pdf = ReadFile(info.settings.pdfFile.c_str());
        CHECK(WidestPicture(*pdf) <= widestIcon);
    }
}

TEST_CASE("a page of tables alone is printed as it looks, or table by table when rows are out of view")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    REQUIRE(client.Frame().ExecuteCommandString("page://[PELM.RCFILE]\\委託成交回報", 0));
    auto& page = static_cast<CPageViewWnd&>(*client.Frame().GetWorkspaces().GetActiveDoc()->GetRootWindow());
    for (int place = 0; place < page.GetPaneFrameCount(); ++place) {
        CPaneFrame& frame = *page.GetPaneFrameAt(place);
        REQUIRE(frame.SwitchMode(PaneMode::Quote));
        REQUIRE(PumpUntil([&] { return frame.GetActivePaneWnd()->IsReady(); }));
    }
    // Looks up the root window at each call, because the last check prints another page than the
    // one `page` refers to.
    const auto countSheets = [&] {
        CPrintInfo info;
        info.settings.pdfFile = (folder / "page.pdf").string();
        CWnd& shown = *client.Frame().GetWorkspaces().GetActiveDoc()->GetRootWindow();
        REQUIRE(PrintPages(static_cast<IPrintable&>(*shown.FindAncestor<CvelView>()), info));
        return info.pageCount;
    };
    CHECK(countSheets() == 1);
    // At this size the tables no longer show all their rows, so each pane is expected on a sheet
    // of its own.
    client.Frame().MoveWindow({0, 0, 900, 500});
    PumpMessages();
    CHECK(countSheets() == page.GetPaneFrameCount());
    REQUIRE(client.Frame().ExecuteCommandString("page://[PELM.RCFILE]\\即時新聞?SIMMKT", 0));
    REQUIRE(PumpUntil([&] { return ShowsText(client.Frame(), "《台股"); }));
    CHECK(countSheets() == 1);  // a table of news has only the headlines in view
}
