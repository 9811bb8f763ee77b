/*
 * Changes a password after checking the entry locally, so that the server is asked only when the
 * old password is right and the new one is well formed. OnInitDialog fits the layout to the notes
 * there are and fills the user list; OnOK runs CheckEntry, sends the change to the quote service
 * or to a trade service, and shows the outcome. The state of the OK button tells OnOK and OnCancel
 * whether a request is under way.
 */
#include "trade/accounts/PswDlg.h"

#include "modules/common/Messages.h"
#include "modules/log/Log.h"
#include "modules/login/Login.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/utility/TextUtil.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/Static.h"
#include "services/Session.h"
#include "services/VelcMgr.h"
#include "services/accounts/TradeSvcAccount.h"

namespace {

constexpr UINT IDD_CHANGE_PASSWORD = 370;
constexpr int IDC_NOTE = 6964, IDC_USER = 670, IDC_ACCOUNT = 651, IDC_BROKERS_NOTICE = 236;
constexpr int IDC_OLD = 6511, IDC_NEW = 6512, IDC_AGAIN = 6513;
constexpr int IDC_OLD_LABEL = 6961;  // the other two follow

constexpr UINT IDS_FIRST_LOGIN = 37064;     // 首次登入更改密碼
constexpr UINT IDS_DIFFERENT = 37072;       // 新密碼與確認密碼不符
constexpr UINT IDS_NOT_CHANGED = 37196;     // 密碼變更失敗
constexpr UINT IDS_CHANGED = 37197;         // 密碼變更成功
constexpr UINT IDS_EMPTY = 37220;           // 密碼不可空白
constexpr UINT IDS_LENGTHS = 38141;         // 密碼長度需介於%d~%d字元之間
constexpr UINT IDS_WRONG_LENGTH = 47485;    // 新密碼長度請設定在%d位~%d位間
constexpr UINT IDS_NOT_LOGGED_IN = 57602;   // 目前尚未登入，此功能無法使用
constexpr UINT IDS_WRONG_PASSWORD = 60109;  // 密碼錯誤

constexpr int PASSWORD_MESSAGE = 10003;
constexpr int NOTICE_HEIGHT = 80;

// Null if the service has no user list. The callers test for this.
const CTradeSvcAccount* UsersOf(int service)
{
    return CTradeSvcAccountVector::FindService(GetMgrNyT2().GetTradeServiceId(service));
}

}  // namespace

const MessageMap CPswDlg::s_messages{&CDialog::s_messages,
                                     {{ControlEvent{CBN_SELCHANGE, IDC_USER}, &CPswDlg::OnUserChange}}};

// The length limits are read once. Without a user list they stay (0, 0), which turns off both the
// note about them and the check in CheckEntry.
CPswDlg::CPswDlg(CWnd* owner, int service, Occasion occasion)
    : CDialog(IDD_CHANGE_PASSWORD, owner)
    , m_service(service)
    , m_occasion(occasion)
    , m_lengths(UsersOf(service) ? DealMgr()->GetPwdSetting(UsersOf(service)->GetTSID()) : std::pair(0, 0))
{
}

BOOL CPswDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    std::vector<CString> notes;
    if (m_occasion == Occasion::FirstLogin) {
        notes.push_back(LoadString(IDS_FIRST_LOGIN));
        GetDlgItemAs<CStatic>(IDC_NOTE)->SetTextColor(GetTheme().state);
    }
    if (m_lengths.first > 0 && m_lengths.second > 0)
        notes.push_back(Format(LoadString(IDS_LENGTHS), m_lengths.first, m_lengths.second));
    SetDlgItemText(IDC_NOTE, Join(notes, "\n"));
    // Must come before ShowBrokersNotice, which places the notice by the position of the OK button
    // after this move.
    if (notes.empty())
        RemoveNote();
    FillUsers();
    ShowBrokersNotice();
    GotoDlgCtrl(GetDlgItem(IDC_OLD));
    // FALSE tells Windows to keep the focus set above, instead of giving it to the first control.
    return FALSE;
}

void CPswDlg::OnOK()
{
    // While a change is being sent the button is disabled, and a second OnOK must not send it
    // again.
    if (!GetDlgItem(IDOK)->IsWindowEnabled() || !CheckEntry())
        return;
    EnableDlgItem(IDOK, false);
    const bool isChanged = m_service == QUOTE_SERVICE ? GetMgrVels().ChangePwd(Typed(IDC_NEW))
                                                      : GetMgrNyT2().ChangePwd(m_service, ChosenUser(), Typed(IDC_NEW));
    EnableDlgItem(IDOK, true);
    if (!isChanged) {
        // The error text comes from the service that was asked. It can be empty, and then a
        // general message stands in for it.
        const CString reason = m_service == QUOTE_SERVICE ? VELSLastError() : GetMgrNyT2().GetLastErrorText();
        Refuse(IDC_NEW, reason.empty() ? LoadString(IDS_NOT_CHANGED) : reason);
        return;
    }
    MainLog().Info("ERRID = {}, strErr = {}", IDS_CHANGED, LoadString(IDS_CHANGED));
    ShowMessageBoxById(this, IDS_CHANGED, MB_ICONINFORMATION);
    CDialog::OnOK();
}

// Ignores Cancel while the broker is changing the password (OK is disabled then): the user would not learn which
// password is valid.
void CPswDlg::OnCancel()
{
    if (GetDlgItem(IDOK)->IsWindowEnabled())
        CDialog::OnCancel();
}

