#include "trade/accounts/AccountTable.h"

#include "platform/dialogs/Dialog.h"
#include "platform/resources/Resources.h"

void CAccountTable::Create(CDialog& dialog, int id, std::initializer_list<Column> columns)
{
    SubclassDlgItem(id, &dialog);
    ModifyStyle(0, WS_TABSTOP);
    for (int index = 0; const auto& [titleId, width] : columns) {
        CXTPReportColumn* const column = AddColumn(index++, titleId ? LoadString(titleId) : CString(), width);
        column->SetSortable(false);
        column->SetAutoSize(true);
    }
}

CXTPReportRecord& CAccountTable::AddRow(const std::vector<CString>& texts)
{
    CXTPReportRecord& row = *AddRecord(std::make_unique<CXTPReportRecord>());
    for (cstr text : texts)
        row.AddItem<CXTPReportRecordItemText>(text);
    return row;
}

void CAccountTable::MakeCheckBox(CXTPReportRecord& row, int column, bool isChecked)
{
    row.GetItem(column)->HasCheckbox(true);
    row.GetItem(column)->SetChecked(isChecked);
}

void CAccountTable::MakeLink(CXTPReportRecord& row, int column, cstr text)
{
    row.GetItem(column)->SetCaption(text);
    row.GetItem(column)->AddHyperlink({0, text.GetLength()});
}

int CAccountTable::RowOf(const NMHDR* notice)
{
    return reinterpret_cast<const XTP_NM_REPORTRECORDITEM*>(notice)->pRow->GetIndex();
}

BOOL CAccountTable::PreTranslateMessage(MSG* message)
{
    const bool isPress = message->message == WM_KEYDOWN && (HIWORD(message->lParam) & KF_REPEAT) == 0;
    CXTPReportRow* const row = isPress ? GetFocusedRow() : nullptr;
    for (int column = 0; row && column < row->GetRecord()->GetItemCount(); ++column) {
        CXTPReportRecordItem& item = *row->GetRecord()->GetItem(column);
        if (message->wParam == VK_SPACE && item.HasCheckbox()) {
            item.SetChecked(!item.IsChecked());
            RedrawControl();
            return TRUE;
        }
        if (message->wParam == VK_RETURN && item.GetHyperlinksCount() > 0) {
            NotifyOfCell(XTP_NM_REPORT_HYPERLINK, {{.pControl = this, .pRow = row, .pItem = &item}, {}}, 0);
            return TRUE;
        }
    }
    return CXTPReportControl::PreTranslateMessage(message);
}

CString NameOfUser(cstr displayText)
{
    return Trimmed(displayText.Mid(displayText.Find('-') + 1));
}
