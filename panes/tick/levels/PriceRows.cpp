#include "panes/tick/levels/PriceRows.h"

#include "app/symbols/QuoteValues.h"
#include "modules/records/StockKey.h"
#include "panes/tick/quote/Book.h"

void CPriceRows::AddNewTrades(const CStockKey& symbol)
{
    const SharedSeries<Trade>& trades = symbol.GetTrades();
    if (trades.size() < m_tradesRead)  // fewer trades than before: a new day has begun
        Restart();
    for (; m_tradesRead < trades.size(); ++m_tradesRead) {
        const Trade& trade = trades[m_tradesRead];
        if (!IsValidValueForKind(trade.price, symbol.GetSymbolType(), symbol.GetSubType()))
            continue;
        PriceRow& row = m_traded[trade.price];
        row.price = trade.price;
        if (trade.volume < 0)
            continue;
        (trade.side == TradeSide::AtBid   ? row.atBid
         : trade.side == TradeSide::AtAsk ? row.atAsk
                                          : row.atNeither) += trade.volume;
        m_volume += trade.volume;
        ++row.tradeCount;
    }
}

// Adds the waiting orders to the rows. If a bid and an ask have the same price, the row shows only one of them.
std::vector<PriceRow> CPriceRows::GetWithBook(const Book& book) const
{
    auto rows = m_traded;
    for (int level = 0; level < BOOK_LEVELS; ++level) {
        for (const Book::Side side : {Book::Bids, Book::Asks}) {
            const auto [price, volume] = book.sides[side].levels[level];
            if (price == NO_VALUE || price == 0)
                continue;
            PriceRow& row = rows[price];
            row.price = price;
            row.bidLevel = side == Book::Bids ? level + 1 : 0;
            row.askLevel = side == Book::Asks ? level + 1 : 0;
            row.waiting = std::max(volume, 0) + book.sides[side].oddParts[level];
        }
    }
    const auto values = rows | std::views::values;
    return {values.begin(), values.end()};
}
