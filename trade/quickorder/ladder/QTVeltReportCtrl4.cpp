/*
 * Paints the ladder and turns mouse presses on its cells into trade or cancel calls to the
 * listener. Each paint composes the rows anew and records them with the symbol, last price and
 * market, so that a press can be judged by what the user saw and not by the newest data.
 * OnButtonDown decides whether a press counts and keeps it in m_press; OnButtonUp carries it out.
 * Drawing and hit tests share the column edges, which Relayout must have set first. Scrolling
 * tells the listener before it moves the ladder's top row.
 */
#include "trade/quickorder/ladder/QTVeltReportCtrl4.h"

#include "platform/controls/ControlLook.h"
#include "platform/drawing/Theme.h"
#include "platform/notices/Slip.h"
#include "platform/resources/Resources.h"
#include "platform/windows/SeenPicture.h"
#include "platform/windows/WindowDC.h"
#include "protocol/broker/TradeCodes.h"
#include "services/Session.h"

using namespace LadderColumn;
using namespace std::chrono_literals;

namespace {

constexpr UINT IDS_PRESS_MISSED = 20046;      // 畫面剛變動，這次點選未生效
constexpr UINT IDS_NO_SYMBOL = 22615;         // 請輸入商品
constexpr UINT IDS_LINE_LOST = 22613;         // 斷線
constexpr UINT IDS_MARKET_BY_BUTTON = 45948;  // 市價委託請按市買或市賣

// The width is a share and not a number of pixels; Relayout scales it to the window.
struct ColumnLook {
    UINT titleId;
    int width;
};

// Indexed by column, so the entries must keep the order of LadderColumn.
constexpr ColumnLook columns[Count] = {{60500, 38}, {60509, 52}, {60500, 38}, {60501, 52}, {60507, 52}, {60503, 72},
                                       {60508, 52}, {60505, 52}, {60506, 38}, {60509, 52}, {60506, 38}};

constexpr UINT_PTR pressedTimer = 1;
constexpr UINT pressedTimerMs = 100;
// The timer looks every 100 ms, so a mark disappears at the first tick after its 500 ms are over.
constexpr auto pressedTime = 500ms;
constexpr int rowsPerNotch = 3, rowPadding = 7, crossSize = 8;
constexpr int pressedPercent = 25, linePercent = 12;
// A text of at least `longText` letters gets a smaller font if it is too wide, but none below `smallestFont` pixels.
constexpr int longText = 7, smallestFont = 9;

// True for the columns of touch orders as well as those of ordinary orders. The price column only
// fills the price field, and the button columns only cancel.
bool PlacesOrders(int column)
{
    return column != Price && !IsButton(column);
}

void DrawCross(CDC& dc, const CRect& cell, COLORREF ink)
{
    const CRect box = cell.Centered({crossSize, crossSize});
    const double left = box.left, top = box.top, right = box.right, bottom = box.bottom;
    dc.DrawStroke(std::array{FinePoint{left, top}, FinePoint{right, bottom}}, ink, 1.6);
    dc.DrawStroke(std::array{FinePoint{right, top}, FinePoint{left, bottom}}, ink, 1.6);
}

}  // namespace

