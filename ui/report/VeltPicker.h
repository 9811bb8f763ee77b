#pragma once

#include "platform/report/ReportRecordItem.h"

// The list that drops down from a cell.
class CVeltPicker {
public:
    struct Entry {
        CString text;
        double value = 0;
        int kind = 0;  // 0: just that value; other kinds are the cell's own, such as "at the market"
    };

    void Add(Entry entry) { m_entries.push_back(std::move(entry)); }

    // Returns when it has closed; nothing also when report, row or column went meanwhile.
    std::optional<Entry> Pick(const XTP_REPORTRECORDITEM_ARGS& cell, cstr currentText) const;

private:
    std::vector<Entry> m_entries;
};

// For records: what their number cells offer in a list, and where the arrows lead. Cells are named by item index.
class IPickerDataProvider {
public:
    virtual ~IPickerDataProvider() = default;

    virtual void FillData(int item, CVeltPicker& picker) const = 0;
    virtual double GetSteppedValue(int item, double value, bool up) const = 0;
};
