#pragma once

#include "modules/trade/TradeNotice.h"
#include "platform/dialogs/Dialog.h"
#include "trade/reports/AccountDay.h"
#include "trade/reports/AccountList.h"
#include "trade/reports/AuthMatchReportCtrl.h"
#include "ui/widgets/Buttons.h"

// Sent by a host to its trade view when it shows the view or has changed its layout.
constexpr UINT ID_ACTIVATE_TRADE_VIEW = 6496;

// What both report panes are: a choice of accounts, and the orders and fills of the chosen one. It starts with the
// active service and follows logins and notices by itself. Derived panes say what is shown and where.
class CTradeReportPaneImpl : public CDialog {
public:
    static constexpr int IDC_STATE = 652, IDC_CANCEL_TICKED = 740, IDC_SELECT = 742, IDC_QUERY = 6677;
    static constexpr int IDC_ORDERS = 6947, IDC_FILLS = 6948, IDC_ACCOUNT = 26139;

    void SwitchService(cstr tsid, bool isConnected);
    bool ShowAccount(cstr accountId);  // false: it is not listed
    void FocusRows();

    BOOL PreTranslateMessage(MSG* message) override;

    const NyTP_ACCOUNT_INFO* GetSelectedAccount() const { return m_accounts.GetSelected(); }  // null: none
    ReportMarket GetSelectedMarket() const { return m_market; }
    bool IsQuerying() const { return m_day.IsAsking(); }
    CAuthMatchReportCtrl& GetReport(ReportSide side) { return side == ReportSide::Orders ? m_orders : m_fills; }

protected:
    enum class Asker { Program, User };

    // What derived panes decide
    virtual bool Shows(ReportSide side) const = 0;
    virtual ReportStyle GetReportStyle(ReportSide side) const = 0;
    virtual ReportRowOptions GetRowOptions() const { return {}; }
    virtual void ShowControls() = 0;  // those of its own
    virtual void ArrangeControls() = 0;
    virtual bool ListsAccount(const NyTP_ACCOUNT_INFO& account) const;
    virtual std::optional<ReportMarket> GetPreferredMarket() const { return std::nullopt; }
    virtual void OnMarketChosen() {}  // by a login or by the user, not by the news of another account

    void SelectFirstAccountOfMarket(ReportMarket market);
    bool HasAccountOf(ReportMarket market) const { return FirstAccountOf(market) >= 0; }
    // For PreTranslateMessage. Space ticks the chosen row, Delete cancels its order, Enter lists what its buttons do;
    // a code that is typed goes where those of the page go.
    bool TakeRowKey(const MSG& message);
    void Relayout();
    void ShowDay();
    static CMenu MakeMenu(std::initializer_list<UINT> commands);  // each is its own string
    static CMenu MakeSelectMenu();

    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override;
    void OnOK() override {}
    void OnCancel() override {}
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    void OnPaint();
    void OnQueryButton();

    CCoolBtn m_selectButton;

private:
    // An account with notices that the user has not seen.
    struct PendingAccount {
        int index;
        bool hasNews;
    };

    // Messages
    void OnDestroy();
    void OnSize(UINT type, int cx, int cy);
    void OnTimer(UINT_PTR id);
    void OnLoginEvent(WPARAM kind, LPARAM record);
    void OnTradeNotice(WPARAM kind, LPARAM record);
    void OnQueryDone(WPARAM, LPARAM cookie);
    void OnOthersQueried(WPARAM window, LPARAM marketCode);
    void OnAccountChosen();
    void GoToPendingAccount();
    void OnSelect(UINT command);
    void OnCancelTicked();
    void OnRowButton(ReportButtonNotice* click, LRESULT*);
    void OnFailureClicked(XTP_NM_REPORTRECORDITEM* click, LRESULT*);
    void OnRowDoubleClicked(XTP_NM_REPORTRECORDITEM* click, LRESULT*);

    // Accounts
    void LoadAccounts(bool isConnected);
    bool IsMouseOverRows() const;
    int FirstAccountOf(ReportMarket market) const;  // -1: none
    void SelectAccount(int index);
    void AddPendingAccount(const TradeNotice& notice, bool hasNews);

    // Rows
    void StartQuery(Asker asker);
    void LookUpOrders(const TradeNotice& notice);
    void ShowChange(const NyTP_QUERYORDER_RECORD& record);
    void ShowNothing(cstr reason = {});
    void ShowFailure();
    void CompleteOrder(COrder& order) const;
    void RunCommand(UINT command, const COrder& order);
    void ShowRowMenu(const CXTPReportRow& row);
    void OpenDetail(const COrder& order);

    CAuthMatchReportCtrl m_orders{ReportSide::Orders};
    CAuthMatchReportCtrl m_fills{ReportSide::Fills};
    CAccountList m_accounts;
    CVELIconButton m_stateIcon;

    CString m_tsid;
    NyTP_ACCOUNT_INFO m_lastChosen;  // outlasts a logout
    std::vector<PendingAccount> m_pendingAccounts;
    ReportMarket m_market = ReportMarket::Stock;

    CAccountDay m_day;
    Asker m_asker = Asker::Program;
    bool m_asksAgain = false;        // once the query under way is answered
    bool m_asksWhenPainted = false;  // it was hidden
};
