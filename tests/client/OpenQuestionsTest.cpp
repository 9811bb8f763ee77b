#include "app/MainFrameInterface.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/PageCommands.h"
#include "app/settings/Config.h"
#include "frame/manager/FrameMgr.h"
#include "pages/view/VelDoc.h"
#include "platform/dialogs/DialogIds.h"
#include "services/Session.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"

using namespace PageCommand;

namespace {

constexpr const char* OTHER_SYMBOL = "2317.TW";
constexpr int IDC_NAME = 1121;

// What a question about the page may change in it.
struct PageShape {
    explicit PageShape(const CMultiPageData& pages)
        : tabs(pages.GetPageCount())
        , panes(pages.GetPage(0)->GetPaneCount())
        , syncs(pages.SyncSymbol)
    {
    }
    bool operator==(const PageShape&) const = default;

    int tabs, panes;
    bool syncs;
};

CvelDoc& DocOf(const CTestClient& client)
{
    return *client.Frame().GetWorkspaces().GetActiveDoc();
}

void Force(cstr command)
{
    REQUIRE(CEmbeddedServices::Shared()->Do(command).starts_with("ok"));
}

}  // namespace

TEST_CASE("a question about a page is answered about that page, whatever wanted another one meanwhile")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    IMainFrame& frame = client.Frame();
    const CString start = DocOf(client).GetPageUrl().GetUrl();
    const std::pair<CString, std::function<void()>> wishes[] = {
        {"a double click on an alert", [&] { frame.OpenSymbolInActiveView(OTHER_SYMBOL, FALSE); }},
        {"a click on a symbol in a text", [&] { frame.OpenSymbolPage(OTHER_SYMBOL, 1); }},
        {"a link on a web page", [&] { frame.ExecuteCommandString("page://[PELM.RCFILE]\\多圖比較", 0); }},
        {"an add-in", [&] { frame.ExecuteFunction(51, OTHER_SYMBOL); }},
        {"a link from outside", [&] { CFrameMgr::Get()->OnCommandLine(CString("x,tick,") + OTHER_SYMBOL + ","); }},
    };
    struct {
        UINT command;
        std::function<void(PageShape&)> change;
    } questions[] = {
        {DeleteTab, [](PageShape& page) { --page.tabs, page.panes = 1; }},
        {RenameTab, [](PageShape&) {}},
        {ReorderTabs, [](PageShape&) {}},
        {SetRotation, [](PageShape&) {}},
        {DeletePane, [](PageShape& page) { --page.panes; }},
        {PasteSpecial, [](PageShape&) {}},
        {SyncPages, [](PageShape& page) { page.syncs = true; }},
    };
    for (const auto& [command, change] : questions) {
        for (const auto& [who, wish] : wishes) {
            CAPTURE(command);
            CAPTURE(who);
            REQUIRE(frame.ExecuteCommandString(start, 0));
            client.Command(FrameCommand::CopyToNewPage);
            client.Command(Copy);
            client.Command(InsertBlankTab);
            client.Command(NextPage);
            const std::shared_ptr<CMultiPageData> asked = DocOf(client).GetMultiPageData();
            PageShape expected(*asked);
            change(expected);
            WhenModal([&](CWnd& question) {
                wish();
                PumpMessages();
                CHECK(DocOf(client).GetMultiPageData() == asked);
                if (command == RenameTab)
                    question.SetDlgItemText(IDC_NAME, "renamed");
                question.PostMessage(WM_COMMAND, command == DeletePane ? IDYES : IDOK);
            });
            client.Command(command);
            CHECK(PageShape(*asked) == expected);
            CHECK(PumpUntil([&] {
                return DocOf(client).GetMultiPageData() != asked
                       || client.Frame().GetWorkspaces().GetCurrentSymbol() == OTHER_SYMBOL;
            }));
        }
    }
}
