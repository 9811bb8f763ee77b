/*
 * Shows the simulated matches of one symbol either as the list of its base class or in a chart of
 * its own, with two buttons to switch. The choice is kept in the pane's settings, and both halves
 * follow it: MakeRows gives the list no rows while the chart is chosen, and UpdateChart gives the
 * chart no symbol while the list is. The chart is a hosted view with settings of its own, so fonts
 * and colors have to be passed on to it.
 */
#include "modules/records/StockKey.h"
#include "panekit/framework/PageView.h"
#include "panes/tick/TickHostWnd.h"
#include "panes/tick/auction/TickPMSChartWnd.h"
#include "panes/tick/auction/TrialRows.h"
#include "panes/tick/board/ModeButtons.h"
#include "panes/tick/trades/TickTSWnd.h"

namespace {

constexpr UINT IDB_LIST = 7656;
constexpr UINT IDB_CHART = 7662;
constexpr UINT ID_CHART = 7711;

// Values of CTickModeData::m_preMarketSim
constexpr int LIST = 1;
constexpr int CHART = 2;

// The trial matches of futures or options, as a list or as a chart.
class CTickPreMarketSimWnd : public CTickTSWnd {
public:
    void OnSymbolChanged() override
    {
        CTickTSWnd::OnSymbolChanged();
        UpdateChart();
    }

    void OnShowContent(bool shown) override
    {
        // The chart drops its symbol whether the content appears or goes; UpdateChart is what sets
        // one again.
        m_chart.ShowSymbol({});
        CTickTSWnd::OnShowContent(shown);
    }

    void OnFontChanged() override
    {
        CTickTSWnd::OnFontChanged();
        UpdateChart();
    }

    void OnColorSetChanged() override
    {
        CTickTSWnd::OnColorSetChanged();
        m_chart.OnColorSetChanged();
    }

protected:
    std::unique_ptr<CTradeRows> MakeRows(CStockKey& symbol) override
    {
        using namespace Field;
        return IsChartChosen() ? nullptr
                               : std::make_unique<CTrialRows>(symbol, TickSeries::SimulatedMatches,
                                                              MakeTradeColumns({Time, Bid, Ask, Last, Volume}));
    }

    RowOrder GetRowOrder() const override { return RowOrder::OfView; }

    // Leaves the band at the top free for the two buttons; the chart starts below the same band.
    CRect GetListRect() const override
    {
        CRect list = GetContentRect();
        list.top = CModeButtons::BAND_HEIGHT;
        return list;
    }

    void CreateButtons() override
    {
        CTickTSWnd::CreateButtons();
        m_modes.Create(this, IDB_LIST, IDB_CHART);
        m_chart.Create(this, ID_CHART, std::make_unique<CTickPMSChartWnd>(), TickKind::PreMarket);
    }

    void OnContentShown(bool shown) override
    {
        CTickTSWnd::OnContentShown(shown);
        m_modes.Show(HasContent(), IsChartChosen() ? CModeButtons::ID_SECOND : CModeButtons::ID_FIRST);
        m_chart.MoveWindow({0, CModeButtons::BAND_HEIGHT, GetClientRect().right, GetClientRect().bottom});
        // Without content neither half applies, so the chart stays hidden even if it is chosen.
        // SW_SHOWNA shows it without activating it.
        m_chart.ShowWindow(HasContent() && IsChartChosen() ? SW_SHOWNA : SW_HIDE);
    }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // The setting is written first because the reload at the end goes by it, for the rows as well
    // as for the chart.
    void OnModeButton(UINT id)
    {
        GetModeData().m_preMarketSim = id == CModeButtons::ID_SECOND ? CHART : LIST;
        GetHost().MarkPageModified(Modified::View);
        OnSymbolChanged();
    }

    // Any value other than CHART counts as the list.
    bool IsChartChosen() const { return GetModeData().m_preMarketSim == CHART; }

    void UpdateChart()
    {
        // The font is set before the symbol, so the chart does not load a symbol with the old
        // font.
        m_chart.ChangeSettings([this](CTickModeData& settings) { settings.m_font = GetModeData().m_font; });
        m_chart.ShowSymbol(IsChartChosen() && GetStockKey() ? GetStockKey()->GetID() : CString());
    }

    CModeButtons m_modes;
    CTickHostWnd m_chart;
};

const MessageMap CTickPreMarketSimWnd::s_messages{
    &CTickTSWnd::s_messages,
    {{Command{CModeButtons::ID_FIRST, CModeButtons::ID_SECOND}, &CTickPreMarketSimWnd::OnModeButton}}};

// Accepts options, and futures that are not spreads, on the Taiwan futures exchange only.
bool IsPreMarketSimSupported(const CStockAttr& symbol)
{
    const int type = symbol.GetSymbolType();
    return symbol.GetExchID() == Exchange::TaiwanFutures
           && (type == SymbolType::Option || (type == SymbolType::Futures && !symbol.IsSpread()));
}

const TickView<CTickPreMarketSimWnd> view{TickKind::PreMarket, IsPreMarketSimSupported};

}  // namespace
