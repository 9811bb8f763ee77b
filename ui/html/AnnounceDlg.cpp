#include "ui/html/AnnounceDlg.h"

#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDD_ANNOUNCE = 242;
constexpr UINT IDS_CLOSE = 43704;  // 關閉(&C)

}  // namespace

CAnnounceDlg::CAnnounceDlg(CWnd* parent, int width, int height)
    : CHtmlMessageDlg(IDD_ANNOUNCE, parent)
    , m_closeTextId(IDS_CLOSE)
{
    SetSize(width, height);
}

BOOL CAnnounceDlg::OnInitDialog()
{
    if (m_buttons == Buttons::Close) {
        GetDlgItem(IDOK)->MoveWindow(GetDlgItem(IDCANCEL)->GetRectInParent());
        GetDlgItem(IDCANCEL)->ShowWindow(SW_HIDE);
        SetDlgItemText(IDOK, LoadString(m_closeTextId));
    }
    if (m_comesToTop)
        SetForegroundWindow();
    return CHtmlMessageDlg::OnInitDialog();
}
