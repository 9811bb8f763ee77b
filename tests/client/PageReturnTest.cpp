#include "app/WebRequest.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/ManagerCommands.h"
#include "app/commands/PageCommands.h"
#include "app/commands/PaneCommands.h"
#include "app/settings/Config.h"
#include "app/settings/SysParam.h"
#include "frame/main/CustomBars.h"
#include "frame/main/LastPages.h"
#include "frame/main/MainFrame.h"
#include "frame/manager/FrameMgr.h"
#include "market/StockMgr.h"
#include "modules/alerts/AlertFiles.h"
#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/lists/RcFile.h"
#include "modules/login/LoginInfo.h"
#include "modules/trade/logic/DealMgr.h"
#include "pages/config/Bookmarks.h"
#include "pages/view/PageViewWnd.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/PaneFrame.h"
#include "panekit/tools/drawings/DrawingList.h"
#include "panekit/tools/drawings/DrawingStore.h"
#include "panes/tick/TickCommands.h"
#include "panes/tick/TickKinds.h"
#include "platform/controls/Edit.h"
#include "platform/dialogs/DialogIds.h"
#include "platform/settings/IniFile.h"
#include "services/Session.h"
#include "services/VelcMgr.h"
#include "settings/cloud/VELCloud.h"
#include "settings/system/UserFolders.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/ChartPane.h"
#include "tests/support/Testing.h"
#include "trade/reports/QuickReportModeData.h"

#include <random>

namespace {

constexpr const char* symbols[] = {"2330.TW", "2317.TW", "2454.TW", "2412.TW"};

using Client = std::optional<CTestClient>;

CvelDoc& DocOf(const Client& client, int frame = 0)
{
    return *client->Frame(frame).GetWorkspaces().GetActiveDoc();
}

CKChartPaneWnd& Chart(const Client& client, int pane, int frame = 0)
{
    return dynamic_cast<CKChartPaneWnd&>(
        *dynamic_cast<CPageViewWnd&>(*DocOf(client, frame).GetRootWindow()).GetPaneFrameAt(pane)->GetActivePaneWnd());
}

CKChartModeData& SettingsOf(const CvelDoc& page, int pane)
{
    return dynamic_cast<CKChartModeData&>(*page.GetActivePageData()->GetActivePaneData(pane)->GetActiveModeData());
}

void DrawLine(CKChartPaneWnd& pane, double value)
{
    const ToolPoint point{20250303, 0, value};
    pane.GetChartWnd().GetDrawings().Add({.ToolID = Tool::Trend, .AreaKey = "2", .Points = {point, point}});
    pane.GetChartWnd().SaveDrawings();
}

// "2330.TW 1, 2317.TW 1 ...": each pane's symbol, and how many lines it shows
CString Shown(const Client& client, int frame = 0)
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
    CPaneFrame& frame = *dynamic_cast<CPageViewWnd&>(*DocOf(client).GetRootWindow()).GetPaneFrameAt(pane);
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

// Its third pane shows the address's symbol, and the file its own.
CString MakePageAndOpenWithSymbol(const Client& client)
{
    MakePage(client);
    const CString url = DocOf(client).GetPageUrl().GetUrl();
    Click(Chart(client, 2), {60, 60});
    client->Command(PageCommand::Save);
    client->Frame().ExecuteCommandString(url + "?2603.TW", 0);
    REQUIRE(Shown(client).Contains("2603.TW"));
    REQUIRE(Stored(url) == "2330.TW 2317.TW 2454.TW 2412.TW");
    return url;
}

// Of two, in the dialog for their order
void PutFirstLast(CWnd& dialog)
{
    constexpr UINT down = 1102;
    dialog.SendMessage(WM_COMMAND, down);
    dialog.PostMessage(WM_COMMAND, IDOK);
}

void DeletePane(const Client& client, int pane)
{
    Click(Chart(client, pane), {60, 60});
    WhenModal([](CWnd& question) { question.PostMessage(WM_COMMAND, IDYES); });
    client->Command(PageCommand::DeletePane);
}

// To the page that is opened at the start.
void LogInToPage(const Client& client, cstr user)
{
    LogInAs(user);
    REQUIRE(PumpUntil([&] { return !DocOf(client).IsStartPage(); }));
}

// With settings by account, and saving by hand. Answers the page's title.
CString ChangePageAsDemo(const Client& client, bool byAccount = true)
{
    for (cstr user : {"demo2", "demo"})
        KeepSettingsByAccount(byAccount, user);
    LogInToPage(client, "demo");
    GetSysParam().AutoSavePage = false;
    GetSysParam().Save();
    client->Enter("01");
    DocOf(client).SetModifiedLevel(Modified::Settings);
    return DocOf(client).GetTitle();
}

void AddList(cstr name)
{
    CVELSymbolListMgr& lists = GetStockMgr()->GetSymbolListMgr();
    REQUIRE(lists.AddSymbolList(name, name, "2330.TW"));
    lists.SaveSymbolList();
}

// At 9001, and in the cloud
void SetSyncedAlert()
{
    const Path person = GetConfig().GetPersonFolder();
    GetMgrAlert().SetAlerts({{.symbol = "2330.TW", .value = 9001}});
    REQUIRE(PumpUntil([&] {
        const CIniFile ini(ReadFile(person / "Cloud.ini").value_or({}));
        return ini.GetString("4", "Digest") == DigestOf(ReadFile(person / "AlertList.xml").value_or({}));
    }));
}

// To 9002
void ChangeAlertElsewhere()
{
    std::string alerts = *ReadFile(GetConfig().GetPersonFolder() / "AlertList.xml");
    alerts.replace(alerts.find("9001"), 4, "9002");
    const CString address = "http://" + VELSGetHtmlHost() + "/cloud/4";
    const CloudJob job{
        CloudFile::Alerts, CloudJob::Kind::Upload, address, BuildWebRequestHeaders(address)->headers, {}, alerts};
    REQUIRE(ExchangeWithCloud(job, {}).kind == CloudOutcome::Kind::Uploaded);
}

Path NewestFileIn(const Path& folder)
{
    Path newest;
    std::error_code none;
    for (const auto& entry : std::filesystem::directory_iterator(folder, none))
        newest = std::max(newest, entry.path());
    return newest;
}

// Each thing that a user can make, marked with a number
void MakeAll(int mark)
{
    const CString text = std::to_string(mark);
    REQUIRE(WriteFileAtomically(GetConfig().GetUserPageFolder() / "own.velp", text));
    REQUIRE(velRcSaveSysFile("個股分析", text));
    BookmarkModel bookmarks = LoadBookmarkModel();
    bookmarks[1].children = {{text, "about:blank"}};
    REQUIRE(SaveBookmarkModel(bookmarks));
    GetStockMgr()->GetTitleMgr().SetTitle({"own", text, 10, "1,2"});
    const CMainFrame& frame = *CMainFrame::GetAllFrames().front();
    SaveCustomBars(frame.GetReg(), frame.GetSettingsSection(), {CustomBar{.commands = {static_cast<UINT>(mark)}}});

    GetMgrAlert().SetAlerts({{.name = text, .symbol = "2330.TW", .value = 9000}});
    CVELSymbolListMgr& lists = GetStockMgr()->GetSymbolListMgr();
    lists.SetLists({CSymbolList::FromTexts("own", text, "2330.TW")}, "own");
    lists.SaveSymbolList();
    DealMgr()->GetTradeSetting()->safety.maxUnits = mark;
    REQUIRE(DealMgr()->SaveTradeSetting());
}

CString FoundSettings()
{
    const BookmarkModel bookmarks = LoadBookmarkModel();
    const CVELTitle* const columns = GetStockMgr()->GetTitleMgr().GetTitle("own");
    const CMainFrame& frame = *CMainFrame::GetAllFrames().front();
    return fmt::format("{} {} {} {} {}", ReadFile(GetConfig().GetUserPageFolder() / "own.velp").value_or("none"),
                       velRcLoadSysFile("個股分析").value_or("none"),
                       bookmarks[1].children.empty() ? "none" : bookmarks[1].children[0].name,
                       columns ? columns->GetName() : "none",
                       fmt::join(LoadCustomBars(frame.GetReg(), frame.GetSettingsSection())[0].commands, ","));
}

CString FoundOfPerson()
{
    const std::vector<AlertDefinition>& alerts = GetMgrAlert().GetAlerts();
    const CSymbolList* const list = GetStockMgr()->GetSymbolListMgr().FindList("own");
    return fmt::format("{} {} {}", alerts.empty() ? "none" : alerts[0].name, list ? list->name : "none",
                       DealMgr()->GetTradeSetting()->safety.maxUnits);
}

}  // namespace

