// The dialog that changes the parameters of the indicator which a sub-chart shows.
#include "charts/kline/settings/KChartModeData.h"
#include "panes/kline/dialogs/IndicatorPanelDlg.h"
#include "panes/kline/dialogs/KChartDialogs.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDD_SUB_CHART_PARAMS = 344;
constexpr UINT IDS_PARAMS = 47412;     // 副圖指標參數
constexpr UINT IDS_NO_PARAMS = 47413;  // 無任何參數

constexpr int IDC_TITLE = 1155;
constexpr int IDC_SYMBOL_LABEL = 1157;

class CKChartParamDlg2 : public CIndicatorPanelDlg {
public:
    CKChartParamDlg2(const CKChartSubSetting& sub, CWnd* parent)
        : CIndicatorPanelDlg(IDD_SUB_CHART_PARAMS, IDC_SYMBOL_LABEL, sub, parent)
    {
    }

private:
    BOOL OnInitDialog() override
    {
        CIndicatorPanelDlg::OnInitDialog();
        // The id comes from the sub-chart's own setting and stays the same while the dialog is
        // open. This dialog edits the parameters and offers no other indicator.
        const int id = GetSubSetting().GetIndicatorID();
        ShowIndicator(id, GetSubSetting().GetParams());
        ShowTitles(id);
        // An empty layout means that there is nothing to edit, so the first label carries the
        // notice instead of a parameter's name. This runs after ShowIndicator so that the notice
        // is the last text put there.
        if (GetParamLayout(id).IsEmpty()) {
            SetDlgItemText(IDC_FIRST_LABEL, LoadString(IDS_NO_PARAMS));
            ShowDlgItem(IDC_FIRST_LABEL, true);
        }
        return TRUE;
    }

    void ShowTitles(int id)
    {
        // An indicator without a category leaves the caption of the window unchanged.
        if (const std::optional<int> category = FindIndicatorCategory(id))
            SetWindowText(GetIndicatorCategoryInfo(*category).title);
        SetDlgItemText(IDC_TITLE, GetIndicatorTitle(id) + LoadString(IDS_PARAMS));
    }
};

}  // namespace

bool AskSubChartParams(CWnd* owner, CKChartModeData& settings, int position)
{
    // A reference into the settings, not a copy. It is assigned only after IDOK, so cancelling
    // leaves the sub-chart unchanged.
    CKChartSubSetting& sub = settings.GetSubSetting(settings.m_freq, position);
    CKChartParamDlg2 dialog(sub, owner);
    if (dialog.DoModal() != IDOK)
        return false;
    sub = dialog.GetSubSetting();
    return true;
}
