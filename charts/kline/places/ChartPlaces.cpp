/*
 * Calculates where everything in a K-line chart goes, in pixels, from the model's numbers, the
 * divided window and the look. The constructor first lays out the plots and the width of a bar's
 * place, since all later steps build on them. A CPlacer then fills in the main chart, the
 * sub-charts and the note on those without room, and the time labels come last. After a price
 * update, FindChangedRects compares two such results and returns the parts of the window to paint
 * again.
 */
#include "charts/kline/places/ChartPlaces.h"

#include "charts/indicators/Catalog.h"
#include "charts/kline/model/TAObj.h"
#include "charts/kline/settings/KChartModeData.h"

namespace {

constexpr int TITLE_INSET = 4;
constexpr int TITLE_GAP = 2;

// Returns the width of a bar's body. It is odd, so that the wick is in the middle, and leaves a gap to the next bar.
int CalcBarBodyWidth(int placeWidth)
{
    // In pixels. The bars of a short history have more room, but do not get wider than this.
    constexpr int WIDEST_ZOOM = 54;
    // An even width loses one pixel and an odd one stays: 6 gives 5 and 7 gives 7. Taking off two
    // more leaves bodies of 3 and 5. Width 4 gives 3 and keeps it, width 3 gives 1, and at width 1
    // the body fills the whole place, without a gap.
    const int odd = (std::min(placeWidth, WIDEST_ZOOM) - 1) | 1;
    return odd > 3 || placeWidth == 3 ? odd - 2 : odd;
}

bool IsAverage(const CTASubBase& overlay)
{
    // This relies on the order of the ids: those of the averages come before all others.
    return overlay.GetId() <= IndicatorId::LastAverage;
}

std::span<const KBar> GetShownBars(const CTAObj& model)
{
    // The model also holds bars outside the view, which are skipped here. The span points into the
    // model's own list, so it is valid only as long as that list is unchanged.
    return std::span(model.GetKBars()).subspan(model.GetFirstPlace(), model.GetWindow().shown);
}

// False for the weekly and the monthly chart of a futures spread, which can't be shown.
bool IsChartPaintable(const CStockKey& symbol, int frequency)
{
    return !symbol.IsSpread()
           || !(CFrequencyUtility::IsWAdjustW(frequency) || CFrequencyUtility::IsMAdjustM(frequency));
}

// Fills a ChartPlaces step by step.
class CPlacer {
public:
    // Only references are kept, so a placer must not outlive the call that makes it. Its methods
    // are const and still fill m_places, because constness does not extend through a reference.
    CPlacer(ChartPlaces& places, const CTAObj& model, const CStockKey& symbol, const ChartLook& look, int titleInset)
        : m_places(places)
        , m_model(model)
        , m_symbol(symbol)
        , m_look(look)
        , m_fontHeight(look.fonts.digits.GetHeight())
        , m_titleInset(titleInset)
    {
    }

    // The order matters: the height of the titles goes into the price spread, the spread decides
    // the price range, and the notes for the highest and lowest price need that range to find
    // their y.
    void PlaceMainChart(TARange heldPrices) const
    {
        AreaPlaces& area = m_places.areas[0];
        area.title = CalcMainChartTATitle();
        PriceSpread spread = GetPriceSpread();
        spread.held = heldPrices;
        m_places.PlacePrices(m_symbol, spread, m_look, m_model.IsLogScale());
        if (m_look.showsBackMarks)
            CalcMABackInfo();
        if (m_look.showsHighLow)
            PlaceHighAndLow();
    }

    void PlaceSubChart(AreaPlaces& area, CTASubBase& indicator) const
    {
        // The plot begins below the title, unless less than a line of text would be left for it.
        constexpr int LEAST_PLOT_LINES = 1;
        if (m_look.showsTitles && area.plot.bottom - GetTitleRow(area).bottom >= LEAST_PLOT_LINES * m_fontHeight)
            area.plot.top = GetTitleRow(area).bottom;

        const int first = m_model.GetFirstPlace(), last = m_model.GetLastPlace();
        // The plot must have its final top by now, because the axis is calculated for its height.
        // The first scale is the shared one; series with a scale of their own follow in the order
        // of the series. The range runs to the last place of the view, even where no bar has been
        // made yet, while the title shows the values at the newest bar in view.
        area.scales = {indicator.CalcValueAxis(m_symbol, first, last, area.plot, m_look.fonts.digits).range};
        for (int series = 0; series < indicator.GetSeriesCount(); ++series)
            if (indicator.HasOwnScale(series))
                area.scales.push_back(indicator.GetDataRange(series, first, last));
        if (m_look.showsTitles)
            area.title = indicator.LayoutTitle(m_symbol, m_look.fonts, GetTitleRow(area), m_model.GetLastShownPlace());
    }

