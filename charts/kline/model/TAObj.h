#pragma once

#include "charts/indicators/TASubBase.h"
#include "charts/kline/bars/DataSeries.h"
#include "charts/kline/model/ChartView.h"
#include "ui/style/ColorSet.h"

struct KChartLayout;

// MapKDataFrequency returns the frequency code with which a symbol's history is requested. With the setting
// ShowTSEKData, a stock's bars of a day or longer have codes of their own.
int MapKDataFrequency(const CStockAttr& symbol, int frequency);

// The numbers of a K-line chart: all bars of a symbol, the window of them that the view needs, and the indicators'
// values in that window. It knows no pixels and keeps no pointer to the symbol's record.
//
// Bars are counted in two ways: a slot from the oldest bar of all, a place from the start of the window.
class CTAObj final : public ITAChart {
public:
    enum class Change { None, LastBar, All };

    // An indicator of the chart, with the data that it reads.
    struct Indicator {
        std::shared_ptr<CTASubBase> lines;  // the indicator itself; null: the settings name an unknown one
        bool isOffered = true;              // the indicator is offered for this symbol and frequency
        std::optional<CKDataSeries> series;
        TABars records;  // records of the data series, one for each place

        bool IsWaiting() const { return series && series->IsWaiting(); }
    };

    CTAObj() = default;
    CTAObj(const CTAObj&) = delete;  // not copied: the indicators point back at their model

    // LoadKData, ReloadKData, ResetData and ApplyChartSettings change what is shown: call Calculate afterwards.
    void LoadKData(const CStockKey& symbol, int frequency);  // loads the bars, and scrolls to the newest one
    void ReloadKData(const CStockKey& symbol);               // keeps the same bars in view
    void ResetData(int frequency);
    void ApplyChartSettings(const CStockKey& symbol, const KChartLayout& layout, bool withOverlays);
    std::vector<int> GetTickSeries() const;  // tick series that the indicators need in the symbol's record
    void SetColorSet(const CColorSet& colors) { m_colors = colors; }
    const CColorSet& GetColorSet() const { return m_colors; }
    CChartView& GetView() { return m_view; }
    void Calculate(const CStockKey& symbol);

    // Updates the bars and values after trades, or when the clock has moved on. Calculates only the bars that changed.
    Change UpdateLiveBars(const CStockKey& symbol);

    // Bars
    int GetFrequency() const { return m_bars.GetFrequency(); }
    const CKBarSeries& GetBars() const { return m_bars; }
    bool IsWaiting() const { return m_isWaiting; }  // true: the history is still on its way
    int GetBarCount() const { return m_bars.GetCount(); }
    const CChartView& GetView() const { return m_view; }
    int SlotToPlace(int slot) const { return slot - m_firstLoaded; }
    int GetFirstPlace() const { return m_window.before; }
    int GetLastPlace() const { return m_window.before + m_window.view - 1; }
    int GetLastShownPlace() const { return m_window.before + m_window.shown - 1; }  // the newest bar in view
    double GetHighestVolume() const;                                                // the highest volume in view

    // Indicators
    const std::vector<Indicator>& GetOverlays() const { return m_overlays; }
    int GetSubChartCount() const { return static_cast<int>(m_subCharts.size()); }
    CTASubBase* GetSubChart(int area) const;  // areas count from 1; may be null
    bool IsSubChartWaiting(int area) const;   // true: the indicator's data are still on their way
    bool IsWhole() const;                     // true: all data of the bars and indicators have arrived

    TAWindow GetWindow() const override { return m_window; }
    const TABars& GetKBars() const override { return m_places; }
    COLORREF GetChartColor(int number) const override { return m_colors.GetColor(number); }
    bool IsLogScale() const override { return m_isLogScale; }
    int GetLotSize() const override { return m_lotSize; }
    bool HasVolume() const override { return m_hasVolume; }

private:
    Indicator MakeIndicator(const CStockKey& symbol, const CTAIndexArgument& argument) const;
    void ForEachOffered(const std::function<void(Indicator&)>& visit);

    bool TakesTrades() const;
    TAWindow CalcWindow();
    int GetLoadedCount() const { return m_window.before + m_window.shown + m_window.after; }
    void NormaliseBars(const CStockKey& symbol, int from);
    const TABars& PrepareInput(const CStockKey& symbol, Indicator& indicator, int from) const;

    CKBarSeries m_bars;
    bool m_isWaiting = false;
    CChartView m_view;
    TAWindow m_window;
    int m_firstLoaded = 0;  // the position of the first loaded bar in the whole history
    TABars m_places;

    std::vector<Indicator> m_overlays;
    std::vector<Indicator> m_subCharts;
    CColorSet m_colors;
    bool m_isLogScale = false;
    bool m_hasVolume = true;
    int m_lotSize = 1;
};
