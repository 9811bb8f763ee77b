/*
 * Saves numbered states of lists, alerts, pages and other settings in random order until the
 * process is killed, and checks at the next start what is left of them. A table pairs a function
 * that saves a state with one that finds it again and returns its number, or -1 if its parts do
 * not fit together. The diary gets a line before a save and another after it, so that the next
 * start knows which two states it may find. The constructor reads the diary, tries an import,
 * starts the client and checks; Run() must come after that.
 */
#include "tests/storm/SaveStorm.h"

#include "app/StockMgrUtil.h"
#include "app/commands/FrameCommands.h"
#include "app/commands/PageCommands.h"
#include "app/settings/Config.h"
#include "app/settings/SysParam.h"
#include "modules/alerts/AlertMgrInterface.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/lists/TitleMgr.h"
#include "pages/config/Bookmarks.h"
#include "pages/config/PlayLists.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/PageView.h"
#include "panekit/framework/PaneData.h"
#include "panekit/tools/drawings/DrawingStore.h"
#include "platform/settings/FileProblems.h"
#include "settings/transfer/SettingsArchive.h"
#include "tests/storm/DiskTrouble.h"
#include "trade/bucket/BucketOrderMgr.h"

#include <csignal>
#include <fcntl.h>
#include <fstream>
#include <iostream>
#include <sys/syscall.h>
#include <unistd.h>