TEST_CASE("a page of four symbols, with lines on two shares, comes back so on every way")
{
    const struct {
        const char* way;
        std::function<void(Client&, cstr url)> go;
        int frame = 0;
    } ways[] = {
        {"restart",
         [](Client& client, cstr) {
             client.reset();
             client.emplace();
         }},
        {"kill",
         [](Client& client, cstr) {
             const Path data = DataFolder(), atDeath = data.string() + "-at-death";
             REQUIRE(PumpUntil([&] { return DocOf(client).GetModifiedLevel() == 0; }));
             CRegConfig::Flush();
             std::filesystem::copy(data / "User", atDeath, std::filesystem::copy_options::recursive);
             client.reset();
             std::filesystem::remove_all(data / "User");
             std::filesystem::rename(atDeath, data / "User");
             client.emplace();
         }},
        {"bookmark", [](Client& client, cstr url) { client->Frame().GetCommandStrings().ExecuteFromMenu(url); }},
        {"recent file", [](Client& client, cstr) { client->Command(FrameCommand::FirstRecentPage + 1); }},
        {"second window",
         [](Client& client, cstr url) {
             client->Command(FrameCommand::NewQuoteFrame);
             client->Frame(1).ExecuteCommandString(url, 0);
         },
         1},
        {"another user",
         [](Client& client, cstr url) {
             LogInAs("demo2");
             LogInToPage(client, "demo");
             PumpMessages();
             client->Frame().ExecuteCommandString(url, 0);
         }},
    };
    const CString made = "2330.TW 1, 2317.TW 1, 2454.TW 0, 2412.TW 0";
    for (const auto& way : ways) {
        INFO(CString(way.way));
        const CFreshDataFolder folder;
        Client client(std::in_place);
        MakePage(client);
        REQUIRE(Shown(client) == made);
        const CString url = DocOf(client).GetPageUrl().GetUrl();

        // What an address brings is shown, and not kept.
        client->Frame().ExecuteCommandString(url + "?2603.TW", 0);
        CHECK(Shown(client).Contains("2603.TW"));
        client->Command(PageCommand::CrossLine);
        client->Command(PageCommand::Save);
        CHECK(Stored(url) == "2330.TW 2317.TW 2454.TW 2412.TW");

        client->Frame().ExecuteCommandString(url, 0);
        Click(Chart(client, 1), {60, 60});
        if (CString(way.way) != "restart" && CString(way.way) != "kill")
            client->Enter("2");
        way.go(client, url);
        CHECK(Shown(client, way.frame) == made);
        Click(Chart(client, 2, way.frame), {60, 60});
        client->Command(PageCommand::Save, way.frame);
        CHECK(Stored(url) == "2330.TW 2317.TW 2454.TW 2412.TW");
    }
}

TEST_CASE("a page that was left unsaved is saved without the lines that were drawn and saved since being lost")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePage(client);
    const CString url = DocOf(client).GetPageUrl().GetUrl();
    GetSysParam().AutoSavePage = false;
    DrawLine(Chart(client, 0), 910);
    client->Enter("01");
    client->Frame().ExecuteCommandString(url, 0);
    DrawLine(Chart(client, 0), 920);
    client->Command(PageCommand::Save);

    client->Command(PageCommand::BackBase + 2);
    CHECK(Shown(client).Contains("2330.TW 3"));
    client->Command(PageCommand::Save);
    client->Enter("01");
    client->Frame().ExecuteCommandString(url, 0);
    CHECK(Shown(client).Contains("2330.TW 3"));
}

TEST_CASE("who logs out is asked about his changes, and with settings by account the next user gets none of them")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    bool byAccount = true;
    SUBCASE("by account") {}
    SUBCASE("shared")
    {
        byAccount = false;
    }
    const CString title = ChangePageAsDemo(client, byAccount);
    const auto logOut = [&](int answer) {
        bool wasAsked = false;
        WhenModal([&, answer](CWnd& logout) {
            WhenModal([&, answer](CWnd& question) {
                wasAsked = ShowsText(question, title);
                question.PostMessage(WM_COMMAND, answer);
            });
            logout.PostMessage(WM_COMMAND, IDYES);
        });
        CFrameMgr::Get()->SendMessage(WM_COMMAND, ManagerCommand::LogOut);
        CHECK(wasAsked);
    };
    logOut(IDCANCEL);
    CHECK(IsLoggedIn());
    logOut(IDNO);
    CHECK_FALSE(IsLoggedIn());
    LogInToPage(client, "demo2");
    CHECK_FALSE(DocOf(client).NeedsSaveQuestion());
    if (!byAccount)
        return;

    CHECK(GetSysParam().AutoSavePage);
    CHECK_FALSE(FileExists(GetConfig().GetUserDataFolder() / "SysFileTW"));
    CHECK(std::filesystem::is_empty(GetConfig().GetUserPageFolder().parent_path().parent_path() / "demo/Page"));
}

TEST_CASE("with settings by account, whose session is ended finds his changes as new pages after another's")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const CString title = ChangePageAsDemo(client);
    client->Enter("05");
    DocOf(client).SetModifiedLevel(Modified::Settings);
    const CString shown = DocOf(client).GetTitle();

    LogInToPage(client, "demo2");
    CHECK(std::filesystem::is_empty(GetConfig().GetUserPageFolder()));
    LogInToPage(client, "demo");
    CHECK(DocOf(client).GetPageUrl().GetPath().Contains(shown + ".velp"));
    CHECK(FileExists(GetConfig().GetUserPageFolder() / (title + ".velp").c_str()));
}

TEST_CASE("with settings by account a page in two windows shows each user his own lines")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    for (cstr user : {"demo2", "demo"})
        KeepSettingsByAccount(true, user);
    LogInToPage(client, "demo");
    client->Enter("05");
    const CString url = DocOf(client).GetPageUrl().GetUrl();
    client->Command(FrameCommand::NewQuoteFrame);
    client->Frame(1).ExecuteCommandString(url, 0);
    DrawLine(Chart(client, 0), 900);
    for (const auto& [user, count] : {std::pair{"demo2", 0}, std::pair{"demo", 1}}) {
        LogInToPage(client, user);
        for (const int frame : {0, 1}) {
            client->Frame(frame).ExecuteCommandString(url, 0);
            CHECK(Chart(client, 0, frame).GetChartWnd().GetDrawings().GetCount() == count);
        }
    }
}

