#pragma once

#include "modules/utility/Frequency.h"
#include "panekit/framework/ModeData.h"
#include "panes/tick/TickKinds.h"

// Page files store the numbers of these choices.
enum class TickLayout {
    Single = 1,    // only the tabbed region
    ChartAbove,    // the chart above the tabbed region
    ChartBeside,   // the chart to the left of the tabbed region
    QuoteInLeft,   // chart over quote panel, both to the left of the tabbed region
    QuoteInLower,  // the chart above, the quote panel to the left of the tabbed region
};
enum class TabAlign { Top = 1, Bottom };
enum class TickChartStyle { BySymbol = 1, Minutes, Lightning, Line, Microscope, MinuteBars };
enum class PriceRangeMode { BySymbol = 1, Limits, Automatic, FixedPercent, Centered };
enum class PriceLabelMode { Price = 1, Percent };
enum class LineColoring { Single = 1, ByMove };
enum class VolumeDisplay { None = 1, OwnArea, Overlaid };
enum class VolumeScaling { Linear = 1, Logarithmic };

// The settings of a tick pane and of all its views. Members have the names that the page file uses.
class CTickModeData : public CModeDataOf<CTickModeData, PaneMode::Tick, CSymbolModeData> {
public:
    TickLayout GetEffectiveLayout() const { return m_isLayoutOverridden ? TickLayout::Single : m_layout; }
    // The kinds that the user has chosen; empty: those that suit the symbol.
    const std::vector<int>& GetActiveRotatePaneIDs() const;

    // Shows only price, volume and the marks of high and low, as in a new chart. The font stays.
    void ResetChartToPlain();

    void Validate() override;
    BOOL LoadAttr(IAttrSet* set, int version) override;
    void SetInitSymbolParam(cstr head) override;
    BOOL SetSymbol(cstr id, BOOL force = FALSE, BOOL testOnly = FALSE) override;
    BOOL AcceptsListType(ListType) const override { return TRUE; }
    int GetFreqType() const override { return m_freqType; }
    void ResetUnpinned() override;
    bool* GetContentPin() override { return &m_userSubMode; }

    bool m_showTitle = true;
    bool m_showSymbolID = true;
    bool m_showGroupInfo = false;
    TickLayout m_layout = TickLayout::QuoteInLeft;
    // true: only the tabbed region is shown for now, whatever m_layout says; never saved
    bool m_isLayoutOverridden = false;
    int m_subchart = TickKind::Trades;  // the kind in the tabbed region
    bool m_showTab = true;
    TabAlign m_tabAlignType = TabAlign::Bottom;
    std::vector<int> m_rotatePaneID;        // all kinds of content, in the user's order
    std::vector<int> m_selectRotatePaneID;  // the kinds of content that the user has ticked
    // true: m_rotatePaneID and m_selectRotatePaneID are saved with a system page
    bool m_userSubMode = false;
    bool m_rotate = false;
    int m_cycleTime = 5;  // with m_rotate, the next kind of content is shown after this many seconds
    bool m_symbolRotate = false;
    int m_symbolCycleTime = 5;  // with m_symbolRotate, the next symbol is shown after this many seconds

    TickChartStyle m_chart = TickChartStyle::BySymbol;
    PriceRangeMode m_yScale = PriceRangeMode::BySymbol;
    int m_percent = 5;
    PriceLabelMode m_yLabel = PriceLabelMode::Price;
    LineColoring m_lineColor = LineColoring::Single;
    int m_lineWidth = 2;
    VolumeDisplay m_volume = VolumeDisplay::OwnArea;
    VolumeScaling m_volumeScale = VolumeScaling::Linear;
    bool m_showBenchmark = true;
    bool m_showInd = false;
    int m_ind = 0;
    bool m_showMOPrice = false;  // shows the prices of the user's orders and fills
    bool m_showAlertPrice = false;
    bool m_showMaxMinPrice = true;
    bool m_showCDP = false;
    bool m_showAvgLine = true;
    bool m_showPriceDiff = false;
    bool m_showMaxMinuteVol = false;
    bool m_oddPrice = false;
    bool m_oddPriceDif = false;

    // Other views
    int m_pvhFreq = 1;             // volumes by price: 1 of the day, 2 of ten days
    int m_pvhZoom = 0;             // zoom of the volumes by price, 0 to 6
    int m_bestBuySellQdtType = 3;  // the best bids and asks: 3 as a ladder, 4 side by side
    int m_freqType = FREQ_DAY;
    bool m_latestAtTop = false;
    // the column by which the symbol's warrants, futures and options are sorted; -1: none
    int m_derivedGridSortedCol = -1;
    int m_derivedGridSortedState = 0;
    int m_compareGridSortedCol = -1;
    int m_compareGridSortedState = 0;
    CString m_htmlSetting;
    int m_baMarket = 1;
    int m_preMarketSim = 1;  // trial matches before the open: 1 as a list, 2 as a chart
    int m_htType = 0;        // which table of block trades, 1 to 4; only a page file sets it
    bool m_noUpDown = false;
    int m_tseMarket = 2;
    int m_subMarket = 2;
    int m_openBAMarket = 2;
    bool m_oddTSSimulate = false;
    bool m_showTickChartForOdd = true;
    bool m_showHighLowPriceForOdd = false;
    int m_chartCoordTypeForOdd = 0;  // the price axis for odd lots: 0 automatic, 1 up to the limits
    bool m_showOddPriceDifForOdd = true;

    // The program does not read these, but older versions refuse a page file without them.
    int m_yScaleL = 0;
    int m_yScaleU = 0;

    static const SettingsTable<CTickModeData> s_settings;
};
