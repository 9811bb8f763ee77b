/*
 * Arranges the report above a summary, a chart and the analysis, and keeps the analysis up to
 * date. A new set of legs reaches it through OnLegsChanged, and new prices of the same legs
 * through OnPricesChanged. Quotes arrive as window messages between the registration with TradeHub
 * in OnInitDialog and its removal in OnDestroy. The gaps between the panes can be dragged, which
 * changes two shares from which LayOutAboveFooter works out the sizes.
 */
#include "trade/strategy/views/ViewStrategyTitleReport.h"

#include "modules/common/Messages.h"
#include "modules/quotes/Connection.h"
#include "modules/trade/logic/StockMgr2.h"
#include "platform/bars/FrameLayout.h"
#include "platform/drawing/Theme.h"
#include "trade/strategy/analysis/StrategyKChart.h"

namespace {

constexpr UINT IDS_TICK_FIRST = 37462;  // 請勾選委託單

// gapWidth serves both the layout and the hit test in GapAt, which must agree.
constexpr int gapWidth = 4, leastChartHeight = 140;
constexpr double leastShare = 0.15;

}  // namespace

const MessageMap CViewStrategyTitleReport::s_messages{&CViewStrategyTitleBase::s_messages,
                                                      {
                                                          {WM_DESTROY, &CViewStrategyTitleReport::OnDestroy},
                                                          {WM_QUOTE_EVENT, &CViewStrategyTitleReport::OnQuoteEvent},
                                                          {WM_SETCURSOR, &CViewStrategyTitleReport::OnSetCursor},
                                                          {WM_LBUTTONDOWN, &CViewStrategyTitleReport::OnLButtonDown},
                                                          {WM_MOUSEMOVE, &CViewStrategyTitleReport::OnMouseMove},
                                                          {WM_LBUTTONUP, &CViewStrategyTitleReport::OnLButtonUp},
                                                      }};

CViewStrategyTitleReport::CViewStrategyTitleReport(UINT templateId, UINT queryButtonId)
    : CViewStrategyTitleBase(templateId, queryButtonId)
    , m_chart(std::make_unique<CStrategyKChart>())
{
}

// Defined here because deleting the chart through unique_ptr needs its complete type.
CViewStrategyTitleReport::~CViewStrategyTitleReport() = default;

// Places controls from left to right, wraps them into lines and cuts each line off `room`. With a
// width of 200 and a padding of 5, two controls of 90 use 190, so a third one starts a new line.
void CViewStrategyTitleReport::PlaceBand(CRect& room, const std::vector<UINT>& controls)
{
    constexpr int lineHeight = Measure::control + Measure::cellPadding;
    CRect line = TakeStrip(room, Side::Top, lineHeight);
    for (const UINT id : controls) {
        const CSize size = GetDlgItemRect(id).Size();
        // The first test keeps a control that is wider than the whole line from leaving an empty
        // line above it.
        if (line.left > room.left && size.cx + Measure::cellPadding > line.Width())
            line = TakeStrip(room, Side::Top, lineHeight);
        line.left += Measure::cellPadding;
        GetDlgItem(id)->MoveWindow({CPoint(line.left, line.top + (lineHeight - size.cy) / 2), size});
        line.left += size.cx;
    }
}

void CViewStrategyTitleReport::OnLegsChanged()
{
    m_report.Populate();
    m_analysis.SetOrders(GetTickedLegs());
}

void CViewStrategyTitleReport::OnPricesChanged(bool recalculates)
{
    m_report.RedrawControl();
    // Expects the same legs as in the last SetOrders; a changed set has to go through
    // OnLegsChanged.
    m_analysis.UpdateLegPrices(GetTickedLegs());
    if (recalculates)
        m_analysis.Recalculate();
}

void CViewStrategyTitleReport::OnTickAll()
{
    m_report.CheckAllItems(true, TICK_COLUMN);
    // Virtual, so a derived view can also store the new ticks.
    OnLegsChanged();
}

bool CViewStrategyTitleReport::RequireTicks()
{
    if (!GetRows<CXTPReportRecord>(true).empty())
        return true;
    ShowMessageBoxById(this, IDS_TICK_FIRST);
    return false;
}

