#pragma once

#include "platform/dialogs/Dialog.h"
#include "trade/reports/AccountList.h"

#include <functional>

enum class AccountUse;
enum class TradeAccounts;

// Base of the views that show one account from a list. It asks the broker again whenever something may have changed,
// but sends one query at a time and none while hidden. It follows logins and logouts, and remembers the account chosen
// last, even for a view created later. Derived classes make the queries and show the answers.
class CAccountViewDlg : public CDialog {
public:
    bool ShowAccount(cstr accountId);  // false: the account is not listed

    // null if no account is selected
    const NyTP_ACCOUNT_INFO* GetSelectedAccount() const { return m_accounts.GetSelected(); }
    virtual bool IsQuerying() const = 0;

protected:
    enum class Asker { Program, User };
    static constexpr UINT IDS_LOADING = 40000;  // 資料讀取中..

    CAccountViewDlg(int queryButtonId, AccountUse use)
        : m_queryButtonId(queryButtonId)
        , m_use(use)
    {
    }

    virtual void SwitchService(cstr tsid, bool isOn) = 0;  // lists the accounts of the service
    virtual void SelectAccount(int index) = 0;             // shows the data of the account at `index`; -1: no account
    // returns the code of what is queried, which WM_TRADE_QUERIED passes to other views
    virtual int GetAskedKind() const = 0;
    virtual bool Ask() = 0;  // sends the query; false if that failed, so that no answer will come
    // Returns the reason if the query failed, else an empty text; nullopt if the answer is no longer wanted.
    virtual std::optional<CString> TakeAnswer(LPARAM cookie) = 0;
    virtual void OnUserAnswered(cstr failure) = 0;
    virtual bool HasAnswer() const = 0;
    virtual void ForgetAnswer() = 0;  // removes the answer that is shown, and ends a running query
    virtual void ShowNothing(cstr reason) = 0;

    // Index of the account that the user chose last in such a view, or else of his default account, or else of the
    // first. -1: no account fits.
    int FindUsualAccount(const std::function<bool(const NyTP_ACCOUNT_INFO&)>& isWanted) const;
    void TakeChosenAccount();  // shows the account that the user has just chosen in the list

    void Query(Asker asker);
    void QueryWhenPainted() { m_asksWhenPainted = true; }
    void Forget(cstr reason = {});
    void TellOthers();  // tells other views of this account to ask again, too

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
    bool m_asksAgain = false;        // true: asks again as soon as the running query is answered
    bool m_asksWhenPainted = false;  // true: a query waits until the view is visible
};
