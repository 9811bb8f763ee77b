// The tick chart for the rates of bills: they are fractions, shown in percent with four decimals, and volumes are
// millions of dollars.
#pragma once

#include "panes/bills/BillTrades.h"
#include "panes/tick/chart/TickChartWnd.h"

CString FormatBillRate(const CStockAttr& symbol, int rate);  // a rate in percent, such as "1.4250"
// the trading date, such as "2026/12/24"; "--/--/--" without a quote
CString FormatBillDate(const CStockKey* symbol);

// A chart of one rate through the day. Of its settings the user can change only the font.
class CTickChartModuleWnd : public CTickChartWnd {
protected:
    std::unique_ptr<CChartSource> MakeSource(CStockKey& symbol) override;
    void AdaptSettings(CTickModeData& copy) const override;
    Menu GetChartMenu() const override { return Menu::None; }
};

// A chart of each minute's average rate, weighted by amount. Only trades that pass the user's filter count.
class CTickChartChequeRateModuleWnd : public CTickChartModuleWnd {
public:
    void SetFilter(const BillFilter& filter);

    void OnNyDDataNotify(int event, const NyDNotify& notice, bool changed) override;

protected:
    std::unique_ptr<CChartSource> MakeSource(CStockKey& symbol) override;
    CRect GetChartRect(const CChartDay& day) const override;
    void ComposeBands(CBoard& board, const CChartDay& day) override;

private:
    const CFontRef& GetTitleFont() const;
    const CFontRef& GetNoteFont() const;

    BillFilter m_filter;
};
