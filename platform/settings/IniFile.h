#pragma once

#include "platform/core/String.h"

#include <map>

// Lines "name=value" under "[section]". Sections and names are matched without regard to case.
class CIniFile {
public:
    using Section = std::map<CString, CString, LessNoCase>;
    using Sections = std::map<CString, Section, LessNoCase>;

    CIniFile() = default;
    explicit CIniFile(std::string_view bytes);  // `bytes`: a file's content, in UTF-8 or Big5

    // True when the file had lines that were neither section, value nor comment. They were left out.
    bool HadStrayLines() const { return m_hadStrayLines; }

    const CString* Find(cstr section, cstr name) const;
    CString GetString(cstr section, cstr name, cstr fallback = {}) const;
    int GetInt(cstr section, cstr name, int fallback) const;

    Sections& GetSections() { return m_sections; }
    CString ToText() const;

private:
    Sections m_sections;
    bool m_hadStrayLines = false;
};
