// CMChartData: numbers and places.
#include "panes/multichart/MChartData.h"

#include "app/symbols/SymbolText.h"
#include "modules/records/ExchAuthUtil.h"
#include "panes/multichart/MultiChartModeData.h"
#include "ui/marks/DrawFunc.h"
#include "ui/marks/TradeStatus.h"

namespace {

constexpr int GAP = 8;
// A ratio of 1 in hundredths of a percent.
constexpr double WHOLE = 10000;

// How long after the close values may still come: closing trades are late, and indices are computed after them.
int GetAllowanceSecs(const CStockKey& symbol, bool isCompared)
{
    constexpr int LATE_TYPES[] = {2, 3, 4, 11, 15};
    // The result is in seconds: 600 for a compared chart or a listed type, 420 for the others.
    return (isCompared || std::ranges::count(LATE_TYPES, symbol.GetSymbolType()) > 0 ? 10 : 7) * 60;
}

int GetVolumeScale(int highest)
{
    // Leaves about a fifth of headroom: 100 gives 120. Below 5 the division would round that away
    // (4 * 12 / 10 = 4), so 1 is added instead, which also keeps the scale above 0 without volume.
    // The 64-bit product can't overflow, and the result is capped at INT_MAX.
    return highest < 5 ? highest + 1 : static_cast<int>(std::min<std::int64_t>(highest * 12LL / 10, INT_MAX));
}

// Accepts null, because Layout also runs for charts whose symbol is unknown.
std::optional<TradeStatus> GetStatus(const CStockKey* symbol)
{
    return symbol ? GetTradeStatus(symbol->GetField(Field::State), symbol->GetField(Field::DeferredMatch))
                  : std::nullopt;
}

}  // namespace

CMChartData::CMChartData(cstr id, bool isCompared)
    : m_id(id)
    , m_symbol(std::make_unique<CStockKey>())
{
    if (!m_symbol->Setup(id)) {
        // From here on a null m_symbol marks the unknown symbol. Its minute count stays 0, which
        // is what several methods test before they use the pointer.
        m_symbol.reset();
        return;
    }
    m_symbol->UpdateQuote();
    m_symbol->UpdateTick(TickSeries::Minutes);
    m_axis = {GetTradeSessions(m_symbol.get()), GetAllowanceSecs(*m_symbol, isCompared)};
}

bool CMChartData::IsEndOfDayOnly() const
{
    return m_symbol && CExchAuthUtil::IsEOD(m_symbol->GetExchID(), m_symbol->GetField(Field::Entitlement));
}

bool CMChartData::TradesWith(const CMChartData& other) const
{
    if (!m_symbol || !other.m_symbol || m_symbol->GetTradingDate() != other.m_symbol->GetTradingDate())
        return false;
    // Two periods overlap exactly when one of them starts within the other, so testing the starts
    // in both directions is enough.
    const auto startsWithin = [](const CMChartData& chart, const CMChartData& host) {
        return std::ranges::any_of(GetTradeSessions(chart.m_symbol.get()), [&](const TradeSession& session) {
            return host.m_axis.Contains(static_cast<int>(session.start));
        });
    };
    return startsWithin(*this, other) || startsWithin(other, *this);
}

std::vector<CRect> CMChartData::Update(const MChartLook& look)
{
    if (!m_symbol)
        return {};
    // Taken before ScanMinutes overwrites the members. The volume scale counts only while volumes
    // are shown; otherwise its changes would repaint the cell for nothing.
    const auto before = std::tuple(m_reference, look.settings.m_volChart ? m_volumeScale : 0);
    const int countBefore = m_minuteCount;
    ScanMinutes();

    std::vector<CRect> changed;
    const auto figuresBefore = m_figures;
    // The order of the fields fixes the places in m_figures, on which MeasureTitle relies.
    for (int index = 0; const int field : {Field::Last, Field::Change, Field::ChangePercent})
        m_figures[index++] = MakeQuoteCell(m_id, m_symbol.get(), field, look.colors);
    if (m_figures != figuresBefore)
        changed.push_back(look.titleLayout == TitleLayout::OneLine ? m_rects.titleLine
                                                                   : m_rects.titleLine | m_rects.secondLine);

    const bool hasStatus = GetStatus(m_symbol.get()).has_value();
    // The first test is true when a status has appeared without an icon area, or has gone and left
    // one. Layout must run before the rectangles are collected: without a status the title line
    // starts further left and so covers the old icon's place.
    if (hasStatus == m_rects.statusIcon.IsRectEmpty() || hasStatus) {
        Layout(m_rects.cell, look);
        changed.push_back(m_rects.statusIcon | m_rects.titleLine);
    }
    // With the same scales and at most one new minute, the earlier part of the line stays valid
    // and the strip at its end is enough. Otherwise every point may have moved, and the whole cell
    // is repainted.
    const bool goesOn = before == std::tuple(m_reference, look.settings.m_volChart ? m_volumeScale : 0)
                        && (m_minuteCount == countBefore || m_minuteCount == countBefore + 1);
    changed.push_back(goesOn ? GetLastEntryRect(*this) : m_rects.cell);
    return changed;
}

