#include "ui/report/VeltPicker.h"

#include "platform/menus/MenuTracker.h"
#include "platform/report/ReportControl.h"
#include "platform/windows/SeenPicture.h"

namespace {

// Handles the press that has closed a list of `report`. It only moves the cursor into a text field or a number cell:
// otherwise what the user types next would go into the field that he used before.
void TakePressOutside(CXTPReportControl& report, CPoint point)
{
    CWnd* window = CWnd::WindowFromPoint(point);
    if (window && window->SendMessage(WM_GETDLGCODE) & DLGC_HASSETSEL)
        return void(window->SetFocus());
    report.ScreenToClient(&point);
    XTP_REPORTRECORDITEM_CLICKARGS cell = report.CellAt(point);
    if (!cell.pRow || window != &report)
        return;
    if (cell.pItem && cell.pColumn->IsEditable()) {
        report.SetFocusedRow(cell.pRow);
        cell.ptClient = cell.rcItem.TopLeft() + CSize(1, 1);  // on the number, not on its arrows
        cell.pItem->OnClick(&cell);
    }
    if (report.HasFocus())
        NoteMissedPress(report);
}

}  // namespace

std::optional<CVeltPicker::Entry> CVeltPicker::Pick(const XTP_REPORTRECORDITEM_ARGS& cell, cstr currentText) const
{
    if (m_entries.empty())
        return std::nullopt;
    CMenu menu;
    for (UINT id = 0; const Entry& entry : m_entries)
        menu.AppendMenu(entry.text == currentText ? MF_CHECKED : MF_STRING, ++id, EscapeMnemonics(entry.text));

    CXTPReportControl& report = *cell.pControl;
    const HWND hwndReport = report.GetSafeHwnd();
    const std::shared_ptr<void> held = report.HoldRows();
    CPoint corner(cell.rcItem.left, cell.rcItem.bottom);
    report.ClientToScreen(&corner);
    const MenuOutcome outcome =
        CMenuTracker({.anchor = {corner, CSize()}, .flags = TPM_NONOTIFY, .owner = hwndReport}).Track(menu);
    if (outcome.kind == MenuOutcome::Kind::PressedOutside && IsWindow(hwndReport))
        TakePressOutside(report, outcome.pointer);

    const bool cellIsThere =
        IsWindow(hwndReport) && report.GetColumns()->IndexOf(cell.pColumn) >= 0 && report.IsThere(*cell.pRow);
    return outcome.command != 0 && cellIsThere ? std::optional(m_entries[outcome.command - 1]) : std::nullopt;
}
