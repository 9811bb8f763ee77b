/*
 * Checks symbol lists, column sets and built-in page files through their public functions, mostly
 * with real files in a test folder. Tests with the User fixture start from freshly initialized
 * lists and the symbol table that belongs to them. Many write a file, change or damage it, and
 * load it again, so the order of the steps within a test matters.
 */
#include "modules/lists/ListExchange.h"
#include "modules/lists/RcFile.h"
#include "modules/lists/SSFile.h"
#include "modules/lists/TitleMgr.h"
#include "modules/records/testing/PausedMarket.h"
#include "platform/core/Encoding.h"
#include "platform/resources/Resources.h"
#include "platform/settings/FileProblems.h"
#include "tests/support/Testing.h"

namespace {

struct User {
    User() { lists.Init(market.GetFolder()); }

    CString Found(const SymbolQuery& query) const
    {
        std::vector<CString> ids;
        for (const SharedAttr& symbol : table.Search(query))
            ids.push_back(symbol->id);
        return Join(ids, ",");
    }

    // The order of the members matters: `table` is initialized by a call on `lists`, which must
    // therefore stand before it, and `market` outlives both.
    CPausedMarket market;
    CVELSymbolListMgr lists;
    CSymbolTableMgr& table = lists.GetSymbolTableMgr();
};

}  // namespace

