/*
 * Shows a bubble chart, with tabs that choose between the members of a sector and the sectors of a
 * market. Subscribe fills m_pool with the symbols that the tab calls for and ends in Recompute,
 * which derives m_bubbles, m_trail, m_wholeTurnover and m_scale from the pool. Painting, tips and
 * clicks work on these results, so a change of data, size or selection takes effect through
 * Recompute. Data notices are gathered by a timer, so that a busy market does not cause a redraw
 * for each trade.
 */
#include "panes/sectors/SectorDynamic.h"

#include "app/MainFrameInterface.h"
#include "panekit/tools/ToolMgr.h"
#include "panes/sectors/SectorPaneWnd.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"
#include "ui/numbers/FieldTexts.h"
#include "ui/style/ColorSet.h"

#include <cmath>

namespace {

constexpr UINT IDS_BUBBLE_TIP = 28498;
constexpr UINT IDS_TURNOVER = 40307;                      // 成交值
constexpr UINT IDS_SHARE = 40314, IDS_SHARE_GAP = 40315;  // 比重 比重差
constexpr UINT IDS_CHANGE = 62696;                        // 漲跌幅
// The order matters, because the tab's index is stored as m_dynamic: 0 and 1 show members, 2 and 3
// sectors, and the odd ones measure against the average share.
constexpr UINT TAB_TEXT_IDS[] = {40312, 40313, 40316, 40317};

constexpr UINT ROTATION_MS = 3000;
constexpr UINT REFRESH_MS = 250;  // the chart is redrawn no more often than this
constexpr int TIP_DELAY_MS = 200;
constexpr CSize SMALLEST_PLOT{150, 70};

// The distance of the grid lines in whole percents, wide enough for labels of `labelSize` pixels.
int GetGridStep(double range, int pixels, int labelSize)
{
    // Gives each label twice its size: a range of 20 over 200 pixels with labels of 15 gives a
    // step of 3. `pixels` must not be 0. The step is at least 1, because DrawGrid divides by it
    // and counts up with it.
    return std::max(static_cast<int>(std::lround(range * 2 * labelSize / pixels)), 1);
}

}  // namespace

const MessageMap CSectorDynamic::s_messages{
    &CWnd::s_messages,
    {
        {WM_CREATE, &CSectorDynamic::OnCreate},
        {WM_SIZE, &CSectorDynamic::OnSize},
        {WM_PAINT, &CSectorDynamic::OnPaint},
        {WM_TIMER, &CSectorDynamic::OnTimer},
        {WM_MOUSEMOVE, &CSectorDynamic::OnMouseMove},
        {WM_MOUSELEAVE, &CSectorDynamic::OnMouseLeave},
        {WM_LBUTTONDOWN, &CSectorDynamic::OnLButtonDown},
        {ControlEvent{CDurezuTabCtrl::SELECTION_CHANGED, ID_TABS}, &CSectorDynamic::OnTabChanged},
        {WM_COLOR_SET_CHANGED, &CSectorDynamic::OnColorSetChanged},
    }};

CSectorDynamic::CSectorDynamic(CSectorPaneWnd& pane)
    : m_pane(pane)
{
}

void CSectorDynamic::Reload(cstr sectorID)
{
    m_tabs.SetCurSel(m_pane.Settings().m_dynamic);
    m_members.SetOwner(sectorID, DBBlock::SectorMembers);
    // Comes last, because it reads the owner that was just set.
    Subscribe();
}

void CSectorDynamic::OnDataNotify(int event, const NyDNotify& notice)
{
    // A change of the members changes which symbols are needed, not just their values, so it takes
    // a new subscription.
    if (m_members.OnDataNotify(event, notice))
        Subscribe();
    else if (m_pool.DoNyDSDataNotify(event, &notice) > 0 && !std::exchange(m_isRefreshDue, true))
        SetTimer(REFRESH_TIMER, REFRESH_MS);
}

void CSectorDynamic::OnKey(UINT key)
{
    if (key == VK_SPACE || key == VK_BACK)
        StepTab(key == VK_SPACE ? 1 : -1);
}

