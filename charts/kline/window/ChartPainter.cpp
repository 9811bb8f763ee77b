/*
 * Paints a K-line chart that has already been laid out: positions come from ChartPlaces, values
 * and indicators from the model. Area 0 is the price chart with its overlays, and each higher area
 * belongs to the sub-chart that the model returns for the same index. The series are drawn strip
 * by strip, so that bars far from the region being repainted are skipped. The painter keeps only
 * references, so the context, model, symbol, frame, places and look must all outlive it.
 */
#include "charts/kline/window/ChartPainter.h"

#include "charts/kline/model/TAObj.h"
#include "charts/kline/settings/ChartRecords.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "ui/marks/DrawFunc.h"

CChartPainter::CChartPainter(CDC& dc, const CTAObj& model, const CStockKey& symbol, const ChartFrame& frame,
                             const ChartPlaces& places, const ChartLook& look)
    : m_dc(dc)
    , m_model(model)
    , m_symbol(symbol)
    , m_frame(frame)
    , m_places(places)
    , m_look(look)
{
}

void CChartPainter::DrawGrids() const
{
    if (!m_look.showsGrid)
        return;
    for (int index = 0; const AreaPlaces& area : m_places.areas) {
        // The increment stands in the first condition, so it runs for each area, even one without
        // an indicator or with an empty frame. Index therefore stays in step with the areas.
        if (const CTASubBase* indicator = m_model.GetSubChart(index++); indicator && !area.frame.IsRectEmpty())
            indicator->DrawAxisGridLines(m_dc, area.frame);
        if (!area.frame.IsRectEmpty())
            for (const TimeLabel& label : m_places.timeLabels)
                DrawGridLine({label.x, area.frame.top + 1}, {label.x, area.plot.bottom});
    }
    for (const PriceLabel& label : m_places.priceLabels)
        DrawGridLine({m_frame.chart.left + 1, label.y}, {m_frame.chart.right - 1, label.y});
}

// The back marks come last, outside the loop over strips, so they are drawn once and lie over the
// bars.
void CChartPainter::DrawSeries() const
{
    for (int index = 0; index < std::ssize(m_places.areas); ++index) {
        const AreaPlaces& area = m_places.areas[index];
        for (const CRect& strip : FindVisibleStrips(area.frame)) {
            const int overlap = m_look.lineWidth + 2;  // pixels that a line or mark reaches beyond its bar
            // firstPainted and lastPainted reach past the strip by the overlap and one more place,
            // so that a line to a point outside still gets drawn up to the strip's edge. With a
            // line width of 1 the overlap is 3: a strip from 64 to 96 asks for the places at 61
            // and 99, then one further on either side. The results may lie outside the model's
            // places; DrawKBars limits them.
            const TADraw draw{.dc = m_dc,
                              .symbol = m_symbol,
                              .plot = area.plot,
                              .area = area.frame,
                              .first = m_model.GetFirstPlace(),
                              .last = m_model.GetLastPlace(),
                              .prices = m_places.prices.range,
                              .barWidth = m_places.bodyWidth,
                              .pen = m_look.lineWidth,
                              .font = m_look.fonts.digits,
                              .firstPainted = m_places.XToPlace(strip.left - overlap) - 1,
                              .lastPainted = m_places.XToPlace(strip.right + overlap) + 1};
            // Keeps the extra places at the edges from painting into the neighbouring strips.
            const ScopedClip clip(m_dc, strip);
            if (index == 0)
                DrawMainChart(draw);
            else if (const CTASubBase* indicator = m_model.GetSubChart(index))
                indicator->Draw(draw);
        }
    }
    DrawMABackMarks();
}

