#pragma once

#include "platform/core/Files.h"

#include <map>

// The file format of exported pages (.velo) and symbol lists (.velsl): named blocks of bytes. The file is written in
// one step, so a failed export leaves no incomplete file.
class CSSFile {
public:
    // Limit for reading and writing, because the window is blocked meanwhile.
    static constexpr std::size_t MAX_BYTES = 16 << 20;

    static bool HasSignature(const Path& file);
    // Fails when the file is incomplete or has another format.
    static Result<CSSFile> Open(const Path& file, std::size_t maxBytes = MAX_BYTES);
    Result<> Save(const Path& file) const;

    // Joins the parts to the name of an entry: "FileContent" + "FileName" + "_3".
    static CString ItemName(cstr group, cstr item, int index);

    bool Exists(cstr name) const { return m_entries.contains(name); }
    std::optional<std::string> Read(cstr name) const;
    std::optional<int> ReadInt(cstr name) const;
    void Write(cstr name, std::string_view bytes) { m_entries[name] = bytes; }
    void WriteInt(cstr name, int value);

    // Returns how many pages or lists the file claims to hold, but never more than it has entries.
    int GetFileCount() const;
    void SetFileCount(int count);

private:
    std::map<CString, std::string> m_entries;
};
