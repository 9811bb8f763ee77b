/*
 * Turns a dialog template into an HTML message with one or two buttons. All settings take effect
 * once, in OnInitDialog, so later changes to them do nothing.
 */
#include "ui/html/AnnounceDlg.h"

#include "platform/resources/Resources.h"

namespace {

constexpr int IDC_MESSAGE = 235;
// The server can choose the dialog's size. Within these limits the buttons are always visible.
constexpr CSize SMALLEST{360, 180}, LARGEST{1280, 720};

}  // namespace

CAnnounceDlg::CAnnounceDlg(CWnd* parent, int width, int height, UINT templateId)
    : CXTResizeDialog(templateId, parent)
    , m_size(width, height)
{
}

BOOL CAnnounceDlg::OnInitDialog()
{
    if (m_buttons == Buttons::Close) {
        // The single button is IDOK, moved to the place of the hidden IDCANCEL.
        GetDlgItem(IDOK)->MoveWindow(GetDlgItem(IDCANCEL)->GetRectInParent());
        GetDlgItem(IDCANCEL)->ShowWindow(SW_HIDE);
        SetDlgItemText(IDOK, LoadString(m_closeTextId));
    }
    if (m_comesToTop)
        SetForegroundWindow();
    CXTResizeDialog::OnInitDialog();
    if (!m_message.CreateFromStatic(IDC_MESSAGE, this))
        return FALSE;
    m_message.Set3DBorder(true);
    for (const HWND child : GetChildren())
        SetResize(FromHandle(child), FromHandle(child) == &m_message ? SZ_TOP_LEFT : SZ_BOTTOM_RIGHT, SZ_BOTTOM_RIGHT);
    SetMinSize(SMALLEST);
    // Comes after the resize rules, so that the controls follow the new size. A request for 2000 x
    // 100 gives 1280 x 180.
    if (m_size.cx > 0 && m_size.cy > 0)
        SetWindowPos(nullptr, 0, 0, std::clamp(m_size.cx, SMALLEST.cx, LARGEST.cx),
                     std::clamp(m_size.cy, SMALLEST.cy, LARGEST.cy), SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    CenterWindow();
    if (!m_title.empty())
        SetWindowText(m_title);
    if (!m_html.empty())
        m_message.SetHtmlText(m_html);
    else if (!m_url.empty())
        m_message.SetHtmlUrl(m_url);
    GotoDlgCtrl(GetDlgItem(GetDefID()));
    // FALSE keeps the focus set above; TRUE would let Windows choose it.
    return FALSE;
}
