/*
 * Keeps the price cells of one order up to date and reports clicks on them. Follow stores the
 * order, subscribes to its products and rereads the cells from m_source. Later quote events for
 * these products reread them too, and the parent is told only if a cell has changed. Paint and the
 * click handler both place cells with GetCellRect, so a click finds the cell that is drawn there.
 */
#include "ui/trade/QuoteStrip.h"

#include "app/MainFrameInterface.h"
#include "app/StockMgrUtil.h"
#include "modules/quotes/Connection.h"
#include "modules/records/ExchAuthUtil.h"
#include "modules/trade/logic/StockMgr2.h"
#include "platform/drawing/Theme.h"
#include "ui/grid/FieldColors.h"
#include "ui/trade/OrderCells.h"

namespace {

// True: the connection is lost, or the user gets delayed quotes of this market.
bool HasOldPrices(cstr product)
{
    // Without a key for the product, only the state of the connection counts.
    const CStockKey* symbol = TradeHub()->GetPoolStockKey(product);
    return AreQuotesOld()
           || (symbol && CExchAuthUtil::IsDelay(symbol->GetExchID(), symbol->GetField(Field::Entitlement)));
}

}  // namespace

// Windows sends the second click of a double click as WM_LBUTTONDBLCLK instead of WM_LBUTTONDOWN,
// so both lead to the same handler.
const MessageMap CQuoteStrip::s_messages{&CControl::s_messages,
                                         {
                                             {WM_QUOTE_EVENT, &CQuoteStrip::OnQuoteEvent},
                                             {WM_LBUTTONDOWN, &CQuoteStrip::OnLButtonDown},
                                             {WM_LBUTTONDBLCLK, &CQuoteStrip::OnLButtonDown},
                                             {WM_COLOR_SET_CHANGED, &CQuoteStrip::OnColorSetChanged},
                                         }};

CQuoteStrip::CQuoteStrip(CellSource source, int leastCellWidth)
    : m_source(source)
    , m_leastCellWidth(leastCellWidth)
{
}

CQuoteStrip::~CQuoteStrip()
{
    // Empty ids release each product that is still subscribed; slots that are empty already are
    // skipped.
    Subscribe({});
}

void CQuoteStrip::Follow(const COrder& order)
{
    // What decides which quotes are shown. A new price or volume in the same order does not count
    // as another market.
    const auto marketOf = [](const COrder& of) {
        return std::tuple(of.prodId, of.prodId2, of.tradeType,
                          of.HasTwoLegs() ? of.GetLegSides() : std::pair<char, char>());
    };
    // Must be compared before m_order is overwritten.
    const bool isSame = marketOf(order) == marketOf(m_order);
    m_order = order;
    Subscribe({order.prodId, order.prodId2, FindListedSpread(order)});
    Reread();
    // Comes after Reread, when the cells of the new market are in place. The former cells belong
    // to another product.
    if (!isSame)
        m_cells.ForgetFormer();
}

void CQuoteStrip::Paint(CDC& dc)
{
    const Theme& theme = GetTheme();
    // The first product decides for all cells, also for those of a second leg.
    const bool areOld = HasOldPrices(m_subscribed[0]);
    const CFont& words = *GetFont();
    // One pixel larger than the words: an lfHeight of -12 gives 13.
    const CFont figures(FACE_FIGURES, 1 - words.GetLogFont().lfHeight, FW_BOLD);
    dc.FillSolidRect(GetClientRect(), theme.ground);
    for (int index = 0; index < std::ssize(m_cells.Get()); ++index) {
        const OrderQuoteCell& cell = m_cells.Get()[index];
        CRect rect = GetCellRect(index);
        rect.left += 2 * Measure::cellPadding;
        // Cells run line by line, so once one does not fit, none after it does.
        if (rect.bottom > GetClientRect().bottom)
            break;
        // A long title is cut off, so that the price is completely visible.
        const int mostTitle = rect.Width() - figures.GetTextWidth(cell.text) - Measure::cellPadding;
        // With a width of 100, a price of 70 and a padding of 4, the title gets at most 26. With a
        // price of 110 it would be -14; the inner max makes that 0, as std::clamp needs an upper
        // bound that is not below the lower one.
        const int titleWidth = std::clamp(words.GetTextWidth(cell.title), 0, std::max(mostTitle, 0));
        dc.SetFont(words);
        dc.SetTextColor(theme.label);
        dc.DrawText(cell.title, {rect.left, rect.top, rect.left + titleWidth, rect.bottom}, DT_CELL);
        rect.left += titleWidth + Measure::cellPadding;
        dc.SetFont(figures);
        // A cell without a value keeps its usual colour even when quotes are old.
        dc.SetTextColor(areOld && cell.text != NO_VALUE_TEXT ? theme.stale : GetTrendColor(cell.change));
        dc.DrawText(cell.text, rect, DT_CELL);
    }
}

