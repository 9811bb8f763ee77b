#include "trade/accounts/MultiAccount.h"

#include "modules/common/Messages.h"
#include "modules/log/Log.h"
#include "modules/login/LoginTypes.h"
#include "modules/trade/logic/DealMgr.h"
#include "services/Session.h"
#include "services/accounts/AccountMgr.h"
#include "services/accounts/TradeSvcAccount.h"
#include "trade/accounts/MultiAccSetDlg.h"
#include "trade/accounts/MultiAccountVertify.h"
#include "trade/mit/TaskMgr.h"

namespace {

constexpr UINT IDD_MULTI_ACCOUNT = 9762;
constexpr int IDC_ADD = 1101, IDC_VERIFY = 1102, IDC_TABLE = 1152;

constexpr UINT IDS_ID = 47801, IDS_NAME = 47802, IDS_DEFAULT = 47803, IDS_KIND = 47804, IDS_ACCOUNT = 47805;
constexpr UINT IDS_CONFIRM_LOGOUT = 37024;  // 確定登出?
constexpr UINT IDS_REMOVE = 47807;          // 移除
constexpr UINT IDS_LOGGING_OUT = 47819;     // 程式將自動登出以啟動多帳號設定
constexpr UINT IDS_NOT_LOGGED_IN = 57602;   // 目前尚未登入，此功能無法使用

enum ColumnIndex { DefaultColumn = 2, RemoveColumn = 5 };

struct Kind {
    int accountKind;
    UINT nameId, tooManyId, missingId;
};

constexpr Kind kinds[] = {
    {AccountKind::Securities, 47808, 47810, 47812},
    {AccountKind::Futures, 47809, 47811, 47813},
    {AccountKind::SubBrokerage, 47814, 47815, 47816},
};

// Lists the users whose IDs the program logs in together. The main ID comes first.
std::vector<const CUserAcc*> UsersInUse()
{
    const CTradeSvcAccount& service = *CTradeSvcAccountVector::FindActiveService();
    std::vector<const CUserAcc*> users;
    for (const CUIDItem& item : GetAccountMgr().GetUIDItems()) {
        if (const CUserAcc* user = service.FindUserAcc(item.uid); user && item.IsInUse())
            users.insert(user->uid == service.GetMainUID() ? users.begin() : users.end(), user);
    }
    return users;
}

}  // namespace

const MessageMap CMultiAccount::s_messages{
    &CDialog::s_messages,
    {
        {Command{IDC_ADD}, &CMultiAccount::OnAddButton},
        {Command{IDC_VERIFY}, &CMultiAccount::OnVertifyButton},
        {Notification{XTP_NM_REPORT_HYPERLINK, IDC_TABLE}, &CMultiAccount::OnRemoveLink},
    }};

CMultiAccount::CMultiAccount(CWnd* owner)
    : CDialog(IDD_MULTI_ACCOUNT, owner)
{
}

BOOL CMultiAccount::OnInitDialog()
{
    CDialog::OnInitDialog();
    m_table.Create(*this, IDC_TABLE,
                   {{IDS_ID, 96}, {IDS_NAME, 110}, {IDS_DEFAULT, 46}, {IDS_KIND, 76}, {IDS_ACCOUNT, 130}, {0, 46}});
    const CAccountMgr& accounts = GetAccountMgr();
    const bool needsVerifying = accounts.GetFileError() != 0 && accounts.GetUIDItems().size() > 1;
    EnableDlgItem(IDC_ADD, !needsVerifying);
    ShowDlgItem(IDC_VERIFY, needsVerifying);

    Defaults stored;
    for (const Kind& kind : kinds)
        stored[kind.accountKind] = accounts.GetDefAccount(IAccountMgr::DefaultTypeOf(kind.accountKind));
    FillList(stored);
    return TRUE;
}

void CMultiAccount::OnOK()
{
    if (!CheckSession())
        return;
    if (const UINT problem = FindProblem()) {
        ShowMessageBoxById(this, problem);
        return;
    }
    CAccountMgr& accounts = GetAccountMgr();
    for (cstr uid : m_removedUids)
        m_needsLogout |= accounts.DelUIDItem(uid);
    Defaults chosen = CheckedDefaults();
    for (const Kind& kind : kinds) {
        const CString type = IAccountMgr::DefaultTypeOf(kind.accountKind);
        if (accounts.GetDefAccount(type) == chosen[kind.accountKind])
            continue;
        accounts.SetDefAccount(type, chosen[kind.accountKind]);
        DealMgr()->SetLastAccount(kind.accountKind, chosen[kind.accountKind]);
        m_needsLogout = true;
    }
    if (m_needsLogout)
        EndWithLogout();
    else
        CDialog::OnOK();
}

