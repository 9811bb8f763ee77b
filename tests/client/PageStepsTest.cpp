#include "tests/client/PageSteps.h"

#include "app/commands/FrameCommands.h"
#include "app/commands/PageCommands.h"
#include "market/StockMgr.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/PaneFrame.h"
#include "panekit/tools/drawings/DrawingList.h"
#include "platform/dialogs/DialogIds.h"
#include "tests/support/Testing.h"

namespace {

constexpr const char* symbols[] = {"2330.TW", "2317.TW", "2454.TW", "2412.TW"};

}  // namespace

CvelDoc& DocOf(const Client& client, int frame)
{
    return *client->Frame(frame).GetWorkspaces().GetActiveDoc();
}

CPaneFrame& PaneFrame(const Client& client, int pane, int frame)
{
    return *dynamic_cast<CPageViewWnd&>(*DocOf(client, frame).GetRootWindow()).GetPaneFrameAt(pane);
}

CKChartPaneWnd& Chart(const Client& client, int pane, int frame)
{
    return dynamic_cast<CKChartPaneWnd&>(*PaneFrame(client, pane, frame).GetActivePaneWnd());
}

void DrawLine(CKChartPaneWnd& pane, double value)
{
    const ToolPoint point{20250303, 0, value};
    pane.GetChartWnd().GetDrawings().Add({.ToolID = Tool::Trend, .AreaKey = "2", .Points = {point, point}});
    pane.GetChartWnd().SaveDrawings();
}

CString Shown(const Client& client, int frame)
{
    std::vector<CString> panes;
    for (int pane = 0; pane < std::ssize(symbols); ++pane) {
        CString symbol;
        Chart(client, pane, frame).GetSymbol(symbol);
        panes.push_back(
            fmt::format("{} {}", symbol, Chart(client, pane, frame).GetChartWnd().GetDrawings().GetCount()));
    }
    return Join(panes, ", ");
}

CString SymbolOf(const CPaneData& tab)
{
    CString symbol;
    tab.GetActiveModeData()->GetSymbol(symbol);
    return symbol;
}

CString Stored(cstr url)
{
    CPageUrl address;
    address.Parse(url);
    const Result<LoadedPage> page = LoadPage(address.GetPath());
    REQUIRE(page);
    std::vector<CString> stored;
    for (const CPaneData* tab : page->pages->GetActivePage()->GetTabs())
        stored.push_back(SymbolOf(*tab));
    return Join(stored, " ");
}

void FillPane(const Client& client, int pane, cstr symbol)
{
    CPaneFrame& frame = PaneFrame(client, pane);
    frame.SwitchMode(PaneMode::KChart);
    Click(frame, {60, 60});
    REQUIRE(client->Frame().GetWorkspaces().ShowSymbol(symbol));
}

void MakePage(const Client& client)
{
    client->Frame().GetWorkspaces().NewPage({});
    for (int pane = 1; pane < std::ssize(symbols); ++pane)
        client->Command(PageCommand::SplitTwoColumns);
    for (int pane = 0; pane < std::ssize(symbols); ++pane)
        FillPane(client, pane, symbols[pane]);
    DrawLine(Chart(client, 0), 900);
    DrawLine(Chart(client, 1), 180);
    client->SavePageAs("four");
}

CString MakePageInTwoWindows(const Client& client)
{
    MakePage(client);
    const CString url = DocOf(client).GetPageUrl().GetUrl();
    client->Command(FrameCommand::NewQuoteFrame);
    client->Frame(1).ExecuteCommandString(url, 0);
    return url;
}

void DeletePane(const Client& client, int pane)
{
    Click(Chart(client, pane), {60, 60});
    WhenModal([](CWnd& question) { question.PostMessage(WM_COMMAND, IDYES); });
    client->Command(PageCommand::DeletePane);
}

void LogInToPage(const Client& client, cstr user)
{
    LogInAs(user);
    REQUIRE(PumpUntil([&] { return !DocOf(client).IsStartPage(); }));
}

void AddList(cstr name)
{
    CVELSymbolListMgr& lists = GetStockMgr()->GetSymbolListMgr();
    REQUIRE(lists.AddSymbolList(name, name, "2330.TW"));
    lists.SaveSymbolList();
}
