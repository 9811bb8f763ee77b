/*
 * Runs the client on fresh data folders and checks which settings, pages, lists and alerts a user
 * finds after log-ins, log-outs and restarts, with settings kept by account or shared. In the
 * tests a CFreshDataFolder comes before the client, so that the client starts on that data; then
 * users take turns and the configuration or the files are read. MakeAll stores marked things, and
 * FoundSettings and FoundOfPerson read the marks back as one string, so that a whole state is
 * compared at once. The first covers what lies with the settings folder in use, the second what
 * stays with the person even when settings are shared.
 */
#include "app/commands/FrameCommands.h"
#include "app/commands/ManagerCommands.h"
#include "app/settings/Config.h"
#include "app/settings/SysParam.h"
#include "frame/main/CustomBars.h"
#include "frame/main/MainFrame.h"
#include "frame/manager/FrameMgr.h"
#include "market/StockMgr.h"
#include "modules/alerts/AlertFiles.h"
#include "modules/lists/RcFile.h"
#include "modules/trade/logic/DealMgr.h"
#include "pages/config/Bookmarks.h"
#include "pages/view/VelDoc.h"
#include "panekit/tools/drawings/DrawingList.h"
#include "platform/dialogs/DialogIds.h"
#include "platform/settings/IniFile.h"
#include "services/Session.h"
#include "services/VelcMgr.h"
#include "settings/system/UserFolders.h"
#include "tests/client/PageSteps.h"
#include "tests/support/Testing.h"

#include <fmt/ranges.h>

