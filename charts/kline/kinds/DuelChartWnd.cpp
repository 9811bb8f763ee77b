/*
 * Draws the closes of the pane's symbol and of a compared symbol as two lines over the same slots,
 * each on a price scale of its own. PrepareSlots opens the compared symbol and loads its bars,
 * Place builds the lines and scales, and OnPlaced follows with the title and the markers. Live
 * trades take the shorter way through PlaceNewestBars, which repeats only the placing. m_compared
 * is null while nothing is compared, and m_comparedLine can be unset even when it is not, so the
 * two are tested separately.
 */
#include "charts/kline/kinds/DuelChartWnd.h"

#include "charts/kline/model/BarTexts.h"
#include "charts/kline/settings/KChartModeData.h"
#include "modules/utility/TextUtil.h"
#include "panekit/framework/PaneWnd.h"
#include "platform/drawing/Scoped.h"
#include "platform/resources/Resources.h"
#include "ui/alerts/AlertMarks.h"

namespace {

constexpr UINT IDB_SWITCH_SYMBOL = 25190;
constexpr UINT IDS_SWITCH_SYMBOL = 43681;  // 切換商品...

constexpr int OWN_COLOR = Color::KChartLine2, COMPARED_COLOR = Color::KChartLine1;

enum TipTool { OWN_LINE_TIP = 2, COMPARED_LINE_TIP, BADGE_TIP };

// Spans the closes of the line and the highs and lows of its bars. Bars whose low is not above
// zero are left out, since RatioOf divides by the minimum.
TARange GetPriceRange(const CHostedLine& line, const CKBarSeries& bars, TARange limits)
{
    TARange range = line.GetCloseRange();
    for (const CHostedLine::Point& point : line.GetPoints())
        if (const VELHistData& bar = bars[point.slot]; bar.low > 0)
            range = range.With(bar.high).With(bar.low);
    // The limits may widen a range but not create one: an empty range stays empty, and its ratio
    // is then 1.
    return range.IsEmpty() ? range : range.With(limits);
}

double RatioOf(TARange range)
{
    return range.IsEmpty() ? 1 : range.max / range.min;
}

// Works with ratios instead of differences, hence the square roots. A range that already has the
// ratio stays as it is: for 100 to 121 and 1.21, max is sqrt(121 * 100 * 1.21) = 121 and min is
// sqrt(100 * 121 / 1.21) = 100.
TARange WidenedTo(double ratio, TARange range)
{
    const double max = std::sqrt(range.max * range.min * ratio);
    return range.With({max, std::sqrt(range.min * max / ratio)});
}

void Tint(std::vector<InspectorRow>& rows, COLORREF color)
{
    for (InspectorRow& row : rows)
        row.color = color;
}

}  // namespace

const MessageMap CDuelChartWnd::s_messages{&CTAChartWnd::s_messages,
                                           {
                                               {WM_LBUTTONDOWN, &CDuelChartWnd::OnLButtonDown},
                                               {WM_LBUTTONDBLCLK, &CDuelChartWnd::OnLButtonDblClk},
                                           }};

void CDuelChartWnd::OnDataNotify(int event, const NyDNotify* notice, bool changed)
{
    const bool concernsCompared = m_compared && m_compared->OnNyDSDataNotify(event, notice);
    CTAChartWnd::OnDataNotify(event, notice, changed);
    // Server time is let through although it is no notice about the compared symbol, because its
    // live bars are updated then as well.
    if (!m_compared || !IsDataAvailable() || (!concernsCompared && event != NyDEvent::ServerTime))
        return;

    if (event == NyDEvent::SymbolChange || event == NyDEvent::SymbolTick || event == NyDEvent::ServerTime) {
        const CTAObj::Change change = m_comparedModel.UpdateLiveBars(*m_compared);
        // The title is placed even if no bar has changed; it repaints only when its own contents
        // differ.
        PlaceComparedTitle();
        if (change != CTAObj::Change::None)
            PlaceNewestBars(change == CTAObj::Change::All);
    } else if (!changed) {
        ApplyChartSettings();
    }
}

