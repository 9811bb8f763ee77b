/*
 * Shows one leading indicator of the market in a pane, as a chart of the day, a chart of the
 * latest minute or both, under an optional title line. Market events lead to LoadSeries, which
 * brings the pane's own day curves up to date and then, from these, the minute curves that
 * CAdvDetail holds per indicator. Painting and tooltips each get freshly laid out charts from
 * PlaceCharts, so no layout is kept between calls. Choices from the tool bar menus pass through
 * Validate before they are applied.
 */
#include "panes/breadth/AdvPaneWnd.h"

#include "platform/controls/ControlLook.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "ui/style/ColorSet.h"

namespace {

// Commands in the menus of the tool bar above the pane
constexpr UINT ID_FIRST_INDICATOR = 7930, ID_FIRST_SPAN = 7940, ID_LAST_SPAN = 7941;

constexpr UINT IDM_ADV_PANE = 8425;
constexpr UINT IDS_INDICATOR = 28434;      // 繪圖指標:
constexpr UINT IDS_OVERLAP = 28435;        // 疊合成交量
constexpr UINT IDS_SPAN = 28436;           // 繪圖方式
constexpr UINT IDS_LATEST_MINUTE = 28437;  // 最新一分鐘, then 開盤至今

// Commands 7930 to 7939 stand for indicators 1 to 10, and 7940 is already the first span. Raising
// this limit therefore needs more room between ID_FIRST_INDICATOR and ID_FIRST_SPAN.
constexpr int LAST_OFFERED_INDICATOR = 10;
constexpr int CHART_GAP = 4;

// The width of the day chart. The rest of `room` is for the chart of the latest minute.
int GetDayChartWidth(int room)
{
    // In a room of 250 the day chart gets 146, which leaves 4 for the gap and 100 for the detail.
    // From 304 on it stays at 200 and the detail takes the rest.
    constexpr int DAY_WIDTH = 200, LEAST_DETAIL_WIDTH = 100, LEAST_FOR_THAT = 125;
    return room < LEAST_FOR_THAT ? room / 2 : std::min(DAY_WIDTH, room - LEAST_DETAIL_WIDTH - CHART_GAP);
}

std::vector<SettingsPage> MakePages()
{
    using Data = CAdvModeData;
    // The overlap belongs to indicator 1 alone, the one whose second source is a volume. The span
    // can be chosen up to indicator 10, because the later ones have no detail.
    return {
        {IDS_GENERAL_PAGE,
         {ChoiceField(IDS_INDICATOR, &Data::m_advID,
                      NumberedItems(1, LAST_OFFERED_INDICATOR, AdvIndicator::Get(1).GetNameID())),
          CheckField(IDS_OVERLAP, &Data::m_overlap).When<Data>([](const Data& data) { return data.m_advID == 1; }),
          ChoiceField(IDS_SPAN, &Data::m_type, NumberedItems(Data::LATEST_MINUTE, Data::SINCE_OPEN, IDS_LATEST_MINUTE))
              .When<Data>([](const Data& data) { return data.m_advID <= LAST_OFFERED_INDICATOR; }),
          NumberField(IDS_LINE_WIDTH, &Data::m_lineWidth, LINE_WIDTHS),
          CheckField(IDS_SHOW_PANE_TITLE, &Data::m_showTitle), FontField()}}};
}

constexpr UINT IDS_WINDOW_TYPE = 36004;  // 領先指標
const WindowType<CAdvModeData, CAdvPaneWnd> windowType(IDS_WINDOW_TYPE);
const SettingsSheet sheet{PaneMode::Adv, MakePages};

}  // namespace

// AdvID has no range here, so a stored number that is out of bounds gets as far as Validate, which
// resets it.
const SettingsTable<CAdvModeData> CAdvModeData::s_settings{
    {"ShowTitle", &CAdvModeData::m_showTitle, Required},
    {"AdvID", &CAdvModeData::m_advID},
    {"Type", &CAdvModeData::m_type, Optional, Range{LATEST_MINUTE, SINCE_OPEN}, WriteIfChanged},
    {"Overlap", &CAdvModeData::m_overlap, Optional, WriteIfChanged},
    {"LineWidth", &CAdvModeData::m_lineWidth, Optional, LINE_WIDTHS, WriteIfChanged},
};

void CAdvModeData::Validate()
{
    CModeData::Validate();
    if (m_advID < 1 || m_advID > AdvIndicator::COUNT) {
        m_advID = 1;
        m_type = SINCE_OPEN;
    } else if (m_advID > LAST_OFFERED_INDICATOR) {
        // Indicators 11 and 12 have the style Lead, for which HasDetail is false, so the whole day
        // is their only span.
        m_type = SINCE_OPEN;
        m_overlap = false;
    }
}

