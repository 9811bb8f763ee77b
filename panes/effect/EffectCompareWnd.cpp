// CEffectCompareWnd: data, places and painting.
#include "panes/effect/EffectCompareWnd.h"

#include "app/symbols/SymbolText.h"
#include "panekit/framework/PaneWnd.h"
#include "panekit/tools/ToolMgr.h"
#include "platform/drawing/Scoped.h"
#include "platform/windows/WindowDC.h"
#include "ui/alerts/AlertMarks.h"
#include "ui/marks/DrawFunc.h"
#include "ui/numbers/NumberTexts.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr int MARGIN = 2;
constexpr int MOST_LABELS = 12;

// Rounds up to a step that reads well: tenths up to 1 %, whole percents up to 5 %, then multiples of 5 %.
double RoundLabelStep(double least)
{
    // A least step of 0.42 gives 0.5, 3.2 gives 4 and 12 gives 15. The tenths always go up, so 0.5
    // becomes 0.6 and 0 becomes 0.1: the step is never zero, and DrawAxes can divide by it.
    return least <= 1 ? (std::floor(least * 10) + 1) / 10 : least <= 5 ? std::ceil(least) : std::ceil(least / 5) * 5;
}

CString FormatPercentLabel(double value, double step)
{
    // A step of 0.5 needs a decimal, as in "1.5%"; a step of 5 gives "10%".
    return FormatFixed(value, step == std::floor(step) ? 0 : 1) + "%";
}

// Returns a symbol's last price and its return in the period, such as "933.00 (+12.50%)".
CString FormatFigures(const CEffectCompareWnd::Curve& curve)
{
    // The price comes from the last of all loaded bars, while the return below uses the last bar
    // of the measured series. Either can be missing without the other.
    const int price = curve.bars.GetCount() > 0 ? curve.bars[curve.bars.GetCount() - 1].close : NO_VALUE;
    const std::vector<VELHistData>& bars = curve.series.GetBars();
    const auto percent = bars.empty() ? std::nullopt : curve.series.GetPercent(bars.back().close);
    return curve.symbol->GetPriceString(price)
           + (percent ? Format(*percent > 0 ? " (+%.2f%%)" : " (%.2f%%)", *percent) : CString(" --"));
}

}  // namespace

const MessageMap CEffectCompareWnd::s_messages{&CToolPaneBase::s_messages,
                                               {
                                                   {WM_CREATE, &CEffectCompareWnd::OnCreate},
                                                   {WM_SIZE, &CEffectCompareWnd::CalcLayout},
                                                   {WM_PAINT, &CEffectCompareWnd::OnPaint},
                                                   {WM_MOUSEMOVE, &CEffectCompareWnd::OnMouseMove},
                                                   {WM_LBUTTONDOWN, &CEffectCompareWnd::OnLButtonDown},
                                                   {WM_LBUTTONDBLCLK, &CEffectCompareWnd::OnLButtonDblClk},
                                               }};

void CEffectCompareWnd::ReloadAll()
{
    std::vector ids = GetSettings().m_othersID;
    ids.insert(ids.begin(), GetSettings().m_symbolID);
    std::vector<Curve> curves;
    for (int color = Color::PFLineMainSymbol; cstr id : ids) {
        Curve curve;
        // The color advances even if the symbol cannot be opened, so each symbol's color depends
        // only on its place in the settings. GetMainCurve relies on this: without the main symbol,
        // the first curve has another color.
        curve.color = color++;
        if (curve.Open(Trimmed(id), GetSettings().GetFreqType()))
            curves.push_back(std::move(curve));
    }
    // The old curves stay alive until all new ones have been opened.
    m_curves = std::move(curves);
    RemoveAlertMarks(*this);
    ComputeSeries();
}

void CEffectCompareWnd::ClearHistories()
{
    m_curves.clear();
    ComputeSeries();
}

bool CEffectCompareWnd::OnDataNotify(int event, const NyDNotify* notice)
{
    bool isConcerned = false;
    // The |= does not stop at the first match, so every curve gets to see the event.
    for (Curve& curve : m_curves)
        isConcerned |= curve.OnDataNotify(event, notice);
    if (isConcerned)
        ComputeSeries();
    return isConcerned;
}

