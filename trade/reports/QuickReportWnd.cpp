/*
 * Fills a plain window with one report pane, which reads its layout from the settings kept here.
 */
#include "trade/reports/QuickReportWnd.h"

const MessageMap CQuickReportWnd::s_messages{&CWnd::s_messages,
                                             {
                                                 {WM_CREATE, &CQuickReportWnd::OnCreate},
                                                 {WM_SIZE, &CQuickReportWnd::OnSize},
                                             }};

void CQuickReportWnd::SetLayout(int layout)
{
    // Assigned in place, since the pane holds a reference to this object. Settings from the former
    // layout are cleared first.
    m_settings = {};
    m_settings.SetLayout(layout);
    m_pane.SendMessage(WM_COMMAND, ID_ACTIVATE_TRADE_VIEW);
}

void CQuickReportWnd::OnServiceChanged()
{
    if (m_pane.GetSafeHwnd())
        m_pane.OnServiceChanged();
}

int CQuickReportWnd::OnCreate(CREATESTRUCT* cs)
{
    return CWnd::OnCreate(cs) == -1 || !m_pane.Create(this) ? -1 : 0;
}

void CQuickReportWnd::OnSize(UINT, int cx, int cy)
{
    // The pane is created hidden, so SWP_SHOWWINDOW makes it appear at the first size that isn't
    // empty.
    if (cx > 0 && cy > 0)
        m_pane.SetWindowPos(nullptr, 0, 0, cx, cy, SWP_SHOWWINDOW | SWP_NOZORDER | SWP_NOACTIVATE);
}
