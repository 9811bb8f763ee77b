#pragma once

#include "platform/core/Files.h"

// Texts of the content server by key, kept in the user's data folder from one run to the next, apart for each language.
class CHtmlDataCache {
public:
    CHtmlDataCache();

    std::optional<CString> Read(cstr key) const;  // returns the stored text of `key`; does not create the cache file
    void Write(cstr key, cstr text) const;

private:
    const Path m_file;
};
