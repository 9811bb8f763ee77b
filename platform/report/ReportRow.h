#pragma once

#include "platform/report/ReportRecord.h"

// CXTPReportRow: a row of a report, which shows a record. Don't keep pointers to rows: Populate makes new ones, and
// virtual rows are made whenever they are needed.
class CXTPReportRow : public CObject, public std::enable_shared_from_this<CXTPReportRow> {
public:
    int GetIndex() const { return m_index; }
    CXTPReportRecord* GetRecord() const { return m_record.get(); }
    CXTPReportControl* GetControl() const { return m_control; }
    int GetTreeDepth() const { return m_depth; }
    CRect GetRect() const;  // empty when out of sight

    bool IsSelected() const;
    bool HasChildren() const { return m_record->HasChildren(); }
    bool IsExpanded() const { return m_record->IsExpanded(); }

    // Height of the row's cells, without its preview text.
    virtual int GetHeight() const;

private:
    friend class CXTPReportControl;

    CXTPReportControl* m_control = nullptr;
    std::shared_ptr<CXTPReportRecord> m_record;
    int m_index = 0;
    int m_depth = 0;
};
