#include "frame/manager/PswDlg.h"

#include "modules/common/Messages.h"
#include "modules/login/Login.h"
#include "platform/controls/ComboBox.h"
#include "services/Session.h"
#include "services/VelcMgr.h"

namespace {

constexpr UINT IDD_CHANGE_PASSWORD = 370;
constexpr int IDC_NOTE = 6964, IDC_USER = 670;
constexpr int IDC_OLD = 6511, IDC_NEW = 6512, IDC_AGAIN = 6513;
constexpr int IDC_OLD_LABEL = 6961;  // the other two follow
constexpr int IDC_TRADE_ACCOUNT = 651;

constexpr UINT IDS_FIRST_LOGIN = 37064;     // 首次登入更改密碼
constexpr UINT IDS_DIFFERENT = 37072;       // 新密碼與確認密碼不符
constexpr UINT IDS_NOT_CHANGED = 37196;     // 密碼變更失敗
constexpr UINT IDS_CHANGED = 37197;         // 密碼變更成功
constexpr UINT IDS_EMPTY = 37220;           // 密碼不可空白
constexpr UINT IDS_NOT_LOGGED_IN = 57602;   // 目前尚未登入，此功能無法使用
constexpr UINT IDS_WRONG_PASSWORD = 60109;  // 密碼錯誤

}  // namespace

CPswDlg::CPswDlg(CWnd* owner)
    : CDialog(IDD_CHANGE_PASSWORD, owner)
{
}

BOOL CPswDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    if (GetMgrVels().IsPasswordChangeDemanded())
        SetDlgItemText(IDC_NOTE, LoadString(IDS_FIRST_LOGIN));
    CComboBox& user = *GetDlgItemAs<CComboBox>(IDC_USER);
    user.SetCurSel(user.AddString(GetUserProfile().Name));
    user.EnableWindow(FALSE);
    ShowDlgItem(IDC_TRADE_ACCOUNT, false);
    GotoDlgCtrl(GetDlgItem(IDC_OLD));
    return FALSE;
}

void CPswDlg::OnOK()
{
    const auto typed = [this](int field) { return Trimmed(GetDlgItemText(field)); };
    if (GetLoginState() != ConnState::In)
        return Refuse(IDC_OLD, LoadString(IDS_NOT_LOGGED_IN));
    for (const int field : {IDC_OLD, IDC_NEW, IDC_AGAIN}) {
        if (typed(field).empty())
            return Refuse(field, GetDlgItemText(IDC_OLD_LABEL + field - IDC_OLD) + LoadString(IDS_EMPTY));
    }
    if (typed(IDC_OLD) != GetUserProfile().Password)
        return Refuse(IDC_OLD, LoadString(IDS_WRONG_PASSWORD));
    if (typed(IDC_NEW) != typed(IDC_AGAIN))
        return Refuse(IDC_NEW, LoadString(IDS_DIFFERENT));
    if (!GetMgrVels().ChangePwd(typed(IDC_NEW)))
        return Refuse(IDC_NEW, VELSLastError().empty() ? LoadString(IDS_NOT_CHANGED) : VELSLastError());

    ShowMessageBoxById(this, IDS_CHANGED, MB_ICONINFORMATION);
    CDialog::OnOK();
}

void CPswDlg::Refuse(int field, cstr reason)
{
    ShowMessageBox(this, reason);
    GotoDlgCtrl(GetDlgItem(field));
}
