/*
 * Tests news in the whole client: the bar of flashes, the news pane with its provider filter, the
 * window with an item's text, and the hand-over to a mail program. Headlines are put in through
 * the embedded services, and the tests pump messages until the text shows up in a window. Delays
 * and line breaks set there stay in force for the steps that follow, so the order of the steps in
 * the first test matters.
 */
#include "app/commands/ManagerCommands.h"
#include "app/settings/SysParam.h"
#include "frame/main/VelNewsBar.h"
#include "frame/manager/FrameMgr.h"
#include "news/bar/NewsBarWnd.h"
#include "news/store/NewsCage.h"
#include "panes/news/NewsPaneWnd.h"
#include "platform/core/ScopeExit.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"

namespace {

constexpr UINT ToggleNewsBar = 6253;

// Finds the visible window of that class that lies lowest on the screen.
template <class Window>
Window* FindBelow(const CWnd& parent)
{
    Window* found = nullptr;
    for (const HWND handle : parent.GetChildren()) {
        CWnd& child = *CWnd::FromHandle(handle);
        // A child of the wanted class is taken as it is; any other child is searched in turn, so
        // the window may lie at any depth.
        Window* here = dynamic_cast<Window*>(&child) ? dynamic_cast<Window*>(&child) : FindBelow<Window>(child);
        // A greater top means lower on the screen. Of two windows with the same top the first one
        // found stays, and the result is null if none is visible.
        if (here && here->IsWindowVisible() && (!found || here->GetWindowRect().top > found->GetWindowRect().top))
            found = here;
    }
    return found;
}

}  // namespace

TEST_CASE("a flash shows at once in the windows whose filter it passes, and a click opens its text")
{
    const CFreshDataFolder data;
    const CTestClient client;
    CMainFrame& frame = client.Frame();
    client.Command(ToggleNewsBar);
    REQUIRE(frame.ExecuteCommandString("page://[PELM.RCFILE]\\即時新聞?SIMMKT", 0));
    // Waits for a first headline as well as the pane, so that the pane is known to be filled
    // before the flash comes.
    REQUIRE(PumpUntil([&] { return FindBelow<CNewsPaneWnd>(frame) && ShowsText(frame, "《台股"); }));
    CNewsPaneWnd& pane = *FindBelow<CNewsPaneWnd>(frame);
    CNewsBarWnd& bar = *FindBelow<CNewsBarWnd>(frame);

    // The tag in the headline has to appear as plain characters, both in the bar and in the opened
    // text.
    CEmbeddedServices::Shared()->Do("news 測試<script>快訊");
    REQUIRE(PumpUntil([&] { return ShowsText(bar, "測試<script>快訊"); }));
    // The page was opened for the provider SIMMKT, and this flash does not pass that filter. The
    // bar already shows it, so the pane is not merely late.
    CHECK_FALSE(ShowsText(pane, "測試"));

    // The user has chosen a news provider that no longer exists. The pane shows all news, and keeps his choice.
    CNewsModeData settings = pane.GetSettings<CNewsModeData>();
    settings.m_providers = {"GONE"};
    pane.ApplyModeData(&settings);
    CHECK(ShowsText(pane, "測試<script>快訊"));
    CHECK(pane.GetSettings<CNewsModeData>().m_providers == settings.m_providers);

    REQUIRE(ClickText(bar, "測試<script>快訊"));
    REQUIRE(dynamic_cast<CVelNewsBar*>(TopmostShownWindow()));
    CHECK(ShowsText(*TopmostShownWindow(), "<script>"));
    REQUIRE(ClickText(*TopmostShownWindow(), "放大字型"));
    // Reads the settings in again, so the font size checked next is the stored one and not just a
    // value in memory.
    REQUIRE(GetSysParam().Reload());
    CHECK(GetSysParam().NewsFont > 0);
    PressKey(VK_ESCAPE);
    CHECK(TopmostShownWindow() == &frame);

    // Over a slow connection the text of a news item comes later than its headline, and is shown then.
    CEmbeddedServices::Shared()->Do("delay data 1000");
    CEmbeddedServices::Shared()->Do("news 遲到");
    REQUIRE(PumpUntil([&] { return ShowsText(bar, "遲到"); }));
    REQUIRE(ClickText(bar, "遲到"));
    // The window opens at once with the text still missing, as the data takes a second to come.
    CHECK_FALSE(ShowsText(*TopmostShownWindow(), "模擬市場"));
    CHECK(PumpUntil([] { return ShowsText(*TopmostShownWindow(), "模擬市場"); }));

    // If the connection breaks before a text has arrived, the client asks for the text again.
    CEmbeddedServices::Shared()->Do("news 失散");
    REQUIRE(PumpUntil([&] { return ShowsText(bar, "失散"); }));
    REQUIRE(ClickText(bar, "失散"));
    CHECK_FALSE(ShowsText(*TopmostShownWindow(), "模擬市場"));
    // The delay of a second is still in force, so the line breaks while the text is on its way.
    CEmbeddedServices::Shared()->Do("line off");
    CEmbeddedServices::Shared()->Do("line on");
    CHECK(PumpUntil([] { return ShowsText(*TopmostShownWindow(), "模擬市場"); }));
}