const MessageMap CAdvPaneWnd::s_messages{
    &CMarketPaneWnd::s_messages,
    {
        {Command{ID_FIRST_INDICATOR, ID_LAST_SPAN}, &CAdvPaneWnd::OnChoice},
        {UpdateCommand{ID_FIRST_INDICATOR, ID_LAST_SPAN}, &CAdvPaneWnd::OnUpdateChoice},
    }};

CAdvPaneWnd::CAdvPaneWnd()
    : CMarketPaneWnd(IDM_ADV_PANE)
{
}

void CAdvPaneWnd::GetDefaultTitle(CString& title, BOOL longForm) const
{
    CPaneWnd::GetDefaultTitle(title, longForm);
    title = LoadString(GetIndicator().GetNameID()) + " " + title;
}

INT_PTR CAdvPaneWnd::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    // The charts are laid out anew for each query, because the curves or the pane's size may have
    // changed since the last one. The first chart with a tip at the point wins, and -1 means that
    // there is none.
    for (const CAdvChart& chart : PlaceCharts()) {
        if (const auto tip = chart.FindTip(point)) {
            if (info)
                *info = {m_hWnd, static_cast<UINT_PTR>(tip->id), tip->rect, tip->text};
            return tip->id;
        }
    }
    return -1;
}

void CAdvPaneWnd::CreateChildren()
{
    m_tips.Create(this);
    m_tips.AddHitTestTool(this);
}

void CAdvPaneWnd::Subscribe()
{
    for (const AdvSource& source : GetIndicator().sources) {
        Follow(GetIndicator().symbol, {source.daySeries});
        if (HasDetail())
            Follow(ADV_DETAIL_SYMBOL, {source.detailSeries});
    }
    // CAdvDay counts the ticks it has read. Its counts and points may belong to the former
    // indicator, and without this reset the new one would continue the old curves.
    m_day = {};
    LoadSeries();
}

void CAdvPaneWnd::OnMarketEvent(int event, const NyDNotify& /*notice*/, bool isMine)
{
    if (!isMine)
        return;
    // Emptying the day also sets its read counts back, so LoadSeries reads the series again from
    // the first tick.
    if (event == NyDEvent::Sunrise || event == NyDEvent::SymbolTickListChange)
        m_day = {};
    LoadSeries();
    Invalidate();
}

void CAdvPaneWnd::PaintContent(CDC* dc)
{
    if (Settings().m_showTitle)
        DrawTitle(*dc);
    for (const CAdvChart& chart : PlaceCharts())
        chart.Draw(*dc, GetColorSet(), Settings().m_lineWidth);
}

void CAdvPaneWnd::LoadSeries()
{
    const AdvIndicator& indicator = GetIndicator();
    const CStockKey* symbol = m_pool.GetPoolStockKey(indicator.symbol);
    if (!symbol)
        return;
    // The day comes first, because the detail takes the start of its minute, and its first points,
    // from the day's curves.
    m_day.Update(indicator, *symbol);
    if (HasDetail())
        CAdvDetail::Of(indicator).Update(indicator, *symbol, m_day.GetCurves(),
                                         m_pool.GetPoolStockKey(ADV_DETAIL_SYMBOL));
}

std::vector<CAdvChart> CAdvPaneWnd::PlaceCharts() const
{
    const AdvIndicator& indicator = GetIndicator();
    const CStockKey* symbol = m_pool.GetPoolStockKey(indicator.symbol);
    const CFontRef& font = Settings().GetSmallerFont(FontKind::BoldDigits);
    const CRect client = GetClientRect();
    const auto makeChart = [&](CAdvChart::Span span, const AdvCurves& curves, double reference) {
        return CAdvChart({indicator, curves, span, reference, symbol ? GetTradeSessions(symbol) : TradeSessions(),
                          Settings().m_overlap},
                         GetTitleHeight() + font.GetHeight() / 2, client.bottom - font.GetHeight() - 4, font);
    };

    // A missing or negative reference price becomes 0. FitDayScale has a case of its own for
    // charts without a positive reference.
    const int previousClose = symbol ? std::max(symbol->GetField(Field::Reference), 0) : 0;
    CAdvChart day =
        makeChart(CAdvChart::Span::Day, m_day.GetCurves(), symbol ? symbol->PriceToDouble(previousClose) : 0);
    if (!HasDetail()) {
        day.Place(day.GetLabelWidth(), client.right - font.CalcTextSize("00.00%").cx - 2 * CPlotPainter::LABEL_GAP);
        return {day};
    }

    const AdvCurves& latest = CAdvDetail::Of(indicator).GetCurves();
    // The newest value is the reference here, so the scale of the latest minute moves along with
    // it.
    CAdvChart detail = makeChart(CAdvChart::Span::LatestMinute, latest, latest[0].empty() ? 0 : latest[0].back().value);
    const int right = client.right - detail.GetLabelWidth();
    if (Settings().m_type == CAdvModeData::LATEST_MINUTE) {
        detail.Place(CHART_GAP, right);
        return {detail};
    }
    // The day's labels stand to the left of its chart and the detail's to the right. With a client
    // width of 400 and labels of 40, the day chart runs from 40 to 240 and the detail from 244 to
    // 360.
    const int left = day.GetLabelWidth();
    const int middle = left + GetDayChartWidth(right - left);
    day.Place(left, middle);
    detail.Place(middle + CHART_GAP, right);
    return {day, detail};
}

