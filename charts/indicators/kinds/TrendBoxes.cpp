// The tower line and the new-price line. They draw a box for each bar, and their title has a word for the trend.

#include "charts/formulas/Trends.h"
#include "charts/indicators/TASubBase.h"
#include "charts/indicators/kinds/Kinds.h"
#include "modules/records/StockKey.h"
#include "platform/resources/Resources.h"
#include "ui/style/Colors.h"

#include <cmath>
#include <numeric>
#include <ranges>

namespace {

constexpr UINT IDS_STILL_RISING = 41196;    // 續紅
constexpr UINT IDS_STILL_FALLING = 41197;   // 續黑
constexpr UINT IDS_TURNED_RISING = 41198;   // 翻紅
constexpr UINT IDS_TURNED_FALLING = 41199;  // 翻黑

// The smallest distance between two labels: the price step, coarser for rates and for very large prices.
int GetLabelUnit(const CStockKey& symbol, TARange prices)
{
    constexpr int RATE_UNIT = 10, MOST_STEPS = 10000, LARGE_PRICE = 1000;
    // The step is looked up at the highest price in view, while the test for large prices below
    // uses the lowest, so the whole range has to be large.
    const int step = symbol.FindSpread(static_cast<int>(prices.max));
    const int ticksPerPoint = static_cast<int>(std::pow(10, symbol.GetDecimalPt()));
    // The least common multiple keeps labels on both grids: a step of 4 gives 20, a step of 5
    // gives 10.
    if (symbol.GetSymbolType() == SymbolType::Rate)
        return std::lcm(step, RATE_UNIT);
    // Prices are in ticks. With two decimals, a step of 100 and a lowest price of 1500000, there
    // are 15000 steps and 15000 points, so the unit grows from 100 to 10000 ticks.
    const bool isLarge = prices.min / step >= MOST_STEPS && prices.min / ticksPerPoint > LARGE_PRICE;
    return isLarge && symbol.GetSymbolType() != SymbolType::Futures ? step * ticksPerPoint : step;
}

// Draws the boxes and words the trend from lines of one series: the two box edges, the trend and
// the trend before it, all read at the same bar. CTADataTLB inherits all of this and changes only
// when there is something to show and what stands in for it.
class CTADataTWR : public CTASubBase {
public:
    using CTASubBase::CTASubBase;

protected:
    int GetTrend(BoxLine line, int bar) const { return static_cast<int>(m_series.GetValue(line, bar)); }
    bool HasTrend(int bar) const
    {
        // TREND_NONE doesn't count as a trend: such a bar has its own colour but no word.
        return GetTrend(BOX_TREND, bar) == TREND_RISING || GetTrend(BOX_TREND, bar) == TREND_FALLING;
    }

private:
    TAValueAxis BuildAxis(const CStockKey& symbol, int first, int last, TAAxisRoom room) const override
    {
        const TARange prices = GetValueRange(first, last);
        // An empty range must be caught before GetLabelUnit, which looks up a price step and
        // divides by it.
        return prices.IsEmpty() || !HasDataInRange(first, last)
                   ? TAValueAxis{}
                   : BuildPriceAxis(prices, GetLabelUnit(symbol, prices), room);
    }

    void DrawSeries(const TADraw& draw, const CSeriesPainter& painter) const override
    {
        // The bars come from the BOX_FROM line alone; the other edge and the colour are then read
        // at the same bar.
        for (TAPoint from : GetShownPoints(draw, BOX_FROM))
            painter.DrawBox(from.bar, from.value, GetValue(BOX_TO, from.bar), GetStateColor(from.bar));
    }

    std::vector<TAReading> GetReadings(const CStockKey&, int bar, Reader) const override
    {
        return {{GetSeriesTitle(0), GetStateText(bar), {}, m_owner.GetChartColor(GetStateColor(bar))}};
    }

    int GetStateColor(int bar) const
    {
        switch (GetTrend(BOX_TREND, bar)) {
        case TREND_RISING: return Color::PriceUp;
        case TREND_FALLING: return Color::PriceDown;
        case TREND_NONE: return Color::KChartBarPriceEqual;
        default: return Color::Text;
        }
    }

    CString GetStateText(int bar) const
    {
        if (!HasTrend(bar))
            return GetNoValueText();
        // A rising bar after a falling one has turned, and after a rising one it is still rising.
        // A trend that follows TREND_NONE also counts as turned.
        const bool hasTurned = GetTrend(BOX_TREND, bar) != GetTrend(BOX_TREND_BEFORE, bar);
        if (GetTrend(BOX_TREND, bar) == TREND_RISING)
            return LoadString(hasTurned ? IDS_TURNED_RISING : IDS_STILL_RISING);
        return LoadString(hasTurned ? IDS_TURNED_FALLING : IDS_STILL_FALLING);
    }
};

// The new-price line. It shows nothing while no bar in view has a new box.
class CTADataTLB : public CTADataTWR {
public:
    using CTADataTWR::CTADataTWR;

private:
    bool HasDataInRange(int first, int last) const override
    {
        // The end of iota must not lie before its start. For first = 5 and last = 3 the bound
        // becomes 5, which gives an empty view and the answer false.
        return std::ranges::any_of(std::views::iota(first, std::max(first, last + 1)),
                                   [&](int bar) { return HasTrend(bar); });
    }

    CString GetPlaceholderLabel() const override { return GetNoValueText(); }
};

}  // namespace

std::shared_ptr<CTASubBase> MakeTowerLine(const TASpec& spec, const CTAIndexArgument& argument, const ITAChart& owner)
{
    return std::make_shared<CTADataTWR>(spec, argument, owner);
}

std::shared_ptr<CTASubBase> MakeNewPriceLine(const TASpec& spec, const CTAIndexArgument& argument,
                                             const ITAChart& owner)
{
    return std::make_shared<CTADataTLB>(spec, argument, owner);
}