    // Lists the sub-charts that have no room, behind the lowest title: by name, or only their number where the names
    // don't fit.
    void PlaceLackingRoom() const
    {
        CString names;
        int count = 0;
        const AreaPlaces* lowest = nullptr;
        for (int area = 0; area < std::ssize(m_places.areas); ++area) {
            if (!m_places.areas[area].frame.IsRectEmpty()) {
                // The areas run from top to bottom, so the last one with a height is the lowest.
                lowest = &m_places.areas[area];
            } else if (const CTASubBase* indicator = m_model.GetSubChart(area)) {
                names += (count++ > 0 ? " +" : "+") + GetIndicatorTitle(indicator->GetId());
            }
        }
        if (count == 0 || !lowest || !m_look.showsTitles)
            return;
        CRect row = GetTitleRow(*lowest);
        // With the row ending at 396 and the title at 200, 188 pixels are left after an inset on
        // both sides. An area without a title has its room counted from the start of the row.
        const int room = row.right - std::max(lowest->title.right, row.left) - 2 * TITLE_INSET;
        const CString text = m_look.fonts.text.GetTextWidth(names) <= room ? names : Format("+%d", count);
        row.left = row.right - m_look.fonts.text.GetTextWidth(text);
        m_places.lackingRoom = {row, text, Color::ChartTimeLabel};
    }

private:
    PriceSpread GetPriceSpread() const
    {
        const AreaPlaces& area = m_places.areas[0];
        // The division drops the small gaps between the rows: three rows of 14 pixels with two
        // gaps of 2 are 46 high, and 46 / 14 gives 3. Without titles the result is 0.
        PriceSpread spread{.bars = {},
                           .titleRows = area.title.Height() / GetTitleRow(area).Height(),
                           .withLabels = m_look.showsHighLow};
        // The bar just before the view counts too, if there is one, so its high or low can widen
        // the price range.
        const int first = std::max(m_model.GetFirstPlace() - 1, 0);
        for (int place = first; place <= m_model.GetLastShownPlace(); ++place) {
            const KBar& bar = m_model.GetKBars()[place];
            spread.bars = spread.bars.With({1.0 * bar.High, 1.0 * bar.Low});
        }

        spread.limits = GetShownLimits(m_symbol, m_model.GetFrequency(), m_model.GetView());

        // One overlay is enough to give spread.overlays a value, even if that range is empty.
        // Without overlays it stays unset, which is a different case.
        for (const CTAObj::Indicator& overlay : m_model.GetOverlays())
            spread.overlays =
                spread.overlays.value_or(TARange()).With(overlay.lines->GetValueRange(first, m_model.GetLastPlace()));
        return spread;
    }

    CRect GetTitleRow(const AreaPlaces& area) const
    {
        // The row is measured from the frame and not from the plot, whose top PlaceSubChart moves.
        // PlaceLackingRoom therefore gets the same row when it asks again later.
        const int top = area.frame.top + TITLE_GAP;
        // The row has to hold both fonts, so the taller one decides.
        const int height = std::max(m_fontHeight, m_look.fonts.text.GetHeight());
        return {area.frame.left + TITLE_INSET, top, area.frame.right - TITLE_INSET, top + height};
    }

    // Places the titles of the overlays, and returns the rectangle around them. The averages share a row; every other
    // overlay has a row of its own.
    CRect CalcMainChartTATitle() const
    {
        CRect all;
        CRect row = GetTitleRow(m_places.areas[0]);
        row.left += m_titleInset;
        const int left = row.left;
        for (const CTAObj::Indicator& overlay : m_model.GetOverlays()) {
            if (!m_look.showsTitles || (IsAverage(*overlay.lines) && !m_look.showsAverageTitles))
                continue;
            // The first title takes the row as it is. A further average goes on to the right of
            // all titles so far, two digits apart; another kind of overlay returns to the left
            // edge, one row lower.
            if (!all.IsRectEmpty() && IsAverage(*overlay.lines)) {
                row.left = all.right + 2 * m_look.fonts.digits.GetTextWidth("9");
            } else if (!all.IsRectEmpty()) {
                row.left = left;
                row.OffsetRect(0, row.Height() + TITLE_GAP);
            }
            all |= overlay.lines->LayoutTitle(m_symbol, m_look.fonts, row, m_model.GetLastShownPlace());
        }
        return all;
    }

