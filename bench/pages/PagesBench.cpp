#include "market/testing/TestMarket.h"
#include "pages/view/VelDoc.h"
#include "pages/view/VelDocTemplate.h"
#include "platform/frames/MDIFrameWnd.h"
#include "platform/testing/WindowTesting.h"
#include "ui/style/ColorSet.h"

#include <benchmark/benchmark.h>

namespace {

// Measures the time to open a page with three tick charts and three K-line charts, until all are painted. This includes
// closing the previous page.
void OpenPageOfSixPanes(benchmark::State& state)
{
    CTestMarket market;
    LoadColorSets();
    auto* frame = new CMDIFrameWnd;
    frame->LoadFrame(0, WS_OVERLAPPEDWINDOW);
    frame->MoveWindow({0, 0, 1920, 1000});
    frame->ShowWindow(SW_SHOW);
    CvelDocTemplate documents;
    documents.SetMainFrame(frame);
    CvelDoc& document = *documents.ActivateWorkspace(0);
    // Opens the start page first, as after a login, so that the window is there and the fonts are loaded.
    if (!document.Open("page://[PELM.RCFILE]\\大盤綜合看盤"))
        state.SkipWithError("the start page did not open");
    PumpMessages();
    for (auto _ : state) {
        if (!document.Open("page://[PELM.RCFILE]\\指數走勢"))
            state.SkipWithError("the page did not open");
        PumpMessages();
    }
    documents.CloseAllDocuments();
    frame->DestroyWindow();
}
BENCHMARK(OpenPageOfSixPanes)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(20);
BENCHMARK(OpenPageOfSixPanes)
    ->Name("OpenPageOfSixPanesFirstTime")
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->Iterations(1);

// Parses a page file with nearly as many tabs as it may have, and with drawings on each until it has 1 MB.
void ParsePageFileOfOneMegabyte(benchmark::State& state)
{
    CTestMarket market;
    const auto pages = LoadPage("[PELM.RCFILE]\\指數走勢")->pages;
    for (int index = 0; pages->GetPageCount() < CMultiPageData::MAX_PAGES; ++index)
        pages->pages.push_back(pages->GetPage(index)->Clone());
    CString drawings;
    while (drawings.size() * pages->GetTabCount() < 1 << 20)
        drawings += "2330.TW,1,20240612,940.5,20240613,951,壓力線;";
    for (const auto& page : pages->pages) {
        for (CPaneData* tab : page->GetTabs())
            tab->SetToolDataCommand(drawings);
    }
    const std::string file = *FormatPageFile(*pages, PageForm::WithLists);
    for (auto _ : state) {
        if (!ParsePageFile(file))
            state.SkipWithError("the file was refused");
    }
    state.counters["bytes"] = static_cast<double>(file.size());
}
BENCHMARK(ParsePageFileOfOneMegabyte)->Unit(benchmark::kMillisecond);

}  // namespace
