// What Qt needs to run under ThreadSanitizer, which sees none of Qt's own locks.
#if defined(__has_feature)
#if __has_feature(thread_sanitizer)

#include <cstdarg>
#include <dlfcn.h>
#include <sched.h>

class QThread;

// Qt starts programs by this function. The sanitizer's own one ends the test, as it takes the new process for a fork.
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

// Claims that each thread is one of the pool's, so that pictures are converted where they are used. If other threads
// did that, each pixel that is painted later would be looked into as a race, and a page would take minutes.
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
