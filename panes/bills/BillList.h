#pragma once

#include "panes/bills/BillTrades.h"
#include "panes/tick/trades/TickTSWnd.h"

// The bill trades that the user wants to see, one a row. What was corrected or cancelled says so.
class CTickTSModuleWnd : public CTickTSWnd {
public:
    void SetFilter(const BillFilter& filter);

protected:
    std::unique_ptr<CTradeRows> MakeRows(CStockKey& symbol) override;
    RowOrder GetRowOrder() const override { return RowOrder::OldestFirst; }

private:
    BillFilter m_filter;
};
