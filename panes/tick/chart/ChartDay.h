#pragma once

#include "panes/tick/chart/BenchmarkList.h"
#include "panes/tick/chart/ChartSource.h"
#include "panes/tick/chart/GrowingCurve.h"
#include "panes/tick/chart/IndValue.h"
#include "panes/tick/chart/OwnPrices.h"
#include "panes/tick/chart/TickBuckets.h"

// One symbol's day as the tick chart shows it with the given settings: curves and their ranges. It knows no window.
class CChartDay {
public:
    struct Benchmark {
        std::unique_ptr<CStockKey> symbol;
        int color = 0;
        // The benchmark's prices are multiplied by `factor` to draw them in this chart; 0: the benchmark can't be
        // drawn.
        double factor = 0;
    };

    struct Level {
        int price = 0;
        CString name;  // the names of all levels at that price, one a line
    };

    // The constructor subscribes the series that the settings need.
    CChartDay(std::unique_ptr<CChartSource> source, const CTickModeData& settings, int screenWidth);
    CChartDay(const CChartDay&) = delete;

    bool UpdateBenchmarks(int event, const NyDNotify& notice);  // true: the event concerned one of the benchmarks
    // Update adds the new trades to the curves. The lightning chart shows only the last `columns` trades.
    void Update(int columns);
    void ReloadOwnPrices();

    // Returns the curves in the order in which they are drawn. Update changes their points, but never adds or removes a
    // curve.
    const std::vector<Curve>& GetCurves() const { return m_curves; }
    const Curve* FindCurve(CurveName name) const { return ::FindCurve(m_curves, name); }
    const ChartRanges& GetRanges() const { return m_ranges; }

    const CChartSource& GetSource() const { return *m_source; }
    const CStockKey& GetSymbol() const { return m_symbol; }
    const SharedSeries<Trade>& GetTrades() const { return m_source->GetTrades(); }
    const MinuteSeries& GetMinutes() const { return m_source->GetMinutes(); }
    const CTickModeData& GetSettings() const { return m_settings; }
    bool IsLightningStyle() const { return m_settings.m_chart == TickChartStyle::Lightning; }
    bool IsVolumeShown() const;
    bool HasAverage() const;
    bool HasOtherLot() const { return m_settings.m_oddPrice && HasOddLots(); }
    bool HasOddGap() const { return m_settings.m_oddPriceDif && HasOddLots(); }
    bool HasFuturesGap() const;
    const CTimeAxis& GetTimeAxis() const { return m_timeAxis; }
    const std::vector<Benchmark>& GetBenchmarks() const { return m_benchmarks; }
    const std::optional<CIndValue>& GetIndicator() const { return m_indicator; }
    const std::vector<Level>& GetCdpLevels() const { return m_cdpLevels; }
    const std::vector<ChartOrder>& GetOrders() const { return m_orders; }
    const std::vector<int>& GetAlertPrices() const { return m_alertPrices; }

    // Returns the place on the time axis of the point that includes the trade.
    int GetPlaceOfTrade(int trade) const;
    int FindTradeForTime(int time) const;  // the last trade not later than `time`; -1: none
    // The last minute not later than `time`; null: none.
    const Minute* FindMinute(const MinuteSeries& minutes, int time) const;

    // The index of the last record not later than `time`, of `count` records ordered by time; -1: none.
    int FindByTime(int count, const std::function<int(int)>& timeOf, int time) const;

private:
    // What all points of the curves depend on. When one of these values changes, the curves are made anew.
    struct Basis {
        int firstTrade = 0;  // the first trade that the lightning chart shows
        int reference = NO_VALUE;
        int sourceEdition = 0;
        std::size_t skippedTrades = 0;
        bool operator==(const Basis&) const = default;
    };

    bool HasOddLots() const;
    void LoadBenchmarks();
    void LoadCdpLines();
    void AddOddLotSessions();
    void WidenSessionsToIndicator();
    void UpdateSkipSet();
    void UpdateBenchmarkFactors();
    int GetReferencePrice() const;

    void MakeCurves();
    void AddVolume();
    void AddGap(CurveName name, int series, int field, double factor);
    void AddIndicatorLine(int line);
    void AddAverage();
    void AddBenchmark(const Benchmark& benchmark);
    void AddOtherLot();
    void AddPrice();
    void AddCurve(Curve curve, CGrowingCurve::Records records);
    Curve MakePriceLine(CurveName name, int color) const;
    CGrowingCurve::Records EachMinute(std::function<const MinuteSeries&()> minutes,
                                      std::function<CurvePoint(const Minute&)> pointOf) const;
    CGrowingCurve::Records EachOwnMinute(std::function<CurvePoint(const Minute&)> pointOf) const;
    CGrowingCurve::Records EachTrade(std::function<double(const Trade&)> valueOf) const;
    std::optional<CurvePoint> AtTime(int time, CurvePoint point) const;
    void MeasureRanges();

    std::unique_ptr<CChartSource> m_source;
    CStockKey& m_symbol;
    CTickModeData m_settings;
    CTimeAxis m_timeAxis;
    std::optional<CTickBuckets> m_buckets;
    BenchmarkKind m_benchmarkKind = BenchmarkKind::Relative;
    std::vector<Benchmark> m_benchmarks;
    std::optional<CIndValue> m_indicator;
    std::vector<Level> m_cdpLevels;
    std::vector<ChartOrder> m_orders;
    std::vector<int> m_alertPrices;

    // Indexes of the trades marked "*", made at special prices. Lightning and microscope charts leave them out.
    std::set<int> m_skippedTrades;
    int m_specialPricesRead = 0;

    std::optional<Basis> m_basis;  // the values for which the curves were made; nothing: they must be made anew
    std::vector<Curve> m_curves;
    std::vector<CGrowingCurve> m_growth;  // for each of m_curves, the object that adds points to it
    ChartRanges m_ranges;
};

// The colour of line number `line` of an indicator.
int GetIndicatorLineColor(int line);