TEST_CASE("whose session was ended hears where his unsaved pages are, if his folder changes or another user came")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    REQUIRE(PumpUntil([&] { return !DocOf(client).IsStartPage(); }));
    GetSysParam().AutoSavePage = false;
    client->Enter("01");
    DocOf(client).SetModifiedLevel(Modified::Settings);
    const CString title = DocOf(client).GetTitle();
    SUBCASE("his folder changes")
    {
        KeepSettingsByAccount(true, "demo");
        REQUIRE(BeginOwnFolder("demo"));
    }
    SUBCASE("another user came")
    {
        LogInAs("demo2");
        CHECK_FALSE(DocOf(client).NeedsSaveQuestion());
    }
    LogInAs("demo");
    CHECK(FileExists(GetConfig().GetUserPageFolder() / (title + ".velp").c_str()));
    const auto isTold = [] {
        return std::ranges::any_of(CWnd::GetTopLevelWindows(), [](HWND window) {
            return CWnd::FromHandle(window) && ShowsText(*CWnd::FromHandle(window), "尚未儲存的頁面");
        });
    };
    CHECK(isTold());
    LogInAs("several");
    CHECK_FALSE(isTold());
}

TEST_CASE("what is not saved when the desktop's session ends is kept as a new page")
{
    const CFreshDataFolder folder;
    Client client(std::in_place);
    MakePageInTwoWindows(client);
    GetSysParam().AutoSavePage = false;
    REQUIRE(GetSysParam().Save());
    DrawLine(Chart(client, 2), 1200);
    const CString drawn = Shown(client);
    CFrameMgr::Get()->CloseUnasked();
    REQUIRE(PumpUntil([] { return !CFrameMgr::Get()->m_hWnd; }));
    client.reset();
    client.emplace();
    REQUIRE(PumpUntil([&] { return DocOf(client, 1).GetTitle() == "four(1)"; }));
    CHECK(Shown(client, 1) == drawn);

    DrawLine(Chart(client, 3), 1200);
    CFrameMgr::Get()->CloseUnasked();
    CHECK(FileExists(GetConfig().GetUserPageFolder() / "four(2).velp"));
}

TEST_CASE("a page that is open twice shows the lines of both at once, and keeps the settings of both")
{
    const CFreshDataFolder folder;
    CString url;
    {
        Client client(std::in_place);
        MakePage(client);
        url = DocOf(client).GetPageUrl().GetUrl();
        client->Command(FrameCommand::NewQuoteFrame);
        client->Frame(1).ExecuteCommandString(url, 0);
        DrawLine(Chart(client, 2, 1), 1200);
        DrawLine(Chart(client, 3, 0), 120);
        for (const int frame : {0, 1})
            CHECK(Shown(client, frame) == "2330.TW 1, 2317.TW 1, 2454.TW 1, 2412.TW 1");
        Click(Chart(client, 0, 0), {60, 60});
        REQUIRE(client->Frame(0).GetWorkspaces().ShowSymbol("2603.TW"));
        Click(Chart(client, 1, 1), {60, 60});
        REQUIRE(client->Frame(1).GetWorkspaces().ShowSymbol("2609.TW"));
        SettingsOf(DocOf(client, 0), 2).GetSubSetting(FREQ_DAY, 4).SubChart = true;
        SettingsOf(DocOf(client, 1), 2).GetMainSetting(FREQ_DAY).bBBand = true;
        for (const int frame : {0, 1})
            DocOf(client, frame).SetModifiedLevel(Modified::Settings);
        for (const int frame : {0, 1})
            client->Command(PageCommand::Save, frame);
    }
    CHECK(Stored(url) == "2603.TW 2609.TW 2454.TW 2412.TW");
    const CTestClient client;
    REQUIRE(client.Frame().ExecuteCommandString(url, 0));
    CKChartModeData& both = SettingsOf(*client.Frame().GetWorkspaces().GetActiveDoc(), 2);
    CHECK(both.GetSubSetting(FREQ_DAY, 4).SubChart);
    CHECK(both.GetMainSetting(FREQ_DAY).bBBand);
}

TEST_CASE("lines that are drawn or deleted in one window stay so when another one saves its new panes")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePage(client);
    const CString url = DocOf(client).GetPageUrl().GetUrl();
    GetSysParam().AutoSavePage = false;
    client->Command(FrameCommand::NewQuoteFrame);
    client->Frame(1).ExecuteCommandString(url, 0);
    client->Command(PageCommand::SplitTwoRows, 1);
    DrawLine(Chart(client, 2), 1200);
    Chart(client, 1).GetChartWnd().GetDrawings().RemoveAll();
    Chart(client, 1).GetChartWnd().SaveDrawings();
    client->Command(PageCommand::Save);
    client->Command(PageCommand::Save, 1);
    client->Enter("01");
    client->Frame().ExecuteCommandString(url, 0);
    CHECK(Shown(client) == "2330.TW 1, 2317.TW 0, 2454.TW 1, 2412.TW 0");
}

TEST_CASE(
    "lines on a page in several windows go only when the user deletes or refuses them, saved ones only with a save")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const CString url = MakePageInTwoWindows(client), path = DocOf(client).GetPageUrl().GetPath();
    GetSysParam().AutoSavePage = false;
    const auto linesIn = [](const std::vector<ToolData>& drawings) {
        std::vector<double> lines;
        std::ranges::transform(drawings, std::back_inserter(lines), [](auto& line) { return line.Points[0].Value; });
        return lines;
    };
    const auto stored = [&](cstr file) {
        const CString drawings = LoadPage(file)->pages->GetActivePage()->GetTabs()[0]->GetToolDataCommand();
        return linesIn(CDrawingStore::ParseDrawingSection("2330.TW", drawings));
    };
    const auto shows = [&](int frame) { return DocOf(client, frame).GetPageUrl().GetPath() == path; };

    std::minstd_rand random(1);
    const auto pick = [&](int count) { return static_cast<int>(random() % count); };
    int answer = 0, questions = 0;
    const std::function<void(CWnd&)> reply = [&](CWnd& question) {
        ++questions;
        question.SendMessage(WM_COMMAND, answer);
        WhenModal(reply);
    };
    WhenModal(reply);
    std::vector<double> seen = stored(path), saved = seen;
    CString steps;
    for (int step = 0; step < 300; ++step) {
        const int frames = GetFrameMgr()->GetFrameCount(), frame = pick(frames), action = pick(10);
        steps += fmt::format(" {}{}", "dmcswobynx"[action], frame);
        INFO(steps);
        CToolPaneBase* const chart = shows(frame) ? &Chart(client, 0, frame).GetChartWnd() : nullptr;
        const int before = questions;
        if (action == 0 && chart) {
            DrawLine(Chart(client, 0, frame), 1000 + step);
            seen.push_back(1000 + step);
        } else if (action == 1 && chart && !seen.empty()) {
            ToolData line = chart->GetDrawings().GetAll().front();
            line.Points[0].Value = seen.front() = 1000 + step;
            chart->GetDrawings().SetPreview(0, line);
            chart->GetDrawings().KeepPreview();
            chart->SaveDrawings();
        } else if (action == 2 && chart && pick(2) == 0) {
            chart->GetDrawings().RemoveAll();
            chart->SaveDrawings();
            seen.clear();
        } else if (action == 3 && chart) {
            client->Command(PageCommand::Save, frame);
            saved = seen;
        } else if (action == 4 && chart) {  // saved without a question
            Click(Chart(client, 3, frame), {60, 60});
            REQUIRE(client->Frame(frame).GetWorkspaces().ShowSymbol(pick(2) ? "2603.TW" : "2609.TW"));
        } else if (action == 5) {
            client->Frame(frame).ExecuteCommandString(pick(2) ? url : CString("page://[PELM.RCFILE]\\多檔分割"), 0);
        } else if (action == 6) {
            client->Command(PageCommand::Back, frame);
        } else if (action == 7 && frames == 1) {
            client->Command(FrameCommand::NewQuoteFrame);
            client->Frame(1).ExecuteCommandString(url, 0);
        } else if (action == 7) {
            client->Frame(frame).GetWorkspaces().Switch(pick(2));
        } else if (action == 8 && frame > 0) {
            answer = std::array{IDYES, IDNO, IDCANCEL}[pick(3)];
            const bool mayClose = client->Frame(frame).SaveModified();
            CHECK(mayClose == (questions == before || answer != IDCANCEL));
            if (mayClose)
                client->Frame(frame).DestroyWindow();
            if (questions > before && answer != IDCANCEL)
                (answer == IDYES ? saved : seen) = answer == IDYES ? seen : saved;
        } else if (action == 9) {
            answer = pick(2) ? IDCANCEL : IDNO;
            CHECK(CFrameMgr::Get()->GetFrames().SaveModifiedPages() == (seen == saved || answer == IDNO));
        }
        REQUIRE(questions - before <= 1);
        REQUIRE(stored(path) == saved);
        for (int index = 0; index < GetFrameMgr()->GetFrameCount(); ++index) {
            if (!shows(index))
                continue;
            REQUIRE(linesIn(Chart(client, 0, index).GetChartWnd().GetDrawings().GetAll()) == seen);
            REQUIRE((seen == saved || DocOf(client, index).GetMarkedTitle().Contains("**")));
        }
    }
}

