#pragma once

#include "charts/indicators/Catalog.h"
#include "charts/indicators/TASubBase.h"
#include "modules/records/CountedUnit.h"
#include "modules/records/StockKey.h"
#include "ui/style/ColorSet.h"

// CStoppedMarket: the embedded market with its clock stopped, as long as this object lives.
class CStoppedMarket {
public:
    CStoppedMarket();
    ~CStoppedMarket();

private:
    std::shared_ptr<void> m_services;
};

// The default parameters of an indicator, with all optional lines switched on.
CTAIndexArgument GetUsualArgument(int id);

// CTestChart: one indicator over a symbol's day bars, either below the candles or drawn over them.
class CTestChart final : public ITAChart {
public:
    static constexpr int VIEW = 70;
    static constexpr int FREE_PLACES = 3;

    // Makes a chart with this indicator. Without `symbol` it takes one that suits the indicator.
    explicit CTestChart(CTAIndexArgument argument, cstr symbol = {});

    // Loads the bars of a view that ends `barsBack` bars before the newest one. `before`: how many earlier bars are
    // loaded, too; by default as many as the indicator needs.
    void Load(int barsBack = 0, std::optional<int> before = {});
    void Calculate() { m_indicator->Calculate(m_key, m_input, m_lastSlot); }
    void CalculateLast(int newBars) { m_indicator->CalculateLast(m_key, m_input, m_lastSlot, newBars); }

    // ChangeLastBar, AppendBar and KeepBars change the loaded bars as a running market does.
    void ChangeLastBar();
    void AppendBar();
    void KeepBars(int count);
    void PutIntoOneDay();  // makes the day bars look like minutes of one day

    void Paint(CDC& dc, const CRect& rect);
    static CRect GetArea(const CRect& rect) { return {rect.left, rect.top, rect.right - 64, rect.bottom}; }

    CTASubBase& Indicator() { return *m_indicator; }
    const CStockKey& Key() const { return m_key; }
    CColorSet& Colors() { return m_colors; }
    std::vector<double> ValuesAt(int bar) const;  // returns the value of each of the indicator's curves at `bar`
    int GetLastBar() const { return m_window.before + m_window.shown - 1; }
    std::vector<InspectorRow> GetLegend(TALegendOptions options = {}) const;

    TAWindow GetWindow() const override { return m_window; }
    const TABars& GetKBars() const override { return m_bars; }
    COLORREF GetChartColor(int number) const override { return m_colors.GetColor(number); }
    bool IsLogScale() const override { return false; }
    int GetLotSize() const override { return GetSharesPerCountedUnit(m_key); }
    bool HasVolume() const override { return true; }

private:
    void ReadHistory();
    void FillWindow();
    TARange DrawCandles(const TADraw& draw) const;

    CStockKey m_key;
    CColorSet m_colors;
    std::shared_ptr<CTASubBase> m_indicator;
    TABars m_history;  // prices and records together
    int m_firstLoaded = 0;
    int m_lastSlot = 0;
    TAWindow m_window;
    TABars m_bars;
    TABars m_input;
};
