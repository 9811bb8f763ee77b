/*
 * Moves and stretches controls with their dialog and keeps the dialog's size between uses.
 * SetResize records a control's rectangle together with the client size of that moment, and OnSize
 * derives each new place from that record. LoadPlacement restores a stored size and remembers the
 * name under which OnDestroy saves it.
 */
#include "platform/dialogs/XTResizeDialog.h"

#include "platform/settings/RegConfig.h"
#include "platform/windows/Monitors.h"

#include <cmath>

namespace {

const CRegConfig keptSizes("DialogSizes");

CSize ShareOf(CSize change, CXTResizePoint share)
{
    // Rounds halves away from zero: a change of 5 with a share of 0.5 gives 3, and -5 gives -3.
    return {static_cast<int>(std::lround(change.cx * share.x)), static_cast<int>(std::lround(change.cy * share.y))};
}

}  // namespace

const MessageMap CXTResizeDialog::s_messages{&CDialog::s_messages,
                                             {
                                                 {WM_SIZE, &CXTResizeDialog::OnSize},
                                                 {WM_GETMINMAXINFO, &CXTResizeDialog::OnGetMinMaxInfo},
                                                 {WM_DESTROY, &CXTResizeDialog::OnDestroy},
                                             }};

void CXTResizeDialog::SetResize(int id, CXTResizePoint topLeft, CXTResizePoint bottomRight)
{
    SetResize(GetDlgItem(id), topLeft, bottomRight);
}

void CXTResizeDialog::SetResize(const CWnd* control, CXTResizePoint topLeft, CXTResizePoint bottomRight)
{
    if (!HandleOf(control))
        return;
    std::erase_if(m_anchored, [&](const Anchored& entry) { return entry.control == control->m_hWnd; });
    m_anchored.push_back({control->m_hWnd, topLeft, bottomRight, control->GetRectInParent(), GetClientRect().Size()});
}

void CXTResizeDialog::LoadPlacement(cstr name)
{
    m_placementName = name;
    const CRect now = GetWindowRect();
    const CRect screen = MonitorFromRect(now).workArea;
    // The minimum is applied last and wins over the screen. A stored width of 1500 on a work area
    // of 1280 becomes 1280, but 1300 if that is the minimum.
    const int width = std::max(std::min(keptSizes.Load(name, "Width", now.Width()), screen.Width()), m_minSize.cx);
    const int height = std::max(std::min(keptSizes.Load(name, "Height", now.Height()), screen.Height()), m_minSize.cy);
    SetWindowPos(nullptr, 0, 0, width, height, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
}

BOOL CXTResizeDialog::OnInitDialog()
{
    // A size given earlier through SetMinSize is kept.
    if (m_minSize == CSize() && (GetStyle() & WS_THICKFRAME))
        m_minSize = MovedIntoWorkArea(GetWindowRect()).Size();
    return CDialog::OnInitDialog();
}

void CXTResizeDialog::OnSize(UINT type, int cx, int cy)
{
    if (type == SIZE_MINIMIZED)
        return;
    // Walks a copy, so that a SetResize called while a control moves cannot invalidate the loop.
    for (const Anchored& entry : std::vector(m_anchored)) {
        // If the client area grows from 400 to 500, a control with shares 0 and 1 becomes 100
        // wider, and one with 1 and 1 moves by 100.
        const CSize change = CSize(cx, cy) - entry.clientSize;
        if (CWnd* control = FromHandle(entry.control))
            control->MoveWindow({entry.rect.TopLeft() + ShareOf(change, entry.topLeft),
                                 entry.rect.BottomRight() + ShareOf(change, entry.bottomRight)});
    }
}

void CXTResizeDialog::OnGetMinMaxInfo(MINMAXINFO* limits)
{
    limits->ptMinTrackSize = {m_minSize.cx, m_minSize.cy};
}

void CXTResizeDialog::OnDestroy()
{
    // A minimized or maximized window doesn't have the size to be restored, so the stored one
    // stays.
    if (!m_placementName.IsEmpty() && !IsIconic() && !IsZoomed()) {
        keptSizes.Save(m_placementName, "Width", GetWindowRect().Width());
        keptSizes.Save(m_placementName, "Height", GetWindowRect().Height());
    }
    m_anchored.clear();
    CDialog::OnDestroy();
}
