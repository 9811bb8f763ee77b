#pragma once

#include "trade/strategy/StrategyLegs.h"
#include "trade/strategy/StrategySending.h"
#include "ui/report/ReportHeaders.h"
#include "ui/trade/StockTradeRec.h"

// A row of the deal view: one leg of a combination. The terms are in its order, and the cells show them.
class CDealRow : public CStockTradeRec {
public:
    enum Column { Tick, Actions, Side, Product, ChangeProduct, LastPrice, Volume, Price, Offset, Condition, Account };
    static constexpr UINT ID_DELETE = 6905, ID_CHANGE_PRODUCT = 6952;
    static constexpr int MOST_CONTRACTS = 1000;

    static std::span<const PelmFieldReport> GetColumns();

    explicit CDealRow(StrategyLeg leg);

    StrategyLeg GetLeg() const { return {GetOrder(), m_strategyKey}; }
    // True: sent without an answer, so the order may be live.
    bool IsLocked() const { return GetOrder().sendState == SendState::Unknown; }

    // The setters change nothing while the row is locked. Market orders can't stay in the order book, so the condition
    // changes with the price type, and the other way round.
    void SetAccount(cstr accountId);
    void SetContract(const CSymbolInfoFutOpt& contract);
    void SetVolume(int volume);  // 0: no quantity, so the leg can't be sent
    void SetLimit(double price);
    void SetMarket();
    void SetCondition(char condition);
    void TakeCell(int column);  // copies a value that the user has changed in a cell to the order

    void TakeLeg(const StrategyLeg& leg);  // replaces the leg by one from another view, or by the broker's answer
    bool TakeQuote();                      // updates the price; true if the order had none before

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

// Makes a leg for each contract. Legs from the same pack get the same strategy key.
std::vector<StrategyLeg> LegsOf(const CStrategyPackVector& packs);
