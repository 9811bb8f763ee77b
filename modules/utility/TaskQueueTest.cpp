/*
 * Fills the queue before its thread starts, so that the order is certain, then waits for a task
 * posted by another task.
 */
#include "modules/utility/TaskQueue.h"

#include "tests/support/Testing.h"

#include <future>

TEST_CASE("a task queue runs its tasks in turn, past one that fails, and drops those that were cleared")
{
    std::string ran;
    std::promise<void> done;
    // Declared last, so its thread ends before the variables that tasks use.
    CTaskQueue queue("test");
    queue.Post([&] { ran += 'x'; });
    queue.Clear();
    queue.Post([&] { ran += 'a'; });
    queue.Post([] { throw std::runtime_error("expected"); });
    queue.Post([&] {
        ran += 'b';
        queue.Post([&] { done.set_value(); });
    });
    queue.Start();
    done.get_future().wait();
    CHECK(ran == "ab");
}
