/*
 * Tests the settings store, the ini parser, the file problems and the folder watch on real files,
 * each disk test in a data folder of its own. Writes are made to fail by a folder that stands in
 * the file's place. The list of problems is shared by the whole program, so tests that cause some
 * also take them, or a later test would count them.
 */
#include "platform/settings/FileProblems.h"
#include "platform/settings/FolderWatch.h"
#include "platform/settings/IniFile.h"
#include "platform/settings/RegConfig.h"
#include "tests/support/Testing.h"

#include <semaphore>

namespace {

// Makes the store read its file again, by a short visit to another data folder.
void ForgetStore()
{
    // The store follows the data folder, so one read here replaces what it held. Flush first, or
    // unsaved changes are lost.
    const CFreshDataFolder elsewhere;
    CRegConfig().Has("", "");
}

}  // namespace

TEST_CASE("an ini file in Big5 is converted before it is cut")
{
    // The second byte of this Big5 character is a backslash. "Level=x" is no number, so the
    // fallback comes back.
    const CIniFile ini("; note\r\n[App]\r\nName = \xB3\x5C\r\nLevel=x\r\n");
    CHECK(ini.GetString("APP", "name") == "許");
    CHECK(ini.GetInt("App", "Level", 255) == 255);
    CHECK(!ini.HadStrayLines());
}

TEST_CASE("any bytes come back from the settings store")
{
    const CFreshDataFolder data;
    // The length is given because the text contains a zero byte. \xFF makes it invalid as UTF-8.
    const CString awkward(" a=b\n[c]%41\0\xFF ", 14);
    const CRegConfig frame("App\\1");
    frame.Save("Bars", "#state", awkward);
    frame.Save("Bars\\Tool", "Row", -2);
    frame.CopyTo(CRegConfig("App\\2"));
    // Also deletes "Bars\Tool", which leaves `frame` empty; the copy must not suffer.
    frame.DeleteSection("Bars");
    REQUIRE(CRegConfig::Flush());
    ForgetStore();

    // Key and section are divided elsewhere than when saving, and the case differs, yet the path
    // is the same.
    CHECK(CRegConfig("app").Load("2\\BARS", "#State", "") == awkward);
    CHECK(CRegConfig("App\\2").Load("Bars\\Tool", "Row", 0) == -2);
    CHECK(!frame.Has("Bars\\Tool", "Row"));
    CHECK(frame.IsEmpty());
    CHECK_FALSE(CRegConfig("App\\2").IsEmpty());
}

TEST_CASE("a damaged store is kept aside and one that cannot be written is reported once")
{
    const CFreshDataFolder data;
    // "garbage" has no '=' and is a stray line, but the value before it is still read. The store
    // then counts as changed, so the Flush below has something to write.
    REQUIRE(WriteFileAtomically(data / "Settings.ini", "[A]\nsound=1\ngarbage"));
    CHECK(CRegConfig().Load("A", "sound", 0) == 1);
    const auto damaged = TakeFileProblems();
    REQUIRE(damaged.size() == 1);
    CHECK(ReadFile(damaged[0].file)->ends_with("garbage"));

    std::filesystem::create_directory(data / "Settings.ini");
    CHECK(!CRegConfig::Flush());
    CHECK(!CRegConfig::Flush());
    CHECK(TakeFileProblems().size() == 1);
}

TEST_CASE("an emptied store is reported, and what a killed program left half written is removed")
{
    const CFreshDataFolder data;
    REQUIRE(WriteFileAtomically(data / "Settings.ini", ""));
    CHECK(CRegConfig().Load("A", "lost", 0) == 0);
    CHECK(TakeFileProblems().size() == 1);

    REQUIRE(WriteFileAtomically(data / "User/Data/.saving-a1B2c3", "half"));
    REQUIRE(WriteFileAtomically(data / "User/.saving-d4E5f6/download", "half"));
    REQUIRE(WriteFileAtomically(data / "User/Data/kept.xml", "whole"));
    // Moving the limit an hour back or ahead makes the same files too new or old enough, without
    // setting their times.
    const auto now = std::filesystem::file_time_type::clock::now();
    RemoveUnfinishedFiles(data / "User", now - std::chrono::hours(1));
    CHECK(FileExists(data / "User/Data/.saving-a1B2c3"));  // too new: this program may be writing it
    RemoveUnfinishedFiles(data / "User", now + std::chrono::hours(1));
    CHECK_FALSE(FileExists(data / "User/Data/.saving-a1B2c3"));
    CHECK_FALSE(FileExists(data / "User/.saving-d4E5f6/download"));
    CHECK(FileExists(data / "User/Data/kept.xml"));
}

TEST_CASE("what could not be written is written once that is possible, in its newest form")
{
    const CFreshDataFolder data;
    const Path file = data / "Lists.xml";
    std::filesystem::create_directory(file);
    CHECK(!WriteFileOrReport(file, "older"));
    CHECK(!WriteFileOrReport(file, "newer"));
    // Files of other tests may still be waiting in the shared list, so only this one is counted.
    CHECK(std::ranges::count(RetryUnwrittenFiles(), file) == 1);
    std::filesystem::remove(file);
    CHECK(std::ranges::count(RetryUnwrittenFiles(), file) == 0);
    CHECK(ReadFile(file).value_or("") == "newer");
    TakeFileProblems();
}

TEST_CASE("a folder watch sees into folders made after it")
{
    const CFreshDataFolder data;
    std::counting_semaphore<> changes(0);
    // Declared after the semaphore, so the watch's thread has ended before the semaphore goes.
    const CFolderWatch watch(data.GetPath(), [&] { changes.release(); });
    REQUIRE(MakeFolders(data / "new"));
    // `onChange` runs after the tree was watched again, so from here on the new folder is watched
    // too.
    REQUIRE(changes.try_acquire_for(std::chrono::seconds(20)));
    REQUIRE(WriteFileAtomically(data / "new/page", ""));
    CHECK(changes.try_acquire_for(std::chrono::seconds(20)));
}
