#pragma once

// The table row that describes one indicator. The tables themselves stand in rows/.

#include "charts/formulas/Records.h"
#include "charts/indicators/Bars.h"
#include "charts/indicators/Styles.h"
#include "charts/indicators/ValueAxis.h"
#include "charts/indicators/ValueTexts.h"

#include <memory>
#include <optional>

class CTASubBase;
struct TASpec;

// The ids that chart models and settings know by name.
namespace IndicatorId {
enum : int {
    ShortToMarginRatio = 3,
    ComparedSymbol = 37,
    VolumePerTrade = 55,
    KD = 1002,
    MACD = 1004,
    KDJ = 1030,
    NewPriceLine = 1031,
    Volume = 2001,
    FirstAverage = 3001,
    LastAverage = 3008,
    Alligator = 3009,
    Channel = 3010,
    Bands = 3011,
    SAR = 3012,
    CDP = 3013,
    IKH = 3014,
    VolumeByPrice = 3015,
    ZigZag = 3016,
    ControllerCost = 3017,
    FirstOfWarrants = 3501,
};
}

// One shown series; series k is line k of the formula.
struct TASeriesSpec {
    static constexpr int ALWAYS = -1, BY_POSITION = -1;

    UINT text = 0;                 // string id of the series' name; 0: the indicator's name
    const char* title = "{text}";  // pattern of the title; {p0} to {p3} stand for parameters
    TAExpression value = nullptr;  // calculates the series when there is no formula
    int color = BY_POSITION;       // the colour's number in the colour set
    int lineSwitch = ALWAYS;       // shown only while this entry of ShowLine is on
};

// The data series that an indicator reads in place of the prices.
struct TADataNeed {
    int type = 0;  // the DataType of the series; 0: the indicator reads prices
    int list = 0;  // the information table that names the series' keys
};

// The bar at which a running total starts.
enum class TAOrigin { FirstBar, YearStart, Every300Bars, Every420Bars };

enum class TAValidity { Any, NotNegative, Positive };
enum class TAListing { Offered, Hidden };
enum class TALegendUnit { OnRequest, Always };

using TALookBack = int (*)(const TAParams&);
using TATitle = CString (*)(const TASpec&, const CTAIndexArgument&, int series, bool omitName);
using TAMaker = std::shared_ptr<CTASubBase> (*)(const TASpec&, const CTAIndexArgument&, const ITAChart&);

struct TASpec {
    int id = 0;
    UINT name = 0;  // string id of the indicator's name
    TADataNeed data{};
    TAFormula formula = nullptr;
    std::optional<TAParams> defaults{};
    const char* defaultText = "";
    TALookBack lookBack = nullptr;  // how many bars the indicator reads before the view; null: one
    TAOrigin origin = TAOrigin::FirstBar;

    TAStyle style = TAStyle::Lines;
    std::vector<TASeriesSpec> series = std::vector<TASeriesSpec>(1);
    TAAxisKind axis = TAAxisKind::General;
    TANumber number = TANumber::Plain;  // how the values are written; Fine or Fraction suit ratios better than Plain
    TAUnit unit = TAUnit::None;
    TALegendUnit legendUnit = TALegendUnit::OnRequest;
    TAValidity validity = TAValidity::Any;
    TAListing listing = TAListing::Offered;

    TATitle title = nullptr;  // a title that the patterns of the series can't express
    TAMaker make = nullptr;   // makes an indicator that has a class of its own

    bool IsOverlay() const { return id >= IndicatorId::FirstAverage && id < IndicatorId::FirstOfWarrants; }
};