    void CalcMABackInfo() const
    {
        // Marks the oldest bar that counts in the newest average. With the last bar at place 99
        // and a period of 20, that is place 80, since 80 to 99 are 20 bars. A period longer than
        // the bars in view gets no mark, as its bar would lie left of the plot.
        for (const CTAObj::Indicator& overlay : m_model.GetOverlays()) {
            const CTASubBase& lines = *overlay.lines;
            const bool averages =
                IsAverage(lines) || lines.GetId() == IndicatorId::Channel || lines.GetId() == IndicatorId::Bands;
            // Half the number of series picks the middle line: 0 for a single average, 1 for three
            // lines.
            const int period = lines.GetParam(0), middleLine = lines.GetSeriesCount() / 2;
            if (averages && period > 0 && period <= m_model.GetWindow().shown)
                m_places.backMarks.push_back(
                    {m_places.PlaceToX(m_model.GetLastShownPlace() + 1 - period), lines.GetSeriesColor(middleLine)});
        }
    }

    // Places the highest and the lowest price in view beside their bars. Of several equal ones the latest is marked.
    void PlaceHighAndLow() const
    {
        // Both searches return the first of several equal bars, so going backwards yields the
        // latest one. There must be at least one bar, which the constructor of ChartPlaces checks
        // before it makes a placer.
        const auto bars = GetShownBars(m_model) | std::views::reverse;
        // A line of closes never touches the highs and lows, so the notes have to name closes
        // there.
        const bool byClose = m_look.mainType == MainChart::CloseLine;
        const auto high = byClose ? &KBar::Close : &KBar::High, low = byClose ? &KBar::Close : &KBar::Low;
        const KBar &highest = *std::ranges::max_element(bars, {}, high),
                   &lowest = *std::ranges::min_element(bars, {}, low);
        m_places.highAndLow = {PlaceNote(highest, highest.*high, true), PlaceNote(lowest, lowest.*low, false)};
    }

    PriceNote PlaceNote(const KBar& bar, int price, bool isHigh) const
    {
        // The place comes from the bar's address, so `bar` must be an element of the model's list
        // and not a copy.
        const int x = m_places.PlaceToX(static_cast<int>(&bar - m_model.GetKBars().data()));
        return m_places.PlaceNote(m_symbol.GetPriceString(price), {x, m_places.prices.ValueToY(price)}, isHigh,
                                  m_look.fonts.digits);
    }

    ChartPlaces& m_places;
    const CTAObj& m_model;
    const CStockKey& m_symbol;
    const ChartLook& m_look;
    int m_fontHeight;
    int m_titleInset;
};

// True if a new price changes the indicator further back than the last piece of its lines.
bool ReachesBack(const CTASubBase* indicator)
{
    // The answer decides whether FindChangedRects repaints a whole area or just a strip around the
    // newest bar. An indicator missing here would keep outdated lines further left.
    const int id = indicator ? indicator->GetId() : 0;
    return id == IndicatorId::IKH || id == IndicatorId::VolumeByPrice || id == IndicatorId::ZigZag
           || GetTADataType(id) != 0 || (indicator && indicator->CountsFromLastBar());
}

bool ReachesBack(const CTAObj& model, int area)
{
    // Area 0 is the main chart, where a single such overlay is enough.
    if (area > 0)
        return ReachesBack(model.GetSubChart(area));
    return std::ranges::any_of(model.GetOverlays(),
                               [](const auto& overlay) { return ReachesBack(overlay.lines.get()); });
}

}  // namespace