TEST_CASE("who refuses lines on a page that two windows have left and come back to is asked once")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePageInTwoWindows(client);
    GetSysParam().AutoSavePage = false;
    DrawLine(Chart(client, 0, 1), 910);
    client->Enter("01");
    for (const int frame : {1, 0})
        client->Command(PageCommand::Back, frame);
    int questions = 0;
    const std::function<void(CWnd&)> refuse = [&](CWnd& question) {
        ++questions;
        question.SendMessage(WM_COMMAND, IDNO);
        WhenModal(refuse);
    };
    WhenModal(refuse);
    for (const int expected : {1, 2}) {  // he has stayed, and is asked again
        CHECK(CFrameMgr::Get()->GetFrames().SaveModifiedPages());
        CHECK(questions == expected);
    }
}

TEST_CASE("what is changed in one window while another one asks is asked about, too")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePageInTwoWindows(client);
    GetSysParam().AutoSavePage = false;
    DocOf(client, 1).SetModifiedLevel(Modified::Settings);
    SUBCASE("a line") {}
    SUBCASE("a setting")
    {
        client->Frame().ExecuteCommandString("page://[PELM.RCFILE]\\多檔分割", 0);
    }
    WhenModal([&](CWnd& question) {
        if (DocOf(client).IsSystemPage())
            DocOf(client).SetModifiedLevel(Modified::Settings);
        else
            DrawLine(Chart(client, 0), 910);
        WhenModal([](CWnd& later) { later.PostMessage(WM_COMMAND, IDCANCEL); });
        question.PostMessage(WM_COMMAND, IDNO);
    });
    CHECK_FALSE(CFrameMgr::Get()->GetFrames().SaveModifiedPages());
}

TEST_CASE("who has refused to save a page is not asked again because it shows another symbol meanwhile")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePageInTwoWindows(client);
    GetSysParam().AutoSavePage = false;
    client->Frame().ExecuteCommandString("page://[PELM.RCFILE]\\多檔分割", 0);
    for (const int frame : {0, 1})
        DocOf(client, frame).SetModifiedLevel(Modified::Settings);
    WhenModal([&](CWnd& first) {
        WhenModal([&](CWnd& second) {
            DocOf(client).SetModifiedLevel(Modified::View);
            WhenModal([](CWnd& again) { again.PostMessage(WM_COMMAND, IDCANCEL); });
            second.PostMessage(WM_COMMAND, IDNO);
        });
        first.PostMessage(WM_COMMAND, IDNO);
    });
    CHECK(CFrameMgr::Get()->GetFrames().SaveModifiedPages());
}

TEST_CASE("a line on a page that one has gone back to is saved, also after another login or imported settings")
{
    const CFreshDataFolder folder;
    Client client(std::in_place);
    MakePage(client);
    const CString url = DocOf(client).GetPageUrl().GetUrl();
    client.reset();
    client.emplace();
    client->Frame().ExecuteCommandString(url, 0);
    client->Enter("01");
    SUBCASE("another user")
    {
        LogInToPage(client, "demo2");
    }
    SUBCASE("imported settings")
    {
        CvelDoc::OnFilesReplaced();
    }
    client->Command(PageCommand::Back);
    DrawLine(Chart(client, 2), 1200);
    client->Command(PageCommand::Save);
    client->Enter("01");
    client->Frame().ExecuteCommandString(url, 0);
    CHECK(Shown(client) == "2330.TW 1, 2317.TW 1, 2454.TW 1, 2412.TW 0");
}

TEST_CASE("an own page that was opened on some share shows another user its own symbols")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePage(client);
    client->Frame().ExecuteCommandString(DocOf(client).GetPageUrl().GetUrl() + "?1504.TW", 0);
    REQUIRE(Shown(client).Contains("1504.TW"));
    client->Frame().GetWorkspaces().SaveLastPages();
    const auto atNextStart = [&] {
        return LoadLastPages(client->Frame().GetReg(), client->Frame().GetSettingsSection()).at(0).url;
    };
    REQUIRE(atNextStart().Contains("1504.TW"));
    LogInAs("demo2");
    CHECK_FALSE(atNextStart().Contains("1504.TW"));
    CHECK(PumpUntil([&] { return Shown(client) == "2330.TW 1, 2317.TW 1, 2454.TW 0, 2412.TW 0"; }));
}

TEST_CASE("a page of several symbols keeps what two windows set on it")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const CString url = "page://[PELM.RCFILE]\\多檔分割";
    client->Command(FrameCommand::NewQuoteFrame);
    for (const int frame : {0, 1})
        REQUIRE(client->Frame(frame).ExecuteCommandString(url, 0));
    client->Command(PaneCommand::NextSymbol);
    DocOf(client).AutoSave();
    client->Command(TickCommand::KindBase + TickKind::Quote, 1);
    DocOf(client, 1).AutoSave();
    const CString stored = LoadPage(DocOf(client).GetPageUrl().GetPath())->pages->GetActivePage()->SplitData;
    CHECK(stored.Contains("BaseSymbolIndex=\"3\""));
    CHECK(stored.Contains(fmt::format("SubChart1=\"{}\"", int{TickKind::Quote})));
}

TEST_CASE("no pane fills the page because another one did so in the other window")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePageInTwoWindows(client);
    Click(Chart(client, 1), {60, 60});
    client->Command(PaneCommand::Zoom);
    client->Command(PageCommand::Save);
    Click(Chart(client, 2, 1), {60, 60});
    client->Command(PageCommand::Save, 1);
    const auto stored = LoadPage(DocOf(client).GetPageUrl().GetPath());
    CHECK(stored->pages->GetActivePage()->Active == 2);
    CHECK_FALSE(stored->pages->GetActivePage()->Zoom);
}

TEST_CASE("unsaved lines are saved as soon as pages are to save themselves")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePage(client);
    GetSysParam().AutoSavePage = false;
    DrawLine(Chart(client, 2), 1200);
    GetSysParam().AutoSavePage = true;
    REQUIRE(GetSysParam().Save());
    PumpMessages();
    CHECK(DocOf(client).GetModifiedLevel() == 0);
}

TEST_CASE("lines that one window saves under another name stay unsaved in the other window")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const CString url = MakePageInTwoWindows(client), saved = Shown(client);
    GetSysParam().AutoSavePage = false;
    DrawLine(Chart(client, 2), 1200);
    const CString drawn = Shown(client);
    client->SavePageAs("other");
    CHECK(Shown(client, 1) == drawn);
    CHECK(DocOf(client, 1).NeedsSaveQuestion());
    client->Frame(1).DestroyWindow();
    CHECK(Shown(client) == drawn);
    client->Frame().ExecuteCommandString(url, 0);
    CHECK(Shown(client) == saved);
}

