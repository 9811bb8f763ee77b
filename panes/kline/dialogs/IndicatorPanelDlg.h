#pragma once

#include "charts/kline/settings/ChartRecords.h"
#include "charts/kline/settings/ParamLayouts.h"
#include "platform/controls/ToolTipCtrl.h"
#include "platform/dialogs/Dialog.h"
#include "ui/widgets/VELSpinBox.h"

// A dialog with the controls for the parameters of one indicator. It edits a copy of a sub-chart's setting.
class CIndicatorPanelDlg : public CDialog {
public:
    const CKChartSubSetting& GetSubSetting() const { return m_sub; }

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    static constexpr int IDC_FIRST_LABEL = 1151;
    static constexpr int IDC_FIRST_VALUE = 1121;

    CIndicatorPanelDlg(UINT templateId, int symbolLabelId, const CKChartSubSetting& sub, CWnd* parent);

    void ShowIndicator(int id, const TADefaultParams& params);
    int GetShownIndicator() const { return m_id; }
    // the parameters that the user has entered; an invalid entry keeps its former value
    TADefaultParams ReadParams() const;

    BOOL OnInitDialog() override;
    void OnOK() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr int ROWS = 4;

    // Messages
    void OnSymbolSearch();
    void OnSymbolKillFocus();

    const ParamLayout& GetLayout() const { return GetParamLayout(m_id); }

    void ShowRows();
    void ShowOptions();
    void ShowSymbolGroup();

    std::optional<int> ReadRow(int row, const NumberEntry& entry) const;
    void ReadOptions(TADefaultParams& params) const;
    bool CheckRows();

    // The chosen symbol, or the chosen item of an information table
    CString GetCodeText() const;
    // the symbol that the user has typed; nothing: the field is unchanged or empty
    std::optional<CString> GetTypedSymbol() const;
    bool ResolveTypedSymbol();
    bool TakeCode(const std::optional<CString>& code);

    const int m_symbolLabelId;
    CKChartSubSetting m_sub;
    int m_id = 0;
    // the parameters as last shown, but with the symbol or item that the user has chosen since
    TADefaultParams m_params;
    std::array<CVELSpinBox, ROWS> m_spins;
    CToolTipCtrl m_tips;
};
