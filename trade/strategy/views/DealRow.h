#pragma once

#include "trade/strategy/StrategyLegs.h"
#include "trade/strategy/StrategySending.h"
#include "ui/report/ReportHeaders.h"
#include "ui/trade/StockTradeRec.h"

// A leg in the deal view. Its order holds the terms; the cells show them.
class CDealRow : public CStockTradeRec {
public:
    enum Column { Tick, Actions, Side, Product, ChangeProduct, LastPrice, Volume, Price, Offset, Condition, Account };
    static constexpr UINT ID_DELETE = 6905, ID_CHANGE_PRODUCT = 6952;
    static constexpr int MOST_CONTRACTS = 1000;

    static std::span<const PelmFieldReport> GetColumns();

    explicit CDealRow(StrategyLeg leg);

    StrategyLeg GetLeg() const;
    bool IsLocked() const { return GetOrder().sendState == SendState::Unknown; }  // the order may be live

    // Setters leave a locked row as it is. Market orders do not rest in the book, so price and condition follow each
    // other.
    void SetAccount(cstr accountId);
    void SetContract(const CSymbolInfoFutOpt& contract);
    void SetVolume(int volume);  // 0: none, so that the leg can't be sent
    void SetLimit(double price);
    void SetMarket();
    void SetCondition(char condition);
    void TakeCell(int column);  // takes over a value that the user has changed

    void TakeLeg(const StrategyLeg& leg);  // takes the leg over from another view or the broker's answer
    bool TakeQuote();                      // true: the quote gave the order its first price

private:
    template <class Cell>
    Cell& CellAt(Column column) const
    {
        return *static_cast<Cell*>(GetItem(column));
    }

    void Change(const std::function<void(COrder&)>& change);
    void ShowOrder();

    CString m_strategyKey;
    CHeldQuote m_quote;
};

// A leg for each entry, those of one pack under one key.
std::vector<StrategyLeg> LegsOf(const CStrategyPackVector& packs);