TEST_CASE("an unsaved line stays, to be asked about, when another page is saved under the name of its page")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const CString url = MakePageInTwoWindows(client);
    GetSysParam().AutoSavePage = false;
    DrawLine(Chart(client, 2, 1), 1200);
    const CString drawn = Shown(client, 1);
    bool isLeft = false;
    SUBCASE("shown") {}
    SUBCASE("left")
    {
        isLeft = true;
    }
    client->Frame().GetWorkspaces().NewPage({});
    FillPane(client, 0, "2330.TW");
    if (isLeft)
        client->Frame(1).ExecuteCommandString("page://[PELM.RCFILE]\\多檔分割", 0);
    WhenModal([](CWnd&) {
        TypeText("four");
        WhenModal([](CWnd& replace) { replace.PostMessage(WM_COMMAND, IDYES); });
        PressKey(VK_RETURN);
    });
    client->Command(PageCommand::SaveAs);
    REQUIRE(Stored(url) == "2330.TW");

    REQUIRE(DocOf(client, 1).NeedsSaveQuestion());
    if (isLeft)
        client->Command(PageCommand::Back, 1);
    CHECK(Shown(client, 1) == drawn);
    WhenModal([](CWnd&) {
        TypeText("beside");
        PressKey(VK_RETURN);
    });
    client->Command(PageCommand::Save, 1);
    CHECK_FALSE(DocOf(client, 1).NeedsSaveQuestion());
    CHECK(Stored(url) == "2330.TW");
    client->Frame().ExecuteCommandString(DocOf(client, 1).GetPageUrl().GetUrl(), 0);
    CHECK(Shown(client) == drawn);
}

TEST_CASE("a line that is moved in another window before it is saved is saved where it lies now")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const CString url = MakePageInTwoWindows(client);
    GetSysParam().AutoSavePage = false;
    const auto move = [&](int frame, double value) {
        CToolPaneBase& chart = Chart(client, 0, frame).GetChartWnd();
        ToolData line = chart.GetDrawings().GetAll().front();
        line.Points[0].Value = value;
        chart.GetDrawings().SetPreview(0, line);
        chart.GetDrawings().KeepPreview();
        chart.SaveDrawings();
    };
    move(0, 910);
    move(1, 920);
    client->Frame(1).DestroyWindow();
    client->Command(PageCommand::Save);
    client->Enter("01");
    client->Frame().ExecuteCommandString(url, 0);
    REQUIRE(Shown(client).Contains("2330.TW 1"));
    CHECK(Chart(client, 0).GetChartWnd().GetDrawings().GetAll().front().Points[0].Value == 920);
}

TEST_CASE("a built-in page that is open twice keeps or loses its lines as the user says when it is set back")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    client->Enter("05");
    const CString url = DocOf(client).GetPageUrl().GetUrl();
    client->Command(FrameCommand::NewQuoteFrame);
    client->Frame(1).ExecuteCommandString(url, 0);
    GetSysParam().AutoSavePage = false;
    DrawLine(Chart(client, 0), 900);
    client->Command(PageCommand::Save);
    DrawLine(Chart(client, 0, 1), 910);  // not saved yet
    const auto countAfter = [&](int answer) {
        WhenModal([answer](CWnd& question) {
            WhenModal([answer](CWnd& onLines) { onLines.PostMessage(WM_COMMAND, answer); });
            question.PostMessage(WM_COMMAND, IDYES);
        });
        client->Command(PageCommand::ResetSystemPage);
        const Result<LoadedPage> page = LoadPage(DocOf(client).GetPageUrl().GetPath());
        const auto tabs = page->pages->GetActivePage()->GetTabs();
        return std::ranges::count_if(tabs, [](auto* tab) { return tab->GetToolDataCommand().Contains("900"); });
    };
    CHECK(countAfter(IDNO) == 1);
    CHECK(Chart(client, 0).GetChartWnd().GetDrawings().GetCount() == 2);
    CHECK_FALSE(DocOf(client).NeedsSaveQuestion());
    client->Frame(1).DestroyWindow();
    CHECK(DocOf(client).NeedsSaveQuestion());
    CHECK(countAfter(IDYES) == 0);
    CHECK(Chart(client, 0).GetChartWnd().GetDrawings().GetCount() == 0);
}

TEST_CASE("what is changed in one window finds its page when another one has put them in a new order")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    GetSysParam().AutoSavePage = false;
    client->Frame().GetWorkspaces().NewPage({});
    FillPane(client, 0, "2330.TW");
    client->Command(PageCommand::InsertBlankTab);
    FillPane(client, 0, "2317.TW");
    client->SavePageAs("two");
    const CString url = DocOf(client).GetPageUrl().GetUrl();
    client->Command(FrameCommand::NewQuoteFrame);
    client->Frame(1).ExecuteCommandString(url, 0);

    WhenModal(PutFirstLast);
    client->Command(PageCommand::ReorderTabs);
    DrawLine(Chart(client, 0, 1), 180);
    client->Command(PageCommand::Save);
    Click(Chart(client, 0, 1), {60, 60});
    REQUIRE(client->Frame(1).GetWorkspaces().ShowSymbol("2609.TW"));
    DrawLine(Chart(client, 0, 1), 60);
    client->Command(PageCommand::Save, 1);

    const Result<LoadedPage> saved = LoadPage(DocOf(client).GetPageUrl().GetPath());
    REQUIRE(saved);
    const CPaneData &first = *saved->pages->GetPage(0)->GetTabs()[0], &second = *saved->pages->GetPage(1)->GetTabs()[0];
    CHECK(SymbolOf(first) == "2609.TW");
    CHECK(first.GetToolDataCommand().Contains("[2317.TW]"));
    CHECK(first.GetToolDataCommand().Contains("[2609.TW]"));
    CHECK(SymbolOf(second) == "2330.TW");
    CHECK(second.GetToolDataCommand().empty());
}

TEST_CASE("tabs of a pane that were put in a new order are so in the other window too, with their own symbols")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePage(client);
    CPaneFrame& frame = *dynamic_cast<CPageViewWnd&>(*DocOf(client).GetRootWindow()).GetPaneFrameAt(0);
    WhenModal([](CWnd& wizard) { wizard.PostMessage(WM_COMMAND, IDCANCEL); });
    frame.SendMessage(WM_COMMAND, PaneCommand::AddTab);
    frame.SwitchMode(PaneMode::KChart);
    frame.GetActiveTabData()->GetActiveModeData()->SetSymbol("2609.TW");
    client->Command(PageCommand::Save);
    const CString url = DocOf(client).GetPageUrl().GetUrl();
    client->Command(FrameCommand::NewQuoteFrame);
    client->Frame(1).ExecuteCommandString(url, 0);

    WhenModal(PutFirstLast);
    frame.SendMessage(WM_COMMAND, PaneCommand::ReorderTabs);
    client->Command(PageCommand::Save);
    const auto shown = [&] {
        const auto& tabs = DocOf(client, 1).GetActivePageData()->GetPane(0)->tabs;
        return SymbolOf(*tabs[0]) + ' ' + SymbolOf(*tabs[1]);
    };
    CHECK(shown() == "2609.TW 2330.TW");

    GetSysParam().AutoSavePage = false;
    DocOf(client, 1).GetActivePageData()->GetPane(0)->GetTab(0)->GetActiveModeData()->SetSymbol("2603.TW");
    DocOf(client, 1).SetModifiedLevel(Modified::Settings);
    WhenModal(PutFirstLast);
    frame.SendMessage(WM_COMMAND, PaneCommand::ReorderTabs);
    client->Command(PageCommand::Save);
    CHECK(shown() == "2603.TW 2330.TW");
    client->Command(PageCommand::Save, 1);
    CHECK(shown() == "2330.TW 2603.TW");
    CHECK(Stored(url).starts_with("2330.TW 2603.TW"));
}

