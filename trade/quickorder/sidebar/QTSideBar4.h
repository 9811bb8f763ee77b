#pragma once

#include "trade/quickorder/sidebar/QTBarInterface4.h"

// The side bar for futures and options: the open position, its average price and its unrealised profit.
class CQTSideBar4 : public CQTBarInterface4 {
public:
    CQTSideBar4(CQuickTradeInterface4& host, CQTModeData4& settings);

    void ShowPrice(double price) override;

private:
    bool IsOwnDealType(int dealType) const override;
    std::vector<CString> GetFirstSymbols() const override;
    std::vector<Table> MakeTables() const override;

    double m_price = 0;
};

// The side bar for stocks: shares held yesterday and today. Its list of symbols is stored in the settings.
class CQTSideBar4Stk : public CQTBarInterface4 {
public:
    CQTSideBar4Stk(CQuickTradeInterface4& host, CQTModeData4& settings);

private:
    bool IsOwnDealType(int dealType) const override;
    std::vector<CString> GetFirstSymbols() const override;
    void OnSymbolsChanged(const std::vector<CString>& symbols) override;
    std::vector<Table> MakeTables() const override;
};