TEST_CASE("a list ID loses a type in front of it, but never a part of itself")
{
    // "2,GRP" has a single comma, so its number counts as the category. "5,2330.TW" stays whole
    // because a Symbols ID may begin with any entry.
    const struct {
        ListType type;
        const char* given;
        const char* id;
    } cases[] = {
        {ListType::User, "1,KeloSYSLIST1", "KeloSYSLIST1"}, {ListType::Holdings, "6, ALL", "ALL"},
        {ListType::Group, "2,CAT,GRP", "CAT,GRP"},          {ListType::Group, "2,GRP", "2,GRP"},
        {ListType::Symbols, "5,2330.TW", "5,2330.TW"},
    };
    for (const auto& c : cases) {
        const CListID list(c.type, c.given);
        CHECK(list.GetID() == c.id);
        CListID read;
        CHECK(read.FromString(list.ToString()));
        CHECK(read == list);
    }
    CHECK_FALSE(CListID().FromString("KeloSYSLIST1"));
    // The text has about 400,000 bytes, four times what FromString accepts.
    CHECK_FALSE(CListID().FromString("5," + Join(std::vector<CString>(50'000, "2330.TW"), ",")));
}

TEST_CASE("a list ID carries any name through its text form")
{
    CListID list(ListType::User, "A"), read;
    // The name holds what the text form uses itself: a percent sign, the separator, a line break,
    // and "%41", which would turn into "A" if it were not escaped.
    list.SetNameAndList("50%|漲\n%41", "2330.TW,甲|乙:");
    REQUIRE(read.FromStringForList(list.ToStringForList()));
    CHECK(read.GetName() == list.GetName());
    CHECK(read.GetSymbolList() == list.GetSymbolList());
}

TEST_CASE_FIXTURE(User, "the lists of a new user name only symbols that the market has")
{
    // The default list has no ID of its own, so an empty one must lead to the first system list.
    CHECK(lists.FindList("", ListType::Default)->id == FIRST_SYSTEM_LIST_ID);
    for (const CSymbolList& list : lists.GetLists()) {
        for (cstr symbol : list.GetSymbols()) {
            CAPTURE(symbol);
            CHECK(table.LookUpSymbol(symbol));
        }
    }
}

TEST_CASE_FIXTURE(User, "edits are there after a restart; a damaged file is kept aside")
{
    REQUIRE(lists.AddSymbolList("A", "龜速 <&> 😀", "2330.TW,:電子股:,2317.TW"));
    CHECK_FALSE(lists.AddSymbolList("A", "again", ""));
    // The list has three entries, so position 3 appends. The swap then gives 2317.TW, 電子股:,
    // 2330.TW, 2412.TW. With four entries, index 4 is just past the end and must be refused.
    CHECK(lists.InsertSymbolList("A", 3, "2412.TW"));
    CHECK(lists.SwapSymbolList("A", 0, 2));
    CHECK_FALSE(lists.DeleteSymbolList("A", 4));
    CHECK_FALSE(lists.InsertSymbolList("A", -1, "2412.TW"));

    // A second manager on the same folder sees only what was stored. The symbol given to Init must
    // not show up yet, because the lists can still be read.
    CVELSymbolListMgr restarted;
    restarted.Init(market.GetFolder(), {"1504.TW"});
    CHECK(restarted.GetLists() == lists.GetLists());
    CHECK(Join(restarted.FindList("A")->entries, ",") == "2317.TW,電子股:,2330.TW,2412.TW");

    // The file breaks off inside a tag. The first system list then starts again with the symbol
    // given to Init, and exactly one problem is reported.
    REQUIRE(WriteFileAtomically(market.GetFolder() / "SymbolList.xml", "<SymbolLists><Li"));
    restarted.UpdateVELSymbolList();
    CHECK(restarted.GetSymbolListIDs(FIRST_SYSTEM_LIST_ID) == "1504.TW");
    CHECK(TakeFileProblems().size() == 1);
}

TEST_CASE_FIXTURE(User, "the lists of an older program are taken over once")
{
    // The old lists are appended, so they are found at `before` and `before + 1`.
    const std::size_t before = lists.GetLists().size();
    REQUIRE(WriteFileAtomically(market.GetFolder() / "OldHVMList.xml",
                                "<WuzelUserList>\n\t<List Index = '0' IDs = '2330.TW,2317.TW'>\n\t</List>\n"
                                "\t<List Index = '1' IDs = '2412.TW'>\n\t</List>\n</WuzelUserList>"));
    lists.Init(market.GetFolder());
    REQUIRE(lists.GetLists().size() == before + 2);
    CHECK(lists.GetLists().back().name == "舊版自選股2");
    CHECK(lists.GetSymbolListIDs(lists.GetLists()[before].id) == "2330.TW,2317.TW");
    CHECK(ReadFile(market.GetFolder() / "Added_OldHVMList.xml"));

    // With all lists but one removed, a second Init would bring the old ones back if it read the
    // old file again.
    lists.SetLists({lists.GetLists().front()}, "");
    lists.Init(market.GetFolder());
    CHECK(lists.GetLists().size() == 1);
}

TEST_CASE_FIXTURE(User, "a bare code is tried on the default exchanges only")
{
    // A failed lookup must leave the output text alone, which an empty start value could not show.
    CString id = "unchanged";
    lists.SetUseUserDefExch(true, {Exchange::TaiwanFutures});
    CHECK_FALSE(table.LookUpSymbolGetString(Field::ID, "2330", "", id));
    CHECK(id == "unchanged");
    // A code with its exchange is found even if that exchange is not among the default ones. For
    // the same reason the next check keeps ".TW": the bare code would not lead back to the symbol.
    CHECK(table.LookUpSymbol("2330", "tw"));
    CHECK(table.HandleDefaultExchangeSymbol("2330.TW") == "2330.TW");

    lists.SetUseUserDefExch(true, {Exchange::TaiwanFutures, Exchange::Taiwan});
    CHECK(table.LookUpSymbolGetString(Field::ID, "2330", "", id));
    CHECK(id == "2330.TW");
    // Now the bare code is enough to find the symbol, so the exchange can be left out.
    CHECK(table.HandleDefaultExchangeSymbol("2330.TW") == "2330");
    CHECK(lists.ReplaceSymbolListExchID("2330.TE", "TE", "TW") == "2330.TW");
    CHECK(lists.ReplaceSymbolListExchID("XVEI.TE", "TE", "TW") == "XVEI.TE");
}

TEST_CASE_FIXTURE(User, "the search finds codes by their start and names by any part")
{
    CHECK(Found({"2330.t"}) == "2330.TW");
    // The texts are the middle of a name, two spellings of the same character, and full-width
    // digits.
    for (const char* typed : {"積電", "臺積", "台积", "２３３０"})
        CHECK(Found({.text = typed, .limit = 1}) == "2330.TW");
    CHECK(Found({.text = "tse", .limit = 2}) == "TSE.TW,TSE11.TW");
    CHECK(Found({.text = "2330", .exchanges = {Exchange::Rates}}).empty());
    CHECK(Found({.text = "T", .symbolTypes = {SymbolType::Rate}}) == "TWD.FX");
    // The same "T" without a filter now gives the rate first, so the order of the default
    // exchanges also ranks the results.
    table.LoadDefExchOrder({Exchange::Rates});
    CHECK(Found({.text = "T", .limit = 1}) == "TWD.FX");
}

TEST_CASE_FIXTURE(User, "an import adds lists and overwrites none")
{
    const Path file = market.GetFolder() / "lists.velsl";
    lists.AddSymbolList("A", "甲", "2330.TW,線:");
    REQUIRE(ExportSymbolLists(lists, {"A", FIRST_SYSTEM_LIST_ID}, file));
    // The file keeps the old symbols of "A", so the import meets a list with the same ID and name
    // but other contents.
    lists.SetEntries("A", {"2317.TW"});

    // Only one of the two lists is added: the system list is unchanged and counts as equal. 甲 is
    // taken by other symbols, so the imported one becomes 甲(1).
    CHECK(ImportSymbolLists(lists, file).value_or(-1) == 1);
    CHECK(lists.GetSymbolListIDs("A") == "2317.TW");
    CHECK(lists.GetLists().back().entries == std::vector<CString>{"2330.TW", "線:"});
    CHECK(lists.GetLists().back().name == "甲(1)");
    // The second time, 甲 still differs, but 甲(1) has the same symbols, so nothing is added.
    CHECK(ImportSymbolLists(lists, file).value_or(-1) == 0);

    const std::string bytes = *ReadFile(file);
    // Cuts the file at every 23rd byte, starting with an empty file; each piece must be refused.
    for (std::size_t length = 0; length < bytes.size(); length += 23) {
        REQUIRE(WriteFileAtomically(file, bytes.substr(0, length)));
        CHECK_FALSE(CSSFile::Open(file));
    }
}

TEST_CASE_FIXTURE(User, "a file without lists, or with one that makes no sense, adds nothing")
{
    const Path file = market.GetFolder() / "lists.velsl";
    const std::size_t before = lists.GetLists().size();
    CSSFile store;
    // The package is well formed but has no lists, which is refused rather than reported as zero
    // lists added.
    REQUIRE(store.Save(file));
    CHECK_FALSE(ImportSymbolLists(lists, file));

    store.SetFileCount(2);
    // The first list is good. It must not be added either, since one bad entry refuses the whole
    // file.
    store.Write(CSSFile::ItemName("FileContent", "SymbolList", 0), "1,B|乙|2330.TW");
    store.Write(CSSFile::ItemName("FileContent", "SymbolList", 1), "nonsense");
    REQUIRE(store.Save(file));
    CHECK_FALSE(ImportSymbolLists(lists, file));
    CHECK(lists.GetLists().size() == before);
}

TEST_CASE_FIXTURE(User, "a text file gives its symbols and tells what is unknown")
{
    const Path file = market.GetFolder() / "symbols.csv";
    // The lines with codes have two, one and two fields. Such uneven widths mean a plain list, so
    // codes are taken from any column. The company name is passed over because it is not ASCII,
    // and so is missing from the unknown words.
    REQUIRE(WriteFileAtomically(file, *ToBig5("\"2330\",台積電\r\ntse.tw\n\n9999X\t2317 \n")));
    const Result<ImportedSymbols> read = ReadSymbolText(table, file);
    REQUIRE(read);
    CHECK(Join(read->symbols, ",") == "2330.TW,TSE.TW,2317.TW");
    CHECK(Join(read->unknown, ",") == "9999X");
}

TEST_CASE_FIXTURE(User, "numbers of a table are no codes")
{
    const Path file = market.GetFolder() / "holdings.csv";
    // In the second case the shares 1101 and 2317 are also codes, while the first column has only
    // 2330. The heading 代號 adds the number of lines, 3, so that column wins by 4 to 2. The third
    // case has a title line and quoted fields. The fourth has nothing but codes and the fifth a
    // single line, so neither is taken for a table.
    struct {
        const char* text;
        const char* symbols;
        const char* unknown;
    } cases[] = {
        {"代號,名稱,股數,成本\n2330,台積電,1101,900.5\n", "2330.TW", ""},
        {"代號,名稱,股數\n2330,台積電,1101\n9999X,無,2317\n", "2330.TW", "9999X"},
        {"庫存\n名稱,代號,股數\n台積電,=\"2330\",\"1,101\"\n鴻海,2317,2330\n無,9999X,1\n", "2330.TW,2317.TW", "9999X"},
        {"2330,2317\n2454,1101\n", "2330.TW,2317.TW,2454.TW,1101.TW", ""},
        {"2330,2317,9999X", "2330.TW,2317.TW", "9999X"},
        {"2330 2317  2454\n", "2330.TW,2317.TW,2454.TW", ""},
    };
    for (const auto& c : cases) {
        INFO(CString(c.text));
        REQUIRE(WriteFileAtomically(file, c.text));
        const Result<ImportedSymbols> read = ReadSymbolText(table, file);
        REQUIRE(read);
        CHECK(Join(read->symbols, ",") == c.symbols);
        CHECK(Join(read->unknown, ",") == c.unknown);
    }
}

TEST_CASE_FIXTURE(User, "an import keeps to the limits of the dialogs, and so do lists that are stored already")
{
    const Path file = market.GetFolder() / "lists.velsl";
    // The IDs contain the length of the name: importing the same name again repeats its IDs, and a
    // name of another length gets new ones. The result is -1 when the import is refused.
    const auto import = [&](int count, cstr name) {
        CSSFile store;
        store.SetFileCount(count);
        for (int index = 0; index < count; ++index)
            store.Write(CSSFile::ItemName("FileContent", "SymbolList", index),
                        fmt::format("1,{}-{}|{}|2330.TW", name.size(), index, name));
        REQUIRE(store.Save(file));
        return ImportSymbolLists(lists, file).value_or(-1);
    };
    const std::size_t before = lists.GetLists().size();
    // The limit of 1000 applies to lists that would be added, not to those in the file, so 5000
    // equal ones pass as one.
    CHECK(import(5000, "m") == 1);  // equal lists are imported once
    CString longName;
    for (int letter = 0; letter < 100'000; ++letter)
        longName += "名";
    CHECK(import(1, longName) == 1);
    CHECK(Big5Length(lists.GetLists().back().name) == CSymbolList::MAX_NAME_LENGTH);
    // The cut name can't prove that the lists are equal, but the ID is known already.
    CHECK(import(1, longName) == 0);
    // After cutting, both names equal the one stored before. Their IDs are new, so they are kept
    // and told apart by numbers.
    CHECK(import(2, longName + "字") == 2);

    const Path stored = market.GetFolder() / "SymbolList.xml";
    CString text = *ReadFile(stored);
    // Puts an overlong name straight into the stored file, past the import. Loading must cut it as
    // well.
    text.Replace("Name=\"m\"", "Name=\"" + CString(100'000, 'm') + "\"");
    REQUIRE(WriteFileAtomically(stored, text));
    lists.UpdateVELSymbolList();
    // The imports above added 1, 1, 0 and 2 lists.
    REQUIRE(lists.GetLists().size() == before + 4);
    CHECK(lists.GetLists()[before].name == CString(CSymbolList::MAX_NAME_LENGTH, 'm'));

    CSSFile many;
    // One more than MAX_IMPORTED_LISTS. The names differ, so none is left out as a duplicate.
    many.SetFileCount(1001);
    for (int index = 0; index < 1001; ++index)
        many.Write(CSSFile::ItemName("FileContent", "SymbolList", index),
                   fmt::format("1,N{}|{}|2330.TW", index, index));
    REQUIRE(many.Save(file));
    CHECK_FALSE(ImportSymbolLists(lists, file));
    CHECK(lists.GetLists().size() == before + 4);
}

TEST_CASE_FIXTURE(User, "a list with entries that can be no symbols is refused")
{
    const Path file = market.GetFolder() / "lists.velsl";
    const std::vector<CSymbolList> before = lists.GetLists();
    // The first text has an entry of 2000 bytes where 1000 are allowed, the second 20,000 entries
    // where 10,000 are.
    const CString cases[] = {"2330.TW," + CString(2000, '>'), Join(std::vector<CString>(20'000, "2330.TW"), ",")};
    for (cstr entries : cases) {
        CSSFile store;
        store.SetFileCount(1);
        store.Write(CSSFile::ItemName("FileContent", "SymbolList", 0), "1,B|乙|" + entries);
        REQUIRE(store.Save(file));
        CHECK_FALSE(ImportSymbolLists(lists, file));
        // Compares the contents, not just the number, to show that no existing list was changed.
        CHECK(lists.GetLists() == before);
    }
}

// Without the limit, each word of a wrong file would be tried on all default exchanges while the window waits.
TEST_CASE_FIXTURE(User, "a text of more words than there are symbols is refused")
{
    const Path file = market.GetFolder() / "ticks.csv";
    CString text = "2330\n";
    // About 60,000 different words exceed the limit of 50,000, while the file stays below 1 MB. So
    // it is the number of words that refuses it, not the size.
    for (int trade = 0; trade < 60'000; ++trade)
        text += fmt::format("931.00,{}\n", trade);
    REQUIRE(WriteFileAtomically(file, text));
    CHECK_FALSE(ReadSymbolText(table, file));
}

TEST_CASE("a column falls back on its lower levels")
{
    // The empty column and "x" are dropped. The second column has no third level and gives 79, its
    // last. The third has 0 in the middle, which falls back on 51. A column past the end gives 0.
    const CVELTitle title("A", "", 0, "12,78/79,51/0/52,,x");
    CHECK(title.GetFieldList() == "12,78/79,51/0/52");
    CHECK(title.GetLevelCount() == 3);
    CHECK(title.GetField(2, 1) == 79);
    CHECK(title.GetField(1, 2) == 51);
    CHECK(title.GetField(0, 3) == 0);
    CHECK(title.HasField(52));
    CHECK_FALSE(title.HasField(1));
}

TEST_CASE("no column has the text of a message or a label for its name")
{
    for (const int field : CVELTitleMgr::GetNamedFields()) {
        INFO(field);
        CHECK(CVELTitleMgr::GetFieldName(field).FindOneOf(":\n") < 0);
    }
}

TEST_CASE("system column sets can be changed, but not lost")
{
    const CFreshDataFolder folder;
    CVELTitleMgr titles;
    titles.Init(folder.GetPath());
    const std::vector<CVELTitle> builtIn = titles.GetTitleList();
    for (const CVELTitle& title : builtIn) {
        for (const VELTitleField& column : title.GetColumns())
            CHECK_FALSE(CVELTitleMgr::GetFieldName(column[0]).empty());
    }

    // Leaves out the other system sets and changes "_1". After Update they are back, the change is
    // kept, and "A" makes one more than before.
    titles.SetTitleList({CVELTitle("_1", "mine", 5, "1,48", true), CVELTitle("A", "own", 5, "2")});
    titles.Update();
    CHECK(titles.GetCount() == std::ssize(builtIn) + 1);
    CHECK(titles.GetDefault()->GetFieldList() == "1,48");
    CHECK(titles.GetTitle("A"));
}

TEST_CASE("the user's copy of a built-in file comes first, until it is reset")
{
    const CFreshDataFolder folder;
    velRCSetPath(folder.GetPath(), "TW");
    // Mid(6) takes off "pages/", as the functions expect the bare name.
    const CString name = ListRawResources("pages/").at(0).Mid(6);
    const CString builtIn = velRcLoadFile(name).value();

    REQUIRE(velRcSaveSysFile(name, "<Page/>"));
    // A name with "_800" leads to the same copy, for loading and for resetting.
    CHECK(velRcLoadFile(name + "_800") == "<Page/>");
    CHECK(velRcLoadSysFile(name) == builtIn);
    CHECK(velRcDoResetSysFileByName(name + "_800"));
    // The copy is gone by now, so there is nothing left to reset.
    CHECK_FALSE(velRcDoResetSysFileByName(name));
    CHECK(velRcLoadFile(name) == builtIn);

    REQUIRE(velRcSaveSysFile(name, "<Page/>"));
    // The copy was saved under "TW" but still comes first under "CN"; after the reset, the
    // built-in page returns there too.
    velRCSetPath(folder.GetPath(), "CN");
    CHECK(velRcLoadFile(name) == "<Page/>");
    CHECK(velRcDoResetSysFileByName(name));
    velRCSetPath(folder.GetPath(), "CN");
    CHECK(velRcLoadFile(name) == builtIn);

    // With this file in place, names that climb out with "../" must still be refused. Saving also
    // refuses a name that is no built-in page.
    REQUIRE(WriteFileAtomically(folder / "secret", "x"));
    CHECK_FALSE(velRcLoadFile("../secret"));
    CHECK_FALSE(velRcDoResetSysFileByName("../secret"));
    CHECK_FALSE(velRcSaveSysFile("no such page", "<Page/>"));
}
