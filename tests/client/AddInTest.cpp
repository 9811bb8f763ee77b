/*
 * Takes a test add-in through its whole life inside a running client, then loads the same module
 * as a quote API. The add-in notes what it hears and does in a log. TakeLog hands out what is new
 * since the last call, so each check sees only the step before it. The steps build on each other:
 * every Pause key makes the add-in do its next piece of work, in the order of the table `works`.
 */
#include "app/commands/FrameCommands.h"
#include "app/settings/AppIni.h"
#include "frame/manager/FrameMgr.h"
#include "frame/manager/PluginHost.h"
#include "platform/windows/Keys.h"
#include "services/MgrNydQuote.h"
#include "tests/client/LoginSteps.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"
#include "trade/mit/TaskMgr.h"

#include <dlfcn.h>

namespace {

// Answers the next dialogs with OK, as the user does.
void AnswerDialogs(int count)
{
    // Prepares for the next dialog before it answers this one, because the answer may open that
    // dialog at once. A count of 3 answers three dialogs in a row, and 0 none.
    if (count > 0)
        WhenModal([count](CWnd& dialog) {
            AnswerDialogs(count - 1);
            dialog.PostMessage(WM_COMMAND, IDOK);
        });
}

}  // namespace

TEST_CASE("an add-in works with quotes, symbols, orders and touch orders, and starts again after it was closed")
{
    const CFreshDataFolder data;
    const CTestClient client;
    const Path folder = ProgramFolder() / "test-addins";
    // This handle keeps the module loaded when the host lets go of it, so `takeLog` stays valid
    // and the last "fini" can still be read.
    void* const library = dlopen((folder / "velOrvixTrade.so").c_str(), RTLD_NOW);
    REQUIRE(library);
    const auto takeLog = reinterpret_cast<const char* (*)()>(dlsym(library, "TakeLog"));
    const auto log = [&] { return CString(takeLog()); };
    {
        // The block ends the host's life before the check for "fini" that follows it.
        CPluginHost host(CFrameMgr::Get()->GetAppInterface(), *CFrameMgr::Get(), folder);
        // A name that leads out of the folder starts nothing.
        host.PluginCommand("?../velOrvixTrade.so");
        CHECK(log().empty());
        // The first call starts the add-in and shows it. The next one finds it running and only
        // shows it.
        host.PluginCommand("??ORVIXTRADE");
        CHECK(log() == "init 台積電 show ");
        host.PluginCommand("?ORVIXTRADE");
        CHECK(log() == "show ");

        host.HideWindows();
        host.RestoreWindows();
        // A second restore without a hide in between must not reach the add-in.
        host.RestoreWindows();
        CHECK(log() == "hide show ");

        MSG pause{.message = WM_KEYDOWN, .wParam = VK_PAUSE};
        client.Command(FrameCommand::PlainFullScreen);
        const struct {
            const char* done;
            int dialogs = 0;  // how many the user answers with OK
        } works[] = {
            {"page menu none object object object object colors "},
            {"follows "},
            {"張股 "},
            {"2330.TW：委託價格不符升降單位 "},
            {"92,000 "},
            {"鴻海 ", 1},
            {"898 897 cancelled ", 3},
            {"1 "},
            {"touch2 2330.TW 950 touch5 2330.TW 950 1 1 1 "},
            {"2330.TW,2317.TW,2603.TW sorted "},
        };
        for (const auto& work : works) {
            // Must come before the key, since the add-in opens its dialogs while it handles the
            // message.
            AnswerDialogs(work.dialogs);
            CHECK(host.PreTranslateMessage(&pause));
            CHECK(log() == work.done);
        }
        // Full screen was switched on before the loop, so one of the works must have ended it.
        CHECK_FALSE(client.Frame().IsPlainFullScreen());
        CHECK(PumpUntil([&] { return client.Frame().GetWorkspaces().GetCurrentSymbol() == "2603.TW"; }));
        CHECK(PumpUntil([] { return CountOrdersAtBroker() == 2; }));

        COrder order{.bs = NyT_BS::Buy, .userPrice = 950, .vol = 1000, .prodId = "2330.TW", .accountId = STOCKS};
        GetMITHost()->AddTask(CMITTask(order, MITPriceCode::Market, 940));
        CHECK(log() == "touch2 2330.TW 950 ");
        Force("price 2330.TW 950");
        CString heard;
        CHECK(PumpUntil([&] {
            // Each call of log() empties the log, so the pieces are gathered until the touch has
            // come. The trade may be in an earlier piece.
            heard += log();
            return heard.Contains("touch1 2330.TW 950 ");
        }));
        CHECK(heard.Contains("trade 950.00 "));

        IKeloApp& application = CFrameMgr::Get()->GetAppInterface();
        client.Command(FrameCommand::PlainFullScreen);
        // Set up before the menu opens, because the call that shows it waits for a choice.
        WhenModal([](CWnd& menu) { CHECK(ClickText(menu, "技術分析")); });
        application.TrackPopupMenu(application.GetSymbolMenu("2330.TW"), 100, 100, &client.Frame());
        CHECK_FALSE(client.Frame().IsPlainFullScreen());
        CHECK(PumpUntil([&] { return client.Frame().GetWorkspaces().GetCurrentSymbol() == "2330.TW"; }));

        // All works are done, so this key closes the add-in. The next one finds nobody who takes
        // it.
        CHECK(host.PreTranslateMessage(&pause));
        CHECK(log() == "fini closed ");
        CHECK_FALSE(host.PreTranslateMessage(&pause));
        // The same task that was reported as "touch2" above goes unheard now that the add-in is
        // closed.
        GetMITHost()->AddTask(CMITTask(order, MITPriceCode::Market, 940));
        CHECK(log().empty());
        // The same host can start the add-in anew, with a second "init".
        host.PluginCommand("?ORVIXTRADE");
        CHECK(log() == "init 台積電 show ");
        CHECK(host.AskSmartOrders("demo").areWaiting);
        CHECK(host.AskSmartOrders("").version == 1.5);
    }
    CHECK(log() == "fini ");

    CMgrNydQuote api(folder / "velOrvixTrade.so");
    CHECK(api.InitPre());
    CHECK(log().empty());  // the module was not loaded, because the setting quoteApi is off
    GetAppIni().quoteApi = true;
    CHECK(api.InitPre());
    GetAppIni().quoteApiCount = 5;
    api.ApplyLimits();  // the login does not allow the API
    api.TermPos();
    CHECK(log() == "api off 5 fini ");
    // Comes last, because `takeLog` points into the module.
    dlclose(library);
}
