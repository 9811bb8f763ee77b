// The time until a web page has loaded. For root QTWEBENGINE_DISABLE_SANDBOX=1 must be set: otherwise the web engine
// does not run, and the simple text engine is measured.
#include "platform/core/Files.h"
#include "platform/testing/WindowTesting.h"
#include "platform/web/WebEngine.h"
#include "simulator/content/ContentServer.h"
#include "simulator/host/EmbeddedServices.h"
#include "ui/html/VELHtmlCtrl.h"

#include <benchmark/benchmark.h>

namespace {

// Loads a page in a new view. The first run also loads the web engine. The probe that tests the engine is not measured:
// it has ended before, as in the client.
void PageInNewView(benchmark::State& state)
{
    CEmbeddedServices services({.folder = *MakeTemporaryFolder()});
    const CString server = "http://" + services.ContentServer().Host();
    CTestWindow window;
    StartWebEngine();
    RunLoopUntil([] { return false; }, std::chrono::seconds(2));
    for (auto _ : state) {
        CVELHtmlCtrl page;
        page.Create(WS_CHILD | WS_VISIBLE, window.GetClientRect(), &window, 1);
        page.AllowScripts(server);
        page.Navigate(server + "/help");
        state.counters["scripts"] = PumpUntil([&] { return !page.IsLoading(); }) && page.RunsScripts();
    }
    std::filesystem::remove_all(services.Context().folder);
}

BENCHMARK(PageInNewView)->Name("FirstPage")->Iterations(1)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(PageInNewView)->Name("FurtherPage")->Iterations(10)->UseRealTime()->Unit(benchmark::kMillisecond);

}  // namespace
