/*
 * Shows a price chart of one fixed index, with a button whose menu changes the frequency of the
 * bars. The constructor prepares the settings for each frequency, Create builds the windows and
 * registers for quote events, and OnQuoteEvent passes these through the symbol to the chart.
 * OnDestroy ends the registration.
 */
#include "trade/strategy/analysis/StrategyKChart.h"

#include "charts/kline/window/TAChartWnd.h"
#include "modules/quotes/Connection.h"
#include "modules/trade/logic/StockMgr2.h"
#include "platform/drawing/ImageList.h"
#include "platform/drawing/Theme.h"
#include "platform/menus/Menu.h"

namespace {

constexpr UINT ID_STRATEGY_CHART = 348, ID_BARS = 1, ID_FREQUENCY_BUTTON = 8998;
constexpr UINT IDM_KCHART = 8580;  // a menu whose first sub-menu lists the frequencies of the bars
// The loops and the message map treat this as an unbroken range, so every command in it has to
// stand for a frequency.
constexpr UINT ID_FIRST_FREQUENCY = 8582, ID_LAST_FREQUENCY = 8604;
constexpr UINT IDB_FREQUENCY = 9564;

constexpr const char* indexId = "TSE.TW";
constexpr int volumeIndicator = 2001;
constexpr int buttonSize = 20;

class CStillChartWnd : public CTAChartWnd {
public:
    using CTAChartWnd::CTAChartWnd;

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override
    {
        // Drops all mouse messages, including the wheel, so that the chart doesn't react to the
        // pointer. Other messages are handled as usual.
        const bool isInput = (message >= WM_MOUSEFIRST && message <= WM_MOUSELAST) || message == WM_SETCURSOR;
        return isInput ? 0 : CTAChartWnd::WindowProc(message, wParam, lParam);
    }
};

}  // namespace

const MessageMap CStrategyKChart::s_messages{
    &CWnd::s_messages,
    {
        {WM_SIZE, &CStrategyKChart::OnSize},
        {WM_DESTROY, &CStrategyKChart::OnDestroy},
        {WM_QUOTE_EVENT, &CStrategyKChart::OnQuoteEvent},
        {Command{ID_FREQUENCY_BUTTON}, &CStrategyKChart::OnFrequencyButton},
        {Command{ID_FIRST_FREQUENCY, ID_LAST_FREQUENCY}, &CStrategyKChart::OnFrequency},
    }};

CStrategyKChart::CStrategyKChart()
    : m_chart(std::make_unique<CStillChartWnd>(static_cast<IKChartHost&>(*this)))
{
    m_settings.m_symbolID = indexId;
    m_settings.m_showTitle = m_settings.m_showMATitle = false;
    for (UINT command = ID_FIRST_FREQUENCY; command <= ID_LAST_FREQUENCY; ++command) {
        const int frequency = CFrequencyUtility::SwitchFrequencyType(command);
        // Clears all sub-charts of this frequency and keeps a reference to them; only the first is
        // then filled, with the volume. Since every frequency is prepared here, a later switch
        // needs no further setup.
        auto& subCharts = m_settings.GetLayout(frequency).subs = {};
        subCharts[0].SubChart = true;
        subCharts[0].SetIndicatorID(volumeIndicator);
        m_settings.ApplyFreqDefaults(frequency, subCharts[0]);
    }
}

CStrategyKChart::~CStrategyKChart()
{
    // Has to happen here and not in the base class: OnDestroy can be reached only while this
    // object's own message map and members still exist.
    DestroyWindow();
}

bool CStrategyKChart::Create(CWnd& parent)
{
    if (!CWnd::Create(nullptr, "", WS_CHILD | WS_VISIBLE, {}, &parent, ID_STRATEGY_CHART)
        || !m_frequencyButton.Create("", WS_CHILD | WS_VISIBLE, {}, this, ID_FREQUENCY_BUTTON)
        || !m_chart->Create(this, ID_BARS))
        return false;
    CImageList icons;
    icons.Create(IDB_FREQUENCY, Measure::smallIcon, 0, CLR_NONE);
    m_frequencyButton.SetBitmap(icons.GetImage(0));
    m_frequencyButton.SetNoFocus();
    m_symbol.Setup(indexId);
    m_chart->OnSymbolChanged();
    // Registered last, so that events arrive only after the symbol and the chart have been set up.
    TradeHub()->AddNotifyWnd(m_hWnd);
    return true;
}

void CStrategyKChart::OnSize()
{
    const CRect client = GetClientRect();
    m_chart->MoveWindow(client);
    // The button covers the chart's upper right corner, 20 pixels in each direction.
    m_frequencyButton.MoveWindow({client.right - buttonSize, 0, client.right, buttonSize});
}

void CStrategyKChart::OnDestroy()
{
    TradeHub()->RemoveNotifyWnd(m_hWnd);
}

LRESULT CStrategyKChart::OnQuoteEvent(WPARAM wParam, LPARAM lParam)
{
    const int event = static_cast<int>(wParam);
    const auto* notice = FromParam<const NyDNotify>(lParam);
    // The symbol processes the event first, as an argument of this call, and the chart receives
    // its answer.
    m_chart->OnDataNotify(event, notice, m_symbol.OnNyDSDataNotify(event, notice));
    return 0;
}

void CStrategyKChart::OnFrequencyButton()
{
    CMenu menu = *CMenu::LoadPopup(IDM_KCHART).GetSubMenu(0);
    for (UINT command = ID_FIRST_FREQUENCY; command <= ID_LAST_FREQUENCY; ++command) {
        // Frequencies with adjusted prices are removed while the symbol has no data for them. The
        // menu is loaded anew at each click, so they return once the data is there.
        if (CFrequencyUtility::IsAdjustDWM(CFrequencyUtility::SwitchFrequencyType(command))
            && !m_symbol.IsAdjustDataAvailable())
            menu.DeleteMenu(command);
    }
    menu.CheckMenuItem(CFrequencyUtility::SwitchKChartPopupID(m_chart->GetChartFrequency()), MF_CHECKED);
    const CRect button = m_frequencyButton.GetWindowRect();
    menu.TrackPopupMenu(TPM_NONOTIFY, button.left, button.bottom, this);
}

void CStrategyKChart::OnFrequency(UINT command)
{
    // Stored before the call, because the chart is told only that the frequency has changed, not
    // to which one.
    m_settings.m_freq = CFrequencyUtility::SwitchFrequencyType(command);
    m_chart->OnFrequencyChanged();
}