void CEffectCompareWnd::CalcLayout()
{
    const CFont& font = GetSettings().GetSmallerFont(FontKind::Digits).GetFont();
    CRect plot = GetClientRect().Deflated(MARGIN, MARGIN);
    // The legend comes first, because its number of rows decides where the plot starts.
    plot.top = PlaceLegend() + MARGIN;
    // Leaves room below for the tick of half a line, a margin and one line of date labels, as
    // DrawAxes places them.
    plot.bottom -= font.GetHeight() * 3 / 2 + MARGIN;
    BuildValueScale(plot);
    // The labels' width is known only after the scale has its range and step, so the right edge is
    // cut back afterwards. Both ends are measured, because a minus sign can make the lower label
    // the wider one.
    m_scale.rect.right -= 2 * MARGIN
                          + std::max(font.GetTextWidth(FormatPercentLabel(m_scale.range.max, m_labelStep)),
                                     font.GetTextWidth(FormatPercentLabel(m_scale.range.min, m_labelStep)));

    // CalcTimeAxisLabels gets one date for each pixel column, because there may be more dates than pixels.
    std::vector<KBar> columns;
    // With 1000 dates on 400 pixels, column 1 stands for date 2. XToBar uses the plot's final
    // width, so this must follow the cut above.
    for (int x = m_scale.rect.left; x < m_scale.rect.right && !m_dates.empty(); ++x)
        columns.push_back({.ShownDate = m_dates[XToBar(MAIN_AREA, x)]});
    m_dateLabels = CalcTimeAxisLabels(columns, GetSettings().GetFreqType(), m_scale.rect, m_scale.rect.Width(), font);
    Invalidate();
    OnBarsChanged();
}

const CEffectCompareWnd::Curve* CEffectCompareWnd::GetMainCurve() const
{
    // The first curve may belong to another symbol if the main one could not be opened; the color
    // tells them apart.
    return !m_curves.empty() && m_curves.front().color == Color::PFLineMainSymbol ? &m_curves.front() : nullptr;
}

INT_PTR CEffectCompareWnd::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    // Stops at the first label under the point, which also fills in `info`. -1 means that there is
    // no tip here.
    return std::ranges::any_of(m_curves, [&](const Curve& curve) { return curve.label.GetTip(*this, point, info); })
               ? 1
               : -1;
}

int CEffectCompareWnd::OnCreate(CREATESTRUCT* cs)
{
    if (CToolPaneBase::OnCreate(cs) == -1 || !m_tips.Create(this))
        return -1;
    m_tips.AddHitTestTool(this);
    return 0;
}

void CEffectCompareWnd::OnPaint()
{
    CPaintDC dc(this);
    const CColorSet& colors = GetColors();
    dc.FillSolidRect(GetClientRect(), colors.GetColor(Color::BG));
    dc.SetBkMode(TRANSPARENT);
    dc.SetFont(GetSettings().GetSmallerFont(FontKind::Digits).GetFont());
    for (const Curve& curve : m_curves) {
        curve.label.Draw(*this, dc, colors, colors.GetColor(curve.color));
        dc.TextOut(curve.label.GetRight() + MARGIN, curve.label.GetNameRect().top, curve.figures);
    }
    // In a pane too small for a plot, the legend is still drawn.
    if (m_scale.rect.IsRectEmpty())
        return;

    dc.FillSolidRect(m_scale.rect, colors.GetColor(Color::ChartBG));
    DrawAxes(dc);
    dc.FrameSolidRect(m_scale.rect, colors.GetColor(Color::ChartBorder));
    // Draws in reverse order, so that the main symbol's curve, the first, ends up on top.
    for (const Curve& curve : m_curves | std::views::reverse)
        DrawCurve(dc, curve);
    DrawToolFeedback(dc);
}

void CEffectCompareWnd::OnMouseMove(UINT, CPoint point)
{
    PassMouseToAlertMarks(MarkMouse::Move, *this, point);
}

void CEffectCompareWnd::OnLButtonDown(UINT, CPoint point)
{
    m_pane.SetFocus();
    PassMouseToAlertMarks(MarkMouse::Click, *this, point);
}

void CEffectCompareWnd::OnLButtonDblClk(UINT, CPoint point)
{
    if (m_scale.rect.PtInRect(point) && IsToolAllowed(Tool::Inspector))
        GetToolMgr()->ChooseTool(Tool::Inspector, *this);
}

CEffectModeData& CEffectCompareWnd::GetSettings() const
{
    return m_pane.GetSettings<CEffectModeData>();
}

void CEffectCompareWnd::ComputeSeries()
{
    std::vector<const CEffectSeries*> all;
    for (Curve& curve : m_curves) {
        // The period ends at the later of the market's date and the symbol's own current day.
        curve.Measure(GetSettings().GetPeriod(std::max(GetMarketDate(), curve.bars.GetToday())));
        // These pointers lead into m_curves and hold only as long as the vector is not changed.
        all.push_back(&curve.series);
    }
    m_dates = BuildDateAxis(all, GetSettings().GetFreqType());
    CalcLayout();
}

