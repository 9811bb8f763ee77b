/*
 * Lets the user pick a bar frequency or a main chart from a numbered list. Both functions fill the
 * same private dialog with pairs of value and text, run it, and write to the settings only after
 * OK. The dialog works on its own copy of the value, so cancelling changes nothing. Choices have
 * to be added before DoModal, because OnInitDialog copies them into the list box.
 */
#include "panes/kline/KChartParamDlg.h"

#include "panes/kline/ChartAreas.h"
#include "platform/controls/ListBox.h"
#include "platform/dialogs/Dialog.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDD_CHART_CHOICE = 342;
constexpr UINT IDS_CHOOSE_FREQUENCY = 47364;   // 資料頻率設定
constexpr UINT IDS_CHOOSE_MAIN_CHART = 47365;  // 主圖圖形設定
constexpr UINT IDS_FIRST_MAIN_CHART = 47370;   // 收盤價連線

class CKChartParamDlg : public CDialog {
public:
    CKChartParamDlg(CWnd* owner, UINT titleId, int value)
        : CDialog(IDD_CHART_CHOICE, owner)
        , m_titleId(titleId)
        , m_value(value)
    {
    }

    void AddChoice(int value, cstr text) { m_choices.push_back({value, text}); }
    int GetValue() const { return m_value; }

private:
    static constexpr int IDC_CHOICES = 26089;

    struct Choice {
        int value;
        CString text;
    };

    CListBox& GetList() const { return *GetDlgItemAs<CListBox>(IDC_CHOICES); }

    BOOL OnInitDialog() override
    {
        SetWindowText(LoadString(m_titleId));
        for (int number = 1; const Choice& choice : m_choices) {
            // Rows must stay in the order of m_choices, because OnOK uses the row as an index into
            // it; a sorting list box would return the wrong value. The number comes first in the
            // text, so typing a digit finds the row.
            const int row = GetList().AddString(Format("%-3d  %s", number++, choice.text));
            if (choice.value == m_value)
                GetList().SetCurSel(row);
        }
        FitToChoices();
        return CDialog::OnInitDialog();
    }

    // Shortens the list to its choices and one spare line, and moves up the buttons below.
    void FitToChoices()
    {
        const CRect list = GetList().GetWindowRect();
        // With 7 choices of 16 pixels in a list 200 pixels high, 8 * 16 = 128 are needed and 72
        // are spare. If the choices need the full height or more, nothing is resized.
        const int spare = list.Height() - (GetList().GetCount() + 1) * GetList().GetItemHeight(0);
        if (spare <= 0)
            return;
        for (const HWND handle : GetChildren()) {
            CWnd& child = *FromHandle(handle);
            CRect rect = child.GetWindowRect();
            // Compared in screen coordinates, as `list` was measured; the conversion for
            // MoveWindow follows. A child that starts below the list moves up at its full height,
            // while others, such as the list, keep their top and lose height.
            if (rect.top >= list.bottom)
                rect.top -= spare;
            rect.bottom -= spare;
            ScreenToClient(&rect);
            child.MoveWindow(rect);
        }
        CRect window = GetWindowRect();
        window.bottom -= spare;
        MoveWindow(window);
    }

    void OnOK() override
    {
        // Without a selected row GetCurSel gives -1, and the value passed to the constructor
        // stays. That also happens if the current value was not among the choices and the user
        // picked none.
        if (const int row = GetList().GetCurSel(); row >= 0)
            m_value = m_choices[row].value;
        CDialog::OnOK();
    }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    UINT m_titleId;
    int m_value;
    std::vector<Choice> m_choices;
};

const MessageMap CKChartParamDlg::s_messages{&CDialog::s_messages,
                                             {{ControlEvent{LBN_DBLCLK, IDC_CHOICES}, &CKChartParamDlg::OnOK}}};

}  // namespace

bool AskFrequency(CWnd* owner, CKChartModeData& settings)
{
    CKChartParamDlg dialog(owner, IDS_CHOOSE_FREQUENCY, settings.m_freq);
    for (const auto& row : CFrequencyUtility::ALL)
        dialog.AddChoice(row.code, CFrequencyUtility::GetKChartString(row.code));
    if (dialog.DoModal() != IDOK)
        return false;
    settings.m_freq = dialog.GetValue();
    return true;
}

bool AskMainChart(CWnd* owner, CKChartModeData& settings)
{
    CKChartParamDlg dialog(owner, IDS_CHOOSE_MAIN_CHART, settings.GetMainChartType(settings.m_freq));
    // The caption follows the index in OFFERED_MAIN_CHARTS, not the row in the dialog. Index 2
    // loads string 47372 even if index 1 was left out, so the strings must keep the order of that
    // array.
    for (UINT index = 0; index < OFFERED_MAIN_CHARTS.size(); ++index)
        if (CanShowMainChart(settings, OFFERED_MAIN_CHARTS[index]))
            dialog.AddChoice(OFFERED_MAIN_CHARTS[index], LoadString(IDS_FIRST_MAIN_CHART + index));
    if (dialog.DoModal() != IDOK)
        return false;
    // The list opened with the type for the current frequency, but the choice is stored through
    // SetMainChartTypeAll. The focus index goes back to 0 along with it.
    settings.SetMainChartTypeAll(dialog.GetValue());
    settings.m_focusIndex = 0;
    return true;
}
