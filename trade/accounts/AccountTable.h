#pragma once

#include "platform/report/ReportControl.h"

class CDialog;

// The table of the multi-account dialogs. Its cells are texts, check boxes and links; a link is told to the dialog as
// XTP_NM_REPORT_HYPERLINK. Space ticks the box of a row, Enter follows its link.
class CAccountTable : public CXTPReportControl {
public:
    struct Column {
        UINT titleId;
        int width;
    };

    // Takes the place of the dialog's control `id`.
    void Create(CDialog& dialog, int id, std::initializer_list<Column> columns);

    CXTPReportRecord& AddRow(const std::vector<CString>& texts);
    static void MakeCheckBox(CXTPReportRecord& row, int column, bool isChecked);
    static void MakeLink(CXTPReportRecord& row, int column, cstr text);
    bool IsChecked(int row, int column) { return GetRecords()->GetAt(row)->GetItem(column)->IsChecked(); }

    static int RowOf(const NMHDR* notice);

    BOOL PreTranslateMessage(MSG* message) override;
};

// The part of a display text behind its first "-"; all of it without one.
CString NameOfUser(cstr displayText);
