#pragma once

#include "modules/records/StockKey.h"
#include "panes/tick/chart/BenchmarkList.h"
#include "panes/tick/chart/ChartCurves.h"
#include "panes/tick/chart/IndValue.h"
#include "panes/tick/chart/OwnPrices.h"
#include "panes/tick/chart/TickBuckets.h"
#include "panes/tick/chart/TimeAxis.h"

// One symbol's day as the tick chart shows it under one set of settings: curves and their ranges. It knows no window.
class CChartDay {
public:
    struct Benchmark {
        std::unique_ptr<CStockKey> record;
        int color = 0;
    };

    struct Level {
        int price = 0;
        CString name;  // a line for each of the levels at that price
    };

    // It follows the series it needs. The record must outlive it.
    CChartDay(CStockKey& symbol, const CTickModeData& settings, int screenWidth);

    bool DigestForBenchmarks(int event, const NyDNotify& record);  // true: it concerned one of them
    // Reads the records again. The lightning chart takes only the last `columns` trades.
    void Update(int columns);
    void ReloadOwnPrices();

    const std::vector<Curve>& GetCurves() const { return m_curves; }  // bottom to top; always the same ones
    const Curve& GetPriceCurve() const { return m_curves.back(); }
    const Curve* GetOddPriceCurve() const { return HasOddPrice() ? &m_curves[m_curves.size() - 2] : nullptr; }
    const Curve* GetVolumeCurve() const { return IsVolumeShown() ? &m_curves.front() : nullptr; }
    const ChartRanges& GetRanges() const { return m_ranges; }

    // What is shown
    const CStockKey& GetSymbol() const { return m_symbol; }
    const CTickModeData& GetSettings() const { return m_settings; }
    bool IsLightningStyle() const { return m_settings.m_chart == TickChartStyle::Lightning; }
    bool IsVolumeShown() const;
    bool HasAverage() const;
    bool HasOddPrice() const { return m_settings.m_oddPrice && HasOddLots(); }
    bool HasOddGap() const { return m_settings.m_oddPriceDif && HasOddLots(); }
    bool HasFuturesGap() const;
    const CTimeAxis& GetTimeAxis() const { return m_timeAxis; }
    const std::vector<Benchmark>& GetBenchmarks() const { return m_benchmarks; }
    const std::optional<CIndValue>& GetIndicator() const { return m_indicator; }
    const std::vector<Level>& GetCdpLevels() const { return m_cdpLevels; }
    const std::vector<ChartOrder>& GetOrders() const { return m_orders; }
    const std::vector<int>& GetAlertPrices() const { return m_alertPrices; }

    int GetPlaceOfTrade(int trade) const;  // that of the point it went into
    int FindTradeForTime(int time) const;  // the last up to then; -1: none

    // The last of `count` records, ordered by time, that is not later than `time`; -1: none.
    int FindByTime(int count, const std::function<int(int)>& timeOf, int time) const;

private:
    bool HasOddLots() const;
    void LoadBenchmarks();
    void LoadCdpLines();
    void AddOddLotSessions();
    void WidenSessionsToIndicator();
    void UpdateSkipSet();

    // Curves
    void AddVolume();
    void AddGap(int series, int field, double factor);
    void AddAverage();
    void AddBenchmark(const Benchmark& benchmark);
    void AddOddPrice();
    void AddIndicator();
    void AddPrice();
    Curve& AddPriceLine(int color, int width);
    void AddMinutes(Curve& curve, const MinuteSeries& minutes, double factor = 1) const;
    void AddAtTime(Curve& curve, int time, CurvePoint point) const;
    void AddForTrades(Curve& curve, const std::function<double(const Trade&)>& valueOf) const;

    int GetReferencePrice() const;
    void MeasureRanges();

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

    std::set<int> m_skippedTrades;  // at special prices: no line passes them
    int m_specialPricesRead = 0;

    int m_firstTrade = 0;  // of the lightning chart
    std::vector<Curve> m_curves;
    ChartRanges m_ranges;
};

// The colour of that line of an indicator.
int GetIndicatorLineColor(int line);
