#pragma once

#include "platform/report/ReportRecordItem.h"

// The drop-down list of a cell.
class CVeltPicker {
public:
    struct Entry {
        CString text;
        double value = 0;
        // 0: the entry is the number `value`; otherwise a special entry of the cell, such as "at the market".
        int kind = 0;
    };

    void Add(Entry entry) { m_entries.push_back(std::move(entry)); }

    // Shows the list and waits until it is closed. nullopt: nothing was chosen, or the report, row or column no longer
    // exists.
    std::optional<Entry> Pick(const XTP_REPORTRECORDITEM_ARGS& cell, cstr currentText) const;

private:
    std::vector<Entry> m_entries;
};

// Implemented by records whose number cells have a list. `item`: the item index of the cell.
class CPickerDataProvider {
public:
    virtual ~CPickerDataProvider() = default;

    virtual void FillData(int item, CVeltPicker& picker) const = 0;
};

// Implemented by records whose number cells do not step by 1.
class CSpinTableProvider {
public:
    virtual ~CSpinTableProvider() = default;

    // Returns the value that is `stepsUp` steps higher, or lower if that is negative, but never one beyond the valid
    // range.
    virtual double GetTableValue(int item, double value, int stepsUp) const = 0;
};
