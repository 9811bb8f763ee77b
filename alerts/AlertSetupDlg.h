#pragma once

#include "modules/alerts/AlertMgrInterface.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/ListCtrl.h"
#include "platform/dialogs/Dialog.h"
#include "ui/widgets/FocusEdit.h"

// All the user's alerts, and below them a form for a new one or for the chosen one. Nothing changes before OK, which
// also takes what was typed into the form and not yet added.
class CAlertSetupDlg : public CDialog {
public:
    CAlertSetupDlg(IAlertMgr& manager, AlertSetupRequest request, CWnd* owner);

protected:
    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override;
    void OnOK() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnAdd();
    void OnChange();
    void OnDelete();
    void OnSearch();
    void OnSymbolChanged();
    void OnTestChosen();
    void OnRowChanged(NMLISTVIEW* change);
    void TakeTriggers();

    void FillChoices();
    void ShowInForm(const AlertDefinition& alert);
    void ProposeValue(std::optional<double> value);
    std::vector<CString> GetFormState() const;
    bool HasEntry() const;  // true: the form holds an alert that is not stored yet
    // the alert in the form; nothing: an entry is invalid, and the user has been told
    std::optional<AlertDefinition> ReadForm();

    void LeaveTypedForm();
    void ShowChosenRow();

    bool StoreForm(int row);  // stores the form in place of alert `row`; -1: as a new alert
    void ShowRow(int row);
    int GetChosenRow() const { return m_list.GetNextItem(-1, LVNI_SELECTED); }
    void EnableButtons();

    IAlertMgr& m_manager;
    const AlertSetupRequest m_request;
    const Path m_folder;                    // folder of the user who has these alerts
    std::vector<AlertDefinition> m_before;  // the alerts as stored when the dialog opened
    std::vector<AlertDefinition> m_alerts;  // the alerts in the list, in the order of its rows
    std::vector<CString> m_untouchedForm;
    int m_formRow = -1;         // the row whose alert is in the form; -1: the form is for a new alert
    int m_tickedRow = -1;       // the row that the latest click has ticked or unticked
    bool m_wasForPrice = true;  // true: the user enters a price into the form; false: a volume or a percentage

    CListCtrl m_list;
    CFocusEdit m_symbol;
    CFocusEdit m_value;
    CComboBox m_test;
    CComboBox m_repeat;
    CComboBox m_sound;
};
