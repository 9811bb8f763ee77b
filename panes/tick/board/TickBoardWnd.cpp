/*
 * Composes a board lazily and repaints only what differs from the one on show. Changes of data,
 * colours or size merely mark the board stale; the next WM_PAINT builds a new one, compares it
 * with the old, invalidates the differences and then lets the base class paint. Hovering and
 * clicks are hit-tested against the board composed last, and the field found goes to a quote taker
 * among the ancestors or, without one, to the order entry.
 */
#include "panes/tick/board/TickBoardWnd.h"

#include "app/OrderEntryInterface.h"
#include "app/QuoteTaker.h"
#include "modules/trade/logic/TradeSetting.h"
#include "panekit/framework/PaneWnd.h"
#include "platform/notices/PopupPlacement.h"
#include "ui/style/ColorSet.h"

const MessageMap CTickBoardWnd::s_messages{&CTickChildWnd::s_messages,
                                           {
                                               {WM_PAINT, &CTickBoardWnd::OnPaint},
                                               {WM_SIZE, &CTickBoardWnd::OnSize},
                                               {WM_SETCURSOR, &CTickBoardWnd::OnSetCursor},
                                               {WM_LBUTTONDOWN, &CTickBoardWnd::OnLButtonDown},
                                               {WM_LBUTTONDBLCLK, &CTickBoardWnd::OnLButtonDblClk},
                                           }};

void CTickBoardWnd::PreSubclassWindow()
{
    CTickChildWnd::PreSubclassWindow();
    SpareFromPopups(*this);
}

void CTickBoardWnd::OnNyDDataNotify(int /*event*/, const NyDNotify&, bool changed)
{
    if (changed)
        Recompose();
}

void CTickBoardWnd::OnColorSetChanged()
{
    Recompose();
    // Recompose invalidates one pixel of this window only. New colours affect every pixel, and the
    // scroll bar and buttons of derived views as well.
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ALLCHILDREN);
}

// Invalidates a single pixel: that is enough to get a WM_PAINT in the next frame, which composes the board.
void CTickBoardWnd::Recompose()
{
    // Repeated calls before a paint cost nothing: the flag is just set again, and one Compose
    // serves them all.
    m_isStale = true;
    InvalidateRect(CRect(0, 0, 1, 1));
}

int CTickBoardWnd::GetRowHeight() const
{
    return std::max(GetTextFont().GetHeight(), GetDigitFont().GetHeight()) + 1;
}

COLORREF CTickBoardWnd::GetColor(int number) const
{
    return GetColors().GetColor(number);
}

void CTickBoardWnd::Draw(CDC& dc)
{
    m_board.Draw(dc, GetColors());
}

void CTickBoardWnd::OnPaint()
{
    // The flag is cleared first, so a Recompose called from within UpdateBoard stays pending for a
    // later paint. UpdateBoard has to run before the base class paints, so that the areas it
    // invalidates are part of this paint.
    if (std::exchange(m_isStale, false))
        UpdateBoard();
    CTickChildWnd::OnPaint();
}

void CTickBoardWnd::OnSize(UINT /*type*/, int /*cx*/, int /*cy*/)
{
    Recompose();
    Invalidate();
}

BOOL CTickBoardWnd::OnSetCursor(CWnd* under, UINT hitTest, UINT message)
{
    CPoint point = GetCursorPos();
    ScreenToClient(&point);
    // A hover that is taken ends the handling here, so the base class doesn't set its own cursor.
    return PassCellToOrder(point, OrderClick::Hover) || CTickChildWnd::OnSetCursor(under, hitTest, message);
}

void CTickBoardWnd::OnLButtonDown(UINT, CPoint point)
{
    // Under a quote taker a single click passes nothing on; the taker gets hovers and double
    // clicks.
    if (!FindAncestor<IQuoteTaker>())
        PassCellToOrder(point, OrderClick::Single);
    Default();
}

void CTickBoardWnd::OnLButtonDblClk(UINT flags, CPoint point)
{
    // Taking a quote can destroy this window, and with it the members. The handle is therefore
    // kept in a local and checked before each further use of the object.
    const HWND self = m_hWnd;
    if (PassCellToOrder(point, OrderClick::Double) && IsWindow(self))
        OnQuotePassed();
    if (IsWindow(self))
        CTickChildWnd::OnLButtonDblClk(flags, point);
}

bool CTickBoardWnd::PassCellToOrder(CPoint point, OrderClick click)
{
    const std::optional<int> field = HitTestCell(point);
    // A quote taker has the last word: if it refuses the field, the order entry isn't tried.
    if (auto* taker = FindAncestor<IQuoteTaker>())
        return field && taker->TakeQuote(GetStockKey(), *field, click);
    IOrderEntry* orders = GetOrderEntry(this);
    const CPaneWnd* pane = GetHostPane();
    const int surface =
        pane && pane->GetPageState().hasOrderForm ? CTradePriceSetting::PageEntry : IOrderEntry::bySettings;
    return field && orders && orders->PassQuoteToOrder(GetStockKey(), *field, click, surface);
}

void CTickBoardWnd::UpdateBoard()
{
    CBoard board;
    if (HasContent())
        Compose(board, *GetStockKey());
    OnContentShown(!board.IsEmpty());

    // Repaints everything when a notice appears or goes: it covers an empty board, or the middle of one that still
    // waits for data.
    const bool isWaiting = HasContent() && IsWaiting();
    // FindChanges is used only between two boards with content that wait, or don't wait, alike.
    if (std::exchange(m_isWaiting, isWaiting) != isWaiting || board.IsEmpty() || m_board.IsEmpty()) {
        Invalidate();
    } else {
        for (const CRect& change : board.FindChanges(m_board))
            InvalidateRect(change);
    }
    // Replaced last, because the comparison above needs the old board. Draw and HitTestCell use
    // the new one from here on.
    m_board = std::move(board);
}