// Both mouse buttons share their handlers, which read the current message to tell left from right
// and a first press from a second.
const MessageMap CQTVeltReportCtrl4::s_messages{&CWnd::s_messages,
                                                {
                                                    {WM_PAINT, &CQTVeltReportCtrl4::OnPaint},
                                                    {WM_SIZE, &CQTVeltReportCtrl4::OnSize},
                                                    {WM_SETFOCUS, &CQTVeltReportCtrl4::OnFocusChanged},
                                                    {WM_KILLFOCUS, &CQTVeltReportCtrl4::OnFocusChanged},
                                                    {WM_LBUTTONDOWN, &CQTVeltReportCtrl4::OnButtonDown},
                                                    {WM_LBUTTONDBLCLK, &CQTVeltReportCtrl4::OnButtonDown},
                                                    {WM_RBUTTONDOWN, &CQTVeltReportCtrl4::OnButtonDown},
                                                    {WM_RBUTTONDBLCLK, &CQTVeltReportCtrl4::OnButtonDown},
                                                    {WM_LBUTTONUP, &CQTVeltReportCtrl4::OnButtonUp},
                                                    {WM_RBUTTONUP, &CQTVeltReportCtrl4::OnButtonUp},
                                                    {WM_MOUSEMOVE, &CQTVeltReportCtrl4::OnMouseMove},
                                                    {WM_MOUSELEAVE, &CQTVeltReportCtrl4::OnMouseLeave},
                                                    {WM_MOUSEWHEEL, &CQTVeltReportCtrl4::OnMouseWheel},
                                                    {WM_VSCROLL, &CQTVeltReportCtrl4::OnVScroll},
                                                    {WM_TIMER, &CQTVeltReportCtrl4::OnTimer},
                                                }};

// Only stores the references. The window that owns the grid passes itself as the listener while it
// is still being constructed, so nothing may be called on it here.
CQTVeltReportCtrl4::CQTVeltReportCtrl4(CLadder& ladder, const CQTModeData4& settings, Listener& listener)
    : m_ladder(ladder)
    , m_settings(settings)
    , m_listener(listener)
{
}

// Divides the width among the visible columns, in proportion to their usual widths.
void CQTVeltReportCtrl4::Relayout()
{
    const CRect client = GetClientRect();
    // A running total of the shares; a hidden column adds nothing, so its two edges coincide. At
    // least one column must be visible, because the total is the divisor below.
    std::array<int, Count + 1> shares{};
    for (int column = 0; column < Count; ++column)
        shares[column + 1] = shares[column] + (IsShown(column, m_settings) ? columns[column].width : 0);
    // With all columns shown the total is 536. In a width of 1072 the price column then runs from
    // 464 to 608. The last edge is exactly the client width, whatever is rounded before.
    for (int edge = 0; edge <= Count; ++edge)
        m_columnEdges[edge] = client.Width() * shares[edge] / shares.back();
    // One row is taken off for the header: a height of 210 with rows of 21 leaves 9 rows for
    // prices.
    m_ladder.SetPageRows(client.Height() / GetRowHeight() - 1);
    // Points no longer mean the same cells after a new layout, so the recorded rows are dropped
    // too.
    Reset();
}

void CQTVeltReportCtrl4::Refresh()
{
    // The scroll range includes its last value, hence the count less one. For 100 prices and a
    // page of 9, the thumb can reach position 91, which shows the last row at the bottom.
    const SCROLLINFO wanted{.nMax = std::max(m_ladder.GetPrices().GetCount() - 1, 0),
                            .nPage = m_ladder.GetPageRows(),
                            .nPos = m_ladder.GetTopRow()};
    SCROLLINFO shown;
    GetScrollInfo(SB_VERT, &shown);
    // Refresh runs with each quote, so the scroll bar is set only when something about it has
    // changed.
    if (shown.nMax != wanted.nMax || shown.nPage != wanted.nPage || shown.nPos != wanted.nPos)
        SetScrollInfo(SB_VERT, &wanted);
    Invalidate(FALSE);
}

// Forgets what was shown, so that no later press or key is judged by an earlier symbol or layout.
// A timer still running for the marks stops itself at its next tick.
void CQTVeltReportCtrl4::Reset()
{
    m_rows = {};
    m_lastPrice = {};
    m_market = {};
    m_press.reset();
    m_pressedCells.clear();
    Refresh();
}

int CQTVeltReportCtrl4::GetRowHeight() const
{
    return m_settings.GetFontPixels() + rowPadding;
}

// Starts from the last price that the user had seen and not from the newest, so that a quote
// arriving just before the key doesn't shift the order.
int CQTVeltReportCtrl4::GetAimedKeyPrice(char side) const
{
    return m_ladder.GetKeyPrice(side, m_lastPrice.GetAimed());
}

