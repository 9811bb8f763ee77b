/*
 * Adds to the K-line chart what lies over and beside its bars: ex-rights marks, trading signals,
 * their balloon, the news list and the inspector's rows. PrepareSlots matches the database records
 * to bars, OnPlaced turns the matched slots into pixels, and DrawSeries paints them; matching must
 * come first, because placing works on the slots it found. A live trade goes through OnLiveBars,
 * which repaints only the rectangles that changed unless the whole chart must be calculated again.
 * Hovering and scrolling then update the balloon, the inspector and the news from the same model.
 */
#include "charts/kline/window/TAChartWnd.h"

#include "charts/kline/model/BarTexts.h"
#include "charts/kline/settings/KChartModeData.h"
#include "charts/kline/window/ChartPainter.h"
#include "charts/kline/window/NewsDays.h"
#include "modules/login/LoginInfo.h"
#include "platform/drawing/DC.h"

void CTAChartWnd::OnDataNotify(int event, const NyDNotify* notice, bool changed)
{
    if (notice)
        m_news.OnNewsNotify(event, *notice);
    CAreaChartWnd::OnDataNotify(event, notice, changed);
}

bool CTAChartWnd::OnChartKey(UINT key)
{
    // While a news item is selected, Enter, Up and Down belong to the news list. Holding Ctrl
    // leaves them to the chart.
    const bool isForNews =
        m_news.GetSelectedItem() && !IsKeyDown(VK_CONTROL) && (key == VK_RETURN || key == VK_UP || key == VK_DOWN);
    return isForNews ? m_news.OnKey(key) : CAreaChartWnd::OnChartKey(key);
}

// Gives an empty table until the model is whole, so that a partly loaded history is not exported.
TextTable CTAChartWnd::ExportData() const
{
    return GetStockKey() && m_model.IsWhole() ? GetTexts().ExportData() : TextTable();
}

void CTAChartWnd::PrepareSlots()
{
    m_markers = MatchMarkers(GetStockKey(), m_model.GetBars());
    CStockKey* symbol = GetStockKey();
    // The order matters: the signals are asked for only if there is a symbol and they are shown.
    // In all other cases an empty list is loaded.
    const bool hasSignals = symbol && ShowsKSignals() && symbol->UpdateDBData(DBBlock::TradingSignals);
    m_signals.LoadKSignals(hasSignals ? symbol->GetDBItems(DBBlock::TradingSignals) : std::vector<DBItem>(),
                           m_model.GetBars());
    m_news.ReloadNews();
}

// Returns how many bars fit and how many places stay empty. With a plot of 600 pixels and bars of
// 6, 100 fit; a tick chart whose setting is 3 then leaves 100 / 5 = 20 empty. Other frequencies,
// and a setting of 100 or more, keep the setting itself.
ChartRoom CTAChartWnd::GetRoom() const
{
    constexpr int TICK_PLACES_PER_EMPTY_ONE = 5;

    const CKChartModeData& settings = GetKChartModeData();
    const int frequency = m_model.GetFrequency();
    const int fitting = GetPlotWidth(m_frame) / settings.GetBarWidth();
    const int nullSize = settings.GetNullSize(frequency);
    const bool goesByWidth = frequency == FREQ_TICK && nullSize < fitting;
    return {fitting, goesByWidth ? fitting / TICK_PLACES_PER_EMPTY_ONE : nullSize};
}

// Passes no earlier price range, whereas OnLiveBars hands over the range in use.
ChartPlaces CTAChartWnd::Place(const CStockKey& symbol)
{
    return {m_model, symbol, m_frame, m_look};
}

void CTAChartWnd::OnPlaced()
{
    PlaceMarkers();
    PlaceKSignals();
    PlaceNews();
    // Looks for a mark at the centre of the one that the balloon explains. If the note there
    // differs, the mark has moved or gone, and the balloon would point at nothing.
    if (FindMarkNote(m_shownNote.rect.CenterPoint()) != m_shownNote)
        m_markerTip.DestroyWindow();
}

