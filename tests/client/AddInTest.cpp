#include "app/commands/FrameCommands.h"
#include "app/settings/AppIni.h"
#include "frame/manager/FrameMgr.h"
#include "frame/manager/PluginHost.h"
#include "services/MgrNydQuote.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"

#include <dlfcn.h>

TEST_CASE("an add-in shows its window, reads quotes, sends an order, and starts again after it was closed")
{
    constexpr int order = 100, close = 101, ask = 102;
    const CFreshDataFolder data;
    const CTestClient client;
    const Path folder = ProgramFolder() / "test-addins";
    void* const library = dlopen((folder / "velOrvixTrade.so").c_str(), RTLD_NOW);
    REQUIRE(library);
    const auto takeLog = reinterpret_cast<const char* (*)()>(dlsym(library, "TakeLog"));
    const auto log = [&] { return CString(takeLog()); };
    {
        CPluginHost host(CFrameMgr::Get()->GetAppInterface(), *CFrameMgr::Get(), folder);
        host.PluginCommand("?../velOrvixTrade.so");
        CHECK(log().empty());
        host.PluginCommand("??ORVIXTRADE");
        CHECK(log() == "init 台積電 show ");
        host.PluginCommand("?ORVIXTRADE");
        CHECK(log() == "show ");

        host.HideWindows();
        host.RestoreWindows();
        host.RestoreWindows();
        CHECK(log() == "hide show ");

        MSG message{.message = WM_USER + 777};
        CHECK(host.PreTranslateMessage(&message));
        host.UIAction(order, 0);
        CHECK(PumpUntil([] { return CountOrdersAtBroker() == 1; }));
        CHECK(log() == "100 ");

        client.Command(FrameCommand::PlainFullScreen);
        host.UIAction(ask, 0);
        CHECK_FALSE(client.Frame().IsPlainFullScreen());
        CHECK(PumpUntil([&] { return client.Frame().GetWorkspaces().GetCurrentSymbol() == "2603.TW"; }));
        CHECK(log() == "page menu none object object object object 102 ");

        IKeloApp& application = CFrameMgr::Get()->GetAppInterface();
        client.Command(FrameCommand::PlainFullScreen);
        WhenModal([](CWnd& menu) { CHECK(ClickText(menu, "技術分析")); });
        application.TrackPopupMenu(application.GetSymbolMenu("2330.TW"), 100, 100, &client.Frame());
        CHECK_FALSE(client.Frame().IsPlainFullScreen());
        CHECK(PumpUntil([&] { return client.Frame().GetWorkspaces().GetCurrentSymbol() == "2330.TW"; }));

        host.UIAction(close, 0);
        CHECK(log() == "fini ");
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
    api.TermPos();
    CHECK(log() == "api fini ");
    dlclose(library);
}