// True if the price was visible when the key was pressed, even if it has moved away since. Otherwise scrolls it into
// view.
bool CQTVeltReportCtrl4::ShowPrice(int price)
{
    // One frame that held the price at either of these times is enough. There may be no recorded
    // frame for a time, hence the test for null.
    for (const Clock::time_point time : {CSeenPicture::GetTime(), CSeenPicture::GetNoticedTime()}) {
        const Rows* const seen = m_rows.GetShown(time);
        if (seen && std::ranges::count(*seen, price, &CQuickTradeRec3::price) > 0)
            return true;
    }
    // A price that has only just come into view isn't scrolled, but false is still returned, so
    // the key must be pressed again.
    if (FindCell(price, Price).IsRectEmpty()) {
        // Centring has to end first, or it would take the view back to the last price.
        m_listener.OnScrolling();
        // Puts the price in the middle: with 9 rows to a page, row 40 gives a top row of 36, and
        // the price stands in the fifth row.
        m_ladder.SetTopRow(m_ladder.GetPrices().FindRow(price) - m_ladder.GetPageRows() / 2);
        Refresh();
    }
    return false;
}

// Searches the painted rows, not the ladder's newest ones. A price that isn't on the screen gives
// an empty rectangle, by which ShowPrice knows that it must scroll.
CRect CQTVeltReportCtrl4::FindCell(int price, int column) const
{
    const auto row = std::ranges::find(GetPainted(), price, &CQuickTradeRec3::price);
    return row == GetPainted().end() ? CRect() : GetCellRect(static_cast<int>(row - GetPainted().begin()), column);
}

// Creates the rows here, once for each painted frame, because there may be many trades between two frames.
void CQTVeltReportCtrl4::OnPaint()
{
    CPaintDC dc(this);
    Rows rows{m_ladder.Compose()};
    // The symbol, last price, market and rows are recorded in the same paint, so that they
    // describe one frame.
    m_symbol.Show(m_ladder.GetSymbol().GetID());
    m_lastPrice.Show(m_ladder.GetPrices()[m_ladder.GetPrices().GetCentreRow()]);
    TakeMarket();
    // Without a data flow the market columns turn stale, and the lowest price cell says that the
    // line is lost. Only the look of the cells changes; each row keeps its price.
    if (!rows.empty() && !IsQuoteDataFlowing()) {
        for (CQuickTradeRec3& row : rows) {
            for (const int column : {Bids, Price, Asks})
                row.cells[column].ink = {GetTheme().ground, GetTheme().stale};
        }
        rows.back().cells[Price] = {LoadString(IDS_LINE_LOST), {GetTheme().stale, GetTheme().ground}};
    }
    m_rows.Show(std::move(rows));

    dc.SetBkMode(TRANSPARENT);
    dc.SetFont(CFont(FACE_FIGURES, m_settings.GetFontPixels()));
    // From here on everything is drawn from the recorded rows, so the record and the screen agree.
    // Without rows the prompt fills the window, and the header is still drawn over its top.
    if (GetPainted().empty()) {
        dc.FillSolidRect(GetClientRect(), GetTheme().panel);
        dc.SetTextColor(GetTheme().label);
        dc.DrawText(LoadString(IDS_NO_SYMBOL), GetClientRect(), DT_CELL | DT_CENTER);
    }
    DrawHeader(dc);
    dc.SetFont(CFont(FACE_FIGURES, m_settings.GetFontPixels(), FW_BOLD));
    for (int place = 0; place < std::ssize(GetPainted()); ++place) {
        for (int column = 0; column < Count; ++column)
            DrawCell(dc, place, column);
    }
    // Comes last, because the cells would otherwise paint over the frames.
    DrawHover(dc);
}

