#pragma once

#include "panes/tick/chart/BenchmarkList.h"
#include "platform/controls/CheckListBox.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/ToolTipCtrl.h"
#include "platform/dialogs/Dialog.h"

// The dialog that chooses the symbols to compare with in the tick chart. It edits a copy.
class CBenchListDlg : public CDialog {
public:
    CBenchListDlg(bool draws, CTickBenchmarkList benchmarks, CWnd* parent);

    bool GetDrawBenchmark() const { return m_draws; }
    const CTickBenchmarkList& GetBenchmarks() const { return m_benchmarks; }

protected:
    void DoDataExchange(CDataExchange* exchange) override;
    BOOL OnInitDialog() override;
    void OnOK() override;
    BOOL PreTranslateMessage(MSG* message) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnKindChosen();
    void OnSearch(UINT button);
    void OnSlotTyped(UINT edit);
    void OnSlotLeft(UINT edit);

    void UpdateControls();
    void UpdateLayout();
    void FillKindCombo();
    void FillSymbolList();
    void ReadOffered();
    void ShowSlot(int slot);
    bool TakeSymbol(int slot, const std::optional<CString>& symbol);
    bool ReadSlot(int slot);

    bool m_draws;
    CTickBenchmarkList m_benchmarks;
    bool m_isReadingSlot = false;  // true while ReadSlot runs: its search or message takes the focus from the field
    CRect m_offeredRect;           // where the dialog template has the list m_offered
    CToolTipCtrl m_tips;
    CComboBox m_kinds;
    CCheckListBox m_offered;
};
