/*
 * Offers readers of the program's own files to the fuzz tests. Most are made by FileReader, which
 * writes the input into an emptied folder and passes that folder to the loader, or by
 * UserFileReader, for loaders that take no path and look in the present user's folder. Several
 * also save what they have read and require that it comes back, so they try the writers too.
 * FileReaders puts them together and takes many samples from the present user's files.
 */
#include "app/settings/AppIni.h"
#include "app/settings/Config.h"
#include "app/settings/SysParam.h"
#include "frame/modes/MiniModeSettings.h"
#include "modules/alerts/AlertFiles.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/lists/TitleMgr.h"
#include "modules/trade/logic/TradeSetting.h"
#include "modules/xml/XmlDoc.h"
#include "news/reports/ReportChoice.h"
#include "pages/config/Bookmarks.h"
#include "pages/config/CommonPages.h"
#include "pages/config/PageNoTable.h"
#include "pages/config/PlayLists.h"
#include "platform/settings/FileProblems.h"
#include "platform/settings/IniFile.h"
#include "services/LoginServerList.h"
#include "settings/diagnostics/LogLine.h"
#include "settings/spreadsheet/LiveLink.h"
#include "settings/updates/Components.h"
#include "tests/fuzz/Readers.h"
#include "trade/bucket/BucketTabItem.h"
#include "trade/bucket/StoredOrders.h"
#include "trade/minitrade/MiniTradeSettings.h"
#include "trade/quickorder/settings/QTModeData4.h"

#include <fstream>

namespace {

Path UserFile(const char* name)
{
    return GetConfig().GetUserDataFolder() / name;
}

// Makes a reader for a file that lies in the folder of the present user.
Reader UserFileReader(const char* name, void (*load)(), std::string sample)
{
    // Captures the name as a pointer, so it must outlive the reader, as a literal does.
    return {name,
            [=](cstr bytes) {
                // The stream is a temporary and closes at the end of this statement, so the bytes
                // are in the file before load opens it.
                std::ofstream(UserFile(name), std::ios::binary) << bytes;
                load();
                // Takes the problems noted for this input, so that they do not pile up over many
                // runs.
                TakeFileProblems();
                // Clears away a copy with the ending ".damaged", so that it does not lie there for
                // the next input. It is no error if there is none.
                std::filesystem::remove(UserFile(std::string(name).append(".damaged").c_str()));
            },
            std::move(sample)};
}

// The text need not equal the input, which may hold anything. But what ToText writes must read
// back without stray lines and give the same text again.
void TryIni(cstr bytes)
{
    const CString text = CIniFile(bytes).ToText();
    CIniFile again(text);
    Require(!again.HadStrayLines() && again.ToText() == text, "an ini file comes back");
}

void TryBucket(cstr bytes)
{
    CXmlDoc document;
    if (!document.LoadStringA(bytes))
        return;
    CBucketTabItem tab, again;
    // The result is not asked, so a tab that could be read just in part must also be written in a
    // form that reads back with as many orders.
    tab.Read(document.GetRoot());
    const CXmlDoc saved("Tab");
    tab.Write(saved.GetRoot());
    Require(again.Read(saved.GetRoot()) && again.GetOrders().size() == tab.GetOrders().size(), "a bucket comes back");
}

void TryLists(const Path& folder)
{
    CVELSymbolListMgr lists;
    lists.Init(folder);
    lists.GetSymbolListIDs("KeloSYSLIST1");
    // Passes a copy, because the manager would otherwise be given a reference to the very lists
    // that it is replacing.
    lists.SetLists(std::vector(lists.GetLists()), "x");
    // Counted after SetLists, so lists that it may turn down do not matter. From here on the
    // number must stay the same.
    const std::size_t count = lists.GetLists().size();
    lists.UpdateVELSymbolList();
    Require(lists.GetLists().size() == count, "all lists come back");
}

void TryColumns(const Path& folder)
{
    CVELTitleMgr titles;
    titles.Init(folder);
    // A copy for the same reason as in TryLists, and the count is again taken after the setting.
    titles.SetTitleList(std::vector(titles.GetTitleList()));
    const int count = titles.GetCount();
    titles.Update();
    Require(titles.GetCount() == count, "all column sets come back");
}

// Serves SysParam.xml and SysColor.xml alike. FileReader puts just the one under test into the
// folder, so the other is missing.
void TryParameters(const Path& folder)
{
    CSysParam parameters;
    parameters.Load(folder);
    parameters.GetHomePageUrl(1);
    parameters.Save();
}

void TryOrders(const Path& folder)
{
    // Reads the same file once for each bucket type, with None included, as the type is told by
    // the caller.
    for (int type = BucketType::Securities; type <= BucketType::None; ++type)
        (void)ReadOrdersFile(folder / "orders.xml", type);
}

// The functions are template arguments, so each instance is a plain function without captures,
// which is what UserFileReader takes. Loads, saves and loads again, and compares the numbers of
// items.
template <class Items, Items (*load)(), auto save>
void LoadAndSave()
{
    const Items items = load();
    (void)save(items);
    Require(load().size() == items.size(), "all items come back");
}

// Prefers the present user's file, which has the true shape, and falls back on a tiny document if
// it cannot be read. It runs while FileReaders builds its list, before a reader of that list has
// overwritten the file.
std::string Sample(const char* name)
{
    return ReadFile(UserFile(name)).value_or("<A><B ID='1'/></A>");
}

// Lets the tab write the sample itself, one order to buy 1000 of 2330.TW at 100, so that it
// follows the format when Write changes.
std::string BucketSample()
{
    const CXmlDoc document("Tab");
    CBucketTabItem tab;
    tab.key = tab.name = "x";
    tab.type = BucketType::Securities;
    tab.AddOrder({.dealType = NyT_DEAL::Securities, .bs = NyT_BS::Buy, .price = 100, .vol = 1000, .prodId = "2330.TW"});
    tab.Write(document.GetRoot());
    return document.ToFileBytes();
}

}  // namespace

