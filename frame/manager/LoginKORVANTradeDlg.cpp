/*
 * Runs a broker login by personal ID or by branch and account, and keeps the TradeLogin profile in
 * step with it. OnInitDialog fills the fields from the profile; ReadEntry checks what was typed,
 * stores the name in the profile and builds the login data from there; a newly typed password is
 * stored only in OnAccepted. m_isByAccount, fixed in the constructor, selects the labels, the
 * profile fields and the checks. The handlers of the two boxes keep one rule: remembering the
 * password implies remembering the user.
 */
#include "frame/manager/LoginKORVANTradeDlg.h"

#include "app/UrlMacros.h"
#include "app/settings/VersionInfo.h"
#include "modules/common/Messages.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/xml/XmlDoc.h"
#include "platform/controls/Static.h"
#include "services/VelcMgr.h"
#include "ui/html/Browser.h"

namespace {

constexpr UINT IDD_TRADE_LOGIN = 425;
constexpr int IDC_USER_LABEL = 654, IDC_USER = 1124, IDC_PASSWORD = 1123;
constexpr int IDC_REMEMBER_USER = 1216, IDC_REMEMBER_PASSWORD = 1217, IDC_SIMULATION = 1220;
constexpr int IDC_STATUS = 6535, IDC_BANNER = 6537, IDC_MESSAGE = 1122, IDC_RIGHT_PANEL = 9610;

constexpr UINT IDS_ID_LABEL = 51268;          // 身分證號:
constexpr UINT IDS_ACCOUNT_LABEL = 51269;     // 帳    號:
constexpr UINT IDS_ENTER_ID = 59387;          // 請輸入身分證號
constexpr UINT IDS_ENTER_PASSWORD = 59388;    // 請輸入密碼
constexpr UINT IDS_REMEMBER_ACCOUNT = 59392;  // 記住帳號
constexpr UINT IDS_ENTER_ACCOUNT = 59394;     // 請輸入帳號
constexpr UINT IDS_WIDE_LETTERS = 59403;      // 欄位輸入全形文字
constexpr UINT IDS_REMEMBER_ID = 59404;       // 記住身分證

constexpr int LOGIN_MESSAGE = 10002, RIGHT_MESSAGE = 20002;
constexpr int RIGHT_PANEL_WIDTH = 390;
constexpr int USUAL_LONGEST_PASSWORD = 20;
constexpr int BRANCH_LETTERS = 4, ACCOUNT_LETTERS = 11;
constexpr int SIMULATION_ALWAYS = 8, SIMULATION_BY_CHOICE = 16;

using Profile = CTradeLoginProfile;

}  // namespace

const MessageMap CLoginKORVANTradeDlg::s_messages{
    &CLoginDlgBase::s_messages,
    {
        {WM_SETCURSOR, &CLoginKORVANTradeDlg::OnSetCursor},
        {ControlEvent{EN_CHANGE, IDC_USER}, &CLoginKORVANTradeDlg::OnUserTyped},
        {Command{IDC_REMEMBER_USER}, &CLoginKORVANTradeDlg::OnRememberAccount},
        {Command{IDC_REMEMBER_PASSWORD}, &CLoginKORVANTradeDlg::OnRememberPassword},
        {Command{IDC_BANNER}, &CLoginKORVANTradeDlg::OnBannerClicked},
    }};

// A launched ID is a personal ID, so it forces login by ID even when the profile prefers the
// account. The condition reads the member m_launchedId, because the parameter has been moved from
// by then; this relies on m_launchedId being declared before m_isByAccount.
CLoginKORVANTradeDlg::CLoginKORVANTradeDlg(CWnd* owner, CString launchedId)
    : CLoginDlgBase(IDD_TRADE_LOGIN, owner, {IDC_USER, IDC_PASSWORD, IDC_STATUS, IDC_REMEMBER_PASSWORD})
    , m_launchedId(std::move(launchedId))
    , m_isByAccount(m_launchedId.empty() && GetUserProfile().TradeLogin.Method == Profile::ByAccount)
{
}

std::optional<NyTP_LOGIN_INFO> CLoginKORVANTradeDlg::ReadEntry()
{
    if (!CheckEntry())
        return std::nullopt;
    // Must come before ToLoginInfo, which builds the entry from the profile. The typed password is
    // passed separately, since the profile does not hold it yet. An entry that fails the check
    // leaves the profile untouched.
    StoreLoginInput();
    NyTP_LOGIN_INFO entry = GetUserProfile().TradeLogin.ToLoginInfo(Typed(IDC_PASSWORD));
    entry.isSimulation = IsDlgButtonChecked(IDC_SIMULATION);
    return entry;
}

