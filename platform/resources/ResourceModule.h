// Reads the resource file that resources/compiler writes, only for this folder; module.py describes its format.
#pragma once

#include "platform/core/Files.h"
#include "platform/core/Types.h"

#include <map>
#include <memory>
#include <optional>

enum class ResourceKind {
    String = 1,
    Dialog,
    Menu,
    ToolBar,
    Accelerators,
    Bitmap,
    Icon,  // there is an entry for each size, named "16", "24" ...
    Cursor,
    Sound,
    Raw,
    Tokens,
    ColorTable,
};

// Reads the values of a record one after the other. Beyond its end, numbers are 0 and texts empty.
class CRecordReader {
public:
    explicit CRecordReader(std::string_view bytes)
        : m_rest(bytes)
    {
    }

    bool AtEnd() const { return m_rest.empty(); }
    int Number();
    std::string_view Bytes();

    template <class Item>
    std::vector<Item> List(Item (*readItem)(CRecordReader&))
    {
        std::vector<Item> items;
        for (int count = Number(); count > 0 && !AtEnd(); --count)
            items.push_back(readItem(*this));
        return items;
    }

private:
    std::string_view Take(std::size_t count);

    std::string_view m_rest;
};

// A resource file in memory, which never changes once it is read.
class CResourceModule {
public:
    struct Entry {
        UINT id = 0;
        std::string_view name;
        std::string_view data;
    };

    // Reads a resource file. Null when it is missing or damaged; `error` then says so.
    static std::unique_ptr<CResourceModule> Read(const Path& file, CString& error);

    std::optional<std::string_view> Find(ResourceKind kind, UINT id, std::string_view name = {}) const;
    std::vector<Entry> List(ResourceKind kind) const;

private:
    using Key = std::tuple<ResourceKind, UINT, std::string>;

    static Key MakeKey(ResourceKind kind, UINT id, std::string_view name);

    std::string m_bytes;
    std::map<Key, Entry> m_entries;  // where each resource lies in m_bytes
};

// The module that was loaded last, else the traditional Chinese one; an empty module when that cannot be read.
const CResourceModule& CurrentResourceModule();

// ReadResource finds an entry of the current module, and lets `read` make a value from it.
template <class Read>
auto ReadResource(ResourceKind kind, UINT id, Read read, std::string_view name = {})
{
    const auto data = CurrentResourceModule().Find(kind, id, name);
    CRecordReader reader(data.value_or(""));
    return data ? std::optional(read(reader)) : std::nullopt;
}