TEST_CASE("going back to a page that was laid out anew since does not mix up what its panes show")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePage(client);
    const CString url = DocOf(client).GetPageUrl().GetUrl();
    client->Enter("01");
    client->Frame().ExecuteCommandString(url, 0);
    DeletePane(client, 0);
    Click(Chart(client, 2), {60, 60});
    client->Command(PageCommand::SplitTwoColumns);
    dynamic_cast<CPageViewWnd&>(*DocOf(client).GetRootWindow()).GetPaneFrameAt(3)->SwitchMode(PaneMode::Tick);
    client->Command(PageCommand::Save);

    client->Command(PageCommand::BackBase + 2);
    CHECK(SymbolOf(*DocOf(client).GetActivePageData()->GetTabs()[0]) == "2317.TW");
    CHECK(SymbolOf(*DocOf(client).GetActivePageData()->GetTabs()[2]) == "2412.TW");
}

TEST_CASE("what an address brought is not kept when panes come, go or change their type")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const CString url = MakePageAndOpenWithSymbol(client);
    DeletePane(client, 0);
    client->Command(PageCommand::Save);
    CHECK(Stored(url) == "2317.TW 2454.TW 2412.TW");
    dynamic_cast<CPageViewWnd&>(*DocOf(client).GetRootWindow()).GetPaneFrameAt(1)->SwitchMode(PaneMode::Tick);
    client->Command(PageCommand::Save);
    CHECK(Stored(url) == "2317.TW 2454.TW 2412.TW");
}

TEST_CASE("who has a pane always show a share that an address brought finds that share there again")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const CString url = MakePageAndOpenWithSymbol(client);
    WhenModal([](CWnd& sheet) {
        CHECK(ClickText(sheet, "永遠使用這個商品"));
        sheet.PostMessage(WM_COMMAND, IDOK);
    });
    client->Command(PaneCommand::Settings);
    client->Command(PageCommand::Save);
    CHECK(Stored(url) == "2330.TW 2317.TW 2603.TW 2412.TW");
}

TEST_CASE("new panes appear wherever the page is open; of two layouts made at a time both stay")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const CString url = MakePageInTwoWindows(client);
    const auto countPanes = [&](int frame) { return DocOf(client, frame).GetActivePageData()->GetPaneCount(); };
    DeletePane(client, 0);
    client->Command(PageCommand::Save);
    CHECK(Stored(url) == "2317.TW 2454.TW 2412.TW");
    CHECK(countPanes(1) == 3);

    client->Command(PageCommand::SplitTwoRows, 1);
    DeletePane(client, 0);
    client->Command(PageCommand::Save);
    REQUIRE(countPanes(1) == 4);
    DocOf(client, 1).AutoSave();
    CHECK(Stored(url) == "2454.TW 2412.TW");
    CHECK(DocOf(client, 1).NeedsSaveQuestion());
    WhenModal([](CWnd& note) {
        WhenModal([](CWnd&) {
            TypeText("beside");
            PressKey(VK_RETURN);
        });
        note.PostMessage(WM_COMMAND, IDOK);
    });
    client->Command(PageCommand::Save, 1);
    CHECK(DocOf(client, 1).GetTitle() == "beside");
    CHECK(LoadPage(DocOf(client, 1).GetPageUrl().GetPath())->pages->GetTabCount() == 4);
    CHECK(Stored(url) == "2454.TW 2412.TW");
}

TEST_CASE("what was just changed in one window is saved, and shown with the new panes that come from another one")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const CString url = MakePageInTwoWindows(client);
    client->Command(PageCommand::SplitTwoRows);
    SettingsOf(DocOf(client, 1), 1).GetMainSetting(FREQ_DAY).bBBand = true;
    DocOf(client, 1).SetModifiedLevel(Modified::Settings);
    DocOf(client).AutoSaveSilently();
    CHECK(PumpUntil([&] { return DocOf(client, 1).GetActivePageData()->GetPaneCount() == 5; }));
    CHECK(SettingsOf(DocOf(client, 1), 1).GetMainSetting(FREQ_DAY).bBBand);

    DocOf(client, 1).SetModifiedLevel(Modified::Settings);
    SettingsOf(DocOf(client, 1), 1).GetMainSetting(FREQ_DAY).bBBand = false;
    DeletePane(client, 1);
    DocOf(client).AutoSaveSilently();
    CHECK(PumpUntil([&] { return DocOf(client, 1).GetActivePageData()->GetPaneCount() == 4; }));
}

TEST_CASE("new panes that come from another window leave the keyboard where the user is typing")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePageInTwoWindows(client);
    client->Command(PageCommand::SplitTwoRows);
    client->Frame(1).SetForegroundWindow();
    CEdit field;
    field.Create(WS_CHILD | WS_VISIBLE, {0, 0, 50, 20}, &client->Frame(1), 1);
    field.SetFocus();
    DocOf(client).AutoSaveSilently();
    REQUIRE(PumpUntil([&] { return DocOf(client, 1).GetActivePageData()->GetPaneCount() == 5; }));
    CHECK(field.HasFocus());
}

TEST_CASE("a window goes on showing its own symbols when another one deletes a pane, also with pages saved by hand")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePageInTwoWindows(client);
    GetSysParam().AutoSavePage = false;
    Click(Chart(client, 1, 1), {60, 60});
    REQUIRE(client->Frame(1).GetWorkspaces().ShowSymbol("2609.TW"));
    DeletePane(client, 0);
    client->Command(PageCommand::Save);
    REQUIRE(PumpUntil([&] { return DocOf(client, 1).GetActivePageData()->GetPaneCount() == 3; }));
    CHECK(SymbolOf(*DocOf(client, 1).GetActivePageData()->GetActivePaneData(0)) == "2609.TW");
}

TEST_CASE("a window goes on showing its own tabs when another one inserts some")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePageInTwoWindows(client);
    Click(Chart(client, 1, 1), {60, 60});
    Click(Chart(client, 2), {60, 60});
    WhenModal([](CWnd& wizard) { wizard.PostMessage(WM_COMMAND, IDCANCEL); });
    dynamic_cast<CPageViewWnd&>(*DocOf(client).GetRootWindow())
        .GetPaneFrameAt(2)
        ->SendMessage(WM_COMMAND, PaneCommand::AddTab);
    client->Command(PageCommand::InsertBlankTab);
    client->Command(PageCommand::Save);
    REQUIRE(PumpUntil([&] { return DocOf(client, 1).GetMultiPageData()->GetPageCount() == 2; }));
    const CMultiPageData& shown = *DocOf(client, 1).GetMultiPageData();
    CHECK(shown.Active == 0);
    CHECK(shown.GetPage(0)->Active == 1);
    CHECK(shown.GetPage(0)->GetPane(2)->Active == 0);
}

TEST_CASE("what is set in a dialog while another window deletes a pane is saved all the same")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePageInTwoWindows(client);
    WhenModal([&](CWnd& dialog) {
        DeletePane(client, 0);
        client->Command(PageCommand::Save);
        SettingsOf(DocOf(client, 1), 1).GetMainSetting(FREQ_DAY).bBBand = true;
        DocOf(client, 1).SetModifiedLevel(Modified::Settings);
        dialog.PostMessage(WM_COMMAND, IDOK);
    });
    ShowMessageBox(&client->Frame(1), "-");
    CHECK(PumpUntil([&] { return DocOf(client, 1).GetActivePageData()->GetPaneCount() == 3; }));
    CHECK(SettingsOf(DocOf(client, 1), 0).GetMainSetting(FREQ_DAY).bBBand);
}