namespace {

// Changes a page of the user "demo", and leaves it unsaved. `byAccount`: each user has settings of his own. Returns the
// page's title.
CString ChangePageAsDemo(const Client& client, bool byAccount = true)
{
    for (cstr user : {"demo2", "demo"})
        KeepSettingsByAccount(byAccount, user);
    LogInToPage(client, "demo");
    // This comes after the log-in, so it is written to the settings that "demo" uses. With
    // settings by account "demo2" must still find AutoSavePage switched on, which the log-out test
    // checks.
    GetSysParam().AutoSavePage = false;
    GetSysParam().Save();
    client->Enter("01");
    DocOf(client).SetModifiedLevel(Modified::Settings);
    return DocOf(client).GetTitle();
}

// Stores one thing of each kind that a user can make, such as a page, a bookmark and a list. All contain the number
// `mark`, by which the test recognises them.
void MakeAll(int mark)
{
    const CString text = std::to_string(mark);
    REQUIRE(WriteFileAtomically(GetConfig().GetUserPageFolder() / "own.velp", text));
    REQUIRE(velRcSaveSysFile("個股分析", text));
    BookmarkModel bookmarks = LoadBookmarkModel();
    // The model must have at least two entries, since entry 1 is used here and in FoundSettings.
    // Its children are replaced rather than added to, so the newest mark is the one that is read
    // back.
    bookmarks[1].children = {{text, "about:blank"}};
    REQUIRE(SaveBookmarkModel(bookmarks));
    // The key stays "own" for every mark, and the mark goes into the name. FoundSettings can
    // therefore look the columns up without knowing which mark to expect. The symbol list below
    // works the same way.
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

// Reads back what MakeAll stored in the settings folder in use: after MakeAll(7) the result is "7
// 7 7 7 7". A page, analysis, bookmark or column set that is absent gives "none" in its place, so
// one lost kind shows up in the comparison without hiding the others.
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

// The counterpart of FoundSettings for what follows the user: alert, list and trade limit. After
// MakeAll(7) it gives "7 7 7"; for a user who has made nothing it gives "none none 0", because the
// limit is a number and has no word for absence.
CString FoundOfPerson()
{
    const std::vector<AlertDefinition>& alerts = GetMgrAlert().GetAlerts();
    const CSymbolList* const list = GetStockMgr()->GetSymbolListMgr().FindList("own");
    return fmt::format("{} {} {}", alerts.empty() ? "none" : alerts[0].name, list ? list->name : "none",
                       DealMgr()->GetTradeSetting()->safety.maxUnits);
}

}  // namespace

TEST_CASE("who logs out is asked about his changes, and with settings by account the next user gets none of them")
{
    // The folder is declared before the client and is therefore destroyed after it. In the other
    // order the client would shut down with its data folder already gone.
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    bool byAccount = true;
    // The test body runs once for each subcase. This one is empty because byAccount is already
    // true.
    SUBCASE("by account") {}
    SUBCASE("shared")
    {
        byAccount = false;
    }
    const CString title = ChangePageAsDemo(client, byAccount);
    // Logs out with a given answer to the question about unsaved pages. The handlers must be in
    // place before the command is sent, and the inner one before the log-out is confirmed, because
    // each dialog opens while the step before it is still running. The answers are posted, so a
    // handler returns before its dialog closes.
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
    // Cancel keeps the user logged in and his page unsaved, so the second log-out has to ask
    // again. The check inside logOut covers both rounds.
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
    // The path goes from the page folder of "demo2" up two levels to the root and down to that of
    // "demo". It must be empty, since the answer No saved nothing there.
    CHECK(std::filesystem::is_empty(GetConfig().GetUserPageFolder().parent_path().parent_path() / "demo/Page"));
}

TEST_CASE("with settings by account, whose session is ended finds his changes as new pages after another's")
{
    const CFreshDataFolder folder;
    const Client client(std::in_place);
    const CString title = ChangePageAsDemo(client);
    // A second page is changed while the first, "01", is still unsaved. Both must come back: this
    // one is shown again after the return, and the other is found as a file.
    client->Enter("05");
    DocOf(client).SetModifiedLevel(Modified::Settings);
    const CString shown = DocOf(client).GetTitle();

    // There is no log-out before this log-in, so the session of "demo" ends without his answering
    // a question. His changes must be kept for him, and none may land in the page folder of
    // "demo2".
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
    // "demo2" comes first and must see no line in either window. "demo" then finds his one line in
    // both, which shows that the visit of the other user has neither removed nor doubled it.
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
    // The page that the client opens on its own must have come before a code is entered; otherwise
    // it could take the place of the page that is about to be changed.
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
    // Looks through all top-level windows, since the message need not belong to the main window. A
    // handle without a CWnd is skipped before its text is read.
    const auto isTold = [] {
        return std::ranges::any_of(CWnd::GetTopLevelWindows(), [](HWND window) {
            return CWnd::FromHandle(window) && ShowsText(*CWnd::FromHandle(window), "尚未儲存的頁面");
        });
    };
    CHECK(isTold());
    LogInAs("several");
    CHECK_FALSE(isTold());
}

TEST_CASE("each user finds what he made as he left it, whoever chooses to keep settings by account or to share them")
{
    const CFreshDataFolder folder;
    Client client(std::in_place);
    REQUIRE(WriteFileAtomically(GetConfig().GetPersonFolder("demo2") / "Cloud.ini", "[1]\nSync=0\n[4]\nSync=0\n"));
    // FoundSettings reads a file of this same name. If the remains of an interrupted copy were
    // ever taken over, it would return this text instead of a mark.
    REQUIRE(WriteFileAtomically(GetConfig().GetUserRoot() / ".unfinished/Page/own.velp", "left by a crash"));
    enum Choice { None, Share, Own };
    // A choice is recorded after the step's checks and takes effect at that user's next log-in. In
    // step 3 "demo2" chooses Own, yet mark 3 still goes to the shared settings; in step 5 he works
    // in his own folder for the first time.
    constexpr struct {
        const char* user;
        Choice choice = None;
    } steps[] = {{"demo"},        {"demo2"}, {"demo2", Own}, {"demo"},         {"demo2"},     {"demo", Own},
                 {"demo", Share}, {"demo2"}, {"demo"},       {"demo2", Share}, {"demo", Own}, {"demo2", Own},
                 {"demo2"},       {"demo"},  {"demo2", Own}, {"demo", Share},  {"demo2"},     {"demo"}};
    // the marks that the test expects: in the settings of each folder, and in the personal files of each user
    std::map<CString, CString> settings, personal;
    std::set<CString> byAccount;
    for (int mark = 1; const auto& [user, choice] : steps) {
        INFO(mark, " ", user);
        // Steps 5, 10 and 15 begin with a new client, so what they find must have been stored and
        // not just kept in memory. The old client is destroyed before the new one is made.
        if (mark % 5 == 0) {
            client.reset();
            client.emplace();
        }
        LogInAs(user);
        const CString place = byAccount.contains(user) ? user : "";
        CHECK(GetConfig().GetUserName() == place);
        CHECK(GetSysParam().SaveSettingByAcc == byAccount.contains(user));
        // A folder that is used for the first time is expected to be a copy of the shared settings
        // as they are now: step 5 finds mark 4 for "demo2". Later try_emplace leaves the entry
        // alone, so in step 13 he finds mark 10, his own last one, although the shared settings
        // have reached 12.
        if (mark > 1)
            CHECK(FoundSettings() == settings.try_emplace(place, settings[""]).first->second);
        if (personal.contains(user))
            CHECK(FoundOfPerson() == personal[user]);
        else
            CHECK(FoundOfPerson() == "none none 0");
        if (choice != None) {
            KeepSettingsByAccount(choice == Own, user);
            // The casts give both branches the type void, since insert and erase return different
            // types and the operator needs a common one.
            choice == Own ? (void)byAccount.insert(user) : (void)byAccount.erase(user);
        }
        MakeAll(mark++);
        // The expectation is read back from the client and filed under the place chosen before
        // this step's choice. The personal marks are filed under the user, whatever the place.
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
    // The client is closed first, so that it neither holds the section in memory nor writes it
    // again. The next one must work out from what is left that "demo" has his own folder and
    // "demo2" the shared one.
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
    // One byte above the limit is enough to make the copy fail. The file is stretched instead of
    // written, which spares the test from building so large a text.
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
    // A copy that failed may leave nothing behind that a later switch could take for a complete
    // folder.
    CHECK_FALSE(std::filesystem::exists(GetConfig().GetUserRoot() / ".unfinished"));
}

TEST_CASE("lists and alerts that lay with the settings come along to their owners")
{
    const CFreshDataFolder folder;
    const auto listsNamed = [](cstr name) {
        return "<SymbolLists><List ID='own' Name='" + name + "'>2330.TW</List></SymbolLists>";
    };
    // `shared` is the folder above those of the persons, while `own` and `left` are settings
    // folders of single users. The files below are written before the client starts, so that it
    // meets the data as it lay before.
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
    // Alerts in the shared list name their user and must be dealt out by that name. Those in the
    // two folders below carry no user and belong to whoever owns the folder.
    SaveAlertList(shared, {{.name = "first", .symbol = "2330.TW", .value = 9001, .user = "demo"},
                           {.name = "second", .symbol = "2330.TW", .value = 9002, .user = "demo2"}});
    SaveAlertList(own, {{.name = "third", .symbol = "2330.TW", .value = 9003}});
    SaveAlertList(left, {{.name = "fourth", .symbol = "2330.TW", .value = 9004}});
    // simulates that "several" has just chosen to share his settings
    GetUserReg().Save("Settings", "FolderSwitch", "several>>0>several");
    GetUserReg().Save("Settings\\ByAccount", "several", 0);

    const Client client(std::in_place);
    // The section "4-demo" of the shared file has become section "4" in the file of "demo". The
    // default is 1, so a missing entry would not pass for the expected 0.
    CHECK(CIniFile(*ReadFile(persons / "demo/Cloud.ini")).GetInt("4", "Sync", 1) == 0);
    // "sales" has two versions of each file, and the one from his settings folder wins: "third"
    // over "older", and 4 units over 9. The others have no trade settings and get 0.
    for (const auto& [user, found] : {std::pair("demo", "first first 0"),
                                      {"demo2", "second second 0"},
                                      {"several", "fourth fourth 0"},
                                      {"sales", "third third 4"}}) {
        LogInAs(user);
        CHECK(FoundOfPerson() == found);
    }
    CHECK(GetConfig().GetUserName() == "sales");

    // Alerts that the user has deleted must stay deleted. Cloud.ini is removed and another user
    // comes in between, and the old list in the settings folder must still not be brought in a
    // second time.
    GetMgrAlert().SetAlerts({});
    std::filesystem::remove(persons / "sales/Cloud.ini");
    LogInAs("demo");
    LogInAs("sales");
    CHECK(GetMgrAlert().GetAlerts().empty());
}
