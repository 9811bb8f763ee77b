#include "platform/web/WebFile.h"

#include "platform/core/FileCopy.h"

bool CWebFile::MoveTo(const Path& target) const
{
    // A page's process may have put a link or a pipe in the file's place.
    std::error_code failure;
    if (!is_regular_file(std::filesystem::symlink_status(m_path, failure)))
        return false;
    std::filesystem::rename(m_path, target, failure);
    return !failure || CopyFileAtomically(m_path, 0, target);
}
