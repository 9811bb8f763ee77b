/*
 * Exports, opens and installs settings between two user folders, and compares folder contents as
 * maps from relative path to bytes. The fixture fills both folders anew for each run of a case;
 * the body then writes the archive file, by an export or by hand, and imports it into the second
 * folder. A worker deletes an import's passing folder later, so contents are read only once that
 * folder is gone. The crash case needs no archive: it lays out such a passing folder itself and
 * lets the start-up function undo it.
 */
#include "settings/transfer/SettingsArchive.h"

#include "modules/lists/SSFile.h"
#include "modules/utility/Cipher.h"
#include "modules/xml/XmlDoc.h"
#include "platform/settings/FileProblems.h"
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"

#include <csignal>
#include <fstream>
#include <sys/resource.h>

namespace fs = std::filesystem;

namespace {

using Files = std::map<std::string, std::string>;

void WriteFiles(const Path& folder, const Files& files)
{
    for (const auto& [name, bytes] : files)
        REQUIRE(WriteFileAtomically(folder / name, bytes));
}

// Returns true once a worker has removed what imports no longer need.
bool IsCleanedUp(const Path& folder)
{
    std::error_code failure;
    for (fs::recursive_directory_iterator entry(folder, failure), end; entry != end; entry.increment(failure)) {
        if (entry->path().filename().string().starts_with(".import-"))
            return false;
    }
    // The worker may delete a folder during this walk. Such an error ends the loop and counts as
    // not yet cleaned up, so the caller asks again.
    return !failure;
}

Files FilesIn(const Path& folder)
{
    // Without this wait, files of the passing folder could get into the map, or vanish between
    // being listed and being read.
    REQUIRE(PumpUntil([&] { return IsCleanedUp(folder); }));
    Files files;
    // Links to folders are not entered, so a link from `to` back to the data folder above it
    // causes no endless walk. Empty folders leave no trace in the map.
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        if (entry.is_regular_file())
            files[entry.path().lexically_relative(folder)] = *ReadFile(entry.path());
    }
    return files;
}

struct TwoUsers {
    TwoUsers()
    {
        // The attribute `new` tells the imported watch list from the one that `to` has already.
        WriteFiles(from, {{"Data/SymbolList.xml", "<SymbolLists new=''/>"}, {"Page/甲/乙.velp", "<Page/>"}});
        WriteFiles(to, old);
    }
    // With `from / "Data"` as the person's folder, Data/SymbolList.xml lies at the same place
    // whether it counts as personal or not.
    void Export() const { REQUIRE(CSettingsArchive::Collect(from, from / "Data")->Save(file)); }

    // Puts a file into the archive as an attacker would: with the right digest.
    void Forge(cstr name, cstr bytes) const
    {
        CSSFile store;
        store.SetFileCount(1);
        store.Write("FileHeadUserFolder", "/x");
        // Repeats GetDigest for a single file: folder, name and bytes are hashed one by one, then
        // their joined digests. If the two differ, Open refuses every forged file before it looks
        // at the name or content.
        store.Write("FileHeadDigest", EncryptMD5(EncryptMD5("/x") + EncryptMD5(name) + EncryptMD5(bytes)));
        store.Write("FileContentFileName_0", name);
        store.Write("FileContentFileText_0", bytes);
        REQUIRE(store.Save(file));
    }

    // Must stay the first member, since the paths below are built from it.
    const CFreshDataFolder data;
    const Path from = data.GetPath() / "from", to = data.GetPath() / "to", file = data.GetPath() / "a.velsf";
    const Files old{{"Data/SymbolList.xml", "<SymbolLists/>"},
                    {"Data/AlertList.xml", "<AlertList/>"},
                    {"Layout/mine.vels", "<Layout/>"}};
};

}  // namespace

TEST_CASE_FIXTURE(TwoUsers, "an import replaces what the file holds, leaves the rest, and nothing else travels")
{
    // The first two names match no kind of settings file, and his.velp lies in a Page folder that
    // is not at the top. PageNo.xml is a known kind but not valid XML, so it alone is reported as
    // left out.
    WriteFiles(from, {{"User.key", "secret"},
                      {"Data/TradeSetting.xml", "<secret/>"},
                      {"Data/PageNo.xml", "<cut"},
                      {"other/Page/his.velp", "<Page secret=''/>"}});
    WriteFiles(to, {{"Data/ChartStyle.xml", "<Mode mine=''/>"}});
    fs::create_symlink(from / "other/Page/his.velp", from / "Page/link.velp");
    CHECK(CSettingsArchive::Collect(from, from / "Data")->GetLeftOut() == std::vector<CString>{"Data/PageNo.xml"});
    Export();
    CHECK_FALSE(CString(*ReadFile(file)).Contains("secret"));
    REQUIRE(CSettingsArchive::Open(file)->Install(to, to / "Data"));
    CHECK(FilesIn(to)
          == Files{{"Data/SymbolList.xml", "<SymbolLists new=''/>"},
                   {"Data/AlertList.xml", "<AlertList/>"},
                   {"Data/ChartStyle.xml", "<Mode mine=''/>"},
                   {"Page/甲/乙.velp", "<Page/>"},
                   {"Layout/mine.vels", "<Layout/>"}});
}

