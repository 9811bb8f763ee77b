/*
 * Picks a random sample of the stored IDs, shows one row for each with a password field, and on OK
 * compares the entries with the stored passwords. The constructor fixes the sample; OnInitDialog
 * and OnOK then walk it by the same row index. The failure count is kept in the user's settings,
 * so it outlives the dialog.
 */
#include "trade/accounts/MultiAccountVertify.h"

#include "app/settings/Config.h"
#include "modules/common/Messages.h"
#include "modules/log/Log.h"
#include "services/Session.h"
#include "services/accounts/AccountMgr.h"

#include <random>

namespace {

constexpr UINT IDD_VERIFY = 9765;
constexpr int IDC_FIRST_ID = 651, IDC_FIRST_PASSWORD = 1121;
constexpr int MOST_IDS = 3, MOST_TRIES = 3;

constexpr UINT IDS_TRY_AGAIN = 47784;       // 驗證失敗%d次，請重新輸入。
constexpr UINT IDS_LAST_TRY = 47785;        // 驗證已失敗%d次，請重新加入多帳號。
constexpr UINT IDS_WRONG_PASSWORD = 60109;  // 密碼錯誤

}  // namespace

CMultiAccountVertify::CMultiAccountVertify(CWnd* owner)
    : CDialog(IDD_VERIFY, owner)
{
    std::vector<CString> further = GetAccountMgr().GetUIDList();
    std::erase_if(further, [](cstr uid) { return EqualsNoCase(uid, GetLoginUser()); });
    // Takes at most MOST_IDS entries: of five IDs three are asked for, of two both. With none
    // left, OnOK finds no problems and counts as verified.
    std::ranges::sample(further, std::back_inserter(m_uids), MOST_IDS, std::mt19937(std::random_device()()));
}

BOOL CMultiAccountVertify::OnInitDialog()
{
    CDialog::OnInitDialog();
    for (int line = 0; line < MOST_IDS; ++line) {
        const bool isUsed = line < std::ssize(m_uids);
        SetDlgItemText(IDC_FIRST_ID + line, isUsed ? m_uids[line] : CString());
        ShowDlgItem(IDC_FIRST_PASSWORD + line, isUsed);
    }
    return TRUE;
}

void CMultiAccountVertify::OnOK()
{
    CString problems;
    for (int line = 0; line < std::ssize(m_uids); ++line) {
        if (Trimmed(GetDlgItemText(IDC_FIRST_PASSWORD + line)) != GetAccountMgr().GetUIDPassword(m_uids[line]))
            problems += m_uids[line] + " " + LoadString(IDS_WRONG_PASSWORD) + "\n";
    }
    m_isVerified = problems.empty();
    const int failures = m_isVerified ? 0 : GetUserReg().Load("Settings", "MultiAccountError", 0) + 1;
    const bool isLastTry = failures >= MOST_TRIES;
    // Success and the last failure both store 0. With 2 stored, another wrong entry makes 3: the
    // dialog closes unverified, and the next one counts from 0.
    GetUserReg().Save("Settings", "MultiAccountError", isLastTry ? 0 : failures);
    if (!m_isVerified) {
        MainLog().Info("Multi Account - OnOK(): CMultiAccountVertify Vertify fail count {}.", failures);
        ShowMessageBox(this, problems + Format(LoadString(isLastTry ? IDS_LAST_TRY : IDS_TRY_AGAIN), failures));
    }
    if (m_isVerified || isLastTry)
        CDialog::OnOK();
}
