// CAreaChartWnd: loading, live data, painting, and where things lie.
#include "charts/kline/window/AreaChartWnd.h"

#include "app/settings/StepWatch.h"
#include "charts/kline/settings/KChartModeData.h"
#include "charts/kline/window/ChartPainter.h"
#include "panekit/tools/ToolMgr.h"
#include "platform/drawing/Scoped.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"
#include "ui/alerts/AlertMarks.h"

namespace {
constexpr UINT IDS_LOADING = 40000;      // 資料讀取中..
constexpr UINT IDS_NOT_OFFERED = 41098;  // 本商品不提供此圖
constexpr UINT IDS_NO_DATA = 20045;      // 尚無資料
}  // namespace

// Messages not listed here fall through to the map of CTABaseWnd. Hovering, the right button and
// focus changes are missing because OnWndMsg sees them earlier.
const MessageMap CAreaChartWnd::s_messages{&CTABaseWnd::s_messages,
                                           {
                                               {WM_CREATE, &CAreaChartWnd::OnCreate},
                                               {WM_SIZE, &CAreaChartWnd::OnSize},
                                               {WM_PAINT, &CAreaChartWnd::OnPaint},
                                               {WM_MOUSEMOVE, &CAreaChartWnd::OnMouseMove},
                                               {WM_LBUTTONDOWN, &CAreaChartWnd::OnLButtonDown},
                                               {WM_LBUTTONUP, &CAreaChartWnd::OnLButtonUp},
                                               {WM_LBUTTONDBLCLK, &CAreaChartWnd::OnLButtonDblClk},
                                               {WM_MOUSEWHEEL, &CAreaChartWnd::OnMouseWheel},
                                               {WM_SETCURSOR, &CAreaChartWnd::OnSetCursor},
                                               {WM_CAPTURECHANGED, &CAreaChartWnd::OnCaptureChanged},
                                           }};

// If the bars of this symbol and frequency are already held, they are refreshed and the scroll
// position stays. Otherwise LoadChart starts again with a new view.
void CAreaChartWnd::OnSymbolChanged()
{
    HideSymbolBar();
    if (HoldsWantedBars())
        ReloadChart();
    else
        LoadChart();
}

// Loads anew even when the right bars are held, which also resets the view.
void CAreaChartWnd::ReloadSymbol()
{
    LoadChart();
}

void CAreaChartWnd::RefreshData()
{
    if (HoldsWantedBars())
        ReloadChart();
}

void CAreaChartWnd::OnFrequencyChanged()
{
    CKChartModeData& settings = GetKChartModeData();
    // Writes the frequency that the chart really uses back into the settings, so that both agree
    // before the load.
    if (CFrequencyUtility::IsAdjustDWM(settings.m_freq))
        settings.m_freq = GetChartFrequency();
    LoadChart();
}

void CAreaChartWnd::OnSettingsChanged()
{
    if (HoldsWantedBars())
        ApplyChartSettings();
    else
        LoadChart();
}

void CAreaChartWnd::OnDataNotify(int event, const NyDNotify*, bool changed)
{
    // Server time passes even when the symbol did not change. HoldsWantedBars also guarantees a
    // symbol, which DoUpdateTick and ReloadChart use without a check.
    if ((!changed && event != NyDEvent::ServerTime) || !HoldsWantedBars())
        return;
    // Each event gets the cheapest sufficient work: a tick updates the live bars, a change of
    // history reloads them, and new indicator data keep the bars and apply the settings again.
    switch (event) {
    case NyDEvent::SymbolChange:
    case NyDEvent::SymbolTick:
    case NyDEvent::ServerTime: return DoUpdateTick();
    case NyDEvent::ExchChange:
    case NyDEvent::ExchSymbolChange:
    case NyDEvent::Sunrise:
    case NyDEvent::SymbolTickListChange:
    case NyDEvent::HistDataChange: return ReloadChart();
    case NyDEvent::DBDataChange:
    case NyDEvent::TADataChange: return ApplyChartSettings();
    }
}

