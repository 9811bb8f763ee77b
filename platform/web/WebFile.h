#pragma once

#include "platform/core/FileCopy.h"

// A file that a web page offers. It comes into the program's own folder, and goes with this object if it isn't moved.
class CWebFile {
public:
    static constexpr int COMPLETE = 100, FAILED = -1;

    CWebFile(cstr url, cstr name, const Path& path)
        : m_url(url)
        , m_name(name)
        , m_path(path)
    {
    }
    ~CWebFile()
    {
        std::error_code ignored;
        std::filesystem::remove(m_path, ignored);
    }
    CWebFile(const CWebFile&) = delete;

    const CString& GetUrl() const { return m_url; }
    const CString& GetName() const { return m_name; }  // as the page calls it, or its address
    int GetPercent() const { return m_percent; }       // how much of it has come
    void SetPercent(int percent)
    {
        m_percent = percent;
        m_onChanged();
    }

    // Waits until the file is there, which takes time on another disk. Any thread.
    bool MoveTo(const Path& target) const
    {
        // A page's process may have put a link or a pipe in the file's place.
        std::error_code failure;
        if (!is_regular_file(std::filesystem::symlink_status(m_path, failure)))
            return false;
        std::filesystem::rename(m_path, target, failure);
        return !failure || CopyFileAtomically(m_path, 0, target);
    }

    std::function<void()> m_onChanged = [] {};  // called when more has come

private:
    const CString m_url, m_name;
    const Path m_path;
    int m_percent = 0;
};