INT_PTR CDuelChartWnd::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    const auto tip = [&](UINT tool, const CRect& rect, cstr text) {
        *info = {m_hWnd, tool, rect, text};
        return INT_PTR{tool};
    };
    // A line has no rectangle of its own, so a square of 5 by 5 pixels around the cursor serves as
    // the area of the tip.
    const CRect around = CRect(point, CSize(1, 1)).Inflated(2, 2);
    if (m_comparedTitle.GetBadgeRect().PtInRect(point))
        return tip(BADGE_TIP, m_comparedTitle.GetBadgeRect(), m_comparedTitle.GetBadgeTip());
    // The menu text ends in dots that a tip does not need, so it is cut at the first one.
    if (m_comparedTitle.GetButtonRect().PtInRect(point))
        return tip(IDS_SWITCH_SYMBOL, m_comparedTitle.GetButtonRect(),
                   GetSubstringBefore(LoadString(IDS_SWITCH_SYMBOL), "."));
    // Each line is tested on its own scale. Where both are near, the pane's symbol wins.
    if (m_line && m_line->IsNear(point, m_places.prices))
        return tip(OWN_LINE_TIP, around, GetStockKey()->GetName());
    if (m_comparedLine && m_comparedLine->IsNear(point, m_comparedPlaces.prices))
        return tip(COMPARED_LINE_TIP, around, m_compared->GetName());
    return CTAChartWnd::OnToolHitTest(point, info);
}

std::vector<InspectorRow> CDuelChartWnd::BuildToolTexts(const ChartPlace& place)
{
    std::vector<InspectorRow> rows = CTAChartWnd::BuildToolTexts(place);
    if (rows.empty())
        return rows;
    // The rows begin with the time: one row for days and longer, two for minutes. Their colour is
    // saved before Tint paints over all rows, and is put back afterwards.
    const int timeRows = CFrequencyUtility::IsDayOrLonger(m_model.GetFrequency()) ? 1 : 2;
    const COLORREF timeColor = rows.front().color;
    Tint(rows, m_model.GetChartColor(OWN_COLOR));
    for (int row = 0; row < timeRows; ++row)
        rows[row].color = timeColor;

    // The two series can differ in their bars, so the compared bar is looked up by the time stamp
    // and not by the index. Without a match, the rows of the pane's symbol stand alone.
    const auto slot = m_comparedLine
                          ? m_comparedModel.GetBars().FindAlongside(m_model.GetBars().GetStamp(place.point.bar))
                          : std::nullopt;
    if (!slot)
        return rows;
    // The cursor's value is a price on the right scale. Going to its height and back through the
    // left scale gives the compared symbol's price at the same spot.
    const double price = m_comparedPlaces.prices.YToValue(ValueToY(MAIN_AREA, place.point.value));
    std::vector others = CBarTexts(m_comparedModel, *m_compared, m_comparedPlaces.priceDecimals)
                             .BuildToolTexts({MAIN_AREA, {*slot, price}});
    Tint(others, m_model.GetChartColor(COMPARED_COLOR));
    // The time rows are skipped, as the first set already shows them.
    rows.insert(rows.end(), others.begin() + timeRows, others.end());
    return rows;
}

void CDuelChartWnd::PrepareSlots()
{
    CTAChartWnd::PrepareSlots();
    OpenCompareSymbol();
    if (m_compared && IsDataAvailable()) {
        const int frequency = m_model.GetFrequency();
        m_compared->UpdateQuote();
        // A compared symbol without adjusted data is loaded at the unadjusted frequency, even if
        // the pane's symbol shows adjusted prices.
        m_comparedModel.LoadKData(
            *m_compared, m_compared->IsAdjustDataAvailable() ? frequency : CFrequencyUtility::Unadjusted(frequency));
        m_comparedModel.Calculate(*m_compared);
    } else {
        // Drops the bars of an earlier comparison, which would otherwise stay in the model.
        m_comparedModel.ResetData(m_model.GetFrequency());
    }
    m_comparedMarkers = MatchMarkers(m_compared.get(), m_comparedModel.GetBars());
}