TEST_CASE("where users share their settings, a list that one could not send to his cloud waits for him")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const auto isSent = [](cstr user) {
        const Path data = GetConfig().GetPersonFolder(user);
        const CIniFile ini(ReadFile(data / "Cloud.ini").value_or({}));
        return ini.GetString("1", "Digest") == DigestOf(ReadFile(data / "SymbolList.xml").value_or({}));
    };
    AddList("sent");
    REQUIRE(PumpUntil([&] { return isSent("demo"); }));
    AddList("unsent");
    LogInAs("demo2");
    LogInAs("demo");
    REQUIRE(PumpUntil([&] { return isSent("demo"); }));
    CHECK(CString(*ReadFile(GetConfig().GetPersonFolder() / "SymbolList.xml")).Contains("unsent"));
}

TEST_CASE("each user finds what he made as he left it, whoever chooses to keep settings by account or to share them")
{
    const CFreshDataFolder folder;
    Client client(std::in_place);
    REQUIRE(WriteFileAtomically(GetConfig().GetPersonFolder("demo2") / "Cloud.ini", "[1]\nSync=0\n[4]\nSync=0\n"));
    REQUIRE(WriteFileAtomically(GetConfig().GetUserRoot() / ".unfinished/Page/own.velp", "left by a crash"));
    enum Choice { None, Share, Own };
    constexpr struct {
        const char* user;
        Choice choice = None;
    } steps[] = {{"demo"},        {"demo2"}, {"demo2", Own}, {"demo"},         {"demo2"},     {"demo", Own},
                 {"demo", Share}, {"demo2"}, {"demo"},       {"demo2", Share}, {"demo", Own}, {"demo2", Own},
                 {"demo2"},       {"demo"},  {"demo2", Own}, {"demo", Share},  {"demo2"},     {"demo"}};
    std::map<CString, CString> settings, personal;  // by folder and by user
    std::set<CString> byAccount;
    for (int mark = 1; const auto& [user, choice] : steps) {
        INFO(mark, " ", user);
        if (mark % 5 == 0) {
            client.reset();
            client.emplace();
        }
        LogInAs(user);
        const CString place = byAccount.contains(user) ? user : "";
        CHECK(GetConfig().GetUserName() == place);
        CHECK(GetSysParam().SaveSettingByAcc == byAccount.contains(user));
        if (mark > 1)
            CHECK(FoundSettings() == settings.try_emplace(place, settings[""]).first->second);
        if (personal.contains(user))
            CHECK(FoundOfPerson() == personal[user]);
        else
            CHECK(FoundOfPerson() == "none none 0");
        if (choice != None) {
            KeepSettingsByAccount(choice == Own, user);
            choice == Own ? (void)byAccount.insert(user) : (void)byAccount.erase(user);
        }
        MakeAll(mark++);
        settings[place] = FoundSettings();
        personal[user] = FoundOfPerson();
    }
}

TEST_CASE("each user stays with his own or the shared settings when the file of all windows was cut short")
{
    const CFreshDataFolder folder;
    Client client(std::in_place);
    KeepSettingsByAccount(true, "demo");
    LogInAs("demo2");
    client.reset();
    GetUserReg().DeleteSection("Settings");
    client.emplace();
    for (const auto& [user, place] : {std::pair("demo", "demo"), {"demo2", ""}}) {
        LogInAs(user);
        CHECK(GetConfig().GetUserName() == place);
    }
}

TEST_CASE("whose settings cannot be copied is told, and goes on with the shared ones")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const Path page = GetConfig().GetUserPageFolder() / "own.velp";
    REQUIRE(WriteFileAtomically(page, ""));
    std::filesystem::resize_file(page, DEFAULT_MAX_FILE_BYTES + 1);
    KeepSettingsByAccount(true, "demo");
    Logout();
    WhenModal([](CWnd& login) {
        WhenModal([](CWnd& box) {
            CHECK(ShowsText(box, "無法複製個人化資料"));
            box.PostMessage(WM_COMMAND, IDOK);
        });
        login.PostMessage(WM_COMMAND, IDOK);
    });
    CFrameMgr::Get()->SendMessage(WM_COMMAND, ManagerCommand::LogIn);
    REQUIRE(PumpUntil(IsSessionLive));
    CHECK(GetConfig().GetUserFolder() == GetConfig().GetUserRoot());
    CHECK_FALSE(GetSysParam().SaveSettingByAcc);
    CHECK_FALSE(std::filesystem::exists(GetConfig().GetUserRoot() / ".unfinished"));
}

TEST_CASE("lists and alerts that lay with the settings come along to their owners")
{
    const CFreshDataFolder folder;
    const auto listsNamed = [](cstr name) {
        return "<SymbolLists><List ID='own' Name='" + name + "'>2330.TW</List></SymbolLists>";
    };
    const Path persons = GetConfig().GetPersonRoot(), shared = persons.parent_path(),
               own = GetConfig().GetUserRoot() / "sales/Data", left = GetConfig().GetUserRoot() / "several/Data";
    const std::map<Path, CString> files{
        {shared / "SymbolList.xml", listsNamed("second")},
        {shared / "Cloud.ini", "[User]\nName=demo2\n[4-demo]\nSync=0\n"},
        {persons / "demo/SymbolList.xml", listsNamed("first")},
        {own / "SymbolList.xml", listsNamed("third")},
        {left / "SymbolList.xml", listsNamed("fourth")},
        {shared / "SysParam.xml", "<SysParam SaveSettingByAcc='1'/>"},
        {persons / "sales/SymbolList.xml", listsNamed("older")},
        {persons / "sales/TradeSetting.xml", "<TradeSetting><Safety MaxUnits='9'/></TradeSetting>"},
        {own / "Person/sales/TradeSetting.xml", "<TradeSetting><Safety MaxUnits='4'/></TradeSetting>"},
    };
    for (const auto& [file, text] : files)
        REQUIRE(WriteFileAtomically(file, text));
    SaveAlertList(shared, {{.name = "first", .symbol = "2330.TW", .value = 9001, .user = "demo"},
                           {.name = "second", .symbol = "2330.TW", .value = 9002, .user = "demo2"}});
    SaveAlertList(own, {{.name = "third", .symbol = "2330.TW", .value = 9003}});
    SaveAlertList(left, {{.name = "fourth", .symbol = "2330.TW", .value = 9004}});
    GetUserReg().Save("Settings", "FolderSwitch", "several>>0>several");  // he has just chosen to share
    GetUserReg().Save("Settings\\ByAccount", "several", 0);

    const Client client(std::in_place);
    CHECK(CIniFile(*ReadFile(persons / "demo/Cloud.ini")).GetInt("4", "Sync", 1) == 0);
    for (const auto& [user, found] : {std::pair("demo", "first first 0"),
                                      {"demo2", "second second 0"},
                                      {"several", "fourth fourth 0"},
                                      {"sales", "third third 4"}}) {
        LogInAs(user);
        CHECK(FoundOfPerson() == found);
    }
    CHECK(GetConfig().GetUserName() == "sales");

    GetMgrAlert().SetAlerts({});
    std::filesystem::remove(persons / "sales/Cloud.ini");
    LogInAs("demo");
    LogInAs("sales");
    CHECK(GetMgrAlert().GetAlerts().empty());
}