namespace {

constexpr const char* mine = "storm";
// Differs from "never saved": Check() takes a missing state for 0, but -1 for damage.
constexpr int broken = -1;

using States = std::optional<int>;  // number of the state; nothing: never saved

// Returns the size of a state. States that follow each other have different sizes, so that one written over another is
// noticed.
int SizeOf(int state)
{
    return 1 + state * 7 % 40;
}

std::vector<CString> SymbolsOf(int state)
{
    std::vector<CString> symbols;
    for (int count = 0; count < SizeOf(state); ++count)
        symbols.push_back(fmt::format("{}.TW", 1101 + count));
    return symbols;
}

// Saved data carries the number of its own state. The Find functions build from this number what
// the whole state must look like, and pass both here. Old and new parts in one state thus give -1
// instead of a number.
int Whole(cstr number, const auto& found, const auto& expected)
{
    return found == expected ? ToInt(number) : broken;
}

void SaveList(int state, const CTestClient&)
{
    CVELSymbolListMgr& manager = GetStockMgr()->GetSymbolListMgr();
    std::vector<CSymbolList> lists = manager.GetLists();
    // Takes out the state before, so that the storm's list is there once and the user's other
    // lists stay.
    std::erase_if(lists, [](const CSymbolList& list) { return list.id == mine; });
    lists.push_back({mine, std::to_string(state), SymbolsOf(state)});
    manager.SetLists(lists, lists.front().id);
    manager.SaveSymbolList(CVELSymbolListMgr::Changed::Lists);
}

States FindList()
{
    const CVELSymbolListMgr& manager = GetStockMgr()->GetSymbolListMgr();
    const CSymbolList* list = manager.FindList(mine);
    if (!list)
        return std::nullopt;
    // The storm's list must not be alone. If the other lists are gone, the state is broken even
    // though its own entries are right.
    return manager.GetLists().size() > 1 ? Whole(list->name, list->entries, SymbolsOf(ToInt(list->name))) : broken;
}

// Repeats the fields 1 to 8 as often as the size needs: size 10 gives 1,2,3,4,5,6,7,8,1,2.
CVELTitle ColumnsOf(int state)
{
    std::vector<CString> fields;
    for (int count = 0; count < SizeOf(state); ++count)
        fields.push_back(std::to_string(1 + count % 8));
    return {mine, std::to_string(state), 5, Join(fields, ",")};
}

void SaveColumns(int state, const CTestClient&)
{
    GetStockMgr()->GetTitleMgr().SetTitle(ColumnsOf(state));
}

States FindColumns()
{
    const CVELTitle* title = GetStockMgr()->GetTitleMgr().GetTitle(mine);
    return title ? States(Whole(title->GetName(), *title, ColumnsOf(ToInt(title->GetName())))) : std::nullopt;
}

void SaveAlerts(int state, const CTestClient&)
{
    const AlertDefinition alert{.id = mine, .name = std::to_string(state), .symbol = "2330.TW", .value = 99999};
    // Replaces all alerts by copies of one. FindAlerts() therefore needs no more than the name of
    // the first and the number of them.
    GetAlertMgr()->SetAlerts(std::vector<AlertDefinition>(SizeOf(state), alert));
}

States FindAlerts()
{
    const auto& alerts = GetAlertMgr()->GetAlerts();
    if (alerts.empty())
        return std::nullopt;
    return Whole(alerts.front().name, std::ssize(alerts), SizeOf(ToInt(alerts.front().name)));
}

void SaveBookmarks(int state, const CTestClient&)
{
    BookmarkModel bars = LoadBookmarkModel();
    std::erase_if(bars, [](const CBookmark& bar) { return bar.name == mine; });
    bars.push_back({mine});
    for (int count = 0; count < SizeOf(state); ++count)
        bars.back().children.push_back({std::to_string(state), "page://x"});
    // A save that reports failure must not return normally, or Run() would note the state as
    // saved.
    if (!SaveBookmarkModel(bars))
        throw std::runtime_error("the bookmarks were not saved");
}

States FindBookmarks()
{
    const BookmarkModel bars = LoadBookmarkModel();
    const auto bar = std::ranges::find(bars, mine, &CBookmark::name);
    if (bar == bars.end())
        return std::nullopt;
    // The number is in the names of the children, not of the bar. A bar that has lost its children
    // is broken, because a saved state has at least one.
    const CString name = bar->children.empty() ? CString() : bar->children.back().name;
    return Whole(name, std::ssize(bar->children), SizeOf(ToInt(name)));
}

void SavePlays(int state, const CTestClient&)
{
    const std::vector<CPlayItem> items(SizeOf(state), {"page", "page://x"});
    if (!SavePlayLists({{std::to_string(state), mine, items}}))
        throw std::runtime_error("the play lists were not saved");
}

States FindPlays()
{
    const std::vector<CPlayList> lists = LoadPlayLists();
    if (lists.empty())
        return std::nullopt;
    return Whole(lists.back().name, std::ssize(lists.back().items), SizeOf(ToInt(lists.back().name)));
}

void SaveParameters(int state, const CTestClient&)
{
    GetSysParam().CustomPage0 = std::to_string(state);
    // The second parameter repeats the number of the first, followed by 100 characters for each
    // unit of size: 3600 for state 5. If one of them is old and the other new, FindParameters()
    // notices it by the number and the length.
    GetSysParam().CustomPage1 = CString(std::to_string(state)) + CString(SizeOf(state) * 100, 'x');
    GetSysParam().Save();
}

States FindParameters()
{
    const CString number = GetSysParam().CustomPage0;
    if (number.empty())
        return std::nullopt;
    return Whole(number, GetSysParam().CustomPage1, number + CString(SizeOf(ToInt(number)) * 100, 'x'));
}

void SaveSettings(int state, const CTestClient&)
{
    // The number is stored before and after the long text. FindSettings() takes a state as whole
    // if both numbers agree and the text between them has the length that belongs to them.
    GetUserReg().Save(mine, "First", state);
    GetUserReg().Save(mine, "Long", CString(SizeOf(state) * 100, 'x'));
    GetUserReg().Save(mine, "Other", state);
    // Run() notes the state as saved as soon as this function returns, so nothing may be left to
    // write later.
    CRegConfig::Flush();
}

States FindSettings()
{
    if (!GetUserReg().Has(mine, "First"))
        return std::nullopt;
    const int state = GetUserReg().Load(mine, "First", 0);
    const bool isWhole = GetUserReg().Load(mine, "Other", 0) == state
                         && GetUserReg().Load(mine, "Long", "").GetLength() == SizeOf(state) * 100;
    return isWhole ? state : broken;
}

void SaveBucket(int state, const CTestClient&)
{
    CBucketOrderMgr& store = *GetBucketOrderMgr();
    for (const CBucketTabItem* tab : store.GetTabs(mine, BucketType::Securities))
        store.RemoveTab({}, CString(tab->key));
    // The tab's name holds the number of the state. The key is copied here, as it is for
    // RemoveTab() above, so that it does not depend on the tab while the store changes.
    const CString tab = store.AddTab({}, mine, BucketType::Securities, 0, std::to_string(state))->key;
    // Gives each state its own range of order numbers: state 5 has 250 to 285, state 6 has 300 to
    // 302. The ranges cannot overlap, because a size is at most 40 and the step is 50. Raise the
    // step if SizeOf() can ever return more than 50.
    for (int count = 0; count < SizeOf(state); ++count)
        store.AddOrderCopy({}, tab, NumberedOrder(state * 50 + count));
    store.Save();
}

States FindBucket()
{
    const auto tabs = GetBucketOrderMgr()->GetTabs(mine, BucketType::Securities);
    if (tabs.empty())
        return std::nullopt;
    // Compares the keys one by one in their order, so a lost, doubled or moved order makes the
    // bucket broken.
    std::vector<CString> keys, expected;
    std::ranges::transform(tabs.back()->GetOrders(), std::back_inserter(keys),
                           [](const COrder& order) { return KeyOf(order); });
    for (int count = 0; count < SizeOf(ToInt(tabs.back()->name)); ++count)
        expected.push_back(KeyOf(NumberedOrder(ToInt(tabs.back()->name) * 50 + count)));
    return Whole(tabs.back()->name, keys, expected);
}

Path PageFile()
{
    return GetConfig().GetUserPageFolder() / "storm.velp";
}

// Makes one drawing for each unit of size, at the prices 1000, 1001 and so on. The area key holds
// the number of the state, where FindPage() reads it.
CString DrawingsOf(int state)
{
    std::vector<ToolData> drawings(SizeOf(state), {.ToolID = Tool::Trend, .AreaKey = std::to_string(state)});
    for (double price = 1000; ToolData & drawing : drawings)
        drawing.Points[0] = {20250303, 0, price++};
    return CDrawingStore::ReplaceDrawingSection("2330.TW", "", CDrawingStore::JoinDrawings(drawings));
}

void SavePage(int state, const CTestClient& client)
{
    // Asks for the active document anew at each use, because the commands below can make another
    // one active.
    const auto document = [&]() -> CvelDoc& { return *client.Frame().GetWorkspaces().GetActiveDoc(); };
    const bool isOpen = document().GetTitle() == mine;
    // Three cases: the storm's page is active already, it is on the disk and is opened, or it does
    // not exist yet and a new page becomes the storm's.
    if (!isOpen && FileExists(PageFile()))
        client.Frame().ExecuteCommandString(PageFile().string(), 0);
    else if (!isOpen)
        client.Command(FrameCommand::CopyToNewPage);
    for (CPaneData* tab : document().GetActivePageData()->GetTabs())
        tab->SetToolDataCommand(DrawingsOf(state));
    document().SetModifiedLevel(Modified::Settings);
    if (document().IsUntitled()) {
        // Must be set up before the Save command. An untitled page asks for its name in a modal
        // dialog, and the command does not return until that is answered.
        WhenModal([](CWnd&) {
            TypeText(mine);
            PressKey(VK_RETURN);
        });
    }
    client.Command(PageCommand::Save);
}

States FindPage()
{
    if (!FileExists(PageFile()))
        return std::nullopt;
    const Result<LoadedPage> page = LoadPage(PageFile().string());
    // A page that can be read only in part counts as broken, even if its drawings are whole.
    if (!page || page->isPartial)
        return broken;
    int state = broken;
    for (const CPaneData* tab : page->pages->GetActivePage()->GetTabs()) {
        const auto drawings = CDrawingStore::ParseDrawingSection("2330.TW", tab->GetToolDataCommand());
        state = drawings.empty() ? broken : ToInt(drawings.front().AreaKey);
        // Compares the complete text, so a drawing that is missing, changed or added is noticed in
        // whichever tab it is.
        if (tab->GetToolDataCommand() != DrawingsOf(state))
            return broken;
    }
    return state;
}

// Six files that an import replaces together. No client runs in their folder.
constexpr const char* importedFiles[] = {"Data/SysFileTW/a", "Data/SysFileTW/b", "Page/a.velp",
                                         "Page/b.velp",      "Page/c/d.velp",    "Page/c/e.velp"};

// The number in the text tells states apart, and the length differs as well: 8000 characters for
// state 1, 15000 for state 2.
std::string ImportedText(int state)
{
    return fmt::format("<Page state='{}'>{}</Page>", state, std::string(SizeOf(state) * 1000, 'x'));
}

}  // namespace