// Copies what the placing needs from the settings. Titles and notes use the smaller fonts, while
// textLine, which spaces the price labels, is the height of the full-sized digits. The check for
// ticks relies on the order of the main chart types, with candles and bars at the front.
ChartLook::ChartLook(const CKChartModeData& settings, int frequency)
    : mainType(settings.GetMainChartType(settings.m_freq))
    , lineWidth(settings.m_lineWidth)
    , showsGrid(settings.m_showGrid)
    , showsValueAxis(settings.m_showYCoord)
    , showsHighLow(settings.m_showHighLowPrice)
    , showsBackMarks(settings.m_showMABackMark)
    , showsTitles(settings.m_showAllTAIndexTitle)
    , showsAverageTitles(settings.m_showMATitle)
    , textLine(settings.GetFont(FontKind::Digits).GetHeight())
    , fonts{settings.GetSmallerFont(FontKind::Text).GetFont(), settings.GetSmallerFont(FontKind::Digits).GetFont()}
{
    // A tick has one price, of which neither a candle nor a bar can be made.
    if (frequency == FREQ_TICK && mainType <= MainChart::OhlcBars)
        mainType = MainChart::CloseLine;
    if (mainType == MainChart::DualAxis)
        priceLabelColor = Color::KChartLine2;
}

ChartPlaces::ChartPlaces(const CTAObj& model, const CStockKey& symbol, const ChartFrame& frame, const ChartLook& look,
                         TARange heldPrices)
{
    // Without a bar in view there would be no highest or lowest one to mark, so no plots are made
    // and the constructor ends early.
    if (model.GetWindow().shown > 0 && IsChartPaintable(symbol, model.GetFrequency()))
        PlacePlots(frame, look, model.GetWindow().view);
    if (IsEmpty())
        return;

    // Places turn into pixels relative to this one, so it is set before the placer asks for any x.
    firstPlace = model.GetFirstPlace();
    const CPlacer placer(*this, model, symbol, look, frame.titleInset);
    // A hidden main chart keeps its entry with an empty frame, so that an index in `areas` is also
    // the number of the sub-chart.
    if (!areas[0].frame.IsRectEmpty())
        placer.PlaceMainChart(heldPrices);
    for (int area = 1; area < std::ssize(areas); ++area)
        if (CTASubBase* indicator = model.GetSubChart(area); indicator && !areas[area].frame.IsRectEmpty())
            placer.PlaceSubChart(areas[area], *indicator);
    placer.PlaceLackingRoom();
    // The plot of area 0 serves even when the main chart is hidden: PlacePlots gives all plots the
    // same left and right edge.
    timeLabels = CalcTimeAxisLabels(GetShownBars(model), model.GetFrequency(), areas[0].plot, model.GetWindow().view,
                                    look.fonts.digits);
}

void ChartPlaces::PlacePlots(const ChartFrame& frame, const ChartLook& look, int count)
{
    const auto areaCount = std::ranges::count_if(frame.areas, [](const CRect& area) { return !area.IsRectEmpty(); });
    // Each visible area needs a line of digits and a gap: with digits 12 pixels high, three areas
    // need 42. In a lower window no plots are made.
    const int leastHeight = (look.fonts.digits.GetHeight() + AREA_GAP) * static_cast<int>(areaCount);
    if (GetPlotWidth(frame) <= 0 || frame.chart.Height() < leastHeight)
        return;
    // All places have the same whole number of pixels. A plot width of 898 with 100 places gives 8
    // each and leaves 98 over.
    placeWidth = std::max(GetPlotWidth(frame) / count, 1);
    bodyWidth = CalcBarBodyWidth(placeWidth);

    const int width = count * placeWidth;
    // Half of the leftover goes to the left, but at most half a place, so the 98 pixels above move
    // the bars by 4 and the rest stays at the right. With more places than pixels the leftover is
    // negative and counts as 0.
    const int left = frame.chart.left + 1 + std::clamp(GetPlotWidth(frame) - width, 0, placeWidth) / 2;
    // One pixel is left free at the top, bottom and left for the frame line.
    for (const CRect& area : frame.areas)
        areas.push_back({area, {left, area.top + 1, left + width, area.bottom - 1}, {}, {}});
}

void ChartPlaces::PlacePrices(const CStockKey& symbol, const PriceSpread& spread, const ChartLook& look,
                              bool logarithmic)
{
    const CRect& plot = areas[0].plot;
    // The range comes first, because the conversion to pixels, the labels and their decimals all
    // follow from it. Storing it as the area's scale lets FindChangedRects notice when prices have
    // moved to another height.
    const TARange range = CalcMainChartLabelHighLow(symbol, spread, {plot.Height(), look.textLine}, logarithmic);
    areas[0].scales = {range};
    prices = {plot, range, logarithmic};
    priceLabels = CalcPriceAxisLabels(symbol, prices, look.textLine);
    priceDecimals = GetPriceAxisDecimals(symbol, range) + 1;
}

