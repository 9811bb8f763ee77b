/*
 * Tests web requests against a small HTTP server on this machine, then the guard that keeps a
 * second settings dialog away, the filling of message texts and the wording of file errors. The
 * server runs on its own thread, while the request waits on the test's thread.
 */
#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/common/URLRespStrUtil.h"
#include "platform/core/ScopeExit.h"
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"

#include <future>
#include <httplib.h>

TEST_CASE("a request is waited for with the loop running, and the session key goes to its own hosts only")
{
    std::promise<void> loopRan;
    std::atomic<int> requests = 0;
    httplib::Server server;
    server.Get("/token", [&](const httplib::Request&, httplib::Response& response) {
        // The first answer is held back until the posted call has run. If the request blocked the
        // message loop, the two would wait for each other and the test would hang. Later requests
        // must not wait, as a promise gives its future only once.
        if (requests++ == 0)
            loopRan.get_future().wait();
        response.set_content("答", "text/plain");
    });
    const CString host = fmt::format("127.0.0.1:{}", server.bind_to_any_port("127.0.0.1"));
    const std::jthread serving([&] { server.listen_after_bind(); });
    // Declared after the thread, so it is destroyed first: the server stops, and only then can the
    // thread be joined.
    const ScopeExit stopServer([&] { server.stop(); });

    setenv("http_proxy", "http://127.0.0.1:9", 1);  // a proxy that does not exist; calls to this machine must avoid it
    const ScopeExit dropProxy([] { unsetenv("http_proxy"); });

    // The old text shows that a successful request clears the error.
    CString error = "old";
    PostCall([&] { loopRan.set_value(); });
    CHECK(CURLRespStrUtil::GetRespStr("http://" + host + "/token", error) == "答");
    CHECK(error == "");
    CHECK(CURLRespStrUtil::GetRespStr("http://" + host + "/none", error) == "");
    CHECK(error == "HTTP status 404");
    CHECK(CURLRespStrUtil::GetRespStr("file:///etc/hostname", error) == "");

    CURLRespStrUtil::SetKeyHosts({host, "news.example", ""});
    // A listed host over plain http, a host that merely begins with a listed name, and a listed
    // name placed before the @ as a user name.
    for (const CString& url : std::vector<CString>{"http://news.example/token", "https://news.example.other.example/",
                                                   "https://news.example@" + host + "/token"}) {
        CURLRespStrUtil::GetRespStr(url, error, "key");
        CHECK(error == "the session key is not sent there");
    }
    // Still only the first request has reached /token, so the refused calls above did not.
    CHECK(requests == 1);
    CHECK(CURLRespStrUtil::GetRespStr("http://" + host + "/token", error, "key") == "答");
}

TEST_CASE("a modal state keeps settings dialogs away as a held guard does")
{
    CSingleDBChecker::AddRef();
    CHECK_FALSE(CSingleDBChecker().Check(nullptr));
    CSingleDBChecker::Release();
    // Unlike the temporary guards, which end with their statement, this one holds until the end of
    // the test.
    CSingleDBChecker guard;
    CHECK(guard.Check(nullptr));
    CHECK_FALSE(CSingleDBChecker().Check(nullptr));
    CHECK(CSingleDBChecker::IsAnyHeld());
}

TEST_CASE("what fills a message is plain text")
{
    constexpr UINT IDS_OPEN_FAILED = 35042;  // 開啟檔案失敗\n\n檔案名稱:[%s]\n\n詳細資料:%s
    // Set up beforehand, because velShowMessage returns only when the box is closed.
    WhenModal([](CWnd& box) {
        CHECK(ShowsText(box, "[100%s]"));
        CHECK(ShowsText(box, "50%d"));
        box.SendMessage(WM_COMMAND, IDOK);
    });
    CHECK(velShowMessage(nullptr, IDS_OPEN_FAILED, MB_OK, "100%s", "50%d") == IDOK);
}

TEST_CASE("why a file failed is told in the user's language, also below another text")
{
    const Error missing = ReadFile("/none/a.xml").error();
    const CString reason = "/none/a.xml: 找不到檔案或資料夾";
    // The detail already ends with the error's own text, so it stands alone. With 35071 it
    // doesn't, and that text goes above it.
    CHECK(ReasonOf(missing) == reason);
    CHECK(ReasonOf({35071, missing.detail}) == "檔案名稱格式不正確\n\n" + reason);
}
