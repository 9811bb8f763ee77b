#pragma once

#include "panes/bills/BillTrades.h"
#include "panes/tick/trades/TickTSWnd.h"

// The list of bill trades that pass the user's filter. A remark marks the corrected and the cancelled ones.
class CTickTSModuleWnd : public CTickTSWnd {
public:
    void SetFilter(const BillFilter& filter);

protected:
    std::unique_ptr<CTradeRows> MakeRows(CStockKey& symbol) override;
    RowOrder GetRowOrder() const override { return RowOrder::OldestFirst; }

private:
    BillFilter m_filter;
};