INT_PTR CSectorDynamic::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    const Bubble* bubble = HitTest(point);
    if (!bubble)
        return -1;
    // The position in m_bubbles plus 1, so the first bubble has id 1. A symbol's id changes when
    // the order by turnover does.
    const INT_PTR id = bubble - m_bubbles.data() + 1;
    if (info)
        *info = {m_hWnd, static_cast<UINT_PTR>(id), GetBubbleRect(*bubble),
                 Format(LoadString(IDS_BUBBLE_TIP), bubble->name, GetAcrossName(), bubble->at.x, LoadString(IDS_CHANGE),
                        bubble->at.y, LoadString(IDS_TURNOVER), FormatNumberWanYi(bubble->turnover, true))};
    return id;
}

int CSectorDynamic::OnCreate(CREATESTRUCT* cs)
{
    if (CWnd::OnCreate(cs) == -1 || !m_tabs.Create(WS_CHILD | WS_VISIBLE, {}, this, ID_TABS))
        return -1;
    for (const UINT textId : TAB_TEXT_IDS)
        m_tabs.InsertTab(m_tabs.GetTabCount(), LoadString(textId));
    m_tabs.SetShowRotationBtn(TRUE);
    m_tips.Create(this);
    m_tips.SetDelayTime(TTDT_INITIAL, TIP_DELAY_MS);
    m_tips.AddHitTestTool(this);
    // Runs on even while rotation is switched off; OnTimer decides at each tick whether to step.
    SetTimer(ROTATION_TIMER, ROTATION_MS);
    return 0;
}

void CSectorDynamic::OnSize()
{
    const CRect client = GetClientRect();
    m_tabs.MoveWindow({0, client.bottom - Measure::innerTabs, client.right, client.bottom});
    // The scale is made for the size of the window, so it has to be fitted again.
    Recompute();
}

void CSectorDynamic::OnPaint()
{
    CPaintDC dc(this);
    dc.FillSolidRect(GetClientRect(), m_pane.GetColorSet().GetColor(Color::BG));
    // Recompute leaves the plot empty when the window is too small for it.
    if (m_scale.plot.IsRectEmpty())
        return;
    const CPlotPainter painter(dc, m_pane.GetColorSet(), m_pane.Settings().GetFont(FontKind::Text));
    painter.DrawFrame(m_scale.plot);
    if (m_bubbles.empty())
        return painter.DrawNoData(m_scale.plot, m_members.IsWaiting());
    DrawGrid(dc);
    // Set after DrawGrid, because the labels of the axes lie outside the plot. From here on,
    // bubbles and trail are cut off at its edge.
    const ScopedClip clip(dc, m_scale.plot);
    dc.SetSmoothing(true);
    DrawBubbles(dc);
    DrawTrail(dc);
}

void CSectorDynamic::OnTimer(UINT_PTR id)
{
    if (id == REFRESH_TIMER) {
        // Windows timers repeat, so this one is stopped after a single tick. Clearing the flag
        // lets the next notice start it again.
        KillTimer(id);
        m_isRefreshDue = false;
        Recompute();
    } else if (m_tabs.GetTabRotate() && IsWindowVisible() && !CMarketPaneWnd::IsMenuOpen()) {
        // Rotation waits while the window is hidden or a menu is open, and goes on at a later
        // tick.
        StepTab(1);
    }
}

void CSectorDynamic::OnMouseMove(UINT /*flags*/, CPoint point)
{
    TrackMouseEvent();
    ShowStatus(HitTest(point));
}

void CSectorDynamic::OnLButtonDown(UINT /*flags*/, CPoint point)
{
    const Bubble* bubble = HitTest(point);
    // Copied, because Recompute replaces m_bubbles and `bubble` then points to nothing valid. It
    // is empty for a click beside the bubbles.
    const CString id = bubble ? bubble->id : CString();
    // A second click on the chosen bubble clears the choice, and so does a click beside the
    // bubbles. The pane is told the clicked id in either case.
    m_selectedID = id == m_selectedID ? CString() : id;
    Recompute();
    m_pane.OnDynamicSymbolClick(id);
}

