#pragma once

#include "modules/trade/logic/Order.h"
#include "protocol/feed/Symbols.h"

// COrderDraft: an order while the user enters it. If one term changes, others that no longer fit are changed, too.
class COrderDraft {
public:
    explicit COrderDraft(int tradeType);

    // FindSymbol: finds a product by code, id or complete name. For a continuous contract, returns a month that trades.
    static SharedAttr FindSymbol(cstr text);
    static int DealTypeOf(const BaseAttr& symbol);

    // In this order, a missing quantity or price is 0.
    const COrder& GetOrder() const { return m_order; }
    std::optional<double> GetPrice() const;
    std::optional<int> GetUnits() const { return m_units; }  // in lots, shares or contracts
    cstr GetProduct(int leg) const { return leg == 0 ? m_order.prodId : m_order.prodId2; }
    int CountLegs() const { return m_order.HasTwoLegs() ? 2 : 1; }
    bool HasOwnPrice() const;
    // True: the user has not entered the price, so it changes with the side.
    bool IsPriceSuggested() const { return m_isPriceSuggested; }
    bool AddsLegs() const;  // true: the price is the sum of both legs; false: their difference

    // The values that each term of this order can have. The first is the usual one.
    std::vector<int> GetTradeTypes() const;
    std::vector<int> GetOrderTypes() const;
    std::vector<int> GetOffsets() const;
    std::vector<int> GetConditions() const;
    std::vector<int> GetPriceTypes() const;

    bool Takes(const BaseAttr& symbol) const;
    // copies an order's terms; false: the form is for another kind of trade, and nothing has changed
    bool Load(const COrder& order);
    void Clear();  // clears all but the account
    void ClearAfterOrder(int afterOrderWord);
    void StartWith(COrder symbols);  // begins a new order for these symbols, without a side

    // Notes the trading day for which the order was begun. Call this after each entry: only the first one counts.
    // `hasBegun`: false while the order has only what the program has filled in.
    void NoteDay(bool hasBegun);

    void SetAccount(cstr tsid, const AccInfo* account);
    // Sets the product of a leg; a futures spread sets both legs. Null, or a product that this form does not take,
    // clears the leg.
    void SetSymbol(int leg, const SharedAttr& symbol);
    void SetSide(int leg, char side);
    void SetTradeType(int tradeType);
    void SetOrderType(int orderType);
    void SetOffset(int offset);
    void SetCondition(int condition);
    void SetPriceType(int priceType);
    void SetPrice(std::optional<double> price);  // sets the price, and makes this a limit order
    void SetUnits(std::optional<int> units);
    void StepPrice(bool up);
    void StepUnits(int step);

private:
    void DropGivenTerms();
    void PutSymbol(int leg, const SharedAttr& symbol);
    void StartPriceAfresh();
    void SuggestPrice();
    int GetUsualOffset() const;
    std::optional<int> GetUsualUnits() const;
    void Settle();

    const int m_usualTradeType;
    COrder m_order;
    AccInfo m_rights;  // the account's rights, without its passwords
    // True: this term came with an order from another window, and is dropped when the product changes.
    // m_isQuantityGiven stands for quantity and side.
    bool m_isOrderTypeGiven = false, m_isOffsetGiven = false, m_isQuantityGiven = false, m_isPriceGiven = false;
    // the price typed or suggested; not used while the order is for the closing price, but kept for later
    std::optional<double> m_price;
    bool m_isPriceSuggested = false;
    std::optional<int> m_units;
    int m_countedUnit = 0;  // how many shares a quantity of 1 meant for the last product; 0: there was none
};

bool IsMereSymbol(const COrder& order);  // true: the order has a symbol, but neither side nor price
bool HasSameSymbols(const COrder& first, const COrder& second);
bool HasSameTerms(const COrder& first, const COrder& second);  // compares everything that the user can enter in a form
bool MayBeginDay(int quoteEvent);  // true: this event may mean that a new trading day has begun
