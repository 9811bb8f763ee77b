#pragma once

#include "trade/quickorder/sidebar/QTBarInterface4.h"

// Beside futures and options: the open position, its average price and its floating profit.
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

// Beside stocks: what is held, yesterday and today. Its symbols are kept in the settings.
class CQTSideBar4Stk : public CQTBarInterface4 {
public:
    CQTSideBar4Stk(CQuickTradeInterface4& host, CQTModeData4& settings);

private:
    bool IsOwnDealType(int dealType) const override;
    std::vector<CString> GetFirstSymbols() const override;
    void OnSymbolsChanged(const std::vector<CString>& symbols) override;
    std::vector<Table> MakeTables() const override;
};
