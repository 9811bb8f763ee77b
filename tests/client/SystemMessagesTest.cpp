/*
 * Runs a test client against the embedded services and checks what a user would meet: texts
 * painted on the message board, and whether strategy store pages can be fetched. The board is
 * found by its window title, so it must be open before its texts are counted. Both cases start
 * from a fresh data folder.
 */
#include "app/commands/FrameCommands.h"
#include "platform/web/WebFetch.h"
#include "services/Session.h"
#include "simulator/host/EmbeddedServices.h"
#include "tests/client/TestClient.h"
#include "tests/support/Testing.h"
#include "web/StrategyStore.h"

namespace {

// Just the SeqNo varies, so sending a number again repeats the same message exactly.
void SendAnnouncement(int number)
{
    CEmbeddedServices::Shared()->Do(fmt::format(
        "message <RTMsg2 Type='3'><AppID>PELMKORVAN</AppID><ID Type='1'>pelmkorvan</ID><Date>20250303-090000</Date>"
        "<SeqNo>{}</SeqNo><Title>交易時間調整</Title><Text>自下週起</Text><Url>file:///etc/passwd</Url></RTMsg2>",
        number));
}

CWnd* FindBoard()
{
    for (const HWND handle : CWnd::GetTopLevelWindows()) {
        if (CWnd* window = CWnd::FromHandle(handle); window->IsWindowVisible() && window->GetWindowText() == "系統訊息")
            return window;
    }
    return nullptr;
}

int CountOnBoard(cstr title)
{
    return static_cast<int>(std::ranges::count(GetPaintedTexts(*FindBoard()), title, &PaintedText::text));
}

bool Opens(cstr url)
{
    return FetchFromWeb({.url = url}, 1 << 20, {}).has_value();
}

}  // namespace

TEST_CASE("the message board keeps each announcement once, also over a restart")
{
    const CFreshDataFolder data;
    for (int start = 0; start < 2; ++start) {
        // Rebuilt on each pass while the data folder outlives both, which makes the second pass a
        // restart.
        const CTestClient client;
        client.Command(FrameCommand::SystemMessages);
        REQUIRE(FindBoard());
        CHECK(CountOnBoard("交易時間調整") == 3 * start);
        // The repeated 1 must count once: the first pass ends with 1, 2 and 3. The second begins
        // with those 3 and gains just number 4, giving 3 + 1 = 4.
        for (const int number : {1, 1, 2, 3 + start})
            SendAnnouncement(number);
        CHECK(PumpUntil([&] { return CountOnBoard("交易時間調整") == 3 + start; }));
        CHECK(CountOnBoard("今日訊息") == 1);
        KeepPicture(*FindBoard(), "message-board");
    }
}

TEST_CASE("the strategy store opens with a token, which ends with the session")
{
    const CFreshDataFolder data;
    const CTestClient client;
    REQUIRE(CStrategyStore::IsAvailable());
    CStrategyStoreURLMgrImp urls;
    CHECK_FALSE(Opens(urls.GetHomeURL()));
    // A failure that carries a token must be refused, as must a success without one.
    for (const char* refusal : {"", "{", "[]", R"({"Success":false,"Result":{"token":"x"}})", R"({"Success":true})"})
        CHECK_FALSE(urls.TakeToken(refusal));

    const Result<WebReply> reply = FetchFromWeb({.url = urls.GetTokenURL()}, 1 << 20, {});
    REQUIRE(reply);
    REQUIRE(urls.TakeToken(reply->body));
    CHECK(Opens(urls.GetHomeURL()));
    CHECK(Opens(urls.GetMyURL()));
    CHECK(Opens(urls.GetStrategyURL()));
    Logout();
    // This URL opened before Logout(), so the token has stopped working.
    CHECK_FALSE(Opens(urls.GetHomeURL()));
}
