/*
 * Runs the plug-in's timer against a server that takes a request and never answers, while the
 * clock appears to be three days ahead. The time function below replaces the library's and adds
 * s_clockShift, which the test sets and clears.
 */
#include "modules/trade/plugin/PluginTimer.h"

#include "tests/plugin/PluginCaller.h"
#include "tests/plugin/ScriptedServer.h"
#include "tests/support/Testing.h"

#include <atomic>

namespace {

// Atomic, because the timer's thread may read the clock while the test changes the shift.
std::atomic<std::time_t> s_clockShift = 0;

}  // namespace

// Replaces the C library's clock, in the plug-in too: a test can't wait for the night.
extern "C" __attribute__((visibility("default"))) std::time_t time(std::time_t* result) noexcept
{
    // Asks system_clock, since a call to time would only come back here.
    const std::time_t now = std::chrono::system_clock::to_time_t(std::chrono::system_clock::now()) + s_clockShift;
    return result ? *result = now : now;
}

TEST_CASE("the timer reports missed resets once, keeps a quiet line alive, and does not wait for a silent one")
{
    const CFreshDataFolder folder;
    CScriptedServer server;
    server.Say("", CScriptedServer::Then::StaySilent);
    const CPluginCaller caller(server.Url(), {});
    CHECK(!caller.plugin.IsResetDue(Ts::Market::Securities));

    s_clockShift = 3 * SECONDS_PER_DAY;
    std::atomic<int> resets = 0;
    {
        const CPluginTimer timer(caller.plugin, {[] { return true; }, [&] { ++resets; }}, std::chrono::milliseconds(1));
        while (!server.HasRequest())
            std::this_thread::yield();
        CHECK(!caller.plugin.IsResetDue(Ts::Market::Futures));
        s_clockShift = 0;
        // The check is still unanswered here, and the timer's destructor at the end of the block
        // must not wait for it.
        caller.plugin.Release();
    }
    CHECK(resets == 1);
    const std::vector<CScriptedServer::Request> checks = server.TakeRequests();
    REQUIRE(checks.size() == 1);
    CHECK(checks[0].path == "/ts//check.aspx");
}