// The order sets what covers what: marks lie over the bars, and signals over the marks. The news
// frame fills the pixel that PlaceNews leaves around the list.
void CTAChartWnd::DrawSeries(CDC& dc, const CChartPainter& painter)
{
    painter.DrawSeries();
    m_markers.DrawMarkers(dc);
    m_signals.DrawKSignals(dc, GetColors().GetStyle());
    if (!m_frame.news.IsRectEmpty())
        dc.FrameSolidRect(m_frame.news, GetColors().GetColor(Color::ChartBorder));
}

void CTAChartWnd::OnLiveBars(const CStockKey& symbol, CTAObj::Change change, int countBefore)
{
    // Finds the marks and signals again when a new day begins, since its first bar may have some.
    const CKBarSeries& bars = m_model.GetBars();
    // The test for 0 comes before the index countBefore - 1. Another 5-minute bar of the same day
    // does not lead to a new match.
    if (bars.GetCount() > countBefore
        && (countBefore == 0 || bars[countBefore - 1].date != bars[bars.GetCount() - 1].date))
        PrepareSlots();
    if (change == CTAObj::Change::All)
        return CalcKChartInfo();
    // The new places are built before the exchange, so they still read the old price range. The
    // old places are kept to find out which rectangles differ.
    const ChartPlaces before = std::exchange(m_places, {m_model, symbol, m_frame, m_look, m_places.prices.range});
    for (const CRect& rect : FindChangedRects(m_model, m_frame, before, m_places, m_look))
        InvalidateRect(rect);
    // A new high moves the mark above its bar, so the marks are placed again and their rectangles
    // repainted.
    for (const CRect& rect : PlaceMarkers())
        InvalidateRect(rect);
    for (const CRect& rect : PlaceKSignals())
        InvalidateRect(rect);
    // A view of older bars needs a report only when the number of bars changes, since the scroll
    // bar's range then grows.
    if (GetView().ShowsNewestBar() || m_model.GetBarCount() != countBefore)
        ReportBars();
}

void CTAChartWnd::OnHover(CPoint point)
{
    CAreaChartWnd::OnHover(point);
    ShowMarkerTip(point);
}

// The set stays empty if there is no symbol, the marks are switched off, or the ex-rights data
// cannot be used yet.
CDRMarkerSet CTAChartWnd::MatchMarkers(CStockKey* symbol, const CKBarSeries& bars) const
{
    CDRMarkerSet markers;
    if (symbol && GetKChartModeData().IsShowDR() && symbol->UpdateDBData(DBBlock::ExRights))
        markers.MatchEvents(symbol->GetDBItems(DBBlock::ExRights), bars, symbol->GetTradingDate());
    return markers;
}

// Gives each matched slot its anchor point, or none if it is out of view. Before the chart is
// placed there are no areas to index, so an empty plot is passed.
std::vector<CRect> CTAChartWnd::PlaceMarkers()
{
    const CRect plot = m_places.IsEmpty() ? CRect() : m_places.areas[MAIN_AREA].plot;
    return m_markers.Place(plot, [&](int slot) -> std::optional<CPoint> {
        const int place = m_model.SlotToPlace(slot);
        if (place < m_model.GetFirstPlace() || place > m_model.GetLastShownPlace())
            return std::nullopt;
        const KBar& bar = m_model.GetKBars()[place];
        // A line of closes has no highs to sit on, so the mark is anchored at the close.
        return CPoint(m_places.PlaceToX(place), m_places.prices.ValueToY(ShowsClosesOnly() ? bar.Close : bar.High));
    });
}

// True if the chart shows trading signals: the user has switched them on, and has the right to see them.
bool CTAChartWnd::ShowsKSignals() const
{
    constexpr const char* SIGNALS_FEATURE = "HVM02";
    return GetKChartModeData().IsShowTickSignal() && VELSGetUserExtraValue("Features").Contains(SIGNALS_FEATURE);
}