// Places the entries of the legend. An entry that does not fit starts a new row.
int CEffectCompareWnd::PlaceLegend()
{
    const CEffectModeData& settings = GetSettings();
    const CFont& text = settings.GetSmallerFont(FontKind::Text).GetFont();
    const CFont& digits = settings.GetSmallerFont(FontKind::Digits).GetFont();
    CRect row(MARGIN, 0, GetClientRect().right, std::max(text.GetHeight(), digits.GetHeight()));
    for (Curve& curve : m_curves) {
        cstr id = curve.symbol->GetID();
        // Places the label at the start of the free part of the row and returns where the figures
        // after it end. It reads `row` by reference, so calling it again after a change of row
        // moves the entry.
        const auto place = [&] {
            curve.label = {id, curve.symbol.get(), GetSymbolDisplayText(id, ShownId::Yes), text, row};
            return curve.label.GetRight() + MARGIN + digits.GetTextWidth(curve.figures);
        };
        curve.figures = settings.m_hidePrice ? CString() : FormatFigures(curve);
        // The second condition keeps an entry that is wider than a whole row from leaving an empty
        // row above it.
        if (place() > row.right && row.left > MARGIN) {
            row.OffsetRect(0, row.Height() + MARGIN);
            row.left = MARGIN;
        }
        // Places the entry for good, then leaves a gap as wide as one digit before the next one.
        row.left = place() + digits.GetTextWidth("9");
    }
    // Without curves this is still the bottom of one row.
    return row.bottom;
}

void CEffectCompareWnd::BuildValueScale(const CRect& plot)
{
    // Starts from 0, so the line of no change is always in view.
    TARange range = TARange().With(0);
    for (const Curve& curve : m_curves)
        for (const VELHistData& bar : curve.series.GetBars())
            range = range.With(*curve.series.GetPercent(bar.close));
    // Returns from -2 to 6 have a span of 8, which gives a room of 8 * 0.5 + 1 = 5 and a scale
    // from -7 to 11. Wider spans get relatively less room. The added 1 keeps the scale from
    // collapsing when all returns are 0.
    const double span = range.Span(), room = span * (span < 10 ? 0.5 : span < 40 ? 0.1 : 0.03) + 1;
    m_scale = {plot, {std::trunc(range.max + room), std::trunc(range.min - room)}};
    const int rows = plot.Height() / GetSettings().GetSmallerFont(FontKind::Digits).GetHeight();
    // For that span of 18 and 12 rows the least step is 1.5, which is rounded to 2. The clamp also
    // avoids a division by zero in a very low plot.
    m_labelStep = RoundLabelStep(m_scale.range.Span() / std::clamp(rows, 1, MOST_LABELS));
}

void CEffectCompareWnd::DrawAxes(CDC& dc) const
{
    const CColorSet& colors = GetColors();
    const CRect& plot = m_scale.rect;
    const int halfLine = GetSettings().GetSmallerFont(FontKind::Digits).GetHeight() / 2;
    const auto drawGridLine = [&](CPoint from, CPoint to) {
        if (GetSettings().m_drawGrid)
            CDrawFunc::DrawArtLine(dc, from, to, CDrawFunc::DOTTED, colors.GetColor(Color::ChartGrid),
                                   colors.GetColor(Color::BG));
    };

    dc.SetTextColor(colors.GetColor(Color::Text));
    // Counts whole steps, so the lines fall on multiples of the step, 0 included, and no rounding
    // errors add up. The minimum is below 0, so the cast rounds up into the range: -7 / 2 gives
    // -3, and the first line is at -6.
    for (auto step = static_cast<int>(m_scale.range.min / m_labelStep); step * m_labelStep <= m_scale.range.max;
         ++step) {
        const int y = m_scale.ValueToY(step * m_labelStep);
        drawGridLine({plot.left, y}, {plot.right, y});
        // A label that would reach above the plot into the legend is left out, but its line is
        // drawn.
        if (y - halfLine >= plot.top)
            dc.TextOut(plot.right + MARGIN, y - halfLine, FormatPercentLabel(step * m_labelStep, m_labelStep));
    }
    dc.SetTextColor(colors.GetColor(Color::ChartTimeLabel));
    for (const TimeLabel& label : m_dateLabels) {
        drawGridLine({label.x, plot.top}, {label.x, plot.bottom});
        dc.FillSolidRect(label.x, plot.bottom, 1, halfLine, colors.GetColor(Color::ChartTimeLabel));
        dc.TextOut(label.left, plot.bottom + halfLine + MARGIN, label.text);
    }
}

void CEffectCompareWnd::DrawCurve(CDC& dc, const Curve& curve) const
{
    std::vector<CPoint> line;
    // Dates on which the curve has no value are skipped, so the line runs straight across the gap.
    for (int place = 0; place < GetBarCount(MAIN_AREA); ++place)
        if (const std::optional<double> percent = curve.series.GetPercentAt(m_dates[place]))
            line.emplace_back(BarToX(MAIN_AREA, place), m_scale.ValueToY(*percent));
    // The main curve is one pixel thicker. It is recognized by its address, so callers must pass
    // an element of m_curves, not a copy.
    const int width = GetSettings().m_lineWidth + (&curve == GetMainCurve() ? 1 : 0);
    const ScopedPen pen(dc, {PS_SOLID, width, GetColors().GetColor(curve.color)});
    const ScopedSmoothing smoothing(dc, true);
    // A line needs at least two points; a curve with a single value is not drawn.
    if (line.size() > 1)
        dc.Polyline(line);
}
