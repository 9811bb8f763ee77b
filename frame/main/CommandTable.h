#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

// CCmdMgr gives command numbers to the items of a menu that is built at run time, and remembers what each item opens.
class CCmdMgr {
public:
    struct Entry {
        CString url;
        CString prompt;
    };

    CCmdMgr(UINT first, UINT last)
        : m_first(first)
        , m_last(last)
    {
    }

    // Returns the entry's command number, or 0 when the range is used up.
    UINT Add(Entry entry)
    {
        if (m_entries.size() > m_last - m_first)
            return 0;
        m_entries.push_back(std::move(entry));
        return m_first + static_cast<UINT>(m_entries.size()) - 1;
    }

    const Entry* Lookup(UINT id) const
    {
        return id >= m_first && id - m_first < m_entries.size() ? &m_entries[id - m_first] : nullptr;
    }
    void RemoveAll() { m_entries.clear(); }

private:
    UINT m_first, m_last;
    std::vector<Entry> m_entries;
};
