#include "platform/web/WebFile.h"

#include "platform/core/FileCopy.h"

CWebFile::CWebFile(cstr url, cstr name, const Path& path)
    : m_url(url)
    , m_name(name)
    , m_path(path)
{
}

CWebFile::~CWebFile()
{
    std::error_code ignored;
    std::filesystem::remove(m_path, ignored);
}

void CWebFile::SetPercent(int percent)
{
    m_percent = percent;
    m_onChanged();
}

bool CWebFile::MoveTo(const Path& target) const
{
    // A page's process may have put a link or a pipe in the file's place.
    std::error_code failure;
    if (!is_regular_file(std::filesystem::symlink_status(m_path, failure)))
        return false;
    std::filesystem::rename(m_path, target, failure);
    return !failure || CopyFileAtomically(m_path, 0, target);
}
