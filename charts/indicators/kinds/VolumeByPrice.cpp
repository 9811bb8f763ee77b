/*
 * Sums volume into price bins and draws them over the price chart. DrawSeries does the whole job
 * on each draw and stores nothing: it counts the bins for the bars in view, has MakeBars turn them
 * into labelled bars placed by the painter's scale, and hands these to CBarLeftOdr. RunFormula is
 * therefore empty, and the readings come from the parameters alone.
 */
#include "charts/bars/BarChart.h"
#include "charts/formulas/PriceBins.h"
#include "charts/indicators/TASubBase.h"
#include "charts/indicators/kinds/Kinds.h"
#include "modules/records/StockKey.h"
#include "platform/drawing/Scoped.h"
#include "ui/style/Colors.h"

namespace {

// The volume of the bars in view by the price at which they closed, drawn as horizontal bars from the left edge.
// Parameters: number of bins, what their labels say.
class CTADataPVHAccum : public CTASubBase {
public:
    using CTASubBase::CTASubBase;

    bool DrawsOnPriceChart() const override { return true; }
    TARange GetValueRange(int, int) const override { return {}; }

private:
    enum Labels { NONE, VOLUME, SHARE, BOTH };

    // The bins depend on the view, so DrawSeries counts them.
    void RunFormula(const CStockKey&, const TAPass&) override {}

    void DrawSeries(const TADraw& draw, const CSeriesPainter& painter) const override
    {
        constexpr int RIGHT_GAP = 5;
        const TAColumns columns = m_series.GetColumns();
        // The view is clipped to the bars that exist, with an exclusive end. The plot height caps
        // the number of bins, so 600 bins on a plot of 400 pixels become 400.
        const std::vector<PriceBin> bins =
            CalcPriceBins(columns, std::max(draw.first, 0), std::min(draw.last + 1, GetSeriesSize()),
                          std::min(GetParam(0), draw.plot.Height()));
        if (bins.empty())
            return;
        const int lastPrice = draw.symbol.GetField(Field::Last);
        // Without a last price, the close of the last bar in the data picks the highlighted bin,
        // even when that bar is out of view.
        const CBarChartData bars =
            MakeBars(bins, FindPriceBin(bins, lastPrice > 0 ? lastPrice : columns.close.back()), painter.GetScale());

        // Negating the span turns it back into screen rows: a bin between y 100 and y 110 has the
        // range -110 to -100, so the top is 100 and the bottom 110.
        const CRect rect(draw.area.left + 1, -static_cast<int>(bars.GetSpan().to), draw.plot.right - RIGHT_GAP,
                         -static_cast<int>(bars.GetSpan().from));
        // The font has to be selected before CalcLayout and stay so through Draw, so that both
        // work with the same one.
        const ScopedFont font(draw.dc, draw.font);
        CBarLeftOdr chart;
        chart.CalcLayout(draw.dc, rect, bars);
        chart.Draw(draw.dc, bars, BarLabels::Shown);
    }

    // Returns the volume bars to draw. Their ranges are pixel rows counted from the bottom, not prices, so that they
    // also fit a logarithmic scale.
    CBarChartData MakeBars(const std::vector<PriceBin>& bins, int activeBin, const TAScale& scale) const
    {
        double total = 0;
        for (const PriceBin& bin : bins)
            total += bin.Volume;

        const int count = static_cast<int>(bins.size());
        CBarChartData bars;
        for (int row = 0; row < count; ++row) {
            // On an inverted scale the bins are taken backwards, three of them as 2, 1, 0, which
            // keeps the bars in the same screen order. The highlight compares index, not row, and
            // so stays with its bin.
            const int index = scale.range.max > scale.range.min ? row : count - 1 - row;
            const PriceBin& bin = bins[index];
            // Low and High change places on screen when the scale is inverted, so minmax puts the
            // two ends in order.
            const auto [from, to] = std::minmax({-1.0 * scale.ValueToY(bin.Low), -1.0 * scale.ValueToY(bin.High)});
            const auto color = [&](int usual, int active) {
                return m_owner.GetChartColor(index == activeBin ? active : usual);
            };
            bars.AddBar({{from, to},
                         bin.Volume,
                         GetLabel(bin.Volume, total),
                         color(Color::KChartPVHBar, Color::KChartPVHActiveBar),
                         color(Color::KChartPVHBarBorder, Color::KChartPVHActBarBorder),
                         color(Color::KChartPVHBarText, Color::KChartPVHActBarText)});
        }
        return bars;
    }

    CString GetLabel(double volume, double total) const
    {
        // An empty bin gets no label, which also keeps a total of 0 out of the divisions. A volume
        // of 250 out of 1000 reads 250, 25.00% or 250(25.00%).
        switch (volume > 0 ? GetParam(1) : NONE) {
        case VOLUME: return fmt::format("{:.0f}", volume);
        case SHARE: return fmt::format("{:.2f}%", volume / total * 100);
        case BOTH: return fmt::format("{:.0f}({:.2f}%)", volume, volume / total * 100);
        default: return {};
        }
    }

    std::vector<TAReading> GetReadings(const CStockKey&, int, Reader) const override
    {
        // This is the number of bins asked for; a low plot may show fewer.
        return {{GetSeriesTitle(0), std::to_string(GetParam(0)), {}, m_owner.GetChartColor(GetSeriesColor(0))}};
    }
};

}  // namespace

std::shared_ptr<CTASubBase> MakeVolumeByPrice(const TASpec& spec, const CTAIndexArgument& argument,
                                              const ITAChart& owner)
{
    return std::make_shared<CTADataPVHAccum>(spec, argument, owner);
}
