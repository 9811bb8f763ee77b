#pragma once

#include "panes/effect/EffectSymbol.h"
#include "panes/effect/warrants/WarrantAnalysisChart.h"
#include "ui/style/FontSize.h"
#include "ui/tabs/DurezuTabCtrl.h"

// How the warrants of a list have done in the last three months: each one's return as a line, or the latest as bars.
// A click on a name or a bar chooses its warrant and reaches the parent as a control event.
class CEffectChartWnd : public CWnd {
public:
    static constexpr int WARRANT_CHOSEN = 1;
    static constexpr size_t MOST_WARRANTS = 25;  // the number of warrants with a colour of their own

    // shows the returns of these warrants, but at most MOST_WARRANTS
    void SetWarrants(const std::vector<CString>& ids);
    void SetChosen(cstr id);
    cstr GetChosen() const { return m_chosen; }
    void SetFont(const CFontSize& font);
    void OnDataNotify(int event, const NyDNotify* notice);

    // The items as they were last drawn
    const std::vector<WarrantDataItem>& GetItems() const { return m_items; }
    CRect GetNameRect(int item) const { return m_legend.at(item); }

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static constexpr UINT ID_TABS = 1;

    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnSize();
    void OnPaint();
    void OnPress(UINT flags, CPoint point);
    void OnTabChosen();

    void ComputeItems();
    int PlaceLegend(const CFont& font);  // places the names of the warrants, and returns where they end
    int HitTest(CPoint point) const;     // index of the warrant whose name or bar is at `point`; -1: none

    std::vector<CString> m_ids;
    std::vector<EffectSymbol> m_warrants;
    std::vector<WarrantDataItem> m_items;  // what the chart draws for each of m_warrants
    std::vector<CRect> m_legend;
    bool m_isOutdated = false;
    CString m_chosen;
    CFontSize m_font;
    CWarrantAnalysisChart m_chart;
    CDurezuTabCtrl m_tabs;
};
