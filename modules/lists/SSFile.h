#pragma once

#include "platform/core/Files.h"

#include <map>

// The container of exported pages (.velo) and symbol lists (.velsl): bytes under names.
// It is built in memory and written whole, so a failed export leaves no half file.
class CSSFile {
public:
    // Larger files are neither written nor read: the window waits for them.
    static constexpr std::size_t MAX_BYTES = 16 << 20;

    static bool HasSignature(const Path& file);
    // Refuses a file that is cut short or is no such container.
    static Result<CSSFile> Open(const Path& file, std::size_t maxBytes = MAX_BYTES);
    Result<> Save(const Path& file) const;

    // "FileContent" + "FileName" + "_3"
    static CString ItemName(cstr group, cstr item, int index);

    bool Exists(cstr name) const { return m_entries.contains(name); }
    std::optional<std::string> Read(cstr name) const;
    std::optional<int> ReadInt(cstr name) const;
    void Write(cstr name, std::string_view bytes) { m_entries[name] = bytes; }
    void WriteInt(cstr name, int value);

    // The number of pages or lists; never more than there are entries.
    int GetFileCount() const;
    void SetFileCount(int count);

private:
    std::map<CString, std::string> m_entries;
};
