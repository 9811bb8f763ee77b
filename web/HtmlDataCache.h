#pragma once

#include "platform/core/Files.h"

// Texts of the content server by key, kept from one run to the next.
class CHtmlDataCache {
public:
    static CHtmlDataCache OfUser();  // the cache in the user's data folder, one for each language

    CHtmlDataCache(const Path& folder, cstr name);

    std::optional<CString> Read(cstr key) const;  // returns the stored text of `key`; does not create the cache file
    bool Write(cstr key, cstr text) const;

private:
    Path m_file;
};