void CChartPainter::DrawTitles(int underlinedArea) const
{
    const ScopedState state(m_dc);
    m_dc.SetFont(m_look.fonts.digits);
    m_dc.SetBkMode(TRANSPARENT);
    for (const PriceNote& note : m_places.highAndLow) {
        m_dc.SetTextColor(m_model.GetChartColor(note.color));
        CDrawFunc::DrawAdumbrate(m_dc, note.rect, m_model.GetChartColor(Color::ChartBG));
        m_dc.TextOut(note.rect.left, note.rect.top, note.text);
    }

    // The notes for high and low above are drawn even when titles are switched off; the note about
    // lacking room is not.
    if (!m_look.showsTitles)
        return;
    // A title may fill its area up to one pixel from the frame, but ends before the note about
    // lacking room if the two would meet. Areas that the note doesn't touch keep their full width.
    const auto titleRoom = [this](int area) {
        CRect room = m_places.areas[area].frame.Deflated(1, 1);
        if (const CRect& names = m_places.lackingRoom.rect; room.Intersects(names))
            room.right = names.left - Measure::cellPadding;
        return room;
    };
    // Switching off the average titles hides only overlays with an id up to LastAverage; the other
    // overlays keep theirs.
    for (const CTAObj::Indicator& overlay : m_model.GetOverlays())
        if (m_look.showsAverageTitles || overlay.lines->GetId() > IndicatorId::LastAverage)
            overlay.lines->DrawTitle(m_dc, titleRoom(0), underlinedArea == 0);
    for (int area = 1; area < std::ssize(m_places.areas); ++area)
        if (const CTASubBase* indicator = m_model.GetSubChart(area);
            indicator && !m_places.areas[area].frame.IsRectEmpty())
            indicator->DrawTitle(m_dc, titleRoom(area), underlinedArea == area);
    if (const PriceNote& note = m_places.lackingRoom; !note.text.empty()) {
        m_dc.SetFont(m_look.fonts.text);
        m_dc.SetTextColor(m_model.GetChartColor(note.color));
        CDrawFunc::DrawAdumbrate(m_dc, note.rect, m_model.GetChartColor(Color::ChartBG));
        m_dc.TextOut(note.rect.left, note.rect.top, note.text);
    }
}

void CChartPainter::DrawAxes() const
{
    const ScopedState state(m_dc);
    m_dc.SetBkMode(TRANSPARENT);
    if (m_dc.RectVisible(m_frame.timeAxis))
        DrawTimeAxis();
    if (!m_look.showsValueAxis || !m_dc.RectVisible(m_frame.valueAxis))
        return;

    const CFont& font = m_look.fonts.digits;
    m_dc.SetFont(font);
    m_dc.SetTextColor(m_model.GetChartColor(m_look.priceLabelColor));
    // Half the font height centres the text on its grid line: with a font 12 pixels high, a label
    // at y 100 starts at 94.
    for (const PriceLabel& label : m_places.priceLabels)
        m_dc.TextOut(m_frame.valueAxis.left, label.y - font.GetHeight() / 2, label.text);
    for (int area = 1; area < std::ssize(m_places.areas); ++area)
        if (CTASubBase* indicator = m_model.GetSubChart(area); indicator && !m_places.areas[area].frame.IsRectEmpty())
            indicator->DrawAxisLabels(m_dc, m_frame.valueAxis, font);
}

void CChartPainter::DrawGridLine(CPoint from, CPoint to) const
{
    CDrawFunc::DrawArtLine(m_dc, from, to, CDrawFunc::DOTTED, m_model.GetChartColor(Color::ChartGrid),
                           m_model.GetChartColor(Color::BG));
}

// The parts of `area` that are being painted, as strips of its full height. They include the value axis, where an empty
// sub-chart writes its "0".
std::vector<CRect> CChartPainter::FindVisibleStrips(const CRect& area) const
{
    constexpr int STEP = 32;

    std::vector<CRect> strips;
    // Tests columns of 32 pixels and joins visible neighbours. If the area starts at 0 and the
    // columns at 0, 32 and 96 are visible, the strips are 0 to 64 and 96 to 128. The last column
    // may reach up to 31 pixels past the value axis. An empty area gives no strips.
    for (int left = area.left; left < m_frame.valueAxis.right && !area.IsRectEmpty(); left += STEP) {
        const CRect column(left, area.top, left + STEP, area.bottom);
        if (!m_dc.RectVisible(column))
            continue;
        if (!strips.empty() && strips.back().right == left)
            strips.back().right = column.right;
        else
            strips.push_back(column);
    }
    return strips;
}

