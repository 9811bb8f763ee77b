/*
 * Tests the utilities for numbers, texts, files, secrets, packed data and network checks, mostly
 * at the edges where a wrong result is likely. Tests that touch files or keys first create a
 * CFreshDataFolder, and pass paths below it or rely on it being in place. The network test
 * replaces the system's ping by a script, so it needs no network.
 */
#include "modules/utility/Cipher.h"
#include "modules/utility/FileUtil.h"
#include "modules/utility/Frequency.h"
#include "modules/utility/NetCheck.h"
#include "modules/utility/NetUtil.h"
#include "modules/utility/TextUtil.h"
#include "platform/core/Gzip.h"
#include "platform/core/ScopeExit.h"
#include "tests/support/Testing.h"

namespace fs = std::filesystem;

TEST_CASE("numbers get their separators")
{
    // The rows cover a sign before a full group of three, a number too short for a separator,
    // rounding that adds a digit, and text that is no number.
    const struct {
        const char* number;
        int decimals;
        const char* shown;
    } cases[] = {
        {"-123456.7891", -1, "-123,456.7891"},
        {"999", -1, "999"},
        {"999.996", 2, "1,000.00"},
        {"--", 2, "--"},
    };
    for (const auto& c : cases)
        CHECK(ConvertNumber(c.number, c.decimals) == c.shown);
    CHECK(TrimNumberString("100.00") == "100");
    CHECK(TrimNumberString("100") == "100");
}

TEST_CASE("texts are cut between characters")
{
    CHECK(GetShortText("大盤綜合看盤", 12) == "大盤綜合看盤");
    CHECK(GetShortText("大盤綜合看盤", 8) == "大盤...");
    // The name "b" must not match inside "ab", and the value needs both steps of decoding: the
    // percent codes form one UTF-8 character, and "+" becomes a blank.
    CHECK(GetQueryValue("ab=1&b=%E5%8F%B0+2", "b") == "台 2");
    CHECK(VerStrLarger("1.10", "1.9.5"));
    CHECK(!VerStrLarger("1.2.0", "1.2"));
}

TEST_CASE("frequencies follow the order of the menu")
{
    CHECK(CFrequencyUtility::SwitchFrequencyType(8599) == FREQ_ADJUSTED_DAY);
    // Compares two sources for each row of the table: IsMin must agree with the row's own minutes.
    for (const auto& row : CFrequencyUtility::ALL)
        CHECK(CFrequencyUtility::IsMin(row.code) == (row.minutes > 0));
}

TEST_CASE("names and paths cannot leave their folder")
{
    for (const char* name : {"", "..", "a/b", "a\\b", "a:b", " a", "a\n", ".saving-a", ".import-a"})
        CHECK(!IsValidFileName(name));
    CHECK(IsValidFileName("許功蓋 1.0"));
    CHECK(MakeFileName("台積電 1.0?") == "台積電 1.0");
    // Slash, colon and 500 further letters in a title must still give a name that passes the
    // check.
    CHECK(IsValidFileName(MakeFileName("營收 2026/12: " + CString(500, 'x'))));
    CHECK(IsInsideFolder("/tmp/a/new/b", "/tmp/a"));
    // The path resolves to "/tmp/ab", which begins with the text "/tmp/a" but lies beside that
    // folder.
    CHECK(!IsInsideFolder("/tmp/a/../ab", "/tmp/a"));
}