void CQTVeltReportCtrl4::OnFocusChanged(CWnd*)
{
    m_press.reset();                 // the click that gives the grid the focus must not begin a double click
    GetParent()->Invalidate(FALSE);  // repaints the parent, whose frame shows which part has the focus
}

void CQTVeltReportCtrl4::OnButtonDown(UINT, CPoint point)
{
    const UINT message = GetCurrentMessage()->message;
    const bool isLeft = message == WM_LBUTTONDOWN || message == WM_LBUTTONDBLCLK;
    const bool isSecondPress = message == WM_LBUTTONDBLCLK || message == WM_RBUTTONDBLCLK;
    // Takes the earlier press out before SetFocus, which can run OnFocusChanged at once and clear
    // m_press. The new press is stored only after that.
    const std::optional<Press> first = std::exchange(m_press, std::nullopt);
    const Rows* const seen = m_rows.GetShown();
    std::optional<Hit> hit = seen ? HitTest(point, *seen) : std::nullopt;
    SetFocus();
    // Windows reports a double click by time and distance alone. Here both presses must also be of
    // the same button and in the same cell.
    const bool isDoubleClick = isSecondPress && hit && first && first->isLeft == isLeft && first->hit.IsSameCell(*hit);
    // Keeps the price of the first press, the one aimed at, even if the rows have moved between
    // the two.
    if (isDoubleClick)
        hit = first->hit;
    // A price of 0 marks a row without a price, where there is nothing to order or cancel.
    if (!hit || hit->price == 0)
        return;

    const auto priceAt = [&](const Rows& rows) {
        const std::optional<Hit> there = HitTest(point, rows);
        return there ? there->price : 0;
    };
    // The price under the pointer must have stood there before the press, and the window itself
    // must have been in place by then. If a row jumps under the pointer just before a click, the
    // click is missed when orders go out unconfirmed. The second press of a double click isn't
    // judged again but follows the first.
    const bool isAimed = m_rows.HadStood(priceAt) && StandsSince(*this) < CSeenPicture::GetAimTime();
    // Decides whether the press counts. One that the user could not have aimed is ignored, unless a confirmation
    // follows, which names the price.
    const bool isTaken = isSecondPress ? isDoubleClick && first->isTaken : isAimed || !m_settings.noConfirmation;
    const bool acts = Acts(*hit, isLeft, isSecondPress);
    // A press that doesn't act is kept too: when double clicks order, it is the first half that
    // the second press is compared with.
    m_press = Press{*hit, isLeft, isTaken, acts && isTaken};
    // With the capture, the release arrives even if the pointer has left the window by then.
    if (acts && isTaken)
        SetCapture();
    // An accepted left press marks each cell of the spread that will be ordered, a right or missed
    // press only its own cell. Cancel buttons have no target prices and so get no mark.
    if (acts)
        ShowPressed(isLeft && isTaken ? GetTargetPrices(*hit) : std::vector{hit->price}, hit->column, !isTaken);
    else if (isLeft && hit->price == MARKET_PRICE && PlacesOrders(hit->column) && isSecondPress == m_settings.dblClk)
        ShowSlip(*this, LoadString(IDS_MARKET_BY_BUTTON));
    if (acts && !isTaken)
        ShowSlip(*this, LoadString(IDS_PRESS_MISSED));
    if (isLeft && !IsButton(hit->column))
        // 0 clears the price field, after a press that was not counted.
        m_listener.OnPricePressed(isTaken ? hit->price : 0);
}

