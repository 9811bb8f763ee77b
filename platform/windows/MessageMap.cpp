#include "platform/windows/MessageMap.h"

MessageMap::MessageMap(const MessageMap* base, std::initializer_list<MessageEntry> entries)
    : m_base(base)
    , m_entries(entries)
{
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
