/*
 * Parses ini text into sorted maps, looks values up in them and writes them out again. Comments
 * and the order of lines are not kept, so ToText gives a normal form and not the text that was
 * read.
 */
#include "platform/settings/IniFile.h"

#include "platform/core/Encoding.h"

CIniFile::CIniFile(std::string_view bytes)
{
    CString section;
    // Converted before it is cut, since the second byte of a Big5 character can equal an ASCII
    // character such as ']'.
    for (CString line : Split(FromUtf8OrBig5(bytes), '\n')) {
        if (line.Trim().empty() || line.starts_with(';') || line.starts_with('#'))
            continue;
        // "a=b=c" gives the name "a" and the value "b=c"; "=c" has no name and is a stray line. If
        // a name comes twice, emplace keeps the first value.
        if (line.starts_with('[') && line.ends_with(']'))
            section = Trimmed(line.Mid(1, line.GetLength() - 2));
        else if (const int equals = line.Find('='); equals > 0)
            m_sections[section].emplace(Trimmed(line.Left(equals)), Trimmed(line.Mid(equals + 1)));
        else
            m_hadStrayLines = true;
    }
}

const CString* CIniFile::Find(cstr section, cstr name) const
{
    const auto values = m_sections.find(section);
    if (values == m_sections.end())
        return nullptr;
    // The pointer leads into the map and is good only until that entry is erased.
    const auto value = values->second.find(name);
    return value == values->second.end() ? nullptr : &value->second;
}

CString CIniFile::GetString(cstr section, cstr name, cstr fallback) const
{
    const CString* value = Find(section, name);
    return value ? *value : fallback;
}

int CIniFile::GetInt(cstr section, cstr name, int fallback) const
{
    return ParseNumber<int>(GetString(section, name)).value_or(fallback);
}

CString CIniFile::ToText() const
{
    CString text;
    for (const auto& [section, values] : m_sections) {
        text += fmt::format("[{}]\n", section);
        for (const auto& [name, value] : values)
            text += fmt::format("{}={}\n", name, value);
        text += '\n';
    }
    return text;
}
