// Tests the dialogs in which users set up things of their own, such as lists, bookmarks and alerts. After each dialog,
// the test reads the stored data again, as the program does at its next start.
#include "app/StockMgrUtil.h"
#include "app/WebRequest.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/ManagerCommands.h"
#include "app/settings/Config.h"
#include "app/settings/SysParam.h"
#include "frame/main/CustomBars.h"
#include "market/StockMgr.h"
#include "modules/alerts/AlertFiles.h"
#include "modules/alerts/AlertMgrInterface.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/login/LoginInfo.h"
#include "modules/utility/TextUtil.h"
#include "pages/config/Bookmarks.h"
#include "pages/config/CommonPages.h"
#include "pages/config/PageNoTable.h"
#include "pages/config/PlayLists.h"
#include "platform/controls/Edit.h"
#include "platform/controls/ListCtrl.h"
#include "platform/dialogs/DialogIds.h"
#include "platform/dialogs/PropertySheet.h"
#include "services/Session.h"
#include "settings/cloud/CloudExchange.h"
#include "tests/client/Steps.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"

#include <fmt/ranges.h>

namespace {

using Act = std::function<void(CWnd& dialog)>;

constexpr int folderList = 26089;

// Finds a control by its id on the visible page of a dialog. Controls on other pages may have the same id.
CWnd* FindShownControl(const CWnd& parent, int id)
{
    for (const HWND handle : parent.GetChildren()) {
        CWnd& child = *CWnd::FromHandle(handle);
        if (!child.IsWindowVisible())
            continue;
        if (child.GetDlgCtrlID() == id)
            return &child;
        if (CWnd* const found = FindShownControl(child, id))
            return found;
    }
    return nullptr;
}

Act Press(std::vector<int> buttons)
{
    return [=](CWnd& dialog) {
        for (const int button : buttons) {
            CWnd* const control = FindShownControl(dialog, button);
            REQUIRE_MESSAGE(control, button);
            CHECK_MESSAGE(control->IsWindowEnabled(), button);
            Click(*control);
        }
    };
}

Act Choose(int list, CString row)
{
    return [=](CWnd& dialog) { REQUIRE_MESSAGE(ClickText(*FindShownControl(dialog, list), row), row); };
}

Act TypeInto(int field, CString text)
{
    return [=](CWnd& dialog) {
        auto& edit = static_cast<CEdit&>(*FindShownControl(dialog, field));
        edit.SetFocus();
        edit.SetSel(0, -1);
        TypeText(text);
    };
}

Act Rename(int button, CString name)
{
    return [=](CWnd& dialog) {
        Press({button})(dialog);
        TypeText(name);
        PressKey(VK_RETURN);
    };
}

Act TurnTo(int page)
{
    return [=](CWnd& dialog) { REQUIRE(dynamic_cast<CPropertySheet&>(dialog).SetActivePage(page)); };
}

Act InTurn(std::vector<Act> acts)
{
    return [=](CWnd& dialog) {
        for (const Act& act : acts)
            act(dialog);
    };
}

CString NamesOf(const auto& rows)
{
    std::vector<CString> names;
    for (const auto& row : rows) {
        if (!row.name.empty())
            names.push_back(row.name);
    }
    return Join(names, ",");
}

}  // namespace