ChartFrame::Measures CDuelChartWnd::GetMeasures() const
{
    ChartFrame::Measures measures = CTAChartWnd::GetMeasures();
    measures.hasSecondTitle = m_compared != nullptr;
    // The left axis takes its room even without a compared symbol; DrawLeftAxis then repeats the
    // labels of the right one.
    measures.hasLeftAxis = true;
    return measures;
}

ChartPlaces CDuelChartWnd::Place(const CStockKey& symbol)
{
    const CKBarSeries& bars = m_model.GetBars();
    // The slots of both lines come from the bars of the pane's symbol. A series without a point in
    // view gives no line at all.
    const auto lineOf = [&](const CKBarSeries& series) {
        CHostedLine line(series, bars, GetView().GetFirst(), GetView().GetLast());
        return line.GetPoints().empty() ? std::nullopt : std::optional(std::move(line));
    };
    const auto rangeOf = [&](const CHostedLine& line, const CKBarSeries& series, const CStockKey& symbol) {
        return GetPriceRange(line, series, GetShownLimits(symbol, m_model.GetFrequency(), GetView()));
    };

    ChartPlaces places = symbol.IsSpread() ? ChartPlaces() : CTAChartWnd::Place(symbol);
    m_line = places.IsEmpty() ? std::nullopt : lineOf(bars);
    // The compared line exists only together with the pane's own, so code that has m_comparedLine
    // may rely on m_line.
    m_comparedLine = m_line && m_compared ? lineOf(m_comparedModel.GetBars()) : std::nullopt;
    if (!m_line)
        return {};

    const TARange own = rangeOf(*m_line, bars, symbol);
    const TARange other = m_comparedLine ? rangeOf(*m_comparedLine, m_comparedModel.GetBars(), *m_compared) : own;
    // The larger ratio counts for both. For 100 to 110 (1.1) and 50 to 60 (1.2) it is 1.2: the
    // first range gets a top of sqrt(110 * 100 * 1.2), about 114.9, and the second keeps its ends.
    const double ratio = std::max(RatioOf(own), RatioOf(other));
    const auto placePrices = [&](ChartPlaces& target, const CStockKey& symbol, TARange range) {
        target.PlacePrices(symbol, {.bars = WidenedTo(ratio, range), .withLabels = m_look.showsHighLow}, m_look,
                           m_model.IsLogScale());
    };
    placePrices(places, symbol, own);
    // The copy gives the compared symbol the same layout, and only its prices are placed anew.
    // Without a compared line it stays equal to the places of the pane's symbol.
    m_comparedPlaces = places;
    if (m_comparedLine)
        placePrices(m_comparedPlaces, *m_compared, other);
    // Has to follow both scales, since the notes are anchored to points on them.
    PlaceNotes(places, symbol);
    return places;
}

void CDuelChartWnd::OnPlaced()
{
    CTAChartWnd::OnPlaced();
    // Lines from an earlier placing must not remain, or the tips would still find them.
    if (m_places.IsEmpty())
        m_line = m_comparedLine = std::nullopt;
    PlaceComparedTitle();
    m_comparedMarkers.Place(m_places.prices.rect, [this](int slot) {
        return m_comparedLine ? m_comparedLine->GetAnchor(slot, m_comparedPlaces.prices) : std::nullopt;
    });
}

void CDuelChartWnd::DrawTitle(CDC& dc)
{
    CTAChartWnd::DrawTitle(dc);
    if (!m_compared || !dc.RectVisible(m_frame.secondTitle))
        return;
    m_comparedTitle.Draw(dc, m_isComparedHovered);
    DrawAlertMark(*this, dc, {m_compared->GetID(), m_comparedTitle.GetAlertMarkRect()});
    // The button image is loaded at the first drawing and kept from then on.
    if (m_buttonImages.GetImageCount() == 0)
        m_buttonImages.Create(IDB_SWITCH_SYMBOL, CQuoteTitle::BUTTON_SIZE, 0, CLR_NONE);
    m_buttonImages.DrawTinted(&dc, 0, m_comparedTitle.GetButtonRect().TopLeft(), m_model.GetChartColor(Color::Text));
}