std::vector<CRect> CTAChartWnd::PlaceKSignals()
{
    const CRect plot = m_places.IsEmpty() ? CRect() : m_places.areas[MAIN_AREA].plot;
    return m_signals.Place(plot, [&](int slot) -> std::optional<int> {
        const int place = m_model.SlotToPlace(slot);
        const bool isInView = place >= m_model.GetFirstPlace() && place <= m_model.GetLastShownPlace();
        return isInView ? std::optional(m_places.PlaceToX(place)) : std::nullopt;
    });
}

void CTAChartWnd::UpdateInspector(const std::optional<ChartPlace>& inspected)
{
    CInspectWnd* column = GetHost().GetInspectWnd();
    if (!column)
        return;
    std::vector<CRect> areas = m_frame.areas;
    // Sub-charts that lack room have empty rectangles, which the column must not take for areas.
    std::erase_if(areas, [](const CRect& area) { return area.IsRectEmpty(); });
    column->SetMainAreaFlag(m_look.mainType != MainChart::None);
    column->SetAreas(areas);

    // With the first slot at 100 and 60 bars shown, this is slot 159. It is used when the mouse is
    // on no bar that can be described.
    const int newestShown = m_model.GetView().GetFirst() + m_model.GetWindow().shown - 1;
    const int slot = inspected && CanDescribe(*inspected) ? inspected->point.bar : newestShown;
    if (m_places.IsEmpty() || !GetStockKey())
        column->ClearRows();
    else
        column->SetRows(GetTexts().BuildInspectorTexts(slot));
}

void CTAChartWnd::PlaceNews()
{
    constexpr UINT ID_NEWS = 9090;
    const bool isShown = !m_frame.news.IsRectEmpty();
    // The window is made once and kept. While the area is hidden it is given an empty rectangle.
    if (isShown && !m_news.GetSafeHwnd())
        m_news.Create(this, ID_NEWS);
    m_news.MoveWindow(isShown ? m_frame.news.Deflated(1, 1) : CRect());
    m_news.SetTextFont(GetKChartModeData().GetFont(FontKind::Text));
}

// Shows the news for the bar under the inspector, else for the newest bar in view.
void CTAChartWnd::UpdateNewsDate(const std::optional<ChartPlace>& inspected)
{
    if (m_frame.news.IsRectEmpty() || !GetStockKey())
        return m_news.SetNewsSource({});
    const int slot = inspected && CanDescribe(*inspected) ? inspected->point.bar : m_model.GetView().GetLast();
    m_news.SetNewsSource(NewsSourceOf(GetStockKey()->GetID(), m_model.GetBars(), slot));
}

// Marks are tested before signals, so the mark wins where the two overlap.
CTAChartWnd::MarkNote CTAChartWnd::FindMarkNote(CPoint point) const
{
    if (const CDRInfo* marker = HitTestMarker(point))
        return {marker->rect, marker->GetTitle(), marker->GetText()};
    if (const KSignal* signal = m_signals.HitTest(point))
        return {signal->rect, signal->GetTitle(), signal->GetText()};
    return {};
}

void CTAChartWnd::ShowMarkerTip(CPoint point)
{
    const MarkNote note = FindMarkNote(point);
    // Keeps an open balloon while the mouse stays on the same mark; otherwise it would be rebuilt
    // at each mouse move. If the balloon has closed itself, it is made again.
    if (note == m_shownNote && m_markerTip.GetSafeHwnd())
        return;
    m_markerTip.DestroyWindow();
    m_shownNote = note;
    if (note.rect.IsRectEmpty())
        return;
    m_markerTip.SetMouseMoveTolerance(note.rect.Height());
    m_markerTip.Create(note.title, note.text, note.rect.CenterPoint(), CBalloonHelp::unCLOSE_ON_MOUSE_MOVE, this);
}
