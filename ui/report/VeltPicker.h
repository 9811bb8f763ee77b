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

    // Returns when the list has closed; nullopt also when report, row or column went meanwhile.
    std::optional<Entry> Pick(const XTP_REPORTRECORDITEM_ARGS& cell, cstr currentText) const;

private:
    std::vector<Entry> m_entries;
};

// For records: what their number cells offer in a list. Cells are named by item index.
class CPickerDataProvider {
public:
    virtual ~CPickerDataProvider() = default;

    virtual void FillData(int item, CVeltPicker& picker) const = 0;
};

// For records: where the arrows of their number cells lead.
class CSpinTableProvider {
public:
    virtual ~CSpinTableProvider() = default;

    virtual double GetTableValue(int item, double value, int stepsUp) const = 0;  // stops at the ends
};
