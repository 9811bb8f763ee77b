#include "tests/storm/DiskTrouble.h"

#include <atomic>
#include <csignal>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

namespace {

std::atomic<int> callsLeft = 0;

bool IsLastCall()
{
    return callsLeft > 0 && --callsLeft == 0;
}

void Die()
{
    kill(getpid(), SIGKILL);
}

bool IsFile(int descriptor)
{
    struct stat facts;
    return fstat(descriptor, &facts) == 0 && S_ISREG(facts.st_mode);
}

// Makes a call to the system. If the process is to die at this call, that happens before or after it.
template <class... Arguments>
long Call(long number, Arguments... arguments)
{
    const bool isLast = IsLastCall();
    if (isLast && getpid() % 2)
        Die();
    const long result = syscall(number, arguments...);
    if (isLast)
        Die();
    return result;
}

}  // namespace

void DieAtDiskCall(int callsFromNow)
{
    callsLeft = callsFromNow;
}

// Makes the functions below visible, so that shared libraries find them before the C library's own.
#pragma GCC visibility push(default)
extern "C" {

ssize_t write(int descriptor, const void* bytes, size_t size)
{
    if (!IsFile(descriptor))
        return syscall(SYS_write, descriptor, bytes, size);
    if (IsLastCall()) {
        syscall(SYS_write, descriptor, bytes, size / 2);
        Die();
    }
    return syscall(SYS_write, descriptor, bytes, size);
}

ssize_t pwrite64(int descriptor, const void* bytes, size_t size, off64_t offset)
{
    return Call(SYS_pwrite64, descriptor, bytes, size, offset);
}

int fsync(int descriptor)
{
    return static_cast<int>(Call(SYS_fsync, descriptor));
}

int syncfs(int descriptor) noexcept
{
    return static_cast<int>(Call(SYS_syncfs, descriptor));
}

int rename(const char* from, const char* to) noexcept
{
    return static_cast<int>(Call(SYS_rename, from, to));
}

int unlink(const char* file) noexcept
{
    return static_cast<int>(Call(SYS_unlink, file));
}
}
#pragma GCC visibility pop
