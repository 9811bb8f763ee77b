// Lets tests with Qt run under ThreadSanitizer, which does not see Qt's own locks.
#if defined(__has_feature)
#if __has_feature(thread_sanitizer)

#include <cstdarg>
#include <dlfcn.h>
#include <sched.h>

class QThread;

// Replaces ThreadSanitizer's clone(), by which Qt starts programs. The sanitizer would take the new process for a fork,
// and end the test.
extern "C" __attribute__((visibility("default"))) int clone(int (*run)(void*), void* stack, int flags, void* argument,
                                                            ...) noexcept
{
    va_list more;
    va_start(more, argument);
    void* const parent = va_arg(more, void*);
    void* const storage = va_arg(more, void*);
    void* const child = va_arg(more, void*);
    va_end(more);
    static const auto real = reinterpret_cast<decltype(&clone)>(dlsym(RTLD_NEXT, "clone"));
    return real(run, stack, flags, argument, parent, storage, child);
}

// Tells Qt that every thread belongs to its pool, so that it converts pictures on the calling thread. On the pool's own
// threads the sanitizer would examine each pixel for races, and a page would take minutes.
class __attribute__((visibility("default"))) QThreadPool {
public:
    bool contains(const QThread* thread) const;
};

bool QThreadPool::contains(const QThread*) const
{
    return true;
}

#endif
#endif
