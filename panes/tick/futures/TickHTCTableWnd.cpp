/*
 * Shows one of the block tables, or a notice when none is chosen. GetTable reads the choice from
 * the pane's settings at each call, so rows, row order, layout and notice follow the same value.
 * The list of quotes starts one row lower than the others, and Compose fills that gap with the
 * date and time of the update.
 */
#include "modules/records/StockKey.h"
#include "panes/tick/futures/BlockRows.h"
#include "panes/tick/trades/TickTSWnd.h"
#include "platform/core/Calendar.h"
#include "platform/resources/Resources.h"
#include "ui/style/Colors.h"

namespace {

constexpr UINT IDS_SEE_BLOCK_PAGE = 40123;  // 鉅額報價功能，請前往 報價/台股期貨選擇權/鉅額交易報價 頁面
constexpr UINT IDS_UPDATED_AT = 41110;  // 更新時間：

// One of the tables of all contracts' block quotes, orders and trades. CTickModeData::m_htType chooses which.
class CTickHTCTableWnd : public CTickTSWnd {
protected:
    std::unique_ptr<CTradeRows> MakeRows(CStockKey& symbol) override
    {
        // Without a table there are no rows, and GetNotice tells the user which page to open.
        return GetTable() == BlockTable::None ? nullptr : std::make_unique<CBlockRows>(symbol, GetTable());
    }

    RowOrder GetRowOrder() const override { return ListsTrades(GetTable()) ? RowOrder::OfPane : RowOrder::Table; }

    CRect GetListRect() const override
    {
        CRect list = GetContentRect();
        list.top += GetTable() == BlockTable::Quotes ? GetRowHeight() : 0;
        return list;
    }

    void Compose(CBoard& board, const CStockKey& symbol) override
    {
        CRect line = GetContentRect();
        // The line ends where the list begins, so the two can't overlap if the height of the gap
        // changes.
        line.bottom = GetListRect().top;
        if (const int date = symbol.GetTradingDate(); GetTable() == BlockTable::Quotes) {
            board.AddText(line,
                          Format("%s%d/%d/%d %s", LoadString(IDS_UPDATED_AT), YearOf(date), MonthOf(date), DayOf(date),
                                 symbol.GetFieldText(Field::Time)),
                          GetColor(Color::Text), GetModeData().GetSmallerFont(FontKind::Text));
        }
        CTickTSWnd::Compose(board, symbol);
    }

    CString GetNotice() const override
    {
        return GetTable() == BlockTable::None ? LoadString(IDS_SEE_BLOCK_PAGE) : CTickTSWnd::GetNotice();
    }

private:
    // The setting has to hold a number of BlockTable: the cast itself accepts others, but
    // CBlockRows has no table for them.
    BlockTable GetTable() const { return static_cast<BlockTable>(GetModeData().m_htType); }
};

const TickView<CTickHTCTableWnd> view{TickKind::BlockTables};

}  // namespace
