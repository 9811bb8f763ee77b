// Cases that no shipped setting or page reaches through the library's interface.
#include "protocol/envelope/EncryptEngine.h"
#include "protocol/envelope/Texts.h"
#include "tests/support/Testing.h"
#include "tsplugin/core/FormWriter.h"
#include "tsplugin/core/Log.h"
#include "tsplugin/core/ParserEngine.h"

using namespace Ts;

TEST_CASE("login scheme 101 sends digests in place of the trade key and the token")
{
    Settings settings;
    settings.loginScheme = "101";
    settings.serverClock.Set(CTime(20240305, 90700));
    ResultHolder holder;
    const CString form =
        CFormWriter({}, settings, 0, holder).BuildFormBody({{{"B1-1", "user", "KEY", "PASSWORD"}}, {}});

    // s2 is the last field, so the time runs to the end of the form. 4 is the length of "&s2=".
    const CString stamp = form.Mid(form.Find("&s2=") + 4);
    // The seconds are left out of the comparison, because the clock runs on after Set.
    REQUIRE(stamp.starts_with("202403050907"));
    const CEncryptEngine& engine = CEncryptEngine::Get();
    // The empty source and session text become 5 and 0. There is no u4, as a message without
    // settings asks for no password at level 0.
    CHECK(form
          == fmt::format("u0=user&u1=&u5=&u6=5&u7=0&u8=&u9=&u10=&s0={}&s1={}&s2={}",
                         UrlEncode(engine.EncipherWithSalt("KEY", stamp)),
                         UrlEncode(engine.Sha1Base64("PASSWORD" + stamp)), stamp));
    // s2 holds just the time, which is no secret and stays readable.
    CHECK(FormForLog(form).Contains("&s0=****&s1=****&s2=2024"));
}

TEST_CASE("an answer corrects the broker's clock, but a slow one leaves a right clock alone")
{
    using namespace std::chrono_literals;
    constexpr CTime start(1'000'000'000);
    // In an exchange of 20 seconds the broker may have stamped the answer anywhere from start - 20
    // to start. Both ends agree with a right clock, which must not move then. An hour's difference
    // can't be explained that way and must be taken over.
    const struct {
        const char* when;
        int madeAfter;  // seconds after the start by the broker's clock
        std::chrono::seconds duration;
        int now;  // what the clock says then, in seconds after the start
    } cases[] = {
        {"made when it was asked for", -20, 20s, 0},
        {"made at the end", 0, 20s, 0},
        {"the broker is ahead", 3600, 0s, 3600},
        {"the broker is behind", -3600, 0s, -3600},
    };
    for (const auto& c : cases) {
        INFO(c.when);
        CServerClock clock;
        clock.Set(start);
        // The moment of asking is moved into the past, so that the test needn't wait.
        clock.Learn((start + c.madeAfter).Format("%Y%m%d %H%M%S"), CServerClock::Uptime() - c.duration);
        // Leaves room for stamps in whole seconds and for the time that the test takes.
        CHECK(std::abs(clock.Now() - (start + c.now)) <= 2);
        // A text that is no time must leave the clock as it is.
        clock.Learn("T", CServerClock::Uptime());
        CHECK(std::abs(clock.Now() - (start + c.now)) <= 2);
    }
}

TEST_CASE("a row without a required attribute is dropped, and a summary without it is an error")
{
    CXMLParser message{.rows = {.columns = {{0, "A"}, {1, "B"}}, .required = {"B"}}};
    const auto read = [&](cstr rows) {
        CTrevaneFmt writer(nullptr);
        CParserEngine(message, writer, 0).HandleAnswer("<Result><Data>" + rows + "</Data></Result>");
        return writer.WriteXml();
    };
    // The second row is kept, since an empty attribute counts as present. One of the two blanks
    // before "/>" ends the last column, the other belongs to the end of the element.
    CHECK(read("<Row A='x'/><Row A='y' B=''/>").Contains("<Records><Record F0='y' F1=''  /></Records>"));
    message.form = AnswerForm::Summary;
    CHECK(read("<Row A='x'/>").Contains("(E004)"));
}
