/*
 * Checks the log from the outside. A table compares texts before and after masking. The other
 * tests write entries between VELLogInit and VELLogFini into a fresh folder, then read the file
 * back and look at its lines.
 */
#include "modules/log/Log.h"
#include "platform/core/Encoding.h"
#include "tests/support/Testing.h"

TEST_CASE("values of secrets are masked")
{
    // The values end in different ways: at "&", at the closing quote, so that a blank inside
    // belongs to the value, and at the end of the text. The last case has a name and "=" but no
    // value, and stays as it is.
    const std::pair<const char*, const char*> cases[] = {
        {"GET /a?User=demo&Pwd=x1&b=2", "GET /a?User=demo&Pwd=****&b=2"},
        {"<Login Password=\"a b\" ID='1'/>", "<Login Password=\"****\" ID='1'/>"},
        {"{\"token\": \"abc\"} NyDKEY: 77", "{\"token\": \"****\"} NyDKEY: ****"},
        {"CStockKey::Setup at 09:00:01 key=", "CStockKey::Setup at 09:00:01 key="},
    };
    for (const auto& [text, masked] : cases)
        CHECK(MaskSecrets(text) == masked);
}

TEST_CASE("each entry is one bounded line in a file that only the user can read")
{
    const CFreshDataFolder data;
    MainLog().Error("before the start");
    VELLogInit(data / "Log", 255);
    MainLog().Error("two\nlines {}", "{}");
    MainLog().Write(LogLevel::Timing, "switched off");
    MainLog().Info("{}", Join(std::vector<CString>(1000, "台"), ""));
    VELLogFini();

    const std::filesystem::directory_entry file = *std::filesystem::directory_iterator(data / "Log");
    // Compares the length only, because the digits in the name change with the day.
    CHECK(file.path().filename().string().size() == std::string_view("VEL20250314.log").size());
    CHECK((file.status().permissions() & std::filesystem::perms::others_all) == std::filesystem::perms::none);
    const auto lines = Split(*ReadFile(file), '\n', EmptyParts::Skip);
    // Four entries follow or precede the start, but two lines are expected: the entry before
    // VELLogInit and the one of level Timing leave none.
    REQUIRE(lines.size() == 2);
    CHECK(lines[0].starts_with("VEL "));
    CHECK(lines[0].ends_with(" error two lines {}"));
    CHECK(lines[1].size() < CVELLog::MAX_LINE_BYTES);
    // Each of the 1000 characters takes three bytes in UTF-8, so a cut at an arbitrary byte could
    // split one and make the line invalid.
    CHECK(IsValidUtf8(lines[1]));
}

TEST_CASE("a long content is written whole, and a secret at the end of a line does not reach the next")
{
    const CFreshDataFolder data;
    VELLogInit(data.GetPath() / "Log", 255);
    // The password begins at byte 2008 of the content, after 1998 signs and the 10 bytes of
    // "&Password=". The signs add up to 1998 + 3000 = 4998, so the count below shows that no piece
    // is lost or written twice.
    TradeLog().Content(LogLevel::Info, std::string(1998, '#') + "&Password=hunter2&" + std::string(3000, '#'),
                       "answer");
    VELLogFini();

    const CString log = *ReadFile(std::filesystem::directory_iterator(data.GetPath() / "Log")->path());
    CHECK(std::ranges::count(log, '#') == 4998);
    CHECK_FALSE(log.Contains("hunter2"));
}
