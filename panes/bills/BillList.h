#pragma once

#include "panes/bills/BillTrades.h"
#include "panes/tick/trades/TickTSWnd.h"

// CTickTSModuleWnd lists the bill trades that pass the user's filter. Corrected and cancelled trades have a remark.
class CTickTSModuleWnd : public CTickTSWnd {
public:
    void SetFilter(const BillFilter& filter);

protected:
    std::unique_ptr<CTradeRows> MakeRows(CStockKey& symbol) override;
    RowOrder GetRowOrder() const override { return RowOrder::OldestFirst; }

private:
    BillFilter m_filter;
};
