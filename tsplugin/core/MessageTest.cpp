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
    settings.timeOffsetSecs = static_cast<int>(CTime::GetCurrentTime() - CTime(20240305, 90700));
    ResultHolder holder;
    const CString form =
        CFormWriter({}, settings, 0, holder).BuildFormBody({{{"B1-1", "user", "KEY", "PASSWORD"}}, {}});

    const CString stamp = form.Mid(form.Find("&s2=") + 4);
    REQUIRE(stamp.starts_with("202403050907"));
    const CEncryptEngine& engine = CEncryptEngine::Get();
    CHECK(form
          == fmt::format("u0=user&u1=&u5=&u6=5&u7=0&u8=&u9=&u10=&s0={}&s1={}&s2={}",
                         UrlEncode(engine.EncipherWithSalt("KEY", stamp)),
                         UrlEncode(engine.Sha1Base64("PASSWORD" + stamp)), stamp));
    CHECK(FormForLog(form).Contains("&s0=****&s1=****&s2=2024"));
}

TEST_CASE("a row without a required attribute is dropped, and a summary without it is an error")
{
    CXMLParser message{.rows = {.columns = {{0, "A"}, {1, "B"}}, .required = {"B"}}};
    const auto read = [&](cstr rows) {
        CTrevaneFmt writer(nullptr);
        CParserEngine(message, writer, 0).HandleAnswer("<Result><Data>" + rows + "</Data></Result>");
        return writer.WriteXml();
    };
    CHECK(read("<Row A='x'/><Row A='y' B=''/>").Contains("<Records><Record F0='y' F1=''  /></Records>"));
    message.form = AnswerForm::Summary;
    CHECK(read("<Row A='x'/>").Contains("(E004)"));
}
