#include "panes/breadth/AdvChart.h"

#include "platform/resources/Resources.h"
#include "ui/style/ColorSet.h"
#include "ui/style/FontMgr.h"

#include <cmath>

namespace {

using Style = AdvIndicator::Style;

constexpr UINT IDS_HUNDRED_MILLION = 39111;  // 億
constexpr UINT IDS_COMPANIES = 47361;        // 家
constexpr UINT IDS_MARKET_VOLUME = 47261;    // 台股大盤交易量
constexpr UINT IDS_LEAD_INDEX_BASE = 44006;  // + indicator, as the next
constexpr UINT IDS_LEAD_AMOUNT_BASE = 44008;

constexpr int CLOSING_SECS = 300;
constexpr int TIP_REACH = 10;
constexpr int CHANGE_BAR_ZOOM = 5;

// Drops the points that share a pixel column with a later one. With all of them, the line would look like a filled
// area.
std::vector<CPoint> LastOfEachColumn(const std::vector<CPoint>& points)
{
    std::vector<CPoint> kept;
    for (const CPoint point : points) {
        if (kept.size() > 1 && kept.back().x == point.x)
            kept.pop_back();
        kept.push_back(point);
    }
    return kept;
}

}  // namespace

CAdvChart::CAdvChart(Content content, int top, int bottom, const CFontRef& font)
    : m_content(std::move(content))
    , m_font(font)
    , m_rect(0, top, 0, bottom)
{
    m_values.rect = m_volumes.rect = m_rect;
    if (GetVolumeCurve() >= 0) {
        m_volumes.rect.top = bottom - m_rect.Height() / 3;
        m_volumes.high = FitVolumeScale(m_content.curves[GetVolumeCurve()]).high;
        if (!m_content.overlapsVolume)
            m_values.rect.bottom = m_volumes.rect.top + 1;
    }
    m_rowCount = CountScaleRows(m_values.rect.Height(), font.GetHeight());
    const AdvRange range = (IsDay() ? FitDayScale : FitDetailScale)(m_content.indicator, m_content.curves,
                                                                    m_content.reference, m_rowCount);
    m_values.low = range.low;
    m_values.high = range.high;
}

int CAdvChart::GetLabelWidth() const
{
    const int volume = GetVolumeCurve() >= 0 ? m_font.CalcTextSize(FormatVolume(m_volumes.high)).cx : 0;
    return std::max(m_font.CalcTextSize(FormatLabel(m_values.high)).cx, volume) + 2 * CPlotPainter::LABEL_GAP;
}

void CAdvChart::Place(int left, int right)
{
    for (CRect* rect : {&m_rect, &m_values.rect, &m_volumes.rect}) {
        rect->left = left;
        rect->right = right;
    }

    for (int curve = 0; curve < std::ssize(m_points); ++curve) {
        const PlotScale& scale = curve == GetVolumeCurve() ? m_volumes : m_values;
        m_points[curve].clear();
        for (const auto [time, value] : m_content.curves[curve]) {
            const int x = IsDay() ? TimeToX(time) : left + 2 + (m_rect.Width() - 5) * (time % 60) / 59;
            m_points[curve].emplace_back(x, scale.ToY(value));
        }
    }
}

void CAdvChart::Draw(CDC& dc, const CColorSet& colors, int lineWidth) const
{
    if (m_rect.Width() < 20 || m_rect.Height() < 10)
        return;
    const CPlotPainter painter(dc, colors, m_font);
    painter.DrawFrame(m_rect);
    if (m_points[0].empty() && m_points[1].empty())
        return painter.DrawNoData(m_rect);
    DrawValueAxis(painter);
    DrawVolumeAxis(painter);
    if (IsDay())
        DrawHours(painter);

    if (GetVolumeCurve() >= 0)
        painter.DrawBars(m_points[GetVolumeCurve()], m_rect.bottom - 2, Color::ChartVolumeBar);
    if (Is(Style::Lead)) {
        DrawChangeBars(painter);
        painter.DrawLine(m_points[0], Color::ChartSep, lineWidth);
        painter.DrawLine(m_points[1], Color::ChartPriceEven, std::max(lineWidth - 1, 1));
        return;
    }
    if (Is(Style::Ratios))
        painter.DrawLine(LastOfEachColumn(m_points[1]), Color::ChartVolumeBar, lineWidth);
    painter.DrawLine(LastOfEachColumn(m_points[0]), Color::ChartPriceEven, lineWidth);
}

