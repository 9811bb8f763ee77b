/*
 * Carries the settings of one data folder into another through the export and import commands, and
 * checks what arrives there and which questions are asked. The handler for a dialog is registered
 * before the command or button that opens it. Transfer() therefore registers the one for the file
 * dialog first, and that handler registers the expected message boxes before it confirms the file.
 * One test follows the exported values from the first client into a second one; the other looks at
 * a changed page that the import finds open.
 */
#include "app/StockMgrUtil.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/PageCommands.h"
#include "app/commands/TradeCommands.h"
#include "app/settings/Config.h"
#include "app/settings/SysParam.h"
#include "modules/alerts/AlertFiles.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/lists/TitleMgr.h"
#include "pages/model/PageFile.h"
#include "platform/dialogs/DialogIds.h"
#include "services/MgrAlert.h"
#include "services/VelcMgr.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"
#include "trade/frame/TradeDesk.h"

namespace {

// the expected message boxes: a part of each text, and the button to press
using Answers = std::vector<std::pair<CString, int>>;

// Takes the first answer for the next box and hands the rest to a further call, so {A, B} expects
// A and then B. The list must not be empty, because front() is read.
void ExpectMessages(Answers answers)
{
    // Copies the answers, since this function returns before the box opens.
    WhenModal([=](CWnd& box) {
        KeepPicture(box, "transfer-" + answers.front().first);
        CHECK_MESSAGE(ShowsText(box, answers.front().first), answers.front().first);
        // Comes before the button is pressed, because the next box can open while SendMessage() is
        // still running.
        if (answers.size() > 1)
            ExpectMessages({answers.begin() + 1, answers.end()});
        box.SendMessage(WM_COMMAND, answers.front().second);
    });
}

void Transfer(const CTestClient& client, UINT command, const Path& file, const Answers& answers)
{
    WhenModal([&](CWnd& dialog) {
        KeepPicture(dialog, fmt::format("transfer-{}", command));
        // The path goes to whatever has the focus, so the file dialog must open with the focus in
        // its name field.
        CWnd::GetFocus()->SetWindowText(file.string());
        ExpectMessages(answers);
        dialog.SendMessage(WM_COMMAND, IDOK);
    });
    client.Command(command);
}

}  // namespace

TEST_CASE("exported settings come alive in another installation")
{
    const CString splitPage = "b@page://[PELM.RCFILE]\\多檔分割";
    // Stands outside the block below, because the second client still reads the exported file from
    // this folder.
    const CFreshDataFolder first;
    const Path file = first.GetPath() / "mine.velsf";
    {
        const CTestClient client;
        CVELSymbolListMgr& lists = GetStockMgr()->GetSymbolListMgr();
        lists.SetEntries(lists.GetLists().front().id, {"1101.TW"});
        GetStockMgr()->GetTitleMgr().SetTitle({"own", "自訂", 10, "1,2"});
        SaveAlertList(GetConfig().GetPersonFolder(), {{.id = "1", .name = "突破", .symbol = "1101.TW", .value = 9999}});
        GetSysParam().DefaultFont = 20;
        GetSysParam().SetHomePage(0, CSysParam::HOME_PAGE_CUSTOM, "x@http://x.test/");
        GetSysParam().SetHomePage(1, CSysParam::HOME_PAGE_CUSTOM, splitPage);
        GetSysParam().Save();
        Transfer(client, FrameCommand::ExportSettings, file, {{"匯出成功", IDOK}});
    }

    const CFreshDataFolder second;
    const CTestClient client;
    // The first stock must be on screen before the import, so that 台泥 in its place later shows
    // that the window took over the list.
    REQUIRE(PumpUntil([&] { return ShowsText(client.Frame(), "台積電"); }));
    const Path damaged = first.GetPath() / "cut.velsf";
    // The first 300 bytes are too few for a whole file. The import must report the damage without
    // asking whether to import.
    REQUIRE(WriteFileAtomically(damaged, ReadFile(file)->substr(0, 300)));
    Transfer(client, FrameCommand::ImportSettings, damaged, {{"已經損毀", IDOK}});
    Transfer(client, FrameCommand::ImportSettings, file, {{"確定要匯入嗎", IDNO}});
    CHECK(LoadAlertList(GetConfig().GetPersonFolder()).empty());

    // Without this step the bar would be closed anyway, and the check after the import would prove
    // nothing.
    client.Command(TradeCommand::ToggleOrderBar);
    Transfer(client, FrameCommand::ImportSettings, file, {{"確定要匯入嗎", IDYES}, {"匯入成功", IDOK}});
    // The import restores the order bar, which was closed when the settings were exported.
    CHECK(!client.Frame().GetTradeDesk()->GetPaneManager().IsShown(CTradePaneManager::Bar::Order));
    CHECK(GetSysParam().DefaultFont == 20);
    CHECK(GetSysParam().GetHomePageUrl(0).empty());  // nobody's site opens by itself after an import
    CHECK(GetSysParam().GetHomePageUrl(1) == splitPage);
    CHECK(GetStockMgr()->GetTitleMgr().GetTitle("own"));
    CHECK(GetStockMgr()->GetSymbolListMgr().GetLists().front().entries == std::vector<CString>{"1101.TW"});
    CHECK(PumpUntil([&] { return ShowsText(client.Frame(), "台泥"); }));
    CHECK(PumpUntil([] { return GetMgrAlert().GetAlerts().size() == 1; }));
    KeepPicture(client.Frame(), "transfer-done");
}

TEST_CASE("an import asks about a changed page before it reads the page again")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    const Path file = folder.GetPath() / "mine.velsf";
    Transfer(client, FrameCommand::ExportSettings, file, {{"匯出成功", IDOK}});
    client.Command(FrameCommand::CopyToNewPage);
    WhenModal([](CWnd&) {
        TypeText("changed");
        PressKey(VK_RETURN);
    });
    client.Command(PageCommand::SaveAs);
    // Keeps the split below unsaved, so that the import has a change to ask about.
    GetSysParam().AutoSavePage = false;
    client.Command(PageCommand::SplitTwoRows);

    Transfer(client, FrameCommand::ImportSettings, file,
             {{"確定要匯入嗎", IDYES}, {"changed", IDYES}, {"匯入成功", IDOK}});
    // Reads the file and not the open page: the panes tell whether the answer IDYES stored the
    // split.
    const Result<LoadedPage> page = LoadPage((GetConfig().GetUserPageFolder() / "changed.velp").string());
    REQUIRE(page);
    CHECK(page->pages->GetActivePage()->GetPaneCount() == 5);
}