// One kind of thing to save. The name is the key in m_states and the first word of a diary line.
// It must not contain blanks, because the diary is read word by word, and must differ from
// "import", which TryImport() uses. The save function may return only when the state is stored;
// the find function returns nothing if there never was one.
struct CSaveStorm::Deed {
    const char* name;
    void (*save)(int state, const CTestClient& client);
    States (*find)();
};

const CSaveStorm::Deed CSaveStorm::s_deeds[] = {
    {"lists", SaveList, FindList},
    {"columns", SaveColumns, FindColumns},
    {"alerts", SaveAlerts, FindAlerts},
    {"bookmarks", SaveBookmarks, FindBookmarks},
    {"plays", SavePlays, FindPlays},
    {"parameters", SaveParameters, FindParameters},
    {"settings", SaveSettings, FindSettings},
    {"bucket", SaveBucket, FindBucket},
    {"page", SavePage, FindPage},
};

CSaveStorm::CSaveStorm(const Path& folder, unsigned seed)
    : m_diary(folder / "saves.txt")
    , m_random(seed)
{
    std::ifstream lines(m_diary);
    // Replays the diary. "lists 6", "lists saved", "lists 7" leaves 6 as saved and 7 as begun, so
    // the client was killed while it saved 7. Without a diary both numbers are 0.
    for (std::string name, what; lines >> name >> what;) {
        auto& [saved, begun] = m_states[name];
        if (what == "saved")
            saved = begun;
        else
            begun = ToInt(what);
    }
    TryImport(folder / "import");
    RemoveUnfinishedFiles(DataFolder(), std::filesystem::file_time_type::max());
    // One start in eight may itself be killed, so that opening and repairing the data are
    // interrupted too.
    if (Pick(m_random, 8) == 0)
        PlanDeath();
    m_client.emplace();
    m_client->Command(FrameCommand::OpenHeldBackPage);  // a page that was opening when the client was killed
    // Ends a death that was planned by disk calls, so that the checks can finish. One planned by
    // time runs on in its own thread and can still strike.
    DieAtDiskCall(0);
    CheckForDamage();
    Check();
}

