// CMChartData: how it is drawn.
#include "panes/multichart/MChartData.h"
#include "panes/multichart/MultiChartModeData.h"
#include "platform/core/Calendar.h"
#include "platform/drawing/Scoped.h"
#include "platform/resources/Resources.h"
#include "ui/grid/FieldColors.h"
#include "ui/marks/DrawFunc.h"
#include "ui/marks/TradeStatus.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_NO_DATA_TODAY = 63391;  // 不提供當日資訊
constexpr int HOUR = 3600;

void DrawGridLine(CDC& dc, CPoint from, CPoint to, const CColorSet& colors)
{
    CDrawFunc::DrawArtLine(dc, from, to, CDrawFunc::DOTTED, colors.GetColor(Color::ChartGrid),
                           colors.GetColor(Color::BG));
}

}  // namespace

// The layers are painted in a fixed order: ground, hour grid, line of 0, frame, volume bars,
// benchmark and last the chart's own line, which so stays on top.
void CMChartData::Draw(CDC& dc, const MChartLook& look, const CMChartData* benchmark) const
{
    const CRect& area = m_rects.priceArea;
    // The time strip counts too, since DrawTimeGrid writes its labels there, outside the price
    // area.
    if (area.IsRectEmpty() || !dc.RectVisible(area | m_rects.timeStrip))
        return;
    const ScopedState state(dc);
    dc.SetBkMode(TRANSPARENT);
    if (IsEndOfDayOnly()) {
        dc.SetFont(look.settings.GetFont(FontKind::Text).GetFont());
        dc.SetTextColor(look.colors.GetColor(Color::Text));
        dc.DrawText(LoadString(IDS_NO_DATA_TODAY), area, DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_END_ELLIPSIS);
        return;
    }

    dc.FillSolidRect(area, look.colors.GetColor(Color::ChartBG));
    if (m_symbol)
        DrawTimeGrid(dc, look);
    if (const int middle = RatioToY(0, look.scaleTop); look.scaleTop > 0)
        DrawGridLine(dc, {area.left + 1, middle}, {area.right, middle}, look.colors);
    dc.FrameSolidRect(area, look.colors.GetColor(Color::ChartBorder));

    // Clips only from here on, because the hour labels lie outside the price area. DrawVolumeBars
    // and DrawLine also read this clip to skip what need not be painted.
    const ScopedClip clip(dc, area);
    const int width = look.settings.m_lineWidth;
    if (look.settings.m_volChart)
        DrawVolumeBars(dc, look.colors.GetColor(Color::ChartVolumeBar));
    // The benchmark is one pixel thinner than the chart's own line but at least 1: a width of 3
    // gives 2, and 1 stays 1. Both lines use the same scaleTop, so their heights can be compared.
    if (benchmark)
        DrawLine(dc, *benchmark, look.scaleTop, std::max(width - 1, 1), look.colors.GetColor(Color::Benchmark0));
    DrawLine(dc, *this, look.scaleTop, width, look.colors.GetColor(Color::ChartPriceEven));
}

void CMChartData::DrawTitle(CDC& dc, const MChartLook& look, bool isHovered) const
{
    if (m_rects.titleLine.IsRectEmpty() || !dc.RectVisible(m_rects.statusIcon | m_rects.titleLine | m_rects.secondLine))
        return;
    const QuoteCellStyle style{look.colors, look.settings.GetFont(FontKind::Text),
                               look.settings.GetFont(FontKind::Digits)};
    const ScopedState state(dc);
    dc.SetBkMode(TRANSPARENT);
    DrawStatusIcon(dc, look);

    // GetChartNamedAt tests the same rectangle, so the underlined name is also the part that
    // reacts to a click.
    const CRect name = GetNameRect(look);
    const COLORREF nameColor = GetSymbolNameColor(m_id, &look.colors);
    // Set only after DrawStatusIcon, which selects a smaller font into the same DC.
    dc.SetFont(style.textFont.GetFont());
    dc.SetTextColor(nameColor);
    dc.DrawText(GetName(look), name, DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX | DT_END_ELLIPSIS);
    if (isHovered)
        dc.FillSolidRect(name.left, name.bottom - 1, name.Width(), 1, nameColor);

    // Index of the first figure that moves to the second line. With ChangeBelow, figure 0 stays
    // beside the name; -1 matches no index, so the figures all stay on the title line.
    const int firstBelow = look.titleLayout == TitleLayout::AllBelow      ? 0
                           : look.titleLayout == TitleLayout::ChangeBelow ? 1
                                                                          : -1;
    CRect rest = m_rects.titleLine;
    rest.left = (name | GetAlertMarkRect(look)).right;
    for (int index = 0; m_symbol && index < std::ssize(m_figures); ++index) {
        if (index == firstBelow)
            rest = m_rects.secondLine;
        const int width = MeasureQuoteCell(m_figures[index], style);
        if (width <= rest.Width())
            DrawQuoteCell(dc, {rest.left, rest.top, rest.left + width, rest.bottom}, m_figures[index], style);
        // Advances even past a figure that was left out, so that no later one fills its place.
        // With 40 pixels left, a figure of 50 is skipped and leaves -10, which also rules out a
        // following one of 20. Only the change to the second line starts afresh.
        rest.left += width;
    }
}

