/*
 * Opens a list of warrants with daily bars, turns them into percent returns over three months, and
 * draws them as a chart between a legend and a row of tabs. Setters and data notices just mark the
 * items as outdated and ask for a repaint; OnPaint then computes them once, places the legend and
 * gives the chart the space that is left. Items and legend rectangles share one index, which
 * HitTest uses to find the warrant under a click.
 */
#include "panes/effect/warrants/EffectChartWnd.h"

#include "app/MainFrameInterface.h"
#include "app/symbols/SymbolText.h"
#include "modules/utility/Frequency.h"
#include "platform/core/Calendar.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_TAB_LINES = 60100;    // 績效走勢
constexpr UINT IDS_TAB_BARS = 60101;     // 最新績效
constexpr UINT IDS_VALUE_TITLE = 60102;  // 報酬率％
constexpr UINT IDS_TIME_TITLE = 60103;   // 日

constexpr int MONTHS = 3;
constexpr int MARGIN = 4;

// Returns a warrant's name and its latest return, such as "台積電群益01購 +12.50%".
CString LegendTextOf(const WarrantDataItem& item)
{
    // A gain gets a plus sign, a loss brings its own minus and zero has no sign: 12.5 gives "
    // +12.50%" and -3 gives " -3.00%". A warrant without a value shows "--".
    return item.name + (item.value ? Format(*item.value > 0 ? " +%.2f%%" : " %.2f%%", *item.value) : CString(" --"));
}

}  // namespace

const MessageMap CEffectChartWnd::s_messages{
    &CWnd::s_messages,
    {
        {WM_CREATE, &CEffectChartWnd::OnCreate},
        {WM_SIZE, &CEffectChartWnd::OnSize},
        {WM_PAINT, &CEffectChartWnd::OnPaint},
        {WM_LBUTTONDOWN, &CEffectChartWnd::OnPress},
        {WM_RBUTTONDOWN, &CEffectChartWnd::OnPress},  // chooses the warrant under the pointer, for which the menu opens
        {WM_COLOR_SET_CHANGED, &CEffectChartWnd::OnSize},
        {ControlEvent{CDurezuTabCtrl::SELECTION_CHANGED, ID_TABS}, &CEffectChartWnd::OnTabChosen},
    }};

void CEffectChartWnd::SetWarrants(const std::vector<CString>& ids)
{
    // The list is cut before it is compared, so a change beyond the last shown warrant causes no
    // reload.
    const std::vector<CString> shown(ids.begin(), ids.begin() + std::min(ids.size(), MOST_WARRANTS));
    if (std::exchange(m_ids, shown) == shown)
        return;
    m_warrants.clear();
    // A warrant that can't be opened is skipped, so an index into m_ids need not fit m_warrants or
    // m_items.
    for (cstr id : m_ids)
        if (EffectSymbol warrant; warrant.Open(id, FREQ_DAY))
            m_warrants.push_back(std::move(warrant));
    m_isOutdated = true;
    Invalidate();
}

void CEffectChartWnd::SetChosen(cstr id)
{
    if (std::exchange(m_chosen, id) == id)
        return;
    // The emphasis is stored in the items, so a new choice must rebuild them. The parent is not
    // told here; OnPress does that after a click.
    m_isOutdated = true;
    Invalidate();
}

void CEffectChartWnd::SetFont(const CFontSize& font)
{
    // The font matters just for the layout, which is done at each painting, so the items stay
    // valid.
    if (std::exchange(m_font, font) != font)
        Invalidate();
}

void CEffectChartWnd::OnDataNotify(int event, const NyDNotify* notice)
{
    // The notice must reach each warrant. A short-circuit "or" would stop passing it on after the
    // first warrant that reports a change.
    for (EffectSymbol& warrant : m_warrants)
        m_isOutdated |= warrant.OnDataNotify(event, notice);
    if (m_isOutdated)
        Invalidate();
}

int CEffectChartWnd::OnCreate(CREATESTRUCT* /*cs*/)
{
    if (!m_tabs.Create(WS_CHILD | WS_VISIBLE, {}, this, ID_TABS))
        return -1;
    m_tabs.InsertTab(0, LoadString(IDS_TAB_LINES));
    m_tabs.InsertTab(1, LoadString(IDS_TAB_BARS));
    m_tabs.SetCurSel(0);
    m_chart.SetTitles(LoadString(IDS_VALUE_TITLE), LoadString(IDS_TIME_TITLE));
    return 0;
}

void CEffectChartWnd::OnSize()
{
    const CRect client = GetClientRect();
    m_tabs.MoveWindow({0, client.bottom - Measure::innerTabs, client.right, client.bottom});
    Invalidate();
}