void CPswDlg::OnUserChange()
{
    const CUserAcc* const user = UsersOf(m_service) ? UsersOf(m_service)->FindUserAcc(ChosenUser()) : nullptr;
    const bool hasAccount = user && !user->accounts.empty();
    // Shows the part of the first account's text after the hyphen, or nothing for an ID without
    // accounts.
    SetDlgItemText(IDC_ACCOUNT, hasAccount ? GetSubstringAfter(user->accounts[0].displayText, "-") : CString());
    // Passwords already typed belong to the ID chosen before, so they are cleared.
    for (const int field : {IDC_OLD, IDC_NEW, IDC_AGAIN})
        SetDlgItemText(field, {});
}

void CPswDlg::FillUsers()
{
    CComboBox& box = *GetDlgItemAs<CComboBox>(IDC_USER);
    const CString mainUser = GetLoginUser();
    box.SetCurSel(box.AddString(mainUser));
    // At a first login only the main ID is offered, as it is the one whose password has to change.
    // Otherwise the other IDs that are logged in follow it.
    if (const CTradeSvcAccount* users = UsersOf(m_service); users && m_occasion == Occasion::UsersWish) {
        for (const CUserAcc& user : users->GetUsers()) {
            if (user.isLoggedIn && user.uid != mainUser)
                box.AddString(user.uid);
        }
    }
    box.EnableWindow(box.GetCount() > 1);
    // Selecting an entry from code sends no CBN_SELCHANGE, so the fields are brought up to date by
    // hand.
    OnUserChange();
}

void CPswDlg::RemoveNote()
{
    // The space to close runs from the top of the note to the top of the user box. With these at
    // 10 and 40, all controls move up by 30 and the window gets 30 shorter.
    const int height = GetDlgItemRect(IDC_USER).top - GetDlgItemRect(IDC_NOTE).top;
    for (const HWND child : GetChildren()) {
        CWnd* control = FromHandle(child);
        control->MoveWindow(control->GetRectInParent() - CPoint(0, height));
    }
    ShowDlgItem(IDC_NOTE, false);
    CRect window = GetWindowRect();
    window.bottom -= height;
    MoveWindow(window);
}

// Puts the broker's notice between the fields and the buttons, and moves the buttons down for it.
void CPswDlg::ShowBrokersNotice()
{
    const CRect buttons = GetDlgItemRect(IDOK);
    const CRect note = GetDlgItemRect(IDC_NOTE);
    // The notice starts where the buttons are now. Its right margin equals the note's left one:
    // with a client width of 300 and the note at 12, it ends at 288.
    const CRect place(note.left, buttons.top, GetClientRect().right - note.left, buttons.top + NOTICE_HEIGHT);
    // Without a notice the layout stays as it is. The quote service is not asked for one.
    if (m_service == QUOTE_SERVICE || !m_notice.Show(PASSWORD_MESSAGE, *this, place, IDC_BROKERS_NOTICE))
        return;
    const int growth = NOTICE_HEIGHT + Measure::groupGap;
    // Half of the growth goes to the top and half to the bottom, so the window keeps its centre.
    // The controls keep their place in the client area, and only the two buttons have to move.
    MoveWindow(GetWindowRect().Inflated(0, growth / 2));
    for (const int id : {IDOK, IDCANCEL})
        GetDlgItem(id)->MoveWindow(GetDlgItemRect(id) + CPoint(0, growth));
}

bool CPswDlg::CheckEntry()
{
    if (GetLoginState() != ConnState::In)
        return Refuse(IDC_OLD, LoadString(IDS_NOT_LOGGED_IN));
    for (const int field : {IDC_OLD, IDC_NEW, IDC_AGAIN}) {
        // The labels are numbered in step with the fields: for IDC_NEW, one above IDC_OLD, the
        // label is IDC_OLD_LABEL + 1. Its text starts the message.
        if (Typed(field).empty())
            return Refuse(field, GetDlgItemText(IDC_OLD_LABEL + field - IDC_OLD) + LoadString(IDS_EMPTY));
    }
    if (m_service == QUOTE_SERVICE ? !GetVelcMgr().session.IsPassword(Typed(IDC_OLD))
                                   : !GetMgrNyT2().IsPasswordOf(m_service, ChosenUser(), Typed(IDC_OLD)))
        return Refuse(IDC_OLD, LoadString(IDS_WRONG_PASSWORD));
    if (Typed(IDC_NEW) != Typed(IDC_AGAIN))
        return Refuse(IDC_NEW, LoadString(IDS_DIFFERENT));
    const auto [shortest, longest] = m_lengths;
    // Both limits are allowed lengths: with 6 and 12, passwords of 6 and of 12 characters pass. If
    // either limit is 0, the length is not checked.
    if (const int length = Typed(IDC_NEW).GetLength();
        shortest > 0 && longest > 0 && (length < shortest || length > longest))
        return Refuse(IDC_NEW, Format(LoadString(IDS_WRONG_LENGTH), shortest, longest));
    return true;
}

// Returns false in every case, so that CheckEntry can report a problem and fail in one statement.
bool CPswDlg::Refuse(int field, cstr reason)
{
    ShowMessageBox(this, reason);
    GotoDlgCtrl(GetDlgItem(field));
    return false;
}

CString CPswDlg::ChosenUser() const
{
    return GetDlgItemText(IDC_USER);
}
