// What the main chart and each sub-chart of a K-line chart show at one frequency.
#pragma once

#include "charts/indicators/Catalog.h"
#include "modules/xml/SettingsTable.h"

// Page files store these numbers.
namespace MainChart {
enum : int { CloseLine, Candles, OhlcBars, PointAndFigure, DualAxis, None, LineBreak, Count };
}

constexpr bool TakesIndicators(int mainChart)
{
    return mainChart <= MainChart::OhlcBars || mainChart == MainChart::None;
}

namespace PriceScale {
enum : int { Linear = 1, Logarithmic };
}

// Whether an area is maximized, or hidden because another one is. Neither saved nor compared.
struct AreaState {
    enum Value { Normal, Maximized, Hidden };  // Hidden: because another area is maximized

    Value value = Normal;

    bool operator==(const AreaState&) const { return true; }
};

struct CKChartMainSetting {
    static constexpr int AVERAGE_COUNT = 8;
    static constexpr int CALC_TYPE_COUNT = 3;  // simple, exponential, weighted
    static constexpr int BASIS_TYPE_COUNT = 6;
    static constexpr int BIN_TEXT_COUNT = 4, ZIGZAG_UNIT_COUNT = 2, ZIGZAG_PRICE_COUNT = 4;

    // The numbers that the user can choose for each parameter. LoadAttr changes others to the nearest of these.
    static constexpr Range PERIODS{1, 1000};
    static constexpr std::array<Range, 3> OX_RANGES{Range{0, 1}, {1, 327670000}, {1, 10}};
    static constexpr std::array<Range, 4> CHANNEL_RANGES{PERIODS, {1, 100}, {1, 100}, {1, 5}};
    static constexpr std::array<Range, 4> BAND_RANGES{PERIODS, {1, 1000}, {1, 1000}, {1, 5}};
    static constexpr std::array<Range, 3> SAR_RANGES{Range{1, 100}, {1, 100}, {1, 10}};
    static constexpr Range PRICE_BINS{1, 100};
    static constexpr Range ZIGZAG_THRESHOLDS{1, 9999};

    int GetType() const { return State.value == AreaState::Hidden ? MainChart::None : Type; }

    // True if the indicator `id`, which lies over the prices, is switched on.
    bool IsOverlayShown(int id) const;
    void ShowOverlay(int id, bool show);
    TAParams GetOverlayParams(int id) const;

    // LoadAttr takes missing and invalid values from `defaults`. SaveAttr leaves out values that equal the defaults.
    void LoadAttr(const IAttrSet& set, int version, const CKChartMainSetting& defaults);
    void SaveAttr(IAttrSet& set, const CKChartMainSetting& defaults) const;

    // Compares all settings, but CompareSymbol only for the dual-axis chart.
    bool operator==(const CKChartMainSetting& other) const;

    int Type = MainChart::Candles;
    int Coord = PriceScale::Linear;
    std::array<int, 3> OX{1, 50, 3};  // kind of box size (0 a price, 1 a percentage), box size, boxes to reverse
    int TLB = 3;                      // number of lines that a price must break to turn the line-break chart
    CString CompareSymbol;            // the compared symbol of the dual-axis chart

    std::array<bool, AVERAGE_COUNT> bMA{true, true, true, true};
    std::array<int, AVERAGE_COUNT> MA{};
    std::array<int, AVERAGE_COUNT> MACalcType{};
    std::array<int, AVERAGE_COUNT> MABasisType{};

    bool Alligator = false;
    bool bMAChnnel = false;
    std::array<int, 4> MAChannel{10, 3, 3, 1};
    bool bBBand = false;
    std::array<int, 4> BBand{20, 200, 200, 1};  // period, upper and lower width in hundredths, lines on each side
    bool bSAR = false;
    std::array<int, 3> SAR{2, 2, 2};
    bool CDP = false;
    bool bIKH = false;
    std::array<int, 3> IKH{9, 26, 52};
    bool bPVHAccum = false;
    int PVHAccum = 10;
    int PVDisplayType = 0;
    bool bZigZag = false;
    int ZGParam = 5;
    int ZGParamType = 0;
    int ZGCalcBasis = 3;
    bool bCtrlCost = false;  // shows the average cost of the controlling traders; not saved

    double YRatio = 0;  // the area's share of the chart's height; 0: not chosen
    AreaState State;
};

struct CKChartSubSetting {
    static constexpr int NO_PARAMETER = -1;  // in a file: the indicator gets its default parameters

    bool IsShown() const { return SubChart && State.value != AreaState::Hidden; }

    int GetIndicatorID() const { return ID[1]; }
    void SetIndicatorID(int id);  // also sets the category; keeps the parameters

    TADefaultParams GetParams() const { return {nParam, Param, LabelShowType, ShowLine}; }
    void SetParams(const TADefaultParams& params);
    // Brings parameters from a file or an address into the ranges of the parameter dialog. NO_PARAMETER stays.
    void LimitParams();

    void LoadAttr(const IAttrSet& set, int version, const CKChartSubSetting& defaults);
    void SaveAttr(IAttrSet& set, const CKChartSubSetting& defaults) const;

    bool operator==(const CKChartSubSetting&) const = default;

    bool SubChart = false;
    std::array<int, 2> ID{IndicatorCategory::Technical, 1001};  // category, indicator
    TAParams nParam{6, 12, 2, 3};
    CString Param;
    int LabelShowType = 0;
    std::array<bool, 4> ShowLine{true, true};

    double YRatio = 0;
    AreaState State;
};