// Fills the rectangles in stages as the height allows: only the cell, then the title with its
// icon, then the price area and time strip.
void CMChartData::Layout(CRect cell, const MChartLook& look)
{
    const CSize label = look.settings.GetSmallerFont(FontKind::Digits).CalcTextSize("00:00");
    const int lineHeight = look.settings.GetLargerFont(FontKind::Text).GetHeight() + 1;
    CRect inside = cell.Deflated(1, 1);
    // Keeps half a time label's width free left of the price area. The time strip starts at the
    // cell's edge and so includes this room.
    inside.left += label.cx / 2;

    // Rectangles not reached before an early return stay empty, which stands for no room.
    m_rects = {};
    m_rects.cell = cell;
    if (inside.Height() < lineHeight || inside.Width() <= 0)
        return;
    const auto [left, top, right, bottom] = inside;
    if (GetStatus(m_symbol.get()))
        m_rects.statusIcon = {left + 1, top + 1, left + lineHeight - 1, top + lineHeight - 1};
    m_rects.titleLine = {std::max(left, m_rects.statusIcon.right + 1), top, right, top + lineHeight};
    // With a line height of 16 and labels 12 high, 40 pixels are needed. The price area then gets
    // 40 - 18 - 18 = 4 of them.
    if (inside.Height() < lineHeight + 2 * label.cy)
        return;
    const CRect area = m_rects.priceArea = {left, top + lineHeight + 2, right, bottom - label.cy - label.cy / 2};
    // The second title line lies over the top of the price area and takes no height from it.
    m_rects.secondLine = {left + 1, area.top + 1, right - 1, std::min(area.top + 1 + lineHeight, area.bottom)};
    m_rects.timeStrip = {cell.left, bottom - label.cy, right, bottom};
}

// Needs the rectangles from Layout and the figures from Update. With 100 pixels of room, a price
// of 60 and changes of 30 and 35, the price fits (40 left) but the changes don't (-25), which
// gives ChangeBelow.
TitleLayout CMChartData::MeasureTitle(const MChartLook& look) const
{
    if (!m_symbol)
        return TitleLayout::OneLine;
    const QuoteCellStyle style{look.colors, look.settings.GetFont(FontKind::Text),
                               look.settings.GetFont(FontKind::Digits)};
    int room = m_rects.titleLine.right - (GetNameRect(look) | GetAlertMarkRect(look)).right;
    room -= MeasureQuoteCell(m_figures[0], style);
    if (room < 0)
        return TitleLayout::AllBelow;
    room -= MeasureQuoteCell(m_figures[1], style) + MeasureQuoteCell(m_figures[2], style);
    return room < 0 ? TitleLayout::ChangeBelow : TitleLayout::OneLine;
}

CRect CMChartData::GetNameRect(const MChartLook& look) const
{
    CRect name = m_rects.titleLine;
    name.left += 2;
    name.right = std::min(name.left + look.settings.GetFont(FontKind::Text).CalcTextSize(GetName(look)).cx, name.right);
    return name;
}

CRect CMChartData::GetAlertMarkRect(const MChartLook& look) const
{
    const CRect name = GetNameRect(look);
    const int side = look.settings.GetFont(FontKind::Text).GetHeight() - GAP / 2;
    const CRect mark(CPoint(name.right + GAP / 4, name.Centered({side, side}).top), CSize(side, side));
    // Without a price area its right edge is 0, so a cell that has only a title gets no mark.
    return m_symbol && mark.right < m_rects.priceArea.right ? mark : CRect();
}

CRect CMChartData::GetLastEntryRect(const CMChartData& series) const
{
    constexpr int REACH = 4;  // pixels by which the thickest line reaches beyond its points
    // the line is redrawn from the third-last minute on: the one before the newest may just have been finished
    constexpr int MINUTES = 3;

    if (series.m_minuteCount == 0)
        return {};
    const MinuteSeries& minutes = series.m_symbol->GetMinutes();
    CRect strip = m_rects.priceArea;
    // With fewer than three minutes the strip begins at the left edge of the price area, where the
    // chart's own line starts.
    if (minutes.size() >= MINUTES)
        strip.left = TimeToX(minutes[minutes.size() - MINUTES].time);
    strip.right = TimeToX(minutes[minutes.size() - 1].time);
    // Widened for thick lines, then cut back so that the strip never leaves the price area.
    return strip.Inflated(REACH, 0) & m_rects.priceArea;
}

int CMChartData::TimeToX(int time) const
{
    const CRect& area = m_rects.priceArea;
    // Width - 1 puts the end of the axis on the last pixel: place 150 of 300 in an area 301 wide
    // lies 150 pixels from the left. The lower bound of 1 prevents a division by zero on an empty
    // axis.
    return area.left + (area.Width() - 1) * m_axis.GetPlace(time) / std::max(m_axis.GetLength(), 1);
}

