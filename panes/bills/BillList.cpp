/*
 * Feeds a trade grid with the bill trades that pass a filter, and copies the same cells into a
 * table for printing. CBillRows holds the day's trades in m_trades and the accepted ones in
 * m_listed; row numbers are indexes into m_listed. Update refreshes both, and the grid then asks
 * for cells and grounds by row. The filter is fixed when the rows are made, so a new filter needs
 * new rows.
 */
#include "panes/bills/BillList.h"

#include "modules/records/StockKey.h"
#include "panes/bills/RateChart.h"
#include "platform/printing/PrintedTable.h"
#include "platform/resources/Resources.h"
#include "ui/grid/QuotePrinting.h"
#include "ui/numbers/NumberTexts.h"
#include "ui/style/ColorSet.h"

namespace {

// A trade's number is added to its base: category 1 loads string 60170, and trade kind 2 loads
// 60181.
constexpr UINT IDS_CATEGORY_BASE = 60169;    // CP1 ... ABCP
constexpr UINT IDS_TRADE_KIND_BASE = 60179;  // 賣斷, RP賣出
constexpr UINT IDS_REMARK_BASE = 60190;      // 一般, 更正, 取消
constexpr double MILLION = 1'000'000;

class CBillRows : public CTradeRows {
public:
    CBillRows(CStockKey& symbol, const BillFilter& filter)
        : m_symbol(symbol)
        , m_filter(filter)
        , m_trades(symbol)
    {
    }

    std::vector<TradeColumn> MakeColumns() const override
    {
        using namespace Field;
        const auto words = [](int field, UINT titleId) {
            return TradeColumn{field, LoadString(titleId), DT_LEFT, FontKind::Text};
        };
        return {{Time, LoadString(39003), DT_LEFT},
                words(BillCategory, 39020),
                words(BillTradeKind, 39021),
                {BillTenor, LoadString(39022)},
                {Volume, LoadString(39023)},
                {Last, LoadString(39024)},
                words(BillRemark, 39025)};
    }

    void Update() override
    {
        if (!m_trades.Update())
            return;
        // The list is built anew instead of extended, because a correction can change a trade that
        // is already listed so that it no longer passes the filter, or now does.
        m_listed.clear();
        for (const BillTrade& trade : m_trades.Get()) {
            if (m_filter.Accepts(trade))
                m_listed.push_back(trade);
        }
    }

    void Reset() override
    {
        // A new CBillTrades starts again at record 0 and requests the symbol's ticks once more.
        m_trades = CBillTrades(m_symbol);
        m_listed.clear();
    }

    int GetCount() const override { return static_cast<int>(m_listed.size()); }

    QuoteCell MakeCell(int row, int field, const CColorSet& colors) const override
    {
        return {.text = GetText(m_listed[row], field), .color = colors.GetColor(Color::PriceNormal)};
    }

    std::optional<int> GetGround(int row) const override
    {
        // The ground of an amended trade replaces its stripe. The other rows alternate by their
        // place in the filtered list, not in the day's trades.
        switch (m_listed[row].remark) {
        case BillRemarkKind::Correction: return Color::IssueTSBG;
        case BillRemarkKind::Cancellation: return Color::IssueTSBG1;
        default: return row % 2 ? Color::IssueTSTableBG1 : Color::IssueTSTableBG2;
        }
    }

private:
    CString GetText(const BillTrade& trade, int field) const
    {
        switch (field) {
        case Field::Time: return m_symbol.FormatField(Field::Time, trade.time);
        case Field::BillCategory: return LoadString(IDS_CATEGORY_BASE + trade.category);
        case Field::BillTradeKind: return LoadString(IDS_TRADE_KIND_BASE + trade.tradeKind);
        case Field::BillTenor: return std::to_string(trade.tenorDays);
        case Field::Volume:
            // The amount is shown in millions: a volume of 50 with a trading unit of 100,000 gives
            // 5.00.
            return trade.volume > 0
                       ? FormatFixed(trade.volume * m_symbol.GetDoubleField(Field::TradingUnit) / MILLION, 2)
                       : CString(NO_VALUE_TEXT);
        case Field::Last: return FormatBillRate(m_symbol, trade.rate);
        case Field::BillRemark: break;
        default: return {};
        }
        const CString remark = LoadString(IDS_REMARK_BASE + trade.remark);
        // The time column keeps the time of the original trade, so the time of a cancellation
        // appears only here, in brackets after the remark.
        return trade.remark == BillRemarkKind::Cancellation
                   ? CString(remark + "(" + m_symbol.FormatField(Field::Time, trade.remarkTime) + ")")
                   : remark;
    }

    CStockKey& m_symbol;
    BillFilter m_filter;
    CBillTrades m_trades;
    std::vector<BillTrade> m_listed;
};

}  // namespace

void CTickTSModuleWnd::SetFilter(const BillFilter& filter)
{
    m_filter = filter;
    // Rows that exist already hold a copy of the old filter. The new one takes effect through
    // MakeRows, which hands m_filter to the rows it creates.
    OnSymbolChanged();
}

std::unique_ptr<PrintedTable> CTickTSModuleWnd::PreparePrint() const
{
    if (!GetRows())
        return nullptr;
    auto table = std::make_unique<PrintedTable>();
    // The table is filled column by column, so all rows must exist before the first cell is
    // appended.
    table->rows.resize(GetRows()->GetCount());
    for (const TradeColumn& column : GetRows()->MakeColumns()) {
        using enum PrintedTable::Align;
        table->columns.push_back({column.title, column.alignment == DT_RIGHT ? Right : Left});
        for (int row = 0; row < GetRows()->GetCount(); ++row)
            table->rows[row].push_back(PrintedCellOf(GetRows()->MakeCell(row, column.field, GetColors())));
    }
    return table;
}

std::unique_ptr<CTradeRows> CTickTSModuleWnd::MakeRows(CStockKey& symbol)
{
    return std::make_unique<CBillRows>(symbol, m_filter);
}