TEST_CASE("what the user changes in a dialog about his own things is stored")
{
    const CFreshDataFolder folder;
    const CTestClient client;
    for (const char* name : {"one", "two"}) {
        client.Command(FrameCommand::CopyToNewPage);
        client.SavePageAs(name);
    }
    const CMainFrame& frame = client.Frame();
    CVELSymbolListMgr& lists = GetStockMgr()->GetSymbolListMgr();
    lists.SetLists({{"a", "A", {"2330.TW"}}, {"b", "B", {"2317.TW"}}}, "a");
    lists.SaveSymbolList(CVELSymbolListMgr::Changed::Lists);
    REQUIRE(SaveBookmarkModel({{"first", "", {{"x", "about:x"}, {"y", "about:y"}, {"z", "about:z"}}}, {"second"}}));
    client.Command(FrameCommand::ToggleBookmarkBar);

    const auto storedLists = [&] {
        lists.UpdateVELSymbolList();
        return NamesOf(lists.GetLists()) + " " + lists.GetLists()[lists.GetDefaultListIdx()].name + " "
               + Join(lists.FindList("b")->entries, ",");
    };
    const auto storedBars = [] { return NamesOf(LoadBookmarkModel()); };
    const auto storedBookmarks = [] { return NamesOf(LoadBookmarkModel().front().children); };
    const auto storedPlayLists = [] {
        const std::vector<CPlayList> playLists = LoadPlayLists();
        return playLists.empty() ? CString() : NamesOf(playLists) + " " + NamesOf(playLists[0].items);
    };
    const auto storedCommonPages = [] { return NamesOf(LoadCommonPages()); };
    const auto storedNumber = [] {
        CPageNoTable table;
        table.Load(GetConfig().GetUserDataFolder());
        return table.GetEntry(CPageNoTable::FIRST_USER_NUMBER).value_or(CPageNoTable::Entry()).title;
    };
    const auto storedButtons = [&] {
        const CustomBars bars = LoadCustomBars(frame.GetReg(), frame.GetSettingsSection());
        return CString(fmt::format("{}", fmt::join(bars[0].commands, ",")));
    };
    const auto storedSettings = [] {
        CSysParam settings;
        settings.Load(GetSysParam().GetFolder());
        return CString(fmt::format("{} {} {}", static_cast<int>(settings.UpDownColors),
                                   Path(settings.CustomPage0.c_str()).stem().string(),
                                   GetSubstringBefore(settings.GetHomePageUrl(0), "@")));
    };

    const auto storedAlerts = [] {
        const std::vector<AlertDefinition> alerts = LoadAlertList(GetAlertMgr()->GetDataFolder());
        return CString(alerts.size() == 1 ? fmt::format("{}", alerts[0].value) : "");
    };
    GetAlertMgr()->SetAlerts({{.symbol = "2330.TW", .value = 1000}});

    const Act addOnePage = Press({1101}), chooseFirstPage = [](CWnd&files) {
        static_cast<CListCtrl&>(*FindShownControl(files, folderList)).SelectItem(0);
    };
    const struct {
        const char* what;
        UINT command;
        std::deque<Step> steps;
        std::function<CString()> stored;
        const char* after;
    } cases[] = {
        {"a list moves up, becomes the default and gets a line",
         FrameCommand::EditSymbolLists,
         {{"作為預設組合", IDOK, {}, InTurn({Choose(1142, "B"), Press({1103, 1161}), TypeInto(1123, "line")})}},
         storedLists,
         "B,A B 2317.TW,line:"},
        {"a bookmark is renamed, one moves and one goes",
         FrameCommand::EditBookmarks,
         {{"已選內容頁",
           IDOK,
           {},
           InTurn({Choose(26181, "x"), Rename(1105, "w"), Press({1103}), Choose(26181, "z"), Press({1106})})}},
         storedBookmarks,
         "y,w"},
        {"a bar of bookmarks moves up",
         FrameCommand::ArrangeBookmarkBars,
         {{"上移", IDOK, {}, InTurn({Choose(26089, "second"), Press({1101})})}},
         storedBars,
         "second,first"},
        {"a play list is made, gets another page and another name",
         FrameCommand::AutoPlay,
         {{"顯示選擇", 1101},
          {"已選內容頁", IDOK, {}, InTurn({addOnePage, TypeInto(1122, "tour")})},
          {"顯示選擇", 1102},
          {"已選內容頁", IDOK, {}, addOnePage},
          {"顯示選擇", IDCANCEL, {}, Rename(1104, "trip")}},
         storedPlayLists,
         "trip one,two"},
        {"a play list is deleted",
         FrameCommand::AutoPlay,
         {{"顯示選擇", 1103}, {"是否確定刪除", IDYES}, {"顯示選擇", IDCANCEL}},
         storedPlayLists,
         ""},
        {"of two common pages one moves and is renamed, the other goes",
         FrameCommand::EditCommonPages,
         {{"已選內容頁",
           IDOK,
           {},
           InTurn({Choose(26180, "one"), Press({1104}), Choose(26180, "two"), Press({1104, 1102}), Rename(1105, "zwei"),
                   Choose(26181, "one"), Press({1106})})}},
         storedCommonPages,
         "zwei"},
        {"a number gets a page",
         FrameCommand::PageNumbers,
         {{"快捷頁碼", 1101}, {"請點選要開啟的檔案名稱", IDOK, {}, chooseFirstPage}, {"one", IDOK}},
         storedNumber,
         "one"},
        {"a number loses its page", FrameCommand::PageNumbers, {{"one", IDOK, {}, Press({1102})}}, storedNumber, ""},
        {"a tool bar gets three buttons, one moves up and one goes",
         FrameCommand::CustomizeBars,
         {{"可用按鈕",
           IDOK,
           {},
           [](CWnd& sheet) {
               FindShownControl(sheet, 26089)->SetFocus();
               PressKey(VK_DOWN);  // moves past the separator
               Press({1101, 1101, 1103, 1101, 1102})(sheet);
           }}},
         storedButtons,
         "6002,6001"},
        {"an alert gets another price",
         FrameCommand::AlertSettings,
         {{"警示條件", IDOK, {}, InTurn({Choose(1141, "台積電(2330)"), TypeInto(1122, "1010"), Press({1102})})}},
         storedAlerts,
         "1010"},
        {"prices rise in green",
         FrameCommand::UpDownColors,
         {{"漲綠跌紅", IDOK, {}, Press({1197})}},
         storedSettings,
         "1  "},
        {"a page for trends and a home page are chosen",
         FrameCommand::SystemParameters,
         {{"自動校時", IDOK, {}, InTurn({Press({1202, 1101}), TurnTo(1), Press({1202, 1101})})},
          {"請點選要開啟的檔案名稱", IDOK, {}, chooseFirstPage}},
         storedSettings,
         "1 one two"},
    };
    for (const auto& c : cases) {
        INFO(CString(c.what));
        TakeSteps([&] { client.Command(c.command); }, c.steps);
        CHECK(c.stored() == c.after);
    }
}