int CAreaChartWnd::OnCreate(CREATESTRUCT* cs)
{
    // Returning -1 makes Windows give up creating the window.
    if (CTABaseWnd::OnCreate(cs) == -1 || !m_frequencies.Create(this, GetParent()) || !m_tips.Create(this))
        return -1;
    m_tips.AddHitTestTool(this);
    return 0;
}

void CAreaChartWnd::OnSize(UINT, int, int)
{
    RecalcLayout();
}

void CAreaChartWnd::OnPaint()
{
    const CStepWatch watch(m_symbolID);
    CPaintDC dc(this);
    DrawAll(dc);
    // Tool feedback is drawn last so that it lies over the chart, and needs the places to convert
    // bars into positions.
    if (!m_places.IsEmpty())
        DrawToolFeedback(dc);
    watch.Check("OnPaint()", CStepWatch::PAINTING);
}

// Starts from nothing: remembers which symbol the chart is for, resets the view, and loads or
// empties the bars. The id is stored even when no data can be loaded, because HoldsWantedBars
// compares with it to decide whether later events concern this chart.
void CAreaChartWnd::LoadChart()
{
    CStockKey* symbol = GetStockKey();
    m_symbolID = symbol ? symbol->GetID() : CString();
    GetOwnView() = {};
    if (symbol && IsDataAvailable()) {
        symbol->UpdateQuote();
        m_model.LoadKData(*symbol, GetChartFrequency());
    } else {
        // The model is given the frequency here too, so that it is emptied for the chart that is
        // wanted now.
        m_model.ResetData(GetChartFrequency());
    }
    if (symbol)
        SetToolSymbol(m_symbolID);
    if (IsPaneActive() && GetToolMgr())
        GetToolMgr()->ShowStatus({});  // clears the status bar, which may still describe a bar that is gone
    ApplyChartSettings();
}

// Fetches the bars again without resetting the view. The caller must have made sure that there is
// a symbol, as HoldsWantedBars does.
void CAreaChartWnd::ReloadChart()
{
    CStockKey& symbol = *GetStockKey();
    // Data can become unavailable after they were loaded; LoadChart then clears the old bars.
    if (!IsDataAvailable())
        return LoadChart();
    symbol.UpdateQuote();
    m_model.ReloadKData(symbol);
    ApplyChartSettings();
}

// The common last step of loading, reloading and changed settings. The model gets the layout
// first, then the tick series it names are updated, and the slots are prepared before RecalcLayout
// computes and places everything.
void CAreaChartWnd::ApplyChartSettings()
{
    CKChartModeData& settings = GetKChartModeData();
    if (CStockKey* symbol = GetStockKey()) {
        m_model.ApplyChartSettings(*symbol, GetLayout(), settings.IsMainChartShown(settings.m_freq));
        for (const int series : m_model.GetTickSeries())
            symbol->UpdateTick(series);
    }
    PrepareSlots();
    // Keeps the parameters in use now, so that ApplyFreqDefaults can offer them in other
    // frequencies.
    settings.RememberFreqParams(settings.m_freq);
    m_frequencies.SetFrequency(GetChartFrequency());
    RecalcLayout();
}

// Builds the frame from the window size and the settings, then hands the new room to the view
// before anything is calculated for the visible bars. Heights come from the stored ratios, so a
// divider position that has not been stored is lost here.
void CAreaChartWnd::RecalcLayout()
{
    const CKChartModeData& settings = GetKChartModeData();
    m_model.SetColorSet(GetColors());
    m_look = {settings, GetChartFrequency()};
    // The old frame is kept for the comparison below, which looks at the number of areas and at
    // which are empty, not at their sizes. Resizing the window thus lets a drag go on, while
    // removing a sub-chart cancels it.
    const ChartFrame before = std::exchange(m_frame, {GetClientRect(), GetMeasures()});
    m_frame.SplitAreas(GetLayout(), settings.IsMainChartShown(settings.m_freq));
    // A divider or a drawing that is being dragged belongs to an area by its number.
    if (!std::ranges::equal(before.areas, m_frame.areas, {}, &CRect::IsRectEmpty, &CRect::IsRectEmpty))
        CancelDrag();
    m_frequencies.MoveWindow(m_frame.frequencyStrip);
    GetOwnView().SetRoom(GetRoom());
    CalcCurrentTA();
}