// Acts when the button is released over the same cell. By moving away first, the user can take the click back.
void CQTVeltReportCtrl4::OnButtonUp(UINT, CPoint point)
{
    const bool hadCapture = HasCapture();
    if (hadCapture)
        ReleaseCapture();
    // The flag is cleared before the capture is tested, so a press whose capture was lost can't
    // act on a later release. The press itself stays, as the possible first half of a double
    // click.
    if (!m_press || !std::exchange(m_press->actsOnRelease, false) || !hadCapture)
        return;
    // A copy, because the listener may move the focus, for instance by opening a window, and that
    // clears m_press.
    const Press press = *m_press;
    const std::optional<Hit> hit = HitTest(point);
    // The release only has to fall in the same cell. The price passed on is the one from the
    // press, even if the row shows another by now.
    if (hit && hit->IsSameCell(press.hit) && press.isLeft == (GetCurrentMessage()->message == WM_LBUTTONUP))
        m_listener.OnCellClicked(press.isLeft && !IsButton(hit->column) ? Gesture::Trade : Gesture::Cancel, hit->column,
                                 press.hit.price);
}

void CQTVeltReportCtrl4::OnMouseMove(UINT, CPoint point)
{
    // The former cell must be found before m_pointer is overwritten. Moving within one cell then
    // needs no repaint, since the hover frame stays where it is.
    const std::optional<Hit> before = m_pointer ? HitTest(*m_pointer) : std::nullopt, now = HitTest(point);
    m_pointer = point;
    // Holds the ladder still while the pointer is over it, until OnMouseLeave lets it go.
    m_ladder.KeepStill(true);
    // Windows ends the tracking once it has reported that the mouse left, so it is requested again
    // with each move.
    TrackMouseEvent();
    if (!before || !now || !before->IsSameCell(*now))
        Invalidate(FALSE);
}

void CQTVeltReportCtrl4::OnMouseLeave()
{
    m_pointer.reset();
    m_ladder.KeepStill(false);
    Refresh();
}

BOOL CQTVeltReportCtrl4::OnMouseWheel(UINT, short delta, CPoint)
{
    // The listener may use the wheel for the typed price; only if it declines does the ladder
    // scroll. Turning the wheel forward by one notch takes top row 50 to 47.
    if (const int notches = delta / WHEEL_DELTA; !m_listener.OnWheel(notches))
        ScrollTo(m_ladder.GetTopRow() - notches * rowsPerNotch);
    return TRUE;
}

void CQTVeltReportCtrl4::OnVScroll(UINT code, UINT position, CScrollBar*)
{
    // A page is one row less than is visible, so that one row of the old view remains: with 9 rows
    // it moves by 8. No range is checked here; one line up from row 0 passes -1 on.
    const int top = m_ladder.GetTopRow(), page = m_ladder.GetPageRows() - 1;
    switch (code) {
    case SB_LINEUP: return ScrollTo(top - 1);
    case SB_LINEDOWN: return ScrollTo(top + 1);
    case SB_PAGEUP: return ScrollTo(top - page);
    case SB_PAGEDOWN: return ScrollTo(top + page);
    case SB_TOP: return ScrollTo(0);
    case SB_BOTTOM: return ScrollTo(m_ladder.GetPrices().GetCount());
    case SB_THUMBTRACK:
    case SB_THUMBPOSITION: return ScrollTo(static_cast<int>(position));
    }
}

void CQTVeltReportCtrl4::OnTimer(UINT_PTR)
{
    // One timer serves all marks. It repaints only when a mark has expired and stops with the last
    // of them.
    if (std::erase_if(m_pressedCells, [now = Clock::now()](const PressedCell& cell) { return cell.until <= now; }))
        Invalidate(FALSE);
    if (m_pressedCells.empty())
        KillTimer(pressedTimer);
}

void CQTVeltReportCtrl4::ScrollTo(int topRow)
{
    // The listener comes first, because it may switch centring off and refresh the ladder, which
    // must happen before the new top row is set.
    m_listener.OnScrolling();
    m_ladder.SetTopRow(topRow);
    // Notes that the coming change of the rows is the user's own, unlike one caused by the market.
    m_rows.Expect(ChangeBy::Hand);
    Refresh();
}