TEST_CASE_FIXTURE(TwoUsers, "watch lists and alerts go to the person's folder, wherever his settings lie")
{
    Export();
    const Path person = to / "Data/Person/anna";
    // The person's folder is inside the first settings folder but not inside the second. Install
    // then takes the parent as its root, which is `to` both times, so one exchange covers both
    // folders.
    for (const Path& settings : {to, to / "anna"}) {
        WriteFiles(person, {{"SymbolList.xml", "<SymbolLists old=''/>"}, {"AlertList.xml", "<AlertList/>"}});
        REQUIRE(CSettingsArchive::Open(file)->Install(settings, person));
        CHECK(FilesIn(person) == Files{{"SymbolList.xml", "<SymbolLists new=''/>"}, {"AlertList.xml", "<AlertList/>"}});
        CHECK(FileExists(settings / "Page/甲/乙.velp"));
        // The second round installs this archive, which now holds the alerts as well.
        CHECK(CSettingsArchive::Collect(settings, person)->Save(file));
    }
}

TEST_CASE_FIXTURE(TwoUsers, "a file with a foreign name or content is refused")
{
    // Shows that a forged file can be opened at all; otherwise the refusals below would prove
    // nothing.
    Forge("Page/a.velp", "<Page/>");
    REQUIRE(CSettingsArchive::Open(file));
    for (const char* name : {"Page/../../a.velp", "/Page/a.velp", "Page//a.velp", "Page/..\\a.velp", "Page/a.sh",
                             "Data/SysFileTW/..", "Data/TradeSetting.xml", "Data/SymbolList.xml", "",
                             "Page/a\nLayout\n.velp", "Data/SysFileTW/.import-a/list"}) {
        Forge(name, "<Page/>");
        CHECK_MESSAGE(!CSettingsArchive::Open(file), CString(name));
    }
    // Name, XML and root element are right here, so only the import limits can refuse it.
    Forge("Data/SymbolList.xml", "<SymbolLists><List ID='A'>" + CString(2000, '>') + "</List></SymbolLists>");
    CHECK_FALSE(CSettingsArchive::Open(file));
    Forge("Data/StockData/FITXN*1.TF.xml", "<StockData/>");
    CHECK(CSettingsArchive::Open(file));
}

