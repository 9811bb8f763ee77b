#pragma once

#include "modules/trade/logic/AskAgain.h"
#include "modules/trade/logic/WindowQuery.h"
#include "trade/reports/AccountViewDlg.h"
#include "ui/report/ReportHeaders.h"
#include "ui/report/VeltReportCtrl.h"
#include "ui/widgets/Buttons.h"

class ITSObject;
struct COrder;

// An account query with a list to choose the account. It shows the broker's answer, and asks again when a notice says
// that something has changed. Derived classes make the request and show the answer.
class CAccountQueryDlg : public CAccountViewDlg {
public:
    static constexpr int IDC_CONTENT = 665, IDC_ACCOUNT = 670, IDC_SELECT = 741, IDC_QUERY = 743, IDC_STYLE = 745;

    BOOL Create(CWnd* parent) { return CDialog::Create(m_templateId, parent); }  // creates the dialog hidden

    void QueryAccount(const NyTP_ACCOUNT_INFO& account);  // lists only this account, until the next login
    void CancelQuery();  // ends a running query; the view asks again when it is next painted

    bool IsQuerying() const override { return m_query.IsUnderWay(); }

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    // Lists the accounts of `accountKinds`, and starts with one of the first kind.
    CAccountQueryDlg(UINT templateId, std::vector<int> accountKinds);

    // Derived views override these functions. MakeRequest makes the query for the broker; null: there is nothing to
    // ask.
    virtual TSRequestPtr MakeRequest(ITSObject* service) = 0;
    // shows the broker's answer; false: it says that the query failed
    virtual bool ShowResult(const ITSResult& result) = 0;
    virtual void OnAccountChanged() {}
    virtual void OnNews() { QueryAuto(); }  // called after a notice that the account has changed

    void QueryAuto() { Query(Asker::Program); }
    bool HasAnswer() const override { return m_result != nullptr; }
    void ShowResultAgain();
    void ArrangeControls();
    COrder NewOrder() const;  // an empty order of this service, for importing a record of the answer
    void AddAccountTo(COrder& order) const;

    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnSize(UINT type, int cx, int cy);
    void OnTradeNotify(WPARAM kind, LPARAM record);
    void OnSelchangeAccount();

    void SwitchService(cstr tsid, bool isOn) override;
    void SelectAccount(int index) override;
    int GetAskedKind() const override { return GetSelectedAccount()->kind; }
    bool Ask() override;
    std::optional<CString> TakeAnswer(LPARAM cookie) override;
    void OnUserAnswered(cstr failure) override;
    void ForgetAnswer() override;

    void ListAccounts(const std::vector<NyTP_ACCOUNT_INFO>& accounts);

    const UINT m_templateId;
    const std::vector<int> m_accountKinds;

    CWindowQuery m_query;
    TSResultPtr m_result;  // the answer that is shown
};

// CGridQueryDlg: an account query whose answer is a table. A click on a link in it fills the order form with the order
// that closes the position.
class CGridQueryDlg : public CAccountQueryDlg {
public:
    CVeltReportCtrl& GetReport() { return m_report; }

protected:
    struct Choice {
        int type;
        UINT textId;
    };

    using CAccountQueryDlg::CAccountQueryDlg;

    virtual bool AddRecords(const ITSResult& result) = 0;
    virtual void PrepareCloseOrder(int /*item*/, COrder&) const {}
    virtual UINT GetNothingToCloseText() const;  // text for the user if PrepareCloseOrder leaves a quantity of 0
    // sets up the table's columns; called after a change of account, list type or style
    virtual void InstallColumns() = 0;

    void SetChoices(std::span<const Choice> choices);  // fills the menu of the select button; the first is chosen
    int GetType() const { return m_type; }
    void SetColumns(std::span<const PelmFieldReport> columns, std::span<const int> summaryItems = {});
    void FitColumns();        // fits the column widths and repaints
    void Watch(cstr symbol);  // subscribes to the symbol's quotes until the rows are replaced

    bool ShowResult(const ITSResult& result) override;
    void ShowNothing(cstr reason) override;
    void OnAccountChanged() override { InstallColumns(); }
    void OnNews() override;
    void DoDataExchange(CDataExchange* exchange) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    bool m_showsAllColumns = false;

private:
    // Messages
    void OnDestroy();
    void OnTimer(UINT_PTR id);
    void OnSelect(UINT command);
    void OnUpdateSelect(CCmdUI* item);
    void OnStyle();
    void OnReportHyperlink(XTP_NM_REPORTRECORDITEM* click, LRESULT*);
    void OnRightClick(XTP_NM_REPORTRECORDITEM* click, LRESULT*);

    void ShowRows();
    void Rearrange();

    CVeltReportCtrl m_report;
    CCoolBtn m_btnSelect;
    int m_type = 0;
    std::vector<CString> m_watched;
    CAskAgain m_askAgain;
};
