/*
 * Adds layouts, a splitter and market buttons to the base pane. The layout in the shared settings
 * decides which reports are shown, their style and their places; after a change of it, Relayout in
 * the base class calls the overrides here. Arranging also sets the splitter's rectangle, which
 * painting, the cursor and the mouse handlers then read. Dragging changes only the ratios, so it
 * arranges and repaints without filling the reports again.
 */
#include "trade/reports/TradeReportPane.h"

namespace {

constexpr UINT IDD_REPORT_BAR = 339;
constexpr int IDC_ORDERS_TITLE = 650, IDC_FILLS_TITLE = 651;
// The ids are consecutive and in the order of reportMarkets, because loops count them up and
// OnMarketButton uses the distance from the first as an index.
constexpr int IDC_STOCK = CTradeReportPane::IDC_FIRST_MARKET, IDC_FUT_OPT = IDC_STOCK + 1, IDC_OVERSEAS = IDC_STOCK + 2;

constexpr int splitterWidth = 4;

// Returns the splitter's position, between `first` and `last`. A `ratio` of 0 means the middle.
int PlaceSplitter(double ratio, int wholeLength, int first, int last)
{
    // In a small window `last` can fall below `first`, for which std::clamp is undefined.
    last = std::max(first, last);
    // The ratio counts from the edge of the client area and not from `first`: 0.25 of 800 gives
    // 200. Without a ratio, limits of 0 and 796 give 398.
    return ratio > 0 ? std::clamp(static_cast<int>(std::lround(wholeLength * ratio)), first, last) : (first + last) / 2;
}

}  // namespace

const MessageMap CTradeReportPane::s_messages{&CTradeReportPaneImpl::s_messages,
                                              {
                                                  {WM_ERASEBKGND, &CTradeReportPane::OnEraseBkgnd},
                                                  {WM_SETCURSOR, &CTradeReportPane::OnSetCursor},
                                                  {WM_LBUTTONDOWN, &CTradeReportPane::OnLButtonDown},
                                                  {WM_MOUSEMOVE, &CTradeReportPane::OnMouseMove},
                                                  {WM_LBUTTONUP, &CTradeReportPane::OnLButtonUp},
                                                  {Command{IDC_STOCK, IDC_OVERSEAS}, &CTradeReportPane::OnMarketButton},
                                                  {Command{IDC_STYLE}, &CTradeReportPane::OnStyleButton},
                                              }};

CTradeReportPane::CTradeReportPane(CTradeReportModeData& settings)
    : m_settings(settings)
{
}

BOOL CTradeReportPane::Create(CWnd* parent)
{
    return CDialog::Create(IDD_REPORT_BAR, parent);
}

void CTradeReportPane::AdjustLayoutToDock(bool isAtLeftOrRight)
{
    // Docking at the top or bottom replaces only the vertical layout, so a choice between Combined
    // and Horizontal survives. Docking at a side always gives Vertical.
    if (isAtLeftOrRight != IsVertical())
        m_settings.layout = isAtLeftOrRight ? ReportLayout::Vertical : ReportLayout::Horizontal;
    Relayout();
}

bool CTradeReportPane::Shows(ReportSide side) const
{
    // The orders are shown in every layout; Combined is the one without a separate report of
    // fills.
    return side == ReportSide::Orders || m_settings.layout != ReportLayout::Combined;
}

ReportStyle CTradeReportPane::GetReportStyle(ReportSide side) const
{
    return GetTradeReportStyle(m_settings.layout, GetSelectedMarket(), side);
}

void CTradeReportPane::ShowControls()
{
    // With accounts in fewer than two markets there is nothing to choose, so all market buttons
    // are hidden and take no room in the row.
    const bool hasChoice = std::ranges::count_if(reportMarkets, [&](auto market) { return HasAccountOf(market); }) > 1;
    for (int id = IDC_STOCK; const ReportMarket market : reportMarkets) {
        m_marketButtons[id - IDC_STOCK].SetChecked(market == GetSelectedMarket());
        ShowDlgItem(id++, hasChoice && HasAccountOf(market));
    }
    ShowDlgItem(IDC_ORDERS_TITLE, IsVertical());
    ShowDlgItem(IDC_FILLS_TITLE, IsVertical());
    ShowDlgItem(IDC_STYLE, !IsVertical());
}

void CTradeReportPane::ShowNews()
{
    for (std::size_t i = 0; i < m_marketButtons.size(); ++i) {
        const int count = CountNewsOf(reportMarkets[i]);
        m_marketButtons[i].ShowNumber(count > 0 ? std::optional(count) : std::nullopt);
    }
}