void CSectorDynamic::OnTabChanged()
{
    // Stored first, because Subscribe and GetBase take the tab from the settings. The choice is
    // dropped, as its symbol may not be among those of the new tab.
    m_pane.Settings().m_dynamic = m_tabs.GetCurSel();
    m_selectedID.clear();
    Subscribe();
}

bool CSectorDynamic::ShowsMembers() const
{
    return m_pane.Settings().m_dynamic < 2;
}

FlowBase CSectorDynamic::GetBase() const
{
    FlowBase base{.indices = {}, .isAgainstAverage = m_pane.Settings().m_dynamic % 2 == 1};
    // Subscribe has left just the ids that the pool accepted.
    for (cstr id : m_indexIDs)
        base.indices.push_back(m_pool.GetPoolStockKey(id));
    return base;
}

void CSectorDynamic::Subscribe()
{
    // Begins with an empty pool and empty lists. Without a market or an owner they stay so, and
    // the chart has no bubbles.
    m_pool.ClearPoolStockKey();
    m_indexIDs = m_symbolIDs = {};
    if (const CStockKey* market = m_pane.GetReferenceKey(); market && !m_members.GetOwnerID().empty()) {
        // The turnovers of the market's index and its complement are added up as the whole that
        // shares are measured against.
        m_indexIDs = {market->GetID(), GetComplementIndex(*market)};
        m_symbolIDs = ShowsMembers() ? m_members.Get() : GetMarketSectors(*market);
    }
    // Drops the ids that the pool refuses, because Recompute and GetBase look up each id that is
    // left. The order of the others stays, and DrawBubbles takes the colours from it.
    for (std::vector<CString>* ids : {&m_indexIDs, &m_symbolIDs})
        std::erase_if(*ids, [this](cstr id) { return !m_pool.AddPoolStockKey(id); });
    Recompute();
}

void CSectorDynamic::Recompute()
{
    std::vector<const CStockKey*> symbols;
    for (cstr id : m_symbolIDs)
        symbols.push_back(m_pool.GetPoolStockKey(id));
    const FlowBase base = GetBase();
    m_bubbles = MakeBubbles(symbols, base);
    m_wholeTurnover = base.GetTurnover();

    m_trail.clear();
    // A chosen symbol without a bubble has no trail for now. Its id is kept, so that the trail
    // appears once the bubble does.
    if (const auto chosen = std::ranges::find(m_bubbles, m_selectedID, &Bubble::id); chosen != m_bubbles.end()) {
        m_trail = BuildTrail(*m_pool.GetPoolStockKey(m_selectedID), base);
        // Ends the trail at the centre of the bubble as it is drawn now.
        m_trail.push_back(chosen->at);
    }

    // The left margin has room for this label, the bottom margin for its height and for the tabs.
    const CSize label = m_pane.Settings().GetSmallerFont(FontKind::BoldDigits).CalcTextSize("-00%");
    const CRect client = GetClientRect();
    const CRect plot(label.cx + 2 * CPlotPainter::LABEL_GAP, label.cy / 2, client.right - 2 * Measure::cellPadding,
                     client.bottom - Measure::innerTabs - label.cy - Measure::cellPadding);
    const bool fits = plot.Width() >= SMALLEST_PLOT.cx && plot.Height() >= SMALLEST_PLOT.cy;
    // With an empty plot, OnPaint stops after the background and HitTest finds no bubble.
    m_scale = BubbleScale::Fit(m_bubbles, base, fits ? plot : CRect());
    Invalidate();
}

void CSectorDynamic::StepTab(int step)
{
    const int count = m_tabs.GetTabCount();
    // Adding `count` keeps the remainder from being negative: with 4 tabs, a step back from 0
    // gives (0 - 1 + 4) % 4 = 3.
    m_tabs.SetCurSel((m_tabs.GetCurSel() + step + count) % count, TRUE);
}

