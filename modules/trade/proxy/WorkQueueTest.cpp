/*
 * Checks the order rules of CWorkQueue with a first job that blocks on a latch. Jobs b, c and d
 * must wait behind it: b shares a subject with a, c shares one with b, and d is last. The two
 * others must finish meanwhile, or others.wait() would never return.
 */
#include "modules/trade/proxy/WorkQueue.h"

#include "platform/core/Guarded.h"
#include "tests/support/Testing.h"

#include <latch>

TEST_CASE("jobs run side by side, but those about one thing in their sequence, and the last after all")
{
    Guarded<CString> done;
    const auto write = [&](char name) {
        return [&done, name](std::stop_token) { done.With([&](CString& names) { names += name; }); };
    };
    std::latch others(2), mayEnd(1);
    CWorkQueue queue(4);
    queue.Add([&](std::stop_token stop) { mayEnd.wait(), write('a')(stop); }, {{"first"}});
    queue.Add(write('b'), {{"first", "second"}});
    queue.Add(write('c'), {{"second"}});
    queue.Add(write('d'), {.isLast = true});
    queue.Add([&](std::stop_token) { others.count_down(); });
    queue.Add([&](std::stop_token) { others.count_down(); }, {{"third"}});
    others.wait();
    CHECK(done.Get() == "");
    mayEnd.count_down();
    queue.Close();
    CHECK(done.Get() == "abcd");
}
