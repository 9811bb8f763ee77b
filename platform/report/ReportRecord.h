#pragma once

#include "platform/report/ReportRecordItem.h"

#include <memory>

class CXTPReportRecord;

// CXTPReportRecords: records in the order in which they were added. A removed record lives on until Populate if a row
// still shows it.
class CXTPReportRecords {
public:
    template <class Record>
    Record* Add(std::unique_ptr<Record> record)
    {
        Record* const added = record.get();
        m_records.push_back(std::move(record));
        return added;
    }
    void RemoveAt(int index);
    void RemoveRecord(const CXTPReportRecord* record) { RemoveAt(IndexOf(record)); }
    void RemoveAll() { m_records.clear(); }

    int GetCount() const { return static_cast<int>(m_records.size()); }
    CXTPReportRecord* GetAt(int index) const
    {
        return index >= 0 && index < GetCount() ? m_records[index].get() : nullptr;
    }
    int IndexOf(const CXTPReportRecord* record) const;  // -1: none
    auto begin() const { return m_records.begin(); }
    auto end() const { return m_records.end(); }

private:
    std::vector<std::shared_ptr<CXTPReportRecord>> m_records;
};

// The cells of one row, and the records below it in a tree.
class CXTPReportRecord : public CObject {
public:
    // GetKey returns a text that identifies what the record shows, such as an order. A record that is made anew for the
    // same thing must return the same key, so that the selection and clicks stay with it. By default each record has a
    // key of its own.
    virtual CString GetKey() const { return fmt::to_string(m_number); }

    template <class Item>
    Item* AddItem(std::unique_ptr<Item> item)
    {
        return static_cast<Item*>(m_items.emplace_back(std::move(item)).get());
    }
    // Example: AddItem<CXTPReportRecordItemNumber>(price, "%.2f")
    template <class Item, class... Arguments>
    Item* AddItem(Arguments&&... arguments) requires std::is_constructible_v<Item, Arguments...>
    {
        return AddItem(std::make_unique<Item>(std::forward<Arguments>(arguments)...));
    }
    int GetItemCount() const { return static_cast<int>(m_items.size()); }
    CXTPReportRecordItem* GetItem(int index) const
    {
        return index >= 0 && index < GetItemCount() ? m_items[index].get() : nullptr;
    }

    CXTPReportRecords* GetChilds() { return &m_children; }
    bool HasChildren() const { return m_children.GetCount() > 0; }
    bool IsExpanded() const { return m_expanded; }
    void SetExpanded(bool expanded) { m_expanded = expanded; }
    bool IsVisible() const { return m_visible; }
    void SetVisible(bool visible) { m_visible = visible; }
    cstr GetPreviewText() const { return m_preview; }
    void SetPreviewText(cstr text) { m_preview = text; }  // sets a text of a few lines, shown below the cells

    virtual bool IsNew() const { return false; }  // true: the row is marked as new

    virtual void GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS*, XTP_REPORTRECORDITEM_METRICS*) {}

private:
    std::vector<std::unique_ptr<CXTPReportRecordItem>> m_items;
    CXTPReportRecords m_children;
    CString m_preview;
    bool m_expanded = false;
    bool m_visible = true;
    const std::uint64_t m_number = ++s_lastNumber;
    static inline std::uint64_t s_lastNumber = 0;
};
