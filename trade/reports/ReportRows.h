#pragma once

#include "trade/reports/ReportCells.h"

#include <functional>
#include <unordered_map>

// The numbers are those of CDealMgr::nFilterOrder.
enum class OrderFilter { All = 0, Unfinished = 1, Failed = 2, Filled = 3 };

// How the broker's records become rows.
struct ReportRowOptions {
    OrderFilter filter = OrderFilter::All;  // used for orders at home
    bool isSummary = false;                 // all fills of an order make one row
    bool joinsFills = false;                // an order's average price is worked out from its fills
    std::function<void(COrder&)> complete;  // adds what a record does not tell
};

// The rows of one report: the orders or the fills of an account's day, filtered, sorted and ticked.
// A row is named by the `orderKey` of its order.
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
    // A copy's m_lines would point into the m_entries of the original; a move takes them along.
    CReportRows(CReportRows&&) = default;
    CReportRows& operator=(CReportRows&&) = default;

    const ReportDefinition& GetDefinition() const { return *m_definition; }
    bool IsFiltered() const { return m_options.filter != OrderFilter::All; }

    // Answer the keys of the rows that are new or have changed. Ticks stay with their orders.
    std::vector<CString> Assign(std::span<const NyTP_QUERYORDER_RECORD> day, ReportRowOptions options);
    std::vector<CString> Update(const NyTP_QUERYORDER_RECORD& record);

    void SortBy(std::optional<Sorting> sorting);  // nullopt: the newest first

    int GetCount() const { return static_cast<int>(m_lines.size()); }
    std::optional<Row> GetRecordData(int index) const;
    bool Contains(cstr key) const { return m_entries.contains(key); }
    int IndexOf(cstr key) const;  // -1: none

    // False: the order can't be cancelled, and takes no tick.
    static bool CanBeChecked(const COrder& order) { return (order.actionFlags & ActionFlag::Cancel) != 0; }
    void ToggleCheck(int index);
    void CheckOrders(const std::function<bool(const COrder&)>& isWanted);
    bool IsAnyChecked() const { return m_checked > 0; }
    bool AreAllChecked() const { return m_checked > 0 && m_checked == m_checkable; }
    std::vector<COrder> CollectCheckedOrders() const;  // from the top down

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

    std::vector<COrder> OrdersOf(const NyTP_QUERYORDER_RECORD& record) const;  // without fills that have a row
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
    std::vector<Line> m_lines;  // from the top down
    int m_arrivals = 0;
    int m_checkable = 0;
    int m_checked = 0;
};