TEST_CASE_FIXTURE(TwoUsers, "a file with more pages than anybody has is refused")
{
    constexpr UINT IDS_FILE_TOO_LARGE = 46724;
    CSSFile store;
    store.SetFileCount(100'000);
    for (int page = 0; page < 100'000; ++page)
        store.Write(CSSFile::ItemName("FileContent", "FileName", page), "");
    REQUIRE(store.Save(file));
    // The store has no digest, which would give a different error. This one shows that the count
    // is checked first.
    CHECK(CSettingsArchive::Open(file).error().textId == IDS_FILE_TOO_LARGE);
}

TEST_CASE_FIXTURE(TwoUsers, "a changed copy of a built-in page comes in, unless it shows a foreign site")
{
    const auto page = [](cstr site) { return "<Page><Mode Index='13' LinkAddr='" + site + "'/></Page>"; };
    // The third address contains the same bracketed text as the first, but only after the question
    // mark, so finding that text somewhere must not be enough.
    WriteFiles(from, {{"Data/SysFileTW/a", page("[PELM.HTMLSERVER]/a")},
                      {"Data/SysFileTW/b", page("http://b.test/")},
                      {"Data/SysFileTW/c", page("http:[VEL.KEY]//c.test/?://[PELM.HTMLSERVER]/")}});
    Export();
    REQUIRE(CSettingsArchive::Open(file)->Install(to, to / "Data"));
    CHECK(FileExists(to / "Data/SysFileTW/a"));
    CHECK_FALSE(FileExists(to / "Data/SysFileTW/b"));
    CHECK_FALSE(FileExists(to / "Data/SysFileTW/c"));
}

TEST_CASE_FIXTURE(TwoUsers, "a file with any byte changed is refused")
{
    Export();
    const std::string sound = *ReadFile(file);
    for (std::size_t at = 0; at < sound.size(); ++at) {
        std::string damaged = sound;
        // Flips the lowest bit, so that 'a' (0x61) becomes 0x60 and the length stays the same.
        damaged[at] ^= 1;
        std::ofstream(file) << damaged;
        CHECK_MESSAGE(!CSettingsArchive::Open(file), at);
    }
}

TEST_CASE_FIXTURE(TwoUsers, "an import that cannot be finished changes nothing")
{
    Export();
    SUBCASE("a file stands where a folder is needed")
    {
        // Files are exchanged in the order of their names, so the watch list in Data has already
        // been replaced when the page fails, and must be moved back.
        WriteFiles(to, {{"Page/甲", ""}});
    }
    SUBCASE("a link leads out of the folder")
    {
        fs::create_directory_symlink(data.GetPath(), to / "Page");
    }
    // Covers the whole data folder, since writing through the link would change files outside
    // `to`.
    const Files before = FilesIn(data.GetPath());
    CHECK_FALSE(CSettingsArchive::Open(file)->Install(to, to / "Data"));
    CHECK(FilesIn(data.GetPath()) == before);
}

// A limit on the size of files has the effect of a full disk. No file larger than the limit can be written.
TEST_CASE_FIXTURE(TwoUsers, "a disk that gets full during an import costs the user none of his files")
{
    // At over 3000 bytes the old list could not be written again under the limit below, so it
    // survives only if it is never copied back.
    const std::string large = "<SymbolLists>" + std::string(3000, ' ') + "</SymbolLists>";
    WriteFiles(to, {{"Data/SymbolList.xml", large}});
    WriteFiles(from, {{"Page/z.velp", "<Page>" + std::string(2000, ' ') + "</Page>"}});
    Export();
    const Files before = FilesIn(to);

    rlimit limit{};
    REQUIRE(getrlimit(RLIMIT_FSIZE, &limit) == 0);
    // Only the soft limit is lowered; a process may raise it again up to the hard limit.
    const rlimit full{1000, limit.rlim_max};
    // By default this signal ends the process. When it is ignored, the write fails with an error
    // instead.
    const auto handler = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    const Result<> installed = CSettingsArchive::Open(file)->Install(to, to / "Data");
    // Restored before any check, because the limit holds for the whole process, including later
    // cases.
    setrlimit(RLIMIT_FSIZE, &limit);
    std::signal(SIGXFSZ, handler);
    CHECK_FALSE(installed);
    CHECK(FilesIn(to) == before);
}

TEST_CASE_FIXTURE(TwoUsers, "what could not be saved before an import does not come back over it")
{
    const Path lists = to / "Data/SymbolList.xml";
    // A file in place of the Data folder makes the next write fail, so the old list is kept for a
    // later retry. Install must make the program forget it.
    fs::rename(to / "Data", to / "away");
    WriteFiles(to, {{"Data", "in the way"}});
    CHECK_FALSE(WriteFileOrReport(lists, "<SymbolLists old=''/>"));
    fs::remove(to / "Data");
    fs::rename(to / "away", to / "Data");

    Export();
    REQUIRE(CSettingsArchive::Open(file)->Install(to, to / "Data"));
    RetryUnwrittenFiles();
    CHECK(*ReadFile(lists) == "<SymbolLists new=''/>");
    TakeFileProblems();
}

TEST_CASE_FIXTURE(TwoUsers, "the start takes back an import that a crash cut short")
{
    const Path aside = to / ".import-abcdef";
    // Taken before the passing folder exists, since FilesIn waits until there is none.
    const Files before = FilesIn(to);
    SUBCASE("between its files")
    {
        // BookMark.xml is neither in new nor in old, so it was added and gets deleted.
        // SymbolList.xml is in old and is moved back. The page is still in new, so it never
        // arrived.
        WriteFiles(aside,
                   {{"list", "Data/BookMark.xml\nData/SymbolList.xml\nPage/z.velp\n"}, {"new/Page/z.velp", "<Page/>"}});
        fs::create_directories(aside / "old/Data");
        fs::rename(to / "Data/SymbolList.xml", aside / "old/Data/SymbolList.xml");
        fs::rename(to / "Data/AlertList.xml", aside / "old/Data/AlertList.xml");
        WriteFiles(to, {{"Data/SymbolList.xml", "<SymbolLists new=''/>"}, {"Data/BookMark.xml", "<BOOKMARK/>"}});
    }
    SUBCASE("into a folder beside the person's")
    {
        // These names are relative to the parent of the settings folder, so they fit no pattern;
        // undoing checks only that they stay inside.
        WriteFiles(aside, {{"list", "anna/Data/BookMark.xml\nData/Person/anna/AlertList.xml\n"}});
        WriteFiles(to, {{"anna/Data/BookMark.xml", "<BOOKMARK/>"}, {"Data/Person/anna/AlertList.xml", "<AlertList/>"}});
    }
    SUBCASE("while it was being taken back")
    {
        // The list is emptied before old files are moved back, so nothing may be deleted now.
        WriteFiles(aside, {{"list", ""}});
        fs::create_directories(aside / "old/Data");
        fs::rename(to / "Data/AlertList.xml", aside / "old/Data/AlertList.xml");
    }
    SUBCASE("before it replaced any file")
    {
        // Without a list no file has been moved yet, and the passing folder is simply removed.
        WriteFiles(aside, {{"new/Data/SymbolList.xml", "<SymbolLists new=''/>"}});
    }
    TakeBackBrokenImports(data.GetPath());
    CHECK(FilesIn(to) == before);
}
