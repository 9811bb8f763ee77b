// Overlays of the main chart that a table row alone can't describe.

#include "charts/formulas/Averages.h"
#include "charts/formulas/Trends.h"
#include "charts/formulas/ZigZag.h"
#include "charts/indicators/TASubBase.h"
#include "charts/indicators/kinds/Kinds.h"
#include "modules/records/StockKey.h"
#include "ui/style/Colors.h"

namespace {

// Bands or a channel: as many lines on each side of the average as the parameters ask for.
class CTADataBBands : public CTASubBase {
public:
    using CTASubBase::CTASubBase;

    int GetSeriesCount() const override { return 2 * GetBandsPerSide(m_argument.Param) + 1; }

    // Returns the colour of a line. Lines at the same distance above and below the middle line have the same colour.
    int GetSeriesColor(int series) const override
    {
        const int middle = GetBandsPerSide(m_argument.Param);
        const auto distance = [&](int line) {
            return line < middle ? (middle - line) * GetParam(1) : (line - middle) * GetParam(2);
        };
        std::vector<int> seen;
        for (int line = 0; line <= series; ++line)
            if (line != middle && std::ranges::count(seen, distance(line)) == 0)
                seen.push_back(distance(line));
        const int place = static_cast<int>(std::ranges::find(seen, distance(series)) - seen.begin());
        return m_spec.series[0].color + (series == middle ? 0 : 1 + place);
    }
};

// Five lines, two of which run ahead of the bars with a hatched cloud between them.
class CTADataIKH : public CTASubBase {
public:
    using CTASubBase::CTASubBase;

    int GetLookAheadBars() const override { return std::max(GetParam(1), 0); }
    int GetRightMarginBars() const override { return GetLookAheadBars(); }
    bool DrawsOnPriceChart() const override { return true; }  // the hatched cloud would hide the bars' wicks

private:
    void DrawSeries(const TADraw& draw, const CSeriesPainter& painter) const override
    {
        for (TAPoint first : GetShownPoints(draw, IKH_FIRST_SPAN))
            if (const double second = GetValue(IKH_SECOND_SPAN, first.bar); second != TA_EMPTY)
                painter.DrawUpright(first.bar, first.value, second,
                                    second > first.value ? Color::KChartIKHCloudOverFirst
                                                         : Color::KChartIKHCloudUnderFirst);
        CTASubBase::DrawSeries(draw, painter);
    }
};

// The average cost of the controlling traders. The data give it in points and for a single share; the chart's prices
// are ticks for a whole trading unit.
class CTADataCtrlCost : public CTASubBase {
public:
    using CTASubBase::CTASubBase;

private:
    void RunFormula(const CStockKey& symbol, const TAPass& pass) override
    {
        CTASubBase::RunFormula(symbol, pass);
        const double factor = GetLotFactor(symbol) * pass.ticksPerPoint;
        for (double& cost : m_series.GetLines()[0].subspan(pass.start, pass.end - pass.start))
            cost *= cost != TA_EMPTY ? factor : 1;
    }

    static int GetLotFactor(const CStockKey& symbol)
    {
        const int shownUnit = symbol.GetField(Field::ShownUnit);
        return shownUnit > 0 ? shownUnit : std::max(symbol.GetField(Field::SharesPerUnit), 1);
    }
};

// A line of straight legs between turning points. Only the turning points have a value.
class CTADataZIGZAG : public CTASubBase {
public:
    using CTASubBase::CTASubBase;

    // Bars after the view are needed, too: the last leg in view ends at a later turning point.
    int GetLookAheadBars() const override { return GetLookBackBars(); }

    TARange GetValueRange(int, int) const override { return {}; }

private:
    std::vector<ZigZagPivot> GetPivots(int from) const
    {
        return GetZigZagPivots(m_series.GetLines(), from, GetSeriesSize());
    }

    void DrawSeries(const TADraw& draw, const CSeriesPainter& painter) const override
    {
        const std::vector<ZigZagPivot> pivots = GetPivots(draw.first);
        for (std::size_t i = 1; i < pivots.size() && pivots[i - 1].BarIndex <= draw.last; ++i) {
            const TAPoint leg[] = {{pivots[i - 1].BarIndex, pivots[i - 1].Price},
                                   {pivots[i].BarIndex, pivots[i].Price}};
            painter.DrawPolyline(leg, pivots[i].Direction == ZigZagPivot::Low ? Color::PriceDown : Color::PriceUp);
        }
    }

    std::vector<TAReading> GetReadings(const CStockKey& symbol, int bar, Reader) const override
    {
        const bool isPivot = std::ranges::count(GetPivots(bar), bar, &ZigZagPivot::BarIndex) > 0;
        const CString price = GetTexts(symbol).FormatValue(isPivot ? GetValue(0, bar) : TA_EMPTY, 0);
        return {{GetSeriesTitle(0), price, {}, m_owner.GetChartColor(GetSeriesColor(0))}};
    }
};

}  // namespace

std::shared_ptr<CTASubBase> MakeBands(const TASpec& spec, const CTAIndexArgument& argument, const ITAChart& owner)
{
    return std::make_shared<CTADataBBands>(spec, argument, owner);
}

std::shared_ptr<CTASubBase> MakeIKH(const TASpec& spec, const CTAIndexArgument& argument, const ITAChart& owner)
{
    return std::make_shared<CTADataIKH>(spec, argument, owner);
}

std::shared_ptr<CTASubBase> MakeControllerCost(const TASpec& spec, const CTAIndexArgument& argument,
                                               const ITAChart& owner)
{
    return std::make_shared<CTADataCtrlCost>(spec, argument, owner);
}

std::shared_ptr<CTASubBase> MakeZigZag(const TASpec& spec, const CTAIndexArgument& argument, const ITAChart& owner)
{
    return std::make_shared<CTADataZIGZAG>(spec, argument, owner);
}
