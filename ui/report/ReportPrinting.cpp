/*
 * Copies a report into a table for the printer. It first picks the columns that have a width and
 * hold no buttons or check boxes, then reads each row's cells in just these columns, so that
 * titles and cells match by position.
 */
#include "ui/report/ReportPrinting.h"

#include "platform/report/ReportControl.h"
#include "platform/resources/Resources.h"
#include "ui/report/ButtonCells.h"
#include "ui/report/EntryCells.h"
#include "ui/report/ReportHeaders.h"

namespace {

PrintedTable::Align AlignOf(const CXTPReportColumn& column)
{
    using enum PrintedTable::Align;
    return column.GetAlignment() == DT_RIGHT ? Right : column.GetAlignment() == DT_CENTER ? Center : Left;
}

// Returns a column's title for printing. It begins with the caption of the column's group, because a printed table has
// only one header line.
CString HeadOf(const CXTPReportColumn& column)
{
    const auto* own = dynamic_cast<const CVeltReportCol*>(&column);
    return (own && own->GetGroupId() != 0 ? LoadString(own->GetGroupId()) : CString()) + column.GetCaption();
}

CXTPReportRecordItem* ItemAt(const CXTPReportRow& row, const CXTPReportColumn& column)
{
    return row.GetRecord()->GetItem(column.GetItemIndex());
}

bool IsForTheMouse(const CXTPReportControl& report, const CXTPReportColumn& column)
{
    // The first row stands for the whole column. Without rows, no column counts as one for the
    // mouse, and the titles of all that have a width are printed.
    const CXTPReportRow* first = report.GetRow(0);
    const CXTPReportRecordItem* item = first ? ItemAt(*first, column) : nullptr;
    return dynamic_cast<const CVeltRecItemButton*>(item) || dynamic_cast<const CVeltRecItemCheck*>(item);
}

}  // namespace

PrintedTable PrintedTableOf(CXTPReportControl& report)
{
    PrintedTable table;
    std::vector<CXTPReportColumn*> columns;
    for (const ColumnSpan& span : report.GetColumnSpans()) {
        if (span.right > span.left && !IsForTheMouse(report, *span.column)) {
            columns.push_back(span.column);
            table.columns.push_back({HeadOf(*span.column), AlignOf(*span.column)});
        }
    }
    for (int index = 0; index < report.GetRowCount(); ++index) {
        CXTPReportRow* row = report.GetRow(index);
        PrintedTable::Row& cells = table.rows.emplace_back();
        // The text comes from GetCellMetrics, which sets up the cell for this row; in virtual mode
        // the same cell stands for all rows.
        for (CXTPReportColumn* column : columns)
            cells.push_back({report.GetCellMetrics({&report, row, column, ItemAt(*row, *column), {}}).strText});
    }
    return table;
}
