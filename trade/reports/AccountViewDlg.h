#pragma once

#include "platform/dialogs/Dialog.h"
#include "trade/reports/AccountList.h"

#include <functional>

enum class AccountUse;
enum class TradeAccounts;

// A view of one account out of a list. It asks the broker again whenever something may have changed, with one query
// under way at a time, and none while nobody sees it. It follows logins, and comes back to the account that was chosen
// last, also in a former view. Derived views say what is asked and show the answer.
class CAccountViewDlg : public CDialog {
public:
    bool ShowAccount(cstr accountId);  // false: the account is not listed

    const NyTP_ACCOUNT_INFO* GetSelectedAccount() const { return m_accounts.GetSelected(); }  // null: none
    virtual bool IsQuerying() const = 0;

protected:
    enum class Asker { Program, User };
    static constexpr UINT IDS_LOADING = 40000;  // 資料讀取中..

    CAccountViewDlg(int queryButtonId, AccountUse use)
        : m_queryButtonId(queryButtonId)
        , m_use(use)
    {
    }

    // For derived views to decide
    virtual void SwitchService(cstr tsid, bool isOn) = 0;          // lists its accounts
    virtual void SelectAccount(int index) = 0;                     // -1: none
    virtual int GetAskedKind() const = 0;                          // the kind of account, as in WM_TRADE_QUERIED
    virtual bool Ask() = 0;                                        // false: no answer will come
    virtual std::optional<CString> TakeAnswer(LPARAM cookie) = 0;  // why it failed; nullopt: not awaited any more
    virtual void OnUserAnswered(cstr failure) = 0;
    virtual bool HasAnswer() const = 0;
    virtual void ForgetAnswer() = 0;  // gives up the query under way, too
    virtual void ShowNothing(cstr reason) = 0;

    // The account that the user chose last in such a view, else his default, else the first; -1: none.
    int FindUsualAccount(const std::function<bool(const NyTP_ACCOUNT_INFO&)>& isWanted) const;
    void TakeChosenAccount();  // takes the account that the user chose in the list

    void Query(Asker asker);
    void QueryWhenPainted() { m_asksWhenPainted = true; }
    void Forget(cstr reason = {});
    void TellOthers();  // tells views of the same account

    BOOL OnInitDialog() override;
    void OnOK() override {}
    void OnCancel() override {}
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    void OnDestroy();
    void OnQueryButton();
    virtual void OnOtherUser();

    CAccountList m_accounts;
    CString m_tsid;

private:
    // Messages
    void OnPaint();
    void OnQueryDone(WPARAM, LPARAM cookie);
    void OnOthersQueried(WPARAM window, LPARAM accountKind);
    void OnTradeAccounts(TradeAccounts news, const char* tsid);

    const int m_queryButtonId;
    const AccountUse m_use;
    Asker m_asker = Asker::Program;
    bool m_asksAgain = false;        // asks again once the query under way is answered
    bool m_asksWhenPainted = false;  // the view was hidden when it wanted to ask
};
