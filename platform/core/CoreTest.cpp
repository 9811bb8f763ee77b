/*
 * Checks the core helpers for text, encodings, dates, objects by name and files, mostly at their
 * edges: positions outside a text, broken bytes, leap days and names that are taken. The file
 * tests work in a CFreshDataFolder and build on the files that their earlier lines wrote.
 */
#include "platform/core/Calendar.h"
#include "platform/core/Encoding.h"
#include "platform/core/Files.h"
#include "platform/core/Object.h"
#include "tests/support/Testing.h"

TEST_CASE("parts of a text are cut to the text")
{
    const CString text = "2330.TW";
    CHECK(text.Left(99) == text);
    CHECK(text.Left(-1) == "");
    CHECK(text.Right(2) == "TW");
    CHECK(text.Mid(99, 1) == "");
    CHECK(text.Find(".TF") == -1);
    // Empty parts are kept by default, including the one after the last comma, so Join gives the
    // same number of parts back.
    CHECK(Join(Split("a,,b,", ','), "|") == "a||b|");
    CHECK(Split(",a,,", ',', EmptyParts::Skip).size() == 1);
}

TEST_CASE("a replacement is not searched again")
{
    CString text = "a&b&";
    // Searching the inserted "&&" again would not come to an end.
    CHECK(text.Replace("&", "&&") == 2);
    CHECK(text == "a&&b&&");
}

TEST_CASE("patterns from resources are formatted safely")
{
    CHECK(Format("%s: %05.1f%% %I64d", CString("漲"), 2.25001, 1LL << 40) == "漲: 002.3% 1099511627776");
    // With too few arguments the pattern comes back unchanged instead of reading a missing one.
    CHECK(Format("%d and %s", 1) == "%d and %s");
    CHECK(fmt::format("{:>3}", CString("a")) == "  a");
}

TEST_CASE("numbers are read strictly or from the start of a text")
{
    CHECK(ParseNumber<int>("-12") == -12);
    CHECK(!ParseNumber<int>("12x"));
    CHECK(!ParseNumber<int>("99999999999"));
    // ToInt skips the blank and the plus and stops at "x", where ParseNumber refuses the whole
    // text.
    CHECK(ToInt(" +12x") == 12);
    CHECK(ToDouble("nan") == 0);
}

TEST_CASE("a long text of characters that Big5 lacks does not block the window that saves it")
{
    CString text;
    for (int letter = 0; letter < 300'000; ++letter)
        text += "😀";
    const auto start = std::chrono::steady_clock::now();
    // Each character takes four bytes in UTF-8 and becomes a reference of nine, so 300,000 of them
    // give 2,700,000 bytes.
    CHECK(ToBig5Xml(text).size() == text.size() / 4 * std::string_view("&#128512;").size());
    CHECK(std::chrono::steady_clock::now() - start < std::chrono::seconds(5));
}

TEST_CASE("Big5 is converted without losing characters unnoticed")
{
    // The second Big5 byte, 5C, is also the ASCII backslash. The literal is split because "a"
    // would otherwise continue the hex escape.
    CHECK(ToBig5("許a")
          == "\xB3\x5C"
             "a");
    // The B3 at the end lacks its second byte and becomes U+FFFD.
    CHECK(FromBig5("\xB3\x5C"
                   "a\xB3")
          == "許a\uFFFD");
    CHECK(!ToBig5("简"));
    CHECK(ToBig5Xml("a简b") == "a&#31616;b");
    CHECK(FromUtf8OrBig5("\xB3\x5C") == FromUtf8OrBig5("\xEF\xBB\xBF許"));
    // The length is given because the bytes contain a zero, at which a C string would end.
    CHECK(FromUtf8OrBig5(std::string_view("\xFF\xFE\x31\x8A"
                                          "2\0",
                                          6))
          == "許2");
    CHECK(FromUtf8OrBig5(std::string_view("\xFE\xFF\x8A\x31\0"
                                          "2",
                                          6))
          == "許2");
    CHECK(Big5Length("台積電2330") == 10);
    // "a" and one Chinese character take three bytes; another would make five, so the fourth stays
    // unused.
    CHECK(CutToBig5Length("a台積電", 4) == "a台");
    CHECK(ToUtf8(ToUtf32("aé台😀")) == "aé台😀");
    // C0 AF is an overlong form of "/", which UTF-8 forbids.
    CHECK(!IsValidUtf8("\xC0\xAF"));
}

TEST_CASE("dates step over ends of months and moments are Taiwan's")
{
    CHECK(AddDays(20240228, 2) == 20240301);
    CHECK(AddMonths(20240331, -13) == 20230228);
    CHECK(WeekdayOf(20250314) == 5);
    CHECK(!IsValidDate(20230229));
    CHECK(CTime(19700101, 80000).GetTime() == 0);
    CHECK((CTime(20241231, 235959) + 2).Format("%Y/%m/%d %H:%M:%S") == "2025/01/01 00:00:01");
    // One second after midnight in Taiwan is still the previous day in UTC.
    CHECK(CTime(20250101, 1).GetDate() == 20250101);
}

namespace {
struct CKnown : CObject {};
struct COther : CObject {};
const MadeByName<CKnown> byName{"CKnown"};
}  // namespace

TEST_CASE("only a known name of the wanted kind makes an object")
{
    CHECK(CreateObject<CKnown>("CKnown"));
    CHECK(!CreateObject<CKnown>("CUnknown"));
    CHECK(!CreateObject<COther>("CKnown"));
}

TEST_CASE("files are replaced whole and found in any spelling")
{
    const CFreshDataFolder data;
    const Path file = data / "Pages/Mine.velp";
    REQUIRE(WriteFileAtomically(file, "old"));
    REQUIRE(WriteFileAtomically(file, "new"));
    CHECK(*ReadFile(ResolvePath(DataFolder().string() + "\\pages\\MINE.velp")) == "new");
    // The file has three bytes, one more than the limit.
    CHECK(!ReadFile(file, 2));

    CHECK(!WriteFileAtomically(data / "Pages", "a folder is in the way"));
    // The failed write left no temporary file beside the folder.
    CHECK(std::distance(std::filesystem::directory_iterator(DataFolder()), {}) == 1);

    const Path first = *KeepDamagedFileAside(file);
    REQUIRE(WriteFileAtomically(file, "again"));
    // The first damaged copy still holds its name, so the second must get another.
    CHECK(*KeepDamagedFileAside(file) != first);
}

TEST_CASE("each folder that is made is closed to other users of the machine")
{
    const CFreshDataFolder data;
    REQUIRE(MakeFolders(data / "User/Data/Person/"));
    for (const char* made : {"User", "User/Data", "User/Data/Person"})
        CHECK(std::filesystem::status(data / made).permissions() == std::filesystem::perms::owner_all);
    REQUIRE(WriteFileAtomically(data / "file", ""));
    // A file stands where the parent folder would have to be.
    CHECK(!MakeFolders(data / "file/folder"));
}