// Calculates the indicators and then places the result. It is needed whenever the visible bars
// change, as after a scroll; when just the heights change, CalcKChartInfo is enough.
void CAreaChartWnd::CalcCurrentTA()
{
    CStepWatch watch(m_symbolID);
    if (const CStockKey* symbol = GetStockKey())
        m_model.Calculate(*symbol);
    watch.Lap("CalcCurrentTA", CStepWatch::CALCULATING);
    CalcKChartInfo();
    watch.Check("CalcKChartInfo", CStepWatch::PLACING);
}

void CAreaChartWnd::CalcKChartInfo()
{
    const CStockKey* symbol = GetStockKey();
    // Without a symbol the places are empty, which is the state that painting and the coordinate
    // methods test for.
    m_places = symbol ? Place(*symbol) : ChartPlaces();
    PlaceTitle();
    OnPlaced();
    Invalidate();
    ReportBars();
}

void CAreaChartWnd::DoUpdateTick()
{
    const CStockKey& symbol = *GetStockKey();
    const CStepWatch watch(m_symbolID);
    // Must be read before the update, so that OnLiveBars can tell added bars from a change to the
    // last one.
    const int countBefore = m_model.GetBarCount();
    const auto change = IsDataAvailable() ? m_model.UpdateLiveBars(symbol) : CTAObj::Change::None;
    watch.Check("CalcCurrentTAInstant", CStepWatch::CALCULATING);
    // The title is renewed even if no bar changed, because it also depends on the quote.
    PlaceTitle();
    if (change != CTAObj::Change::None)
        OnLiveBars(symbol, change, countBefore);
    watch.Check("DoUpdateTick End", CStepWatch::PLACING);
}

void CAreaChartWnd::PlaceTitle()
{
    const CStockKey* symbol = GetStockKey();
    CQuoteTitle title =
        symbol ? CQuoteTitle(m_model, *symbol, GetKChartModeData(), m_frame.title, GetTitleStyle()) : CQuoteTitle();
    // Most of the work on a tick can end here: an equal title needs no repaint.
    if (title == m_title)
        return;
    // Alert marks are placed by the name, so they are removed when its rectangle moves.
    if (title.GetNameRect() != m_title.GetNameRect())
        RemoveAlertMarks(*this);
    m_title = std::move(title);
    // Reads from m_title, because the local title has been moved from.
    SetTitleHotRect(m_title.GetNameRect());
    InvalidateRect(m_frame.title);
}

// Gives the scroll bar the same first slot from which OnScroll later measures the distance of a
// drag.
void CAreaChartWnd::ReportBars()
{
    const CChartView& view = GetView();
    GetHost().UpdateScrollBar(view.GetSlotCount(), view.GetVisibleCount(), view.GetFirst());
    OnBarsChanged();
    OnBarsReported();
}

