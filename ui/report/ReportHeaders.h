// The columns of a report, from a table:
//
//     constexpr PelmFieldReport columns[] = {
//         {.item = 0, .width = 36, .kind = ColumnKind::Ticks},
//         {.item = 1, .captionId = IDS_PRICE, .width = 80, .alignment = DT_RIGHT},
//     };
//     CCustomReportHeader::InitHeader(m_report, columns);
#pragma once

#include "platform/report/ReportHeader.h"

#include <span>

class CVeltReportCtrl;

enum class ColumnKind {
    Plain,
    Ticks,  // check boxes; if the column has no caption, its header is a check box for all rows
};

struct PelmFieldReport {
    int item = 0;
    UINT captionId = 0;
    int width = 0;
    UINT alignment = DT_LEFT;
    ColumnKind kind = ColumnKind::Plain;
    bool sortable = true;
    bool editable = false;
    bool visible = true;
    UINT groupId = 0;  // caption above all neighbouring columns with the same groupId
};

class CVeltReportCol : public CXTPReportColumn {
public:
    explicit CVeltReportCol(const PelmFieldReport& field);

    bool HasHeadTick() const { return m_kind == ColumnKind::Ticks && GetCaption().IsEmpty(); }
    UINT GetGroupId() const { return m_groupId; }
    UINT GetCaptionId() const { return m_captionId; }

private:
    ColumnKind m_kind;
    UINT m_captionId;
    UINT m_groupId;
};

// The header of a report: one line, or two if columns have a group.
class CCustomReportHeader : public CXTPReportHeader {
public:
    // Replaces the report's columns and its header. A click on a check box in the header sends VELT_NM_CHOICE without a
    // row.
    static void InitHeader(CVeltReportCtrl& report, std::span<const PelmFieldReport> fields);

    CCustomReportHeader(CVeltReportCtrl& report, bool hasGroups);

    void DoSortReset();  // puts the rows back into the order of their records

    int GetHeight() const override;
    void Draw(CDC& dc, const CRect& rect) override;
    void OnColumnClick(CXTPReportColumn& column) override;

private:
    void DrawGroups(CDC& dc, const CRect& rect) const;

    CVeltReportCtrl& m_report;
    bool m_hasGroups;
};