void CSaveStorm::Run()
{
    // The death is planned once, before the first save. The loop then goes on until it strikes or
    // a save throws.
    PlanDeath();
    while (!HasFaults()) {
        const Deed& deed = s_deeds[Pick(m_random, std::size(s_deeds))];
        const int state = m_states[deed.name].second + 1;
        // The order matters: begun is noted before the save and saved after it. A kill in between
        // leaves "alerts 8" without "alerts saved", and the next start accepts 7 or 8. Noted
        // later, a state 8 on the disk would look like a fault.
        Note(fmt::format("{} {}", deed.name, state));
        m_states[deed.name].second = state;
        deed.save(state, *m_client);
        Note(fmt::format("{} saved", deed.name));
        // Messages are handled after about one save in four, so that several saves often follow
        // each other without a pause.
        if (Pick(m_random, 4) == 0)
            PumpMessages();
    }
}

// Goes on after a fault, so that one start reports all it finds. The count then keeps RunClient()
// from calling Run().
void CSaveStorm::Complain(cstr what)
{
    ++m_faults;
    std::cerr << "FAULT: " << what << std::endl;
}

// Plans when the process is killed: at one of the next calls for files, or after some time.
void CSaveStorm::PlanDeath()
{
    // Three times in four the process dies at one of the next 60 disk calls, otherwise within 0.3
    // seconds. SIGKILL cannot be caught, so no destructor runs and no buffer is written out.
    if (Pick(m_random, 4) != 0)
        return DieAtDiskCall(1 + Pick(m_random, 60));
    // The pause is drawn here, on the calling thread, so that the new thread does not touch
    // m_random.
    std::thread([pause = std::chrono::microseconds(Pick(m_random, 300000))] {
        std::this_thread::sleep_for(pause);
        kill(getpid(), SIGKILL);
    }).detach();
}