void CMultiAccount::OnAddButton()
{
    CMultiAccSetDlg dialog(this);
    dialog.DoModal();
    if (!CheckSession() || !dialog.HasChanged())
        return;
    GetAccountMgr().SaveFile();
    m_needsLogout = true;
    FillList(CheckedDefaults());
    OnOK();
}

void CMultiAccount::OnVertifyButton()
{
    CMultiAccountVertify dialog(this);
    if (!CheckSession() || dialog.DoModal() != IDOK || !CheckSession())
        return;
    if (dialog.IsVerified()) {
        GetAccountMgr().SetVerified();
        return EndWithLogout();
    }
    MainLog().Info("Multi Account - OnVertifyButton(): CMultiAccount Vertify fail. Delete XML File. Logout.");
    GetAccountMgr().RemoveEncipheredFile();
    m_needsLogout = true;
    EndDialog(IDOK);
}

// Removes the row by a posted call, because the table still uses its rows while it handles the click.
void CMultiAccount::OnRemoveLink(NMHDR* notice, LRESULT*)
{
    m_removedUids.insert(m_rows[CAccountTable::RowOf(notice)].uid);
    PostCall(m_hWnd, [this] { FillList(CheckedDefaults()); });
}

// Fills the table. A kind of account without a valid default gets its first account as the default.
void CMultiAccount::FillList(Defaults defaults)
{
    std::vector<const CUserAcc*> users = UsersInUse();
    std::erase_if(users, [&](const CUserAcc* user) { return m_removedUids.contains(user->uid); });
    std::erase_if(defaults, [&](const auto& chosen) {
        return std::ranges::none_of(users, [&](const CUserAcc* user) { return user->FindAccInfo(chosen.second); });
    });

    m_table.ResetContent();
    m_rows.clear();
    for (const CUserAcc* user : users) {
        for (const AccInfo& account : user->accounts) {
            const bool isFirst = &account == &user->accounts.front();
            const auto kind = std::ranges::find(kinds, account.kind, &Kind::accountKind);
            const bool isKnownKind = kind != std::end(kinds);
            CXTPReportRecord& row =
                m_table.AddRow({isFirst ? user->uid : "", isFirst ? NameOfUser(account.displayUid) : "", "",
                                isKnownKind ? LoadString(kind->nameId) : "", account.accountId, ""});
            if (isKnownKind) {
                cstr chosen = defaults.try_emplace(account.kind, account.accountId).first->second;
                CAccountTable::MakeCheckBox(row, DefaultColumn, chosen == account.accountId);
            }
            if (isFirst && user != users.front())
                CAccountTable::MakeLink(row, RemoveColumn, LoadString(IDS_REMOVE));
            m_rows.push_back({user->uid, account.accountId, account.kind});
        }
    }
    m_table.Populate();
}

CMultiAccount::Defaults CMultiAccount::CheckedDefaults()
{
    Defaults defaults;
    for (int row = 0; row < std::ssize(m_rows); ++row) {
        if (m_table.IsChecked(row, DefaultColumn))
            defaults.try_emplace(m_rows[row].accountKind, m_rows[row].accountId);
    }
    return defaults;
}

UINT CMultiAccount::FindProblem()
{
    std::map<int, int> checksByKind;
    for (int row = 0; row < std::ssize(m_rows); ++row)
        checksByKind[m_rows[row].accountKind] += m_table.IsChecked(row, DefaultColumn);
    for (const Kind& kind : kinds) {
        if (const auto checks = checksByKind.find(kind.accountKind);
            checks != checksByKind.end() && checks->second != 1)
            return checks->second == 0 ? kind.missingId : kind.tooManyId;
    }
    return 0;
}

// False when the session has ended while the dialog was open: then nothing can be saved.
bool CMultiAccount::CheckSession()
{
    if (GetLoginState() == ConnState::In)
        return true;
    ShowMessageBoxById(this, IDS_NOT_LOGGED_IN);
    EndDialog(IDCANCEL);
    return false;
}

// Saves the accounts and then logs out, even if saving has failed. The next login reads the accounts from the file.
void CMultiAccount::EndWithLogout()
{
    MainLog().Info("Multi Account - OnOK(): CMultiAccount Save update info. Logout.");
    const bool isSaved = GetAccountMgr().SaveFile();
    // Logging out would drop the touch orders: a user who keeps them gets the new accounts at his next login.
    if (AreTouchOrdersWaiting()) {
        m_needsLogout = AskToDropTouchOrders(this, LoadString(IDS_LOGGING_OUT) + "\n" + LoadString(IDS_CONFIRM_LOGOUT));
    } else {
        m_needsLogout = true;
        if (isSaved)
            ShowMessageBoxById(this, IDS_LOGGING_OUT, MB_ICONINFORMATION);
    }
    EndDialog(IDOK);
}