void CDuelChartWnd::DrawSeries(CDC& dc, const CChartPainter&)
{
    DrawLeftAxis(dc);
    m_comparedMarkers.DrawMarkers(dc);
    m_markers.DrawMarkers(dc);
    // Begins after the axis and the markers, which are not to be clipped. It keeps the lines
    // inside the chart's border.
    const ScopedClip clip(dc, m_frame.chart.Deflated(1, 1));
    if (m_comparedLine)
        m_comparedLine->DrawLineOnHost(dc, m_comparedPlaces.prices, m_model.GetChartColor(COMPARED_COLOR),
                                       m_look.lineWidth);
    // Drawn last, so that it lies over the compared line. m_line is used without a test: this
    // method needs a chart that has been placed.
    m_line->DrawLineOnHost(dc, m_places.prices, m_model.GetChartColor(OWN_COLOR), m_look.lineWidth);
}

void CDuelChartWnd::OnLiveBars(const CStockKey&, CTAObj::Change change, int)
{
    PlaceNewestBars(change == CTAObj::Change::All);
}

void CDuelChartWnd::OnHover(CPoint point)
{
    CTAChartWnd::OnHover(point);
    const bool isHovered = GetSecondTitleRect().PtInRect(point);
    // Stores the new state and repaints the title only when the mouse enters or leaves it.
    if (std::exchange(m_isComparedHovered, isHovered) != isHovered)
        InvalidateRect(GetSecondTitleRect());
}

const CDRInfo* CDuelChartWnd::HitTestMarker(CPoint point) const
{
    const CDRInfo* own = CTAChartWnd::HitTestMarker(point);
    // Where markers overlap, the one of the pane's symbol is found.
    return own ? own : m_comparedMarkers.HitTest(point);
}

bool CDuelChartWnd::KeepsMouseAt(CPoint point) const
{
    return GetSecondTitleRect().PtInRect(point) || m_comparedTitle.GetButtonRect().PtInRect(point)
           || CTAChartWnd::KeepsMouseAt(point);
}

void CDuelChartWnd::OnLButtonDown(UINT flags, CPoint point)
{
    // The button comes first, then all that lies outside the title, so the last branch is a click
    // on the compared name. It reads m_compared without a test; while there is no such symbol,
    // PlaceComparedTitle sets a blank title.
    if (m_comparedTitle.GetButtonRect().PtInRect(point))
        GetParent()->PostMessage(WM_COMMAND, ChartCommand::ChooseComparedSymbol);
    else if (!GetSecondTitleRect().PtInRect(point))
        CTAChartWnd::OnLButtonDown(flags, point);
    else if (CPaneWnd* pane = GetHostPane())
        pane->SetPageSymbol(CString(m_compared->GetID()), FALSE, TRUE);
}

void CDuelChartWnd::OnLButtonDblClk(UINT flags, CPoint point)
{
    if (GetSecondTitleRect().PtInRect(point))
        OpenTrendPage(CString(m_compared->GetID()));
    else
        CTAChartWnd::OnLButtonDblClk(flags, point);
}

// Opens the record of the compared symbol. The pane's own symbol needs none, since the chart already shows its line.
void CDuelChartWnd::OpenCompareSymbol()
{
    const CString id = GetKChartModeData().GetCompareSymbol();
    if (!GetStockKey() || GetStockKey()->IsMyID(id))
        return m_compared.reset();
    // Keeps the open record when the symbol is still the same, apart from upper and lower case.
    if (m_compared && EqualsNoCase(id, m_compared->GetID()))
        return;
    m_compared = std::make_unique<CStockKey>();
    // An id that cannot be set up counts as no comparison.
    if (!m_compared->Setup(id))
        m_compared.reset();
}