void CEffectChartWnd::OnPaint()
{
    CPaintDC dc(this);
    const CColorSet& colors = *GetFrameColorSet(this);
    const CFont& names = m_font.GetSmallerFont(FontKind::Text).GetFont();
    // The flag is cleared as it is read, so several notices between two paintings cost one
    // computation.
    if (std::exchange(m_isOutdated, false))
        ComputeItems();
    // Colors are set at each painting, even for unchanged items, so that a new color set takes
    // effect. They follow the position in the list, not the warrant.
    for (int series = 0; WarrantDataItem & item : m_items)
        item.color = colors.GetSeriesColor(series++);

    dc.FillSolidRect(GetClientRect(), colors.GetColor(Color::BG));
    dc.SetFont(names);
    const CRect client = GetClientRect();
    // The legend comes first because its height decides where the chart begins.
    const int legendBottom = PlaceLegend(names);
    m_chart.Draw(dc, {0, legendBottom, client.right, client.bottom - Measure::innerTabs}, m_items,
                 {.text = colors.GetColor(Color::Text),
                  .ground = colors.GetColor(Color::ChartBG),
                  .grid = colors.GetColor(Color::ChartGrid),
                  .border = colors.GetColor(Color::ChartBorder)});
    // PlaceLegend has just built one rectangle for each item in the same order, so the index fits
    // both lists.
    for (int index = 0; const CRect& rect : m_legend) {
        const WarrantDataItem& item = m_items[index++];
        dc.SetTextColor(item.color);
        dc.DrawText(LegendTextOf(item), rect, DT_SINGLELINE | DT_NOPREFIX);
        if (item.isEmphasized)
            dc.FillSolidRect(rect.left, rect.bottom - 1, rect.Width(), 1, item.color);
    }
}

void CEffectChartWnd::OnPress(UINT /*flags*/, CPoint point)
{
    GetParent()->SetFocus();
    if (const int item = HitTest(point); item >= 0) {
        // The choice is stored before the event is sent, so the parent can already read it with
        // GetChosen.
        SetChosen(m_items[item].id);
        SendControlEvent(WARRANT_CHOSEN);
    }
}

void CEffectChartWnd::OnTabChosen()
{
    using enum CWarrantAnalysisChart::Mode;
    // The numbers follow the order in which OnCreate inserts the tabs.
    m_chart.SetMode(m_tabs.GetCurSel() == 0 ? Lines : Bars);
    Invalidate();
}

// Computes the returns of all warrants. Day 0 is the first day on which any of them has a close.
void CEffectChartWnd::ComputeItems()
{
    std::vector<const CEffectSeries*> all;
    for (EffectSymbol& warrant : m_warrants) {
        // Each warrant is measured up to the later of the market date and its own bars' date, and
        // from three months before: an end on 15 May gives a start on 15 February.
        const int today = std::max(GetMarketDate(), warrant.bars.GetToday());
        warrant.Measure({AddMonths(today, -MONTHS), today});
        all.push_back(&warrant.series);
    }
    // All warrants share one axis of dates, so that the same day number means the same date on
    // each line.
    const std::vector<int> dates = BuildDateAxis(all, FREQ_DAY);
    m_items.clear();
    for (const EffectSymbol& warrant : m_warrants) {
        cstr id = warrant.symbol->GetID();
        WarrantDataItem& item = m_items.emplace_back();
        item.id = id;
        item.name = GetSymbolDisplayText(id);
        item.isEmphasized = id == m_chosen;
        // The day number also grows on dates without a value: closes on days 0 and 2 give points
        // at 0 and 2, not at 0 and 1. The value ends up as the last return found, and stays empty
        // if there is none.
        for (int day = 0; const int date : dates) {
            if (const std::optional<double> percent = warrant.series.GetPercentAt(date)) {
                item.points.push_back({1.0 * day, *percent});
                item.value = percent;
            }
            ++day;
        }
    }
}

int CEffectChartWnd::PlaceLegend(const CFont& font)
{
    const int width = GetClientRect().Width();
    CPoint place(MARGIN, MARGIN);
    m_legend.clear();
    for (const WarrantDataItem& item : m_items) {
        const CSize size = font.GetTextExtent(LegendTextOf(item));
        // A name that would pass the right edge starts a new row: at x = 200 a name of 120 pixels
        // does not fit a width of 300. One wider than the whole window stays where it is when it
        // is first in its row, as a new row would not help.
        if (place.x + size.cx > width && place.x > MARGIN)
            place = {MARGIN, place.y + size.cy + MARGIN};
        m_legend.emplace_back(place, size);
        place.x += size.cx + 2 * MARGIN;
    }
    // The last name is in the lowest row, so its bottom is the end of the legend.
    return m_legend.empty() ? MARGIN : m_legend.back().bottom;
}

int CEffectChartWnd::HitTest(CPoint point) const
{
    const std::vector<CRect> bars = m_chart.GetBarRects();
    const auto& names = m_chart.GetNames();
    // The sizes are tested because the legend can have more entries than the chart: in the mode
    // with lines there are no bar rectangles.
    for (int item = 0; item < std::ssize(m_legend); ++item)
        if (m_legend[item].PtInRect(point) || (item < std::ssize(bars) && bars[item].PtInRect(point))
            || (item < std::ssize(names) && names[item].rect.PtInRect(point)))
            return item;
    return -1;
}
