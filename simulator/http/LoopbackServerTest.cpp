/*
 * Runs a real server on a free loopback port and calls it over TCP, so its refusals are tested
 * from outside. The fixture starts a fresh server for each test case and answers GET and POST with
 * a fixed text. A status of 200 thus means that a request passed the server's checks, 400 that it
 * was refused, and 0 that no answer came.
 */
#include "simulator/http/LoopbackServer.h"

#include "platform/core/ScopeExit.h"
#include "tests/support/Testing.h"

#include <sys/wait.h>

namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr uid_t nobody = 65534;

struct Echo : CLoopbackServer {
    Echo()
        : CLoopbackServer({.threads = 4, .longestPath = 80, .mostBodyBytes = 1000, .longestRequest = 500ms})
    {
        const auto greet = [](const httplib::Request&, httplib::Response& response) {
            response.set_content("hello", "text/plain");
        };
        // Set before Start, because the listener's thread may serve a request as soon as it runs.
        Get("/.*", greet).Post("/.*", greet);
        REQUIRE(Start("127.0.0.1"));
    }

    int StatusOf(const httplib::Headers& headers = {}) const
    {
        const httplib::Result answer = httplib::Client(Host()).Get("/", headers);
        return answer ? answer->status : 0;
    }
};

}  // namespace

TEST_CASE_FIXTURE(Echo, "a form is taken from the server's own pages, not from those of other sites")
{
    httplib::Client browser(Host());
    const auto statusFrom = [&](cstr origin, cstr sender) {
        const httplib::Result answer = browser.Post("/", {{"Origin", origin}, {"Sec-Fetch-Site", sender}}, "a=b",
                                                    "application/x-www-form-urlencoded");
        return answer ? answer->status : 0;
    };
    CHECK(statusFrom("http://" + Host(), "same-origin") == 200);
    CHECK(statusFrom("http://evil.example", "cross-site") == 400);
    CHECK(statusFrom("null", "cross-site") == 400);  // refused: a form on a page that hides its address
    CHECK(statusFrom("null", "none") == 200);        // answered: a form on a page that the client itself has opened
}

TEST_CASE_FIXTURE(Echo, "only programs of the own user are answered, and only by the server's own name")
{
    CHECK(StatusOf() == 200);
    CHECK(StatusOf({{"Host", "evil.example"}}) == 400);
    if (geteuid() != 0)
        return;  // skips the rest: only root can start a process of another user
    const pid_t stranger = fork();
    // The child exits with 0 if it got no answer, 1 if it got one, and 2 if it could not change
    // its user. _exit skips the destructors, since the server's threads run only in the parent.
    if (stranger == 0)
        _exit(setuid(nobody) == 0 ? StatusOf() != 0 : 2);
    int status = -1;
    waitpid(stranger, &status, 0);
    CHECK(status == 0);
}

TEST_CASE_FIXTURE(Echo, "a request that comes drop by drop is cut off in time")
{
    const int line = socket(AF_INET, SOCK_STREAM, 0);
    const ScopeExit hangUp([&] { close(line); });
    const sockaddr_in address{AF_INET, htons(ToInt(Host().substr(Host().find(':') + 1))), {htonl(INADDR_LOOPBACK)}};
    REQUIRE(connect(line, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0);

    const Clock::time_point start = Clock::now();
    // Gaps of 20 ms stay far below the socket's time-out of 5 seconds, so it is the 500 ms for the
    // whole request that run out. After the server has closed the connection, send soon fails.
    while (send(line, "x", 1, MSG_NOSIGNAL) == 1 && Clock::now() < start + 20s)
        std::this_thread::sleep_for(20ms);
    CHECK(Clock::now() < start + 10s);
}