void CTradeReportPane::ArrangeControls()
{
    CRect room = GetClientRect();
    // Emptied first, so with the orders alone no point hits the splitter and no drag can start.
    m_splitter = {};
    if (IsVertical()) {
        // Each call takes its row off `room`, so the second row lands below the first and the
        // reports get the rest.
        ArrangeToolRow(*this, room, {IDC_ORDERS_TITLE, IDC_STOCK, IDC_FUT_OPT, IDC_OVERSEAS}, {IDC_STATE});
        ArrangeToolRow(*this, room, {IDC_ACCOUNT, IDC_QUERY, IDC_SELECT, IDC_CANCEL_TICKED});
        return ArrangeOneAboveOther(room);
    }
    ArrangeToolRow(*this, room,
                   {IDC_STOCK, IDC_FUT_OPT, IDC_OVERSEAS, IDC_ACCOUNT, IDC_QUERY, IDC_SELECT, IDC_CANCEL_TICKED,
                    IDC_STATE, IDC_STYLE});
    if (Shows(ReportSide::Fills))
        ArrangeSideBySide(room);
    else
        GetReport(ReportSide::Orders).MoveWindow(room);
}

void CTradeReportPane::DoDataExchange(CDataExchange* exchange)
{
    CTradeReportPaneImpl::DoDataExchange(exchange);
    for (int id = IDC_STOCK; CXTButton & button : m_marketButtons)
        DDX_Control(exchange, id++, button);
}

BOOL CTradeReportPane::OnEraseBkgnd(CDC* dc)
{
    CTradeReportPaneImpl::OnEraseBkgnd(dc);
    // The line is thinner than the bar: 2 of its 4 pixels are painted, but all 4 can be grabbed.
    dc->FillSolidRect(IsVertical() ? m_splitter.Deflated(0, 1) : m_splitter.Deflated(1, 0), GetTheme().line);
    return TRUE;
}

BOOL CTradeReportPane::OnSetCursor(CWnd* under, UINT hitTest, UINT message)
{
    // WM_SETCURSOR carries no position, so the pointer is asked for it. Returning TRUE keeps the
    // default handling from setting another cursor.
    CPoint point = GetCursorPos();
    ScreenToClient(&point);
    if (!m_splitter.PtInRect(point))
        return CTradeReportPaneImpl::OnSetCursor(under, hitTest, message);
    SetCursor(LoadCursor(IsVertical() ? IDC_SIZENS : IDC_SIZEWE));
    return TRUE;
}

void CTradeReportPane::OnLButtonDown(UINT flags, CPoint point)
{
    // The callback holds a copy of the ratios from before the drag, to restore them if the drag is
    // broken off.
    if (m_splitter.PtInRect(point))
        SetCapture([this, before = m_settings.ratios] {
            m_settings.ratios = before;
            ArrangeControls();
            Invalidate();
        });
    else
        CTradeReportPaneImpl::OnLButtonDown(flags, point);
}

void CTradeReportPane::OnMouseMove(UINT, CPoint point)
{
    if (!HasCapture())
        return;
    // At least one pixel, because a stored 0 means "in the middle".
    const auto share = [](int place, int length) {
        // While captured, the mouse also reports points outside the window. With a length of 800,
        // a place of 200 gives 0.25, -5 gives 1/800 and 900 gives 796/800.
        return std::max(std::min(place, length - splitterWidth), 1) / static_cast<double>(std::max(length, 1));
    };
    // Each direction has its own ratio, so dragging in one layout leaves the other alone. The
    // length must be the one used for arranging, or the bar would drift from the pointer.
    if (IsVertical())
        m_settings.ratios.first = share(point.y, GetClientRect().Height());
    else
        m_settings.ratios.second = share(point.x, GetClientRect().Width());
    ArrangeControls();
    Invalidate();
}

void CTradeReportPane::OnLButtonUp(UINT, CPoint)
{
    if (HasCapture())
        ReleaseCapture();
}

void CTradeReportPane::OnMarketButton(UINT id)
{
    SelectAccountOfMarket(reportMarkets[id - IDC_STOCK]);
}

void CTradeReportPane::OnStyleButton()
{
    // The style button is hidden in the vertical layout, which only docking changes, so a command
    // that still arrives is ignored.
    if (IsVertical())
        return;
    m_settings.layout = Shows(ReportSide::Fills) ? ReportLayout::Combined : ReportLayout::Horizontal;
    Relayout();
}

void CTradeReportPane::ArrangeSideBySide(CRect room)
{
    const int x = PlaceSplitter(m_settings.ratios.second, room.Width(), room.left, room.right - splitterWidth);
    m_splitter = {x, room.top, x + splitterWidth, room.bottom};
    GetReport(ReportSide::Orders).MoveWindow({room.left, room.top, m_splitter.left, room.bottom});
    GetReport(ReportSide::Fills).MoveWindow({m_splitter.right, room.top, room.right, room.bottom});
}

void CTradeReportPane::ArrangeOneAboveOther(CRect room)
{
    // The last position leaves a control's height below the bar for the title of the fills. The
    // ratio refers to the whole client height, including the tool rows above.
    const int y = PlaceSplitter(m_settings.ratios.first, GetClientRect().Height(), room.top,
                                room.bottom - splitterWidth - Measure::control);
    m_splitter = {room.left, y, room.right, y + splitterWidth};
    GetReport(ReportSide::Orders).MoveWindow({room.left, room.top, room.right, y});
    room.top = m_splitter.bottom;
    ArrangeToolRow(*this, room, {IDC_FILLS_TITLE});
    GetReport(ReportSide::Fills).MoveWindow(room);
}
