#pragma once

#include "platform/report/ReportControl.h"

class CDialog;

// The table in the multi-account dialogs, with texts, check boxes and links. A click on a link sends the dialog
// XTP_NM_REPORT_HYPERLINK. Space toggles a row's check box, Enter follows its link.
class CAccountTable : public CXTPReportControl {
public:
    struct Column {
        UINT titleId;
        int width;
    };

    // Turns the dialog's control `id` into this table.
    void Create(CDialog& dialog, int id, std::initializer_list<Column> columns);

    CXTPReportRecord& AddRow(const std::vector<CString>& texts);
    static void MakeCheckBox(CXTPReportRecord& row, int column, bool isChecked);
    static void MakeLink(CXTPReportRecord& row, int column, cstr text);
    bool IsChecked(int row, int column) { return GetRecords()->GetAt(row)->GetItem(column)->IsChecked(); }

    static int RowOf(const NMHDR* notice);

    BOOL PreTranslateMessage(MSG* message) override;
};

// Returns the part of `displayText` after its first "-", or all of it if there is none.
CString NameOfUser(cstr displayText);
