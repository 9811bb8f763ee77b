// CMultiChartBase: paging, the mouse, tips and the status bar.
#include "app/PageFunctions.h"
#include "market/StockList.h"
#include "panekit/framework/PaneWnd.h"
#include "panes/multichart/MultiChartBase.h"
#include "panes/multichart/MultiChartModeData.h"
#include "platform/core/Calendar.h"
#include "platform/resources/Resources.h"
#include "ui/alerts/AlertMarks.h"
#include "ui/marks/TradeStatus.h"
#include "ui/numbers/FieldTexts.h"

namespace {

constexpr UINT IDS_ROTATION = 43671;        // 輪播
constexpr UINT IDS_MINUTE_SUMMARY = 43756;  // %s 時間:%s 成交:%s 單量:%s 開:%s 高:%s 低:%s 昨收:%s 總量:%s
// Lies outside the window, so OnHover finds no name there and removes the underline.
constexpr CPoint NOWHERE(-1, -1);

// Numbers that tell the tips apart. The tip of the rotation button uses its string ID instead,
// which must differ from these.
enum TipTool { STATUS_TIP = 1, LINE_TIP };

}  // namespace

void CMultiChartBase::ShowSymbol(cstr id)
{
    const int item = m_pane.GetStockList() ? m_pane.GetStockList()->FindSymbol(id) : -1;
    const int first = GetSettings().m_screenStart, cells = GetSettings().GetCellCount();
    // Goes to the full page that holds the item: with 9 cells, item 20 asks for 18. ScrollTo may
    // lower that to keep the last screen full. A symbol already on the screen moves nothing.
    if (item >= 0 && (item < first || item >= first + cells))
        ScrollTo(item / cells * cells);
}

void CMultiChartBase::OnScrollKey(UINT key)
{
    // Left and right scroll only if the charts form a single row or column.
    const bool isOneLine = GetSettings().m_row == 1 || GetSettings().m_col == 1;
    if (key == VK_PRIOR || key == VK_NEXT)
        OnScroll(key == VK_PRIOR ? SB_PAGEUP : SB_PAGEDOWN, 0);
    else if (key == VK_UP || (key == VK_LEFT && isOneLine))
        OnScroll(SB_LINEUP, 0);
    else if (key == VK_DOWN || (key == VK_RIGHT && isOneLine))
        OnScroll(SB_LINEDOWN, 0);
}

// The last screen is filled up with symbols already seen: 20 symbols in 9 cells start at 0, then
// 9, then 11 (18 limited by ScrollTo). From there 11 + 9 = 20 reaches the end, and 0 follows.
void CMultiChartBase::ShowNextScreen()
{
    const int next = GetSettings().m_screenStart + GetSettings().GetCellCount();
    ScrollTo(next < GetListCount() ? next : 0);
}

void CMultiChartBase::ToggleRotation()
{
    // Edits a copy and hands it to the pane to apply, unlike ScrollTo, which writes its setting
    // directly.
    CMultiChartModeData edited = GetSettings();
    edited.m_cycleMode = !edited.m_cycleMode;
    m_pane.ApplyModeData(&edited);
}

// The pointer leads into m_charts and is valid only until the next Setup or ReleaseScreen.
const CMChartData* CMultiChartBase::GetChartNamedAt(CPoint point) const
{
    for (const CMChartData& chart : m_charts)
        if (chart.GetStockKey() && chart.GetRects().titleLine.PtInRect(point)
            && chart.GetNameRect(GetLook()).PtInRect(point))
            return &chart;
    return nullptr;
}

// Tries the rotation button, then the status icon, then the lines under the mouse; -1 means no
// tip. The tip covers the rectangle passed to `tip`.
INT_PTR CMultiChartBase::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    const auto tip = [&](UINT tool, const CRect& rect, cstr text) {
        *info = {m_hWnd, tool, rect, text};
        return INT_PTR{tool};
    };
    if (m_rotationButton.PtInRect(point))
        return tip(IDS_ROTATION, m_rotationButton, LoadString(IDS_ROTATION));

    const auto chart =
        std::ranges::find_if(m_charts, [&](const CMChartData& each) { return each.GetRects().cell.PtInRect(point); });
    if (chart == m_charts.end() || !chart->GetStockKey())
        return -1;
    const CStockKey& symbol = *chart->GetStockKey();
    const auto status = GetTradeStatus(symbol.GetField(Field::State), symbol.GetField(Field::DeferredMatch));
    if (status && chart->GetRects().statusIcon.PtInRect(point))
        return tip(STATUS_TIP, chart->GetRects().statusIcon, LoadString(status->text));

    CString names;
    // Where the chart's own line and the benchmark run together, the tip names both, one per line.
    for (const CMChartData* series : {&*chart, GetBenchmarkFor(*chart)})
        if (series && chart->HitTestLine(*series, point, m_scaleTop))
            names += (names.empty() ? "" : "\n") + series->GetStockKey()->GetName();
    // The tip holds for 3 by 3 pixels around the mouse only, since a line has no rectangle of its
    // own.
    return names.empty() ? -1 : tip(LINE_TIP, CRect(point, CSize(1, 1)).Inflated(1, 1), names);
}

CRect CMultiChartBase::GetAreaRect(int area) const
{
    // An empty rectangle keeps the drawing tools away from a chart without any change to show. A
    // ratio above 0 also means that the scale from CalcScaleTop is above 0.
    const bool hasLine = area >= 0 && area < GetAreaCount() && m_charts[area].GetWidestRatio() > 0;
    return hasLine ? m_charts[area].GetRects().priceArea : CRect();
}

