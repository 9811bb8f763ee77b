#pragma once

// The interface between a chart model and its indicators.

#include "charts/formulas/Formula.h"
#include "platform/core/String.h"
#include "platform/core/Types.h"

// One bar of a chart: its prices, or in Extra the values of a data series for it.
struct KBar {
    int Date = 0;  // the trading day as yyyymmdd; 0: there is no bar
    int Time = 0;
    int Open = 0;  // Open to Close: prices x 10^decimals
    int High = 0;
    int Low = 0;
    int Close = 0;
    double Volume = 0;
    std::array<double, 4> Extra{TA_EMPTY, TA_EMPTY, TA_EMPTY, TA_EMPTY};
    int ShownDate = 0;  // the calendar date, while Date is the trading day
};
using TABars = std::vector<KBar>;

// Arguments for making an indicator.
struct CTAIndexArgument {
    int Id = 0;
    int SymbolType = 0;
    CString Text;  // key of the data series, if the indicator reads one
    TAParams Param{};
    std::array<bool, 4> ShowLine{};
};

// The window of bars that a chart has loaded. Indicators count bars from its start.
struct TAWindow {
    int view = 0;    // how many bars fit on the screen
    int shown = 0;   // bars in the view
    int before = 0;  // bars loaded before the view
    int future = 0;  // future bars that already have a date
    int after = 0;   // bars loaded after the view
};

// All that an indicator asks of the chart model that owns it.
class ITAChart {
public:
    virtual TAWindow GetWindow() const = 0;
    virtual const TABars& GetKBars() const = 0;  // the prices, one entry for each place of the window
    virtual COLORREF GetChartColor(int number) const = 0;
    virtual bool IsLogScale() const = 0;  // true: the main chart's prices have a logarithmic scale
    virtual int GetLotSize() const = 0;
    virtual bool HasVolume() const = 0;

protected:
    ~ITAChart() = default;
};
