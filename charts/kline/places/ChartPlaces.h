// The position of everything in the areas of a K-line chart, in client pixels.
#pragma once

#include "charts/indicators/TitleBar.h"
#include "charts/kline/places/ChartFrame.h"
#include "charts/kline/places/PriceAxis.h"
#include "charts/kline/places/TimeAxis.h"
#include "ui/style/Colors.h"

class CChartView;
class CKChartModeData;
class CStockKey;
class CTAObj;

// The settings that say how a chart looks.
struct ChartLook {
    ChartLook() = default;
    // `frequency`: the one that the chart shows at the moment
    ChartLook(const CKChartModeData& settings, int frequency);

    int mainType = 0;  // the type of the main chart, a MainChart value
    int lineWidth = 1;
    bool showsGrid = true;
    bool showsValueAxis = true;
    bool showsHighLow = false;
    bool showsBackMarks = true;
    bool showsTitles = true;
    bool showsAverageTitles = true;
    int priceLabelColor = Color::Text;
    int textLine = 1;    // height of a line of text on the price axis
    TATitleFonts fonts;  // the axes use the font for digits, too
};

struct AreaPlaces {
    CRect frame;
    CRect plot;  // the rectangle of the bars, each of which has the same whole number of pixels
    CRect title;
    std::vector<TARange> scales;  // the value ranges of all scales: when one changes, all bars must be painted again
};

// A small "^" at the lower edge of the plot. It marks the bar that drops out of a moving average when the next bar
// comes.
struct MABackInfo {
    int x = 0;
    int color = 0;  // the average's colour, as its number in the colour set
};

struct PriceNote {
    CRect rect;
    CString text;
    int color = Color::Text;

    bool operator==(const PriceNote&) const = default;
};

struct ChartPlaces {
    ChartPlaces() = default;
    // Places everything in the areas, and lets the model's indicators lay out their axes and titles. The price range
    // stays `heldPrices` as long as all prices fit into it.
    ChartPlaces(const CTAObj& model, const CStockKey& symbol, const ChartFrame& frame, const ChartLook& look,
                TARange heldPrices = {});

    // PlacePlots and PlacePrices are steps of the constructor. Charts without indicators call them in this order.
    // PlacePlots places nothing when the chart is too small.
    void PlacePlots(const ChartFrame& frame, const ChartLook& look, int count);
    void PlacePrices(const CStockKey& symbol, const PriceSpread& spread, const ChartLook& look, bool logarithmic);
    // Places a note over the highest price or under the lowest.
    PriceNote PlaceNote(cstr text, CPoint price, bool isHigh, const CFont& font) const;

    bool IsEmpty() const { return areas.empty(); }
    int PlaceToX(int place) const { return areas[0].plot.left + (place - firstPlace) * placeWidth + placeWidth / 2; }
    int XToPlace(int x) const;

    std::vector<AreaPlaces> areas;  // the places within each area of the chart; empty: there is nothing to show
    int firstPlace = 0;
    int placeWidth = 1;
    int bodyWidth = 1;

    TAScale prices;
    int priceDecimals = 0;  // decimals of a price that is read off the axis between two labels
    std::vector<PriceLabel> priceLabels;
    std::vector<TimeLabel> timeLabels;
    std::vector<MABackInfo> backMarks;
    std::vector<PriceNote> highAndLow;
    PriceNote lackingRoom;  // a text that names the sub-charts for which the window is too low
};

// Today's price limits. A scale that includes them stays the same all day. Empty for a chart that leaves them out.
TARange GetShownLimits(const CStockKey& symbol, int frequency, const CChartView& view);

// The width that the bars of a chart can use.
int GetPlotWidth(const ChartFrame& frame);

// The rectangles to be painted anew after the newest bar has changed.
std::vector<CRect> FindChangedRects(const CTAObj& model, const ChartFrame& frame, const ChartPlaces& before,
                                    const ChartPlaces& now, const ChartLook& look);
