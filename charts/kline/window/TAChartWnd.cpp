// CTAChartWnd: loading, live data and painting.
#include "charts/kline/window/TAChartWnd.h"

#include "charts/kline/model/BarTexts.h"
#include "charts/kline/settings/KChartModeData.h"
#include "charts/kline/window/ChartPainter.h"
#include "charts/kline/window/StepWatch.h"
#include "panekit/tools/ToolMgr.h"
#include "platform/drawing/Scoped.h"
#include "platform/windows/WindowDC.h"
#include "ui/alerts/AlertMarks.h"

const MessageMap CTAChartWnd::s_messages{&CTABaseWnd::s_messages,
                                         {
                                             {WM_CREATE, &CTAChartWnd::OnCreate},
                                             {WM_SIZE, &CTAChartWnd::OnSize},
                                             {WM_PAINT, &CTAChartWnd::OnPaint},
                                             {WM_MOUSEMOVE, &CTAChartWnd::OnMouseMove},
                                             {WM_LBUTTONDOWN, &CTAChartWnd::OnLButtonDown},
                                             {WM_LBUTTONUP, &CTAChartWnd::OnLButtonUp},
                                             {WM_LBUTTONDBLCLK, &CTAChartWnd::OnLButtonDblClk},
                                             {WM_MOUSEWHEEL, &CTAChartWnd::OnMouseWheel},
                                             {WM_SETCURSOR, &CTAChartWnd::OnSetCursor},
                                             {WM_CAPTURECHANGED, &CTAChartWnd::OnCaptureChanged},
                                         }};

namespace {

ChartFrame::Measures GetMeasures(const CKChartModeData& settings)
{
    constexpr int TITLE_PADDING = 4;
    const CFontRef& axisFont = settings.GetSmallerFont(FontKind::Digits);
    const int titleFontHeight = std::max(settings.GetLargerFont(FontKind::Text).GetHeight(),
                                         settings.GetLargerFont(FontKind::Digits).GetHeight());
    return {.titleHeight = settings.m_showTitle ? titleFontHeight + TITLE_PADDING : 0,
            .axisWidth = settings.m_showYCoord ? axisFont.CalcTextSize("999999.").cx : 0,
            .axisFontHeight = axisFont.GetHeight()};
}

ChartRoom GetRoom(const CKChartModeData& settings, int frequency, int plotWidth)
{
    constexpr int TICK_PLACES_PER_EMPTY_ONE = 5;

    const int fitting = plotWidth / settings.GetBarWidth();
    const int nullSize = settings.GetNullSize(frequency);
    const bool goesByWidth = frequency == FREQ_TICK && nullSize < fitting;
    return {fitting, goesByWidth ? fitting / TICK_PLACES_PER_EMPTY_ONE : nullSize};
}

}  // namespace

std::unique_ptr<CTABaseWnd> MakeTAChartWnd(IKChartHost& host)
{
    return std::make_unique<CTAChartWnd>(host);
}

void CTAChartWnd::OnSymbolChanged()
{
    HideSymbolBar();
    if (HoldsWantedBars())
        ReloadChart();
    else
        LoadChart();
}

void CTAChartWnd::ReloadSymbol()
{
    LoadChart();
}

void CTAChartWnd::RefreshData()
{
    if (HoldsWantedBars())
        ReloadChart();
}

void CTAChartWnd::OnFrequencyChanged()
{
    CKChartModeData& settings = GetKChartModeData();
    if (CFrequencyUtility::IsAdjustDWM(settings.m_freq))
        settings.m_freq = GetChartFrequency();
    LoadChart();
}

void CTAChartWnd::OnSettingsChanged()
{
    if (HoldsWantedBars())
        ApplyChartSettings();
    else
        LoadChart();
}