// Places and repaints both lines after a trade. While their price scales stay the same, only the last step of each line
// is painted again.
void CDuelChartWnd::PlaceNewestBars(bool haveMoved)
{
    if (haveMoved || m_places.IsEmpty())
        return CalcKChartInfo();
    // Must be read before Place, which overwrites m_comparedPlaces. OnPlaced in turn works on
    // m_places and so comes after the exchange.
    const TARange comparedBefore = m_comparedPlaces.prices.range;
    const ChartPlaces before = std::exchange(m_places, Place(*GetStockKey()));
    OnPlaced();
    if (m_places.prices.range != before.prices.range || m_comparedPlaces.prices.range != comparedBefore
        || m_places.highAndLow != before.highAndLow) {
        Invalidate();
    } else {
        // A trade moves only the newest point, and with it the step from the last but one bar:
        // with 100 bars, from index 98 to 99. The line width and 2 more pixels make room for the
        // stroke.
        const int left = BarToX(MAIN_AREA, m_model.GetBarCount() - 2) - m_look.lineWidth - 2;
        InvalidateRect(CRect(left, m_frame.chart.top, m_frame.chart.right, m_frame.chart.bottom) & m_frame.chart);
    }
    ReportBars();
}

void CDuelChartWnd::PlaceComparedTitle()
{
    m_comparedModel.SetColorSet(GetColors());
    CQuoteTitle title;
    if (m_compared)
        title = {m_comparedModel, *m_compared, GetKChartModeData(), m_frame.secondTitle, {COMPARED_COLOR, true}};
    // Most useful at each tick: an unchanged title causes no repaint.
    if (title == m_comparedTitle)
        return;
    // Alert marks sit beside the name, so they are removed when it moves; DrawTitle draws them
    // again.
    if (title.GetNameRect() != m_comparedTitle.GetNameRect()) {
        RemoveAlertMarks(*this);
        InvalidateRect(m_frame.title);
    }
    m_comparedTitle = std::move(title);
    InvalidateRect(m_frame.secondTitle);
}

// Places the notes at the highest and the lowest price. The compared line's notes are left out where they would
// overlap.
void CDuelChartWnd::PlaceNotes(ChartPlaces& places, const CStockKey& symbol) const
{
    std::vector<PriceNote>& notes = places.highAndLow;
    notes.clear();
    const auto add = [&](const CHostedLine& line, const TAScale& scale, const CStockKey& symbol, int color) {
        // Copied before this line adds its notes, so they are tested against those of the other
        // line and not against each other. The pane's symbol goes first and finds the copy empty,
        // so both its notes stay.
        const std::vector<PriceNote> taken = notes;
        const auto [highest, lowest] = line.FindHighLowBars();
        for (const auto& [point, isHigh] : {std::pair{highest, true}, {lowest, false}}) {
            PriceNote note = places.PlaceNote(symbol.GetPriceString(point.close), *line.GetAnchor(point.slot, scale),
                                              isHigh, m_look.fonts.digits);
            note.color = color;
            if (std::ranges::all_of(taken,
                                    [&](const PriceNote& other) { return (other.rect & note.rect).IsRectEmpty(); }))
                notes.push_back(note);
        }
    };
    if (m_look.showsHighLow)
        add(*m_line, places.prices, symbol, OWN_COLOR);
    if (m_look.showsHighLow && m_comparedLine)
        add(*m_comparedLine, m_comparedPlaces.prices, *m_compared, COMPARED_COLOR);
}

// Labels the left axis with the compared symbol's prices, at the same heights as the labels of the right axis.
void CDuelChartWnd::DrawLeftAxis(CDC& dc) const
{
    // With a compared symbol but no line, its scale is just a copy of the right one and would give
    // wrong prices, so the axis stays empty.
    if (m_frame.leftAxis.IsRectEmpty() || !dc.RectVisible(m_frame.leftAxis) || (m_compared && !m_comparedLine))
        return;
    const CFont& font = m_look.fonts.digits;
    const ScopedState state(dc);
    dc.SetFont(font);
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(m_model.GetChartColor(m_compared ? COMPARED_COLOR : OWN_COLOR));
    for (const PriceLabel& label : m_places.priceLabels) {
        const CString text = m_compared ? FormatAxisPrice(*m_compared, m_comparedPlaces.prices.YToValue(label.y),
                                                          m_comparedPlaces.priceDecimals - 1)
                                        : label.text;
        // Aligned to the right edge of the axis, with the middle of the text at the height of the
        // label.
        dc.TextOut(m_frame.leftAxis.right - font.GetTextWidth(text), label.y - font.GetHeight() / 2, text);
    }
}
