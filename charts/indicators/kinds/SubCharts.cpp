// Sub-chart indicators whose series depend on their parameters or on the symbol.

#include "charts/indicators/TASubBase.h"
#include "charts/indicators/kinds/Kinds.h"
#include "modules/records/StockKey.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_SYMBOL_NAME = 39016;  // 商品名稱
constexpr UINT IDS_OPEN = 41051;         // 開
constexpr UINT IDS_HIGH = 41052;         // 高
constexpr UINT IDS_LOW = 41053;          // 低
constexpr UINT IDS_CLOSE = 41054;        // 收

// The volume with its averages; an average without a period is hidden.
class CTADataVol_Vol : public CTASubBase {
public:
    using CTASubBase::CTASubBase;

    bool IsSeriesShown(int series) const override
    {
        return CTASubBase::IsSeriesShown(series) && (series == 0 || GetParam(series - 1) > 0);
    }
};

// The holdings of a group of investors, with their net buying. A whole market has no holdings: there the line is the
// total of the net buying since the start of the year.
class CTAProductNetBuying : public CTASubBase {
public:
    using CTASubBase::CTASubBase;

    int GetLookBackBars() const override { return ShowsTotal() ? CTASubBase::GetLookBackBars() : 1; }

private:
    bool ShowsTotal() const { return m_argument.SymbolType == SymbolType::MarketIndex; }

    void RunFormula(const CStockKey& symbol, const TAPass& pass) override
    {
        if (ShowsTotal())
            CalcNetBuying(m_series.GetColumns(), m_series.GetLines(), m_argument.Param, pass);
        else
            CTASubBase::RunFormula(symbol, pass);
    }
};

// Another symbol's prices, as a line of its closes or as candles.
class CTAProductSymbolPrice : public CTASubBase {
public:
    using CTASubBase::CTASubBase;

    int GetSeriesCount() const override { return ShowsCandles() ? CTASubBase::GetSeriesCount() : 1; }

private:
    static constexpr int CANDLES = 2;
    enum Series { CLOSE, OPEN, HIGH, LOW };

    bool ShowsCandles() const { return GetParam(0) == CANDLES; }
    TAStyle GetDrawStyle() const override { return ShowsCandles() ? TAStyle::Candles : TAStyle::Lines; }

    std::vector<TAReading> GetReadings(const CStockKey& symbol, int bar, Reader reader) const override
    {
        if (!ShowsCandles())
            return CTASubBase::GetReadings(symbol, bar, reader);

        const COLORREF color = m_owner.GetChartColor(GetSeriesColor(CLOSE));
        const CString title = GetSeriesTitle(CLOSE);
        std::vector readings{reader == Reader::Title ? TAReading{title, {}, {}, color}
                                                     : TAReading{LoadString(IDS_SYMBOL_NAME), title, {}, color}};
        for (const auto& [series, label] :
             {std::pair{OPEN, IDS_OPEN}, {HIGH, IDS_HIGH}, {LOW, IDS_LOW}, {CLOSE, IDS_CLOSE}}) {
            const TAReading price = ReadSeries(symbol, series, bar, reader);
            const bool withTrend = reader == Reader::Title && series == CLOSE;
            readings.push_back({LoadString(label), price.value, {}, color, withTrend ? price.trend : TATrend::Unknown});
        }
        return readings;
    }
};

}  // namespace

std::shared_ptr<CTASubBase> MakeVolume(const TASpec& spec, const CTAIndexArgument& argument, const ITAChart& owner)
{
    return std::make_shared<CTADataVol_Vol>(spec, argument, owner);
}

std::shared_ptr<CTASubBase> MakeNetBuying(const TASpec& spec, const CTAIndexArgument& argument, const ITAChart& owner)
{
    return std::make_shared<CTAProductNetBuying>(spec, argument, owner);
}

std::shared_ptr<CTASubBase> MakeComparedSymbol(const TASpec& spec, const CTAIndexArgument& argument,
                                               const ITAChart& owner)
{
    return std::make_shared<CTAProductSymbolPrice>(spec, argument, owner);
}
