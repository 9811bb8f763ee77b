/*
 * Shows the alerts of one symbol as a scrolling table in a popup window. The scroll bar and the
 * wheel hand the wanted first row to ScrollTo, which limits it, fetches that page from the alert
 * manager into m_page and asks for a repaint. OnPaint then draws from m_page without going back to
 * the manager. MoveTo places the window near a screen point, and Show refreshes it before showing
 * or hiding it.
 */
#include "ui/alerts/AlertInspector.h"

#include "app/symbols/SymbolText.h"
#include "platform/controls/ControlLook.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"
#include "ui/style/FontMgr.h"

namespace {

constexpr UINT IDS_ALERT_INSPECTOR = 44304;  // 警示提示
constexpr UINT IDS_SOURCE = 64109;           // 來源
constexpr UINT IDS_SYMBOL_NAME = 64121;      // 商品名稱
constexpr UINT IDS_NUMBER = 64122;           // 序號
constexpr UINT IDS_TIME = 64123;             // 時間
constexpr UINT IDS_CONDITION = 64124;        // 警示條件

constexpr CSize FIRST_SIZE(380, 200);
constexpr int FONT_SIZE = 15;
// The symbol line covers 0 to 24 and the header 24 to 48. The rows start at 2 * 24 + 2 = 50, which
// leaves room for the dividing line at 48.
constexpr int HEAD_LINE = 24, ROW_HEIGHT = 20, ROWS_TOP = 2 * HEAD_LINE + 2;
constexpr int INSET = 7, COLUMN_GAP = 12, POINTER_HEIGHT = 16, WHEEL_ROWS = 3;

using Row = std::array<CString, 4>;  // the cells of an alert's row: number, time, condition and source

// The cells must keep the order of the header that OnPaint builds, because DrawTable pairs them by
// position.
Row RowOf(const KeloSymbolAlertCenterDataItem& alert)
{
    return {std::to_string(alert.triggerCount), FormatAlertTime(alert.triggerClock), alert.message,
            GetSourceName(alert.source)};
}

// Draws the rows as a table whose first row is the header. Each column is as wide as its longest text.
void DrawTable(CDC& dc, const CFontRef& font, CRect area, const std::vector<Row>& rows)
{
    for (std::size_t column = 0; column < Row().size(); ++column) {
        int width = 0;
        // The width is measured over the header and the rows on this page, so columns can change
        // width while scrolling.
        for (const Row& row : rows)
            width = std::max<int>(width, font.CalcTextSize(row[column]).cx);
        CRect cell(area.left, HEAD_LINE, std::min(area.left + width, area.right), ROWS_TOP - 2);
        for (const Row& row : rows) {
            dc.DrawText(row[column], cell, DT_CELL | (column < 2 ? DT_RIGHT : DT_LEFT));
            // The header ends at 48, so the first row is pushed down to 50; after that the
            // previous bottom wins, giving 70, 90 and so on.
            cell.top = std::max<int>(cell.bottom, ROWS_TOP);
            cell.bottom = cell.top + ROW_HEIGHT;
        }
        // Stopping at the right edge keeps later columns from getting a negative width when the
        // window is narrow.
        area.left = std::min(cell.right + COLUMN_GAP, area.right);
    }
}

}  // namespace

const MessageMap CAlertInspector::s_messages{&CWnd::s_messages,
                                             {
                                                 {WM_PAINT, &CAlertInspector::OnPaint},
                                                 {WM_SIZE, &CAlertInspector::OnSize},
                                                 {WM_CLOSE, &CAlertInspector::OnClose},
                                                 {WM_MOUSEACTIVATE, &CAlertInspector::OnMouseActivate},
                                                 {WM_VSCROLL, &CAlertInspector::OnVScroll},
                                                 {WM_MOUSEWHEEL, &CAlertInspector::OnMouseWheel},
                                             }};

BOOL CAlertInspector::Create(CWnd* frame)
{
    return CreateEx(WS_EX_TOOLWINDOW | WS_EX_OWNCAPTION, nullptr, LoadString(IDS_ALERT_INSPECTOR),
                    WS_POPUP | WS_CAPTION | WS_SYSMENU | WS_THICKFRAME | WS_VSCROLL, {CPoint(), FIRST_SIZE}, frame);
}

// Keeps the window inside the work area at the bottom and right by moving it to the other side of
// the point.
void CAlertInspector::MoveTo(CPoint screenPoint)
{
    const CSize size = GetWindowRect().Size();
    const CRect screen = MonitorFromPoint(screenPoint).workArea;
    // With a work area ending at 1040, a point at 900 and a height of 200, the window would end at
    // 1100, so its top goes to 900 - 216 = 684. POINTER_HEIGHT keeps it clear of the pointer.
    if (screenPoint.y + size.cy > screen.bottom)
        screenPoint.y -= size.cy + POINTER_HEIGHT;
    if (screenPoint.x + size.cx > screen.right)
        screenPoint.x -= size.cx;
    MoveWindow({screenPoint, size});
}