TEST_CASE("watch lists go to the cloud and come back when their user says so")
{
    constexpr int IDC_SYNC_WATCH_LISTS = 1001, IDC_UPLOAD = 1004, IDC_DOWNLOAD = 1005;
    const CFreshDataFolder folder;
    const CTestClient client;
    const Path file = GetConfig().GetPersonFolder() / "SymbolList.xml";
    const CString address = "http://" + VELSGetHtmlHost() + "/cloud/1";
    const auto inCloud = [&] {
        const CString headers = BuildWebRequestHeaders(address)->headers;
        return CString(
            ExchangeWithCloud({CloudFile::WatchLists, CloudJob::Kind::Download, address, headers, {}, {}}, {}).cloud);
    };
    const auto openCloud = [&] { client.Command(ManagerCommand::CloudSettings); };
    TakeSteps(openCloud, {{"立即同步", IDOK, {}, Press({IDC_SYNC_WATCH_LISTS})}});
    CVELSymbolListMgr& lists = GetStockMgr()->GetSymbolListMgr();
    const auto store = [&](cstr name) {
        lists.SetLists({{"a", name, {"2330.TW"}}}, "a");
        lists.SaveSymbolList(CVELSymbolListMgr::Changed::Lists);
    };

    store("first");
    TakeSteps(openCloud, {{"立即同步", IDC_UPLOAD}, {"確定以", IDYES}, {"立即同步", IDCANCEL}});
    CHECK(PumpUntil([&] { return inCloud().Contains("first"); }));
    store("second");
    TakeSteps(openCloud, {{"立即同步", IDC_DOWNLOAD}, {"確定以", IDYES}, {"立即同步", IDCANCEL}});
    CHECK(PumpUntil([&] { return CString(*ReadFile(file)).Contains("first"); }));
    CHECK(lists.GetLists().at(0).name == "first");
    CHECK_FALSE(inCloud().Contains("second"));
}

TEST_CASE("history that the user has scheduled is scheduled at the next start")
{
    constexpr int IDC_DEFAULT = 6664, IDC_ALL = 6672, IDC_NONE = 6673;
    const CFreshDataFolder folder;
    const CTestClient client;
    client.Command(ManagerCommand::HistorySchedule);
    CWnd& schedule = *TopmostShownWindow();
    for (const int choice : {IDC_ALL, IDC_NONE}) {
        TakeSteps([&] { Click(*schedule.GetDlgItem(IDC_DEFAULT)); }, {{"全部選取", IDOK, {}, Press({choice})}});
        const std::vector<CString> groups = GetUserReg().GetNames("HistPolicy");
        CHECK(groups.size() > 1);
        for (cstr group : groups)
            CHECK(GetUserReg().Load("HistPolicy", group, -1) == (choice == IDC_ALL));
    }
}

TEST_CASE("the customers whose reports a sales user follows are stored as soon as he has chosen them")
{
    constexpr int IDC_ADD = 1101, IDC_DELETE = 1102, IDC_ACCOUNT = 1121, IDC_PASSWORD = 1122, IDC_ACCOUNTS = 26089;
    constexpr const char* customer = "0000001";
    const CFreshDataFolder folder;
    const CTestClient client;
    LogInAs("sales");
    client.Command(FrameCommand::ToggleReportBar);
    const Path file = GetConfig().GetPersonFolder() / "MatchReport/Accounts0.xml";
    const auto follows = [&] { return CString(ReadFile(file).value_or("")).Contains(customer); };
    const Act waitForRouter = [&](CWnd& dialog) {
        CHECK(PumpUntil([&] { return FindShownControl(dialog, IDC_ACCOUNT)->GetWindowText().empty(); }));
    };
    const auto set = [&](const Act& change) {
        TakeSteps([&] { client.Command(FrameCommand::ReportBarSettings); }, {{"密碼", IDOK, {}, change}});
    };
    set(InTurn({TypeInto(IDC_ACCOUNT, customer), TypeInto(IDC_PASSWORD, "demo1234"), Press({IDC_ADD}), waitForRouter}));
    CHECK(follows());
    set(InTurn({Choose(IDC_ACCOUNTS, customer), Press({IDC_DELETE})}));
    CHECK_FALSE(follows());
}
