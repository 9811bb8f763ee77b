/*
 * Crashes child processes on purpose and checks what they leave behind: the signal each one dies
 * by, and one report that they share. Each crash happens after a fork, so the test's own process
 * lives on to read the signal and then the file. The checks on the report need all three crashes
 * to have happened first.
 */
#include "start/crash/CrashReporter.h"
#include "tests/support/Testing.h"

#include <csignal>
#include <sys/wait.h>
#include <unistd.h>

namespace {

// The volatile pointer keeps the compiler from dropping the write, and without inlining the
// function has a frame of its own for the report to name.
[[gnu::noinline]] void WriteToNowhere(volatile int* nowhere)
{
    *nowhere = 1;
}

// Not instrumented: the sanitizer of data races keeps a stack of its own, which was often used up first.
[[gnu::noinline, clang::disable_sanitizer_instrumentation]] int RecurseForEver(volatile int* depth)
{
    // Uses up at least 1000 bytes of stack per call. Adding room[0] after the call returns keeps
    // the recursion from becoming a plain loop, which would not overflow.
    volatile char room[1000];
    room[0] = static_cast<char>(*depth);
    return *depth < 0 ? 0 : RecurseForEver(depth) + room[0];
}

int SignalThatEnds(const Path& folder, void (*crash)())
{
    const pid_t child = fork();
    if (child == 0) {
        // Removes the handlers of the test framework.
        for (const int signal : {SIGSEGV, SIGABRT, SIGFPE, SIGILL, SIGBUS})
            std::signal(signal, SIG_DFL);
        InstallCrashReporter(folder);
        crash();
        // Reached only if crash() returns. The parent then sees a normal exit and gets 0, which is
        // no signal.
        _exit(EXIT_SUCCESS);
    }
    int status = 0;
    waitpid(child, &status, 0);
    return WIFSIGNALED(status) ? WTERMSIG(status) : 0;
}

int CountIn(cstr text, std::string_view part)
{
    int count = 0;
    // Goes on behind each hit, so hits do not overlap. An empty `part` would keep the loop at the
    // same place for ever.
    for (std::size_t at = 0; (at = text.find(part, at)) != CString::npos; at += part.size())
        ++count;
    return count;
}

}  // namespace

TEST_CASE("each crash adds a report that names the function, and the program dies by its signal")
{
    const CFreshDataFolder folder;
    CHECK(SignalThatEnds(folder / "Log", [] { WriteToNowhere(nullptr); }) == SIGSEGV);
    CHECK(SignalThatEnds(folder / "Log", [] { std::abort(); }) == SIGABRT);
    CHECK(SignalThatEnds(folder / "Log",
                         [] {
                             int depth = 0;
                             RecurseForEver(&depth);
                         })
          == SIGSEGV);

    std::vector<Path> reports;
    for (const auto& entry : std::filesystem::directory_iterator(folder / "Log"))
        reports.push_back(entry.path());
    REQUIRE(reports.size() == 1);
    const CString text = *ReadFile(reports.front());
    CHECK(CountIn(text, "Exception from [ExceptionLogger]") == 3);
    CHECK(text.Contains("WriteToNowhere"));
    CHECK(text.Contains("RecurseForEver"));
    CHECK(text.Contains("SIGABRT"));
}