// Draws name, time and newest values, as far as they fit.
void CAdvPaneWnd::DrawTitle(CDC& dc) const
{
    const AdvIndicator& indicator = GetIndicator();
    const AdvCurves& curves = HasDetail() ? CAdvDetail::Of(indicator).GetCurves() : m_day.GetCurves();
    const COLORREF plain = GetTitleColor(indicator.symbol);
    CRect room(Measure::cellPadding, 0, GetClientRect().right, GetTitleHeight());
    const auto add = [&](cstr text, FontKind kind, COLORREF color) {
        const CFontRef& font = Settings().GetLargerFont(kind);
        const int width = font.CalcTextSize(text).cx;
        // The first text is drawn even if it is too wide, so that a narrow pane still shows part
        // of the name.
        const bool fits = width <= room.Width() || room.left == Measure::cellPadding;
        dc.SetFont(font.GetFont());
        dc.SetTextColor(color);
        // The room is taken before `fits` is tested. A text that is left out thus still uses up
        // its space, and a shorter one after it can't slip into its place.
        if (const CRect place = TakeLeft(room, width + 2 * Measure::cellPadding); fits)
            dc.DrawText(text, place, DT_CELL);
    };

    dc.SetBkMode(TRANSPARENT);
    add(LoadString(indicator.GetNameID()), FontKind::Text, plain);
    // Without a detail, the title shows curve 1, which comes from the second source. Only ratios
    // show two values, so the volume of indicator 1 is left out.
    const int first = HasDetail() ? 0 : 1;
    const int last = indicator.style == AdvIndicator::Style::Ratios ? 1 : first;
    add(curves[first].empty() ? NO_VALUE_TEXT : FormatClock(curves[first].back().time), FontKind::BoldDigits, plain);
    for (int curve = first; curve <= last; ++curve) {
        const CString value =
            curves[curve].empty() ? NO_VALUE_TEXT : CAdvChart::FormatValue(indicator, curves[curve].back().value);
        if (const UINT labelId = indicator.sources[curve].labelId)
            add(LoadString(labelId) + " " + value, FontKind::BoldDigits,
                GetColorSet().GetColor(curve == 0 ? Color::ChartPriceEven : Color::ChartVolumeBar));
        else
            add(value, FontKind::BoldDigits, plain);
    }
}

void CAdvPaneWnd::OnChoice(UINT command)
{
    if (IsPageLocked())
        return;
    CAdvModeData edited = Settings();
    if (command < ID_FIRST_SPAN)
        edited.m_advID = static_cast<int>(command - ID_FIRST_INDICATOR) + 1;
    else
        edited.m_type = static_cast<int>(command - ID_FIRST_SPAN) + CAdvModeData::LATEST_MINUTE;
    // The copy is validated before it is applied, so a new indicator never arrives with a span or
    // overlap that it doesn't support.
    edited.Validate();
    ApplyModeData(&edited);
    RefreshFrameTabs();
    SetPageModified(Modified::Settings);
}

void CAdvPaneWnd::OnUpdateChoice(CCmdUI* item)
{
    // With indicator 11 this gives 7940, which no item in the indicator menu has, so none of them
    // is marked.
    const int chosen = item->m_nID < ID_FIRST_SPAN ? ID_FIRST_INDICATOR + Settings().m_advID - 1
                                                   : ID_FIRST_SPAN + Settings().m_type - CAdvModeData::LATEST_MINUTE;
    item->Enable(!IsPageLocked());
    item->SetRadio(static_cast<int>(item->m_nID) == chosen);
}