void CTAChartWnd::OnDataNotify(int event, const NyDNotify*, bool changed)
{
    if ((!changed && event != NyDEvent::ServerTime) || !HoldsWantedBars())
        return;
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

TextTable CTAChartWnd::ExportData() const
{
    return GetStockKey() ? GetTexts().ExportData() : TextTable();
}

int CTAChartWnd::OnCreate(CREATESTRUCT* cs)
{
    if (CTABaseWnd::OnCreate(cs) == -1 || !m_frequencies.Create(this, GetParent()) || !m_tips.Create(this))
        return -1;
    m_tips.AddHitTestTool(this);
    return 0;
}

void CTAChartWnd::OnSize(UINT, int, int)
{
    RecalcLayout();
}

void CTAChartWnd::OnPaint()
{
    const CStepWatch watch(m_symbolID);
    CPaintDC dc(this);
    DrawAll(dc);
    if (!m_places.IsEmpty())
        DrawToolFeedback(dc);
    watch.Check("OnPaint()", CStepWatch::PAINTING);
}

void CTAChartWnd::LoadChart()
{
    CStockKey* symbol = GetStockKey();
    m_symbolID = symbol ? symbol->GetID() : CString();
    if (symbol && IsDataAvailable()) {
        symbol->UpdateQuote();
        m_model.LoadKData(*symbol, GetChartFrequency());
    } else {
        m_model.ResetData(GetChartFrequency());
    }
    if (symbol)
        SetToolSymbol(m_symbolID);
    if (IsPaneActive() && GetToolMgr())
        GetToolMgr()->ShowStatus({});  // it may describe a bar that is gone
    ApplyChartSettings();
}

void CTAChartWnd::ReloadChart()
{
    CStockKey& symbol = *GetStockKey();
    if (!IsDataAvailable())
        return LoadChart();
    symbol.UpdateQuote();
    m_model.ReloadKData(symbol);
    ApplyChartSettings();
}

void CTAChartWnd::ApplyChartSettings()
{
    CKChartModeData& settings = GetKChartModeData();
    m_markers = {};
    if (CStockKey* symbol = GetStockKey()) {
        m_model.ApplyChartSettings(*symbol, GetLayout(), settings.IsMainChartShown(settings.m_freq));
        if (settings.IsShowDR() && symbol->UpdateDBData(DBBlock::ExRights))
            m_markers.MatchEvents(symbol->GetDBItems(DBBlock::ExRights), m_model.GetBars(), symbol->GetTradingDate());
    }
    settings.RememberFreqParams(settings.m_freq);
    m_frequencies.SetFrequency(GetChartFrequency());
    RecalcLayout();
}

void CTAChartWnd::RecalcLayout()
{
    const CKChartModeData& settings = GetKChartModeData();
    m_model.SetColorSet(GetColors());
    m_look = {settings, GetChartFrequency()};
    m_frame = {GetClientRect(), GetMeasures(settings)};
    m_frame.SplitAreas(GetLayout(), settings.IsMainChartShown(settings.m_freq));
    m_frequencies.MoveWindow(m_frame.frequencyStrip);
    m_model.GetView().SetRoom(GetRoom(settings, m_model.GetFrequency(), GetPlotWidth(m_frame)));
    CalcCurrentTA();
}

void CTAChartWnd::CalcCurrentTA()
{
    CStepWatch watch(m_symbolID);
    if (const CStockKey* symbol = GetStockKey())
        m_model.Calculate(*symbol);
    watch.Lap("CalcCurrentTA", CStepWatch::CALCULATING);
    CalcKChartInfo();
    watch.Check("CalcKChartInfo", CStepWatch::PLACING);
}

void CTAChartWnd::CalcKChartInfo()
{
    const CStockKey* symbol = GetStockKey();
    m_places = symbol ? ChartPlaces(m_model, *symbol, m_frame, m_look) : ChartPlaces();
    m_markerTip.DestroyWindow();
    PlaceTitle();
    PlaceMarkers();
    Invalidate();
    ReportBars();
}

void CTAChartWnd::DoUpdateTick()
{
    const CStockKey& symbol = *GetStockKey();
    const CStepWatch watch(m_symbolID);
    const int countBefore = m_model.GetBarCount();
    const auto change = IsDataAvailable() ? m_model.UpdateLiveBars(symbol) : CTAObj::Change::None;
    watch.Check("CalcCurrentTAInstant", CStepWatch::CALCULATING);
    if (change == CTAObj::Change::All)
        return CalcKChartInfo();
    PlaceTitle();
    if (change == CTAObj::Change::None)
        return;

    const ChartPlaces before = std::exchange(m_places, {m_model, symbol, m_frame, m_look, m_places.prices.range});
    watch.Check("DoUpdateTick(CalcKChartInfo)", CStepWatch::PLACING);
    for (const CRect& rect : FindChangedRects(m_model, m_frame, before, m_places, m_look))
        InvalidateRect(rect);
    for (const CRect& rect : PlaceMarkers())
        InvalidateRect(rect);
    if (m_model.GetView().ShowsNewestBar() || m_model.GetBarCount() != countBefore)
        ReportBars();
    watch.Check("DoUpdateTick End", CStepWatch::PLACING);
}

void CTAChartWnd::PlaceTitle()
{
    const CStockKey* symbol = GetStockKey();
    CQuoteTitle title = symbol ? CQuoteTitle(m_model, *symbol, GetKChartModeData(), m_frame.title) : CQuoteTitle();
    if (title == m_title)
        return;
    if (title.GetNameRect() != m_title.GetNameRect())
        RemoveAlertMarks(*this);
    m_title = std::move(title);
    SetTitleHotRect(m_title.GetNameRect());
    InvalidateRect(m_frame.title);
}

std::vector<CRect> CTAChartWnd::PlaceMarkers()
{
    const CRect plot = m_places.IsEmpty() ? CRect() : m_places.areas[MAIN_AREA].plot;
    return m_markers.Place(plot, [&](int slot) -> std::optional<CPoint> {
        const int place = m_model.SlotToPlace(slot);
        if (place < m_model.GetFirstPlace() || place > m_model.GetLastShownPlace())
            return std::nullopt;
        const KBar& bar = m_model.GetKBars()[place];
        return CPoint(m_places.PlaceToX(place), m_places.prices.ValueToY(ShowsClosesOnly() ? bar.Close : bar.High));
    });
}

void CTAChartWnd::ReportBars()
{
    const CChartView& view = m_model.GetView();
    GetHost().UpdateScrollBar(view.GetSlotCount(), view.GetVisibleCount(), view.GetFirst());
    OnBarsChanged();
    UpdateInspector(GetInspectedPlace());
}

void CTAChartWnd::UpdateInspector(const std::optional<ChartPlace>& inspected)
{
    CInspectWnd* column = GetHost().GetInspectWnd();
    if (!column)
        return;
    std::vector<CRect> areas = m_frame.areas;
    std::erase_if(areas, [](const CRect& area) { return area.IsRectEmpty(); });
    column->SetMainAreaFlag(m_look.mainType != MainChart::None);
    column->SetAreas(areas);

    const int newestShown = m_model.GetView().GetFirst() + m_model.GetWindow().shown - 1;
    const int slot = inspected && CanDescribe(*inspected) ? inspected->point.bar : newestShown;
    if (m_places.IsEmpty() || !GetStockKey())
        column->ClearRows();
    else
        column->SetRows(GetTexts().BuildInspectorTexts(slot));
}

void CTAChartWnd::DrawAll(CDC& dc)
{
    CStepWatch watch(m_symbolID);
    const CColorSet& colors = GetColors();
    const CStockKey* symbol = GetStockKey();
    {
        const ScopedState state(dc);
        dc.ExcludeClipRect(m_frame.chart);
        dc.FillSolidRect(GetClientRect(), colors.GetColor(Color::BG));
    }
    dc.FillSolidRect(m_frame.chart, colors.GetColor(Color::ChartBG));
    if (dc.RectVisible(m_frame.title)) {
        m_title.Draw(dc, IsTitleHovered());
        if (symbol)
            DrawAlertMark(*this, dc, {symbol->GetID(), m_title.GetAlertMarkRect()});
    }
    watch.Lap("DrawQuote", CStepWatch::PAINTING);
    if (DrawNoDataNotice(dc, m_frame.chart))
        return;

    if (symbol && !m_places.IsEmpty()) {
        const CChartPainter painter(dc, m_model, *symbol, m_frame, m_places, m_look);
        painter.DrawGrids();
        DrawShapeDrawings(dc);
        watch.Lap("PreDrawMainChart", CStepWatch::PAINTING);
        painter.DrawSeries();
        watch.Lap("DrawMainChart", CStepWatch::PAINTING);
        m_markers.DrawMarkers(dc);
        painter.DrawTitles(m_hoveredTitle);
        painter.DrawAxes();
        DrawLineDrawings(dc);
    }
    for (int area = 0, focus = GetFocusArea(); area < std::ssize(m_frame.areas); ++area)
        dc.FrameSolidRect(m_frame.areas[area],
                          colors.GetColor(area == focus ? Color::KChartFocus : Color::ChartBorder));
}

bool CTAChartWnd::HoldsWantedBars() const
{
    const CStockKey* symbol = GetStockKey();
    return symbol && symbol->GetID() == m_symbolID && GetChartFrequency() == m_model.GetFrequency();
}

KChartLayout& CTAChartWnd::GetLayout() const
{
    return GetKChartModeData().GetLayout(GetKChartModeData().m_freq);
}
