#pragma once

#include "panes/tick/trades/TradeRows.h"

constexpr UINT IDS_NO_TRIAL_MATCHES_YET = 23276;  // 尚無試撮資料

// The trial matches of an auction. A match at which nothing would be traded has no volume.
class CTrialRows : public CSeriesRows {
public:
    using CSeriesRows::CSeriesRows;

    QuoteCell MakeCell(int row, int field, const CColorSet& colors) const override;
    CString GetEmptyText() const override;
};
