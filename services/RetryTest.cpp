#include "services/Retry.h"

#include "tests/support/Testing.h"

using namespace std::chrono_literals;

TEST_CASE("a server that refuses each attempt is asked ever more rarely, but never less than once a minute")
{
    CRetry retry([] {});
    CRetry::Clock::time_point now{1h};
    for (const auto wait : {0s, 1s, 2s, 4s, 8s, 16s, 32s, 60s, 60s}) {
        CHECK(retry.TakeWait(now) == wait);
        now += wait + 50ms;
    }
    now += 10min;
    CHECK(retry.TakeWait(now) == 0s);
}