Reader FileReader(const char* name, void (*load)(const Path& folder), std::string sample)
{
    return {name,
            [=](cstr bytes) {
                const Path folder = DataFolder() / "fuzz";
                // Removes what the last input and its loader left behind, since a loader that also
                // saves would otherwise meet its older files.
                std::filesystem::remove_all(folder);
                // Takes the parent of the whole path, so a name with a subfolder works too.
                std::filesystem::create_directories((folder / name).parent_path());
                std::ofstream(folder / name, std::ios::binary) << bytes;
                // The loader gets the folder and finds the file by itself, so the name must be the
                // one that it looks for.
                load(folder);
                TakeFileProblems();
            },
            std::move(sample)};
}

std::vector<Reader> FileReaders()
{
    return {
        {"ini", TryIni, "[App]\nA=1\n;x\n[B]\nC=%20\n"},
        {"bucket", TryBucket, BucketSample()},
        {"log line", [](cstr text) { LogLine::Read(text); }, "main 10:00:00 info hello"},
        FileReader("SymbolList.xml", TryLists, Sample("SymbolList.xml")),
        FileReader("OldHVMList.xml", TryLists, "<WuzelUserList><List Index='0' IDs='2330.TW'/></WuzelUserList>"),
        FileReader("TitleList.xml", TryColumns, Sample("TitleList.xml")),
        FileReader(
            "AlertList.xml", [](const Path& folder) { LoadAlertList(folder); },
            "<AlertList><Alert ID='1' Symbol='2330.TW' Field='1' Op='ge' Value='1'/></AlertList>"),
        FileReader("SysParam.xml", TryParameters, Sample("SysParam.xml")),
        FileReader("SysColor.xml", TryParameters, Sample("SysColor.xml")),
        FileReader(
            "vel.ini", [](const Path& folder) { AppIni::Read(folder / "vel.ini"); }, "[App]\nEdition = quote\n[RT]\n"),
        FileReader("orders.xml", TryOrders, "<Orders>" + BucketSample() + "</Orders>"),
        FileReader(
            "Vels.cfg", [](const Path& folder) { CLoginInfo::Load(folder); }, "<Vels><Server IP='127.0.0.1'/></Vels>"),
        FileReader(
            "quick.xml",
            [](const Path& folder) {
                // The settings are loaded in full before the saving begins, so reading and writing
                // the same file do not get in each other's way.
                SaveQuickTradeSettings(LoadQuickTradeSettings(folder / "quick.xml"), folder / "quick.xml");
            },
            Sample("QTBarSetting.xml")),
        FileReader(
            "minimode.xml", [](const Path& folder) { MiniModeSettings::Load(folder); }, Sample("minimode.xml")),
        FileReader(
            "MiniTradeQuote.xml", [](const Path& folder) { CMiniTradeSettings().Load(folder); },
            Sample("MiniTradeQuote.xml")),
        FileReader(
            "TradeSetting.xml",
            [](const Path& folder) { CTradePriceSetting::Load(folder / "TradeSetting.xml").Save(folder / "x"); },
            Sample("TradeSetting.xml")),
        FileReader(
            "SpreadsheetLinks.xml", [](const Path& folder) { LoadLiveLinks(folder); }, Sample("SpreadsheetLinks.xml")),
        FileReader(
            "PageNo.xml", [](const Path& folder) { CPageNoTable().Load(folder); }, Sample("PageNo.xml")),
        FileReader(
            "MatchReport.xml", [](const Path& folder) { ReportChoice().LoadAccountsFile(folder / "MatchReport.xml"); },
            Sample("MatchReport.xml")),
        FileReader(
            "component.ini", [](const Path& folder) { InstalledComponent::Read(folder / "component.ini"); },
            "[Component]\nFullPath=x\nVersion=1\n"),
        UserFileReader("BookMark.xml", LoadAndSave<BookmarkModel, LoadBookmarkModel, SaveBookmarkModel>,
                       Sample("BookMark.xml")),
        UserFileReader("AutoPlayList.xml", LoadAndSave<std::vector<CPlayList>, LoadPlayLists, SavePlayLists>,
                       "<AutoPlayList><List Name='a' ID='1'><Item Name='b' Url='page://x' Time='10'/></List>"
                       "</AutoPlayList>"),
        UserFileReader(
            "CommonPage.xml", [] { SaveCommonPages(LoadCommonPages()); }, Sample("CommonPage.xml")),
    };
}
