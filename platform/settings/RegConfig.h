#pragma once

#include "platform/core/String.h"

// CRegConfig: a key of the settings. These are a tree of values, stored in one file of the data folder. Backslashes
// separate the names in a path of keys and sections; letter case doesn't matter. A text may hold any bytes. Any thread
// may call.
class CRegConfig {
public:
    CRegConfig() = default;  // stands for the whole tree of settings
    explicit CRegConfig(cstr key)
        : m_key(key)
    {
    }

    int Load(cstr section, cstr name, int fallback) const;
    CString Load(cstr section, cstr name, cstr fallback) const;
    bool Has(cstr section, cstr name) const;
    std::vector<CString> GetNames(cstr section) const;
    bool IsEmpty() const;  // true when there is no value at this key or below it

    void Save(cstr section, cstr name, int value) const;
    void Save(cstr section, cstr name, cstr value) const;
    void DeleteValue(cstr section, cstr name) const;
    void DeleteSection(cstr section) const;  // also deletes the sections below it
    // BeginSection fills a section that has no values yet with those of the section `shared`.
    void BeginSection(cstr section, cstr shared) const;

    // Copies every value below this key to the same place below `target`.
    void CopyTo(const CRegConfig& target) const;

    // Flush writes the changes to the file. The program calls it each second and at its end. A failure is reported as a
    // FileProblem.
    static bool Flush();

private:
    CString PathOf(cstr section) const;

    CString m_key;
};
