/*
 * Forks and re-executes the running binary as a client, then polls this child until it ends or its
 * deadline passes.
 */
#include "tests/storm/KillLoop.h"

#include <csignal>
#include <sys/wait.h>
#include <unistd.h>

pid_t StartClient(char** argv, const std::string& seed)
{
    const pid_t child = fork();
    if (child == 0) {
        execl("/proc/self/exe", argv[0], argv[1], argv[2], seed.c_str(), "client", nullptr);
        _exit(1);
    }
    return child;
}

int WaitOrKill(pid_t child, std::chrono::steady_clock::time_point deadline)
{
    int status = 0;
    while (waitpid(child, &status, WNOHANG) == 0) {
        if (std::chrono::steady_clock::now() > deadline) {
            kill(child, SIGKILL);
            waitpid(child, &status, 0);
            return -1;
        }
        usleep(2000);
    }
    // A SIGKILL from the child itself counts like one at the deadline; another signal, such as a
    // crash, gives 1.
    if (WIFSIGNALED(status))
        return WTERMSIG(status) == SIGKILL ? -1 : 1;
    return WEXITSTATUS(status);
}