TEST_CASE("a provider's page that is opened before the line is up shows that provider")
{
    // Without known providers, SIMMKT has to be taken for a provider by the parameter alone.
    GetNewsCage().RemoveProviders();
    CNewsModeData settings;
    settings.SetInitSymbolParam("SIMMKT");
    settings.SetInitSymbolParam("2330.TW");
    // The parameters arrive one after another. The symbol and this last one must neither replace
    // the provider nor join it in the list.
    settings.SetInitSymbolParam("|1,G00020");
    CHECK(settings.m_filterProvider);
    CHECK(settings.m_providers == std::vector<CString>{"SIMMKT"});
}

TEST_CASE("a symbol entered on a page of news opens its own page")
{
    const CFreshDataFolder data;
    const CTestClient client;
    REQUIRE(client.Frame().ExecuteCommandString("page://[PELM.RCFILE]\\即時新聞?SIMMKT", 0));
    REQUIRE(PumpUntil([&] { return FindBelow<CNewsPaneWnd>(client.Frame()) != nullptr; }));
    client.Enter("2330");
    CHECK(PumpUntil([&] { return ShowsText(client.Frame(), "台積電(2330)"); }));
    // The symbol's page has taken the place of the news page, so no news pane is left in the
    // frame.
    CHECK_FALSE(FindBelow<CNewsPaneWnd>(client.Frame()));
}

TEST_CASE("the user's mail program gets a text of the news, and the logs, as files")
{
    const CFreshDataFolder data;
    const CTestClient client;
    const Path program = DataFolder() / "xdg-email", attached = DataFolder() / "attached";
    // The script stands in for the mail program. Its empty loop leaves `file` at the last
    // argument, the attachment, which is then copied to where the test can read it.
    const CString copyLast = "#!/bin/sh\nfor file; do :; done\ncp \"$file\" '" + attached.string() + "'\n";
    REQUIRE(WriteFileAtomically(program, copyLast));
    std::filesystem::permissions(program, std::filesystem::perms::owner_all);
    // A copy, because the pointer from getenv may not outlive the setenv below.
    const CString path = std::getenv("PATH");
    // Restores the path also when a REQUIRE ends the test early, so that later tests do not find
    // the script.
    const ScopeExit restore([&] { setenv("PATH", path.c_str(), true); });
    // The data folder comes first in the path, so the script is found before an installed program
    // of the same name.
    setenv("PATH", (DataFolder().string() + ":" + path).c_str(), true);
    const auto getsFileWith = [&](cstr text) {
        // The program runs on its own and the file may not exist yet; a missing file counts as
        // empty and is read again.
        return PumpUntil([&] { return CString(ReadFile(attached).value_or("")).Contains(text); });
    };

    client.Command(ToggleNewsBar);
    CEmbeddedServices::Shared()->Do("news 寄出的快訊");
    CNewsBarWnd& bar = *FindBelow<CNewsBarWnd>(client.Frame());
    REQUIRE(PumpUntil([&] { return ShowsText(bar, "寄出的快訊"); }));
    REQUIRE(ClickText(bar, "寄出的快訊"));
    bool isTold = false;
    WhenModal([&](CWnd& notice) { isTold = ShowsText(notice, "開啟郵件中"); });
    REQUIRE(ClickText(*TopmostShownWindow(), "寄給朋友"));
    CHECK(isTold);
    CHECK(getsFileWith("寄出的快訊"));

    CFrameMgr::Get()->SendMessage(WM_COMMAND, ManagerCommand::SendLogs);
    // The news text was copied to the same file before, so this waits until the logs have replaced
    // it.
    CHECK(getsFileWith("\x1f\x8b"));  // the logs are sent as a gzip file, which begins with these bytes
}