void CMChartData::DrawTimeGrid(CDC& dc, const MChartLook& look) const
{
    const CFont& font = look.settings.GetSmallerFont(FontKind::Digits).GetFont();
    const COLORREF color = look.colors.GetColor(Color::ChartTimeLabel);
    const CRect &area = m_rects.priceArea, &strip = m_rects.timeStrip;
    const bool withLabels = dc.RectVisible(strip.Inflated(0, font.GetHeight() / 2));
    dc.SetFont(font);
    dc.SetTextColor(color);

    // The leftmost x at which the next label may begin. It is kept across sessions, so labels of
    // neighbouring sessions cannot overlap either.
    int free = strip.left;
    for (const TradeSession& session : GetTradeSessions(m_symbol.get())) {
        // A session that passes midnight ends on the next day: 15:00 to 05:00 runs from hour 15 to
        // hour 29.
        const auto end = session.end + (session.end < session.start ? SECONDS_PER_DAY : 0);
        // Rounds the start up to a full hour: 08:45 is 31500 seconds and gives 9. An end at 13:45
        // makes 13 the last hour.
        for (int hour = static_cast<int>(session.start + HOUR - 1) / HOUR; hour * HOUR <= end; ++hour) {
            const int x = TimeToX(hour % 24 * HOUR);
            if (x > area.left + 1 && x < area.right - 1)
                DrawGridLine(dc, {x, area.top + 1}, {x, area.bottom}, look.colors);
            if (!withLabels)
                continue;
            // Hour 24 is written as "24:00" and hour 25 as "1:00", while TimeToX gets the time of
            // day, 0 and 3600.
            const CString text = fmt::format("{}:00", hour > 24 ? hour - 24 : hour);
            const int half = font.GetTextWidth(text) / 2;
            // A label that would touch its neighbour or leave the strip is dropped with its tick;
            // its grid line is already drawn.
            if (x - half < free || x + half >= strip.right)
                continue;
            dc.TextOut(x - half, strip.top, text);
            dc.FillSolidRect(x, area.bottom, 1, font.GetHeight() / 2, color);
            free = x + half + font.GetTextWidth("0");
        }
    }
}

// Draws the volume bars in the lower half of the price area.
void CMChartData::DrawVolumeBars(CDC& dc, COLORREF color) const
{
    const CRect& area = m_rects.priceArea;
    CRect painted;
    dc.GetClipBox(&painted);
    for (int index = 0; index < m_minuteCount; ++index) {
        const Minute& minute = m_symbol->GetMinutes()[index];
        const int x = TimeToX(minute.time);
        // The largest volume, m_volumeScale, fills half the area: with a height of 80, a volume of
        // 300 on a scale of 400 gives 40 * 300 / 400 = 30 pixels. The product needs 64 bits, and
        // the scale must not be 0 once there are minutes.
        const int height = static_cast<int>(std::int64_t{area.Height() / 2} * minute.volume / m_volumeScale);
        if (height > 0 && x >= painted.left && x < painted.right)
            dc.FillSolidRect(x, area.bottom - 1 - height, 1, height, color);
    }
}

void CMChartData::DrawLine(CDC& dc, const CMChartData& series, int scaleTop, int width, COLORREF color) const
{
    // GetLine is called on this chart even for the benchmark, which Relayout updates but does not
    // lay out.
    const std::vector<CPoint> line = GetLine(series, scaleTop);
    CRect box;
    dc.GetClipBox(&box);
    // Needs points sorted by x. The search starts two line widths left of the clip, and the next
    // line steps one point further back, so that the segment crossing the edge is drawn as well.
    // With the clip at 100 and a width of 2, points at 90, 95 and 97 start the line at 95.
    const auto inView = std::ranges::lower_bound(line, box.left - 2 * width, {}, &CPoint::x);
    const std::span painted(inView == line.begin() ? inView : std::prev(inView), line.end());
    if (painted.size() < 2)
        return;
    const ScopedPen pen(dc, {PS_SOLID, width, color});
    const ScopedSmoothing smoothing(dc, true);
    dc.Polyline(painted);
}

void CMChartData::DrawStatusIcon(CDC& dc, const MChartLook& look) const
{
    // This return also guards m_symbol, which is used below without a check: a chart without a
    // symbol must have an empty icon rectangle.
    if (m_rects.statusIcon.IsRectEmpty())
        return;
    if (const auto status =
            GetTradeStatus(m_symbol->GetField(Field::State), m_symbol->GetField(Field::DeferredMatch))) {
        dc.SetFont(look.settings.GetSmallerFont(FontKind::Text).GetFont());
        CDrawFunc::DrawTextICON(dc, m_rects.statusIcon, LoadString(status->mark), look.colors.GetColor(status->ink),
                                look.colors.GetColor(status->ground));
    }
}
