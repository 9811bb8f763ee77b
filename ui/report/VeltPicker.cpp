#include "ui/report/VeltPicker.h"

#include "platform/menus/Menu.h"
#include "platform/report/ReportControl.h"
#include "platform/windows/SeenPicture.h"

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
    const UINT chosen = menu.TrackPopupMenu(TPM_RETURNCMD | TPM_NONOTIFY, corner.x, corner.y, &report);
    if (chosen == 0 && IsWindow(hwndReport) && IsKeyDown(VK_LBUTTON)) {
        CPoint pressed = GetCursorPos();
        report.ScreenToClient(&pressed);
        if (report.HitTest(pressed))
            // The user's press has only closed the list, and had no effect on the cell below the pointer.
            NoteMissedPress(report);
    }

    const bool cellIsThere =
        IsWindow(hwndReport) && report.GetColumns()->IndexOf(cell.pColumn) >= 0 && report.IsThere(*cell.pRow);
    return chosen != 0 && cellIsThere ? std::optional(m_entries[chosen - 1]) : std::nullopt;
}