// Finds the point nearest to the mouse. On a volume bar only the horizontal distance counts.
std::optional<CAdvChart::Tip> CAdvChart::FindTip(CPoint point) const
{
    if (!m_rect.PtInRect(point))
        return std::nullopt;
    std::optional<std::pair<int, int>> found;
    int least = TIP_REACH + 1;
    for (int curve = 0; curve < std::ssize(m_points); ++curve) {
        for (int index = 0; index < std::ssize(m_points[curve]); ++index) {
            const CSize way = point - m_points[curve][index];
            const int distance = std::abs(way.cx) + (curve == GetVolumeCurve() && way.cy > 0 ? 0 : std::abs(way.cy));
            if (distance < least) {
                least = distance;
                found = {curve, index};
            }
        }
    }
    if (!found)
        return std::nullopt;
    const auto [curve, index] = *found;
    return Tip{(index * 3 + curve) * 2 + IsDay(), CRect(point, point).Inflated(TIP_REACH, TIP_REACH),
               DescribePoint(curve, index)};
}

CString CAdvChart::FormatValue(const AdvIndicator& indicator, double value)
{
    switch (indicator.style) {
    case Style::Ratios: return fmt::format("{:.2f}%", value);
    case Style::Amount: return fmt::format("{:.2f} {}", value, LoadString(IDS_HUNDRED_MILLION).c_str());
    case Style::Count: return fmt::format("{:.0f} {}", value, LoadString(IDS_COMPANIES).c_str());
    default: return fmt::format("{:.2f}", value);
    }
}

int CAdvChart::GetVolumeCurve() const
{
    return Is(Style::Index) ? 1 : Is(Style::Lead) ? 2 : -1;
}

// Maps a time to pixels. Breaks between trading sessions take no room.
int CAdvChart::TimeToX(int time) const
{
    std::int64_t passed = 0, whole = Is(Style::Lead) ? 0 : CLOSING_SECS;
    for (const TradeSession& session : m_content.sessions) {
        const std::int64_t length = std::max<std::int64_t>(session.end - session.start, 0);
        const bool isLast = &session == &m_content.sessions.back();
        passed += std::clamp<std::int64_t>(time - session.start, 0, length + (isLast ? CLOSING_SECS : 0));
        whole += length;
    }
    return m_rect.left
           + static_cast<int>((m_rect.Width() - 1) * std::min(passed, whole) / std::max<std::int64_t>(whole, 1));
}

CString CAdvChart::FormatLabel(double value) const
{
    if (Is(Style::Ratios))
        return fmt::format("{:.{}f}%", value, IsDay() ? 0 : 2);
    return fmt::format("{:.{}f}", value, Is(Style::Amount) ? 2 : Is(Style::Index) && !IsDay() ? 1 : 0);
}

CString CAdvChart::FormatVolume(double value) const
{
    return fmt::format("{:.{}f}", value, IsDay() ? 2 : 4);
}

