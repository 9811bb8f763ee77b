/*
 * Draws the buying and selling of one trading day along a time axis and leaves layout and painting
 * to CTickPlotWnd. ReadRows rebuilds the axis and restarts the rows for a symbol, whereas
 * UpdateRows brings the rows up to date and keeps the axis. The base then asks for scales and
 * pixel columns, and the axis turns the key of a row into its place.
 */
#include "modules/records/StockKey.h"
#include "panes/tick/chart/TimeAxis.h"
#include "panes/tick/power/TickPlotWnd.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_ORDERED_LOTS = 23360, IDS_ORDERED_CONTRACTS = 23363, IDS_TRADED_AT_ASK = 23366;
constexpr int MINUTE = 60;

// A chart of the day's buying and selling, and of how far one is ahead of the other.
class CTickBAChartWnd : public CTickPlotWnd {
    const OrderRows& GetRows() const override { return m_rows.Get(); }
    void UpdateRows(CStockKey& symbol) override { m_rows.Update(symbol); }
    int& GetMarketSetting() const override { return GetModeData().m_subMarket; }

    void ReadRows(CStockKey& symbol) override
    {
        // The axis runs on after the close, by 600 seconds for an index and 300 for other types.
        const int minutesAfterClose = symbol.GetSymbolType() == SymbolType::MarketIndex ? 10 : 5;
        m_axis = CTimeAxis(GetTradeSessions(&symbol), minutesAfterClose * MINUTE);
        m_rows.Restart(symbol, GetMarketPart());
    }

    Look GetLook() const override
    {
        const int type = GetStockKey()->GetSymbolType();
        // The names of a group have consecutive numbers, so `first` picks the group. The third
        // name of an index makes the base draw a third line, the traded amount.
        const UINT first = type == SymbolType::MarketIndex                             ? IDS_ORDERED_LOTS
                           : type == SymbolType::Futures || type == SymbolType::Option ? IDS_ORDERED_CONTRACTS
                                                                                       : IDS_TRADED_AT_ASK;
        std::vector<UINT> names{first, first + 1};
        if (type == SymbolType::MarketIndex)
            names.push_back(first + 2);
        return {names, 1, Color::VolumeDiffUp, Color::VolumeDiffDown, false, false};
    }

    // The bars of the gap go up and down from the line at which buying and selling are 0.
    void PlaceScales(const CRect& plot, PlotScale& lines, PlotScale& gaps) const override
    {
        double highest = 0, widest = 0;
        for (const OrderRow& row : GetRows()) {
            highest = std::max({highest, row.buy, row.sell, row.traded});
            widest = std::max(widest, std::abs(row.GetGap()));
        }
        // In a plot 300 high, depth is 50: the lines end 250 down and the gaps span 200 to 300.
        // The middle of the gaps' symmetric scale thus meets the zero of the lines.
        const int depth = plot.Height() / 6;
        lines = {{plot.left, plot.top, plot.right, plot.bottom - depth}, 0, GetMinuteAxisEnd(highest)};
        gaps = {{plot.left, plot.bottom - 2 * depth, plot.right, plot.bottom}, -widest, widest};
    }

    int RowToX(int row) const override { return PlaceToX(m_axis.GetPlace(GetRows()[row].key)); }

    std::vector<CPlotPainter::Column> GetColumns() const override
    {
        std::vector<CPlotPainter::Column> columns;
        for (const CTimeAxis::Label& label : m_axis.GetLabels())
            columns.push_back({label.text, PlaceToX(label.place)});
        return columns;
    }

    CString FormatKey(int key) const override { return FormatClock(key); }

    int PlaceToX(int place) const
    {
        // With a width of 302 and a length of 270, place 135 gives 300 * 135 / 270 = 150, so left
        // + 151. Dividing first would lose the fraction. A length of 0 counts as 1, which avoids a
        // division by zero.
        return GetPlot().left + 1 + (GetPlot().Width() - 2) * place / std::max(m_axis.GetLength(), 1);
    }

    CPowerRows m_rows;
    CTimeAxis m_axis;
};

const TickView<CTickBAChartWnd> view{TickKind::BuyingPower, CPowerRows::IsSupported};

}  // namespace