void CQTVeltReportCtrl4::TakeMarket()
{
    const Quote& quote = m_ladder.GetQuote();
    // Must be read before Show replaces the market. When the first prices arrive, the empty market
    // before them is forgotten, so that a press on a bid or ask button isn't answered with it.
    const bool hadPrices = m_market.Get().last > 0;
    m_market.Show({quote.last, FindBestPrice(quote.bids), FindBestPrice(quote.asks)});
    if (!hadPrices)
        m_market.ForgetFormer();
}

std::optional<CQTVeltReportCtrl4::Hit> CQTVeltReportCtrl4::HitTest(CPoint point, const Rows& rows) const
{
    // Finds the first edge beyond the point and goes one back. With edges 0, 38 and 90, x = 38
    // belongs to column 1. Hidden columns are skipped, as their edges coincide. A point left of
    // the grid gives -1 and one past the last edge gives Count, so neither is a hit.
    const int column = static_cast<int>(std::ranges::upper_bound(m_columnEdges, point.x) - m_columnEdges.begin()) - 1;
    for (int place = 0; column >= 0 && column < Count && place < std::ssize(rows); ++place) {
        if (GetCellRect(place, column).PtInRect(point))
            return Hit{place, column, rows[place].price, rows[place].cells[column].isMarked};
    }
    return std::nullopt;
}

// True if a press on this cell sends or cancels something. A double click never counts as two single clicks.
bool CQTVeltReportCtrl4::Acts(const Hit& hit, bool isLeft, bool isSecondPress) const
{
    // A cancel button needs a mark, the cross that DrawCell shows, and takes a single left press
    // whatever the double click setting is.
    if (IsButton(hit.column))
        return isLeft && !isSecondPress && hit.isMarked;
    // The press must be the one that the setting asks for: the second if double clicks order,
    // otherwise the first. A left press doesn't act in the market row, and a right one acts only
    // if cancelling by right click is on.
    return hit.column != Price && isSecondPress == m_settings.dblClk
           && (isLeft ? hit.price != MARKET_PRICE : m_settings.rBtnDel);
}

std::vector<int> CQTVeltReportCtrl4::GetTargetPrices(const Hit& hit) const
{
    // Decides both the hover frame and the marks after a press. Empty for the price column, the
    // cancel buttons and rows that hold no price, such as the market row.
    if (!PlacesOrders(hit.column) || !CLadderPrices::IsPrice(hit.price))
        return {};
    if (!m_settings.GetSpreadOrder() || RoleOf(hit.column) == Role::TouchOrders)
        return {hit.price};
    return m_ladder.GetPrices().GetSpread(hit.price, SideOf(hit.column), m_settings.spreadNum, m_settings.spreadPt);
}

void CQTVeltReportCtrl4::ShowPressed(const std::vector<int>& prices, int column, bool isMissed)
{
    for (const int price : prices)
        m_pressedCells.push_back({price, column, Clock::now() + pressedTime, isMissed});
    // Setting a timer with the same id restarts it, so several presses in a row still use one
    // timer.
    SetTimer(pressedTimer, pressedTimerMs);
    Invalidate(FALSE);
}

// Returns a cell's rectangle. The rows are stretched so that they fill the window.
CRect CQTVeltReportCtrl4::GetCellRect(int place, int column) const
{
    // Each edge is computed from the whole height, so that rounding doesn't add up. With a client
    // height of 220, a header of 21 and 9 rows, the first row runs from 21 to 43 and the last ends
    // at exactly 220.
    const int top = GetRowHeight(), height = GetClientRect().Height() - top, rows = m_ladder.GetPageRows();
    return {m_columnEdges[column], top + height * place / rows, m_columnEdges[column + 1],
            top + height * (place + 1) / rows};
}

void CQTVeltReportCtrl4::DrawHeader(CDC& dc) const
{
    dc.FillSolidRect({0, 0, m_columnEdges.back(), GetRowHeight()}, GetTheme().raised);
    dc.SetTextColor(GetTheme().label);
    for (int column = 0; column < Count; ++column) {
        if (IsShown(column, m_settings))
            dc.DrawText(LoadString(columns[column].titleId),
                        CRect(m_columnEdges[column], 0, m_columnEdges[column + 1], GetRowHeight()),
                        DT_CELL | DT_CENTER);
    }
}