void CLoginKORVANTradeDlg::OnAccepted()
{
    GetUserProfile().TradeLogin.SetPassword(Typed(IDC_PASSWORD));
}

void CLoginKORVANTradeDlg::OnRefused(const LoginFailure& failure)
{
    // Other failures show no message here and leave the typed password in the field for another
    // try.
    if (!failure.isBrokersRefusal)
        return;
    ShowMessageBox(this, failure.reason);
    SetDlgItemText(IDC_PASSWORD, {});
    GotoDlgCtrl(GetDlgItem(IDC_PASSWORD));
}

BOOL CLoginKORVANTradeDlg::OnInitDialog()
{
    CLoginDlgBase::OnInitDialog();
    InitBrokerBanner();
    ShowBrokerMessages();
    ShowSimulationOption();
    const int longest = DealMgr()->GetPwdSetting().second;
    m_password.SubclassDlgItem(IDC_PASSWORD, this);
    // A longest length of zero or less counts as not given, and 20 applies instead.
    m_password.SetLimitText(longest > 0 ? longest : USUAL_LONGEST_PASSWORD);
    // Moves the password behind the user name in the tab order; the boxes beside them come after that.
    m_password.SetWindowPos(GetDlgItem(IDC_USER), 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
    FillSavedLogin();
    // FALSE keeps Windows from moving the focus to the first control, so a focus set during the
    // steps above stays.
    return FALSE;
}

LRESULT CLoginKORVANTradeDlg::OnSetCursor(CWnd* window)
{
    if (window != GetDlgItem(IDC_BANNER) || DealMgr()->GetConfigObject().homePage.empty())
        return Default();
    // The hand appears only over a banner that has a home page to open. Returning TRUE ends the
    // handling; otherwise the default would set its own cursor again.
    SetCursor(LoadCursor(IDC_HAND));
    return TRUE;
}

// Forgetting the user also forgets the password. CheckDlgButton sends no click message, so this
// and OnRememberPassword cannot set each other off.
void CLoginKORVANTradeDlg::OnRememberAccount()
{
    if (!IsDlgButtonChecked(IDC_REMEMBER_USER))
        CheckDlgButton(IDC_REMEMBER_PASSWORD, false);
}

void CLoginKORVANTradeDlg::OnRememberPassword()
{
    if (IsDlgButtonChecked(IDC_REMEMBER_PASSWORD))
        CheckDlgButton(IDC_REMEMBER_USER, true);
}

void CLoginKORVANTradeDlg::OnBannerClicked()
{
    IEBrowser(ExpandUrlMacros(DealMgr()->GetConfigObject().homePage), {}, GetAppTitle());
}

void CLoginKORVANTradeDlg::InitBrokerBanner()
{
    SetWindowText(GetAppTitle());
    if (CBitmap banner; banner.LoadFromMemory(NyTLoadBitmap(DealMgr()->GetActServiceTSID())))
        GetDlgItemAs<CStatic>(IDC_BANNER)->SetBitmap(banner);
}

// Shows the broker's messages on the right. The dialog becomes wider only when there are any.
void CLoginKORVANTradeDlg::ShowBrokerMessages()
{
    m_message.Show(LOGIN_MESSAGE, *this, GetDlgItemRect(IDC_MESSAGE), IDC_MESSAGE);
    const CRect client = GetClientRect();
    // The panel starts where the client area now ends: a client 400 wide gives 400 to 790. It
    // comes into view when the window is inflated by 195 on both sides, which adds the 390 and
    // keeps the dialog centred where it was.
    const CRect right(client.right, client.top, client.right + RIGHT_PANEL_WIDTH, client.bottom);
    if (m_rightPanel.Show(RIGHT_MESSAGE, *this, right, IDC_RIGHT_PANEL))
        MoveWindow(GetWindowRect().Inflated(RIGHT_PANEL_WIDTH / 2, 0));
}

// With 16 the box is visible and starts unchecked, so the user decides. With 8 it is hidden but
// checked, and ReadEntry still reads it, so the login is a simulation. Other values, or settings
// that do not load (taken as 0), leave it hidden and unchecked.
void CLoginKORVANTradeDlg::ShowSimulationOption()
{
    CXmlDoc defaults;
    const bool hasDefaults = defaults.LoadString(DealMgr()->GetConfigExtraXml({}, "TradeDefault")).has_value();
    const int option = hasDefaults ? defaults.GetRoot().attribute("EnableSim").as_int() : 0;
    ShowDlgItem(IDC_SIMULATION, option == SIMULATION_BY_CHOICE);
    CheckDlgButton(IDC_SIMULATION, option == SIMULATION_ALWAYS);
}

void CLoginKORVANTradeDlg::FillSavedLogin()
{
    const Profile& saved = GetUserProfile().TradeLogin;
    const bool remembersUser = m_isByAccount ? saved.RemAcc : saved.RemPID;
    const bool remembersPassword = m_isByAccount ? saved.KeepAccPass : saved.KeepPass;
    SetDlgItemText(IDC_USER_LABEL, LoadString(m_isByAccount ? IDS_ACCOUNT_LABEL : IDS_ID_LABEL));
    SetDlgItemText(IDC_REMEMBER_USER, LoadString(m_isByAccount ? IDS_REMEMBER_ACCOUNT : IDS_REMEMBER_ID));
    CheckDlgButton(IDC_REMEMBER_USER, remembersUser);
    CheckDlgButton(IDC_REMEMBER_PASSWORD, remembersPassword);

    // Joins the two parts that StoreLoginInput has split, so the user sees the whole name again.
    // What is not remembered stays empty.
    const CString user = !remembersUser ? "" : m_isByAccount ? saved.BID + saved.IVACNO : saved.PID + saved.LoginSerial;
    const CString password = !remembersPassword ? "" : m_isByAccount ? saved.Password : saved.PIDPassword;
    // The saved password is filled in only if the launched ID equals the remembered user, apart
    // from case. For another ID it stays empty, so that one user's password is not offered with
    // another's name.
    if (m_launchedId.empty() || EqualsNoCase(m_launchedId, user))
        FillCredentials(user, password);
    else
        FillCredentials(m_launchedId, {});
}

bool CLoginKORVANTradeDlg::CheckEntry()
{
    // Shows the message, moves to the field at fault and returns false, so that a check can end
    // with its result.
    const auto refuse = [this](int field, UINT textId) {
        ShowMessageBoxById(this, textId);
        GotoDlgCtrl(GetDlgItem(field));
        return false;
    };
    // A set high bit marks a byte outside ASCII, as in full-width digits. Only accounts are tested
    // for this.
    if (m_isByAccount && std::ranges::any_of(Typed(IDC_USER), [](char byte) { return byte & 0x80; }))
        return refuse(IDC_USER, IDS_WIDE_LETTERS);
    if (Typed(IDC_USER).empty())
        return refuse(IDC_USER, m_isByAccount ? IDS_ENTER_ACCOUNT : IDS_ENTER_ID);
    return !Typed(IDC_PASSWORD).empty() || refuse(IDC_PASSWORD, IDS_ENTER_PASSWORD);
}

// Stores how the user logs in, and his name. The password is stored later, after the broker has accepted it.
void CLoginKORVANTradeDlg::StoreLoginInput()
{
    Profile& saved = GetUserProfile().TradeLogin;
    // Must be taken before the fields below are overwritten: the last line compares the new name
    // with this old one.
    const NyTP_LOGIN_INFO before = saved.ToLoginInfo(saved.GetPassword());
    CString user = ToUpper(Typed(IDC_USER));
    saved.Method = m_isByAccount ? Profile::ByAccount : Profile::ById;
    if (m_isByAccount) {
        // Zeros are added at the end up to 11 letters: "1234567" becomes "12345670000", which
        // splits into BID "1234" and IVACNO "5670000". Longer input is not cut.
        user.resize(std::max(user.GetLength(), ACCOUNT_LETTERS), '0');
        saved.BID = user.Left(BRANCH_LETTERS);
        saved.IVACNO = user.Mid(BRANCH_LETTERS);
    } else {
        // "ABC-2" gives PID "ABC" and LoginSerial "-2"; the hyphen stays with the serial, so
        // joining both restores the input. Without a hyphen, find returns npos, PID takes
        // everything and the serial is empty.
        saved.PID = user.substr(0, user.find('-'));
        saved.LoginSerial = user.Mid(saved.PID.GetLength());
    }
    (m_isByAccount ? saved.RemAcc : saved.RemPID) = IsDlgButtonChecked(IDC_REMEMBER_USER);
    (m_isByAccount ? saved.KeepAccPass : saved.KeepPass) = IsDlgButtonChecked(IDC_REMEMBER_PASSWORD);
    // The same user keeps his earlier password until the broker has answered. Another user gets an
    // empty one, so the old password is never stored under the new name.
    saved.SetPassword(user == before.loginName ? before.password : CSecret());
}
