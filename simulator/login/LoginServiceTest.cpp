/*
 * Runs the login service on a users file on disk and checks its answers to logins, wrong tries,
 * password changes and second sessions. Each test case gets a fixture of its own, so the locks and
 * passwords of one case do not reach the next. Where time matters the test passes it in, so
 * nothing has to wait.
 */
#include "simulator/login/LoginService.h"

#include "tests/support/Testing.h"

using namespace std::chrono_literals;

namespace {

const Credentials demo{"demo", "demo1234"};

struct Service {
    // The folder must come before the service: members are built in this order, and the service
    // takes its path from the folder.
    CFreshDataFolder folder;
    CLoginService service{folder / "users", demo};
};

}  // namespace

TEST_CASE_FIXTURE(Service, "the built-in users need the demo password")
{
    const struct {
        Credentials credentials;
        int code;
    } cases[] = {
        {demo, 0},
        {{"demo", ""}, 1},
        {{"nobody", "demo1234"}, 1},
        {{"", "demo1234"}, 1},
        {{"code17", "demo1234"}, 17},
        {{"code17", "wrong"}, 1},
        {{"codex", "demo1234"}, 1},
    };
    for (const auto& c : cases) {
        INFO(c.credentials.user, " ", c.credentials.password);
        CHECK(service.Check(c.credentials).code == c.code);
    }
    CHECK(service.Check({"newpass", "demo1234"}).user.mustChangePassword);
    CHECK(service.Check({"sales", "demo1234"}).user.hasOrderRouter);
}

TEST_CASE_FIXTURE(Service, "five wrong tries lock a name for a minute")
{
    const auto start = CLoginService::Clock::now();
    const auto fail = [&](int times) {
        for (int i = 0; i < times; ++i)
            service.Check({"demo", "guess"}, start);
    };
    fail(4);
    CHECK(service.Check(demo, start).code == LoginCode::Accepted);
    // The login that succeeded has cleared the count. These are wrong tries 5 to 8 in all, yet the
    // name stays open.
    fail(4);
    CHECK(service.Check(demo, start).code == LoginCode::Accepted);
    fail(5);
    // The lock holds for the right password too: refused after 59 seconds, accepted after 60.
    // Other names are not affected.
    CHECK(service.Check(demo, start + 59s).code != LoginCode::Accepted);
    CHECK(service.Check({"sales", "demo1234"}, start).code == LoginCode::Accepted);
    CHECK(service.Check(demo, start + 60s).code == LoginCode::Accepted);
}

TEST_CASE_FIXTURE(Service, "a new password is stored as a hash, and the old one does not come back")
{
    CHECK(service.DemoHint());
    CHECK(!service.ChangePassword("demo", "abc"));
    REQUIRE(service.ChangePassword("demo", "secret99"));
    CHECK(ReadFile(folder / "users")->find("secret99") == std::string::npos);

    CLoginService restarted(folder / "users", demo);
    CHECK(!restarted.DemoHint());
    CHECK(restarted.Check(demo).code == LoginCode::WrongUserOrPassword);
    CHECK(restarted.Check({"demo", "secret99"}).code == LoginCode::Accepted);

    // This line has two words where the format needs four. The service must not fall back to the
    // demo password then.
    REQUIRE(WriteFileAtomically(folder / "users", "demo\tcut off"));
    CHECK(CLoginService(folder / "users", demo).Check(demo).code == LoginCode::ServerError);
}

TEST_CASE_FIXTURE(Service, "a second login of a user ends the first session only")
{
    CString ended;
    service.OpenSession("demo", [&](SessionEnd, cstr) { ended += "first"; });
    service.OpenSession("sales", [&](SessionEnd, cstr) { ended += "other"; });
    service.OpenSession("demo", [&](SessionEnd, cstr) { ended += "second"; });
    CHECK(ended == "first");
}
