/*
 * Checks and searches message maps that are chained from a class to its base: the constructor
 * rejects overlapping entries within one table, and Find asks the class's own table first, so its
 * entry wins over an inherited one.
 */
#include "platform/windows/MessageMap.h"

#include <algorithm>
#include <stdexcept>

namespace {

bool Overlap(const MessageKey& one, const MessageKey& other)
{
    // Both ends belong to a range: ids 10 to 20 overlap 20 to 30, but not 21 to 30.
    return one.kind == other.kind && one.code == other.code && one.firstId <= other.lastId
           && other.firstId <= one.lastId;
}

}  // namespace

MessageMap::MessageMap(const MessageMap* base, std::initializer_list<MessageEntry> entries)
    : m_base(base)
    , m_entries(entries)
{
    // Looks for mistakes in the message map: a second handler for the same message would never run.
    for (auto entry = m_entries.begin(); entry != m_entries.end(); ++entry) {
        if (std::any_of(m_entries.begin(), entry,
                        [&](const MessageEntry& earlier) { return Overlap(earlier.GetKey(), entry->GetKey()); }))
            throw std::logic_error(fmt::format("two handlers for message or command {}/{}", entry->GetKey().code,
                                               entry->GetKey().firstId));
    }
}

const MessageEntry* MessageMap::Find(MessageKey::Kind kind, int code, UINT id) const
{
    for (const MessageEntry& entry : m_entries) {
        const MessageKey& key = entry.GetKey();
        if (key.code == code && key.kind == kind && id >= key.firstId && id <= key.lastId)
            return &entry;
    }
    return m_base ? m_base->Find(kind, code, id) : nullptr;
}