TEST_CASE("pruning spares the newest files, however old they are, and follows no link")
{
    const CFreshDataFolder data;
    for (const char* name : {"Log/deep/old.LOG", "Log/new.log", "Log/old.txt", "Outside/old.log"}) {
        REQUIRE(WriteFileAtomically(data / name, ""));
        if (CString(name).Contains("old"))
            fs::last_write_time(data / name, fs::file_time_type::clock::now() - std::chrono::days(8));
    }
    // Both links lead to an old file outside Log, which would be counted or deleted if links were
    // followed.
    fs::create_symlink(data / "Outside", data / "Log/folder");
    fs::create_symlink(data / "Outside/old.log", data / "Log/file.log");

    CHECK(PruneOldFiles(data / "Log/folder", "*.log", 7) == 0);
    // Two real files match, old.LOG and new.log, so keeping two deletes nothing. Keeping one then
    // removes the older, which also shows that the pattern ignores case.
    CHECK(PruneOldFiles(data / "Log", "*.log", 2) == 0);
    CHECK(PruneOldFiles(data / "Log", "*.log", 1) == 1);
    CHECK(!FileExists(data / "Log/deep/old.LOG"));
}

TEST_CASE("a secret is read back only unchanged, by its user, for its purpose")
{
    const CFreshDataFolder data;
    const CString encrypted = *CEncryptEngine::Open("profile")->EncryptMessage("密碼1234");
    // A second engine opened for the same purpose must read what the first has written.
    CHECK(CEncryptEngine::Open("profile")->DecryptMessage(encrypted) == "密碼1234");
    CHECK(!CEncryptEngine::Open("accounts")->DecryptMessage(encrypted));

    std::string changed = *Base64Dec(encrypted);
    // Flips a single bit of the decoded bytes, so the text stays valid Base64 and the refusal must
    // come from the decryption.
    changed.back() ^= 1;
    CHECK(!CEncryptEngine::Open("profile")->DecryptMessage(Base64Enc(changed)));

    // A second fresh folder plays the other user. It comes last, because the checks above need the
    // first one.
    const CFreshDataFolder otherUser;
    CHECK(!CEncryptEngine::Open("profile")->DecryptMessage(encrypted));
}

TEST_CASE("gzip that is cut off or too large is refused")
{
    const std::string packed = *Base64Dec("H4sIAAAAAAAAA0tMHAWjYBQMdwAAA9o4mugDAAA=");
    CHECK(Gzip2A(packed) == std::string(1000, 'a'));
    // The unpacked text has 1000 bytes, one more than this limit.
    CHECK(!Gzip2A(packed, 999));
    // The missing byte belongs to the gzip trailer, so the stream never reaches its end.
    CHECK(!Gzip2A(packed.substr(0, packed.size() - 1)));
    CHECK(!Gzip2A(""));
}

TEST_CASE("only a host name or an address reaches the system's ping")
{
    const CFreshDataFolder data;
    const Path tool = data.GetPath() / "ping";
    // The script prints its arguments, or sleeps for 200 seconds when one contains "slow". exec
    // lets the sleep take over the script's process, so that killing the tool ends it, too.
    REQUIRE(WriteFileAtomically(tool, "#!/bin/sh\ncase $* in *slow*) exec /bin/sleep 200;; esac\necho \"$@\"\n"));
    std::filesystem::permissions(tool, std::filesystem::perms::owner_all);
    // Keeps a copy of PATH, since setenv may invalidate the pointer from getenv.
    const ScopeExit restore([path = CString(std::getenv("PATH"))] { setenv("PATH", path.c_str(), true); });
    setenv("PATH", data.GetPath().c_str(), true);

    // The target must arrive unchanged as the last argument.
    for (const CString target : {"quote-1.korvan.example", "10.0.0.1", "::1"})
        CHECK(GetSysPingResult(target).value_or("").ends_with(" " + target + "\n"));
    for (const char* target : {"", "-f", "a b", "a;id", "$(id)", "a\n", "a/b"})
        CHECK_FALSE(GetSysPingResult(target));
    CHECK_FALSE(GetSysTracertResult("localhost"));  // fails, because PATH leads to a folder without traceroute

    std::stop_source abandon;
    // The stop is requested before the call, so the tool is killed at the first poll, long before
    // its sleep ends.
    abandon.request_stop();
    CHECK_FALSE(GetSysPingResult("slow", abandon.get_token()));
}
