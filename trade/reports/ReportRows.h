#pragma once

#include "trade/reports/ReportCells.h"

#include <functional>
#include <unordered_map>

// Which orders are shown. The numbers must be those of CDealMgr::nFilterOrder.
enum class OrderFilter { All = 0, Unfinished = 1, Failed = 2, Filled = 3 };

// How records from the broker are converted to rows.
struct ReportRowOptions {
    OrderFilter filter = OrderFilter::All;  // not used for foreign orders
    bool isSummary = false;                 // true: one row for all fills of an order
    bool joinsFills = false;                // true: the average price of an order is calculated from its fills
    std::function<void(COrder&)> complete;  // called for each order, to add data that the broker's record lacks
};

// The rows of a report: an account's orders or fills of the day, filtered, sorted and ticked. A row is identified by
// the `orderKey` of its order.
class CReportRows {
public:
    struct Row {
        const COrder* order;
        RowLeg leg;
    };

    struct Sorting {
        ReportField field;
        bool isAscending = true;
    };

    explicit CReportRows(const ReportDefinition& definition)
        : m_definition(&definition)
    {
    }
    // Not copyable: m_lines contains pointers into m_entries. Moving both keeps the pointers valid.
    CReportRows(CReportRows&&) = default;
    CReportRows& operator=(CReportRows&&) = default;

    const ReportDefinition& GetDefinition() const { return *m_definition; }
    bool IsFiltered() const { return m_options.filter != OrderFilter::All; }

    // Assign and Update return the keys of new or changed rows. Rows keep their ticks.
    std::vector<CString> Assign(std::span<const NyTP_QUERYORDER_RECORD> day, ReportRowOptions options);
    std::vector<CString> Update(const NyTP_QUERYORDER_RECORD& record);

    void SortBy(std::optional<Sorting> sorting);  // nullopt: the newest first

    int GetCount() const { return static_cast<int>(m_lines.size()); }
    std::optional<Row> GetRecordData(int index) const;
    bool Contains(cstr key) const { return m_entries.contains(key); }
    int IndexOf(cstr key) const;  // index of the row; -1: there is no such row

    // Only orders that can be cancelled can be ticked.
    static bool CanBeChecked(const COrder& order) { return (order.actionFlags & ActionFlag::Cancel) != 0; }
    void ToggleCheck(int index);
    void CheckOrders(const std::function<bool(const COrder&)>& isWanted);
    bool IsAnyChecked() const { return m_checked > 0; }
    bool AreAllChecked() const { return m_checked > 0 && m_checked == m_checkable; }
    std::vector<COrder> CollectCheckedOrders() const;  // returns the ticked orders, in the order of the rows

private:
    struct Entry {
        COrder order;
        ReportSortKey sortKey;
        int arrival = 0;
    };

    struct Line {
        Entry* entry;
        RowLeg leg;
    };

    // Converts a record to the orders or fills that the report shows. Single fills that have a row already are left
    // out.
    std::vector<COrder> OrdersOf(const NyTP_QUERYORDER_RECORD& record) const;
    Entry& AddEntry(COrder order, const Entry* former);
    void RemoveEntry(cstr key);
    void InsertLines(Entry& entry, std::vector<Line>::iterator before);
    void CountTicks(const COrder& order, int step);
    void SetCheck(COrder& order, bool checked);
    ReportSortKey SortKeyOf(const COrder& order) const;
    bool IsAbove(const Entry& first, const Entry& second) const;
    void RebuildLines();

    const ReportDefinition* m_definition;
    ReportRowOptions m_options;
    std::optional<Sorting> m_sorting;
    std::unordered_map<CString, Entry> m_entries;
    std::vector<Line> m_lines;  // the rows from top to bottom; an order with two legs has two
    int m_arrivals = 0;
    int m_checkable = 0;
    int m_checked = 0;
};