void CQTVeltReportCtrl4::DrawCell(CDC& dc, int place, int column) const
{
    if (!IsShown(column, m_settings))
        return;
    const CQuickTradeRec3& row = GetPainted()[place];
    const LadderCell& cell = row.cells[column];
    // The face leaves the rightmost and lowest pixel free for the grid lines, which are a darker
    // shade of the cell's own ground.
    const CRect rect = GetCellRect(place, column), face(rect.left, rect.top, rect.right - 1, rect.bottom - 1);
    // Looks for the price and not the place, so that a mark moves along with its price when the
    // rows shift.
    const auto pressed = std::ranges::find_if(
        m_pressedCells, [&](const PressedCell& each) { return each.price == row.price && each.column == column; });
    const bool isPressed = pressed != m_pressedCells.end();
    const COLORREF line = Darker(cell.ink.ground, linePercent);
    dc.FillSolidRect({face.right, rect.top, rect.right, rect.bottom}, line);
    dc.FillSolidRect({rect.left, face.bottom, face.right, rect.bottom}, line);
    dc.FillSolidRect(face, isPressed ? Darker(cell.ink.ground, pressedPercent) : cell.ink.ground);

    // The button face is drawn while the arguments are evaluated, before the cross, and returns
    // the ink in which the cross is visible on it.
    if (cell.isMarked && IsButton(column))
        DrawCross(dc, face, DrawButtonFace(dc, face.Deflated(2, 1), {}));
    else if (cell.isMarked)
        dc.FrameSolidRect(face, cell.ink.text, Measure::focusLine);
    // Drawn after the frame of a marked cell, so that the sign of a missed press covers it.
    if (isPressed && pressed->isMissed)
        dc.FrameSolidRect(face, GetTheme().stale, Measure::focusLine);
    dc.SetTextColor(cell.ink.text);
    // Only texts of seven letters or more are measured, which spares the work for the many short
    // ones.
    if (std::ssize(cell.text) >= longText)
        DrawLongText(dc, cell.text, face);
    else if (!cell.text.empty())
        dc.DrawText(cell.text, face, DT_CELL | DT_CENTER);
}

// Draws a text in a smaller font if it is too wide: a number of contracts must not be cut off.
void CQTVeltReportCtrl4::DrawLongText(CDC& dc, cstr text, const CRect& face) const
{
    const CFont usual = dc.GetFont();
    // The first pass measures with the usual font. From 14 pixels it goes down through 13 and 12
    // to 9 at the lowest, and stops as soon as the text fits.
    for (int pixels = m_settings.GetFontPixels(); pixels > smallestFont && dc.GetTextExtent(text).cx > face.Width();)
        dc.SetFont(CFont(FACE_FIGURES, --pixels, FW_BOLD));
    dc.DrawText(text, face, DT_SINGLELINE | DT_VCENTER | DT_CENTER | DT_NOPREFIX);
    // The cells that follow rely on the bold font that OnPaint selected once for all of them.
    dc.SetFont(usual);
}

// Draws a frame around the cells in which a click would place an order. Draws none while the cell of an ignored click
// has a frame of its own.
void CQTVeltReportCtrl4::DrawHover(CDC& dc) const
{
    if (std::ranges::any_of(m_pressedCells, &PressedCell::isMissed))
        return;
    // The pointer is tested anew in each paint, so the frame fits the rows just drawn even if the
    // mouse hasn't moved. With spread orders, each further price that would be ordered gets a
    // frame too.
    if (const std::optional<Hit> hit = m_pointer ? HitTest(*m_pointer) : std::nullopt) {
        for (const int price : GetTargetPrices(*hit))
            dc.FrameSolidRect(FindCell(price, hit->column), GetTheme().accent, Measure::focusLine);
    }
}
