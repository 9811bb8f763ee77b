/*
 * Hosts a chart in a test window and plays the part of the pane around it. The constructor
 * registers the window with the stock manager before it shows the symbol, and WindowProc then
 * passes market events on to the chart.
 */
#include "charts/kline/testing/TestKChart.h"

#include "modules/quotes/Connection.h"
#include "panekit/framework/PaneMessages.h"

CTestKChart::CTestKChart(cstr symbol, int frequency, CSize size)
    : CTestWindow(size)
{
    LoadColorSets();
    GetStockMgr()->AddNotifyWnd(m_hWnd);
    m_settings.m_freq = frequency;
    m_chart.m_tools.Create(this);
    m_chart.Create(this, 1);
    m_chart.MoveWindow(GetClientRect());
    ShowSymbol(symbol);
}

CTestKChart::~CTestKChart()
{
    // The chart goes first, while the settings and symbol it reads through its host still exist.
    m_chart.DestroyWindow();
    GetStockMgr()->RemoveNotifyWnd(m_hWnd);
}

void CTestKChart::ShowSymbol(cstr id)
{
    m_settings.m_symbolID = id;
    m_symbol.Setup(id);
    m_chart.OnSymbolChanged();
}

void CTestKChart::ShowFrequency(int frequency)
{
    m_settings.m_freq = frequency;
    m_chart.OnFrequencyChanged();
}

void CTestKChart::ShowOnly(std::initializer_list<int> subCharts)
{
    GetLayout().subs = {};
    for (int position = 0; const int id : subCharts) {
        CKChartSubSetting& sub = GetLayout().subs.at(position++);
        sub.SubChart = true;
        // The indicator must be set before ApplyFreqDefaults, which fills in parameters for it.
        sub.SetIndicatorID(id);
        m_settings.ApplyFreqDefaults(m_settings.m_freq, sub);
    }
    m_chart.OnSettingsChanged();
}

LRESULT CTestKChart::WindowProc(UINT message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_SHOW_SYMBOL) {
        ShowSymbol(FromParam<const char>(wParam));
        return TRUE;
    }
    if (message != WM_QUOTE_EVENT)
        return CTestWindow::WindowProc(message, wParam, lParam);
    const int event = static_cast<int>(wParam);
    const auto* notice = FromParam<const NyDNotify>(lParam);
    // The symbol takes in the event first, and its result tells the window whether anything
    // changed.
    m_notified->OnDataNotify(event, notice, m_symbol.OnNyDSDataNotify(event, notice));
    return 0;
}