void CQuoteStrip::PreSubclassWindow()
{
    CControl::PreSubclassWindow();
    // Needs the window handle, which does not exist yet in the constructor.
    TradeHub()->AddNotifyWnd(m_hWnd);
}

void CQuoteStrip::OnQuoteEvent(WPARAM event, const NyDNotify* notice)
{
    // The connection affects the colours even if no cell changes, so Reread alone would not
    // repaint.
    if (event == NyDEvent::SystemStatus)
        Invalidate();
    const auto isConcerned = [&](cstr id) { return EqualsNoCase(id, notice->symbol); };
    // An event without a symbol concerns every strip. `notice` is read for all events and must not
    // be null.
    if ((notice->symbol.empty() || std::ranges::any_of(m_subscribed, isConcerned)) && Reread())
        Tell(QSN_CHANGED);
}

void CQuoteStrip::OnLButtonDown(UINT, CPoint point)
{
    char side = NyT_BS::None;  // Buy if the clicked price is a bid, Sell if it is an ask
    // The index and the side are set anew on each call, so nothing carries over from one set of
    // cells to another. A click beside the cells, or on one without a price, sends nothing.
    const auto price = m_cells.GetAimed([&](const Cells& cells) {
        int index = 0;
        const auto hit = std::ranges::find_if(cells, [&](auto&) { return GetCellRect(index++).PtInRect(point); });
        side = hit == cells.end() ? char{NyT_BS::None} : hit->side;
        return hit == cells.end() ? std::nullopt : hit->price;
    });
    if (price) {
        Pick pick{.price = *price, .side = side, .isDoubleClick = GetCurrentMessage()->message == WM_LBUTTONDBLCLK};
        // The Pick lives on the stack, so the parent must copy what it wants to keep. As hdr is
        // its first member, the parent can cast the NMHDR back to a Pick.
        Notify(QSN_PICKED, &pick.hdr);
    }
}

void CQuoteStrip::Subscribe(const std::array<CString, 3>& ids)
{
    for (std::size_t at = 0; at < ids.size(); ++at) {
        if (ids[at] == m_subscribed[at])
            continue;
        TradeHub()->DelPoolStockKey(m_subscribed[at]);
        // A product that could not be added leaves its slot empty, so the next call with the same
        // id tries again.
        m_subscribed[at] = TradeHub()->AddPoolStockKey(ids[at]) ? ids[at] : CString();
    }
}

// Follow ignores the result, so QSN_CHANGED is sent for quote events only.
bool CQuoteStrip::Reread()
{
    const bool hasChanged = m_cells.Show(m_source(m_order));
    if (hasChanged)
        Invalidate();
    return hasChanged;
}

CRect CQuoteStrip::GetCellRect(int index) const
{
    const CRect client = GetClientRect();
    // Width 330, a least width of 108 and four cells give 3 columns of 110; the cell with index 3
    // then starts the second line. The outer max keeps the divisor at 1 in a narrow strip or one
    // without cells.
    const int columns = std::max(std::min<int>(client.Width() / m_leastCellWidth, std::ssize(m_cells.Get())), 1);
    const int lines = std::max(client.Height() / std::min(GetFont()->GetHeight(), Measure::row), 1);
    const CSize size(client.Width() / columns, client.Height() / lines);
    return {CPoint(index % columns * size.cx, index / columns * size.cy), size};
}
