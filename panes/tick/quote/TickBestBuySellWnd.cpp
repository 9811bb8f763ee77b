/*
 * Shows the best bids and asks as a scrolling ladder or side by side, and lets a button switch
 * between the two. The choice is kept in the page's settings and read from there each time, so the
 * window has no copy to keep in step. A switch goes through OnSymbolChanged, which resets the
 * scroll position and the button before composing anew.
 */
#include "panes/tick/quote/TickBestBuySellWnd.h"

#include "modules/records/StockKey.h"
#include "panekit/framework/PageView.h"
#include "panes/tick/quote/BookLayout.h"

namespace {

constexpr UINT IDS_TO_SIDE_BY_SIDE = 43710;  // 切換到水平視圖
constexpr UINT IDS_TO_LADDER = 43711;        // 切換到垂直視圖
constexpr UINT IDB_VIEW_BUTTONS = 57;
constexpr int LAYOUT_PICTURE = 11;

// Values of CTickModeData::m_bestBuySellQdtType
constexpr int LADDER = 3;
constexpr int SIDE_BY_SIDE = 4;

bool HasBestLevels(const CStockAttr& symbol)
{
    using namespace SymbolType;
    constexpr int types[] = {Stock, Futures, Option, EmergingStock, ForeignStock};
    return std::ranges::count(types, symbol.GetSymbolType()) > 0;
}

}  // namespace

static const TickView<CTickBestBuySellWnd> view{TickKind::BestBidAsk, HasBestLevels};

const MessageMap CTickBestBuySellWnd::s_messages{&CTickScrollWnd::s_messages,
                                                 {{Command{ID_TOGGLE_LAYOUT}, &CTickBestBuySellWnd::OnToggleLayout}}};

void CTickBestBuySellWnd::OnSymbolChanged()
{
    m_topRow = 0;
    SetButtonLook(ID_TOGGLE_LAYOUT, LAYOUT_PICTURE, IsLadder() ? IDS_TO_SIDE_BY_SIDE : IDS_TO_LADDER);
    CheckButton(ID_TOGGLE_LAYOUT, IsLadder());
    Recompose();
}

void CTickBestBuySellWnd::OnFontChanged()
{
    // A width measured in the old font says nothing about the new one.
    m_widestVolume = 0;
    Recompose();
}

void CTickBestBuySellWnd::Compose(CBoard& board, const CStockKey& symbol)
{
    CRect row = GetContentRect();
    const int rowsInView = row.Height() / GetRowHeight();
    const int rowCount = IsLadder() ? CBookLayout::LADDER_ROWS : BOOK_LEVELS + 1;
    // The first row moves up by the rows scrolled past: 3 rows of 20 pixels start it 60 pixels
    // higher.
    row.top -= SetScrollState(rowCount, rowsInView, m_topRow) * GetRowHeight();
    row.bottom = row.top + GetRowHeight();

    Book levels = ReadBook(symbol);
    // Clears both flags in this copy of the book, so the view shows neither arrows nor withheld
    // levels.
    levels.deferredMatch = 0;
    levels.withholdsDepth = false;
    CBookLayout book(board, symbol, std::move(levels), {GetColors(), GetTextFont(), GetDigitFont()});
    // The width must be set before the rows are added, and read back after.
    book.SetLeastVolumeWidth(m_widestVolume);
    IsLadder() ? book.AddLadder(row) : book.AddSideBySide(row, BOOK_LEVELS);
    m_widestVolume = std::max(m_widestVolume, book.GetVolumeWidth());
}

void CTickBestBuySellWnd::CreateButtons()
{
    AddButton(ID_TOGGLE_LAYOUT, IDB_VIEW_BUTTONS, LAYOUT_PICTURE, IDS_TO_SIDE_BY_SIDE);
}

void CTickBestBuySellWnd::OnToggleLayout()
{
    GetModeData().m_bestBuySellQdtType = IsLadder() ? SIDE_BY_SIDE : LADDER;
    GetHost().MarkPageModified(Modified::View);
    OnSymbolChanged();
}

bool CTickBestBuySellWnd::IsLadder() const
{
    // Any stored value other than 4 counts as the ladder.
    return GetModeData().m_bestBuySellQdtType != SIDE_BY_SIDE;
}