// Returns where a bubble is drawn. Members get twice the width, because their shares are much smaller than those of
// sectors.
CRect CSectorDynamic::GetBubbleRect(const Bubble& bubble) const
{
    // Takes the share from the turnovers, because `at.x` may be the gap to the average and even
    // negative. Where there is a bubble the divisor is above 0, since MakeBubbles requires a
    // turnover below the whole.
    return m_scale.GetBubbleRect(bubble.at, bubble.turnover / m_wholeTurnover, ShowsMembers() ? 2 : 1);
}

// Searches the smallest bubble first, because it lies on top.
const Bubble* CSectorDynamic::HitTest(CPoint point) const
{
    for (const Bubble& bubble : m_bubbles | std::views::reverse) {
        const CRect rect = GetBubbleRect(bubble);
        const CSize way = point - rect.CenterPoint();
        // Tests the circle, not its rectangle, with one pixel to spare: a bubble 20 wide is hit up
        // to 11 pixels from its centre.
        if (m_scale.plot.PtInRect(point) && std::hypot(way.cx, way.cy) <= rect.Width() / 2 + 1)
            return &bubble;
    }
    return nullptr;
}

CString CSectorDynamic::GetAcrossName() const
{
    return LoadString(GetBase().isAgainstAverage ? IDS_SHARE_GAP : IDS_SHARE);
}

void CSectorDynamic::ShowStatus(const Bubble* bubble)
{
    // The pane may have no tool manager. Without a bubble the empty text clears the status.
    if (const CToolMgr* tools = m_pane.GetToolMgr())
        tools->ShowStatus(bubble ? Format("%s %s %s:%.2f%%  %s:%.2f%%", bubble->name, bubble->id, GetAcrossName(),
                                          bubble->at.x, LoadString(IDS_CHANGE), bubble->at.y)
                                 : CString());
}

void CSectorDynamic::DrawGrid(CDC& dc) const
{
    const CFontRef& font = m_pane.Settings().GetSmallerFont(FontKind::BoldDigits);
    const CPlotPainter painter(dc, m_pane.GetColorSet(), font);
    // Binds by position, so it depends on the order of the members of BubbleScale.
    const auto& [plot, low, high] = m_scale;
    const CSize label = font.CalcTextSize("-000%");

    const int stepY = GetGridStep(high.y - low.y, plot.Height(), label.cy);
    // The division cuts towards 0, and Fit keeps the low end at 0 or below, so the first line lies
    // inside the plot and one line falls on 0. From -7.5 with a step of 3 the lines start at -6.
    for (int value = static_cast<int>(low.y) / stepY * stepY; value <= high.y; value += stepY) {
        const int y = m_scale.ToPixel({0, 1.0 * value}).y;
        painter.DrawGridRow(plot, y);
        if (y + label.cy / 2 <= plot.bottom + 2)  // leaves out a label that would touch the first one of the other axis
            painter.DrawLeftLabel(fmt::format("{}%", value), plot, y,
                                  value > 0   ? Color::PriceUp
                                  : value < 0 ? Color::PriceDown
                                              : Color::Text);
    }
    const int stepX = GetGridStep(high.x - low.x, plot.Width(), label.cx);
    for (int value = static_cast<int>(low.x) / stepX * stepX; value <= high.x; value += stepX) {
        const int x = m_scale.ToPixel({1.0 * value, 0}).x;
        painter.DrawGridColumn(plot, x);
        // Centred below its line, but moved left where it would pass the right edge of the plot.
        painter.DrawText(fmt::format("{}%", value),
                         {CPoint(std::min(x - label.cx / 2, plot.right - label.cx), plot.bottom + 2), label},
                         Color::ChartTimeLabel, DT_CENTER);
    }
    // Fit keeps 0 within both ranges, so the axes lie in the plot. They are drawn last, on top of
    // the grid lines.
    const CPoint origin = m_scale.ToPixel({});
    const COLORREF axis = m_pane.GetColorSet().GetColor(Color::PreCloseLine);
    dc.FillSolidRect(plot.left, origin.y, plot.Width(), 1, axis);
    dc.FillSolidRect(origin.x, plot.top, 1, plot.Height(), axis);
}

