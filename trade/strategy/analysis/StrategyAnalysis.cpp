/*
 * Connects the controls of the analysis page to the model: each change of legs, days or tab leads
 * to Recalculate, which stores a new result, updates the summary and calls ShowResult. Choosing
 * another line or value kind only calls ShowResult, since the result already covers it. The graph
 * and the table read the same model and have to be refreshed whenever it changes.
 */
#include "trade/strategy/analysis/StrategyAnalysis.h"

#include "platform/controls/ComboBox.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDD_ANALYSIS = 347;
constexpr UINT ID_DAYS_LABEL = 656, ID_VALUE_KINDS = 680, ID_LINES = 681, ID_DAYS = 719, ID_TABS = 6946,
               ID_SLIDER = 6951, ID_GRAPHIC = 7015, ID_NUMBERS = 7016;
constexpr UINT IDS_GRAPHIC = 37349;      // 圖形分析
constexpr UINT IDS_NUMBERS = 37350;      // 數值分析
constexpr UINT IDS_COMBINATION = 37360;  // 組合部位
constexpr UINT IDS_ALL_LINES = 37372;    // 全部商品

constexpr DWORD shownControl = WS_CHILD | WS_VISIBLE | WS_TABSTOP;

}  // namespace

const MessageMap CStrategyAnalysis::s_messages{
    &CXTResizeDialog::s_messages,
    {
        {ControlEvent{CBN_SELCHANGE, ID_LINES}, &CStrategyAnalysis::OnLineChosen},
        {ControlEvent{CBN_SELCHANGE, ID_VALUE_KINDS}, &CStrategyAnalysis::OnValueKindChosen},
        {Notification{TCN_SELCHANGE, ID_TABS}, &CStrategyAnalysis::OnTabChosen},
        {ControlEvent{EN_CHANGE, ID_DAYS}, &CStrategyAnalysis::OnDaysTyped},
        {WM_HSCROLL, &CStrategyAnalysis::OnDaysSlid},
    }};