void CAreaChartWnd::DrawAll(CDC& dc)
{
    CStepWatch watch(m_symbolID);
    const CColorSet& colors = GetColors();
    const CStockKey* symbol = GetStockKey();
    {
        // The background is filled around the chart but not under it, so the chart's area is
        // painted once and does not flicker. The scoped state restores the clipping before the
        // chart is drawn.
        const ScopedState state(dc);
        dc.ExcludeClipRect(m_frame.chart);
        dc.FillSolidRect(GetClientRect(), colors.GetColor(Color::BG));
    }
    dc.FillSolidRect(m_frame.chart, colors.GetColor(Color::ChartBG));
    DrawTitle(dc);
    watch.Lap("DrawQuote", CStepWatch::PAINTING);
    // A notice takes the place of the whole chart, including the borders of the areas.
    if (const CString notice = GetNotice(); !notice.empty())
        return DrawNotice(dc, m_frame.chart, notice);

    if (symbol && !m_places.IsEmpty()) {
        const CChartPainter painter(dc, m_model, *symbol, m_frame, m_places, m_look);
        // The order of the calls is the order of the layers: shapes lie over the grid but behind
        // the series, line drawings lie over the series and axes, and the titles cover them all.
        painter.DrawGrids();
        DrawShapeDrawings(dc);
        watch.Lap("PreDrawMainChart", CStepWatch::PAINTING);
        DrawSeries(dc, painter);
        watch.Lap("DrawMainChart", CStepWatch::PAINTING);
        painter.DrawAxes();
        DrawLineDrawings(dc);
        painter.DrawTitles(m_hoveredTitle);
    }
    for (int area = 0, focus = GetFocusArea(); area < std::ssize(m_frame.areas); ++area) {
        // Marks the areas whose data are still loading. The main chart may already show today's minutes, or one of its
        // two lines.
        if (area == 0 ? IsWaiting() : m_model.IsSubChartWaiting(area)) {
            // The box grows from the centre of the area by half the text and a margin on each
            // side: a text of 100 by 16 gives a box of 108 by 20.
            const CString text = LoadString(IDS_LOADING);
            const CSize size = m_look.fonts.text.GetTextExtent(text);
            DrawNotice(dc, CRect(m_frame.areas[area].CenterPoint(), CSize()).Inflated(size.cx / 2 + 4, size.cy / 2 + 2),
                       text);
        }
        // Borders come after the contents, so nothing drawn inside an area covers the mark of the
        // focus.
        dc.FrameSolidRect(m_frame.areas[area],
                          colors.GetColor(area == focus ? Color::KChartFocus : Color::ChartBorder));
    }
}

CString CAreaChartWnd::GetNotice() const
{
    const bool hasBars = m_model.GetBarCount() > 0;
    // Loading comes first, because an empty chart that is still waiting would otherwise be
    // reported as having no data.
    if (!hasBars && m_model.IsWaiting())
        return LoadString(IDS_LOADING);
    const CStockKey* symbol = GetStockKey();
    // Also returns when there is no symbol, even with an empty notice, since the lines below need
    // one.
    if (const CString notice = CTABaseWnd::GetNotice(); !notice.empty() || !symbol)
        return notice;
    if (!hasBars)
        return LoadString(IDS_NO_DATA);
    // Some frequencies and kinds of chart are not offered for a spread.
    return symbol->IsSpread() && m_places.IsEmpty() ? LoadString(IDS_NOT_OFFERED) : CString();
}

void CAreaChartWnd::DrawTitle(CDC& dc)
{
    // Skips the title when the region being painted does not touch it, as when a hover repaints
    // one indicator title.
    if (!dc.RectVisible(m_frame.title))
        return;
    m_title.Draw(dc, IsTitleHovered());
    if (const CStockKey* symbol = GetStockKey())
        DrawAlertMark(*this, dc, {symbol->GetID(), m_title.GetAlertMarkRect()});
}

// Tells whether the model belongs to the symbol and frequency that are wanted now. While it is
// false, events and refreshes are ignored, and a change of symbol or settings leads to a full
// load.
bool CAreaChartWnd::HoldsWantedBars() const
{
    const CStockKey* symbol = GetStockKey();
    return symbol && symbol->GetID() == m_symbolID && GetChartFrequency() == m_model.GetFrequency();
}

// The layout that the chart shows. A chart type without indicators gets a layout without them, while the settings keep
// the user's choice.
KChartLayout CAreaChartWnd::GetLayout() const
{
    const CKChartModeData& settings = GetKChartModeData();
    // Both results are copies, so writing to one does not change the settings.
    if (TakesIndicators(settings.GetMainChartType(settings.m_freq)))
        return settings.GetLayout(settings.m_freq);
    KChartLayout bare;
    bare.main.Coord = settings.GetCoord();
    // Switches the averages off explicitly, whatever a new layout starts with.
    bare.main.bMA = {};
    return bare;
}