TEST_CASE("where users share their settings, each one's cloud has his own alerts, and changes no other's")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const auto setAlert = [](cstr user, double value) {
        GetMgrAlert().SetAlerts({{.symbol = "2330.TW", .value = value}});
        REQUIRE(PumpUntil([&] {
            const Result<std::string> sent =
                ReadFile(NewestFileIn(DataFolder() / "embedded/cloud" / user.c_str() / "4"));
            return sent && CString(*sent).Contains(fmt::format("Value=\"{}\"", value));
        }));
    };
    setAlert("demo", 9001);
    LogInAs("demo2");
    CHECK(GetMgrAlert().GetAlerts().empty());
    setAlert("demo2", 9002);
    LogInAs("demo");
    setAlert("demo", 9003);
    LogInAs("demo2");
    setAlert("demo2", 9004);

    LogInAs("demo");
    REQUIRE(GetMgrAlert().GetAlerts().size() == 1);
    CHECK(GetMgrAlert().GetAlerts()[0].value == 9003);
}

TEST_CASE("alerts that were set on another machine while this one's disk was full arrive once there is room")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const Path list = GetConfig().GetPersonFolder() / "AlertList.xml",
               history = GetConfig().GetPersonFolder() / "CloudHistory";
    SetSyncedAlert();

    std::filesystem::remove_all(history);
    REQUIRE(WriteFileAtomically(history, "in the way"));
    ChangeAlertElsewhere();

    struct Host : ICloudHost {
        void OnListReplaced(CloudFile) override {}
        void OnListCompared(CloudFile) override {}
        void OnSyncFailed(CloudFile, bool) override { ++failures; }
        CWnd* GetCloudDialogOwner() override { return nullptr; }
        int failures = 0;
    } host;
    CVELCloud cloud(host, std::chrono::milliseconds(20));
    const auto hasArrived = [&] {
        cloud.FollowEdits();
        cloud.SettleChanges();
        return CString(*ReadFile(list)).Contains("9002");
    };
    REQUIRE(PumpUntil([&] { return hasArrived() || host.failures > 0; }));
    CHECK_FALSE(hasArrived());
    std::filesystem::remove(history);
    CHECK(PumpUntil(hasArrived));
    CHECK(host.failures == 1);
}

TEST_CASE("alerts that were set on another machine while this one's line was cut arrive once it is back")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    SetSyncedAlert();
    CEmbeddedServices::Shared()->Do("line off");
    REQUIRE(PumpUntil([] { return !IsSessionLive(); }));
    ChangeAlertElsewhere();
    CEmbeddedServices::Shared()->Do("line on");
    CHECK(PumpUntil([] { return GetMgrAlert().GetAlerts().at(0).value == 9002; }));
}

TEST_CASE("what is set while the user is asked about two versions of an alert stays, whichever he chooses")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const auto valuesNow = [] {
        std::set<double> values;
        for (const AlertDefinition& alert : GetMgrAlert().GetAlerts())
            values.insert(alert.value);
        return values;
    };
    for (const auto& [answer, kept] : {std::pair(IDNO, 9003.0), {IDYES, 9002.0}}) {
        SetSyncedAlert();
        ChangeAlertElsewhere();
        std::vector<AlertDefinition> alerts = GetMgrAlert().GetAlerts();
        alerts[0].value = 9003;
        GetMgrAlert().SetAlerts(alerts);
        bool wasAsked = false;
        WhenModal([&, answer](CWnd& question) {
            wasAsked = ShowsText(question, "都已變更");
            CHECK_FALSE(CSingleDBChecker().Check(nullptr));  // no editor beside it
            alerts.push_back({.symbol = "2317.TW", .value = 9004});
            GetMgrAlert().SetAlerts(alerts);
            question.PostMessage(WM_COMMAND, answer);
        });
        REQUIRE(PumpUntil([&] { return wasAsked && !CWnd::GetInnermostModal(); }));
        CHECK(PumpUntil([&] { return valuesNow() == std::set{kept, 9004.0}; }));
    }
}

TEST_CASE("a page keeps its watch list while the user's lists have given way to others")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const auto shownList = [&] {
        return DocOf(client).GetActivePageData()->GetActivePaneData(0)->GetActiveModeData()->GetListID()->ToString();
    };
    LogInAs("demo2");
    AddList("his");
    LogInAs("demo");
    AddList("mine");
    client->Enter("01");
    SUBCASE("built in") {}
    SUBCASE("of his own")
    {
        DocOf(client).OpenFromPageSet(*DocOf(client).GetMultiPageData());
        WhenModal([](CWnd&) {
            TypeText("own");
            PressKey(VK_RETURN);
        });
        client->Command(PageCommand::Save);
    }
    client->Frame().GetWorkspaces().ShowList({ListType::User, "mine"});
    REQUIRE(shownList() == "1,mine");
    DocOf(client).AutoSave();

    LogInAs("demo2");
    REQUIRE(PumpUntil([&] { return shownList() == CListID(ListType::User, FIRST_SYSTEM_LIST_ID).ToString(); }));
    CHECK_FALSE(GetStockMgr()->GetSymbolListMgr().FindList("mine"));
    DocOf(client).AutoSave();
    LogInAs("demo");
    CHECK(PumpUntil([&] { return shownList() == "1,mine"; }));

    std::filesystem::remove(GetConfig().GetPersonFolder() / "SymbolList.xml");
    GetStockMgr()->GetManagerWindow().SendMessage(CStockMgr::WM_LISTS_REPLACED, VelsNotify::Call,
                                                  VelsCall::SymbolListsImported);
    CHECK(shownList() != "1,mine");
    CHECK(DocOf(client).GetModifiedLevel() == 0);
}

TEST_CASE("a page goes on showing orders abroad after somebody without such an account has changed it")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePage(client);
    const auto orders = [&]() -> CPaneFrame& {
        return *dynamic_cast<CPageViewWnd&>(*DocOf(client).GetRootWindow()).GetPaneFrameAt(1);
    };
    const auto shown = [&] { return orders().GetActivePaneWnd()->GetSettings<CQuickReportModeData>().GetLayout(); };
    orders().SwitchMode(PaneMode::QuickReport);
    CQuickReportModeData abroad;
    abroad.SetLayout(QuickLayout::OverseasOrders);
    orders().GetActivePaneWnd()->ApplyModeData(&abroad);
    DocOf(client).SetModifiedLevel(Modified::Settings);
    DocOf(client).AutoSave();

    LogInToPage(client, "demo2");
    CHECK(shown() == QuickLayout::StockOrders);
    Click(Chart(client, 0), {60, 60});
    REQUIRE(client->Frame().GetWorkspaces().ShowSymbol("1504.TW"));
    DocOf(client).SetModifiedLevel(Modified::Settings);
    DocOf(client).AutoSave();
    LogInToPage(client, "demo");
    CHECK(SymbolOf(*DocOf(client).GetActivePageData()->GetActivePaneData(0)) == "1504.TW");
    CHECK(shown() == QuickLayout::OverseasOrders);
}

TEST_CASE("a table that is to follow a chart's symbol keeps its watch list")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    MakePage(client);
    CPaneFrame& table = *dynamic_cast<CPageViewWnd&>(*DocOf(client).GetRootWindow()).GetPaneFrameAt(0);
    table.SwitchMode(PaneMode::Quote);
    Click(table, {60, 60});
    AddList("mine");
    client->Frame().GetWorkspaces().ShowList({ListType::User, "mine"});

    Click(Chart(client, 1), {60, 60});
    client->Command(PageCommand::SetSync);
    Click(table, {60, 60});
    PressKey(VK_RETURN);
    CHECK(table.GetActiveTabData()->GetSyncID() != CPaneData::NO_SYNC);
    CHECK(table.GetActiveTabData()->GetActiveModeData()->GetListID()->ToString() == "1,mine");
}
