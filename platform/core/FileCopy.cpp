/*
 * Copies the tail of a file inside the kernel into a temporary file beside the target, then
 * renames it over the target once the disk has it.
 */
#include "platform/core/FileCopy.h"

#include "platform/core/PassingFiles.h"
#include "platform/core/ScopeExit.h"

#include <fcntl.h>
#include <sys/sendfile.h>
#include <unistd.h>

bool CopyFileAtomically(const Path& source, std::size_t start, const Path& file)
{
    constexpr std::size_t mostAtOnce = 1 << 30;
    std::string temporary = file.parent_path() / (PASSING_FILE_START + std::string("XXXXXX"));
    const int from = open(source.c_str(), O_RDONLY | O_CLOEXEC), to = mkostemp(temporary.data(), O_CLOEXEC);
    const ScopeExit closeFiles([&] {
        close(from);
        close(to);
        unlink(temporary.c_str());
    });
    ssize_t copied = 1;
    // sendfile advances `at` itself; 0 means the end of the source, -1 a failure.
    for (off_t at = static_cast<off_t>(start); copied > 0;)
        copied = sendfile(to, from, &at, mostAtOnce);
    return copied == 0 && fsync(to) == 0 && rename(temporary.c_str(), file.c_str()) == 0;
}