ChartFrame::Measures CAreaChartWnd::GetMeasures() const
{
    constexpr int TITLE_PADDING = 4;
    const CKChartModeData& settings = GetKChartModeData();
    const CFontRef& axisFont = settings.GetSmallerFont(FontKind::Digits);
    const CStockKey* symbol = GetStockKey();
    // Leaves room for the labels of exchange rates, which may have many decimals.
    const CString rate = "0." + CString(symbol ? symbol->GetDecimalPt() : 0, '9');
    const int titleFontHeight = std::max(settings.GetLargerFont(FontKind::Text).GetHeight(),
                                         settings.GetLargerFont(FontKind::Digits).GetHeight());
    // A hidden title or scale gets a size of 0 and so gives its room to the chart. The axis takes
    // the wider of two samples: with 5 decimals, "999999." is measured against "0.99999".
    return {.titleHeight = settings.m_showTitle ? titleFontHeight + TITLE_PADDING : 0,
            .axisWidth = settings.m_showYCoord
                             ? std::max(axisFont.CalcTextSize("999999.").cx, axisFont.CalcTextSize(rate).cx)
                             : 0,
            .axisFontHeight = axisFont.GetHeight()};
}

// An unknown area, or one without a scale, gives an empty rectangle, so callers need not check the
// number first.
CRect CAreaChartWnd::GetAreaRect(int area) const
{
    const bool hasScale = area >= 0 && area < GetAreaCount() && !m_places.areas[area].scales.empty();
    return hasScale ? m_places.areas[area].frame : CRect();
}

CRect CAreaChartWnd::GetValueAxisRect(int area) const
{
    // Takes the height from the area and the sides from the axis. For an area without a scale the
    // result has no height.
    const CRect rows = GetAreaRect(area);
    return {m_frame.valueAxis.left, rows.top, m_frame.valueAxis.right, rows.bottom};
}

std::vector<CRect> CAreaChartWnd::GetValueLabelRects(int area) const
{
    std::vector<int> rows;
    // A sub-chart knows its own label rows; for other areas the price labels of the main chart are
    // used.
    if (const CTASubBase* indicator = m_model.GetSubChart(area))
        rows = indicator->GetAxisLabelRows();
    else
        std::ranges::transform(m_places.priceLabels, std::back_inserter(rows), &PriceLabel::y);

    const CRect axis = GetValueAxisRect(area);
    const int height = m_look.fonts.digits.GetHeight();
    std::vector<CRect> rects;
    // The bottom is computed from the top plus the height, because half of an odd height is
    // rounded down. For a height of 15 at y 100, the label runs from 93 to 108 and not to 107.
    for (const int y : rows)
        rects.emplace_back(axis.left, y - height / 2, axis.right, y - height / 2 + height);
    return rects;
}

int CAreaChartWnd::GetTopBelowTitle(int area) const
{
    // A title may be missing or end above the area's frame, so the lower of the two edges counts.
    return std::max(m_places.areas.at(area).title.bottom, GetAreaRect(area).top);
}

// Converts a bar into a place on the screen and then into x. With first bar 200 and first place 3,
// bar 210 is place 13. Gives 0 while nothing is placed.
int CAreaChartWnd::BarToX(int, int bar) const
{
    return m_places.IsEmpty() ? 0 : m_places.PlaceToX(bar - GetView().GetFirst() + m_places.firstPlace);
}

// The reverse of BarToX: place 13 gives 200 + 13 - 3 = bar 210. The result is not limited to bars
// that exist.
int CAreaChartWnd::XToBar(int, int x) const
{
    const CChartView& view = GetView();
    return m_places.IsEmpty() ? 0 : view.GetFirst() + m_places.XToPlace(x) - m_places.firstPlace;
}

void CAreaChartWnd::ScrollToBar(int, int bar)
{
    const CChartView& view = GetView();
    // Scrolls by the shortest way that brings the bar into view. With bars 100 to 159 visible, bar
    // 170 scrolls by 11, bar 90 by -10, and bar 120 not at all.
    ScrollBars(bar - std::clamp(bar, view.GetFirst(), view.GetLast()));
}

const CFontRef& CAreaChartWnd::GetToolFont() const
{
    constexpr int STEPS_SMALLER = 4;
    // A negative number of steps asks for a smaller font.
    return GetKChartModeData().m_font.GetLargerFont(FontKind::Digits, -STEPS_SMALLER);
}

const CFontRef& CAreaChartWnd::GetCrossHairFont() const
{
    return GetKChartModeData().GetSmallerFont(FontKind::Digits);
}
