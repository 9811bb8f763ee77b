/*
 * Switches between two displays of a contract's block business: an order book with totals, drawn
 * on the board, and a list of trades, left to CTickTSWnd. m_mode holds the choice, and MakeRows,
 * Compose and OnContentShown each ask IsBookChosen so that they agree. In book mode there are no
 * rows, and the list of the base class is hidden. The mode buttons keep a band at the top in both
 * displays.
 */
#include "modules/records/StockKey.h"
#include "panes/tick/board/ModeButtons.h"
#include "panes/tick/orders/StatisticsTables.h"
#include "panes/tick/quote/BookLayout.h"
#include "panes/tick/trades/TickTSWnd.h"
#include "platform/resources/Resources.h"
#include "ui/style/Colors.h"

namespace {

constexpr UINT IDS_ORDERS_SO_FAR = 40121;  // 委託量累計
constexpr UINT IDB_BOOK = 7644;
constexpr UINT IDB_LIST = 7650;

// A contract's block orders with their totals, or its block trades.
class CTickHTSTableWnd : public CTickTSWnd {
protected:
    std::unique_ptr<CTradeRows> MakeRows(CStockKey& symbol) override
    {
        // Comes before the choice of the mode, so the orders are updated even while the trades are
        // shown.
        symbol.UpdateTick(TickSeries::BlockOrders);
        return IsBookChosen() ? nullptr
                              : std::make_unique<CSeriesRows>(symbol, TickSeries::BlockTrades,
                                                              MakeTradeColumns(symbol.GetSymbolType()));
    }

    CRect GetListRect() const override
    {
        CRect list = GetContentRect();
        list.top = CModeButtons::BAND_HEIGHT;
        return list;
    }

    void Compose(CBoard& board, const CStockKey& symbol) override
    {
        IsBookChosen() ? AddBookPanel(board, symbol) : CTickTSWnd::Compose(board, symbol);
    }

    void CreateButtons() override
    {
        CTickTSWnd::CreateButtons();
        m_modes.Create(this, IDB_BOOK, IDB_LIST);
    }

    void OnContentShown(bool shown) override
    {
        // The base class is told that its content is hidden while the book is chosen. The buttons
        // depend on `shown` alone, or the user couldn't switch back.
        CTickTSWnd::OnContentShown(shown && !IsBookChosen());
        m_modes.Show(shown, m_mode);
    }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnModeButton(UINT id)
    {
        // The mode has to be set first, because the methods that rebuild the content ask for it.
        m_mode = id;
        OnSymbolChanged();
    }

    bool IsBookChosen() const { return m_mode == CModeButtons::ID_FIRST; }

    void AddBookPanel(CBoard& board, const CStockKey& symbol) const
    {
        using namespace Field;
        const QuoteCellStyle style{GetColors(), GetTextFont(), GetDigitFont()};
        CRect row(SIDE_MARGIN, CModeButtons::BAND_HEIGHT, GetClientRect().right - SIDE_MARGIN, 0);
        // From here on the rectangle is only shifted, so its height remains the unit for the whole
        // layout.
        row.bottom = row.top + GetRowHeight();
        Book book = ReadBook(symbol, {BlockBidPrice1, BlockBidVolume1}, {BlockAskPrice1, BlockAskVolume1});
        for (Book::Levels& side : book.sides)
            side.fields = {};  // the order form takes no block orders
        CBookLayout(board, symbol, std::move(book), style).AddSideBySide(row, BOOK_LEVELS);

        // Skips the price levels and two rows more, which leaves the title clear of the book.
        row.OffsetRect(0, (BOOK_LEVELS + 2) * row.Height());
        board.AddText(row, LoadString(IDS_ORDERS_SO_FAR), GetColor(Color::Text), GetTextFont());
        row.OffsetRect(0, row.Height());
        const OrderFigures totals =
            ReadOrderFigures(symbol, TickSeries::BlockOrders, DayMoment::Now, AtLimits::Included);
        // The totals may use the space from the row below the title down to the lower right
        // corner, less the margin.
        AddFigureTable(board, MakeBlockTable(totals),
                       {row.TopLeft(), GetClientRect().BottomRight() - CSize(SIDE_MARGIN, 0)}, row.Height(), style);
    }

    CModeButtons m_modes;
    UINT m_mode = CModeButtons::ID_FIRST;  // the id of the mode button that is pressed; not stored in the settings
};

// Both buttons lead to OnModeButton, which tells them apart by id. The link to the map of
// CTickTSWnd keeps the messages of the base class working.
const MessageMap CTickHTSTableWnd::s_messages{
    &CTickTSWnd::s_messages,
    {{Command{CModeButtons::ID_FIRST, CModeButtons::ID_SECOND}, &CTickHTSTableWnd::OnModeButton}}};

bool HasBlockTrades(const CStockAttr& symbol)
{
    return symbol.GetSymbolType() == SymbolType::Futures || symbol.GetSymbolType() == SymbolType::Option;
}

const TickView<CTickHTSTableWnd> view{TickKind::BlockSingles, HasBlockTrades};

}  // namespace