// Draws the bubbles. Colours go by the order of the symbols, so that a bubble keeps its colour when another one
// outgrows it.
void CSectorDynamic::DrawBubbles(CDC& dc) const
{
    const CColorSet& colors = m_pane.GetColorSet();
    // Larger bubbles come first, so that smaller ones lie on top and stay visible. HitTest relies
    // on this order.
    for (const Bubble& bubble : m_bubbles) {
        // The place in m_symbolIDs does not depend on turnover. Colours repeat when there are more
        // symbols than colours.
        const auto place = std::ranges::find(m_symbolIDs, bubble.id) - m_symbolIDs.begin();
        const COLORREF color = colors.GetSeriesColor(static_cast<int>(place % CColorSet::SERIES_COLOR_COUNT));
        const bool isChosen = bubble.id == m_selectedID;
        dc.SetPen({PS_SOLID, isChosen ? 2 : 1, isChosen ? colors.GetColor(Color::Cursor) : color});
        dc.SetBrush(CBrush(MixColors(colors.GetColor(Color::ChartBG), color, 60)));
        dc.Ellipse(GetBubbleRect(bubble));
    }

    // Writes names beside their bubbles, the largest first, where they cover no other bubble or name
    const CFontRef& font = m_pane.Settings().GetSmallerFont(FontKind::Text);
    const CPlotPainter painter(dc, colors, font);
    std::vector<CRect> taken;
    const auto isFree = [&](const CRect& name) {
        // The intersection equals the name if the name lies wholly inside the plot.
        return (name & m_scale.plot) == name
               && std::ranges::none_of(taken, [&](const CRect& other) { return other.Intersects(name); })
               && std::ranges::none_of(m_bubbles, [&](const Bubble& bubble) { return Covers(name, bubble); });
    };
    for (const Bubble& bubble : m_bubbles) {
        const CRect rect = GetBubbleRect(bubble);
        const CSize size = font.CalcTextSize(bubble.name);
        const CPoint middle = rect.CenterPoint() - CSize(size.cx / 2, size.cy / 2);
        // Tries right, left, above and below, and takes the first free place. A bubble with none
        // stays without a name; the smaller ones miss out first, since they come last.
        for (const CPoint corner : {CPoint(rect.right + 2, middle.y), CPoint(rect.left - 2 - size.cx, middle.y),
                                    CPoint(middle.x, rect.top - size.cy), CPoint(middle.x, rect.bottom)}) {
            const CRect name(corner, size);
            if (!isFree(name))
                continue;
            taken.push_back(name);
            painter.DrawText(bubble.name, name, Color::Text, DT_LEFT);
            break;
        }
    }
}

bool CSectorDynamic::Covers(const CRect& name, const Bubble& bubble) const
{
    const CRect rect = GetBubbleRect(bubble);
    const CPoint middle = rect.CenterPoint();
    // The point of the name that is nearest to the centre. For a name from (0, 0) to (40, 10) and
    // a centre at (50, 5) it is (40, 5), 10 away: a radius of 12 is covered, one of 10 just
    // touches and is not. A centre inside the name has distance 0.
    const CPoint nearest(std::clamp<int>(middle.x, name.left, name.right),
                         std::clamp<int>(middle.y, name.top, name.bottom));
    return std::hypot(nearest.x - middle.x, nearest.y - middle.y) < rect.Width() / 2;
}

void CSectorDynamic::DrawTrail(CDC& dc) const
{
    std::vector<CPoint> points;
    for (const FlowPoint& point : m_trail) {
        // The scale is fitted to the present bubbles, so earlier points may lie outside the plot.
        // They are left out, and the line joins the points that remain.
        if (const CPoint pixel = m_scale.ToPixel(point); m_scale.plot.PtInRect(pixel))
            points.push_back(pixel);
    }
    if (points.empty())
        return;
    const CColorSet& colors = m_pane.GetColorSet();
    // The box marks where the visible part of the trail starts.
    dc.FrameSolidRect(CRect(points[0], points[0]).Inflated(4, 4), colors.GetColor(Color::Cursor), 2);
    CPlotPainter(dc, colors, m_pane.Settings().GetFont(FontKind::Text)).DrawLine(points, Color::Cursor, 1);
}