PriceNote ChartPlaces::PlaceNote(cstr text, CPoint price, bool isHigh, const CFont& font) const
{
    const CRect& plot = areas[0].plot;
    const CSize size = font.GetTextExtent(text);
    const int x = price.x - size.cx / 2, y = price.y + (isHigh ? -font.GetHeight() - 1 : 2);
    // The upper limit is applied first and the lower one last, so a text wider than the plot
    // starts at its left edge. In a plot from 0 to 100, a note 30 wide around x = 95 moves from 80
    // to 70.
    const CPoint topLeft(std::max(std::min(x, plot.right - size.cx), plot.left),
                         std::max(std::min(y, plot.bottom - size.cy), plot.top));
    return {{topLeft, size}, text};
}

int ChartPlaces::XToPlace(int x) const
{
    // Rounding down matters left of the plot: 3 pixels outside it, with places 8 wide, is the
    // place before the first, while an integer division would give the first. The result is not
    // limited to the view, and there must be plots.
    return firstPlace + static_cast<int>(std::floor(1.0 * (x - areas[0].plot.left) / placeWidth));
}

// GetShownLimits returns today's price limits if the chart keeps them in view, otherwise an empty range. A warrant's
// limits are left out, because they lie too far from its price.
TARange GetShownLimits(const CStockKey& symbol, int frequency, const CChartView& view)
{
    const Quote& quote = symbol.GetQuote();
    const bool isWarrant = symbol.GetSubType() == SubType::CallWarrant || symbol.GetSubType() == SubType::PutWarrant;
    // Both limits have to be known: a limit of 0 would stretch the range down to zero and flatten
    // the bars.
    if (!isWarrant && CFrequencyUtility::IsDayOrLonger(frequency) && view.ShowsNewestBar()
        && symbol.GetSymbolType() == SymbolType::Stock && quote.limitUp > 0 && quote.limitDown > 0)
        return TARange().With(quote.limitUp).With(quote.limitDown);
    return {};
}

int GetPlotWidth(const ChartFrame& frame)
{
    // The frame takes one pixel on either side.
    return frame.chart.Width() - 2;
}

std::vector<CRect> FindChangedRects(const CTAObj& model, const ChartFrame& frame, const ChartPlaces& before,
                                    const ChartPlaces& now, const ChartLook& look)
{
    // pixels by which the labels at an axis' ends reach beyond it
    const int overhang = look.fonts.digits.GetHeight() / 2 + 1;
    // A different number of areas or other time labels mean that the layout or the bars have
    // shifted, so everything is painted again. Past this check, an index into now.areas is also
    // valid in before.areas.
    if (now.areas.size() != before.areas.size() || now.timeLabels != before.timeLabels)
        return {(frame.chart | frame.valueAxis | frame.timeAxis).Inflated(0, overhang)};

    std::vector<CRect> rects;
    if (now.lackingRoom != before.lackingRoom)
        rects.push_back(now.lackingRoom.rect | before.lackingRoom.rect);
    for (int index = 0; index < std::ssize(now.areas); ++index) {
        const AreaPlaces& area = now.areas[index];
        if (area.frame.IsRectEmpty())
            continue;
        // A new scale moves every line of the area, and the notes on the highest and lowest price
        // can be anywhere in it, so a strip would not do. The rectangle runs on to the value axis,
        // whose labels change as well.
        if (area.scales != before.areas[index].scales || ReachesBack(model, index)
            || (index == 0 && now.highAndLow != before.highAndLow)) {
            rects.emplace_back(area.frame.left, area.frame.top - overhang, frame.valueAxis.right,
                               area.frame.bottom + overhang);
        } else if (model.GetView().ShowsNewestBar()) {
            const int x = now.PlaceToX(model.GetLastShownPlace());
            // The strip covers the neighbouring place too, since the line to the newest bar begins
            // there, plus the thickness of the line. With places 8 wide and a line of 1, it
            // reaches 11 pixels to each side.
            const int reach = now.placeWidth + look.lineWidth + 2;
            rects.push_back(CRect(x - reach, area.frame.top, x + reach, area.frame.bottom) & area.frame);
            // The title shows the newest values and can change its width, so its old and new
            // rectangles are joined.
            rects.push_back((area.title | before.areas[index].title) & area.frame);
        }
    }
    // The list is empty when nothing visible has changed, for example when the view is scrolled
    // back and all scales are the same.
    return rects;
}
