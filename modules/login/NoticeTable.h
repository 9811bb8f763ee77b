#pragma once

#include "platform/core/Types.h"

#include <map>
#include <optional>

// Keeps the details of posted notices until the receiver fetches them by handle. Has no lock of its own.
template <class Record>
class CNoticeTable {
public:
    LPARAM Add(Record record)
    {
        if (m_records.size() == mostUnread)
            m_records.erase(m_records.begin());
        m_records.emplace(++m_lastHandle, std::move(record));
        return m_lastHandle;
    }

    std::optional<Record> Take(LPARAM handle)
    {
        auto node = m_records.extract(handle);
        return node ? std::optional(std::move(node.mapped())) : std::nullopt;
    }

private:
    static constexpr std::size_t mostUnread = 50'000;  // limit for a receiver that never fetches its notices

    std::map<LPARAM, Record> m_records;
    LPARAM m_lastHandle = 0;
};
