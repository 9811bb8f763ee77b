#pragma once

#include "modules/trade/TradeNotice.h"
#include "platform/controls/ToolTipCtrl.h"
#include "trade/reports/AccountDay.h"
#include "trade/reports/AccountViewDlg.h"
#include "trade/reports/AuthMatchReportCtrl.h"
#include "ui/widgets/Buttons.h"

// Sent to a trade view by the window that contains it, when the view is shown or its layout has changed.
constexpr UINT ID_ACTIVATE_TRADE_VIEW = 6496;

// CTradeReportPaneImpl: base of the panes that show an account's orders and fills, with a list to choose the account.
// It begins with the active service, and follows logins and notices itself. Derived classes decide what is shown, and
// where.
class CTradeReportPaneImpl : public CAccountViewDlg {
public:
    static constexpr int IDC_STATE = 652, IDC_CANCEL_TICKED = 740, IDC_SELECT = 742, IDC_QUERY = 6677;
    static constexpr int IDC_ORDERS = 6947, IDC_FILLS = 6948, IDC_ACCOUNT = 26139;

    void SwitchService(cstr tsid, bool isConnected) override;
    void FocusRows();

    BOOL PreTranslateMessage(MSG* message) override;

    ReportMarket GetSelectedMarket() const { return m_market; }
    bool IsQuerying() const override { return m_day.IsAsking(); }
    CAuthMatchReportCtrl& GetReport(ReportSide side) { return side == ReportSide::Orders ? m_orders : m_fills; }

protected:
    CTradeReportPaneImpl();
    ~CTradeReportPaneImpl() override;

    // Overridden by derived panes
    virtual bool Shows(ReportSide side) const = 0;
    virtual ReportStyle GetReportStyle(ReportSide side) const = 0;
    virtual ReportRowOptions GetRowOptions() const { return {}; }
    virtual void ShowControls() = 0;  // shows the controls of the derived pane
    virtual void ShowNews() {}        // called when the number of new orders in other accounts has changed
    virtual void ArrangeControls() = 0;
    virtual bool ListsAccount(const NyTP_ACCOUNT_INFO& account) const;
    virtual std::optional<ReportMarket> GetPreferredMarket() const { return std::nullopt; }
    // Called when the market has changed by a login or by the user, but not by news of another account.
    virtual void OnMarketChosen() {}

    void SelectAccountOfMarket(ReportMarket market);
    bool HasAccountOf(ReportMarket market) const { return UsualAccountOf(market) >= 0; }
    int CountNewsOf(ReportMarket market) const;  // number of new orders in accounts that are not shown now
    // Handles the keys of the table: Space ticks the selected row, Delete cancels its order, and Enter shows a menu
    // with the commands of its buttons. A typed code goes to the order bar or to the page's symbol box. Call this from
    // PreTranslateMessage.
    bool TakeRowKey(const MSG& message);
    void Relayout();
    void ShowDay();
    // Creates a menu. The text of each entry is the string with the command's number.
    static CMenu MakeMenu(std::initializer_list<UINT> commands);
    static CMenu MakeSelectMenu();

    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    CCoolBtn m_selectButton;

private:
    // Messages
    void OnSize(UINT type, int cx, int cy);
    void OnTimer(UINT_PTR id);
    void OnTradeNotice(WPARAM kind, LPARAM record);
    void OnOrdersSettled(const OrderArray* orders);
    void OnAccountChosen();
    void GoToPendingAccount();
    void OnSelect(UINT command);
    void OnCancelTicked();
    void UpdateButtons();
    void OnRowButton(ReportButtonNotice* click, LRESULT*);
    void OnFailureClicked(XTP_NM_REPORTRECORDITEM* click, LRESULT*);
    void OnRowDoubleClicked(XTP_NM_REPORTRECORDITEM* click, LRESULT*);
    void OnRowRightClicked(XTP_NM_REPORTRECORDITEM* click, LRESULT*);

    // Functions for the list of accounts.
    void LoadAccounts(bool isConnected);
    bool IsInUse() const;
    bool IsLeftToOtherFrame(cstr accountId);
    int UsualAccountOf(ReportMarket market) const;  // the account to show for this market; -1: there is none
    void SelectAccount(int index) override;
    void AddPendingAccount(const TradeNotice& notice, bool hasNews);
    void DropPendingAccount(int index);

    // Functions for the query to the broker.
    int GetAskedKind() const override { return GetMarketCode(m_market); }
    bool Ask() override;
    std::optional<CString> TakeAnswer(LPARAM cookie) override;
    void OnUserAnswered(cstr failure) override;
    bool HasAnswer() const override { return m_day.IsKnown(); }
    void ForgetAnswer() override { m_day.Forget(); }

    // Functions for the rows of the tables.
    void LookUpOrders(const TradeNotice& notice);
    void ShowChanges(std::span<const NyTP_QUERYORDER_RECORD> records);
    void ShowNothing(cstr reason) override;
    void ShowFailure();
    void CompleteOrder(COrder& order) const;
    void RunCommand(UINT command, const COrder& order);
    // returns the rectangles of the texts that name `orders`
    std::vector<CRect> GetPlaces(const std::vector<COrder>& orders) const;
    void ShowRowMenu(COrder order, CPoint screenPoint);  // `order` is a copy: its row may go while the menu is open
    void OpenDetail(const COrder& order);

    static inline std::set<CTradeReportPaneImpl*> s_panes;

    CAuthMatchReportCtrl m_orders{ReportSide::Orders};
    CAuthMatchReportCtrl m_fills{ReportSide::Fills};
    CVELIconButton m_stateIcon;
    CToolTipCtrl m_stateTip;

    // PendingAccount: an account with changes that the user has not seen, and the orders that have changed.
    struct PendingAccount {
        int index;
        std::set<CString> orders{};
    };
    std::vector<PendingAccount> m_pendingAccounts;
    ReportMarket m_market = ReportMarket::Stock;

    CAccountDay m_day;
};
