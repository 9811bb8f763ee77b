#pragma once

#include "modules/alerts/AlertData.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/ListCtrl.h"
#include "platform/dialogs/XTResizeDialog.h"

// The triggered alerts of a day, newest first: today's as they come, those of earlier days from their files. Modeless;
// closing only hides the window. The day's store must outlive this object.
class CAlertHistoryDlg : public CXTResizeDialog, private IKeloSymbolAlertDataEvent {
public:
    explicit CAlertHistoryDlg(const IAlertMgr& manager);
    ~CAlertHistoryDlg() override;

    BOOL Create(CWnd* frame);
    void ShowToday();

protected:
    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override;
    void OnOK() override { OnOpenSymbol(); }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnDayChosen();
    void OnOpenSymbol();
    void OnSetup();
    void OnAlertOrder();
    void OnCustomDraw(NMLVCUSTOMDRAW* cell);

    // Overrides of IKeloSymbolAlertDataEvent
    void OnAlert(const SharedAlert& alert) override;
    void OnReset() override;

    int GetChosenDay() const { return static_cast<int>(m_days.GetItemData(m_days.GetCurSel())); }
    void AddRow(SharedAlert alert);
    void EnableButtons();
    SharedAlert GetAlertAt(int row) const;  // the alert in this row of the list; null: there is no such row
    SharedAlert GetChosenAlert() const { return GetAlertAt(m_list.GetNextItem(-1, LVNI_SELECTED)); }

    const IAlertMgr& m_manager;
    IKeloSymbolAlertData& m_store;
    std::vector<SharedAlert> m_shown;  // the alerts of the chosen day, oldest first
    CComboBox m_days;
    CListCtrl m_list;
};