void CChartPainter::DrawMainChart(TADraw draw) const
{
    // The line of closes is thicker than the overlays, to stand out from them.
    constexpr int THINNEST_PRICE_LINE = 2;

    TADraw thinner = draw;
    // A line width of 1 gives 2 for the closes and 1 for the overlays; a width of 3 gives 3 and 2.
    // The draw parameter is a copy, so the sub-charts keep the width from the settings.
    draw.pen = std::max(draw.pen, THINNEST_PRICE_LINE);
    thinner.pen = draw.pen - 1;

    // Draws the last overlay first, so that the solid bars of the volume by price lie lowest.
    for (const CTAObj::Indicator& overlay : m_model.GetOverlays() | std::views::reverse)
        if (overlay.lines->DrawsOnPriceChart())
            overlay.lines->Draw(thinner);
    // The bars lie between two groups of overlays: those that draw on the price chart are already
    // beneath them, the others follow on top.
    DrawKBars(draw);
    for (const CTAObj::Indicator& overlay : m_model.GetOverlays())
        if (!overlay.lines->DrawsOnPriceChart())
            overlay.lines->Draw(thinner);
}

void CChartPainter::DrawKBars(const TADraw& draw) const
{
    const ScopedClip clip(m_dc, draw.area.Deflated(1, 1));
    const CSeriesPainter painter(draw, m_model, m_places.prices);
    // A place is used directly as the index of a bar, so the loop must stay within both the
    // strip's range and the model's. If the two don't meet, the loop doesn't run and no line is
    // drawn.
    const int last = std::min(draw.lastPainted, m_model.GetLastShownPlace());

    std::vector<TAPoint> closes;
    for (int place = std::max(draw.firstPainted, draw.first); place <= last; ++place) {
        const KBar& bar = m_model.GetKBars()[place];
        if (m_look.mainType == MainChart::CloseLine)
            closes.push_back({place, 1.0 * bar.Close});
        else if (m_look.mainType == MainChart::OhlcBars)
            painter.DrawCloseTickBar(place, bar.High, bar.Low, bar.Close);
        else
            painter.DrawCandle(place, bar.Open, bar.High, bar.Low, bar.Close);
    }
    // Candles and tick bars are drawn one by one, but the closes need their neighbours and so
    // become a single line after the loop.
    if (!closes.empty())
        painter.DrawPolyline(closes, Color::Text);
}

void CChartPainter::DrawMABackMarks() const
{
    constexpr int HEIGHT = 8, LEAST_WING = 3;

    const CRect& plot = m_places.areas[0].plot;
    // The wings follow the width of the bars within limits: a body of 10 gives 5, a body of 4 is
    // raised from 2 to 3, and a body of 20 is cut from 10 to 8.
    const int wing = std::clamp(m_places.bodyWidth / 2, LEAST_WING, HEIGHT);
    const ScopedClip clip(m_dc, plot);
    m_dc.SetSmoothing(true);
    for (const MABackInfo& mark : m_places.backMarks) {
        const CPoint caret[] = {
            {mark.x - wing, plot.bottom}, {mark.x, plot.bottom - HEIGHT}, {mark.x + wing, plot.bottom}};
        m_dc.SetPen({PS_SOLID, 1, m_model.GetChartColor(mark.color)});
        m_dc.Polyline(caret);
    }
}

void CChartPainter::DrawTimeAxis() const
{
    const CFont& font = m_look.fonts.digits;
    const COLORREF color = m_model.GetChartColor(Color::ChartTimeLabel);
    const int tickHeight = font.GetHeight() / 2;
    m_dc.SetTextColor(color);
    for (const TimeLabel& label : m_places.timeLabels) {
        m_dc.FillSolidRect(label.x, m_frame.timeAxis.top, 1, tickHeight, color);
        // Bold and normal labels can alternate, so the font is set for each of them.
        m_dc.SetFont(font.WithWeight(label.isBold ? FW_BOLD : FW_NORMAL));
        m_dc.TextOut(label.left, m_frame.timeAxis.top + tickHeight + 1, label.text);
    }
}
