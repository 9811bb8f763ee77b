#pragma once

#include <deque>
#include <optional>

// CRotation: repeats the latest entries of a ticker. A new entry is shown next.
template <class Entry, size_t capacity = 10>
class CRotation {
public:
    static constexpr size_t CAPACITY = capacity;

    void Add(const Entry& entry)
    {
        for (std::deque<Entry>* list : {&m_latest, &m_toPlay}) {
            list->push_front(entry);
            if (list->size() > CAPACITY)
                list->pop_back();
        }
    }

    std::optional<Entry> Next()
    {
        if (m_toPlay.empty())
            m_toPlay = m_latest;
        if (m_toPlay.empty())
            return std::nullopt;
        Entry next = std::move(m_toPlay.front());
        m_toPlay.pop_front();
        return next;
    }

    template <class Predicate>
    void RemoveIf(Predicate holds)
    {
        std::erase_if(m_latest, holds);
        std::erase_if(m_toPlay, holds);
    }

    // the entries that are being repeated, newest first
    const std::deque<Entry>& GetLatest() const { return m_latest; }

private:
    std::deque<Entry> m_latest;
    std::deque<Entry> m_toPlay;
};
