#pragma once

#include "panes/bills/BillTrades.h"
#include "panes/tick/trades/TickTSWnd.h"

struct PrintedTable;

// CTickTSModuleWnd lists the bill trades that pass the user's filter. Corrected and cancelled trades have a remark.
class CTickTSModuleWnd : public CTickTSWnd {
public:
    void SetFilter(const BillFilter& filter);
    std::unique_ptr<PrintedTable> PreparePrint() const;

protected:
    std::unique_ptr<CTradeRows> MakeRows(CStockKey& symbol) override;
    RowOrder GetRowOrder() const override { return RowOrder::OldestFirst; }

private:
    BillFilter m_filter;
};