CString CAdvChart::DescribePoint(int curve, int index) const
{
    const AdvIndicator& indicator = m_content.indicator;
    const auto [time, value] = m_content.curves[curve][index];
    if (curve == GetVolumeCurve())
        return Join({LoadString(Is(Style::Lead) ? IDS_LEAD_AMOUNT_BASE + indicator.id : IDS_MARKET_VOLUME),
                     FormatClock(time), FormatVolume(value), LoadString(IDS_HUNDRED_MILLION)},
                    " ");
    const bool isLedIndex = Is(Style::Lead) && curve == 0;
    std::vector<CString> parts{LoadString(isLedIndex ? IDS_LEAD_INDEX_BASE + indicator.id : indicator.GetNameID()),
                               FormatClock(time)};
    if (const UINT labelId = indicator.sources[curve].labelId)
        parts.push_back(LoadString(labelId));
    parts.push_back(FormatValue(indicator, value));
    return Join(parts, " ");
}

void CAdvChart::DrawValueAxis(const CPlotPainter& painter) const
{
    const double reference = m_content.reference;
    const bool hasReference = GetVolumeCurve() >= 0 && reference > 0;
    const int referenceY = m_values.ToY(reference);
    const auto drawLabels = [&](double value, int y, int color) {
        DrawLabel(painter, FormatLabel(value), y, color);
        if (Is(Style::Lead) && hasReference)
            painter.DrawRightLabel(fmt::format("{:.2f}%", std::abs(value / reference - 1) * 100), m_rect, y, color);
    };
    for (int row = 0; row < m_rowCount; ++row) {
        const double value = m_values.GetValueOfRow(row, m_rowCount);
        const int y = m_values.ToY(value);
        painter.DrawGridRow(m_rect, y);
        if (!hasReference)
            drawLabels(value, y, Color::Text);
        else if (std::abs(y - referenceY) >= m_font.GetHeight())
            drawLabels(value, y, value > reference ? Color::PriceUp : Color::PriceDown);
    }
    if (hasReference) {
        painter.DrawLine(std::array{CPoint(m_rect.left, referenceY), CPoint(m_rect.right, referenceY)},
                         Color::PreCloseLine, 1);
        drawLabels(reference, referenceY, Color::Text);
    }
}

// Draws the volume axis without its top label, which would touch the labels of the value area above.
void CAdvChart::DrawVolumeAxis(const CPlotPainter& painter) const
{
    if (GetVolumeCurve() < 0 || m_content.overlapsVolume)
        return;
    const int rowCount = CountScaleRows(m_volumes.rect.Height(), m_font.GetHeight());
    for (int row = 0; row < rowCount - 1; ++row) {
        const double value = m_volumes.GetValueOfRow(row, rowCount);
        painter.DrawGridRow(m_rect, m_volumes.ToY(value));
        if (row > 0)
            DrawLabel(painter, FormatVolume(value), m_volumes.ToY(value), Color::Text);
    }
}

void CAdvChart::DrawHours(const CPlotPainter& painter) const
{
    std::vector<CPlotPainter::Hour> hours;
    for (const TradeSession& session : m_content.sessions) {
        for (int hour = static_cast<int>((session.start + 3599) / 3600); hour * 3600 <= session.end; ++hour)
            hours.push_back({hour, TimeToX(hour * 3600)});
    }
    painter.DrawHours(m_rect, hours);
}

// Draws the index's gain or loss in each minute, enlarged, as bars from the line of the previous close.
void CAdvChart::DrawChangeBars(const CPlotPainter& painter) const
{
    const double reference = m_content.reference;
    if (reference <= 0)
        return;
    std::vector<CPoint> rises, falls;
    for (double before = reference; const auto [time, value] : m_content.curves[0]) {
        const double change = value - std::exchange(before, value);
        (change > 0 ? rises : falls).emplace_back(TimeToX(time), m_values.ToY(reference + CHANGE_BAR_ZOOM * change));
    }
    painter.DrawBars(rises, m_values.ToY(reference), Color::ChartPriceUp);
    painter.DrawBars(falls, m_values.ToY(reference), Color::ChartPriceDown);
}

void CAdvChart::DrawLabel(const CPlotPainter& painter, cstr text, int y, int color) const
{
    if (IsDay())
        painter.DrawLeftLabel(text, m_rect, y, color);
    else
        painter.DrawRightLabel(text, m_rect, y, color);
}