BOOL CViewStrategyTitleReport::OnInitDialog()
{
    CViewStrategyTitleBase::OnInitDialog();
    m_report.Create(WS_CHILD | WS_VISIBLE | WS_BORDER | WS_TABSTOP, {}, this, ID_REPORT);
    m_summary.Create(*this, [this] { m_analysis.Recalculate(); });
    m_analysis.Create(*this);
    m_chart->Create(*this);
    // Comes last, so that the controls exist when the first quote arrives.
    TradeHub()->AddNotifyWnd(m_hWnd);
    return TRUE;
}

void CViewStrategyTitleReport::LayOutAboveFooter(CRect room)
{
    LayOutRows(TakeStrip(room, Side::Top, static_cast<int>(room.Height() * m_rowsShare)));
    TakeStrip(room, Side::Top, gapWidth);
    CRect left = TakeStrip(room, Side::Left, static_cast<int>(room.Width() * m_summaryShare));
    TakeStrip(room, Side::Left, gapWidth);
    // The chart needs 140 pixels below the summary. In a column of 400, a summary of 250 leaves
    // 150 and the chart is shown. A summary of 270 leaves 130, so the chart is hidden and the
    // summary fills the column.
    const bool hasRoomForChart = left.Height() - m_summary.GetIdealHeight() >= leastChartHeight;
    m_summary.MoveWindow(hasRoomForChart ? TakeStrip(left, Side::Top, m_summary.GetIdealHeight()) : left);
    m_chart->MoveWindow(left);
    m_chart->ShowWindow(hasRoomForChart ? SW_SHOWNA : SW_HIDE);
    m_analysis.MoveWindow(room);
}

void CViewStrategyTitleReport::OnDestroy()
{
    TradeHub()->RemoveNotifyWnd(m_hWnd);
    CViewStrategyTitleBase::OnDestroy();
}

LRESULT CViewStrategyTitleReport::OnQuoteEvent(WPARAM event, LPARAM notice)
{
    if (const CString symbol = GetQuotedSymbol(event, notice); !symbol.empty())
        OnQuote(symbol);
    return 0;
}

BOOL CViewStrategyTitleReport::OnSetCursor(CWnd* under, UINT hitTest, UINT message)
{
    // WM_SETCURSOR carries no position, so it is fetched here. Over a child window the base
    // decides on the cursor.
    CPoint point = GetCursorPos();
    ScreenToClient(&point);
    if (under != this || GapAt(point) == Gap::None)
        return CViewStrategyTitleBase::OnSetCursor(under, hitTest, message);
    SetCursor(LoadCursor(GapAt(point) == Gap::BelowRows ? IDC_SIZENS : IDC_SIZEWE));
    return TRUE;
}

void CViewStrategyTitleReport::OnLButtonDown(UINT, CPoint point)
{
    m_dragged = GapAt(point);
    // The callback holds the shares from the start of the drag and puts them back if it is called.
    if (m_dragged != Gap::None)
        SetCapture([this, rows = m_rowsShare, summary = m_summaryShare] {
            m_rowsShare = rows;
            m_summaryShare = summary;
            RecalcLayout();
        });
}

void CViewStrategyTitleReport::OnMouseMove(UINT, CPoint point)
{
    if (!HasCapture())
        return;
    // Keeps a share between 0.15 and 0.85, so that no pane can be dragged shut. At 50 of 1000
    // pixels the share would be 0.05 and becomes 0.15.
    const auto shareOf = [](double part, int whole) { return std::clamp(part / whole, leastShare, 1 - leastShare); };
    if (m_dragged == Gap::BelowRows)
        m_rowsShare = shareOf(point.y, GetAreaAboveFooter().Height());
    else
        m_summaryShare = shareOf(point.x, GetAreaAboveFooter().Width());
    RecalcLayout();
}

// Derives both gaps from the place of the analysis. If its corner is at x 300 and y 200, the rows
// 196 to 199 are the gap below the report across the full width. From y 200 on, the columns 296 to
// 299 are the gap beside it.
CViewStrategyTitleReport::Gap CViewStrategyTitleReport::GapAt(CPoint point) const
{
    const CRect analysis = m_analysis.GetRectInParent();
    if (point.y < analysis.top)
        return point.y >= analysis.top - gapWidth ? Gap::BelowRows : Gap::None;
    return point.x < analysis.left && point.x >= analysis.left - gapWidth ? Gap::BesideAnalysis : Gap::None;
}