// On hiding, the symbol is cleared and the manager told before the refresh. Showing uses SW_SHOWNA
// and SWP_NOACTIVATE, so the window comes to the front without taking the focus from the one in
// use.
void CAlertInspector::Show(bool show)
{
    if (!show) {
        m_symbol.clear();
        Detach();
    }
    RefreshAndRedraw();
    ShowWindow(show ? SW_SHOWNA : SW_HIDE);
    if (show)
        SetWindowPos(&wndTop, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
}

void CAlertInspector::OnPaint()
{
    CPaintDC dc(this);
    const CColorSet& colors = *GetFrameColorSet(this);
    const CFontRef& font = GetFontMgr().GetFontBySize(FONT_SIZE);
    const CRect area = GetClientRect().Deflated(INSET, 0);
    dc.FillSolidRect(GetClientRect(), colors.GetColor(Color::BG));
    dc.FillSolidRect(area.left, 2 * HEAD_LINE, area.Width(), 1, colors.GetColor(Color::InactiveBorder));
    dc.SetFont(font.GetFont());
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(colors.GetColor(Color::Text));
    dc.DrawText(LoadString(IDS_SYMBOL_NAME) + "   " + GetSymbolDisplayText(m_symbol, ShownId::Yes),
                CRect(area.left, 0, area.right, HEAD_LINE), DT_CELL);

    std::vector<Row> rows{
        {LoadString(IDS_NUMBER), LoadString(IDS_TIME), LoadString(IDS_CONDITION), LoadString(IDS_SOURCE)}};
    for (const SharedAlert& alert : m_page)
        rows.push_back(RowOf(*alert));
    DrawTable(dc, font, area, rows);
}

// The wanted row may lie outside the list, such as -1 at the top, because ScrollTo limits it.
// Codes not listed here do nothing.
void CAlertInspector::OnVScroll(UINT code, UINT position, CScrollBar* /*bar*/)
{
    switch (code) {
    case SB_LINEUP: return ScrollTo(m_first - 1);
    case SB_LINEDOWN: return ScrollTo(m_first + 1);
    case SB_PAGEUP: return ScrollTo(m_first - GetPageRows());
    case SB_PAGEDOWN: return ScrollTo(m_first + GetPageRows());
    case SB_THUMBPOSITION:
    case SB_THUMBTRACK: return ScrollTo(static_cast<int>(position));
    }
}

BOOL CAlertInspector::OnMouseWheel(UINT /*flags*/, short delta, CPoint /*screenPoint*/)
{
    // A wheel message moves three rows whatever the size of `delta`; its sign alone sets the
    // direction.
    ScrollTo(m_first + (delta > 0 ? -WHEEL_ROWS : WHEEL_ROWS));
    return TRUE;
}

// Counts whole rows: a client height of 200 gives (200 - 50) / 20 = 7. At least 1 is returned, so
// paging still moves in a very low window.
int CAlertInspector::GetPageRows() const
{
    return std::max((GetClientRect().Height() - ROWS_TOP) / ROW_HEIGHT, 1);
}

// Without a manager the position, the page and the scroll bar stay as they are.
void CAlertInspector::ScrollTo(int first)
{
    const IKeloSymbolAlertMgr* const manager = GetIKeloSymbolAlertMgr();
    if (!manager)
        return;
    const int total = manager->GetInspectorAlertCount(*this);
    // With 10 alerts and 7 rows a page, a wish for 5 becomes 3. With 4 alerts the limit is -3, so
    // the outer max must come last to give 0.
    m_first = std::max(std::min(first, total - GetPageRows()), 0);
    m_page = manager->FetchInspectorAlerts(*this, m_first, GetPageRows());
    // Windows counts nMax as part of the range, hence total - 1. Together with nPage this lets the
    // thumb stop at total - page, the same limit as above.
    const SCROLLINFO range{.nMax = std::max(total - 1, 0), .nPage = GetPageRows(), .nPos = m_first};
    SetScrollInfo(SB_VERT, &range);
    Invalidate();
}

void CAlertInspector::Detach()
{
    // The manager is looked up on each call and may be absent, in which case there is nothing to
    // detach from.
    if (IKeloSymbolAlertMgr* manager = GetIKeloSymbolAlertMgr())
        manager->DetachInspector(*this);
}
