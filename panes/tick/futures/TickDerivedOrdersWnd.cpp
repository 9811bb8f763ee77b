/*
 * Shows the derived bid and ask of a futures contract as a table with one row. The window only
 * supplies the row source and the row order; CTickTSWnd does the rest. The row source keeps no
 * data of its own and reads the symbol whenever a cell is made. The view at the end ties the
 * window to its kind and, through IsFutures, to futures.
 */
#include "modules/records/StockKey.h"
#include "panes/tick/trades/TickTSWnd.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDS_BID_VOLUME = 39142;  // 委買量
constexpr UINT IDS_BID_PRICE = 39143;   // 委買價
constexpr UINT IDS_ASK_PRICE = 39144;   // 委賣價
constexpr UINT IDS_ASK_VOLUME = 39145;  // 委賣量

// A table with a single row, which shows fields of the quote.
class CDerivedOrderRows : public CTradeRows {
public:
    explicit CDerivedOrderRows(const CStockKey& symbol)
        : m_symbol(symbol)
    {
    }

    std::vector<TradeColumn> MakeColumns() const override
    {
        return {{Field::DerivedBidVolume, LoadString(IDS_BID_VOLUME)},
                {Field::DerivedBid, LoadString(IDS_BID_PRICE)},
                {Field::DerivedAsk, LoadString(IDS_ASK_PRICE)},
                {Field::DerivedAskVolume, LoadString(IDS_ASK_VOLUME)}};
    }

    // There is nothing to load or clear, since MakeCell takes the current fields each time.
    void Update() override {}
    void Reset() override {}
    int GetCount() const override { return 1; }

    QuoteCell MakeCell(int /*row*/, int field, const CColorSet& colors) const override
    {
        const bool isPrice = field == Field::DerivedBid || field == Field::DerivedAsk;
        // Both volumes are formatted as BidVolume1; only the number comes from the derived field.
        return isPrice ? MakePriceCell(m_symbol, m_symbol.GetField(field), GetPriceBounds(m_symbol), colors)
                       : MakeValueCell(m_symbol, Field::BidVolume1, m_symbol.GetDoubleField(field), colors);
    }

private:
    // Not owned, so the symbol must outlive these rows.
    const CStockKey& m_symbol;
};

// The best bid and ask for a futures contract that result from spread orders.
class CTickDerivedOrdersWnd : public CTickTSWnd {
protected:
    std::unique_ptr<CTradeRows> MakeRows(CStockKey& symbol) override
    {
        return std::make_unique<CDerivedOrderRows>(symbol);
    }

    RowOrder GetRowOrder() const override { return RowOrder::Table; }
};

bool IsFutures(const CStockAttr& symbol)
{
    return symbol.GetSymbolType() == SymbolType::Futures;
}

const TickView<CTickDerivedOrdersWnd> view{TickKind::DerivedOrders, IsFutures};

}  // namespace