void CSaveStorm::TryImport(const Path& folder)
{
    const Path user = folder / "user", source = folder / "source";
    // Clears up after an import that was killed at the last start. This must come before the files
    // are compared, because a broken import is allowed until it has been taken back.
    RemoveUnfinishedFiles(folder, std::filesystem::file_time_type::max());
    TakeBackBrokenImports(folder);
    // The first file is the measure for the other five. A missing file counts as empty text, so a
    // folder without an import is whole too.
    const std::string found = ReadFile(user / importedFiles[0]).value_or("");
    for (const char* name : importedFiles) {
        if (ReadFile(user / name).value_or("") != found)
            Complain(CString("an import was left half done at ") + name);
    }
    auto& [saved, begun] = m_states["import"];
    // Accepts the saved state or the one begun. With 0 saved and 1 begun, either no files or the
    // text of state 1 will do.
    if (found != (saved ? ImportedText(saved) : "") && found != ImportedText(begun))
        Complain("an import lost the settings");
    const int state = begun + 1;
    for (const char* part : {"Data/SysFileTW", "Page/c"})
        std::filesystem::create_directories(source / part);
    // Each stream is closed at the end of its statement, so the files are complete when Collect()
    // reads them.
    for (const char* name : importedFiles)
        std::ofstream(source / name) << ImportedText(state);
    const auto archive = CSettingsArchive::Collect(source, source / "Data");
    Note(fmt::format("import {}", state));
    // One import in three is to die at one of the next 50 disk calls. The number is in the diary
    // by then, so the next start knows of it.
    if (Pick(m_random, 3) == 0)
        DieAtDiskCall(1 + Pick(m_random, 50));
    if (!archive || !archive->Install(user, user / "Data"))
        Complain("an import failed");
    DieAtDiskCall(0);
    Note("import saved");
}

void CSaveStorm::CheckForDamage()
{
    for (const auto& entry : std::filesystem::recursive_directory_iterator(DataFolder())) {
        // Such a name is a fault even if the Find functions are content with what they read.
        if (entry.path().string().find(".damaged") != std::string::npos)
            Complain(entry.path().string());
    }
}

void CSaveStorm::Check()
{
    for (const Deed& deed : s_deeds) {
        // A copy, because the entry is overwritten below. A kind that the diary does not name
        // starts with 0 and 0, which fits a find function that finds nothing.
        const auto [saved, begun] = m_states[deed.name];
        const int found = deed.find().value_or(0);
        if (found != saved && found != begun)
            Complain(fmt::format("{}: {} was saved, {} begun, and {} is there", deed.name, saved, begun, found));
        // From here on the state that was found is the saved one. If 7 was saved, 8 begun and 8
        // found, the diary would otherwise still say 7. After a kill during state 9 it would allow
        // 7 or 9, and an intact 8 would be reported.
        Note(fmt::format("{} {}", deed.name, found));
        Note(fmt::format("{} saved", deed.name));
        m_states[deed.name] = {found, found};
    }
}

// Writes a line into the diary with a single call, so that it is there as a whole or not at all.
void CSaveStorm::Note(cstr line)
{
    // Opened once for the whole process, in append mode, so lines from earlier starts stay.
    static const int file = open(m_diary.c_str(), O_WRONLY | O_APPEND | O_CREAT | O_CLOEXEC, 0600);
    const CString text = line + "\n";
    // Calls the kernel directly, past the C library's write() and any buffer. What the kernel has
    // taken outlives the killed process.
    if (syscall(SYS_write, file, text.data(), text.size()) != text.GetLength())
        throw std::runtime_error("the diary cannot be written");
}
