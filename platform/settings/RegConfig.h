#pragma once

#include "platform/core/String.h"

// CRegConfig: a key of the settings store, a tree of values in one file of the data folder. Paths of keys and sections
// are parted by backslashes; case plays no part. A text may hold any bytes. Any thread.
class CRegConfig {
public:
    CRegConfig() = default;  // the root
    explicit CRegConfig(cstr key)
        : m_key(key)
    {
    }

    int Load(cstr section, cstr name, int fallback) const;
    CString Load(cstr section, cstr name, cstr fallback) const;
    bool Has(cstr section, cstr name) const;
    std::vector<CString> GetNames(cstr section) const;

    void Save(cstr section, cstr name, int value) const;
    void Save(cstr section, cstr name, cstr value) const;
    void DeleteValue(cstr section, cstr name) const;
    void DeleteSection(cstr section) const;              // with those below it
    void BeginSection(cstr section, cstr shared) const;  // an empty one gets the values of the other

    // Makes every value below this key a value below the other.
    void CopyTo(const CRegConfig& target) const;

    // Changes gather in memory; the program calls this each second and at its end. False: reported as a FileProblem.
    static bool Flush();

private:
    CString PathOf(cstr section) const;

    CString m_key;
};
