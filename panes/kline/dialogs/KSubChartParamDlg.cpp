// The dialog that chooses a sub-chart's indicator together with its parameters.
#include "charts/kline/settings/KChartModeData.h"
#include "panes/kline/dialogs/IndicatorPanelDlg.h"
#include "panes/kline/dialogs/KChartDialogs.h"
#include "platform/controls/ListBox.h"
#include "platform/resources/Resources.h"

#include <chrono>

namespace {

constexpr UINT IDD_SUB_CHART_INDICATOR = 343;
constexpr UINT IDS_ADD_SUB_CHART = 47435;     // 新增副圖指標設定
constexpr UINT IDS_CHANGE_SUB_CHART = 47436;  // 修改副圖指標參數設定

constexpr int IDC_INDICATORS = 26089;
constexpr int IDC_SYMBOL_LABEL = 1155;

// A list with numbered lines. Typing a number chooses its line.
class CListBox2 : public CListBox {
    using Clock = std::chrono::steady_clock;
    static constexpr auto TIME_FOR_A_NUMBER = std::chrono::seconds(2);
    static constexpr int NUMBER_WIDTH = 40;

    // The number is drawn right-aligned in the first 36 units of the line, which leaves a gap of 4
    // before the title. Lines count from 1 for the user, while index counts from 0.
    void DrawItemContent(CDC& dc, int index, const CRect& rect) override
    {
        CRect title = rect;
        title.left += NUMBER_WIDTH;
        dc.DrawText(std::to_string(index + 1), CRect(rect.left, rect.top, title.left - 4, rect.bottom),
                    DT_RIGHT | DT_VCENTER | DT_SINGLELINE);
        CListBox::DrawItemContent(dc, index, title);
    }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    void OnChar(UINT character, UINT, UINT)
    {
        if (character < '0' || character > '9')
            return;
        // The first digit sets the time limit, and later digits do not extend it. A digit typed
        // after the two seconds starts a new number.
        if (Clock::now() > m_numberEnds) {
            m_digits.clear();
            m_numberEnds = Clock::now() + TIME_FOR_A_NUMBER;
        }
        m_digits.push_back(static_cast<char>(character));
        while (GetTypedNumber() > GetCount())
            m_digits.erase(0, 1);
        if (GetTypedNumber() > 0)
            ChooseByUser(GetTypedNumber() - 1, CRowSelection::Way::Only);
    }

    int GetTypedNumber() const { return ParseNumber<int>(m_digits).value_or(0); }

    std::string m_digits;
    Clock::time_point m_numberEnds;
};

const MessageMap CListBox2::s_messages{&CListBox::s_messages, {{WM_CHAR, &CListBox2::OnChar}}};

class CKSubChartParamDlg : public CIndicatorPanelDlg {
public:
    CKSubChartParamDlg(const CKChartModeData& settings, const CKChartSubSetting& sub, CWnd* parent)
        : CIndicatorPanelDlg(IDD_SUB_CHART_INDICATOR, IDC_SYMBOL_LABEL, sub, parent)
        , m_settings(settings)
    {
    }

private:
    BOOL OnInitDialog() override
    {
        CIndicatorPanelDlg::OnInitDialog();
        const CKChartSubSetting& sub = GetSubSetting();
        SetWindowText(LoadString(sub.SubChart ? IDS_CHANGE_SUB_CHART : IDS_ADD_SUB_CHART));
        m_list.SubclassDlgItem(IDC_INDICATORS, this);
        FillIndicatorList();
        // An indicator that is not in the list falls back to the first line.
        m_list.SetCurSel(std::max(m_list.FindItemData(sub.GetIndicatorID()), 0));
        // The sub-chart's own parameters must be remembered before ShowChosenIndicator looks them
        // up; otherwise the dialog would open with the defaults.
        m_memory.Remember(sub.GetIndicatorID(), sub.GetParams());
        ShowChosenIndicator();
        return TRUE;
    }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    void OnSelectIndicator()
    {
        // The list has already moved on, but the fields still belong to the indicator shown
        // before. Its parameters are saved under that id before the fields are replaced, so they
        // return when the user comes back to it.
        m_memory.Remember(GetShownIndicator(), ReadParams());
        if (m_list.GetCurSel() >= 0)
            ShowChosenIndicator();
    }

    void FillIndicatorList()
    {
        for (const int category : IndicatorCategory::IN_ORDER) {
            const int count = GetIndicatorCategoryInfo(category).count;
            for (int place = 0; place < count; ++place) {
                const TAIndexCatalogEntry entry = GetIndicatorCatalogEntry(category, place);
                // The id is attached to the line, because the list runs by category and a line's
                // position says nothing about the id.
                m_list.SetItemData(m_list.AddString(entry.title), entry.id);
            }
        }
    }

    void ShowChosenIndicator()
    {
        // A temporary setting that only yields the defaults of this indicator for the current
        // frequency. They are used when the memory holds nothing for the id; remembered parameters
        // take precedence.
        CKChartSubSetting fresh;
        const int id = static_cast<int>(m_list.GetItemData(m_list.GetCurSel()));
        fresh.SetIndicatorID(id);
        m_settings.ApplyFreqDefaults(m_settings.m_freq, fresh);
        ShowIndicator(id, m_memory.LookupTADefaultParams(id).value_or(fresh.GetParams()));
    }

    // Kept by reference, so the settings must outlive the dialog. AskSubChartIndicator ensures
    // this by running it modally.
    const CKChartModeData& m_settings;
    CTAParamMemory m_memory;  // the parameters of the indicators that the user has looked at
    CListBox2 m_list;
};

// clang-format off
const MessageMap CKSubChartParamDlg::s_messages{&CIndicatorPanelDlg::s_messages, {
    {ControlEvent{LBN_SELCHANGE, IDC_INDICATORS}, &CKSubChartParamDlg::OnSelectIndicator},
}};
// clang-format on

}  // namespace

bool AskSubChartIndicator(CWnd* owner, CKChartModeData& settings, int position)
{
    CKChartSubSetting& sub = settings.GetSubSetting(settings.m_freq, position);
    CKSubChartParamDlg dialog(settings, sub, owner);
    if (dialog.DoModal() != IDOK)
        return false;
    sub = dialog.GetSubSetting();
    // Confirming an indicator also makes a hidden sub-chart visible.
    sub.SubChart = true;
    return true;
}
