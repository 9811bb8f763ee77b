/*
 * Runs a K-line chart as a child that fills the view. The chart reads its settings from this view,
 * its host, so each change of symbol, font or colors first refreshes m_settings and then restarts
 * the chart.
 */
#include "panes/tick/integrated/PaneKWnd.h"

const MessageMap CPaneKWnd::s_messages{&CTickChildWnd::s_messages,
                                       {
                                           {WM_CREATE, &CPaneKWnd::OnCreate},
                                           {WM_SIZE, &CPaneKWnd::OnSize},
                                       }};

CPaneKWnd::CPaneKWnd()
{
    m_settings.m_showTitle = false;
    m_settings.m_nullSize = 2;
    // Without sub charts only the price area is left. A derived class may fill them again, as
    // CTickKWnd does.
    for (const auto& frequency : CFrequencyUtility::ALL)
        m_settings.GetLayout(frequency.code).subs = {};
}

void CPaneKWnd::OnSymbolChanged()
{
    m_settings.m_font = GetModeData().m_font;
    m_settings.m_lineWidth = GetModeData().m_lineWidth;
    m_settings.m_freq = GetFrequency();
    m_chart.OnSymbolChanged();
}

void CPaneKWnd::OnNyDDataNotify(int event, const NyDNotify& notice, bool changed)
{
    m_chart.OnDataNotify(event, &notice, changed);
}

int CPaneKWnd::OnCreate(CREATESTRUCT* cs)
{
    // The chart comes second, because it is a child of this window.
    return CTickChildWnd::OnCreate(cs) != -1 && m_chart.Create(this, 1) ? 0 : -1;
}

ChartFrame::Measures CPaneKWnd::CSmallChartWnd::GetMeasures() const
{
    ChartFrame::Measures measures = CTAChartWnd::GetMeasures();
    measures.hasFrequencyStrip = false;
    // The cast holds because OnCreate() creates the chart with this view as its parent.
    measures.titleInset = static_cast<CPaneKWnd*>(GetParent())->GetTitleInset();
    return measures;
}