CToolLogicPoint CMultiChartBase::GetBar(int area, int bar) const
{
    // Only `bar` is checked. `area` must be the index of a chart with a symbol, because
    // GetBarCount uses its stock key directly.
    if (bar < 0 || bar >= GetBarCount(area))
        return {};
    const CStockKey& symbol = *m_charts[area].GetStockKey();
    const Minute& minute = symbol.GetMinutes()[bar];
    return {bar, m_charts[area].GetRatio(minute.close), symbol.GetTradingDate(), minute.time};
}

// Price, volume and total volume come from the minute, but open, high, low and reference from the
// symbol's fields. `place` must name an existing chart and minute; neither index is checked.
CString CMultiChartBase::FormatPointText(const ChartPlace& place) const
{
    const CStockKey& symbol = *m_charts[place.area].GetStockKey();
    const Minute& minute = symbol.GetMinutes()[place.point.bar];
    const auto field = [&](int id) { return symbol.GetFieldText(id); };
    // A negative volume is shown as 0.
    const auto volume = [&](int id, int value) { return FormatFieldValue(symbol, id, std::max(value, 0)); };
    // The arguments must keep the order of the nine %s in the string.
    return Format(LoadString(IDS_MINUTE_SUMMARY), symbol.GetName(),
                  CTime(symbol.GetTradingDate(), ToHhmmss(minute.time)).Format("%H:%M"),
                  symbol.GetPriceString(minute.close), volume(Field::Volume, minute.volume), field(Field::Open),
                  field(Field::High), field(Field::Low), field(Field::Reference),
                  volume(Field::TotalVolume, minute.totalVolume));
}

// KeepsMouseAt returns true outside the charts, where this window handles the mouse itself. Over a chart the drawing
// tools handle it, and only fill the status bar.
bool CMultiChartBase::KeepsMouseAt(CPoint point) const
{
    return HitTestArea(point) == NO_AREA;
}

// Handles hovering and focus before the base class gets the message, so that both also work over
// the charts, where the drawing tools take the mouse.
BOOL CMultiChartBase::OnWndMsg(UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result)
{
    // Windows sends WM_MOUSELEAVE once per request, so each move asks again.
    if (message == WM_MOUSEMOVE)
        TrackMouseEvent();
    if (message == WM_MOUSEMOVE || message == WM_MOUSELEAVE)
        OnHover(message == WM_MOUSEMOVE ? UnpackPoint(lParam) : NOWHERE);
    if (message == WM_LBUTTONDOWN || message == WM_RBUTTONDOWN)
        m_pane.SetFocus();
    return CToolPaneBase::OnWndMsg(message, wParam, lParam, result);
}

// Targets may lie outside the list, such as -1 after a line up at the top; ScrollTo limits them. A
// thumb position is the index of the first symbol, matching what SetScrollState received. Other
// codes do nothing.
void CMultiChartBase::OnScroll(UINT code, UINT position)
{
    const int first = GetSettings().m_screenStart, cells = GetSettings().GetCellCount();
    switch (code) {
    case SB_LINEUP: return ScrollTo(first - 1);
    case SB_LINEDOWN: return ScrollTo(first + 1);
    case SB_PAGEUP: return ScrollTo(first - cells);
    case SB_PAGEDOWN: return ScrollTo(first + cells);
    case SB_THUMBPOSITION:
    case SB_THUMBTRACK: return ScrollTo(static_cast<int>(position));
    }
}

void CMultiChartBase::OnLButtonDown(UINT, CPoint point)
{
    if (m_rotationButton.PtInRect(point))
        ToggleRotation();
    else if (const CMChartData* chart = GetChartNamedAt(point))
        m_pane.SetPageSymbol(CString(chart->GetSymbolID()), FALSE, TRUE);
    else
        PassMouseToAlertMarks(MarkMouse::Click, *this, point);
}

// Windows sends this message in place of the second WM_LBUTTONDOWN. Away from a name it is passed
// on as a plain click, so that two quick clicks on the rotation button toggle twice.
void CMultiChartBase::OnLButtonDblClk(UINT flags, CPoint point)
{
    if (const CMChartData* chart = GetChartNamedAt(point))
        m_pane.OpenLink(PageFunction::Trend, chart->GetSymbolID() + "|" + GetSettings().m_listID.ToString());
    else
        OnLButtonDown(flags, point);
}

void CMultiChartBase::ScrollTo(int first)
{
    // The inner max keeps the upper limit at 0 for a list shorter than the screen; std::clamp
    // needs limits in order.
    first = std::clamp(first, 0, std::max(GetListCount() - GetSettings().GetCellCount(), 0));
    // The new start is stored in any case. A hidden tab builds no charts for it; the next Setup
    // reads it.
    if (std::exchange(GetSettings().m_screenStart, first) != first && m_pane.IsVisibleTab())
        Setup();
}

void CMultiChartBase::OnHover(CPoint point)
{
    PassMouseToAlertMarks(MarkMouse::Move, *this, point);
    const CMChartData* named = GetChartNamedAt(point);
    const CString before = std::exchange(m_hoveredID, named ? named->GetSymbolID() : CString());
    // Repaints the title that loses the underline and the one that gains it. The comparison is by
    // ID, as in OnPaint, so a symbol listed twice is underlined in both charts.
    for (const CMChartData& chart : m_charts)
        if (before != m_hoveredID && (chart.GetSymbolID() == before || chart.GetSymbolID() == m_hoveredID))
            InvalidateRect(chart.GetRects().titleLine);
}
