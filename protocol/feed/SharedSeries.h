#pragma once

#include <algorithm>
#include <memory>
#include <vector>

// A snapshot of a growing series of records. A copy costs one pointer, and any thread may read it without a lock: the
// writer only changes memory behind the snapshot's end.
template <class Record>
class SharedSeries {
public:
    SharedSeries() = default;
    SharedSeries(std::shared_ptr<const Record[]> records, int count)
        : m_records(std::move(records))
        , m_count(count)
    {
    }
    explicit SharedSeries(std::vector<Record> records)
        : m_count(static_cast<int>(records.size()))
    {
        const auto owner = std::make_shared<const std::vector<Record>>(std::move(records));
        m_records = std::shared_ptr<const Record[]>(owner, owner->data());
    }

    int size() const { return m_count; }
    bool empty() const { return m_count == 0; }
    const Record& operator[](int index) const { return m_records[index]; }
    const Record& front() const { return m_records[0]; }
    const Record& back() const { return m_records[m_count - 1]; }
    const Record* begin() const { return m_records.get(); }
    const Record* end() const { return begin() + m_count; }
    SharedSeries First(int count) const { return {m_records, std::min(count, m_count)}; }

private:
    std::shared_ptr<const Record[]> m_records;
    int m_count = 0;
};

// A series to which one writer appends; Share returns a snapshot for readers. When the buffer is full, the records are
// copied to a larger one, and existing snapshots keep the old one.
template <class Record>
class GrowingSeries {
public:
    void Append(const Record& record)
    {
        if (m_count == m_capacity)
            Grow();
        m_records[m_count++] = record;
    }

    int size() const { return m_count; }
    SharedSeries<Record> Share() const { return {m_records, m_count}; }

private:
    void Grow()
    {
        m_capacity += std::max(m_capacity / 2, 8);
        auto larger = std::make_shared_for_overwrite<Record[]>(m_capacity);
        std::copy_n(m_records.get(), m_count, larger.get());
        m_records = std::move(larger);
    }

    std::shared_ptr<Record[]> m_records;
    int m_count = 0;
    int m_capacity = 0;
};