int CMChartData::RatioToY(double ratio, int scaleTop) const
{
    const CRect& area = m_rects.priceArea;
    // The reference price, ratio 0, lies in the middle. With scaleTop 200, a ratio of 100 gives
    // (200 - 100) / 400 = 0.25 of the way down. Ratios beyond the scale stick to the edge.
    const double down = scaleTop > 0 ? std::clamp((scaleTop - ratio) / (2 * scaleTop), 0.0, 1.0) : 0;
    return area.top + static_cast<int>(std::lround(down * (area.Height() - 1)));
}

double CMChartData::ValueAtY(int y, int scaleTop) const
{
    // The inverse of RatioToY, without its clamping: with scaleTop 200 and a height of 101, 25
    // pixels below the top gives 200 - 400 * 25 / 100 = 100.
    return scaleTop - 2.0 * scaleTop * (y - m_rects.priceArea.top) / std::max(m_rects.priceArea.Height() - 1, 1);
}

double CMChartData::GetRatio(int price) const
{
    // A reference of 5000 and a price of 5100 give 200, which is 2 percent. The factor 1.0 moves
    // the calculation to floating point before anything can overflow.
    return m_reference > 0 ? (1.0 * price - m_reference) * WHOLE / m_reference : 0;
}

int CMChartData::FindEntryAtX(int x) const
{
    // The minimum of an empty range is undefined. The 0 returned here is not a valid index, so
    // callers must know that there are minutes.
    if (m_minuteCount == 0)
        return 0;
    const MinuteSeries& minutes = m_symbol->GetMinutes();
    // Several minutes can share a pixel. Since min returns the first of equals, the reversed order
    // picks the latest of them.
    return std::ranges::min(std::views::iota(0, minutes.size()) | std::views::reverse, {},
                            [&](int index) { return std::abs(TimeToX(minutes[index].time) - x); });
}

bool CMChartData::HitTestLine(const CMChartData& series, CPoint point, int scaleTop) const
{
    constexpr double REACH = 2;
    const std::vector<CPoint> line = GetLine(series, scaleTop);
    // Measures the distance to each segment between neighbouring points; a line of fewer than two
    // points is never hit.
    return std::ranges::adjacent_find(
               line, [&](CPoint from, CPoint to) { return CDrawFunc::GetDistance(point, from, to) <= REACH; })
           != line.end();
}

void CMChartData::ScanMinutes()
{
    const MinuteSeries& minutes = m_symbol->GetMinutes();
    // A count of 0 keeps the minutes of a symbol with end-of-day data out of the chart.
    m_minuteCount = IsEndOfDayOnly() ? 0 : minutes.size();
    m_reference = m_symbol->GetQuote().reference;
    // Without a reference price, the first minute's close serves as the base for the ratios.
    if (m_reference <= 0 && m_minuteCount > 0)
        m_reference = minutes[0].close;

    // Starting at the reference keeps high at or above it and low at or below it, so neither ratio
    // below can have the wrong sign.
    int high = m_reference, low = m_reference, highestVolume = 0;
    for (int index = 0; index < m_minuteCount; ++index) {
        const Minute& minute = minutes[index];
        high = std::max(high, minute.close);
        // A close of 0 would pull the low down to a fall of 100 percent.
        low = minute.close > 0 ? std::min(low, minute.close) : low;
        highestVolume = std::max(highestVolume, minute.volume);
    }
    // Takes the larger move: with reference 1000, high 1020 and low 970, the ratios 200 and -300
    // give 300. The minimum of 1 gives a day without changes a scale too, as 0 means no trade.
    m_widestRatio =
        m_minuteCount > 0 ? std::max(ToFieldValue(std::round(std::max(GetRatio(high), -GetRatio(low)))), 1) : 0;
    m_volumeScale = GetVolumeScale(highestVolume);
}

CString CMChartData::GetName(const MChartLook& look) const
{
    return GetSymbolDisplayText(m_id, look.settings.m_showSymbolID ? ShownId::Yes : ShownId::No);
}

// GetLine returns the line of `series`, which is this chart or the benchmark. The line starts at the reference price.
// From the benchmark it takes only the minutes within this chart's trading hours.
std::vector<CPoint> CMChartData::GetLine(const CMChartData& series, int scaleTop) const
{
    if (series.m_minuteCount == 0 || series.m_reference <= 0)
        return {};
    const MinuteSeries& minutes = series.m_symbol->GetMinutes();
    std::vector<CPoint> line;
    for (int index = 0; index < minutes.size(); ++index) {
        const Minute& minute = minutes[index];
        if (&series != this && !m_axis.Contains(minute.time))
            continue;
        const int x = TimeToX(minute.time);
        // The chart's own line starts at the left edge, the benchmark's at its first minute within
        // the trading hours.
        if (line.empty())
            line.emplace_back(&series == this ? m_rects.priceArea.left : x, RatioToY(0, scaleTop));
        const CPoint point(x, RatioToY(series.GetRatio(minute.close), scaleTop));
        // Minutes without a close leave no point, and neighbours that fall on the same pixel are
        // joined into one.
        if (minute.close > 0 && point != line.back())
            line.push_back(point);
    }
    return line;
}