bool CStrategyAnalysis::Create(CWnd& parent)
{
    if (!CDialog::Create(IDD_ANALYSIS, &parent) || !m_slider.SubclassDlgItem(ID_SLIDER, this)
        || !m_tabs.SubclassDlgItem(ID_TABS, this))
        return false;
    m_slider.ModifyStyle(0, shownControl);
    m_tabs.ModifyStyle(0, shownControl);
    m_tabs.InsertItem(0, LoadString(IDS_GRAPHIC));
    m_tabs.InsertItem(1, LoadString(IDS_NUMBERS));
    m_tabs.SetCurSel(0);

    // Both pages occupy the tab control's display area; ShowResult makes one of them visible.
    CRect page = m_tabs.GetRectInParent();
    m_tabs.AdjustRect(FALSE, &page);
    m_graphic.Create(nullptr, "", shownControl, page, this, ID_GRAPHIC);
    m_numbers.Create(shownControl, page, this, ID_NUMBERS);
    m_numbers.InitColumns();
    for (const UINT id : {ID_TABS, ID_GRAPHIC, ID_NUMBERS})
        SetResize(id, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    for (const CAnaList::ValueKind& kind : CAnaList::GetValueKinds())
        GetDlgItemAs<CComboBox>(ID_VALUE_KINDS)->AddString(LoadString(kind.nameId));
    // Puts all controls into the state without legs. It fills lists and refreshes both views, so
    // it has to wait until they exist.
    SetOrders({});
    ShowWindow(SW_SHOWNA);
    return true;
}

void CStrategyAnalysis::SetOrders(std::vector<COrder> legs)
{
    // With another number of legs, the selected index could mean a different leg or none. This has
    // to be compared before the old legs are replaced.
    if (legs.size() != m_model.legs.size() && m_model.selection >= CAnaList::FirstLeg)
        m_model.selection = CAnaList::Combination;
    m_model.legs = std::move(legs);
    m_days = m_mostDays = GetSmallestRemainingDays(m_model.legs);
    FillLineList();
    // Writing the days raises EN_CHANGE, but OnDaysTyped finds m_days unchanged and does nothing;
    // hence the explicit calculation.
    ShowDays();
    Recalculate();
}

void CStrategyAnalysis::UpdateLegPrices(std::vector<COrder> legs)
{
    if (legs.size() != m_model.legs.size())
        return SetOrders(std::move(legs));
    m_model.legs = std::move(legs);
    if (!m_model.result)
        Recalculate();
}

void CStrategyAnalysis::Recalculate()
{
    m_model.result = AnalyseLegs(m_model.legs, m_summary.GetRanges(), m_days);
    m_summary.ShowFigures(m_model);
    ShowResult();
}

void CStrategyAnalysis::OnLineChosen()
{
    // Without a selection the index is -1, which becomes 0.
    m_model.selection = std::max(GetDlgItemAs<CComboBox>(ID_LINES)->GetCurSel(), 0);
    ShowResult();
}

void CStrategyAnalysis::OnValueKindChosen()
{
    m_model.valueKind = std::max(GetDlgItemAs<CComboBox>(ID_VALUE_KINDS)->GetCurSel(), 0);
    ShowResult();
}

void CStrategyAnalysis::OnTabChosen()
{
    Recalculate();
}

void CStrategyAnalysis::OnDaysTyped()
{
    const int days = GetDlgItemInt(ID_DAYS);
    // A number above the maximum is replaced by the last valid one. An empty field or 0 is left
    // alone, so that the user can go on typing, and the analysis keeps its previous days.
    if (days > m_mostDays)
        return ShowDays();
    if (days > 0 && std::exchange(m_days, days) != days) {
        m_slider.SetPos(days);
        Recalculate();
    }
}

void CStrategyAnalysis::OnDaysSlid()
{
    // Only writes the number; the field's EN_CHANGE then lets OnDaysTyped store it and
    // recalculate.
    SetDlgItemInt(ID_DAYS, m_slider.GetPos());
}

void CStrategyAnalysis::FillLineList()
{
    CComboBox& lines = *GetDlgItemAs<CComboBox>(ID_LINES);
    lines.ResetContent();
    if (m_model.legs.empty())
        return;
    // The order has to match CAnaList::Selection, because the list index is stored as the
    // selection: 0 for all lines, 1 for the combination, and from 2 on the legs.
    lines.AddString(LoadString(IDS_ALL_LINES));
    lines.AddString(LoadString(IDS_COMBINATION));
    for (const COrder& leg : m_model.legs)
        lines.AddString(CAnaList::NameOf(leg));
    lines.SetCurSel(m_model.selection);
}

void CStrategyAnalysis::ShowDays()
{
    // The range starts at 1 day, or at 0 if no days remain, so that its start never exceeds its
    // end.
    m_slider.SetRange(std::min(m_mostDays, 1), m_mostDays);
    m_slider.SetPos(m_days);
    SetDlgItemInt(ID_DAYS, m_days);
}

// Shows the result. Only the profit depends on the holding days: the Greeks are those of today.
void CStrategyAnalysis::ShowResult()
{
    // The table has a column for every kind, so the list is disabled and shows the profit
    // meanwhile. The model keeps the user's choice for the return to the graph.
    const int shownKind = ShowsGraphic() ? m_model.valueKind : 0;
    GetDlgItemAs<CComboBox>(ID_VALUE_KINDS)->SetCurSel(shownKind);
    EnableDlgItem(ID_VALUE_KINDS, ShowsGraphic());
    for (const UINT id : {ID_DAYS_LABEL, ID_SLIDER, ID_DAYS})
        EnableDlgItem(id, shownKind == 0);
    m_graphic.Refresh();
    m_numbers.FillNumericList();
    ShowDlgItem(ID_GRAPHIC, ShowsGraphic());
    ShowDlgItem(ID_NUMBERS, !ShowsGraphic());
}
